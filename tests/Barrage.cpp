/*
 * Plays the barrage screen from both ends: lines are pushed as if the server sent them, and the
 * player types, taps and switches it off. The fixture brings the player into the game and opens
 * the screen; after that each step needs a wait, because lines take time to enter and cross. The
 * last test feeds the same screen from chat, with the channels to show handed over on opening.
 */
#include "loaddata/Barrage.h"

#include "module/modules/BarrageModule/BarrageLanes.h"
#include "practice/PracticeServer.h"
#include "protocol/Chat.h"
#include "protocol/GameEnum.h"
#include "protocol/RoleProp.h"
#include "state/people/ChatManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class Barrage : public PlayerTest {
protected:
    void start() {
        enterGame();
        open("Barrage");
    }
    // The sender defaults to somebody else; the player's own id has to be passed to make a line
    // his.
    void say(const std::string& text, const PlayerId& from = "other") { push(GCSubtitleNotify{text, from}); }
};

TEST_F(Barrage, FliesInTwelveLanes) {
    start();
    // One line more than there are lanes: 1 to 12 fly at once, and 13 is seen two seconds later.
    for (int line = 1; line <= 13; ++line) say("第" + std::to_string(line) + "句");
    say("#ff0000<fs90>红", the<RoleManager>().getPlayerId());
    wait(1);
    EXPECT_TRUE(sees("第12句"));
    EXPECT_FALSE(sees("第13句")) << "it waits for a lane";
    wait(2);
    EXPECT_TRUE(sees("第13句"));
    EXPECT_TRUE(sees("#ff0000<fs90>红")) << "what players write is text";
    shot("barrage");
    wait(14);
    EXPECT_FALSE(sees("句"));
}

TEST_F(Barrage, IsSwitchedOffAndWritten) {
    start();
    say("一");
    wait(.5);
    tap("弹幕开");
    EXPECT_FALSE(sees("一"));
    say("二");
    wait(.5);
    EXPECT_FALSE(sees("二"));
    shot("barrage-off");
    // A full-width and a plain space: text that is blank throughout sends nothing.
    type("　 ");
    tap("发送");
    EXPECT_EQ(sent<CGSubtitleReq>(), 0);
    type(std::string(40, 'x'));
    server().player()->setProp(RoleProp::goldMember, 3);
    wait(.1);
    tap("发送");
    EXPECT_EQ(last<CGSubtitleReq>().message, std::string(30, 'x'));
    EXPECT_TRUE(sees("弹幕开")) << "who writes wants to see it";
    EXPECT_TRUE(sees("5"));
    wait(1);
    EXPECT_TRUE(sees("xxxx"));
    type("again");
    // The button's label counts down, 5 after sending and 4 a second later, so this taps the
    // button while it still waits.
    tap("4");
    EXPECT_EQ(sent<CGSubtitleReq>(), 1);
    close("Barrage");
    open("Barrage");
    EXPECT_GT(the<ChatManager>().getSendBarrageCd(), 0) << "closing doesn't shorten the wait";
    wait(6);
    EXPECT_TRUE(sees("发送"));
}

TEST_F(Barrage, ShowsTheChatOfItsChannels) {
    enterGame();
    server().silent = true;
    open(ChatBarrageData{{ENUM::CHAT_CHANNEL::PEAKBATTLE}});
    push(GCChatWordNotify{10, {.playerId = "a", .name = "青萝", .career = 2, .vipLevel = 3}, {}, "冲啊<e>3</e>", {}});
    push(GCChatWordNotify{2, {.playerId = "a", .name = "青萝"}, {}, "世界", {}});
    wait(1.5);
    EXPECT_TRUE(sees("冲啊"));
    EXPECT_FALSE(sees("世界"));
    shot("barrage-chat");
    // Opening again replaces the channels: the words that were left out above now fly.
    open(ChatBarrageData{{2}});
    push(GCChatWordNotify{2, {.playerId = "a", .name = "青萝"}, {}, "世界", {}});
    wait(1.5);
    EXPECT_TRUE(sees("世界"));
}

} // namespace
} // namespace zk
