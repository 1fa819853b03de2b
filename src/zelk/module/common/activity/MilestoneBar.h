#pragma once
#include "module/common/item/ItemCell.h"

#include <cstdint>
#include <string>
#include <vector>

namespace zk {

class ProgressBar;

struct Milestone {
    std::int64_t needs = 0; // more than the one before
    Prize prize{};
    bool got = false;
    std::string text{}; // below it, in place of what it takes
};

// How far somebody has come on a way with prizes: a bar with a notch for each, its prize above and what it takes below.
//
//     _way = _root->add<MilestoneBar>(500.f)->pos(0, -60);
//     _way->show({{100, prize, true}, {500, other}}, process);
class MilestoneBar : public NodeOf<MilestoneBar> {
public:
    // The notches stand evenly, the last one at the end; before the first there may be a stretch of another length.
    explicit MilestoneBar(float length, float firstStretch = 0);

    MilestoneBar* show(const std::vector<Milestone>& milestones, std::int64_t process);
    float percent() const; // of the bar that is filled

private:
    float placeOf(std::size_t index, std::size_t count) const; // of a notch, from the bar's left end

    float _firstStretch;
    ProgressBar* _bar;
    Ref<Node> _notches;
};

} // namespace zk
