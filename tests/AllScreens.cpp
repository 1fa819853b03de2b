/*
 * Opens the screens of the client against a practice server and checks rules that hold for them
 * all alike: they open, close, answer taps, fit the window and keep up with the server. The names
 * come from the table ModuleCfg, so a screen added there is covered without a new test. Tests that
 * need one player derive from AllScreens, while those of OpenScreens build an Onlooker, a whole
 * player, whenever they need a new one. The tests that take longest are split into parts by the
 * position of a screen in that list. Most checks compare two snapshots of the visible nodes, both
 * gathered by walk(), so that a failure in one screen is reported and the next one still gets its
 * turn.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "core/Questions.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/EditBox.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Module.h"
#include "events/Net.h"
#include "module/LayerManager.h"
#include "module/UIModule.h"
#include "module/common/chat/ChatListView.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/choice/TabButton.h"
#include "module/common/choice/UIComboBox.h"
#include "module/common/choice/UIDownListBox.h"
#include "module/manager/AlertManager.h"
#include "module/manager/LinkManager.h"
#include "module/modules/MainModule/icon/IconSet.h"
#include "practice/PracticeServer.h"
#include "protocol/Bag.h"
#include "protocol/RoleProp.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "support/AnyMessage.h"
#include "support/PlayerTest.h"
#include "tables/Main.h"
#include "tables/Module.h"

#include <algorithm>
#include <regex>
#include <set>
#include <typeinfo>

using namespace zk;

// What holds for each screen of the client, also for the next one.
namespace {

// Fixture for the tests below and base of EachButton and Onlooker. It adds the list of screens, a
// thorough clean-up between two of them and a snapshot of the running timers.
class AllScreens : public PlayerTest {
protected:
    ModuleManager& modules = the<ModuleManager>();

    // Those that stand on their own. The others are the world, the main screen and what keeps the connection.
    std::vector<std::string> screens() const {
        static const std::set<std::string_view> Ground{"World", "Main", "NetState", "Loading"};
        std::vector<std::string> keys;
        // The names keep the order of the table. EachButton and OpenScreens count positions in
        // this list to share it out, so the order must be the same in each part, or a screen would
        // be tested twice or not at all. Names that the manager does not know are left out.
        for (const auto& [key, cfg] : require<ModuleCfg>())
            if (!Ground.contains(key.text) && modules.exists(key.text)) keys.push_back(key.text);
        return keys;
    }
    // Closes all screens before it disposes of the first one, so that no screen is still open
    // while others are taken apart. Alerts are cleared by themselves, as they do not belong to the
    // list, and the short wait lets the frames pass in which the rest is tidied up.
    void closeAll() {
        for (const std::string& key : screens()) modules.close(key);
        for (const std::string& key : screens()) modules.disposeModule(key);
        the<AlertManager>().clearAlertAll();
        wait(.1);
    }
    // A copy of the names, so that a snapshot taken before a screen opens stays as it was while
    // timers come and go.
    std::set<std::string> timers() const {
        auto keys = the<SchedulerCaller>().keys();
        return {keys.begin(), keys.end()};
    }
};

// Goes depth first, a parent before its children. A hidden node ends the way down, so whatever
// lies beneath it is left out even if it is visible by itself. The order is the same for the same
// tree, which lets callers compare two walks index by index or come back to the n-th button.
template <class Visit> void walk(Node* node, const Visit& visit) {
    if (!node->visible()) return;
    visit(node);
    // Walks over a copy whose Refs hold the children, as visit may add or remove some. The copy is
    // made after the visit of the parent, so children that this visit has added are walked too.
    for (const Ref<Node>& child : std::vector(node->children())) walk(child.get(), visit);
}

} // namespace

// Nobody enters the game here, so the screens find neither a role nor the data that come with it.
// There is no expectation in the body: what counts is that opening, a few frames and closing come
// to an end for each of them.
TEST_F(AllScreens, OpenWithoutARoleAndWithoutData) {
    for (const std::string& key : screens()) {
        SCOPED_TRACE(key);
        open(key);
        wait(.05);
        closeAll();
    }
}

TEST_F(AllScreens, LeaveNothingBehindWhenTheyAreClosedWhileTheyLoad) {
    // Closes a screen from inside its own load event, the earliest moment at which this can
    // happen. The key says which screen is meant, since opening one may load others too, and
    // disposes chooses between closing alone and taking the module apart as well.
    struct Closer : Object {
        std::string key;
        bool disposes = false;
        void onLoad(const std::string& loading) {
            if (loading != key) return;
            the<ModuleManager>().close(key);
            if (disposes) the<ModuleManager>().disposeModule(key);
        }
    };
    enterGame();
    Ref<Closer> closer = new Closer;
    // Registered once for all rounds. Between rounds the empty key keeps the listener quiet.
    the<EventManager>().addEventListener(EventName::MODULABLE_LOAD, closer.get(), &Closer::onLoad);
    for (const std::string& key : screens()) {
        SCOPED_TRACE(key);
        for (bool disposes : {false, true}) {
            // Must be taken before the screen opens. The comparison below goes one way: a timer
            // that has ended meanwhile is fine, one that was not there before is a failure and is
            // told by its name.
            std::set<std::string> before = timers();
            closer->key = key;
            closer->disposes = disposes;
            open(key);
            // The listener has run within open(), so the screen must already be closed when the
            // call returns, without a frame in between.
            EXPECT_FALSE(isOpen(key));
            // From here on loads are let through, so the clean-up is not disturbed by the
            // listener.
            closer->key.clear();
            closeAll();
            std::set<std::string> after = timers();
            for (const std::string& timer : after) EXPECT_TRUE(before.contains(timer)) << timer << " is left";
        }
    }
    // The manager outlives this test, so the listener has to go before the Ref to it does.
    the<EventManager>().removeAll(closer.get());
}

TEST_F(AllScreens, CloseWhileThePlayerTypes) {
    startsWith({"Bag", "Friend", "Guild", "RedPackets"});
    enterGame();
    for (const std::string& key : screens()) {
        SCOPED_TRACE(key);
        open(key);
        auto* screen = dynamic_cast<UIModule*>(modules.getModule(key));
        if (!screen || !screen->getRoot()) continue;
        // The boxes are gathered before the first one is used, because closing the screen in the
        // loop below would change the tree under the walk. The Refs keep them alive across closing
        // and opening.
        std::vector<Ref<EditBox>> boxes;
        walk(screen->getRoot(), [&](Node* node) {
            if (auto* box = dynamic_cast<EditBox*>(node)) boxes.emplace_back(box);
        });
        for (const Ref<EditBox>& box : boxes) {
            // The round before has closed the screen, so it is opened again for the next box. In
            // the first round it is open already.
            open(key);
            box->focus();
            box->insertText("1");
            modules.close(key);
            // A box that kept the focus after its screen has closed would go on taking what the
            // player types.
            EXPECT_FALSE(EditBox::focused());
        }
        closeAll();
    }
}

TEST_F(AllScreens, BearWhateverTheServerSays) {
    // The frames below are made from these numbers, one generator for the whole test, so what a
    // screen gets depends on how many frames were made before it.
    std::mt19937 random = wildNumbers();
    startsWith({"Bag", "Task", "Copy", "Forge", "Friend", "Guild", "RedPackets"});
    enterGame();
    wait(1);
    auto& messages = the<MsgManager>();
    for (const std::string& key : screens()) {
        SCOPED_TRACE(key);
        messages.request(CGBagDataReq{}); // the last round has left nothing sound
        // Lets the answer to the request arrive before the screen opens and reads the data.
        wait(.05);
        open(key);
        // Asked for after the screen has opened, so that what it listens to by then is counted.
        // The list stays in a variable of its own because the set below holds views.
        auto known = messages.known();
        std::set<std::string_view> heard(known.begin(), known.end());
        for (const AnyMessage& message : AnyMessage::all())
            if (heard.contains(message.name) && message.name != "GCCloseNotify") { // which ends the game
                SCOPED_TRACE(message.name);
                // Handed straight to the client, past the practice server, whose own state
                // therefore stays whole and can repair the data in the next round.
                messages.dispatchFrame(message.wildFrame(random));
            }
        wait(.1);
        closeAll();
    }
}

TEST_F(AllScreens, HaveNoButtonWithoutAnAnswer) {
    startsWith({"Bag", "Task", "Copy", "Forge", "Friend", "Chat"});
    enterMainScreen();
    // Asks the buttons themselves whether anything listens to them and taps nothing, so it is
    // quick but cannot tell whether the listener does anything. EachButton finds that out. Buttons
    // that are disabled or take no touches may be silent.
    auto check = [&](const std::string& key) {
        auto* screen = dynamic_cast<UIModule*>(modules.getModule(key));
        if (!screen || !screen->getRoot()) return;
        walk(screen->getRoot(), [&](Node* node) {
            auto* button = dynamic_cast<Button*>(node);
            if (button && button->enabled() && button->touchable() && !button->answers())
                ADD_FAILURE() << key << " has a button without an answer at " << button->toScreen({}).x << ", "
                              << button->toScreen({}).y;
        });
    };
    // The main screen and its parts are open already. They are checked as they stand, and the loop
    // after this one skips them, so that it does not close what the main screen has opened.
    for (const std::string& key : modules.openModules()) check(key);
    for (const std::string& key : screens()) {
        if (isOpen(key)) continue;
        open(key);
        wait(.1);
        check(key);
        modules.close(key);
    }
}

// A screen that was open while the window changed its shape looks as if it had been opened in that shape.
TEST_F(AllScreens, StandRightAfterTheWindowHasChangedItsShape) {
    // Each of the two shapes changes one side alone: Wide adds 320 to the width, High adds 240 to
    // the height. A layout that follows just one of the sides is thus found out.
    constexpr Size Usual{1280, 720}, Wide{1600, 720}, High{1280, 960};
    struct Place {
        std::string kind;
        Point at;
    };
    // Kind and middle of each visible node, in the order of the walk, so that two lists of the
    // same screen can be compared index by index. The middle is taken in screen coordinates, which
    // also shows a shift that comes from a parent.
    auto places = [&](const std::string& key) {
        std::vector<Place> found;
        auto* screen = dynamic_cast<UIModule*>(modules.getModule(key));
        if (screen && screen->getRoot())
            walk(screen->getRoot(), [&](Node* node) {
                for (Node* above = node->parent(); above; above = above->parent())
                    if (dynamic_cast<ChatListView*>(above)) return; // others talk meanwhile
                found.push_back({typeid(*node).name(), node->toScreen({node->width() / 2, node->height() / 2})});
            });
        return found;
    };
    // Compares places only if both lists hold the same kinds in the same order, as otherwise index
    // i would mean two different nodes. It stops at the first node that is off, since a parent in
    // the wrong place takes along all that it holds.
    auto compare = [](const std::string& key, const std::vector<Place>& resized, const std::vector<Place>& fresh) {
        if (!std::ranges::equal(resized, fresh, {}, &Place::kind, &Place::kind)) return; // it shows something else now
        for (std::size_t i = 0; i < fresh.size(); ++i)
            if (distance(resized[i].at, fresh[i].at) > 60) { // movies move a little
                ADD_FAILURE() << key << ": node " << i << " of " << fresh.size() << " is at " << resized[i].at.x << ", "
                              << resized[i].at.y << " in place of " << fresh[i].at.x << ", " << fresh[i].at.y;
                return;
            }
    };
    enterMainScreen();
    for (Size shape : {Wide, High}) {
        // The main screen is built anew in the usual shape first, because the round before has
        // left it in another one.
        resize(Usual);
        close("Main");
        open("Main");
        wait(1);
        resize(shape);
        frame();
        // Kept by name, as the modules are closed and opened again before the comparison. At that
        // time the window still has the new shape, so the second look is that of a main screen
        // born in it.
        std::map<std::string, std::vector<Place>> resized;
        for (const std::string& key : modules.openModules()) resized[key] = places(key);
        close("Main");
        open("Main");
        wait(1);
        for (const auto& [key, before] : resized) compare(key, before, places(key));

        for (const std::string& key : screens()) {
            if (isOpen(key)) continue;
            resize(Usual);
            open(key);
            wait(1.2); // until what slides in has come
            resize(shape);
            wait(.6);
            std::vector<Place> before = places(key);
            modules.close(key);
            // Closing alone may keep the module with the layout it has. Disposing makes sure that
            // the next open() builds it in the new shape.
            modules.disposeModule(key);
            open(key);
            // As long as both waits before the first look together, 1.2 and .6 seconds, so that
            // both looks are taken at the same age and movements have come equally far.
            wait(1.8);
            compare(key, before, places(key));
            modules.close(key);
            the<AlertManager>().clearAlertAll();
        }
    }
}

// ---- taps that a table leads somewhere

TEST_F(AllScreens, NoConfiguredTapIsSilent) {
    startsWith({"Bag", "Task"});
    enterMainScreen();
    // All the texts and the names of the open modules. A tap that changes either has been answered
    // in a way that the player can see.
    auto state = [&] {
        std::vector<std::string> now = texts();
        for (const std::string& key : modules.openModules()) now.push_back(key);
        return now;
    };
    // Taps and waits for an answer: a change in state() or anything sent to the server. The order
    // matters: former words are removed before the snapshot, or their absence would pass for an
    // answer, and what was sent is forgotten right before the tap. It looks at once and then up to
    // 12 times, .1 seconds apart, which makes 1.2 seconds at most.
    auto expectAnswer = [&](const std::string& what, const std::function<void()>& tap) {
        std::set<std::string> open;
        for (const std::string& key : modules.openModules()) open.insert(key);
        the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->removeChildren(); // former words
        auto before = state();
        forgetSent();
        tap();
        bool answered = state() != before || sentAny();
        for (int i = 0; i < 12 && !answered; ++i) { // words come one after the other
            wait(.1);
            answered = state() != before || sentAny();
        }
        EXPECT_TRUE(answered) << what << " stays without an answer";
        // Closes just what the tap has opened, so that the next one starts from the same main
        // screen.
        for (const std::string& key : modules.openModules())
            if (!open.contains(key)) modules.close(key);
        the<AlertManager>().clearAlertAll();
    };
    for (const auto& [id, link] : require<LinkConfig>())
        if (link.func == "OpenModule" || link.func == "Event")
            expectAnswer("link " + std::to_string(id.number) + " " + link.name,
                         [&, number = int(id.number)] { the<LinkManager>().gotoLink(number); });
    // A number that the table need not know must be answered as well, not passed over in silence.
    expectAnswer("an unknown link", [] { the<LinkManager>().gotoLink(987654); });
    for (const auto& [id, icon] : require<MainIconConfig>())
        if (!icon.moduleName.empty())
            expectAnswer("icon " + std::to_string(id.number) + " " + icon.moduleName,
                         [&, name = icon.moduleName] { openFeature(name); });
    // An open function must have no reason for being closed, and a closed one must give a reason.
    // So the two values have to differ: for a closed one they are false and true, for an open one
    // true and false. Equal values mean that the player is turned away without a word, or let in
    // and told no.
    for (const auto& [id, function] : require<FuncConfig>())
        EXPECT_NE(the<FuncManager>().getFuncState(int(id.number)),
                  !the<FuncManager>().whyClosed(int(id.number)).empty())
            << "function " << id.number;
}

// Whatever else leads there: "28级开启" tells when the place lets in.
TEST_F(AllScreens, OpenNoEarlierThanTheirIcons) {
    // Set before the game is entered, so that the role starts at level 1 and each limit above 1 is
    // still ahead of it.
    server().onNewRole = [](PracticePlayer& player) { player.setProp(RoleProp::level, 1); };
    enterGame();
    for (const auto& [id, icon] : require<MainIconConfig>()) {
        const FuncConfig* function = require<FuncConfig>().find(icon.funcId);
        // These tell themselves how far away it is.
        bool showsWhatLiesAhead = icon.moduleName == "ChangeCareer" || icon.moduleName == "GoldBattle";
        // A limit of 1 or less is already met at level 1, so there is nothing to be kept out of.
        if (!function || function->limit <= 1 || icon.moduleName.empty() || showsWhatLiesAhead) continue;
        std::vector<std::string> before = modules.openModules();
        openFeature(icon.moduleName);
        // The whole list is compared, so it is a failure too if the icon opens some other screen
        // or closes one.
        EXPECT_EQ(modules.openModules(), before) << icon.moduleName << " opens before level " << function->limit;
        closeAll();
    }
}

// ---- taps on each button

namespace {

// Taps the buttons for real, one after the other, and watches the whole scene. The parameter is
// the number of the part: with 8 parts the screen at position 10 belongs to part 2.
class EachButton : public AllScreens, public testing::WithParamInterface<int> {
public:
    static constexpr int Parts = 8; // each is a test of its own

protected:
    // All that the player can tell apart.
    std::string look() const {
        // One text for the whole scene, compared as it is. Places and widths are cut to whole
        // numbers, so a movement that stays within the same pixel does not count as a change.
        // Heights are left out: a node that changes nothing else than its height looks the same.
        std::string all;
        for (const std::string& key : modules.openModules()) all += key + " ";
        walk(the<Scene>().root(), [&](Node* node) {
            all += std::to_string(int(node->x())) + "," + std::to_string(int(node->y())) + "," +
                   std::to_string(int(node->width())) + node->shownText() + (node->isGrey() ? "-\n" : "\n");
            if (auto* sprite = dynamic_cast<Sprite*>(node)) all += sprite->pictureName();
        });
        return all;
    }
    // The buttons that a tap can reach now, in the order of the walk. A tab that is chosen already
    // is left out, since tapping it again need not change anything.
    std::vector<Ref<Button>> buttonsOf(const std::string& key) {
        std::vector<Ref<Button>> found;
        auto* screen = dynamic_cast<UIModule*>(modules.getModule(key));
        if (!screen || !screen->getRoot()) return found;
        walk(screen->getRoot(), [&](Node* node) {
            auto* button = dynamic_cast<Button*>(node);
            auto* tab = dynamic_cast<TabButton*>(node);
            if (!button || !button->enabled() || !button->touchable() || (tab && tab->isChosen())) return;
            Point at = middleOf(button);
            // Goes up through all the parents, because one that clips its content, such as a list,
            // keeps out a tap at a place beyond its edge, even if the button itself is visible and
            // enabled.
            for (Node* above = node->parent(); above; above = above->parent())
                if (!above->letsTouchesIn(at) || dynamic_cast<SetNumbBar*>(above)) return; // out of sight, at its end
            if (the<Scene>().root()->box().contains(at)) found.push_back(button);
        });
        return found;
    }
    // Unlike closeAll(), this closes whatever is open, also modules that screens() leaves out, and
    // disposes of none.
    void closeOpen() {
        for (const std::string& key : modules.openModules()) modules.close(key);
        the<AlertManager>().clearAlertAll();
    }
    static Point middleOf(Node* node) { return node->toScreen({node->width() / 2, node->height() / 2}); }
    // Tells whether a tap leads to anything sent or to a different look(). A scene that changes
    // without a tap counts as answered, since the two causes could not be told apart.
    bool answers(Button* button) {
        the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->removeChildren(); // former words
        std::string before = look();
        wait(.1);
        if (look() != before) return true; // it moves by itself
        forgetSent();
        tapAt(middleOf(button));
        // Looks right after the tap and then every .1 seconds, the last time after .9, so a quick
        // answer costs no waiting.
        for (int i = 0; i < 10; ++i, wait(.1)) // words come one after the other
            if (sentAny() || look() != before) return true;
        return false;
    }
};

} // namespace

TEST_P(EachButton, IsAnsweredWhenItIsTapped) {
    // Whoever opens these answers their buttons, and here nobody does.
    static const std::set<std::string_view> OfOthers{"BossGangGift",   "BossItemTips",
                                                     "Consume",        "CopyActivityPop",
                                                     "CopyPopTips",    "InspireTips",
                                                     "CopyTeamInvite", "Keyboard",
                                                     "NetError",       "PVPResult",
                                                     "SetNumb",        "ShopBuyPop",
                                                     "VipShopBuyPop",  "LocalBattleGangMember"};
    // Buttons that are left out by the name built below: the screen, a space, the name of the
    // button and then all the texts in it without a gap. If a text on such a button changes, its
    // entry no longer fits and the button is tapped again.
    static const std::set<std::string_view> Chosen{"ChangeCareerLevel ",     "Chat 世界",       "changeFrame ",
                                                   "SingleCopyEnter 普通",   "Skill skill1001", "SkillSwitch skill1001",
                                                   "Compound 4级攻击宝石12", "Compound 最大",   "LocalBattle city4",
                                                   "ServerBattle city4",     "SearchPop 重置",  "SystemNotice 12级开启",
                                                   "Achievement 成就总览"};
    constexpr std::size_t Most = 12; // of one screen
    startsWith({"Arena", "Bag", "Chat", "Copy", "Forge", "Friend", "Guild", "Main", "Runes", "Shop", "Skill", "Task"});
    enterGame();
    int at = 0;
    for (const std::string& key : screens()) {
        // The position is counted first, also for screens that are then skipped. Otherwise the
        // parts would number the screens differently.
        if (at++ % Parts != GetParam() || OfOthers.contains(key)) continue;
        closeOpen();
        wait(2.6);                                           // some lead to another one when they close
        if (!the<RoleManager>().getHumanData()) enterGame(); // and some out of the game
        // Each button gets a screen that has just been opened, because the tap before may have
        // closed or changed it. The buttons are therefore searched again, and which finds the next
        // one by its place in the walk.
        for (std::size_t which = 0; which < Most; ++which) {
            closeOpen();
            open(key);
            wait(.6);
            auto buttons = buttonsOf(key);
            if (which >= buttons.size()) break;
            // The vector holds the Refs, so the button stays alive even if the tap closes its
            // screen.
            Button* button = buttons[which].get();
            std::string name = key + " " + button->name();
            walk(button, [&](Node* node) { name += node->shownText(); });
            if (Chosen.contains(name) || name.find("SkillItem") != name.npos) continue; // the latter are locked places
            // Read before the tap, for afterwards the button may have moved or left the scene.
            Point place = middleOf(button);
            EXPECT_TRUE(answers(button)) << name << " at " << place.x << ", " << place.y;
        }
    }
}
// The end of the range does not belong to it, so this gives 0 to 7. Changing Parts is enough to
// split the screens differently.
INSTANTIATE_TEST_SUITE_P(AllScreens, EachButton, testing::Range(0, EachButton::Parts));

// ---- what stays open tells the same as what is opened anew, whatever has come to pass meanwhile

namespace {

using Look = std::multiset<std::string>;

// A player who has many screens open at once.
class Onlooker : public AllScreens {
public:
    explicit Onlooker(double now) {
        server().startsWith.reset(); // he has claimed and used up what the day brings
        the<Clock>().stopByHand(now);
        // screens() leaves this one out, so it has to be opened by hand, before the game is
        // entered.
        open("NetState");
        enterGame();
        auto& messages = the<MsgManager>();
        // The former handler is copied into the new one and still called first, so messages go out
        // as before. It is put in after enterGame(), which is why what was asked on entering is
        // not repeated. It holds this, so it must not be called once the Onlooker is gone.
        messages.onSend = [this, before = messages.onSend](std::string_view name, ByteView frame) {
            before(name, frame);
            _asked.onSend(name, frame);
        };
    }
    // All that he has asked since he entered, so that the same answers come once more.
    void askAgain() {
        _asked.onMessage(nameHash("GCLoginRsp")); // as after a lost connection, but nothing has been answered
        _asked.askAgain();
    }
    // The test framework runs SetUp and TearDown just for tests that it has created itself, so
    // this object has to clean up on its own. The empty TestBody makes the class one that can be
    // created at all.
    ~Onlooker() override { TearDown(); }
    void TestBody() override {}
    using AllScreens::closeAll, AllScreens::cut, AllScreens::isOpen, AllScreens::open, AllScreens::screens,
        AllScreens::server, AllScreens::wait;

    // Opens all the screens first and then chooses the tab in each, so they lie above each other
    // as they would for a busy player. With tab 0 nothing is chosen and the screens stay as they
    // open.
    void show(const std::vector<std::string>& keys, int tab) {
        for (const std::string& key : keys) open(key);
        wait(1.2);
        for (const std::string& key : keys) choose(key, tab);
        wait(1.5);
    }
    // Disposes of each module too, so that nothing of its former state can show up in the new
    // look.
    void showAnew(const std::vector<std::string>& keys, int tab) {
        for (const std::string& key : keys) modules.close(key), modules.disposeModule(key);
        the<AlertManager>().clearAlertAll();
        show(keys, tab);
    }
    // The tabs beside the window, and those of its page.
    std::vector<Ref<Node>> tabsOf(const std::string& key) {
        std::vector<Ref<Node>> tabs;
        look(key, [&](Node* node) {
            if (dynamic_cast<TabButton*>(node) || dynamic_cast<TabGroup*>(node->parent())) tabs.emplace_back(node);
        });
        return tabs;
    }
    // He scrolls on, opens the lists of choices, sets numbers and begins to type.
    void use(const std::string& key) {
        look(key, [](Node* node) {
            if (auto* list = dynamic_cast<ScrollView*>(node)) {
                Point most = list->range();
                // Six tenths of the way, in whole numbers: a range of 101 leads to 61. This is
                // neither the start nor the end, so both a jump back and a jump to the end would
                // be seen.
                list->scroll({std::round(most.x * .6f), std::round(most.y * .6f)});
            }
            if (auto* box = dynamic_cast<EditBox*>(node)) box->setText("12");
            if (auto* number = dynamic_cast<SetNumbBar*>(node)) number->setCurCount(number->count() + 1);
            if (auto* choice = dynamic_cast<UIComboBoxEx*>(node)) choice->setButtonSelected(true);
            if (auto* choice = dynamic_cast<UIComboBox*>(node); choice && !choice->isOpen()) choice->showList();
            if (auto* choice = dynamic_cast<UIDownListBox*>(node); choice && !choice->isOpen()) choice->showList();
        });
    }
    // He taps a row of each list, a little below its first one.
    void chooseRows(const std::string& key) {
        // Gathered first, since a tap may change the tree. For the same reason each list is asked
        // below whether it is still running before it is tapped.
        std::vector<Ref<ListView>> lists;
        look(key, [&](Node* node) {
            if (auto* list = dynamic_cast<ListView*>(node)) lists.emplace_back(list);
        });
        for (const Ref<ListView>& list : lists) {
            // A short list has no row 3, then row 2 does. One that has neither is left alone.
            ListRow* row = list->row(3) ? list->row(3) : list->row(2);
            if (!row || !list->isRunning()) continue;
            Point at = row->toScreen({row->width() * .3f, row->height() / 2});
            if (!list->letsTouchesIn(at)) continue;
            std::vector<std::string> before = modules.openModules();
            tapAt(at);
            wait(.3);
            // A row may open another screen, which would cover the next list. What was open before
            // the tap stays.
            for (const std::string& other : modules.openModules())
                if (std::ranges::find(before, other) == before.end()) modules.close(other);
            the<AlertManager>().clearAlertAll();
        }
    }
    // What he has done there, by its kind and place.
    std::map<std::string, std::string> used(const std::string& key) {
        std::map<std::string, std::string> all;
        look(key, [&](Node* node) {
            std::string told;
            if (auto* list = dynamic_cast<ScrollView*>(node)) {
                // A list whose content fits cannot be scrolled, so it has nothing to keep.
                if (list->range() == Point{}) return;
                told = "scrolled to " + std::to_string(int(std::round(list->scroll().x))) + ", " +
                       std::to_string(int(std::round(list->scroll().y)));
            } else if (auto* box = dynamic_cast<EditBox*>(node)) told = box->text();
            else if (auto* number = dynamic_cast<SetNumbBar*>(node)) told = std::to_string(number->count());
            else if (auto* tick = dynamic_cast<CheckBox*>(node)) told = tick->selected() ? "on" : "off";
            else if (auto* plain = dynamic_cast<UIComboBox*>(node)) told = plain->isOpen() ? "open" : "closed";
            else if (auto* choice = dynamic_cast<UIComboBoxEx*>(node)) told = choice->isOpen() ? "open" : "closed";
            else if (auto* menu = dynamic_cast<UIDownListBox*>(node)) told = menu->isOpen() ? "open" : "closed";
            else return;
            Point at = node->toScreen({node->width() / 2, node->height() / 2});
            all[std::string(typeid(*node).name()) + " at " + std::to_string(int(at.x)) + ", " +
                std::to_string(int(at.y))] = told;
        });
        return all;
    }
    // Its texts and pictures, but for times that run.
    Look lookOf(const std::string& key) {
        // Each match becomes "#": "12:30:05" and "(15)" turn into "#", "5分20秒" into "##". So a
        // countdown looks the same at any moment, but one that appears or vanishes is still
        // noticed.
        static const std::regex Time(R"(\d+:\d\d(:\d\d)?|\d+(分|秒)|\(\d+\))");
        Look all;
        look(key, [&](Node* node) {
            for (Node* above = node->parent(); above; above = above->parent())
                if (dynamic_cast<ChatListView*>(above)) return; // others talk meanwhile
            auto* sprite = dynamic_cast<Sprite*>(node);
            std::string told = std::regex_replace(node->shownText(), Time, "#");
            // A node counts once: by its text, or by its picture if it shows no text.
            if (told.empty() && sprite) told = sprite->pictureName();
            if (!told.empty()) all.insert(told + (node->isGrey() ? " (grey)" : ""));
        });
        return all;
    }

private:
    Questions _asked;
    // Visits nothing if the screen is closed, so what is built on it comes back empty instead of
    // failing.
    template <class Visit> void look(const std::string& key, const Visit& visit) {
        auto* screen = isOpen(key) ? dynamic_cast<UIModule*>(modules.getModule(key)) : nullptr;
        if (screen && screen->getRoot()) walk(screen->getRoot(), visit);
    }
    // A number beyond the tabs does nothing. The callers drop such screens afterwards.
    void choose(const std::string& key, int tab) {
        auto tabs = tabsOf(key);
        if (tab <= 0 || tab >= int(tabs.size())) return;
        Node* chosen = tabs[std::size_t(tab)].get();
        Point at = chosen->toScreen({chosen->width() / 2, chosen->height() / 2});
        // Handed to the tab itself rather than to the scene, since many screens are open at once
        // and the topmost would catch the tap. Start and end lie at the same point, so it is a tap
        // and not a drag.
        for (auto phase : {TouchEvent::Began, TouchEvent::Ended}) // whatever lies above it
            chosen->touch({.phase = phase, .at = at, .start = at, .target = chosen});
    }
};

// Does not derive from AllScreens, as its tests create their players themselves, most of them a
// new one for each tab.
class OpenScreens : public testing::TestWithParam<int> {
public:
    static constexpr int Parts = 8; // each is a test of its own

protected:
    // Screens that follow something else: the main screen, whose parts stay; the place where the player is; others, who
    // come, grow and set out; and what he has chosen, though something else is on now.
    std::set<std::string_view> others{"MainIcon",
                                      "MainTopIcon",
                                      "MainTask",
                                      "MainMiniMap",
                                      "CopyInfo",
                                      "NetError",
                                      "Relive",
                                      "HomeIcon",
                                      "GangBattleTool",
                                      "PeakBattleShop",
                                      "ServerSelect",
                                      "OfflineAccounts",
                                      "Copy",
                                      "Copy3",
                                      "CopyMulti",
                                      "TeamPlatform",
                                      "GangApply",
                                      "Rank",
                                      "SignInAward",
                                      "ChildBirthEffect",
                                      "CrossServiceSale",
                                      "OpenServerActivity",
                                      "AllGrowthActivity"};
    // What moves by itself while the player looks on.
    static inline const std::set<std::string_view> Moving{"Copy",
                                                          "Copy3",
                                                          "CopyMulti",
                                                          "TeamPlatform", // rooms, which a lost connection leaves
                                                          "Copy2",        // the storeys of its tower come to rest whole
                                                          "MainTask",
                                                          "CopyInfo",
                                                          "BossShieldGift",
                                                          "GoldBattle",
                                                          "RoastInfo",
                                                          "OfflineAccounts",   // the world goes on
                                                          "CrossServiceSale",  // others bid, and the least bid grows
                                                          "AllGrowthActivity", // tasks that are done leave its list
                                                          "RoleList",
                                                          "FriendAdd",
                                                          "FriendAddNew"}; // others each time that they are asked for
    static std::string listed(const Look& look) {
        std::string all;
        for (const std::string& one : look) all += "\n  " + one;
        return all;
    }

    using Shown = std::function<void()>; // all of them anew
    // For each tab, lets passes() happen to a player whose screens are open, then compares what
    // they show with what they show when opened anew. The first round picks the screens of this
    // part, later ones go on with those that have the next tab, until none is left or mostTabs is
    // reached. The clock starts at now in each round.
    void expectTheSame(double now, const std::function<void(Onlooker&, const Shown&)>& passes, int mostTabs = 99) {
        std::vector<std::string> keys;
        for (int tab = 0; tab == 0 || (!keys.empty() && tab < mostTabs); ++tab) {
            Onlooker player(now);
            if (tab == 0) {
                int at = 0;
                for (const std::string& key : player.screens())
                    if (at++ % Parts == GetParam() && !others.contains(key)) keys.push_back(key);
            }
            // Drops screens that have closed and those without this tab: with tab 2 a screen with
            // two tabs goes, as its last one has the number 1. Dropped screens stay out of later
            // rounds too.
            auto keepThoseThatShowIt = [&] {
                std::erase_if(keys, [&](const std::string& key) {
                    return !player.isOpen(key) || (tab > 0 && int(player.tabsOf(key).size()) <= tab);
                });
            };
            player.show(keys, tab);
            player.wait(10); // some end by themselves
            keepThoseThatShowIt();
            // The second argument lets the event open all the screens anew in its midst, as a test
            // does while the connection is lost.
            passes(player, [&] {
                player.showAnew(keys, tab);
                keepThoseThatShowIt();
            });
            std::map<std::string, Look> stayed;
            // Must be read before showAnew() closes the screens. One that the event has closed
            // gives an empty Look here and so differs from its new one.
            for (const std::string& key : keys) stayed[key] = player.lookOf(key);
            player.showAnew(keys, tab);
            std::map<std::string, Look> anew;
            for (const std::string& key : keys) anew[key] = player.lookOf(key);
            // Opened a second time for comparison. Only if both new looks agree can a difference
            // to the old one be put down to the screen.
            player.showAnew(keys, tab);
            for (const std::string& key : keys)
                if (stayed[key] != anew[key] && anew[key] == player.lookOf(key)) { // else it is drawn by lot
                    Look gone, come;
                    // Counts how often a text occurs: if the old look has it twice and the new one
                    // once, it is listed once as gone.
                    std::ranges::set_difference(stayed[key], anew[key], std::inserter(gone, gone.end()));
                    std::ranges::set_difference(anew[key], stayed[key], std::inserter(come, come.end()));
                    ADD_FAILURE() << key << ", tab " << tab << ", still tells" << listed(gone) << "\nin place of"
                                  << listed(come);
                }
        }
    }
};

} // namespace

TEST_P(OpenScreens, FollowTheNewDay) {
    // It starts 120 seconds before midnight. The jump of 110 and the wait of 15 make 125, so the
    // day changes during the wait, with frames running, and not within the jump.
    expectTheSame(Date::at(2026, 12, 21, 23, 58, 0), [](Onlooker& player, const Shown&) {
        the<Clock>().advance(110);
        player.wait(15);
    });
}
TEST_P(OpenScreens, ComeThroughALostConnection) {
    expectTheSame(Date::at(2026, 12, 21, 20, 0, 0), [](Onlooker& player, const Shown&) {
        player.cut();
        player.wait(8);
    });
}
TEST_P(OpenScreens, FillUpOnceALostConnectionIsBack) {
    expectTheSame(Date::at(2026, 12, 21, 20, 0, 0), [](Onlooker& player, const Shown& showAnew) {
        // Set before the cut, so that the connection cannot come back at once. The screens are
        // opened anew while the server refuses, and what they lack must come in by itself during
        // the wait at the end.
        player.server().refuses = true;
        player.cut();
        showAnew();
        player.server().refuses = false;
        player.wait(10);
    });
}
TEST_P(OpenScreens, LoadAnewWhenAnAnswerIsLost) {
    // Added before expectTheSame() picks its screens.
    others.insert({"FriendAdd", "FriendAddNew"}); // draw anew, too
    others.insert("LinkGoto");                    // the ranking of flowers closes it
    auto loseAnswer = [](Onlooker& player, const Shown&) {
        // The connection stays up. Just the event is sent, and the screens have to ask again on
        // their own.
        the<EventManager>().dispatchEvent(EventName::NET_ANSWER_LOST);
        player.wait(3);
    };
    expectTheSame(Date::at(2026, 12, 21, 20, 0, 0), loseAnswer, 1); // some begin with their first tab again
}

// What he reads, types and sets stays under his eyes and hands, whatever comes meanwhile.
TEST_P(OpenScreens, StayAsTheyAreUsed) {
    std::vector<std::string> keys;
    for (int tab = 0; tab == 0 || !keys.empty(); ++tab) {
        Onlooker player(Date::at(2026, 12, 21, 20, 0, 0));
        if (tab == 0) {
            int at = 0;
            for (const std::string& key : player.screens())
                if (at++ % Parts == GetParam() && !Moving.contains(key)) keys.push_back(key);
        }
        player.show(keys, tab);
        player.wait(3);
        std::erase_if(keys, [&](const std::string& key) {
            return !player.isOpen(key) || (tab > 0 && int(player.tabsOf(key).size()) <= tab);
        });
        // Uses the screens, lets something pass and checks that what was set is still there. As
        // each call uses them again, one event does not spoil the check of the next: a number goes
        // up by one more before each.
        auto expectKept = [&](std::string_view when, const std::function<void()>& passes) {
            std::map<std::string, std::map<std::string, std::string>> before;
            for (const std::string& key : keys) player.use(key);
            player.wait(.6);
            // Read after a short wait, so that what was set has settled, and read back from the
            // nodes, so a limit that has cut a value down is no failure.
            for (const std::string& key : keys) before[key] = player.used(key);
            passes();
            for (const std::string& key : keys) {
                auto after = player.used(key);
                if (!player.isOpen(key)) continue; // it has ended by itself
                // Goes one way: what is new on the screen is no failure, what is gone or holds
                // something else is.
                for (const auto& [what, told] : before[key])
                    if (auto now = after.find(what); now == after.end() || now->second != told)
                        ADD_FAILURE() << key << ", tab " << tab << ": " << what << " was " << told << " and is "
                                      << (now == after.end() ? "gone" : now->second) << " after " << when;
            }
        };
        expectKept("the same answers", [&] {
            player.askAgain();
            player.wait(1);
        });
        expectKept("a gain", [&] {
            // Changes the role on the server, so the client learns of it through messages, as in
            // play.
            PracticePlayer& role = *player.server().player();
            for (int money : {RoleProp::gold, RoleProp::bindGold, RoleProp::bindTael}) role.addProp(money, 1000);
            role.addItem(0x20710004, 1);
            role.addProp(RoleProp::level, 1);
            player.wait(2);
        });
        expectKept("a lost connection", [&] {
            player.cut();
            player.wait(8);
        });
    }
}

// So does what he has chosen.
TEST_P(OpenScreens, KeepWhatIsChosen) {
    // One player for all the screens of this part, so closeAll() has to clear away the former
    // screen before the next.
    Onlooker player(Date::at(2026, 12, 21, 20, 0, 0));
    int at = 0;
    for (const std::string& key : player.screens()) {
        if (at++ % Parts != GetParam() || Moving.contains(key)) continue;
        player.closeAll();
        // The tabs are counted again in each round, since they are not known before show() has
        // opened the screen for tab 0.
        for (int tab = 0; tab == 0 || tab < int(player.tabsOf(key).size()); ++tab) {
            player.show({key}, tab);
            if (!player.isOpen(key)) break;
            player.chooseRows(key);
            player.wait(1);
            if (!player.isOpen(key)) break;
            // Compared with itself and not with a screen opened anew, which would have lost the
            // chosen row.
            Look before = player.lookOf(key);
            player.askAgain();
            player.wait(1);
            Look after = player.lookOf(key), gone, come;
            std::ranges::set_difference(before, after, std::inserter(gone, gone.end()));
            std::ranges::set_difference(after, before, std::inserter(come, come.end()));
            // Compares inside EXPECT_TRUE, so that a failure lists just the differences and not
            // both looks in full.
            EXPECT_TRUE(before == after) << key << ", tab " << tab << ", told" << listed(gone) << "\nand now tells"
                                         << listed(come);
        }
    }
}
INSTANTIATE_TEST_SUITE_P(AllScreens, OpenScreens, testing::Range(0, OpenScreens::Parts));
