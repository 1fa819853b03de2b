#pragma once
#include "state/player/Once.h"
#include "support/SecondClient.h"

namespace zk {

// Two players on one server, each with a screen and hands of his own.
class TwoClientsTest : public PlayerTest {
protected:
    void SetUp() override {
        enterGame();
        join();
    }
    void join() { // the second one, or he comes back
        second = std::make_unique<SecondClient>(server(), "青衫客");
        first = server().player(the<RoleManager>().getPlayerId());
        second->turn([&] { other = server().player(the<RoleManager>().getPlayerId()); });
    }
    void joinMainScreen() { // and stands on it
        join();
        second->turn([&] {
            the<ModuleManager>().open("World");
            the<ModuleManager>().open("Main");
            isFirstTime("LuckyCardEnter"); // he has seen the invitation, which comes by itself
        });
        both(1);
    }
    void TearDown() override {
        second.reset();
        PlayerTest::TearDown();
    }
    void both(double seconds) {
        for (double left = seconds; left > 0; left -= 1 / 60.) {
            frame();
            second->turn([&] { second->frame(); });
        }
    }
    template <class Do> void each(Do act) { // both do the same at the same moment
        act();
        second->turn(act);
    }
    template <class Condition> bool becomes(Condition condition, int seconds) {
        for (int i = 0; i < 4 * seconds && !condition(); ++i) both(.25);
        return condition();
    }
    void reads(std::string_view text) { // tips come one after another
        for (int i = 0; i < 60 && !sees(text); ++i) both(.1);
        EXPECT_TRUE(sees(text)) << text << " of " << testing::PrintToString(texts());
    }
    void otherReads(std::string_view text) {
        auto seesIt = [&] {
            bool does = false;
            second->turn([&] { does = sees(text); });
            return does;
        };
        for (int i = 0; i < 60 && !seesIt(); ++i) both(.1);
        second->turn([&] { EXPECT_TRUE(sees(text)) << text << " of " << testing::PrintToString(texts()); });
    }

    std::unique_ptr<SecondClient> second;
    PracticePlayer *first = nullptr, *other = nullptr;
};

} // namespace zk
