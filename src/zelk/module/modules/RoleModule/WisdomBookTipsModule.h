#pragma once
#include "module/UIModule.h"
#include "protocol/Player.h"

namespace zk {

class Countdown;
class Label;

namespace WisdomBook {
void askToBuy(std::string_view alertType);   // nothing while no shop sells it
bool isIn(const GCPlayerDataUpdata& update); // its end has changed
} // namespace WisdomBook

// The wisdom book: what it gives, how long it still lasts, and more of its time for gold.
class WisdomBookTipsModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void addWords(Node* window);
    void lasts(int seconds);
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& update);

    Ref<Label> _state;
    Ref<Countdown> _time;
};

} // namespace zk
