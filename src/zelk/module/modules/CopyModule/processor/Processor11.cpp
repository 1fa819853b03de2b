/*
 * Adds up the experience of a run and builds the panel for it, and checks a player before he joins
 * a team. Kill counts arrive in messages and picked-up items are held by the base class;
 * getResultData joins both with the server's result, and uses up the items but not the kills.
 */
#include "module/modules/CopyModule/processor/Processor11.h"

#include "base/Numbers.h"
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/util/GameUtil.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyTeamManager.h"

namespace zk {

ZK_CLASS(Processor11)

void Processor11::registerAll(bool isRegister) { registerCmd(&Processor11::onKills, isRegister); }

void Processor11::load(const Data& loadData) {
    // Leaving the world doesn't clear the count, because Processor0 may ask for the result only in
    // the next scene.
    _killMonsterNum = 0;
    BaseProcessor::load(loadData);
}

void Processor11::onEnterWorld(int worldId, WorldConfig* scene) {
    BaseProcessor::onEnterWorld(worldId, scene);
    CopyHall::close(); // the captain may have started while it was open
}

void Processor11::onLeaveWorld() {
    BaseProcessor::onLeaveWorld();
    the<CopyTeamManager>().setRoomData();
}

CopyOverData Processor11::getResultData(const GCCopyResultNotify& result,
                                        std::optional<GCCopyPickItemInfoRsp> pickData) {
    // Items passed in, as Processor0 does in the next scene, go before those held here.
    std::optional<GCCopyPickItemInfoRsp> held = getPickData();
    if (!pickData) pickData = std::move(held);
    std::int64_t exp = result.exp;
    auto add = [&](const std::vector<Reward>& rewards) {
        for (const Reward& reward : rewards)
            if (GameUtil::getItemProp(reward.itemId) == RoleProp::exp) exp = addClamped(exp, reward.count);
    };
    // With 1000 in the result, a reward of 500 experience, and 200 picked up as an item and 300
    // directly, the panel shows 2000.
    add(result.rewardItems);
    if (pickData) {
        add(pickData->baseItemList);
        exp = addClamped(exp, pickData->exp);
        setPickItems({});
    }
    bool isWon = result.result == 1;
    return {.funcName = isWon ? "createWinPanel11" : "createLosePanel14",
            .stateName = isWon ? "word/fubendating_tiaozhanchenggong.png" : "word/fubendating_tiaozhnashibai.png",
            .leftClick = CopyOverData::Click{.txt = L("moneyTree_queding")},
            .leftTime = 10,
            .textMap = {{.text = L("pvp_result_huodejingyan"), .size = 20},
                        {.file = GameUtil::getPropIcon(RoleProp::exp)},
                        {.text = getShowNum(exp), .size = 20, .color = "ffff00"}},
            .textMap2 = {{.text = "    " + L("copy_new_shaguaishuliang"), .size = 20},
                         {.text = getShowNum(_killMonsterNum), .size = 20, .color = "ffff00"}},
            .star = result.star};
}

bool Processor11::checkJoinTeamCdt(int copyId) {
    const CopyConfig* copy = the<CopyManager>().getCopyCfg(copyId);
    // The checks stop at the first refusal, so later ones add no tips of their own; an unknown
    // copy is refused before any of them.
    return copy && checkEnterEvil(*copy, true) && checkEnterLevel(*copy, true) && checkEnterCount(*copy, true) &&
           checkEnterTicket(*copy, true);
}

} // namespace zk
