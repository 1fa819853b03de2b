/*
 * Runs the main screen of a siege, with _look supplying the texts, pictures and popup names in
 * which the local and cross-server kinds differ. doLoad() builds the stage, rewards, buttons and
 * city panels; refresh() later brings them in line with standing(). State changes of this siege, a
 * new day and a reconnect go through askAgain(), which counts the repeat so that refresh() can
 * keep the city the player picked. What a tap on a city's reward does depends on the Way that
 * setReward() stored. The city list needs a record for each panel before doLoad() runs.
 */
#include "module/modules/CopyModule/LocalBattle/SiegeScreen.h"

#include "base/Numbers.h"
#include "core/Date.h"
#include "core/Language.h"
#include "core/Notices.h"
#include "core/RedPointManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Day.h"
#include "events/Main.h"
#include "events/Net.h"
#include "events/World.h"
#include "loaddata/Battle.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/common/window/TitleInMiddle.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameEnum.h"
#include "state/battle/SiegeCities.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{1120, 660}, Panel{330, 130}, Rewards{730, 104};
// Positions count from the middle of the window. Panels are 130 high and 139 apart, which leaves a
// gap of 9.
constexpr float LeftX = -173, CitiesX = 373, Top = 274, CityStep = 139, RewardsY = -130, ButtonsY = -232;
constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png",
                           Card = "#common2plist/tongyong_wenzidikuang.png";

} // namespace

// Puts the siege's own prefix before the key. Texts that both sieges share are fetched with L()
// directly.
std::string SiegeScreen::text(std::string_view key) const { return L(std::string(_look.texts) + std::string(key)); }
// The body is in this source file, so a call from another one would have nothing to instantiate.
template <class... Args> void SiegeScreen::tell(std::string_view key, const Args&... args) const {
    tellKey(std::string(_look.texts) + std::string(key), args...);
}
void SiegeScreen::open(std::string_view popup) const {
    the<ModuleManager>().open(std::string(_look.screens) + std::string(popup));
}

void SiegeScreen::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&SiegeScreen::onState, isRegister);
    addEvent(EventName::NEW_DAY, &SiegeScreen::askAgain, isRegister); // with prizes of its own
    addEvent(EventName::NET_RECONNECT_SUCCESS, &SiegeScreen::askAgain, isRegister);
}

void SiegeScreen::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    // Choices and counts from an earlier opening are dropped, so the first refresh() picks a city
    // by itself.
    _curIndex = 1;
    _hasChosen = false, _repeatedAnswers = 0;
    the<UIManager>().addUIShowEffect(_root.get(), {this, &SiegeScreen::closeSelf});
    _window = _root->add<Window>(Frame, "", WindowType::FirstLevel, TitleInMiddle);
    auto* in = _window->add<Node>()->pos(_window->area().middle());
    // The stage's top edge is at Top whatever its height. With a stageHeight of 300, say, its
    // centre is at 124 and its bottom at -26.
    _stage = in->add<Node>()->pos(LeftX, Top - _look.stageHeight / 2);
    // Halfway between the bottom of the stage and the top of the rewards. For a stage 300 high
    // these are at -26 and -78, so the node is at -52.
    _middle = in->add<Node>()->pos(LeftX, (Top - _look.stageHeight + RewardsY + Rewards.height / 2) / 2);
    addStage();
    auto* rewards = in->add<Sprite9>(Paper, Rewards)->pos(LeftX, RewardsY);
    rewards->add<Sprite9>("image/kuafu_ditiao.png", Size{116, 34})->pos(64, Rewards.height / 2);
    rewards->add<Sprite>("word/gongchengzhan_zi_zhanchangjiangli.png")->pos(64, Rewards.height / 2);
    float x = 124;
    for (const Reward& reward : battleRewards())
        rewards->add<ItemCell>(reward)->setShowQualityEffect(true)->anchor(0, .5f)->pos(std::exchange(x, x + 87),
                                                                                        Rewards.height / 2);
    rewards->add<Button>(UIUtil::GREEN, text("chakanjiangli"), 20)
        ->size(130, 48)
        ->name("preview")
        ->pos(Rewards.width - 84, Rewards.height / 2)
        ->onTap({this, [this](Button*) { open("Preview"); }});
    _join = in->add<Button>(UIUtil::BLUE, text("chakancansaimingdan"))->size(170, 58)->pos(LeftX - 210, ButtonsY);
    _inspireButton = in->add<Button>(UIUtil::BLUE, text("guwushiqi"))->size(170, 58)->pos(LeftX, ButtonsY);
    _inspireButton->name("inspire")->onTap({this, &SiegeScreen::onInspire});
    _enter = in->add<Button>(UIUtil::YELLOW_FLOWER, "")->size(170, 58)->pos(LeftX + 210, ButtonsY);
    _enter->name("enter")->onTap({this, [this](Button*) { onEnter(); }});
    // King is the highest number and gets the top panel, at 209; the next one down is at 70.
    for (int city = King; city > 0; --city) {
        auto* panel = in->add<Sprite9>(Card, Panel);
        panel->pos(CitiesX, Top - Panel.height / 2 - CityStep * float(King - city));
        addCity(panel, city);
    }
    showWinners();
    updateEnterBtnInfo();
}

void SiegeScreen::doUnLoad(const Data& loadData) {
    // The popup is taken down first, which also clears _popup, so nothing of it is left for a
    // later opening.
    closePopup();
    UIModule::doUnLoad(loadData);
}

void SiegeScreen::addStage() {
    Size size{Rewards.width, _look.stageHeight};
    _stage->add<Sprite>("image/xianmengzhanba.jpg")->size(size);
    for (int i = 0; i < 2; ++i) {
        // Each place stands on the stage's bottom edge, so heights in it count from there, and
        // size.height - below is measured from the stage's top.
        auto* place = _stage->add<Node>()->pos(i ? 116 : -116, -size.height / 2);
        place->add<Sprite9>("image/kuafu_ditiao.png", Size{190, 30})->pos(0, 19);
        place->add<Sprite>(_look.captions[std::size_t(i)])->pos(0, 19);
        auto name = [&](float below) {
            auto* label = place->add<RichText>("", 18, COLOR_NEW_12)->outline({20, 30, 38, 255});
            label->anchor(.5f, .5f)->pos(0, size.height - below);
            return label;
        };
        _winners[std::size_t(i)] = {name(42), name(18), place->add<Node>()->pos(0, 44)};
    }
    auto way = [&](std::string_view label, float x, float y) {
        return _stage->add<Button>(UIUtil::BLUE, label, 18)->size(116, 44)->pos(x, y);
    };
    float top = size.height / 2 - 34;
    // The same number places the button and goes to showStrategy(): 1 for the royal city at the
    // top, 2 for the others 52 below it.
    for (int type : {1, 2})
        way(text(type == 1 ? "wangchenggonglue" : "weichenggonglue"), -296, top - 52 * float(type - 1))
            ->onTap({this, [this, type](Button*) { showStrategy(type); }});
    _stage->add<Button>(UIUtil::HELP)->name("rule")->pos(328, top)->onTap({this, [this](Button*) {
                                                                               the<ModuleManager>().open(CopyRuleData{
                                                                                   .title = text("rule_biaoti"),
                                                                                   .rule = text("rule_neirong")});
                                                                           }});
    way(L("siege_paihangbang"), 296, top - 52)->onTap({this, [this](Button*) { open("Rank"); }});
}

// The two popups read different load data types, so the type opened here has to fit the siege.
void SiegeScreen::showStrategy(int type) {
    if (_look.isCross) the<ModuleManager>().open(ServerBattleRaidersData{type});
    else the<ModuleManager>().open(LocalBattleRaidersData{type});
}

// Without a name the place is marked as vacant, while the guild is shown as given, even if empty.
void SiegeScreen::showWinner(int index, std::string_view guild, std::string_view name) {
    const Winner& winner = _winners[std::size_t(index)];
    winner.guild->set(guild);
    winner.name->set(name.empty() ? L("siege_xuweiyidai") : name);
}

// ---- the cities

void SiegeScreen::addCity(Node* panel, int number) {
    constexpr Point Picture{80, 76};
    constexpr float FactsX = 236;
    // Resetting the entry drops node pointers and the Way from an earlier opening before the new
    // ones are filled in.
    City& city = _cities[std::size_t(number) - 1] = {};
    const SiegeCity& record = standing().cityList[std::size_t(number) - 1];
    city.frame = panel->add<Sprite9>("image/haoyou_xuanzhongkuang.png", Panel)->anchor(0, 0)->visible(false);
    panel->add<Button>(_look.cities[std::size_t(number) - 1])
        ->name("city" + std::to_string(number))
        ->pos(Picture)
        ->onTap({this, [this, number](Button*) {
                     // Set here and not in onSelectCity(), because refresh() calls that too and
                     // its own pick must not count as the player's.
                     _hasChosen = true;
                     onSelectCity(number);
                 }});
    city.mark = panel->add<Sprite>()->pos(Picture.x, Picture.y + 34);
    // The city's name is a placeholder here; showCity() replaces it with who holds the city.
    city.holder = panel->add<Label>(record.name, 16, COLOR_NEW_5)->pos(Picture.x, 16);
    panel->add<Label>(record.name, 20, COLOR_NEW_6)->pos(FactsX, 96);
    if (std::string_view title = _look.titles[std::size_t(number) - 1]; !title.empty())
        panel->add<Sprite>(title)->pos(Picture.x, Picture.y - 34);
    // The cross-server siege has a real button, the local one a bare label on an empty picture.
    // setReward() styles each accordingly. Both stay hidden until showCity() has settled what they
    // offer.
    if (_look.isCross) {
        city.reward = panel->add<Button>(UIUtil::YELLOW, "", 18)->size(112, 42);
    } else {
        city.reward = panel->add<Button>("image/cm_null.png", " ", 20)->size(112, 42)->labelOutline({}, 0);
    }
    city.reward->name("reward" + std::to_string(number))->pos(FactsX, 44)->visible(false);
    city.reward->onTap({this, [this, number](Button*) { showCityReward(number); }});
}

// Sets the label, its look and the Way that showCityReward() acts on, so what is seen and what a
// tap does change together. None is greyed on the button, or loses its underline on the label. The
// red mark appears for Take alone.
void SiegeScreen::setReward(City& city, std::string_view label, Way way) {
    city.reward->text(label);
    if (_look.isCross) city.reward->grey(way == None, true);
    else city.reward->labelColor(way == None ? COLOR_Q_2 : COLOR_NEW_15)->label()->underline(way != None);
    city.way = way;
    UIUtil::updateObjRedWid(city.reward, way == Take);
}

void SiegeScreen::showCity(int number) {
    City& city = _cities[std::size_t(number) - 1];
    const SiegeCity& record = standing().cityList[std::size_t(number) - 1];
    bool own = isOwn(record);
    city.mark->picture(own ? _look.ownMark : isHeld(record) ? _look.otherMark : "image/cm_null.png");
    city.holder->text(record.serverId <= 0 ? L("copy_new_weibeizhanling")
                                           : GameUtil::getServerPrefix(record.serverId) + text("yizhanling"));
    bool isFought = standing().state == SiegeState::Battle;
    city.reward->visible(!isFought);
    UIUtil::updateObjRedWid(city.reward, false);
    // During the battle the button is hidden and its Way left as it was; the next call after the
    // battle settles it again.
    if (isFought) return;
    // Ownership is tested before rewardState, so a city of somebody else offers a look at the
    // reward even if that flag is set.
    if (!own) return setReward(city, text("chakanjiangli"), Show);
    if (record.rewardState) return setReward(city, text("yilingqu"), None);
    setReward(city, L("CopyRewardModule_getGift"), Take);
}

void SiegeScreen::onSelectCity(int number) {
    _curIndex = number;
    for (int i = 1; i <= Cities; ++i) _cities[std::size_t(i) - 1].frame->visible(i == number);
}

void SiegeScreen::refresh() {
    Standing now = standing();
    for (int city = 1; city <= Cities; ++city) showCity(city);
    // Each refresh() uses up one count from askAgain(). Say the player taps city 2 and the state
    // then changes: the count goes to 1, this call takes it back to 0, and city 2 stays chosen. A
    // refresh nobody counted chooses anew.
    bool isRepeated = _repeatedAnswers > 0;
    _repeatedAnswers -= isRepeated;
    if (!isRepeated || !_hasChosen) { // he may be waiting for the battle to begin
        bool holdsAny = std::ranges::any_of(now.cityList, [this](const SiegeCity& city) { return isOwn(city); });
        _hasChosen = false;
        // The royal city is chosen only for a side that holds a city, since enterCity() turns
        // others away from it.
        onSelectCity(holdsAny ? int(King) : randomInt(1, King - 1));
    }
    UIUtil::updateObjRedWid(_inspireButton, canInspire(now));
    showWinners();
    updateEnterBtnInfo();
}

void SiegeScreen::showCityReward(int city) {
    // The Way is copied once, so the second test still judges by what the tap found, even if
    // taking the reward changes the entry. None does nothing.
    Way way = _cities[std::size_t(city) - 1].way;
    if (way == Take) takeReward(city);
    if (way != Show) return;
    tell("weizhanlingwufalingqu");
    showReward(city);
}

void SiegeScreen::rewardTaken(int city) {
    auto& records = standing().cityList;
    // The number is checked against both the records and the panels. The icon is looked at again
    // afterwards even when it fits neither.
    if (city >= 1 && city <= int(std::min(records.size(), _cities.size()))) {
        records[std::size_t(city) - 1].rewardState = true;
        setReward(_cities[std::size_t(city) - 1], text("yilingqu"), None);
    }
    checkIcon();
}

// Marks the icon red while there is something to do; otherwise it clears the mark and asks for the
// icon to be removed.
void SiegeScreen::checkIcon() {
    bool isRed = hasToDo();
    the<RedPointManager>().markIcon(_look.icon, isRed);
    if (isRed) return;
    the<EventManager>().dispatchEvent(EventName::ICON_FULL_STATE_CHANGE_EVENT, IconStateEvent{"delete", _look.icon, 0});
}

// ---- the battle

// Who may enter, what he holds and when it ends have changed with the phase as well.
void SiegeScreen::onState(const GCAskCrossSiegeStatueRsp& siege) {
    updateEnterBtnInfo();
    if (siege.isCross == _look.isCross) askAgain();
}
void SiegeScreen::askAgain() {
    // Counted before asking, so refresh() finds the count however soon the answer comes.
    ++_repeatedAnswers;
    ask();
}

// Refuses players who don't take part, and those who want the royal city while their side holds
// none. Otherwise the chosen city's copyId goes out as the world to enter, and the screen closes.
void SiegeScreen::enterCity() {
    Standing now = standing();
    if (!now.isParticipant) return tell("feicansaiwufajinru");
    bool holdsAny = std::ranges::any_of(now.cityList, [this](const SiegeCity& city) { return isOwn(city); });
    if (_curIndex == King && !holdsAny) return tell("zhanlingweichengkejin");
    the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD,
                                      EnterWorldEvent{.worldId = now.cityList[std::size_t(_curIndex) - 1].copyId});
    closeSelf();
}

// ---- inspiring

void SiegeScreen::onInspire() {
    if (!mayInspire()) return;
    // An open popup is replaced, so a second tap doesn't stack another on top.
    closePopup();
    auto* window = NodeUtil::newBgLevel3(
        _root.get(), {.size = {500, 380}, .title = text("guwushiqi"), .closeFunc = {this, &SiegeScreen::closePopup}});
    _popup = window->z(10);
    Rect room = window->area();
    // Being 76 lower and moved up by 38, the paper keeps its top edge at that of the area and
    // leaves a strip of 76 free below.
    window->add<Sprite9>(Paper, Size{room.width, room.height - 76})->pos(room.middle() + Point{0, 38});
    auto* in = window->add<Node>()->pos(room.middle());
    in->add<Label>(text("guwurenshu") + std::to_string(standing().inspireCount), 20, COLOR_NEW_6)->pos(0, 118);
    in->add<RichText>(text("guwushuoming"), 18, COLOR_NEW_5)
        ->wrap(room.width - 40)
        ->align(Align::Centre)
        ->anchor(.5f, .5f)
        ->pos(0, 84);
    in->add<Label>(text("guwujiangli"), 20, COLOR_NEW_6)->pos(0, 46);
    in->add<RewardRow>()->show(inspireRewards())->pos(0, -14);
    auto* button = in->add<Button>(UIUtil::YELLOW_FLOWER)->size(170, 58)->pos(0, -106);
    if (_look.isCross) button->face("word/jingcaihuodong_zi_woyaoguwu.png");
    else button->text(text("woyaoguwu"));
    button->name("doInspire")->onTap({this, &SiegeScreen::doInspire});
}

void SiegeScreen::closePopup() {
    // _popup is emptied before the node is removed, and the local reference keeps the node alive
    // until that is done. With no popup open this does nothing.
    if (Ref<Node> popup = std::exchange(_popup, nullptr)) popup->remove();
}

// Level, phase and an earlier inspiration are checked in that order, and the first that fails is
// told. The popup stays open then; it closes only when the request is sent.
void SiegeScreen::doInspire() {
    constexpr int Level = ENUM::SERVER_BATTLE_DEFINE::INSPIRE_LEVEL;
    Standing now = standing();
    if (the<RoleManager>().getLevel() < Level) return tell("wufaguwu", Level);
    if (now.state == SiegeState::None || now.state == SiegeState::Auction) return tell("huodongweikaishibunengguwu");
    if (now.isInspire) return tell("yijingguwu");
    closePopup();
    sendInspire();
}

// Updates the button and the icon directly instead of through refresh(), so the chosen city is
// left alone.
void SiegeScreen::inspired() {
    Standing now = standing();
    now.inspireCount = addClamped(now.inspireCount, 1);
    now.isInspire = true;
    UIUtil::updateObjRedWid(_inspireButton, false);
    checkIcon();
}

} // namespace zk
