#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Scene.h"
#include "events/Copy.h"
#include "events/Main.h"
#include "loaddata/Homeland.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"

namespace zk {
namespace {

constexpr std::string_view Pages[] = {"HomeBaseInfoPanel", "HomeBossInfoPanel", "HomeSpaInfoPanel"};
constexpr float FromTop = 254, FoldWay = 270; // below the title of the box beside it

// What there is to the home around the player, at the left side of the screen, and the way out of it.
class HomeInfoModule : public UIModule {
protected:
    void build() override {
        _root->add<Button>("#main2plist/cm_but_tuichua_normal.png")
            ->name("exit")
            ->pos(306, -40)
            ->onTap({this, [] { GameUtil::toMainCity(); }});
    }
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::UPDATE_HOME_INFO_TYPE_UI, &HomeInfoModule::onPage, isRegister);
        addEvent(EventName::MAIN_MIN_MENU_EXPAND, &HomeInfoModule::onExpand, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _root->pos(-2, the<Scene>().size().height - FromTop)->pin(0, 1);
        _isFolded = false;
        int page = loadData.as<HomeInfoData>().openPage;
        show(page >= 1 && page <= int(std::size(Pages)) ? page : 1);
    }

private:
    void show(int page) {
        _page = page;
        _pages.show(Pages[page - 1], _root.get());
    }
    void onPage(int page) {
        if (page >= 1 && page <= int(std::size(Pages)) && page != _page) show(page);
    }
    void onExpand(bool wasFolded) { // the box beside it does the same
        if (wasFolded != _isFolded) return;
        _isFolded = !wasFolded;
        _root->run(moveBy(.2f, {wasFolded ? FoldWay : -FoldWay, 0}));
    }

    int _page = 1;
    bool _isFolded = false;
};

} // namespace
ZK_MODULE(HomeInfoModule)
} // namespace zk
