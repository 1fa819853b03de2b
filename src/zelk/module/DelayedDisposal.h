#pragma once
#include "core/Processable.h"
#include "engine/Node.h"

#include <deque>
#include <functional>

namespace zk {

// Takes a screen or a page apart over several frames, so that its end is never felt: one queued item a frame, and
// with the first frame that finds none left, the root.
class DelayedDisposal {
public:
    void push(Node* node) {
        push([held = Ref<Node>(node)] {
            if (held) held->remove();
        });
    }
    void push(Disposable* object) {
        push([held = Ref<Disposable>(object)] {
            if (held) held->dispose();
        });
    }
    void push(std::function<void()> function) { _items.push_back(std::move(function)); }
    // A field of the owner: what it holds when its turn comes is released, and the field emptied.
    template <class T> void push(Ref<T>* field) {
        push([field] {
            Ref<T> held = std::exchange(*field, nullptr);
            if (!held) return;
            if constexpr (requires { held->dispose(); }) held->dispose();
            else held->remove();
        });
    }

    // `finish` runs once, after the root has gone. The owner is kept until then.
    void start(Disposable* owner, std::string_view kind, Ref<Node>& root, std::function<void()> finish);

private:
    std::deque<std::function<void()>> _items;
};

} // namespace zk
