/*
 * Tests chat on the main screen's bar, in the chat window, and in the trumpets and notices that
 * run over the screen. Words arrive by push or are typed and sent; ChatManager keeps them by
 * channel or partner, and the tests compare its lists with what is visible and with the requests
 * that went out. Many tests silence the practice server once the game is entered, after which just
 * what they push arrives. Waits matter: they cover animations, the pause between two messages and
 * the practice players' answers.
 */
#include "events/Chat.h"

#include "base/Clock.h"
#include "base/PlayerText.h"
#include "base/Utf8.h"
#include "core/Date.h"
#include "core/SchedulerCaller.h"
#include "core/Tables.h"
#include "device/RecorderManager.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Bag.h"
#include "events/Main.h"
#include "events/Net.h"
#include "module/common/chat/ChatListView.h"
#include "module/manager/RenderTextureManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/ChatModule/MainChatModule.h"
#include "practice/Guild.h"
#include "practice/PracticeServer.h"
#include "practice/World.h"
#include "protocol/GameEnum.h"
#include "protocol/Growth.h"
#include "protocol/RoleProp.h"
#include "protocol/World.h"
#include "state/item/BagManager.h"
#include "state/people/ChatDraft.h"
#include "state/people/ChatManager.h"
#include "state/people/ChatText.h"
#include "state/people/FriendManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/world/TargetManager.h"
#include "state/world/WorldManager.h"
#include "support/Listener.h"
#include "support/PlayerTest.h"
#include "tables/World.h"

#include <ctime>
#include <set>

namespace zk {
namespace {

class ChatBar : public PlayerTest {
protected:
    // The server falls silent once the bar is open, so that nobody else's talk gets between the
    // lines a test counts.
    void start() {
        enterGame();
        open("MainChat");
        server().silent = true;
    }
    // Draws after the push, so that a line is painted before the next one arrives; what comes in
    // between is left out.
    void say(std::string text) {
        push(GCChatWordNotify{
            ENUM::CHAT_CHANNEL::WORLD, {.playerId = "other", .name = "青萝"}, {}, std::move(text), {}});
        draw();
    }
    void draw() { // lines are painted only where frames are drawn
        frame();
        shot("chat-bar");
        wait(.1);
    }
    // Upper edges of the lines on the bar, the older one first.
    std::vector<float> lines() {
        std::vector<float> tops;
        // Looks at the direct children of the bar's first node and takes the sprites among them
        // for lines, so another sprite put there would be counted too.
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
    // A lone line sits at 88; a second one moves the pair to 70 and 40.
    EXPECT_EQ(lines(), (std::vector<float>{70, 40}));
    say("有人吗");
    EXPECT_EQ(lines(), (std::vector<float>{70, 40})) << "equal lines share a picture";
    say("来了");
    say("来了");
    shot("chat-bar-short");
    say(Long);
    EXPECT_EQ(lines(), (std::vector<float>{88}));
    shot("chat-bar-long");
    // The long line has to go for the short one, which then stands alone at 88 just as the long
    // one did.
    say("好");
    EXPECT_EQ(lines(), (std::vector<float>{88})) << "a long line shares the bar with none";
}

TEST_F(ChatBar, LeavesOutWhatComesWhileItDraws) {
    start();
    // No frame lies between these two, so the second comes while the first is still waiting to be
    // painted and is dropped.
    for (const char* text : {"一", "二"})
        push(GCChatWordNotify{ENUM::CHAT_CHANNEL::WORLD, {.playerId = "other", .name = "青萝"}, {}, text, {}});
    draw();
    EXPECT_EQ(lines().size(), 1u);
    // Closing before a frame is drawn leaves this line unpainted; it mustn't turn up on the
    // reopened bar, nor keep the next one from being painted.
    push(GCChatWordNotify{ENUM::CHAT_CHANNEL::WORLD, {.playerId = "other", .name = "青萝"}, {}, "三", {}});
    close("MainChat");
    open("MainChat");
    wait(.2);
    EXPECT_TRUE(lines().empty()) << "it starts empty";
    say("四");
    draw();
    EXPECT_EQ(lines().size(), 1u);
}

TEST_F(ChatBar, MakesRoom) {
    start();
    // Points into the module's nodes, so it holds as long as MainChat stays open.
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
    // With 0 in front the emoji is meant for the input line of the chat window, so the bar mustn't
    // send it.
    the<EventManager>().dispatchEvent(EventName::CHAT_SELECT_EMOJI_EVENT, SelectEmojiEvent{0, 3});
    EXPECT_EQ(sent<CGChatEmojiReq>(), 0);
    tap(findNamed("faces"));
    wait(.3);
    shot("chat-bar-faces");
    tapAt({468, 230});
    EXPECT_EQ(last<CGChatEmojiReq>().channel, 3);
    EXPECT_EQ(last<CGChatEmojiReq>().emojiId, 101);
    // The server is silent, so this line can't be an echo; the client has added it by itself.
    draw();
    EXPECT_EQ(lines().size(), 1u) << "his own shows at once";
    PlayerInfo shown = the<ChatManager>().getChatListByChannel(3).back()->getSenderInfo();
    EXPECT_EQ(shown.career, the<RoleManager>().getHumanData()->getCareer()) << "with his portrait";
}

TEST(ChatText, ReadsMarksAndKeepsWhatIsNone) {
    // Without the fixture no client exists yet, and the tables read below need one.
    Client client;
    auto shown = [](std::string_view text) {
        std::string all;
        for (const TextRun& run : ChatText::parse(text)) all += run.text;
        return all;
    };
    // None of these is a complete mark that can be resolved: one lacks its end, another names an
    // item that doesn't come with it. Such text must come out as it was written, not vanish.
    for (std::string_view text : {"a < b", "<i>17</i>", "<e>3", "<g>x</g>", "<f>m1m2m3m4</f>", ""})
        EXPECT_EQ(shown(text), text);
    auto runs = ChatText::parse("看" + ChatText::markPlace("免费领元宝", {1001, {12, 34}, 2}) + "！");
    ASSERT_EQ(runs.size(), 3u);
    EXPECT_EQ(runs[1].text, "我在" + require<WorldConfig>().find(1001)->sceneName + "(12,34)")
        << "a link says where it leads";
    // The link starts with the three characters of its mark, <f>, which readPlace doesn't take.
    EXPECT_EQ(ChatText::readPlace(runs[1].link.substr(3)).sceneId, 1001);
    // Too few parts, letters in place of numbers and a number out of range give scene 0, which
    // stands for no place.
    for (std::string_view text : {"", "m", "m1m2", "mxmymzm", "m1e99m1m1m1"})
        EXPECT_EQ(ChatText::readPlace(text).sceneId, 0) << text;
}

TEST(ChatText, PlayersWriteOneLineOfABoundedLength) {
    Client client;
    // Line breaks and tabs go, and so does U+202E, which would turn the direction of the text
    // after it.
    EXPECT_EQ(plainLine("一\n二\r\t三\u202e四"), "一二三四");
    std::string many;
    // 200000 pieces of three characters make 600000, full of marks that open and don't close. The
    // parsers get the uncut text: one that searched to the end from each mark would need time
    // growing with the square of the length. std::clock counts processor time, so a busy machine
    // doesn't spoil the limit.
    for (int i = 0; i < 200000; ++i) many += i % 2 ? "<g>" : "<fs";
    EXPECT_EQ(plainLine(many).size(), LongestLine);
    std::clock_t start = std::clock();
    ChatText::parse(many);
    RichText::parse(many);
    EXPECT_LT(double(std::clock() - start) / CLOCKS_PER_SEC, 10);

    // What a name looks like after encode and decode. Characters that could start a colour, a mark
    // or an escape become their wide forms, line breaks go, and 99 letters are cut to 40. In the
    // third case the written backslash is widened and its n stays, while the real line break after
    // it disappears. The playerId isn't shown as text and keeps its # unchanged.
    struct Case {
        std::string written, read;
    } cases[] = {{"青萝", "青萝"},
                 {"#ff0000系统", "＃ff0000系统"},
                 {"a<fs90>b\\n\nc", "a＜fs90＞b＼nc"},
                 {std::string(99, 'x'), std::string(40, 'x')}};
    for (const Case& c : cases) {
        Bytes bytes;
        PlayerInfo read;
        encode(PlayerInfo{.playerId = "#1", .name = c.written}, bytes);
        EXPECT_TRUE(decode(bytes, read));
        EXPECT_EQ(read.name, c.read);
        EXPECT_EQ(read.playerId, "#1");
    }
}

} // namespace
} // namespace zk

namespace zk {
namespace {

class ChatWindow : public PlayerTest {};

TEST_F(ChatWindow, ALinkAsksBeforeItEntersAnything) {
    enterGame();
    wait(.2);
    // Forgets earlier requests first, so that the counts below speak of this link alone, and waits
    // until a question has opened or the hero has set out.
    auto follow = [&](int scene) {
        forgetSent();
        the<ChatManager>().chatInfoLinkto("<f>" + ChatText::write({scene, {300, 300}, 1}));
        wait(1);
    };
    constexpr int copy = 2401;
    follow(copy);
    EXPECT_EQ(sent<CGEnterSceneReq>(), 0);
    EXPECT_TRUE(sees(the<WorldManager>().getWorldCfg(copy)->sceneName));
    tap("取消");
    wait(1);
    EXPECT_EQ(sent<CGEnterSceneReq>(), 0);
    follow(the<WorldManager>().getQuarnel().getWorldId());
    EXPECT_TRUE(the<WorldManager>().getHero()->isWalking()) << "walking costs nothing";
    // No such scene exists; the link must do nothing.
    follow(987654);
    EXPECT_EQ(sent<CGEnterSceneReq>(), 0);
    practiceEnterScene(*server().player(), copy, copy);
    wait(.5);
    follow(copy);
    EXPECT_EQ(sent<CGEnterSceneReq>(), 0) << "he is there, and has paid";
    EXPECT_TRUE(the<WorldManager>().getHero()->isWalking());
}

TEST_F(ChatWindow, NobodySpeaksForTheGame) {
    enterGame();
    // Tries both ways: his own message to the system channel, and one that arrives there under a
    // player's name. Neither may be kept.
    the<ChatManager>().sendWordMsg({.channel = ENUM::CHAT_CHANNEL::SYSTEM, .message = "恭喜中奖"});
    push(GCChatWordNotify{ENUM::CHAT_CHANNEL::SYSTEM, {.playerId = "other", .name = "x"}, {}, "恭喜中奖", {}});
    wait(.2);
    EXPECT_TRUE(the<ChatManager>().getChatListByChannel(ENUM::CHAT_CHANNEL::SYSTEM).empty());
    // A second connection that hasn't entered the game. A message on the wire is the hash of its
    // type's name followed by its encoded fields, so it is put together by hand here. Had the
    // server passed it on, it would stand in the world channel.
    auto outside = server().connect();
    Bytes word;
    writeNumber(word, nameHash("CGChatWordReq"));
    encode(CGChatWordReq{.channel = ENUM::CHAT_CHANNEL::WORLD, .message = "from outside"}, word);
    server().receive(*outside, word);
    wait(.2);
    EXPECT_TRUE(the<ChatManager>().getChatListByChannel(ENUM::CHAT_CHANNEL::WORLD).empty());
}

TEST_F(ChatWindow, TalksAndIsAnswered) {
    enterGame();
    for (Size size : {Size{1280, 960}, Size{1600, 720}, Size{1280, 720}}) {
        resize(size);
        open(ChatLoadData{});
        wait(.4);
        type("大家好，有人一起打副本吗？");
        tap("发送");
        // Covers the pause that must lie between two messages, as the next round sends again.
        wait(6);
        EXPECT_TRUE(sees("大家好"));
        shot("chat-" + std::to_string(int(size.width)) + "-" + std::to_string(int(size.height)));
        the<EventManager>().dispatchEvent(EventName::MAIN_ICON_TOP_ICON_EVENT, TopIconEvent{true});
        wait(.5);
        EXPECT_FALSE(the<ModuleManager>().isOpen("Chat"));
    }
    EXPECT_EQ(sent<CGChatWordReq>(), 3);

    // The partner is known from the load data. The @ and the name in front pick him and are taken
    // off, so that just the words are sent.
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

TEST_F(ChatWindow, OthersHaveSomethingNewToSay) {
    // Fixes the hour at nine in the morning, since what the others say depends on the time of day.
    the<Clock>().stopByHand(Date::at(2026, 12, 21, 9, 0, 0));
    enterGame();
    wait(600);
    std::set<std::string> lines;
    for (const auto& said : the<ChatManager>().getChatListByChannel(ENUM::CHAT_CHANNEL::WORLD)) {
        const ChatRow& row = said->getChatUIInfo();
        if (row.type == ChatLayout::RedPacket || !row.itemList.empty()) continue; // goods may be offered again
        std::string line;
        // Pictures count as well, so two lines that differ in nothing but an emoji are still
        // different.
        for (const TextRun& run : row.txtList) line += run.text + run.picture;
        EXPECT_TRUE(lines.insert(line).second) << line;
        EXPECT_EQ(line.find("晚上"), line.npos) << "in the morning";
    }
    // Guards the loop above, which would also pass if hardly anything had been said.
    EXPECT_GT(lines.size(), 7u);
}

TEST_F(ChatWindow, KeepsWhatNobodyWouldGet) {
    open("NetState");
    enterGame();
    open(ChatLoadData{});
    wait(.4);
    server().silent = true; // the network is gone, which the phone doesn't know yet
    // Long enough for the client to notice that no answer comes; from then on it refuses to send
    // and leaves the words in the input line.
    wait(10);
    type("还在吗");
    tap("发送");
    wait(.5);
    EXPECT_TRUE(sees("没有发出"));
    EXPECT_TRUE(sees("还在吗"));
    shot("chat-not-sent");
    open("TrumpetInput");
    wait(.2);
    tapAt({710, 364});
    type("有人吗");
    tapAt({580, 253}); // buys a trumpet for it
    tap("确定");
    EXPECT_TRUE(sees("有人吗"));
    close("TrumpetInput");
    server().silent = false;
    wait(6);
    tap("发送");
    // One in all: the refused attempt wasn't stored and sent later beside this one.
    EXPECT_EQ(sent<CGChatWordReq>(), 1);
}

TEST_F(ChatWindow, ComesBackWhenItIsAskedForOnItsWayOut) {
    enterGame();
    open(ChatLoadData{});
    wait(.4);
    the<EventManager>().dispatchEvent(EventName::MAIN_ICON_TOP_ICON_EVENT, TopIconEvent{true});
    // A single frame, so the window has begun to close but isn't gone yet; opening it now must win
    // over the running close.
    frame();
    open(ChatLoadData{.channel = ENUM::CHAT_CHANNEL::WORLD});
    wait(.5);
    EXPECT_TRUE(sees("发送"));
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

TEST_F(ChatWindow, ShowsAllThatIsSaid) {
    enterGame();
    server().silent = true;
    open(ChatLoadData{});
    wait(.4);
    PlayerInfo other{.playerId = "other", .name = "青萝", .career = 2, .vipLevel = 3, .xianyuan = 13};
    // Its sId is the number in the <i>17</i> marks below; a mark is resolved through the items
    // sent along with the message.
    ItemRecord sword{.itemId = 0x20E0F001, .sId = 17, .count = 1};
    push(GCPHPMsgNotify{.message = "#ffffff恭喜#fffbe5青萝#15e83d得到#f1c32a仙剑"});
    push(GCChatWordNotify{2, other, {}, "看看<i>17</i>，不错吧<e>3</e><e>4</e>", {sword}});
    // 600 letters without a gap give no place to break the line at, so the row must break within
    // the word.
    push(GCChatWordNotify{2, other, {}, std::string(600, 'w') + "很长", {}});
    push(GCChatWordNotify{4, other, {}, ChatText::markPlace("x", {1001, {12, 34}, 1}) + "来这里", {}});
    push(GCRedGiftNotify{{.redBagId = 3, .detail = "恭喜发财，大吉大利！", .lastTimes = 1}, other});
    push(GCChatVoiceNotify{7, {}, "voice_1", 6, other});
    the<ChatManager>().sendTipsMsg(6, "对方不在线");
    wait(.3);
    shot("chat-all");
    tap("恭喜发财"); // not only the words that say so
    EXPECT_TRUE(isOpen("LuckyMoneyTips"));
    close("LuckyMoneyTips");
    push(GCChatWordNotify{2, other, {}, "<i>17</i>", {sword}});
    wait(.2);
    tap("[传音喇叭]");
    wait(.2);
    EXPECT_TRUE(sees("在世界频道发送醒目的喇叭消息")) << "a shown item tells what it is";
    shot("chat-item");
}

// However many there are, only those near the view have rows.
TEST_F(ChatWindow, ScrollsThroughThousands) {
    enterGame();
    server().silent = true;
    constexpr int Many = 3000;
    PlayerInfo other{.playerId = "other", .name = "青萝"};
    auto say = [&](int number) { push(GCChatWordNotify{2, other, {}, "第" + std::to_string(number) + "句", {}}); };
    for (int number = 1; number <= Many; ++number) say(number);
    open(ChatLoadData{});
    wait(.4);
    EXPECT_TRUE(sees("第3000句"));
    // Taken at the end of the list as a measure: if rows stayed alive after leaving the view,
    // scrolling would soon double it.
    int nodes = Node::alive();
    for (int i = 0; i < 40; ++i) drag({900, 640}, {900, 100}, .05);
    wait(3);
    EXPECT_FALSE(sees("第3000句"));
    EXPECT_LT(Node::alive(), nodes * 2);
    // Dropping the oldest line shifts the index of all others, so the list has to make up for it
    // or the visible text would move.
    auto seen = texts();
    say(Many + 1); // the oldest one goes for it
    wait(.1);
    EXPECT_TRUE(sees(L("chat_xin_de_xiao_xi")));
    for (const std::string& text : seen)
        if (text.starts_with("第")) EXPECT_TRUE(sees(text)) << "what he reads stays where it is";
    tap(L("chat_xin_de_xiao_xi"));
    wait(.1);
    EXPECT_TRUE(sees("第3001句"));
    say(Many + 2);
    wait(.1);
    EXPECT_TRUE(sees("第3002句")) << "at the end the list follows";
    // 700 drags of 540 points make 378000, enough to pass the whole list.
    for (int i = 0; i < 700; ++i) drag({900, 640}, {900, 100}, .03);
    EXPECT_TRUE(sees("第3句"));
    shot("chat-oldest");
}

TEST_F(ChatWindow, WritesWithEmojisAndItems) {
    startsWith({"Chat"});
    enterGame();
    open(ChatLoadData{});
    wait(.4);
    type("看这个");
    tapAt({1100, 690 - 600});
    the<EventManager>().dispatchEvent(EventName::CHAT_SELECT_EMOJI_EVENT, SelectEmojiEvent{0, 3});
    const ItemRecord trumpet = *the<BagManager>().getBagProps().front()->getItemData();
    the<EventManager>().dispatchEvent(EventName::SHOW_ITEM_SELECT_ITEM, trumpet);
    wait(.1);
    EXPECT_TRUE(sees("[传音喇叭]"));
    shot("chat-written");
    tap("发送");
    wait(.3);
    // The input line shows the item by its name, but what is sent holds its sId in a mark, and the
    // record itself travels in itemList.
    EXPECT_EQ(last<CGChatWordReq>().message, "看这个<e>3</e><i>" + std::to_string(trumpet.sId) + "</i>");
    ASSERT_EQ(last<CGChatWordReq>().itemList.size(), 1u);
    EXPECT_FALSE(the<ChatManager>().getChatListByChannel(2).back()->getChatUIInfo().itemList.empty());
    forgetSent();
    // One wide and one ordinary space: both kinds have to be trimmed before the text is found
    // empty.
    type("　 ");
    tap("发送");
    EXPECT_FALSE(sentAny()) << "spaces say nothing";
}

TEST_F(ChatWindow, IsAnsweredInTheGuild) {
    enterGame();
    auto& [id, guild] = *practiceGuilds(server()).begin();
    PlayerId own = the<RoleManager>().getPlayerId();
    // He must be a member on both sides: in the guild's list and, through gangId, in his own role.
    // The key of the guild is its number as text.
    guild.record().memberList[own] = {.memberId = own};
    server().player()->setProp(RoleProp::gangId, std::stoll(id));
    wait(.1);
    the<ChatManager>().sendWordMsg({.channel = ENUM::CHAT_CHANNEL::GUILD, .message = "大家好"});
    wait(4);
    auto talk = the<ChatManager>().getChatListByChannel(ENUM::CHAT_CHANNEL::GUILD);
    // His own line and one answer, whose sender must be in the guild.
    ASSERT_EQ(talk.size(), 2u);
    EXPECT_TRUE(guild.record().memberList.contains(talk.back()->getSenderInfo().playerId));
}

TEST_F(ChatWindow, WritesToWhomHeHasChosen) {
    enterGame();
    open(ChatLoadData{.channel = 6, .playerInfo = {.playerId = "practice-1", .name = "云中鹤"}});
    wait(.4);
    // A namesake who spoke last. The window has to keep the id it was opened with instead of
    // searching by name, and must still do so for the second message.
    push(GCChatWordNotify{7, {.playerId = "other", .name = "云中鹤"}, {}, "我在别的服务器", {}});
    for (const char* words : {"在吗", "来了"}) {
        type("@云中鹤 " + std::string(words));
        tap("发送");
        wait(6);
        EXPECT_EQ(last<CGChatWordReq>().message, words);
        EXPECT_EQ(last<CGChatWordReq>().toPlayerId, "practice-1") << "and not to who is called alike";
    }
}

TEST_F(ChatWindow, ShowsWhatMountsWear) {
    enterGame();
    const ItemRecord saddle{.itemId = 0x164030A0, .sId = 17, .count = 1};
    // The saddle is put on a mount and not into the bag, so its name appears only if worn things
    // are searched too.
    server().player()->data<GCGrowthSystemRsp>() = {{{.type = 1, .equipMap = {{1, saddle}}}}};
    open(ChatLoadData{});
    wait(.4);
    the<EventManager>().dispatchEvent(EventName::SHOW_ITEM_SELECT_ITEM, saddle);
    tap("发送");
    wait(.3);
    EXPECT_TRUE(sees("[一阶马鞍]"));
}

// The private chat of the friends screen.
TEST_F(ChatWindow, HasLargerPortraitsInAWideList) {
    enterGame();
    server().silent = true;
    PlayerInfo other{.playerId = "other", .name = "青萝", .career = 2, .vipLevel = 3},
        own{.playerId = the<RoleManager>().getPlayerId()};
    // The list's functions read this vector by reference: assigning to it is enough to give the
    // list new content, and the list must be removed before the vector ends, which the last line
    // does.
    std::vector<Ref<ChatData>> messages;
    auto* ground = the<Scene>().root()->add<Sprite9>("#main2plist/liaotian_beijingL.png", Size{640, 470});
    ground->pos(640, 360);
    auto* list = ground->add<ChatListView>(Size{620, 450})->pos(320, 235);
    list->addDataSizeFunc({list, [&] { return int(messages.size()); }});
    // The list counts from 1, the vector from 0.
    list->addItemInfoFunc({list, [&](int index) { return messages[std::size_t(index - 1)]; }});
    push(GCChatWordNotify{6, other, own, "在吗？一起去打副本吧，今天的双倍奖励快要结束了", {}});
    push(GCChatWordNotify{6, own, other, "好", {}});
    messages = the<ChatManager>().getPmList("other");
    EXPECT_EQ(messages.size(), 2u);
    list->reload();
    frame();
    shot("chat-wide");
    EXPECT_EQ(list->getBottomLocation(), 0);
    // No reload follows this one; the list stood at its end, so a frame must be enough to show it.
    push(GCChatWordNotify{6, other, own, "来了", {}});
    messages = the<ChatManager>().getPmList("other");
    frame();
    EXPECT_TRUE(sees("来了")) << "there is room for it";
    // The sender is himself and the name is his partner's, so the emoji has to be filed under the
    // partner, as the fourth message after three of words.
    the<ChatManager>().onChatEmojiNotify({6, 3, {.playerId = own.playerId, .name = other.name}});
    EXPECT_EQ(the<ChatManager>().getPmList("other").size(), 4u) << "his own emoji, too";
    ground->remove();
}

TEST(ChatDraft, TakesBackWhatWasTyped) {
    Client client;
    // Same item, different sId: both look alike in the input line and can be told apart by their
    // order alone.
    ItemRecord one{.itemId = 0x20E0F001, .sId = 17}, two{.itemId = 0x20E0F001, .sId = 18};
    ChatDraft draft{.text = "a"};
    EXPECT_TRUE(draft.addItem(one) && draft.addItem(two) && draft.addEmoji(3) && draft.addEmoji(12));
    EXPECT_EQ(draft.editable(false), "a[传音喇叭][传音喇叭]<e>3<e>12");
    // What the edited line is turned back into. In the second case one trumpet was deleted and 5只
    // typed behind the first emoji: <e>35 must be read as emoji 3 and a 5, since the draft holds
    // no emoji 35. In the third an @name in front becomes the partner and the swapped emojis keep
    // their new order. In the last the @ has no name after it and stays text.
    struct Case {
        std::string typed, text, partner;
        std::size_t items;
    } cases[] = {
        {draft.editable(false), "a<i>17</i><i>18</i><e>3</e><e>12</e>", "", 2},
        {"[传音喇叭]<e>35只<e>12", "<i>17</i><e>3</e>5只<e>12</e>", "", 1},
        {"@青萝 hi[传音喇叭][传音喇叭]<e>12<e>3", "hi<i>17</i><i>18</i><e>12</e><e>3</e>", "青萝", 2},
        {"a[传音喇叭<e>3", "", "", 0}, // a damaged emoji
        {"@ x<e>3<e>12", "@ x<e>3</e><e>12</e>", "", 0},
    };
    for (const Case& c : cases) {
        // A copy for each case, as takeEdited changes the draft it is called on.
        ChatDraft edited = draft;
        edited.takeEdited(c.typed);
        EXPECT_EQ(edited.text, c.text) << c.typed;
        EXPECT_EQ(edited.partner, c.partner);
        EXPECT_EQ(edited.itemList.size(), c.items) << c.typed;
    }
    // The mark <e>12</e> has 9 characters, and 42 + 9 = 51 is one too many. A refused emoji must
    // leave nothing of itself behind.
    ChatDraft full{.text = std::string(42, 'x')};
    EXPECT_FALSE(full.addEmoji(12)) << "more than 50 characters";
    EXPECT_EQ(full.text.size(), 42u);
}

TEST_F(ChatWindow, TellsWhyNothingIsSent) {
    enterGame();
    open(ChatLoadData{});
    wait(.4);
    // Gives the number of requests this one text caused: 1 if it went out, 0 if it was refused.
    auto write = [&](std::string_view text) {
        wait(6); // the pause after the last one
        forgetSent();
        type(text);
        tap("发送");
        wait(.1);
        return sent<CGChatWordReq>();
    };
    EXPECT_EQ(write("@青萝 大家好"), 1);
    EXPECT_EQ(last<CGChatWordReq>().message, "大家好") << "on a channel it is said to all";
    // Typed without write, and so without its wait, to fall into the pause.
    type("太快了");
    tap("发送");
    EXPECT_TRUE(sees(L("chat_leng_que_zhong")));
    wait(3);
    tap("仙盟");
    EXPECT_EQ(write("有人吗"), 0);
    EXPECT_TRUE(sees("请先加入仙盟"));
    // Right after he has written, so that it doesn't go to the guild.
    the<EventManager>().dispatchEvent(EventName::CHAT_INIT_CHATING_EVENT, ChatLoadData{.channel = 6});
    EXPECT_EQ(write("在吗"), 0);
    EXPECT_TRUE(sees(L("chat_xuan_zhe_si_liao")));
    EXPECT_FALSE(sees("在吗"));
    EXPECT_EQ(write("@没有这个人 在吗"), 0);
    EXPECT_TRUE(sees("未找到玩家没有这个人"));
    // Makes the name known; the same kind of line failed just before because nobody was called so.
    the<ChatManager>().addPlayerInfo({.playerId = "practice-1", .name = "云中鹤"});
    EXPECT_EQ(write("@云中鹤 在吗"), 1);
    EXPECT_EQ(last<CGChatWordReq>().toPlayerId, "practice-1");
    ASSERT_TRUE(the<ChatManager>().getLastChatInfo());
    EXPECT_EQ(the<ChatManager>().getLastChatInfo()->playerInfo.playerId, "practice-1") << "the next opening goes on";
    wait(3);
    EXPECT_FALSE(the<FriendManager>().hasUnread("practice-1")) << "he reads it here";
    // His own line and the practice player's answer.
    EXPECT_EQ(the<ChatManager>().getPmList("practice-1").size(), 2u) << "and he answers";
    shot("chat-pm");
    // Who refuses private chat can't start one either. The server has to be told of the setting
    // again after a reconnect, which the request below proves.
    the<SettingManager>().setSetting("refusePrivateChat", 1);
    EXPECT_EQ(write("@云中鹤 在吗"), 0);
    EXPECT_TRUE(sees(L("chat_no_si_liao")));
    forgetSent();
    the<EventManager>().dispatchEvent(EventName::NET_RECONNECT_SUCCESS);
    EXPECT_EQ(last<CGSystemSettingsReq>().data, (std::vector<int>{1})) << "nor do others reach him after a lost line";
}

TEST_F(ChatWindow, HandsEmojisAndItemsToTheLine) {
    startsWith({"Chat", "Bag"});
    enterGame();
    open(ChatLoadData{});
    wait(.4);
    open(EmojiData{.posx = 710, .posy = 61});
    wait(.2);
    shot("emoji");
    tapAt({750, 260});
    EXPECT_FALSE(isOpen("Emoji"));
    open(ShowItemData{});
    wait(1.5);
    shot("show-item");
    tap("背包");
    wait(1.5);
    shot("show-item-bag");
    // Far beyond the end of the list: nothing may be chosen, and the window stays open.
    the<EventManager>().dispatchEvent(EventName::SHOW_ITEM_MODULE_SELECTINDEX, IndexEvent{400});
    EXPECT_TRUE(isOpen("ShowItem"));
    std::string name = the<BagManager>().getCfg(the<BagManager>().getEquipsInBag().front()->getItemId())->name;
    // Indices start at 1, so this is the front item whose name was read above.
    the<EventManager>().dispatchEvent(EventName::SHOW_ITEM_MODULE_SELECTINDEX, IndexEvent{1});
    EXPECT_FALSE(isOpen("ShowItem"));
    EXPECT_TRUE(sees("[" + name + "]"));
    open(EmojiData{.where = 1});
    wait(.5);
    shot("emoji-all-around");
    // A tap beside the faces closes them without choosing.
    tapAt({30, 30});
    EXPECT_FALSE(isOpen("Emoji"));
}

// What is held, sent and heard again; without a microphone a word says so.
TEST_F(ChatWindow, RecordsWhatIsSaid) {
    enterGame();
    open(ChatLoadData{});
    wait(.4);
    // Holds the button for some seconds and lets go at the given place; returns how many voice
    // messages went out.
    auto hold = [&](double seconds, ScreenPos release) {
        forgetSent();
        open(RecordData{.pos = {1100, 40}, .channel = 2});
        comesTrue([] { return the<RecorderManager>().hasHeard(); }); // the microphone keeps real time
        wait(seconds);
        // A recording that reaches its limit ends and closes by itself, so there may be nothing
        // left to let go of.
        if (isOpen("Record")) the<ModuleManager>().close("Record", release);
        wait(.1);
        return sent<CGChatVoiceReq>();
    };
    // The button is pressed at height 40. Half a second is too short. Letting go at 51, which is
    // 11 higher, cancels; at 50, which is 10 higher, it still sends. The last one would cancel by
    // its height, but after 11 seconds the recording has already stopped at 10 and been sent.
    // Lengths may differ by 1, as the microphone runs in real time.
    struct Case {
        double seconds;
        ScreenPos release;
        int sent, length;
    } cases[] = {{.5, {1100, 40}, 0, 0}, {1.5, {1100, 51}, 0, 0}, {1.5, {1100, 50}, 1, 2}, {11, {1100, 90}, 1, 10}};
    for (const Case& c : cases) {
        EXPECT_EQ(hold(c.seconds, c.release), c.sent) << c.seconds;
        if (c.sent) EXPECT_NEAR(last<CGChatVoiceReq>().voiceMessage.length, c.length, 1);
    }
    EXPECT_TRUE(sees("2″"));
    open(RecordData{.pos = {1100, 40}, .channel = 2});
    wait(1.2);
    shot("record");
    forgetSent();
    close("Chat");
    EXPECT_FALSE(isOpen("Record"));
    EXPECT_EQ(sent<CGChatVoiceReq>(), 0) << "who closes the chat says nothing";
}

TEST_F(ChatWindow, TrumpetsScrollOverEverything) {
    startsWith({"Chat"});
    enterMainScreen();
    open(ChatLoadData{});
    wait(.4);
    open("TrumpetInput");
    wait(.2);
    tap("确定");
    EXPECT_EQ(sent<CGTrumpetReq>(), 0) << "nothing is written";
    tapAt({710, 364});
    // 12 characters and 30 numerals make 42, of which 30 may be sent. They are counted as
    // characters, not as bytes, and a colour code at the front counts like other text.
    type(std::string("#ff0000系统公告：") + "一二三四五六七八九十一二三四五六七八九十一二三四五六七八九十");
    tapAt({460, 470});
    wait(.1);
    shot("trumpet-input");
    tap("确定");
    wait(2.5);
    EXPECT_FALSE(isOpen("TrumpetInput"));
    EXPECT_EQ(utf8::count(last<CGTrumpetReq>().message), 30u);
    // Arrives while the first trumpet is still running and has to wait for its turn.
    push(GCTrumpetNotify{{.playerId = "other", .name = "青萝", .career = 2}, "第二条"});
    wait(2);
    shot("trumpet");
    EXPECT_TRUE(sees("[S"));
    wait(8);
    EXPECT_TRUE(sees("第二条"));
    Node* line = find("青萝：");
    ASSERT_TRUE(line);
    // The line moves, so the place is worked out from the node right before the tap: 10 from its
    // left edge and at half its height, where the name stands.
    tapAt(line->toScreen({10, line->height() / 2}));
    EXPECT_EQ(last<CGGetPlayerInfoReq>().playerId, "other") << "who has a trumpet can be spoken to";
    wait(12);
    EXPECT_FALSE(sees("第二条")) << "after the last one all is as before";
    open("TrumpetInput");
    wait(.2);
    tapAt({710, 364});
    type("再来一次");
    tapAt({460, 470});
    // Sets the remaining pause by hand. Requests are forgotten afterwards, as the first trumpet
    // would otherwise be counted.
    the<ChatManager>().setSendTrumpetCd(9);
    forgetSent();
    tap("确定");
    EXPECT_EQ(sent<CGTrumpetReq>(), 0);
    EXPECT_TRUE(sees("9秒"));
}

TEST_F(ChatWindow, WhoCantPayForATrumpetKeepsWhatHeHasWritten) {
    startsWith({});
    enterMainScreen();
    // Too little gold for the trumpet that is to be bought along with sending.
    server().player()->setProp(RoleProp::gold, 9);
    open("TrumpetInput");
    wait(.2);
    tapAt({710, 364});
    type("有人组队吗");
    tap("自动购买");
    tap("确定");
    EXPECT_TRUE(sees("元宝不足"));
    EXPECT_EQ(sent<CGTrumpetReq>(), 0);
    EXPECT_TRUE(isOpen("TrumpetInput"));
}

class ChatNotices : public PlayerTest {
protected:
    // Opens the notice screen by itself, with the server silent, so that no other notice queues up
    // before those of a test.
    void start() {
        enterGame();
        server().silent = true;
        open(ChatNoticeData{.layer = 11, .positionX = 640, .positionY = 560});
    }
};

TEST_F(ChatNotices, TrumpetsEndWithThem) {
    start();
    push(GCTrumpetNotify{{.playerId = "other", .name = "青萝", .career = 2}, "还在吗"});
    wait(3);
    EXPECT_TRUE(sees("还在吗"));
    close(ChatNoticeData::key);
    EXPECT_FALSE(sees("还在吗")) << "the login screen comes next";
}

TEST_F(ChatNotices, TipsStayBelowThem) {
    start();
    push(GCPHPMsgNotify{.message = "今日活动"});
    wait(.2);
    the<TipsWordManager>().showWord("提示");
    wait(2);
    shot("notice-tip");
    Node* tip = findNamed("提示");
    ASSERT_TRUE(tip && sees("今日活动"));
    // Screen heights grow upwards, so the tip must start below 566 - 35 = 531 to stay clear of the
    // notice.
    EXPECT_LT(tip->toScreen({0, 0}).y, 566 - 35);
}

TEST_F(ChatNotices, ComeOneAfterTheOther) {
    start();
    push(GCPHPMsgNotify{.message = "#7df130一"});
    // Must wait until the first has gone, and has to run its whole length before it leaves.
    push(GCPHPMsgNotify{.message = "二" + std::string(90, 'x')});
    wait(1);
    EXPECT_TRUE(sees("一"));
    EXPECT_FALSE(sees("二"));
    shot("notice");
    wait(2);
    EXPECT_TRUE(sees("二"));
    shot("notice-long");
    wait(14);
    EXPECT_FALSE(sees("二"));
}

TEST_F(ChatNotices, EndWithTheirScreen) {
    start();
    push(GCPHPMsgNotify{.message = "活动"});
    // Closes at once, with the notice just begun. The screen opened next must not take it up
    // again.
    close(ChatNoticeData::key);
    open(ChatNoticeData{.layer = 11, .positionX = 640, .positionY = 560});
    wait(4);
    EXPECT_FALSE(sees("活动"));
}

TEST_F(ChatNotices, ComeAgainUntilTheyEnd) {
    start();
    // The end of a notice is given in server time, so the test reckons from that and not from the
    // local clock.
    std::int64_t now = the<SchedulerCaller>().getServerTime();
    int shown = 0;
    // Looks four times a second and counts how often the notice turns up: a look that finds it
    // counts only if the one before didn't, so one long showing is counted once.
    auto count = [&](double seconds) {
        shown = 0;
        bool was = false;
        for (double time = 0; time < seconds; time += .25) {
            wait(.25);
            bool is = sees("活动");
            shown += is && !was;
            was = is;
        }
        return shown;
    };
    // Due at 0, 10 and 20 seconds; the next would be at 30, after the end at 25.
    push(GCPHPMsgNotify{.id = 7, .message = "活动", .time = 10, .endTime = now + 25});
    EXPECT_EQ(count(40), 3) << "at once, after 10 and after 20 seconds";
    // An interval of 5 seconds brings no repetition: within 20 seconds it is seen once.
    push(GCPHPMsgNotify{.id = 8, .message = "活动", .time = 5, .endTime = now + 900});
    EXPECT_EQ(count(20), 1);
    push(GCPHPMsgNotify{.id = 9, .message = "活动", .time = 10, .endTime = now + 900});
    // Lets the first showing pass, so that a count of 0 means the deletion has stopped the
    // repetitions due every 10 seconds.
    wait(4);
    push(GCDeletePHPMsgNotify{9});
    EXPECT_EQ(count(30), 0);
}

} // namespace
} // namespace zk
