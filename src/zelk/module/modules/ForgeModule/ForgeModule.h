#pragma once
#include "module/UIModule.h"

namespace zk {

class TabBar;

// Where equipment is made better, a page for each way.
class ForgeModule : public UIModule {
public:
    bool checkCanOpen(const Data& loadData) override;

protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    bool onSelectTab(const std::string& name);
    void setSelect(int page);
    void checkRedWidget(int page);

    TabBar* _tabs = nullptr;
    Ref<Node> _place; // of the pages
};

} // namespace zk
