/*
 * Opens a small practice screen with two pages in it and checks, by words added to one shared
 * string, in what order pages are made, loaded, shown, chosen, hidden and unloaded. The fixture
 * enters the screen in the module table before a test opens it. The screen makes a place node and
 * hands it, with a page's name and data, to its host. Reading the string through take() empties
 * it, so a comparison covers just the steps since the one before.
 */
#include "base/Log.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "module/BasePage.h"
#include "module/UIModule.h"
#include "support/PlayerTest.h"
#include "tables/Module.h"

using namespace zk;

namespace {

std::string happened; // to the test pages, in order

class Told : public BasePage {
public:
    explicit Told(Node* container) : BasePage(container) { happened += "made "; }
    void showPage() override {
        BasePage::showPage();
        happened += "shown ";
    }
    void hidePage() override {
        BasePage::hidePage();
        happened += "hidden ";
    }
    void onChosen(const Data& loadData) override { happened += "for" + loadData.as<std::string>() + " "; }

protected:
    // A root without a parent would put "load without a place" into the string and fail the
    // comparisons, so the page must be in its place before it loads.
    void doLoad(const Data& loadData) override {
        happened += _root->parent() ? "load " : "load without a place ";
        // The page outlives a closing of its screen, so the label of the former load has to go
        // first.
        _root->removeChildren();
        _root->add<Label>("这是第" + loadData.as<std::string>() + "页");
        // Closes the screen from within its own page's load; the test expects the showing to be
        // finished before the page is hidden.
        if (loadData.as<std::string>() == "close") the<ModuleManager>().close("Shell");
    }
    void onUnload() override { happened += "unload "; }
};
class Other : public BasePage {
public:
    explicit Other(Node* container) : BasePage(container) { _root->add<Label>("另一页"); }
};
ZK_PAGE(Told)
ZK_PAGE(Other)

class Shell : public UIModule {
public:
    void choose(std::string_view page, const std::string& data = "1") { _pages.show(page, _place, data); }
    const PageHost& pages() const { return _pages; }

protected:
    void createInfoPage() override { _place = _root->add<Node>(); } // anew with each opening
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        choose("Told", loadData.as<std::string>());
    }
    Node* _place = nullptr;
};
const ClassEntry shellEntry("zelk/tests/Shell.cpp", []() -> Object* { return new Shell; });

class Pages : public PlayerTest {
protected:
    Pages() {
        happened.clear();
        ModuleCfg& row = require<ModuleCfg>().add({0, "Shell"});
        row.classPath = ".tests.Shell";
        row.onLayer = 12;
        row.aliveTime = 30;
    }
    std::string take() { return std::exchange(happened, ""); }
    Shell& shell() { return *static_cast<Shell*>(the<ModuleManager>().getModule("Shell")); }
};

} // namespace

TEST_F(Pages, LiveWithTheirScreen) {
    open("Shell", std::string("1"));
    EXPECT_EQ(take(), "made load shown for1 ");
    shell().choose("Other");
    EXPECT_EQ(take(), "hidden ");
    EXPECT_TRUE(sees("另一页") && !sees("这是第1页"));
    // Data 2 reaches onChosen but not doLoad, as the page is still loaded; hence for2 in the
    // string while the label still says page 1.
    shell().choose("Told", "2");
    EXPECT_EQ(take(), "shown for2 ") << "it is still loaded";
    EXPECT_TRUE(sees("这是第1页") && !sees("另一页"));

    the<ModuleManager>().close("Shell");
    EXPECT_EQ(take(), "hidden unload ");
    open("Shell", std::string("3"));
    EXPECT_EQ(take(), "load shown for3 ") << "the same page, in its place before it loads";
    EXPECT_TRUE(sees("这是第3页"));

    // The Ref keeps the object alive over the disposal, so that it can still be asked.
    Ref<BasePage> page = shell().pages().current();
    the<ModuleManager>().close("Shell");
    the<ModuleManager>().disposeModule("Shell");
    EXPECT_TRUE(page->isDisposed());
}

TEST_F(Pages, MayCloseTheirScreenWhileTheyLoad) {
    open("Shell", std::string("close"));
    EXPECT_EQ(take(), "made load shown forclose hidden unload ");
    EXPECT_FALSE(the<ModuleManager>().isOpen("Shell"));
    EXPECT_FALSE(sees("这是第close页"));
}

TEST_F(Pages, OneThatIsntThereIsToldOf) {
    open("Shell", std::string("1"));
    // The assignment keeps just the last logged line; the former sink goes back before the checks,
    // so that later tests log as before.
    auto former = setLogSink([](std::string_view line) { happened = line; });
    shell().choose("NobodysPage");
    setLogSink(former);
    EXPECT_NE(happened.find("NobodysPage"), std::string::npos);
    EXPECT_TRUE(sees("该功能尚未开放，敬请期待"));
    shell().choose("Other");
    EXPECT_FALSE(sees("该功能尚未开放，敬请期待"));
    EXPECT_TRUE(PageEntry::toldTwice().empty());
}
