#pragma once
#include "events/Values.h"
#include "loaddata/CopyHall.h"
#include "module/UIModule.h"
#include "module/modules/CopyModule/HallTable.h"

namespace zk {

class TabBar;
class TabRow;

// The hall of copies: a tab for those of one player and one for those of a team, a button for each copy, and its page.
class CopyModule : public UIModule {
public:
    bool checkCanOpen(const Data& loadData) override;
    void reOpenUpdate(const Data& loadData) override;

protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

    // What halls in another frame do their own way.
    virtual void addFrame(); // the window and a tab for each group
    virtual void markGroup(int group);
    virtual void showGroupRed(int group, bool state);
    virtual bool offers(const HallRow&) const { return true; }

    const HallRow* find(int row) const;
    const HallRow* firstOf(int group) const; // of a group in which one is open; all of them are shown then
    const HallRow* firstOfAll() const;
    bool onGroup(int group); // its tab was tapped; false when nothing in it is open
    void select(int row);

private:
    void onSelectPageEvent(const IndexEvent& event);
    void updateTopBtnList();
    void onRed(int redId, bool state);

    CopyData _loadData;
    int _row = 0; // that shows
    TabBar* _tabs = nullptr;
    Node* _buttons = nullptr;
    Ref<TabRow> _copies; // of the chosen group
    Ref<Node> _place;    // of the pages
};

} // namespace zk
