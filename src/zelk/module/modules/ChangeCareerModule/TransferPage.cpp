/*
 * Draws the pages of the first three transfers with one class, whose differences lie in the Kinds
 * table and in where the step comes from. load() leads to updatePanel(), for the first transfer
 * after a short delay and for the third once the server has told the step. updatePanel() rereads
 * the task, rebuilds the sections from top to bottom and sets the buttons. A change in the
 * player's task takes the same way through refresh(). The main button then acts on the _task that
 * was last drawn, and closes the window.
 */
#include "core/MsgManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "loaddata/ChangeCareer.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/modules/ChangeCareerModule/LeftRolePanel.h"
#include "module/modules/ChangeCareerModule/TransferRows.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Task.h"
#include "state/growth/ChangeCareerManager.h"
#include "state/item/BagManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/task/TaskManager.h"
#include "state/world/TaskFindWayManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Point Middle{-54, -24};
constexpr Size Panel{664, 560};
constexpr float Inset = 20, Width = Panel.width - 2 * Inset, ButtonY = -242;
constexpr double FillsAfter = .2; // so that the screen is there first
constexpr int Steps = 3, Function = 113001;

// What a transfer tells of itself. The sections stand below one another, with such a gap between them.
struct Kind {
    // Adds a row for the strengthened attack above that of the skills.
    bool hasAttack;
    bool isStep; // of skills: from this to that
    // Adds the table that compares the attributes of this step with those of the next.
    bool hasAttrs;
    float gap;
};
// Indexed by transfer - 1. The gap makes up for the number of sections: the first and third have
// four, 408 and 404 high in all with a gap of 6, while the second has three and reaches 362 with a
// gap of 30.
constexpr Kind Kinds[] = {{true, false, false, 6}, {false, false, false, 30}, {false, true, true, 6}};

} // namespace

// One of the first three transfers: what it brings, how far the player is with its task, and the way on.
class TransferPage : public BasePage {
public:
    // `transfer` must be 1, 2 or 3, as it picks the entry of Kinds. The task is read here already,
    // so that onGCTaskConditionUpdateRsp() has an id to compare with before the first
    // updatePanel(). The sections are left to load().
    TransferPage(Node* container, int transfer)
        : BasePage(container), _transfer(transfer), _kind(Kinds[transfer - 1]),
          _task(the<ChangeCareerManager>().getChangeCareerTaskId()) {
        _root->pos(Middle);
        _root->add<LeftRolePanel>(transfer)->pos(-340, 0);
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Panel)->pos(198, 0);
        _panel = _root->add<Node>()->pos(198 - Panel.width / 2 + Inset, Panel.height / 2 - 12);
        _goals = _root->add<Button>(UIUtil::BLUE, "阶段目标")->size(170, 54)->pos(98, ButtonY);
        _goals->onTap({this, &TransferPage::onClickLevelGoal});
        _goto = _root->add<Button>(UIUtil::YELLOW_FLOWER, "立即前往")->size(170, 54)->pos(298, ButtonY);
        _goto->greyLocks()->onTap({this, &TransferPage::onClickGoto});
    }

    // The first transfer needs nothing from the server, so its panel can be filled by
    // updatePanel() as soon as the delay is over. Until then the background and the buttons stand
    // alone.
    void load(const Data& loadData) override {
        BasePage::load(loadData);
        if (_transfer == ChangeCareerManager::ONECHANGE)
            GameUtil::dealDelayHandler(this, {this, &TransferPage::updatePanel}, FillsAfter);
        else refresh();
    }

protected:
    void registerAll(bool isRegister) override {
        // The step comes from the server for the third transfer alone; the others take it from the
        // task.
        if (_transfer == ChangeCareerManager::THREECHANGE)
            registerCmd(&TransferPage::onGCGetTransCareerStepRsp, isRegister);
        registerCmd(&TransferPage::onGCTaskConditionUpdateRsp, isRegister);
    }
    void onUnload() override {
        // The page may go before the delayed fill of load() has run, so that handler is dealt with
        // here, ahead of the base's unloading.
        GameUtil::dealDelayHandler(this);
        BasePage::onUnload();
    }

private:
    // For the third transfer this draws nothing by itself: updatePanel() follows when the answer
    // arrives. The others have all they need in the managers.
    void refresh() {
        if (_transfer == ChangeCareerManager::THREECHANGE) request(CGGetTransCareerStepReq{_transfer});
        else updatePanel();
    }
    void onGCTaskConditionUpdateRsp(const GCTaskConditionUpdateRsp& changed) { // he may fight on meanwhile
        // Changes to other tasks are passed over, which spares the rebuild and, for the third
        // transfer, a request to the server.
        if (std::ranges::count(changed.task, _task.taskId, &TaskRecord::id)) refresh();
    }
    void onGCGetTransCareerStepRsp(const GCGetTransCareerStepRsp& answer) {
        if (answer.transLevel != _transfer) return;
        // The server's number starts at 0, while the steps here run from 1 to 3. An answer of 0
        // gives step 1 and 2 gives step 3; a 3 is held at 2 by the clamp and gives step 3 as well,
        // so the result always names a step in range.
        _step = std::clamp(answer.transStep, 0, Steps - 1) + 1;
        updatePanel();
    }
    int step() const { return _transfer == ChangeCareerManager::THREECHANGE ? _step : _task.step; }

    // Everything under _panel is made anew, as the sections and their contents may change with the
    // task. _y has to go back to 0 with the clearing, or the new sections would begin under the
    // place of the old ones. _task comes first, since the step, the progress text and the button's
    // text depend on it.
    void updatePanel() {
        auto& career = the<ChangeCareerManager>();
        _task = career.getChangeCareerTaskId();
        _panel->removeChildren();
        _y = 0;
        if (_kind.hasAttack)
            addSkillRow(section("word/zhuanzhi_qianghuapugong.png", 88), career.getStrengSkillListByCount(_transfer),
                        Width, true);
        addSkillRow(section("word/zhuanzhi_qianghuajineng.png", 88), career.getUnLockSkillListByCount(_transfer), Width,
                    _kind.isStep);
        addEquipRow(section("word/zhuanzhi_zi_quanxinzhuangbei.png", 88), career.getGainEquipListByCount(_transfer),
                    Width, true);
        if (_kind.hasAttrs) addAttributes(section("word/zhuanzhi_zi_jieduantisheng.png", 84));
        section("word/zhuanzhi_zi_jihuohuaxing.png", 24)
            ->add<RichText>(career.getActivityStrByCount(_transfer), 18, COLOR_NEW_5)
            ->anchor(.5f, .5f)
            ->pos(Width / 2, 0);

        // Transfer n is in progress while the player's level is n - 1: at level 1 the second page
        // is current. The window opens tabs up to the current transfer, so a page that isn't
        // current belongs to one already made, and it reads as completed with both buttons grey.
        bool isCurrent = the<RoleManager>().getTransLevel() == _transfer - 1;
        std::string progress = isCurrent ? career.getStepDescByCount(_transfer, step()) : "#0b8109已完成";
        // Anchored by its upper left corner, the text grows downwards from the end of the last
        // section, however many lines it wraps to.
        _panel->add<RichText>(progress, 18, COLOR_NEW_5)->wrap(Width)->anchor(0, 1)->pos(0, _y);
        for (Button* button : {_goals, _goto}) button->grey(!isCurrent, true);
        _goto->text(_task.state == TaskState::ACCEPTABLE  ? "接受任务"
                    : _task.state == TaskState::RECEIVED  ? "前往完成"
                    : _task.state == TaskState::COMPLETED ? "提交任务"
                                                          : "立即前往");
    }

    Node* section(std::string_view title, float height) {
        return addTransferPart(_panel, title, Width, height, _kind.gap, _y);
    }

    // `place` is 84 high with its origin halfway down, so it reaches from 42 to -42. The column
    // heads stand at 31 and the list hangs from 20 to -42. That is 62 for lines of 22, so from the
    // third attribute on the player has to scroll.
    void addAttributes(Node* place) {
        constexpr float Now = 300, Then = 480, Line = 22;
        place->add<Label>("已获得", 16, COLOR_NEW_6)->pos(Now, 31);
        place->add<Sprite>("image/kuafuzhenba_jiantou.png")->scale(.7f)->pos((Now + Then) / 2, 31);
        place->add<Label>("下一阶段", 16, COLOR_NEW_6)->pos(Then, 31);
        auto* list = place->add<ScrollView>(Size{Width, 62})->anchor(0, 1)->pos(0, 20);
        float y = -Line / 2;
        for (const auto& attr : the<ChangeCareerManager>().getMergeAttrByStep(step())) {
            std::string name = GameUtil::stringToLenString(GameUtil::getAttrNameByKey(attr.key, true), 4);
            // Formats a number in the manner of its attribute, so that the present and the next
            // value look alike.
            auto value = [&](std::int64_t of) { return the<RoleManager>().getAttrValue(attr.key, of); };
            list->content()->add<Label>(name, 16, COLOR_NEW_5)->anchor(0, .5f)->pos(110, y);
            list->content()->add<Label>(value(attr.value), 16, COLOR_NEW_5)->pos(Now, y);
            list->content()->add<Label>(value(attr.nextValue), 16, COLOR_Q_3)->pos(Then, y);
            y -= Line;
        }
    }

    void onClickLevelGoal() { the<ModuleManager>().open(ChangeCareerLevelData{.changeIndex = _transfer}); }

    // The player goes on with the task, whatever it asks for next.
    void onClickGoto() {
        // The state decides first: an acceptable task is accepted through its NPC and a completed
        // one handed in. While it is under way the condition decides. Anything but holding items
        // sends the player off to the task. With items it depends on the bag: for a count of 10,
        // holding 10 moves the task on, while 9 sends him to find more. The Ref holds the task
        // throughout.
        if (Ref<TaskData> task = the<TaskManager>().getTaskById(_task.taskId)) {
            const TaskCondition& condition = task->getCurCondition();
            if (_task.state == TaskState::ACCEPTABLE) request(CGTaskTalkDoneReq{_task.taskId, condition.npcId});
            else if (_task.state == TaskState::COMPLETED) request(CGTaskCommitReq{_task.taskId});
            else if (condition.conditiontype != TaskCondition::HoldItem) the<TaskManager>().findWayOrTransfer(*task);
            else if (the<BagManager>().getItemCount(condition.itemId) >= condition.count)
                request(CGTaskNextReq{_task.taskId});
            else the<TaskFindWayManager>().findWay(task->way());
        } else the<FuncManager>().checkLevelAndShowError(Function); // he is offered the task with it
        // The window closes in all cases, also when there was no task and the function's level was
        // checked instead.
        the<ModuleManager>().close("ChangeCareer");
    }

    const int _transfer;
    // Refers to an entry of the constant table, which outlives every page.
    const Kind& _kind;
    ChangeCareerManager::Task _task; // of the transfer in progress
    int _step = 1;                   // of the third one
    Node* _panel;
    Button *_goals, *_goto;
    // The top of the next section, at or below 0. After the last section it is where the progress
    // text begins.
    float _y = 0;
};

// The three classes add nothing but the number of their transfer. They exist so that each page has
// a name of its own.
class OneChangePanel : public TransferPage {
public:
    explicit OneChangePanel(Node* container) : TransferPage(container, ChangeCareerManager::ONECHANGE) {}
};
class TwoChangePanel : public TransferPage {
public:
    explicit TwoChangePanel(Node* container) : TransferPage(container, ChangeCareerManager::TWOCHANGE) {}
};
class ThreeChangePanel : public TransferPage {
public:
    explicit ThreeChangePanel(Node* container) : TransferPage(container, ChangeCareerManager::THREECHANGE) {}
};

// The tabs ask for the pages by these names, as strings in the Pages array of
// ChangeCareerModule.cpp. A renamed class needs its string changed there too.
ZK_PAGE(OneChangePanel)
ZK_PAGE(TwoChangePanel)
ZK_PAGE(ThreeChangePanel)

} // namespace zk
