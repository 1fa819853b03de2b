#pragma once
#include "engine/Node.h"

namespace zk {

class Label;

// How much the player has of a currency, behind its icon, from their left end on. It keeps itself current.
class MoneyLabel : public NodeOf<MoneyLabel> {
public:
    explicit MoneyLabel(int currency); // its property key

protected:
    void entered() override;
    void exiting() override;

private:
    void show();

    int _currency;
    Label* _amount;
};

} // namespace zk
