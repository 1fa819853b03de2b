#pragma once
#include "engine/Movie.h"
#include "engine/Node.h"

#include <vector>

namespace zk {

// The player under the titles that a transfer takes and gives, over the attributes that it brings.
class LeftRolePanel : public NodeOf<LeftRolePanel> {
public:
    static constexpr Size Panel{380, 560};
    explicit LeftRolePanel(int transfer);

protected:
    void entered() override;
    void exiting() override;

private:
    void addBonus(int transfer);

    Node* _figure;
    std::vector<Ref<MoviePlayer>> _players;
};

void addTitles(Node* to, int transfer, Point middle); // the old one, an arrow, and the new one

} // namespace zk
