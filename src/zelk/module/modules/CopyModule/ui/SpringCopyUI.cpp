/*
 * Shows the hot spring's page, its two buttons and the experience gained there, and leaves the
 * copy when the activity ends. SpringProcessor gets this panel as its SpringView and reports
 * through the update methods, which pass everything on to the page. The page therefore has to
 * exist before the processor and has to outlive it; doLoad and onUnload keep that order.
 */
#include "base/Numbers.h"
#include "core/ClassRegistry.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "loaddata/Spring.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/manager/WorldTipManager.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/MainModule/InfoPage/SpringInfoPage.h"
#include "module/modules/SpringModule/SpringProcessor.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "state/activity/SpringManager.h"
#include "state/copy/CopyManager.h"
#include "state/world/WorldManager.h"

namespace zk {
namespace {

constexpr float ButtonsBelow = 350, ButtonAside = 90;

// The hot spring, until it closes.
class SpringCopyUI : public CopyInfoUI, public SpringView {
public:
    // These four use _page unchecked, so they may be called only between doLoad and onUnload.
    void updateLeftTime(int seconds) override { _page->updateLeftTime(seconds); }
    void updateStateStr(const std::string& text) override { _page->updateStateStr(text); }
    void updateSelfLeftTimes(int count) override { _page->updateSelfLeftTimes(count); }
    void updateRankData(const std::map<int, int>& places) override { _page->updateRankData(places); }

protected:
    void registerAll(bool isRegister) override {
        addEvent(EventName::ROLE_EXP_CHANGE_EVENT, &SpringCopyUI::onExp, isRegister);
        registerCmd(&SpringCopyUI::onActivities, isRegister);
    }
    void doLoad(const Data&) override {
        _page = new SpringInfoPage(addFolding());
        _page->load();
        _page->showPage();
        _buttons = _root->add<Node>()->pos(the<Scene>().size().width / 2, -ButtonsBelow)->pin(.5f, .5f);
        addButton("together", "image/wenquan_shuangxiu.png", "word/icon_shuangxiu.png", -ButtonAside,
                  {this, [] { the<SpringManager>().finedPractice(); }});
        // The callback reads _processor when the button is tapped, not now, so it may be set up
        // before the processor exists.
        addButton("guess", "image/wenquan_jingcai.png", "word/icon_jingcai.png", ButtonAside,
                  {this, [this] { the<ModuleManager>().openOrTell(SpringGameData{.process = _processor}); }});
        // Comes after the page, since the processor can call the view's methods as soon as it has
        // it.
        _processor = new SpringProcessor(this);
        _processor->load();
        the<SpringManager>().rquestSpringdata();
    }
    void onUnload() override {
        the<ModuleManager>().close(SpringGameData::key);
        // The processor goes before the page that its reports end in. Each member is emptied
        // before its object is disposed, so a repeated unload finds nothing left to do.
        if (auto processor = std::exchange(_processor, {})) processor->dispose();
        if (_buttons) std::exchange(_buttons, nullptr)->remove();
        if (auto page = std::exchange(_page, {})) page->dispose();
    }

private:
    void addButton(std::string_view name, std::string_view icon, std::string_view words, float x,
                   Callback<void(Button*)> onTap) {
        auto* button = _buttons->add<Button>("#main2plist/baitan_iconbg.png")->pos(x, 0)->onTap(std::move(onTap));
        button->name(name);
        button->add<Sprite>(icon)->size(56, 56)->pos(button->width() / 2, button->height() / 2);
        button->add<Sprite>(words)->pos(button->width() / 2, button->height() / 2 + 40);
    }
    void onExp(const RoleValueEvent& change) {
        // Only experience given for the spring counts; the reason passed here picks it out.
        std::int64_t gain = FightPage::expGained(change, PLAY_CHARGE_NOTIFY_REASON::springExpPrize);
        if (gain <= 0) return;
        // The page gets the running sum, held within its range by addClamped, while the effect
        // over the hero shows just this gain. After gains of 100 and 50 the page says 150 and the
        // effect 50.
        _page->updateGetExp(_exp = addClamped(_exp, gain));
        the<WorldTipManager>().showEXPEffect(the<WorldManager>().getQuarnel().getHeroId(), gain);
    }
    void onActivities(const GCCopyActivityStateNotify& notify) {
        auto spring = notify.copyList.find(CopyDef::COPY_SPRING);
        // The list may leave the spring out, which says nothing about it. Only an entry of 0 means
        // that it is over.
        if (spring == notify.copyList.end() || spring->second != 0) return;
        the<TipsWordManager>().showWord("温泉活动已经结束，退出温泉副本");
        the<CopyManager>().leave();
    }

    Node* _buttons = nullptr;
    Ref<SpringInfoPage> _page;
    Ref<SpringProcessor> _processor;
    std::int64_t _exp = 0;
};

} // namespace
ZK_CLASS(SpringCopyUI)
} // namespace zk
