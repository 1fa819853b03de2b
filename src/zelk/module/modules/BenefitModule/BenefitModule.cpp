/*
 * Shows a window with a column of tabs and one benefit page beside it. On loading, the table of
 * pages is filtered down to those open now, and the tabs are made from that list, so tab n belongs
 * to entry n - 1 of _open. The load data, a tap on a tab and the select event all end in select,
 * which moves the tab, refreshes the red marks and swaps the page. The chosen page is stored in
 * BenefitManager, where a later opening without a page of its own finds it.
 */
#include "core/Language.h"
#include "device/GameLauncher.h"
#include "engine/AudioManager.h"
#include "engine/CheckBox.h"
#include "engine/Sprite.h"
#include "events/Activity.h"
#include "loaddata/Benefit.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/MoneyBar.h"
#include "module/manager/ModuleOpenCheckManager.h"
#include "state/activity/BenefitManager.h"

#include <algorithm>

namespace zk {
namespace {

using Pages = BenefitManager::PageId;

constexpr Size WindowSize{1155, 665}, Column{270, 575}, Tab{260, 68};
constexpr Point ColumnAt{-416, -20}, PageAt{138, -22}, MoneyAt{125, 307};
constexpr Color Chosen{162, 95, 58, 255}, Other{113, 138, 151, 255};

struct Page {
    int id;
    std::string_view name, title;
};
// The order here is the order of the tabs, less the pages that isOpen turns down.
constexpr Page All[] = {
    {Pages::kSign, "SignInPanel", "fuli_qiandaojianli"},
    {Pages::kLevelGift, "benefit::LevelGiftPanel", "fuli_dengjilibao"},
    {Pages::kNotice, "NoticeUpdatePanel", "fuli_noticeName"},
    {Pages::kOnline, "OnlinePanel", "fuli_zaixiangjianli"},
    {Pages::kBlessing, "BlessingPanel", "fuli_qifu"},
    {Pages::kCDKey, "KeyRewardPanel", "fuli_jihuoma"},
    {Pages::kSit, "SitPanel", "fuli_dazuo"},
};

// Whether there is anything to show there at all.
bool hasContent(int page) {
    const auto& benefits = the<BenefitManager>();
    if (page == Pages::kLogin) return benefits.checkLoginOpen();
    if (page == Pages::kLevelGift) return !benefits.checkLevelGiftgettedAll();
    // Pages without a condition of their own count as having content.
    return page != Pages::kNotice || benefits.getNoticeData();
}

bool isOpen(int page) {
    if (page == Pages::kCDKey) return !GameLauncher::IS_AUDIT_VERSION;
    // Both pages hang on the same "LevelGift" check, and on having content as well.
    bool waitsForLevel = page == Pages::kLevelGift || page == Pages::kNotice;
    return hasContent(page) && (!waitsForLevel || the<ModuleOpenCheckManager>().checkOpen("LevelGift"));
}

} // namespace

// What the game gives to who comes back, a page for each kind.
class BenefitModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::BENEFI_RED_POIND_EVENT, &BenefitModule::updateReds, isRegister);
        addEvent(EventName::BENEFIT_MODULE_SELECT_PAGE, &BenefitModule::select, isRegister);
    }
    void build() override {
        auto* window = NodeUtil::newBgLevel2(
            _root.get(),
            {.size = WindowSize, .title = "word/qifu_zi_fuli.png", .closeFunc = {this, &BenefitModule::onClose}});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Column)->pos(ColumnAt);
        _place = _root->add<Node>()->pos(PageAt);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Kept just while doLoad runs, so the page selected here gets the opening data and pages
        // chosen later by tab get an empty one.
        _asked = loadData;
        updateMoney(_root.get(), MoneyAt);
        addTabs();
        int page = loadData.as<BenefitData>().openPage;
        // 0 means that the caller asked for no page, so the one stored by the last select is
        // taken.
        if (!page) page = the<BenefitManager>().getShowIndex();
        select(hasContent(page) ? page : int(Pages::kSign));
        _asked = {};
    }

private:
    void addTabs() {
        _open.clear();
        std::vector<std::string> titles;
        // Titles and _open grow together. If one were filled without the other, taps would lead to
        // the wrong pages.
        for (const Page& page : All)
            if (isOpen(page.id)) _open.push_back(page), titles.push_back(L(page.title));
        _tabs = _root->add<TabGroup>(titles,
                                     TabGroupLook{.off = "#common2plist/cm_but_tuhuanga_normal.png",
                                                  .on = "#common2plist/cm_but_tuhuanga_pressed.png",
                                                  .fontSize = 28,
                                                  .offColor = Other,
                                                  .onColor = Chosen,
                                                  .margin = 2,
                                                  .tabSize = Tab},
                                     Callback<void(int)>{this, &BenefitModule::onTab});
        // The tabs start near the top edge of the column: -20 + 575 / 2 - 4 = 263.5.
        _tabs->pos(ColumnAt.x, ColumnAt.y + Column.height / 2 - 4);
        updateReds();
    }
    void onTab(int index) {
        // Tabs count from 1 and _open from 0, so tab 3 is _open[2].
        int page = _open[std::size_t(index) - 1].id;
        if (page == _shown) return;
        select(page);
        the<AudioManager>().playAudio(2003);
    }
    void select(const int& pageId) {
        auto page = std::ranges::find(_open, pageId, &Page::id);
        // A page that has no tab now is ignored, and what is shown stays.
        if (page == _open.end()) return;
        _tabs->select(int(page - _open.begin()) + 1);
        updateReds();
        // Stores the new page and compares the old one in one step. Selecting the shown page again
        // still refreshes tab and marks, but doesn't show the page anew.
        if (std::exchange(_shown, pageId) == pageId) return;
        the<BenefitManager>().setShowIndex(pageId);
        _pages.show(page->name, _place.get(), _asked);
    }
    void updateReds() {
        // The mark sits at x = 260 / 2 - 22 = 108 from the tab's origin. With _open empty no tab
        // is touched.
        for (int i = 0; i < std::ssize(_open); ++i)
            UIUtil::updateObjRedWid(_tabs->tab(i + 1), the<BenefitManager>().canGetByIndex(_open[std::size_t(i)].id),
                                    Point{Tab.width / 2 - 22, 14});
    }
    void doUnLoad(const Data& loadData) override {
        // Without this reset, reopening on the same page would look like no change to select, and
        // the page wouldn't be shown.
        _shown = 0;
        UIModule::doUnLoad(loadData);
        _tabs = nullptr;
        _open.clear();
    }

    std::vector<Page> _open; // in the order of their tabs
    TabGroup* _tabs = nullptr;
    Ref<Node> _place;
    Data _asked; // for pages that are made now
    int _shown = 0;
};
ZK_MODULE(BenefitModule)

} // namespace zk
