#include "module/modules/ArtifactsModule/ArtifactsProcessor.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "events/Growth.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/ArtifactsModule/ArtifactsModule.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/growth/ArtifactsManager.h"
#include "state/item/BagManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr int Function = 82;
constexpr std::string_view VipLink = "1037", RechargeLink = "21035";
constexpr const char *White = "#f7fafa", *Link = "#7df130";

ArtifactStep stepOf(int id) {
    const auto& own = the<ArtifactsManager>().getOwnArtiMap();
    auto found = own.find(id);
    return found == own.end() ? ArtifactStep{1, 0} : ArtifactStep{std::max(found->second.step, 1), found->second.star};
}

std::int64_t nimbus() { return the<RoleManager>().getProp(RoleProp::nimbus); }

} // namespace

// What can be claimed comes first, then what he has.
ArtifactsProcessor::ArtifactsProcessor(ArtifactsModule* screen) : _module(screen) {
    const auto& artifacts = the<ArtifactsManager>();
    const auto& claimable = artifacts.getNoOwnArtis();
    if (!claimable.empty()) _selectedTag = *std::ranges::min_element(claimable);
    else if (!artifacts.getOwnArtiMap().empty()) _selectedTag = artifacts.getOwnArtiMap().begin()->first;
}

void ArtifactsProcessor::dispose() {
    Processable::dispose();
    _module = nullptr;
}

void ArtifactsProcessor::registerAll(bool isRegister) {
    registerCmd(&ArtifactsProcessor::onGCGetArtifactsDataRsp, isRegister);
    registerCmd(&ArtifactsProcessor::onGCOpenArtiDataNotify, isRegister);
    registerCmd(&ArtifactsProcessor::onGCGetArtifactsRsp, isRegister);
    registerCmd(&ArtifactsProcessor::onGCDressArtiRsp, isRegister);
    registerCmd(&ArtifactsProcessor::onGCArtiActivateNotify, isRegister);
    registerCmd(&ArtifactsProcessor::onGCInjectNimbusRsp, isRegister);
    registerCmd(&ArtifactsProcessor::onGCPlayerDataUpdata, isRegister);
    registerCmd(&ArtifactsProcessor::onGCItemChangeNotify, isRegister);
    addEvent(EventName::ARTIFACTS_GET, &ArtifactsProcessor::onGuideGet, isRegister);
    addEvent(EventName::ARTIFACTS_GO_FORGE, &ArtifactsProcessor::forgeShowForge, isRegister);
    addEvent(EventName::ARTIFACTS_UP_FORGE, &ArtifactsProcessor::onGuideForge, isRegister);
    addEvent(EventName::ARTIFACTS_CLOSE, &ArtifactsProcessor::onGuideClose, isRegister);
}

// ---- what is known of an artifact

const ArtifactsConfig* ArtifactsProcessor::getArtifactsCfg(int id) { return require<ArtifactsConfig>().find(id); }

bool ArtifactsProcessor::isArtifactsCanget(int id) {
    return std::ranges::count(the<ArtifactsManager>().getNoOwnArtis(), id) > 0;
}
bool ArtifactsProcessor::isArtifactsAct(int id) { return the<ArtifactsManager>().getOwnArtiMap().contains(id); }

bool ArtifactsProcessor::isArtifactsCanForge(int id) const {
    const auto& own = the<ArtifactsManager>().getOwnArtiMap();
    auto found = own.find(id);
    return isForgeOpen() && found != own.end() &&
           the<ArtifactsManager>().checkArtifactCanFor(id, found->second.step, found->second.star);
}

std::string ArtifactsProcessor::getStepName(int step) {
    return L("Artifacts_stepName_" + std::to_string(std::clamp(step, 1, 3)), step);
}
int ArtifactsProcessor::getStepRoud(int step) { return (std::max(step, 1) - 1) % 3 + 1; }

std::vector<ItemAttr> ArtifactsProcessor::getAllPro(const ArtifactsConfig& row, int id) {
    std::vector<ItemAttr> all = row.prop;
    const auto& own = the<ArtifactsManager>().getOwnArtiMap();
    auto found = own.find(id);
    if (found == own.end()) return all;
    for (int step = 1; step <= std::min(found->second.step, int(row.lingProp.size())); ++step)
        for (int star = 1; star <= int(row.lingProp[std::size_t(step) - 1].size()); ++star)
            if (step < found->second.step || star <= found->second.star)
                all = GameUtil::combineProp(all, {*ArtifactsConfig::at(row.lingProp, step, star)});
    return all;
}

std::string ArtifactsProcessor::getPathStr(const ArtifactsConfig::Condition& openCond) {
    switch (openCond.kind) {
    case ArtifactsConfig::ByTutorial: return L("Artifacts_path_1");
    case ArtifactsConfig::ByVipLevel: return L("Artifacts_path_2", openCond.value);
    case ArtifactsConfig::ByFirstRecharge: return L("Artifacts_path_3");
    case ArtifactsConfig::ByDaysOnline: return L("Artifacts_path_4", openCond.value);
    default: return {};
    }
}

std::string ArtifactsProcessor::getPatTable(const ArtifactsConfig::Condition& openCond, int id) {
    auto link = [](std::string_view target, std::string_view text) {
        return Link + ("<line:" + std::string(target) + ">") + std::string(text) + White;
    };
    if (isArtifactsCanget(id) || isArtifactsAct(id)) return "已获得";
    switch (openCond.kind) {
    case ArtifactsConfig::ByVipLevel: return link(VipLink, "vip") + L("Artifacts_path_table_huode", openCond.value);
    case ArtifactsConfig::ByFirstRecharge:
        return "完成" + link(RechargeLink, L("Artifacts_path_table_shouChong")) + L("Artifacts_path_huode");
    case ArtifactsConfig::ByDaysOnline:
        return L("Artifacts_path_5", subClamped(openCond.value, the<ArtifactsManager>().getOnlineDays()));
    default: return getPathStr(openCond);
    }
}

// ---- the two views

void ArtifactsProcessor::setSelectedTag(int id) {
    if (id == _selectedTag) return;
    _selectedTag = id;
    onSwitchHandler(true);
    updateData();
}

bool ArtifactsProcessor::isForgeOpen(bool showTips) const {
    bool isOwn = isArtifactsAct(_selectedTag);
    if (showTips && !isOwn) the<TipsWordManager>().showKey("Artifacts_shengqiWeiKeiQi");
    if (!isOwn) return false;
    return showTips ? the<FuncManager>().checkLevelAndShowError(Function) : the<FuncManager>().getFuncState(Function);
}

void ArtifactsProcessor::onSwitchHandler(bool normal, bool isClick) {
    if (_showForge || normal) {
        _showForge = false;
        _module->showNormal();
    } else if (isForgeOpen(isClick)) {
        forgeShowForge();
    }
}

void ArtifactsProcessor::forgeShowForge() {
    _showForge = true;
    _module->showForge();
    _module->updateCtrolBtnState();
    updateForge();
}

void ArtifactsProcessor::updateAll() {
    updateData();
    if (_showForge) updateForge();
    _module->updateBtnListRedWid();
}

void ArtifactsProcessor::updateData() {
    _module->updateBtnState();
    const ArtifactsConfig* row = getArtifactsCfg(_selectedTag);
    if (!row) return;
    _module->updateArtifactsName(row->name);
    _module->updateAttrList(getAllPro(*row, _selectedTag));
    _module->updateSkill(row->skill);
    _module->updateImage(row->icon);
    _module->updateGetTips(getPatTable(row->openCond, _selectedTag));
}

void ArtifactsProcessor::updateForge() {
    ArtifactStep now = stepOf(_selectedTag);
    _module->updateForgeNbs(nimbus());
    _module->updateForgeIcon(now.step, now.star);
    _module->updateForgeStep(getStepName(now.step));
    if (const ArtifactsConfig* row = getArtifactsCfg(_selectedTag)) _module->updateForgeDesc(forgeText(*row));
}

// What the next star adds, how likely it is filled, and what an attempt takes.
std::string ArtifactsProcessor::forgeText(const ArtifactsConfig& row) const {
    auto next = row.next(stepOf(_selectedTag));
    std::string gain = L("Artifacts_danQingChengYang"), rate = L("Artifacts_chengGongLi") + White;
    if (!next) return gain + "\n" + rate + L("Artifacts_yiMangJi");
    if (const ItemAttr* attr = ArtifactsConfig::at(row.lingProp, next->step, next->star))
        gain += White + GameUtil::getAttrNameByKey(attr->key, true) + "+" +
                the<RoleManager>().getAttrValue(attr->key, attr->value);
    const int* percent = ArtifactsConfig::at(row.lingProb, next->step, next->star);
    const auto* cost = ArtifactsConfig::at(row.lingCost, next->step, next->star);
    return gain + Palette::COLOR_Q_9_STR + "\n" + rate + std::to_string(percent ? *percent : 0) + "%" +
           Palette::COLOR_Q_9_STR + "\n" + (cost ? costText(*cost) : "");
}

std::string ArtifactsProcessor::costText(const ArtifactsConfig::Cost& cost) const {
    auto text = [](std::string_view link, std::string_view name, std::int64_t needed, std::int64_t held) {
        return L("Artifacts_xiaoHaoLingQi", needed <= held ? "#00ff00" : "#ff0000", link, name, needed, held);
    };
    if (!cost.itemId) return text("", L("Artifacts_lingQi"), cost.nimbus, nimbus());
    const ItemConfig* item = the<BagManager>().getCfg(cost.itemId);
    if (!item) return {};
    return text("<line:" + std::to_string(cost.itemId) + ">", item->name, cost.count,
                the<BagManager>().getItemCount(cost.itemId));
}

// ---- the action button

bool ArtifactsProcessor::onDressHandler() {
    if (_showForge && inject()) return true;
    _module->setAutoForge(false);
    if (_showForge) return false;
    auto& artifacts = the<ArtifactsManager>();
    if (isArtifactsCanget(_selectedTag)) artifacts.requestGetArtifacts(_selectedTag);
    else if (isArtifactsAct(_selectedTag))
        artifacts.requestDressArtifacts(artifacts.getCurArtifactsId() == _selectedTag ? 0 : _selectedTag);
    return false;
}

bool ArtifactsProcessor::inject() {
    const ArtifactsConfig* row = getArtifactsCfg(_selectedTag);
    auto next = row ? row->next(stepOf(_selectedTag)) : std::nullopt;
    const auto* cost = next ? ArtifactsConfig::at(row->lingCost, next->step, next->star) : nullptr;
    auto& tips = the<TipsWordManager>();
    if (!cost) return tips.showKey("Artifacts_maxTips"), false;
    if (cost->itemId) {
        const ItemConfig* item = the<BagManager>().getCfg(cost->itemId);
        if (!item) return false;
        if (the<BagManager>().getItemCount(cost->itemId) < cost->count) {
            the<ModuleManager>().openOrTell(
                SourcePopData{.showType = 2, .itemId = cost->itemId, .source = item->source});
            return false;
        }
    } else if (nimbus() < cost->nimbus) {
        return tips.showKey("Artifacts_lingQiBuZhu"), false;
    }
    the<ArtifactsManager>().requestInjectNimbus(_selectedTag);
    return true;
}

// ---- what the server and the tutorial say

void ArtifactsProcessor::onGCGetArtifactsRsp(const GCGetArtifactsRsp& claimed) {
    updateAll();
    if (claimed.id == _selectedTag) _module->celebrate();
}

void ArtifactsProcessor::onGCDressArtiRsp(const GCDressArtiRsp&) { _module->updateBtnState(); }
void ArtifactsProcessor::onGCArtiActivateNotify(const GCArtiActivateNotify&) { _module->updateBtnState(); }

void ArtifactsProcessor::onGCInjectNimbusRsp(const GCInjectNimbusRsp& tried) {
    the<TipsWordManager>().showKey(tried.success == 1 ? "Artifacts_force_success" : "Artifacts_force_fail");
    updateForge();
    _module->updateBtnListRedWid();
    const ArtifactsConfig* row = getArtifactsCfg(_selectedTag);
    if (row) _module->updateAttrList(getAllPro(*row, _selectedTag));
    if (tried.success == 1 && tried.id == _selectedTag) _module->celebrateStar(stepOf(_selectedTag).star);
}

void ArtifactsProcessor::onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
    auto held = RoleManager::valueIn(changes, RoleProp::nimbus);
    if (!held) return;
    _module->updateForgeNbs(*held);
    if (_showForge) updateForge();
    _module->checkSwitchWidget();
}

// The last star of a step takes an item, which he may have bought meanwhile.
void ArtifactsProcessor::onGCItemChangeNotify(const GCItemChangeNotify&) {
    if (_showForge) updateForge();
    _module->updateBtnListRedWid();
    _module->checkSwitchWidget();
}

void ArtifactsProcessor::onGuideGet() { the<ArtifactsManager>().requestGetArtifacts(1); }
void ArtifactsProcessor::onGuideClose() { _module->onClose(); }

} // namespace zk
