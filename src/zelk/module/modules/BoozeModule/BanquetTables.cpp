/*
 * Sets out tables in the city for the banquets that are going on. Entering a world and each answer
 * with banquet data both lead to build, which makes the whole list anew from BoozeManager and
 * hands it to _things.
 */
#include "events/World.h"
#include "module/common/fight/SceneThings.h"
#include "protocol/CopyDef.h"
#include "state/people/BoozeManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::size_t MostTables = 3;

// The tables of the banquets that are being held in the city.
class BanquetTables : public BaseManager {
public:
    void registerAll(bool isRegister) override {
        addEvent(EventName::WORLD_ENTER_END, &BanquetTables::onEntered, isRegister);
        registerCmd(&BanquetTables::onGCGetBoozeDataRsp, isRegister, MsgManager::MSG_NORMAL_LEVEL);
    }
    void clear() override { _things.forget(); }

private:
    void onEntered() {
        // Forgotten here because build returns early in other worlds and would leave the old
        // tables on record.
        _things.forget();
        build();
    }
    void onGCGetBoozeDataRsp(const GCGetBoozeDataRsp&) { build(); }

    void build() {
        if (the<WorldManager>().getQuarnel().getWorldId() != CopyDef::RoastID) return;
        std::vector<Ref<ObjInfo>> all;
        // Runs on through the grades, so names don't clash within one list. They aren't tied to a
        // grade: if grade 1 with 3 tables ends, banquet_4 of grade 2 becomes banquet_1.
        int number = 0;
        for (const BoozeGrade* grade : the<BoozeManager>().getBoozeCfg()) {
            const BoozeRow* banquet = the<BoozeManager>().getGoing(grade->key);
            int tables = banquet ? std::min(int(MostTables), grade->tableNum) : 0;
            for (int i = 0; i < tables; ++i) {
                // Three tables stand at -170, 0 and 170 from the venue, the middle one shifted by
                // 30 and the only one with a name.
                Ref<ObjInfo> table = SceneThings::thing(
                    "banquet_" + std::to_string(++number), "place/banquet-table-" + std::to_string(grade->key) + ".png",
                    {grade->venue.x + 170 * float(i - 1), grade->venue.y + (i == 1 ? 30.f : 0)});
                if (i == 1) table->record.objName = banquet->playerName + "的" + grade->name;
                all.push_back(table);
            }
        }
        _things.show(all);
    }

    SceneThings _things;
};
ZK_MANAGER(BanquetTables)

} // namespace
} // namespace zk
