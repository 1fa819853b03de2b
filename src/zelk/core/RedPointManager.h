#pragma once
#include "core/Processable.h"
#include <map>
#include <set>

namespace zk {

// The states of red dots by their id, and who wants to hear of them.
class RedPointManager : public Disposable {
public:
    bool getRedState(int redId) const;
    void setRedState(int redId, bool state);
    // Reports every change, and on the next frame those that are on.
    void addRedListTrigger(const std::vector<int>& ids, Object* owner, Callback<void(int redId, bool state)> callback);
    void delRedListTrigger(const std::vector<int>& ids, const Object* owner);
    void notifyRedInfo(); // reports every id again

private:
    struct Trigger { const Object* key = nullptr; Callback<void(int, bool)> callback; };
    void report(int redId);

    std::map<int, bool> _states;
    std::map<int, std::vector<Trigger>> _triggers;
    std::set<int> _toReport;
};

} // namespace zk
