/*
 * Draws the fight of two against four: five hearts for each side and a life bar for each of the
 * six fighters. initUI() builds both teams, starts the countdown, calls hold() and asks for the
 * game's state. onGame() then puts fighters into the bars, and later messages find their bar
 * through barOf(). The countdown shows 3, 2, 1 and ends in begin(); release() breaks it off if the
 * copy is left earlier.
 */
#include "core/ClassRegistry.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Battle.h"
#include "events/Copy.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/CopyModule/ui/PvpFight.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/Combat.h"
#include "protocol/ObjDef.h"
#include "protocol/RoleProp.h"
#include "state/battle/PvpAcrossManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TargetManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view StartTimer = "PVPAcrossFightCopyUI.onCountdown";
constexpr int Lives = 5, StartSound = 5024;
constexpr Size Ground{253, 220}, Bar{237, 24}, Fill{231, 18};
constexpr float Middle = Ground.width / 2, Step = 26;
constexpr Color Edge{20, 30, 38, 255}, Dead{150, 150, 150, 255};

// A fighter with his life. It fits its frame on a panel, and a tap chooses him.
struct FighterBar {
    Button* frame = nullptr;
    Sprite9* life = nullptr;
    Label *name = nullptr, *power = nullptr;
    // Empty until onGame() fills it. Until then barOf() doesn't return the bar, and a tap on it
    // does nothing.
    std::optional<DuelFighter> fighter{};
    bool isDead = false;

    void color(bool dead) {
        bool isOwn = fighter && fighter->playerId == the<RoleManager>().getPlayerId();
        // Death goes before ownership, so the player's own bar turns grey too when he falls.
        Color to = dead ? Dead : isOwn ? Palette::COLOR_NEW_10 : Palette::COLOR_NEW_12;
        name->color(to), power->color(to);
    }
};

// The fight of two against four: each side's lives, and how its fighters are.
class PVPAcrossFightCopyUI : public PvpFight<CopyInfoUI> {
protected:
    void initUI() override;
    void registerAll(bool isRegister) override {
        registerCmd(&PVPAcrossFightCopyUI::onGame, isRegister);
        registerCmd(&PVPAcrossFightCopyUI::onLives, isRegister);
        registerCmd(&PVPAcrossFightCopyUI::onAttr, isRegister);
        registerCmd(&PVPAcrossFightCopyUI::onStatus, isRegister);
        registerCmd(&PVPAcrossFightCopyUI::onRelive, isRegister);
        addEvent(EventName::UPDATE_DIE_DEAD, &PVPAcrossFightCopyUI::onDead, isRegister);
        addEvent(EventName::COPY_LEAVE, &PVPAcrossFightCopyUI::release, isRegister);
    }

private:
    struct Team {
        std::string_view word, heart, life;
        std::vector<FighterBar> bars;
        std::vector<Sprite*> hearts{};
    };

    float addTeam(Team& team, float y);
    FighterBar addBar(const Team& team, float y);
    void showLives(int count2, int count4);
    FighterBar* barOf(const PlayerId& playerId);

    void onGame(const GCGet2v4GameInfoRsp& game);
    void onLives(const GCUpdate2v4GameInfoNotify& notify) { showLives(notify.count2, notify.count4); }
    void onAttr(const GCPlayerAttrBroadcast& notify);
    void onDead(const FighterDeadEvent& event);
    void onStatus(const GCObjStatusNotify& notify);
    void onRelive(const GCPlayerReliveRsp&) { the<HangupManager>().delayResumeHangup(); }
    void onBar(const Button* frame);

    void countDown();
    void release() override;

    // The vectors get their size here and addTeam() replaces each element, so this number alone
    // decides how many bars are drawn.
    Team _two{"image/kuafu_er.png", "image/kuafu_hongxin.png", "image/kuafu_hongtiao.png", std::vector<FighterBar>(2)};
    Team _four{"image/kuafu_si.png", "image/kuafu_lanxin.png", "image/kuafu_lantiao.png", std::vector<FighterBar>(4)};
    Ref<Sprite> _number; // of the countdown
    // One more than the first number shown, as countDown() takes one off before it draws.
    int _left = 4;
};

void PVPAcrossFightCopyUI::initUI() {
    for (auto screen : {"PVPAcrossEnter", "PVPAcrossRewardShow", "PVPAcrossScordRank", "PVPAcrossMatch"})
        the<ModuleManager>().close(screen);
    _root->add<Sprite9>("#main2plist/zhujiemian_renwubiaotidi.png", Ground)->anchor(0, 1);
    // The inner call runs first, and its result is where the second team begins. From -14 the two
    // bars come to -42 and -68, and the result is -68 - 26 - 2 = -96.
    addTeam(_four, addTeam(_two, -14));
    countDown();
    // The call above has taken _left from 4 to 3. Three more beats, a second apart, bring it to 0,
    // and the last one calls begin().
    the<SchedulerCaller>().addCaller(StartTimer, {this, &PVPAcrossFightCopyUI::countDown}, 3, 1);
    hold();
    request(CGGet2v4GameInfoReq{});
    the<CopyManager>().setExitBtnState(true);
}

// From the middle of its first line; tells where the next team begins.
float PVPAcrossFightCopyUI::addTeam(Team& team, float y) {
    constexpr float FirstHeart = 108, HeartGap = 29;
    _root->add<Sprite9>("image/kuafu_ditiao.png", Size{Ground.width, 26})->pos(Middle, y);
    _root->add<Sprite>(team.word)->pos(48, y);
    for (int i = 0; i < Lives; ++i)
        team.hearts.push_back(_root->add<Sprite>(team.heart)->size(24, 22)->pos(FirstHeart + HeartGap * float(i), y));
    y -= 2;
    for (FighterBar& bar : team.bars) bar = addBar(team, y -= Step);
    return y - Step - 2;
}

FighterBar PVPAcrossFightCopyUI::addBar(const Team& team, float y) {
    FighterBar bar;
    bar.frame = _root->add<Button>("image/kuafu_xuetiaodi.png")->size(Bar);
    // The bar is a local that is copied out, so the tap can't hold on to it. It passes on the
    // frame, by which onBar() finds the fighter.
    bar.frame->grows(false)->pos(Middle, y)->onTap({this, [this](Button* frame) { onBar(frame); }});
    bar.life = bar.frame->add<Sprite9>(team.life, Fill);
    // Anchored at the left edge, so that scaleX() shortens the life from the right. (237 - 231) /
    // 2 = 3 leaves the same margin on both sides.
    bar.life->anchor(0, .5f)->pos((Bar.width - Fill.width) / 2, Bar.height / 2);
    bar.name = bar.frame->add<Label>("", 16, Palette::COLOR_NEW_12);
    bar.name->outline(Edge)->anchor(0, .5f)->pos(8, Bar.height / 2);
    bar.power = bar.frame->add<Label>("", 16, Palette::COLOR_NEW_12);
    bar.power->outline(Edge)->anchor(1, .5f)->pos(Bar.width - 8, Bar.height / 2);
    return bar;
}

// ---- the fighters

void PVPAcrossFightCopyUI::onGame(const GCGet2v4GameInfoRsp& game) {
    // The server may send fewer or more fighters than there are bars, so only the shorter length
    // is filled. Bars beyond it keep what they had.
    for (auto [team, fighters] : {std::pair(&_two, &game.team2), std::pair(&_four, &game.team4)})
        for (std::size_t i = 0; i < std::min(team->bars.size(), fighters->size()); ++i) {
            FighterBar& bar = team->bars[i];
            bar.fighter = (*fighters)[i];
            bar.life->name("life" + bar.fighter->playerId);
            std::string name = PvpAcrossManager::getSelverRoleName(*bar.fighter);
            bar.name->text(GameUtil::getStringByWidth(name, 126, 16));
            bar.power->text("战:" + GameUtil::getNumShow(double(bar.fighter->power)));
            // Whether he is dead isn't part of what is filled in here, so the mark kept in the bar
            // decides the colour again.
            bar.color(bar.isDead);
        }
    showLives(game.count2, game.count4);
}

// Hearts fill from the left: a count of 3 gives three full and two empty ones. Counts above 5 fill
// all five, and those below 1 none.
void PVPAcrossFightCopyUI::showLives(int count2, int count4) {
    for (auto [team, count] : {std::pair(&_two, count2), std::pair(&_four, count4)})
        for (int i = 0; i < Lives; ++i)
            team->hearts[std::size_t(i)]->picture(i < count ? team->heart : "image/kuafu_xindi.png")->size(24, 22);
}

// Finds the bar by the place that PvpAcrossManager keeps for the player. Null means that he has no
// place or that the bar isn't filled yet, so callers must test for it.
FighterBar* PVPAcrossFightCopyUI::barOf(const PlayerId& playerId) {
    const auto& places = the<PvpAcrossManager>().getCacheGameInfoIndexMap();
    auto place = places.find(playerId);
    if (place == places.end()) return nullptr;
    auto& bars = place->second.type == 2 ? _two.bars : _four.bars;
    // Places count from 1. An index of 0 would become a huge number as size_t, and so fails the
    // same test as one that is too large.
    auto index = std::size_t(place->second.index - 1);
    return index < bars.size() && bars[index].fighter ? &bars[index] : nullptr;
}

void PVPAcrossFightCopyUI::onAttr(const GCPlayerAttrBroadcast& notify) {
    FighterBar* bar = barOf(notify.playerId);
    auto hp = notify.baseAttr.find(RoleProp::hp);
    // The message may come without hp, and then the bar stays as it is. A dead fighter's bar is
    // left alone, so a late value can't refill it, and a maxHp of 0 is turned away before the
    // division. 300 of 1200 gives a scale of 0.25.
    if (!bar || bar->isDead || hp == notify.baseAttr.end() || bar->fighter->maxHp <= 0) return;
    bar->life->scaleX(float(std::clamp(double(hp->second) / double(bar->fighter->maxHp), 0., 1.)));
}

void PVPAcrossFightCopyUI::onDead(const FighterDeadEvent& event) {
    FighterBar* bar = barOf(event.playerId);
    if (!bar) return;
    // This mark also closes the bar to onAttr(), until onStatus() or another event clears it.
    bar->isDead = event.isDead;
    bar->color(event.isDead);
    bar->life->scaleX(0);
}

// Who stands again gets his life back with the next word about it.
void PVPAcrossFightCopyUI::onStatus(const GCObjStatusNotify& notify) {
    FighterBar* bar = barOf(notify.objId);
    if (!bar || !bar->isDead || notify.state == ObjStatus::DEAD) return;
    bar->isDead = false;
    bar->color(false);
}

void PVPAcrossFightCopyUI::onBar(const Button* frame) {
    // The frame's address tells which bar was tapped. Bars without a fighter and those of the
    // player's own side choose no target.
    for (Team* team : {&_two, &_four})
        for (const FighterBar& bar : team->bars)
            if (bar.frame == frame && bar.fighter && the<PvpAcrossManager>().getIsEnemy(bar.fighter->playerId))
                the<TargetManager>().setCurrSelectObjId(the<RoleManager>().getPlayerId(), bar.fighter->playerId);
}

// ---- the start

void PVPAcrossFightCopyUI::countDown() {
    --_left;
    // exchange() empties the member before the old number is removed, so release() can't remove
    // the same one again.
    if (_number) std::exchange(_number, nullptr)->remove();
    if (_left <= 0) return begin();
    the<AudioManager>().playAudio(StartSound);
    _number =
        the<LayerManager>().getLayer(LAYER::FRAME_LAYER)->add<Sprite>("word/huihe_" + std::to_string(_left) + ".png");
    _number->pos(the<Scene>().centre())->scale(7)->opacity(0);
    // Appears large and shrinks while it fades in. The steps take 0.3 + 0.1 + 0.23 + 0.1 = 0.73
    // seconds, so a number is gone before the next beat.
    _number->run(sequence({delay(.3f), together({fadeIn(.1f), scaleTo(.07f, 2)}), delay(.23f), fadeOut(.1f)}));
}

void PVPAcrossFightCopyUI::release() {
    // Without this, a beat after leaving could still call begin().
    the<SchedulerCaller>().removeCaller(StartTimer);
    // The number hangs on the frame layer and not on this panel, so it has to be removed by hand.
    if (_number) std::exchange(_number, nullptr)->remove();
    PvpFight::release();
}

} // namespace
ZK_CLASS(PVPAcrossFightCopyUI)
} // namespace zk
