/*
 * Shows the temple floors around the player's ascension step, the details of the one that fits
 * him, and the way into it. doLoad builds the page anew, picks _floor and asks how its bosses
 * stand; onStates then fills in the mark on the row and the time of return. A tap on the button
 * runs through the refusals and the gold check to askPrice. If a boss is up, its life is requested
 * first and onLife puts the question, otherwise the question comes at once. Either way a YES leads
 * to enter.
 */
#include "base/Format.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/Boss.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/activity/BossTexts.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Boss.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "tables/Boss.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

using namespace Palette;

constexpr int TempleFloor = 2, Shown = 6, TooTired = 200;
constexpr std::string_view Question = "fly_temple_enter_copy", DailyHour = "11:00";
constexpr Size Side{316, 560}, Row{300, 74}, Details{728, 560};
constexpr Color Edge{20, 30, 38, 255};

// The temple, a floor for each band of ascension steps. The player goes to the one that fits him.
class FlyTemplePage : public BasePage {
public:
    using BasePage::BasePage;

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&FlyTemplePage::onStates, isRegister);
        registerCmd(&FlyTemplePage::onLife, isRegister);
    }

    void doLoad(const Data&) override {
        // Everything is built again on each load. _state has to be cleared with the old nodes,
        // because addFloor sets it only for a row marked as the player's own.
        _root->removeChildren();
        _state = nullptr;
        _isUp = false;
        std::vector<Floor> floors = floorsOfTemple();
        if (floors.empty()) return;
        int own = floorFor(floors, step()), count = int(floors.size());
        _floor = floors[std::size_t(own)];
        auto* side = _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Side)->pos(-372, 0);
        side->add<Sprite9>("image/zhanchang_biaotou.png", Size{240, 38})->pos(Side.width / 2, Side.height - 28);
        side->add<Sprite>("word/shendian_zi_dangqianjieshu.png")->pos(Side.width / 2, Side.height - 28);
        // Keeps two rows above the player's floor where it can, without running past either end.
        // With 10 floors and own 5 it shows 3 to 8; with own 9 the start is held at 4, so 4 to 9
        // show. With fewer than six floors it starts at 0.
        int first = std::clamp(own - (Shown - 1) / 2, 0, std::max(0, count - Shown));
        // floorFor still answers 0 for him, so the details show the first floor, but no row is
        // marked and _state stays null.
        bool isBelow = step() < floors.front().from; // he has none yet
        float y = Side.height - 96;
        for (int i = first; i < std::min(count, first + Shown); ++i, y -= Row.height + 6)
            addFloor(side, floors[std::size_t(i)], i == own && !isBelow, y);
        addDetails();
        // Without a step the button is grey too, so the state isn't asked for.
        if (step() > 0) request(CGGetThirdBossInfoReq{{_floor.sceneId}});
    }

private:
    struct Floor {
        std::string name{};
        int sceneId = 0, from = 0, to = 0; // ascension steps
        Price price{};
        std::vector<Reward> rewards{};
    };

    static int step() { return int(the<RoleManager>().getHumanData()->getFlyStep()); }

    // A scene without a copy entry still makes a floor, only with no name and no rewards. The
    // order by first step matters: the search in floorFor, the window of rows and the test against
    // floors.front() all rely on it.
    static std::vector<Floor> floorsOfTemple() {
        std::vector<Floor> floors;
        for (const auto& [key, row] : require<BossSceneConfig>()) {
            if (row.InterService != TempleFloor) continue;
            Floor floor{.sceneId = int(key.number), .from = row.level, .to = row.maxLevel, .price = row.costMoney};
            if (const CopyConfig* copy = the<CopyManager>().getCopyCfg(floor.sceneId))
                floor.name = copy->name, floor.rewards = copy->rewardDescList;
            floors.push_back(std::move(floor));
        }
        std::ranges::sort(floors, {}, [](const Floor& floor) { return std::pair(floor.from, floor.sceneId); });
        return floors;
    }

    // The one that holds his step; between two floors and above them all the one below him.
    static int floorFor(const std::vector<Floor>& floors, int step) {
        auto own =
            std::ranges::find_if(floors, [step](const Floor& floor) { return floor.from <= step && step <= floor.to; });
        if (own != floors.end()) return int(own - floors.begin());
        auto reached = std::ranges::count_if(floors, [step](const Floor& floor) { return floor.from <= step; });
        return std::max(0, int(reached) - 1);
    }

    void addFloor(Node* side, const Floor& floor, bool isOwn, float y) {
        auto* row = side->add<Sprite9>(
            isOwn ? "#common2plist/cm_but_lan_pressed.png" : "#common2plist/cm_but_lan_normal.png", Row);
        row->pos(Side.width / 2, y);
        row->add<Label>(floor.name, 20, isOwn ? COLOR_NEW_5 : COLOR_NEW_6)->anchor(0, .5f)->pos(18, Row.height / 2);
        if (isOwn) _state = row->add<Sprite>()->pos(Row.width - 50, Row.height / 2);
    }

    void addDetails() {
        auto* details = _root->add<Node>()->pos(166, 0);
        details->add<Sprite9>("image/duanzao_ditu.png", Details);
        const PlayerRecord& player = *the<RoleManager>().getHumanData();
        addWords(details, L("copy_new_bossjifen") + format("%s", player.getBossScore()), COLOR_NEW_12, {-340, 248});
        addWords(details, L("copy_new_pilaodu") + format("%s", player.getFatigueValue()), COLOR_NEW_12, {-120, 248});
        addWords(details, L("copy_new_dichukuafu"), COLOR_NEW_14, {80, 248});
        CopyHall::addScene(details, "image/feishengshendian_changjing.png", {680, 250})->pos(0, 100);
        details->add<Label>(L("copy_new_shendianshuoming"), 20, COLOR_Q_9)
            ->outline(Edge)
            ->anchor(0, .5f)
            ->pos(-340, -46);
        details->add<RichText>(L("copy_new_shendianshuoming1"), 18, COLOR_NEW_12)
            ->wrap(360)
            ->anchor(0, 1)
            ->pos(-340, -64);
        details->add<Sprite>("word/feisheng_zi_jipingjiangli.png")->pos(200, -46);
        details->add<RewardRow>(RewardRowOptions{.scale = .8f, .mostWidth = 300})->show(_floor.rewards)->pos(200, -104);
        _timeBack = details->add<Sprite9>("image/duanzao_shuzidi.png", Size{230, 34})->pos(200, -164);
        _time = _timeBack->add<Label>("", 18, COLOR_NEW_14)->pos(115, 17);
        addPrice(details);
        // Any step at all makes the button live. Whether the step is enough for this floor is
        // tested on the tap, where a tip can tell him.
        bool canEnter = step() >= 1;
        details->add<Button>(UIUtil::YELLOW_FLOWER)
            ->face("word/shendian_zi_jinrushendian.png")
            ->grey(!canEnter)
            ->touchable(canEnter)
            ->size(170, 58)
            ->pos(255, -235)
            ->onTap({this, &FlyTemplePage::onEnterCopy});
        // Until the server answers, the time is hidden and the own row shows its boss as fallen.
        showState("");
    }
    static void addWords(Node* to, const std::string& text, Color color, Point at) {
        to->add<Label>(text, 18, color)->outline(Edge)->anchor(0, .5f)->pos(at);
    }
    // Laid out from the right: the amount ends at 155, and the coin and the opening bracket move
    // left by its width. For an amount 40 wide the coin sits at 98 and the bracket at 78.
    void addPrice(Node* details) {
        bool isGold = _floor.price.currency == RoleProp::gold;
        auto* amount = details->add<Label>(format("%s)", _floor.price.amount), 20, COLOR_NEW_12);
        amount->anchor(1, .5f)->pos(155, -235);
        details->add<Sprite>(isGold ? "#common2plist/icon_yuanbao.png" : "#common2plist/icon_bangdingyuanbao.png")
            ->size(28, 28)
            ->pos(138 - amount->width(), -235);
        details->add<Label>("(", 20, COLOR_NEW_12)->pos(118 - amount->width(), -235);
    }

    // ---- how its boss stands

    void showState(const std::string& time) {
        // Reads _isUp, so that has to be set before the call. The row's mark is left out when no
        // floor is the player's own.
        if (_state) _state->picture(_isUp ? "word/shendian_yishuaxin.png" : "word/shendian_zi_yijisha.png");
        _timeBack->visible(!time.empty());
        _time->text(time);
    }

    // A single 0 in the list wins wherever it stands: {120, 0} counts as up. Without one the first
    // entry decides, so a first value of -1 shows the fixed hour and 300 shows the time left. An
    // answer that comes before the details are built is dropped.
    void onStates(const GCGetThirdBossInfoRsp& answer) {
        if (answer.bossList.empty() || !_timeBack) return;
        // Any boss that is up makes the floor worth a visit.
        int state = answer.bossList.begin()->second;
        for (const auto& [id, seconds] : answer.bossList)
            if (seconds == 0) state = 0;
        _isUp = state == 0;
        showState(state == 0 ? "" : state < 0 ? BossTexts::backAt(DailyHour) : BossTexts::backIn(state));
    }

    // ---- the way there

    void onEnterCopy(Button*) {
        // The first refusal that fits is the only tip he sees. These tests need just local data,
        // so they come before the gold check, and that one goes on only with a YES.
        auto& tips = the<TipsWordManager>();
        if (the<RoleManager>().getSceneId() == _floor.sceneId) return tips.showKey("copy_tips_yizaigaichangjing");
        if (step() < _floor.from) return tips.showKey("copy_tips_feishegndengjibuzu");
        if (the<RoleManager>().getHumanData()->getFatigueValue() >= TooTired)
            return tips.showKey("copy_tips_pilaodudiyujinru");
        GameUtil::checkGoldEnough(
            {.needGoldCount = _floor.price.amount, .useBind = 1, .finishHandler = {this, [this](AlertMode answer) {
                                                                                       if (answer == AlertMode::YES)
                                                                                           askPrice();
                                                                                   }}});
    }

    // The bound gold has to cover the whole price; having exactly the price is enough. It only
    // chooses the wording of the question here.
    bool paysBound() const { return the<RoleManager>().getHumanData()->getBindGold() >= _floor.price.amount; }

    void askPrice() {
        // With a boss up the question names its life, so it waits for the answer in onLife.
        if (_isUp) return request(CGGetThirdBossSceneReq{_floor.sceneId});
        ask(L(paysBound() ? "copy_new_jinrushendian1" : "copy_new_jinrushendian3", _floor.price.amount));
    }

    void onLife(const GCGetThirdBossSceneRsp& answer) {
        if (!_timeBack) return;
        double life = 0;
        // The boss with the most life left speaks for the floor: rates of 0.25 and 0.6 give 60%.
        // Rates above 1 are held at 100%, and a list without a living boss gives 0.
        for (const auto& [id, rate] : answer.monsterHpMap) life = std::max(life, rate);
        std::string percent = life > 0 ? format("%s%%", int(std::lround(std::min(1., life) * 100))) : "0";
        ask(L(paysBound() ? "copy_new_jinrushendian2" : "copy_new_jinrushendian4", _floor.price.amount, percent));
    }

    void ask(const std::string& question) {
        the<AlertManager>().showAlert(
            {.alertType = Question, .content = question, .finishHandler = {this, [this](AlertMode answer) {
                                                                               if (answer == AlertMode::YES) enter();
                                                                           }}});
    }
    // The event is sent while _floor is still there to read; closing the hall comes last, with
    // nothing of the page used after it.
    void enter() {
        the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, EnterWorldEvent{.worldId = _floor.sceneId});
        the<ModuleManager>().close(CopyHall2Data::key);
    }

    // A copy, as the list it was taken from ends with doLoad.
    Floor _floor;
    bool _isUp = false;
    Sprite* _state = nullptr;
    // Null until addDetails has run, which the two answer handlers use to tell whether there is
    // anything to fill.
    Sprite9* _timeBack = nullptr;
    Label* _time = nullptr;
};

} // namespace

ZK_PAGE(FlyTemplePage)

} // namespace zk
