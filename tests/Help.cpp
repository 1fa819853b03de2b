#include "core/Language.h"
#include "engine/RichText.h"
#include "loaddata/CopyHall.h"
#include "module/common/Window.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class Help : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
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
    EXPECT_EQ(frame.height, find("进入准备场景后")->height() + 120);
    tapAt({20, 20});
    EXPECT_FALSE(isOpen("CopyRule"));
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
    data.linkFunc = {owner.get(), [&](const std::string& link) { followed = link; }};
    open(data);
    tap("前往商城");
    EXPECT_EQ(followed, "shop");
}

} // namespace
} // namespace zk
