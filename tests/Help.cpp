/*
 * Opens the windows that explain rules and give help, and checks their size, their links, their
 * scrolling and their leafing. Each test hands its texts over in a data struct, acts by taps and
 * drags, and then asks what is seen or open. A tap near the corner of the screen, beside the
 * window, is what closes them.
 */
#include "core/Language.h"
#include "engine/RichText.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Main.h"
#include "module/common/window/Window.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class Help : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    // Climbs from the title to the nearest window around it. The size is empty if the title isn't
    // shown or no window holds it.
    Size frameAround(std::string_view title) {
        for (Node* node = find(title); node; node = node->parent())
            if (auto* window = dynamic_cast<Window*>(node)) return window->winSize();
        return {};
    }
};

TEST_F(Help, RulesAreShownInAWindowAsHighAsTheyAreLong) {
    open(CopyRuleData{.title = getLang("copyRulePVPTitle"), .rule = getLang("copyRulePVPRule")});
    shot("rule-popup");
    Size frame = frameAround("仙界斗法规则");
    EXPECT_EQ(frame.width, 555);
    // The height follows the text, with 120 added for the rest of the window.
    EXPECT_EQ(frame.height, find("进入准备场景后")->height() + 120);
    tapAt({20, 20});
    EXPECT_FALSE(isOpen("CopyRule"));
    // A text width of 600 gives a frame of 655, so 55 are added at the sides.
    open(CopyRuleData{.title = "规则", .rule = "一行", .ruleWidth = 600});
    EXPECT_EQ(frameAround("规则").width, 655);
    EXPECT_LT(frameAround("规则").height, frame.height);
}

TEST_F(Help, LinksInRulesWorkOnlyForWhoHearsThem) {
    std::string followed;
    Ref<Node> owner = new Node;
    CopyRuleData data{.title = "规则", .rule = "<line:shop>前往商城"};
    open(data);
    tap("前往商城");
    EXPECT_TRUE(isOpen("CopyRule"));
    close("CopyRule");
    // The owner node and the string are both locals that outlive the window's use of the callback.
    data.linkFunc = {owner.get(), [&](const std::string& link) { followed = link; }};
    open(data);
    tap("前往商城");
    EXPECT_EQ(followed, "shop");
}

TEST_F(Help, TextsScrollAndTheirLinksLeadAway) {
    standIn({"Vip"});
    // Twenty long texts don't fit the window, so the last one is out of view until it is scrolled
    // to.
    std::vector<std::string> texts(20, getLang("copyRuleBattleRule"));
    texts.front() = "去<line:1001>前往充值";
    texts.back() = "最后一条";
    open(HelpInfoData{.infoList = texts});
    shot("help-info");
    EXPECT_FALSE(sees("最后一条"));
    Node* link = find("前往充值");
    // Aims 60 units into the text, because its first character stands before the link and isn't
    // part of it.
    tapAt(link->toScreen({60, link->height() / 2}));
    EXPECT_TRUE(isOpen("Vip"));
    EXPECT_TRUE(isOpen("HelpInfo"));
    close("Vip");
    // Thirty drags of 200 units upwards move the list towards its end; the second after them lets
    // it come to rest.
    for (int i = 0; i < 30; ++i) drag({640, 250}, {640, 450}, .05);
    wait(1);
    EXPECT_TRUE(sees("最后一条"));
    tapAt({20, 20});
    EXPECT_FALSE(isOpen("HelpInfo"));
}

TEST_F(Help, EntriesAreLeafedThrough) {
    // The index counts from 1, so 2 opens the second entry.
    open(HelpListData{.list = {{"其一", "一"}, {"其二", "二"}, {"其三", "三"}}, .index = 2});
    shot("help-list");
    EXPECT_TRUE(sees("其二"));
    Point middle = the<Scene>().centre();
    tapAt({middle.x + 292, middle.y});
    EXPECT_TRUE(sees("其三"));
    tapAt({middle.x + 292, middle.y}); // no arrow there any more
    EXPECT_TRUE(sees("其三"));
    tapAt({middle.x - 292, middle.y});
    tapAt({middle.x - 292, middle.y});
    EXPECT_TRUE(sees("其一"));
    tapAt({20, 20});
    EXPECT_FALSE(isOpen("HelpList"));
}

} // namespace
} // namespace zk
