/*
 * Lists the prizes for streaks of two and more, and lets the winning guild's leader hand out those
 * of the current streak. The row count and fillRow() read the awards and the siege data from
 * LocalBattleManager each time, so the module keeps no copy of them. A tap runs onTake(), which
 * opens the guild's member list; the member chosen there goes out in a request, and its answer
 * comes to onGiven(). That handler and onSiege() both refresh the list.
 */
#include "core/Language.h"
#include "core/Notices.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Battle.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/util/Palette.h"
#include "state/battle/LocalBattleManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

using namespace Palette;

constexpr Size Frame{760, 560}, Row{692, 92};
// The first row stands for this streak, so the awards of a single victory, at index 0, get no row.
constexpr int LeastStreak = 2;

// What victories in a row bring to the guild that holds the royal city. Its leader gives that to a member.
class LocalBattleWinStreak : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&LocalBattleWinStreak::onGiven, isRegister);
        registerCmd(&LocalBattleWinStreak::onSiege, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window = NodeUtil::newBgLevel2(_root.get(), {.size = Frame,
                                                           .title = "localbattle_lianshengjiangli2",
                                                           .closeFunc = {this, &LocalBattleWinStreak::closeSelf}});
        Rect room = window->area();
        auto* paper = window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{room.width, room.height});
        paper->pos(room.middle());
        // The list's bottom edge is at 50 and its top 10 below the paper's, which leaves room
        // underneath for the streak label at 26.
        _list = paper->add<ListView>(Size{Row.width, room.height - 60}, Row.height)->gap(4);
        _list->anchor(.5f, 0)->pos(room.width / 2, 50);
        // Five award steps give four rows, for streaks 2 to 5. One step or none gives no row, as
        // the difference is held at zero.
        _list->rows({this, [] { return std::max(0, int(awards().size()) - LeastStreak + 1); }},
                    {this, &LocalBattleWinStreak::fillRow});
        _streak = paper->add<Label>("", 20, COLOR_NEW_6)->pos(room.width / 2, 26);
        showStreak();
    }

private:
    static const GCGetNewSiegeDataRsp& siege() { return the<LocalBattleManager>().getDataCenter(); }
    static const std::vector<std::vector<Reward>>& awards() { return the<LocalBattleManager>().getSerialAwards(); }
    // A player without a guild is ruled out first, since his empty guild id would equal an empty
    // winGangId.
    static bool isWinner() {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        return human && !human->getGangId().empty() && human->getGangId() == siege().winGangId;
    }

    // Victories beyond the last step count as that one.
    void fillRow(ListRow& row) {
        // Row indices start at one, so row 1 is streak 2 and its awards are at index 1. With five
        // steps and seven victories, now is 5 and the last row counts as the current one.
        int streak = row.index() + LeastStreak - 1, now = std::min(siege().winStreakCount, int(awards().size()));
        // A row may be filled again after a refresh, so its old nodes go first.
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Row)->anchor(0, 0);
        float y = Row.height / 2;
        auto* label = row.add<Label>(L("localbattle_lianshengjiangli"), 18, COLOR_NEW_6)->anchor(0, .5f);
        label->pos(14, y);
        GameUtil::numToPic(row.add<Node>()->anchor(0, .5f)->pos(18 + label->width(), y), streak, NumCol::PUTONGGONGJI,
                           -3);
        float x = 190;
        for (const Reward& reward : awards()[std::size_t(streak) - 1])
            row.add<ItemCell>(reward)->anchor(0, .5f)->pos(std::exchange(x, x + 86), y);
        // Steps not yet reached show their prizes alone. With fewer than two victories that is how
        // each row looks.
        if (streak > now) return;
        // Once the current prizes are given, members of the winning guild see who got them in
        // place of the button.
        if (streak == now && isWinner() && !siege().gainerName.empty())
            return void(row.add<RichText>(L("localbattle_fapeigei", siege().gainerName), 18, COLOR_Q_3)
                            ->anchor(.5f, .5f)
                            ->pos(Row.width - 90, y));
        bool isPast = streak < now;
        row.add<Button>(UIUtil::YELLOW, L(isPast ? "localbattle_yifenpei" : "localbattle_fenpei"), 20)
            ->size(116, 46)
            ->pos(Row.width - 90, y)
            ->onTap({this, &LocalBattleWinStreak::onTake})
            ->grey(isPast, true);
    }

    // Other guilds and ordinary members can tap the button too, and each group is told its own
    // reason for being refused. The guild is tested first, so an outsider isn't told that he needs
    // the leader's rank.
    void onTake() {
        if (!isWinner()) return tellKey("localbattle_shenjixianmengzhufenpei");
        if (the<RoleManager>().getPlayerId() != siege().winPlayerId) return tellKey("localbattle_mengzhukefenpei");
        the<ModuleManager>().open(LocalBattleGangMemberData{
            .callFunc = {this, [this](const PlayerId& member) { request(CGNewSiegeGetSerialAwardsReq{member}); }}});
    }
    void onGiven(const GCNewSiegeGetSerialAwardsRsp& given) {
        // fillRow() takes the gainer's name from the siege data, not from this answer, which
        // serves only for the message.
        _list->refresh();
        if (the<RoleManager>().getPlayerId() == siege().winPlayerId) // who still sees the members
            tellKey("localbattle_fapeigei", given.gainerName);
    }
    void onSiege(const GCGetNewSiegeDataRsp&) { // one more is won, or the streak is broken
        _list->refresh();
        showStreak();
    }
    void showStreak() {
        _streak->text(L("localbattle_dangqianlianshengcishu") + std::to_string(siege().winStreakCount) +
                      L("taoBaoShopModule_ci"));
    }

    ListView* _list = nullptr;
    Label* _streak = nullptr;
};

} // namespace
ZK_MODULE(LocalBattleWinStreak)
} // namespace zk
