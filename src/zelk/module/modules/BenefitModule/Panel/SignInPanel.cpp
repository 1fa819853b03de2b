/*
 * Shows the days of the month as a grid of cells and, under it, a bar with chests for the number
 * of days signed. The constructor asks for the sign-in data, and update redraws everything from
 * BenefitManager on load, on the answers to that request and to a sign-in, and on a new day. A
 * first sign-in travels as an event from the button of a day to sign, while a second one calls
 * signAgain directly. A negative number of signed days is treated throughout as no count to show.
 */
#include "core/Date.h"
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Activity.h"
#include "events/Day.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Main.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/BenefitManager.h"
#include "state/item/BagManager.h"
#include "state/people/ChatManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr int ColNum = 6;
constexpr Size Whole{810, 565}, Header{800, 56}, Days{800, 388}, Cell{110, 125};
// A step of 133 leaves 4 below and 4 above a cell 125 high, which fillDay places at height 4.
constexpr float HeaderY = 250, DaysY = 24, RowStep = 133;
constexpr float BarWidth = 600, BarY = -222, ChestSize = 62;
constexpr Color DayColor{78, 96, 112, 255};

} // namespace

// The sign-ins of this month, and the chests for them.
class SignInPanel : public BasePage {
public:
    explicit SignInPanel(Node* container) : BasePage(container) {
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Whole);
        _root->add<Sprite9>("image/fuli_riqidida.png", Header)->pos(0, HeaderY);
        _month = _root->add<Label>("", 48.f, COLOR_Q_9)->anchor(0, .5f)->pos(-376, HeaderY);
        _count = _root->add<RichText>("", 18, COLOR_NEW_12)->anchor(1, .5f)->pos(376, HeaderY);
        _days = _root->add<ListView>(Days, RowStep)->columns(ColNum)->anchor(.5f, .5f)->pos(0, DaysY);
        // The number of days is asked for through a function instead of being fixed here, as it
        // differs from month to month.
        _days->rows({this, [] { return the<BenefitManager>().getSignTotalDay(); }}, {this, &SignInPanel::fillDay});
        // The node sits at the left end of the bar, so positions of chests run from 0 to BarWidth.
        _chests = _root->add<Node>()->pos(-BarWidth / 2, BarY);
        request(CGGetReportCountReq{});
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&SignInPanel::onGCGetReportCountRsp, isRegister);
        registerCmd(&SignInPanel::onGCReportRsp, isRegister);
        registerCmd(&SignInPanel::onGCGetReportLevelAwardRsp, isRegister);
        addEvent(EventName::CLICK_SIGN_BUTTON, &SignInPanel::sign, isRegister);
        addEvent(EventName::NEW_DAY, &SignInPanel::update, isRegister); // perhaps another month
    }
    // Draws what the manager holds at that moment, which may be before the answer has come.
    void doLoad(const Data&) override { update(); }

private:
    void onGCGetReportCountRsp(const GCGetReportCountRsp&) {
        update();
        // Scrolls after the days are refreshed, and only for this answer: signing in leaves the
        // list where the player had it.
        showCurrentDay();
    }
    void onGCReportRsp(const GCReportRsp&) {
        update();
        the<ChatManager>().writeSysLog("signSucc");
    }
    // Taking a chest changes no day, so the grid is left alone.
    void onGCGetReportLevelAwardRsp(const GCGetReportLevelAwardRsp&) { showChests(); }

    void update() {
        _month->text(Date().format(L("sign_word_month")));
        int days = the<BenefitManager>().getSignInDays();
        _count->set(days < 0 ? "" : L("sign_word_sign_day", days));
        _days->refresh();
        showChests();
    }
    void showCurrentDay() {
        const auto& benefits = the<BenefitManager>();
        // The day to sign next, or the last signed one if today is done. With 12 days signed and
        // today open it is 13, in the third row, so the list scrolls; with today signed it is 12
        // and the list stays. The minimum below keeps it within the month when all the days are
        // signed.
        int current = benefits.getSignInDays() + !benefits.isSignInToday();
        if (current > 2 * ColNum) _days->toRow(std::min(current, benefits.getSignTotalDay()));
    }

    // ---- a day

    void fillDay(ListRow& row) {
        auto& benefits = the<BenefitManager>();
        // The index of the row serves as the day itself, without an offset.
        int day = row.index();
        // A row may be filled again by a refresh, so what it held before has to go first.
        row.removeChildren();
        auto* cell = row.add<Sprite9>("image/fuli_viplibao_di.png", Cell)->anchor(.5f, 0)->pos(row.width() / 2, 4);
        std::vector<Reward> awards = benefits.getSignInCfgByCareer(day);
        auto* showcase = cell->add<ItemCell>()->anchor(.5f, .5f)->pos(Cell.width / 2, 78);
        // Only the first award is shown, even if the day has several; sign opens a window for
        // those.
        if (!awards.empty()) showcase->setReward(awards.front());
        // A rate of 1 multiplies nothing and gets no badge.
        if (const SignInConfig& cfg = benefits.getSignDayCfg(day); cfg.rate > 1) {
            auto* badge = cell->add<Sprite>("image/fuli_vipdi.png")->anchor(0, 1)->pos(-2, Cell.height + 2)->z(2);
            badge->add<Label>(L("sign_word_vip_ratio", cfg.vipLevel), 13.f)
                ->outline({90, 30, 20, 255})
                ->rotation(-45)
                ->pos(badge->width() * .36f, badge->height() * .64f);
        }
        // Without a count the cell stays neutral, with neither a button nor the name of the day.
        if (benefits.getSignInDays() >= 0) showState(cell, showcase, day, benefits.getSignState(day));
    }
    void showState(Node* cell, ItemCell* showcase, int day, SignState state) {
        // Whatever is neither open nor still to come counts as signed, including the two states
        // that offer a second sign-in.
        bool isSigned = state != SignState::kEnable && state != SignState::kDisable;
        bool isAgain = state == SignState::kFirstFinish || state == SignState::kSecondEnable;
        if (isSigned) {
            cell->add<Sprite9>("image/fuli_qiandaozhezhao.png", Size{74, 74})->pos(Cell.width / 2, 78)->z(1);
            cell->add<Sprite>("image/fuli_qiandao.png")->pos(Cell.width / 2, 78)->z(2);
        }
        // A day that can be signed again carries the mark and the button together, so the button
        // has the highest z. The button takes the place where other days have their name.
        if (state == SignState::kEnable || isAgain) {
            showcase->playMovie();
            auto* button = cell->add<Button>("image/cm_but_qianhuang_normal.png",
                                             L(isAgain ? "sign_btn_sign_again" : "sign_btn_sign"), 16.f);
            button->size(isAgain ? 98 : 80, 36)->pos(Cell.width / 2, 19)->z(3);
            if (isAgain) button->onTap({this, &SignInPanel::signAgain});
            else button->onTap({this, [] { the<EventManager>().dispatchEvent(EventName::CLICK_SIGN_BUTTON); }});
        } else {
            std::string number = GameUtil::numToChineseNum(day);
            cell->add<Label>(L("sign_word_dijitian", number), 16.f, DayColor)->pos(Cell.width / 2, 19);
        }
    }

    void sign() {
        auto& benefits = the<BenefitManager>();
        // Also guards against the event arriving without a count or after today is already signed.
        if (benefits.getSignInDays() < 0 || benefits.isSignInToday()) return;
        // Looks at the day about to be signed: with 4 days signed, the awards of day 5. More than
        // one opens the award window, and no request is sent from here.
        if (benefits.getSignInCfgByCareer(benefits.getSignInDays() + 1).size() > 1)
            the<ModuleManager>().open("SignInAward");
        else request(CGReportReq{});
    }
    void signAgain() {
        auto& benefits = the<BenefitManager>();
        // The second sign-in belongs to the last signed day, so its state decides. If it is
        // enabled, the same request as for the first one is sent; after a mere first sign-in an
        // alert comes instead; other states do nothing.
        SignState state = benefits.getSignState(benefits.getSignInDays());
        if (state == SignState::kSecondEnable) return request(CGReportReq{});
        if (state != SignState::kFirstFinish) return;
        auto toRecharge = [](AlertMode answer) {
            if (answer == AlertMode::OK) the<ModuleManager>().openOrTell(VipData{.openPage = 1});
        };
        the<AlertManager>().showAlert({.alertType = AlertType::SIGN_AGAIN_TIPS,
                                       .content = L("sign_tips_sign_again"),
                                       .finishHandler = {this, toRecharge},
                                       .mode = AlertMode::YES,
                                       .yesLabel = L("sign_tips_btn_yes"),
                                       .size = {402, 175},
                                       .btnConY = -50});
    }

    // ---- the chests

    // Each stretch between two chests fills in proportion.
    float progress(const std::vector<int>& chests) const {
        // No count is taken as 0 days.
        int days = std::max(0, the<BenefitManager>().getSignInDays());
        // The first chest not yet reached; a chest whose day equals the count is already behind
        // it. The days must be in ascending order for this search.
        auto next = std::ranges::upper_bound(chests, days);
        if (next == chests.end()) return 100;
        if (next == chests.begin()) return 0;
        // With chests at 3, 7 and 14 and 5 days signed, next is 7 and the part is 2 / 4. No full
        // stretch lies before it, so the bar stands at 100 * 0.5 / 2 = 25.
        float part = float(days - next[-1]) / float(next[0] - next[-1]);
        return 100 * (float(next - chests.begin() - 1) + part) / float(chests.size() - 1);
    }
    void showChests() {
        _chests->removeChildren();
        std::vector<int> days = the<BenefitManager>().getSignChestDays();
        // The distance between chests is the width divided by one less than their number, so a
        // single chest cannot be placed.
        if (days.size() < 2) return;
        _chests->add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{BarWidth, 15})->anchor(0, .5f);
        _chests->add<ProgressBar>("#common2plist/tongyong_jindutiao.png", Size{BarWidth - 4, 11})
            ->percent(progress(days))
            ->anchor(0, .5f)
            ->pos(2, 0);
        float x = 0;
        // Passes the old x and moves on by one distance: three chests stand at 0, 300 and 600.
        // Being evenly spaced whatever their days, they match the stretches in progress.
        for (int day : days) addChest(day, std::exchange(x, x + BarWidth / float(days.size() - 1)));
    }
    void addChest(int day, float x) {
        using State = BenefitManager::SignChestState;
        const SignChestConfig& cfg = the<BenefitManager>().getSignChestCfgByDay(day);
        State state = the<BenefitManager>().getSignChestState(day);
        auto* chest = _chests->add<Button>(cfg.chestres)->size(ChestSize, ChestSize)->pos(x, 8)->tag(day);
        chest->onTap({this, [this, day] { onChest(day); }});
        _chests->add<Sprite>(cfg.dayres)->pos(x, -36);
        if (state == State::kFinish) {
            chest->grey(true, true);
            _chests->add<Sprite>("word/fuli_yilingqua.png")->scale(.8f)->pos(x, 8);
        } else if (state == State::kEnable) {
            // The angles are absolute and end at 0, so repeats do not add up. One shake with its
            // pause takes 1.8 seconds; five of them and the last delay make a round of 10.
            Ref<Action> shake = sequence({rotateTo(.25f, 30), rotateTo(.25f, -30), rotateTo(.1f, 15),
                                          rotateTo(.1f, -15), rotateTo(.1f, 0), delay(1)});
            chest->run(sequence({shake->times(5), delay(1)})->forever());
        }
    }
    void onChest(int day) {
        using State = BenefitManager::SignChestState;
        // Asked for again at the tap, not remembered from drawing. A chest that is ready is
        // requested, one not yet reached lists its contents, and one already taken does nothing.
        State state = the<BenefitManager>().getSignChestState(day);
        if (state == State::kEnable) request(CGGetReportLevelAwardReq{day});
        if (state != State::kDisable) return;
        CopyTipsData tips{.funcName = "showExpRewardTips", .title = L("sign_word_baoxiangjiangli", day)};
        // Awards without an item config are left out of the list.
        for (const Reward& award : the<BenefitManager>().getSignChestCfgByDay(day).awards)
            if (const ItemConfig* item = the<BagManager>().getItemCfg(award.itemId))
                tips.txtList.push_back(L("copy_new_jingyanjiangli",
                                         GameUtil::getQualityRGBString(item->quality, 2) + item->name, award.count));
        the<ModuleManager>().open(std::move(tips));
    }

    Label* _month;
    RichText* _count;
    ListView* _days;
    Node* _chests;
};
ZK_PAGE(SignInPanel)

} // namespace zk
