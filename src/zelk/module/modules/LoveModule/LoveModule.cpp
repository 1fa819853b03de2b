/*
 * Hosts the couple's pages in a tabbed frame. Loading stores the data, lists the tabs, picks the
 * first one and hands the frame the callbacks that decide on tabs and show pages; showPage() then
 * puts the page into _place, made with the current _data. Opening the module again only replaces
 * that data and selects another tab. Events refresh the money and the red marks, and unloading
 * disposes of the pages before the frame.
 */
#include "base/Log.h"
#include "core/Language.h"
#include "engine/AudioManager.h"
#include "events/Friend.h"
#include "events/Role.h"
#include "events/World.h"
#include "loaddata/Love.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/MoneyBar.h"
#include "module/common/window/BgPage.h"
#include "module/manager/TipsWordManager.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopySceneManager.h"
#include "state/people/ChildManager.h"
#include "state/people/LoveManager.h"

namespace zk {
namespace {

constexpr Point Middle{-54, -24}; // of the window's room
constexpr int CloseSound = 2002;
// Tabs count from 1 and showPage() subtracts one, so tab 1 is LoveInfoPanel. Reordering this list
// would put pages under the wrong tabs.
constexpr std::string_view Pages[] = {"LoveInfoPanel",   "RingsPanel",    "LovePanel",
                                      "LoveFlowerPanel", "LoveCopyPanel", "ChildBirthPanel"}; // LoveManager::Type

// Tabs up to Ring are there for everybody. The later ones need a marriage or a divorce, and Birth
// also goes once checkChildBorn() holds.
bool hasTab(int tab) {
    auto& love = the<LoveManager>();
    if (tab <= LoveManager::Ring) return true;
    if (tab == LoveManager::Birth && the<ChildManager>().checkChildBorn()) return false;
    return love.isMarry() || love.isDivorece();
}

// What a couple has together. Its tabs are those of the moment at which it was opened.
class LoveModule : public UIModule {
public:
    // Page 0 asks for none in particular and leaves everything as it is. The range check guards
    // the index into Pages, and _data is replaced before selectIndex() so that the page is made
    // with the new data.
    void reOpenUpdate(const Data& loadData) override {
        int page = loadData.as<LoveData>().openPage;
        if (!page || !_frame) return;
        if (page < 1 || page > int(std::size(Pages))) {
            WRITE_ERROR("on select page error,page index is wrong", "copy module");
            return;
        }
        _data = loadData;
        _frame->selectIndex(page);
    }

protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::UPDATE_MONEY_SHOW, &LoveModule::showMoney, isRegister);
        addEvent(EventName::LOVE_MODULE_CHECK_RED_WIDGET, &LoveModule::showRed, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData;
        std::vector<BgTab> tabs;
        for (int tab = 1; tab <= lastTab(); ++tab) {
            std::string icon = "image/qingyuan_biaoqian_" + std::to_string(tab) + ".png";
            tabs.push_back({.iconNormal = icon, .wordNormal = L("love_new_biaoqian_" + std::to_string(tab))});
        }
        // The local reference keeps the frame alive until load() returns, even if a page closes
        // the module and doUnLoad() clears _frame meanwhile. _frame and _place are set first
        // because load() can already show a page.
        Ref<BgPage> frame = new BgPage(_root.get());
        _frame = frame;
        _place = _root->add<Node>()->pos(Middle)->z(1);
        frame->load({.title = "情缘",
                     .closeFunc = {this, &LoveModule::closeSelf},
                     .tabList = std::move(tabs),
                     .checkShow = {this, &hasTab},
                     .checkOpen = {this, &LoveModule::mayShow},
                     .onTouchTab = {this, &LoveModule::showPage},
                     .selectIndex = firstTab()});
        if (!_frame) return; // a page has closed it
        showMoney();
        the<UIManager>().addUIShowEffect(_root.get(), {});
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
        showRed();
    }

    void doUnLoad(const Data& loadData) override {
        _pages.dispose();
        // _frame is empty by the time dispose() runs, so showRed() or reOpenUpdate() called during
        // it would do nothing.
        if (Ref<BgPage> frame = std::exchange(_frame, {})) frame->dispose();
        _data = {};
        the<AudioManager>().playAudio(CloseSound);
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
        UIModule::doUnLoad(loadData);
    }

private:
    // Birth comes last, so leaving it out changes no other tab's number.
    static int lastTab() { return the<ChildManager>().checkChildBorn() ? LoveManager::Copy : LoveManager::Birth; }
    // A page that is out of range or has no tab for this player falls back to Info, as does 0.
    int firstTab() const {
        int asked = _data.as<LoveData>().openPage;
        return asked >= 1 && asked <= lastTab() && hasTab(asked) ? asked : int(LoveManager::Info);
    }
    // Every tab but Copy passes unchecked.
    bool mayShow(int tab) {
        if (tab != LoveManager::Copy || the<CopySceneManager>().checkToSceneAndShowReason(CopyDef::LOVE_ID))
            return true;
        the<TipsWordManager>().showKey("copy_new_bunengjinfuben_2");
        return false;
    }
    void showPage(int tab, int) { _pages.show(Pages[tab - 1], _place.get(), _data); }

    void showMoney() { updateMoney(_root.get()); }
    void showRed() {
        // Testing _frame on each pass makes the event harmless while there is no frame.
        for (int tab = 1; _frame && tab <= lastTab(); ++tab)
            _frame->setTabRed(tab, the<LoveManager>().getRedRedState(tab));
    }

    Data _data; // what pages are made with
    Ref<BgPage> _frame;
    Ref<Node> _place;
};

} // namespace
ZK_MODULE(LoveModule)
} // namespace zk
