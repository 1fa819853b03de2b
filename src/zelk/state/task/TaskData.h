#pragma once
#include "base/Object.h"
#include "events/World.h"
#include "protocol/GameEnum.h"
#include "tables/Task.h"
#include "tables/World.h"

#include <optional>

namespace zk {

// A task that the player has, or is offered.
class TaskData : public Object {
public:
    explicit TaskData(TaskRecord record);

    int getId() const { return record.id; }
    int getType() const { return cfg ? cfg->type : 0; }
    TaskState getState() const { return record.state; }
    TaskState getOldState() const { return oldState; } // before the latest message about tasks
    std::string getName() const { return cfg ? cfg->name : ""; }
    std::string getDesc() const { return cfg ? cfg->desc : ""; }
    std::string getNavigate() const { return cfg ? cfg->navigate : ""; }
    std::int64_t getStar() const { return record.star; } // the second at which a hidden task ends
    const TaskCondition& getCurCondition() const;        // an empty one past the last
    // Whom the hero has to see next: who gives it, what it asks for, or who takes it back; 0 for nobody.
    int npc() const;
    const ObjLayout* person() const;         // him, where he always stands in the world
    bool isTalk() const;                     // he is to be talked to, and that is all
    std::string getTalk() const;             // what he says then
    std::optional<FindWayEvent> way() const; // to where it is done; nothing for one that leads nowhere

    TaskRecord record;
    TaskState oldState;
    TaskInfoConfig* cfg; // nothing for one that the table lacks
};

} // namespace zk
