/*
 * Keeps the server's progress on each origin and joins it with the config table, in whose ids the
 * chapter is encoded. A full answer replaces the whole map, while a notify overwrites single
 * entries and reveals those that have just been won. Requests change nothing locally: _data moves
 * only when the server's message arrives.
 */
#include "state/growth/OriginManager.h"

#include "core/EventManager.h"
#include "core/Language.h"
#include "core/LoadingManager.h"
#include "core/Notices.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Main.h"
#include "loaddata/Origin.h"
#include "state/player/FuncManager.h"
#include "tables/Copy.h"

namespace zk {

ZK_SPENDS(CGUpBenSourceReq, GCAskBenSourceDataRsp)

ZK_MANAGER(OriginManager)
ZK_STARTUP(CGAskBenSourceDataReq, GCAskBenSourceDataRsp)

void OriginManager::registerAll(bool isRegister) {
    registerCmd(&OriginManager::onGCAskBenSourceDataRsp, isRegister);
    registerCmd(&OriginManager::onGCUpBenSourceDataNotify, isRegister);
}

void OriginManager::clear() {
    _data.clear();
    _selected = 0;
}

void OriginManager::reqOriginData() { request(CGAskBenSourceDataReq{}); }
void OriginManager::reqUpgrade(int originId) { request(CGUpBenSourceReq{originId}); }

void OriginManager::onGCAskBenSourceDataRsp(const GCAskBenSourceDataRsp& answer) {
    // Entries that the new list lacks must not survive. Wins that it already holds are stored
    // without being revealed.
    _data.clear();
    for (const OriginData& origin : answer.originList) _data[origin.id] = origin;
}

void OriginManager::onGCUpBenSourceDataNotify(const GCUpBenSourceDataNotify& notify) {
    for (const OriginData& origin : notify.originList) {
        // Has to be read before the entry is overwritten. A step from 60 to 100 percent reveals
        // the origin, a repeated 100 doesn't; one without data counts as not won.
        bool wasWon = isWon(origin.id);
        _data[origin.id] = origin;
        const OriginConfig* cfg = getOriginCfgById(origin.id);
        if (cfg && !wasWon && isWon(origin.id)) reveal(*cfg);
    }
}

// The skill pad reveals what brings a button of its own, and opens that button.
void OriginManager::reveal(const OriginConfig& won) {
    if (won.funcId && !the<FuncManager>().getFuncState(won.funcId))
        the<EventManager>().dispatchEvent(EventName::OPEN_MAIN_ICON_START, won.funcId);
    else openScreen(OriginGetData{.originId = won.id});
}

OriginConfig* OriginManager::getOriginCfgById(int originId) const { return require<OriginConfig>().find(originId); }

std::vector<OriginConfig*> OriginManager::getCfgByType(int type) const {
    std::vector<OriginConfig*> chapter;
    // Type 2 starts at id 20001 and runs on until an id has no row, so a gap in the table would
    // cut off the rest of the chapter.
    for (int id = type * ChapterStep + 1; OriginConfig* cfg = getOriginCfgById(id); ++id) chapter.push_back(cfg);
    return chapter;
}

const OriginData* OriginManager::getDataById(int originId) const {
    auto found = _data.find(originId);
    return found == _data.end() ? nullptr : &found->second;
}

bool OriginManager::isWon(int originId) const {
    const OriginData* data = getDataById(originId);
    return data && data->percent >= Won;
}

OriginManager::Current OriginManager::getCurCfgAndData(int type) const {
    Current current;
    for (OriginConfig* cfg : getCfgByType(type)) {
        // Set before the test, so that the last origin remains when all are won. The data may be
        // null although cfg is set.
        current = {cfg, getDataById(cfg->id)};
        if (!isWon(cfg->id)) break;
    }
    return current;
}

std::string OriginManager::getOpenLevelDes(int originId) const {
    const OriginConfig* cfg = getOriginCfgById(originId);
    const CopyConfig* copy = cfg ? require<CopyConfig>().find(cfg->copyId) : nullptr;
    // Only the last four digits are shown: a level of 20035 reads as 35.
    return copy && copy->level ? L("origin_open_level", copy->level % ChapterStep, cfg->name) : "";
}

} // namespace zk
