#pragma once
#include "base/Instance.h"

#include <set>
#include <string>

namespace zk {

// Named locks: while any is held, the hero starts nothing by himself, neither fight nor walk.
class LockManager : public Object {
public:
    void lock(std::string_view name) { _names.emplace(name); }
    void unlock(std::string_view name) {
        if (auto found = _names.find(name); found != _names.end()) _names.erase(found);
    }
    void clear() { _names.clear(); }
    bool islock() const { return !_names.empty(); }
    std::string dump() const {
        std::string all;
        for (const std::string& name : _names) all += name + "\n";
        return all;
    }

private:
    std::set<std::string, std::less<>> _names;
};

} // namespace zk
