#pragma once
#include "loaddata/Bag.h"
#include "module/UIModule.h"

namespace zk {

class NumInputLabel;
class RichText;
class Window;

// Opens more places of the bag or the warehouse for keys; bound gold pays for those that are missing.
class AddCellTips : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    void showNormal();
    void showQuestion();
    void onCount(std::int64_t count);
    std::int64_t missingKeys() const;
    void onOpen();
    void pay();

    AddCellData _data;
    int _baseCost = 1; // keys for a place
    int _most = 1;     // places that are still closed
    Window* _window = nullptr;
    Ref<Node> _content;
    NumInputLabel* _count = nullptr;
    RichText* _keys = nullptr;
};

} // namespace zk
