#pragma once
#include "module/UIModule.h"

namespace zk {

// Slides in when the wisdom book runs out soon, or has run out, and leads to it.
class WisdomRightTipsModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    void onBaseBtn();

    bool _isOver = false;
};

} // namespace zk
