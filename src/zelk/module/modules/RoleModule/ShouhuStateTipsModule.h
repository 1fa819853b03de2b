#pragma once
#include "module/UIModule.h"

namespace zk {

// Slides in when the guardian has run out, or is about to.
class ShouhuStateTipsModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void onWorn();

    std::int64_t _end = 0; // of the guardian that it tells about
};

} // namespace zk
