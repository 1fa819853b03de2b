/*
 * Shows the bosses of a realm with three layers during a server's first ten days, and afterwards a
 * poster with a countdown. Choosing a layer empties the list and asks OpenBossProcessor for its
 * states; onStates() joins the answer with the table rows and hands the bosses to BossHallPage. A
 * click on enter passes through enterClicked() and goOn(), which lets the player in, refuses him,
 * or asks him first, for money if his VIP level is too low. _states exists only while the realm is
 * shown, and its absence marks the poster.
 */
#include "base/Format.h"
#include "core/DateUtil.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Day.h"
#include "module/common/Countdown.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/modules/CopyModule/activity/BossHallPage.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/modules/CopyModule/processor/OpenBossProcessor.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/copy/CopyManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/VipManager.h"

namespace zk {
namespace {

using namespace Palette;

constexpr int MinLevel = 56, TiredFrom = 3, LastDay = 10;
constexpr Size Poster{1060, 560};
constexpr int Day = 86400;
constexpr Color Edge{20, 30, 38, 255};

// A layer of the secret realm: who may enter it freely, and what it costs the others.
struct Layer {
    // Where price is 0, fatigue decides and vipLevel isn't looked at. Where there is a price,
    // reaching vipLevel spares the player from paying it.
    int copyId, vipLevel;
    std::int64_t price;
    int vipTold; // below it he reads what it takes
    std::string_view need, question, alertType;
};
// A layer's place here is its group number minus 1. layerNames() makes a tab for each entry, so
// another layer also needs its texts "number_4" and "open_server_fam_enter_btn_4".
constexpr Layer Layers[] = {
    {1901, 0, 0, 0, "copy_tips_level_enter_mijing", "copy_tips_full_weary_mijing", "showEnterFamBoss"},
    {1902, 2, 100, 4, "copy_tips_enter_mijing_vip", "copy_tips_enter_mijing_vip1", "showEnterVIPBoss"},
    {1903, 4, 200, 5, "copy_tips_enter_mijing_gold", "copy_tips_enter_mijing_gold1", "showEnterGoldVipBoss"},
};

std::vector<std::string> layerNames() {
    std::vector<std::string> names;
    for (int i = 1; i <= int(std::size(Layers)); ++i) names.push_back(L("copy_new_ceng", L(format("number_%s", i))));
    return names;
}

// Countdown wants a plain string, while getCountTimeStr2() may give none; that becomes an empty
// text.
std::string timeWithUnits(double seconds) { return GameUtil::getCountTimeStr2(seconds).value_or(""); }

// Bosses of the secret realm, which is there in the first days of a server. On the day after them it says good-bye.
class OpenServerFamBossPage : public BossHallPage {
public:
    explicit OpenServerFamBossPage(Node* container)
        : BossHallPage(container, {.enter = "open_server_fam_enter_btn_1",
                                   .ruleTitle = "rule_title_mijing",
                                   .rule = "rule_content_mijing",
                                   .ruleWord = "rule_wanfashuoming",
                                   .tabs = layerNames(),
                                   .isUpright = true}) {}

    void load(const Data& loadData) override {
        if (isLoaded()) return;
        // The poster needs only BasePage's part of loading. The hall's own load is passed over and
        // _states stays empty.
        if (GameUtil::getOpenServerDay() > LastDay) {
            BasePage::load(loadData);
            return showPoster();
        }
        // Made before the hall loads, because showGroup() uses _states without checking it.
        _states = new OpenBossProcessor;
        _states->load();
        BossHallPage::load(loadData);
    }
    void unload() override {
        // The member is emptied before dispose() runs, so a second unload finds nothing to dispose
        // of and the handlers that test _states do nothing. After the poster it is empty already.
        if (_states) std::exchange(_states, {})->dispose();
        BossHallPage::unload();
    }

protected:
    void registerAll(bool isRegister) override {
        BossHallPage::registerAll(isRegister);
        addEvent(EventName::NEW_DAY, &OpenServerFamBossPage::onNewDay, isRegister);
        registerCmd(&OpenServerFamBossPage::onPlayerData, isRegister);
    }
    void showGroup(int group) override {
        showBosses({}, 0); // those of another layer don't wait for the answer
        _states->askBossStatus(Layers[group - 1].copyId, {this, &OpenServerFamBossPage::onStates});
    }

    // Counts down to its return, when it needs no word from the server.
    void fillState(ListRow& row, const Boss& boss, Point rightEnd) override {
        // Here isDead means that the answer held negative seconds, so there is no time of return
        // to count to.
        if (boss.isDead) return;
        auto* state = row.add<Countdown>(17.f, COLOR_NEW_10,
                                         CountdownOptions{.text = COLOR_Q_9_STR + L("copy_tips_flush_mijing"),
                                                          .over = L("wisdom_boss_state2"),
                                                          .format = GameUtil::getTimerString});
        state->outline(Edge)->anchor(1, .5f)->pos(rightEnd);
        // Once backAt has passed, secondsLeft() gives 0 and the row shows the text for a boss that
        // is there, without counting.
        if (secondsLeft(boss) > 0) state->until(boss.backAt);
        else state->halt(L("wisdom_boss_state2"));
    }

    void enterClicked(const Boss& boss) override {
        double left = secondsLeft(boss);
        if (left <= 0) return goOn(boss.sceneId);
        // The player may answer after onStates() has replaced the bosses, so the handler keeps a
        // copy of the sceneId and not the Boss itself.
        the<AlertManager>().showAlert({.alertType = "fam_boss_enter_copy",
                                       .content = L("copy_tips_enter_mijing", GameUtil::getTimerString(left)),
                                       .finishHandler = {this,
                                                         [this, sceneId = boss.sceneId](AlertMode answer) {
                                                             if (answer == AlertMode::YES) goOn(sceneId);
                                                         }},
                                       .size = {465, 235},
                                       .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
    }

    // Names the special drop of the current server day. The note is emptied when no boss is
    // chosen, when the boss has no table row, when the day isn't listed or when the item is
    // unknown, so that no earlier name stays behind.
    void chosenShown(const Boss* boss) override {
        const auto* row = boss ? require<Boss6Config>().find(boss->id) : nullptr;
        const ItemConfig* special = nullptr;
        if (row)
            if (auto today = row->showDropItemList.find(GameUtil::getOpenServerDay());
                today != row->showDropItemList.end())
                special = the<BagManager>().getCfg(today->second.itemId);
        dropNote()->text(special ? special->name : "");
    }

private:
    // backAt is a point in time and not a duration, so the rest can be worked out afresh at any
    // moment. A past time gives 0, never a negative number.
    static double secondsLeft(const Boss& boss) { return std::max(0., boss.backAt - GameUtil::getTimerS()); }

    // Until the realm is gone from the hall.
    void showPoster() {
        CopyHall::addScene(_root.get(), "image/kaifumijing_xuanchuantu.jpg", Poster);
        auto* left = _root->add<Countdown>(40.f, COLOR_NEW_10, CountdownOptions{.over = "", .format = timeWithUnits});
        std::int64_t opened = GameUtil::getZeroTime(the<RoleManager>().getServerOpenTime());
        // The end lies (10 + 1) * 86400 = 950400 seconds after the zero time of the opening day.
        left->until(double(opened + (LastDay + 1) * Day))->outline(Edge, 2)->pos(0, -200);
    }

    void onPlayerData(const GCPlayerDataUpdata& changes) {
        // A new VIP level can change which terms are still unmet. The bosses don't depend on it,
        // so only the text is renewed.
        if (_states && RoleManager::valueIn(changes, RoleProp::vipLevel)) showTerms();
    }
    void onNewDay() { // with other drops
        // Asking again leads to onStates(), which picks the drops by the server day.
        if (_states) showGroup(group());
    }

    // Others ask too, for the layer in which he stands.
    void onStates(OpenBossProcessor& states) {
        int day = GameUtil::getOpenServerDay();
        // Remembers the chosen boss by id, since the list is built anew and its place may differ.
        // If it isn't found, or none was chosen, the choice falls on the first.
        std::uint32_t kept = chosen() ? chosen()->id : 0;
        int index = 1;
        std::vector<Boss> bosses;
        for (const auto& row : states.getCurrentLayerBossList()) {
            // An answer for another layer is dropped before anything is shown, so the present list
            // stays as it is.
            if (the<CopyManager>().getCopyId(row.sceneId) != Layers[group() - 1].copyId) return;
            const MonsterConfig* monster = the<CopyManager>().getMonsterCfg(row.bossId);
            Boss boss{
                .id = row.bossId, .sceneId = row.sceneId, .name = monster ? monster->name : "", .picture = row.bossPic};
            if (auto today = row.showItemList.find(day); today != row.showItemList.end()) boss.drops = today->second;
            auto state = states.getCurrentLayerBossStatus().find(row.bossId);
            // A boss without an entry counts as 0 and is there now. Negative seconds mean dead
            // without a known return. Positive ones become a point in time: 90 at timer 1000 gives
            // backAt 1090, and ten seconds later secondsLeft() gives 80.
            int seconds = state == states.getCurrentLayerBossStatus().end() ? 0 : state->second;
            boss.isDead = seconds < 0;
            if (seconds > 0) boss.backAt = GameUtil::getTimerS() + seconds;
            bosses.push_back(std::move(boss));
            if (row.bossId == kept) index = int(bosses.size());
        }
        showBosses(std::move(bosses), index);
        showTerms();
    }

    // What it takes, as far as he lacks it, and what it costs him.
    void showTerms() {
        const Layer& layer = Layers[group() - 1];
        enterButton()->text(L(format("open_server_fam_enter_btn_%s", group())));
        std::string terms;
        // In the first layer vipTold is 0, so only the level can bring up this line. In the second
        // it is 4, so a VIP 3 still reads it although he enters without paying.
        if (the<RoleManager>().getLevel() < MinLevel || the<VipManager>().getVipLevel() < layer.vipTold)
            terms = COLOR_NEW_14_STR + L(layer.need) + "\n" + COLOR_NEW_12_STR;
        // Fatigue is counted only in the layer without a price; the others say that they cause
        // none.
        if (layer.price) terms += L("copy_tips_mijing_not_boss_weary");
        else
            terms += L("copy_tips_mijing_boss_weary") + L("copy_tips_mijing_boss_weary_number",
                                                          the<RoleManager>().getHumanData()->getFatigueSecondValue(),
                                                          TiredFrom);
        need()->set(terms);
    }

    // Checks run from what can't be helped to what can be bought. Below level 56 nobody enters.
    // Without a price, fatigue 0 to 2 enters at once and 3 or more is asked first. With a price,
    // the VIP level decides: in the third layer a VIP 4 enters freely, while a VIP 3 is offered
    // entry for 200.
    void goOn(int sceneId) {
        const PlayerRecord& player = *the<RoleManager>().getHumanData();
        const Layer& layer = Layers[group() - 1];
        if (the<RoleManager>().getLevel() < MinLevel) return void(refuse("skillUpRoleLvNotEoungh"));
        if (!layer.price) {
            if (player.getFatigueSecondValue() < TiredFrom) enter({.worldId = sceneId});
            else ask(layer.alertType, L(layer.question), sceneId, false);
            return;
        }
        if (the<VipManager>().getVipLevel() >= layer.vipLevel) return enter({.worldId = sceneId});
        // Checked before the offer, so that nobody pays for a scene in which he already stands.
        if (the<RoleManager>().getSceneId() == sceneId) return void(refuse("copy_tips_yizaigaichangjing"));
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(sceneId);
        // Scene and price are copied into the handler together, so they still belong to each other
        // if another layer is chosen before the answer.
        the<AlertManager>().showAlert({.alertType = layer.alertType,
                                       .content = L(layer.question, copy ? copy->name : ""),
                                       .finishHandler = {this, [this, sceneId, price = layer.price](AlertMode answer) {
                                                             if (answer == AlertMode::YES) pay(sceneId, price);
                                                         }}});
    }

    // Runs only after the player has agreed to the price. Entry is requested from the answer to
    // the gold check, and this is the one way in that sets autoBuy.
    void pay(int sceneId, std::int64_t price) {
        GameUtil::checkGoldEnough(
            {.needGoldCount = price, .useBind = 1, .finishHandler = {this, [this, sceneId](AlertMode answer) {
                                                                         if (answer == AlertMode::YES)
                                                                             enter({.worldId = sceneId, .autoBuy = 2});
                                                                     }}});
    }

    // Every handler that can run while the poster is shown must test this first.
    Ref<OpenBossProcessor> _states;
};

} // namespace

ZK_PAGE(OpenServerFamBossPage)

} // namespace zk
