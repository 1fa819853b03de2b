/*
 * Shows the player's arena rank, his remaining attempts and cooldown, and a list of challengers to
 * fight or sweep. The page is built once in the constructor; each load clears the old state and
 * asks for CGArenaInfoReq, whose answer fills _info and the list. Until then _info is empty, and
 * handlers that need it return early. Smaller answers change only the attempts in _info, while a
 * timer counts its cooldown down. Challenges and sweeps pass checkChallenge() before a request is
 * sent; the tutorial's don't.
 */
#include "base/SecondsLeft.h"
#include "core/Language.h"
#include "core/Notices.h"
#include "core/Spending.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Battle.h"
#include "events/Role.h"
#include "events/World.h"
#include "loaddata/Arena.h"
#include "loaddata/Shop.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/manager/AlertManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "protocol/World.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>

namespace zk {

// A sweep has no answer named after its request: CGFinishAllArenaReq is paired with
// GCArenaResultNotify, which onSwept() receives.
ZK_SPENDS(CGArenaBuyTimesReq, GCArenaBuyTimesRsp)
ZK_SPENDS(CGArenaChallengeReq, GCArenaChallengeRsp)
ZK_SPENDS(CGFinishAllArenaReq, GCArenaResultNotify)

using namespace Palette;

namespace {

constexpr std::string_view CooldownTimer = "ArenaPanel.onCDLeftTime";
// A cooldown of up to 1500 seconds, 25 minutes, doesn't stop a challenge. TimePrice only fills the
// question in onBuy(); the request itself carries no price.
constexpr int MostCooldown = 1500, TimePrice = 10, ArenaCopy = 9001;
constexpr Size List{560, 480};
constexpr float RowHeight = 100, RoleX = -245;
constexpr Point MoneyAt{60, 274}; // above the list

} // namespace

// The challengers whom the server has chosen. Higher ones are fought, weaker ones beaten without a fight.
class ArenaPanel : public BasePage {
public:
    explicit ArenaPanel(Node* container) : BasePage(container) {
        addRole();
        _list = _root->add<ListView>(List, RowHeight);
        _list->anchor(.5f, .5f)->pos(235, 5);
        // Both callbacks read _challengers when the list calls them, so the list has to be told
        // after each change of the vector.
        _list->rows({this, [this] { return int(_challengers.size()); }}, {this, &ArenaPanel::fillRow});
        _cooldown = _root->add<Label>("00:00", 20, COLOR_NEW_10);
        _cooldown->anchor(0, .5f)->pos(-40, -262);
        _root->add<RichText>(L("arena_vipyouhui"), 18, COLOR_NEW_12)->anchor(1, .5f)->pos(510, -262);
        addButton("arena_jiangli", 120, &ArenaPanel::onReward);
        addButton("arena_zhanbao", 50, &ArenaPanel::onReport);
        addButton("arena_shangdian", -20, &ArenaPanel::onShop);
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&ArenaPanel::onInfo, isRegister);
        registerCmd(&ArenaPanel::onTimes, isRegister);
        registerCmd(&ArenaPanel::onBought, isRegister);
        registerCmd(&ArenaPanel::onSwept, isRegister);
        registerCmd(&ArenaPanel::onChallenged, isRegister);
        registerCmd(&ArenaPanel::onEnterScene, isRegister);
        registerCmd(&ArenaPanel::onPlayer, isRegister);
        addEvent(EventName::ARENA_PANEL_ON_GUIDE_CHALLENGE, &ArenaPanel::onGuideChallenge, isRegister);
        addEvent(EventName::UPDATE_MONEY_SHOW, &ArenaPanel::showMoney, isRegister);
    }

    void doLoad(const Data&) override {
        // Drops what an earlier visit left, so nothing can act on an old rank or cooldown while
        // the new answer is on its way.
        _info.reset();
        _firstChallenge = _guideChallengeTimes = 0;
        _isSweepReq = false;
        showMoney();
        request(CGArenaInfoReq{});
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        _name->text(human ? human->getRoleName() : "");
        // Without a player record the name is empty and no figure is made; the rest of the page
        // still works.
        if (human)
            _figure = GameUtil::createRoleSpine(_role.get(), {.scale = 1.18f,
                                                              .career = human->getCareer(),
                                                              .avatarId = human->getAvatarId(),
                                                              .weaponId = human->getWeaponId(),
                                                              .wingId = human->getFeatherId()});
    }

    void onUnload() override {
        the<SchedulerCaller>().removeCaller(CooldownTimer);
        // Emptied before the reload, so that the list counts zero rows and lets go of the old
        // ones.
        _challengers.clear();
        _list->reload();
        for (auto& movie : std::exchange(_figure, {})) movie->dispose();
    }

private:
    void addRole() {
        _role = _root->add<Node>()->pos(RoleX, -90);
        _name = _root->add<Label>("", 24, COLOR_NEW_12)->pos(RoleX, 232);
        _root->add<Label>(L("arena_zhanli"), 20, COLOR_Q_9)->anchor(1, .5f)->pos(RoleX - 10, 196);
        _power = _root->add<Node>()->anchor(0, .5f)->pos(RoleX, 196);
        _rank = addValue("arena_wodepaiming", -178, "");
        _times = addValue("arena_shenyucishu", -220, "5");
        _root->add<Button>("#common2plist/cm_but_jiahao_normal.png")
            ->pos(RoleX + 110, -220)
            ->onTap({this, [this](Button*) { onBuy(); }});
    }
    Label* addValue(std::string_view key, float y, std::string_view value) {
        _root->add<Sprite9>("image/jingjichang_cishudi.png", Size{290, 34})->pos(RoleX, y);
        _root->add<Label>(L(key), 20, COLOR_Q_9)->anchor(1, .5f)->pos(RoleX + 10, y);
        auto* label = _root->add<Label>(value, 20, COLOR_NEW_12);
        label->anchor(0, .5f)->pos(RoleX + 16, y);
        return label;
    }
    // Takes the method to call as a member pointer, so the three buttons can share one layout and
    // one kind of callback.
    void addButton(std::string_view key, float y, void (ArenaPanel::*answer)()) {
        _root->add<Button>(UIUtil::BLUE, L(key), 20.f)
            ->size(110, 46)
            ->pos(-478, y)
            ->onTap({this, [this, answer](Button*) { (this->*answer)(); }});
    }
    void showMoney() { GameUtil::updateMoney(_root.get(), MoneyAt); }

    // ---- what the server tells

    void onInfo(const GCArenaInfoRsp& info) {
        // The counter gets its own copy of the cooldown. onSecond() counts that one down and
        // writes it back into _info.
        _info = info, _cooldownLeft = info.cdTime;
        the<CopyManager>().setHistoryRank(info.historyRank);
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        std::int64_t power = human ? human->getPower() : 0;
        GameUtil::numToPic(_power.get(), power, NumCol::TASKOPENSYS, -2);
        _rank->text(std::to_string(info.rank));
        showTimes();
        showCooldown();
        // The timer runs only while there is something to count, and an answer without cooldown
        // also ends one started earlier.
        if (_info->cdTime > 0) the<SchedulerCaller>().addCaller(CooldownTimer, {this, &ArenaPanel::onSecond}, 0, 1);
        else the<SchedulerCaller>().removeCaller(CooldownTimer);
        // Set by onSwept(), so after a sweep rank, attempts and cooldown are renewed but the
        // challengers are not. Only doLoad() clears the flag.
        if (_isSweepReq) return; // the list stays as the player knows it
        _challengers = info.challengeList;
        // Suggests the first challenger with less power, counted from 1. With power 500 against
        // 900, 700, 400 and 300 that is 3. If nobody is weaker, 4 + 1 is cut to 4, the last one;
        // an empty list gives 0.
        auto weaker = std::ranges::find_if(_challengers, [&](const auto& other) { return other.power < power; });
        _findIndex = std::min(int(weaker - _challengers.begin()) + 1, int(_challengers.size()));
        // Scrolls so that the suggested row stands third: index 5 gives 100 * (5 - 3) = 200, two
        // rows. Index 1 gives -200, which clampScroll() has to bring back into range.
        if (_list->show(info.rank)) _list->scroll({0, RowHeight * float(_findIndex - 3)})->clampScroll();
    }
    void onTimes(const GCArenaTimesRsp& answer) {
        if (!_info) return;
        _info->times = answer.times;
        showTimes();
    }
    void onBought(const GCArenaBuyTimesRsp& answer) {
        if (!_info) return;
        // Both counts are taken from the answer, so buying needs no further CGArenaInfoReq.
        _info->times = answer.times;
        _info->leftBuyTimes = answer.leftBuyTimes;
        showTimes();
    }
    void onSwept(const GCArenaResultNotify& result) {
        ArenaResultData data;
        // Copies the server's part into the page data through its base class; the best rank isn't
        // in it and comes from CopyManager, where onInfo() stored it.
        static_cast<GCArenaResultNotify&>(data) = result;
        data.historyRank = the<CopyManager>().getHistoryRank();
        the<ModuleManager>().open(data);
        // Set before the request, so that its answer already finds the flag and leaves the list
        // alone.
        _isSweepReq = true;
        request(CGArenaInfoReq{});
    }
    void onChallenged(const GCArenaChallengeRsp&) {
        if (Hero* hero = the<WorldManager>().getHero()) hero->reset("enter_jjc");
    }
    void onEnterScene(const GCEnterSceneRsp& entered) {
        if (!the<CopyManager>().getCopyId(entered.sceneId)) return; // he has only lost his connection for a moment
        the<ModuleManager>().close("Arena");
        the<ModuleManager>().close("CopyHall");
    }

    void onPlayer(const GCPlayerDataUpdata& changes) { // a higher VIP level allows him more
        if (RoleManager::valueIn(changes, RoleProp::vipLevel)) request(CGArenaInfoReq{});
    }

    // This and showCooldown() read _info without a check, so callers must make sure that it is
    // filled.
    void showTimes() { _times->text(std::to_string(_info->times)); }
    void showCooldown() {
        // The lower bound is written back, so the text, the colour and onSecond() all see 0 rather
        // than a negative number.
        _info->cdTime = std::max(0, _info->cdTime);
        _cooldown->text(_info->cdTime ? GameUtil::getTimerString(_info->cdTime) : L("arena_no_wait"));
        _cooldown->color(_info->cdTime > MostCooldown ? COLOR_NEW_14 : COLOR_NEW_10);
    }
    void onSecond() {
        if (!_info) return;
        _info->cdTime = --_cooldownLeft;
        showCooldown();
        // showCooldown() has already raised a negative rest to 0, so this test also catches a
        // count that jumped past it.
        if (_info->cdTime == 0) the<SchedulerCaller>().removeCaller(CooldownTimer);
    }

    void fillRow(ListRow& row) {
        // List rows count from 1, the vector from 0.
        const ArenaChallenger& other = _challengers[std::size_t(row.index() - 1)];
        row.removeChildren();
        auto* card = row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{List.width - 8, RowHeight - 6});
        card->anchor(0, 0)->pos(4, 3);
        card->add<Sprite>(GameUtil::getCareerImage(other.career))->size(72, 72)->pos(52, 47);
        card->add<Label>(other.playerName, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(104, 68);
        card->add<Label>(L("RankModule_paiming") + std::to_string(other.rank), 18, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(104, 28);
        card->add<Label>(L("arena_zhanli"), 18, COLOR_NEW_5)->anchor(0, .5f)->pos(218, 28);
        auto* power = card->add<Node>()->anchor(0, .5f)->pos(272, 28);
        GameUtil::numToPic(power, other.power, NumCol::TASKOPENSYS, -2);
        // Goes by rank and not by power, unlike the suggestion in onInfo(). At rank 10, a
        // challenger at 14 can be swept and one at 7 must be fought. Without _info the button
        // offers a fight.
        bool isWeaker = _info && _info->rank < other.rank;
        auto* button = card->add<Button>(isWeaker ? UIUtil::BLUE : UIUtil::YELLOW,
                                         L(isWeaker ? "arena_saodang" : "arena_tiaozhan"), 18.f);
        button->size(104, 44)->pos(488, 47)->name(other.playerId);
        // The id is copied, because onInfo() may replace _challengers while the button is still
        // there.
        button->clickInterval(1000)->onTap({this, [this, isWeaker, id = other.playerId](Button*) {
                                                if (isWeaker) sweep();
                                                else challenge(id);
                                            }});
    }

    // ---- what the player wants

    bool checkChallenge() const {
        // Tells the player the first reason that stops him, attempts before cooldown. Before the
        // first answer it refuses without a word.
        if (!_info) return false;
        if (_info->times <= 0) return tellKey("arena_cishubuzu"), false;
        if (_info->cdTime <= MostCooldown) return true;
        // Shows minutes and seconds: 1570 gives 1570 / 60 = 26 and a rest of 10.
        tellKey("arena_lengquezhong",
                std::to_string(_info->cdTime / 60) + L("common_fen") + std::to_string(_info->cdTime % 60));
        return false;
    }
    // The arena itself holds the world still, and the hero with it: that is no reason to refuse.
    static bool isHeldElsewhere(const Hero& hero) {
        // The name has to be the one ArenaModule locks with, or this would release something other
        // than the arena's own lock.
        auto lock = [](bool to) {
            the<EventManager>().dispatchEvent(EventName::SCENE_LOCK_WORLD, LockWorldEvent{"open_arena_lock_world", to});
        };
        // Whatever still holds the hero after this comes from elsewhere. The lock must be set
        // again on every way out, or the world would move on behind the open arena.
        lock(false);
        bool isHeld = hero.isLock();
        lock(true);
        return isHeld;
    }
    void challenge(const PlayerId& playerId) {
        if (!checkChallenge()) return;
        // A refusal may come without a reason; then a general text is shown, so the tap never goes
        // unanswered.
        if (auto [isFree, reason] = CopyUtil::checkToScene(ArenaCopy); !isFree)
            return reason.empty() ? tellKey("copyCannotChangeScene") : tellPlayer(reason);
        Hero* hero = the<WorldManager>().getHero();
        if (!hero || isHeldElsewhere(*hero)) return tellKey("currStateCanNotDoThis");
        // The hero is reset only after all checks have passed, so a refused challenge doesn't
        // disturb what he is doing.
        hero->reset("ArenaPanel.onClickChallenge");
        request(CGArenaChallengeReq{playerId, _firstChallenge});
    }
    // The request names no challenger, so it is the same whichever weaker row was tapped.
    void sweep() {
        if (checkChallenge()) request(CGFinishAllArenaReq{});
    }
    // The tutorial challenges the suggested one, then those before him.
    void onGuideChallenge() {
        if (!_info) return;
        // Stays 1 until the next doLoad(), so ordinary challenges sent after this carry it too.
        _firstChallenge = 1;
        if (_challengers.empty()) return;
        // With a suggestion of 3, successive calls take challengers 3, 2 and 1. After that the
        // index is 0 or less, and the last of the list is taken each time.
        int index = _findIndex - _guideChallengeTimes;
        const ArenaChallenger& other = index > 0 ? _challengers[std::size_t(index - 1)] : _challengers.back();
        request(CGArenaChallengeReq{other.playerId, _firstChallenge});
        ++_guideChallengeTimes;
    }
    void onBuy() {
        if (!_info) return;
        // Asked before the alert opens, so the player isn't offered a purchase when none are left.
        if (_info->leftBuyTimes <= 0) return tellKey("arena_goumaiyiman");
        the<AlertManager>().showAlert({.alertType = AlertType::ARENA_BUY_CHALLENGE_TIMES,
                                       .content = L("arena_buy_tip_1", TimePrice, _info->leftBuyTimes),
                                       .finishHandler = Callback<void(AlertMode)>{this, [this](AlertMode answer) {
                                                                                      if (answer == AlertMode::YES)
                                                                                          request(CGArenaBuyTimesReq{});
                                                                                  }}});
    }
    void onReward() {
        // The reward page is given the current rank, so it can't open before the first answer.
        if (_info) the<ModuleManager>().open(ArenaRewardRuleData{_info->rank});
    }
    void onReport() { the<ModuleManager>().open("ArenaReport"); }
    void onShop() { the<ModuleManager>().open(ShopData{.openPage = 4}); }

    Ref<Node> _role, _power;
    Ref<Label> _name, _rank, _times, _cooldown;
    Ref<ListView> _list;
    GameUtil::MoviePlayers _figure;
    std::optional<GCArenaInfoRsp> _info; // nothing before the first answer
    // The running count behind _info->cdTime, which is what the label and checkChallenge() read.
    SecondsLeft _cooldownLeft;
    std::vector<ArenaChallenger> _challengers;
    // The first goes out with each challenge; the second counts how far the tutorial has moved up
    // from the suggested one. Both start again at 0 on each load.
    int _firstChallenge = 0, _guideChallengeTimes = 0;
    int _findIndex = 0; // the suggested one, from 1
    bool _isSweepReq = false;
};
ZK_PAGE(ArenaPanel)

} // namespace zk
