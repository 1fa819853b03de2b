/*
 * Tests a key-value store kept in one file: what one DeviceStore sets, the next one opened on the
 * same path must read, even after a full disk, a damaged file or a folder that forbids writing.
 * The fixture owns a folder under the temp directory and collects log lines in a string, so that a
 * test can look for a message. Stores live in inner blocks, because one has to be closed before
 * the file is measured, cut, protected or read again.
 */
#include "engine/DeviceStore.h"

#include "base/Log.h"

#include <csignal>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

namespace zk {
namespace {

class StoreTest : public testing::Test {
protected:
    // The process id keeps test runs side by side out of each other's folder. setLogSink hands
    // back the former sink, kept in _log; `log` is declared before it and so exists when the new
    // sink is set.
    StoreTest()
        : folder(std::filesystem::temp_directory_path() / ("zelk-store-test-" + std::to_string(getpid()))),
          _log(setLogSink([this](std::string_view line) { log += line; })) {}
    // The former sink returns first, as the lambda writes into a member that dies with the
    // fixture.
    ~StoreTest() override {
        setLogSink(std::move(_log));
        std::filesystem::remove_all(folder);
    }
    std::string file() const { return (folder / "store.db").string(); }

    std::filesystem::path folder;
    std::string log;

private:
    LogSink _log;
};

TEST_F(StoreTest, KeepsTextsNumbersAndBooleans) {
    {
        DeviceStore store(file());
        // Pasted into an SQL statement, these quotes and dashes would end the literal early.
        store.setStringForKey("it's \"a\" key; --", "云中客'); DROP TABLE entries; --");
        // The lowest value has no positive counterpart, so reading its digits first and negating
        // afterwards would overflow.
        store.setIntegerForKey("number", INT64_MIN);
        store.setBoolForKey("on", true);
        store.setStringForKey("gone", "1");
        store.removeKey("gone");
        EXPECT_TRUE(store.getBoolForKey("on")) << "at once";
    }
    DeviceStore store(file());
    EXPECT_EQ(store.getStringForKey("it's \"a\" key; --"), "云中客'); DROP TABLE entries; --");
    EXPECT_EQ(store.getIntegerForKey("number"), INT64_MIN);
    EXPECT_TRUE(store.getBoolForKey("on"));
    // A removed key reads just like one that was never set.
    for (const char* absent : {"gone", "never"}) {
        EXPECT_EQ(store.getStringForKey(absent), "");
        EXPECT_EQ(store.getIntegerForKey(absent), 0);
        EXPECT_FALSE(store.getBoolForKey(absent));
    }
}

// No file may grow beyond a size: the disk is full.
struct FullDisk {
    // Unless SIGXFSZ is ignored, a write beyond the limit ends the process instead of failing.
    // Only the soft limit sinks; the hard one stays, so the destructor may raise it again without
    // privileges.
    explicit FullDisk(rlim_t size) {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        rlimit now{size, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &now);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }
    rlimit before{};
};

TEST_F(StoreTest, AFullDiskLosesNothing) {
    // Longer than the 40000 bytes allowed below.
    const std::string large(50000, 'x');
    {
        DeviceStore store(file());
        store.setStringForKey("early", "1");
        ASSERT_TRUE(store.flush());
        {
            FullDisk full(40000);
            store.setStringForKey("late", large);
            EXPECT_FALSE(store.flush());
            EXPECT_EQ(store.getStringForKey("late"), large) << "it counts all the same";
            EXPECT_NE(log.find("can't be written now"), std::string::npos);
        }
        // With the limit gone, this flush must succeed, and the value that failed before must also
        // reach the file: the end of the test reads both.
        store.setStringForKey("after", "2");
        EXPECT_TRUE(store.flush());
    }
    {
        FullDisk full(0);
        DeviceStore store(file());
    }
    std::string other = (folder / "other.db").string();
    {
        // Held by pointer so that the limit can end while the store is still open.
        auto full = std::make_unique<FullDisk>(0);
        DeviceStore store(other);
        store.setStringForKey("first", "1");
        EXPECT_FALSE(store.flush());
        full.reset();
        store.setStringForKey("second", "2");
        EXPECT_TRUE(store.flush()) << "there is room again";
    }
    EXPECT_EQ(DeviceStore(other).getStringForKey("first"), "1");
    DeviceStore store(file());
    EXPECT_EQ(store.getStringForKey("early"), "1");
    EXPECT_EQ(store.getStringForKey("late"), large);
    EXPECT_EQ(store.getStringForKey("after"), "2");
    EXPECT_FALSE(std::filesystem::exists(file() + ".damaged")) << "a full disk is no damage";
}

TEST_F(StoreTest, KeepsWhatCanBeReadOfADamagedFile) {
    constexpr int Count = 1000;
    constexpr std::uintmax_t Page = 4096;
    // Each number gives 200 equal letters, so a missing key, which reads as empty text, can't
    // count as kept.
    auto text = [](int number) { return std::string(200, char('a' + number % 26)); };
    for (bool isCut : {false, true}) {
        // Otherwise the ".damaged" file of the first pass would satisfy the check in the second.
        std::filesystem::remove_all(folder);
        {
            DeviceStore store(file());
            // Even numbers are flushed first and the odd ones fall between them in key order.
            // Starting at 1000 gives all keys the same length.
            for (int i = 0; i < Count; i += 2) store.setStringForKey("key" + std::to_string(1000 + i), text(i));
            store.flush();
            for (int i = 1; i < Count; i += 2) store.setStringForKey("key" + std::to_string(1000 + i), text(i));
        }
        std::uintmax_t size = std::filesystem::file_size(file());
        if (isCut) {
            std::filesystem::resize_file(file(), size * 3 / 4);
        } else {
            std::fstream bytes(file(), std::ios::binary | std::ios::in | std::ios::out);
            // Start of a page in the middle: 300000 bytes hold 73 whole pages, half of that is 36,
            // so writing starts at 147456.
            bytes.seekp(std::streamoff(size / Page / 2 * Page));
            bytes << std::string(Page, '\xEE');
        }
        // The second round opens what the first has left behind, so the rescue has to last.
        for (int round = 0; round < 2; ++round) {
            DeviceStore store(file());
            int kept = 0;
            for (int i = 0; i < Count; ++i) kept += store.getStringForKey("key" + std::to_string(1000 + i)) == text(i);
            EXPECT_GT(kept, Count * (isCut ? 7 : 9) / 10);
        }
        EXPECT_TRUE(std::filesystem::exists(file() + ".damaged"));
    }
}

TEST_F(StoreTest, IsReadWhereNothingCanBeWritten) {
    { DeviceStore(file()).setStringForKey("name", "云中客"); }
    std::filesystem::permissions(folder, std::filesystem::perms(0555));
    std::filesystem::permissions(file(), std::filesystem::perms(0444));
    constexpr uid_t Nobody = 65534;
    uid_t before = geteuid(); // permissions don't bind root
    // Only the effective id changes, which lets root take its own back below.
    if (before == 0) ASSERT_EQ(seteuid(Nobody), 0);
    {
        DeviceStore store(file());
        EXPECT_EQ(store.getStringForKey("name"), "云中客");
        store.setStringForKey("name", "x");
        EXPECT_FALSE(store.flush());
        EXPECT_EQ(store.getStringForKey("name"), "x") << "for as long as the client runs";
    }
    ASSERT_EQ(seteuid(before), 0);
    // Files can only be removed from a folder that may be written, and the destructor has to empty
    // this one.
    std::filesystem::permissions(folder, std::filesystem::perms(0755));
}

} // namespace
} // namespace zk
