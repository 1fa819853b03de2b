#pragma once
#include "engine/CheckBox.h"
#include "module/Modulable.h"
#include "module/PageHost.h"

namespace zk {

// The settings: a window with a page for the system and one for what the hero does by himself. Each opening builds it
// afresh, so that it shows what is set now.
class SettingModule : public Modulable {
protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void showPage(int index);
    void onClose();

    Ref<Node> _root;
    Node* _place = nullptr; // of the pages
    PageHost _pages;
};

} // namespace zk
