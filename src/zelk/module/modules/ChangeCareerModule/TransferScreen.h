#pragma once
#include "events/World.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/MoneyBar.h"

namespace zk {

// Base of the transfer's screens: over a darkened world that hardly moves, with the player's money.
class TransferScreen : public UIModule {
protected:
    virtual void show(const Data&) {} // what it is opened for

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        show(loadData);
        updateMoney(_root.get());
        the<UIManager>().addUIShowEffect(_root.get(), {this, [this](const TouchEvent&) { onClose(); }});
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
    }
    void doUnLoad(const Data& loadData) override {
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
        UIModule::doUnLoad(loadData);
    }
};

} // namespace zk
