/*
 * Builds the activity page of a duel and takes the player to its ready copy. Both pages share
 * DuelActPanel and differ only in the DuelLook they pass, which holds the copy id, pictures, text
 * keys and the reward window. doLoad draws the page from the copy's config, and the enter button
 * runs onEnter, whose checks all have to pass before it dispatches the event to enter the first
 * scene.
 */
#include "core/Language.h"
#include "core/Notices.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Shop.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/MoneyLabel.h"
#include "module/common/item/RewardRow.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

// What differs between the duels.
struct DuelLook {
    int copyId;
    // Compared with the type of the copy he is in now, not with copy ids.
    std::vector<int> inside; // kinds of copies that he can't enter from
    // The picture and heading are image paths, the next three are text keys, and rewards names the
    // window that onRewards opens.
    std::string_view picture, heading, closedTip, ruleTitle, rule, rewards;
};

class DuelActPanel : public BasePage {
protected:
    DuelActPanel(Node* container, const DuelLook& look) : BasePage(container), _look(look) {}

    void doLoad(const Data&) override {
        // The page is built from nothing on each load, so the old nodes have to go or they would
        // pile up. Without a config it stays empty.
        _root->removeChildren();
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(_look.copyId);
        if (!copy) return;
        _root->add<Sprite>(_look.picture)->size(740, 400)->pos(0, 10);
        _root->add<Sprite9>("#main2plist/zhujiemian_renwubiaotidi.png", Size{740, 44})->pos(0, 188);
        addWord(L("copy_new_dengjixuqiu"), std::to_string(copy->level) + L("fuli_ji"), -350);
        // Rounds up to whole minutes: 60 seconds give 119 / 60 = 1, and 61 give 120 / 60 = 2. A
        // negative time counts as 0.
        int minutes = (std::max(0, copy->attach.time) + 59) / 60;
        addWord(L("pvp_act_huodongxianshi"), std::to_string(minutes) + L("pvp_act_fenzhong"), -130);
        // The value is left empty, as only the place where it would begin is wanted, for the money
        // label that goes there.
        _root->add<MoneyLabel>(RoleProp::arenaMoney)->pos(addWord(L("copy_new_lilianzhi"), "", 100), 188);
        _root->add<Button>(UIUtil::HELP)->pos(340, 188)->onTap({this, [this](Button*) {
                                                                    the<ModuleManager>().open(
                                                                        CopyRuleData{.title = L(_look.ruleTitle),
                                                                                     .rule = L(_look.rule)});
                                                                }});
        _root->add<Sprite9>("#main2plist/zhujiemian_renwubiaotidi.png", Size{740, 130})->pos(0, -126);
        _root->add<Sprite>(_look.heading)->pos(-300, -78);
        _root->add<RewardRow>(RewardRowOptions{.scale = .8f, .mine = true, .mostWidth = 440})
            ->pos(-120, -136)
            ->show(copy->rewardDescList);
        addButton(L("pvp_act_jiangli"), {290, 100}, &DuelActPanel::onRewards);
        addButton("荣誉商城", {290, 44}, &DuelActPanel::onShop);
        _root->add<Button>(UIUtil::YELLOW_FLOWER, L("copyWorldBossEnter"))
            ->size(170, 58)
            ->pos(260, -130)
            ->clickInterval(1000)
            ->onTap({this, [this](Button*) { onEnter(); }});
    }

private:
    // The value has to follow a word whose width depends on the language, so the label is made
    // first and then measured. A word at 100 that is 50 wide puts the value at 154. Both are
    // anchored at their left edge, which this sum relies on.
    float addWord(const std::string& word, const std::string& value, float x) { // tells where the value begins
        auto* label = _root->add<Label>(word, 20, COLOR_Q_9);
        label->anchor(0, .5f)->pos(x, 188);
        x += label->width() + 4;
        _root->add<Label>(value, 20, COLOR_NEW_12)->anchor(0, .5f)->pos(x, 188);
        return x;
    }
    // The handler comes as a pointer to a member, so that buttons of the same look can share this
    // code.
    void addButton(std::string_view text, Point at, void (DuelActPanel::*answer)()) {
        _root->add<Button>(UIUtil::BLUE, text, 20.f)->size(130, 46)->pos(at)->onTap({this, [this, answer](Button*) {
                                                                                         (this->*answer)();
                                                                                     }});
    }
    void onRewards() { the<ModuleManager>().open(_look.rewards); }
    void onShop() { the<ModuleManager>().open(ShopData{.openPage = ShopManager::HONOUR_SHOP}); }

    // Before its time the usual conditions decide.
    void onEnter() {
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(_look.copyId);
        // The event below takes the front of the scene list, which must not be empty.
        if (!copy || copy->sceneList.empty()) return;
        // Exactly 0 is the closed case and gets a tip of its own. Any other value goes on to the
        // conditions below.
        if (the<CopyManager>().getCopyActivityTime(copy->copyId) == 0) return tellKey(_look.closedTip);
        if (!CopyUtil::checkEnterCondition(copy->copyId)) return;
        // Who is already in one of these kinds of copies stays where he is, without a message.
        if (std::ranges::count(_look.inside, the<RoleManager>().getCopyType())) return;
        if (!the<CopySceneManager>().checkToSceneAndShowReason(copy->copyId)) return;
        the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD,
                                          EnterWorldEvent{.worldId = copy->sceneList.front()});
    }

    // Only a reference is kept, so a look has to outlive its page. Single and Across do, being
    // constants of the namespace.
    const DuelLook& _look;
};

const DuelLook Single{CopyDef::COPY_ID_PVP_READY,
                      {CopyDef::PVP},
                      "image/husongxiannv_beijingtu3.jpg",
                      "word/husongxiannv_zi_huodongjiangli.png",
                      "pvp_act_enter_tip",
                      "copyRulePVPTitle",
                      "copyRulePVPRule",
                      "PVPRewardShow"};
// Unlike Single, this one also lists its ready copy, so the enter button does nothing for a player
// who is waiting there.
const DuelLook Across{CopyDef::COPY_ID_PVPACROSS_READY, {CopyDef::PVPAcrossReady, CopyDef::PVPAcross},
                      "image/biwudahui1.jpg",           "word/shaluzhanchang_zi_zhanchangjiangli.png",
                      "pvpacross_act_enter_tip",        "copyRulePVPAcrossTitle",
                      "copyRulePVPAcrossRule",          "PVPAcrossRewardShow"};

} // namespace

class PVPActPanel : public DuelActPanel {
public:
    explicit PVPActPanel(Node* container) : DuelActPanel(container, Single) {}
};
ZK_PAGE(PVPActPanel)

class PVPAcrossActPanel : public DuelActPanel {
public:
    explicit PVPAcrossActPanel(Node* container) : DuelActPanel(container, Across) {}
};
ZK_PAGE(PVPAcrossActPanel)

} // namespace zk
