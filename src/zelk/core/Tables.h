#pragma once
#include "base/Fields.h"
#include "base/Instance.h"
#include "core/TableFile.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace zk {

// Under which a row is found: a number or a text.
struct TableKey {
    std::int64_t number = 0;
    std::string text;
};
struct TableKeyLess {
    using is_transparent = void;
    static std::string_view text(const TableKey& key) { return key.text; }
    static std::string_view text(std::string_view key) { return key; }
    static std::string_view text(std::int64_t) { return {}; }
    static std::int64_t number(const TableKey& key) { return key.number; }
    static std::int64_t number(std::string_view) { return 0; }
    static std::int64_t number(std::int64_t key) { return key; }
    template <class A, class B> bool operator()(const A& a, const B& b) const {
        if (int order = text(a).compare(text(b)); order != 0) return order < 0;
        return number(a) < number(b);
    }
};

// Where a value stands, for the line in the log that tells its fault.
struct TablePlace {
    std::string_view file;
    std::string_view row;
    void tell(int line, std::string_view field, std::string_view fault) const;
};

// Reads a value as a struct, a list, a map or a plain one. A struct may also be written as a list of its fields in
// order.
template <class T> void readField(const TableValue& from, T& to, const TablePlace& place, std::string_view name) {
    auto wrong = [&](std::string_view expected) { place.tell(from.line, name, expected); };
    if constexpr (std::is_same_v<T, std::string>) {
        if (from.kind == TableValue::Text) to = from.text;
        else if (from.isWhole()) to = std::to_string(from.whole);
        else wrong("is no text");
    } else if constexpr (std::is_same_v<T, bool>) {
        if (from.kind == TableValue::Bool || from.kind == TableValue::Number) to = from.number != 0;
        else wrong("is neither true nor false");
    } else if constexpr (std::is_enum_v<T>) {
        std::underlying_type_t<T> number = std::underlying_type_t<T>(to);
        readField(from, number, place, name);
        to = T(number);
    } else if constexpr (std::is_floating_point_v<T>) {
        if (from.kind == TableValue::Number) to = T(from.number);
        else wrong("is no number");
    } else if constexpr (std::is_integral_v<T>) {
        if (!from.isWhole()) wrong("is no whole number");
        else if (from.whole != std::int64_t(T(from.whole))) wrong("is too large");
        else to = T(from.whole);
    } else if constexpr (requires { &T::template visitFields<T, int>; }) {
        if (from.kind != TableValue::List) return wrong("is no record");
        bool inOrder = !from.fields.empty() && from.fields[0].inPlace;
        std::size_t index = 0;
        eachField(to, [&](std::string_view field, auto& value) {
            const TableValue* found =
                inOrder ? (index < from.fields.size() ? &from.fields[index].value : nullptr) : from.find(field);
            ++index;
            if (found && found->kind != TableValue::Nothing) readField(*found, value, place, field);
        });
    } else if constexpr (requires {
                             to.has_value();
                             to.reset();
                         }) {
        readField(from, to.emplace(), place, name);
    } else if constexpr (requires { typename T::mapped_type; }) {
        if (from.kind != TableValue::List) return wrong("is no list");
        for (const TableValue::Field& field : from.fields) {
            if constexpr (std::is_same_v<typename T::key_type, std::string>)
                readField(field.value, to[field.name.empty() ? std::to_string(field.number) : field.name], place, name);
            else if (field.name.empty()) readField(field.value, to[typename T::key_type(field.number)], place, name);
            else place.tell(field.value.line, field.name, "has a text for its key");
        }
    } else {
        if (from.kind != TableValue::List) return wrong("is no list");
        for (const TableValue::Field& field : from.fields) {
            typename T::value_type value{};
            readField(field.value, value, place, name);
            to.push_back(std::move(value));
        }
    }
}

// The rows of a configuration table. They are live: callers may write into them.
template <class Row> class Table {
public:
    template <class Key> Row* find(const Key& key) {
        auto found = [&] {
            if constexpr (std::is_integral_v<Key> || std::is_enum_v<Key>) return _rows.find(std::int64_t(key));
            else return _rows.find(std::string_view(key));
        }();
        return found == _rows.end() ? nullptr : &found->second;
    }
    auto begin() { return _rows.begin(); }
    auto end() { return _rows.end(); }
    std::size_t size() const { return _rows.size(); }
    Row& add(TableKey key) { return _rows[std::move(key)]; }

private:
    std::map<TableKey, Row, TableKeyLess> _rows;
};

// All tables that have been asked for.
class Tables : public Object {
public:
    // "cfg.group.table" lies in res/cfg/group/table: one file, or a folder of files that are read together.
    template <class Row> Table<Row>& table() {
        std::shared_ptr<void>& kept = _tables[std::string(Row::table)];
        if (!kept) {
            auto made = std::make_shared<Table<Row>>();
            kept = made;
            read(Row::table, [&made](TableValue::Field& entry, const TablePlace& place) {
                Row& row = made->add({entry.number, entry.name});
                row = Row{}; // one that is told twice is as told last
                readRow(entry.value, row, place);
            });
        }
        return *static_cast<Table<Row>*>(kept.get());
    }
    template <class Row> Row& record() {
        std::shared_ptr<void>& kept = _tables[std::string(Row::table)];
        if (!kept) {
            auto made = std::make_shared<Row>();
            kept = made;
            TableValue whole;
            whole.kind = TableValue::List;
            read(Row::table,
                 [&](TableValue::Field& entry, const TablePlace&) { whole.fields.push_back(std::move(entry)); });
            readField(whole, *made, {Row::table, ""}, "");
        }
        return *static_cast<Row*>(kept.get());
    }
    void forget(std::string_view table) {
        _tables.erase(std::string(table));
    } // it is read again when it is asked for next

private:
    using OnEntry = std::function<void(TableValue::Field&, const TablePlace&)>;
    static void read(std::string_view table, const OnEntry& onEntry);
    // A row of one field may be written as just its value.
    template <class Row> static void readRow(const TableValue& value, Row& row, const TablePlace& place) {
        int fields = 0;
        eachField(row, [&fields](std::string_view, auto&) { ++fields; });
        if (fields == 1 && value.kind != TableValue::List)
            eachField(row, [&](std::string_view name, auto& field) { readField(value, field, place, name); });
        else readField(value, row, place, "");
    }

    std::map<std::string, std::shared_ptr<void>> _tables;
};

template <class Row> Table<Row>& require() { return the<Tables>().table<Row>(); }
template <class Row> std::vector<Row*> rowsOf() { // all rows of a table, in its order
    std::vector<Row*> rows;
    for (auto& [key, row] : require<Row>()) rows.push_back(&row);
    return rows;
}
template <class Row, class Key = int> const Row& rowOrNone(const Key& key = 1) { // an empty one where there is none
    static const Row none{};
    const Row* row = require<Row>().find(key);
    return row ? *row : none;
}
template <class Row> Row& requireRecord() { return the<Tables>().record<Row>(); } // for tables that are one record

} // namespace zk
