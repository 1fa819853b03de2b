#include "state/copy/CopyRuneTowerManager.h"

#include "base/Numbers.h"
#include "core/InGame.h"
#include "core/Notices.h"
#include "core/Tables.h"
#include "loaddata/CopyHall.h"
#include "state/copy/AwakeOrderManager.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/player/RoleManager.h"
#include "tables/Equip.h"
#include "tables/Role.h"
#include "tables/Runes.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(CopyRuneTowerManager)
ZK_IN_GAME(21, [] { the<CopyRuneTowerManager>().checkCopyContiPopTips(); })

void CopyRuneTowerManager::registerAll(bool isRegister) {
    registerCmd(&CopyRuneTowerManager::onGCGetRubbleTowerDataRsp, isRegister);
}

void CopyRuneTowerManager::onGCGetRubbleTowerDataRsp(const GCGetRubbleTowerDataRsp& answer) {
    _data = answer;
    the<CopyManager>().checkAllRedState();
}

void CopyRuneTowerManager::clear() {
    _data.reset();
    _curFloor = 0;
}

std::vector<RuneTowerConfig*> CopyRuneTowerManager::getMainCfg() const { return rowsOf<RuneTowerConfig>(); }

void CopyRuneTowerManager::setRubbleTowerFloor(int floor) {
    if (!_data) _data.emplace();
    _data->copyRubbleTowerFloor = std::max(_data->copyRubbleTowerFloor, floor);
}

void CopyRuneTowerManager::toNextRuneTowerCopy() {
    int floor = _curFloor ? _curFloor : _data ? _data->copyRubbleTowerFloor : 0;
    const RuneTowerConfig* next = require<RuneTowerConfig>().find(addClamped(floor, 1));
    if (next) the<CopySceneManager>().checkAndEnterScene({.worldId = next->copyId});
}

int CopyRuneTowerManager::socketsAt(int floor) { return requireRecord<RuneSetConfig>().slotsAt(floor); }

void CopyRuneTowerManager::checkCopyContiPopTips() {
    constexpr int TowerPage = 7;
    const RuneTowerConfig* next =
        _data ? require<RuneTowerConfig>().find(addClamped(_data->copyRubbleTowerFloor, 1)) : nullptr;
    const CopyConfig* copy = next ? require<CopyConfig>().find(next->copyId) : nullptr;
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    if (!copy || !human || _data->copyRubbleTowerFloor <= 0 || copy->power > human->getPower()) return;
    openScreen(CopyContiPopTipsData{.titleStr = L("rule_title_runeTower"),
                                    .func = {this, [] { openScreen(CopyData{.openPage = TowerPage}); }}});
}

CopyRuneTowerManager::Unlock CopyRuneTowerManager::getUnLockRuneData(int floor) const {
    int last = int(getMainCfg().size());
    for (int at = std::max(floor, 1); at <= last; ++at) {
        Unlock next{.floor = at, .sockets = socketsAt(at) - socketsAt(at - 1)};
        for (auto& [id, rune] : require<RuneConfig>())
            if (rune.floor == at) next.runes.push_back(ItemId(id.number));
        if (!next.runes.empty() || next.sockets > 0) return next;
    }
    return {};
}

std::vector<CopyAwakeSetData::Awake>
CopyRuneTowerManager::makeAwakeData(const GCGetRubbleTowerReliveTimeRsp& relive) const {
    auto forms = AwakeOrderManager::placesOf(relive.awakeData);
    std::erase_if(forms, [](const auto& form) { return form.awakeId == 0; });
    return forms;
}

} // namespace zk
