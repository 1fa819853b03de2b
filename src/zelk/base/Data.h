#pragma once
#include "TextFields.h"

#include <memory>
#include <string_view>
#include <typeinfo>

namespace zk {

// Whoever takes another struct than he was given gets defaults; the log tells it as an error.
void tellOtherType(const std::type_info& given, const std::type_info& taken, std::string_view where = "");

// What travels between parts that don't know each other: a screen's load data, an event's payload, a server
// message. It carries one plain struct, and whoever takes it names the struct that it expects. Links and icons of the
// tables carry texts by field name instead; they become the struct that is asked for.
class Data {
public:
    using Texts = std::map<std::string, std::string>;

    Data() = default;
    template <class T>
    requires(!std::is_same_v<T, Data>) Data(T value)
        : _type(&typeid(T)), _value(std::make_shared<T>(std::move(value))) {}

    bool empty() const { return !_value; }

    // The struct, or nothing when none or another one was given.
    template <class T> T* find() const {
        if (!_value) return nullptr;
        if (*_type == typeid(T)) return static_cast<T*>(_value.get());
        if constexpr (!std::is_same_v<T, Texts> && std::is_class_v<T>) {
            if (*_type == typeid(Texts)) {
                _value = std::make_shared<T>(fromTexts<T>(*static_cast<Texts*>(_value.get())));
                _type = &typeid(T);
                return static_cast<T*>(_value.get());
            }
        }
        return nullptr;
    }

    // The struct, or one with its default values: a screen opened with no load data reads the defaults. Another struct
    // is an error; whoever takes several kinds asks find().
    template <class T> const T& as() const {
        static const T defaults{};
        if (const T* value = find<T>()) return *value;
        if (_value) tellOtherType(*_type, typeid(T));
        return defaults;
    }

private:
    mutable const std::type_info* _type = &typeid(void);
    mutable std::shared_ptr<void> _value;
};

} // namespace zk
