#pragma once
#include "engine/Node.h"

#include <string>
#include <vector>

namespace zk {

// Two figures side by side on their pedestals, with their names and stages: as somebody is, and as he can become.
class BaseUpgradeViewPanel : public NodeOf<BaseUpgradeViewPanel> {
public:
    struct Model {
        std::string spineName{}, name{};
        std::string stage{}; // such as "二阶"; empty for none
    };

    explicit BaseUpgradeViewPanel(float gap, float nameHeight = 222); // from one middle to the other
    void createTwoSpine(const Model& now, const Model& next);         // one without a model stays empty

private:
    class Column;
    Column *_now, *_next;
};

} // namespace zk
