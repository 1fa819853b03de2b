/*
 * Shows part of the tower beside a page with rewards, remaining entries and the ranking, and
 * starts the climb. start() picks the floor both for the marker in addTower and for the entry
 * event. The tower is drawn once on loading, whereas showPage runs again with each copy data
 * notice. The ranking is requested on the first tap, kept in _ranking and opened from there
 * afterwards. A challenge must pass the scene check and then the entry check before enter
 * dispatches the event.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/TitleInMiddle.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"

#include <optional>

namespace zk {
namespace {

using namespace Palette;

constexpr Size WindowSize{900, 620}, Tower{384, 500}, Page{456, 500};
constexpr Point TowerAt{-256, -23}, PageAt{174, -23}; // the latter from the middle of the window
constexpr int Markers = 4, CellsInRow = 3;
// One height for each marker, from the lowest floor up, measured from the middle of the tower. The
// count has to agree with Markers, which bounds the loop in addTower.
constexpr float MarkerY[Markers] = {-168, -56, 56, 168};
constexpr float CellStep = 90, RowStep = 85;
constexpr Color Edge{20, 30, 38, 255};

// The defaults are what start() returns when no floor qualifies: floor 1 and the tower's own copy
// id as the scene.
struct Start {
    int floor = 1, sceneId = CopyDef::COPY_ID_TOWER;
};

// The gate of the seven-star tower: from which floor the next climb starts, and what the tower brings.
class TowerEnterModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&TowerEnterModule::onRank, isRegister);
        registerCmd(&TowerEnterModule::onCopyData, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window = _root
                           ->add<Window>(WindowSize, "word/qixingta_zi_qixingta.png|image/fubendating_icon_tower.png",
                                         WindowType::FirstLevel, TitleInMiddle)
                           ->onClose({this, &TowerEnterModule::onClose});
        addTower(window->add<Sprite>("image/qixingta_beijing.jpg")->size(Tower)->pos(TowerAt));
        pushTextureKey("image/qixingta_beijing.jpg");
        _page = window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Page)->pos(PageAt);
        showPage();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &TowerEnterModule::onClose});
    }

private:
    // The highest floor up to his best one from which a climb may start.
    static Start start() {
        auto& copies = the<CopyManager>();
        // Walks down from the best floor, capped at the top of the tower, to the nearest one whose
        // jump is 1. If floors 1, 4 and 10 have it, a best floor of 7 starts at 4. With a best
        // floor of 0 the loop doesn't run and the defaults apply.
        for (int floor = std::min(copies.getTowerFloor(), copies.getTowerMaxFloor()); floor >= 1; --floor)
            if (const TowerConfig* row = copies.getTowerconfig(floor); row && row->jump == 1)
                return {floor, row->sceneId};
        return {};
    }

    void addTower(Node* tower) {
        // One floor below the current one is shown where there is one.
        int current = start().floor, lowest = std::max(1, current - 1), top = the<CopyManager>().getTowerMaxFloor();
        // Near the top the window slides down so that it stays full: in a tower of 20 floors,
        // current floor 5 shows 4 to 7, and 20 shows 17 to 20 instead of beginning at 19. In a
        // tower with fewer floors than markers the outer max brings the start back to 1, and the
        // loop ends at the top.
        lowest = std::max(1, std::min(lowest, top - Markers + 1));
        Point middle{Tower.width / 2, Tower.height / 2};
        for (int i = 0; i < Markers && lowest + i <= top; ++i) {
            int floor = lowest + i;
            bool isCurrent = floor == current;
            // The current floor stands 50 further right, has a wider plate, and carries the ring
            // with the player's portrait on its left.
            Point at = middle + Point{isCurrent ? 50.f : 0.f, MarkerY[i]};
            tower->add<Sprite>("image/qixingta_xian.png")->pos(at + Point{0, -18});
            tower->add<Sprite9>("image/fuben_zi_shaodangdi.png", Size{isCurrent ? 172.f : 112.f, 36})->pos(at);
            tower
                ->add<Label>(L(isCurrent ? "tower_enter_dangqianceng" : "tower_enter_dijiceng", floor),
                             isCurrent ? 22.f : 20.f, isCurrent ? COLOR_Q_9 : COLOR_NEW_12)
                ->outline(Edge, 2)
                ->pos(at);
            if (!isCurrent) continue;
            auto* ring = tower->add<Sprite>("image/zuoqi_xuanzhong.png")->size(64, 64)->pos(at + Point{-118, 0});
            const PlayerRecord* human = the<RoleManager>().getHumanData();
            // Without a player record the picture of career 1 is used.
            tower->add<Sprite>(GameUtil::getCareerImage(human ? human->getCareer() : 1))->scale(.5f)->pos(ring->pos());
        }
        tower->add<Button>("image/cm_but_wenhao_normal.png")
            ->pos(Tower.width - 32, Tower.height - 32)
            ->onTap({this, [] {
                         the<ModuleManager>().openOrTell(
                             CopyRuleData{.title = L("copyRuleTowerTitle"), .rule = L("copyRuleTowerRule")});
                     }});
    }

    void showPage() {
        // The page is rebuilt from nothing, so the old children must go first or each notice would
        // stack another set on top. Without a configuration it stays empty.
        _page->removeChildren();
        const CopyConfig* cfg = the<CopyManager>().getCopyCfg(CopyDef::COPY_ID_TOWER);
        if (!cfg) return;
        constexpr float Middle = Page.width / 2, Left = 70;
        auto* heading = _page->add<Label>(L("tower_enter_jianglizhanshi"), 20, COLOR_NEW_6)->pos(Middle, 470);
        for (float side : {-1.f, 1.f})
            _page->add<Sprite>("#common2plist/zuoqi_biaotihuawen.png")
                ->flip(side > 0)
                ->pos(Middle + side * (heading->width() / 2 + 70), 470);
        // Columns run from -1 to 1 around the middle and rows go down: index 4 gives 4 % 3 - 1 = 0
        // and row 1, so the cell stands at 228, 319.
        for (int i = 0; i < int(cfg->rewardDescList.size()); ++i)
            _page->add<ItemCell>(cfg->rewardDescList[std::size_t(i)])
                ->anchor(.5f, .5f)
                ->pos(Middle + CellStep * float(i % CellsInRow - 1), 404 - RowStep * float(i / CellsInRow));
        _page->add<Label>(L("tower_enter_yitongguancengshu", the<CopyManager>().getTowerFloor()), 20, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(Left, 236);
        _page
            ->add<RichText>(
                L("tower_enter_shenyucishu") +
                    CopyUtil::getLeftTimesStr(the<CopyManager>().getCopyItem(cfg->copyId), *cfg, COLOR_Q_3_STR),
                20, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(Left, 194);
        // The ranking button is placed by the measured width of this label, so the two keep their
        // distance whatever the length of the text.
        auto* best = _page->add<Label>(L("tower_enter_zuiyoujilu"), 20, COLOR_NEW_5)->anchor(0, .5f)->pos(Left, 150);
        _page->add<Button>(UIUtil::YELLOW, L("tower_enter_chakan"), 18.f)
            ->size(92, 40)
            ->pos(Left + best->width() + 56, 150)
            ->onTap({this, &TowerEnterModule::onRanking});
        auto* challenge = _page->add<Button>(UIUtil::YELLOW_FLOWER, L("tower_enter_lijitiaozhan"))
                              ->size(170, 58)
                              ->pos(Middle, 56)
                              ->onTap({this, &TowerEnterModule::onChallenge});
        // The ticket mark is a child of the button, placed in the button's own coordinates, and
        // appears only if the copy has a ticket.
        if (!cfg->ticket.empty()) challenge->add<Sprite>("word/fuben_ruchangquan.png")->pos(150, 52);
    }
    void onCopyData(const GCUpdateCopyDataNotify&) { showPage(); }

    void onRanking() {
        // A kept answer is shown again without asking the server, so the ranking doesn't change
        // between taps unless a new answer arrives.
        if (_ranking) showRanking();
        else request(CGCopyRankReq{CopyDef::COPY_ID_TOWER});
    }
    void onRank(const GCCopyRankRsp& answer) {
        _ranking = answer;
        showRanking();
    }
    // _ranking must hold a value here: onRanking tests it first, and onRank has just set it.
    void showRanking() { the<ModuleManager>().openOrTell(CopyRankData{*_ranking}); }

    void onChallenge() {
        // Judging by its name and use, this check tells the player why he can't go, so nothing
        // more is shown here.
        if (!the<CopySceneManager>().checkToSceneAndShowReason(CopyDef::COPY_ID_TOWER)) return;
        auto onAnswer = [this](AlertMode answer) {
            if (answer == AlertMode::YES) enter(1);
        };
        // A passed check enters with autoBuy 0; a YES to onAnswer enters with 1.
        if (CopyUtil::checkEnterCondition(CopyDef::COPY_ID_TOWER, 1, {this, onAnswer})) enter(0);
    }
    void enter(int autoBuy) {
        // The floor is worked out again at the moment of entry, so progress made since the tower
        // was drawn counts. It travels in line, next to the scene of the same row.
        Start from = start();
        the<EventManager>().dispatchEvent(
            EventName::MAP_ENTER_WORLD,
            EnterWorldEvent{.worldId = from.sceneId, .line = from.floor, .autoBuy = autoBuy});
    }

    Ref<Node> _page;
    std::optional<GCCopyRankRsp> _ranking; // kept while the screen is
};

} // namespace
ZK_MODULE(TowerEnterModule)
} // namespace zk
