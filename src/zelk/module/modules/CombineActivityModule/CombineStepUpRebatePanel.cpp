/*
 * Shows a rebate page with a horizontal ladder of steps and, below it, a board with the ratio,
 * prizes and buttons of one step. Each draw() reads the progress from OpenActivityManager, lets
 * currentStep() choose the step and fills the board from it, while fillBar() paints the ladder's
 * rows against the same _step. Steps count from 1 and the reward list from 0, so lookups subtract
 * one.
 */
#include "base/Format.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/activity/HeadedPage.h"
#include "module/common/activity/PrizeButton.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/LinkManager.h"
#include "module/util/Palette.h"
#include "state/activity/OpenActivityManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Below = HeadedPage::Below, Bar{109, 71};
// What the ladder leaves of the lower area, less a gap of 6 between the two.
constexpr float BoardHeight = Below.height - Bar.height - 6;
constexpr int StepsInSight = 5;

// The text goes by the step's number alone, not by the configured amounts: step 1 has its own, 2
// to 5 share one, and 6 onwards share the last.
std::string_view ratioOf(int step) { return step == 1 ? "用4返1" : step <= 5 ? "用3返1" : "用2返1"; }

} // namespace

// Pays back a part of what the player uses up in advancing, step by step.
class CombineStepUpRebatePanel : public HeadedPage {
public:
    explicit CombineStepUpRebatePanel(Node* container) : HeadedPage(container) {
        _head->timeText(L("consumerank_huodongdaojishi", "%s"));
        _ladder = _root->add<ListView>(Size{Below.width - 14, Bar.height}, Bar.width, ListView::Horizontal);
        _ladder->pos(0, BelowY + (Below.height - Bar.height) / 2);
        _ladder->rows({this, [this] { return int(cfg().reward.size()); }}, {this, &CombineStepUpRebatePanel::fillBar});
        auto* board = _root->add<Sprite9>("image/duanzao_ditu.png", Size{Below.width, BoardHeight});
        board->pos(0, BelowY - (Below.height - BoardHeight) / 2);
        float x = Below.width / 2;
        _ratio = board->add<Label>("", 26, COLOR_Q_9)->pos(x, BoardHeight - 30);
        _prizes = board->add<RewardRow>()->pos(x, BoardHeight - 92);
        _text = board->add<RichText>("", 18, COLOR_NEW_12)->align(Align::Centre)->anchor(.5f, .5f)->pos(x, 108);
        board->add<Button>(UIUtil::YELLOW_FLOWER, "前往进阶")
            ->size(170, 58)
            ->pos(x - 105, 42)
            ->onTap({this, [this] { the<LinkManager>().gotoLink(cfg().linkId); }});
        _button = board->add<PrizeButton>(PrizeLook{.text = "领取奖励", .size = {170, 58}, .isAlive = true})
                      ->pos(x + 105, 42);
    }

protected:
    void registerAll(bool isRegister) override {
        HeadedPage::registerAll(isRegister);
        drawOn<GCMServerUpgradeRsp>(isRegister);
    }

    void draw() override {
        HeadedPage::draw();
        const auto& steps = cfg().reward;
        std::int64_t process = the<OpenActivityManager>().getOpenActProcess(activityId());
        // Has to be set before the ladder shows, because fillBar() compares its rows with it.
        _step = currentStep(process);
        bool isOther = _ladder->show(activityId(), _step);
        // currentStep() gives 1 even for an empty list, so the lookup below would run past the end
        // without this.
        if (steps.empty()) return;
        // Step 7 asks for row 3, as 3 to 7 are the five steps that end with the current one.
        if (isOther && _step > StepsInSight) _ladder->toRow(_step - StepsInSight + 1);
        const ActivityReward& step = steps[std::size_t(_step) - 1];
        // Amounts in the table are totals from the start. With totals of 10 and 30 and a progress
        // of 18, step 2 tells of 20 for the step and 12 still to go.
        int before = _step > 1 ? steps[std::size_t(_step) - 2].costItemCount : 0;
        _ratio->text(ratioOf(_step));
        _prizes->show(step.prize);
        _text->set(format("#f7fafa今日进阶再消耗#7df130%d#eda5ff%s进阶丹#f7fafa可领取！\n还需消耗：#7df130%d",
                          step.costItemCount - before, cfg().desckey,
                          std::max<std::int64_t>(0, step.costItemCount - process)));
        // Claimed is asked first, since a claimed step has enough progress too and would otherwise
        // offer its prize again.
        _button->state(hasGot(_step)                   ? AMState::kGot
                       : process >= step.costItemCount ? AMState::kCanGet
                                                       : AMState::kDisable);
        _button->onTake({this, [this] { claim(_step); }});
    }

private:
    bool hasGot(int step) const {
        const auto& got = the<OpenActivityManager>().getOpenActGettedList(activityId());
        return std::ranges::find(got, step) != got.end();
    }

    // The first one that isn't both reached and claimed, or the last.
    int currentStep(std::int64_t process) const {
        const auto& steps = cfg().reward;
        int step = 1;
        // With totals 10, 30 and 60, a progress of 35 and step 1 claimed, this stops at step 2:
        // reached, but its prize still waits. The size check keeps the last step current even
        // after its claim.
        while (step < int(steps.size()) && process >= steps[std::size_t(step) - 1].costItemCount && hasGot(step))
            ++step;
        return step;
    }

    void fillBar(ListRow& row) {
        int step = row.index();
        bool isCurrent = step == _step, isPassed = step < _step;
        // A row can be filled more than once, so what it held before has to go first.
        row.removeChildren();
        row.add<Sprite9>(isCurrent ? "#common2plist/cm_but_tuhuanga_pressed.png"
                                   : "#common2plist/cm_but_tuhuanga_normal.png",
                         Size{Bar.width - 3, Bar.height - 6})
            ->anchor(0, .5f)
            ->pos(0, Bar.height / 2)
            ->grey(isPassed);
        Color color = isCurrent ? COLOR_NEW_5 : COLOR_NEW_6;
        row.add<Label>(ratioOf(step), 22, color)->pos(Bar.width / 2 - 2, Bar.height / 2 + 11);
        row.add<Label>(format("满%d个", cfg().reward[std::size_t(step) - 1].costItemCount), 16, color)
            ->pos(Bar.width / 2 - 2, Bar.height / 2 - 15);
    }

    ListView* _ladder;
    Label* _ratio;
    RewardRow* _prizes;
    RichText* _text;
    PrizeButton* _button;
    int _step = 1;
};
ZK_PAGE(CombineStepUpRebatePanel)

} // namespace zk
