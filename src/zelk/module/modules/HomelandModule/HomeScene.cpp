/*
 * Furnishes the home scene and offers what can be done at the spot where the hero stands. Entering
 * a home starts a timer that calls build() and look(); messages about the home call build() as
 * well. build() gathers the full list of things from HomelandManager and the tables and hands it
 * to SceneThings in one go. look() compares the hero's place with what was last offered and acts
 * on a change. Taps that end in an arrival, and seeds let go over a bed, are turned into actions
 * on the home.
 */
#include "core/Tables.h"
#include "events/Copy.h"
#include "events/Module.h"
#include "events/World.h"
#include "loaddata/Homeland.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/common/fight/SceneThings.h"
#include "module/manager/NpcVisit.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/HomelandModule/boss/Beast.h"
#include "module/modules/HomelandModule/grass/GrassSeedSetModule.h"
#include "state/people/HomelandManager.h"
#include "state/world/HangupManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>
#include <charconv>
#include <utility>

namespace zk {
namespace {

using IconType = HomelandManager::IconType;

constexpr std::string_view Timer = "HomeScene_second", House = "home_house", Steward = "home_steward",
                           Tree = "home_tree", Spring = "home_spring", Garden = "home_garden", Bed = "home_bed_";
constexpr std::uint32_t StewardFigure = 0x60100005, Rabbit = 0x98300045, SuperRabbit = 0x98300046;
constexpr float BedReach = 95;
enum Panel : int { HomePanel = 1, BeastPanel, SpringPanel };

float far(const MapPos& place, Point at) { return distance({place.x, place.y}, at); }

// Both the steward and the house lead here; whose home it is decides which talk opens.
void talk() {
    using Talk = HomelandManager::NpcTalkType;
    bool isOwn = the<HomelandManager>().isInMyHomeScene();
    the<ModuleManager>().open(HomeNpcTalkData{int(isOwn ? Talk::MainBuildNpc : Talk::OtherHome)});
}
const NpcVisit steward(Steward, [](const ObjId&) { talk(); });

// What a home looks like: the richer, the further it has been built. What the hero can do there is offered to him as he
// comes near, or when he taps it.
class HomeScene : public BaseManager {
public:
    void registerAll(bool isRegister) override {
        addEvent(EventName::WORLD_ENTER_END, &HomeScene::onEntered, isRegister);
        addEvent(EventName::HERO_ARRIVED, &HomeScene::onArrived, isRegister);
        addEvent(EventName::MODULABLE_UNLOAD, &HomeScene::onScreenClosed, isRegister);
        registerHome<GCGetHomeDataRsp, GCHomeReNameRsp, GCHomeUpDogStateNotify, GCHomeImageNotify, GCHomeUpgradeRsp,
                     GCHomeBuildWenRsp, GCHomeUpBossRsp, GCHomeFieldRsp>(isRegister);
        registerCmd(&HomeScene::onGCHomeBoseDieRsp, isRegister);
        // The timer calls into this object, so it must not outlive the registration.
        if (!isRegister) the<SchedulerCaller>().removeCaller(Timer);
    }
    void clear() override { leave(); }

private:
    static const HomelandManager& homes() { return the<HomelandManager>(); }
    static const HomeSteadConfig& stead() { return homes().getHomeSteadCfg(); }

    template <class... Messages> void registerHome(bool isRegister) {
        (registerCmd(&HomeScene::onHome<Messages>, isRegister, MsgManager::MSG_NORMAL_LEVEL), ...);
    }
    // The message itself is not read: build() takes the state from HomelandManager, which must be
    // up to date by then.
    template <class Message> void onHome(const Message&) {
        if (homes().isInHomeScene()) build();
    }

    void onGCHomeBoseDieRsp(const GCHomeBoseDieRsp& beast) { // with it gone there is nothing left to fight
        if (!beast.flag && homes().isInHomeScene()) the<HangupManager>().setHangup(false);
    }

    // Forgets whatever belonged to the scene, icons and panel included, so that look() compares
    // afresh in the next one.
    void leave() {
        the<SchedulerCaller>().removeCaller(Timer);
        _things.forget();
        _icons = {}, _panel = HomePanel;
        the<ModuleManager>().close("HomeIcon");
    }
    void onEntered() {
        // Cleared even when one home follows another, so nothing of the former stays behind. The
        // timer starts again just in a home.
        leave();
        if (homes().isInHomeScene()) the<SchedulerCaller>().addCaller(Timer, {this, &HomeScene::onSecond}, 0, .5);
    }
    void onSecond() {
        // Level 0 means that there is no home to show yet; the timer tries again.
        if (!homes().getHomeLevel()) return;
        build(); // what has grown ripe, and the beast that comes and goes
        look();
    }

    // ---- how it looks

    void build() {
        const HomeData& home = homes().getHomeData();
        if (!home.homeLevel) return;
        std::vector<Ref<ObjInfo>> all;
        auto add = [&all](Ref<ObjInfo> one) { all.push_back(std::move(one)); };
        addBuildings(home, add);
        addWall(add);
        addField(home, add);
        addAnimals(home, add);
        // Scenery appears once the home has reached its level and stays from there on: level 3
        // pieces show in homes of level 3 and above.
        for (const auto& [key, one] : require<HomeSceneryConfig>())
            if (one.level <= home.homeLevel)
                add(SceneThings::thing("home_scenery_" + std::to_string(key.number), one.picture, one.pos));
        if (const BoozeGrade* banquet = homes().getHomeBoozeCfgByType(home.boozeType))
            for (int i = 0; i < std::min(banquet->tableNum, int(stead().tables.size())); ++i)
                add(SceneThings::thing("home_table_" + std::to_string(i),
                                       "place/banquet-table-" + std::to_string(home.boozeType) + ".png",
                                       stead().tables[std::size_t(i)]));
        _things.show(all);
    }

    template <class Add> void addBuildings(const HomeData& home, const Add& add) {
        const HomeSkinConfig* house = homes().getSkinCfg(homes().getSkinWorn(HomelandManager::HouseSkin));
        if (house) add(SceneThings::thing(ObjId(House), house->mapImg, stead().house, home.homeName));
        Ref<ObjInfo> steward = new ObjInfo(ObjRecord{.objId = ObjId(Steward),
                                                     .objType = StewardFigure,
                                                     .objName = "家园管家",
                                                     .pos = stead().steward,
                                                     .direction = ObjDirection::SOUTH},
                                           ObjCategory::NPC);
        add(steward);
        MapPos pool = stead().water;
        pool.y -= 34; // who bathes stands in its middle
        std::string spring = homes().getPartImage(int(HomeUpgradeType::Spa), home.wenLevel);
        add(SceneThings::thing(ObjId(Spring), spring.empty() ? "place/boulder.png" : spring, pool,
                               spring.empty() ? "温泉(未建造)" : "温泉"));
        std::string garden = homes().getPartImage(HomeGarden, home.bossGardenLevel);
        add(SceneThings::thing(ObjId(Garden), garden.empty() ? "place/fence.png" : garden, stead().garden,
                               garden.empty() ? "兽园(未开放)" : "灵兽园"));
        // Leaves the whole method, so anything that does not depend on the tree has to be added
        // above.
        if (home.treeLevel <= 0) return;
        // Pictures go up to 5: a tree of level 8 looks like one of level 5.
        int tree = std::min(home.treeLevel, 5);
        add(SceneThings::thing(ObjId(Tree), "home/tree-" + std::to_string(tree) + ".png", stead().tree, "神树"));
    }

    // Along the far and the near side, with a gap where the road leads out.
    template <class Add> void addWall(const Add& add) {
        constexpr float First = 104, Step = 224, FarSide = 1035, NearSide = 20, Gap = 150;
        const HomeSkinConfig* wall = homes().getSkinCfg(homes().getSkinWorn(HomelandManager::WallSkin));
        if (!wall) return;
        // Nine pieces from x 104 to 104 + 8 * 224 = 1896. On the near side those within 150 of the
        // house are left out: with the house at 1000 that is the piece at 1000, while 776 and 1224
        // stay.
        for (int i = 0; i < 9; ++i) {
            float x = First + Step * float(i);
            add(SceneThings::thing("home_wall_far_" + std::to_string(i), wall->mapImg, {x, FarSide}));
            if (std::abs(x - stead().house.x) > Gap)
                add(SceneThings::thing("home_wall_near_" + std::to_string(i), wall->mapImg, {x, NearSide}));
        }
    }

    template <class Add> void addField(const HomeData& home, const Add& add) {
        std::int64_t now = the<SchedulerCaller>().getServerTime();
        // Bound by the shorter list, as a bed needs both its state and a place.
        for (std::size_t i = 0; i < std::min(home.beds.size(), stead().beds.size()); ++i) {
            const HomeBed& bed = home.beds[i];
            bool isRipe = homes().isRipe(bed);
            // The seed is asked about first, since ripeness means nothing for an empty bed.
            std::string_view picture = !bed.seed ? "place/bed-empty.png"
                                       : isRipe  ? "place/bed-ripe.png"
                                                 : "place/bed-sprouts.png";
            // Ids count from 1, the way workOn reads them: the first bed is home_bed_1.
            Ref<ObjInfo> one = SceneThings::thing(std::string(Bed) + std::to_string(i + 1), picture, stead().beds[i],
                                                  !bed.seed       ? "空闲"
                                                  : isRipe        ? "可收获"
                                                  : bed.isWatered ? "已浇水"
                                                                  : "生长中");
            // The time left is capped at 1000000 before it is made an int, so a far-off ripeTime
            // cannot overflow. With now 5000 and ripeTime 5600 it is 600.
            if (bed.seed && !isRipe)
                one->leftTime = clampTo<int>(std::clamp<std::int64_t>(bed.ripeTime, 0, now + 1000000) - now);
            add(one);
        }
    }

    // The point matters little here; what counts is whether a monster is found. While one is, the
    // beast counts as called.
    static bool isBeastCalled() { return the<WorldManager>().getQuarnel().nearestMonster({0, 0}); }

    template <class Add> void addAnimals(const HomeData& home, const Add& add) {
        if (const HomeSkinConfig* guard = homes().getSeeDoorDog())
            add(SceneThings::figure("home_guard", guard->figure, stead().guard, "护院·" + guard->name));
        MapPos tree = stead().tree;
        // The first rabbit comes with tree level 1, the second with level 3.
        if (home.treeLevel > 0) add(SceneThings::figure("home_rabbit", Rabbit, {tree.x - 90, tree.y - 40}, "", .55f));
        if (home.treeLevel > 2)
            add(SceneThings::figure("home_rabbit_2", SuperRabbit, {tree.x + 100, tree.y - 50}, "", .55f));
        const HomeBossRipenConfig* beast = homes().getHomeBossRipenCfgByLevel(home.bossLevel);
        // Once called, the beast is in the scene as a monster, so its resting figure is left out
        // and it is not seen twice.
        if (beast && !isBeastCalled())
            add(SceneThings::figure("home_beast", home::Beast::of(beast->monsterId).movie,
                                    {stead().garden.x - 120, stead().garden.y - 40}, beast->name, .6f));
    }

    // ---- what it offers

    std::optional<IconType> placeAt(Point at) const {
        if (far(stead().water, at) < 200 || far(stead().spa, at) < 130) return IconType::Spa;
        if (far(stead().garden, at) < 200 || far(stead().boss, at) < 130) return IconType::Boss;
        if (far(stead().grass, at) < 130 ||
            std::ranges::any_of(stead().beds, [at](auto& bed) { return far(bed, at) < 130; }))
            return IconType::Grass;
        if (far(stead().booze, at) < 130) return IconType::Booze;
        return {};
    }

    // Runs on each call of the timer, so it must act on changes alone; otherwise the icons would
    // be closed and opened again while he stands still.
    void look() {
        const Hero* hero = the<WorldManager>().getHero();
        std::optional<IconType> near = hero ? placeAt(hero->getPosition()) : std::nullopt;
        bool isFight = near == IconType::Boss && isBeastCalled();
        std::optional<IconType> icons = isFight ? std::nullopt : near; // they would hide the fight
        // exchange stores the new place and gives back the old one for the comparison. Going from
        // the spring to the garden closes one set of icons and opens the other. A place without an
        // icon is remembered too, so it is not tried again until he moves on.
        if (std::exchange(_icons, icons) != icons) {
            the<ModuleManager>().close("HomeIcon");
            if (icons && !homes().getConstructIconDataByType(*icons).icon.empty())
                the<ModuleManager>().open(HomeIconData{int(*icons)});
        }
        // The garden has a panel of its own just while the beast is called; otherwise the general
        // one stays.
        Panel panel = isFight ? BeastPanel : near == IconType::Spa ? SpringPanel : HomePanel;
        if (std::exchange(_panel, panel) != panel)
            the<EventManager>().dispatchEvent(EventName::UPDATE_HOME_INFO_TYPE_UI, int(panel));
    }

    void onArrived(const FindWayEvent& way) {
        if (!homes().isInHomeScene()) return;
        bool isOwn = homes().isInMyHomeScene();
        const ObjId& at = way.toObjId;
        // The house answers in any home, the tree and the beds in his own.
        if (at == House) talk();
        else if (at == Tree && isOwn) the<ModuleManager>().open("TreeActivity");
        else if (at.starts_with(Bed) && isOwn) workOn(std::atoi(at.c_str() + Bed.size()));
        if (const WorldObj* there = the<WorldManager>().getObj(at); there && at.starts_with("home_"))
            the<WorldManager>().selectObj(""); // so that another tap counts
    }

    void workOn(int bed) {
        const auto& beds = homes().getHomeData().beds;
        // atoi gives 0 when no number follows, and that is turned away here along with beds that
        // the home does not have.
        if (bed < 1 || bed > int(beds.size())) return;
        const HomeBed& one = beds[std::size_t(bed) - 1];
        if (!one.seed) the<ModuleManager>().open("GrassSeedChose");
        else if (homes().isRipe(one)) homes().harvest(bed);
        else the<TipsWordManager>().showWord("作物还在生长中");
    }

    // A seed that is let go over a free bed is sown there.
    void onScreenClosed(const std::string& key) {
        auto* carried = key == GrassSeedSetData::key
                            ? dynamic_cast<GrassSeedSetModule*>(the<ModuleManager>().getModule(key))
                            : nullptr;
        // Closing the screen without a seed or without letting it go over the scene is no sowing,
        // and in the homes of others nothing is sown.
        if (!carried || !carried->seed() || !carried->droppedAt() || !homes().isInMyHomeScene()) return;
        // Beds are placed in the object layer, so the point has to be brought from the screen into
        // it before distances mean anything.
        Point at = the<LayerManager>().getLayer(LAYER::OBJECT_LAYER)->fromScreen(*carried->droppedAt());
        const auto& beds = homes().getHomeData().beds;
        int nearest = 0;
        // Starting at the reach makes farther beds fail the first comparison, and each hit narrows
        // it. With free beds at 80 and 60 and a sown one at 20, the bed at 60 is taken.
        float way = BedReach;
        for (std::size_t i = 0; i < std::min(beds.size(), stead().beds.size()); ++i)
            if (float to = far({stead().beds[i].x, stead().beds[i].y + 20}, at); !beds[i].seed && to < way)
                nearest = int(i) + 1, way = to;
        // Beds count from 1, so 0 is left to mean that none was near enough.
        if (nearest) the<HomelandManager>().sow(carried->seed(), nearest);
        else the<TipsWordManager>().showWord("请将种子拖到空闲的灵田上");
    }

    SceneThings _things;
    std::optional<IconType> _icons; // what is offered where he is
    Panel _panel = HomePanel;       // and told at the side
};
ZK_MANAGER(HomeScene)

} // namespace
} // namespace zk
