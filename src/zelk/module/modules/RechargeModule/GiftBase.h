#pragma once
#include "module/UIModule.h"

namespace zk {

class Button;
class Sprite;

// Base of popups that offer something to be bought: a window, a button to pay and one to close. A subclass adds its own
// in initWindow, after the base's.
class GiftBase : public UIModule {
public:
    void doLoad(const Data& loadData) override;

protected:
    void build() override { initWindow(); }
    virtual void initWindow();
    virtual void onGetHandler() {} // the pay button was tapped

    Ref<Sprite> _window;
    Ref<Button> getBtn;
    Ref<Button> _closeBtn;
};

} // namespace zk
