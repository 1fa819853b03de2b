#include "module/DelayedDisposal.h"

#include "base/Log.h"

#include <ctime>

namespace zk {

void DelayedDisposal::start(Disposable* owner, std::string_view kind, Ref<Node>& root, std::function<void()> finish) {
    auto& scheduler = the<SchedulerCaller>();
    std::string name(kind);
    std::string key = name + ".delayDispose_" + std::to_string(owner->getGuid());
    auto step = [this, key, name, &root, finish = std::move(finish), held = Ref<Disposable>(owner)] {
        if (!_items.empty()) {
            auto item = std::move(_items.front());
            _items.pop_front();
            item();
            return;
        }
        std::clock_t start = std::clock();
        if (Ref<Node> last = std::exchange(root, nullptr)) last->remove();
        print(name + "销毁消耗时间:" + std::to_string(double(std::clock() - start) / CLOCKS_PER_SEC));
        the<SchedulerCaller>().removeCaller(key);
        finish();
    };
    // The owner is disposed already and its own callbacks are silent, so the timer belongs to the scheduler.
    scheduler.addCaller(key, {&scheduler, step}, 0, 0);
}

} // namespace zk
