/*
 * Builds a window with a place for one of two pages, a board with the remaining offline time, and
 * tabs that switch the pages. build makes the nodes once, and doLoad then fills them and begins
 * with the first page. After that two server messages keep the window current: one refreshes the
 * offline time, the other hides the tabs once the player has reached the level where the advice
 * ends.
 */
#include "core/DateUtil.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/Hourglass.h"
#include "module/common/choice/TabBar.h"
#include "module/common/window/TitleInMiddle.h"
#include "module/manager/OfflineHangupManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Hangup.h"
#include "protocol/Player.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{930, 606}, Board{230, 484};
constexpr Point PagePlace{-138, -23}, BoardPlace{310, -23};
constexpr int GuideUntil = 60; // level
// The names must be spelled exactly like the page classes given to ZK_PAGE, odd spelling included.
// Their order is that of the tabs.
constexpr std::string_view Pages[] = {"TreasureActivityPage", "HomeChickenActiviePage"};

} // namespace

// The passion treasure, and the offline time that the player still has. Who is on his way to level 60 finds advice on
// another page.
class FeaturesPlayModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&FeaturesPlayModule::onPlayerData, isRegister);
        registerCmd(&FeaturesPlayModule::onGCOffLineDataNotify, isRegister);
    }

    void build() override {
        auto* window = _root->add<Window>(Frame, _moduleCfg ? _moduleCfg->moduleShowName : "", WindowType::FirstLevel,
                                          TitleInMiddle);
        window->onClose({this, &FeaturesPlayModule::onClose});
        _place = window->add<Node>()->pos(PagePlace);
        auto* board = window->add<Sprite9>("image/duanzao_ditu.png", Board)->pos(BoardPlace);
        // Places on the board count from its corner, so half of its width, 115, is the middle.
        constexpr float Middle = Board.width / 2;
        board->add<Label>("剩余离线挂机时间", 20, COLOR_Q_9)->pos(Middle, Board.height - 40);
        _glass = board->add<Hourglass>()->scale(.5f)->pos(Middle, Board.height - 180);
        board->add<Sprite>("image/jiqingdabao_shalou.png")->pos(_glass->pos());
        board->add<Sprite9>("#common2plist/tongyong_jinbiwenzidi.png", Size{168, 36})->pos(Middle - 16, 176);
        _time = board->add<Label>("", 18, COLOR_NEW_12)->pos(Middle - 16, 176);
        board->add<Button>("#common2plist/cm_but_jiahao_normal.png")
            ->size(38, 38)
            ->pos(Board.width - 28, 176)
            ->onTap({this, [] { the<OfflineHangupManager>().gotoShopBuyCard(); }});
        board->add<Button>(UIUtil::YELLOW_FLOWER, "霸服秘典")
            ->size(170, 58)
            ->pos(Middle, 70)
            ->onTap({this, [] { the<TipsWordManager>().showWord("功能暂未开启，敬请期待"); }});
        _tabs = _root->add<TabBar>(300.f);
        // The place counts from 1, as showPage expects: the second tab gives 2, which picks
        // Pages[1].
        _tabs->onSelect({this, [this](const std::string&, int place) { return showPage(place), true; }});
        _tabs->loadTabs({{"1", {}, {UIUtil::wordVertical("激情打宝")}}, {"2", {}, {UIUtil::wordVertical("急速升级")}}});
        _tabs->pos(Frame.width / 2 + 58, 60);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &FeaturesPlayModule::onClose});
        showOfflineTime(0);
        // The first tab is marked and its page shown in separate steps. Both must name the same
        // page, also when the tabs are hidden afterwards.
        _tabs->mark("1");
        showPage(1);
        showTabs();
    }

private:
    void showOfflineTime(float time) {
        std::int64_t seconds = the<SettingManager>().getOfflineTime();
        // A time that cannot be put into words gives an empty label.
        _time->text(DateUtil::getTimeStr4(double(seconds)).value_or(""));
        _glass->show(seconds, time);
    }
    void onGCOffLineDataNotify(const GCOffLineDataNotify&) { showOfflineTime(1); } // a card adds to it
    void showPage(int page) { _pages.show(Pages[page - 1], _place.get()); }
    // At level 59 the tabs are still there, at 60 they are gone.
    void showTabs() { _tabs->visible(the<RoleManager>().getAllLevel() < GuideUntil); }
    void onPlayerData(const GCPlayerDataUpdata& update) {
        // Updates without a level are passed over, and so are all of them once the tabs are
        // hidden, so a later level does not throw the player back to the first page.
        if (!RoleManager::valueIn(update, RoleProp::level) || !_tabs->visible()) return;
        showTabs();
        // The step from 59 to 60 may find him on the advice page. With the tabs gone he could not
        // leave it, so the first page is shown instead.
        if (!_tabs->visible()) showPage(1);
    }

    Ref<Node> _place;
    Hourglass* _glass = nullptr;
    Label* _time = nullptr;
    TabBar* _tabs = nullptr;
};
ZK_MODULE(FeaturesPlayModule)

} // namespace zk
