#pragma once
#include "Object.h"

#include <functional>
#include <tuple>

namespace zk {

// Calls a function with as many of the arguments as it takes, from the first on.
template <class F, class... Args> decltype(auto) callWithLeading(F&& function, Args&&... args) {
    if constexpr (std::invocable<F, Args...>) {
        return std::invoke(std::forward<F>(function), std::forward<Args>(args)...);
    } else {
        static_assert(sizeof...(Args) > 0, "the function takes other arguments than it is given");
        return [&]<std::size_t... I>(std::index_sequence<I...>)->decltype(auto) {
            [[maybe_unused]] auto all = std::forward_as_tuple(std::forward<Args>(args)...);
            return callWithLeading(std::forward<F>(function), std::get<I>(std::move(all))...);
        }
        (std::make_index_sequence<sizeof...(Args) - 1>{});
    }
}

template <class Signature> class Callback;

// A function kept for later: a tap, a timer, an answer. It is made for an owner and does nothing once the
// owner is disposed, so a late answer never reaches a closed screen. A handler may leave out the last arguments, and
// the answer where its default will do.
template <class R, class... Args> class Callback<R(Args...)> {
public:
    Callback() = default;

    template <std::derived_from<Object> Owner, class F> Callback(Owner* owner, F handler)
        : _owner(owner), _owned(true) {
        if constexpr (std::is_member_function_pointer_v<F>)
            _call = [owner, handler](Args... args) -> R {
                return answer(
                    [&]() -> decltype(auto) { return callWithLeading(handler, owner, std::forward<Args>(args)...); });
            };
        else
            _call = [handler](Args... args) mutable -> R {
                return answer(
                    [&]() -> decltype(auto) { return callWithLeading(handler, std::forward<Args>(args)...); });
            };
    }

    // Without an owner only a function that holds on to nothing.
    template <class F>
    requires std::is_empty_v<F> Callback(F handler)
        : _call([handler](Args... args) -> R {
              return answer([&]() -> decltype(auto) { return callWithLeading(handler, std::forward<Args>(args)...); });
          }) {}

    explicit operator bool() const { return bool(_call); }
    // Whether a call would still reach somebody.
    bool isAlive() const {
        if (!_owned) return bool(_call);
        Object* owner = _owner.get();
        return owner && !owner->isDisposed();
    }
    R operator()(Args... args) const {
        if (!isAlive()) return R();
        Object* owner = _owner.get();
        Ref<Object> held = owner && owner->references()
                               ? owner
                               : nullptr; // it may dispose itself meanwhile; one under construction has no holder yet
        auto call = _call;                // or replace this very callback
        return call(std::forward<Args>(args)...);
    }

private:
    template <class Call> static R answer(Call call) {
        if constexpr (std::is_void_v<decltype(call())> || std::is_void_v<R>) {
            call();
            return R();
        } else {
            return R(call());
        }
    }

    std::function<R(Args...)> _call;
    Weak<Object> _owner;
    bool _owned = false;
};

} // namespace zk
