/*
 * Puts the shared widgets on an empty stage one by one, taps, drags and waits, and compares what
 * the callbacks told and which texts are visible. The callbacks are bound to the test's owner and
 * write into local variables by reference. Cells for items and skills need enterGame() first,
 * because they depend on tables and on the player's data; the simpler widgets do without.
 * Cooldowns, red dots and modules go through managers shared by the whole client, so those tests
 * also check what is left there afterwards.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Combat.h"
#include "events/World.h"
#include "loaddata/Common.h"
#include "module/LayerManager.h"
#include "module/common/GuideNodes.h"
#include "module/common/choice/UIComboBox.h"
#include "module/common/choice/UIDownListBox.h"
#include "module/common/choice/UIDrag.h"
#include "module/common/fight/SkillCell.h"
#include "module/common/item/IconCell.h"
#include "module/common/item/ItemCell.h"
#include "module/common/tree/UITree.h"
#include "module/common/window/BgPage.h"
#include "module/common/window/FullScreenModule.h"
#include "module/common/window/PopWindow.h"
#include "module/common/window/Window.h"
#include "module/manager/CDEffectManager.h"
#include "module/manager/RedWidgetManager.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "support/SheetTest.h"
#include "tables/Main.h"
#include "tables/Module.h"

namespace zk {
namespace {

// The smallest full screen module with a column of buttons. It opens with 7 chosen and its red dot
// lit, and moves the choice itself when a button is tapped.
struct Hall : FullScreenModule {
    void doLoad(const Data& loadData) override {
        FullScreenModule::doLoad(loadData);
        createListBtn({{.tag = 7, .text = "神兵", .checkRed = [] { return true; }}, {.tag = 8, .text = "法宝"}});
        updateSelectBtn(7);
    }
    void onSelected(int tag) override {
        // Appends the tag as a digit, so the number keeps the order of the taps: 8, then 7 gives
        // 87.
        chosen = chosen * 10 + tag;
        updateSelectBtn(tag);
    }
    // Static, because opening may create a new object while the test reads the result after
    // closing.
    static inline int chosen = 0;
};
// Registers the factory before the tests run; the class path ".tests.Hall" in the module table
// leads to it.
const ClassEntry hallEntry("zelk/tests/Hall.cpp", []() -> Object* { return new Hall; });

class Widgets : public SheetTest {
protected:
    Widgets() : SheetTest(Color{0, 0, 0, 0}) {}
};

TEST_F(Widgets, ComboBoxTellsAChoiceBeforeItTakesIt) {
    int told = 0, before = 0;
    // Declared before it is created, so that the callback can capture it and ask for its index
    // while it is being told.
    UIComboBoxEx* box = nullptr;
    box = stage()->add<UIComboBoxEx>(
        ComboBoxOptions{.texts = {"全部", "武器", "防具"}},
        Callback<void(int)>(_owner.get(), [&](int index) { told = index, before = box->getSelectedIndex(); }));
    frame();
    tap("全部");
    EXPECT_TRUE(box->isOpen());
    tap("防具");
    EXPECT_EQ(told, 3);
    // Positions count from 1. During the callback the box still reports the old one, so a listener
    // can compare old and new.
    EXPECT_EQ(before, 1);
    EXPECT_EQ(box->getSelectedValue(), "防具");
    EXPECT_FALSE(box->isOpen());
    box->setButtonGray(true);
    // The field now shows the chosen text, which is why the same word is tapped again; gray, it no
    // longer opens.
    tap("防具");
    EXPECT_FALSE(box->isOpen());
}

TEST_F(Widgets, ADoubleTapOpensAListOfChoicesWhoseEntriesAnswerAtOnce) {
    int told = 0;
    Callback<void(int)> onSelect(_owner.get(), [&](int index) { told = index; });
    std::vector<std::string> texts{"全部", "武器", "防具"};
    auto* framed = stage()->add<UIComboBoxEx>(ComboBoxOptions{.texts = texts}, onSelect)->pos(-400, 0);
    auto* plain = stage()->add<UIComboBox>(PlainComboBoxOptions{.texts = texts}, onSelect)->pos(-100, 0);
    auto* panel = stage()->add<UIDownListBox>(DownListOptions{.texts = texts}, onSelect)->pos(300, 0);
    frame();
    // Holds the touch for one frame and pauses .05 seconds, so two calls in a row make a double
    // tap.
    auto tapFast = [&](Point at) {
        press(at);
        frame();
        release(at);
        wait(.05);
    };
    // Generic over the box, as the three classes are used in the same way. A double tap must leave
    // the list open instead of opening and folding it.
    auto check = [&](auto* box, Point field) {
        told = 0;
        tapFast(box->toScreen(field));
        tapFast(box->toScreen(field));
        EXPECT_TRUE(box->isOpen());
        Node* entry = find("防具");
        ASSERT_TRUE(entry);
        // Comes right after the double tap: the entry must not wait to see whether another tap
        // follows.
        tapFast(entry->toScreen({entry->width() / 2, entry->height() / 2}));
        EXPECT_EQ(told, 3);
        EXPECT_FALSE(box->isOpen());
        // A pause of .4 seconds on both sides makes the next taps single ones: the first opens,
        // the second folds.
        wait(.4);
        tapFast(box->toScreen(field));
        wait(.4);
        tapFast(box->toScreen(field));
        EXPECT_FALSE(box->isOpen()) << "a later tap folds it";
        // The following box holds the same texts, and find() could otherwise hit an entry of this
        // one.
        box->remove();
    };
    check(framed, {});
    check(plain, {20, 0});
    check(panel, {20, 0});
}

TEST_F(Widgets, DownListStaysOnTheScreen) {
    std::vector<int> chosen;
    Size screen = the<Scene>().size();
    // Two opposite corners, where the list would run off the screen if it didn't give way, and the
    // centre.
    for (Point at : {Point{-600, -340}, Point{500, 330}, Point{0, 0}}) {
        auto* box =
            stage()
                ->add<UIDownListBox>(DownListOptions{.texts = {"一阶", "二阶", "三阶", "四阶", "五阶"}, .selected = 5},
                                     Callback<void(int)>(_owner.get(), [&](int index) { chosen.push_back(index); }))
                ->pos(at);
        // In the third round the list hangs on the stage instead of on its own box, and must
        // behave the same.
        if (at == Point{}) box->hostPanel(stage());
        frame();
        // The fifth entry is selected at the start, so its text is on the field that opens the
        // list.
        tap("五阶");
        for (const char* text : {"一阶", "二阶"}) {
            ASSERT_TRUE(sees(text));
            Node* button = find(text);
            Point spot = button->toScreen({button->width() / 2, button->height() / 2});
            EXPECT_TRUE(spot.x > 0 && spot.y > 0 && spot.x < screen.width && spot.y < screen.height)
                << text << " " << spot.x << " " << spot.y;
        }
        // This choice puts the second text on the field, so the next taps on that text open the
        // list again.
        tap("二阶");
        EXPECT_FALSE(box->isOpen());
        tap("二阶");
        EXPECT_TRUE(box->isOpen());
        tapAt(box->toScreen({20, 0}));
        EXPECT_FALSE(box->isOpen()) << "the field folds it as well";
        tap("二阶");
        tapAt({screen.width / 2, 20});
        EXPECT_FALSE(box->isOpen()) << "a touch beside it closes it";
        box->remove();
    }
    // One call for each of the three places: folding by the field or by a touch beside it tells
    // nothing.
    EXPECT_EQ(chosen, (std::vector{2, 2, 2}));
}

TEST_F(Widgets, TreeKeepsOneBranchOpen) {
    std::string last;
    auto* tree = stage()->add<UITree>(Size{220, 400})->onSelect({_owner.get(), [&](TreeNode* node) {
                                                                     // Each node carries its own text as data, so `last`
                                                                     // names the node that was tapped.
                                                                     last = node->getTreeData<std::string>();
                                                                 }});
    for (std::string category : {"武器", "防具", "饰品"}) {
        auto* row = tree->appendNode(new TreeNode({200, 60}, UIUtil::BLUE, category, category));
        for (std::string level : {"一", "二"})
            row->appendNode(new TreeNode({190, 50}, UIUtil::YELLOW, category + level, category + level));
    }
    // Rows built by hand start from here: the branches are closed first, then the layout follows
    // from what is still open.
    tree->closeOtherNodes();
    tree->layout();
    frame();
    EXPECT_FALSE(sees("武器一"));
    tap("武器");
    EXPECT_TRUE(sees("武器二"));
    tap("防具");
    EXPECT_TRUE(sees("防具一"));
    EXPECT_FALSE(sees("武器一"));
    tap("防具二");
    EXPECT_EQ(last, "防具二");
    // A tap on an entry leaves its branch open; only tapping the row itself folds it.
    EXPECT_TRUE(sees("防具一"));
    tap("防具");
    EXPECT_FALSE(sees("防具一")) << "a tap on an open row closes it";
    // A path counts from 1 at each level: third row, second entry. It opens the branch and tells
    // the listener like a tap.
    tree->setSelectedNode({3, 2});
    EXPECT_EQ(last, "饰品二");
    EXPECT_TRUE(sees("饰品二"));
    tree->setSelectedNode({9});
    EXPECT_EQ(last, "饰品二") << "a path that leads nowhere changes nothing";
}

TEST_F(Widgets, DraggedObjectsAlwaysEndInABox) {
    // Moved back by half the screen, so the layer's own coordinates are those of the screen, and
    // raised above the boxes.
    auto* drag = stage()->add<UIDrag>()->pos(-the<Scene>().centre().x, -the<Scene>().centre().y)->z(10);
    std::vector<UIDragItem*> items;
    // The references keep the objects alive after the drag layer lets go of them, so their parent
    // can still be asked at the end.
    std::vector<Ref<Node>> objects;
    for (int i = 0; i < 3; ++i) {
        auto* box =
            stage()->add<Sprite9>("#common2plist/beibao_pinzhi_bai.png", Size{80, 80})->pos(float(i) * 150 - 150, 0);
        // The third box begins empty and is the target of the first case.
        Node* object = i < 2 ? stage()->add<Sprite>("#main2plist/zhujiemian_hongdian.png") : nullptr;
        objects.emplace_back(object);
        items.push_back(drag->addDragItem(box, object));
    }
    Point centre = the<Scene>().centre();
    // The same formula as for the boxes, in screen coordinates: -150, 0 and 150 from the centre.
    auto at = [&](int i) { return centre + Point{float(i) * 150 - 150, 0}; };
    struct Case {
        const char* what;
        Point from, to;
        bool exchange, refuse;
        // The numbers tell which object lies in the first, second and third box afterwards, with
        // -1 for none. The cases build on each other, so their order can't be changed: after the
        // first, object 0 lies in the third box, and the swap then exchanges it with object 1.
        int first, second, third;
    } cases[] = {
        {"onto an empty box", at(0), at(2), false, false, -1, 1, 0},
        {"onto a full one", at(2), at(1), false, false, -1, 1, 0},
        {"onto a full one that swaps", at(2), at(1), true, false, -1, 0, 1},
        {"refused", at(2), at(0), true, true, -1, 0, 1},
        {"beside every box", at(1), centre + Point{0, 200}, true, false, -1, 0, 1},
        {"from an empty box", at(0), at(2), true, false, -1, 0, 1},
    };
    bool refuse = false;
    // Asked before an object is put down; false sends it back to the box it came from.
    drag->onDragDownBeforeEvent = {_owner.get(), [&](UIDragItem*, UIDragItem*, Point) { return !refuse; }};
    for (const Case& c : cases) {
        drag->isExchangeModel = c.exchange, refuse = c.refuse;
        // The local variable hides the fixture's method of the same name, hence `this`.
        this->drag(c.from, c.to);
        int expected[] = {c.first, c.second, c.third};
        for (int i = 0; i < 3; ++i) {
            Node* object = expected[i] < 0 ? nullptr : objects[std::size_t(expected[i])].get();
            EXPECT_EQ(items[std::size_t(i)]->dragObj(), object) << c.what << ", box " << i;
            if (!object) continue;
            EXPECT_EQ(object->parent(), stage()) << c.what;
            // Being the box's object isn't enough: it must also lie in the middle of that box
            // again, to within 1.
            EXPECT_NEAR(distance(object->toScreen({object->width() / 2, object->height() / 2}), at(i)), 0, 1) << c.what;
        }
    }
    drag->removeDragAll();
    // The box no longer holds it on the stage; the reference above is what keeps it.
    EXPECT_FALSE(objects[0]->parent());
}

TEST_F(Widgets, DraggedCopiesLeaveTheirLikenessBehind) {
    auto* drag = stage()->add<UIDrag>()->pos(-the<Scene>().centre().x, -the<Scene>().centre().y)->z(10);
    // In this mode the box makes another object in place of the one that is pulled away.
    drag->isISOModel = true;
    int taps = 0;
    drag->onDragToSelfEvent = {_owner.get(), [&] { ++taps; }};
    Point centre = the<Scene>().centre(), right = centre + Point{150, 0}, hinder = centre + Point{0, 30};
    auto box = [&](float x) {
        return drag->addDragItem(stage()->add<Sprite9>("#common2plist/beibao_pinzhi_bai.png", Size{80, 80})->pos(x, 0));
    };
    UIDragItem *from = box(0), *to = box(150);
    // The factory is called whenever the box needs a new object, so it has to return a fresh one
    // and not a shared one.
    from->setDragObjFun([] { return Ref<Node>(new Sprite("#main2plist/zhujiemian_hongdian.png")); });
    // The node covers -10 to 10 across and 20 to 40 upwards, so the point at (0, 30) lies in its
    // middle but still inside the box of 80. A drag that starts there moves nothing.
    drag->addHinder(stage()->add<Node>()->size(20, 20)->pos(-10, 20));
    this->drag(hinder, right);
    EXPECT_FALSE(to->dragObj());
    tapAt(centre);
    // A touch that ends in the box where it began counts as a tap.
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(from->dragObj()->opacity(), 255);
    Node* object = from->dragObj();
    press(centre);
    // Fed in as a single movement, because a complete drag would leave no chance to look at its
    // middle.
    drag->touch({.phase = TouchEvent::Moved, .at = centre + Point{60, 90}});
    EXPECT_EQ(object->opacity(), 150);
    // While the first object is on its way, another one already stands in its box.
    EXPECT_TRUE(from->dragObj() && from->dragObj() != object);
    release(right);
    EXPECT_EQ(to->dragObj(), object);
    EXPECT_EQ(object->opacity(), 255);
    // After the object has arrived elsewhere the likeness is gone as well.
    EXPECT_FALSE(from->dragObj());
}

TEST_F(Widgets, SpotlightLetsOnlyItsControlBeTouched) {
    int beside = 0, taps = 0;
    auto* button = stage()->add<Button>(UIUtil::BLUE, "开始")->pos(200, 100);
    button->onTap({_owner.get(), [&] { ++taps; }});
    Point at = the<Scene>().centre() + Point{200, 100};
    auto* light = stage()->add<Spotlight>(SpotlightOptions{.file1 = "image/yindao_zhezhao.png",
                                                           .at = at,
                                                           .size = {160, 100},
                                                           .length = 30,
                                                           .callback = {_owner.get(), [&] { ++beside; }}});
    // Moved back by half the screen, because `at` is given in screen coordinates.
    light->pos(-the<Scene>().centre().x, -the<Scene>().centre().y);
    wait(.25);
    // By now the hole has closed in on the size that was asked for.
    EXPECT_NEAR(light->hole().width, 160, 10);
    tapAt(at);
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(beside, 0);
    tapAt(at + Point{75, 0});
    tapAt({20, 20});
    EXPECT_EQ(taps, 1);
    // Both taps count as beside, the one in the corner and the one 75 from the centre, and neither
    // reaches the button.
    EXPECT_EQ(beside, 2);
    float widest = 0;
    for (int i = 0; i < 60; ++i) {
        frame();
        widest = std::max(widest, light->hole().width);
    }
    // The hole breathes by the given length: 160 + 30 = 190 at its widest. Sixty frames are
    // watched, since a single one may catch it anywhere.
    EXPECT_NEAR(widest, 190, 1);
    light->remove();
}

TEST_F(Widgets, ItemCellShowsItsItem) {
    enterGame();
    constexpr ItemId Potion = 0x20010001, Sword = 0x10115460, Plume = 0x20040203, Unknown = 0x2001FFFF;
    auto* cell = stage()->add<ItemCell>();
    // The same cell is used for one item after another, so a label left over from the one before
    // would show up in the comparison.
    auto expect = [&](const char* what, ItemId id, const ItemCellParam& param, const std::vector<std::string>& shown) {
        cell->initForIcon(id, param);
        frame();
        EXPECT_EQ(texts(), shown) << what;
        EXPECT_EQ(cell->hasData(), id != Unknown) << what;
    };
    expect("a single one", Potion, {}, {});
    expect("a pile", Potion, {.count = 20}, {"20"});
    // Equipment shows its stage and its strengthening; the count of 3 doesn't appear.
    expect("equipment", Sword, {.count = 3, .level = 30, .eqstreData = {.intensifyLevel = 5}}, {"7阶", "+5"});
    expect("a level told by the id", Plume, {}, {"3j"});
    expect("for a time", Potion, {.vanishTime = 9}, {"限时"});
    // An id that no table knows leaves the cell without data, and then count and time limit stay
    // hidden too.
    expect("unknown", Unknown, {.count = 5, .vanishTime = 9}, {});
}

TEST_F(Widgets, ItemCellTakesTaps) {
    enterGame();
    constexpr ItemId Potion = 0x20010001;
    int taps = 0, adds = 0;
    auto* cell = stage()->add<ItemCell>(Potion)->setClickFunction(
        {_owner.get(), [&](const Ref<ItemData>& item) { taps += item->getItemId() == Potion; }});
    Point at = cell->toScreen({38, 38});
    frame();
    tapAt(at);
    // Still a tap: 14 on each axis is allowed although the way is almost 20 long. The 16 on one
    // axis below is too far, so the axes are judged apart.
    drag(at, at + Point{14, 14});
    EXPECT_EQ(taps, 2);
    drag(at, at + Point{0, 16});
    cell->initForIcon(Potion, {.notShowDetail = true});
    tapAt(at);
    // The plus sign takes the taps in place of the item. The second one, near the cell's corner,
    // misses the sign and opens nothing either.
    cell->initForIcon(Potion)->showAddSymbol({_owner.get(), [&] { ++adds; }});
    frame();
    tapAt(at);
    tapAt(at - Point{34, 34});
    cell->initForIcon(Potion)->showLockSymbol();
    tapAt(at);
    EXPECT_EQ(taps, 2);
    EXPECT_EQ(adds, 1);
    // Setting the item again drops the lock and brings the taps back.
    cell->initForIcon(Potion);
    tapAt(at);
    EXPECT_EQ(taps, 3);
    cell->clear();
    tapAt(at);
    EXPECT_EQ(taps, 3);
}

// A sweep is not left on a cell that shows something else, nor called for by a player who has left.
TEST_F(Widgets, ItemCellLetsGoOfCooldowns) {
    enterGame();
    constexpr ItemId Potion = 0x20010001;
    Ref<ItemData> potion = new ItemData(Potion);
    auto& cooldowns = the<CDManager>().getInstance(the<RoleManager>().getPlayerId());
    auto& sweeps = the<CDEffectManager>();
    // The flag asks for the sweep; without it the cell shows the item and follows no cooldown.
    Ref<ItemCell> cell = stage()->add<ItemCell>()->setItemData(potion.get(), true);
    // Takes milliseconds, while the clock counts in seconds.
    cooldowns.notifyCD(Potion, 5000, the<Clock>().now() * 1000, true);
    wait(.1);
    EXPECT_EQ(sweeps.running(), 1);
    cell->setItemData(potion.get());
    EXPECT_EQ(sweeps.running(), 0);
    // The cooldown is still running, so the sweep begins again at once, without another notice.
    cell->setItemData(potion.get(), true);
    EXPECT_EQ(sweeps.running(), 1);
    // The id changes before the cell goes, so the cell must leave the cooldowns it joined and not
    // those of whoever is the player now.
    the<RoleManager>().getHumanData()->role.playerId = "another";
    cell->remove();
    cell = nullptr;
    EXPECT_EQ(sweeps.running(), 0);
    // Goes to the former player's cooldowns. The cell no longer exists, so nothing may still be
    // registered for it there.
    cooldowns.notifyCD(Potion, 5000, the<Clock>().now() * 1000, true);
    wait(.1);
}

// What the player casts and uses cools down, with a shorter time for all skills.
TEST_F(Widgets, UseStartsCooldowns) {
    enterGame();
    constexpr ItemId Potion = 0x20010001;
    auto& cooldowns = the<CDManager>().getInstance(the<RoleManager>().getPlayerId());
    Ref<SkillCell> cast = stage()->add<SkillCell>()->setSkillData(2002, true);
    Ref<SkillCell> other = stage()->add<SkillCell>()->setSkillData(2003, true);
    the<EventManager>().dispatchEvent(EventName::SKILL_PAGE_START_CD, SkillIdEvent{2002});
    wait(.1);
    // One cast cools both: its own skill for long, the other for the short time common to all.
    EXPECT_TRUE(cast->isCDing() && other->isCDing());
    wait(.5);
    EXPECT_FALSE(cooldowns.checkCDOver(2002));
    EXPECT_TRUE(cooldowns.checkCDOver(2003));
    EXPECT_FALSE(other->isCDing());
    // About 6.3 seconds after the cast its own cooldown is over too.
    wait(5.7);
    EXPECT_FALSE(cast->isCDing());

    // Bag, place and id stay the same in both notices; the reason and the falling count tell a use
    // from a purchase.
    ItemRecord potions{.itemId = Potion, .bagType = GameDef::BAGTYPE_BAG, .pos = 90, .count = 2};
    push(GCItemChangeNotify{{potions}, PLAY_CHARGE_NOTIFY_REASON::mallBuy});
    EXPECT_TRUE(cooldowns.checkCDOver(Potion));
    potions.count = 1;
    push(GCItemChangeNotify{{potions}, PLAY_CHARGE_NOTIFY_REASON::useItem});
    EXPECT_FALSE(cooldowns.checkCDOver(Potion));
    wait(5.1);
    EXPECT_TRUE(cooldowns.checkCDOver(Potion));
}

TEST_F(Widgets, IconCellMovesAndMarks) {
    int opened = 0;
    Ref<IconCell> cell =
        stage()->add<IconCell>(IconCellData{}, 42, IconCell::Listener(_owner.get(), [&](int key) { opened = key; }));
    // The second text has the same name and replaces the first. A number above 9 is shown as "9+".
    cell->showNumber(12)->addBtnText("Time", "00:10")->addBtnText("Time", "00:09");
    frame();
    EXPECT_TRUE(sees("9+"));
    EXPECT_FALSE(sees("00:10"));
    tapAt(the<Scene>().centre() + Point{0, 18});
    EXPECT_EQ(opened, 42);
    cell->showDot();
    EXPECT_FALSE(sees("9+"));
    // Hiding ends with the cell leaving its parent. Were that not cancelled by the next move, the
    // cell would vanish after it had been shown again.
    cell->moveToHide({300, 0}, .2f);
    cell->moveToShow({100, 0}, .2f);
    wait(.5);
    EXPECT_EQ(cell->parent(), stage()) << "the second move stops the first one's leaving";
    EXPECT_EQ(cell->pos(), (Point{100, 0}));
    cell->moveToHide({300, 0}, .2f);
    wait(.5);
    EXPECT_FALSE(cell->parent());
    // The reference held by the test kept the cell alive while it had no parent.
    stage()->addChild(cell.get());
    cell->setTarPos({0, 0});
    wait(.1);
    tapAt(the<Scene>().centre() + Point{0, 18});
    EXPECT_TRUE(cell->parent());
}

TEST_F(Widgets, PopWindowAnswers) {
    std::string answered;
    auto* window =
        stage()->add<PopWindow>(PopWindowOptions{.isMask = true,
                                                 .onExitCallBack = {_owner.get(), [&] { answered += "x"; }},
                                                 .btnMode = PopWindowOptions::Both,
                                                 .btnYesCallBack = {_owner.get(), [&] { answered += "y"; }}});
    frame();
    tap(window->yesButton());
    tap(window->noButton());
    tapAt({10, 10});
    tapAt(the<Scene>().centre());
    // "y" is the yes button. The no button has no callback of its own and ends in the exit, as
    // does a tap on the mask; a tap inside the window does nothing.
    EXPECT_EQ(answered, "yxx");
}

TEST_F(Widgets, TabbedPageChoosesWhatIsThere) {
    std::string told;
    Ref<BgPage> page = new BgPage(stage());
    BgPageOptions options{
        .tabList = {{.wordNormal = "角色"}, {.wordNormal = "坐骑"}, {.wordNormal = "神兵"}, {.wordNormal = "法宝"}},
        .checkShow = {_owner.get(), [](int tab) { return tab != 2; }},
        .checkOpen = {_owner.get(), [](int tab) { return tab != 3; }},
        .onTouchTab = {_owner.get(),
                       [&](int tab, int more) { told += std::to_string(tab) + "/" + std::to_string(more) + " "; }},
        .selectIndex = 1,
        .btnIndex = 5};
    page->load(options);
    frame();
    EXPECT_FALSE(sees("坐骑"));
    tap("角色");
    tap("神兵");
    tap("法宝");
    // Hidden, already chosen, and beyond either end of the four tabs: none of them is told.
    for (int none : {2, 4, 5, 0}) page->selectIndex(none);
    // Loading tells the first tab together with the button index 5; a later choice passes 0.
    EXPECT_EQ(told, "1/5 4/0 ");
    EXPECT_EQ(page->getSelectIndex(), 4);
    // Tab 2 is hidden and tab 9 doesn't exist. When the dot of tab 1 is taken away below, no other
    // may be left.
    for (int tab : {1, 2, 9})
        the<EventManager>().dispatchEvent(EventName::BG_PAGE_UPDATE_RED_STATE, TabRedEvent{tab, true});
    frame();
    EXPECT_TRUE(findNamed(UIUtil::RedDotName));
    the<EventManager>().dispatchEvent(EventName::BG_PAGE_UPDATE_RED_STATE, TabRedEvent{1, false});
    EXPECT_FALSE(findNamed(UIUtil::RedDotName));
    page->load({});
    EXPECT_FALSE(page->getBtnListVisible());
    page->dispose();
}

TEST_F(Widgets, FullScreensHaveAColumnOfButtons) {
    Hall::chosen = 0;
    ModuleCfg& cfg = require<ModuleCfg>().add({0, "Hall"});
    // Opening by name goes through this entry to the factory registered above.
    cfg.classPath = ".tests.Hall";
    cfg.onLayer = 12;
    cfg.aliveTime = 60;
    std::string slowly;
    Ref<Processable> ear = new Processable;
    the<EventManager>().addEventListener<bool>(EventName::SCENE_SLOWLY, ear.get(),
                                               [&](bool to) { slowly += to ? "+" : "-"; });
    // Opened twice, to see that a second opening starts in the same state as the first.
    for (int opening : {1, 2}) {
        ASSERT_TRUE(open("Hall"));
        wait(.4);
        EXPECT_TRUE(findNamed(UIUtil::RedDotName)) << opening;
        // 7 is already chosen on opening, so this tap is ignored; the two after it give 87 each
        // time.
        tap("神兵");
        tap("法宝");
        tap("神兵");
        close("Hall");
        wait(.4);
    }
    EXPECT_EQ(Hall::chosen, 8787) << "the chosen one takes no taps";
    // One plus on opening and one minus on closing, so the scene isn't left slowed down.
    EXPECT_EQ(slowly, "+-+-");
    ear->dispose();
}

TEST_F(Widgets, WindowsKeepTheirPartsInPlace) {
    int closed = 0;
    auto* window = stage()->add<Window>(Size{400, 300}, "公告", WindowType::SecondLevel)->onClose({_owner.get(), [&] {
                                                                                                       ++closed;
                                                                                                   }});
    window->add<Label>("内容", 20);
    // The label is already in the window when the frame is replaced, so the new frame has to be
    // put beneath it and not on top.
    window->setBg({600, 500});
    frame();
    // The corner of the new frame lies at (300, 250), and the button stands 15 and 10 inside it.
    EXPECT_EQ(window->getCloseBtn()->pos(), (Point{285, 240}));
    tap(window->getCloseBtn());
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(window->children().front(), window->getBg()) << "the frame stays below what the window shows";
    EXPECT_TRUE(sees("公告"));
    window->setTitle("");
    EXPECT_FALSE(sees("公告"));
    stage()->add<Window>(Size{400, 300}, "没有标题", WindowType(0));
    EXPECT_FALSE(sees("没有标题"));
}

TEST_F(Widgets, RecordsStandUnderTheirTitle) {
    ASSERT_TRUE(open(RecordListData{.titleLable = "抽奖记录", .labelInfo = {"第一条", "#e06a00第二条", "第三条"}}));
    wait(.5);
    // The colour mark before the second record is taken as formatting and doesn't appear in its
    // text.
    EXPECT_EQ(texts(), (std::vector<std::string>{"抽奖记录", "第一条", "第二条", "第三条"}));
    tapAt({20, 20});
    wait(.5);
    EXPECT_FALSE(sees("抽奖记录"));
    open(RecordListData{.titleLable = "抽奖记录"});
    EXPECT_TRUE(sees("暂无记录"));
}

TEST_F(Widgets, RedDotsAreCheckedOneASecond) {
    using Red = RedWidgetManager;
    auto& table = require<RedPointItemsConfig>();
    table.add({1, ""}) = {.redType = Red::canForge, .itemIdList = {0x501}};
    table.add({2, ""}) = {.redType = Red::gemMount, .itemIdList = {0x501}, .propTypeList = {7}};
    // Fits by mask instead of by a list: 0x502 & 0xF00 is 0x500, so the other item counts here
    // without being named.
    table.add({3, ""}) = {.redType = Red::canTreasure, .andKey = "F00", .andResult = "500"};
    Ref<Red> manager = new Red;
    manager->load();
    std::string checks;
    for (auto type : {Red::canForge, Red::gemMount, Red::canTreasure})
        manager->onCheck(type, {_owner.get(), [&](bool isGet, Red::RED_TYPE of) {
                                    checks += std::to_string(int(of)) + (isGet ? "+ " : " ");
                                }});
    ItemRecord direct{.itemId = 0x501}, masked{.itemId = 0x502};
    direct.isGet = true;
    // The same item comes twice, yet each check runs once. Nothing runs at once; the checks are
    // queued.
    push(GCItemChangeNotify{{direct, direct, masked}, 0});
    EXPECT_EQ(checks, "");
    wait(1.1);
    EXPECT_EQ(checks, "2+ ");
    wait(2);
    // One check a second: the first was seen after 1.1 seconds, and the other two follow within
    // the next two. A plus marks a check for an item just received.
    EXPECT_EQ(checks, "2+ 3+ 6 ");
    checks.clear();
    push(GCPlayerDataUpdata{.baseAttr = {{7, 1}}});
    push(GCPlayerDataUpdata{.baseAttr = {{8, 1}}});
    wait(2.6);
    // Attribute 7 is listed for the second entry and 8 for none, so one check comes, without the
    // plus.
    EXPECT_EQ(checks, "3 ");
    manager->dispose();
    // These timers sit in the shared scheduler under their names, so they are taken out here
    // before the next test.
    for (const char* timer : {"RedWidgetManager_checkRedWidget", "RedWidgetManager_delay_checkProp"})
        the<SchedulerCaller>().removeCaller(timer);
}

} // namespace
} // namespace zk
