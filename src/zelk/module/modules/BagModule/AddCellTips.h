#pragma once
#include "loaddata/Bag.h"
#include "module/UIModule.h"
#include "protocol/Player.h"

namespace zk {

class NumInputLabel;
class RichText;
class Window;

// Opens more places of the bag or the warehouse for keys; bound gold pays for those that are missing.
class AddCellTips : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&AddCellTips::onGCItemChangeNotify, isRegister);
    }
    void doLoad(const Data& loadData) override;

private:
    void showNormal();
    void showQuestion();
    void onCount(std::int64_t count);
    void showKeys();
    void onGCItemChangeNotify(const GCItemChangeNotify&) { showKeys(); }
    std::int64_t missingKeys() const;
    void onOpen();
    void pay();

    AddCellData _data;
    int _baseCost = 1; // keys for a place
    int _most = 1;     // places that are still closed
    Window* _window = nullptr;
    Ref<Node> _content;
    NumInputLabel* _count = nullptr;
    Ref<RichText> _keys;
};

} // namespace zk
