/*
 * Shows a territory fight between two guilds and offers ways to its fronts, resources and
 * chariots. Score notices fill the life bars and guild rows, and a fallen totem leads to a
 * question about who holds it, whose answer sets how the player may revive. The button for leaving
 * the chariot shape lives on the main layer and the resource page in a page host, so unload
 * removes both itself. Camp 11 attacks, and the flags, monsters and keepers are chosen by that.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "core/Questions.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Battle.h"
#include "events/World.h"
#include "loaddata/Battle.h"
#include "loaddata/Copy.h"
#include "loaddata/CopyHall.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/PageHost.h"
#include "module/manager/AlertManager.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/CopyModule/ui/ScoreSteps.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Territory.h"
#include "state/battle/ChariotManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"

namespace zk {

ZK_ASKS(CGLigeanceTotemAffiliationReq)
ZK_ASKS(CGligeanceGangScoreReq)

namespace {

using namespace FightLook;

// The order matters: a front's value is its index in _fronts and its row on the panel, at y -28,
// -72 and -116. Fronts is their count and has to stay last.
enum Front { Enemy, Middle, Own, Fronts };
enum : int { AttackingCamp = 11, DefendingCamp = 12, TotemRevives = 3, AskedByPanel = 1 };
// A life rate below this counts as zero, which spares an exact comparison of doubles.
constexpr double Fallen = 0.000001; // the totem
constexpr int ResultTime = 10;

constexpr float Height = 286, FirstFront = -28, FrontStep = 44, HeadY = -148, FirstGuild = -176, GuildStep = 28;
constexpr float ButtonY = -258, NameX = 76, ScoreX = 204;
constexpr Size Bar{112, 18};
constexpr float BelowTop = 100, BelowCentre = 150; // the resources, and the way out of a chariot

// Two guilds fight for a territory: the flag of each, the totem between them, and their scores.
class GangBattleUI : public CopyInfoUI {
public:
    void unload() override {
        // The chariot button hangs on the main layer and not under this panel's root, so it would
        // outlive the panel if it were not removed here.
        showChariot(false);
        _pages.dispose();
        the<CopyManager>().setExitBtnState(false);
        CopyInfoUI::unload();
    }

protected:
    void initUI() override {
        addGround(Height)->onTouch([](const TouchEvent&) { return true; });
        addFront(Enemy, "copy_new_difang", "image/zhujiemian_jindutiao.png");
        addFront(Middle, "copy_new_zhong", "image/kuafu_lantiao.png");
        addFront(Own, "copy_new_wofang", "#common2plist/tongyong_jindutiao.png");
        word(_root.get(), L("copy_new_xianmeng"), {NameX, HeadY}, 18, Palette::COLOR_Q_9);
        word(_root.get(), L("towerdefensecopy_jifen"), {ScoreX, HeadY}, 18, Palette::COLOR_Q_9);
        // Row 0 at y -176 is for the player's own guild and row 1 at -204 for the rival; onScores
        // relies on this order.
        for (int i = 0; i < 2; ++i) {
            float y = FirstGuild - GuildStep * float(i);
            _guilds[i] = {word(_root.get(), "", {NameX, y}, 18), word(_root.get(), "", {ScoreX, y}, 18)};
        }
        addButton("copy_new_dujiagonglue", 56, [] { the<ModuleManager>().open("GangBattleStrategy"); });
        // The value sent here comes back in the answer's from field, by which onResources knows
        // that this panel asked.
        addButton("copy_new_gerenjifen", 158, [this] { request(CGLigeanceSelfResDataReq{AskedByPanel}); });
        help(_root.get(), {PanelWidth - 28, ButtonY},
             {this, [] {
                  the<ModuleManager>().open(
                      CopyRuleData{.title = L("rule_lingdizhan"), .rule = L("rule_lingdizhanneirong")});
              }});
        request(CGligeanceGangScoreReq{});
        // Returns early once the strategy page has been shown, so whatever every opening needs
        // must be placed above this line. The flag is cleared below, after the page opens.
        if (!the<CopyManager>().isGangBattleFirstShowStrategy()) return;
        the<ModuleManager>().open("GangBattleStrategy");
        the<CopyManager>().setGangBattleFirstShowStrategy(false);
    }
    void doLoad(const Data&) override {
        the<CopyManager>().setExitBtnState(true);
        // Asks who holds the totem at once, since the revive state would otherwise wait until the
        // totem falls.
        request(CGLigeanceTotemAffiliationReq{});
        // The shape event tells of changes alone, so a player who is a chariot already needs his
        // button from here.
        showChariot(the<ChariotManager>().isChariot());
    }
    void registerAll(bool isRegister) override {
        registerCmd(&GangBattleUI::onScores, isRegister);
        registerCmd(&GangBattleUI::onTotem, isRegister);
        registerCmd(&GangBattleUI::onResources, isRegister);
        registerCmd(&GangBattleUI::onResult, isRegister);
        addEvent(EventName::HERO_CHANGE_STATE, &GangBattleUI::onShape, isRegister);
    }

private:
    struct Guild {
        Label *name = nullptr, *score = nullptr;
    };
    struct Life {
        ProgressBar* bar = nullptr;
        Label* text = nullptr;
    };

    static const LigeanceConfig& cfg() { return rowOrNone<LigeanceConfig>(); }
    static bool attacks() { return the<RoleManager>().getCamp() == AttackingCamp; }

    void addFront(Front front, std::string_view name, std::string_view bar) {
        constexpr float X = 54;
        float y = FirstFront - FrontStep * float(front);
        word(_root.get(), L(name), {X / 2, y}, 18, Palette::COLOR_Q_9);
        _root->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Bar)->anchor(0, .5f)->pos(X, y);
        Life& life = _fronts[std::size_t(front)];
        // The bar is 4 smaller than its ground in both directions and starts 2 further right,
        // which leaves an even rim.
        life.bar = _root->add<ProgressBar>(bar, Size{Bar.width - 4, Bar.height - 4});
        life.bar->anchor(0, .5f)->pos(X + 2, y);
        life.text = word(_root.get(), "100%", {X + Bar.width / 2, y});
        life.bar->percent(100);
        _root->add<Button>(UIUtil::YELLOW, L("needday_qianwang"), 18)
            ->size(72, 36)
            ->pos(PanelWidth - 46, y)
            ->onTap({this, [this, front] { fightAt(placeOf(front)); }});
    }
    template <class Call> void addButton(std::string_view text, float x, Call onTap) {
        _root->add<Button>(UIUtil::BLUE, L(text), 18)->size(96, 36)->pos(x, ButtonY)->onTap({this, onTap});
    }

    // ---- how it stands

    void showLife(Front front, double rate) {
        const Life& life = _fronts[std::size_t(front)];
        // Rates outside 0 to 1 are cut: 1.2 shows as 100 percent and -.1 as 0.
        double percent = 100 * std::clamp(rate, 0., 1.);
        life.bar->percent(float(percent));
        life.text->text(FightLook::percent(percent));
    }
    void showGuild(const Guild& row, const TerritoryScore& guild) {
        row.name->text(GameUtil::getStringByWidth(guild.gangName, 130, 18));
        row.score->text(GameUtil::getNumShow(double(guild.gangScore)));
    }
    void onScores(const GCLigeanceGangScoreNotify& scores) {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        showLife(Middle, scores.totemHpRate);
        // The map is keyed by guild id. The player's own guild goes to the Own bar and row 0, a
        // different id to the Enemy bar and row 1.
        for (const auto& [id, guild] : scores.gangScoreMap) {
            bool isOwn = human && id == human->getGangId();
            showLife(isOwn ? Own : Enemy, guild.hpRate);
            showGuild(_guilds[isOwn ? 0 : 1], guild);
        }
        // The totem may have changed hands when its life is gone. The answer lands in onTotem,
        // which sets the revive state anew.
        if (scores.totemHpRate < Fallen) request(CGLigeanceTotemAffiliationReq{});
    }
    // The dead revive at the totem while their side holds it.
    void onTotem(const GCLigeanceTotemAffiliationRsp& totem) {
        int camp = the<RoleManager>().getCamp();
        // Camp and holder have to agree: camp 11 with the attackers holding gives 3, camp 11 with
        // the defenders holding gives 0. A player in neither camp gets 0 too.
        bool isOwn = (camp == AttackingCamp && totem.affiliate == TerritorySide::Attackers) ||
                     (camp == DefendingCamp && totem.affiliate == TerritorySide::Defenders);
        the<CopyManager>().setReliveState(isOwn ? TotemRevives : 0);
    }

    // ---- ways

    MapPos placeOf(Front front) const {
        if (front == Middle) return cfg().centerPosition;
        // The comparison covers all four cases. An attacker's own flag and a defender's enemy flag
        // are both the attack flag (true == true, false == false); the other two pairs differ and
        // give the defend flag.
        return attacks() == (front == Own) ? cfg().attackFlagPosition : cfg().defendFlagPosition;
    }

    // ---- what he has gathered

    void onResources(const GCLigeanceSelfResDataRsp& own) {
        constexpr std::string_view Page = "GangBattleResPage";
        // Answers that something else asked for are left alone, and a page that is already open is
        // not built a second time.
        if (own.from != AskedByPanel || _pages.find(Page)) return;
        // Works out from the award rows which score comes next and what it brings.
        OwnScore next = ownScore(own.score, rowsOf<LigeanceLeveAwardsConfig>());
        _pages.show(Page, _root.get(),
                    GangBattleResData{.res = own.res,
                                      .score = own.score,
                                      .nextScore = next.nextScore,
                                      .rewardItems = next.itemList,
                                      .getResFunc = {this, &GangBattleUI::goToResources},
                                      .exchangeFunc = {this, &GangBattleUI::goToChariots},
                                      .closeFunc = {this, &GangBattleUI::closeResources}});
        if (auto* page = _pages.current()) page->pos(the<Scene>().size().width / 2, -BelowTop);
    }
    void closeResources() { _pages.dispose(); }
    void goToResources() {
        fightAt(attacks() ? cfg().attackMonsterPosition : cfg().defendMonsterPosition);
        closeResources();
    }
    void goToChariots() {
        ObjId keeper = attacks() ? "1601_NPC_1" : "1601_NPC_2";
        // Walks to the keeper of the player's own side and passes the same id as the selection.
        walkHere({.toObjId = keeper, .selectData = {.selectObjId = keeper}});
        closeResources();
    }

    // ---- as a chariot

    void onShape(bool onFoot) { showChariot(!onFoot); }
    // Can be called repeatedly with the same value. A set _cancel means that the button is there,
    // so a second true adds nothing and a second false finds nothing to remove.
    void showChariot(bool isChariot) {
        if (!isChariot && _cancel) std::exchange(_cancel, nullptr)->remove();
        if (!isChariot || _cancel) return;
        _cancel = the<LayerManager>()
                      .getLayer(LAYER::MAIN_LAYER)
                      ->add<Button>("#main2plist/cm_but_jineng_normal.png")
                      ->face("#main2plist/icon_skill_105.png")
                      ->name("chariot")
                      ->onTap({this, &GangBattleUI::askToWalk});
        _cancel->pos(the<Scene>().centre() - Point{0, BelowCentre})->pin(.5f, .5f);
    }
    // A yes only sends the request. The button stays until the shape event says that the player is
    // on foot again.
    void askToWalk() {
        the<AlertManager>().showAlert({.alertType = "gang_battle_change_to_role",
                                       .content = L("copy_new_querenquxiaobianshen"),
                                       .finishHandler = {this,
                                                         [this](AlertMode answer) {
                                                             if (answer == AlertMode::YES)
                                                                 request(CGCancelChariotReq{});
                                                         }},
                                       .yesLabel = L("common_ok"),
                                       .noLabel = L("common_cancel"),
                                       .size = {440, 240}});
    }

    void onResult(const GCLigeanceResultNotify& result) {
        // The territory may have no row, in which case the room name consists of its numbered part
        // alone.
        const LigeanceWelfareConfig* city = require<LigeanceWelfareConfig>().find(result.ligeance);
        the<ModuleManager>().open(
            CopyOverData{.funcName = "createPanel8",
                         .stateName = "word/fubentongguan_zi_huodongjieshu.png",
                         .rightClick = CopyOverData::Click{.img = "word/fubentongguan_zi_queding.png"},
                         .leftTime = ResultTime,
                         .closeFunc = {this, [] { the<CopyManager>().leave(); }}, // unless he is out already
                         .itemList = result.awards,
                         .score = clampTo<int>(result.myScore),
                         .roomName = (city ? city->name1 : "") + L("copy_new_dijicheng", result.ligeance)});
    }

    std::array<Life, Fronts> _fronts;
    Guild _guilds[2]; // his own and its rival
    PageHost _pages;
    Ref<Button> _cancel;
};

} // namespace
ZK_CLASS(GangBattleUI)
} // namespace zk
