#include "module/modules/SettingModule/SettingModule.h"

#include "core/Language.h"
#include "engine/Scene.h"
#include "loaddata/Setting.h"
#include "module/LayerManager.h"
#include "module/common/NodeUtil.h"
#include "module/util/Palette.h"
#include "state/player/SettingManager.h"

namespace zk {

ZK_MODULE(SettingModule)

namespace {

constexpr Size WindowSize{790, 580}, TabSize{166, 64};
constexpr Point TabsPlace{-293, 224}, PagePlace{90, -20};
constexpr Size PagePanel{580, 490};

struct Tab {
    std::string_view name, text, page;
};
constexpr Tab Pages[] = {
    {"Base", "setting_SettingBasePage", "SettingBasePage"},
    {"HangUp", "setting_SettingHangUpPage", "SettingHangUpPage"},
};

int firstPage(const SettingData& data) {
    for (int i = 0; i < int(std::size(Pages)); ++i)
        if (Pages[i].name == data.openPageName) return i + 1;
    return data.openPage;
}

} // namespace

void SettingModule::doLoad(const Data& loadData) {
    Modulable::doLoad(loadData);
    _root = new Node;
    _root->pos(the<Scene>().centre())->pin(.5f, .5f);
    the<LayerManager>().getLayer(_moduleCfg->onLayer)->addChild(_root.get());
    NodeUtil::newShield(_root.get());
    _root->add<Window>(WindowSize, "word/shezi_zi_shezhi.png", WindowType::SecondLevel)
        ->onClose({this, &SettingModule::onClose});
    _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", PagePanel)->pos(PagePlace);

    std::vector<std::string> tabs;
    for (const Tab& page : Pages) tabs.push_back(L(page.text));
    TabGroupLook look{.off = "#common2plist/cm_but_tuhuang_normal.png",
                      .on = "#common2plist/cm_but_tuhuang_pressed.png",
                      .offColor = Palette::COLOR_NEW_6,
                      .onColor = Palette::COLOR_NEW_5,
                      .tabSize = TabSize};
    int first = firstPage(loadData.as<SettingData>());
    _root->add<TabGroup>(tabs, look, Callback<void(int)>{this, &SettingModule::showPage})
        ->select(first)
        ->pos(TabsPlace);
    _place = _root->add<Node>()->pos(PagePlace);
    showPage(first);
}

void SettingModule::showPage(int index) {
    if (index >= 1 && index <= int(std::size(Pages))) _pages.show(Pages[index - 1].page, _place);
}

// The players around the hero change only now, not with each step of the selector.
void SettingModule::onClose() {
    the<SettingManager>().sendSettingPlayerEven();
    closeSelf();
}

void SettingModule::doUnLoad(const Data& loadData) {
    the<SettingManager>().requestSettingSaveData();
    _pages.dispose();
    if (Ref<Node> root = std::exchange(_root, nullptr)) root->remove();
    Modulable::doUnLoad(loadData);
}

} // namespace zk
