#pragma once
#include "loaddata/Boss.h"
#include "module/UIModule.h"

#include <deque>

namespace zk {

// A boss that the player follows is about to be back: a card for each, one after another.
class BossReliveModule : public UIModule {
public:
    void reOpenUpdate(const Data& loadData) override;

protected:
    void doLoad(const Data& loadData) override;

private:
    void showNext();
    void onGoto();

    std::deque<BossReliveData> _bossList; // the first one shows
    Ref<Node> _card;
};

} // namespace zk
