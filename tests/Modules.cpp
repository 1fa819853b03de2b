/*
 * Tests how screens are opened, updated, kept and closed, and how events, queued screens and
 * spread work behave around them. Each test adds rows to the module table that lead to the small
 * classes registered here, then drives ModuleManager or UIManager. Those classes write what is
 * done to them into one shared list, and the order of its entries is what many checks compare.
 * Rows must be added before their screen is opened. Tests of kept screens also let time pass,
 * because removal happens on a timer.
 */
#include "base/Log.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/LayerManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "support/PlayerTest.h"
#include "tables/Module.h"

using namespace zk;

namespace {

// Outlives the single test, so the fixture's constructor empties it; a test that loops over cases
// has to do so itself.
std::vector<std::string> happened; // of all test screens, in order

// A screen that tells what is done to it.
class Probe : public UIModule {
public:
    // The base class comes first, because the label needs the root. With "close" the screen closes
    // itself in the middle of loading and still adds its label afterwards, which is the awkward
    // case that a later test checks for remains.
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        happened.push_back("load " + _moduleName);
        if (loadData.as<std::string>() == "close") closeSelf();
        _root->add<Label>("屏幕" + _moduleName);
    }
    void doUnLoad(const Data& loadData) override {
        UIModule::doUnLoad(loadData);
        happened.push_back("unload " + _moduleName);
    }
    void reOpenUpdate(const Data& loadData) override {
        // Adds the data to the entry, so opening A again with "!" gives "update A!".
        happened.push_back("update " + _moduleName + loadData.as<std::string>());
    }
    // Lets a test have an opening refused by passing "refuse"; other data, or none, is let
    // through.
    bool checkCanOpen(const Data& loadData) override { return loadData.as<std::string>() != "refuse"; }
};
// One without a view.
class Service : public Modulable {
    void doUnLoad(const Data&) override { happened.push_back("unload " + _moduleName); }
};
// Makes the class known by its path before the tests run. A row's classPath has to fit it:
// ".tests.Service" leads to "zelk/tests/Service.cpp".
const ClassEntry serviceEntry("zelk/tests/Service.cpp", []() -> Object* { return new Service; });
const ClassEntry probeEntry("zelk/tests/Probe.cpp", []() -> Object* { return new Probe; });

class Modules : public PlayerTest {
protected:
    Modules() { happened.clear(); }
    // Adds a row that leads to Probe on layer 12 and returns it by reference, so a test can change
    // it before opening. With aliveTime 0 a closed screen goes at once, a positive number keeps it
    // for that many seconds, and -1 keeps it for good.
    ModuleCfg& cfg(std::string name, double aliveTime = 0) {
        ModuleCfg& row = require<ModuleCfg>().add({0, std::move(name)});
        row.classPath = ".tests.Probe";
        row.onLayer = 12;
        row.aliveTime = aliveTime;
        return row;
    }
    ModuleManager& modules = the<ModuleManager>();
};

} // namespace

TEST_F(Modules, OpensUpdatesAndClosesByKey) {
    cfg("A");
    EXPECT_FALSE(open("Unknown"));
    EXPECT_TRUE(open("A"));
    EXPECT_TRUE(sees("屏幕A"));
    EXPECT_TRUE(open("A", std::string("!")));
    close("A");
    EXPECT_FALSE(sees("屏幕A"));
    EXPECT_FALSE(modules.getModuleState("A")) << "one that is not kept goes at once";
    EXPECT_EQ(happened, (std::vector<std::string>{"load A", "update A!", "unload A"}));
}

TEST_F(Modules, OneThatATapLeadsToComesUpFromBelow) {
    cfg("A"), cfg("B");
    open("A"), open("B");
    // Opening A again from code leaves the order as it is. The same call made from within a tap
    // brings A to the top, which texts() shows by naming it last.
    open("A");
    EXPECT_EQ(texts(), (std::vector<std::string>{"屏幕A", "屏幕B"}));
    auto* button = the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->add<Node>()->size(100, 100);
    button->onTap({button, [this] { open("A"); }});
    tapAt({50, 50});
    EXPECT_EQ(texts(), (std::vector<std::string>{"屏幕B", "屏幕A"}));
    button->remove();
}

TEST_F(Modules, ForcedOpeningMakesTheScreenAnewUnlessItIsKept) {
    for (double aliveTime : {0, 60}) {
        happened.clear();
        cfg("A", aliveTime);
        open("A");
        // Holding the old screen keeps its memory in use. Otherwise a new one could be made at the
        // same address and pass for the old one.
        Ref<Modulable> before = modules.getModule("A");
        EXPECT_TRUE(modules.open("A", {}, true));
        // A kept screen is unloaded and loaded again as the same object; with aliveTime 0 a new
        // object takes its place. The entries are the same in both cases.
        EXPECT_EQ(modules.getModule("A") == before.get(), aliveTime > 0);
        EXPECT_EQ(happened, (std::vector<std::string>{"load A", "unload A", "load A"}));
        close("A");
    }
}

TEST_F(Modules, ChainsRunAlsoWhenTheOpeningIsRefused) {
    cfg("A");
    cfg("B").closeWhenOpen = {"A"};
    cfg("C").openWhenClose = {"A"};
    open("A");
    // B is refused, yet its closeWhenOpen has already closed A. In the same way closing C, which
    // is not open, still runs its openWhenClose and brings A back.
    EXPECT_FALSE(open("B", std::string("refuse")));
    EXPECT_FALSE(modules.isOpen("A"));
    modules.close("C"); // never opened
    EXPECT_TRUE(modules.isOpen("A"));
}

TEST_F(Modules, ScreensThatNameEachOtherInTheirChainsComeToAnEnd) {
    cfg("A").closeWhenOpen = {"B"};
    cfg("B").openWhenClose = {"A"};
    open("B");
    // Opening A closes B, and closing B asks for A again, which is already on its way. The chain
    // must stop there with A alone open, instead of calling itself without end.
    open("A");
    EXPECT_EQ(modules.openModules(), std::vector<std::string>{"A"});
    cfg("C").closeWhenOpen = {"D"};
    cfg("D").closeWhenOpen = {"C"};
    open("C");
    open("D");
    EXPECT_TRUE(isOpen("D") && !isOpen("C"));
}

TEST_F(Modules, ForcedOpeningThatIsRefusedClosesIt) {
    cfg("A");
    open("A");
    // The forced opening first closes the running screen and then asks whether it may open. The
    // refusal leaves a closed state behind, unlike a plain close with aliveTime 0, after which
    // there is no state at all.
    EXPECT_FALSE(modules.open("A", std::string("refuse"), true));
    EXPECT_EQ(modules.getModuleState("A"), ModuleManager::MODULE_CLOSED) << "as after each refusal";
    EXPECT_FALSE(sees("屏幕A"));
}

TEST_F(Modules, OneOnALayerThatIsntThereIsSeenAllTheSame) {
    cfg("A").onLayer = 77;
    open("A");
    EXPECT_TRUE(sees("屏幕A"));
}

TEST_F(Modules, AnotherStructThanIsTakenIsAnError) {
    struct Taker : Object {
        // Starts at -1 so that three cases can be told apart: never called, called with 5, and
        // called with the 0 that stands in for data of the wrong type.
        int number = -1;
        void take(const int& to) { number = to; }
    };
    Ref<Taker> taker = new Taker;
    the<EventManager>().addEventListener("Number_Event", taker.get(), &Taker::take);
    std::string log;
    LogSink before = setLogSink([&log](std::string_view line) { log += line; });
    the<EventManager>().dispatchEvent("Number_Event", 5);
    EXPECT_EQ(log, "");
    the<EventManager>().dispatchEvent("Number_Event", std::string("5"));
    EXPECT_NE(log.find("Number_Event"), std::string::npos);
    log.clear();
    // Data is not converted between types: an int read as float gives 0 and a log line that names
    // the type held.
    EXPECT_EQ(Data(5).as<float>(), 0);
    EXPECT_NE(log.find("int"), std::string::npos);
    // The sink writes into a local string, so the former one has to be back before this test ends.
    setLogSink(std::move(before));
    EXPECT_EQ(taker->number, 0);
    the<EventManager>().removeAll(taker.get());
}

TEST_F(Modules, KeptOnesGoOneATickAfterTheirTime) {
    for (const char* name : {"A", "B", "C"}) {
        cfg(name, 30);
        open(name);
        close(name);
    }
    cfg("Ever", -1);
    open("Ever");
    close("Ever");
    // Looks for outdated screens every 10 seconds and removes one at each look. All three are due
    // after 30 seconds, yet they go one by one: 3 are left at 25 seconds, 2 at 35, 1 at 45 and
    // none at 55.
    modules.setAutoDestroyModule(true, 10);
    auto left = [&] {
        return modules.getModuleState("A").has_value() + modules.getModuleState("B").has_value() +
               modules.getModuleState("C").has_value();
    };
    int expected[] = {3, 2, 1, 0};
    wait(25);
    for (int count : expected) {
        EXPECT_EQ(left(), count);
        wait(10);
    }
    EXPECT_TRUE(modules.getModuleState("Ever"));
}

TEST_F(Modules, KeptOneShowsItsContentOnce) {
    cfg("A", 60);
    for (int i = 0; i < 3; ++i) {
        open("A");
        close("A");
    }
    open("A");
    // Four openings must leave one label, not four. If the module is missing, the count is 0 and
    // the check fails without touching a null pointer.
    EXPECT_EQ(modules.getModule("A") ? module<UIModule>("A").getRoot()->children().size() : 0, 1u);
}

TEST_F(Modules, OneMayCloseItselfWhileItLoads) {
    cfg("A");
    cfg("B", 60);
    // The opening counts as a success although the screen has closed itself by the time the call
    // returns.
    EXPECT_TRUE(open("A", std::string("close")));
    EXPECT_TRUE(open("B", std::string("close")));
    EXPECT_FALSE(modules.isOpen("A"));
    EXPECT_FALSE(modules.isOpen("B"));
    open("B");
    EXPECT_EQ(module<UIModule>("B").getRoot()->children().size(), 1u) << "nothing is left of the first opening";
    close("B");
    modules.setAutoDestroyModule(true, 10);
    // Closing itself also starts the time of a kept screen: 60 seconds and a few looks of the
    // timer fit into 80.
    wait(80);
    EXPECT_FALSE(modules.getModuleState("B"));
}

TEST_F(Modules, ClosesTheOpenOnesOfALayer) {
    cfg("A");
    cfg("B").onLayer = 13;
    cfg("C");
    for (const char* name : {"A", "B", "C"}) open(name);
    // The first list names the layers, the second the screens to spare. B stays because it is on
    // layer 13, C because it is spared.
    modules.closeAllModuleOnLayers({12}, {"C"});
    EXPECT_FALSE(modules.isOpen("A"));
    EXPECT_TRUE(modules.isOpen("B"));
    EXPECT_TRUE(modules.isOpen("C"));
}

TEST_F(Modules, OneWithoutAViewEndsOnce) {
    cfg("A").classPath = ".tests.Service";
    open("A");
    close("A");
    EXPECT_EQ(happened, (std::vector<std::string>{"unload A"}));
}

TEST_F(Modules, QueuedScreensOpenInTurnAndEndWithTheGame) {
    for (const char* name : {"A", "B", "C"}) {
        cfg(name);
        // The first one opens at once, as nothing is in its way; each of the others waits for the
        // close before it.
        the<UIManager>().pushWaitingOpenModule(name);
    }
    EXPECT_EQ(modules.openModules(), std::vector<std::string>{"A"});
    close("A");
    EXPECT_EQ(modules.openModules(), std::vector<std::string>{"B"});
    // Empties the queue as well, so closing B no longer brings up C.
    clearManagers(); // the player leaves
    close("B");
    EXPECT_TRUE(modules.openModules().empty());
}

TEST_F(Modules, QueuedScreensKeepWhatTheyTellWhenOneOfTheirNameComesOutOfTurn) {
    cfg("A"), cfg("B");
    auto& queue = the<UIManager>();
    queue.pushWaitingOpenModule("B");
    // B is open, so this A waits with its "close". Opening A by hand neither uses up the waiting
    // entry nor changes its data, and the later push without data does not replace it. Once A and
    // B are closed, the waiting A loads and closes itself at once, which gives the last two
    // entries.
    queue.pushWaitingOpenModule("A", std::string("close"));
    open("A");
    queue.pushWaitingOpenModule("A"); // the others wait until it has closed
    close("A");
    close("B");
    EXPECT_EQ(happened, (std::vector<std::string>{"load B", "load A", "unload A", "unload B", "load A", "unload A"}));
}

TEST_F(Modules, SpreadWorkGoesToTheScreenThatAsksNow) {
    std::vector<int> done;
    Ref<Service> closed = new Service, present = new Service;
    auto push = [&](Service* screen, int item) {
        the<UIManager>().pushDelayUpdateData<int>("rows", {screen, [&](int it) { done.push_back(it); }}, item);
    };
    for (int i = 1; i <= 3; ++i) push(closed.get(), i);
    // Long enough for the first item but not for all three. Items 2 and 3 must be dropped once
    // their screen is disposed of and another one uses the same key.
    wait(.03);
    closed->dispose();
    for (int i = 11; i <= 12; ++i) push(present.get(), i);
    wait(.1);
    EXPECT_EQ(done, (std::vector{1, 11, 12}));
    EXPECT_FALSE(the<SchedulerCaller>().hasCaller("rows"));
}

TEST_F(Modules, PagesComeApartOverFramesAndDropTheirPictures) {
    constexpr std::string_view Alone = "image/hecheng_juese.png", Shared = "image/fuben_heidi.png";
    Ref<Node> stage = the<LayerManager>().getLayer(LAYER::FRAME_LAYER)->add<Node>();
    auto* elsewhere = stage->add<Sprite>(Shared);
    Ref<BasePage> page = new BasePage(stage.get());
    page->load();
    Ref<Node> icon = page->getRoot()->add<Sprite>(Alone);
    page->getRoot()->add<Sprite>(Shared);
    for (std::string_view picture : {Alone, Shared}) page->pushTextureKey(picture);
    int called = 0;
    // Takes the address of the reference, which is emptied when its turn comes, so the variable
    // has to live until then.
    page->pushToDelayDispose(&icon);
    page->pushToDelayDispose(&icon); // empty by then
    page->pushToDelayDispose([&] { ++called; });
    frame();
    page->unload();
    page->dispose();
    // From here one waiting entry is dealt with per frame: the icon, then the reference that is
    // empty by now and still takes up its frame, then the callback. The root goes in the fourth
    // frame, after everything that was pushed.
    frame();
    EXPECT_FALSE(icon);
    frame();
    EXPECT_EQ(called, 0);
    frame();
    EXPECT_EQ(called, 1);
    EXPECT_TRUE(page->getRoot());
    frame();
    EXPECT_FALSE(page->getRoot());
    // A picture leaves the cache with the page unless something else still shows it; the sprite
    // made at the start keeps the shared one.
    EXPECT_FALSE(the<PictureCache>().find(Alone));
    EXPECT_TRUE(the<PictureCache>().find(Shared));
    elsewhere->remove();
    stage->remove();
}
