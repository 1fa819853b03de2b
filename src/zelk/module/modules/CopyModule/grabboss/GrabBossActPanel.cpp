/*
 * Builds the page that introduces the fight and lets the player enter it. doLoad fetches the
 * copy's configuration into _copy and builds the page from it: facts, two icons, help, rewards and
 * the enter button. That button runs onEnterCopy, which reads the same _copy, goes through its
 * conditions in a fixed order and then sends the event that moves the player to another world. The
 * other buttons just open further modules.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/Boss.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Shop.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr int HonourGoods = 5; // type of shop
constexpr Size Heading{600, 32};

// What the guilds' fight for bosses is about, and the way into it.
class GrabBossActPanel : public BasePage {
public:
    using BasePage::BasePage;

protected:
    void doLoad(const Data&) override {
        // Lets doLoad run again on the same root; without this a second load would lay its labels
        // and buttons over the first ones.
        _root->removeChildren();
        _copy = the<CopyManager>().getCopyCfg(CopyDef::COPY_ID_GRAB_BOSS);
        // Without a configuration the page stays empty. The enter button is then not built either,
        // so onEnterCopy can use _copy without a test for null.
        if (!_copy) return;
        addFact("copy_grab_boss_enter_level", GameUtil::getLevelStrByOne(_copy->level), 122);
        // Seconds become whole minutes, rounded up: 1790 gives (1790 + 59) / 60 = 30, and 1 gives
        // 1. A negative time counts as 0.
        int minutes = (std::max(0, _copy->attach.time) + 59) / 60;
        addFact("copy_grab_boss_time_length", std::to_string(minutes) + L("sit_word_unit_minutes"), 86);
        addIcon("image/cm_but_jiangli.png", "copy_grab_boss_reward_txt", 100,
                [](Button*) { the<ModuleManager>().openOrTell("GrabBossRewardShow"); });
        addIcon("image/cm_but_shangdian.png", "ShopModule_Shop", 190,
                [](Button*) { the<ModuleManager>().openOrTell(TreasureShopData{.openPage = HonourGoods}); });
        _root->add<Button>(UIUtil::HELP)->pos(274, 114)->onTap({this, [](Button*) {
                                                                    the<ModuleManager>().openOrTell(CopyRuleData{
                                                                        .title = L("copyRuleGrabBossTitle"),
                                                                        .rule = L("copyRuleGrabBossRule")});
                                                                }});
        auto* heading = _root->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Heading)->pos(0, 34);
        heading->add<Label>(L("copy_grab_boss_act_reward_txt"), 20, COLOR_NEW_6)
            ->pos(Heading.width / 2, Heading.height / 2);
        _root->add<RewardRow>(RewardRowOptions{.step = 90, .most = 5, .mine = true})
            ->show(_copy->rewardDescList)
            ->pos(0, -32);
        _root->add<Button>(UIUtil::YELLOW_FLOWER, L("copy_grab_boss_enter_txt"))
            ->size(150, 65)
            ->pos(0, -118)
            ->clickInterval(1000)
            ->onTap({this, [this](Button*) { onEnterCopy(); }});
    }

private:
    // The value follows its caption at a gap of 4, whatever the length of the translated text: a
    // caption 100 wide starts at -296 and ends at -196, and the value starts at -192.
    void addFact(std::string_view key, const std::string& value, float y) {
        auto* word = _root->add<Label>(L(key), 20, COLOR_NEW_6);
        word->anchor(0, .5f)->pos(-296, y);
        _root->add<Label>(value, 20, COLOR_NEW_5)->anchor(0, .5f)->pos(-292 + word->width(), y);
    }
    // The callback is a plain function pointer, so the lambdas passed in cannot capture the page.
    // Picture and caption are children of a button with a blank image and stand at x 38, half of
    // its width of 76.
    void addIcon(std::string_view picture, std::string_view key, float x, void (*open)(Button*)) {
        auto* button = _root->add<Button>(ButtonImages{"image/cm_null.png"})->size(76, 92)->pos(x, 102);
        button->onTap({this, open});
        button->add<Sprite>(picture)->pos(38, 58);
        button->add<Label>(L(key), 18, COLOR_NEW_6)->pos(38, 14);
    }

    // Before its time the usual conditions decide.
    void onEnterCopy() {
        auto& tips = the<TipsWordManager>();
        // Guards the front() further down, which needs at least one scene.
        if (_copy->sceneList.empty()) return;
        // Zero is the closed state, as in the countdown of GrabBossEnterModule. A negative value,
        // which counts towards the opening, passes this line and is left to checkEnterCondition.
        if (the<CopyManager>().getCopyActivityTime(_copy->copyId) == 0)
            return tips.showKey("copy_grab_boss_enter_time_error");
        if (!CopyUtil::checkEnterCondition(_copy->copyId)) return;
        if (the<RoleManager>().getCopyType() == CopyDef::PVP) return;
        if (!the<GangManager>().isGangMember()) return tips.showKey("gang_not_gang_member");
        // The copy is entered through the first scene of its list. The close comes last because it
        // concerns the window around this page, so no member is used after it.
        the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD,
                                          EnterWorldEvent{.worldId = _copy->sceneList.front()});
        the<ModuleManager>().close(GrabBossEnterData::key);
    }

    // Belongs to the configuration, not to the page, and is fetched anew by doLoad. Null when the
    // copy is not found.
    const CopyConfig* _copy = nullptr;
};

} // namespace

ZK_PAGE(GrabBossActPanel)

} // namespace zk
