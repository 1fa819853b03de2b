#pragma once
#include "events/Values.h"
#include "loaddata/CopyHall.h"
#include "module/UIModule.h"

namespace zk {

class Button;
class TabBar;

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

private:
    void select(int row);
    bool onSelectTab(const std::string& name);
    void onSelectPageEvent(const IndexEvent& event);
    void updateTopBtnList();
    void onRed(int redId, bool state);

    CopyData _loadData;
    int _row = 0; // of the page table that shows
    TabBar* _tabs = nullptr;
    Node* _buttons = nullptr;
    Ref<Node> _place; // of the pages
};

} // namespace zk
