/*
 * Joins the page for items and the page for equipment in one tabbed screen. The table of pages
 * goes to the TabScreen base, while askedPage() and isRed() supply the page to open and the red
 * marks. Two events refresh those marks, one for each tab.
 */
#include "core/RedPointManager.h"
#include "events/Forge.h"
#include "events/Main.h"
#include "loaddata/Compound.h"
#include "module/common/window/TabScreen.h"
#include "state/item/CompoundManager.h"

#include <algorithm>

namespace zk {

static constexpr int Items = 1, Equipment = 2; // pages

// Where items and equipment are made out of others.
class CompoundModule : public TabScreen {
public:
    CompoundModule();

protected:
    int askedPage(const Data& loadData) const override;
    bool isRed(const Page& page) override;
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    // The event speaks of one type, but this tab stands for all kinds of items, so its type and
    // state go unused here.
    void onRed(const CompoundRedEvent&) { updateRed(Items); }
    void onIcon(const IconStateEvent&) { updateRed(Equipment); }
};

ZK_MODULE(CompoundModule)

namespace {

const TabScreen::Page Pages[] = {
    {Items,
     "CompoundPanel",
     307,
     {"image/daojuhecheng1.png", "image/daojuhecheng2.png"},
     {"word/hecheng_daojuhui.png", "word/hecheng_daojuliang.png"}},
    {Equipment,
     "EquipCompoundPanel",
     308,
     {"image/zhuangbei1.png", "image/zhuangbei2.png"},
     {"word/hecheng_zhuangbeihui.png", "word/hecheng_zhuangbeiliang.png"}},
};

} // namespace

CompoundModule::CompoundModule()
    : TabScreen("word/hecheng_zi_hecheng.png", Pages, EventName::COMPOUND_MODULE_SELECT_PAGE) {}

void CompoundModule::registerAll(bool isRegister) {
    TabScreen::registerAll(isRegister);
    addEvent(EventName::COMPOUND_MODULE_CLOSE, &CompoundModule::onClose, isRegister);
    addEvent(EventName::COMPOUND_REDWID_EVENT, &CompoundModule::onRed, isRegister);
    addEvent(EventName::ICON_FULL_STATE_CHANGE_EVENT, &CompoundModule::onIcon, isRegister);
}

void CompoundModule::doLoad(const Data& loadData) {
    const auto& asked = loadData.as<CompoundData>();
    // Stored before the base loads, because CompoundPanel::load() fetches the wanted formula from
    // the manager. A first of 0 names no formula and leaves the manager as it is.
    if (asked.first) the<CompoundManager>().setOpenData(CompoundItemEvent{asked.first, asked.second});
    TabScreen::doLoad(loadData);
}

int CompoundModule::askedPage(const Data& loadData) const { return loadData.as<CompoundData>().openPage; }

// The kinds of items that can be made all stand on the first page.
bool CompoundModule::isRed(const Page& page) {
    // Equipment relies on the mark of its icon, which is why onIcon() refreshes this tab; items
    // are looked through kind by kind below.
    if (page.number == Equipment) return the<RedPointManager>().isIconMarked(CompoundManager::Icon);
    auto canMake = [](const auto& kind) { return the<CompoundManager>().canCompound(kind.first); };
    return std::ranges::any_of(the<CompoundManager>().getFormulaMenu(), canMake);
}

} // namespace zk
