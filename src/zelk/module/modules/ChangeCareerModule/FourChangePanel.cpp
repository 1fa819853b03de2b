/*
 * Draws the fourth transfer: a wheel of twelve destiny cells on the left, and on the right what
 * the transfer brings and requires. The constructor makes the lasting nodes, and updatePanel()
 * refills the rest from the managers and from _lit, the number of lit cells that the server
 * reports. load() asks for that number, and its answer or any change of a task's condition leads
 * back to updatePanel(). The button acts on the _task and _lit of the last update: it hands the
 * task in, tells of the level, or opens the popup for the next cell.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/ChangeCareer.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/ChangeCareerModule/LeftRolePanel.h"
#include "module/modules/ChangeCareerModule/TransferRows.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Task.h"
#include "state/growth/ChangeCareerManager.h"
#include "state/player/RoleManager.h"
#include "state/task/TaskManager.h"
#include "state/world/SkillManager.h"

#include <array>
#include <cmath>
#include <numbers>
#include <optional>

namespace zk {

using namespace Palette;

namespace {

constexpr Point Middle{-54, -24};
constexpr Size Wheel{480, 560}, Panel{564, 560};
constexpr float WheelX = -290, PanelX = 248, Width = Panel.width - 40;
// Cells count from 1: the first eight lie on the outer ring, the other four on the inner one.
constexpr int Transfer = ChangeCareerManager::FOURCHANGE, Cells = 12, Outer = 8;
constexpr float OuterRadius = 178, InnerRadius = 84;
constexpr int Talent = 3001;

// Both rings run clockwise from the bottom.
Point cellPlace(int cell) {
    // Outer cells are 45 degrees apart, inner ones 90, and the -30 is the height of the orb in the
    // wheel's middle. Cell 1 has angle 0 and lands at (0, -208), straight below. Cell 3 has 90
    // degrees and lands at (-178, -30), on the left. Cell 9 starts the inner ring at (0, -114).
    bool isOuter = cell <= Outer;
    double angle = isOuter ? (cell - 1) * std::numbers::pi / 4 : (cell - Outer - 1) * std::numbers::pi / 2;
    float radius = isOuter ? OuterRadius : InnerRadius;
    return {-radius * float(std::sin(angle)), -30 - radius * float(std::cos(angle))};
}

} // namespace

// The fourth transfer: twelve destiny cells to light, and a level to reach.
class FourChangePanel : public BasePage {
public:
    // Nodes made here live as long as the page, except for the children of _panel, which
    // updatePanel() replaces. That call comes last because it uses the cells, _panel and _button.
    // It draws the page before the server has answered, with no cell lit and no names.
    explicit FourChangePanel(Node* container) : BasePage(container) {
        _root->pos(Middle);
        auto* wheel = _root->add<Node>()->pos(WheelX, 0);
        wheel->add<Sprite9>("image/duanzao_ditu.png", Wheel);
        addTitles(wheel, Transfer, {0, 240});
        wheel->add<Sprite>("image/benyuan_qiu1.png")->size(72, 72)->pos(0, -30);
        for (int i = 1; i <= Cells; ++i) {
            Cell& cell = _cells[std::size_t(i) - 1];
            wheel->add<Sprite>("image/zhuanzhi_zhuanzhidihui.png")->pos(cellPlace(i));
            // The lit picture lies over the unlit one in the same place, so lighting a cell is
            // just a matter of showing it. The name is added after both and stays on top.
            cell.lit = wheel->add<Sprite>("image/zhuanzhi_zhuanzhidiling.png")->pos(cellPlace(i))->visible(false);
            cell.name = wheel->add<Label>("", 18, COLOR_NEW_12)->outline({20, 30, 38, 255})->pos(cellPlace(i));
        }
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Panel)->pos(PanelX, 0);
        // The origin is the upper left corner of the content, x = 248 - 262 = -14 and y = 280 - 12
        // = 268. Sections therefore run from x 0 to Width, and down from y 0.
        _panel = _root->add<Node>()->pos(PanelX - Width / 2, Panel.height / 2 - 12);
        _button = _root->add<Button>(UIUtil::YELLOW_FLOWER, "开启命格")->size(170, 54)->pos(PanelX, -242);
        _button->greyLocks()->onTap({this, &FourChangePanel::onClickOpenHp});
        updatePanel();
    }

    // The answer arrives in onGCGetTransCareerStepRsp(). The popup sends the same request when it
    // is disposed, so a newly lit cell reaches the wheel by the same way.
    void load(const Data& loadData) override {
        BasePage::load(loadData);
        request(CGGetTransCareerStepReq{Transfer});
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&FourChangePanel::onGCGetTransCareerStepRsp, isRegister);
        registerCmd(&FourChangePanel::onGCTaskConditionUpdateRsp, isRegister);
    }

private:
    void onGCGetTransCareerStepRsp(const GCGetTransCareerStepRsp& answer) {
        // The third transfer uses this message too, so an answer for another level must not
        // overwrite the count.
        if (answer.transLevel != Transfer) return;
        _lit = answer.transStep;
        updatePanel();
    }
    void onGCTaskConditionUpdateRsp(const GCTaskConditionUpdateRsp&) { updatePanel(); } // perhaps it is done now

    // Reads the task, the levels and the rewards afresh and builds the right side anew. Clearing
    // the children and resetting _y belong together: without the reset the new sections would
    // start below where the old ones ended.
    void updatePanel() {
        auto& career = the<ChangeCareerManager>();
        _task = career.getChangeCareerTaskId();
        int limit = career.getMaxLevelLimitByCount(Transfer), level = the<RoleManager>().getLevel();
        int lit = _lit.value_or(0);
        _panel->removeChildren();
        _y = 0;
        section("word/zhuanzhi_zi_dengjixianzhi.png", 34)
            ->add<Label>("觉醒后可突破LV" + std::to_string(limit), 20, COLOR_NEW_5)
            ->pos(Width / 2, 0);
        addEquipRow(section("word/zhuanzhi_zi_jiesuozhuangbei.png", 88), career.getGainEquipListByCount(Transfer),
                    Width, false);
        std::string icon = the<SkillManager>().getSkillIconBySkillId(Talent);
        Node* talents = section("word/zhuanzhi_zi_kaiqitianfu.png", 68);
        for (float x : {-44.f, 44.f}) addSkillFrame(talents, icon, "", {Width / 2 + x, 0});
        addSkillFrame(section("word/zhuanzhi_zi_tianfujineng.png", 88), "icon/skill/skill_10.png",
                      _lit ? "每升一级获得2点" : "每升一级获得1点", {Width / 2, 10});

        // _y now stands below the last section. The four sections take 278 in height and 28 each
        // for heading and gap, so it is -390, and the two requirements come at -426 and -450,
        // above the button.
        _panel->add<Label>("天命觉醒要求：", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(0, _y - 10);
        addRequirement(L("点亮所有格子(%d/12)", lit), lit >= Cells, _y - 36);
        addRequirement(L("达到%d级(%d/%d)", limit, level, limit), level >= limit, _y - 60);
        updateCells(lit);
        // The task's state picks the text: hand in when completed, open a cell when acceptable or
        // received, and the general "go" for any other state. onClickOpenHp() looks at the
        // completed state alone, so the last two texts lead to the same steps.
        _button->text(_task.state == TaskState::COMPLETED                                          ? "提交任务"
                      : _task.state == TaskState::ACCEPTABLE || _task.state == TaskState::RECEIVED ? "开启命格"
                                                                                                   : "立即前往");
        _button->grey(the<RoleManager>().getTransLevel() >= Transfer, true); // he has made it
    }

    Node* section(std::string_view title, float height) { return addTransferPart(_panel, title, Width, height, 4, _y); }
    void addRequirement(std::string_view text, bool isDone, float y) {
        _panel->add<Label>(text, 18, COLOR_NEW_5)->anchor(0, .5f)->pos(20, y);
        _panel->add<Label>(isDone ? "已完成" : "未完成", 18, isDone ? COLOR_Q_3 : COLOR_Q_6)
            ->anchor(1, .5f)
            ->pos(Width - 20, y);
    }
    // Cells light up in order, so a count of 3 shows the first three. Names stay blank until the
    // server has told the count, and a list shorter than the wheel leaves the remaining cells
    // without a name.
    void updateCells(int lit) {
        std::vector<std::string> names = the<ChangeCareerManager>().getAllFourStepName();
        for (std::size_t i = 0; i < _cells.size(); ++i) {
            _cells[i].lit->visible(int(i) < lit);
            _cells[i].name->text(_lit && i < names.size() ? names[i] : "");
        }
    }

    // The order of the cases matters. A completed task is handed in whatever the count says, and
    // the window closes. Otherwise nothing happens until the count is known. With all twelve lit
    // there is no next cell, so the player is told the level to reach; with 4 lit the popup opens
    // for cell 5.
    void onClickOpenHp() {
        if (_task.state == TaskState::COMPLETED) {
            const TaskData* task = the<TaskManager>().getTaskById(_task.taskId);
            // The task may be gone from the manager's list; the request then carries 0 for the
            // NPC.
            request(CGTaskCommitReq{_task.taskId, task ? task->getCurCondition().npcId : 0});
            return the<ModuleManager>().close("ChangeCareer");
        }
        if (!_lit) return;
        if (*_lit >= Cells) {
            int limit = the<ChangeCareerManager>().getMaxLevelLimitByCount(Transfer);
            return the<TipsWordManager>().showWord(L("达到%d级(%d/%d)", limit, the<RoleManager>().getLevel(), limit));
        }
        the<ModuleManager>().open(ChangeCareerUnLockTipsData{.openIndex = *_lit + 1});
    }

    // Both point to nodes of the wheel, which updatePanel() leaves in place, so they stay valid
    // from one update to the next.
    struct Cell {
        Sprite* lit = nullptr;
        Label* name = nullptr;
    };
    std::array<Cell, Cells> _cells;
    ChangeCareerManager::Task _task;
    std::optional<int> _lit; // cells; unknown before the server has told
    Node* _panel;
    Button* _button;
    // Where the next section starts, counted down from 0; addTransferPart() lowers it through
    // section().
    float _y = 0;
};

ZK_PAGE(FourChangePanel)

} // namespace zk
