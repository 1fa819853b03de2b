/*
 * Shows the shared ready page filled with trial data: the texts for round 1, the first configured
 * zone and a rival who stays unknown. No server answer is awaited, so the page is filled once in
 * doLoad and never updated. The page's enter button and the guide event both end in onEnter, which
 * asks for the guide world and then closes the room.
 */
#include "core/Language.h"
#include "events/Battle.h"
#include "events/World.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/modules/CopyModule/GoldBattleModule/GoldBattleReadyPage.h"
#include "protocol/GameEnum.h"
#include "state/battle/GoldBattleManager.h"

namespace zk {
namespace {

// The ready room before a duel on trial.
class GoldBattleReadyGuideModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::GOLD_BATTLE_ENTER_GUIDE_SCENE, &GoldBattleReadyGuideModule::onEnter, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto& battle = the<GoldBattleManager>();
        GoldBattleReadyInfo info{.title = L("gold_battle_dijichangzhunbei", 1),
                                 .name = L("gold_battle_tiyansai"),
                                 .rivalPower = L("PetBasePanel_lvl") + "? ? ?"};
        if (auto zones = battle.getBattleListConfig(); !zones.empty()) info.zoneName = zones.front()->battleName;
        // The reward shown is that of round 1 for zone 1. A missing round or zone entry leaves the
        // list empty.
        if (const CrossPvpRoundConfig* round = battle.getBattleRoundConfig(1))
            if (auto awards = round->winAward.find(1); awards != round->winAward.end()) info.itemList = awards->second;
        auto* page = _root->add<GoldBattleReadyPage>(
            info, GoldBattleReadyPage::Taps{.close = {this, &GoldBattleReadyGuideModule::onClose},
                                            .enter = {this, &GoldBattleReadyGuideModule::onEnter},
                                            .zones = {this, [] { the<ModuleManager>().open("GoldBattleInfo"); }}});
        // No refill callback is given in Taps, so the button must not take taps. The info keeps
        // its default of 5 lives and a price of 0.
        page->lockRefill();
        the<UIManager>().addUIShowEffect(_root.get(), {});
    }

private:
    void onEnter() {
        the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD,
                                          EnterWorldEvent{.worldId = ENUM::COPY_ID::GUIDEGOLDBATTLE});
        onClose();
    }
};

} // namespace
ZK_MODULE(GoldBattleReadyGuideModule)
} // namespace zk
