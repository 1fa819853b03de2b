/*
 * Fills a side panel with seven lines about the current home and two buttons whose labels depend
 * on whether the home is the player's own or someone else's. HomeSidePage lays out the lines and
 * runs the timer, while this class supplies the values from HomelandManager. Messages only trigger
 * a redraw and are not read, so the manager must be up to date before they are handled.
 */
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "loaddata/Homeland.h"
#include "module/ModuleManager.h"
#include "module/modules/HomelandModule/common/infoPanel/HomeSidePage.h"
#include "state/people/HomelandManager.h"

namespace zk {

// Whose home this is, and how far it has been built.
class HomeBaseInfoPanel : public HomeSidePage {
public:
    explicit HomeBaseInfoPanel(Node* container) : HomeSidePage(container) {
        // The order fixes the indexes passed to value() below: 0 is the home's name and 6 the
        // spring's remaining time.
        addLines({"家园名字:", "宅邸:", "围墙:", "兽园:", "温泉:", "护院神兽:", "温泉剩余时间:"}, 25);
        _buttons = addButtons("", "", {this, &HomeBaseInfoPanel::onButton});
    }

protected:
    std::string_view timer() const override { return "HomeBaseInfoPanel.updateTime"; }
    void registerAll(bool isRegister) override {
        // The first two messages redraw the whole panel, including whose home it is and the
        // buttons. The other four refresh the lines alone.
        registerCmd(&HomeBaseInfoPanel::onAll<GCGetHomeDataRsp>, isRegister);
        registerCmd(&HomeBaseInfoPanel::onAll<GCHomeUpDogStateNotify>, isRegister);
        registerCmd(&HomeBaseInfoPanel::onLines<GCHomeReNameRsp>, isRegister);
        registerCmd(&HomeBaseInfoPanel::onLines<GCHomeUpgradeRsp>, isRegister);
        registerCmd(&HomeBaseInfoPanel::onLines<GCHomeBuildWenRsp>, isRegister);
        registerCmd(&HomeBaseInfoPanel::onLines<GCHomeUpBossRsp>, isRegister);
    }
    void doLoad(const Data& loadData) override {
        HomeSidePage::doLoad(loadData);
        updatePanel();
    }
    void onSecond() override { value(6)->set(the<HomelandManager>().getSpaRetainTimeStr()); }

private:
    template <class Message> void onAll(const Message&) { updatePanel(); }
    template <class Message> void onLines(const Message&) { updateInfoUI(); }

    void updatePanel() {
        // Set before the two updates, since both read _isOther.
        _isOther = the<HomelandManager>().getHomeInfoType() == HomelandManager::InfoType::Other;
        updateInfoUI();
        updateTouchBtn();
    }

    void updateInfoUI() {
        const auto& homes = the<HomelandManager>();
        // A part that is not there shows 无 whatever its level: level 3 gives 3级 if present. The
        // house is passed as present in every case.
        auto level = [](int level, bool isThere) { return isThere ? std::to_string(level) + "级" : std::string("无"); };
        caption(0)->text(_isOther ? homes.getHomeData().hostName + "的家园:" : "我的家园:");
        value(0)->set(homes.getHomeName());
        value(1)->set(level(homes.getHomeLevel(), true));
        value(2)->set(level(homes.getHomeGateLevel(), homes.isOpenHomeGate()));
        value(3)->set(level(homes.getHomeBossGardenLevel(), homes.isOpenHomeBossGarden()));
        value(4)->set(level(homes.getHomeWenLevel(), homes.isBuildSpa()));
        value(5)->set(homes.getHomeSeeDoorDogName());
        placeValue(0);
    }

    void updateTouchBtn() {
        std::vector<std::string> labels = the<HomelandManager>().getHomeInfoBtnTextCfg(_isOther);
        // Fits the labels to the two buttons: a missing one becomes empty and a surplus one is
        // dropped.
        labels.resize(_buttons.size());
        for (std::size_t i = 0; i < _buttons.size(); ++i) _buttons[i]->text(labels[i])->name(labels[i]);
    }

    void onButton(Button* button) {
        using Talk = HomelandManager::NpcTalkType;
        auto& modules = the<ModuleManager>();
        // The label doubles as the button's name and picks the action, so the configured texts
        // must match these strings exactly. An empty or unknown name does nothing.
        const std::string& label = button->name();
        if (label == "建造家园") modules.open(HomeNpcTalkData{int(Talk::SelfHome)});
        else if (label == "进入家园") modules.open(HomeNpcTalkData{int(Talk::OtherHome)});
        else if (label == "拜访他人") modules.open("HomeVisit");
        else if (label == "拜访记录") modules.open("HomeVisitRecord");
    }

    std::array<Button*, 2> _buttons;
    bool _isOther = false;
};
ZK_PAGE(HomeBaseInfoPanel)

} // namespace zk
