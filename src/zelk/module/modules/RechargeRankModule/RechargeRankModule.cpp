#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/Countdown.h"
#include "module/common/NodeUtil.h"
#include "module/common/RankRow.h"
#include "module/common/RewardRow.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Recharge.h"
#include "state/activity/OpenActivityManager.h"
#include "state/player/RoleManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png", Ground = "image/qishijianbao_dia.png";
constexpr Size Frame{1120, 660}, Ranks{488, 466}, Place{472, 52}, Rewards{336, 466}, PrizeCard{320, 104},
    Showcase{228, 466};
constexpr Point Middle{-20, -23}; // of the window's room
constexpr float RanksX = -290, RewardsX = 130, ShowcaseX = 420, PanelY = -38, TopY = 236;
constexpr float NameX = 190, GoldX = 376, OwnHeight = 50;
constexpr std::int64_t Day = 86400;
constexpr int GoldOfMoney = 10, Fixed = 3; // places that always show

} // namespace

// Who has recharged most while the activity runs.
class RechargeRankModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&RechargeRankModule::onGCChargeRankDataRsp, isRegister);
    }

    void build() override {
        auto* window = _root->add<Window>(Frame, "word/chongzhipaihuang_zi_chongzhipaihang.png");
        window->onClose({this, &RechargeRankModule::onClose});
        auto* room = window->add<Node>()->pos(Middle);
        room->add<Sprite>("word/chongzhipaihuang_zi_chongzhipaihangguanggaozi.png")->pos(-400, TopY);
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
        addRanks(room->add<Sprite9>(Paper, Ranks)->pos(RanksX, PanelY));
        auto* rewards = room->add<Sprite9>(Paper, Rewards)->pos(RewardsX, PanelY);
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
        _ranks.clear();
        _list->reload();
        if (!_cfg) {
            the<TipsWordManager>().showKey("rechargerank_huodongweikaiqi");
            _root->run(sequence({delay(0), call({this, &RechargeRankModule::closeSelf})}));
            return;
        }
        // The ranking ends a day before the activity.
        _left->until(double(OpenActivityManager::secondsOf(_cfg->closeTime) - Day));
        _condition->text(L("rechargerank_shangbangtiaojian", _cfg->otherParam.rankGold / GoldOfMoney));
        _rewards->rows({this, [this] { return int(_cfg->reward.size()) + 1; }},
                       {this, &RechargeRankModule::fillReward});
        request(CGChargeRankDataReq{activity});
    }

private:
    void onClose() { the<UIManager>().addUICloseEffect(_moduleName); }

    void addRanks(Node* panel) {
        addHeadings(panel);
        _list = panel->add<ListView>(Size{Place.width, Ranks.height - 44 - OwnHeight - 12}, Place.height)->gap(4);
        _list->anchor(0, 0)->pos(8, OwnHeight + 8);
        _list->rows({this, [this] { return int(_ranks.size()); }}, {this, &RechargeRankModule::updateRankItem});
        _own = panel->add<Node>()->visible(false);
        float y = OwnHeight / 2 + 2;
        _own->add<Sprite9>("image/kuafu_ditiao.png", Size{Place.width, 40})->pos(Ranks.width / 2, y);
        _own->add<Sprite>("word/xiaofeipaihang_zi_wodepaiming.png")->pos(70, y);
        _ownRank = _own->add<Label>("", 20, COLOR_NEW_12)->anchor(0, .5f)->pos(124, y);
        _own->add<Sprite>("word/xiaofeipaihang_zi_yuanbaoshuliang.png")->pos(290, y);
        _ownGold = _own->add<Label>("", 20, COLOR_NEW_12)->anchor(0, .5f)->pos(344, y);
    }

    // One text with wide blanks between its words, each of which belongs over its column.
    void addHeadings(Node* panel) {
        constexpr std::string_view Blank = "　";
        constexpr float Columns[] = {60, NameX + 8, GoldX + 8};
        std::string text = L("consumerank_paimingbiaoti");
        std::string_view left = text;
        for (float x : Columns) {
            while (left.starts_with(Blank)) left.remove_prefix(Blank.size());
            std::string_view word = left.substr(0, left.find(Blank));
            panel->add<Label>(word, 18, COLOR_NEW_6)->pos(x, Ranks.height - 22);
            left.remove_prefix(word.size());
        }
    }

    void addShowcase(Node* panel) {
        panel->add<Sprite>("word/chongzhipaihuang_zi_shenzhuangkaijia.png")
            ->pos(Showcase.width / 2, Showcase.height - 32);
        panel->add<Sprite>("image/qitiandenglu_yifu.png")
            ->scale(.85f)
            ->pos(Showcase.width / 2, Showcase.height / 2 - 24)
            ->run(sequence({moveBy(.7f, {0, 10}), moveBy(.7f, {0, -10})})->forever());
    }

    void fillReward(ListRow& row) {
        std::size_t place = std::size_t(row.index()) - 1;
        bool isForAll = place >= _cfg->reward.size();
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", PrizeCard)->anchor(0, 0);
        std::string title = L("consumerank_cangyujiang");
        if (!isForAll) {
            auto [first, last] = _cfg->reward[place].rankRange;
            std::string places = std::to_string(first) + (first == last ? "" : "-" + std::to_string(last));
            title = L("consumerank_jianglimingci", places);
        }
        row.add<Label>(title, 18, COLOR_NEW_6)->anchor(0, .5f)->pos(14, PrizeCard.height - 16);
        float x = 12;
        for (const auto& prize : isForAll ? _cfg->otherParam.participatePrize : _cfg->reward[place].prize)
            row.add<ItemCell>(prize)->setShowQualityEffect(true)->scale(.8f)->pos(std::exchange(x, x + 64), 8);
    }

    struct Row {
        int rank;
        std::string roleName, number;
        bool isOwn = false;
    };
    void updateRankItem(ListRow& row) {
        const Row& place = _ranks[std::size_t(row.index()) - 1];
        fillRank(row, place.rank, {{NameX, place.roleName}, {GoldX, place.number}}, place.isOwn, Place);
    }

    void onGCChargeRankDataRsp(const GCChargeRankDataRsp& answer) {
        if (!_cfg) return;
        PlayerId own = the<RoleManager>().getPlayerId();
        _ranks.clear();
        _ownRank->text("-");
        for (const RankRow& place : answer.rankList) {
            bool isOwn = place.playerId == own;
            _ranks.push_back({place.rank, place.roleName, std::to_string(place.number), isOwn});
            if (isOwn) _ownRank->text(std::to_string(place.rank));
        }
        const auto& other = _cfg->otherParam;
        std::int64_t needs[Fixed] = {other.firstRankGold, other.secondRankGold, other.thirdRankGold};
        for (int i = 0; i < Fixed; ++i)
            if (i >= int(_ranks.size()) || _ranks[std::size_t(i)].rank != i + 1)
                _ranks.insert(_ranks.begin() + i,
                              {i + 1, L("consumerank_xuweiyidai"), L("rechargerank_xuchongzhiduoshao", needs[i])});
        _list->reload();
        _ownGold->text(std::to_string(answer.number));
        _own->visible(true);
    }

    ActivityConfig* _cfg = nullptr; // of the one that runs
    std::vector<Row> _ranks;
    Countdown* _left = nullptr;
    ListView *_list = nullptr, *_rewards = nullptr;
    Label *_condition = nullptr, *_ownRank = nullptr, *_ownGold = nullptr;
    Node* _own = nullptr;
};
ZK_MODULE(RechargeRankModule)

} // namespace zk
