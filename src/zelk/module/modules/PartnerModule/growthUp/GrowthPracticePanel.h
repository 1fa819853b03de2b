#pragma once
#include "engine/Node.h"

namespace zk {

class Button;
class Label;
class PriceLabel;
class RichText;

// Practising with a growth system makes all that it gives stronger, for taels. A tap beside it closes it.
class GrowthPracticePanel : public NodeOf<GrowthPracticePanel> {
public:
    explicit GrowthPracticePanel(int type);
    void updatePanel();
    void cheer(); // a level has been won

private:
    void practise();

    int _type;
    Label *_level, *_limit;
    RichText* _gain;
    PriceLabel* _price;
    Button* _practise;
};

} // namespace zk
