/*
 * Fills a six-line side panel about the home's spring and sends the player into the water or out
 * of it. Answers about the home redraw the whole panel, a player data update touches only the
 * money line, and the base's timer renews the gain and the time left. Lines are addressed by
 * number, so the order of the captions in the constructor and the numbers given to value() must
 * change together.
 */
#include "engine/Button.h"
#include "engine/RichText.h"
#include "module/common/GameUtilNodes.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/HomelandModule/common/infoPanel/HomeSidePage.h"
#include "module/util/GameUtil.h"
#include "state/people/HomelandManager.h"
#include "state/player/RoleManager.h"

namespace zk {

// The spring, what it gives, and the ways into it and out.
class HomeSpaInfoPanel : public HomeSidePage {
public:
    explicit HomeSpaInfoPanel(Node* container) : HomeSidePage(container) {
        addLines({"家园名字:", "温泉:", "温泉效果:", "当前收益:", "我的家园币:", "今日温泉剩余时间:"}, 27);
        _gain = _root->add<Node>()->anchor(0, .5f)->pos(value(3)->pos());
        addButtons("泡温泉", "离开温泉", {this, &HomeSpaInfoPanel::onButton});
    }

protected:
    std::string_view timer() const override { return "HomeSpaInfoPanel.updateTime"; }
    void registerAll(bool isRegister) override {
        registerCmd(&HomeSpaInfoPanel::onHome<GCGetHomeDataRsp>, isRegister);
        registerCmd(&HomeSpaInfoPanel::onHome<GCHomeBuildWenRsp>, isRegister);
        registerCmd(&HomeSpaInfoPanel::onHome<GCHomeUpgradeRsp>, isRegister);
        registerCmd(&HomeSpaInfoPanel::onHome<GCHomeReNameRsp>, isRegister);
        registerCmd(&HomeSpaInfoPanel::onUpdate, isRegister);
    }
    void doLoad(const Data& loadData) override {
        HomeSidePage::doLoad(loadData);
        updatePanel();
    }
    void onSecond() override {
        value(5)->set(the<HomelandManager>().getSpaRetainTimeStr());
        GameUtil::numToPic(_gain, the<HomelandManager>().getGainHomeBi(), NumCol::TEQUAN);
    }

private:
    template <class Message> void onHome(const Message&) { updatePanel(); }

    void updatePanel() {
        const auto& homes = the<HomelandManager>();
        int level = homes.getHomeWenLevel();
        value(0)->set(homes.getHomeName());
        value(1)->set(homes.isBuildSpa() ? std::to_string(level) + "级" : "未建造");
        value(2)->set(homes.getSpaInfoEffectByLevel(level));
        // Fills the gain and the time left at once, without waiting for the timer.
        onSecond();
        showMoney(the<RoleManager>().getProp(RoleProp::homeBi));
    }
    void showMoney(std::int64_t held) { value(4)->set(GameUtil::getNumShow(double(held))); }
    void onUpdate(const GCPlayerDataUpdata& update) {
        if (auto held = RoleManager::valueIn(update, RoleProp::homeBi)) showMoney(*held);
    }

    void onButton(Button* button) {
        const auto& homes = the<HomelandManager>();
        auto& tips = the<TipsWordManager>();
        // The button is told by its name, which must match the first text given to addButtons; any
        // other name counts as the wish to leave.
        bool bathes = homes.isInHomeSpaWaterArea(), wants = button->name() == "泡温泉";
        if (!homes.isBuildSpa()) return tips.showWord("当前温泉未建造");
        // Equal flags mean that the wish is already fulfilled: both true is in the water and
        // wanting in, both false is outside and wanting out.
        if (wants == bathes) return tips.showWord(wants ? "您已在水中" : "您当前未在水中");
        if (wants) homes.findWaySpaWaterArea();
        else homes.findWayLeaveSpaArea();
    }

    Node* _gain;
};
ZK_PAGE(HomeSpaInfoPanel)

} // namespace zk
