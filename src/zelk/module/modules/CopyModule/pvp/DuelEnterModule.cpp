#include "core/Language.h"
#include "core/Notices.h"
#include "engine/CheckBox.h"
#include "loaddata/Arena.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/UIUtilWidgets.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/player/FuncManager.h"

namespace zk {
namespace {

constexpr int AcrossFunction = 362;

// Before a duel: what it is about and what it brings, or its ranking.
class DuelEnterModule : public UIModule {
protected:
    DuelEnterModule(std::string_view title, std::string_view activity, std::string_view ranking)
        : _title(title), _names{activity, ranking} {}

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &DuelEnterModule::onClose});
        auto* window = _root->add<Window>(Size{810, 580}, _title, WindowType::SecondLevel);
        window->onClose({this, &DuelEnterModule::onClose});
        TabGroupLook look{.off = UIUtil::COMMON_CHECKBOX_BUTTON_Q_WHITE,
                          .on = "#common2plist/cm_but_yeqianheng_pressed.png",
                          .offColor = Palette::COLOR_NEW_6,
                          .onColor = Palette::COLOR_NEW_5,
                          .inRow = true,
                          .margin = 6,
                          .tabSize = {145, 46}};
        std::vector<std::string> labels{L("pvp_enter_huodong"), L("pvp_enter_jifen")};
        _tabs = window->add<TabGroup>(labels, look, Callback<void(int)>{this, &DuelEnterModule::choose});
        _tabs->pos(-226, 196);
        _place = window->add<Node>()->pos(0, -46);
        choose(std::clamp(askedPage(loadData), 1, 2));
    }
    virtual int askedPage(const Data& loadData) const = 0;

private:
    void choose(int page) {
        _tabs->select(page);
        _pages.show(_names[page - 1], _place.get());
    }
    void onClose() { the<UIManager>().addUICloseEffect(_moduleName); }

    std::string_view _title, _names[2];
    Ref<TabGroup> _tabs;
    Ref<Node> _place;
};

} // namespace

class PVPEnterModule : public DuelEnterModule {
public:
    PVPEnterModule() : DuelEnterModule("word/xianjiedoufa_zi_xianjiedoufa.png", "PVPActPanel", "PVPRankPanel") {}

protected:
    int askedPage(const Data& loadData) const override { return loadData.as<PVPEnterData>().openPage; }
};
ZK_MODULE(PVPEnterModule)

class PVPAcrossEnterModule : public DuelEnterModule {
public:
    PVPAcrossEnterModule() : DuelEnterModule("word/kuafu_zi_kuafu.png", "PVPAcrossActPanel", "PVPAcrossRankPanel") {}
    bool checkCanOpen(const Data&) override {
        bool isOpen = the<FuncManager>().getFuncState(AcrossFunction);
        if (!isOpen) tellKey("copy_new_huodongshangweikaiqi");
        return isOpen;
    }

protected:
    int askedPage(const Data& loadData) const override { return loadData.as<PVPAcrossEnterData>().openPage; }
};
ZK_MODULE(PVPAcrossEnterModule)

} // namespace zk
