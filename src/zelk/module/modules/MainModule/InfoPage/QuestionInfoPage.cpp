/*
 * Builds a ranking of three fixed rows, an own score and an experience number. Loading creates the
 * nodes with placeholders and keeps pointers to them; the update methods only rewrite those nodes
 * and don't check the pointers, so the page has to be loaded before they are called.
 */
#include "module/modules/MainModule/InfoPage/QuestionInfoPage.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/GameUtil.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace FightLook;

namespace {
constexpr std::string_view Badges[] = {"word/dati_diyiming.png", "word/dati_dierming.png", "word/dati_disanming.png"};
constexpr Color NameColors[] = {{255, 171, 10, 255}, {255, 10, 212, 255}, {31, 173, 255, 255}};
constexpr Color Points{21, 232, 61, 255};
} // namespace

void QuestionInfoPage::doLoad(const Data&) {
    addGround(230);
    for (std::size_t i = 0; i < 3; ++i) {
        // The rows lie 35 apart, at -24, -59 and -94.
        float y = -24 - 35 * float(i);
        _root->add<Sprite>(Badges[i])->pos(44, y);
        _names[i] = word(_root.get(), "暂无", {134, y}, 18, NameColors[i]);
        _points[i] = word(_root.get(), "0", {Width - 14, y}, 18, Points)->anchor(1, .5f);
    }
    _own = word(_root.get(), L("quest_woDeZhiFeng", 0), {Side, -128}, 18)->anchor(0, .5f);
    _root->add<Sprite9>("image/dati_jianglidi.png", Size{Width - 24, 30})->pos(Width / 2, -160);
    word(_root.get(), L("quest_yiHuoDeJingYanJianLi"), {Width / 2, -160}, 16);
    _exp = _root->add<Node>()->anchor(.5f, .5f)->pos(Width / 2, -198);
    updateGetExp(0);
}

// A place without a player shows the placeholder name and blank points, so a shorter list also
// clears old rows.
void QuestionInfoPage::updateRankPoint(const std::vector<QuizRankRow>& ranks) {
    for (std::size_t i = 0; i < 3; ++i) {
        bool isThere = i < ranks.size();
        _names[i]->text(isThere ? GameUtil::getStringByWidth(ranks[i].name, 120, 18) : "暂无");
        _points[i]->text(isThere ? std::to_string(ranks[i].point) : "");
    }
    // The search covers the whole list, so a player in seventh place still sees his points; one
    // who isn't listed gets 0.
    auto own = std::ranges::find(ranks, the<RoleManager>().getPlayerId(), &QuizRankRow::id);
    _own->text(L("quest_woDeZhiFeng", own == ranks.end() ? 0 : own->point));
}

void QuestionInfoPage::updateGetExp(std::int64_t exp) { GameUtil::numToPic(_exp, exp, NumCol::ZHANLI_RW, -2); }

ZK_PAGE(QuestionInfoPage)

} // namespace zk
