/*
 * Lets the player turn gold into coins or experience and shows the yield, price and count of the
 * next blessing. Loading asks the server for the counts, and its answer runs updatePage, which
 * fills the labels and stores the numbers that bless and send rely on later. A blessing goes from
 * the button through the gold check to the request; its answer plays an effect and asks for the
 * counts anew. The full form has a half for each kind and a countdown to the free coins, while the
 * small one has coins alone.
 */
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "core/TableSteps.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Activity.h"
#include "loaddata/Benefit.h"
#include "loaddata/Main.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/Countdown.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/BenefitManager.h"
#include "state/player/RoleManager.h"
#include "tables/Role.h"
#include "tables/Vip.h"

#include <array>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Half{390, 480}, Small{340, 454};
constexpr float HalfX = 200, EffectX[] = {-40, 350};
constexpr Color Edge{20, 30, 38, 255};
constexpr std::string_view Grounds[] = {"image/qifu_tongqiandi.png", "image/qifu_jingyandi.png"};
constexpr std::pair<int, std::string_view> Effects[] = {
    {1, "94100075"}, {2, "94100076"}, {3, "94100077"}, {5, "94100078"}}; // by how well it went

} // namespace

// Gold becomes coins or experience, some times a day. Where only coins are missing its small form stands alone.
class BlessingPanel : public BasePage {
public:
    using BasePage::BasePage;

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&BlessingPanel::updatePage, isRegister);
        registerCmd(&BlessingPanel::onGCgoldtotaelRsp, isRegister);
        addEvent(EventName::BENEFI_RED_POIND_EVENT, &BlessingPanel::updateRed, isRegister);
    }
    void doLoad(const Data& loadData) override {
        // The coin button exists in both forms, so it tells whether the panel is built. The form
        // chosen at the first load stays, and later loads just ask for new numbers.
        if (!_kinds[0].button) {
            _isSmall = loadData.as<BenefitData>().miniPanel;
            if (_isSmall) buildSmall();
            else
                for (BlessingType type : {BlessingType::Tael, BlessingType::Exp}) buildHalf(type);
        }
        request(CGGetgoldtotaelDateReq{});
    }

private:
    struct Kind {
        Label *yield = nullptr, *cost = nullptr;
        RichText* counts = nullptr;
        Button* button = nullptr;
        // From the last server answer. The button acts on these and not on the texts of the
        // labels.
        int used = 0, all = 0;
        std::int64_t price = 0;
    };
    // Coins are 0 and experience is 1. Grounds and EffectX are indexed in the same way.
    Kind& kind(BlessingType type) { return _kinds[type == BlessingType::Exp]; }

    // ---- its two forms

    void buildHalf(BlessingType type) {
        bool isExp = type == BlessingType::Exp;
        auto* half = _root->add<Sprite>(Grounds[isExp])->size(Half)->pos(isExp ? HalfX : -HalfX, 0);
        // The added node moves the origin to the middle of the half, as the root has it in the
        // small form, so addParts can use the same offsets for both.
        addParts(half->add<Node>()->pos(Half.width / 2, Half.height / 2), type, -108);
        if (isExp) return;
        _left = half->add<Countdown>(
            16.f, COLOR_NEW_12, CountdownOptions{.text = "%s免费", .over = "", .format = GameUtil::getTimerString});
        _left->outline(Edge)->anchor(.5f, .5f)->pos(Half.width / 2, 18);
    }
    void buildSmall() {
        auto* panel = _root->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Small);
        panel->onTouch({this, [](const TouchEvent&) {}});
        _root->add<Sprite>(Grounds[0])->size(300, 300)->pos(0, 16);
        _root->add<Label>("高玩秘籍", 24.f)->outline(COLOR_Q_T_O)->pos(0, 198);
        addParts(_root.get(), BlessingType::Tael, -108);
    }
    void addParts(Node* to, BlessingType type, float top) {
        Kind& one = kind(type);
        to->add<Sprite9>("image/kuafu_ditiao.png", Size{330, 100})->pos(0, top + 15);
        auto* title = to->add<Sprite>("word/qifu_zi_bencihuode.png")->scale(.8f)->anchor(1, .5f)->pos(-20, top + 46);
        one.yield = to->add<Label>("", 24.f, COLOR_NEW_12)->outline(Edge)->anchor(0, .5f)->pos(-10, title->y());
        auto line = [&](std::string_view text, float y) {
            return to->add<Label>(text, 18.f, COLOR_NEW_12)->outline(Edge)->anchor(1, .5f)->pos(0, y);
        };
        line("今日次数: ", top + 14);
        one.counts = to->add<RichText>("", 18)->outline(Edge)->anchor(0, .5f)->pos(4, top + 14);
        line("本次花费: ", top - 14);
        to->add<Sprite>(GameUtil::getPropIcon(RoleProp::gold))->size(26, 26)->pos(18, top - 14);
        one.cost = to->add<Label>("", 18.f, COLOR_NEW_12)->outline(Edge)->anchor(0, .5f)->pos(36, top - 14);
        one.button = to->add<Button>(UIUtil::YELLOW_FLOWER, "祈福")->size(170, 58)->pos(0, top - 66);
        one.button->clickInterval(1000)->onTap({this, [this, type] { bless(type); }});
    }

    // ---- what the next one brings and costs

    void updatePage(const GCGetgoldtotaelDateRsp& data) {
        const GoldToTaelConfig& rules = rowOrNone<GoldToTaelConfig>();
        int level = the<RoleManager>().getLevel();
        const GoldToTaelGetConfig& yield = rowUpTo<GoldToTaelGetConfig>(level);
        // Which blessing of the day comes next, as the cost table is read by it: 2 used of 5 gives
        // 3. With 5 of 5 used it stays 5 and doesn't go past the limit.
        auto number = [](int used, int all) { return used == all ? used : addClamped(used, 1); };

        int taels = number(data.useTaelCount, data.allTaelCount);
        // The interval is in minutes, the times in seconds. With an interval of 10, a last time of
        // 1000 and a server time of 1300, 300 seconds are left. At zero or below the wait is over.
        std::int64_t wait =
            subClamped(addClamped(data.lastTime, rules.interval * 60), the<SchedulerCaller>().getServerTime());
        // The wait being over isn't enough: a blessing must also be left today.
        bool isFree = wait <= 0 && data.useTaelCount < data.allTaelCount;
        show(BlessingType::Tael, data.useTaelCount, data.allTaelCount,
             isFree ? 0 : rowUpTo<GoldToTaelCostConfig>(taels).goldOfTael,
             GameUtil::getNumShow(double(GoldToTaelConfig::promoted(yield.tael, rules.taelPromote, taels))) + "铜钱");
        updateRed();
        // The small form has neither the countdown nor the parts for experience, so going on would
        // use null pointers.
        if (_isSmall) return;
        // Has to follow show, which writes the price as a number over the word for free.
        showFree(isFree);
        constexpr std::int64_t Longest = 86400;
        // A wait of more than a day gets no countdown. When the countdown ends, the stored price
        // becomes 0 here, without another question to the server, so that bless doesn't ask for
        // gold.
        if (wait > 0 && wait <= Longest && data.useTaelCount < data.allTaelCount)
            _left->lasts(double(wait), {this, [this] {
                                            kind(BlessingType::Tael).price = 0;
                                            showFree(true);
                                        }});
        else _left->halt();

        int exps = number(data.useExpCount, data.allExpCount);
        const PlayerExpConfig* own = the<RoleManager>().getCurPlayCfg();
        // A percentage of the experience for the level, rounded up: 3 percent of 250 is 750, and
        // (750 + 99) / 100 gives 8. Without a row for the player it is 0.
        std::int64_t exp = own ? addClamped(mulClamped(own->expMax, yield.expPer), 99) / 100 : 0;
        show(BlessingType::Exp, data.useExpCount, data.allExpCount, rowUpTo<GoldToTaelCostConfig>(exps).goldOfExp,
             GameUtil::getNumShow(double(GoldToTaelConfig::promoted(exp, rules.expPromote, exps))) + "经验");
    }
    void show(BlessingType type, int used, int all, std::int64_t price, const std::string& yield) {
        Kind& one = kind(type);
        // Stored together, so price and counts come from the same answer.
        one.used = used, one.all = all, one.price = price;
        one.counts->set("#f1e52b" + std::to_string(used) + "#ffffff/" + std::to_string(all));
        one.yield->text(yield);
        one.cost->text(std::to_string(price));
    }
    void showFree(bool isFree) {
        // When it isn't free the cost is left as show wrote it, and just the button gets its usual
        // text back.
        if (isFree) kind(BlessingType::Tael).cost->text("免费");
        kind(BlessingType::Tael).button->text(isFree ? "免费祈福" : "祈福");
    }
    void updateRed() {
        // The event may come before the panel is built, hence the look at the button. The small
        // form carries no mark.
        if (!_isSmall && kind(BlessingType::Tael).button)
            UIUtil::updateObjRedWid(kind(BlessingType::Tael).button,
                                    the<BenefitManager>().canGetByIndex(BenefitManager::kBlessing));
    }

    // ---- blessing

    void bless(BlessingType type) {
        // Checks against the stored price, which is 0 for a free blessing. Nothing is sent unless
        // the answer is YES.
        GameUtil::checkGoldEnough({.needGoldCount = kind(type).price,
                                   .dontShowBuyVipGuide = true,
                                   .finishHandler = {this, [this, type](AlertMode answer) {
                                                         if (answer == AlertMode::YES) send(type);
                                                     }}});
    }
    void send(BlessingType type) {
        if (kind(type).used < kind(type).all) return request(CGgoldtotaelReq{type});
        // Reached with no blessing left. The number of rows in the VIP table stands for the
        // highest level: at that level there is nothing to raise, so the player is told to come
        // back tomorrow, and below it a way to the VIP page is offered.
        if (the<RoleManager>().getProp(RoleProp::vipLevel) >= std::int64_t(require<VipConfig>().size()))
            return the<TipsWordManager>().showWord("您今天的祈福次数不足，请明天再来");
        auto toVip = [](AlertMode answer) {
            if (answer == AlertMode::YES) the<ModuleManager>().openOrTell(VipData{.openPage = 2});
        };
        the<AlertManager>().showAlert({.alertType = "3",
                                       .content = "今天祈福次数不足，提升VIP等级可祈福更多次数",
                                       .finishHandler = {this, toVip},
                                       .yesLabel = "提升VIP",
                                       .noLabel = "明天再来",
                                       .size = {540, 235}});
    }
    void onGCgoldtotaelRsp(const GCgoldtotaelRsp& blessed) {
        // An empty list counts as 0, which has no effect in the table.
        int crit = blessed.crit.empty() ? 0 : blessed.crit.front();
        // A level that isn't in the table, such as 4, plays nothing. In the full form x is -40 -
        // 155 = -195 for coins and 350 - 155 = 195 for experience, close to the middle of each
        // half.
        for (const auto& [level, movie] : Effects)
            if (level == crit)
                ZelkUtil::playMovie({.movieName = "animation/" + std::string(movie) + "/" + std::string(movie) + "_2",
                                     .parent = _root.get(),
                                     .x = _isSmall ? 0 : EffectX[blessed.type == BlessingType::Exp] - 155,
                                     .y = 50,
                                     .playEndRemove = true,
                                     .zorder = 5,
                                     .playTime = .35f});
        // The counts and the next price aren't taken from this answer, so they are asked for again
        // and updatePage brings the panel up to date.
        request(CGGetgoldtotaelDateReq{});
    }

    std::array<Kind, 2> _kinds;
    Countdown* _left = nullptr; // until one for coins is free
    bool _isSmall = false;
};
ZK_PAGE(BlessingPanel)

} // namespace zk
