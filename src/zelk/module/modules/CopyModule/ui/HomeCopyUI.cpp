/*
 * Shows one of three home panels in the copy's info panel, along with a button back to the main
 * city. Loading picks panel 1, and later the event UPDATE_HOME_INFO_TYPE_UI brings the number of
 * the panel to switch to; both ways meet in select().
 */
#include "core/ClassRegistry.h"
#include "engine/Button.h"
#include "events/Copy.h"
#include "module/PageHost.h"
#include "module/common/GameUtilNodes.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"

namespace zk {
namespace {

constexpr std::string_view Panels[] = {"HomeBaseInfoPanel", "HomeBossInfoPanel", "HomeSpaInfoPanel"};

// The homeland: the home itself, its beast or its spring, and the way back to the city.
class HomeCopyUI : public CopyInfoUI {
public:
    void dispose() override {
        if (!isDisposed()) _pages.dispose();
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        _root->add<Button>("#main2plist/cm_but_tuichua_normal.png")
            ->name("exit")
            ->z(1)
            ->pos(PanelWidth + 30, -28)
            ->onTap({this, [] { GameUtil::toMainCity(); }});
    }
    void registerAll(bool isRegister) override {
        addEvent(EventName::UPDATE_HOME_INFO_TYPE_UI, &HomeCopyUI::select, isRegister);
    }
    void doLoad(const Data&) override { select(1); }

private:
    void select(int panel) {
        // Numbers outside 1 to 3 are ignored, and so is the panel already shown, so that a
        // repeated event doesn't show it again.
        if (panel < 1 || panel > int(std::size(Panels)) || panel == _selected) return;
        _selected = panel;
        _pages.show(Panels[panel - 1], _root.get());
    }

    PageHost _pages;
    int _selected = 0; // from 1
};

} // namespace
ZK_CLASS(HomeCopyUI)
} // namespace zk
