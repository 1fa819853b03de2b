#pragma once
#include "module/BasePage.h"

namespace zk {

class ListRow;
class ListView;

struct HelpInfoPageData {
    std::vector<std::string> infoList{}; // rich texts, of which links lead away
    Callback<void()> closeFunc{};        // its owner disposes the page there
    std::string title{};                 // a text or its key
    float opacity = 125;                 // of what covers the screen around it
};

// Rules or help texts in a window that scrolls. Screens that are no window themselves put it beside what it explains:
//
//     _help = new HelpInfoPage(_root.get());
//     _help->load(HelpInfoPageData{.infoList = {L("boss_help")}, .closeFunc = {this, &BossPanel::closeHelp}});
//     _help->setPosition(260, -240);
class HelpInfoPage : public BasePage {
public:
    using BasePage::BasePage;

    void updatePage(const HelpInfoPageData& data);
    void resetInfoList(const HelpInfoPageData& data) { _infoList = data.infoList; } // seen from the next update on
    void setPosition(float x, float y) { pos(x, y); }

protected:
    void doLoad(const Data& loadData) override;

private:
    void fillRow(ListRow& row);

    std::vector<std::string> _infoList;
    Ref<ListView> _list;
};

} // namespace zk
