/*
 * Lists the monsters of the scene the player is in and sends him to the one he picks. Loading
 * reads the scene's configuration into _monsters, moves the bosses to the front, and then builds a
 * window whose list asks back for its length and for the content of its rows. A tap on a row's
 * button closes the list and passes the monster's place to fightAt.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/ObjType.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldCfgManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr Size Frame{480, 420}, List{432, 320}, Row{432, 62};

// What can be fought in the player's scene, bosses first, and the way there.
class MonsterListModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Goes before the list is built, since both of its callbacks read _monsters.
        readMonsters();
        auto* window = _root->add<Window>(Frame, L("copyMonsterList"), WindowType::SecondLevel);
        window->onClose({this, &MonsterListModule::onClose});
        auto* list = window->add<ListView>(List, Row.height)->gap(4)->anchor(.5f, .5f)->pos(window->area().middle());
        list->rows({this, [this] { return int(_monsters.size()); }}, {this, &MonsterListModule::fillRow});
        the<UIManager>().addUIShowEffect(_root.get(), {this, &MonsterListModule::onClose});
    }

private:
    struct Monster {
        std::uint32_t type = 0;
        MapPos place{};
    };

    // Takes the first place of a type in each group; a type without places is left out, which also
    // keeps front() off an empty vector. Without a configuration for the scene the list stays
    // empty.
    void readMonsters() {
        _monsters.clear();
        if (const WorldConfig* scene = the<WorldCfgManager>().getWorldCfg(the<RoleManager>().getSceneId()))
            for (const auto& group : scene->monsterpos)
                for (const auto& [type, places] : group)
                    if (!places.empty()) _monsters.push_back({type, places.front()});
        // Stable, so that bosses and the rest keep their configured order among themselves: wolf,
        // boss A, bear, boss B becomes boss A, boss B, wolf, bear.
        std::ranges::stable_partition(_monsters, [](const Monster& monster) { return ObjType::isBoss(monster.type); });
    }

    void fillRow(ListRow& row) {
        // Rows count from 1, the vector from 0: row 1 shows _monsters[0].
        const Monster& monster = _monsters[std::size_t(row.index()) - 1];
        // Without a configuration the row has an empty name and level, but still its button.
        const MonsterConfig* cfg = the<CopyManager>().getMonsterCfg(monster.type);
        constexpr float Middle = Row.height / 2;
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Row)->anchor(0, 0);
        if (ObjType::isBoss(monster.type)) row.add<Sprite>("image/icon_xiaoditu_boss.png")->pos(28, Middle);
        row.add<Label>(cfg ? cfg->name : "", 20, COLOR_NEW_5)->anchor(0, .5f)->pos(54, Middle);
        row.add<Label>(cfg ? L("copyBossLevel", cfg->level) : "", 18, COLOR_NEW_6)->pos(240, Middle);
        row.add<Button>(UIUtil::YELLOW, L("copyFindWay"), 18.f)
            ->size(96, 44)
            ->pos(Row.width - 62, Middle)
            ->onTap({this, [this, place = monster.place] {
                         onClose();
                         fightAt(place);
                     }});
    }

    std::vector<Monster> _monsters;
};

} // namespace
ZK_MODULE(MonsterListModule)
} // namespace zk
