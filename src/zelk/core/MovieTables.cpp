/*
 * Finds the entry that a movie plays for an action and a direction. Each table is read at the
 * first request for its id and kept from then on, also when the file is absent or faulty. One bad
 * entry spoils its whole table, and the movie then gets an empty entry. Without a table, a weapon
 * borrows from the movie of a man or a woman, and the rest get fixed sizes by the top four bits of
 * the id. Movie::source leads here once the object is constructed.
 */
#include "core/MovieTables.h"

#include "base/Log.h"
#include "base/Resources.h"
#include "core/TableFile.h"
#include "engine/MovieArt.h"

#include <charconv>

namespace zk {
namespace {

constexpr int StandardAction = 2;
constexpr std::uint32_t Man = 0x10110001, Woman = 0x10120001; // with whom a weapon without a table keeps step

float numberOf(const TableValue* value, float otherwise) {
    return value && value->kind == TableValue::Number ? float(value->number) : otherwise;
}

// Nothing when one of them is none.
std::vector<float> numbersOf(const TableValue* value) {
    std::vector<float> numbers;
    if (value)
        for (const TableValue::Field& field : value->fields) {
            if (field.value.kind != TableValue::Number) return {};
            numbers.push_back(float(field.value.number));
        }
    return numbers;
}

// Anything but exactly two numbers counts as absent, so a malformed scale becomes 1, 1 in
// readEntry without making the entry fail.
std::optional<Point> pointOf(const TableValue* value) {
    std::vector<float> numbers = numbersOf(value);
    if (numbers.size() != 2) return std::nullopt;
    return Point{numbers[0], numbers[1]};
}

// False when something that every entry has is missing.
bool readEntry(const TableValue& from, MovieEntry& entry) {
    std::vector<float> rect = numbersOf(from.find("rect")), frames = numbersOf(from.find("frameList"));
    const TableValue* sheet = from.find("plistName");
    // The fallback 0 makes a missing totalFrame or frameRate fail the check below, while a missing
    // trigger becomes 1, which fits a movie of any valid length.
    entry.totalFrame = int(numberOf(from.find("totalFrame"), 0));
    entry.frameRate = numberOf(from.find("frameRate"), 0);
    entry.trigger = int(numberOf(from.find("trigger"), 1));
    if (rect.size() != 4 || frames.empty() || !sheet || entry.totalFrame < 1 || entry.frameRate <= 0) return false;
    if (entry.trigger < 1 || entry.trigger > entry.totalFrame) return false;
    entry.rect = {rect[0], rect[1], rect[2], rect[3]};
    entry.scale = pointOf(from.find("scale")).value_or(Point{1, 1});
    entry.namePosition = pointOf(from.find("namePosition"));
    entry.mountPosition = pointOf(from.find("mountPosition"));
    entry.frameList.assign(frames.begin(), frames.end());
    entry.plistName = sheet->text;
    entry.isKnown = true;
    return true;
}

// Of the weapons, 1014 and 50401 are held by women, 1013 and 50400 by men.
bool isWomans(std::uint32_t weapon) { return weapon >> 16 == 0x1014 || weapon >> 12 == 0x50401; }

// What a movie without a table probably is, by the family of its number.
MovieEntry guess(std::uint32_t id) {
    MovieEntry entry;
    entry.totalFrame = 12;
    entry.frameRate = 12;
    // An id of 0x50401001 gives 5 here and so a square of 220.
    switch (id >> 28) {
    case 1: entry.rect = {0, 0, 110, 160}; break;
    case 5: entry.rect = {0, 0, 220, 220}; break;
    case 7: entry.rect = {0, 0, 120, 120}; break;
    default:
        entry.rect = {0, -60, 120, 120};
        entry.totalFrame = 15;
        entry.frameRate = 15;
    }
    // Runs after the switch because the default case raises the count from 12 to 15.
    for (int frame = 1; frame <= entry.totalFrame; ++frame) entry.frameList.push_back(frame);
    return entry;
}

} // namespace

MovieTables::MovieTables() {
    Movie::source = [](const MovieName& name, int action, int direction) {
        return the<MovieTables>().entry(name, action, direction);
    };
}

const MovieTables::Table& MovieTables::table(std::uint32_t id) {
    // The empty table is stored before reading, so a missing file is looked for only once. A
    // std::map doesn't move its elements, so references handed out earlier stay valid as others
    // are added.
    auto [kept, isNew] = _tables.try_emplace(id);
    Table& table = kept->second;
    if (!isNew || id == 0) return table;
    std::string digits = MovieName(id).digits(), file = "animation/" + digits + "/" + digits;
    auto text = readFile(resourcePath(file));
    // The table stays empty but undamaged, and this difference sends entry to a substitute rather
    // than to nothing.
    if (!text) return table;
    // Serves both the entry check below and readTable itself, so a fault found by either one marks
    // the table.
    auto tell = [&](int line, std::string_view fault) {
        WRITE_ERROR(file + ":" + std::to_string(line) + ": " + std::string(fault), "movie");
        table.isDamaged = true;
    };
    readTable(
        *text,
        [&](TableValue::Field& field) {
            MovieName name(field.name);
            MovieEntry entry;
            // The name must carry the id of this very table, and actions and directions start from
            // 1, which the searches with direction 0 in entry rely on.
            if (name.id() != id || name.action() < 1 || name.direction() < 1 || !readEntry(field.value, entry))
                return tell(field.value.line, "\"" + field.name + "\" is no entry of this movie");
            entry.action = name.action(), entry.direction = name.direction();
            // The first of two equal keys stays in the map, but the fault clears them all in the
            // end.
            if (!table.entries.try_emplace({name.action(), name.direction()}, std::move(entry)).second)
                tell(field.value.line, "\"" + field.name + "\" is told twice");
        },
        tell);
    if (table.entries.empty() && !table.isDamaged) tell(1, "the table is empty");
    // From here on, a table with entries is a whole one, so hasTable need not look at isDamaged.
    if (table.isDamaged) table.entries.clear();
    return table;
}

bool MovieTables::hasTable(const MovieName& name) { return !table(name.id()).entries.empty(); }

MovieEntry MovieTables::entry(const MovieName& name, int action, int direction) {
    const auto& [entries, isDamaged] = table(name.id());
    if (isDamaged) return {};
    if (entries.empty()) {
        const MovieLook* look = MovieArt::look(name.id());
        bool isHeld = look && look->kind == "weapon";
        // A weapon 0x10140005 gives 0x1014 after the shift in isWomans, so it follows the woman's
        // table with the same action and direction.
        return isHeld ? entry(isWomans(name.id()) ? Woman : Man, action, direction) : guess(name.id());
    }
    // Finds the first key not below the wanted action. With keys (1, 1) and (3, 2), a search for 2
    // lands on (3, 2) and yields false.
    auto has = [&entries = entries](int wanted) {
        auto found = entries.lower_bound({wanted, 0});
        return found != entries.end() && found->first.first == wanted;
    };
    if (!action || !has(action)) action = has(StandardAction) ? StandardAction : entries.begin()->first.first;
    if (auto exact = entries.find({action, direction}); exact != entries.end()) return exact->second;
    // The back is seen from directions 4 to 6, where a table has one.
    if (direction >= 4 && direction <= 6)
        if (auto back = entries.find({action, 4}); back != entries.end()) return back->second;
    // The action is known to exist by now, so this is its lowest direction. With (2, 1) and (2,
    // 4), direction 5 has already taken (2, 4) above, and direction 3 ends here with (2, 1).
    return entries.lower_bound({action, 0})->second;
}

} // namespace zk
