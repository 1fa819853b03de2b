/*
 * Holds one page at a time, either the choice of chapters or a single chapter, and swaps them on
 * request. Both the load data and ORIGIN_CHANGE_PAGE end in selectPage, which unloads the present
 * page before it shows the next.
 */
#include "engine/Button.h"
#include "engine/Scene.h"
#include "events/Growth.h"
#include "loaddata/Origin.h"
#include "module/UIManager.h"
#include "module/UIModule.h"

namespace zk {

// The origins: a choice of chapters, and the chapter that is chosen.
class OriginModule : public UIModule {
protected:
    void build() override {
        constexpr float Inset = 60;
        Size screen = the<Scene>().size();
        // Stands 60 inside the upper right corner. The pages join the same root later, and z 100
        // keeps the button above them.
        _root->add<Button>("image/benyuan_btn_fanhui_normal.png")
            ->pos(screen.width / 2 - Inset, screen.height / 2 - Inset)
            ->pin(1, 1)
            ->z(100)
            ->onTap({this, &OriginModule::onClose});
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& asked = loadData.as<OriginLoadData>();
        selectPage(asked.openPage, asked.index, asked.id);
        the<UIManager>().addUIShowEffect(_root.get(), {this, [this](const TouchEvent&) { onClose(); }});
    }
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::ORIGIN_CHANGE_PAGE, &OriginModule::onChangePage, isRegister);
    }

private:
    void selectPage(int pageType, int index, int id) {
        _pages.unload();
        // Type 2 is a chapter; any other number opens the choice, and index and id are then
        // dropped.
        if (pageType == 2) _pages.show("OriginPanel", _root.get(), OriginLoadData{.index = index, .id = id});
        else _pages.show("OriginEnterPanel", _root.get());
    }
    // Id 0 asks for no particular origin and leaves the choice to the chapter's page.
    void onChangePage(const PageEvent& page) { selectPage(page.pageType, page.index, 0); }
};

ZK_MODULE(OriginModule)

} // namespace zk
