/*
 * Shows one of three announcements, chosen by the func text of the load data. Two of them share
 * the backdrop made by addNews and differ in words and button; the sign-up notice has its own
 * layout. Its button stays locked for a while, so the player cannot dismiss it at once. A named
 * timer lifts that lock, and doUnLoad takes the timer away in case the module goes first.
 */
#include "core/Language.h"
#include "device/GameLauncher.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Battle.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {
namespace {

using namespace Palette;

constexpr std::string_view UnlockTimer = "gold_battle_tips_delay_close";

// News of the championship: its sign-up has opened, the player has signed up, or it is about to begin.
class GoldBattleTipsModule : public UIModule {
public:
    // Keeps the announcements from opening at all in an audit build.
    bool checkCanOpen(const Data&) override { return !GameLauncher::IS_AUDIT_VERSION; }

protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const std::string& func = loadData.as<GoldBattleTipsData>().func;
        // Any text other than these two names, also an empty one, ends in the general
        // advertisement.
        if (func == "showApplyStartPage") showApplyStartPage();
        else if (func == "showSignUpSuccessPage") showSignUpSuccessPage();
        else showApplyPage();
    }
    void doUnLoad(const Data& loadData) override {
        the<SchedulerCaller>().removeCaller(UnlockTimer);
        UIModule::doUnLoad(loadData);
    }

private:
    // A tap anywhere but on a button closes these.
    void addNews(std::string_view words) {
        // The closing callback given here is what lets a tap beside the buttons close the page.
        // The sign-up notice passes none.
        the<UIManager>().addUIShowEffect(_root.get(), {this, &GoldBattleTipsModule::onClose});
        _root->add<Sprite>("image/kuafuyuanbaozhengba_cansaidi.png");
        _root->add<Sprite>("word/kuafuzhenba_zi_biaoti.png")->pos(0, 150);
        _root->add<Sprite>(words)->pos(0, 60);
        _root->add<Button>(UIUtil::CLOSE)->pos(306, 196)->onTap({this, &GoldBattleTipsModule::onClose});
    }
    void showApplyPage() {
        addNews("word/kuafuyuanbaozhengba_cansaiguangaozia.png");
        addButton("word/kuafuyuanbaozhengba_zi_bujianbusan.png", {280, 65}, {0, -90}, &GoldBattleTipsModule::onClose);
    }
    void showApplyStartPage() {
        addNews("word/kuafuyuanbaozhengba_cansaiguangaozib.png");
        // The one button that leads on: it opens the championship's module and then closes this
        // one. The others only close.
        addButton("word/kuafuyuanbaozhengba_zi_woyaobaoming.png", {180, 65}, {0, -70},
                  &GoldBattleTipsModule::showGoldBattle);
        _root->add<RichText>(L("copy_new_baomingtiaojian") + L("gold_battle_kebaoming"), 20, COLOR_NEW_12)
            ->outline({20, 30, 38, 255})
            ->pos(0, -136);
    }
    void showSignUpSuccessPage() {
        constexpr double LockedFor = 5;
        // Without a closing callback the page goes away only by its button, which would otherwise
        // be locked in vain.
        the<UIManager>().addUIShowEffect(_root.get(), {});
        _root->add<Sprite>("image/kuafuzhenba_caisaitongzhidi.png");
        addBlock("gold_battle_cansaitongzhi", 20, COLOR_NEW_5, 140);
        addBlock("gold_battle_zhengzhongtixing", 22, COLOR_NEW_6, 92);
        addBlock("gold_battle_tongzhineirong", 19, COLOR_NEW_5, 24);
        addBlock("gold_battle_jianglitongzhi", 20, COLOR_Q_3, -52);
        Button* button =
            addButton("word/fubentongguan_zi_wozhidaole.png", {150, 65}, {0, -140}, &GoldBattleTipsModule::onClose);
        // greyLocks ties the lock to the grey look, so taking the grey away in the timer also
        // frees the button.
        button->grey(true)->greyLocks();
        // The callback holds a Ref, so the button still exists when the timer fires after
        // LockedFor, even if it has left the page by then.
        the<SchedulerCaller>().addCaller(UnlockTimer, {this, [button = Ref<Button>(button)] { button->grey(false); }},
                                         1, LockedFor);
    }
    void addBlock(std::string_view key, float size, Color color, float y) {
        _root->add<RichText>(L(key), size, color)->wrap(350)->align(Align::Centre)->pos(0, y);
    }
    // answer is a member function called on this module, so each page can name its reaction
    // without a lambda of its own. The button is returned for pages that go on changing it.
    Button* addButton(std::string_view words, Size size, Point at, void (GoldBattleTipsModule::*answer)()) {
        auto* button = _root->add<Button>(UIUtil::GREEN)->size(size)->pos(at);
        return button->face(words)->onTap({this, [this, answer](Button*) { (this->*answer)(); }});
    }
    void showGoldBattle() {
        // The other module is opened before this one closes itself.
        the<ModuleManager>().open("GoldBattle");
        closeSelf();
    }
};

} // namespace
ZK_MODULE(GoldBattleTipsModule)
} // namespace zk
