/*
 * Runs the panel of a battlefield: on load it shows the info page and asks for the state of the
 * battle. The first answer creates the data that the page, the score notices and the chase share;
 * a score that comes before it is dropped. The titles of the best players live in CopyManager, and
 * listeners hear of them through an event that carries the differences. They are dropped again on
 * entering a scene and on disposal.
 */
#include "core/ClassRegistry.h"
#include "events/Battle.h"
#include "events/World.h"
#include "loaddata/Arena.h"
#include "module/ModuleManager.h"
#include "module/PageHost.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/CopyModule/ui/ScoreSteps.h"
#include "protocol/World.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

// Camps are numbered 1001 to 1003 and their titles 202 to 204, in the same order.
constexpr int FirstCamp = 1001, FirstTitle = 202, Camps = 3;

// The battlefield of three camps. Whoever is the best of his camp wears its title, and can be chased.
class BattleCopyUI : public CopyInfoUI {
public:
    void dispose() override {
        // Shared state outside the panel is put back once, while the panel still counts as alive;
        // the base call below runs either way.
        if (!isDisposed()) {
            dropTitles();
            _pages.dispose();
            the<CopyManager>().setExitBtnState(false);
            the<CopyManager>().showActLeftTime(false);
        }
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        _pages.show("BattleInfoPage", _root.get());
        the<CopyManager>().setExitBtnState(true);
        the<CopyManager>().showActLeftTime(true);
        request(CGGetBattleReq{});
    }
    void registerAll(bool isRegister) override {
        registerCmd(&BattleCopyUI::onBattle, isRegister);
        registerCmd(&BattleCopyUI::onScore, isRegister);
        registerCmd(&BattleCopyUI::onPlayerPos, isRegister);
        registerCmd(&BattleCopyUI::onResult, isRegister);
        registerCmd(&BattleCopyUI::onEnterScene, isRegister);
    }

private:
    void onBattle(const GCGetBattleRsp& battle) {
        // Built by the first answer alone, so a later one keeps the score that a notice has
        // brought in between.
        if (!_data) _data = BattleInfoData{.geren = OwnScore{}, .chaseFunc = {this, &BattleCopyUI::chase}};
        // Both lists start afresh with each answer: a camp that is missing from it shows defaults
        // and not its former values.
        auto& scores = _data->zhenying.emplace();
        auto& best = _data->mingjiang.emplace();
        for (int i = 0; i < Camps; ++i) {
            if (auto score = battle.campScore.find(FirstCamp + i); score != battle.campScore.end())
                scores[std::size_t(i)] = score->second;
            if (auto one = battle.topList.find(FirstCamp + i); one != battle.topList.end())
                best[std::size_t(i)] = {one->second.roleName, one->second.playerId};
        }
        // The answer isn't read for the player's own score, so the last known one is worked out
        // again, which also brings the page up to date.
        showScore(_data->geren->score);
        giveTitles(battle.topList);
    }
    void onScore(const GCUpdateBattleScoreNotify& notify) {
        if (_data) showScore(notify.score);
    }
    void showScore(int score) {
        _data->geren = ownScore(score, the<CopyManager>().getBallteAutoRewardCfg());
        // The cast gives null when the current page is none or of another kind; the data is then
        // kept for the next update.
        if (auto* page = dynamic_cast<BattleInfoPage*>(_pages.current())) page->updatePage(*_data);
    }

    // ---- titles

    // Tells only what has changed since the last time.
    void giveTitles(const std::map<int, BattlefieldPlayer>& topList) {
        std::map<PlayerId, int> titles, changes, old = the<CopyManager>().getPrioTitle();
        // Camp 1003 gives 202 + 1003 - 1001 = 204. Other camps and camps without a best player
        // give no title.
        for (const auto& [camp, best] : topList)
            if (camp >= FirstCamp && camp < FirstCamp + Camps && !best.playerId.empty())
                titles[best.playerId] = FirstTitle + camp - FirstCamp;
        // A title of 0 tells listeners that the player has lost his. If A held 202 and B has taken
        // it over, the changes are A with 0 and B with 202.
        for (const auto& [id, title] : old)
            if (!titles.contains(id)) changes[id] = 0;
        for (const auto& [id, title] : titles)
            if (!old.contains(id)) changes[id] = title;
        // Stored before the event goes out, so that a listener who asks CopyManager finds the new
        // titles.
        the<CopyManager>().setPrioTitle(std::move(titles));
        the<EventManager>().dispatchEvent(EventName::HUMAN_PRIORITY_TITLE, changes);
    }
    void dropTitles() {
        PlayerId own = the<RoleManager>().getPlayerId();
        // Has to be asked before the next line replaces the titles, or the player's own would be
        // gone already.
        bool hasOne = the<CopyManager>().getPriorityTitle(own) != 0;
        the<CopyManager>().setPrioTitle();
        if (hasOne)
            the<EventManager>().dispatchEvent(EventName::HUMAN_PRIORITY_TITLE, std::map<PlayerId, int>{{own, 0}});
    }
    void onEnterScene(const GCEnterSceneRsp&) { dropTitles(); }

    // ---- the chase

    void chase(const PlayerId& playerId) {
        // Nobody can chase himself, and an empty id stands for a camp without a best player.
        if (!playerId.empty() && playerId != the<RoleManager>().getPlayerId()) request(CGGetPlayerPosReq{playerId});
    }
    void onPlayerPos(const GCGetPlayerPosRsp& answer) {
        // A position in another scene is no goal for a walk here, so the player is told instead.
        if (answer.sceneId != the<RoleManager>().getSceneId())
            return the<TipsWordManager>().showKey("copyBattlePlayerNotAtScene");
        FindWayEvent way{
            .worldId = answer.sceneId, .worldPt = answer.pos, .selectData = {.selectObjId = answer.playerId}};
        the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ, way);
    }

    void onResult(const GCBattleResultNotify& result) { the<ModuleManager>().open(BattleResultData{result}); }

    PageHost _pages;
    std::optional<BattleInfoData> _data; // nothing before the first answer
};

} // namespace
ZK_CLASS(BattleCopyUI)
} // namespace zk
