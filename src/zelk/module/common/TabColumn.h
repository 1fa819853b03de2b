#pragma once
#include "engine/ListView.h"
#include "module/common/TabButton.h"

namespace zk {

// The tabs beside a large window. Where not all have room, a half one shows that there are more.
class TabColumn : public NodeOf<TabColumn, ListView> {
public:
    static constexpr float Height = 605;

    TabColumn(); // its place is that of its top
    TabButton* addTab(BgTab tab, bool backsWord = false);
    void bringIntoView(int place); // from 1
};

} // namespace zk
