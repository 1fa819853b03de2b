/*
 * Runs the interface helpers on a page node in the frame layer and checks what they leave behind:
 * texts, child counts, callbacks that were called and requests that were sent. Where a helper has
 * to open a module, the module's row is rewritten to create a probe window, which keeps the data
 * it was loaded with in static fields. Callbacks are bound to the page and write into local
 * variables of the test. The page is removed before the base fixture is torn down.
 */
#include "core/Tables.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "events/World.h"
#include "loaddata/Bag.h"
#include "module/LayerManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/common/NpcTips.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/choice/TabBar.h"
#include "module/common/window/LinkGotoPanel.h"
#include "module/manager/ItemUse.h"
#include "module/manager/LinkManager.h"
#include "module/manager/RenderTextureManager.h"
#include "module/manager/WorldTipManager.h"
#include "module/modules/CopyModule/ui/CopyFlyingStar.h"
#include "module/modules/RechargeModule/GiftBase.h"
#include "module/util/UIUtil.h"
#include "protocol/Hangup.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "support/PlayerTest.h"
#include "tables/ItemUse.h"
#include "tables/Main.h"
#include "tables/Module.h"

using namespace zk;

namespace {

class HelperProbe : public GiftBase {
public:
    // Keeps a copy of the data after the base has loaded it, so a test can check what a link or an
    // item passed to its window.
    void doLoad(const Data& data) override {
        GiftBase::doLoad(data);
        opened = data;
    }
    // Static because the module manager creates the window and the test holds no pointer to it.
    // The value outlives a test, so TearDown clears it.
    static inline Data opened;
    // TearDown leaves this count alone; the test that reads it sets it to 0 first.
    static inline int paid = 0;

protected:
    // The base sets up the window first, then getBtn gets the words by which the gift test finds
    // and taps it.
    void initWindow() override {
        GiftBase::initWindow();
        getBtn->text("充点小钱");
    }
    void onGetHandler() override { ++paid; }
};
// Registers the factory for the class path that module() writes into its rows. If the two paths
// stop matching, the redirected modules no longer create the probe.
const ClassEntry probeEntry("zelk/tests/HelperProbe.cpp", []() -> Object* { return new HelperProbe; });

class NodeHelpers : public PlayerTest {
protected:
    // The page sits at the centre of the scene, so positions of its children count from there,
    // while tapAt takes screen positions.
    NodeHelpers() : page(the<LayerManager>().getLayer(LAYER::FRAME_LAYER)->add<Node>()->pos(the<Scene>().centre())) {}
    void TearDown() override {
        page->remove();
        page = nullptr;
        HelperProbe::opened = {};
        PlayerTest::TearDown();
    }
    // Points a module key at the probe window. Call it before the module is opened.
    void module(std::string_view key) {
        ModuleCfg& row = require<ModuleCfg>().add({0, std::string(key)});
        // Blanks the row first, so that nothing but the two fields set below differs from the
        // defaults.
        row = {};
        row.classPath = ".tests.HelperProbe";
        row.onLayer = 12;
    }
    // The callback holds a reference to the counter, so the counter must live as long as the
    // callback can still be called.
    Callback<void()> count(int& calls) {
        return {page.get(), [&calls] { ++calls; }};
    }
    Ref<Node> page;
};

} // namespace

TEST_F(NodeHelpers, NumbersInPictures) {
    Node* node = page->add<Node>();
    // An old child that numToPic has to clear away: afterwards "+120" is the one text left. The
    // last argument of that call asks for the plus sign.
    node->add<Label>("旧");
    GameUtil::numToPic(node, 120.0, NumCol::ZHANLI, 0, true);
    EXPECT_EQ(texts(), std::vector<std::string>{"+120"});
    float width = node->width();
    EXPECT_GT(width, 0);
    GameUtil::numToPic(node, "1.2w", NumCol::PUTONG);
    EXPECT_EQ(texts(), std::vector<std::string>{"1.2w"});
    // The first number is minus half the height (340 / 2 = 170), the second half the width (800 /
    // 2 = 400).
    EXPECT_EQ(GameUtil::getFullScreeCenterPosList({800, 340}), (std::vector<float>{-170, 400}));
}

TEST_F(NodeHelpers, RewardCellsAreReused) {
    std::vector<Ref<ItemCell>> cells;
    GameUtil::updateItemList(page.get(), cells, {{0x20010001, 1, 1}, {0x20030001, 2, 1}, {0x200C0305, 1, 1}}, .5f);
    // Holding the first cell allows the check below that the shorter list keeps this very object
    // instead of making a new one.
    Ref<ItemCell> first = cells[0];
    EXPECT_FLOAT_EQ(cells[2]->x(), 87);
    GameUtil::setItemCellShowStar(first.get(), 3);
    EXPECT_EQ(first->getItemData()->growthCount, 3);
    // Going from three items to one drops two cells and gives the first one another item, which
    // must also clear the 3 stars set above.
    GameUtil::updateItemList(page.get(), cells, {{0x200C0305, 1, 1}});
    EXPECT_EQ(cells, std::vector{first});
    EXPECT_EQ(first->getItemData()->growthCount, 0) << "another item takes the stars away";
    EXPECT_EQ(page->children().size(), 1u);
}

TEST_F(NodeHelpers, WindowsCloseByWhatLiesBesideThem) {
    struct {
        bool popup;
        int closed;
    } cases[] = {{true, 1}, {false, 0}};
    for (auto& [popup, closed] : cases) {
        int below = 0, calls = 0;
        // Added before the window, so it lies beneath it and counts the taps that get through.
        // None may, whether or not the window closes.
        page->add<Node>()->size(1280, 720)->anchor(.5f, .5f)->onTap({page.get(), [&below] { ++below; }});
        NodeUtil::BgOptions options{.size = {600, 400}, .title = "标题", .closeFunc = count(calls)};
        popup ? NodeUtil::newBgLevel2(page.get(), options) : NodeUtil::newBgLevel1(page.get(), options);
        // This point is inside the 600 by 400 window in the middle of the screen; {30, 30} further
        // down is outside it.
        tapAt({640, 300});
        EXPECT_EQ(calls, 0) << "on the window";
        tapAt({30, 30});
        EXPECT_EQ(calls, closed);
        EXPECT_EQ(below, 0);
        // Clears the page so that the window of this round can't catch the taps of the next.
        page->removeChildren();
    }
}

TEST_F(NodeHelpers, TabsAskBeforeTheyAreMarked) {
    auto* tabs = page->add<TabBar>();
    std::vector<std::string> asked;
    // The handler is asked before a tab is marked, and its answer decides: false for "b" leaves
    // the mark where it was.
    tabs->onSelect({page.get(), [&asked](const std::string& name, int position) {
                        asked.push_back(name + std::to_string(position));
                        return name != "b";
                    }});
    tabs->loadTabs({{"a", {}, {"word/jineng_zi_jineng.png", "word/jineng_zi_jineng.png"}},
                    {"b", {}, {"word/jishou_zi_jishou.png", "word/jishou_zi_jishou.png"}},
                    {"c", {}, {}}},
                   "a");
    // The tab chosen while loading is marked without asking.
    EXPECT_TRUE(asked.empty());
    frame();
    // The second tab: the handler gets "b" with position 2, refuses, and "a" stays marked.
    tap("寄售");
    EXPECT_EQ(tabs->getSelected(), "a");
    tabs->setSelected("c");
    // Choosing the marked tab again still asks, hence "c3" twice. An unknown name is asked about
    // with position 0 and changes nothing, even though the handler agrees.
    tabs->setSelected("c");
    tabs->setSelected("unknown");
    EXPECT_EQ(tabs->getSelected(), "c");
    EXPECT_EQ(asked, (std::vector<std::string>{"b2", "c3", "c3", "unknown0"}));
    tabs->setRedPointFun("b", true);
    EXPECT_TRUE(findNamed(UIUtil::RedDotName));
    // A tab can be addressed by name or by its position counted from 1, so 2 is "b" again.
    tabs->setRedPointFun(2, false);
    EXPECT_FALSE(findNamed(UIUtil::RedDotName));
}

TEST_F(NodeHelpers, CountsStayWithinTheirEnds) {
    // Wide numbers, because the first maximum of 10000000000 doesn't fit into 32 bits.
    std::vector<std::int64_t> told;
    auto* bar = page->add<SetNumbBar>(
        SetNumbOptions{.maxCount = 10000000000, .initCount = 3, .var = 2, .keybord = true},
        Callback<void(std::int64_t)>{page.get(), [&told](std::int64_t count) { told.push_back(count); }});
    frame();
    Point plus = bar->toScreen({88, 0}), minus = bar->toScreen({-88, 0});
    tapAt(plus);
    tapAt(minus);
    tapAt(minus);
    // Steps of 2 from 3 give 5, 3 and 1. This fourth tap would go below 1, so the count stays and
    // no notice is sent.
    tapAt(minus);
    EXPECT_EQ(told, (std::vector<std::int64_t>{5, 3, 1}));
    press(plus);
    // From 1, more than seven steps of 2 are needed to pass 15, which a single tap can't do.
    wait(1);
    release(plus);
    EXPECT_GT(bar->count(), 15) << "goes on while it is held";
    std::int64_t reached = bar->count();
    wait(.5);
    EXPECT_EQ(bar->count(), reached);
    told.clear();
    // One above the maximum, so it is cut to 10000000000. The three calls together give two
    // notices, since 20 is told once.
    bar->setCurCount(10000000001);
    bar->setMaxCount(20);
    bar->setCurCount(20);
    EXPECT_EQ(told, (std::vector<std::int64_t>{10000000000, 20}));
    tapAt(bar->toScreen({0, 0}));
    ASSERT_TRUE(the<ModuleManager>().isOpen("Keyboard"));
    tap("9");
    EXPECT_EQ(bar->count(), 9) << "what is typed replaces what stood there";
    // The second digit is appended, 9 becoming 99, and the result is cut to the maximum of 20.
    tap("9");
    EXPECT_EQ(bar->count(), 20) << "99 is too much";
    close("Keyboard");
    bar->setCurCount(1);
    tapAt(bar->toScreen({0, 0}));
    // A newly opened keyboard starts afresh: 1 becomes 5, not 15.
    tap("5");
    EXPECT_EQ(bar->count(), 5) << "each time";
    close("Keyboard");
}

TEST_F(NodeHelpers, LinksLeadToScreensPlacesAndEvents) {
    module("Gift");
    // Adds a link whose text ends in its number, so that link 3 can later be tapped as "去处3".
    auto link = [](int id, const char* func, LinkConfig::Params params) {
        require<LinkConfig>().add({id, ""}) = {
            .textTable = {{"去处" + std::to_string(id)}}, .func = func, .params = std::move(params)};
    };
    link(1, "OpenModule", {.module = "Gift", .data = {{"goodsKey", "5"}, {"type", "1"}}});
    link(2, "FindWay", {.sceneId = 1001, .toObjId = "npc"});
    link(3, "Event", {.name = "test_event"});
    auto& links = the<LinkManager>();
    links.gotoLink(0);
    // Text that merely begins with a number must not be taken for link 1, which would open "Gift".
    // Link 0 and the unknown 99 open nothing either.
    links.gotoLink("1x");
    links.gotoLink(99);
    EXPECT_FALSE(the<ModuleManager>().isOpen("Gift"));
    // The data is merged by key: goodsKey 5 comes from the link, while type 2 replaces the link's
    // 1.
    links.gotoLink("1", {{"type", "2"}});
    EXPECT_EQ(HelperProbe::opened.as<LoadFields>(), (LoadFields{{"goodsKey", "5"}, {"type", "2"}}))
        << "what is given lies over the link's own";

    int world = 0, heard = 0;
    the<EventManager>().addEventListener<FindWayEvent>(EventName::MAP_FIND_WAY_TO_OBJ, page.get(),
                                                       [&world](const FindWayEvent& way) { world = way.worldId; });
    the<EventManager>().addEventListener("test_event", page.get(), [&heard] { ++heard; });
    links.gotoLink(2);
    EXPECT_EQ(world, 1001);
    close("Gift");

    // A function with a level limit of 300, above the player's level, holds link 3 back: its name
    // is shown and the event isn't sent.
    require<FuncConfig>().add({5000, ""}) = {.name = "灵宠", .limit = 300};
    links.gotoLink(3, {}, 5000);
    wait(1.5); // after the words about the links that lead nowhere
    EXPECT_TRUE(sees("灵宠"));
    EXPECT_EQ(heard, 0);

    int closed = 0;
    // No row is added for 98. Tapping the entry of link 3 follows the link and calls the close
    // function once.
    page->add<LinkGotoPanel>(std::vector{98, 3}, count(closed));
    frame();
    tap("去处3");
    EXPECT_EQ(heard, 1);
    EXPECT_EQ(closed, 1);
    // The listeners refer to local variables, so they have to go before the test returns.
    the<EventManager>().removeAll(page.get());
}

TEST_F(NodeHelpers, ItemsAreUsedByTheirKind) {
    enterGame();
    // Redirects the four windows to the probe, so that the test depends on which module opens and
    // with what data, not on the real windows.
    for (std::string_view key :
         {SelectableGiftData::key, NameChangeData::key, PropTakeGoldItemData::key, PropGoldRichargeTipsData::key})
        module(key);
    require<GiftSelectConfig>().add({0x20040002, ""});
    require<ItemUseConfig>().add({0x20040001, ""}) = {.module = "PropTakeGoldItem", .effectId = 7, .price = {107, 20}};
    require<ItemUseConfig>().add({0x20040003, ""}) = {.module = "PropGoldRichargeTips"};
    require<LinkConfig>().add({5, ""}) = {.func = "OpenModule", .params = {.module = "NameChange"}};
    // Serves 0x200C0103 below, for which no row is added here: the use row leads to link 5, and
    // the link opens "NameChange".
    require<ItemUseConfig>().add({0x200C0000, ""}) = {.link = 5};
    require<ItemConfig>().add({GameDef::NAME_CHANGE_ROLE, ""}).name = "改名卡";
    require<ItemConfig>().add({0x20030009, ""}) = {.name = "天石", .useLevel = 9000};
    struct {
        ItemId item;
        std::string_view opens;
    } cases[] = {{0x20040002, "SelectableGift"},
                 {0x20040001, "PropTakeGoldItem"},
                 {0x20040003, "PropGoldRichargeTips"},
                 {GameDef::NAME_CHANGE_ROLE, "NameChange"},
                 {0x200C0103, "NameChange"},
                 {0x20010001, ""},
                 {0x20030009, ""}};
    int pos = 100;
    for (auto& [item, opens] : cases) {
        // Each case gets its own position from 101 on, with 5 pieces of which 2 are to be used.
        the<BagManager>().updateItemData({.itemId = item, .bagType = GameDef::BAGTYPE_BAG, .pos = ++pos, .count = 5});
        GameUtil::checkAndUseItem(pos, 2);
        if (!opens.empty()) {
            EXPECT_TRUE(the<ModuleManager>().isOpen(opens)) << opens;
            if (opens == "PropTakeGoldItem") {
                // The amount asked for is passed on to the window.
                EXPECT_EQ(HelperProbe::opened.as<PropTakeGoldItemData>().buyNum, 2);
            }
            close(opens);
        }
    }
    EXPECT_EQ(sent<CGUseItemReq>(), 1) << "of the potion, not of what asks for a higher level";
    EXPECT_EQ(last<CGUseItemReq>().count, 2);
    // Nothing lies at position 999, so no request goes out.
    GameUtil::checkAndUseItem(999);
    EXPECT_EQ(sent<CGUseItemReq>(), 1);

    GCOffLineDataNotify much;
    // With this much offline time, using the card first asks for a confirmation; the request
    // follows when it is given.
    much.intParam.offLineTime = 54001;
    push(much);
    GameUtil::useGuajika(101, 1);
    EXPECT_EQ(sent<CGUseItemReq>(), 1);
    tap("确定");
    EXPECT_EQ(sent<CGUseItemReq>(), 2);
}

TEST_F(NodeHelpers, PicturesAreDrawnOnceForAKey) {
    int made = 0;
    std::vector<Ref<Picture>> got;
    auto ask = [&](std::string_view key) {
        the<RenderTextureManager>().addToRender(
            key, {120, 40}, {page.get(), [&made]() -> Ref<Node> { return ++made, new Label("一行字"); }},
            {page.get(), [&got](const std::string&, const Ref<Picture>& picture) { got.push_back(picture); }});
    };
    // Three requests for two keys: the second "a" shares the first one's picture, so two nodes are
    // built but three callbacks are called.
    ask("a");
    ask("a");
    ask("b");
    // Time alone delivers nothing, because the pictures depend on frames being drawn, as in the
    // loop below.
    wait(.1);
    EXPECT_TRUE(got.empty()) << "no frame has been drawn";
    for (int i = 0; i < 2; ++i) {
        frame();
        shot("helpers-pictures");
    }
    frame();
    // Stops the test here if a picture is missing, because the lines below index into the list.
    ASSERT_EQ(got.size(), 3u);
    EXPECT_EQ(made, 2);
    EXPECT_EQ(got[0], got[1]);
    EXPECT_EQ(the<RenderTextureManager>().getTexture("b"), got[2]);
    the<RenderTextureManager>().removeTexture("b");
    EXPECT_FALSE(the<RenderTextureManager>().getTexture("b"));
}

TEST_F(NodeHelpers, EffectsEndByThemselves) {
    int done = 0;
    NodeUtil::newSectorCDEffect(page.get(), {.cdTime = 1, .progress = 50, .done = count(done)});
    // Of 30 pieces ten are shown as icons; with the cooldown added before them that makes 11
    // children.
    UIUtil::showEffectTo({{.itemId = 0x20010001, .count = 30}}, page.get(), {500, 0}, {0, 0});
    EXPECT_EQ(page->children().size(), 11u) << "ten icons at most";
    // The effect hands its node over in an event instead of adding it itself. Putting it on the
    // page lets the text be found.
    the<EventManager>().addEventListener<ObjDisplayEvent>(
        EventName::MAP_ADD_OBJ_DISPLAY, page.get(),
        [this](const ObjDisplayEvent& event) { page->addChild(event.node.get()); });
    the<WorldTipManager>().showEXPEffect("hero", 500);
    EXPECT_TRUE(sees("e+500"));
    the<EventManager>().removeAll(page.get());
    auto* star = page->add<CopyFlyingStar>(
        FlyingStarOptions{.starPos = {900, 0}, .pausePos = {0, 0}, .endPos = {-400, 0}, .text = "还剩"});
    star->flyIn();
    // After .9 seconds the cooldown of 1 second still runs; after 1.8 it has ended. By then the
    // icons and the "e+500" node are gone too, leaving the star alone on the page.
    wait(.9);
    EXPECT_EQ(done, 0);
    wait(.9);
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(star->isFlying());
    EXPECT_FLOAT_EQ(star->x(), -400);
    EXPECT_EQ(page->children().size(), 1u);
}

TEST_F(NodeHelpers, DelayedCallsReplaceOneAnother) {
    struct Owner : Disposable {};
    Ref<Owner> owner = new Owner;
    int first = 0, second = 0, third = 0;
    GameUtil::dealDelayHandler(owner.get(), count(first));
    // Same owner, so this call takes the place of the one still waiting, and the first is never
    // made.
    GameUtil::dealDelayHandler(owner.get(), count(second));
    wait(.2);
    EXPECT_EQ(first, 0);
    EXPECT_EQ(second, 1);
    GameUtil::dealDelayHandler(owner.get(), count(third));
    // Without a callback the call cancels what is waiting for the owner.
    GameUtil::dealDelayHandler(owner.get());
    wait(.2);
    EXPECT_EQ(third, 0);
}

TEST_F(NodeHelpers, GiftWindowPaysAndCloses) {
    module("Gift");
    HelperProbe::paid = 0;
    open("Gift");
    wait(.5);
    shot("gift-base");
    tap("充点小钱");
    EXPECT_EQ(HelperProbe::paid, 1);
    // A tap beside the window closes it.
    tapAt({20, 20});
    EXPECT_FALSE(the<ModuleManager>().isOpen("Gift"));
}
