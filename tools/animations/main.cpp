// Writes the definition tables of movies from their description: animations MOVIES.TXT FOLDER
#include <algorithm>
#include <climits>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <deque>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <optional>
#include <sstream>
#include <string>
#include <vector>

namespace {

[[noreturn]] void fail(int line, const std::string& why) {
    std::cerr << "movies.txt:" << line << ": " << why << '\n';
    std::exit(1);
}

// The whole text must be used up, so "12a" and an empty text end the program, while "-5" passes.
int number(int line, const std::string& text) {
    char* end = nullptr;
    long value = std::strtol(text.c_str(), &end, 10);
    if (text.empty() || *end) fail(line, "\"" + text + "\" is no number");
    return int(value);
}

// An empty text gives no parts and a separator at the very end adds none, but "a,,b" keeps its
// empty middle part.
std::vector<std::string> split(const std::string& text, char by) {
    std::vector<std::string> parts;
    std::istringstream in(text);
    for (std::string part; std::getline(in, part, by);) parts.push_back(part);
    return parts;
}

// Both ends belong to the range. The default lets through any size from 0 up, so intersecting it
// with another range changes nothing.
struct Range {
    int from = 0, to = INT_MAX;
};

// The size of one entry's frames, across and up, with what confines it.
struct Box {
    // Made of movie, action and side. It appears in messages and also feeds hash(), so it settles
    // ties and scatters sizes.
    std::string name;
    // Index 0 is across and 1 is up, here and in the other pairs.
    std::vector<Range> ranges[2];
    // -1 means not yet measured; measure() and table() both test for it.
    int size[2] = {-1, -1};
    // What all the ranges have in common, worked out by measure().
    Range allowed[2];
    int share[2] = {50, 50}; // how far up its range it tends to be, in percent
};

// Boxes that share a range: one of them is the smallest, one the largest.
struct Group {
    Range range[2];
    std::vector<Box*> boxes;
    int line;
};

// One action seen from one side. Several entries may point to the same box after "like"; the boxes
// themselves belong to Family.
struct Entry {
    // With list at 0 the frame list runs to the full number of frames.
    int frames = 1, rate = 0, list = 0; // a still frame has no rate
    int x = 0, y = 0;
    // Optional, because 0 is a position that can be asked for and must still be written.
    std::optional<int> name, mount;
    bool first = false;
    Box* box = nullptr;
};

using Place = std::pair<int, int>; // action and side; side 0 is every side
struct Movie {
    std::map<Place, Entry> entries;
};

// One statement of the description, split into where it holds and what it says: "3_2,5:40x50" has
// the places {3, 2} and {5, 0} and says "40x50".
struct Word {
    std::vector<Place> places; // none: everywhere
    std::string what;
    int line;
    // A place with side 0 matches its action on whatever side, so "5:" covers 5_2 as well as 5_4.
    bool covers(const Place& place) const {
        return places.empty() || std::any_of(places.begin(), places.end(), [&](const Place& each) {
                   return each.first == place.first && (!each.second || each.second == place.second);
               });
    }
};

// FNV-1a with a last shift that mixes high bits into the low ones. Unlike std::hash its result is
// fixed, so the same description gives the same sizes on any machine. The cast keeps signed chars
// from changing the value.
std::uint32_t hash(const std::string& text) {
    std::uint32_t value = 2166136261u;
    for (char c : text) value = (value ^ std::uint8_t(c)) * 16777619u;
    return value ^ value >> 15;
}

// Movies described by common words plus their own. add() must have been called for all of them
// before write(), since a range among the common words is shared by boxes of different movies, and
// sizes can be dealt out only once all those boxes are known.
class Family {
public:
    explicit Family(std::vector<Word> words) : _words(std::move(words)) {}

    void add(std::uint32_t id, const std::vector<Word>& own) {
        Movie& movie = _movies[id];
        // The family's words come first, so that what a movie says itself overrides them.
        std::vector<Word> words = _words;
        words.insert(words.end(), own.begin(), own.end());
        std::vector<int> sides{2, 4};
        // All actions are settled before anything is said of them, so a describing word may stand
        // before the word that makes its action. "sides=" on the other hand works only on the
        // words after it.
        for (const Word& word : words) addActions(movie, word, sides);
        for (auto& [place, entry] : movie.entries) {
            entry.box = &_boxes.emplace_back();
            entry.box->name = text(id) + "_" + std::to_string(place.first) + "_" + std::to_string(place.second);
        }
        // A family's word has one group for all movies, found by its index; a movie's own word
        // gets a new group for this movie alone. Words that give no range leave their group
        // without boxes, and measure() passes over it.
        for (std::size_t i = 0; i < words.size(); ++i)
            describe(movie, words[i], i < _words.size() ? _shared[i] : _own.emplace_back());
    }

    void write(const std::filesystem::path& folder) {
        // Both sides must be measured before the first table, which prints width and height
        // together.
        for (int side : {0, 1}) measure(side);
        for (auto& [id, movie] : _movies) {
            std::string digits = text(id), content = table(digits, movie);
            std::filesystem::path file = folder / digits / digits;
            std::ifstream old(file, std::ios::binary);
            // A file that already has this content is left alone and keeps its time of change.
            if (old && std::string(std::istreambuf_iterator<char>(old), {}) == content) continue;
            std::filesystem::create_directories(file.parent_path());
            std::ofstream(file, std::ios::binary) << content;
        }
    }

private:
    static std::string text(std::uint32_t id) {
        // Eight digits and the closing zero.
        char digits[9];
        std::snprintf(digits, sizeof digits, "%08X", id);
        return digits;
    }

    static void addActions(Movie& movie, const Word& word, std::vector<int>& sides) {
        if (word.what.starts_with("sides=")) {
            sides.clear();
            for (const std::string& side : split(word.what.substr(6), ',')) sides.push_back(number(word.line, side));
        }
        // Only "1", a still frame, and "frames@rate" make actions: "3:12@8" gives action 3 twelve
        // frames at rate 8.
        if (word.what != "1" && word.what.find('@') == std::string::npos) return;
        if (word.places.empty()) fail(word.line, "\"" + word.what + "\" belongs to no action");
        Entry entry;
        if (word.what != "1") {
            std::vector<std::string> parts = split(word.what, '@');
            entry.frames = number(word.line, parts[0]);
            entry.rate = number(word.line, parts.at(1));
        }
        for (auto [action, side] : word.places) {
            // A named side replaces just that entry and leaves the action's other sides as they
            // are.
            if (side) {
                movie.entries[{action, side}] = entry;
                continue;
            }
            // Without a side the action is defined afresh. If the family gave it sides 2 and 4 and
            // the movie says "sides=2 3:1", only 3_2 may remain.
            std::erase_if(movie.entries, [action = action](const auto& each) { return each.first.first == action; });
            for (int each : sides) movie.entries[{action, each}] = entry;
        }
    }

    // Applies one word to the entries it covers. A range goes both into the boxes, as a limit, and
    // into the group, which later sees to it that its ends are reached.
    void describe(Movie& movie, const Word& word, Group& group) {
        std::size_t equals = word.what.find('=');
        std::string what = word.what.substr(0, equals);
        // addActions() has dealt with these already.
        if (what == "1" || what == "sides" || what.find('@') != std::string::npos) return;
        int value = equals == std::string::npos ? 0 : number(word.line, word.what.substr(equals + 1));
        // "x=5" is a position, while "40-60x80" is a box.
        bool isBox = what.find('x') != std::string::npos && what != "x";
        if (isBox) {
            std::vector<std::string> sizes = split(what, 'x');
            for (std::size_t i : {0, 1}) {
                std::vector<std::string> ends = split(sizes.at(i), '-');
                // A single number is both ends: "40-60x80" gives 40 to 60 across and 80 to 80 up.
                group.range[i] = {number(word.line, ends[0]), number(word.line, ends.back())};
            }
            group.line = word.line;
        }
        bool isUsed = false;
        for (auto& [place, entry] : movie.entries) {
            if (!word.covers(place)) continue;
            isUsed = true;
            if (isBox) {
                group.boxes.push_back(entry.box);
                for (int side : {0, 1}) entry.box->ranges[side].push_back(group.range[side]);
            } else if (what == "x") entry.x = value;
            else if (what == "y") entry.y = value;
            else if (what == "name") entry.name = value;
            else if (what == "mount") entry.mount = value;
            else if (what == "list") entry.list = value;
            else if (what == "first") entry.first = true;
            else if (what == "slim" || what == "wide") entry.box->share[0] = what == "slim" ? 0 : 100;
            else if (what == "low" || what == "tall") entry.box->share[1] = what == "low" ? 0 : 100;
            else if (what == "like") share(movie.entries.at({value, place.second}), entry);
            else fail(word.line, "\"" + word.what + "\" means nothing");
        }
        // This holds for the family's words too: one that names action 7 demands that action of
        // every movie in the family.
        if (!isUsed) fail(word.line, "\"" + word.what + "\" concerns no action of the movie");
    }

    // Lets an entry use another's box. The ranges and group memberships of its former box move
    // along, so "like" may stand before or after the ranges. The tendency, such as slim or tall,
    // stays that of the box taken over.
    void share(Entry& with, Entry& entry) {
        for (int side : {0, 1})
            with.box->ranges[side].insert(with.box->ranges[side].end(), entry.box->ranges[side].begin(),
                                          entry.box->ranges[side].end());
        auto replace = [&](auto& groups) {
            for (auto& group : groups) std::replace(group.boxes.begin(), group.boxes.end(), entry.box, with.box);
        };
        replace(_own);
        for (auto& [index, group] : _shared) std::replace(group.boxes.begin(), group.boxes.end(), entry.box, with.box);
        // The former box remains in _boxes, but no group refers to it any longer.
        entry.box = with.box;
    }

    // Gives every box its size on one side: first to those that must be the smallest or largest of a group, beginning
    // with what the fewest can be, then to the others.
    void measure(int side) {
        for (Box& box : _boxes) {
            Range& allowed = box.allowed[side];
            for (const Range& range : box.ranges[side])
                allowed = {std::max(allowed.from, range.from), std::min(allowed.to, range.to)};
        }
        // One end of a group's range, which some box of the group has to take.
        struct End {
            const Group* group;
            int size;
            long candidates;
        };
        std::vector<End> ends;
        auto canBe = [side](const Box* box, int size) {
            return box->allowed[side].from <= size && size <= box->allowed[side].to;
        };
        auto collect = [&](const Group& group) {
            // A lone box need not reach either end; it gets a size from within its range further
            // down.
            if (group.boxes.size() < 2) return;
            for (int size : {group.range[side].from, group.range[side].to})
                ends.push_back({&group, size,
                                std::count_if(group.boxes.begin(), group.boxes.end(),
                                              [&](const Box* box) { return canBe(box, size); })});
        };
        for (const auto& [index, group] : _shared) collect(group);
        for (const Group& group : _own) collect(group);
        // Ends with few candidates choose first, before others take the boxes they depend on.
        // Being stable, the sort keeps ties in the order of the description.
        std::stable_sort(ends.begin(), ends.end(),
                         [](const End& a, const End& b) { return a.candidates < b.candidates; });
        // Boxes with no choice are set first, so an end they already meet uses up no other box.
        for (Box& box : _boxes)
            if (box.allowed[side].from == box.allowed[side].to) box.size[side] = box.allowed[side].from;
        for (const End& end : ends) {
            const std::vector<Box*>& boxes = end.group->boxes;
            if (std::any_of(boxes.begin(), boxes.end(), [&](const Box* box) { return box->size[side] == end.size; }))
                continue;
            // Who tends to be so comes first.
            auto rank = [&](const Box* box) {
                // The lowest rank wins. For the small end a slim box scores 0, an ordinary one 50
                // and a wide one 100; for the large end it is the reverse. The hash decides
                // between equals.
                return std::pair(std::abs(box->share[side] - (end.size == end.group->range[side].from ? 0 : 100)),
                                 hash(box->name));
            };
            Box* chosen = nullptr;
            // A box takes one size only, so those already measured are out of the running.
            for (Box* box : boxes)
                if (box->size[side] < 0 && canBe(box, end.size) && (!chosen || rank(box) < rank(chosen))) chosen = box;
            if (!chosen)
                fail(end.group->line, "no box can be " + std::to_string(end.size) + (side ? " high" : " wide"));
            chosen->size[side] = end.size;
        }
        for (Box& box : _boxes) {
            // A box without ranges keeps -1, which table() reports.
            if (box.size[side] >= 0 || box.ranges[side].empty()) continue;
            auto [from, to] = box.allowed[side];
            // Ranges that exclude each other, such as 10-20 and 30-40, leave from at 30 and to at
            // 20.
            if (from > to) fail(0, box.name + " has no size that suits all that is said of it");
            // Sizes told in even numbers, or in odd ones, go on so.
            bool inTwos = std::all_of(box.ranges[side].begin(), box.ranges[side].end(), [&](const Range& range) {
                return (range.from - from) % 2 == 0 && (range.to - from) % 2 == 0;
            });
            int step = inTwos ? 2 : 1;
            // Moves the tendency by -15 to +15 percent so that boxes of like range differ. The
            // letter added to the name makes width and height vary apart from each other.
            int share = std::clamp(box.share[side] - 15 + int(hash(box.name + "xy"[side]) % 31), 0, 100);
            // Rounds the way up down to whole steps, so the result never passes the upper end.
            // From 40 to 60 with a share of 45: 20 * 45 / 100 is 9, in twos 8, giving 48.
            box.size[side] = from + (to - from) * share / 100 / step * step;
        }
    }

    static std::string table(const std::string& digits, const Movie& movie) {
        // By the action's text, then by the side.
        std::map<std::pair<std::string, int>, const Entry*> inOrder;
        // As text, action 10 comes before action 2.
        for (const auto& [place, entry] : movie.entries) inOrder[{std::to_string(place.first), place.second}] = &entry;
        std::ostringstream out;
        out << "local t = {}\n";
        for (const auto& [place, entry] : inOrder) {
            // Testing the width is enough, as ranges are given for both sides at once.
            if (entry->box->size[0] < 0) fail(0, entry->box->name + " has no box");
            out << "t[\"" << digits << '_' << place.first << '_' << place.second << "\"] = {frameRate = ";
            if (entry->rate) out << entry->rate;
            else out << "0.01";
            // The plist name leaves out the side, so all sides of an action share it. The trigger
            // is the last frame unless "first" was said.
            out << ", onTop = false, plistName = \"" << digits << '_' << place.first
                << "\", totalFrame = " << entry->frames << ", trigger = " << (entry->first ? 1 : entry->frames);
            if (entry->name) out << ", namePosition = {0, " << *entry->name << '}';
            if (entry->mount) out << ", mountPosition = {0, " << *entry->mount << '}';
            out << ", rect = {" << entry->x << ", " << entry->y << ", " << entry->box->size[0] << ", "
                << entry->box->size[1] << "}, scale = {1, 1}, frameList = {1";
            // Frame 1 is already written. Three frames give {1, 2, 3}, and "list=1" leaves {1}
            // whatever the total.
            for (int frame = 2; frame <= (entry->list ? entry->list : entry->frames); ++frame) out << ", " << frame;
            out << "}}\n";
        }
        out << "return t\n";
        return out.str();
    }

    std::vector<Word> _words;
    std::map<std::uint32_t, Movie> _movies;
    // A deque, because entries and groups keep pointers to the boxes, and adding at its end does
    // not move those already there.
    std::deque<Box> _boxes;
    std::map<std::size_t, Group> _shared; // by the place of the family's word
    std::deque<Group> _own;
};

using Names = std::map<std::string, std::vector<std::string>>;

// Turns texts into words, putting in what "let" has named. Only a whole text is looked up, so a
// name behind a colon is not replaced.
std::vector<Word> words(const std::vector<std::string>& texts, const Names& names, int line) {
    std::vector<Word> read;
    for (const std::string& text : texts) {
        if (auto name = names.find(text); name != names.end()) {
            // Names are resolved when used, not when defined, so one may refer to another that is
            // defined later. The words carry the line of use, which is where messages will point.
            std::vector<Word> meant = words(name->second, names, line);
            read.insert(read.end(), meant.begin(), meant.end());
            continue;
        }
        Word word{{}, text, line};
        if (std::size_t colon = text.find(':'); colon != std::string::npos) {
            word.what = text.substr(colon + 1);
            for (const std::string& place : split(text.substr(0, colon), ',')) {
                std::vector<std::string> parts = split(place, '_');
                // Without "_" the side is 0, for all sides.
                word.places.push_back({number(line, parts.at(0)), parts.size() > 1 ? number(line, parts[1]) : 0});
            }
        }
        read.push_back(std::move(word));
    }
    return read;
}

// "51000001" or "5100000B-51000015"
std::optional<std::pair<std::uint32_t, std::uint32_t>> movieIds(const std::string& text) {
    if ((text.size() != 8 && text.size() != 17) || text.find_first_not_of("0123456789ABCDEF-") != std::string::npos)
        return std::nullopt;
    auto id = [](const std::string& digits) { return std::uint32_t(std::stoul(digits, nullptr, 16)); };
    // With a single id both halves are the same eight digits, which makes a range of one.
    return std::pair{id(text.substr(0, 8)), id(text.substr(text.size() - 8))};
}

} // namespace

int main(int count, char** arguments) {
    // A wrong number of arguments opens no file and so ends in the same message as a missing one.
    std::ifstream in(count == 3 ? arguments[1] : "");
    if (!in) fail(0, "no description given");
    std::vector<std::pair<int, std::vector<std::string>>> lines;
    int lineNumber = 0;
    for (std::string line; std::getline(in, line);) {
        ++lineNumber;
        if (line.empty() || line[0] == '#') continue;
        // An indented line continues the one before, and the whole counts under the number of its
        // first line.
        if (line[0] != ' ') lines.push_back({lineNumber, {}});
        std::istringstream texts(line);
        for (std::string text; texts >> text;) lines.back().second.push_back(text);
    }
    Names names;
    // Families hold pointers into themselves, and a deque adds new ones without moving or copying
    // the old.
    std::deque<Family> families;
    for (auto& [line, texts] : lines) {
        std::vector<std::string> rest(texts.begin() + 1, texts.end());
        if (texts[0] == "let") {
            names[rest.at(0)] = {rest.begin() + 1, rest.end()};
        } else if (texts[0] == "family") {
            families.emplace_back(words(rest, names, line));
        } else {
            // A movie line starts with its ids; the first text that is none begins the words.
            // There may be no words, and then the family's alone apply.
            auto firstWord =
                std::find_if(texts.begin(), texts.end(), [](const std::string& text) { return !movieIds(text); });
            if (families.empty() || firstWord == texts.begin()) fail(line, "\"" + texts[0] + "\" begins no line");
            std::vector<Word> own = words({firstWord, texts.end()}, names, line);
            for (auto text = texts.begin(); text != firstWord; ++text)
                for (auto [id, last] = *movieIds(*text); id <= last; ++id) families.back().add(id, own);
        }
    }
    // Nothing is written until the whole description has been read, so a mistake found while
    // reading leaves the folder untouched.
    for (Family& family : families) family.write(arguments[2]);
}
