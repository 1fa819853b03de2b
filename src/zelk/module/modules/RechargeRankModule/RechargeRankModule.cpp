/*
 * Shows the ranking of an activity for recharging: a countdown, the condition to enter, the board,
 * the rewards by rank and a showcase. build lays out the window without data; doLoad then finds
 * the running activity, fills in what its config tells and requests the ranking. The answer
 * arrives later and fills the board. Everything after loading relies on _cfg, which is null when
 * no such activity is open.
 */
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/Countdown.h"
#include "module/common/NodeUtil.h"
#include "module/common/activity/RankBoard.h"
#include "module/common/window/TitleInMiddle.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Recharge.h"
#include "state/activity/OpenActivityManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png", Ground = "image/qishijianbao_dia.png";
constexpr Size Frame{1120, 660}, Ranks{488, 466}, Rewards{336, 466}, PrizeCard{320, 104}, Showcase{228, 466};
constexpr Point Middle{-20, -23}; // of the window's room
// Taken as centres, these leave 8 between the panels: ranks from -534 to -46, rewards from -38 to
// 298, showcase from 306 to 534.
constexpr float RanksX = -290, RewardsX = 130, ShowcaseX = 420, PanelY = -38, TopY = 236;
constexpr std::int64_t Day = 86400;
// The config counts in gold while the condition is told in money, so a rankGold of 1000 is shown
// as 100.
constexpr int GoldOfMoney = 10;

} // namespace

// Who has recharged most while the activity runs.
class RechargeRankModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&RechargeRankModule::onGCChargeRankDataRsp, isRegister);
    }

    void build() override {
        auto* window = _root->add<Window>(Frame, "word/chongzhipaihuang_zi_chongzhipaihang.png", WindowType::FirstLevel,
                                          TitleInMiddle);
        window->onClose({this, &RechargeRankModule::onClose});
        auto* room = window->add<Node>()->pos(Middle);
        room->add<Sprite>("word/chongzhipaihuang_zi_chongzhipaihangguanggaozi.png")->pos(-400, TopY);
        // Made without an end time, which only doLoad knows; %s is the place for the time left.
        _left = room->add<Countdown>(
            18, COLOR_NEW_6,
            CountdownOptions{.text = L("rechargerank_huodongdaojishi") + COLOR_Q_3_STR + "%s",
                             .over = L("rechargerank_huodongdaojishi") + COLOR_Q_6_STR + L("consumerank_yijieshu")});
        _left->anchor(0, .5f)->pos(-250, TopY);
        _condition = room->add<Label>("", 18, COLOR_Q_6)->anchor(0, .5f)->pos(72, TopY);
        room->add<Button>(UIUtil::BLUE, L("consumerank_huodongxiangqing"), 18)
            ->size(130, 46)
            ->pos(ShowcaseX + 40, TopY)
            ->onTap({this, [] { the<ModuleManager>().openOrTell(HelpInfoData{{L("rechargerank_huodongshuoming")}}); }});
        std::string headings = L("consumerank_paimingbiaoti");
        _board = room->add<RankBoard>(Ranks, RankBoardOptions{.headings = headings})->pos(RanksX, PanelY);
        auto* rewards = room->add<Sprite9>(Paper, Rewards)->pos(RewardsX, PanelY);
        // The list is 320 by 450 in a panel of 336 by 466, so its place at 8, 8 leaves an equal
        // margin on all sides.
        _rewards = rewards->add<ListView>(Size{PrizeCard.width, Rewards.height - 16}, PrizeCard.height)->gap(6);
        _rewards->delayCreate()->anchor(0, 0)->pos(8, 8);
        addShowcase(room->add<Sprite9>(Ground, Showcase)->pos(ShowcaseX, PanelY));
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &RechargeRankModule::onClose});
        auto& activities = the<OpenActivityManager>();
        int activity = activities.getOpenActIdByType(OpenActivityManager::kRechargeRank);
        _cfg = activities.getCfg(activity);
        // Emptied before the request, so that no earlier ranking stands there until the answer
        // comes, or if there is no activity.
        _board->clear();
        if (!_cfg) {
            the<TipsWordManager>().showKey("rechargerank_huodongweikaiqi");
            // Closing is left to an action with no delay instead of being called here, so that it
            // doesn't happen in the middle of loading.
            _root->run(sequence({delay(0), call({this, &RechargeRankModule::closeSelf})}));
            return;
        }
        // The ranking ends a day before the activity.
        _left->until(double(OpenActivityManager::secondsOf(_cfg->closeTime) - Day));
        _condition->text(L("rechargerank_shangbangtiaojian", _cfg->otherParam.rankGold / GoldOfMoney));
        // Both callbacks read _cfg when the list calls them, not now, so they may be set only
        // after the check for null above.
        _rewards->rows({this, [this] { return rankRewardCount(*_cfg); }},
                       {this, [this](ListRow& row) { fillRankReward(row, *_cfg, PrizeCard); }});
        request(CGChargeRankDataReq{activity});
    }

private:
    void addShowcase(Node* panel) {
        panel->add<Sprite>("word/chongzhipaihuang_zi_shenzhuangkaijia.png")
            ->pos(Showcase.width / 2, Showcase.height - 32);
        panel->add<Sprite>("image/qitiandenglu_yifu.png")
            ->scale(.85f)
            ->pos(Showcase.width / 2, Showcase.height / 2 - 24)
            ->run(sequence({moveBy(.7f, {0, 10}), moveBy(.7f, {0, -10})})->forever());
    }

    void onGCChargeRankDataRsp(const GCChargeRankDataRsp& answer) {
        // Without an activity there are no thresholds to show, so an answer that comes while the
        // window is closing is dropped.
        if (!_cfg) return;
        const auto& other = _cfg->otherParam;
        auto needs = [](std::int64_t gold) { return L("rechargerank_xuchongzhiduoshao", gold); };
        // The three texts stand in the order of the places, first to third, each with the gold
        // that its place requires.
        _board->show(answer.rankList, answer.number,
                     {needs(other.firstRankGold), needs(other.secondRankGold), needs(other.thirdRankGold)});
    }

    ActivityConfig* _cfg = nullptr; // of the one that runs
    Countdown* _left = nullptr;
    RankBoard* _board = nullptr;
    ListView* _rewards = nullptr;
    Label* _condition = nullptr;
};
ZK_MODULE(RechargeRankModule)

} // namespace zk
