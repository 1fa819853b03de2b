/*
 * Checks the table reader on raw text, on typed rows and on the shipped data. Raw text goes
 * through readTable, whose two callbacks Faults turns into a count of entries and a list of
 * complaints. Typed rows come from small files that TablesTest writes under the resource folder
 * before a row type is first required, because later requires hand out the same rows. The last two
 * tests walk real folders and fail when one key or struct name turns up twice.
 */
#include "core/Tables.h"

#include "base/Log.h"
#include "base/Resources.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <optional>

namespace zk {
namespace {

struct Faults : std::vector<std::pair<int, std::string>> {
    // Faults pile up over several calls, as nothing clears the vector, so a test takes a fresh
    // object for each text.
    int read(std::string_view text) { // how many entries there are
        int entries = 0;
        readTable(
            text, [&](TableValue::Field&) { ++entries; },
            [&](int line, std::string_view fault) { emplace_back(line, fault); });
        return entries;
    }
};

TEST(TableFile, BearsListsInListsWhereverTheyStand) {
    // Four ways to open a list without closing it: as an item, inside a key, under a name and
    // under a number. With 200'000 repeats, a reader that called itself for each level would risk
    // its stack.
    for (std::string_view nested : {"{", "{[{", "{a={", "{[1]={"}) {
        std::string text = "t[1] = ";
        for (int i = 0; i < 200'000; ++i) text += nested;
        Faults faults;
        // The broken statement costs one fault, and reading goes on at t[2], the one entry
        // counted.
        EXPECT_EQ(faults.read(text + "\nt[2] = 5\n"), 1) << nested;
        EXPECT_EQ(faults.size(), 1u) << nested;
    }
}

TEST(TableFile, TellsTheLineOfEachFault) {
    const std::pair<std::string_view, std::vector<int>> cases[] = {
        {"t[1] = \"open\nt[2] = 2\nt[3] = oops\n", {1, 3}},
        {"t[1] = \"open\n\n-- a remark\nt[3] = oops\n", {1, 4}},
        {"t[1] = {true\n, false\n, nil\n}\nt[2] = oops\n", {5}},
        {"t[1] = \"one\\\ntwo\"\nt[2] = oops\n", {3}},
        {"%\nt[1] = 1\nt[2] = oops\nt[3] = 3", {1, 3}},
        {"t[1] = -0x8000000000000000\nt[{}] = 1\n", {2}},
    };
    for (const auto& [text, lines] : cases) {
        Faults faults;
        faults.read(text);
        std::vector<int> told;
        for (const auto& fault : faults) told.push_back(fault.first);
        EXPECT_EQ(told, lines) << text;
    }
}

struct Price {
    // Unsigned, since an id such as 3238002688 is beyond the 2147483647 of an int.
    std::uint32_t itemId = 0;
    int count = 0;
    bool bind = false;
    // The order matters: a row without names, such as {3238002688, 2, true}, fills the fields in
    // this order.
    ZK_FIELDS(itemId, count, bind)
};
enum class Grade { Low = 1, High = 3 };
struct GoodsRow {
    // The dot stands for a folder: the files are written to tabletest/goods.
    static constexpr std::string_view table = "tabletest.goods";
    std::string name{};
    Grade grade = Grade::Low;
    std::vector<Price> prices{};
    std::map<int, std::string> notes{};
    // Values of mixed kinds end up as text, so id = 5 is read as "5".
    std::map<std::string, std::string> link{};
    std::optional<float> scale{};
    ZK_FIELDS(name, grade, prices, notes, link, scale)
};
struct NoRow {
    static constexpr std::string_view table = "tabletest.none";
    int id = 0;
    ZK_FIELDS(id)
};

class TablesTest : public testing::Test {
protected:
    void write(std::string_view file, std::string_view text) {
        std::filesystem::create_directories(folder / "goods");
        std::ofstream(folder / "goods" / file, std::ios::binary) << text;
    }
    // Runs also after a failed assertion, so no files are left for the next test. The folder
    // member is still alive here, as members go after this body.
    ~TablesTest() override { std::filesystem::remove_all(folder); }
    std::filesystem::path folder = resourcePath("tabletest");
    Client client;
};

TEST_F(TablesTest, ReadsTheFilesOfAFolderAsOneTable) {
    write("Forge", R"(local t = {}
t[10] = {name = "石", grade = 3, prices = {{3238002688, 2, true}, {itemId = 7, count = 1}}, notes = {[4] = "四"}, link = {key = "Shop", id = 5}, scale = 0.5}
t["last"] = {name = "末"}
t[9] = {name = "旧", prices = {{1, 1}}}
t[9] = {prices = {{2, 2}}}
return t
)");
    write("Shop", "local t = {}\nt[-1] = {name = \"首\"}\nreturn t\n");
    auto& goods = require<GoodsRow>();
    std::string order;
    // A number is followed by a space and a name is not, which gives "-1 9 10 last": numbers by
    // value across both files, then names.
    for (auto& [key, row] : goods) order += key.text.empty() ? std::to_string(key.number) + " " : key.text;
    EXPECT_EQ(order, "-1 9 10 last");

    GoodsRow* stone = goods.find(10u);
    ASSERT_TRUE(stone && stone->prices.size() == 2);
    EXPECT_EQ(stone->grade, Grade::High);
    EXPECT_EQ(stone->prices[0].itemId, 3238002688u);
    EXPECT_TRUE(stone->prices[0].bind);
    EXPECT_EQ(stone->prices[1].itemId, 7u);
    EXPECT_EQ(stone->notes[4], "四");
    EXPECT_EQ(stone->link["id"], "5");
    EXPECT_EQ(stone->scale, .5f);
    // The second t[9] replaces the first whole instead of being merged into it, so the old name is
    // gone as well.
    ASSERT_EQ(goods.find(9)->prices.size(), 1u) << "a row that is told twice is as told last";
    EXPECT_EQ(goods.find(9)->name, "");
    EXPECT_FALSE(goods.find(11) || goods.find("first") || goods.find(""));

    // Written through the pointer from find and seen by the next require, so the table isn't read
    // anew.
    stone->name = "玉";
    EXPECT_EQ(require<GoodsRow>().find(10)->name, "玉") << "rows are live";
    // No file was written for this table, which gives an empty one and no failure.
    EXPECT_EQ(require<NoRow>().size(), 0u);
}

// The files of a folder hold one table between them, so two features may have taken the same key.
TEST(TableFiles, TellNoRowTwice) {
    namespace fs = std::filesystem;
    std::map<std::string, std::string> told; // by table and row, the file
    auto row = [&told](const fs::path& table, const std::string& key, const fs::path& file) {
        // When the key is taken, emplace leaves the first file in place, so the message can name
        // both.
        auto [first, isNew] = told.emplace(table.string() + " " + key, file.filename().string());
        EXPECT_TRUE(isNew) << table.filename() << ": " << key << " is told by " << first->second << " and by "
                           << file.filename();
    };
    for (auto at = fs::recursive_directory_iterator(resourcePath("cfg")); at != fs::end(at); ++at) {
        const fs::path& file = at->path();
        if (!at->is_regular_file()) continue;
        readTable(
            readFile(file).value(),
            [&](TableValue::Field& entry) {
                // Depth counts from 0 in cfg itself. A file at depth 2, as cfg/a/b/file, is a part
                // of table b; at another depth it is a table of its own.
                row(at.depth() == 2 ? file.parent_path() : file,
                    entry.name.empty() ? std::to_string(entry.number) : entry.name, file);
            },
            [&](int line, std::string_view fault) { ADD_FAILURE() << file << ":" << line << ": " << fault; });
    }
    for (std::string_view table : {"art/pictures", "art/words"})
        for (const fs::directory_entry& entry : fs::directory_iterator(resourcePath(table))) {
            // Here a row is a line and its key is what stands before the first tab, or the whole
            // line if there is none.
            std::ifstream lines(entry.path());
            for (std::string line; std::getline(lines, line);)
                row(resourcePath(table), line.substr(0, line.find('\t')), entry.path());
        }
    // Keeps the test from passing because the folders were empty or not found.
    EXPECT_GT(told.size(), 5000u);
}

// What the practice server keeps of a player lies under its struct's name.
TEST(PracticeFiles, KeepNothingUnderOneName) {
    std::map<std::string, std::string> told;
    std::string folder = resourcePath("../src/zelk/practice/");
    for (const std::string& name : listFolder(folder)) {
        std::ifstream lines(folder + name);
        for (std::string line; std::getline(lines, line);) {
            // Only definitions that begin at the left margin count; a line that ends in a
            // semicolon, such as a forward declaration, is passed over.
            if (!name.ends_with(".cpp") || !line.starts_with("struct ") || line.ends_with(";")) continue;
            // "struct " has 7 letters: in "struct Bag {" the next space is at 10, and 10 - 7 = 3
            // letters give Bag.
            auto [first, isNew] = told.emplace(line.substr(7, line.find(' ', 7) - 7), name);
            EXPECT_TRUE(isNew) << first->first << " is in " << first->second << " and in " << name;
        }
    }
    EXPECT_GT(told.size(), 50u);
}

} // namespace
} // namespace zk
