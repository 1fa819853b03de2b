/*
 * Runs the whole client against a practice server in one process and lets a test act on it through
 * what is drawn. The constructor stops the clock and builds the game; from then on wait() moves
 * time, frame by frame. seen() walks the node tree and lists the texts that nothing covers, and
 * finding or tapping a text rests on that list. Messages are copied into _sent as they leave.
 * TearDown() takes the client apart and fails the test for what is left behind.
 */
#include "support/PlayerTest.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "base/Resources.h"
#include "core/Seed.h"
#include "core/Tables.h"
#include "engine/Clip.h"
#include "engine/DeviceStore.h"
#include "engine/EditBox.h"
#include "engine/ScrollView.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "engine/Window.h"
#include "engine/draw/Picture.h"
#include "module/Game.h"
#include "module/common/window/Window.h"
#include "practice/PracticeServer.h"
#include "practice/PracticeTransport.h"
#include "state/LoginManager.h"
#include "state/player/Once.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"
#include "tables/Module.h"

#include <filesystem>
#include <iostream>

namespace zk {
namespace {

constexpr double Frame = 1 / 60.;
constexpr double Start = 1714521600; // a morning in May

// One window without a display serves all tests of a run. It stays, since the drivers drop what they hold when they
// end.
AppWindow& offscreen() {
    static AppWindow* const window = new AppWindow({.width = 1280, .height = 720, .hidden = true});
    return *window;
}

class StandIn : public Modulable {
public:
    Data openedWith;

protected:
    void doLoad(const Data& loadData) override { openedWith = loadData; }
};
// This path and the class path in standIn() belong together; whoever changes one must change the
// other.
const ClassEntry standInEntry("zelk/tests/support/StandIn.cpp", []() -> Object* { return new StandIn; });

// Where nothing that lies below the node shows through it: the frame of a window, and what is plain all over.
Rect hiding(const Node* node) {
    Rect all{0, 0, node->width(), node->height()}, none;
    // A node that is even slightly translucent lets through what is below, so it hides nothing.
    if (node->opacity() < 255) return none;
    if (auto* fill = dynamic_cast<const ColorLayer*>(node)) return fill->fill().a == 255 ? all : none;
    if (auto* sprite = dynamic_cast<const Sprite*>(node)) {
        const Rect& part = sprite->part();
        if (!sprite->picture() || !sprite->picture()->opaque) return none;
        // The part is in fractions of the node: an x of .25 and a width of .5 on a node 200 wide
        // hide 100 points, beginning at 50.
        return {part.x * all.width, part.y * all.height, part.width * all.width, part.height * all.height};
    }
    auto* frame = dynamic_cast<const Sprite9*>(node);
    auto* window = dynamic_cast<const Window*>(node->parent());
    // The background of a window counts as plain whatever its picture is; another frame counts
    // only if its picture is opaque. The test for a null frame must stay in front, since the
    // picture's name is read from it.
    bool isPlain =
        frame && ((window && window->getBg() == frame) || the<PictureCache>().get(frame->pictureName())->opaque);
    return isPlain ? all : none;
}

bool isHidden(const Node* node) {
    // The ancestors count too: a node whose own flag says visible is still hidden below a parent
    // that is not.
    for (; node; node = node->parent())
        if (!node->visible()) return true;
    return false;
}

// Who takes another struct than he is given has a fault that no player would see at once.
void onLog(std::string_view line) {
    std::cerr << line << "\n";
    if (line.starts_with("error [data]")) ADD_FAILURE() << line;
}

} // namespace

PlayerTest::PlayerTest() : _client(std::make_unique<Client>()), _server(std::make_shared<PracticeServer>()) {
    setLogSink(onLog);
    // Chance is the same each time. With --gtest_shuffle it is another, and --gtest_random_seed brings that back.
    seedRandom(unsigned(testing::UnitTest::GetInstance()->random_seed()));
    offscreen();
    DeviceStore::defaultFile = ":memory:";
    // An empty set is not the same as none: createRole() resets the value altogether.
    startsWith({});
    the<Clock>().stopByHand(Start);
    the<Scene>().resize({1280, 720});
    _game = std::make_unique<Game>(std::make_unique<PracticeTransport>(_server));
    the<MsgManager>().timeToHandle = 10; // answers come in the same frame however busy the machine is
    the<MsgManager>().onSend = [this](std::string_view name, ByteView frame) {
        // The view doesn't own its bytes, so they are copied to be read after the call.
        _sent.push_back({std::string(name), Bytes(frame.begin(), frame.end())});
    };
}

PlayerTest::~PlayerTest() { setLogSink({}); }

void PlayerTest::TearDown() {
    // A second call finds no client and does nothing.
    if (!_client) return;
    the<MsgManager>().onSend = {};
    // The order matters. The game goes first, so that what it owns can sign off before the lists
    // of leftovers are read. These are asked of the client and need it alive, while nodes can be
    // counted only once it has gone.
    _game.reset();
    for (const std::string& left : the<EventManager>().forgotten())
        ADD_FAILURE() << "a listener of the event " << left << " has outlived its owner";
    for (const std::string& left : the<MsgManager>().forgotten())
        ADD_FAILURE() << "a handler of the message " << left << " has outlived its owner";
    for (const std::string& left : the<SchedulerCaller>().forgotten())
        ADD_FAILURE() << "the timer " << left << " has outlived its owner";
    _client.reset();
    EXPECT_EQ(Node::alive(), 0) << "nodes are left after the client has ended";
}

bool PlayerTest::open(std::string_view moduleName, const Data& loadData) {
    bool opened = the<ModuleManager>().open(moduleName, loadData);
    frame();
    return opened;
}

void PlayerTest::standIn(std::initializer_list<std::string_view> moduleNames) {
    for (std::string_view name : moduleNames)
        require<ModuleCfg>().add({0, std::string(name)}) = {.classPath = ".tests.support.StandIn"};
}

const Data& PlayerTest::openedWith(std::string_view moduleName) const {
    static const Data none;
    auto* opened = dynamic_cast<StandIn*>(the<ModuleManager>().getModule(moduleName));
    if (!opened) ADD_FAILURE() << moduleName << " is not open";
    return opened ? opened->openedWith : none;
}

// ---- eyes

std::vector<PlayerTest::Seen> PlayerTest::seen() const {
    std::vector<Seen> all;
    // Visits the nodes in drawing order: children with a negative z, the node itself, then its
    // other children. So whatever is already in the list lies below the node at hand.
    auto look = [&](auto& self, Node* node, Rect window, bool isClear) -> void {
        if (!node->visible() || (node->cascadesOpacity() && node->opacity() <= 0)) return;
        // Below a translucent parent or a stencil a node no longer covers anything, but its texts
        // are still listed.
        isClear = isClear && (!node->cascadesOpacity() || node->opacity() == 255) && !dynamic_cast<StencilNode*>(node);
        // A clipping node narrows the window for itself and all its descendants; what lies outside
        // is neither seen nor able to hide.
        if (dynamic_cast<ClipNode*>(node) || dynamic_cast<ScrollView*>(node))
            window = window.intersected(node->toScreen().apply(node->contentBox()));
        for (const Ref<Node>& child : node->children())
            if (child->z() < 0) self(self, child.get(), window, isClear);
        Rect place = node->toScreen().apply(Rect{0, 0, node->width(), node->height()}).intersected(window);
        if (Rect own = hiding(node); isClear && !own.empty()) {
            Rect hidden = node->toScreen().apply(own).intersected(window);
            // A text goes only if it is covered entirely: one that reaches from 10 to 50 stays
            // under a cover from 0 to 40, and goes under one from 0 to 60.
            std::erase_if(all, [&](const Seen& below) { return below.place.intersected(hidden) == below.place; });
        }
        if (std::string text = node->shownText(); !text.empty() && node->opacity() > 0 && !place.empty())
            all.push_back({node, text, place});
        for (const Ref<Node>& child : node->children())
            if (child->z() >= 0) self(self, child.get(), window, isClear);
    };
    look(look, the<Scene>().root(), {0, 0, the<Scene>().size().width, the<Scene>().size().height}, true);
    return all;
}

std::vector<std::string> PlayerTest::texts() const {
    std::vector<std::string> all;
    for (const Seen& entry : seen()) all.push_back(entry.text);
    return all;
}

bool PlayerTest::sees(std::string_view text) const { return find(text) != nullptr; }

void PlayerTest::waitFor(std::string_view text, int seconds) {
    EXPECT_TRUE(comes([&] { return sees(text); }, seconds)) << text << " of " << testing::PrintToString(texts());
}

Node* PlayerTest::find(std::string_view text, int which) const {
    std::vector<Seen> all = seen();
    std::vector<Node*> exact, holding;
    // From the topmost text down, with exact matches before those that merely hold the text. If
    // "Buy all" is drawn above "Buy", a search for "Buy" still gives "Buy" as number 1 and "Buy
    // all" as number 2. A number below 1 or beyond the last gives null.
    for (auto entry = all.rbegin(); entry != all.rend(); ++entry) {
        if (entry->text == text) exact.push_back(entry->node);
        else if (entry->text.find(text) != std::string::npos) holding.push_back(entry->node);
    }
    exact.insert(exact.end(), holding.begin(), holding.end());
    return which >= 1 && std::size_t(which) <= exact.size() ? exact[std::size_t(which) - 1] : nullptr;
}

Node* PlayerTest::findNamed(std::string_view name) const {
    // A parent is tried before its children. Only the visible flag counts here, so the node found
    // may be covered or off the screen, unlike one from find().
    auto look = [&](auto& self, Node* node) -> Node* {
        if (!node->visible()) return nullptr;
        if (node->name() == name) return node;
        for (const Ref<Node>& child : node->children())
            if (Node* found = self(self, child.get())) return found;
        return nullptr;
    };
    return look(look, the<Scene>().root());
}

// ---- hands

void PlayerTest::tap(std::string_view text, int which) {
    if (Node* node = find(text, which)) return tap(node);
    std::string all;
    for (const std::string& other : texts()) all += "\n  " + other;
    ADD_FAILURE() << "nothing to tap says " << text << "; in sight are:" << all;
}

void PlayerTest::tap(Node* node) {
    ASSERT_TRUE(node && !isHidden(node));
    tapAt(node->toScreen(Point{node->width() / 2, node->height() / 2}));
}

// He sees what has come of his last tap before the next one: no double tap.
void PlayerTest::tapAt(Point screen) {
    while (the<Scene>().isSecondTap(screen)) frame();
    press(screen);
    frame();
    release(screen);
    frame();
}

void PlayerTest::doubleTap(std::string_view text) { doubleTap(find(text)); }
void PlayerTest::doubleTap(Node* node) {
    ASSERT_TRUE(node && !isHidden(node));
    Point at = node->toScreen(Point{node->width() / 2, node->height() / 2});
    // Goes round tapAt(), which would wait until the second tap no longer counts as one. The point
    // is worked out once, so the second tap lands there even if the first has moved the node. The
    // two presses are .2 seconds apart.
    for (int taps = 0; taps < 2; ++taps) press(at), release(at), wait(.2);
}

void PlayerTest::press(Point screen) { the<Scene>().touch(TouchEvent::Began, screen); }
void PlayerTest::release(Point screen) { the<Scene>().touch(TouchEvent::Ended, screen); }

void PlayerTest::drag(Point from, Point to, double time) {
    press(from);
    // A time of .21 gives 12 steps. Even a time of 0 gives two, and the last move is the whole way
    // to the end point.
    int steps = std::max(2, int(time / Frame));
    for (int i = 1; i <= steps; ++i) {
        frame();
        the<Scene>().touch(TouchEvent::Moved, from + (to - from) * (float(i) / float(steps)));
    }
    release(to);
    frame();
}

void PlayerTest::type(std::string_view text) {
    if (!EditBox::focused()) {
        // Children are searched before the node itself. If no box is visible, the tap fails on
        // null, and the check for the focus then ends the method.
        auto look = [&](auto& self, Node* node) -> Node* {
            if (!node->visible()) return nullptr;
            for (const Ref<Node>& child : node->children())
                if (Node* found = self(self, child.get())) return found;
            return dynamic_cast<EditBox*>(node);
        };
        tap(look(look, the<Scene>().root()));
    }
    EditBox* box = EditBox::focused();
    ASSERT_TRUE(box) << "no box takes the text " << text;
    // The new text replaces the old one instead of being added to it.
    box->clear();
    box->insertText(text);
    box->confirm();
    frame();
}

void PlayerTest::wait(double seconds) {
    // Without the small tolerance, a rest left by rounding could add a frame of almost no length.
    // A wait of .02 makes two frames, of 1/60 and 1/300 of a second.
    for (double left = seconds; left > 1e-9; left -= Frame) {
        double step = std::min(left, Frame);
        // The clock moves first, so that the frame already runs at the new time.
        the<Clock>().advance(step);
        _game->frame(step);
    }
}

void PlayerTest::resize(Size points) { the<Scene>().resize(points); }

void PlayerTest::shot(std::string_view name) {
    std::filesystem::path folder = std::filesystem::path(resourceRoot()) / "../build/gallery";
    std::filesystem::create_directories(folder);
    Size points = the<Scene>().size();
    ASSERT_TRUE(offscreen().shot((folder / (std::string(name) + ".png")).string(), points));
}

// ---- the server

std::vector<ByteView> PlayerTest::framesOf(std::string_view name) const {
    std::vector<ByteView> frames;
    for (const Sent& entry : _sent) {
        ByteView frame = entry.frame;
        std::uint64_t number;
        // readNumber() takes the message number off the front of this view, which leaves the body
        // that decode() wants. The views point into _sent and must not be used after forgetSent().
        if (entry.name == name && readNumber(frame, number)) frames.push_back(frame);
    }
    return frames;
}

void PlayerTest::startsWith(std::set<std::string> features) { _server->startsWith = std::move(features); }

void PlayerTest::enterGame() {
    the<LoginManager>().enterAtOnce();
    for (int i = 0; i < 10 && !the<RoleManager>().getHumanData(); ++i) frame();
    ASSERT_TRUE(the<RoleManager>().getHumanData()) << "the practice server lets nobody in";
    wait(.1); // for what the managers have asked for
    // Drops what the entry itself has sent, so that sent() and last() begin with the test's own
    // messages.
    forgetSent();
}

void PlayerTest::enterMainScreen(double seconds, int scene) {
    enterGame();
    the<ModuleManager>().open("World");
    // With 0 no world is asked for, and he stays where he came in.
    if (scene) the<WorldManager>().enterWorld({.worldId = scene});
    the<ModuleManager>().open("Main");
    isFirstTime("LuckyCardEnter"); // he has seen the invitation, which comes by itself
    wait(seconds);
    close("OfflineAccounts");
    wait(.2);
    close("OfflineOnlineTips");
    wait(.1);
}

void PlayerTest::createRole() {
    // Must come before the role is made, and replaces the empty set from the constructor.
    server().startsWith.reset();
    open("NetState");
    open("ServerSelect");
    wait(1);
    the<LoginManager>().setAccount("somebody new");
    tap("登录");
    wait(1);
    tap("剑灵");
    wait(.1);
    type("青衫客");
    // Returns right after the tap; the caller has to wait for what comes of it.
    tap("创建");
}

} // namespace zk
