/*
 * Draws the world round the hero and turns taps into orders for the managers. Entering a world
 * builds ground, plants and markers under _map; updateObjs then matches _figures with the world's
 * objects, and onFrame places and animates them and moves _map under the camera. Game state is
 * read from the managers each time, while a figure keeps only what is needed to notice changes.
 * The ground has to exist before figures can be made, as they share the node _objs with the
 * plants. Figures are dropped before their parent nodes go.
 */
#include "module/modules/WorldModule/WorldModule.h"

#include "base/Numbers.h"
#include "core/DateUtil.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "events/Battle.h"
#include "events/Combat.h"
#include "module/LayerManager.h"
#include "module/common/Countdown.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/ZelkUtil.h"
#include "module/modules/WorldModule/Followers.h"
#include "module/modules/WorldModule/Footmarks.h"
#include "module/modules/WorldModule/Place.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/Combat.h"
#include "protocol/CopyDef.h"
#include "protocol/Mount.h"
#include "protocol/ObjType.h"
#include "state/activity/QuestionManager.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyTeamManager.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/task/TaskManager.h"
#include "state/world/CameraManager.h"
#include "state/world/SitManager.h"
#include "state/world/TargetManager.h"
#include "state/world/TaskFindWayManager.h"

#include <algorithm>
#include <random>

namespace zk {

ZK_MODULE(WorldModule)

namespace {

// Taken when a scene has no configuration or its maxRect has no width.
constexpr Extent UsualSize{2400, 1600};
constexpr float FigureHeight = 160; // of a person, and of things
// Lower limit for the width of a touch area, so that slim figures can still be hit with a finger.
constexpr float LeastTouch = 110;
constexpr float ItemScale = .7f;         // of what lies on the ground
constexpr float FreeAround = 70;         // beside somebody, and before him
// One try at planting for each so many square units: a scene of 2400 x 1600 gets 3,840,000 /
// 20,000 = 192 tries, of which those on unfit ground are given up.
constexpr float GroundOfAThing = 20'000; // how densely things are planted
// So much lies beyond a scene's edges: the view goes there until who stands at the edge is clear of the buttons.
constexpr float BeyondLeft = 280, BeyondRight = 340, BeyondBelow = 150, BeyondAbove = 390;
// The alpha of 36 is reached only in the outermost ring; shadeBeyond gives the rings before it a
// fraction of it.
constexpr Color BeyondShade{20, 40, 50, 36};
constexpr float Translucent = 120;
constexpr float HidesFrom = 100; // height of a thing that can hide somebody
// Figures of those who wear nothing special.
constexpr std::uint32_t PlainMan = 0x10110001, PlainWoman = 0x10120001, PlainMonster = 0x70110001;
constexpr int Magician = 2; // career
// Searched by object type in pictureOf. It goes before the rule for herbs and the item icons
// there, so an entry here overrides both.
constexpr std::pair<std::uint32_t, std::string_view> Things[] = {
    {0x60200112, "world/tomb.png"},      {0x60201201, "world/castle-gate.png"}, {0x70113401, "world/totem.png"},
    {0x70113411, "world/totem.png"},     {0x70113402, "world/flag-blue.png"},   {0x70113403, "world/flag-red.png"},
    {0x60200301, "place/fire-bowl.png"}, {0x95100001, "world/goal.png"}};
// What a figure does beside the actions of the core.
constexpr int Fallen = 6, Casting = 10, Sitting = 18, OnMount = 22, Riding = 23;
constexpr float BlowTime = .5f;    // as long as the core lets an attack last, and a little less
constexpr double FightPause = 2.5; // until he who has struck mounts again

// Effects that are played in the world.
constexpr std::uint32_t Arc = 0x90000001, Spark = 0x90000002, Fire = 0x90000003, Ice = 0x90000004,
                        Lightning = 0x90000005;
// SkillReach limits a weighted distance in onUseSkill, not the plain one: a foe whom the caster
// faces counts at .4 of his distance and is thus found up to 420 / .4 = 1050 units away.
constexpr float SparkHeight = 120, SkillReach = 420;

enum Sound : int { Swing = 3001, Hit = 3002, MonsterFalls = 3003, HeroDies = 3004, Magic = 3005 };
enum Music : int { Town = 101, Wild = 102, Fight = 103 };
constexpr double HitPause = .08; // so that a blow at many is no noise
constexpr float Earshot = 900;   // from the middle of the screen; others fight elsewhere
constexpr std::pair<int, std::uint32_t> SkillEffects[] = {{1003, Fire}, {1006, Lightning}, {2001, Ice},
                                                          {2002, Fire}, {2003, Lightning}, {2006, Fire}};

// Camps decide only if both sides have one; with a 0 on either side, different categories are
// foes. So a player without a camp is a foe of monsters but not of other players. Nobody is his
// own foe, since both his camp and his category equal themselves, and onUseSkill relies on that
// when it goes through all objects, the caster included.
bool isFoeOf(const WorldObj& caster, const WorldObj& obj) {
    int own = caster.info()->record.camp, other = obj.info()->record.camp, category = obj.getCategory();
    if (category != ObjCategory::MONSTER && category != ObjCategory::HUMAN) return false;
    return own && other ? own != other : category != caster.getCategory();
}

// The hero can strike him.
bool isFoe(const WorldObj& obj) {
    const Hero* hero = the<WorldManager>().getHero();
    return hero && isFoeOf(*hero, obj);
}

// Foes are tested first, so a hostile player or monster gets the foe's colour and the second
// colour is left for peaceful ones.
Color nameColor(const WorldObj& obj) {
    if (isFoe(obj)) return Palette::COLOR_Q_T_Q_7;
    bool fights = obj.getCategory() == ObjCategory::HUMAN || obj.getCategory() == ObjCategory::MONSTER;
    return fights ? Palette::COLOR_1 : Palette::COLOR_8;
}

// Falls back step by step: a monster's own type, the avatar worn, an NPC's type if there is art
// for it, and at last a plain person chosen by career. A monster with a career skips the first
// step and is drawn like a player.
MovieName figureOf(const WorldObj& obj) {
    const ObjRecord& record = obj.info()->record;
    if (obj.getCategory() == ObjCategory::MONSTER && !record.career) // one with a career stands for a player
        return record.objType ? record.objType : PlainMonster;
    if (record.looks.avatarId) return record.looks.avatarId;
    if (obj.getCategory() == ObjCategory::NPC && MovieArt::look(record.objType)) return record.objType;
    return record.career == Magician ? PlainWoman : PlainMan;
}

// Death goes before everything else, whatever action the object still reports. The SitManager is
// asked without naming an object, so its answer is applied to the hero alone.
int actionOf(const WorldObj& obj) {
    if (obj.isDeath()) return Fallen;
    int action = obj.getAction();
    bool isHero = &obj == the<WorldManager>().getHero();
    if (action == ObjAction::STAND && isHero && the<SitManager>().isSitting()) return Sitting;
    bool casts = obj.getCategory() == ObjCategory::HUMAN && obj.info()->record.career == Magician;
    return action == ObjAction::ATTACK && casts ? Casting : action;
}

// 0 stands for being on foot; the callers test for it.
std::uint32_t mountOf(const WorldObj& obj) { return std::uint32_t(obj.getFiled("mountId")); }

bool isSet(std::string_view setting) { return the<SettingManager>().getSetting(setting); }

// In the hero's team, or in that of the copy.
bool isCompanion(const PlayerId& id) {
    return the<TeamsManager>().getMemberInfo(id) || the<CopyTeamManager>().getTempMemberList().contains(id);
}

bool showsSkillsOf(const WorldObj& obj) {
    return !isSet(&obj == the<WorldManager>().getHero() ? "hideSelfSkillEffect" : "hideOtherSkillEffect");
}

// Over a player's name. The best of a battle wear another one there, also their mirror images.
int titleOf(const WorldObj& obj) {
    if (isSet("hideTitle")) return 0;
    const ObjId& id = obj.getObjId();
    // An image's id is the player's id with one character in front, which is cut off to find the
    // title of the player himself.
    int ofBattle = the<CopyManager>().getPriorityTitle(ObjType::isImage(id) ? id.substr(1) : id);
    return ofBattle ? ofBattle : obj.info()->record.title;
}

// How high he sits on it.
float seatOf(const WorldObj& obj) {
    const MovieLook* mount = mountOf(obj) ? MovieArt::look(mountOf(obj)) : nullptr;
    return mount ? mount->seat : 0;
}

// Plays an effect once in front of a figure.
void playEffect(Node* at, std::uint32_t effect, float seconds, float y = 0, int direction = 0) {
    // The length is given for the whole effect and divided among its frames: .5 seconds over 10
    // frames makes .05 for each. The movie removes itself at its end, so callers keep no reference
    // to it.
    Ref<MoviePlayer> player = ZelkUtil::createMovie(
        {.movieName = effect, .parent = at, .y = y, .direction = direction, .playEndRemove = true, .zorder = 1});
    Movie* movie = player->getMovie();
    movie->playTime(seconds / float(movie->getTotalFrame()));
    player->play();
}

// Things that are no figures: gateways, what can be collected, what lies on the ground.
std::string pictureOf(const WorldObj& obj) {
    // An empty result means that the object is drawn as an animated figure; create chooses its
    // branch by that. The object's own picture wins over everything below.
    if (!obj.info()->picture.empty()) return obj.info()->picture;
    if (obj.getCategory() == ObjCategory::GATE) return "world/gate.png";
    auto thing = std::ranges::find(Things, obj.getObjType(), &std::pair<std::uint32_t, std::string_view>::first);
    if (thing != std::end(Things)) return std::string(thing->second);
    // Compares the upper 12 bits of the type, so that 0x60300000 to 0x603fffff all become herbs.
    // It has to stand before the last line, which would give those that are collected an item
    // icon.
    if (obj.getObjType() >> 20 == 0x603) return "world/herb.png";
    return obj.getCategory() == ObjCategory::COLLECT ? GameUtil::getItemIcon(obj.getObjType()) : "";
}

bool isHeard(Point at) { return distance(at, the<CameraManager>().position()) < Earshot; }

// Who stands lower on the screen stands in front.
int depth(Point at) { return clampTo<int>(-double(std::clamp(at.y, -1e6f, 1e6f))); }

// What lies on the ground to be picked up is seen even behind a house.
bool isItem(const WorldObj& obj) {
    return obj.getCategory() == ObjCategory::COLLECT && ObjType::isProp(obj.getObjType());
}

// Where the answers of the quiz are given, in its scene.
struct AnswerPlace {
    std::string_view letter;
    Color color;
    Point at;
};
std::vector<AnswerPlace> answerPlaces() {
    std::vector<AnswerPlace> places;
    int slot = 0;
    // The slot is counted up even when its flag is missing, so B keeps the second flag when there
    // is no first one.
    for (auto [letter, color] : {std::pair{"A", Color{70, 150, 220, 90}}, {"B", Color{224, 90, 80, 90}}})
        if (const WorldObj* flag = the<QuestionManager>().getFlag(++slot))
            places.push_back({letter, color, flag->getPosition()});
    return places;
}

// Where somebody stands, or will, so that no tree hides him.
std::vector<Point> placesOf(const WorldConfig* scene) {
    std::vector<Point> places;
    // The objects are those present at this moment; the configured places are added because
    // monsters may appear there later. Without a configuration only the former count.
    for (const auto& [id, obj] : the<WorldManager>().getQuarnel().getObjs()) places.push_back(obj->getPosition());
    if (scene)
        for (const auto& group : scene->monsterpos)
            for (const auto& [type, all] : group)
                for (const MapPos& place : all) places.push_back({place.x, place.y});
    return places;
}

// Whether something of that size hides nobody, stands on no road and not in another thing.
struct Plot {
    // The scene's middle, where two roads cross and the open place lies.
    Point middle{};
    std::vector<Point> people{};
    std::vector<AnswerPlace> answers{};
    // Grows while createGround plants, so each new thing is tested against those already accepted.
    std::vector<std::pair<Point, float>> things{}; // with their widths

    // The point is the foot of the thing, which rises from there by its height. All tests widen
    // the forbidden ground by half the thing's width, so that its sides stay clear too and not
    // just its foot.
    bool isFree(Point at, Size size) const {
        float half = size.width / 2;
        // The upright road and the round place. A thing 100 wide must stand at least 140 to the
        // side of the middle line and 380 away from the middle.
        if (std::abs(at.x - middle.x) < 90 + half || distance(at, middle) < 330 + half) return false;
        // The level road. With the middle at 800, a thing 200 high is refused when its foot is
        // between 470 and 950: from below its top would reach over the road.
        if (at.y < middle.y + 150 && at.y + size.height > middle.y - 130) return false;
        // Somebody with a greater y stands behind the thing and would be covered up to its height.
        // A strip of FreeAround is also kept before it and at both sides.
        for (Point one : people)
            if (std::abs(one.x - at.x) < half + FreeAround && one.y > at.y - FreeAround && one.y < at.y + size.height)
                return false;
        for (const AnswerPlace& one : answers)
            if (std::abs(one.at.x - at.x) < half + QuizAnswerRange && at.y < one.at.y + QuizAnswerRange &&
                at.y + size.height > one.at.y - QuizAnswerRange)
                return false;
        // Two things may overlap in width if their feet are at least 120 apart in height, as one
        // then stands clearly behind the other.
        return std::none_of(things.begin(), things.end(), [&](const auto& other) {
            return std::abs(other.first.x - at.x) < half + other.second / 2 && std::abs(other.first.y - at.y) < 120;
        });
    }
};

} // namespace

// The same list serves for adding and removing, steered by the flag, so a handler entered here is
// also taken out again.
void WorldModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::WORLD_ENTER_END, &WorldModule::onEnterEnd, isRegister);
    addEvent(EventName::WORLD_OBJS_CHANGE, &WorldModule::updateObjs, isRegister);
    addEvent(EventName::HUMAN_PRIORITY_TITLE, &WorldModule::updateObjs, isRegister);
    addEvent(EventName::SETTING_SHOW_PLAYER, &WorldModule::onPlayersShown, isRegister);
    addEvent(EventName::MAP_SHOW_TARGET_HEADER_EVENT, &WorldModule::onSelected, isRegister);
    addEvent(EventName::SKILL_PAGE_START_CD, &WorldModule::onSkill, isRegister);
    addEvent(EventName::MAP_OBJ_DEAD, &WorldModule::onDead, isRegister);
    registerCmd(&WorldModule::onUseSkill, isRegister);
    addEvent(EventName::MAP_ADD_OBJ_DISPLAY, &WorldModule::onDisplay, isRegister);
}

void WorldModule::doLoad(const Data& loadData) {
    // The base class goes first, because _root is needed right after. If the hero is already in a
    // world the ground is built at once; otherwise a world is entered and WORLD_ENTER_END leads to
    // onEnterEnd.
    UIModule::doLoad(loadData);
    _map = _root->add<Node>();
    _playersShown = int(the<SettingManager>().getNumber("showPlayer"));
    auto& world = the<WorldManager>();
    if (world.getHero()) onEnterEnd();
    else world.enterWorld({.worldId = the<RoleManager>().getSceneId()});
}

void WorldModule::doUnLoad(const Data& loadData) {
    // The figures go while their nodes still exist. Afterwards the pointers are emptied, and
    // updateObjs and onSelected test _objs and _mark, so a late call to them finds nothing to do.
    for (auto& [id, figure] : _figures) drop(figure);
    _figures.clear();
    UIModule::doUnLoad(loadData);
    _map = _objs = nullptr, _mark = _goal = nullptr;
    _things.clear();
}

// The order matters: createGround makes _objs, updateObjs fills it with figures, and onFrame gives
// them their places, since create leaves them at the origin. Only then is loading reported as
// complete, so the first picture is already right.
void WorldModule::onEnterEnd() {
    bool isTown = the<WorldManager>().getQuarnel().getWorldId() == CopyDef::RoastID;
    the<AudioManager>().playMusic(isTown ? Town : the<RoleManager>().getCopyId() ? Fight : Wild);
    createGround();
    updateObjs();
    onFrame();
    the<EventManager>().dispatchEvent(EventName::WORLD_LOADING, 100);
}

// Where nobody can go the ground grows dark, from the scene's edge outwards.
void WorldModule::shadeBeyond() {
    // Eight rings of 12 units make a soft border of 96, and the last call fills the rest up to the
    // outer edge. The border must stay narrower than the smallest margin, 150 below, or that last
    // ring would get negative sizes.
    constexpr int Steps = 9;
    constexpr float StepWidth = 12;
    auto* shade = _map->add<Drawing>();
    // The side boxes take the full height and the other two only the width between them. So no two
    // boxes overlap in the corners, where translucent colour would otherwise show darker.
    auto ring = [&](const Rect& in, const Rect& out, Color color) {
        shade->box({out.x, out.y, in.x - out.x, out.height}, color);
        shade->box({in.right(), out.y, out.right() - in.right(), out.height}, color);
        shade->box({in.x, out.y, in.width, in.y - out.y}, color);
        shade->box({in.x, in.top(), in.width, out.top() - in.top()}, color);
    };
    Rect in{0, 0, _size.width, _size.height};
    for (int step = 1; step < Steps; ++step) {
        Rect out{in.x - StepWidth, in.y - StepWidth, in.width + 2 * StepWidth, in.height + 2 * StepWidth};
        Color color = BeyondShade;
        // Starts from the full alpha in each round: 36 becomes 4 in the first ring, 8 in the
        // second and 32 in the eighth.
        color.a = std::uint8_t(color.a * step / Steps);
        // Draws between the former rectangle and the new one, and makes the new one the inner edge
        // of the next round.
        ring(std::exchange(in, out), out, color);
    }
    ring(in,
         {-BeyondLeft, -BeyondBelow, _size.width + BeyondLeft + BeyondRight, _size.height + BeyondBelow + BeyondAbove},
         BeyondShade);
}

// The same scene always looks the same.
void WorldModule::createGround() {
    // Also runs when one world follows another, so the old scene is cleared first. Figures are
    // dropped before removeChildren, as their nodes hang below _map, and _things would otherwise
    // keep old plants that onFrame goes on testing.
    for (auto& [id, figure] : _figures) drop(figure);
    _figures.clear();
    _map->removeChildren();
    _things.clear();
    int scene = the<WorldManager>().getQuarnel().getWorldId();
    const WorldConfig* cfg = the<WorldManager>().getWorldCfg(scene);
    Extent extent = cfg && cfg->maxRect.width > 0 ? cfg->maxRect : UsualSize;
    Size size{float(extent.width), float(extent.height)};
    Point middle{size.width / 2, size.height / 2};

    // Has to be set before shadeBeyond below, and follow limits the camera by it.
    _size = size;

    const Place& place = Place::of(scene);
    // The usual scene of 2400 x 1600 becomes 3020 x 2140 with its margins. The tiles fill all of
    // it and take the taps, while the scene's own origin stays at 0, 0.
    Size whole{size.width + BeyondLeft + BeyondRight, size.height + BeyondBelow + BeyondAbove};
    auto* tiles = _map->add<Tiles>(place.ground)->size(whole)->pos(-BeyondLeft, -BeyondBelow);
    tiles->onTouch({this, &WorldModule::onGroundTap});
    auto* ground = _map->add<Drawing>();
    ground->size(size);
    // Seeded with the scene's id, so the same numbers come in the same order each time. One more
    // or one fewer draw anywhere shifts all that follow and changes the look of the scenes.
    std::mt19937 random{unsigned(scene)};
    // Built on the bare generator, whose sequence the standard fixes, whereas the distributions of
    // the library may differ between platforms. A draw of 5000 between 40 and 2360 gives 1200; the
    // upper end itself isn't reached.
    auto any = [&random](float from, float to) { return from + (to - from) * float(random() % 10000) / 10000; };
    place.pave(ground, size, {-BeyondLeft, -BeyondBelow, whole.width, whole.height});
    std::vector<AnswerPlace> answers = answerPlaces();
    for (const AnswerPlace& answer : answers) {
        // Two translucent discs lie on each other, so the area looks stronger inside and keeps a
        // paler rim 14 wide.
        ground->circle(answer.at, QuizAnswerRange, answer.color, 64);
        ground->circle(answer.at, QuizAnswerRange - 14, answer.color, 64);
        _map->add<Label>(answer.letter, 130.f, Color{255, 255, 255, 190})
            ->anchor(.5f, .5f)
            ->pos(answer.at.x, answer.at.y - QuizAnswerRange / 2); // before its flag
    }
    shadeBeyond();

    _goal = _map->add<Sprite>("world/goal.png")->visible(false);
    _mark = _map->add<Sprite>("world/mark.png")->visible(false);
    _map->add<Footmarks>();
    // Lies above ground, goal, mark and footmarks. Plants and figures are both its children,
    // because only then can depth decide which of them covers the other.
    _objs = _map->add<Node>()->z(1);
    // The anchor lies a little above the lower edge of the picture, so that its foot and not its
    // margin stands on the point. Only things higher than HidesFrom are remembered, which keeps
    // the test in onFrame short.
    auto plant = [&](std::string_view picture, Point at) {
        auto* thing = _objs->add<Sprite>(picture)->anchor(.5f, .05f)->pos(at)->z(depth(at));
        if (thing->height() > HidesFrom) _things.push_back(thing);
    };
    if (!place.hall.empty()) plant(place.hall, {middle.x, middle.y + 300});
    // Four posts round the middle: with the middle at 1200, 800 they stand at 985 and 1415 across
    // and at 650 and 950 in height.
    for (float side : {-1.f, 1.f})
        for (float up : {-1.f, 1.f})
            if (!place.post.empty()) plant(place.post, middle + Point{side * 215, up * 150});
    Plot plot{.middle = middle, .people = placesOf(cfg), .answers = answers};
    // Counts tries, not things: a refused place isn't replaced by another, so crowded scenes get
    // fewer plants.
    for (int i = int(size.width * size.height / GroundOfAThing); i > 0 && !place.things.empty(); --i) {
        const std::string& thing = place.things[random() % place.things.size()];
        Size its = the<PictureCache>().get(thing)->size;
        // Both coordinates are drawn before the place is judged, and braces fix their order. A
        // refused place thus uses up as many numbers as an accepted one and doesn't shift the
        // later draws.
        Point at{any(40, size.width - 40), any(40, size.height - 160)};
        if (!plot.isFree(at, its)) continue;
        plant(thing, at);
        plot.things.push_back({at, its.width});
    }
    _map->onFrame({this, &WorldModule::onFrame});
}

// ---- who is there

WorldModule::Figure WorldModule::create(const WorldObj& obj) {
    // What is stored here of name, looks, foe, mount and title is what updateObjs compares later.
    // A value shown by this method but not stored and compared would stay as it was when the
    // object changes.
    Figure figure;
    figure.node = _objs->add<Node>();
    figure.name = obj.getObjName();
    figure.looks = obj.info()->record.looks;
    figure.isFoe = isFoe(obj);
    std::string picture = pictureOf(obj);
    float tall = FigureHeight, wide = LeastTouch;
    if (!picture.empty()) {
        auto* thing = figure.node->add<Sprite>(picture);
        thing->anchor(.5f, .05f)->scale(isItem(obj) ? ItemScale : obj.info()->scale);
        // Only 95 percent of the picture rises above the foot, because of the anchor. An item 200
        // high at scale .7 counts as 200 * .7 * .95 = 133.
        tall = thing->height() * thing->scale() * .95f;
        wide = std::max(wide, thing->width() * thing->scale());
    } else {
        const MovieLook* look = MovieArt::look(figureOf(obj).id());
        // Order from back to front: followers -4, shadow -3, mount -2, wings -1, then the body,
        // and the weapon at 1. showAct moves the wings before the body when the back is seen.
        if (look && look->shadow > 0) figure.node->add<Sprite>("figure/shadow.png")->scale(look->shadow)->z(-3);
        figure.movie = ZelkUtil::playMovie({.movieName = figureOf(obj),
                                            .parent = figure.node.get(),
                                            .action = ObjAction::STAND,
                                            .direction = obj.direction(),
                                            .loopTime = -1});
        bool isPerson = !look || look->kind == "person"; // and has hands, a back and a seat
        // Returns null for figures that are no persons, for id 0 and for ids without art, so each
        // part must be tested before use.
        auto part = [&](std::uint32_t movie, int order) -> Ref<MoviePlayer> {
            if (!isPerson || !movie || !MovieArt::look(movie)) return nullptr;
            return ZelkUtil::playMovie({.movieName = movie,
                                        .parent = figure.node.get(),
                                        .action = OnMount,
                                        .direction = obj.direction(),
                                        .loopTime = -1,
                                        .zorder = order});
        };
        if (obj.info()->scale != 1) figure.movie->getContainer()->scale(obj.info()->scale);
        if (obj.getCategory() == ObjCategory::HUMAN) figure.followers = figure.node->add<Followers>()->z(-4);
        // The id is kept even if no movie comes of it; otherwise updateObjs would see a difference
        // every time and build the figure anew.
        figure.mount = part(figure.mountId = mountOf(obj), -2);
        figure.wings = part(obj.info()->record.looks.wingId, -1);
        figure.weapon = part(obj.info()->record.looks.weaponId, 1);
    }
    // Taken before updateObjs compares hit points, so a newcomer who is already wounded shows no
    // hit.
    figure.hp = obj.getHp();
    Rect box = figure.movie ? figure.movie->getMovie()->box() : Rect{0, 0, wide, tall};
    figure.width = box.width, figure.height = box.height;
    // Height of the life bar, from which name and title are placed. A movie box reaching up to 160
    // at scale 1 on a mount with seat 60 gives 160 + 60 + 12 = 232. For a picture the scale is
    // already contained in tall, so it isn't applied twice.
    float head = (box.y + box.height) * (figure.movie ? obj.info()->scale : 1) + (figure.mount ? seatOf(obj) : 0) + 12;
    // An object with a picture of its own has its name below its foot, at -36 + 16 = -20.
    float nameAt = obj.info()->picture.empty() ? head : -36;
    figure.node->add<Label>(figure.name, 18.f, nameColor(obj))
        ->outline({20, 30, 40, 255})
        ->anchor(.5f, .5f)
        ->pos(0, nameAt + 16);
    // The title is stored within the call, also when it is 0 and no node is returned.
    if (Node* title = GameUtil::getPlotBossTitleNode(figure.node.get(), figure.title = titleOf(obj)))
        title->anchor(.5f, .5f)->pos(0, head + 46);
    if (std::int64_t left = obj.getFiled("GatherTime"))
        figure.node->add<Countdown>(16.f, Palette::COLOR_NEW_3, CountdownOptions{"%s", "", DateUtil::getTimeStr3})
            ->lasts(double(left))
            ->outline({20, 30, 40, 255})
            ->anchor(.5f, .5f)
            ->pos(0, nameAt - 4);
    bool isHero = obj.getObjId() == the<WorldManager>().getQuarnel().getHeroId();
    // Others have no bar, so figure.life stays null for them and updateObjs tests it.
    if (obj.getCategory() == ObjCategory::MONSTER || isHero || figure.isFoe) {
        figure.node->add<ColorLayer>(Color{0, 0, 0, 130}, Size{84, 9})->pos(0, head);
        figure.life = figure.node
                          ->add<ProgressBar>(figure.isFoe ? "#common2plist/shijieboss_xuetiao.png"
                                                          : "#common2plist/tongyong_jindutiao.png",
                                             Size{80, 5})
                          ->pos(0, head);
    }
    // Neither the hero nor a marker gets a touch area, so they can't be selected by a tap.
    if (isHero || obj.getCategory() == ObjCategory::MARKER) return figure;
    float solid = obj.info()->picture.empty() ? .7f : .5f; // things have more air around them
    auto* touch = figure.node->add<Node>()->size({std::max(LeastTouch, box.width * solid), head})->anchor(.5f, 0);
    // Id and category are copied into the callback, because it outlives this call and must not
    // hold on to the object.
    touch->onTap({this, [this, id = obj.getObjId(), category = obj.getCategory()] { onFigureTap(id, category); }});
    return figure;
}

// He walks up to things, and to whom he has a task with.
void WorldModule::onFigureTap(const ObjId& id, int category) {
    // Gateways and things to collect are only walked to and never become the selected object;
    // everybody else is selected, also when a task then leads the hero to him.
    if (category == ObjCategory::GATE || category == ObjCategory::COLLECT) return walkHere({.toObjId = id});
    auto& world = the<WorldManager>();
    if (id != the<TargetManager>().getCurrSelectObjId()) world.leaveNpc();
    if (category == ObjCategory::NPC) world.selectObj(""); // each tap counts
    world.selectObj(id);
    if (Ref<TaskData> task = the<TaskManager>().taskWith(id)) the<TaskManager>().findWayOrTransfer(*task);
}

// Leaves the entry in _figures, with a node no longer on the screen. The caller has to erase it or
// put a new figure in its place at once.
void WorldModule::drop(Figure& figure) {
    for (const Ref<MoviePlayer>& part : {figure.movie, figure.mount, figure.wings, figure.weapon})
        if (part) part->dispose();
    figure.node->remove();
}

// Brings _figures in line with the objects of the world and may be called at any time and
// repeatedly. Figures whose object has gone are dropped, new ones made, and those whose outward
// look has changed are built anew as a whole; hit points, followers and visibility are refreshed
// in place.
void WorldModule::updateObjs() {
    // Objects may change before a ground has been built, or after unloading.
    if (!_objs) return;
    const auto& objs = the<WorldManager>().getQuarnel().getObjs();
    for (auto entry = _figures.begin(); entry != _figures.end();) {
        bool stays = objs.contains(entry->first);
        if (!stays) drop(entry->second);
        entry = stays ? std::next(entry) : _figures.erase(entry);
    }
    int players = 0;
    for (const auto& [id, obj] : objs) {
        // A new entry is still blank and has no node, which drop would need. That is why a new
        // figure never counts as changed.
        auto [figure, isNew] = _figures.try_emplace(id);
        bool changes = !isNew && (figure->second.mountId != mountOf(*obj) || figure->second.title != titleOf(*obj) ||
                                  figure->second.looks != obj->info()->record.looks ||
                                  figure->second.isFoe != isFoe(*obj) || figure->second.name != obj->getObjName());
        // What onDisplay has hung on the old node goes with it. The new one gets its place in the
        // next onFrame.
        if (changes) drop(figure->second);
        if (isNew || changes) figure->second = create(*obj);
        if (Followers* followers = figure->second.followers)
            followers->show(isSet("hidePet") ? 0 : std::uint32_t(obj->getFiled("petId")),
                            isSet("hideMagicWp") ? 0 : std::uint32_t(obj->getFiled("magicWeaponId")));
        int category = obj->getCategory();
        bool isOther = category == ObjCategory::HUMAN && obj.get() != the<WorldManager>().getHero();
        bool isUnwanted = category == ObjCategory::MONSTER && isSet("hideMonster");
        // A hidden companion isn't counted, as the second test is then skipped. With _playersShown
        // at 20 and two companions hidden, 20 others still appear, the first in the order of the
        // map of objects.
        if (isOther) isUnwanted = (isSet("hideCompanion") && isCompanion(id)) || ++players > _playersShown;
        figure->second.node->visible(!isUnwanted && !the<ViewManager>().isHidden(category));
        // Stores the new value and compares it with the old one in one go: from 500 to 420 shows a
        // hit, from 420 to 500 nothing.
        if (std::int64_t before = std::exchange(figure->second.hp, obj->getHp()); obj->getHp() < before)
            showHit(figure->second);
        // The lower limit of 1 prevents a division by zero for objects without a maximum.
        if (figure->second.life)
            figure->second.life->percent(100 * float(obj->getHp()) / float(std::max<std::int64_t>(1, obj->getMaxHp())));
    }
    // The selected object may be among those that have gone, and its mark has to vanish with it.
    onSelected();
}

void WorldModule::showHit(const Figure& figure) {
    // Its middle lies at 55 percent of the figure's height: for 160 it starts at 88 - 60 = 28. The
    // spark comes with each hit; only the sound below is limited by time and distance.
    playEffect(figure.node.get(), Spark, .25f, figure.height * .55f - SparkHeight / 2);
    double now = the<Clock>().running();
    if (now < _lastHit + HitPause || !isHeard(figure.node->pos())) return;
    _lastHit = now;
    the<AudioManager>().playAudio(Hit);
}

void WorldModule::onDead(const Ref<WorldObj>& obj) {
    if (!obj) return;
    // The hero's death is heard from any distance, a monster's only near the middle of the screen,
    // and that of other players not at all.
    bool isHero = obj.get() == the<WorldManager>().getHero();
    if (isHero || (obj->getCategory() == ObjCategory::MONSTER && isHeard(obj->getPosition())))
        the<AudioManager>().playAudio(isHero ? HeroDies : MonsterFalls);
}

void WorldModule::onPlayersShown(int count) {
    _playersShown = count;
    updateObjs();
}

// Runs for each figure in each frame, so it touches the movies only when action or direction has
// changed. What depends on time, the followers and the pause after a blow, is handled before that
// early return.
void WorldModule::showAct(Figure& figure, const WorldObj& obj) {
    if (!figure.movie) return;
    int action = actionOf(obj);
    if (figure.followers) figure.followers->follow(action, obj.direction());
    bool strikes = action == ObjAction::ATTACK || action == Casting;
    double now = the<Clock>().running();
    // Renewed in every frame of the attack, so the pause is counted from its end and not from its
    // beginning.
    if (strikes) figure.onFootUntil = now + FightPause;
    // He gets off for whatever he can't do on his mount, and stays on his feet between two blows.
    bool rides = figure.mount && now >= figure.onFootUntil && (action == ObjAction::STAND || action == ObjAction::RUN);
    // The riding action replaces the reported one before the comparison. So mounting again after a
    // fight counts as a change, although the object has been standing all the time.
    if (rides) action = action == ObjAction::RUN ? Riding : OnMount;
    if (action == figure.action && obj.direction() == figure.direction) return;
    figure.movie->setMovieName(figureOf(obj), action, obj.direction());
    Movie* movie = figure.movie->getMovie();
    // A blow fills BlowTime whatever its number of frames: 10 frames get .05 seconds each. Riding
    // never coincides with it, since it needs standing or running.
    float pace = strikes ? BlowTime / float(movie->getTotalFrame()) : 0;
    // The body is lifted to the seat first; wings and weapon copy its position below and have to
    // come after it.
    movie->playTime(pace)->pos(0, rides ? seatOf(obj) : 0);
    if (figure.mount) {
        figure.mount->setMovieName(figure.mountId, action, obj.direction());
        figure.mount->getMovie()->visible(rides);
    }
    if (figure.wings) { // on his back, which is turned to us while he walks away
        bool isAway = obj.direction() >= 4 && obj.direction() <= 6;
        figure.wings->setMovieName(obj.info()->record.looks.wingId, ObjAction::STAND, obj.direction());
        figure.wings->getMovie()->pos(movie->pos())->visible(!obj.isDeath());
        figure.wings->getContainer()->z(isAway ? 1 : -1);
    }
    if (figure.weapon) {
        figure.weapon->setMovieName(obj.info()->record.looks.weaponId, action, obj.direction());
        figure.weapon->getMovie()->playTime(pace)->pos(movie->pos());
    }
    // Compares with the previous action and must therefore precede the last line. Turning round
    // during a blow sets the movies again but gives no second arc. Magicians have none, as their
    // action is Casting.
    bool isBlow = action == ObjAction::ATTACK && action != figure.action;
    if (isBlow && obj.getCategory() == ObjCategory::HUMAN && showsSkillsOf(obj))
        playEffect(figure.node.get(), Arc, BlowTime, 0, obj.direction());
    figure.action = action, figure.direction = obj.direction();
}

// The hero has cast a skill: it shows at whom he has aimed.
void WorldModule::onSkill(const SkillIdEvent& skill) {
    auto effect = std::ranges::find(SkillEffects, skill.id, &std::pair<int, std::uint32_t>::first);
    // A skill without an entry in the table sounds like a swing. The sound comes even if the
    // hero's skill effects are hidden.
    the<AudioManager>().playAudio(effect == std::end(SkillEffects) ? Swing : Magic);
    if (!isSet("hideSelfSkillEffect")) showSkill(the<TargetManager>().getCurrSelectObjId(), skill.id);
}

// Somebody else has. At whom he has aimed isn't told, so it shows at the nearest foe, best the one whom he faces.
void WorldModule::onUseSkill(const GCUseSkillNotify& notify) {
    const GameWorld& world = the<WorldManager>().getQuarnel();
    const WorldObj* caster = world.getObj(notify.casterId);
    // The hero's own skills are shown by onSkill, which knows the target; here they would appear
    // twice.
    if (!caster || caster == world.getHero() || !showsSkillsOf(*caster)) return;
    // Shrinks to the best value found so far. A faced foe 800 away counts 320 and wins against one
    // at 350 whom the caster doesn't face.
    float reach = SkillReach;
    const WorldObj* nearest = nullptr;
    for (const auto& [id, obj] : world.getObjs()) {
        if (obj->isDeath() || !isFoeOf(*caster, *obj)) continue;
        Point from = caster->getPosition(), at = obj->getPosition();
        bool isFaced = ObjDirection::towards(from, at) == caster->direction();
        if (float way = distance(from, at) * (isFaced ? .4f : 1); way < reach) nearest = obj.get(), reach = way;
    }
    if (nearest) showSkill(nearest->getObjId(), notify.skillType);
}

void WorldModule::showSkill(const ObjId& at, int skillId) {
    auto target = _figures.find(at);
    // Covers both no selection and a target that has no figure; nothing is shown then.
    if (target == _figures.end()) return;
    for (auto [id, effect] : SkillEffects)
        if (id == skillId) playEffect(target->second.node.get(), effect, .6f);
}

// What the camera looks at stands in the middle, except near the edges of the map.
void WorldModule::follow(Point at) {
    Size screen = the<Scene>().size();
    // Gives the map's position along one axis, the negative of the point shown in the middle. With
    // a view of 1280 the middle stays between 640 - 280 = 360 and 2400 + 340 - 640 = 2100, so a
    // hero at 100 yields -360. If the view is larger than scene and margins together, the limits
    // cross and the scene is centred instead.
    auto offset = [](float at, float view, float before, float whole, float after) {
        float least = view / 2 - before, most = whole + after - view / 2;
        return least > most ? -whole / 2 : -std::clamp(at, least, most);
    };
    Point to{offset(at.x, screen.width, BeyondLeft, _size.width, BeyondRight),
             offset(at.y + FigureHeight * .85f, screen.height, BeyondBelow, _size.height, BeyondAbove)};
    // By whole pixels, so that the ground can be copied and nothing on it trembles.
    to = {PictureCache::onPixel(to.x), PictureCache::onPixel(to.y)};
    if (to == _map->pos()) return;
    _map->pos(to);
    // Moves along with the map's origin, so that what is placed there by the map's coordinates
    // stays over its spot.
    the<LayerManager>().getLayer(LAYER::OBJECT_LAYER)->pos(_map->toScreen({}));
}

// Shows on somebody and goes with him.
void WorldModule::onDisplay(const ObjDisplayEvent& display) {
    // The node becomes a child of the figure's node and so needs no moving of its own.
    auto found = _figures.find(display.objId);
    if (found != _figures.end() && display.node) found->second.node->addChild(display.node.get());
}

// Positions come first, because the tests for covering below use the nodes' places. An object that
// has no figure yet is passed over until updateObjs has made one.
void WorldModule::onFrame() {
    const GameWorld& world = the<WorldManager>().getQuarnel();
    for (const auto& [id, obj] : world.getObjs()) {
        auto found = _figures.find(id);
        if (found == _figures.end()) continue;
        Point at = obj->getPosition();
        bool isHero = obj.get() == world.getHero(); // in front of who stands where he does
        // The order changes only together with the place. Depths within the scene are 0 or less,
        // so an item with 1 lies above houses and people.
        if (at != found->second.node->pos()) found->second.node->pos(at)->z(isItem(*obj) ? 1 : depth(at) + isHero);
        showAct(found->second, *obj);
    }
    const Hero* hero = world.getHero();
    if (!hero) return;
    follow(the<CameraManager>().position());
    // What stands before the hero lets him show through.
    auto letShow = [stands = hero->getPosition()](Node& node, Size size) {
        Point way = stands - node.pos();
        // A tree at 400 that is 300 high hides the hero while he stands above 400 and below 640,
        // within half its width to either side. The hero's own node has just been put where he
        // stands, so the difference is 0 and he never fades himself.
        bool hides = way.y > 0 && way.y < size.height * .8f && std::abs(way.x) < size.width / 2;
        if (float opacity = hides ? Translucent : 255; node.opacity() != opacity)
            node.cascadeOpacity(true)->opacity(opacity);
    };
    // Figures up to 192 high are left as they are; only larger ones can cover the hero to any
    // extent.
    for (auto& [id, figure] : _figures)
        if (figure.height > FigureHeight * 1.2f) letShow(*figure.node, {figure.width, figure.height});
    for (const Ref<Node>& thing : _things) letShow(*thing, {thing->width(), thing->height()});
    // Vanishes as soon as he no longer walks, whether he has arrived or was stopped, and also if a
    // tap didn't set him moving.
    if (_goal->visible() && !hero->isWalking()) _goal->visible(false);
    if (const WorldObj* selected = world.getObj(the<TargetManager>().getCurrSelectObjId());
        selected && _mark->visible())
        _mark->pos(selected->getPosition());
}

// Called on a new selection and at the end of updateObjs. It decides whether the mark is visible;
// onFrame only moves a visible one along.
void WorldModule::onSelected() {
    if (!_mark) return;
    const WorldObj* selected = the<WorldManager>().getQuarnel().getObj(the<TargetManager>().getCurrSelectObjId());
    _mark->visible(selected != nullptr);
    if (selected) _mark->pos(selected->getPosition());
}

void WorldModule::onGroundTap(const TouchEvent& event) {
    // Only the first contact counts, so dragging or lifting the finger gives no further orders.
    if (event.phase != TouchEvent::Began) return;
    Point at = _map->fromScreen(event.at);
    the<WorldManager>().walkHero(at);
    // The flag appears a third too large and shrinks to its size within .2 seconds, which answers
    // the tap at once.
    _goal->pos(at)->visible(true)->scale(1.3f)->run(scaleTo(.2f, 1));
}

} // namespace zk
