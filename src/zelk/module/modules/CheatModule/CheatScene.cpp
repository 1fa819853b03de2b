/*
 * Carries out the commands that change the world in this client, show pictures and animations,
 * play sounds or set switches. Each handler gets the whole line as words, with the command itself
 * at 0 and its arguments from 1 on. Single numbers are read by numberAt(), while longer orders
 * come as one word of fields that fills a struct of defaults. World commands work on the managers
 * directly or dispatch messages locally, as if the server had sent them. Spines and pictures share
 * one showcase, which is emptied before anything new goes in, and dispose() ends what the handlers
 * keep in members.
 */
#include "base/FrameRate.h"
#include "base/Log.h"
#include "engine/AudioManager.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "module/LayerManager.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/ScreenEffectManager.h"
#include "module/modules/CheatModule/CheatCommands.h"
#include "module/modules/CheatModule/CheatPanel.h"
#include "module/modules/CheatModule/GuideLogPanel.h"
#include "module/util/GameUtil.h"
#include "protocol/GameDef.h"
#include "protocol/Mount.h"
#include "state/player/RoleManager.h"
#include "state/world/TargetManager.h"
#include "state/world/WorldManager.h"
#include "state/world/WorldProcessManager.h"

#include <algorithm>

// Commands for the world, and for what is seen and heard.
namespace zk {
namespace {

constexpr std::string_view PositionTimer = "CheatCommands.position";
constexpr float Block = 64;

// The fallback also sets the type: numberAt(words, 2, 1) reads an int, numberAt(words, 1) a float.
// A missing word gives the fallback, so "spine foo 2" has a scaleX of 2 and a scaleY of .8.
template <class T = float> T numberAt(const CheatWords& words, std::size_t at, T otherwise = T()) {
    if (at < words.size()) readText(words[at], otherwise);
    return otherwise;
}

// What can be told of somebody who is put into the world.
struct Described {
    ObjId objId{};
    // Whatever the command doesn't mention keeps these values: a monster that faces south with
    // 1000 of 1000 hp.
    int category = ObjCategory::MONSTER, career = GameDef::ZHAN_SHI, dir = ObjDirection::SOUTH, title = 0, camp = 1,
        teamId = 0, moveSpeed = 300, state = ObjStatus::NORMAL;
    std::uint32_t objType = 0, avatarId = 0, mountId = 0, weaponId = 0;
    std::int64_t hp = 1000, maxHp = 1000;
    float x = 0, y = 0; // from the hero
    std::string roleName = "试剑人";
    // A new field has to be listed here as well, or fromTexts() can't fill it.
    ZK_FIELDS(objId, category, career, dir, title, camp, teamId, moveSpeed, state, objType, avatarId, mountId, weaponId,
              hp, maxHp, x, y, roleName)
};

struct SkillOrder {
    // Any hero other than 0 has the hero himself attack; otherwise objId says who uses the skill.
    // The level counts for the hero only.
    int hero = 0, skillType = 0, skillLevel = 1;
    ObjId objId{};
    ZK_FIELDS(hero, skillType, skillLevel, objId)
};

struct MovieOrder {
    std::string movieName{};
    // The position is measured from the middle of the screen, so 0, 0 plays the movie there.
    float x = 0, y = 0, scaleX = 1, scaleY = 1;
    int action = 0, direction = 0, loopTime = 1;
    ZK_FIELDS(movieName, x, y, scaleX, scaleY, action, direction, loopTime)
};

} // namespace

void CheatCommands::dispose() {
    if (isDisposed()) return;
    emptyShowcase();
    // The timer goes before the plate, whose label it writes to.
    the<SchedulerCaller>().removeCaller(PositionTimer);
    if (_movie) _movie->dispose();
    if (_position) _position->remove();
    if (_guideLog) _guideLog->dispose();
    if (_panel) _panel->dispose();
    Disposable::dispose();
}

// ---- the world

void CheatCommands::scene(CheatWords& words) {
    if (words.size() < 2 || !mayAsk()) return;
    the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, EnterWorldEvent{.worldId = numberAt<int>(words, 1),
                                                                                  .x = numberAt(words, 3),
                                                                                  .y = numberAt(words, 4),
                                                                                  .line = numberAt(words, 2, 1)});
}

void CheatCommands::addobj(CheatWords& words) {
    const Hero* hero = the<WorldManager>().getHero();
    // The hero is needed because the new object is placed relative to him: with him at (500, 300),
    // x=64 puts it at (564, 300).
    if (words.size() < 2 || !hero) return;
    auto told = fromTexts<Described>(Notation::fields(words[1]));
    // For a human the type is worked out from the career and a told objType is ignored; for others
    // the told type counts and roleName is not used.
    bool isHuman = told.category == ObjCategory::HUMAN;
    ObjRecord record{.objId = told.objId,
                     .objType = isHuman ? GameUtil::getHumanObjType(told.career) : told.objType,
                     .objName = isHuman ? told.roleName : "",
                     .pos = {hero->getPosition().x + told.x, hero->getPosition().y + told.y},
                     .direction = told.dir,
                     .speed = told.moveSpeed,
                     .status = told.state,
                     .camp = told.camp,
                     .teamId = told.teamId,
                     .hp = told.hp,
                     .maxHp = told.maxHp};
    if (isHuman) {
        record.career = told.career;
        record.title = told.title;
        record.looks = {.avatarId = told.avatarId, .weaponId = told.weaponId};
    }
    the<WorldManager>().addObj(new ObjInfo(std::move(record), told.category));
    the<WorldManager>().changed();
    // The mount isn't part of the record but comes as a message of its own, sent once the object
    // it names is in the world. A mountId of 0 means none.
    if (isHuman && told.mountId) the<MsgManager>().dispatchMsg(GCObjMountNotify{told.objId, told.mountId});
}

void CheatCommands::removeobj(CheatWords& words) {
    if (words.size() < 2) return;
    auto& targets = the<TargetManager>();
    ObjId hero = the<WorldManager>().getQuarnel().getHeroId();
    // Several ids can be given in one word with commas between them and no spaces, since a space
    // would start another word.
    for (const std::string& id : Notation::split(words[1], ',')) {
        the<WorldManager>().removeObj(id);
        // When the removed object was selected or about to be attacked, the hero himself takes its
        // place, so neither target names an object that is gone.
        if (targets.getCurrSelectObjId(hero) == id) targets.setCurrSelectObjId(hero);
        if (targets.getToAttackObjId(hero) == id) targets.setToAttackObjId(hero);
    }
}

void CheatCommands::skill(CheatWords& words) {
    if (words.size() < 2) return;
    auto order = fromTexts<SkillOrder>(Notation::fields(words[1]));
    // The hero's attack goes through the skill processor like one of his own, while for others
    // only the notice of a used skill is dispatched.
    if (order.hero) the<WorldProcessManager>().getObjSkillProcessor().attack(order.skillType, order.skillLevel);
    else the<MsgManager>().dispatchMsg(GCUseSkillNotify{order.objId, order.skillType});
}

void CheatCommands::showblock(CheatWords&) {
    const WorldConfig* cfg = the<WorldManager>().getWorldCfg(the<RoleManager>().getSceneId());
    if (!cfg) return;
    auto* grid = the<LayerManager>().getLayer(LAYER::OBJECT_LAYER)->add<Drawing>();
    constexpr Color Thin{255, 255, 255, 90};
    Size size{float(cfg->maxRect.width), float(cfg->maxRect.height)};
    // Going one block past the size closes the last, partly filled row: a height of 130 gives
    // lines at 64, 128 and 192, a height of 128 only at 64 and 128. The columns work the same way.
    for (float y = Block; y < size.height + Block; y += Block) grid->line({{0, y}, {size.width, y}}, 1, Thin);
    for (float x = Block; x < size.width + Block; x += Block) grid->line({{x, 0}, {x, size.height}}, 1, Thin);
}

void CheatCommands::position(CheatWords&) {
    // The command is a toggle. The timer is stopped either way, and if the plate was there,
    // removing it is all that is left to do.
    the<SchedulerCaller>().removeCaller(PositionTimer);
    if (_position) return std::exchange(_position, nullptr)->remove();
    Point centre = the<Scene>().centre();
    auto* plate = the<LayerManager>()
                      .getLayer(LAYER::PLOT_LAYER)
                      ->add<Sprite9>("image/baiyinlibao_heitiao.png", Size{260, 30})
                      ->pos(centre.x, centre.y + 80);
    auto* label = plate->add<Label>("", 20.f)->pos(130, 15);
    _position = plate;
    auto show = [label] {
        const Hero* hero = the<WorldManager>().getHero();
        // Without a hero the plate reads 0, 0. The casts below cut off the fraction, so 12.9 is
        // shown as 12.
        Point at = hero ? hero->getPosition() : Point();
        label->text("X = " + std::to_string(int(at.x)) + " Y = " + std::to_string(int(at.y)));
    };
    // Called once by hand so that the plate has its text from the start; after that it is renewed
    // ten times a second.
    show();
    the<SchedulerCaller>().addCaller(PositionTimer, {label, show}, 0, .1);
}

// ---- what is shown and heard

void CheatCommands::emptyShowcase() {
    for (Ref<MoviePlayer>& player : _spines)
        if (player) std::exchange(player, nullptr)->dispose();
    // Pictures from skin() are held by the showcase alone and not in _spines, so they go here.
    _showcase->removeChildren();
}

Ref<MoviePlayer> CheatCommands::playSpine(const std::string& name, float scaleX, float scaleY) {
    // Folder and file have the same name: "foo" becomes "spine/foo/foo".
    std::string file = "spine/" + name + "/" + name;
    return ZelkUtil::playSpine({.file = file, .parent = _showcase, .scaleX = scaleX, .scaleY = scaleY});
}

void CheatCommands::spine(CheatWords& words) {
    emptyShowcase();
    // Without a name the command only empties the showcase.
    if (words.size() > 1) _spines[0] = playSpine(words[1], numberAt(words, 2, .8f), numberAt(words, 3, .8f));
}

void CheatCommands::spine2(CheatWords& words) {
    emptyShowcase();
    // Takes up to two names, the first for _spines[0]; further words are ignored.
    for (std::size_t i = 0; i < 2 && i + 1 < words.size(); ++i) _spines[i] = playSpine(words[i + 1], .8f, .8f);
}

void CheatCommands::skin(CheatWords& words) {
    emptyShowcase();
    if (words.size() > 1) _showcase->add<Sprite>(words[1]);
}

void CheatCommands::testgray(CheatWords& words) {
    // Uses skin() to empty the showcase and load the picture, so without a name there are no
    // children to colour.
    skin(words);
    for (const Ref<Node>& picture : _showcase->children()) picture->grey(true)->color({255, 128, 128, 255});
}

void CheatCommands::playmovie(CheatWords& words) {
    // The movie before is stopped even when no order follows, so "playmovie" alone is the way to
    // stop it.
    if (_movie) std::exchange(_movie, nullptr)->dispose();
    if (words.size() < 2) return;
    auto order = fromTexts<MovieOrder>(Notation::fields(words[1]));
    Point centre = the<Scene>().centre();
    // Prints the order as it was read, defaults included, which shows what each field came to.
    print(Notation::written(order));
    _movie = ZelkUtil::playMovie({.movieName = order.movieName,
                                  .parent = the<LayerManager>().getLayer(LAYER::PLOT_LAYER),
                                  .x = centre.x + order.x,
                                  .y = centre.y + order.y,
                                  .action = order.action,
                                  .direction = order.direction,
                                  .loopTime = order.loopTime,
                                  .scaleX = order.scaleX,
                                  .scaleY = order.scaleY});
}

void CheatCommands::effect(CheatWords& words) { the<ScreenEffectManager>().playEffectById(numberAt<int>(words, 1)); }

void CheatCommands::audio(CheatWords& words) {
    // Each further word is one more sound, so a single line can start several.
    for (std::size_t i = 1; i < words.size(); ++i) the<AudioManager>().playAudio(numberAt<int>(words, i));
}
void CheatCommands::stopaudio(CheatWords& words) {
    for (std::size_t i = 1; i < words.size(); ++i) the<AudioManager>().stopAudio(numberAt<int>(words, i));
}

// ---- switches

void CheatCommands::frame(CheatWords& words) { the<FrameRate>().fix(std::clamp(numberAt(words, 1), 0.f, 240.f)); }
void CheatCommands::timescale(CheatWords& words) {
    // Without a number the scale goes back to 1. Others are held between 0 and 100, so 250 becomes
    // 100.
    the<Scene>().timeScale = std::clamp(numberAt(words, 1, 1.f), 0.f, 100.f);
}

void CheatCommands::loglevel(CheatWords& words) {
    // The present level is its own fallback, so "loglevel" alone changes nothing and just prints
    // it.
    LOG_LEVEL = numberAt(words, 1, LOG_LEVEL);
    print("set log level " + std::to_string(LOG_LEVEL));
}
// The words after the command are put together with commas: "logtype net ui" gives "net,ui".
void CheatCommands::logtype(CheatWords& words) { LOG_TYPE = Notation::join(words, ",", 1); }
void CheatCommands::msg(CheatWords& words) { LOG_MSG = numberAt(words, 1, LOG_MSG); }

void CheatCommands::uiMode(CheatWords& words) {
    // Any other word leaves the mode as it is; past this check, whatever isn't "enter" can only be
    // "exit".
    if (words.size() < 2 || (words[1] != "enter" && words[1] != "exit")) return;
    GameDef::isMakeUiMode = words[1] == "enter";
    print(GameDef::isMakeUiMode ? "进入编辑UI模式" : "退出编辑UI模式");
}

} // namespace zk
