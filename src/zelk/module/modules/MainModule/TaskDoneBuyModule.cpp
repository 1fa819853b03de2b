/*
 * Offers to finish all remaining loops of a daily or gang task at once for gold. build makes the
 * window with empty texts, and doLoad works out the loops left and their price and fills them in.
 * While the window is open, task messages from the server close it if its task no longer exists.
 * The button checks the player's gold, sends the request and closes without waiting for the
 * answer.
 */
#include "module/modules/MainModule/TaskDoneBuyModule.h"

#include "core/Language.h"
#include "core/Spending.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Main.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/manager/GameUtilMoney.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/GameEnum.h"
#include "protocol/Task.h"
#include "state/shop/VipManager.h"
#include "state/task/TaskData.h"
#include "state/task/TaskManager.h"

namespace zk {

ZK_MODULE(TaskDoneBuyModule)
ZK_SPENDS(CGAllDailyTaskDoneReq, GCAllDailyTaskDoneRsp)

namespace {

constexpr Size WindowSize{470, 330}, Board{422, 96}, DoneSize{164, 60};
constexpr float BoardY = 64, CostY = -8, VipY = -38, DoneY = -100;
constexpr Color Edge{20, 30, 38, 255};

// What buying all loops of a type is called by the server, 0 for types without loops.
int operateOf(int type) { return type == ENUM::TASK_TYPE::DAILY ? 3 : type == ENUM::TASK_TYPE::GANG ? 4 : 0; }

} // namespace

void TaskDoneBuyModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    // The three messages share one handler that ignores their contents and only asks the task
    // manager whether the task is still there.
    registerCmd(&TaskDoneBuyModule::onTasks<GCTaskListRsp>, isRegister);
    registerCmd(&TaskDoneBuyModule::onTasks<GCTaskConditionUpdateRsp>, isRegister);
    registerCmd(&TaskDoneBuyModule::onTasks<GCAllDailyTaskDoneRsp>, isRegister);
}

void TaskDoneBuyModule::build() {
    auto* window = _root->add<Window>(WindowSize, "taskdone_title", WindowType::SecondLevel);
    window->onClose({this, &TaskDoneBuyModule::closeSelf});
    window->add<Sprite9>("image/duanzao_ditu.png", Board)->pos(0, BoardY);
    _content = window->add<RichText>("", 20, Palette::COLOR_NEW_12)->outline(Edge)->wrap(390)->align(Align::Centre);
    _content->anchor(.5f, .5f)->pos(0, BoardY);
    _cost = window->add<RichText>("", 18, Palette::COLOR_NEW_5)->anchor(1, .5f)->pos(20, CostY);
    window->add<Sprite>("#common2plist/icon_yuanbao.png")->pos(42, CostY);
    _vip = window->add<RichText>("", 16, Palette::COLOR_Q_2)->anchor(.5f, .5f)->pos(0, VipY);
    window->add<Button>(UIUtil::GREEN, L("taskdone_all"))
        ->size(DoneSize)
        ->pos(0, DoneY)
        ->onTap({this, &TaskDoneBuyModule::onAllDoneCilck});
}

void TaskDoneBuyModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const auto& data = loadData.as<TaskDoneBuyData>();
    _taskId = data.taskId;
    const TaskData* task = the<TaskManager>().getTaskById(_taskId);
    // The type and the price both depend on the task, so without it the window closes before
    // anything is filled in.
    if (!task) return closeSelf();
    _type = task->getType();
    // Negative counts are taken as 0, and so is a negative difference: 5 of 20 loops leave 15,
    // while 22 of 20 leave 0.
    int left = std::max(0, std::max(0, data.sumLoop) - std::max(0, data.curLoop));
    // Widened before multiplying, so that the product is not computed in int. At a price of 10, 15
    // loops cost 150.
    _goldCount = std::int64_t(left) * the<TaskManager>().getPriceByType(_type);
    _content->set(L("taskdone_content", _goldCount, left));
    _cost->set(L("taskdone_goldTip", _goldCount));
    // Only daily tasks have a half price, so the line is hidden for others. The halving drops the
    // remainder: 75 becomes 37.
    _vip->visible(_type == ENUM::TASK_TYPE::DAILY)->set(L("taskdone_vipTip", _goldCount / 2));
    the<UIManager>().addUIShowEffect(_root.get(), {});
}

// The round has gone on, or a new day has begun one that costs more.
template <class Message> void TaskDoneBuyModule::onTasks(const Message&) {
    if (!the<TaskManager>().getTaskById(_taskId)) closeSelf();
}

void TaskDoneBuyModule::onAllDoneCilck() {
    bool isHalf = _type == ENUM::TASK_TYPE::DAILY && the<VipManager>().getVipLevel() > 0;
    // Too little gold leaves the window open. The price is not part of the request; here it serves
    // the texts and this check.
    if (GameUtil::getGoldCount() < (isHalf ? _goldCount / 2 : _goldCount)) return GameUtil::showGoldShortage();
    // Daily tasks send 3 and gang tasks 4; for other types nothing is sent and the window just
    // closes.
    if (int operate = operateOf(_type)) request(CGAllDailyTaskDoneReq{operate});
    closeSelf();
}

} // namespace zk
