#pragma once
#include "engine/Node.h"

namespace zk {

class AttrList;
class BaseConsumePanel;
class BaseUpgradeViewPanel;
class Label;

// A growth system as it is and on its next step, what its next level gives, and all that raising it takes. A tap beside
// it closes it.
class GrowthAdvancePanel : public NodeOf<GrowthAdvancePanel> {
public:
    explicit GrowthAdvancePanel(int type);
    void update();
    void cheer(); // a level has been won
    BaseConsumePanel* consumePanel() const { return _consume; }

private:
    int _type;
    Node* _stage;
    BaseUpgradeViewPanel* _forms;
    AttrList* _props;
    Label* _giftTitle;
    Node* _gifts;
    BaseConsumePanel* _consume;
};

} // namespace zk
