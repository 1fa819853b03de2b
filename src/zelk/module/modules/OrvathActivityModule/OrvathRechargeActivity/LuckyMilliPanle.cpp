/*
 * Plays a dice game on a ring of 25 cells plus a start square. roll() sends the request, and the
 * answer is turned into one action sequence: the die tumbles, the marker walks the cells from
 * wayTo(), and the landing shows the prize and the new values. While that sequence plays, draw()
 * leaves the marker alone and roll() ignores taps. Steps walked count towards milestone rewards,
 * for which drawValues() finds the next claimable one and Onget() asks. Cells and milestones are
 * numbered from 1, though their tables start at 0.
 */
#include "core/Language.h"
#include "core/Spending.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/activity/DrawShow.h"
#include "module/common/activity/MilestoneBar.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/OrvathActivityModule/CelebrationPage.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/OrvathActivityManager.h"

#include <algorithm>
#include <array>

namespace zk {

using namespace Palette;

ZK_SPENDS(CGLuckyRichLotteryReq, GCLuckyRichLotteryRsp)
ZK_SPENDS(CGLuckyRichPrizeReq, GCLuckyRichPrizeRsp)

namespace {

// The ring is the border of a 10 by 5 grid: 2 * 10 + 2 * 5 - 4 = 26 squares, which must equal
// Cells + 1. Changing one of these numbers alone breaks placeOf().
constexpr int Cells = 25, Columns = 10, Rows = 5, StartColumn = 3, Ten = 10, MostPoints = 60;
constexpr Size Step{57, 50}, CellSize{53, 46};
constexpr float BoardY = 72, BarLength = 500;
constexpr Color Edge{20, 30, 38, 255};
constexpr float Tumbling = .5f, OneStep = .15f, FastStep = 1 / 60.f;
constexpr int TapEvery = 1000;

// The ring runs clockwise from beside the start square, which is place 0 in the upper row.
Point placeOf(int cell) {
    // Counts squares clockwise from the upper left corner. Cell 0 gives 3, so column 3 of row 0,
    // at x = (3 - 4.5) * 57 = -85.5 and y = 72 + 2 * 50 = 172. Cell 10 gives 13, the lower right
    // corner, and cell 25 wraps from 28 to 2, just left of the start.
    int at = (StartColumn + cell) % (Cells + 1), column, row;
    if (at < Columns) column = at, row = 0;
    else if (at < Columns + Rows - 1) column = Columns - 1, row = at - Columns + 1;
    else if (at < 2 * Columns + Rows - 2) column = 2 * Columns + Rows - 3 - at, row = Rows - 1;
    else column = 0, row = Cells + 1 - at;
    return {(float(column) - float(Columns - 1) / 2) * Step.width,
            BoardY - (float(row) - float(Rows - 1) / 2) * Step.height};
}

} // namespace

// Dice, earned by recharging, move a marker around a ring of cells. The steps that it has walked are paid for, too.
class LuckyMilliPanle : public CelebrationPage {
public:
    explicit LuckyMilliPanle(Node* container) : CelebrationPage(container, "", {.left = {152, 214}, .leftSize = 16}) {
        auto* board = _root->add<Sprite>("image/orvathshengdian_xingyunfuweng_di.png")->pos(0, BoardY);
        // Stretches the picture to 594 by 270, the grid plus a margin, whatever its own size is.
        board->scale((Step.width * Columns + 24) / board->width(), (Step.height * Rows + 20) / board->height());
        addBoard();
        addMiddle();
        _way = _root->add<MilestoneBar>(BarLength)->pos(-42, -154);
        _root->add<Label>("当前步数：", 18, COLOR_NEW_12)->anchor(0, .5f)->pos(-288, -210);
        _steps = _root->add<Label>("", 18, COLOR_Q_9)->anchor(0, .5f)->pos(-198, -210);
        _claim = _root->add<Button>(UIUtil::GREEN, L("fiveStar_lingQuJiangLi"), 18)->size(110, 38)->pos(234, -210);
        _claim->onTap({this, &LuckyMilliPanle::Onget});
        _show = _root->add<DrawShow>(Room);
    }

protected:
    void registerAll(bool isRegister) override {
        CelebrationPage::registerAll(isRegister);
        drawOn<GCLuckyRichDataRsp>(isRegister);
        registerCmd(&LuckyMilliPanle::onGCLuckyRichLotteryRsp, isRegister);
        registerCmd(&LuckyMilliPanle::onGCLuckyRichPrizeRsp, isRegister);
    }
    bool ask() override {
        askAgain(); // at each showing
        return request(CGLuckyRichDataReq{activityId()}), true;
    }

    void draw() override {
        const auto* told = this->told();
        if (!told) return;
        fillBoard();
        // During a roll the queued steps move the marker and the die. Putting the marker on curPos
        // now would show the result before the walk has ended.
        if (!_show->isPlaying()) _one->rotation(0), mark(told->curPos), showPoints();
        drawValues();
        countTo(told->closeTime, "#ff0000");
    }

private:
    static const GCLuckyRichDataRsp* told() { return the<OrvathActivityManager>().data<GCLuckyRichDataRsp>(); }

    // ---- the board

    void addBoard() {
        auto* start = _root->add<Sprite>("word/orvathshengdian_xingyunfuweng_kaishi.png")->pos(placeOf(0));
        start->move(0, 10);
        _root->add<Sprite>("image/orvathshengdian_xingyunfuweng_jiantou.png")
            ->scale(.7f)
            ->pos(placeOf(0).x, placeOf(0).y - 12);
        for (int cell = 1; cell <= Cells; ++cell) _cells[std::size_t(cell)] = _root->add<Node>()->pos(placeOf(cell));
        _marker = _root->add<Sprite>("image/orvathshengdian_xingyunfuweng_xuanzhong.png")->z(1);
        _marker->size(CellSize.width + 6, CellSize.height + 6)->pos(placeOf(0));
    }

    void fillBoard() {
        for (int cell = 1; cell <= Cells; ++cell) {
            Node* at = _cells[std::size_t(cell)];
            // draw() comes here again with new data, so old contents are removed first and do not
            // pile up.
            at->removeChildren();
            at->add<Sprite9>("image/orvathshengdian_kuang3.png", CellSize);
            const CelebrationConfig::Cell* row = cellOf(cell);
            if (!row) continue;
            // One picture per cell: a prize comes before a multiplier, and a multiplier before a
            // move. A grid of -2 picks the "houtui2bu" picture and 2 picks "qianjin2bu". A cell
            // without a table row keeps its bare frame.
            if (row->prize.itemId)
                at->add<ItemCell>(row->prize)->anchor(.5f, .5f)->scale(.58f)->name("prize" + std::to_string(cell));
            else if (row->times == 2 || row->times == 3)
                at->add<Sprite>(row->times == 2 ? "word/orvathshengdian_xingyunfuweng_liangbei.png"
                                                : "word/orvathshengdian_xingyunfuweng_sanbei.png");
            else if (row->grid)
                at->add<Sprite>("word/orvathshengdian_xingyunfuweng_" +
                                std::string(row->grid > 0 ? "qianjin" : "houtui") +
                                std::to_string(std::abs(row->grid)) + "bu.png")
                    ->scale(.68f);
        }
    }

    // Cell 1 is entry 0 of the table. The start square, cell 0, and numbers past the end of the
    // table give null, which callers must check.
    const CelebrationConfig::Cell* cellOf(int cell) const {
        const auto& cells = game().luckyRichManPrize;
        return cell >= 1 && cell <= int(cells.size()) ? &cells[std::size_t(cell) - 1] : nullptr;
    }

    void mark(int cell) {
        _at = std::clamp(cell, 0, Cells);
        _marker->pos(placeOf(_at));
    }

    // ---- the dice

    void addMiddle() {
        _root->add<Label>("剩余转动次数：", 20, COLOR_NEW_12)->outline(Edge)->anchor(1, .5f)->pos(30, BoardY + 54);
        _left = _root->add<Label>("", 20, COLOR_Q_9)->outline(Edge)->anchor(0, .5f)->pos(32, BoardY + 54);
        _root->add<Label>("(每充值100元宝可获1次转动)", 16, COLOR_NEW_12)->outline(Edge)->pos(0, BoardY + 30);
        _one = addDie(-112, "one", "word/orvathshengdian_xingyunfuweng_yici.png", 1);
        _points = _one->add<DigitText>("", NumCol::XINSHOUYINDAO, -5.f)->anchor(.5f, .5f)->scale(1.2f);
        _points->pos(_one->width() / 2, _one->height() / 2);
        _ten = addDie(36, "ten", "word/orvathshengdian_xingyunfuweng_shibei.png", Ten);
    }
    Button* addDie(float x, std::string_view name, std::string_view word, int times) {
        auto* die = _root->add<Button>("image/orvathshengdian_xingyunfuweng_shaizi.png")->clickInterval(TapEvery);
        die->name(name)->pos(x, BoardY - 24)->onTap({this, [this, times] { roll(times); }});
        _root->add<Sprite>(word)->pos(x + 64, BoardY - 24)->onTap({this, [this, times](Node*) { roll(times); }});
        return die;
    }

    void roll(int times) {
        if (!told() || _show->isPlaying()) return;
        if (told()->leftTimes < times)
            return the<TipsWordManager>().showWord(times > 1 ? "剩余转动次数不足" : "没有转动次数");
        // Kept for the answer, which builds the walk with it. Ten rolls take the fast pace, and as
        // that lies below OneStep their steps make no sound.
        _stepTime = times > 1 ? FastStep : OneStep;
        request(CGLuckyRichLotteryReq{activityId(), times});
    }

    // The cells that the marker passes. Where a cell sends it back it turns round, and it ends where the server says.
    std::vector<int> wayTo(int end, int points) const {
        std::vector<int> way;
        // The walk goes from 25 to 1 and leaves out the start, hence the modulo over Cells. From
        // 23 with 4 points it passes 24, 25, 1 and 2, and (23 + 4 - 1) % 25 + 1 is 2.
        int landing = (_at + points - 1) % Cells + 1, direction = 1, at = _at;
        // The limit of 60 + 50 = 110 steps ends the loop even if the server's end never lies on
        // the way.
        for (int passed = 1; passed <= MostPoints + 2 * Cells; ++passed) {
            at += direction;
            if (at > Cells) at = 1;
            // A marker sent back does not pass beyond cell 1. The walk breaks off there, and the
            // landing step still sets it on the server's cell.
            if (at < 1) break;
            way.push_back(at);
            if (const auto* cell = cellOf(at); cell && at == landing && cell->grid) direction = cell->grid > 0 ? 1 : -1;
            // Passing the end early does not count while going forward: from 5 with 27 points,
            // cell 7 is met at step 2, but the walk goes on round to step 27. After turning back,
            // the first meeting ends it.
            if (at == end && (direction < 0 || passed >= points)) break;
        }
        return way;
    }

    void onGCLuckyRichLotteryRsp(const GCLuckyRichLotteryRsp& rolled) {
        if (!told()) return;
        int end = std::clamp(rolled.curPos, 0, Cells);
        // 720 degrees are two full turns, so the die comes to rest upright.
        std::vector<Ref<Action>> steps{rotateBy(Tumbling, 720)->ease("out")};
        auto stop = [this] {
            showPoints();
            _show->sound(DrawSound::Hit);
        };
        steps.push_back(call({this, stop}));
        for (int cell : wayTo(end, pointsOf(rolled))) {
            auto step = [this, cell] {
                mark(cell);
                if (_stepTime >= OneStep) _show->sound(DrawSound::Step);
            };
            steps.push_back(delay(_stepTime));
            steps.push_back(call({this, step}));
        }
        // Sets the final cell outright, so the marker ends where the server says even if the walk
        // stopped short. Step count and rewards are refreshed here, after the walk, so that they
        // do not run ahead of the marker.
        auto land = [this, end] {
            _one->rotation(0);
            mark(end);
            const CelebrationConfig::Cell* cell = cellOf(end);
            if (cell && cell->prize.itemId) flyOut(cell->prize, placeOf(end));
            drawValues();
        };
        // The face is blank while the die tumbles; stop() puts the number on it.
        _points->set("");
        _show->play(_one, sequence(std::move(steps)), {this, land});
        if (!_show->isPlaying()) showPoints(); // nobody sees it
        else drawLeft();
    }

    // The lower bound gives at least one step to walk, and the upper one keeps the points within
    // the limit that wayTo() counts on.
    static int pointsOf(const GCLuckyRichLotteryRsp& rolled) { return std::clamp(rolled.finalPoint, 1, MostPoints); }
    void showPoints() {
        const auto* last = the<OrvathActivityManager>().data<GCLuckyRichLotteryRsp>();
        // Read from the manager and not from the page, so the last throw can be shown again
        // without a new roll.
        _points->set(last ? std::to_string(pointsOf(*last)) : "");
    }

    // ---- what the steps have earned

    void onGCLuckyRichPrizeRsp(const GCLuckyRichPrizeRsp&) {
        const auto& all = game().luckyRichManOther.extraPirze;
        if (_claimed >= 1 && _claimed <= int(all.size()) && _root->isRunning())
            flyOut(all[std::size_t(std::exchange(_claimed, 0)) - 1].prize, {-42, -110});
        drawValues();
    }

    // Reads told() without a check, so callers must make sure that the data has come.
    void drawLeft() { _left->text(std::to_string(std::max(0, told()->leftTimes))); }

    void drawValues() {
        if (!told()) return;
        drawLeft();
        int steps = std::max(0, told()->curStep);
        _steps->text(std::to_string(steps));
        std::vector<Milestone> way;
        // Reset first, because the loop keeps the first place that qualifies. With needs of 10, 20
        // and 30, 25 steps and the first reward taken, _next becomes 2.
        _next = 0;
        for (const auto& [needs, prize] : game().luckyRichManOther.extraPirze) {
            int place = int(way.size()) + 1;
            // The server's map is keyed by place. A missing entry counts as not yet taken.
            auto found = told()->prize.find(place);
            way.push_back({needs, prize, found != told()->prize.end() && found->second});
            if (!_next && !way.back().got && steps >= needs) _next = place;
        }
        _way->show(way, steps);
        // The last reward being taken is not enough: an earlier one that can still be claimed sets
        // _next and keeps the button alive. An empty table does not count as finished.
        _isAllGot = !way.empty() && way.back().got && !_next;
        _claim->text(_isAllGot ? "已领取" : _next ? "领取奖励" : L("fiveStar_lingQuJiangLi"));
        _claim->grey(_isAllGot, true)->touchable(!_isAllGot);
        UIUtil::updateObjRedWid(_claim, _next > 0);
    }

    void Onget() {
        if (!told() || _isAllGot) return;
        // Remembers the place asked for, because _next may have moved on by the time the answer
        // arrives and onGCLuckyRichPrizeRsp() picks the prize.
        if (_next) request(CGLuckyRichPrizeReq{activityId(), _claimed = _next});
        else the<TipsWordManager>().showWord("当前步数不足");
    }

    std::array<Node*, Cells + 1> _cells{}; // from 1
    Sprite* _marker = nullptr;
    Label *_left = nullptr, *_steps = nullptr;
    Button *_one = nullptr, *_ten = nullptr, *_claim = nullptr;
    DigitText* _points = nullptr;
    MilestoneBar* _way = nullptr;
    DrawShow* _show = nullptr;
    int _at = 0;                 // where the marker stands
    int _next = 0, _claimed = 0; // steps' reward that he can take, and has last asked for
    bool _isAllGot = false;
    float _stepTime = OneStep;
};
ZK_PAGE(LuckyMilliPanle)

} // namespace zk
