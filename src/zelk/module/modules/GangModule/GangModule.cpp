/*
 * Holds the guild's pages in one window with tabs and decides by membership which of them can be
 * seen. A page number comes from the load data or from an event; askedPage turns the former into a
 * page that fits the player, then TabScreen shows it. Membership and red marks are read afresh
 * from GangManager whenever they are needed, so after a change the tabs have to be built again.
 * Leaving the guild or its end closes the window.
 */
#include "events/Guild.h"
#include "events/Role.h"
#include "loaddata/Gang.h"
#include "module/common/item/MoneyBar.h"
#include "module/common/window/TabScreen.h"
#include "protocol/World.h"
#include "state/people/GangManager.h"

namespace zk {
namespace {

using namespace GangDef;

// The number is what select, the events and the red marks go by. It must not be 0, which stands
// for "no page asked" below. The last four entries bring no pictures for a tab.
const TabScreen::Page Pages[] = {
    {GANG_PAGE_LIST,
     "GangListPanel",
     0,
     {"image/xianmengxinxi.png", "image/xianmengxinxi_pressed.png"},
     {"word/bangpai_zi_xianmengliebiao_normal.png", "word/bangpai_zi_xianmengliebiao_pressed.png"}},
    {GANG_PAGE_INFO,
     "GangInfoAndListPanel",
     0,
     {"image/xianmengxinxi.png", "image/xianmengxinxi_pressed.png"},
     {"word/bangpai_zi_xianmengxinxi.png", "word/bangpai_zi_xianmengxinxi_pressed.png"}},
    {GANG_PAGE_ROOM,
     "GangRoomPanel",
     0,
     {"image/xianmengcangku.png", "image/xianmengcangku_pressed.png"},
     {"word/bangpai_zi_xianmengcangkug.png", "word/bangpai_zi_xianmengcangku_pressed.png"}},
    {GANG_PAGE_BOSS,
     "GangActivitySumPanel",
     0,
     {"image/xianmenghuodong.png", "image/xianmenghuodong_pressed.png"},
     {"word/bangpai_zi_xianmenghuodong.png", "word/bangpai_zi_xianmenghuodong_pressed.png"}},
    {GANG_PAGE_SKILL,
     "GangSkillPanel",
     0,
     {"image/xianmengjineng.png", "image/xianmengjineng_pressed.png"},
     {"word/bangpai_zi_xianmengjineng.png", "word/bangpai_zi_xianmengjineng_pressed.png"}},
    {GANG_PAGE_MEMBER, "GangMemberPanel"},
    {GANG_PAGE_FLAG, "GangFlagPanel"},
    {GANG_PAGE_LIST_JOIN, "GangListPanelByJoin"},
    {GANG_PAGE_CITY, "GangCityPage"},
};

} // namespace

// The guild: for a member its pages, for who has none the list of all guilds.
class GangMainModule : public TabScreen {
public:
    GangMainModule() : TabScreen("word/xianmeng_zi_xianmeng.png", Pages) {}

    void reOpenUpdate(const Data& loadData) override {
        // Without a page number the window stays on the page that is open.
        if (loadData.as<GangMainData>().openPage) select(askedPage(loadData));
    }

protected:
    // Who has no guild gets the list, whatever was asked. A member gets the page he asked for, but
    // the info page for 0 or for the list, since the list has no tab for him.
    int askedPage(const Data& loadData) const override {
        if (!the<GangManager>().isGangMember()) return GANG_PAGE_LIST;
        int asked = loadData.as<GangMainData>().openPage;
        return asked && asked != GANG_PAGE_LIST ? asked : int(GANG_PAGE_INFO);
    }
    bool hasTab(const Page& page) const override {
        // The comparison works as an exclusive or: the list passes for those without a guild, the
        // other pages for members.
        return TabScreen::hasTab(page) && (page.number == GANG_PAGE_LIST) != the<GangManager>().isGangMember();
    }
    bool isRed(const Page& page) override {
        // A number that is missing from the map counts as not red.
        auto isSet = [](int number) {
            const auto& red = the<GangManager>().getRedStateInfo();
            auto found = red.find(number);
            return found != red.end() && found->second;
        };
        // The marks of the city and flag pages also light the boss tab.
        bool hasTabs = page.number == GANG_PAGE_BOSS; // for these two
        return isSet(page.number) || (hasTabs && (isSet(GANG_PAGE_CITY) || isSet(GANG_PAGE_FLAG)));
    }

    void registerAll(bool isRegister) override {
        TabScreen::registerAll(isRegister);
        // The same flag goes to each line, so what is added on opening is taken off again on
        // closing. A new handler belongs here too.
        addEvent(EventName::UPDATE_MONEY_SHOW, &GangMainModule::showMoney, isRegister);
        addEvent(EventName::GANG_CREATE_MODULE_UPDATE_MAIN_MODULE, &GangMainModule::onMembership, isRegister);
        addEvent(EventName::GANG_MAIN_MODULE_SELECT_PANEL, &GangMainModule::onSelectPanel, isRegister);
        addEvent(EventName::GANG_MAIN_MODULE_REFRESH_RED_STATE, &GangMainModule::refreshRed, isRegister);
        registerCmd(&GangMainModule::onGCEnterSceneRsp, isRegister);
        registerCmd(&GangMainModule::onGCExitGangRsp, isRegister);
        registerCmd(&GangMainModule::onGCDeleteGangNotify, isRegister);
    }

    void doLoad(const Data& loadData) override {
        TabScreen::doLoad(loadData);
        request(CGGetGangGiftStatusReq{});
        if (the<GangManager>().isGangMember()) request(CGGangInfoReq{});
    }

private:
    void showMoney() { updateMoney(_root.get()); }
    void refreshRed() {
        for (const Page& page : Pages) updateRed(page.number);
    }
    void onMembership() {
        // The tabs come first, since membership decides which exist; then the marks are set on
        // them, and at last a page is chosen that fits the new state.
        loadTabs();
        refreshRed();
        select(askedPage({}));
    }
    void onSelectPanel(const SelectPanelEvent& event) {
        if (event.selectId) select(event.selectId);
    }

    void onGCEnterSceneRsp(const GCEnterSceneRsp& entered) {
        if (entered.sceneId == GangManager::CITY_SCENE) closeSelf();
    }
    void onGCExitGangRsp(const GCExitGangRsp&) { leave(); }
    void onGCDeleteGangNotify(const GCDeleteGangNotify&) { leave(); }
    void leave() {
        // The red marks live in GangManager and would outlast this window, so they are cleared
        // before it closes.
        the<GangManager>().cleanRedState();
        closeSelf();
    }
};

ZK_MODULE(GangMainModule)

} // namespace zk
