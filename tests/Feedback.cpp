/*
 * Tests the form that sends a player's words to the service centre: the fields of the query, its
 * signature, and what stays in the form. A local Listener stands in for the centre. The fixture
 * points the configured address at it, fill() writes as a player would, and send() returns the
 * query for comparison.
 */
#include "core/Tables.h"
#include "device/Platform.h"
#include "engine/EditBox.h"
#include "loaddata/Setting.h"
#include "state/LoginManager.h"
#include "state/player/RoleManager.h"
#include "support/Listener.h"
#include "support/PlayerTest.h"
#include "tables/Launcher.h"

namespace zk {
namespace {

class Feedback : public PlayerTest {
protected:
    Feedback() {
        enterGame();
        auto& cfg = requireRecord<LauncherConfig>();
        cfg.urls["center"] = centre.url();
        cfg.feedbackKey = "c2lnbmVkIGJ5IHRoZSBnYW1l";
    }
    // Text is added to what the box holds and doesn't replace it. A missing box ends only this
    // helper, but marks the test as failed.
    void fill(std::string_view box, std::string_view text) {
        auto* edit = dynamic_cast<EditBox*>(findNamed(box));
        ASSERT_TRUE(edit) << box;
        edit->focus();
        edit->insertText(text);
        edit->confirm();
    }
    // Sends the form; gives the query that reaches the service centre.
    std::string send() {
        // The tap comes first, since the listener can answer only a request under way. From "GET
        // /service/playerFeedBack?a=1 HTTP/1.0" the result would be "a=1".
        tap("发送");
        std::string answer = "HTTP/1.0 200 OK\r\n\r\n";
        std::string asked = centre.answerAndClose(Bytes(answer.begin(), answer.end()), true);
        EXPECT_TRUE(asked.starts_with("GET /service/playerFeedBack?")) << asked;
        std::size_t from = asked.find('?') + 1;
        return asked.substr(from, asked.find(' ', from) - from);
    }
    Listener centre;
};

TEST_F(Feedback, SignsWhatItSends) {
    const PlayerRecord& human = *the<RoleManager>().getHumanData();
    std::string account = the<LoginManager>().getAccount(), level = std::to_string(human.getLevel()),
                player = human.getPlayerId(), server = std::to_string(the<LoginManager>().getCurServerId());
    // The values are joined without their names and without escapes, the key follows them, and the
    // md5 of it all closes the query.
    auto signedWith = [](const std::string& values) {
        return "&sign=" + Platform::md5(values + "c2lnbmVkIGJ5IHRoZSBnYW1l");
    };

    open(ContactGMData{.index = 2});
    tap("发送");
    EXPECT_TRUE(sees("主题和内容不能为空"));
    // Fourteen characters are typed, and the signature below holds the first twelve. The content
    // loses its outer blanks in the same way.
    fill("contactgm_neirongzhuti", "一二三四五六七八九十甲乙丙丁");
    fill("contactgm_neirong", " a&b=c 100% ");
    fill("contactgm_neirong", "");
    EXPECT_TRUE(sees("a&b=c 100%")) << "typing nothing changes nothing";
    shot("feedback");
    std::string query = send();
    EXPECT_FALSE(the<ModuleManager>().isOpen("ContactGM"));
    wait(1);
    EXPECT_TRUE(sees("感谢您的反馈"));
    EXPECT_NE(query.find("&content=a%26b%3Dc%20100%25&level=" + level + "&player_id=" + player + "&role_name="),
              std::string::npos)
        << query;
    EXPECT_NE(query.find("&type=2&"), std::string::npos);
    EXPECT_TRUE(query.ends_with(signedWith(account + "a&b=c 100%" + level + player + human.getRoleName() + server +
                                           "1" + "一二三四五六七八九十甲乙" + "2")))
        << query;

    open(ContactGMData{});
    // Only the digits remain. Title and content aren't typed again, yet they are signed again: the
    // form still holds them after a successful sending.
    fill("contactgm_lianxiqq", "12x34");
    query = send();
    EXPECT_EQ(query.find("type="), std::string::npos) << "none is chosen any more";
    EXPECT_NE(query.find("&qq=1234&role_name="), std::string::npos);
    EXPECT_TRUE(query.ends_with(signedWith(account + "a&b=c 100%" + level + player + "1234" + human.getRoleName() +
                                           server + "1" + "一二三四五六七八九十甲乙")));
}

TEST_F(Feedback, WhatDoesNotArriveIsToldAndStaysWritten) {
    requireRecord<LauncherConfig>().urls["center"] = "http://127.0.0.1:1/";
    open(ContactGMData{});
    fill("contactgm_neirongzhuti", "副本");
    fill("contactgm_neirong", "卡住了");
    tap("发送");
    // Frames are drawn inside the condition, for without them the failure would never reach the
    // screen.
    EXPECT_TRUE(comesTrue([&] {
        frame();
        return sees("反馈未能送达");
    }));
    open(ContactGMData{});
    EXPECT_TRUE(sees("副本") && sees("卡住了"));
    fill("contactgm_neirong", "，进不去");
    EXPECT_TRUE(sees("卡住了，进不去")) << "he goes on with it";
}

TEST_F(Feedback, OneKindAtMost) {
    open(ContactGMData{});
    // The second kind takes the place of the first, and tapping it again doesn't take it back.
    tap("建议");
    tap("问题");
    tap("问题");
    fill("contactgm_neirongzhuti", "x");
    fill("contactgm_neirong", "y");
    EXPECT_NE(send().find("&type=2&"), std::string::npos);
}

} // namespace
} // namespace zk
