/*
 * Turns the dotted name of a table into one or more files, has readTable() take them apart, and
 * passes each entry on with its place. Faults in the text and faults in a value reach the same log
 * in the same form.
 */
#include "core/Tables.h"

#include "base/Log.h"
#include "base/Resources.h"

#include <algorithm>
#include <filesystem>

namespace zk {

void TablePlace::tell(int line, std::string_view field, std::string_view fault) const {
    std::string text(file);
    if (line > 0) text += ":" + std::to_string(line);
    text += ": ";
    if (!row.empty()) text.append(row).append(".");
    text.append(field).append(" ").append(fault);
    WRITE_ERROR(text, "table");
}

void Tables::read(std::string_view table, const OnEntry& onEntry) {
    std::string path(table);
    std::replace(path.begin(), path.end(), '.', '/');
    // Stays empty when nothing lies under that name; the table then has no rows.
    std::vector<std::string> files;
    // A folder goes before a single file. Its files are read in the order of the listing, so where
    // a key repeats, the row of the later file holds.
    if (std::string whole = resourcePath(path); std::filesystem::is_directory(whole))
        for (const std::string& name : listFolder(whole)) files.push_back(path + "/" + name);
    else if (resourceExists(path)) files.push_back(path);

    for (const std::string& file : files) {
        auto text = readFile(resourcePath(file));
        if (!text) continue;
        readTable(
            *text,
            [&](TableValue::Field& entry) {
                std::string row = entry.name.empty() ? std::to_string(entry.number) : entry.name;
                // The place only views file and row, so it must not be kept after the call.
                onEntry(entry, {file, row});
            },
            [&](int line, std::string_view fault) {
                WRITE_ERROR(file + ":" + std::to_string(line) + ": " + std::string(fault), "table");
            });
    }
}

} // namespace zk
