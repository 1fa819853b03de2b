/*
 * Builds the festival window with its column of tabs and shows the page of the chosen tab in it.
 * One table ties a tab's type, label, page and red dot together, and its order is the order of the
 * column. Tabs are counted from 1 and the table from 0, so code that crosses between them shifts
 * by one. build() must have run before doLoad(), which selects a tab and sets the dots on nodes
 * made there.
 */
#include "core/RedPointManager.h"
#include "events/World.h"
#include "loaddata/MagpieFestival.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/activity/ActivityPage.h"
#include "module/common/choice/TabColumn.h"
#include "module/common/item/MoneyBar.h"
#include "module/common/window/Window.h"
#include "module/manager/ScreenEffectManager.h"
#include "state/activity/MagpieFestivalManager.h"

#include <algorithm>
#include <cctype>
#include <iterator>

namespace zk {
namespace {

constexpr Size Frame{885, 575};
constexpr Point PagePlace{-20, -23};
struct Tab {
    int type;
    std::string_view name, page;
    int red = 0; // id of its red dot
};
// The last entry names no dot, so its id stays 0 and updateRedPoint() leaves that tab without one.
constexpr Tab Tabs[] = {
    {MagpieFestivalManager::type_record, "七夕累充", "RecordPanel", MagpieFestivalManager::RecordRed},
    {MagpieFestivalManager::type_instrument, "集字兑换", "InstrumentPanel", MagpieFestivalManager::InstrumentRed},
    {MagpieFestivalManager::type_home, "洞天家园", "HomePanel"}};

} // namespace

// The magpie festival: its bridge, its four words, and the way home.
class MagpieFestivalModule : public UIModule {
protected:
    void build() override {
        auto* window = _root->add<Window>(Frame, _moduleCfg ? _moduleCfg->moduleShowName : "");
        window->onClose({this, &MagpieFestivalModule::onClose});
        updateMoney(window, Point{Frame.width / 2 - 475, Frame.height / 2 - 35});
        std::vector<std::string> names;
        for (const Tab& tab : Tabs) names.emplace_back(tab.name);
        _tabs = window->add<TabColumn>(names, Size{50, 130}, Callback<void(int)>{this, &MagpieFestivalModule::choose});
        _tabs->pos(Frame.width / 2 + 22, Frame.height / 2 - 70);
        _place = window->add<Node>()->pos(PagePlace);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {});
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
        int asked = loadData.as<MagpieFestivalData>().openPage;
        // An openPage of 0 means no wish, and the usual page is taken. A type that isn't in the
        // table lands on tab 1; the second entry, at index 1, gives tab 2.
        auto found = std::ranges::find(Tabs, asked ? asked : usualPage(), &Tab::type);
        choose(found == std::end(Tabs) ? 1 : int(found - Tabs) + 1);
        the<RedPointManager>().addRedListTrigger(
            {MagpieFestivalManager::RecordRed, MagpieFestivalManager::InstrumentRed}, this,
            {this, &MagpieFestivalModule::updateRedPoint});
        updateRedPoint();
        // This has to follow choose(), which ends any welcome and would cut this one off at once.
        the<ScreenEffectManager>().welcome(_root.get(), _moduleName, the<MagpieFestivalManager>().getRecordActId());
    }

    void doUnLoad(const Data& loadData) override {
        the<ScreenEffectManager>().endWelcome();
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
        // Takes back the trigger set in doLoad(), with the same ids and the same owner.
        the<RedPointManager>().delRedListTrigger(
            {MagpieFestivalManager::RecordRed, MagpieFestivalManager::InstrumentRed}, this);
        UIModule::doUnLoad(loadData);
    }

private:
    // The module's row may name one behind a "|".
    int usualPage() const {
        // Just the last character is read, so a name ending in "|2" gives type 2. The search for
        // "|" comes first and rules out an empty name, on which back() would be undefined; the
        // cast is there because isdigit() doesn't accept negative values.
        const std::string name = _moduleCfg ? _moduleCfg->moduleName : "";
        bool isTold = name.find('|') != std::string::npos && std::isdigit(static_cast<unsigned char>(name.back()));
        return isTold ? name.back() - '0' : int(MagpieFestivalManager::type_record);
    }

    // Expects a tab from 1 to the size of the table, and doesn't check it.
    void choose(int tab) {
        the<ScreenEffectManager>().endWelcome();
        _tabs->select(tab);
        const Tab& chosen = Tabs[tab - 1];
        auto& festival = the<MagpieFestivalManager>();
        int activityId = chosen.type == MagpieFestivalManager::type_instrument ? festival.getInstrumentActId()
                                                                               : festival.getRecordActId();
        _pages.show(chosen.page, _place.get(), ActivityPageData{activityId, activityId, 0});
    }

    void updateRedPoint() {
        for (int tab = 1; tab <= int(std::size(Tabs)); ++tab)
            _tabs->red(tab, Tabs[tab - 1].red && the<RedPointManager>().getRedState(Tabs[tab - 1].red));
    }

    TabColumn* _tabs = nullptr;
    Ref<Node> _place;
};
ZK_MODULE(MagpieFestivalModule)

} // namespace zk
