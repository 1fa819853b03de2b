#include "module/modules/AddonModule/AddonModule.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/ProgressTimer.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "loaddata/Main.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "state/task/TaskManager.h"
#include "state/world/CompanyManager.h"
#include "state/world/LockManager.h"

namespace zk {

ZK_MODULE(AddonModule)

namespace {

constexpr std::string_view Lock = "Task_Show_Effect_Lock";
constexpr Point FromCorner{-377, 250}; // from the lower right corner
constexpr float Duration = 3;

// False when there is no such screen.
bool showHongBao(const std::string& name, const std::string& desc, Callback<void()> opened = {}) {
    OpenEffectData data;
    data.type = "showHongBao";
    data.name = name;
    data.desc = desc;
    data.callBack = std::move(opened);
    if (!the<ModuleManager>().exists(OpenEffectData::key)) return false;
    the<ModuleManager>().open(std::move(data));
    return true;
}

} // namespace

void AddonModule::registerAll(bool isRegister) {
    Modulable::registerAll(isRegister);
    addEvent(EventName::MAP_OBJ_UNSELECTED, &AddonModule::onLeaveNpcEvent, isRegister);
}

void AddonModule::doLoad(const Data& loadData) {
    Modulable::doLoad(loadData);
    _data = loadData.as<AddonData>();
    if (_data.func == "showGiftEffect") {
        createCollectEffect(_data.desc, {this, [this] {
                                             showHongBao(L("Addon_aiGeGe"), L("Addon_gongXiFaCai"));
                                             closeSelf();
                                         }});
    } else if (_data.func == "showDigTreasure") {
        createCollectEffect(_data.desc, _data.callback);
    } else if (_data.func == "showIdentifySoldierEqiup") {
        createCollectEffect(L(_data.desc), {this, [this] {
                                                _data.callback();
                                                closeSelf();
                                            }});
    } else if (_data.func == "showTaskEffect") {
        showTaskEffect();
    }
}

void AddonModule::showTaskEffect() {
    auto& tasks = the<TaskManager>();
    auto [task, condition] = tasks.checkCdtTypeOnTask(
        TaskCondition::Collect, [npc = _data.npcId](const TaskCondition& each) { return each.npcId == npc; });
    if (!task) {
        the<TipsWordManager>().showKey("task_show_collect_effect_error");
        the<SchedulerCaller>().addCaller("addon_show_effect_close_delay", {this, &AddonModule::closeSelf}, 1, 0);
        return;
    }
    tasks.setTaskCollecting(true);
    // An envelope may be opened after this has closed: the task is done all the same.
    Callback<void()> finish{&tasks, [done = CGTaskTalkDoneReq{task->getId(), _data.npcId}] {
                                the<MsgManager>().request(done);
                                the<TaskManager>().setTaskCollecting();
                                the<ModuleManager>().close(AddonData::key);
                            }};
    bool isHongBao = condition->effectId > 0 && condition->isHongBao;
    createCollectEffect(condition->info.empty() ? "info error" : condition->info,
                        {this, [finish, isHongBao, name = condition->name, wishes = condition->blessings] {
                             if (!isHongBao || !showHongBao(name, wishes, finish)) finish();
                         }});
}

void AddonModule::doUnLoad(const Data& loadData) {
    endRing();
    the<TaskManager>().setTaskCollecting(false);
    Modulable::doUnLoad(loadData);
}

void AddonModule::createCollectEffect(std::string_view desc, Callback<void()> callback) {
    the<CompanyManager>().stopHero();
    the<LockManager>().lock(Lock);
    _ring = the<LayerManager>()
                .getLayer(LAYER::FRAME_LAYER)
                ->add<Node>()
                ->pos(the<Scene>().size().width + FromCorner.x, FromCorner.y)
                ->pin(1, 0);
    _ring->add<Sprite>("#main2plist/zhujiemian_caijijindudi.png");
    auto* ring = _ring->add<ProgressTimer>("#main2plist/zhujiemian_caijijindutiao.png");
    if (!desc.empty()) _ring->add<RichText>(desc, 16.f)->anchor(.5f, .5f)->pos(0, -64);
    ring->reverse(true)->run(Duration, 0, 100, {this, [this, callback] {
                                                    endRing();
                                                    callback();
                                                }});
}

void AddonModule::endRing() {
    if (!_ring) return;
    std::exchange(_ring, nullptr)->remove();
    the<LockManager>().unlock(Lock);
}

void AddonModule::onLeaveNpcEvent(const ObjUnselectedEvent& event) {
    if (event.toObjId.empty() || event.toObjId == std::to_string(_data.npcId)) closeSelf();
}

} // namespace zk
