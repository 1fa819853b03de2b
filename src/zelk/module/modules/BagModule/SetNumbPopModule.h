#pragma once
#include "loaddata/Bag.h"
#include "module/UIModule.h"

namespace zk {

class Button;
class Label;
class Slider;

// Asks for a number of pieces, from 1 to as many as there are.
class SetNumbPopModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void addItem(Node* window);
    void addSlider(Node* window);
    void addStepButton(Node* window, std::string_view image, float x, int direction);
    void press(int direction);
    void release();
    void step();
    void setCount(std::int64_t count);
    void onConfirm();

    SetNumbData _data;
    int _count = 1, _direction = 1;
    Ref<Slider> _slider;
    Ref<Node> _bubble;
    Ref<Label> _shown;
};

} // namespace zk
