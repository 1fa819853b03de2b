/*
 * Shows the soul's level, values and experience, with the player's figure, two life bars and two
 * ways to gain more. doLoad builds the nodes, draws the life from what the managers hold and asks
 * the server for the rest, which onOpenSoulPageRsp draws. A higher level is played in steps: step
 * prepares the next level in _shown, fillBar runs the bar up and calls step again until the
 * manager's level is reached. onUnload takes down timer, movies and nodes, so that the next load
 * builds them afresh.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "core/Questions.h"
#include "core/SchedulerCaller.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Growth.h"
#include "events/Role.h"
#include "loaddata/Role.h"
#include "loaddata/Setting.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/ZelkUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameDef.h"
#include "protocol/Realm.h"
#include "state/copy/HuntManager.h"
#include "state/growth/SoulManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <optional>

namespace zk {

using namespace Palette;

ZK_ASKS(CGOpenSoulPageReq)

// The player's soul: its level, what that gives, and the ways to experience for it.
class SoulPanel : public BasePage {
public:
    using BasePage::BasePage;

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data&) override;
    void onUnload() override;

private:
    using SoulData = SoulManager::SoulData;
    void addValues();
    void addWays();
    void addFigure();
    // Draws nothing itself; the page changes when SOUL_ATTR_CHANGE arrives.
    void upgradeClicked() { request(CGSoulLevelUpReq{}); }
    void updatePage(const SoulData& soul);
    void updateLife();
    void step();
    void fillBar(double);
    void showFullBar(bool to);
    void showWord(bool holds);

    void onOpenSoulPageRsp(const GCOpenSoulPageRsp&);
    void onSoulLevelUpRsp();

    // The order is that of the captions in addValues, and Lines is their number, which sizes the
    // array.
    enum Line { Level, Life, Absorption, Buff, Lines };
    RichText* _values[Lines];
    ProgressBar *_bar, *_roleBar, *_soulBar;
    Label *_exp, *_roleLife, *_soulLife;
    Button* _button;
    Node *_barNode, *_figure;
    std::optional<SoulData> _shown; // what was drawn last, or is about to be
    GameUtil::MoviePlayers _players;
    // Set while the full bar glows, otherwise null.
    Ref<MoviePlayer> _fullBar;
    // How far the bar has run in the present step, in percent.
    float _filled = 0;
};

ZK_PAGE(SoulPanel)

namespace {

constexpr Size Board{500, 560}, Paper{548, 560}, ExpBar{420, 22}, LifeBar{300, 20};
constexpr float BoardX = -280, PaperX = 252, Left = -236, FillStep = 5;
constexpr Color Edge{20, 30, 38, 255};
constexpr std::string_view BarTimer = "SoulPanel_UpdateBar";
constexpr std::uint32_t FullBar = 0x9410005B, LevelUp = 0x9410005C;

float shareOf(std::int64_t part, std::int64_t whole) {
    // 30 of 120 gives 25, and 150 of 120 is cut to 100. A whole of 0 or less gives 0 instead of a
    // division by zero. Dividing as double keeps large values precise.
    return whole > 0 ? std::clamp(100 * float(double(part) / double(whole)), 0.f, 100.f) : 0;
}

} // namespace

void SoulPanel::registerAll(bool isRegister) {
    registerCmd(&SoulPanel::onOpenSoulPageRsp, isRegister);
    addEvent(EventName::SOUL_ATTR_CHANGE, &SoulPanel::onSoulLevelUpRsp, isRegister);
    addEvent(EventName::SOUL_LIFE_CHANGE, &SoulPanel::updateLife, isRegister);
}

void SoulPanel::doLoad(const Data&) {
    // The parts come first, because updateLife writes into bars and labels that addFigure makes.
    // The level and its values wait for the server's answer.
    addFigure();
    addValues();
    addWays();
    updateLife();
    request(CGOpenSoulPageReq{});
    the<EventManager>().dispatchEvent(EventName::SOUL_ANIMATION_CHANGE);
}

void SoulPanel::onUnload() {
    // The timer goes first, since fillBar draws on nodes that are removed below. Movies are
    // disposed before their parent nodes go.
    the<SchedulerCaller>().removeCaller(BarTimer);
    showFullBar(false);
    for (const auto& player : std::exchange(_players, {})) player->dispose();
    // With nothing shown, a level event after the next load is drawn at once instead of being
    // played as a rise from an old level.
    _shown.reset();
    _root->removeChildren();
    BasePage::onUnload();
}

// ---- its parts

void SoulPanel::addFigure() {
    auto* board = _root->add<Node>()->pos(BoardX, 0);
    board->add<Sprite9>("image/beibao_di.png", Board);
    board->add<Sprite>("image/qichong_dizuo.png")->scale(.75f)->pos(0, -124);
    _figure = board->add<Node>()->pos(0, -116);
    // Without a player record the figure is left out, but its stand and the life bars are still
    // built.
    if (const PlayerRecord* human = the<RoleManager>().getHumanData())
        _players = GameUtil::createRoleSpine(_figure, {.scale = 1.5f,
                                                       .career = human->getCareer(),
                                                       .avatarId = human->getAvatarId(),
                                                       .weaponId = human->getWeaponId()});
    // The label goes straight into the member passed as text, while the bar is returned.
    auto addBar = [board](std::string_view picture, float y, Label*& text) {
        board->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Size{LifeBar.width + 4, LifeBar.height + 4})->pos(0, y);
        auto* bar = board->add<ProgressBar>(picture, LifeBar)->pos(0, y);
        text = board->add<Label>("", 16, COLOR_NEW_12)->outline(Edge)->pos(0, y);
        return bar;
    };
    _roleBar = addBar("image/zhujiemian_jindutiao.png", -196, _roleLife);
    _soulBar = addBar("#main2plist/zhujiemian_touxianglinghun.png", -230, _soulLife);
}

void SoulPanel::addValues() {
    constexpr std::string_view Captions[] = {"soul_level", "soul_life", "soul_absort", "soul_buff"};
    auto* paper = _root->add<Node>()->pos(PaperX, 0);
    paper->add<Sprite9>("#common2plist/tongyong_toudi1.png", Paper);
    float y = 236;
    // The lines lie at 236, 194, 152 and 110, above the bar at 62. Each value starts 8 behind its
    // caption, so captions of other lengths don't run into it.
    for (int line = Level; line < Lines; ++line, y -= 42) {
        auto* caption = paper->add<Label>(L(Captions[line]), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, y);
        _values[line] =
            paper->add<RichText>("", 20.f, COLOR_NEW_5)->anchor(0, .5f)->pos(Left + caption->width() + 8, y);
    }
    _barNode = paper->add<Node>()->pos(0, 62);
    _barNode->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Size{ExpBar.width + 4, ExpBar.height + 4});
    _bar = _barNode->add<ProgressBar>("#common2plist/tongyong_jindutiao.png", ExpBar);
    _exp = _barNode->add<Label>("", 16, COLOR_NEW_12)->outline(Edge);
    _button = paper->add<Button>(UIUtil::YELLOW_FLOWER, "一键升级")->size(170, 58)->clickInterval(5000)->pos(0, 4);
    _button->onTap({this, [this](Button*) { upgradeClicked(); }});
}

void SoulPanel::addWays() {
    auto* paper = _root->add<Node>()->pos(PaperX, 0);
    paper->add<Label>(L("soul_approacha"), 20, COLOR_NEW_6)->pos(0, -52);
    auto addWay = [paper](std::string_view name, float y, Callback<void(Button*)> onTap) {
        paper->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{490, 56})->pos(0, y);
        paper->add<Label>(L(name), 20, COLOR_NEW_5)->anchor(0, .5f)->pos(Left + 16, y);
        paper->add<Button>(UIUtil::YELLOW, L("soul_goto"), 18.f)->size(100, 42)->pos(176, y)->onTap(std::move(onTap));
    };
    addWay("soul_approachb", -100, {this, [](Button*) {
                                        the<HuntManager>().enterHuntCopyAuto();
                                        the<ModuleManager>().close(RoleData::key);
                                    }});
    addWay("soul_approachc", -162,
           {this, [](Button*) { the<ModuleManager>().openOrTell(SettingData{.openPage = 2}); }});
    paper->add<Label>(L("soul_upgrade_infoa") + "\n" + L("soul_upgrade_infob"), 16, COLOR_Q_2)
        ->align(Align::Centre)
        ->pos(0, -232);
}

// ---- what it shows

void SoulPanel::updatePage(const SoulData& soul) {
    bool isTop = soul.isHighest();
    _values[Level]->set(L("soul_level_str", soul.level) + (isTop ? L("soul_upgrade_full") : " "));
    // Life names the gain, absorption the next value itself: 1000 now and 1200 next shows 200
    // here. At the highest level both leave that part out.
    _values[Life]->set(L("soul_hpstring", soul.hp) +
                       (isTop ? " " : COLOR_Q_3_STR + L("soul_nextlevel_str", soul.nextHp - soul.hp)));
    _values[Absorption]->set(L("soul_absortstr", soul.absort) +
                             (isTop ? " " : COLOR_Q_3_STR + L("soul_next_absortstr", soul.nextAbsort)));
    _values[Buff]->set(L("soul_absort_desc", soul.absort));
    float share = shareOf(soul.exp, soul.expCfg);
    // Without experience, or without a required amount, the share is 0 and the bar is hidden. The
    // text then drops the "/" part if there is no amount to reach.
    _bar->percent(share)->visible(share > 0);
    _exp->text(std::to_string(soul.exp) + (soul.expCfg > 0 ? "/" + std::to_string(soul.expCfg) : ""));
    // Grey until the experience is full, and at the highest level whatever the experience.
    _button->grey(share < 100 || isTop, true);
    UIUtil::updateObjRedWid(_button, the<SoulManager>().getRedState(), Point{55, 20});
    // Has the role module check its own mark for this page, since the state of the button's mark
    // may have changed with the new data.
    the<EventManager>().dispatchEvent(EventName::ROLE_MODULE_CHECK_RED_WIDGET, IndexEvent{GameDef::ROLE_PAGE_SOUL});
    updateLife();
}

void SoulPanel::updateLife() {
    const auto& soul = the<SoulManager>();
    const auto& role = the<RoleManager>();
    // Both bars read the managers directly and not _shown, so SOUL_LIFE_CHANGE can redraw them
    // before the page's answer has come. The soul's bar runs on getOrgMp against maxMp.
    _roleBar->percent(shareOf(soul.getOrgHp(), role.getProp(RoleProp::maxHp)));
    _soulBar->percent(shareOf(soul.getOrgMp(), role.getProp(RoleProp::maxMp)));
    _roleLife->text("角色生命:" + std::to_string(soul.getOrgHp()));
    _soulLife->text("灵魂生命:" + std::to_string(soul.getOrgMp()));
}

void SoulPanel::showFullBar(bool to) {
    // The old glow goes whatever is asked for, so repeated calls never leave two of them.
    if (auto glow = std::exchange(_fullBar, nullptr)) glow->dispose();
    if (to) _fullBar = ZelkUtil::playMovie({.movieName = FullBar, .parent = _barNode, .loopTime = -1});
}

void SoulPanel::onOpenSoulPageRsp(const GCOpenSoulPageRsp&) {
    // An opened page is drawn as it stands, without playing a rise, and glows if the experience
    // reaches the amount needed.
    _shown = the<SoulManager>().getMainData();
    updatePage(*_shown);
    showFullBar(_shown->expCfg > 0 && _shown->exp >= _shown->expCfg);
}

// ---- a rise, level by level

void SoulPanel::onSoulLevelUpRsp() {
    showFullBar(false);
    SoulData now = the<SoulManager>().getMainData();
    // A rise is played from the level last shown. With nothing shown yet, or with the level
    // unchanged or lower, the new data is drawn at once.
    if (_shown && now.level > _shown->level) return step();
    _shown = now;
    updatePage(now);
}

// Needs _shown to be set. From level 3 to 5 it prepares 4 and starts the bar; once that is full,
// fillBar draws 4 and comes back here, where 5 is drawn without a run of the bar. A rise by a
// single level therefore goes straight to the end.
void SoulPanel::step() {
    SoulData now = the<SoulManager>().getMainData();
    constexpr int MostSteps = 100; // of what a server may say
    int next = now.level;
    // Long rises skip ahead so that at most 100 runs of the bar are played: from 1 to 500 the
    // first level is max(2, 400) = 400, and then they go up one by one. The clamped sums can't
    // overflow on extreme levels.
    if (next > _shown->level) next = std::max(addClamped(_shown->level, 1), subClamped(next, MostSteps));
    _shown = the<SoulManager>().buildData(next, now.exp);
    if (next < now.level) {
        _filled = 0;
        // Has no end of its own; fillBar removes it when the bar is full.
        the<SchedulerCaller>().addCaller(BarTimer, {this, &SoulPanel::fillBar}, 0, 0);
        return;
    }
    updatePage(*_shown);
    showWord(true);
}

void SoulPanel::fillBar(double) {
    // At 5 a call, the bar is full after 20 calls.
    _filled += FillStep;
    // updatePage may have hidden the bar for lack of experience, so it is shown again.
    _bar->visible(true)->percent(_filled);
    if (_filled < 100) return;
    // Must come before step, which may start the timer again under the same name.
    the<SchedulerCaller>().removeCaller(BarTimer);
    _bar->percent(0);
    // The level that step prepared appears now, when the bar has run full.
    updatePage(*_shown);
    ZelkUtil::playMovie({.movieName = LevelUp, .parent = _barNode, .playEndRemove = true});
    showWord(false);
    step();
}

void SoulPanel::showWord(bool holds) {
    auto* word = _barNode->add<Sprite>("word/linghun_dengjitisheng.png")->scale(.01f)->pos(0, -30)->z(9);
    // Each call adds a sprite of its own that grows while it rises from -30 to 90 in half a second
    // and then removes itself. The word for the last level stays another .7 seconds; those in
    // between vanish at once and make way for the next.
    word->run(sequence({together({scaleTo(.5f, 1), moveBy(.5f, {0, 120})}), delay(holds ? .7f : 0), removeSelf()}));
}

} // namespace zk
