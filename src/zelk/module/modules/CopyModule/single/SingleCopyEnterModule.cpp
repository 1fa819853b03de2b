/*
 * Lets the player choose a difficulty within one family of copies, see its record, and fight or
 * sweep it. checkCanOpen must fill _copies before doLoad selects a position, since copyId(), cfg()
 * and state() all follow from _selected. A new selection or a server message ends in refresh(),
 * which works out _swept again and rebuilds the changing nodes from the managers' data. Fights and
 * new sweeps pass through whenAllowed, and the outcome of a request arrives in the handlers set up
 * by registerAll.
 */
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/Countdown.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/EntrySale.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"
#include "state/shop/VipManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr std::string_view ChallengeTimer = "SingleCopyEnterModule.onChallenge";
constexpr double ChallengeDelay = .1;
constexpr struct {
    std::string_view word, button;
} Difficulties[] = {{"word/fuben_zi_putong.png", "image/cm_but_lv_normal.png"},
                    {"word/fuben_zi_kunnan.png", "image/cm_but_lv_normal.png"},
                    {"word/fuben_zi_emeng.png", "image/cm_but_huang_normal.png"},
                    {"word/fuben_zi_shenyuan.png", "image/cm_but_huang_normal.png"},
                    {"word/fuben_zi_diyu.png", "image/cm_but_hong_normal.png"}};
constexpr int Stars = 3;

constexpr Size WindowSize{880, 520}, ButtonSize{77, 58}, Scenery{392, 220}, Info{292, 262};
constexpr float ButtonStep = 74, Outward = 5, Wider = 10;
constexpr Point FirstButton{-378, 146}, PictureAt{-122, 66}, InfoAt{256, 46};
constexpr Point RewardAt{-232, -124}, SweepAt{152, -188}, ChallengeAt{326, -188};
constexpr Size MainButton{160, 58};
constexpr Color Edge{20, 30, 38, 255};

std::string minutes(double seconds) { return GameUtil::timeFormat("%M:%S", seconds); }
// The pictures of a family stand among the words unless the table says where.
std::string pictureOf(const std::string& bg) { return bg.find('/') == std::string::npos ? "word/" + bg : bg; }
std::int64_t now() { return the<SchedulerCaller>().getServerTime(); }
// The record's star value must pass through getCopyStarFromWave, with the copy's id, before it can
// be compared with Stars. No record counts as no stars.
int starsOf(int copyId) {
    const CopyProgress* progress = the<CopyManager>().getCopyItem(copyId);
    return progress ? CopyUtil::getCopyStarFromWave(progress->star, copyId) : 0;
}

// A family of copies for one player, one for each difficulty. Those that he has passed are swept, one at a time.
class SingleCopyEnterModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&SingleCopyEnterModule::onCopyData, isRegister);
        registerCmd(&SingleCopyEnterModule::onSweep, isRegister);
        registerCmd(&SingleCopyEnterModule::onReward, isRegister);
        registerCmd(&SingleCopyEnterModule::onRank, isRegister);
        addEvent(EventName::GUIDE_SINGLE_COPY_CHALLENGE_EVENT, &SingleCopyEnterModule::onGuide, isRegister);
        addEvent(EventName::SINGLE_COPY_ENTER_MODULE_TO_SELECT_NEXT, &SingleCopyEnterModule::toSelectNext, isRegister);
    }

    bool checkCanOpen(const Data& loadData) override {
        int asked = loadData.as<SingleCopyEnterData>().secondType;
        // A second type of 0 means that the caller named no family, and the pet family is shown.
        int family = asked ? asked : int(CopyDef::sec_pet);
        auto& copies = the<CopyManager>();
        std::vector<int> list = copies.getSingleCopyList(family);
        // doLoad reads the first copy's single config for the picture without testing it, so a
        // family that lacks one must be turned away here.
        if (list.empty() || !copies.getCopySingleCfg(list.front())) {
            the<TipsWordManager>().showKey("copySingleNotOpen");
            return false;
        }
        // Set only after the checks, so a refused opening leaves the earlier family in place. From
        // here on _copies is not empty.
        _secondType = family;
        _copies = std::move(list);
        return true;
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // The selection comes first because both askForRecord and refresh work on copyId().
        selectFirst();
        // Cleared before the first request, so that its answer only fills in the best record and
        // does not open the ranking.
        _wantsRanking = false;
        askForRecord();
        auto* window = _root->add<Window>(WindowSize, "word/fubendating_zi_normal_1.png", WindowType::SecondLevel)
                           ->onClose({this, &SingleCopyEnterModule::onClose});
        const CopySingleConfig* family = the<CopyManager>().getCopySingleCfg(_copies.front());
        window->add<Sprite>(pictureOf(family->bg))->size(Scenery)->pos(PictureAt);
        // The buttons and the content have nodes of their own, so refresh can empty them while the
        // window and its picture stay.
        _difficulties = window->add<Node>();
        _content = window->add<Node>();
        refresh();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &SingleCopyEnterModule::onClose});
    }
    void doUnLoad(const Data& loadData) override {
        // The guide's delayed challenge may still be waiting; it must not run on a screen that has
        // been unloaded.
        the<SchedulerCaller>().removeCaller(ChallengeTimer);
        UIModule::doUnLoad(loadData);
    }

private:
    // _selected counts from 1 and must stay within the size of _copies; select() refuses greater
    // positions.
    int copyId() const { return _copies[std::size_t(_selected) - 1]; }
    // Each id in _copies needs a config, as the reference is taken without a test.
    const CopyConfig& cfg() const { return *the<CopyManager>().getCopyCfg(copyId()); }
    // A copy without a record counts as not open.
    int state() const {
        const CopyProgress* progress = the<CopyManager>().getCopyItem(copyId());
        return progress ? progress->state : int(CopyDef::StateNotOpen);
    }
    // Relies on the order of the state values: StatePassed and whatever comes after it count as
    // passed.
    bool isPassed() const { return state() >= CopyDef::StatePassed; }

    // The hardest one that was passed with all stars.
    void selectFirst() {
        // The search runs from the hardest down, and the distance to rend() is already a position
        // from 1. If the second of four copies is the hardest with all stars, rend() - best is 2.
        // When none has them, the easiest is chosen.
        auto best = std::find_if(_copies.rbegin(), _copies.rend(), [](int id) { return starsOf(id) >= Stars; });
        _selected = best == _copies.rend() ? 1 : int(_copies.rend() - best);
    }
    void select(int position) {
        // There are always five buttons, but a family may have fewer copies; a tap beyond them
        // gets only this message.
        if (position > int(_copies.size())) return the<TipsWordManager>().showWord("该难度尚未开放，敬请期待");
        if (position == _selected) return;
        // Must change before the two calls below, which ask for and draw whatever is selected.
        _selected = position;
        askForRecord();
        refresh();
    }
    void toSelectNext() { select(2); }

    void askForRecord() {
        // Asks only while no best record is known. The answer comes to onRank, which draws the
        // screen again.
        if (the<CopyManager>().getRankHeader(copyId()).empty()) request(CGCopyRankReq{copyId()});
    }

    // ---- what it shows

    void refresh() {
        // The manager knows of one sweep, which may belong to another family. _swept is set only
        // when the family is this one, though the copy need not be the selected one.
        const CopyConfig* swept = the<CopyManager>().getCopyCfg(the<CopyManager>().getAccomplishCopyId());
        _swept = swept && swept->secondType == _secondType ? swept->copyId : 0;
        showDifficulties();
        _content->removeChildren();
        _content->add<Label>(cfg().name, 24, COLOR_NEW_12)->outline(Edge, 2)->pos(PictureAt + Point{0, -84});
        showInfo(_content->add<Sprite9>("#common2plist/tongyong_toudi1.png", Info)->pos(InfoAt));
        showFirstReward();
        showButtons();
    }

    void showDifficulties() {
        _difficulties->removeChildren();
        for (int i = 1; i <= int(std::size(Difficulties)); ++i) {
            bool isSelected = i == _selected;
            // The selected button is 10 wider and moves 5 to the left. Placed by its middle, it
            // grows only outwards: its right edge stays at -339.5, like that of the others.
            Point at = FirstButton + Point{isSelected ? -Outward : 0, -ButtonStep * float(i - 1)};
            if (isSelected) _difficulties->add<Sprite>("image/fuben_faguang.png")->pos(at);
            auto* button = _difficulties->add<Button>(Difficulties[i - 1].button)->face(Difficulties[i - 1].word);
            button->size(ButtonSize.width + (isSelected ? Wider : 0), ButtonSize.height)->pos(at);
            button->onTap({this, [this, i] { select(i); }});
            // A button beyond the family's copies has no record and turns gray, just like a copy
            // that is not open.
            const CopyProgress* progress =
                i <= int(_copies.size()) ? the<CopyManager>().getCopyItem(_copies[std::size_t(i) - 1]) : nullptr;
            UIUtil::setGray(button, !progress || progress->state == CopyDef::StateNotOpen, true);
        }
    }

    void showInfo(Node* page) {
        constexpr float Left = 18, Value = 122;
        float y = Info.height - 28;
        // Takes y by reference, so each heading lands at the current height. y therefore has to be
        // lowered before the next call: 234, then 196, then 158.
        auto line = [&](std::string_view key) {
            page->add<Label>(L(key), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, y);
        };
        line("copySinglePassStar");
        // With two stars earned, the first two pictures are lit and the third is gray.
        for (int i = 0; i < Stars; ++i)
            page->add<Sprite>(i < starsOf(copyId()) ? "#common2plist/zuoqi_xingxing.png"
                                                    : "#common2plist/zuoqi_xingxinghui.png")
                ->size(28, 28)
                ->pos(Value + 14 + 32 * float(i), y);
        y -= 38;
        line("copySingleBestPasser");
        std::string best = the<CopyManager>().getRankHeader(copyId());
        page->add<RichText>("<line:rank>" + (best.empty() ? L("copySingleNoThisTime") : best), 18, COLOR_NEW_5)
            ->onLink({this,
                      [this] {
                          // Marks the coming answer as one that should open the ranking;
                          // askForRecord sends the same request without this mark.
                          _wantsRanking = true;
                          request(CGCopyRankReq{copyId()});
                      }})
            ->anchor(0, .5f)
            ->pos(Value, y);
        y -= 38;
        line("copySingleLeftTime");
        page->add<RichText>(CopyUtil::getLeftTimesStr(the<CopyManager>().getCopyItem(copyId()), cfg(), COLOR_Q_3_STR),
                            18)
            ->anchor(0, .5f)
            ->pos(Value, y);
        page->add<Button>("#common2plist/cm_but_jiahao_normal.png")
            ->size(34, 34)
            ->pos(Info.width - 34, y)
            ->name("buy")
            ->onTap({this, [this] { the<EntrySale>().ask(copyId()); }});
        y -= 34;
        // A negative remainder is shown as 0.
        page->add<Label>(L("copySingleAddTimes", std::max(0, the<EntrySale>().left(copyId()))), 16, COLOR_Q_2)
            ->anchor(0, .5f)
            ->pos(Left, y);
        y -= 26;
        page->add<Label>(nextVip(), 18, COLOR_Q_2)->anchor(0, .5f)->pos(Left, y);
        if (the<VipManager>().getVipLevel() == 0)
            page->add<Button>(UIUtil::YELLOW, L("copySingleBecomeVIP"), 18.f)
                ->size(120, 42)
                ->pos(Info.width / 2, 34)
                ->onTap({this, &SingleCopyEnterModule::becomeVip});
    }

    // The next VIP level with which he can buy more entries.
    std::string nextVip() const {
        const std::map<int, int>& counts = cfg().vipBuyCount;
        int own = the<VipManager>().getVipLevel();
        auto present = counts.find(own);
        // A level that is missing from the table counts as no purchases.
        int count = present == counts.end() ? 0 : present->second;
        // Looks for the first level, from his own upwards, that allows more than he has now. With
        // 1 purchase at level 2 and 3 at level 4, a player of level 2 skips his own entry and is
        // told of level 4 and 2 more.
        for (auto next = counts.lower_bound(own); next != counts.end(); ++next)
            if (next->second > count) return L("copySingleVIPAddTime", next->first, next->second - count);
        return "";
    }

    void showFirstReward() {
        if (cfg().firstFinishReward.empty()) return;
        _content->add<Label>("首通奖励", 20, COLOR_NEW_6)->pos(RewardAt + Point{-24, 0});
        // Only the first item of the reward list is shown.
        auto* cell = _content->add<ItemCell>(cfg().firstFinishReward.front())->setShowQualityEffect(true);
        cell->anchor(.5f, .5f)->pos(RewardAt + Point{76, 0});
        if (isPassed()) _content->add<Sprite>("image/fuli_qiandao_gou.png")->pos(RewardAt + Point{76, 0});
    }

    void showButtons() {
        _content->add<Button>(UIUtil::YELLOW_FLOWER, L("copySingleChallenge"))
            ->size(MainButton)
            ->pos(ChallengeAt)
            ->onTap({this, &SingleCopyEnterModule::onChallenge});
        // Before the copy is passed, a hint stands where the sweep button would be.
        if (!isPassed()) {
            _content->add<Label>(L("copySinglePassCanSweep"), 18, COLOR_Q_2)->pos(SweepAt);
            return;
        }
        // The one button has three meanings: start a sweep when none runs in this family, collect
        // when its time is over, and finish early while it still runs.
        bool isDone = _swept && secondsLeft() == 0;
        auto* sweep = _content->add<Button>(UIUtil::BLUE, L(!_swept  ? "copySingleSweep"
                                                            : isDone ? "copySingleGetReward"
                                                                     : "copySingleFinish"));
        // The handler does not rely on the label; it judges the state anew when tapped.
        sweep->size(MainButton)->pos(SweepAt)->onTap({this, &SingleCopyEnterModule::onSweepButton});
        if (!_swept) return;
        if (isDone) UIUtil::updateObjRedWid(sweep, true, Point{-MainButton.width / 2 + 8, MainButton.height / 2 - 8});
        // When the time runs out, refresh builds the buttons again and the label changes from
        // finishing to collecting.
        _content->add<Countdown>(18, COLOR_Q_3, CountdownOptions{.over = "00:00", .format = minutes})
            ->until(double(the<CopyManager>().getAccomplishCopyEndTime()), {this, &SingleCopyEnterModule::refresh})
            ->pos(SweepAt.x, SweepAt.y + 46);
    }

    // ---- the fight

    void onGuide() {
        the<SchedulerCaller>().addCaller(ChallengeTimer, {this, &SingleCopyEnterModule::onChallenge}, 1,
                                         ChallengeDelay);
    }

    void onChallenge() {
        auto& tips = the<TipsWordManager>();
        // A sweep anywhere in this family blocks the fight, whichever difficulty is selected. One
        // in another family does not, since _swept is then 0.
        if (_swept) return tips.showKey("copySingleSweeping", the<CopyManager>().getCopyCfg(_swept)->name);
        // The first difficulty has no earlier one to pass, so it gets a different hint.
        if (state() == CopyDef::StateNotOpen)
            return tips.showKey(_selected > 1 ? "copySinglePassPrev" : "copySingleOpenAfterGuide");
        if (cfg().level > the<RoleManager>().getLevel()) return tips.showKey("copyEnter_dengjibuzu", cfg().level);
        if (!the<CopySceneManager>().checkToSceneAndShowReason(copyId())) return;
        // The copy and its state are fixed now, because the answer may come after another
        // difficulty was selected or a refresh has run.
        whenAllowed([this, copy = copyId(), passed = isPassed()] {
            // A passed copy could be swept instead, so entering it takes one more question, and
            // YES there means to fight.
            if (!passed) return enter(copy);
            ask(AlertType::SINGLE_COPY_CAN_SWEEP, L("copySingleCanSweepTips", starsOf(copy)), "copySingleChallengeCopy",
                [this, copy] { enter(copy); });
        });
    }
    void enter(int copy) {
        const CopyConfig* chosen = the<CopyManager>().getCopyCfg(copy);
        // Without a scene to go to, nothing is sent and the screen stays open.
        if (!chosen || chosen->sceneList.empty()) return;
        the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD,
                                          EnterWorldEvent{.worldId = chosen->sceneList.front(), .autoBuy = 1});
        onClose();
    }

    // He may enter, or pays for it once asked.
    void whenAllowed(const std::function<void()>& next) {
        // next is captured by copy: the parameter is only a reference, and the answer may come
        // long after this method has returned.
        auto onAnswer = [next](AlertMode answer) {
            if (answer == AlertMode::YES) next();
        };
        // When the check succeeds, next runs at once; otherwise it waits for a YES handed to
        // onAnswer.
        if (CopyUtil::checkEnterCondition(copyId(), 1, {this, onAnswer})) next();
    }
    void ask(std::string_view type, std::string content, std::string_view yesKey, const std::function<void()>& next,
             std::string_view noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN) {
        // Copied for the same reason as in whenAllowed. An answer other than YES does nothing.
        auto onAnswer = [next](AlertMode answer) {
            if (answer == AlertMode::YES) next();
        };
        the<AlertManager>().showAlert({.alertType = type,
                                       .content = std::move(content),
                                       .finishHandler = {this, onAnswer},
                                       .yesLabel = yesKey.empty() ? "" : L(yesKey),
                                       .noShowTip = noShowTip});
    }

    // ---- the sweep

    std::int64_t secondsLeft() const {
        // Measured against the server's time and held at 0, so an end that has gone by reads as
        // finished and never as a negative time.
        return std::max<std::int64_t>(0, the<CopyManager>().getAccomplishCopyEndTime() - now());
    }

    void onSweepButton() {
        const CopyConfig* other = the<CopyManager>().getCopyCfg(the<CopyManager>().getAccomplishCopyId());
        // The order of these cases matters: a sweep in this family is finished or collected first,
        // and what follows may take any other for one of another family.
        if (_swept) return finish();
        if (other && secondsLeft() > 0) return the<TipsWordManager>().showKey("copySingleSweeping", other->name);
        // A finished sweep elsewhere still holds its reward, so the player is asked to collect
        // that one and no new sweep starts with this tap.
        if (other)
            return ask(
                AlertType::SINGLE_COPY_GET_OTHER_SWEEP, L("copySingleHasSweepReward", other->name), "",
                [this, copy = other->copyId] { request(CGGetAccomplishRewardReq{copy}); }, "");
        whenAllowed([this, copy = copyId()] {
            const CopyConfig* chosen = the<CopyManager>().getCopyCfg(copy);
            // Read again here and not taken from the time of the tap, as a question may have stood
            // in between.
            const CopyProgress* progress = the<CopyManager>().getCopyItem(copy);
            if (!progress || progress->state < CopyDef::StatePassed)
                return the<TipsWordManager>().showKey("copySinglePassCanSweep");
            // A copy without a sweep time goes through the question for scrolls, and the same
            // request follows once that calls back.
            if (chosen->accomplishTime == 0)
                return CopyHall::askForScrolls(copy, L("copySingleSweep") + chosen->name,
                                               {this, [this, copy] { request(CGAccomplishCopyReq{copy}); }});
            // The time is counted for each star: 120 seconds and 3 stars make 360, so a better
            // result takes longer to sweep.
            int stars = starsOf(copy);
            ask(AlertType::SINGLE_COPY_SWEEP,
                L("copySingleSweepConsumeTips", minutes(double(chosen->accomplishTime) * stars), stars), "",
                [this, copy] { request(CGAccomplishCopyReq{copy}); });
        });
    }

    // For a unit of gold a minute that has begun, or for nothing once the time is over.
    void finish() {
        // Adding 59 rounds up to whole minutes: 61 seconds cost 2, 60 and 1 both cost 1, and only
        // 0 seconds give 0.
        std::int64_t price = (secondsLeft() + 59) / 60;
        // A price of 0 means exactly that no time is left, so the reward is requested without a
        // question.
        if (price == 0) return request(CGGetAccomplishRewardReq{_swept});
        ask(AlertType::SINGLE_COPY_FINISH_SWEEP, L("copySingleFinishFastTips", price), "copySingleFinishFast",
            [this, copy = _swept] {
                // The time runs on while the question is open. If it has ended by the time of the
                // YES, no paid request is sent and the reward can be collected as usual.
                if (secondsLeft() > 0) request(CGDecAccomplishTimeReq{copy});
            });
    }

    // ---- answers

    void onCopyData(const GCUpdateCopyDataNotify&) { refresh(); }
    void onSweep(const GCUpdateAccomplishCopyNotify&) { refresh(); }
    void onReward(const GCGetAccomplishRewardRsp& answer) {
        // The result screen opens only where it exists; the sweep button is brought up to date
        // either way.
        if (the<ModuleManager>().exists(SingleSweepResultData::key))
            the<ModuleManager>().open(SingleSweepResultData{answer.rewardItemList});
        refresh();
    }
    void onRank(const GCCopyRankRsp& answer) {
        refresh(); // the best one may be another
        // Reads and clears the mark in one step, so one tap on the link opens the ranking once and
        // later answers only refresh.
        if (std::exchange(_wantsRanking, false)) the<ModuleManager>().openOrTell(CopyRankData{answer});
    }
    void becomeVip() {
        the<ModuleManager>().openOrTell(VipData{.openPage = 1});
        closeSelf();
    }

    // _selected counts from 1.
    int _secondType = 0, _selected = 1; // a position in the family
    int _swept = 0;                     // its copy that is being swept, 0 for none
    bool _wantsRanking = false;         // not only its best record
    std::vector<int> _copies;           // easiest first
    Ref<Node> _difficulties, _content;
};

} // namespace
ZK_MODULE(SingleCopyEnterModule)
} // namespace zk
