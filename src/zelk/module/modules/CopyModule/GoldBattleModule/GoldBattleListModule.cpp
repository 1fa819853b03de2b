/*
 * Draws the last sixteen as a knockout tree and lets the player open a match to look at it or bet
 * on it. doLoad asks for fresh data, draws the board from what GoldBattleManager already holds and
 * puts up the waiting layer; onDataRsp then redraws the tree, restarts the countdown and takes the
 * layer away. An update notice merely asks for the data again, so changes reach the screen through
 * that same answer. The tree is rebuilt whole from a temporary GoldBattleBracket, while a bet just
 * placed is painted directly onto its match until the next redraw.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Clip.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "events/Module.h"
#include "loaddata/Battle.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/Countdown.h"
#include "module/common/UIUtilWidgets.h"
#include "module/modules/CopyModule/GoldBattleModule/GoldBattleBracket.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "tables/Battle.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr Size Board{1000, 596}, Plate{142, 46};
constexpr Point BoardAt{0, 10}, BracketAt{0, 12}; // above the bar of the barrage
constexpr float PlateAside = 70, Radius = 37.5f;
constexpr std::string_view WEN_HAO_IMAGE = "word/kuafuzhenba_wenhao.png";
constexpr std::string_view BetPlaced = "word/kuafuyuanbaozhengba_zi_yixiazhu.png";
constexpr std::string_view GreenButton = "image/cm_but_lvshexiaolv_normal.png";
constexpr std::string_view YellowButton = "image/cm_but_qianhuangxiao_norm.png";
// Indexed by slot, as in a binary heap: slot 1 is the winner, and slots 2i and 2i + 1 lead into
// slot i. So 8 and 9 at the left edge meet in 4, 4 and 5 in 2, and 2 and 3 in 1. Entry 0 is there
// to keep the numbering and isn't drawn. Moving a point moves the lines that start or end there
// too.
constexpr Point PosList[] = {
    {0, 0},      {0, -47},   {-120, -47},  {120, -47},   {-200, 68},  {-200, -162}, {200, 68},    {200, -162},
    {-250, 123}, {-250, 13}, {-250, -107}, {-250, -222}, {250, 123},  {250, 13},    {250, -107},  {250, -222},
    {-280, 150}, {-280, 95}, {-280, 40},   {-280, -20},  {-280, -80}, {-280, -140}, {-280, -195}, {-280, -250},
    {280, 150},  {280, 95},  {280, 40},    {280, -20},   {280, -80},  {280, -140},  {280, -195},  {280, -250}};

// The last sixteen of the player's war zone on their way to the final. One can bet on each match before it.
class GoldBattleListModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&GoldBattleListModule::onDataRsp, isRegister);
        registerCmd(&GoldBattleListModule::onUpdateNotify, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &GoldBattleListModule::onClose});
        battle().reqBattleData();
        createBoard();
        // A first picture from the data at hand, which may be old or empty; onDataRsp draws it
        // again.
        updateBattleList();
        setWaiting(true);
        updateBarrage();
    }
    void doUnLoad(const Data& loadData) override {
        // The module may be closed before the answer comes, and then nobody else here would take
        // the waiting layer away.
        setWaiting(false);
        the<ModuleManager>().close("Barrage");
        UIModule::doUnLoad(loadData);
    }

private:
    static GoldBattleManager& battle() { return the<GoldBattleManager>(); }
    static const GoldBattleData& data() { return battle().getBattleData(); }
    // Empty while the player's battle id has no zone in the table. The label made in createBoard
    // may therefore lack the name at first, which is why onDataRsp sets its text again.
    static std::string zoneName() {
        const CrossPvpBattleConfig* zone = battle().getBattleListConfig(data().battleInfo.battleId);
        return zone ? zone->battleName : "";
    }
    static void setWaiting(bool to) {
        constexpr double Longest = 8;
        // Opening and closing carry the same name, so that they speak of the same wait.
        the<EventManager>().dispatchEvent(to ? EventName::OPEN_WAITING_LAYRE : EventName::CLOSE_WAITING_LAYER,
                                          WaitingLayerEvent{"gold_battle_list_module", Longest});
    }

    void createBoard() {
        auto* board = _root->add<Node>()->pos(BoardAt);
        board->add<Sprite9>("image/jingjichang_di.png", Board)->onTap({this, [](Node*) {}}); // a tap beside it closes
        board->add<Sprite>("word/kuafuzhenba_zi_shiliuqiang.png")->pos(0, 268);
        _zone = board->add<Label>(L("gold_battle_suoshuzhanqu") + zoneName(), 20, COLOR_Q_9);
        _zone->pos(0, 228);
        _bracket = board->add<Node>()->pos(BracketAt);
        _time = board->add<Countdown>(18, COLOR_NEW_10);
        _time->pos(0, -276);
        board->add<Button>(UIUtil::HELP)->name("rule")->pos(424, 262)->onTap({this, &GoldBattleListModule::onRule});
        board->add<Button>(UIUtil::CLOSE)->pos(492, 288)->onTap({this, &GoldBattleListModule::onClose});
        // Hidden until the first answer tells the phase; onDataRsp shows it outside the fights.
        _back = board->add<Button>(UIUtil::BLUE, L("gold_battle_chakanzhanqu"), 18)->size(118, 42)->pos(-418, 262);
        _back->visible(false)->onTap({this, &GoldBattleListModule::onBack});
    }

    // ---- the bracket

    void updateBattleList() {
        // Lives as long as this call. Whatever a tap needs later has to be copied out of it, as
        // addButton and addPortrait do with their slot.
        GoldBattleBracket bracket(battle());
        _bracket->removeChildren();
        // Added before the plates, buttons and portraits, so that these come to lie over the
        // lines.
        auto* lines = _bracket->add<Drawing>();
        for (int lit : {0, 1}) // these above the others
            for (std::size_t i = 2; i < GoldBattleBracket::Slots; ++i) {
                if (bracket.zoneList[i].isLit != bool(lit)) continue;
                Point from = PosList[i], to = PosList[i / 2];
                // An elbow, first sideways and then up or down to the parent. Slot 8 at (-250,
                // 123) runs to (-200, 123) and from there to slot 4 at (-200, 68).
                lines->line({from, {to.x, from.y}, to}, lit ? 2 : 1,
                            lit ? Color{0, 255, 0, 255} : Color{128, 128, 128, 255});
            }
        for (int i = 1; i < GoldBattleBracket::Slots; ++i) addHumanItem(i, bracket.zoneList[std::size_t(i)]);
    }
    // Chooses the look of a slot by its place in the tree: the players at the outer edge get a
    // plate with their level, the matches from slot 4 on a small button, and slots 1 to 3 a
    // portrait with a name plate. The outer plates move 70 away from the middle, so a player's
    // slot at (-280, 150) has its plate at (-350, 150) and the line ends at its side.
    void addHumanItem(int index, const GoldBattleSlot& slot) {
        Point at = PosList[index];
        if (index >= GoldBattleBracket::FirstPlayer)
            return addPlate({at.x + (at.x < 0 ? -PlateAside : PlateAside), at.y}, slot, true);
        if (index >= 4) return addButton(index, slot);
        addPortrait(index, slot);
        if (index == 1) {
            _bracket->add<Sprite>("word/kuafuzhenba_zi_guanjun.png")->pos(at.x, at.y + 68);
            addPlate({at.x, at.y - 72}, slot, false);
        } else {
            addPlate({at.x, at.y + 58}, slot, false);
        }
    }
    void addPlate(Point at, const GoldBattleSlot& slot, bool withLevel) {
        const GoldBattlePlayer* player = slot.data ? &*slot.data : nullptr;
        std::string name =
            player ? GameUtil::getServerAndName(player->playerId, player->roleName) : L("gold_battle_xuweiyidai");
        Size size = withLevel ? Plate : Size{120, 24};
        auto* plate = _bracket->add<Sprite9>("image/kuafuzhenba_tanmudi.png", size)->pos(at);
        auto* label = plate->add<Label>(GameUtil::getStringByWidth(name, size.width - 6, 16), 16,
                                        slot.isLit ? COLOR_NEW_10 : COLOR_NEW_12);
        label->pos(size.width / 2, withLevel ? 13 : size.height / 2);
        if (withLevel)
            plate->add<Label>(L("PetBasePanel_lvl") + (player ? std::to_string(player->level) : "???"), 16, COLOR_9)
                ->pos(size.width / 2, 33);
    }
    void addButton(int index, const GoldBattleSlot& slot) {
        bool fights = data().battleInfo.state == GoldBattlePhase::Fight, isBet = slot.guessInfo.has_value();
        // A match is for looking at when it offers its information, and also when it offers a
        // guess but the fights are already on. It then shows a magnifying glass without a text; in
        // the other cases the betting button appears, green if there is a bet and the slot is
        // open, else yellow.
        bool looks = slot.action == GoldBattleSlot::ShowInfo || (slot.action == GoldBattleSlot::ShowGuess && fights);
        std::string_view glass = isBet ? "image/cm_but_fangdajinglv_normal.png" : "image/cm_but_fangdajing_normal.png";
        std::string_view picture = looks                                          ? glass
                                   : isBet && slot.action != GoldBattleSlot::None ? GreenButton
                                                                                  : YellowButton;
        auto* button = _bracket->add<Button>(picture, looks ? "" : L("gold_battle_xiazhu"), 16);
        // A slot without an action stays visible but grey and deaf to taps, so the tree keeps its
        // shape.
        bool isOpen = slot.action != GoldBattleSlot::None;
        // showBet finds the button again by this name; both have to build it alike.
        button->pos(PosList[index])->tag(index)->name("match" + std::to_string(index));
        button->grey(!isOpen)->touchable(isOpen);
        // The slot is captured by value, since the bracket it belongs to is gone by the time of
        // the tap.
        button->onTap({this, [this, index, slot](Button*) { onShowInfoClick(index, slot); }});
    }
    void addPortrait(int index, const GoldBattleSlot& slot) {
        // Indexed by slot like PosList; the empty first entry is never used, as portraits are made
        // for slots 1 to 3.
        constexpr std::string_view Frames[] = {"", "image/kuafuzhenba_touxiangkuang1.png",
                                               "image/kuafuzhenba_touxiangkuang3.png",
                                               "image/kuafuzhenba_touxiangkuang2.png"};
        // The question mark stays unless something better is known: a player's head comes first,
        // then, while bets are taken, the word for a bet placed or to be placed.
        std::string picture(WEN_HAO_IMAGE);
        if (slot.data) picture = UIUtil::getPlayerHead(slot.data->playerId, false, slot.data->career);
        else if (slot.action == GoldBattleSlot::ShowGuess && data().battleInfo.state == GoldBattlePhase::Prepare)
            picture = slot.guessInfo ? BetPlaced : "word/kuafuyuanbaozhengba_zi_xiazhu.png";
        auto* button = _bracket->add<Button>(Frames[index])->pos(PosList[index]);
        button->tag(index)->name("match" + std::to_string(index))->touchable(slot.action != GoldBattleSlot::None);
        // A node of its own, so that showPortrait can change the picture and leave the frame, its
        // name and its tap handler alone.
        _portraits[index] = button->add<Node>()->pos(button->width() / 2, button->height() / 2)->z(-1);
        showPortrait(index, picture);
        button->onTap({this, [this, index, slot](Button*) { onShowInfoClick(index, slot); }});
    }
    void showPortrait(int index, std::string_view picture) {
        Node* at = _portraits[index].get();
        at->removeChildren();
        at->add<Drawing>()->circle({}, index == 1 ? 44 : 33, Color{24, 52, 66, 255}); // over the lines
        // The path decides the shape: pictures of words are shown as they are, heads are cut
        // round. A head of radius 37.5 becomes 45 for slot 1 and about 32 for slots 2 and 3, close
        // to the discs of 44 and 33 behind them.
        if (picture.starts_with("word/")) at->add<Sprite>(picture);
        else at->add<RoundPicture>(picture, Radius)->scale(index == 1 ? 1.2f : .85f);
    }

    // Gathers what the guess window needs. Phase, time and bets are read at the moment of the tap,
    // but the action and the fights come from the slot as it was last drawn.
    void onShowInfoClick(int index, const GoldBattleSlot& slot) {
        const GoldBattleInfo& info = data().battleInfo;
        int round = GoldBattleBracket::indexToRound(data().round16, index);
        GoldBattleGuessData guess{.isOver = slot.action == GoldBattleSlot::ShowInfo,
                                  .state = info.state,
                                  .time = int(battle().getPhaseTime()),
                                  .round = round,
                                  .battleId = info.battleId,
                                  .zoneName = zoneName(),
                                  .fightList = slot.fightList};
        // Bets are kept by round. Without one for this round, guessId and selectIndex keep their
        // defaults.
        if (auto bet = data().betList.find(round); bet != data().betList.end())
            guess.guessId = bet->second.playerId, guess.selectIndex = bet->second.betType;
        // A finished match gets no callback, so nothing can mark a bet on it.
        if (!guess.isOver) guess.onGuessFunc = {this, [this, index] { showBet(index); }};
        the<ModuleManager>().open(guess);
    }
    void showBet(int index) { // before the server has taken it
        // Slots 1 to 3 have a portrait and the others a button, the same border as in
        // addHumanItem. The next updateBattleList replaces either mark with what the data says.
        if (index < 4) return showPortrait(index, BetPlaced);
        if (auto* button = _bracket->child<Button>("match" + std::to_string(index))) button->images({GreenButton});
    }

    // ---- time

    // Seconds from the end of this phase until the sixteen are known; 0 once they are.
    double roundTime() const {
        const GoldBattleInfo& info = data().battleInfo;
        int now = battle().getBattleRound(), fight = rowOrNone<GoldBattleConfig>().time;
        if (now < 1 || now >= data().round16 || info.state == GoldBattlePhase::Over) return 0;
        double time = 0;
        // Adds up the whole rounds from the current one to the last before the sixteen, then takes
        // off what is over or is counted by the phase's own clock. With round16 at 6, the current
        // round 3, and say 60 to get ready and 120 to fight, the sum is 3 * 180 = 540. In
        // preparation 60 come off and 480 remain; in the fight 180 come off and 360 remain.
        for (const auto& [round, cfg] : require<CrossPvpRoundConfig>())
            if (round.number >= info.round && round.number < data().round16) time += cfg.readyTime + fight;
        const CrossPvpRoundConfig* own = battle().getBattleRoundConfig(info.round);
        if (own) time -= own->readyTime + (info.state == GoldBattlePhase::Fight ? fight : 0);
        // The test above uses getBattleRound and the sum info.round; should they differ, the
        // subtraction could go below zero.
        return std::max(0., time);
    }
    void updateStartTime() {
        const GoldBattleInfo& info = data().battleInfo;
        bool fights = info.state == GoldBattlePhase::Fight, guesses = info.state == GoldBattlePhase::Prepare;
        double left = battle().getPhaseTime(), before = roundTime();
        auto show = [this](std::string_view key, double time) {
            _time->options({L(key), "", GameUtil::getTimerString})->lasts(time);
        };
        // The wait for the sixteen goes before the clocks of a single phase. As roundTime starts
        // at the end of this phase, what is left of the phase is added: 480 and 20 left give 500.
        if (before > 0 && (fights || guesses)) show("gold_battle_kaifangjingcai", before + left);
        else if (fights && info.round < battle().getMaxRound()) show("gold_battle_rule_zhandoudaojishi", left);
        else if (guesses) show("gold_battle_rule_jincaidaojishi", left);
        else if (info.state == GoldBattlePhase::Over) _time->halt();
    }

    // ---- what happens

    void updateBarrage() { // it flies while somebody fights or is about to
        auto& modules = the<ModuleManager>();
        if (!battle().isRoundOn()) modules.close("Barrage");
        else if (!modules.isOpen("Barrage")) modules.open("Barrage");
    }
    void onDataRsp(const GCCrossPVPGetDataRsp&) {
        updateBarrage();
        updateBattleList();
        updateStartTime();
        _zone->text(L("gold_battle_suoshuzhanqu") + zoneName());
        _back->visible(data().battleInfo.state != GoldBattlePhase::Fight);
        // Comes last, when the new tree, time and zone name are in place.
        setWaiting(false);
    }
    // The notice itself isn't drawn; the answer to this request goes through onDataRsp.
    void onUpdateNotify(const GCCrossPVPUpdateNotify&) { battle().reqBattleData(); }
    void onRule() {
        the<ModuleManager>().open(
            CopyRuleData{.title = L("gold_battle_rule_duizhanbiaoti"), .rule = L("gold_battle_rule_duizhanneirong")});
    }
    void onBack() {
        onClose();
        the<ModuleManager>().open("GoldBattle");
    }

    // The portrait nodes belong to the tree and are set anew whenever updateBattleList runs. Four
    // places let the slot number serve as index, with 0 unused.
    Ref<Node> _bracket, _portraits[4];
    Label* _zone = nullptr;
    Countdown* _time = nullptr;
    Button* _back = nullptr;
};

} // namespace
ZK_MODULE(GoldBattleListModule)
} // namespace zk
