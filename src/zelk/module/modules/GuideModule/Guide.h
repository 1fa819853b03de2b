#pragma once
#include "module/modules/GuideModule/GuideBase.h"

#include <map>

namespace zk {

// A guide on its way through its steps. All that a step names happens at once; the first that ends, ends the step.
class Guide : public Disposable {
public:
    bool load(int guideId);
    void startGuide(int step = 1);
    void nextStep();
    void jumpToStep(int step = 0); // 0 past its end
    void stopGuide();
    void dispose() override;

private:
    void onItemDone(int itemId);
    Ref<GuideBase> createItem(int itemId) const;
    void disposeItems();

    int _id = 0;
    GuideConfig _cfg;
    int _step = 0;  // 0 before the first one
    int _begun = 0; // steps, so that one that ends while it begins is told
    std::map<int, Ref<GuideBase>> _items;
};

} // namespace zk
