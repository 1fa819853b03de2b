/*
 * Builds a small map of the current scene in a window and turns taps on it into requests to walk
 * there. doLoad works out _scale first, because onMap() and all that is placed afterwards depend
 * on it, while a tap on open ground is divided by it to get back to the scene. The marks collected
 * in _marks serve twice: to keep names apart while they are added and to find what a tap meant.
 * The hero's picture follows him on every frame.
 */
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/window/Window.h"
#include "module/modules/WorldModule/Place.h"
#include "module/util/Palette.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr Size MostRoom{1000, 540}, Frame{48, 92}; // for the map, and what the window takes around it
constexpr float HeroRadius = 15, DotRadius = 6, NameBelow = 16;
constexpr Point Reach{45, 22}; // of a mark, for a finger
constexpr Color Edge{20, 30, 38, 255}, Ring{255, 255, 255, 255};

// The map of the scene that the hero stands in: its ways out, its people and monsters, and himself. A tap sends him
// there.
class SmallMapModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::WORLD_ENTER_END, &SmallMapModule::onEntered, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Marks of an earlier load would still catch taps and push names aside.
        _marks.clear();
        _scene = the<WorldManager>().getQuarnel().getWorldId();
        const WorldConfig* scene = the<WorldCfgManager>().getWorldCfg(_scene);
        // The size is a divisor below, so an empty scene cannot be shown.
        if (!scene || scene->maxRect.width <= 0 || scene->maxRect.height <= 0) return closeSelf();
        Size size{float(scene->maxRect.width), float(scene->maxRect.height)};
        // The tighter side decides: 4000 by 3000 gives the smaller of 0.25 and 0.18, hence a map
        // of 720 by 540.
        _scale = std::min(MostRoom.width / size.width, MostRoom.height / size.height);
        Size shown{size.width * _scale, size.height * _scale};
        auto* window = _root->add<Window>(Size{shown.width + Frame.width, shown.height + Frame.height},
                                          scene->sceneName, WindowType::SecondLevel);
        window->onClose({this, &SmallMapModule::closeSelf});
        _map = window->add<ClipNode>(shown)->anchor(.5f, .5f)->pos(window->area().middle());
        _map->onTouch({this, &SmallMapModule::onTouch});
        addGround(*scene, size);
        // Stays hidden until go() puts it at the first goal.
        _goal = _map->add<Sprite>("world/goal.png")->scale(.5f)->visible(false);
        addMonsters(*scene);
        addPeople();
        addHero();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &SmallMapModule::closeSelf});
    }

private:
    void onEntered() {
        // Entering the same scene again leaves the map open, since what it shows still holds.
        if (the<WorldManager>().getQuarnel().getWorldId() != _scene) closeSelf(); // he went through a gateway
    }
    void addGround(const WorldConfig& scene, Size size) {
        constexpr float Fine = .5f; // its tiles, of which the scene's own size would leave only lines
        const MapConfig* map = the<WorldCfgManager>().getMapCfg(scene.mapCfg);
        const Place& place = Place::of(_scene);
        // The node is made twice as large and then scaled by half, so it still covers the map
        // exactly, with tiles at half their size.
        _map->add<Tiles>(map ? map->middleImage : place.ground)
            ->size(_map->width() / Fine, _map->height() / Fine)
            ->scale(Fine);
        // The roads are drawn in the scene's own measures, and the scale of the node shrinks their
        // lengths and widths together.
        place.pave(_map->add<Drawing>()->scale(_scale), size, {0, 0, size.width, size.height});
    }
    void addMonsters(const WorldConfig& scene) {
        // Each entry gets one mark, at the middle one of its grounds: of five, the one at index 2.
        // It carries only a point, while people and gateways also give the id of the object to go
        // to.
        for (const auto& group : scene.monsterpos)
            for (const auto& [monsterId, grounds] : group)
                if (const MonsterConfig* monster = the<CopyManager>().getMonsterCfg(monsterId);
                    monster && !grounds.empty())
                    addMark(monster->name, Palette::COLOR_NEW_14, {.worldPt = grounds[grounds.size() / 2]});
    }
    void addPeople() {
        const GlobalWorldConfig* layout = the<WorldCfgManager>().getGlobalWorldCfg(_scene);
        if (!layout) return;
        for (const ObjLayout& npc : layout->npcLayout)
            addMark(npc.ObjName, Palette::COLOR_8, {.worldPt = {npc.X, npc.Y}, .toObjId = npc.ObjId});
        for (const ObjLayout& gate : layout->gateWayLayout)
            addMark(gate.ObjName, Palette::COLOR_NEW_10, {.worldPt = {gate.X, gate.Y}, .toObjId = gate.ObjId});
    }
    void addMark(const std::string& name, Color color, FindWayEvent way) {
        auto* mark = _map->add<Drawing>()->pos(onMap({way.worldPt.x, way.worldPt.y}));
        mark->circle({}, DotRadius + 2, Edge)->circle({}, DotRadius, color);
        // Without a space find() gives npos, and the whole name stays.
        std::string brief = name.substr(0, name.find(' ')); // of "铁匠 石破山" what he does
        auto* label = mark->add<Label>(brief, 16.f, color)->outline(Edge)->anchor(.5f, .5f);
        // Keeps the name inside the map: with a half width of 34, a mark at 10 gets its name
        // centred at 34, which is 24 to the right of the dot. The inner max covers a name wider
        // than the map, as clamp needs a lower bound no greater than the upper.
        float half = label->width() / 2 + 4, x = std::clamp(mark->x(), half, std::max(half, _map->width() - half));
        label->pos(x - mark->x(), -NameBelow);
        // Computed on each call, as the label may still move. It is in the map's coordinates, so
        // that names of different marks can be compared.
        auto area = [&] { return mark->toParent().apply(label->box()); };
        // Only marks added earlier are looked at, so the order of adding decides whose name gives
        // way.
        if (std::ranges::any_of(_marks, [&](const Mark& other) { return !other.name.intersected(area()).empty(); }))
            label->y(NameBelow); // above his dot
        _marks.push_back({mark->pos(), area(), std::move(way)});
    }
    void addHero() {
        const Hero* hero = the<WorldManager>().getHero();
        if (!hero) return;
        _hero = _map->add<Node>();
        _hero->add<Drawing>()->circle({}, HeroRadius + 2, Ring);
        _hero->add<RoundPicture>(
            UIUtil::getPlayerHead(hero->getObjId(), false, int(the<RoleManager>().getProp(RoleProp::career))),
            HeroRadius);
        _hero->onFrame({this, &SmallMapModule::follow});
        // Puts him in place at once, without waiting for the next frame.
        follow();
    }
    void follow() {
        // The hero is asked for each time and not kept, as he may be gone while the map is open.
        if (const Hero* hero = the<WorldManager>().getHero()) _hero->pos(onMap(hero->getPosition()));
    }

    // Some stand close together: the nearest one is meant.
    void onTouch(const TouchEvent& event) {
        if (!event.isTap()) return;
        Point at = _map->fromScreen(event.at);
        const Mark* meant = nullptr;
        // A mark counts within 45 to either side and 22 up or down. At equal distance the one
        // added first stays.
        for (const Mark& mark : _marks)
            if (std::abs(at.x - mark.place.x) <= Reach.x && std::abs(at.y - mark.place.y) <= Reach.y &&
                (!meant || distance(at, mark.place) < distance(at, meant->place)))
                meant = &mark;
        // At a scale of 0.18, a tap at (180, 90) on open ground means (1000, 500) in the scene.
        go(meant ? meant->way : FindWayEvent{.worldPt = {at.x / _scale, at.y / _scale}});
    }
    void go(FindWayEvent way) {
        // Neither the marks nor a free tap carry the scene, so it is filled in here for both.
        way.worldId = _scene;
        _goal->pos(onMap({way.worldPt.x, way.worldPt.y}))->visible(true);
        the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ, way);
    }
    Point onMap(Point place) const { return {place.x * _scale, place.y * _scale}; }

    struct Mark {
        Point place; // on the map, as its name
        Rect name;
        FindWayEvent way;
    };

    int _scene = 0;
    float _scale = 1; // of the scene
    std::vector<Mark> _marks;
    Node *_map = nullptr, *_hero = nullptr, *_goal = nullptr;
};

} // namespace
ZK_MODULE(SmallMapModule)
} // namespace zk
