/*
 * Drives the tabs of the character screen: one static table ties each page number to a panel, a
 * function and its tab pictures, and the overrides tell the base screen which page to open, with
 * what data, whether it can be shown yet and whether its tab carries a red mark. The module holds
 * no game state itself and asks the managers each time. Server answers and events only recompute
 * the red marks of pages they touch. The fashion page may have to wait for its data, and every way
 * out of that wait has to take down the waiting sign that isReady put up.
 */
#include "events/Bag.h"
#include "events/Guide.h"
#include "events/Role.h"
#include "events/Values.h"
#include "loaddata/Role.h"
#include "module/UIManager.h"
#include "module/common/window/TabScreen.h"
#include "module/modules/RoleModule/RolePanel.h"
#include "protocol/Realm.h"
#include "state/growth/DrugManager.h"
#include "state/growth/FashionManager.h"
#include "state/growth/FlyUpManager.h"
#include "state/growth/SoulManager.h"
#include "state/growth/TitleManager.h"
#include "state/item/BagManager.h"
#include "state/player/FuncManager.h"

namespace zk {

// The character screen: what the player is and wears, his bag, titles, fashions and soul.
class RoleModule : public TabScreen {
public:
    RoleModule();

    bool checkCanOpen(const Data&) override { return true; } // the player himself can always be seen

protected:
    int askedPage(const Data& loadData) const override;
    bool isReady(const Page& page) override;
    Data dataFor(const Page& page, const Data& asked) override;
    void beforePage(const Page& page) override;
    bool isRed(const Page& page) override;
    void registerAll(bool isRegister) override;
    void doUnLoad(const Data& loadData) override;

private:
    void onFashions();
    void checkRedWidget(const IndexEvent& page) { updateRed(page.index); }
    void onElixirs(const GCDrugUseRsp&) { updateRed(GameDef::ROLE_PAGE_DAN_DRUG); } // also for a new day
    // A changed item can alter what may be raised on these two pages, so both marks are computed
    // anew through isRed.
    void onItems(const GCItemChangeNotify&) {
        for (int page : {GameDef::ROLE_PAGE_ROLE, GameDef::ROLE_PAGE_DAN_DRUG}) updateRed(page);
    }
};

ZK_MODULE(RoleModule)

namespace {

constexpr int RoomAgain = 3; // more free places than these
// Each row gives the page number, the panel's name, the number of the function that isRed checks,
// then the icon and caption of the tab. RolePanel stands in three rows (role, bag and realm) and
// tells them apart only by the number that dataFor hands it.
const TabScreen::Page Pages[] = {
    {GameDef::ROLE_PAGE_ROLE,
     "RolePanel",
     0,
     {"#common2plist/beibao_jiaosehui.png", "#common2plist/beibao_jiaoseliang.png"},
     {"word/beibao_zi_jiaosehui.png", "word/beibao_zi_jiaoseliang.png"}},
    {GameDef::ROLE_PAGE_BAG,
     "RolePanel",
     0,
     {"#common2plist/beibao_beibaotubiaohui.png", "#common2plist/beibao_beibaotubiaoliang.png"},
     {"word/beibao_zi_beibaohui.png", "word/beibao_zi_beibaoliang.png"}},
    {GameDef::ROLE_PAGE_TITLE,
     "TitleModulePanel",
     0,
     {"image/chenghao1.png", "image/chenghao2.png"},
     {"word/beibao_zi_chenghaohui.png", "word/beibao_zi_chenghaoliang.png"}},
    {GameDef::ROLE_PAGE_FASON,
     "FashionPanel",
     0,
     {"#common2plist/beibao_tubiaohuei.png", "#common2plist/beibao_tubiaoliang.png"},
     {"#common2plist/shizhuang_zi_shizhuanghui.png", "#common2plist/shizhuang_zi_shizhuangliang.png"}},
    {GameDef::ROLE_PAGE_SOUL,
     "SoulPanel",
     419,
     {"image/linghun1.png", "image/linghun2.png"},
     {"word/beibao_zi_linghun.png", "word/beibao_zi_linghunliang.png"}},
    {GameDef::ROLE_PAGE_DAN_DRUG, "DrugPanel", 85, {"icon/item/life-pill.png"}, {"丹药"}},
    {GameDef::ROLE_PAGE_EXP_CHANGE, "ExpChangePanel", 409, {"icon/item/money-energy.png"}, {"精元"}},
    {GameDef::ROLE_Realm, "RolePanel", 453},
    {GameDef::ROLE_PAGE_SKILL, "SkillUpPanel", 7},
};

} // namespace

RoleModule::RoleModule() : TabScreen("word/jiaose_wenzidi.png", Pages) {}

// Runs for both adding and removing, so a handler added here is taken away by the same line when
// isRegister is false.
void RoleModule::registerAll(bool isRegister) {
    TabScreen::registerAll(isRegister);
    registerCmd(&RoleModule::onElixirs, isRegister);
    registerCmd(&RoleModule::onItems, isRegister);
    addEvent(EventName::ROLE_MODULE_CHECK_RED_WIDGET, &RoleModule::checkRedWidget, isRegister);
}

int RoleModule::askedPage(const Data& loadData) const { return loadData.as<RoleData>().openPage; }
// The skill panel gets the request untouched. The others get their own page number, and flying
// counts only if the request really holds a RoleData: one with flying set gives {page.number,
// true}, a request of another kind gives false.
Data RoleModule::dataFor(const Page& page, const Data& asked) {
    if (page.number == GameDef::ROLE_PAGE_SKILL) return asked;
    const auto* opened = asked.find<RoleData>();
    return RolePanelData{page.number, opened && opened->flying};
}

void RoleModule::beforePage(const Page& page) {
    if (page.number == GameDef::ROLE_PAGE_SKILL)
        the<EventManager>().dispatchEvent(EventName::BUTTON_CLICK_EVENT, std::string("RoleSkillPageBtn"));
    // The player may leave the fashion page while it still waits, so the waiting sign is taken
    // down before another page shows.
    the<UIManager>().hideWaitingAction(this);
    the<EventManager>().dispatchEvent(EventName::CLOSE_WAREHOUSE_MODULE);
    // Shows the equipment again in RolePanel, whose onShowEquips listens to this event, in case
    // something had hidden it.
    the<EventManager>().dispatchEvent(EventName::ROLE_HIDE_EQUIP_PAGE_EVENT, ShowEvent{true});
}

// Fashions come from the server a moment after the player.
bool RoleModule::isReady(const Page& page) {
    // Only the fashion page can be unready. It leaves onFashions as callback and shows the waiting
    // sign over this screen; false means that the page has to be selected again later.
    if (page.number != GameDef::ROLE_PAGE_FASON || the<FashionManager>().getFashionData()) return true;
    the<FashionManager>().setCallBack({this, &RoleModule::onFashions});
    the<UIManager>().showWaitingAction(this, _root.get());
    return false;
}

// The answer may come after the screen was closed or another tab was chosen, and must not pull the
// player back. Only if he still waits on the fashion page is it selected once more, now with its
// data there.
void RoleModule::onFashions() {
    if (isLoaded() && getSelected() == GameDef::ROLE_PAGE_FASON) select(GameDef::ROLE_PAGE_FASON);
}

bool RoleModule::isRed(const Page& page) {
    // A function that is not open to the player gives no red mark, whatever its manager says.
    // Pages without a case below have none either.
    if (!the<FuncManager>().getFuncState(page.funcId)) return false;
    switch (page.number) {
    case GameDef::ROLE_PAGE_ROLE: return the<FlyUpManager>().checkRedWidget();
    case GameDef::ROLE_PAGE_BAG: return the<BagManager>().checkCanBag();
    case GameDef::ROLE_PAGE_TITLE: return the<TitleManager>().hasUnseen();
    case GameDef::ROLE_PAGE_FASON: return the<FashionManager>().checkFashionRedWidget();
    case GameDef::ROLE_PAGE_SOUL: return the<SoulManager>().getRedState();
    case GameDef::ROLE_PAGE_DAN_DRUG: return the<DrugManager>().getRedState();
    default: return false;
    }
}

void RoleModule::doUnLoad(const Data& loadData) {
    // The screen can be closed while fashions are still awaited, and the waiting sign would
    // otherwise outlast it.
    the<UIManager>().hideWaitingAction(this);
    the<EventManager>().dispatchEvent(EventName::CLOSE_WAREHOUSE_MODULE);
    TabScreen::doUnLoad(loadData);
    // With 3 free places nothing is sent; from 4 on, listeners hear that the bag is no longer
    // full.
    if (the<BagManager>().getFreeCellNum() > RoomAgain)
        the<EventManager>().dispatchEvent(EventName::EVENT_BAGFILLED, false);
}

} // namespace zk
