#include "state/growth/OriginManager.h"

#include "core/Language.h"
#include "core/LoadingManager.h"
#include "core/Tables.h"
#include "tables/Copy.h"

namespace zk {

ZK_MANAGER(OriginManager)
ZK_STARTUP(CGAskBenSourceDataReq, GCAskBenSourceDataRsp)

namespace {

constexpr int ChapterStep = 10000, Won = 100;

}

void OriginManager::registerAll(bool isRegister) {
    registerCmd(&OriginManager::onGCAskBenSourceDataRsp, isRegister);
    registerCmd(&OriginManager::onGCUpBenSourceDataNotify, isRegister);
}

void OriginManager::onGCAskBenSourceDataRsp(const GCAskBenSourceDataRsp& answer) {
    _data.clear();
    onGCUpBenSourceDataNotify({answer.originList});
}

void OriginManager::onGCUpBenSourceDataNotify(const GCUpBenSourceDataNotify& notify) {
    for (const OriginData& origin : notify.originList) _data[origin.id] = origin;
}

OriginConfig* OriginManager::getOriginCfgById(int originId) const { return require<OriginConfig>().find(originId); }

const OriginData* OriginManager::getDataById(int originId) const {
    auto found = _data.find(originId);
    return found == _data.end() ? nullptr : &found->second;
}

OriginManager::Current OriginManager::getCurCfgAndData(int type) const {
    Current current;
    for (int id = type * ChapterStep + 1; OriginConfig* cfg = getOriginCfgById(id); ++id) {
        current = {cfg, getDataById(id)};
        if (!current.data || current.data->percent < Won) break;
    }
    return current;
}

std::string OriginManager::getOpenLevelDes(int originId) const {
    const OriginConfig* cfg = getOriginCfgById(originId);
    const CopyConfig* copy = cfg ? require<CopyConfig>().find(cfg->copyId) : nullptr;
    return copy && copy->level ? L("origin_open_level", copy->level % ChapterStep, cfg->name) : "";
}

} // namespace zk
