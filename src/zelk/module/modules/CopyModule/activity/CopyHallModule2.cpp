/*
 * A tabbed screen that decides which activity pages have a tab, which one a caller gets and where
 * red marks show. Everything is keyed by the page number, which callers pass in CopyHall2Data or
 * in a select event and which PageOfRed maps red point ids to. Whether a tab shows may hang on
 * another function than the one in Pages, so tests go through shownBy. The red point triggers live
 * from doLoad to doUnLoad and must be removed with the same ids.
 */
#include "base/Log.h"
#include "core/RedPointManager.h"
#include "events/Copy.h"
#include "loaddata/Boss.h"
#include "module/common/window/TabScreen.h"
#include "module/util/GameUtil.h"
#include "protocol/GameEnum.h"
#include "state/player/FuncManager.h"

#include <algorithm>
#include <map>

namespace zk {
namespace {

constexpr int RealmDays = 12, RealmRed = 17;

// The numbers are names and not positions: page 7 stands first here. Look pages up by number,
// never by index.
const TabScreen::Page Pages[] = {
    {7, "OpenServerFamBossPage", 429, {"image/huodongdating_7.png"}, {"word/huodongdating_7.png"}},
    {4, "FlyBossPage", 384, {"image/huodongdating_4.png"}, {"word/huodongdating_4.png"}},
    {3, "WorldBossPage2", 379, {"image/huodongdating_3.png"}, {"word/huodongdating_3.png"}},
    {5, "FlyTemplePage", 393, {"image/huodongdating_5.png"}, {"word/huodongdating_5.png"}},
    {6, "GoldVipBossPage", 410, {"image/huodongdating_6.png"}, {"word/huodongdating_6.png"}},
    {2, "WorldBossPage", 0, {"image/huodongdating_2.png"}, {"word/huodongdating_2.png"}},
    {1, "HallPage", 0, {"image/huodongdating_1.png"}, {"word/huodongdating_1.png"}},
};

// The function that shows a tab, where it is another than the one that opens it.
const std::map<int, int> ShownBy{{3, 378}, {6, 415}};

const std::map<int, int> PageOfRed{{ENUM::STATUS_ID::FLYBOSS, 3},
                                   {ENUM::STATUS_ID::SINGLEFLYBOSS, 4},
                                   {ENUM::STATUS_ID::CROSSFLYTEMPLE, 5},
                                   {ENUM::STATUS_ID::GOLDVIPRED, 6},
                                   {RealmRed, 7}};

} // namespace

// The hall of activities: what runs today, and the bosses.
class CopyHallModule2 : public TabScreen {
public:
    CopyHallModule2() : TabScreen("word/huodongdating_zi_huodongdating.png", Pages) {}

    bool checkCanOpen(const Data&) override { return true; } // what is still closed says so inside

protected:
    // Without a tab for it now, the first one that is open shows.
    int askedPage(const Data& loadData) const override {
        // 0 means no particular page, both for a number that isn't in Pages and for a page whose
        // tab is hidden now.
        auto asked = std::ranges::find(Pages, loadData.as<CopyHall2Data>().openPage, &Page::number);
        return asked != std::end(Pages) && hasTab(*asked) ? asked->number : 0;
    }

    bool hasTab(const Page& page) const override {
        // The last day with this tab is 11; from day 12 on it is gone even if its function is
        // open.
        if (page.number == 7 && GameUtil::getOpenServerDay() >= RealmDays) return false;
        return the<FuncManager>().getFuncState(shownBy(page));
    }

    bool isRed(const Page& page) override { return _red[page.number]; }

    void registerAll(bool isRegister) override {
        TabScreen::registerAll(isRegister);
        addEvent(EventName::COPY_MODULE_SELECT_PAGE, &CopyHallModule2::onSelectPage, isRegister);
    }

    void build() override {
        TabScreen::build();
        _isBuilt = true;
    }
    void doLoad(const Data& loadData) override {
        // Before build has finished there is nothing to bring up to date; build sets the flag as
        // its last step.
        if (_isBuilt) loadTabs(); // functions may have opened since the last time
        auto asked = std::ranges::find(Pages, loadData.as<CopyHall2Data>().openPage, &Page::number);
        // Tested with the function that shows the tab: asking for page 3 checks 378 and not 379.
        // The page may still fall back to another in askedPage.
        if (asked != std::end(Pages))
            the<FuncManager>().checkLevelAndShowError(shownBy(*asked)); // why it isn't that one
        TabScreen::doLoad(loadData);
        the<RedPointManager>().addRedListTrigger(redIds(), this, {this, &CopyHallModule2::onRed});
    }
    void doUnLoad(const Data& loadData) override {
        the<RedPointManager>().delRedListTrigger(redIds(), this);
        TabScreen::doUnLoad(loadData);
    }

private:
    // Page 6 gives 415 from ShownBy, page 4 isn't listed there and gives its own 384.
    static int shownBy(const Page& page) {
        auto other = ShownBy.find(page.number);
        return other == ShownBy.end() ? page.funcId : other->second;
    }
    // An unknown number is logged as an error, while a known page without a tab is passed over
    // silently.
    void onSelectPage(const IndexEvent& event) {
        auto page = std::ranges::find(Pages, event.index, &Page::number);
        if (page == std::end(Pages)) WRITE_ERROR("on select page error,page index is wrong", "copy module");
        else if (hasTab(*page)) select(event.index);
    }

    static std::vector<int> redIds() {
        std::vector<int> ids;
        for (auto [id, page] : PageOfRed) ids.push_back(id);
        return ids;
    }
    void onRed(int redId, bool state) {
        // at would throw for an id outside the map; redIds registers just the keys of that same
        // map, so the two stay in step.
        int page = PageOfRed.at(redId);
        _red[page] = state;
        updateRed(page);
    }

    std::map<int, bool> _red;
    bool _isBuilt = false;
};

ZK_MODULE(CopyHallModule2)

} // namespace zk
