#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace zk {

// A value of a table file. Table files are written as scripts that make a table, but nothing is run: they are read.
//
//     local t = {}
//     t[10027] = {name = "离线挂机卡", price = {107, 20}, icons = {"a", "b"}}
//     return t
struct TableValue {
    enum Kind { Nothing, Bool, Number, Text, List } kind = Nothing;
    double number = 0; // also of a Bool
    std::int64_t whole = 0;
    std::string text;
    struct Field; // an entry of a List: under a name, a number, or in its place from 1
    std::vector<Field> fields;
    int line = 0;

    const TableValue* find(std::string_view name) const;
    bool isWhole() const { return kind == Number && double(whole) == number; }
};
struct TableValue::Field {
    std::string name; // empty for a number
    std::int64_t number = 0;
    bool inPlace = false; // written without a key
    TableValue value;
};

// Reads the text of a table file and hands out its entries in order. A fault is told with its line; the entries around
// it are still read.
void readTable(std::string_view text, const std::function<void(TableValue::Field& entry)>& onEntry,
               const std::function<void(int line, std::string_view fault)>& onFault);

} // namespace zk
