/*
 * Checks the animation tables from the files up to the moving picture. The files are first read
 * directly and held against common rules and against the counts and sizes of their family. Then
 * MovieTables is asked for single entries, for actions and directions that a table lacks, and for
 * damaged tables. The remaining tests play movies on the scene and let time pass, to see where
 * they stop, whether they go on and when they are removed.
 */
#include "base/Format.h"
#include "base/Log.h"
#include "base/Resources.h"
#include "core/MovieTables.h"
#include "core/TableFile.h"
#include "engine/Movie.h"
#include "module/common/ZelkUtil.h"
#include "support/PlayerTest.h"

#include <algorithm>
#include <climits>
#include <filesystem>
#include <fstream>
#include <set>

namespace zk {
namespace {

// The folder and the file in it share the name and the file has no extension, as in
// animation/10110001/10110001.
std::string fileOf(const std::string& digits) { return resourcePath("animation/" + digits + "/" + digits); }

struct Extent {
    // Starts inside out, so the first value taken becomes both ends: after 68 alone it reads 68 to
    // 68.
    int least = INT_MAX, most = INT_MIN;
    void take(int value) { least = std::min(least, value), most = std::max(most, value); }
    bool operator==(const Extent&) const = default;
    // GoogleTest finds this by the argument's type and uses it in failure messages, which then
    // read like 68 to 336 instead of a row of bytes.
    friend void PrintTo(const Extent& extent, std::ostream* out) { *out << extent.least << " to " << extent.most; }
};

// What the written tables of a family hold.
struct Written {
    int tables = 0, entries = 0, atFirstFrame = 0; // entries of several frames that trigger at the first
    Extent width, height;
};

// A field that is absent gives INT_MIN, which matches no expected value and so fails a comparison
// instead of ending the run. The index counts for lists alone; one beyond the list's end throws.
int wholeOf(const TableValue& entry, std::string_view field, std::size_t index = 0) {
    const TableValue* value = entry.find(field);
    if (!value) return INT_MIN;
    return int(value->kind == TableValue::List ? value->fields.at(index).value.whole : value->whole);
}

// Reads a table and holds each entry against the rules that all tables keep.
void readWritten(const std::string& digits, Written& family) {
    auto text = readFile(fileOf(digits));
    ASSERT_TRUE(text) << digits;
    ++family.tables;
    // An empty text and 0 come before any real place, so the first entry passes the order check
    // too.
    std::pair<std::string, int> before;
    std::set<int> directions;
    std::map<int, std::pair<int, double>> timings;
    // Whatever the reader complains of becomes a test failure that names the table and the line.
    auto fault = [&](int line, std::string_view what) { ADD_FAILURE() << digits << ":" << line << ": " << what; };
    readTable(
        *text,
        [&](TableValue::Field& field) {
            SCOPED_TRACE(field.name);
            const TableValue& entry = field.value;
            MovieName name(field.name);
            // The assertion leaves just this callback, so the rest of this entry is skipped and
            // the reader can go on with the next one.
            ASSERT_EQ(name.digits(), digits);
            // The action is compared as text, where 10 comes before 2. As the comparison is
            // strict, a place that appears twice fails as well.
            std::pair place{std::to_string(name.action()), name.direction()};
            EXPECT_LT(before, place) << "the entries stand in the order of the action's text";
            before = place;
            directions.insert(name.direction());
            int frames = wholeOf(entry, "totalFrame"), trigger = wholeOf(entry, "trigger");
            double rate = entry.find("frameRate")->number;
            // The rate .01 marks a still picture: an entry has it exactly when it has a single
            // frame.
            EXPECT_EQ(rate == .01, frames == 1);
            EXPECT_TRUE(trigger == 1 || trigger == frames);
            EXPECT_EQ(entry.find("plistName")->text, digits + "_" + std::to_string(name.action()));
            EXPECT_EQ(entry.find("onTop")->kind, TableValue::Bool);
            // Two whole factors with the product 1 are both 1 or both -1.
            EXPECT_EQ(wholeOf(entry, "scale", 0) * wholeOf(entry, "scale", 1), 1);
            // The first entry of an action is stored and compared with itself; later ones don't
            // replace it and are compared with that first timing.
            auto [timing, isNew] = timings.try_emplace(name.action(), frames, rate);
            EXPECT_EQ(timing->second, std::pair(frames, rate)) << "an action has one timing on all its sides";
            const auto& list = entry.find("frameList")->fields;
            for (std::size_t i = 0; i < list.size(); ++i) EXPECT_EQ(list[i].value.whole, int(i) + 1);
            // In these two tables the list's length is held against a number of its own and not
            // against totalFrame. How they play is checked by
            // AListShorterOrLongerThanItsCountIsPlayedToItsEnd.
            int otherwise = digits == "50310004" ? 10 : digits == "50310005" ? 11 : frames;
            EXPECT_EQ(int(list.size()), otherwise);
            ++family.entries;
            // A single frame is first and last at once and tells nothing about the trigger, so it
            // isn't counted.
            family.atFirstFrame += trigger == 1 && frames > 1;
            // A rect is x, y, width, height, so the places 2 and 3 hold the size.
            family.width.take(wholeOf(entry, "rect", 2));
            family.height.take(wholeOf(entry, "rect", 3));
        },
        fault);
    // Direction 1 stands alone: a table that uses it has no entry for another side.
    EXPECT_TRUE(!directions.contains(1) || directions.size() == 1) << digits;
}

TEST(MovieTables, FamiliesAreWrittenWhole) {
    struct Case {
        std::string_view family;
        int tables, entries;
        Extent width, height;
        int atFirstFrame = 0;
    };
    // The first row reads: the tables whose names begin with 1011 are 8 and hold 228 entries, 68
    // to 336 wide and 41 to 327 high, 82 of which have several frames and trigger at the first.
    // Where the last number is left out, it is 0.
    const Case cases[] = {
        {"1011", 8, 228, {68, 336}, {41, 327}, 82},   {"1012", 8, 228, {66, 402}, {52, 392}, 79},
        {"1013", 3, 84, {94, 280}, {95, 255}, 25},    {"1014", 3, 84, {116, 288}, {102, 294}, 31},
        {"10210", 8, 232, {58, 164}, {57, 171}, 18},  {"10211", 1, 6, {98, 198}, {53, 145}},
        {"10220", 8, 232, {48, 170}, {60, 182}, 1},   {"10221", 1, 6, {96, 198}, {56, 136}},
        {"103", 22, 22, {406, 704}, {192, 396}},      {"104", 16, 31, {36, 208}, {12, 338}},
        {"10E1", 2, 2, {132, 136}, {101, 104}},       {"10F0", 8, 232, {42, 172}, {58, 177}, 21},
        {"10F1", 8, 12, {66, 288}, {70, 368}},        {"2060", 3, 12, {58, 92}, {62, 100}},
        {"5000", 18, 72, {36, 614}, {52, 662}, 2},    {"5001", 9, 9, {328, 646}, {230, 644}},
        {"5002", 8, 32, {44, 624}, {68, 447}, 3},     {"5003", 3, 5, {444, 858}, {339, 413}},
        {"5004", 6, 10, {220, 344}, {138, 256}},      {"5010", 6, 168, {120, 316}, {107, 263}, 65},
        {"5011", 6, 6, {546, 700}, {240, 472}},       {"5014", 6, 168, {120, 306}, {95, 263}, 63},
        {"5020", 6, 6, {86, 142}, {79, 152}},         {"5021", 6, 6, {174, 328}, {185, 374}},
        {"5030", 10, 60, {58, 168}, {77, 169}, 21},   {"5031", 10, 10, {130, 276}, {224, 321}},
        {"5032", 3, 18, {46, 218}, {114, 246}, 4},    {"5033", 3, 8, {128, 394}, {294, 459}},
        {"5040", 8, 224, {54, 322}, {35, 314}, 83},   {"5041", 8, 8, {448, 626}, {268, 330}},
        {"5050", 1, 1, {122, 122}, {62, 62}},         {"5080", 1, 1, {181, 181}, {122, 122}},
        {"50E1", 1, 3, {356, 682}, {344, 526}},       {"50F0", 3, 30, {74, 138}, {81, 126}, 12},
        {"50F1", 3, 3, {188, 218}, {178, 255}},       {"5100", 36, 36, {125, 135}, {127, 135}},
        {"6024", 33, 33, {72, 202}, {140, 216}},      {"603", 2, 2, {779, 1009}, {622, 663}},
        {"7011", 16, 128, {192, 794}, {228, 619}, 7},
    };
    std::map<std::string_view, Written> families;
    int tables = 0;
    for (const std::string& digits : listFolder(resourcePath("animation"))) {
        // Skips what has no file named like its folder, and names that aren't eight characters
        // long.
        if (!std::filesystem::exists(fileOf(digits)) || digits.size() != 8) continue;
        ++tables;
        // Takes the first family that the name begins with. No family here is the beginning of
        // another, so their order doesn't matter; a new one has to keep to that.
        const Case* its = std::find_if(std::begin(cases), std::end(cases),
                                       [&](const Case& each) { return digits.starts_with(each.family); });
        ASSERT_NE(its, std::end(cases)) << digits << " belongs to no family";
        readWritten(digits, families[its->family]);
    }
    // The table counts of the families above add up to the same number, so a new table changes
    // both.
    EXPECT_EQ(tables, 311);
    for (const Case& each : cases) {
        SCOPED_TRACE(each.family);
        // A family without a single file gets an empty record here and then fails on its counts.
        const Written& family = families[each.family];
        EXPECT_EQ(family.tables, each.tables);
        EXPECT_EQ(family.entries, each.entries);
        EXPECT_EQ(family.width, each.width);
        EXPECT_EQ(family.height, each.height);
        EXPECT_EQ(family.atFirstFrame, each.atFirstFrame);
    }
}

class Movies : public PlayerTest {
protected:
    // An action or direction of 0 stands for the one that the name itself gives.
    static MovieEntry entry(const MovieName& name, int action = 0, int direction = 0) {
        return the<MovieTables>().entry(name, action ? action : name.action(),
                                        direction ? direction : name.direction());
    }
    // Keeps an absent anchor apart from one at height 0: 50500001_2_1 has its name at 0, while
    // most rows leave the anchor out and so demand that there is none.
    static std::optional<float> height(const std::optional<Point>& anchor) {
        return anchor ? std::optional(anchor->y) : std::nullopt;
    }
};

TEST_F(Movies, TellingEntries) {
    struct Case {
        std::string_view key;
        int frames;
        float rate;
        int trigger;
        Rect rect;
        std::optional<float> name{}, mount{};
    };
    const Case cases[] = {
        {"10110001_3_2", 8, 11, 1, {}},
        {"10110001_3_4", 8, 11, 8, {}},
        {"10110007_6_2", 1, .01f, 1, {0, 0, 230, 41}},
        {"10120008_9_4", 7, 9, 1, {0, 0, 402, 312}},
        {"10120001_26_2", 7, 8, 7, {0, 0, 238, 190}},
        {"10130003_19_2", 5, 12, 5, {0, 0, 98, 255}},
        {"10140003_9_2", 7, 9, 7, {0, 0, 288, 144}},
        {"10210007_9_2", 8, 10, 8, {0, 64, 108, 151}, 170, 80},
        {"10210002_22_2", 4, 4, 4, {}, 180, 100},
        {"10210003_22_2", 4, 4, 4, {}, 190, 80},
        {"10211000_5_4", 4, 4, 4, {0, 0, 114, 61}, 60, -20},
        {"10220002_2_4", 4, 4, 1, {0, 0, 48, 128}, 170, 80},
        {"10220004_22_2", 4, 4, 4, {0, 0, 98, 146}, 190, 80},
        {"10220002_4_2", 11, 9, 11, {}, 170, 80},
        {"10220006_3_2", 8, 9, 8, {}, 170, 80},
        {"10220001_2_2", 4, 4, 4, {0, 0, 138, 134}, 180, 80},
        {"10310002_2_1", 6, 6, 6, {0, 0, 468, 338}},
        {"10410008_1_1", 18, 6, 18, {0, 0, 42, 18}},
        {"10E10006_14_2", 5, 5, 5, {0, 0, 136, 101}, 120, 40},
        {"10F01001_8_4", 6, 10, 1, {0, 0, 92, 177}, 170, 80},
        {"10F02001_8_2", 8, 8, 8, {}, 170, 80},
        {"10F12002_2_1", 6, 6, 6, {0, 0, 138, 284}},
        {"20600301_2_2", 6, 6, 6, {0, 80, 58, 100}},
        {"5000000B_23_4", 8, 11, 8, {0, 80, 562, 662}, 80},
        {"50001007_23_4", 8, 11, 8, {}},
        {"5001000B_2_2", 6, 6, 6, {0, 180, 646, 644}},
        {"50030001_1_1", 37, 9, 37, {0, 70, 484, 379}},
        {"50040006_2_4", 6, 8, 6, {0, 0, 320, 166}},
        {"50100006_19_4", 5, 12, 1, {0, 0, 316, 235}},
        {"50140005_3_4", 8, 9, 8, {0, 0, 224, 263}},
        {"50200002_2_1", 6, 5, 6, {0, 100, 86, 142}, {}, 130},
        {"50320002_2_2", 6, 6, 6, {}, 120, 60},
        {"50320003_4_2", 7, 9, 7, {}, 120, 40},
        {"50330001_2_1", 6, 6, 6, {0, 130, 276, 310}, 90, 30},
        {"50401002_19_2", 5, 12, 5, {0, 0, 142, 314}},
        {"50500001_2_1", 7, 10, 7, {0, 0, 122, 62}, 0},
        {"50800001_2_1", 1, .01f, 1, {0, -14, 181, 122}},
        {"50F00003_4_4", 14, 9, 1, {0, 0, 126, 110}},
        {"51000016_2_1", 10, 6, 10, {0, 0, 135, 135}},
        {"6024000A_14_2", 4, 10, 4, {0, 0, 96, 141}, 130, 60},
        {"60300001_2_1", 15, 7, 15, {-110, 0, 1009, 622}},
        {"7011000C_4_4", 7, 10, 1, {0, 0, 408, 360}, 250, 100},
        {"70110002_2_2", 4, 4, 4, {}, 250, 80},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.key);
        MovieName name(each.key);
        MovieEntry found = entry(name);
        // The entry has to be the very one asked for, as the tables would otherwise offer another
        // action or side in its place.
        EXPECT_EQ(std::pair(found.action, found.direction), std::pair(name.action(), name.direction()));
        EXPECT_EQ(found.totalFrame, each.frames);
        EXPECT_EQ(found.frameRate, each.rate);
        EXPECT_EQ(found.trigger, each.trigger);
        // A row without a width says nothing about the rect, which is then compared with itself.
        EXPECT_EQ(found.rect, each.rect.width > 0 ? each.rect : found.rect);
        EXPECT_EQ(height(found.namePosition), each.name);
        EXPECT_EQ(height(found.mountPosition), each.mount);
    }
}

TEST_F(Movies, AnyNameActionAndDirectionShowsSomething) {
    struct Case {
        MovieName name;
        int action, direction;
        std::string_view shown; // action_direction
    };
    // What is missing is replaced step by step. 10210003 has action 5 but not its side 4, so side
    // 2 is shown; 10110002 lacks action 25 and falls back to 2; 10E10005 has neither 2 nor side 4
    // and shows 14_2. A name may be a number, digits or a path, with or without action and
    // direction.
    const Case cases[] = {
        {0x70110001u, 0, 0, "2_2"},
        {"0x70110001", 2, 4, "2_4"},
        {"animation/10F11002/10F11002", 0, 0, "2_1"},
        {"animation/10F11002/10F11002_2_2", 0, 0, "2_1"},
        {"animation/10F11002/10F11002_1", 0, 0, "1_1"},
        {0x10310002u, 0, 2, "2_1"},
        {0x10110002u, 25, 2, "2_2"},
        {0x10210003u, 5, 4, "5_2"},
        {0x10E10005u, 2, 4, "14_2"},
        {0x5000000Au, 0, 0, "22_2"},
        {0x70110001u, 3, 8, "3_2"},
    };
    for (const Case& each : cases) {
        MovieEntry found = entry(each.name, each.action, each.direction);
        EXPECT_EQ(std::to_string(found.action) + "_" + std::to_string(found.direction), each.shown)
            << each.name.digits() << " " << each.action << " " << each.direction;
        // A replacement taken from the table counts as known too.
        EXPECT_TRUE(found.isKnown);
    }
    // Without a table there is still something to see, and to count.
    for (std::uint32_t id : {0x10311010u, 0x10E10004u, 0x98300049u}) {
        EXPECT_FALSE(the<MovieTables>().hasTable(id));
        EXPECT_GT(entry(id).totalFrame, 1);
        EXPECT_GT(entry(id).rect.width, 0);
    }
}

TEST_F(Movies, AListShorterOrLongerThanItsCountIsPlayedToItsEnd) {
    for (std::uint32_t id : {0x50310004u, 0x50310005u}) {
        auto* movie = the<Scene>().root()->add<Movie>(id);
        movie->play(1);
        wait(2);
        EXPECT_FALSE(movie->isPlaying());
        // The end is the movie's own total, whichever of the list and the written count is longer.
        EXPECT_EQ(movie->frame(), movie->getTotalFrame());
        movie->remove();
    }
}

TEST_F(Movies, APlayThatHasEndedCanBePlayedAgain) {
    // Static, so that the callback can count without capturing anything. It is set back because a
    // repeated run in one process would find the old number.
    static int ended;
    ended = 0;
    Ref<MoviePlayer> player = new MoviePlayer(0x70110001u, 2, 2); // a second long
    the<Scene>().root()->addChild(player->getContainer());
    player->completeFunc = Callback<void()>(player.get(), [] { ++ended; });
    for (int plays = 1; plays <= 2; ++plays) {
        player->play();
        // Stopped after .6 of its one second, the movie must not end during the pause. The next .6
        // bring it to 1.2, past the end. The second round shows that play starts over once the end
        // was reached.
        wait(.6);
        player->stop();
        wait(1);
        EXPECT_EQ(ended, plays - 1);
        player->play(); // goes on where it was
        wait(.6);
        EXPECT_EQ(ended, plays);
        EXPECT_FALSE(player->getMovie()->isPlaying());
    }
    player->dispose();
}

TEST_F(Movies, AStillOneThatChangesGoesOnMoving) {
    constexpr int Fallen = 6, Walking = 3;
    auto* movie = the<Scene>().root()->add<Movie>(0x10110001u, Fallen, 2);
    // The fallen picture has one frame at the rate .01, which would last 100 seconds. After the
    // change the walk has to move at its own rate, about 3 frames in .3 seconds at 11 a second,
    // without waiting for that frame to run out.
    movie->play(0);
    wait(.3);
    EXPECT_EQ(movie->getTotalFrame(), 1);
    movie->set(0x10110001u, Walking, 2);
    wait(.3);
    EXPECT_GT(movie->frame(), 1);
    movie->remove();
}

TEST_F(Movies, OneThatRemovesItselfNeedsNoHolder) {
    static int ended;
    ended = 0;
    Ref<Node> stage = the<Scene>().root()->add<Node>();
    // The result isn't kept, so the stage alone holds the movie. After .5 of its one second it is
    // still there; once it has ended it reports that a single time and leaves the stage.
    ZelkUtil::playMovie({.movieName = 0x70110001u,
                         .parent = stage.get(),
                         .completeFunc = {stage.get(), [] { ++ended; }},
                         .playEndRemove = true});
    wait(.5);
    EXPECT_EQ(stage->children().size(), 1u);
    wait(1.5);
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(stage->children().empty());
    stage->remove();
}

TEST_F(Movies, ADamagedTableIsToldAndShowsNothing) {
    // Writes one entry on one line. The default rect and trigger suit its two frames, so a case
    // spoils just what it passes in.
    auto entry = [](std::string_view key, std::string_view rect = "0, 0, 9, 9", int trigger = 1) {
        return format("t[\"DEAD0001_%s\"] = {frameRate = 6, totalFrame = 2, trigger = %d, plistName = \"x\", "
                      "frameList = {1, 2}, rect = {%s}}\n",
                      key, trigger, rect);
    };
    const std::pair<std::string, std::string_view> cases[] = {
        {entry("2_-1"), "DEAD0001:1:"},
        {entry("2"), "DEAD0001:1:"},
        {entry("2_1", "0, 0, \"wide\", 9"), "DEAD0001:1:"},
        {entry("2_1", "0, 0, 9, 9", 3), "DEAD0001:1:"},
        {entry("2_1") + entry("2_1"), "DEAD0001:2:"},
        {"local t = {}\nt[\"DEAD0001_2_1\"] = {frameRate = 6, totalFrame = 6}\nreturn t\n", "DEAD0001:2:"},
        {"local t = {}\nt[\"DEAD0001_2_1\"] = {frameRate = 6, plistName", "DEAD0001:2:"},
        {"local t = {}\nt[\"10110001_2_1\"] = {}\nreturn t\n", "10110001_2_1"},
        {"", "DEAD0001:1:"},
    };
    std::filesystem::path file = fileOf("DEAD0001");
    std::filesystem::create_directories(file.parent_path());
    for (const auto& [text, told] : cases) {
        // The stream is a temporary that closes at the end of this statement, so the text is in
        // the file before the tables look for it.
        std::ofstream(file, std::ios::binary) << text;
        std::string log;
        // The sink writes into a local string, so the former one has to be back before that string
        // goes out of scope.
        LogSink before = setLogSink([&log](std::string_view line) { log += line; });
        // New tables for each text, so that nothing read from the one before is remembered.
        MovieTables tables;
        EXPECT_FALSE(tables.hasTable(0xDEAD0001u));
        // A damaged table gives an empty picture, whereas the ids without a table further up get
        // one that has a width.
        EXPECT_EQ(tables.entry(0xDEAD0001u, 2, 1).rect.width, 0);
        setLogSink(std::move(before));
        EXPECT_NE(log.find(told), std::string::npos) << log;
    }
    // The folder lies among the real animations, where FamiliesAreWrittenWhole would find it and
    // report that it belongs to no family.
    std::filesystem::remove_all(file.parent_path());
}

} // namespace
} // namespace zk
