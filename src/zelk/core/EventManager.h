#pragma once
#include "base/Callback.h"
#include "base/Data.h"
#include "base/Instance.h"
#include "core/Listeners.h"

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace zk {

// An event's payload while it is handed out: one struct, or nothing.
class Payload {
public:
    Payload() = default;
    template <class T> Payload(const T& value) : _type(&typeid(T)), _value(&value) {}
    Payload(const Data& data) : _data(&data) {}

    template <class T> const T& as() const {
        static const T defaults{};
        if (_data) return _data->as<T>();
        if (_value && *_type == typeid(T)) return *static_cast<const T*>(_value);
        if (_value) tellOtherType(*_type, typeid(T), _event);
        return defaults;
    }

private:
    friend class EventManager;
    std::string_view _event; // that brings it
    const std::type_info* _type = &typeid(void);
    const void* _value = nullptr;
    const Data* _data = nullptr;
};

// Signals between parts that don't know each other. What an event carries is told beside its name in events/.
class EventManager : public Object {
public:
    // One handler for each owner and event. Higher priorities hear first, equal ones in the order in which they came.
    template <class Owner, class Self, class... Args>
    void addEventListener(std::string_view name, Owner* owner, void (Self::*handler)(Args...), int priority = 0) {
        static_assert(sizeof...(Args) <= 1, "an event carries one thing");
        add(name, owner, priority, [owner, handler](const void* argument) {
            [[maybe_unused]] const Payload& payload = *static_cast<const Payload*>(argument);
            if constexpr (sizeof...(Args) == 0) (static_cast<Self*>(owner)->*handler)();
            else (static_cast<Self*>(owner)->*handler)(payload.as<std::remove_cvref_t<Args>>()...);
        });
    }
    template <class Arg = void, class Owner, class F>
    requires(!std::is_member_function_pointer_v<F>) void addEventListener(std::string_view name, Owner* owner,
                                                                          F handler, int priority = 0) {
        add(name, owner, priority, [handler](const void* argument) mutable {
            [[maybe_unused]] const Payload& payload = *static_cast<const Payload*>(argument);
            if constexpr (std::is_void_v<Arg>) handler();
            else handler(payload.as<Arg>());
        });
    }
    void removeEventListener(std::string_view name, const Object* owner);
    void removeAll(const Object* owner);

    // All listeners have run when it returns. A listener may remove itself or dispose anybody, the sender too.
    void dispatchEvent(std::string_view name, const Payload& payload = {});

    bool isHeard(std::string_view name) const; // by anybody
    // Events with a listener whose owner has gone without taking it off; none in a sound client.
    std::vector<std::string> forgotten() const;

private:
    struct Hash {
        using is_transparent = void;
        std::size_t operator()(std::string_view name) const { return std::hash<std::string_view>()(name); }
    };
    void add(std::string_view name, Object* owner, int priority, Listeners::Handler handler);

    std::unordered_map<std::string, Listeners, Hash, std::equal_to<>> _events;
};

} // namespace zk
