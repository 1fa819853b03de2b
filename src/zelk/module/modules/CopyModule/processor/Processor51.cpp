/*
 * Keeps track of the tower floor and turns a copy result into the panel that ends the run.
 * Entering stores the floor in CopyRuneTowerManager, and getResultData reads it from there to
 * decide whether there is a next floor. A win offers to go on or leave and may announce unlocked
 * runes, while a loss gets a fail panel that leads back to the tower page.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "protocol/ObjType.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyRuneTowerManager.h"
#include "state/growth/RubblesManager.h"

namespace zk {
namespace {

constexpr int CloseTime = 10, TowerPage = 7;

// The rune tower: from one floor to the next, with runes that some floors unlock.
class Processor51 : public BaseProcessor {
public:
    void onEnterWorld(int sceneId, WorldConfig* sceneCfg) override {
        BaseProcessor::onEnterWorld(sceneId, sceneCfg);
        // The floor is found by its copy id. If none matches, the number stored before stays.
        for (const RuneTowerConfig* floor : the<CopyRuneTowerManager>().getMainCfg())
            if (floor->copyId == getCurCopyId()) the<CopyRuneTowerManager>().setCurFloor(floor->num);
    }
    CopyOverData getResultData(const GCCopyResultNotify& result, std::optional<GCCopyPickItemInfoRsp>) override {
        if (result.result != 1) return getCopyFailData();
        auto& tower = the<CopyRuneTowerManager>();
        int floor = tower.getCurFloor();
        std::vector<RuneTowerConfig*> floors = tower.getMainCfg();
        // Floors count from 1 and the list from 0, so floor 3 reads index 2. The range tests come
        // first, so a floor of 0, or 11 of 10, counts as the last one without touching the list.
        bool isLast = floor < 1 || floor > int(floors.size()) || !floors[std::size_t(floor) - 1]->nextCopyId;
        // The left button and the countdown share this step. On the last floor it leaves the copy,
        // and the button is grey.
        Callback<void()> goOn = leaveFunc();
        if (!isLast) goOn = {this, [] { the<CopyRuneTowerManager>().toNextRuneTowerCopy(); }};
        CopyOverData data{
            .funcName = "createPanel2",
            .leftClick =
                CopyOverData::Click{
                    .txt = "挑战下一关", .func = goOn, .noCloseFunc = true, .btnGray = isLast, .width = 150},
            .rightClick = CopyOverData::Click{.txt = "退出副本"},
            .timeFunc = {.func = goOn, .noCloseFunc = true},
            .leftTime = CloseTime,
            .closeFunc = leaveFunc(),
            .firstItems = result.firstRewardItems,
            .itemList = result.rewardItems};
        // Titles are dropped from the first-time rewards only, itemList keeps whatever the result
        // brought.
        std::erase_if(data.firstItems, [](const Reward& reward) { return ObjType::isTitle(reward.itemId); });
        onCleared(floor);
        return data;
    }

private:
    static void leave() { the<CopyManager>().leave(); }
    Callback<void()> leaveFunc() { return {this, &Processor51::leave}; }

    void onCleared(int floor) {
        auto& tower = the<CopyRuneTowerManager>();
        CopyRuneTowerManager::Unlock unlock = tower.getUnLockRuneData(floor);
        tower.setRubbleTowerFloor(floor);
        the<RubblesManager>().checkRubblesRedWid();
        // The unlock data names a floor of its own, so the window opens only if that is the floor
        // just cleared and it has runes to show.
        if (floor > 0 && unlock.floor == floor && !unlock.runes.empty())
            the<ModuleManager>().open(CopyUnLockRuneData{.runeData = unlock.runes, .closeTime = CloseTime});
    }

    CopyOverData getCopyFailData() {
        return {.funcName = "createFailPanel2",
                .stateName = "word/fubendating_tiaozhnashibai.png",
                .rightClick = CopyOverData::Click{.txt = "退出副本"},
                .leftTime = CloseTime,
                .closeFunc = {this,
                              [] {
                                  leave();
                                  the<ModuleManager>().open(CopyData{.openPage = TowerPage});
                              }},
                .text = L("runeTower_fail_tips")};
    }
};

} // namespace
ZK_CLASS(Processor51)
} // namespace zk
