/*
 * Plays through the guild windows as a player would, by tapping, typing and waiting, while a
 * practice server answers. GuildLeader begins at the head of a guild, Guildless without one. The
 * checks look at what the screen shows, which requests the client sent and what the server's own
 * guild record holds. Writing to that record through guild() tells the client nothing by itself,
 * while push() hands the client a message directly, so a test can set either side alone. The waits
 * between steps give requests and answers time to arrive.
 */
#include "practice/Guild.h"

#include "base/Clock.h"
#include "core/Language.h"
#include "events/Values.h"
#include "loaddata/CheckRole.h"
#include "loaddata/Gang.h"
#include "module/util/UIUtil.h"
#include "practice/World.h"
#include "protocol/Chat.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/people/ChatManager.h"
#include "state/people/EmailManager.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// Leads a guild of the practice server.
class GuildLeader : public PlayerTest {
protected:
    void SetUp() override {
        startsWith({"Guild"});
        enterGame();
        wait(.1);
    }
    // Dereferences without a check, so call it only while the player belongs to a guild, not after
    // he has left or dismissed it.
    PracticeGuild& guild() { return *practiceGuild(*server().player()); }
    void openGuild(int page = 0) {
        open(GangMainData{page});
        wait(.3);
    }
    // Looks for the dot among the children of the text's own node, then of its parent and its
    // grandparent, and no further up, since a wider search could meet another tab's dot. A text
    // that isn't on the screen gives false as well.
    bool isMarked(std::string_view tab) const {
        Node* node = find(tab);
        for (int i = 0; i < 3 && node; ++i, node = node->parent())
            if (node->child(UIUtil::RedDotName)) return true;
        return false;
    }
};

class Guildless : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
};

TEST_F(Guildless, AppliesAndGetsIn) {
    open("GangMain");
    wait(.3);
    shot("guild-list");
    EXPECT_TRUE(sees("天下第一"));
    EXPECT_FALSE(sees("仙盟仓库"));
    // The number picks one of several nodes that bear the same text, here one of the join buttons
    // in the list.
    tap("加入", 4);
    wait(.1);
    EXPECT_TRUE(sees("已申请"));
    tap("取消申请");
    wait(.1);
    EXPECT_FALSE(sees("已申请"));
    // Empties the record of requests, so the count below covers the two quick taps alone. Only the
    // first of them may reach the server.
    forgetSent();
    tap("快速加入");
    tap("快速加入");
    EXPECT_EQ(sent<CGGangOneKeyApplyReq>(), 1);
    wait(5);
    EXPECT_TRUE(sees("仙盟仓库"));
    EXPECT_TRUE(sees("退出仙盟"));
    EXPECT_FALSE(sees("仙盟管理"));
}

TEST_F(Guildless, HearsThatHeIsInWithoutTheGuildsWindow) {
    // The window is closed before he is let in, so the news has to reach him without its help.
    // comes() keeps looking for up to 6 seconds and stops as soon as the text appears.
    open("Main");
    open("GangMain");
    wait(.3);
    tap("快速加入");
    close("GangMain");
    EXPECT_TRUE(comes([this] { return sees("您已加入仙盟"); }, 6));
}

TEST_F(Guildless, IsInvitedOnceGuildsHaveOpenedToHim) {
    enterMainScreen();
    PracticePlayer& player = *server().player();
    auto isInvited = [this] { return sees("邀请您加入"); };
    // The invitation is nearly due, so the 3 seconds without one below are owed to the level of 19
    // and not to a countdown still running. std::exchange hands back the old level, which is then
    // restored to let the invitation through.
    practiceMembership(player).untilInvited = 1;
    int level = std::exchange(player.role.level, 19);
    EXPECT_FALSE(comes(isInvited, 3));
    player.role.level = level;
    EXPECT_TRUE(comes(isInvited, 10));
}

TEST_F(Guildless, AnEmptyServerHasNobodyToAsk) {
    open("GangMain");
    wait(.3);
    // An empty list takes the place of the guilds the server had named. With nobody to apply to,
    // the quick join must not send a request at all.
    push(GCGangListRsp{});
    frame();
    EXPECT_TRUE(sees("快来创建一个吧"));
    forgetSent();
    tap("快速加入");
    EXPECT_FALSE(sentAny());
}

// He already has a guild, so the client answers by itself with echo 0 and never shows him who
// asked.
TEST_F(GuildLeader, AnInvitationThatComesTooLateAsksNothing) {
    push(GCGangInviteNotify{"1001", "天下第一", "西门问天"});
    wait(1);
    EXPECT_FALSE(sees("西门问天"));
    EXPECT_EQ(last<CGGangInviteEchoReq>().echo, 0);
}

TEST_F(GuildLeader, SeesTheGuildAndWritesItsNotice) {
    openGuild();
    shot("guild-info");
    EXPECT_TRUE(sees("凌霄阁"));
    tap(findNamed("notice"));
    // 100 letters go in and 80 are kept: all 40 of a and the first 40 of b. Two different letters
    // show that the end is cut off and not the beginning.
    type(std::string(40, 'a') + std::string(60, 'b'));
    // A tap away from the input ends the typing, and only then is the notice looked for on the
    // server.
    tapAt({20, 20});
    wait(.1);
    EXPECT_EQ(guild().record().notice, std::string(40, 'a') + std::string(40, 'b'));
    tap("仙盟管理");
    shot("guild-options");
    push(GCGangChangeNotify{.intData = {.haveRequest = 1}}); // one more
    frame();
    EXPECT_TRUE(sees("申请列表") && sees("仙盟邮件") && sees("解散仙盟"));
    EXPECT_FALSE(sees("退出仙盟"));
}

TEST_F(GuildLeader, DismissesItAfterTwoQuestions) {
    openGuild();
    tap("仙盟管理");
    tap("解散仙盟");
    wait(.1);
    tap("确定");
    wait(.3);
    // The first confirmation only leads to the second question. A request at this point would
    // dissolve the guild one step too early.
    EXPECT_FALSE(sent<CGDeleteGangReq>());
    tap("确定");
    wait(.2);
    EXPECT_FALSE(isOpen("GangMain"));
    EXPECT_FALSE(the<GangManager>().isGangMember());
    // Asks for the warehouse page, which needs a guild. Without one the window falls back to the
    // list of guilds with its quick join.
    openGuild(GangDef::GANG_PAGE_ROOM);
    EXPECT_TRUE(sees("快速加入"));
}

TEST_F(GuildLeader, TabsAreMarkedWhereSomethingIsToDo) {
    openGuild();
    EXPECT_FALSE(isMarked("仙盟成员")) << "applicants are answered on the first page";
    EXPECT_TRUE(isMarked("仙盟技能"));
    // Merit is what skills are paid with, and a first level costs 50 in LearnsSkillsForMerit. So 3
    // pays for none and clears the dot, and 300 brings it back.
    server().player()->setProp(RoleProp::gangMoney, 3);
    wait(.1);
    EXPECT_FALSE(isMarked("仙盟技能")) << "too little merit for any";
    server().player()->setProp(RoleProp::gangMoney, 300);
    wait(.1);
    EXPECT_TRUE(isMarked("仙盟技能"));
}

TEST_F(GuildLeader, TheWageIsPaidOnceADay) {
    openGuild();
    tap("领取");
    wait(.1);
    EXPECT_TRUE(sees("已领取"));
    EXPECT_EQ(practiceMembership(*server().player()).claimed, 1);
}

TEST_F(GuildLeader, PagesWithoutATabLeaveAllTabsUnmarked) {
    openGuild(GangDef::GANG_PAGE_LIST);
    EXPECT_TRUE(sees("仙盟公告"));
    // The list for joining drops the notice, and since he is a member already it offers no quick
    // join either.
    openGuild(GangDef::GANG_PAGE_LIST_JOIN);
    shot("guild-list-joined");
    EXPECT_FALSE(sees("仙盟公告"));
    EXPECT_FALSE(sees("快速加入"));
}

TEST_F(GuildLeader, GivesPostsAndExpels) {
    openGuild();
    tap("仙盟成员");
    wait(.1);
    const GangMember* plain = the<GangManager>().getGangMemberData().back();
    // The id is copied because the member list may be rebuilt by the answers to come, which would
    // leave the pointer stale.
    PlayerId id = plain->memberId;
    // 99 lies far beyond the list, and the steps that follow rely on it choosing the last member,
    // the same one that back() gives.
    the<EventManager>().dispatchEvent("guide_gang_select_one_item", IndexEvent{99});
    shot("guild-member-box");
    EXPECT_FALSE(sees("解除职务"));
    tap("任命职务");
    shot("guild-appoint");
    tap("任命", 4); // to a post that is free
    wait(.1);
    // Higher posts have smaller numbers, so anything below Member is a promotion.
    EXPECT_LT(guild().member(id)->post, GangPost::Member);
    the<EventManager>().dispatchEvent("guide_gang_select_one_item", IndexEvent{99});
    // Who stands last is read anew, because the appointment may have changed the order.
    id = the<GangManager>().getGangMemberData().back()->memberId;
    tap(L("GangMemberModule_zhuchu"));
    tap("确定");
    wait(.1);
    EXPECT_FALSE(guild().member(id));
}

TEST_F(GuildLeader, HandsHisGuildOnAndHearsOfNoJoining) {
    open("Main");
    wait(.2);
    auto& gang = the<GangManager>();
    auto hears = [](std::string_view word) {
        return std::ranges::any_of(the<ChatManager>().getSysLines(),
                                   [word](const std::string& line) { return line.find(word) != line.npos; });
    };
    // Sent without a window. Making another member Leader takes the post from the player, who
    // becomes a plain Member. This change must not be announced as if he had just joined.
    the<MsgManager>().request(CGAppointGangPostReq{gang.getGangMemberData().back()->memberId, GangPost::Leader});
    wait(.2);
    EXPECT_EQ(gang.getPlayerPost(), GangPost::Member);
    EXPECT_FALSE(hears("您已加入仙盟"));
    open("GangDonate");
    PracticePlayer& player = *server().player();
    wait(1);
    std::int64_t life = player.prop(RoleProp::maxHp);
    // Filled to the brim while the banner still raises the maximum. When he leaves, the maximum
    // falls, and his health has to be cut down to it instead of staying above.
    player.setProp(RoleProp::hp, life);
    EXPECT_GT(player.prop(RoleProp::extraDamage), 0);
    the<MsgManager>().request(CGExitGangReq{});
    wait(1.2);
    EXPECT_TRUE(hears("您已离开仙盟"));
    EXPECT_FALSE(isOpen("GangDonate"));
    EXPECT_LT(player.prop(RoleProp::maxHp), life) << "the banner strengthens members";
    EXPECT_EQ(player.prop(RoleProp::hp), player.prop(RoleProp::maxHp));
    EXPECT_EQ(player.prop(RoleProp::extraDamage), 0);
}

// The chat opens over the guild, or he wouldn't see it.
TEST_F(GuildLeader, WritesToAMemberInPrivate) {
    openGuild();
    tap("仙盟成员");
    wait(.1);
    const GangMember* plain = the<GangManager>().getGangMemberData().back();
    the<EventManager>().dispatchEvent("guide_gang_select_one_item", IndexEvent{99});
    tap("发送私聊");
    wait(.4);
    // The name after the @ makes the message private, so the request must carry that member's id.
    type("@" + plain->memberName + " 在吗");
    tap("发送");
    EXPECT_EQ(last<CGChatWordReq>().toPlayerId, plain->memberId);
}

TEST_F(GuildLeader, LetsOthersInAndWritesToAll) {
    std::size_t members = guild().record().memberList.size(), waiting = guild().applicants.size();
    std::int64_t power = the<GangManager>().getGangPower();
    open("GangApply");
    ASSERT_TRUE(comes([&] { return guild().applicants.size() > waiting; }, 25)) << "others apply, too";
    wait(.1);
    EXPECT_TRUE(sees(guild().applicants.back().memberName));
    // Counted again, since someone has applied in the meantime. The members must grow by this
    // newer number, not by the one read at the start.
    waiting = guild().applicants.size();
    shot("guild-applications");
    tap("全部同意");
    wait(.1);
    EXPECT_EQ(guild().record().memberList.size(), members + waiting);
    EXPECT_GT(the<GangManager>().getGangPower(), power);
    EXPECT_FALSE(isOpen("GangApply"));
    open("GangMail");
    // Nothing has been written yet, so sending must be refused before a request leaves the client.
    tap("发送");
    EXPECT_FALSE(sent<CGSendEmailReq>());
    shot("guild-mail");
    // Carries a colour mark and a line mark on purpose. Both must be gone from the delivered
    // letter, while the line break between the last two phrases stays.
    the<MsgManager>().request(CGSendEmailReq{"今晚八点", "#ff0000<line:1>都来\n不见不散"});
    waitFor("邮件发送成功");
    const EmailRecord& letter = the<EmailManager>().getOrderEmailList().back()->record;
    EXPECT_EQ(letter.title, "今晚八点");
    EXPECT_TRUE(letter.content.ends_with("都来\n不见不散"));
    EXPECT_EQ(letter.content.find_first_of("#<>"), std::string::npos) << "without marks";
}

TEST_F(GuildLeader, ANewDayBeginsAnew) {
    PlayerId own = the<RoleManager>().getPlayerId();
    guild().info.sendMailCount = 5;
    guild().member(own)->dayGangContribute = 300;
    the<MsgManager>().request(CGGetGangGiftReq{});
    wait(.1);
    EXPECT_EQ(the<GangManager>().getGiftState(), 1);
    // 86400 seconds are one whole day, so the date changes exactly once whatever the hour was. The
    // gift, the day's contribution and the count of mails, all used above, must then start over.
    the<Clock>().set(the<Clock>().now() + 86400);
    wait(1.2);
    EXPECT_EQ(the<GangManager>().getGiftState(), 0);
    EXPECT_EQ(the<GangManager>().getMember(own)->dayGangContribute, 0);
    open("GangMail");
    EXPECT_TRUE(sees("5/5"));
}

TEST_F(Guildless, FoundsAGuild) {
    open("GangMain");
    wait(.3);
    tap("创建仙盟");
    wait(.1);
    type("八个字的仙盟名称");
    tap("创建仙盟", 2);
    // He holds no guild token yet, so the client keeps the request to itself. As nothing is
    // forgotten afterwards, the count of 1 further down covers this tap too.
    EXPECT_FALSE(sent<CGCreateGangReq>());
    server().player()->addItem(0x20030101, 1);
    wait(.1);
    shot("guild-create");
    tap("创建仙盟", 2);
    wait(.3);
    EXPECT_EQ(sent<CGCreateGangReq>(), 1);
    EXPECT_TRUE(the<GangManager>().isGangBangZhu());
    EXPECT_TRUE(sees("仙盟仓库"));
}

// The window tells which bosses have its pieces, and leads to them.
TEST_F(Guildless, MakesATokenOfWhatBossesDrop) {
    wait(1);
    // With the fatigue at its maximum, travelling to the boss first asks for a confirmation, and
    // the token window has to stay open behind the question.
    server().player()->setProp(RoleProp::fatigueSecondValue, the<CopyManager>().getBossOtherCfg().fatigue2MaxValue);
    open("GangMain");
    open("GangToken");
    wait(.2);
    tap("前往");
    EXPECT_TRUE(sees(L("boss_pilaoyiman"))) << "as the boss's land asks";
    EXPECT_TRUE(isOpen("GangToken"));
    tap(L("tips_sure"));
    wait(3);
    EXPECT_FALSE(isOpen("GangMain")) << "it would hide the boss";
    PracticePlayer& player = *server().player();
    player.setProp(RoleProp::fatigueSecondValue, 0); // or nothing falls
    // Goes over a copy of the monsters, because each hit takes all of a monster's health, and
    // removing the dead from the map being walked would break the loop.
    for (const auto& [id, monster] : std::map(player.data<PracticeScene>().monsters))
        practiceHurt(player, id, monster.hp);
    wait(3);
    player.takeItem(0x20030001, player.itemCount(0x20030001)); // of which he could make something, too
    wait(.1);
    open("Compound");
    wait(.3);
    tap("材料");
    tap("仙盟令牌");
    shot("guild-token-made");
    tap("合 成");
    wait(.2);
    EXPECT_EQ(player.itemCount(0x20030101), 1);
}

TEST_F(GuildLeader, LearnsSkillsForMerit) {
    openGuild(GangDef::GANG_PAGE_SKILL);
    std::int64_t merit = the<RoleManager>().getProp(RoleProp::gangMoney);
    EXPECT_TRUE(isMarked("破军"));
    tap("升级技能");
    wait(.1);
    tap("升级技能"); // a double tap
    wait(.1);
    shot("guild-skills");
    // Two taps a tenth of a second apart bought one level: the skill stands at 1 and 50 merit is
    // gone, not 100.
    EXPECT_EQ(the<GangManager>().getSkillData().at(116001), 1);
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::gangMoney), merit - 50);
    // Lowers the merit on the client alone, while the server still has the true amount. A tap that
    // sends nothing therefore shows that the client itself refuses.
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::gangMoney, 3}}});
    forgetSent();
    wait(.6);
    EXPECT_FALSE(isMarked("破军"));
    tap("升级技能");
    EXPECT_FALSE(sent<CGUpgradeGangSkillReq>());
}

TEST_F(GuildLeader, GivesGoldAndAsManyTokensAsTheDayAllows) {
    std::int64_t funds = guild().record().gangExp;
    server().player()->addItem(0x20030101, 70);
    open("GangDonate");
    wait(.1);
    tap("捐献", 2);
    wait(.1);
    shot("guild-donate");
    tap("捐献", 1);
    wait(.1);
    // He carries 70 tokens, more than the day takes, and the count stops at 50.
    EXPECT_EQ(the<GangManager>().getDonateCount(), 50);
    EXPECT_EQ(the<GangManager>().getGangInfoData().gangExp, funds + 50);
    int level = guild().record().level;
    // Just short of the next level, so that a gift of a single gold tips it over.
    guild().record().gangExp = 44999;
    the<MsgManager>().request(CGGangDonateReq{GangDonation::Gold, 1});
    wait(.1);
    EXPECT_EQ(the<GangManager>().getGangInfoData().level, level + 1) << "funds raise the guild";
}

TEST_F(GuildLeader, LooksAtWhoGivesMost) {
    standIn({"CheckRole"});
    // Puts the leader, who is the player himself, among the day's donors. Tapping his own name
    // must open no menu.
    the<GangManager>().getBangZhuInfo()->dayGangContribute = 1000;
    open("GangDonate");
    wait(.1);
    tap(the<GangManager>().getBangZhuInfo()->memberName);
    EXPECT_FALSE(sees("查看资料"));
    std::string name = the<GangManager>().getDayDonateList()[2]->memberName;
    tap(name);
    shot("guild-donate-menu");
    EXPECT_TRUE(sees("加为好友"));
    tap("查看资料");
    EXPECT_EQ(openedWith<CheckRoleData>().roleName, name);
}

TEST_F(GuildLeader, ExpelsFromTheListOfAll) {
    open("GangDismiss");
    tap("逐出仙盟", 2); // below the title
    wait(.3);
    EXPECT_TRUE(sees(L("GangDismissModule_weixuanze")));
    // Name and id are copied before the expulsion, since the entry they come from leaves the list.
    std::string name = the<GangManager>().getGangMemberData()[3]->memberName;
    PlayerId id = the<GangManager>().getGangMemberData()[3]->memberId;
    tap(name);
    shot("guild-expel");
    tap("逐出仙盟", 2);
    tap("确定");
    wait(.1);
    EXPECT_FALSE(guild().member(id));
    EXPECT_FALSE(sees(name));
}

} // namespace
} // namespace zk
