#pragma once
#include "module/UIModule.h"
#include "module/common/choice/TabBar.h"

#include <optional>
#include <span>

namespace zk {

// A screen that nearly fills the window, with a column of tabs, each of which shows a page. A screen tells its pages in
// a table; what a tab needs to open is a function of the player's:
//
//     const TabScreen::Page Pages[] = {{1, "CompoundPage", 307, {"image/a.png"}, {"word/a.png"}}, ...};
//     class CompoundModule : public TabScreen {
//     public:
//         CompoundModule() : TabScreen("word/hecheng_zi_hecheng.png", Pages) {}
//     };
class TabScreen : public UIModule {
public:
    struct Page {
        int number;                        // by which load data and events tell it
        std::string_view name;             // its class
        int funcId = 0;                    // that opens it, 0 for always open
        TabBar::Pictures icons{}, words{}; // of its tab; a page without them is only reached by its number
    };

    bool checkCanOpen(const Data& loadData) override; // tells the player why not
    void reOpenUpdate(const Data& loadData) override; // shows what it is asked for now

protected:
    // A page can also be switched by an event with its number, if the screen has one.
    TabScreen(std::string_view title, std::span<const Page> pages, std::string_view selectEvent = {});

    virtual int askedPage(const Data&) const { return 0; }                 // 0 for the first that is open
    virtual bool isReady(const Page&) { return true; }                     // false: it shows later, by select()
    virtual Data dataFor(const Page&, const Data& asked) { return asked; } // for its load and its onChosen
    virtual bool hasTab(const Page& page) const { return !page.icons.normal.empty(); }
    virtual void beforePage(const Page&) {}
    virtual bool mayLeave(int) { return true; }       // false: the tap is forgotten, and select() may follow later
    virtual bool isRed(const Page&) { return false; } // its tab wants a red dot

    void loadTabs(); // again, where hasTab answers otherwise now
    void select(int number);
    int getSelected() const { return _selected; }
    void updateRed(int number);

    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    const Page* find(int number) const;
    const Page* firstPage(const Data& loadData) const;
    bool onSelectTab(const std::string& name);
    void show(int number);

    std::string_view _title, _selectEvent;
    std::span<const Page> _table;
    TabBar* _tabs = nullptr;
    Ref<Node> _place; // of the pages
    Data _asked;      // what the screen was opened with, for its first page
    int _selected = 0;
    bool _wasOpen = false;
};

} // namespace zk
