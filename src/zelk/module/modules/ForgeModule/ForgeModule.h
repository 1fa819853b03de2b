#pragma once
#include "module/common/TabScreen.h"

namespace zk {

// Where equipment is made better, a page for each way.
class ForgeModule : public TabScreen {
public:
    ForgeModule();

protected:
    int askedPage(const Data& loadData) const override;
    void beforePage(const Page& page) override;
    bool isRed(const Page& page) override;
    void registerAll(bool isRegister) override;
    void doUnLoad(const Data& loadData) override;

private:
    void checkRedWidget(int page);
};

} // namespace zk
