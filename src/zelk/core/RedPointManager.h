#pragma once
#include "core/Processable.h"

#include <map>
#include <set>

namespace zk {

struct IconStateEvent;

// The states of red dots by their id, and who wants to hear of them.
class RedPointManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;
    bool getRedState(int redId) const;
    void setRedState(int redId, bool state);
    // Reports every change, and on the next frame those that are on.
    void addRedListTrigger(const std::vector<int>& ids, Object* owner, Callback<void(int redId, bool state)> callback);
    void delRedListTrigger(const std::vector<int>& ids, const Object* owner);
    void notifyRedInfo();               // reports every id and icon again
    void markIcon(int iconId, bool on); // the dot of an icon of the main screen
    bool isIconMarked(int iconId) const { return _icons.contains(iconId); }

private:
    struct Trigger {
        const Object* key = nullptr;
        Callback<void(int, bool)> callback;
    };
    void report(int redId);
    void onIcon(const IconStateEvent& event);

    std::map<int, bool> _states;
    std::map<int, std::vector<Trigger>> _triggers;
    std::set<int> _toReport;
    std::set<int> _icons;
};

} // namespace zk
