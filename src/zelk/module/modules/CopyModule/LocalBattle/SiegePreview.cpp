/*
 * Shows in one panel the prizes of a siege, for the local or the cross-server kind. doLoad() has
 * localPrizes() or crossPrizes() gather them from that siege's config into a Prizes value, and
 * show() lays it out without knowing which siege it came from. Whether Prizes has a title picture
 * decides if the headings are drawn as pictures or written as text. Missing config entries become
 * empty lists, which leave their place in the panel blank.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/modules/CopyModule/LocalBattle/SiegePopup.h"
#include "module/util/Palette.h"
#include "state/battle/LocalBattleManager.h"
#include "state/battle/ServerBattleManager.h"

namespace zk {
namespace {

using namespace Palette;

constexpr Size Panel{800, 580};
// Positions count from the centre of the panel. The two columns start 328 apart, so four cells of
// 80 fit into the first before it runs into the second.
constexpr float HeadX = -322, ColumnX[] = {-244, 84}, ColumnWidth = 300, CellStep = 80;
constexpr float HeadY = 212, CityY[] = {152, 58}, EventsY = -50, JoiningY = -164;

// The words of the headings, with the picture of each where they are drawn.
constexpr struct {
    // The two column headings come first, centred 120 to the right of where their cells begin, at
    // -124 and 204. The other four stand at the left, level with their strips.
    std::string_view word, picture;
    Point at;
} Heads[] = {{"盟主奖励", "word/gongchengzhan_zi_bangzhujiangli.png", {ColumnX[0] + 120, HeadY}},
             {"成员奖励", "word/gongchengzhan_zi_chengyuanjiangli.png", {ColumnX[1] + 120, HeadY}},
             {"王城奖励", "word/gongchengzhan_zi_wangchengjiangli.png", {HeadX, CityY[0]}},
             {"卫城奖励", "word/gongchengzhan_zi_weichengjiangli.png", {HeadX, CityY[1]}},
             {"大事件奖励", "word/gongchengzhan_zi_dashijianjiangli.png", {HeadX, EventsY}},
             {"参与奖励", "word/gongchengzhan_zi_canyujiangli.png", {HeadX, JoiningY}}};

// x is the function's own copy and moves on after each cell, so from -244 the cells start at -244,
// -164, -84 and so on.
void addCells(Node* in, const std::vector<Reward>& rewards, float x, float y) {
    for (const Reward& reward : rewards)
        in->add<ItemCell>(reward)->setShowQualityEffect(true)->anchor(0, .5f)->pos(std::exchange(x, x + CellStep), y);
}

// A place beyond the end gives an empty list, so a config with fewer entries than expected is
// never read out of bounds.
std::vector<Reward> entry(const std::vector<std::vector<Reward>>& lists, std::size_t place) {
    return place < lists.size() ? lists[place] : std::vector<Reward>();
}

// What a siege brings: to leaders and members of those who hold the royal city or another one, for the first change of
// owner, and to all who take part.
class SiegePreview : public SiegePopup {
protected:
    void doLoad(const Data& loadData) override {
        SiegePopup::doLoad(loadData);
        show(isCross() ? crossPrizes() : localPrizes());
    }

private:
    struct Prizes {
        std::string_view background;
        std::string_view texts;             // what their keys begin with
        std::string_view title;             // a picture, and so are the headings then; without one the words are texts
        std::vector<Reward> cities[2][2]{}; // royal, others; leader, members
        std::vector<Reward> joining{};
        std::string note{}; // beside those
    };
    // The local config keeps separate lists for leaders and members, and the first entry of each
    // is used.
    static Prizes localPrizes() {
        const LocalSiegeConfig& cfg = the<LocalBattleManager>().getBaseCfg();
        return {.background = "image/gongchengzhan_di1.png",
                .texts = "localbattle_",
                .title = "word/gongchengzhan_zi_gongchengzhanjiangli.png",
                .cities = {{entry(cfg.sKingAwardsShow, 0), entry(cfg.sMemberAwardsShow, 0)},
                           {entry(cfg.wKingAwardsShow, 0), entry(cfg.wMemberAwardsShow, 0)}},
                .joining = entry(cfg.noCityAwardsShow, 0)};
    }
    // Here one list serves each kind of city, with the leader's prizes at 0 and the members' at 1.
    // The title is left empty, which makes show() write the headings as text, and joinAwards is
    // already a single list.
    static Prizes crossPrizes() {
        const CrossSiegeConfig& cfg = the<ServerBattleManager>().getBaseCfg();
        return {.background = "word/kuafugongchengzhan_jianglichakandi.png",
                .texts = "serverbattle_",
                .cities = {{entry(cfg.wangAwardsShow, 0), entry(cfg.wangAwardsShow, 1)},
                           {entry(cfg.weiAwardsShow, 0), entry(cfg.weiAwardsShow, 1)}},
                .joining = cfg.joinAwards,
                .note = L("serverbattle_jieshujiangli")};
    }
    void show(const Prizes& prizes);
};

void SiegePreview::show(const Prizes& prizes) {
    the<UIManager>().addUIShowEffect(_root.get(), {this, &SiegePreview::onClose});
    auto* panel = _root->add<Sprite9>(prizes.background, Panel);
    panel->onTouch([](const TouchEvent&) { return true; });
    auto* in = panel->add<Node>()->pos(Panel.width / 2, Panel.height / 2);
    // This one test governs the title and the six headings, so they are either pictures together
    // or texts together.
    bool isDrawn = !prizes.title.empty();
    if (isDrawn) in->add<Sprite>(prizes.title)->pos(0, 252);
    else in->add<Label>("攻城战奖励", 28, COLOR_Q_9)->pos(0, 252);
    for (const auto& [word, picture, at] : Heads) {
        if (isDrawn) in->add<Sprite>(picture)->pos(at);
        else in->add<Label>(word, 20, COLOR_Q_9)->pos(at);
    }
    // The strips are added after the headings, and the negative z puts them behind. Comparing
    // floats for equality works here because y is an unchanged copy of one of these constants.
    for (float y : {CityY[0], CityY[1], EventsY, JoiningY})
        in->add<Sprite9>("image/kuafu_ditiao.png", Size{640, y == EventsY ? 112.f : 86.f})->pos(56, y)->z(-1);
    // The first index picks the row, royal city or others, and the second the column, leader or
    // members.
    for (int city = 0; city < 2; ++city)
        for (int who = 0; who < 2; ++who) addCells(in, prizes.cities[city][who], ColumnX[who], CityY[city]);
    // In this row the columns stand for the kinds of city instead, royal on the left and others on
    // the right. For the local siege the first heading's key becomes
    // "localbattle_wangchengshouciyizhu".
    for (int city = 0; city < 2; ++city) {
        std::string key = std::string(prizes.texts) + (city ? "weicheng" : "wangcheng");
        in->add<Label>(L(key + "shouciyizhu"), 20, COLOR_Q_9)->anchor(0, .5f)->pos(ColumnX[city], EventsY + 34);
        // Anchored at its top left corner, the text grows downwards from below its heading as it
        // wraps.
        in->add<RichText>(L(key + "yizhuneirong"), 18, COLOR_NEW_12)
            ->wrap(ColumnWidth - 10)
            ->anchor(0, 1)
            ->pos(ColumnX[city], EventsY + 16);
    }
    addCells(in, prizes.joining, ColumnX[0], JoiningY);
    // The right edge is fixed, so a longer note reaches further left, towards the cells. The local
    // siege leaves it empty.
    in->add<Label>(prizes.note, 16, COLOR_9)->anchor(1, .5f)->pos(360, JoiningY);
    in->add<Button>(UIUtil::CLOSE)
        ->name("close")
        ->pos(Panel.width / 2 - 8, Panel.height / 2 - 8)
        ->onTap({this, &SiegePreview::onClose});
}

} // namespace
ZK_MODULE(SiegePreview)
} // namespace zk
