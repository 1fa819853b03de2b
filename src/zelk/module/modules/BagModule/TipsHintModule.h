#pragma once
#include "loaddata/Bag.h"
#include "module/UIModule.h"

namespace zk {

class CheckBox;

// A line that slides in at the right edge, with a button that does what whoever opened it wants.
class TipsHintModule : public UIModule {
public:
    bool checkCanOpen(const Data& loadData) override; // not while the player wants no more of its kind

protected:
    void doLoad(const Data& loadData) override;

private:
    void onGo();

    TipsHintData _data;
    Ref<CheckBox> _noTips;
};

} // namespace zk
