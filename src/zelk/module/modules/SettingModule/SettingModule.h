#pragma once
#include "engine/CheckBox.h"
#include "module/BasePage.h"
#include "module/Modulable.h"

#include <map>

namespace zk {

// The settings: a window with a page for the system and one for what the hero does by himself. Each opening builds it
// afresh, so that it shows what is set now.
class SettingModule : public Modulable {
protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    bool showPage(int index);
    void onClose();

    Ref<Node> _root;
    std::map<int, Ref<BasePage>> _pages; // that have been shown since it opened
    BasePage* _current = nullptr;
};

} // namespace zk
