#include "engine/DeviceStore.h"

#include "base/Log.h"

#include <csignal>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

namespace zk {
namespace {

class StoreTest : public testing::Test {
protected:
    StoreTest()
        : folder(std::filesystem::temp_directory_path() / ("zelk-store-test-" + std::to_string(getpid()))),
          _log(setLogSink([this](std::string_view line) { log += line; })) {}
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
        store.setStringForKey("it's \"a\" key; --", "云中客'); DROP TABLE entries; --");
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
    for (const char* absent : {"gone", "never"}) {
        EXPECT_EQ(store.getStringForKey(absent), "");
        EXPECT_EQ(store.getIntegerForKey(absent), 0);
        EXPECT_FALSE(store.getBoolForKey(absent));
    }
}

// No file may grow beyond a size: the disk is full.
struct FullDisk {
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
        store.setStringForKey("after", "2");
        EXPECT_TRUE(store.flush());
    }
    {
        FullDisk full(0);
        DeviceStore store(file());
    }
    DeviceStore store(file());
    EXPECT_EQ(store.getStringForKey("early"), "1");
    EXPECT_EQ(store.getStringForKey("late"), large);
    EXPECT_EQ(store.getStringForKey("after"), "2");
    EXPECT_FALSE(std::filesystem::exists(file() + ".damaged")) << "a full disk is no damage";
}

} // namespace
} // namespace zk
