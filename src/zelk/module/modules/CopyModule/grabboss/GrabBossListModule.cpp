/*
 * Lists the bosses of the current scene at the right of the screen and walks the player to the one
 * he picks. Inside the copy doLoad asks the server for their times; the answer arrives in
 * onBosses, which rebuilds _bosses and shows the list, and fillRow draws from that vector. The
 * scene's own monster list supplies which boss is special, the scores and the positions. The
 * button of a row starts findWay, whose timer calls walk until the hero is free; walk then sends
 * him off and closes the window.
 */
#include "base/Format.h"
#include "base/Log.h"
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "protocol/GuildContest.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/TargetManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"
#include "tables/GrabBoss.h"
#include "tables/Role.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr std::string_view WalkTimer = "GrabBossListModule.walk";
constexpr Size Frame{558, 510}, List{526, 420}, Row{526, 62};
// Measured from the right edge of the scene: at a width of 1280 the middle lies at 640 - 349 =
// 291, so the window, 558 wide, ends at 570, 70 short of the edge.
constexpr float FromRight = 349; // the window's middle
constexpr int FirstHour = 10, LastHour = 22, Hour = 3600, Day = 24 * Hour;

// The bosses that the guilds fight for: what they are worth, when they are back, and the way to them. The special one
// comes first.
class GrabBossListModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&GrabBossListModule::onBosses, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Decides both the title and whether the times are requested at the end of doLoad.
        bool isFight = the<RoleManager>().getCopyType() == CopyDef::GrabBoss;
        auto* window =
            _root->add<Window>(Frame, "", WindowType::SpecialLevel)->onClose({this, &GrabBossListModule::onClose});
        window->pos(the<Scene>().size().width / 2 - FromRight, 0)->pin(1, .5f);
        window->add<Sprite9>("image/zhanchang_biaotou.png", Size{300, 40})->pos(0, Frame.height / 2 - 36);
        window->add<Label>(L(isFight ? "copyBOSSList" : "copyMonsterList"), 22, COLOR_Q_9)
            ->pos(0, Frame.height / 2 - 36);
        // The list takes its row count from this vector, so entries of an earlier load have to go
        // before the list is built.
        _bosses.clear();
        _list = window->add<ListView>(List, Row.height)->gap(4)->delayCreate();
        _list->rows({this, [this] { return int(_bosses.size()); }}, {this, &GrabBossListModule::fillRow});
        _list->anchor(.5f, .5f)->pos(0, -28);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &GrabBossListModule::onClose});
        if (isFight) request(CGGetAllGrabBossInfoReq{});
    }

    void doUnLoad(const Data& loadData) override {
        // The window may close while walk is still waiting for the hero; the timer would otherwise
        // go on calling into it.
        the<SchedulerCaller>().removeCaller(WalkTimer);
        UIModule::doUnLoad(loadData);
    }

private:
    struct Boss {
        std::uint32_t type = 0;
        int time = 0; // seconds until it is back
        std::string state{};
        bool isUp = true;
    };

    // Gives a reference to a lasting empty vector when the scene has no configuration, so callers
    // can use the result without a test. monsterOf relies on getting the same vector from its
    // repeated calls, as it compares iterators.
    static const std::vector<WorldConfig::ClientMonster>& monsters() {
        static const std::vector<WorldConfig::ClientMonster> none;
        const WorldConfig* scene = the<WorldCfgManager>().getWorldCfg(the<RoleManager>().getSceneId());
        return scene ? scene->clientMonsterList : none;
    }
    static const WorldConfig::ClientMonster* monsterOf(std::uint32_t type) {
        auto found = std::ranges::find(monsters(), type, &WorldConfig::ClientMonster::objType);
        return found == monsters().end() ? nullptr : &*found;
    }

    // ---- how they stand

    void onBosses(const GCGetAllGrabBossInfoRsp& answer) {
        // An answer that comes after the player has left the copy is dropped, because monsters()
        // would then describe another scene.
        if (the<RoleManager>().getCopyType() != CopyDef::GrabBoss) return;
        // The first monster in the scene's list is the special one. Zero means that there is none,
        // and the block below is then skipped.
        std::uint32_t special = monsters().empty() ? 0 : monsters().front().objType;
        _bosses.clear();
        for (auto [type, seconds] : answer.bossList)
            if (type != special) _bosses.push_back(seconds > 0 ? waiting(type, seconds) : up(type, seconds));
        // Bosses that are up have a time of 0 or less and so come first, then those due soonest:
        // 90, 0, 30 becomes 0, 30, 90. This runs before the special one is inserted, which would
        // otherwise be sorted away from the front.
        std::ranges::stable_sort(_bosses, {}, &Boss::time);
        if (special) {
            // Three cases for the special boss: missing from the answer, it shows the next full
            // hour it is due; with seconds left, it shows the countdown; with none left, it is up.
            auto own = answer.bossList.find(special);
            _bosses.insert(_bosses.begin(), own == answer.bossList.end() ? Boss{special, 0, specialHour(), false}
                                            : own->second > 0            ? waiting(special, own->second)
                                                                         : up(special));
        }
        // Set before the list is shown, because the rows read it through levelOf.
        _worldLevel = answer.worldLevel;
        _list->show();
    }
    static Boss up(std::uint32_t type, int seconds = 0) { return {type, seconds, L("copyWorldBossAlreadyRefresh")}; }
    // Splits the seconds into minutes and seconds: 125 gives 2 and 5.
    static Boss waiting(std::uint32_t type, int seconds) {
        return {type, seconds, L("copyWorldBossRefreshAt", seconds / 60, seconds % 60), false};
    }

    // It comes every hour of the day, by the server's clock.
    static std::string specialHour() {
        auto& role = the<RoleManager>();
        std::int64_t zone = role.getGlobalconfig().serverTimeZone * Hour;
        // Shifts the server's time by the zone, then takes the hour of that day: 13:20 is 48000
        // seconds into the day, and 48000 / 3600 gives 13.
        auto hour = int((role.getHumanData()->getServerTime() + zone) % Day / Hour);
        // From 10 up to 21 the next full hour is taken, so 13 gives 14 and 21 gives 22. From 22
        // on, and before 10, it is 10 again.
        int next = hour < FirstHour || hour >= LastHour ? FirstHour : hour + 1;
        return std::to_string(next) + L("copyWorldBossRefreshTime");
    }

    int levelOf(std::uint32_t type) const {
        // Until an answer has brought a world level, the player's own level stands in for it.
        int level = GameUtil::getLvAndTransLv(_worldLevel > 0 ? _worldLevel : the<RoleManager>().getLevel()).level;
        const auto* row = require<GangGrabBossConfig>().find(level);
        // Without a table row the iterator is only a placeholder; the test of row in the next line
        // comes first, so it is never compared. A type without an entry of its own gets the
        // general level.
        auto own = row ? row->level.find(type) : decltype(row->level.end()){};
        return row && own != row->level.end() ? own->second : level;
    }

    void fillRow(ListRow& row) {
        row.removeChildren();
        auto* line = row.add<Node>();
        // Rows count from 1, the vector from 0.
        const Boss& boss = _bosses[std::size_t(row.index()) - 1];
        line->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Row)->anchor(0, 0);
        float x = 14, middle = Row.height / 2;
        if (!monsters().empty() && boss.type == monsters().front().objType) {
            line->add<Sprite>("image/icon_xiaoditu_boss.png")->pos(x + 14, middle);
            // Makes room for the icon: the name starts at 48 instead of 14.
            x += 34;
        }
        const MonsterConfig* monster = the<CopyManager>().getMonsterCfg(boss.type);
        // A missing configuration is logged, but the row is still drawn, with just the level in
        // brackets for a name.
        if (!monster) WRITE_ERROR("can not find monster config:" + std::to_string(boss.type));
        line->add<Label>((monster ? monster->name : "") + format("(%s)", levelOf(boss.type)), 20, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(x, middle);
        const auto* place = monsterOf(boss.type);
        int score = place ? place->score : 0;
        // The text is looked up by score, so a score of 5 uses copy_grab_boss_ji_fen_5. Getting
        // the key itself back means there is no such text, and the column stays empty.
        std::string key = "copy_grab_boss_ji_fen_" + std::to_string(score), worth = textOrKey(key);
        if (worth != key) line->add<Label>(format(worth, score), 18, COLOR_NEW_6)->pos(232, middle);
        line->add<Label>(boss.state, 18, boss.isUp ? COLOR_Q_3 : COLOR_Q_6)->pos(344, middle);
        // The tap keeps a copy of the type, not the reference to boss, since the next answer
        // rebuilds _bosses.
        line->add<Button>(UIUtil::YELLOW, L("copyFindWay"), 18.f)
            ->size(96, 44)
            ->pos(466, middle)
            ->onTap({this, [this, type = boss.type](Button*) { findWay(type); }});
        // Limits the slide to rows reported as new, so filling a row again does not repeat it.
        if (row.isNew())
            the<UIManager>().showObjListAction({line},
                                               {.runTime = .15f, .vdirection = ObjListAction::Up, .easing = "sineOut"});
    }

    // ---- the way there. He goes as soon as he is free to.

    void findWay(std::uint32_t type) {
        PlayerId own = the<RoleManager>().getPlayerId();
        // With the player himself as both targets no enemy stays selected, and automatic fighting
        // is switched off, so neither competes with the walk.
        the<TargetManager>().setCurrSelectObjId(own);
        the<TargetManager>().setToAttackObjId(own);
        the<HangupManager>().setHangup(false);
        the<SchedulerCaller>().addCaller(WalkTimer, {this, [this, type] { walk(type); }}, 0, .1);
    }
    void walk(std::uint32_t type) {
        const Hero* hero = the<WorldManager>().getHero();
        // A locked hero leaves the timer in place, and the next call tries again.
        if (hero && hero->isLock()) return;
        // Removed before the lookup, so that the waiting also ends when the boss has no place in
        // this scene. That case is logged and the window stays open.
        the<SchedulerCaller>().removeCaller(WalkTimer);
        const auto* place = monsterOf(type);
        if (!place) return WRITE_ERROR("find boss. but monster data is nil", "monst list");
        fightAt({place->x, place->y});
        onClose();
    }

    ListView* _list = nullptr;
    std::vector<Boss> _bosses; // the special one first
    int _worldLevel = 0;
};

} // namespace

ZK_MODULE(GrabBossListModule)

} // namespace zk
