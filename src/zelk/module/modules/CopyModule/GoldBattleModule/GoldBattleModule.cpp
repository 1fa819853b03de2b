/*
 * Lets the player sign up for the championship and shows its zones, last champions, rewards and
 * his honour score. Nothing is drawn on loading: the module asks for the data, and each answer in
 * onDataRsp builds the page anew from GoldBattleManager. Signing up goes from onApply to the
 * server and returns either through onSignUpRsp, which updates the parts in place, or through
 * onError, which fetches the data again and so rebuilds the page. The handlers may run before
 * there is a page, or on a page without button or item line, and therefore test these first.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "core/Notices.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/ProgressBar.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "loaddata/Battle.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/Countdown.h"
#include "module/util/GameUtil.h"
#include "module/util/ItemTips.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameEnum.h"
#include "protocol/Player.h"
#include "state/battle/GoldBattleManager.h"
#include "state/item/BagManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "tables/Item.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGCrossPVPSignUpReq, GCCrossPVPSignUpRsp)

namespace {

using namespace Palette;
using ENUM::GOLDBATTLE_DEFINE::APPLY_LEVEL;

constexpr Size Board{1000, 620}, Row{940, 30}, Bar{520, 22};
// Counted from the left edge of a row. The headings stand on the page, whose zero is in the
// middle, so they subtract half a row: 140 becomes -330.
constexpr float Columns[] = {140, 360, 580, 800};
constexpr Color Honour = Color::rgb(0xf6ff00), Band{255, 255, 255, 22};
// Compared with the battleName of the table, so it has to match that text exactly; fillRow picks
// colours and the wording of the requirement by it.
constexpr std::string_view HonourZone = "荣耀仙尊";

// Signs up for the championship, and shows its war zones.
class GoldBattleModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&GoldBattleModule::onDataRsp, isRegister);
        registerCmd(&GoldBattleModule::onSignUpRsp, isRegister);
        registerCmd(&GoldBattleModule::onItemChange, isRegister);
        registerCmd(&GoldBattleModule::onUpdateNotify, isRegister);
        registerCmd(&GoldBattleModule::onError, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Forgets the page of an earlier opening, so that the first answer plays the show effect
        // again.
        _page = nullptr;
        _asked = false;
        battle().reqBattleData();
    }

private:
    static GoldBattleManager& battle() { return the<GoldBattleManager>(); }
    static const GoldBattleData& data() { return battle().getBattleData(); }
    // Returns a copy, and a default one if the player's battle id has no zone, so callers needn't
    // test for null.
    static CrossPvpBattleConfig ownZone() {
        const CrossPvpBattleConfig* zone = battle().getBattleListConfig(data().battleInfo.battleId);
        return zone ? *zone : CrossPvpBattleConfig();
    }
    // At least one, even where the table says 0, so that showItem and onApply agree on the same
    // demand.
    static int needed() { return std::max(1, ownZone().itemCount); }
    static int held() { return the<BagManager>().getItemCount(ownZone().itemId); }

    // ---- the page

    void onDataRsp(const GCCrossPVPGetDataRsp&) {
        // The effect belongs to the first answer after loading; later ones swap the page without
        // it.
        if (!_page) the<UIManager>().addUIShowEffect(_root.get(), {this, &GoldBattleModule::onClose});
        else _page->remove();
        _page = _root->add<Node>();
        createCommonUI();
        createInfoUI();
        createWarInfoUI();
        createHonourBarUI();
    }
    void addButton(std::string_view text, float x, std::string_view module) {
        // The handler keeps a view of the module's name, not a copy. That holds for the literals
        // passed here; a temporary string would be gone before the tap.
        _page->add<Button>(UIUtil::BLUE, text, 18)->size(112, 42)->pos(x, 240)->onTap({this, [module](Button*) {
                                                                                           the<ModuleManager>().open(
                                                                                               module);
                                                                                       }});
    }
    void createCommonUI() {
        _page->add<Sprite9>("image/jingjichang_di.png", Board)->onTap({this, [](Node*) {}}); // a tap beside it closes
        _page->add<Sprite>("word/kuafuzhenba_zi_biaoti.png")->pos(0, 280);
        _page->add<Label>(L("gold_battle_huodongshijian"), 18, COLOR_9)->pos(0, 240);
        _page->add<Label>(L("gold_battle_yibaomingrenshu"), 20, COLOR_Q_9)->anchor(0, .5f)->pos(-470, 240);
        _count = _page->add<Label>("", 20, COLOR_NEW_12);
        _count->anchor(0, .5f)->pos(-350, 240);
        showCount(data().battleInfo.playerCount);
        addButton("详细奖励", 252, "GoldBattleSeeReward");
        addButton("十六强", 374, "GoldBattleList");
        _page->add<Button>(UIUtil::HELP)->name("rule")->pos(458, 240)->onTap({this, &GoldBattleModule::onRuleClick});
        _page->add<Button>(UIUtil::CLOSE)->pos(492, 300)->onTap({this, &GoldBattleModule::onClose});
    }
    void showCount(int signedUp) {
        const CrossPvpRoundConfig* first = battle().getBattleRoundConfig(1);
        // Shows twice the number it is given, so 300 becomes 600, against the player count of
        // round 1 or 0 if that round has no row. It is widened before doubling, as a large int
        // could overflow.
        _count->text(std::to_string(std::int64_t(signedUp) * 2) + "/" + std::to_string(first ? first->playerCount : 0));
    }

    void createInfoUI() {
        const char* heads[] = {"战区名称", "战区等级", "上届冠军", "冠军奖励"};
        for (int i = 0; i < 4; ++i) _page->add<Label>(heads[i], 20, COLOR_Q_9)->pos(Columns[i] - Row.width / 2, 190);
        auto* list = _page->add<ListView>(Size{Row.width, 232}, Row.height)->gap(4)->anchor(.5f, 1)->pos(0, 170);
        list->bounces(false);
        // The length comes from the manager's list, but fillRow steps through the table itself, so
        // the two have to cover the same zones.
        list->rows({this, [] { return int(battle().getBattleListConfig().size()); }},
                   {this, &GoldBattleModule::fillRow});
    }
    void fillRow(ListRow& row) {
        auto& zones = require<CrossPvpBattleConfig>();
        // Rows count from 1, hence row 1 is begin(). The table is walked by position because its
        // keys needn't run without gaps; the key then serves as the zone's id for champion and
        // reward.
        auto zone = std::next(zones.begin(), row.index() - 1);
        int id = int(zone->first.number);
        const CrossPvpBattleConfig& cfg = zone->second;
        bool isHonour = cfg.battleName == HonourZone;
        row.removeChildren();
        // The honour zone has its own background instead of the stripe of the odd rows. The frame
        // for the player's own zone is added afterwards and lies over either.
        if (isHonour) row.add<Sprite9>("image/kuafuzhenba_huangsedi.png", Row)->anchor(0, 0);
        else if (row.index() % 2) row.add<ColorLayer>(Band, Row)->anchor(0, 0);
        if (cfg.battleName == ownZone().battleName) {
            row.add<Sprite9>("image/kuafuzhenba_tanmuliangkuang.png", Row)->anchor(0, 0)->name("own");
            row.add<Sprite>("image/kuafuzhenba_jiantou.png")->size(24, 24)->pos(24, Row.height / 2);
        }
        const std::string texts[] = {cfg.battleName,
                                     isHonour ? std::to_string(data().honourNeedScore) + "荣耀积分"
                                              : std::to_string(cfg.minLevel) + "-" + std::to_string(cfg.maxLevel),
                                     battle().getChampionNameByBattleId(id),
                                     std::to_string(battle().getChampionRewardByBattleId(id)) + "元宝"};
        for (int i = 0; i < 4; ++i)
            row.add<Label>(texts[i], 18, isHonour ? Honour : COLOR_NEW_12)->pos(Columns[i], Row.height / 2);
    }

    // ---- signing up

    static std::string serverLimit() {
        if (!the<FuncManager>().getFuncState(GoldBattleManager::ServersFunction)) return L("gold_battle_fuwuqixianzhi");
        int missing = subClamped(APPLY_LEVEL, the<RoleManager>().getLevel());
        return missing > 0 ? L("gold_battle_zaishengjiji", COLOR_Q_6_STR + std::to_string(missing) + COLOR_NEW_12_STR)
                           : "";
    }
    void createWarInfoUI() {
        // The old ones went with the former page. If a limit is shown they stay null, which is how
        // the other methods know that there is nothing to update.
        _item = nullptr, _button = nullptr;
        if (std::string limit = serverLimit(); !limit.empty()) {
            _page->add<RichText>(limit, 22, COLOR_NEW_12)->wrap(600)->align(Align::Centre)->pos(0, -140);
            return;
        }
        // A zone without an item costs nothing, and then there is no item line either.
        if (ownZone().itemId > 0) {
            _item = _page->add<RichText>("", 20, COLOR_NEW_12)->pos(0, -94);
            _item->onLink({this, [](const LinkEvent&) {
                               GameUtil::clickItemDataHandler(new ItemData(ItemRecord{.itemId = ownZone().itemId}));
                           }});
            showItem();
        }
        _button = _page->add<Button>(UIUtil::YELLOW_FLOWER)->size(190, 58)->name("apply")->pos(0, -144);
        _button->onTap({this, &GoldBattleModule::onApply});
        // Set from the data of this answer, so a refused sign-up gets its button back when the
        // page is rebuilt.
        showApplied(data().battleId > 0);
        auto [left, what] = next();
        // The time takes the place of %s and the text from next follows it.
        _page->add<Countdown>(18, COLOR_NEW_10, CountdownOptions{"%s" + what, "", GameUtil::getTimerString})
            ->lasts(left)
            ->pos(0, -192);
    }
    static bool isSignUp() { return data().battleInfo.state == GoldBattlePhase::SignUp; }
    // What comes next for him, and in how many seconds: the fights, or the next sign-up.
    static std::pair<double, std::string> next() {
        GoldBattlePhase phase = data().battleInfo.state;
        if (phase == GoldBattlePhase::Over) return {untilNext(), L("gold_battle_kaiqibaoming")};
        // During preparation this holds just for a player who is in the round. One who isn't falls
        // through and sees the time until the next sign-up, as he does during the fights.
        if (isSignUp() || (phase == GoldBattlePhase::Prepare && battle().isInRound()))
            return {battle().getPhaseTime(), L("gold_battle_kaiqizhandou")};
        return {battle().getEndTime(), L("gold_battle_xiajiebaoming")};
    }
    static double untilNext() { // at midnight, unless the server tells another time
        double told = battle().getPhaseTime(), now = GameUtil::getTimerS();
        // The start of today plus the 86400 seconds of a day, less now. At 22:00, 79200 seconds
        // into the day, that leaves 7200.
        return told > 0 ? told : double(GameUtil::getZeroTime(std::int64_t(now)) + 86400) - now;
    }
    // Writes the cost as held and needed, such as (0/1), in another colour while there are too
    // few. Needs _item to be set, which its callers see to.
    void showItem() {
        const ItemConfig* item = the<BagManager>().getItemCfg(ownZone().itemId);
        _item->set(L("gold_battle_xu") + COLOR_NEW_10_STR + "<line:item>" + (item ? item->name : "") +
                   (held() < needed() ? COLOR_NEW_14_STR : COLOR_NEW_12_STR) + "(" + std::to_string(held()) + "/" +
                   std::to_string(needed()) + ")");
    }
    void showApplied(bool isApplied) {
        _button->face(isApplied ? "word/kuafuzhenba_zi_baomingchenggong.png" : "word/kuafuzhenba_zi_baoming.png");
        // Outside the sign-up phase the button is grey but can still be tapped: onApply then tells
        // when it will open. Once he has applied it takes no taps.
        _button->grey(isApplied || !isSignUp())->touchable(!isApplied);
    }
    void onApply() {
        // The phase goes first, then the level, then the item, so the player hears of the obstacle
        // that he can't remove by buying something before he is sent to get it.
        if (!isSignUp()) {
            auto [left, what] = next();
            return tellKey("gold_battle_bukebaoming", GameUtil::getTimerString(left) + what);
        }
        if (the<RoleManager>().getLevel() < APPLY_LEVEL) return tellKey("gold_battle_46jikaifang", APPLY_LEVEL);
        if (ownZone().itemId > 0 && held() < needed())
            return void(the<ModuleManager>().open(SourcePopData{.itemId = ownZone().itemId}));
        // Locks the button before the request leaves, so a second tap can't send another one.
        // _asked remembers that this state is still a guess.
        showApplied(true);
        _asked = true;
        request(CGCrossPVPSignUpReq{});
    }
    void onSignUpRsp(const GCCrossPVPSignUpRsp& answer) {
        // Count, button and item belong to the page, so without it there is nothing to bring up to
        // date.
        if (!_page) return;
        _asked = false;
        showCount(answer.playerCount);
        if (_item) showItem();
        if (_button) showApplied(true);
        tellKey("gold_battle_baomingchenggong");
        the<ModuleManager>().open(GoldBattleTipsData{.func = "showApplyPage"});
    }
    // Whoever was refused isn't in it.
    void onError(const GCError&) {
        // The error doesn't say here which request it belongs to, so it counts if a sign-up is
        // still open. Clearing the flag in the same step keeps a further error from asking again.
        // The new data rebuilds the page, and with it the button.
        if (std::exchange(_asked, false)) battle().reqBattleData();
    }
    void onItemChange(const GCItemChangeNotify& change) {
        ItemId token = ownZone().itemId;
        // Bag changes of other items leave the line as it is.
        if (_page && _item && std::ranges::count(change.changeItemList, token, &ItemRecord::itemId)) showItem();
    }
    void onUpdateNotify(const GCCrossPVPUpdateNotify&) {
        if (_page) battle().reqBattleData(); // its button and its time are those of the phase before
    }

    // ---- honour

    void createHonourBarUI() {
        int own = data().honourScore, all = data().honourNeedScore;
        auto* bar = _page->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Bar)->pos(0, -246);
        bar->add<ProgressBar>("image/zhujiemian_jindutiao.png", Size{Bar.width - 4, Bar.height - 4})
            ->percent(all > 0 ? 100.f * float(own) / float(all) : 0)
            ->pos(Bar.width / 2, Bar.height / 2);
        bar->add<Label>("荣耀积分:" + std::to_string(own) + "/" + std::to_string(all), 18, COLOR_NEW_12)
            ->outline({20, 30, 38, 255})
            ->pos(Bar.width / 2, Bar.height / 2);
    }
    void onRuleClick() {
        the<ModuleManager>().open(
            CopyRuleData{.title = L("gold_battle_rule_baomingbiaoti"), .rule = L("gold_battle_rule_baomingneirong")});
    }

    Ref<Node> _page; // nothing before the first answer
    // These three are parts of _page and are replaced along with it.
    Ref<Label> _count;
    Ref<RichText> _item;
    Ref<Button> _button;
    bool _asked = false; // to be signed up
};

} // namespace
ZK_MODULE(GoldBattleModule)
} // namespace zk
