#pragma once
#include "engine/Node.h"

#include <string>
#include <vector>

namespace zk {

class ListView;
class TabButton;

// A column of tabs, each with a picture of its icon and one of its name. It stands beside a window of level 1, and
// where not all have room, a half one shows that there are more:
//
//     _tabs = _root->add<TabBar>();
//     _tabs->onSelect({this, &SkillModule::onTab})->loadTabs(tabs);
//     _tabs->setSelected("1"); // asks onTab, which shows the page
class TabBar : public NodeOf<TabBar> {
public:
    struct Pictures {
        std::string normal{}, selected{};
    };
    struct Tab {
        std::string name{};
        Pictures icons{}, fonts{};
    };

    static constexpr float Height = 605;

    explicit TabBar(float height = Height);
    // Asked for each tap and each setSelected, for the marked tab too. True marks the tab, false leaves all as it is.
    TabBar* onSelect(Callback<bool(const std::string& name, int position)> handler) {
        return _onSelect = std::move(handler), this;
    }
    TabBar* loadTabs(std::vector<Tab> tabs,
                     std::string_view selected = {}); // in place of the present ones; tells nobody
    void setSelected(std::string_view name);
    void mark(std::string_view name); // asks nobody; an unknown name leaves all unmarked
    const std::string& getSelected() const { return _selected; }
    void setRedPointFun(std::string_view tab, bool state, bool pulses = false); // by its name
    void setRedPointFun(int tab, bool state);                                   // the one so named, else that place

private:
    int find(std::string_view name) const; // from 1, 0 for none
    void bringIntoView(int position);

    float _height;
    ListView* _list;
    std::vector<Tab> _tabs;
    std::vector<Ref<TabButton>> _buttons;
    std::string _selected;
    Callback<bool(const std::string&, int)> _onSelect;
};

} // namespace zk
