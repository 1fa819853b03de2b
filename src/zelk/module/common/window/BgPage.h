#pragma once
#include "core/Processable.h"
#include "engine/Node.h"
#include "events/Module.h"
#include "module/common/choice/TabButton.h"

#include <string>
#include <vector>

namespace zk {

class TabBar;

struct BgPageOptions {
    std::string title = "word/juese_zi_juese.png"; // picture, or a text or its key
    Callback<void()> closeFunc{};
    bool isShowShield = false; // keeps touches from what lies below
    std::vector<BgTab> tabList{};
    Callback<bool(int tab)> checkShow{};                // false: no such tab
    Callback<bool(int tab)> checkOpen{};                // false: it can't be chosen
    Callback<void(int tab, int btnIndex)> onTouchTab{}; // it has been chosen
    int selectIndex = 0;                                // at the start, 0 for none
    int btnIndex = 0;                                   // handed on to onTouchTab
};

// The large window with a column of tabs at its right side. A screen makes it, loads it, and shows in onTouchTab what
// belongs to the tab:
//
//     _page = new BgPage(_root.get());
//     _page->load({.title = "word/x.png",
//                  .closeFunc = {this, &X::closeSelf},
//                  .tabList = Tabs,
//                  .onTouchTab = {this, &X::showTab},
//                  .selectIndex = 1});
class BgPage : public Processable {
public:
    static constexpr Size WindowSize{1190, 695};

    explicit BgPage(Node* container) : _container(container) {}
    void load(BgPageOptions options);
    void dispose() override;
    void registerAll(bool isRegister) override;

    void selectIndex(int index, int btnIndex = 0);
    int getSelectIndex() const { return _curIndex; }
    void setBtnListVisible(bool to);
    bool getBtnListVisible() const;
    void setTabRed(int index, bool state); // "bg_page_update_red_state" does the same

private:
    void show();
    void updateCellRed(const TabRedEvent& event) { setTabRed(event.index, event.state); }

    Ref<Node> _container, _panelNode;
    Ref<TabBar> _tabs; // named by their numbers
    BgPageOptions _data;
    int _curIndex = 0;
};

} // namespace zk
