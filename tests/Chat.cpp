#include "events/Chat.h"

#include "engine/Sprite.h"
#include "events/Bag.h"
#include "events/Main.h"
#include "module/manager/RenderTextureManager.h"
#include "module/modules/ChatModule/MainChatModule.h"
#include "practice/PracticeServer.h"
#include "protocol/GameEnum.h"
#include "state/people/ChatManager.h"
#include "state/people/ChatText.h"
#include "state/player/RoleManager.h"
#include "state/world/TargetManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class ChatBar : public PlayerTest {
protected:
    void start() {
        enterGame();
        open("MainChat");
        server().silent = true;
    }
    void say(std::string text) {
        push(GCChatWordNotify{
            ENUM::CHAT_CHANNEL::WORLD, {.playerId = "other", .name = "青萝"}, {}, std::move(text), {}});
        frame();
        shot("chat-bar"); // lines are painted only where frames are drawn
        wait(.1);
    }
    // Upper edges of the lines on the bar, the older one first.
    std::vector<float> lines() {
        std::vector<float> tops;
        for (const auto& node : module<MainChatModule>("MainChat").getRoot()->children().front()->children())
            if (auto* line = dynamic_cast<Sprite*>(node.get())) tops.push_back(line->y());
        return tops;
    }
    const std::string Long = "仙盟收人，天天有活动，欢迎各位道友加入，一起修仙问道";
};

TEST_F(ChatBar, ShowsTwoShortLinesOrALongOne) {
    start();
    say("大家好");
    EXPECT_EQ(lines(), (std::vector<float>{88}));
    say("有人吗");
    EXPECT_EQ(lines(), (std::vector<float>{70, 40}));
    say("有人吗");
    EXPECT_EQ(lines(), (std::vector<float>{70, 40})) << "equal lines share a picture";
    say("来了");
    say("来了");
    shot("chat-bar-short");
    say(Long);
    EXPECT_EQ(lines(), (std::vector<float>{88}));
    shot("chat-bar-long");
    say("好");
    EXPECT_EQ(lines(), (std::vector<float>{88})) << "a long line shares the bar with none";
}

TEST_F(ChatBar, LeavesOutWhatComesWhileItDraws) {
    start();
    for (const char* text : {"一", "二"})
        push(GCChatWordNotify{ENUM::CHAT_CHANNEL::WORLD, {.playerId = "other", .name = "青萝"}, {}, text, {}});
    wait(.2);
    EXPECT_EQ(lines().size(), 1u);
    push(GCChatWordNotify{ENUM::CHAT_CHANNEL::WORLD, {.playerId = "other", .name = "青萝"}, {}, "三", {}});
    close("MainChat");
    open("MainChat");
    wait(.2);
    EXPECT_TRUE(lines().empty()) << "it starts empty";
    say("四");
    EXPECT_EQ(lines().size(), 1u);
}

TEST_F(ChatBar, MakesRoom) {
    start();
    Node* bar = module<MainChatModule>("MainChat").getRoot()->children().front().get();
    auto& events = the<EventManager>();
    events.dispatchEvent(EventName::MAIN_CHAT_MOVE, std::string("down"));
    wait(.5);
    EXPECT_FLOAT_EQ(bar->y(), -140);
    events.dispatchEvent(EventName::MAIN_CHAT_MOVE, std::string("up"));
    wait(.6);
    EXPECT_FLOAT_EQ(bar->y(), 10);
    events.dispatchEvent(EventName::CHAT_SET_VISIBLE, false);
    EXPECT_FALSE(bar->visible());
    events.dispatchEvent(EventName::CHAT_SET_VISIBLE, true);
    events.dispatchEvent(EventName::EVENT_BAGFILLED, true);
    EXPECT_TRUE(sees("已满"));
    events.dispatchEvent(EventName::EVENT_BAGFILLED, false);
    EXPECT_FALSE(sees("已满"));
}

TEST_F(ChatBar, SendsEmojisToAllAround) {
    start();
    the<EventManager>().dispatchEvent(EventName::CHAT_SELECT_EMOJI_EVENT, SelectEmojiEvent{0, 3});
    EXPECT_EQ(sent<CGChatEmojiReq>(), 0);
    the<EventManager>().dispatchEvent(EventName::CHAT_SELECT_EMOJI_EVENT, SelectEmojiEvent{1, 3});
    EXPECT_EQ(last<CGChatEmojiReq>().channel, 3);
    wait(.1);
    EXPECT_EQ(lines().size(), 1u) << "his own shows at once";
}

TEST(ChatText, ReadsMarksAndKeepsWhatIsNone) {
    auto shown = [](std::string_view text) {
        std::string all;
        for (const TextRun& run : ChatText::parse(text)) all += run.text;
        return all;
    };
    for (std::string_view text : {"a < b", "<i>17</i>", "<e>3", "<g>x</g>", "<f>m1m2m3m4</f>", ""})
        EXPECT_EQ(shown(text), text);
    auto runs = ChatText::parse("看" + ChatText::markPlace("我在长安", {1001, {12, 34}, 2}) + "！");
    ASSERT_EQ(runs.size(), 3u);
    EXPECT_EQ(runs[1].text, "我在长安(12,34)");
    EXPECT_EQ(ChatText::readPlace(runs[1].link.substr(3)).sceneId, 1001);
    for (std::string_view text : {"", "m", "m1m2", "mxmymzm", "m1e99m1m1m1"})
        EXPECT_EQ(ChatText::readPlace(text).sceneId, 0) << text;
}

} // namespace
} // namespace zk

namespace zk {
namespace {

class ChatWindow : public PlayerTest {};

TEST_F(ChatWindow, TalksAndIsAnswered) {
    enterGame();
    for (Size size : {Size{1280, 960}, Size{1600, 720}, Size{1280, 720}}) {
        resize(size);
        open(ChatLoadData{});
        wait(.4);
        type("大家好，有人一起打副本吗？");
        tap("发送");
        wait(6);
        EXPECT_TRUE(sees("大家好"));
        shot("chat-" + std::to_string(int(size.width)) + "-" + std::to_string(int(size.height)));
        the<EventManager>().dispatchEvent(EventName::MAIN_ICON_TOP_ICON_EVENT, TopIconEvent{true});
        wait(.5);
        EXPECT_FALSE(the<ModuleManager>().isOpen("Chat"));
    }
    EXPECT_EQ(sent<CGChatWordReq>(), 3);

    open(ChatLoadData{.channel = ENUM::CHAT_CHANNEL::PM, .playerInfo = {.playerId = "nobody", .name = "无名"}});
    wait(.4);
    type("@无名 在吗");
    tap("发送");
    wait(.5);
    EXPECT_EQ(last<CGChatWordReq>().toPlayerId, "nobody");
    EXPECT_EQ(last<CGChatWordReq>().message, "在吗");
    EXPECT_TRUE(sees("对方不在线"));
    shot("chat-private");
}

TEST_F(ChatWindow, StaysWhereThePlayerReads) {
    enterGame();
    open(ChatLoadData{});
    wait(.4);
    auto say = [&](int number) {
        push(GCChatWordNotify{2, {.playerId = "other", .name = "青萝"}, {}, "第" + std::to_string(number) + "句", {}});
        wait(.05);
    };
    for (int number = 1; number <= 30; ++number) say(number);
    EXPECT_TRUE(sees("第30句"));
    drag({900, 550}, {900, 250});
    wait(1);
    say(31);
    EXPECT_FALSE(sees("第31句"));
    shot("chat-new");
    tap(L("chat_xin_de_xiao_xi"));
    wait(.1);
    EXPECT_TRUE(sees("第31句"));
    EXPECT_FALSE(sees(L("chat_xin_de_xiao_xi")));
}

} // namespace
} // namespace zk
