#include "tables/ChangeCareer.h"

#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/RoleProp.h"
#include "protocol/Skill.h"
#include "tables/Main.h"
#include "tables/Task.h"

#include <algorithm>

// The career transfers: each comes with a task, and the last one asks for twelve destiny cells as well.
namespace zk {
namespace {

constexpr int FirstTransfer = 1, LastTransfer = 4, StepsTransfer = 3, TransferReason = 19;
constexpr ItemId SoulStone = 0x20E0D001;
enum Error : int { TooFew = 5, NotUsable = 8 };

struct Transfers {
    int cells = 0; // that are lit
    bool isOffered = false;
    int steps = 0; // of the third transfer, whose attributes he has
    ZK_FIELDS(cells, isOffered, steps)
};

int& litCells(PracticePlayer& player) { return player.data<Transfers>().cells; }

void offer(PracticePlayer& player, int transfer) {
    if (const TransCareerConfig* cfg = require<TransCareerConfig>().find(transfer))
        practiceOfferTask(player, cfg->taskId, transfer == LastTransfer);
}

// The last one is done with the transfer itself.
int doneSteps(PracticePlayer& player, const TransCareerConfig& cfg) {
    int all = int(cfg.steps.size());
    if (player.prop(RoleProp::transLevel) >= StepsTransfer) return all;
    return std::clamp(practiceTaskStep(player, cfg.taskId) - 1, 0, std::max(0, all - 1));
}

// Each step brings more than the one before it.
void paySteps(PracticePlayer& player) {
    const TransCareerConfig* cfg = require<TransCareerConfig>().find(StepsTransfer);
    int& paid = player.data<Transfers>().steps;
    int done = cfg ? doneSteps(player, *cfg) : 0;
    if (done <= paid) return;
    const std::vector<ItemAttr> none;
    practiceChangeAttributes(player, paid ? cfg->steps[std::size_t(paid) - 1] : none,
                             cfg->steps[std::size_t(done) - 1]);
    paid = done;
}

} // namespace

ZK_NEW_ROLE {
    offer(player, FirstTransfer);
    player.addItem(SoulStone, 60);
}

ZK_ANSWER(CGGetTransCareerStepReq) {
    int done = request.transLevel == LastTransfer ? litCells(player) : 0;
    if (request.transLevel == StepsTransfer)
        if (const TransCareerConfig* cfg = require<TransCareerConfig>().find(StepsTransfer))
            done = doneSteps(player, *cfg);
    player.send(GCGetTransCareerStepRsp{request.transLevel, done});
}

// Stones pay for it first, and experience where they are short.
ZK_ANSWER(CGOpenFourTransStepReq) {
    int next = litCells(player) + 1;
    const TransCareerFourConfig* cell = require<TransCareerFourConfig>().find(next);
    if (!cell || player.prop(RoleProp::transLevel) != LastTransfer - 1) return player.error(NotUsable);
    if (!player.takeItem(cell->itemCost.itemId, int(cell->itemCost.count))) {
        if (player.prop(RoleProp::exp) < cell->expCost) return player.error(TooFew);
        player.addProp(RoleProp::exp, -cell->expCost);
    }
    litCells(player) = next;
    practiceGainAttributes(player, cell->attrList);
    player.send(GCGetTransCareerStepRsp{LastTransfer, next});
}

// He may have lit them before he took the task.
ZK_ON_SECOND {
    constexpr int Function = 113001;
    const FuncConfig* cfg = require<FuncConfig>().find(Function);
    // Who has begun at level 1 is offered the first one as soon as he may take it.
    if (player.isBeginner && cfg && player.role.level >= cfg->limit &&
        !std::exchange(player.data<Transfers>().isOffered, true)) {
        offer(player, FirstTransfer);
        player.addItem(SoulStone, 60);
    }
    practiceTaskReach(player, TaskCondition::LightCells, litCells(player));
    paySteps(player);
}

void practiceTransfer(PracticePlayer& player, int taskId) {
    for (const auto& [transfer, cfg] : require<TransCareerConfig>()) {
        if (cfg.taskId != taskId || player.prop(RoleProp::transLevel) != transfer.number - 1) continue;
        practiceGainAttributes(player, cfg.attr);
        player.setProp(RoleProp::transLevel, transfer.number);
        if (auto own = std::size_t(player.role.career) - 1; own < cfg.equips.size())
            for (ItemId piece : cfg.equips[own]) player.giveItem(piece, 1, 0, TransferReason);
        practiceGainExp(player, 0, TransferReason); // which may lift him now
        return offer(player, int(transfer.number) + 1);
    }
}

} // namespace zk
