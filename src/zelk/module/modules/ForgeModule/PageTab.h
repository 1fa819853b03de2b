#pragma once
#include "module/common/choice/TabRow.h"

namespace zk {

// The one tab above an anvil: it names what is done there, and has a red dot while something can be.
class PageTab : public NodeOf<PageTab, TabRow> {
public:
    PageTab(std::string_view text, int page);
    void updateRed();

private:
    int _page;
};

} // namespace zk
