/*
 * Tests the window that announces something new: a mount, wings, a suit, a packet, a portal. A
 * listener writes three kinds of events into one list, so a test can check what was sent and also
 * in which order. Reading the list empties it, so a check covers what has happened since the one
 * before. The tests go through the ways in which the window ends: by its time, by a tap, by its
 * button, or closed from outside.
 */
#include "engine/Movie.h"
#include "events/Guide.h"
#include "events/World.h"
#include "loaddata/Main.h"
#include "module/UIModule.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class OpenEffect : public PlayerTest {
protected:
    struct Listener : Object {
        void onGuide(const std::string& what) { heard.push_back(what); }
        // The lock and its release come as the same event and differ in state, so they are written
        // as two words.
        void onLock(const LockWorldEvent& lock) { heard.push_back(lock.state ? "lock" : "unlock"); }
        void onEnter(const EnterWorldEvent& target) { heard.push_back("enter " + std::to_string(target.worldId)); }
        std::vector<std::string> heard;
    };
    using Heard = std::vector<std::string>;

    void SetUp() override {
        enterGame();
        auto& events = the<EventManager>();
        // Added after the game has been entered, so what the login itself sends is not in the
        // list.
        events.addEventListener(EventName::GUIDE_OPEN_EFFECT_EVENT, _listener.get(), &Listener::onGuide);
        events.addEventListener(EventName::SCENE_LOCK_WORLD, _listener.get(), &Listener::onLock);
        events.addEventListener(EventName::MAP_ENTER_WORLD, _listener.get(), &Listener::onEnter);
    }
    // Hands over the list and leaves an empty one. Calling it twice for one step would find
    // nothing the second time.
    Heard heard() { return std::exchange(_listener->heard, {}); }
    // Hides the isOpen of PlayerTest that takes a name. Within this class it asks about this one
    // window.
    bool isOpen() { return the<ModuleManager>().isOpen(OpenEffectData::key); }

private:
    // The events get a raw pointer, so the fixture has to own the listener while a test runs.
    Ref<Listener> _listener = new Listener;
};

TEST_F(OpenEffect, EndsAfterItsTimeAsWithATap) {
    // Opened and touched before the first frame is asked for, as when a finger is still down from
    // the tap that led here. That tap must not end the window.
    the<ModuleManager>().open(OpenEffectData{.type = "openMount", .time = 3});
    EXPECT_TRUE(sees("战骑"));
    press({100, 100});
    release({100, 100});
    EXPECT_TRUE(isOpen()) << "the tap that has opened it goes on";
    frame();
    EXPECT_TRUE(sees("点击获得(3秒)"));
    shot("open-effect-mount");
    // After 2.9 of 3 seconds the rest of .1 is shown rounded up as 1, and nothing has been sent.
    // The next .2 make 3.1, and the window closes with its event.
    wait(2.9);
    EXPECT_TRUE(sees("点击获得(1秒)"));
    EXPECT_EQ(heard(), Heard());
    wait(.2);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(heard(), Heard{"OpenMount"});

    // Without a time the count begins at 15. The button ends it early, and the event is sent just
    // as when the time runs out.
    open(OpenEffectData{.type = "openWing", .secondTitle = "hongbao_default_name"});
    wait(.1);
    EXPECT_TRUE(sees("背负仙羽，翱翔三界"));
    EXPECT_TRUE(sees("点击获得(15秒)"));
    shot("open-effect-wing");
    tap("确定");
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(heard(), Heard{"OpenWing"});
}

TEST_F(OpenEffect, WordsAppearOneAfterAnother) {
    OpenEffectData data{.type = "openPet"};
    data.fontList = {"word/loading_word_1.png", "word/loading_word_2.png", "word/loading_word_3.png"};
    open(data);
    // Two words are there after .1 seconds and the third is not. It has to follow by 1.7.
    wait(.1);
    EXPECT_TRUE(sees("混沌初开"));
    EXPECT_TRUE(sees("灵气化生"));
    EXPECT_FALSE(sees("仙魔相争"));
    wait(1.6);
    EXPECT_TRUE(sees("仙魔相争"));
}

TEST_F(OpenEffect, ASuitIsThatOfTheCareer) {
    int worn = 0;
    Ref<Node> owner = new Node;
    OpenEffectData data{
        .type = "openSuit", .showTip = "穿上它，威震三界", .avatarId1 = 0x10110001, .avatarId2 = 0x10120001};
    data.callBack = {owner.get(), [&worn] { ++worn; }};
    // Walks through all nodes of the window and gives the id of the last Movie that it meets, or 0
    // without one. The lambda gets itself as an argument because it can't call itself by name.
    auto figure = [this] {
        std::uint32_t found = 0;
        auto search = [&](auto& self, Node* node) -> void {
            if (auto* movie = dynamic_cast<Movie*>(node)) found = movie->movieName().id();
            for (const Ref<Node>& child : node->children()) self(self, child.get());
        };
        search(search, module<UIModule>(OpenEffectData::key).getRoot());
        return found;
    };
    for (int career : {1, 2}) {
        the<RoleManager>().getHumanData()->role.career = career;
        open(data);
        wait(.1);
        EXPECT_EQ(figure(), career == 2 ? data.avatarId2 : data.avatarId1);
        shot("open-effect-suit");
        tap("佩戴");
        // The button is tapped once for each career, so the count equals the career: 1 after the
        // first round, 2 after the second.
        EXPECT_EQ(worn, career);
        EXPECT_EQ(heard(), Heard{"openSuit"});
    }
}

TEST_F(OpenEffect, APacketOpensOnceAndThenCloses) {
    int opened = 0;
    Ref<Node> owner = new Node;
    open(OpenEffectData{.type = "showHongBao", .desc = "年年有余", .callBack = {owner.get(), [&opened] { ++opened; }}});
    EXPECT_TRUE(sees("神秘人"));
    wait(.5);
    shot("open-effect-packet");
    tapAt({100, 100});
    wait(.1);
    // The second tap comes while the packet is still opening. The callback hasn't been called by
    // then, and the count of 1 later shows that this tap did not start it again.
    tapAt({100, 100});
    EXPECT_EQ(opened, 0);
    wait(.3);
    EXPECT_EQ(opened, 1);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(heard(), Heard());
}

TEST_F(OpenEffect, ThePortalHoldsTheWorldUntilItIsTapped) {
    OpenEffectData data{.type = "openPortal", .sceneId = 1002};
    open(data);
    wait(.5);
    shot("open-effect-portal");
    EXPECT_EQ(heard(), Heard{"lock"});
    tap("点击传送");
    // He has to be free before he is sent into the other world. The outer parentheses keep the
    // commas in the braces from splitting the macro's arguments.
    EXPECT_EQ(heard(), (Heard{"unlock", "OpenPortal", "enter 1002"}));
    EXPECT_FALSE(isOpen());
    open(data);
    // Closed without a tap, it must give the world back but neither report the portal nor enter
    // anything.
    close(OpenEffectData::key);
    EXPECT_EQ(heard(), (Heard{"lock", "unlock"})) << "nobody could walk any more";
}

TEST_F(OpenEffect, ACardTellsOfAFunctionToCome) {
    open(OpenEffectData{.type = "showEffect2",
                        .icon = "icon_201.png",
                        .name = "zi_icon_102.png",
                        .desc = "在这里可以买到各种珍贵的道具，每天都有新的折扣",
                        .limit = "#15e83d60级开启"});
    wait(.5);
    shot("open-effect-card");
    // This card just informs: a tap anywhere closes it, and no event follows.
    tapAt({100, 100});
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(heard(), Heard());
}

TEST_F(OpenEffect, FitsAllScreens) {
    // A narrow screen of 4:3 and a wide one of 20:9. Nothing is checked by itself here, the
    // pictures have to be looked at.
    for (Size size : {Size{1280, 960}, Size{1600, 720}}) {
        resize(size);
        OpenEffectData data{.type = "openArtifact", .level = 60, .image = "image/zhanli1.png"};
        open(data);
        wait(.1);
        shot("open-effect-" + std::to_string(int(size.width)) + "x" + std::to_string(int(size.height)));
        close(OpenEffectData::key);
    }
}

TEST_F(OpenEffect, AMagicWeaponFloatsWithItsStep) {
    open(OpenEffectData{.type = "showEffect", .imageName = "image/xinshouyindao_fabao.png", .imageLevel = 3});
    wait(.1);
    shot("open-effect-weapon");
    // The step is written as a Chinese numeral, so 3 becomes 三阶.
    EXPECT_TRUE(sees("三阶"));
}

} // namespace
} // namespace zk
