#pragma once
#include "base/Object.h"

#include <functional>
#include <vector>

namespace zk {

// The handlers of one event or message, in the order of their priority. They may come and go, and their owners be
// disposed, while they are being called.
class Listeners {
public:
    using Handler = std::function<void(const void* argument)>;

    void add(Object* owner, int priority, Handler handler); // an owner that is there already stays as it is
    void remove(const Object* owner);
    void call(const void* argument) const;
    bool empty() const;
    bool hasForgotten() const; // a handler is left whose owner is gone

private:
    struct Listener : Object {
        Weak<Object> owner;
        const Object* key = nullptr;
        int priority = 0;
        bool removed = false;
        Handler handler;
    };
    struct List : Object {
        std::vector<Ref<Listener>> all;
    };

    Ref<List> _list;
};

} // namespace zk
