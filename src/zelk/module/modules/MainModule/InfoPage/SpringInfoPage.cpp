/*
 * Shows the experience gained, the state of a betting contest with its last result, and a row of
 * prizes. Everything is built on loading, and only if the spring's table is there; without it the
 * pointers stay null, and for that reason each update method checks its node before it writes. The
 * updates are independent of one another and may come in any order.
 */
#include "module/modules/MainModule/InfoPage/SpringInfoPage.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/activity/SpringManager.h"

#include <array>

namespace zk {

using namespace FightLook;

namespace {
constexpr float Content = 336, CellStep = 116;
// From this amount on the experience is written in units of ten thousand.
constexpr std::int64_t Shortened = 10000000;
} // namespace

void SpringInfoPage::doLoad(const Data&) {
    const SpringExtraConfig* cfg = the<SpringManager>().getSpringExtraCfg();
    if (!cfg) return;
    addGround(Content);
    auto* in = _root->add<Node>();
    auto* exp = word(in, L("sprint_jingyang"), {Side, -18}, 18)->anchor(0, .5f);
    // The number begins where the caption ends, so it follows the length of the translated text.
    _exp = in->add<Node>()->anchor(0, .5f)->pos(Side + exp->width(), -18);
    updateGetExp(0);
    addContest(in);
    float x = Side;
    // The prizes go in one row, 116 apart, without a wrap; a long list would run out of the panel.
    for (const Prize& prize : cfg->prize) {
        in->add<ItemCell>(prize)->scale(.7f)->pos(x, -326);
        x += CellStep;
    }
}

void SpringInfoPage::addContest(Node* to) {
    to->add<Sprite9>("image/jiaose_shuxingzidi.png", Size{140, 23})->opacity(128)->pos(Width / 2, -46);
    word(to, L("sprint_youronjingcai"), {Width / 2, -46}, 16, Palette::COLOR_Q_9);
    _state = word(to, L("sprint_diJiLunZhenbei", 1), {Side, -74})->anchor(0, .5f);
    _time = word(to, "", {Width - 14, -74}, 16, Palette::COLOR_NEW_10)->anchor(1, .5f);
    word(to, L("sprint_shangYiLunJieGuo") + ": ", {Side, -102})->anchor(0, .5f);
    _ranks = to->add<RichText>("", 16, Palette::COLOR_NEW_12)->wrap(220)->lineSpacing(4)->outline(Edge);
    _ranks->anchor(0, 1)->pos(Side, -116)->set(L("sprint_minCi", "无", "无", "无"));
    auto* left = word(to, L("sprint_shengYuJingCaiCiShu"), {Side, -210})->anchor(0, .5f);
    _guesses = word(to, "0", {Side + left->width(), -210}, 16, Palette::COLOR_NEW_10)->anchor(0, .5f);
    word(to, L("sprint_jingCaiJiangLiZhangShi"), {Side, -240})->anchor(0, .5f);
}

void SpringInfoPage::updateLeftTime(int seconds) {
    if (_time) _time->text(GameUtil::timeFormat("%H:%M:%S", seconds));
}

void SpringInfoPage::updateStateStr(const std::string& text) {
    if (_state) _state->text(text);
}

void SpringInfoPage::updateSelfLeftTimes(int count) {
    if (_guesses) _guesses->text(std::to_string(count));
}

// Turns the map from contestant to place into names by place. With {5: 1, 8: 3} the first and
// third names are filled and the second keeps its placeholder. Places outside 1 to 3 are skipped;
// if two share a place, the higher id wins, as the map runs in ascending order.
void SpringInfoPage::updateRankData(const std::map<int, int>& places) {
    std::array<std::string, 3> names{"无", "无", "无"};
    for (auto [npcId, place] : places)
        if (place >= 1 && place <= 3) names[std::size_t(place) - 1] = the<SpringManager>().getSpringNpcName(npcId);
    if (_ranks) _ranks->set(L("sprint_minCi", names[0], names[1], names[2]));
}

void SpringInfoPage::updateGetExp(std::int64_t exp) {
    if (!_exp) return;
    // The division drops the rest: 9999999 is written in full, 10000000 becomes "1000w" and
    // 12345678 becomes "1234w".
    std::string text = exp >= Shortened ? std::to_string(exp / 10000) + "w" : std::to_string(exp);
    GameUtil::numToPic(_exp, text, NumCol::TASKOPENSYS, -4);
}

ZK_PAGE(SpringInfoPage)

} // namespace zk
