/*
 * Opens a tabbed window over a table of three pages. TabScreen receives the table and the
 * page-select event; askedPage tells which page to open and isRed whether a tab has its red point.
 * Two more events close the window and refresh the first tab's point.
 */
#include "core/RedPointManager.h"
#include "events/Growth.h"
#include "events/Main.h"
#include "loaddata/Rubbles.h"
#include "module/common/window/TabScreen.h"
#include "protocol/GameEnum.h"
#include "state/player/FuncManager.h"

namespace zk {

// Where runes are worn, taken apart and bought with fragments.
class RubblesModule : public TabScreen {
public:
    RubblesModule();

protected:
    int askedPage(const Data& loadData) const override;
    bool isRed(const Page& page) override;
    void registerAll(bool isRegister) override;

private:
    void onIconState(const IconStateEvent& icon);
};

ZK_MODULE(RubblesModule)

namespace {

enum : int { Wearing = 1, Function = 451, WearingRed = 122 };
// The numbers must run from 1 without gaps, since askedPage checks them against the size of this
// table.
const TabScreen::Page Pages[] = {
    {Wearing, "RubblesDressPanel", 0, {"#main2plist/icon_164.png"}, {"镶嵌"}},
    {2, "RubblesRecyclePanel", 0, {"icon/item/icon_fuwenjinghua.png"}, {"分解"}},
    {3, "RubblesExchangePanel", 0, {"image/icon_rubbleFragment.png"}, {"兑换"}},
};

} // namespace

RubblesModule::RubblesModule() : TabScreen("符石", Pages, EventName::RUBBLES_MODULE_SELECT_PAGE) {}

void RubblesModule::registerAll(bool isRegister) {
    TabScreen::registerAll(isRegister);
    addEvent(EventName::RUBBLES_MODULE_CLOSE, &RubblesModule::onClose, isRegister);
    addEvent(EventName::ICON_FULL_STATE_CHANGE_EVENT, &RubblesModule::onIconState, isRegister);
}

int RubblesModule::askedPage(const Data& loadData) const {
    int page = loadData.as<RubblesData>().openPage;
    // With three pages, 2 is taken as asked, while 0 or 4 falls back to 1.
    return page >= 1 && page <= int(std::size(Pages)) ? page : Wearing;
}

bool RubblesModule::isRed(const Page& page) {
    // The red state counts only while the function is open; tabs 2 and 3 give false.
    return page.number == Wearing && the<FuncManager>().getFuncState(Function) &&
           the<RedPointManager>().getRedState(WearingRed);
}

void RubblesModule::onIconState(const IconStateEvent& icon) {
    if (icon.type == ENUM::ICON_ID::RUBBLES) updateRed(Wearing);
}

} // namespace zk
