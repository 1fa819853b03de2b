#pragma once
#include "events/Bag.h"
#include "module/UIModule.h"

namespace zk {

class ScrollView;

// What the player could raise now, beside the left edge of the screen.
class ElevateTipsModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void createList();
    void updateData();
    void onClickKey(const TipsKeyEvent& event);
    void onClear();

    Ref<Node> _window;
    Ref<ScrollView> _list;
};

} // namespace zk
