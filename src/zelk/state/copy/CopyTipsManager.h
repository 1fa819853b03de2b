#pragma once
#include "core/Processable.h"
#include "tables/Copy.h"

#include <set>
#include <vector>

namespace zk {

// Reminds the player of copies: of those that have opened to him, and once a day of those that wait for him.
class CopyTipsManager : public BaseManager {
public:
    enum Type { New = 1, Sweep, Play };

    void registerAll(bool isRegister) override;
    void clear() override;

    CopyTipsConfig* getCfg(int index) const;
    std::vector<int> getLegalList(const CopyTipsConfig& reminder) const; // all of its group that are open
    void initConfigMap();                                                // what is open already is nothing new
    void checkRedCopy();                                                 // opens a reminder, if one is due
    void removeCopy(int type) { _seen.insert(type); }

private:
    void onEntered();
    bool isWaiting(int type) const;

    std::set<int> _known, _seen; // reminders of which he knows, types that he has seen
    bool _isReady = false;
};

} // namespace zk
