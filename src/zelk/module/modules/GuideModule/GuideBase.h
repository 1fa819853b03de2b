#pragma once
#include "core/ClassRegistry.h"
#include "core/Processable.h"
#include "engine/Node.h"
#include "tables/Guide.h"

#include <algorithm>
#include <functional>
#include <iterator>

namespace zk {

class Button;

// One thing that happens in a step of a guide: it shows something, does something or waits for something, and tells the
// guide when it has ended. It never does so while it begins, but on the next frame.
class GuideBase : public Processable {
public:
    void createItem(int itemId, const OperateConfig& cfg, int guideId, int step);
    void beginItem();
    void endItem();
    void dispose() override;

protected:
    virtual void begin() = 0;
    virtual void clear() {} // takes off what it shows; at its end, and when it is disposed

    const OperateConfig& getItemCfg() const { return _cfg; }
    const OperateConfig::Object& object() const { return _cfg.object; }
    Point place() const { return object().pos ? Point{object().pos->x, object().pos->y} : Point(); }
    std::string field(const char* name) const; // of its data; empty where it lacks one
    int guideId() const { return _guideId; }
    int step() const { return _step; }
    std::string tagged(std::string_view name) const { return std::string(name) + _tag; } // a key that is its own

    void delayEndItem(const std::string& name, double time = 0);
    void endSoon() { delayEndItem(tagged("guide_delay_end"), 0); }
    void endGuide(bool comesAgain); // it can't go on
    void addTimer(const std::string& name, Callback<void(double passed)> function, int count, double interval);
    void removeTimer(const std::string& name);

    // Waits for an event that the table names, {name, value, ...}: for one that carries any of these values.
    void hear(const std::vector<std::string>& event, std::function<void()> then);

    // A kind of step names its functions in a list. One that it lacks is told in the log and holds nobody up.
    template <class Self> struct Function {
        std::string_view name;
        void (Self::*run)();
    };
    template <class Self, std::size_t Count> void runFunction(const Function<Self> (&functions)[Count]) {
        const auto& func = object().func;
        std::string_view name = func.size() > 1 ? std::string_view(func[1]) : std::string_view();
        auto found = std::ranges::find(functions, name, &Function<Self>::name);
        if (found == std::end(functions)) return tellUnknown(name);
        (static_cast<Self*>(this)->*found->run)();
    }
    void tellUnknown(std::string_view function);

private:
    void tell(std::string_view event, std::string_view word) const;
    void showSkipBtn();

    OperateConfig _cfg;
    std::string _tag, _endTimer;
    std::vector<std::string> _timers;
    int _itemId = 0, _guideId = 0, _step = 0;
    bool _begins = false;
    Ref<Button> _skip;
};

// What a table tells for a screen, an event or a function: named fields, or a value that stands alone.
Data guideData(const LoadFields& fields);

} // namespace zk
