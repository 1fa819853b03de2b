/*
 * Lists what each round pays in the player's zone, as a table of two groups side by side. Loading
 * only asks for the battle data, since the zone has to be known first; the window appears with the
 * answer. Each answer builds the whole page anew from the tables, and _page tells whether it is
 * the first. show draws the board and headings, then addRounds walks the rounds and carries the
 * running totals from line to line.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/battle/GoldBattleManager.h"

namespace zk {
namespace {

using namespace Palette;

constexpr Size Board{900, 420};
// Two groups of InGroup lines make room for 14 rounds. In the zone LowerZone honour is read from
// other awards and under another heading.
constexpr int InGroup = 7, LowerZone = 8;
constexpr float RowHeight = 30, GroupWidth = 420, Top = 84;
// Offsets from the left edge of a group, used for the headings and the lines alike so that they
// stay aligned.
constexpr float Columns[] = {40, 130, 250, 360};

// What each round of the championship pays in the player's war zone.
class GoldBattleSeeRewardModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&GoldBattleSeeRewardModule::onDataRsp, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _page = nullptr;
        battle().reqBattleData();
    }

private:
    static GoldBattleManager& battle() { return the<GoldBattleManager>(); }

    void onDataRsp(const GCCrossPVPGetDataRsp&) {
        // A later answer only replaces the page. The show effect and its closing callback are set
        // up once, with the first answer.
        if (_page) return _page->remove(), show();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &GoldBattleSeeRewardModule::onClose});
        show();
    }
    void show() {
        int zone = battle().getBattleData().battleInfo.battleId;
        const CrossPvpBattleConfig* cfg = battle().getBattleListConfig(zone);
        _page = _root->add<Node>();
        // The empty handler takes taps on the board, so they are not treated as taps beside it.
        _page->add<Sprite9>("image/duanzao_ditu.png", Board)->onTap({this, [](Node*) {}});
        _page->add<Label>("战区奖励详情", 26, COLOR_Q_9)->pos(0, 178);
        _page->add<Label>(L("gold_battle_suoshuzhanqu") + (cfg ? cfg->battleName : ""), 18, COLOR_NEW_12)
            ->anchor(1, .5f)
            ->pos(410, 146);
        _page->add<Button>("#common2plist/cm_but_xiaoguanbi_normal.png")
            ->pos(438, 196)
            ->onTap({this, &GoldBattleSeeRewardModule::onClose});
        // The groups begin at -430 and 10, each 420 wide with a gap of 20 between them.
        for (float left : {-GroupWidth - 10, 10.f}) {
            const std::string heads[] = {
                L("gold_battle_changci"), L("gold_battle_danchangyuanbao"), L("gold_battle_leijiyuanbao"),
                L(zone == LowerZone ? "gold_battle_rongyaozongjifen2" : "gold_battle_rongyaozongjifen")};
            for (int i = 0; i < 4; ++i) _page->add<Label>(heads[i], 18, COLOR_Q_9)->pos(left + Columns[i], Top + 30);
        }
        for (int line = 0; line < InGroup; line += 2)
            _page->add<ColorLayer>(Color{255, 255, 255, 22}, Size{2 * GroupWidth + 20, RowHeight})
                ->anchor(.5f, .5f)
                ->pos(0, Top - RowHeight * float(line));
        // Hangs from its top end at 129 and is 240 long, enough for the headings and seven lines.
        _page->add<ColorLayer>(Color{255, 255, 255, 90}, Size{1, RowHeight * (InGroup + 1)})
            ->anchor(.5f, 1)
            ->pos(0, Top + 1.5f * RowHeight);
        addRounds(zone);
    }
    void addRounds(int zone) {
        std::int64_t gold = 0, honour = 0;
        int index = 0;
        for (const auto& [round, cfg] : require<CrossPvpRoundConfig>()) {
            // A zone without an entry yields an empty list, so the round still gets its line.
            auto awardsOf = [zone](const auto& all) {
                auto own = all.find(zone);
                return own == all.end() ? std::vector<Reward>() : own->second;
            };
            std::int64_t won = battle().getGoldCount(awardsOf(cfg.winAward));
            gold += won;
            // Honour adds up over the won rounds, so wins of 10 and 20 show 10 and then 30. In
            // LowerZone the value is replaced in each round by the score of that round's
            // loseAward, and nothing is carried over.
            honour = zone == LowerZone ? battle().getHonourScore(awardsOf(cfg.loseAward))
                                       : honour + battle().getHonourScore(awardsOf(cfg.winAward));
            std::string unit = L("vipgift_yuanbao");
            const std::string texts[] = {std::to_string(round.number), std::to_string(won) + unit,
                                         std::to_string(gold) + unit, std::to_string(honour)};
            // Index 9 belongs to the right group and is its third line: 9 % 7 is 2, so y is 84 -
            // 60 = 24.
            float left = index < InGroup ? -GroupWidth - 10 : 10, y = Top - RowHeight * float(index % InGroup);
            for (int i = 0; i < 4; ++i) _page->add<Label>(texts[i], 18, COLOR_NEW_12)->pos(left + Columns[i], y);
            if (++index == 2 * InGroup) break; // more have no place
        }
    }

    Ref<Node> _page; // nothing before the first answer
};

} // namespace
ZK_MODULE(GoldBattleSeeRewardModule)
} // namespace zk
