#pragma once
#include "events/Values.h"
#include "module/common/TabScreen.h"

namespace zk {

// The character screen: what the player is and wears, his bag, titles, fashions and soul.
class RoleModule : public TabScreen {
public:
    RoleModule();

    bool checkCanOpen(const Data&) override { return true; } // the player himself can always be seen

protected:
    int askedPage(const Data& loadData) const override;
    bool isReady(const Page& page) override;
    Data dataFor(const Page& page, const Data& asked) override;
    void beforePage(const Page& page) override;
    bool isRed(const Page& page) override;
    void registerAll(bool isRegister) override;
    void doUnLoad(const Data& loadData) override;

private:
    void onFashions();
    void checkRedWidget(const IndexEvent& page) { updateRed(page.index); }
};

} // namespace zk
