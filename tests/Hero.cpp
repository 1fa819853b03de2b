/*
 * Walks the hero through his portrait, his menu, his bag and the notices that come by themselves.
 * The fixture enters the main screen and clears away what has popped up there, so each test starts
 * with a free view. Two helpers measure the scene as it is drawn: inSight collects the visible
 * nodes of a type and placeOf tells where they lie, which together show whether a notice covers a
 * button.
 */
#include "engine/Button.h"
#include "loaddata/Bag.h"
#include "loaddata/Role.h"
#include "module/common/window/SideNotice.h"
#include "module/modules/MainModule/MainTopIconModule.h"
#include "practice/PracticeServer.h"
#include "protocol/Growth.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/item/BagManager.h"
#include "state/item/ElevateTipsManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// The hero with all that he owns, as his player meets him.
class HeroWalk : public PlayerTest {
protected:
    HeroWalk() {
        startsWith({"Bag", "Forge", "ItemGifts", "Player", "Elixirs"});
        enterMainScreen();
        // Whatever notices came with the entrance would catch the taps meant for what lies below,
        // and the tips still queued are dropped as well.
        for (std::string_view notice : {"ItemHint", "ItemQuickUse", "ItemVanishTips", "ItemRareTips"}) close(notice);
        the<ElevateTipsManager>().clear();
    }
    // The middle of a bag cell, counted from 1, in rows of five and pages of 25. Position 7 is the
    // second of the second row: 84 + 62 = 146 to the right of the centre and 182 - 84 = 98 above
    // it. Position 26 falls on the same place as 1, one page on.
    static Point cell(int pos) {
        return the<Scene>().centre() + Point{float((pos - 1) % 5) * 84 + 62, 182 - float((pos - 1) / 5 % 5) * 84};
    }
    // Goes through the tree from the top and gives up a whole branch at the first hidden node, so
    // a visible child of a hidden parent isn't counted. The pointers are valid as long as the
    // nodes stay in the tree.
    template <class T> static std::vector<T*> inSight(Node* in = the<Scene>().root()) {
        std::vector<T*> found;
        if (!in->visible()) return found;
        if (auto* one = dynamic_cast<T*>(in)) found.push_back(one);
        for (const Ref<Node>& child : in->children())
            for (T* inside : inSight<T>(child.get())) found.push_back(inside);
        return found;
    }
    // Carries two opposite corners to the screen and puts them in order, so a mirrored node still
    // gets a positive width and height.
    static Rect placeOf(Node* node) {
        Rect box = node->contentBox();
        Point low = node->toScreen({box.x, box.y}), high = node->toScreen({box.right(), box.top()});
        return {std::min(low.x, high.x), std::min(low.y, high.y), std::abs(high.x - low.x), std::abs(high.y - low.y)};
    }
};

TEST_F(HeroWalk, HisPortraitAndHisMenuOpenHim) {
    tapAt({50, the<Scene>().size().height - 50});
    EXPECT_TRUE(isOpen(RoleData::key));
    close(RoleData::key);
    // The menu is found as the last child of the icons' root, so it depends on the order in which
    // they were added.
    tap(module<MainTopIconModule>("MainTopIcon").getRoot()->children().back().get());
    wait(.6);
    tap("背包");
    wait(.6);
    EXPECT_TRUE(sees("整理"));
}

TEST_F(HeroWalk, EachOfHisThingsTellsWhatItIs) {
    open(RoleData{.openPage = GameDef::ROLE_PAGE_BAG});
    wait(.6);
    int page = 1;
    // Runs over a copy, so that a change in the bag during the long waits can't upset the loop.
    for (const auto& [pos, item] : ItemMap(the<BagManager>().getBagItems())) {
        // Leafs forward until the page of this item is reached: position 26 gives (26 - 1) / 25 +
        // 1 = 2. It can't go back, so the positions have to come in rising order.
        for (; page < (pos - 1) / 25 + 1; ++page) {
            drag(cell(5), cell(1));
            wait(.6);
        }
        const ItemConfig* cfg = the<BagManager>().getCfg(item->getItemId());
        ASSERT_TRUE(cfg) << item->getItemId();
        tapAt(cell(pos));
        wait(.8);
        // Six bytes are the first two Chinese characters in UTF-8.
        std::string name = cfg->name.substr(0, 6); // runes leave out what they are
        EXPECT_TRUE(sees(name) || sees("尚未开放")) << cfg->name;
        tapAt({4, 4});
        wait(.1);
    }
}

TEST_F(HeroWalk, SomethingRareIsToldWhenTheFightIsOver) {
    constexpr ItemId Fox = 0x20700001;
    constexpr int Fight = 105053;
    server().player()->takeItem(Fox, 1);
    the<CopySceneManager>().checkAndEnterScene({.worldId = Fight});
    wait(4);
    // Shows that the fight has really begun; otherwise the silence checked below would prove
    // nothing.
    ASSERT_FALSE(the<CopyManager>().canJoinTeamCopy());
    server().player()->addItem(Fox, 1);
    wait(3);
    EXPECT_FALSE(isOpen("ItemRareTips"));
    shot("hero-fight");
    the<CopyManager>().leave();
    for (int i = 0; i < 60 && !isOpen("ItemRareTips"); ++i) wait(1); // other notices come before it
    EXPECT_TRUE(the<CopyManager>().canJoinTeamCopy());
    EXPECT_TRUE(isOpen("ItemRareTips"));
}

// Whatever comes by itself while he fights.
TEST_F(HeroWalk, NoticesCoverNoButton) {
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, 90}}});
    Ref<ItemData> sword = the<BagManager>().getBagDataByPos(1);
    for (Size shape : {Size{1280, 720}, {1280, 960}, {1600, 720}}) {
        // Closed before the change of size and opened after it, so the main screen is laid out for
        // the new shape.
        close("Main");
        resize(shape);
        open("Main");
        wait(.5);
        close("Herald"); // what comes at later levels can wait
        // Gathered before a notice is open, so that its own buttons aren't among them. Places and
        // texts are copied, and no button is held.
        std::vector<std::pair<Rect, std::string>> buttons;
        for (Button* button : inSight<Button>()) buttons.push_back({placeOf(button), button->shownText()});
        for (const auto& [notice, data] :
             std::map<std::string_view, Data>{{ItemHintData::key, Data(ItemHintData{.itemData = sword})},
                                              {ItemQuickUseData::key, Data(ItemQuickUseData{.itemData = sword})},
                                              {TipsHintData::key, Data(TipsHintData())},
                                              {WisdomRightTipsData::key, Data(WisdomRightTipsData())}}) {
            open(notice, data);
            wait(.6);
            auto marks = inSight<SideNotice>();
            ASSERT_EQ(marks.size(), 1u) << notice;
            // The mark sits inside the notice, so its parent gives the whole area that could cover
            // something.
            Rect panel = placeOf(marks[0]->parent());
            for (const auto& [place, text] : buttons)
                EXPECT_FALSE(panel.intersects(place)) << notice << " covers " << text << " at " << place.x << ", "
                                                      << place.y << " on " << shape.width << " x " << shape.height;
            // While the chat is open the notice must be out of sight, and it comes back by itself
            // when the chat closes.
            open("Chat");
            EXPECT_TRUE(inSight<SideNotice>().empty()) << "it covers what is said";
            close("Chat");
            EXPECT_EQ(inSight<SideNotice>().size(), 1u);
            close(notice);
        }
    }
}

} // namespace
} // namespace zk
