#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Arena.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/RewardRow.h"
#include "module/common/Window.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "tables/Battle.h"

namespace zk {
namespace {

// What the places of a duel's ranking bring.
class DuelRewardModule : public UIModule {
protected:
    struct Tier {
        std::string title;
        std::vector<Reward> rewards;
    };
    virtual std::vector<Tier> tiers() const = 0;

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &DuelRewardModule::onClose});
        auto* window = _root->add<Window>(Size{660, 500}, "pvp_reward_show", WindowType::SecondLevel);
        window->onClose({this, &DuelRewardModule::onClose});
        _tiers = tiers();
        auto* list = window->add<ListView>(Size{Row.width, 396}, Row.height);
        list->anchor(.5f, .5f)->pos(0, -20);
        list->rows({this, [this] { return int(_tiers.size()); }}, {this, &DuelRewardModule::fillRow});
    }

private:
    static constexpr Size Row{604, 88};

    void fillRow(ListRow& row) {
        const Tier& tier = _tiers[std::size_t(row.index() - 1)];
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{Row.width, Row.height - 4})->anchor(0, 0);
        row.add<Label>(tier.title, 20, Palette::COLOR_NEW_6)->anchor(0, .5f)->pos(18, 42);
        row.add<RewardRow>(RewardRowOptions{.scale = .8f, .mine = true, .mostWidth = 400})
            ->pos(380, 42)
            ->show(tier.rewards);
    }
    void onClose() { the<UIManager>().addUICloseEffect(_moduleName); }

    std::vector<Tier> _tiers;
};

} // namespace

class PVPRewardShowModule : public DuelRewardModule {
protected:
    std::vector<Tier> tiers() const override {
        std::vector<Tier> all;
        for (auto& [key, tier] : require<PvpRewardShowConfig>()) all.push_back({tier.rewardTitle, tier.reward});
        return all;
    }
};
ZK_MODULE(PVPRewardShowModule)

class PVPAcrossRewardShowModule : public DuelRewardModule {
protected:
    std::vector<Tier> tiers() const override {
        std::vector<Tier> all;
        for (const auto* tier : the<CopyManager>().getPvp2v4AwardCfg()) all.push_back({tier->rewardTitle, tier->award});
        return all;
    }
};
ZK_MODULE(PVPAcrossRewardShowModule)

// The activity is over: who was best, and what the player's own place brings.
class PVPAwardModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        constexpr int Title = 6;
        constexpr ItemId TitleItem = 549453826;
        constexpr std::string_view Places[] = {"一", "二", "三"};
        UIModule::doLoad(loadData);
        const auto& data = loadData.as<PVPAwardData>();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &PVPAwardModule::onClose});
        _root->add<Sprite9>("image/fubentongguan_di.png", Size{818, 320});
        _root->add<Sprite>("word/xianjiedoufa_huodongjieshu.png")->pos(0, 196);
        for (std::size_t i = 0; i < std::min(data.rank.size(), std::size(Places)); ++i) {
            float y = 118 - 34 * float(i);
            _root->add<RichText>(L("pvp_award_dijiming", Places[i]), 18, Palette::COLOR_NEW_12)
                ->anchor(1, .5f)
                ->pos(-10, y);
            _root->add<Label>(data.rank[i].name, 18, Palette::COLOR_NEW_10)->anchor(0, .5f)->pos(0, y);
        }
        std::vector<Reward> rewards = data.rankAward;
        if (data.titleId == Title) rewards.insert(rewards.begin(), Reward{TitleItem, 1, 1});
        _root->add<Label>(L("pvp_award_paimingjiangli"), 20, Palette::COLOR_Q_9)->pos(0, 4);
        _root->add<RewardRow>(RewardRowOptions{.mostWidth = 760})->pos(0, -62)->show(rewards);
        _root->add<Button>(UIUtil::YELLOW_FLOWER, L("gang_bang_que_ding"))
            ->size(170, 58)
            ->pos(0, -204)
            ->onTap({this, [this](Button*) { onClose(); }});
    }

private:
    void onClose() {
        int type = the<RoleManager>().getCopyType();
        if (type == CopyDef::PVPReady || type == CopyDef::PVP) the<CopyManager>().leave();
        the<UIManager>().addUICloseEffect(_moduleName);
    }
};
ZK_MODULE(PVPAwardModule)

} // namespace zk
