#pragma once
#include "module/BasePage.h"
#include "module/modules/TipsModule/TipsQueue.h"

namespace zk {

class TipsShowAttrProcessor;

// A property of the player that has risen.
struct AttrTip {
    int attrKey = 0;
    std::int64_t attrValue = 0; // by how much
    std::string attrKeyImg{};   // picture of its name
};

// Tells what has made the player stronger: the gains rise at the left of the screen, below each other.
class TipsShowAttrPanel : public BasePage {
public:
    TipsShowAttrPanel();

    void addWaitQueueWord(AttrTip tip) { _queue->push(std::move(tip)); }
    void checkShowWord() { _queue->check(); }
    void dispose() override;

protected:
    void doLoad(const Data& loadData) override;
    void onUnload() override;

private:
    void show(const AttrTip& tip, int index);

    Ref<TipsQueue<AttrTip>> _queue;
    Ref<TipsShowAttrProcessor> _processor;
};

} // namespace zk
