#pragma once
#include "events/Forge.h"
#include "module/common/TabScreen.h"

#include <map>

namespace zk {

// Where items and equipment are made out of others.
class CompoundModule : public TabScreen {
public:
    CompoundModule();

protected:
    int askedPage(const Data& loadData) const override;
    bool isRed(const Page& page) override;
    void registerAll(bool isRegister) override;

private:
    void close();
    void onRed(const CompoundRedEvent& red);

    std::map<int, bool> _red; // by kind of item
};

} // namespace zk
