#pragma once
#include "engine/Node.h"
#include "protocol/Records.h"

// The parts of the screens that end a copy with stars and rewards on a band across the screen.
namespace zk::CopyRewards {

void addBand(Node* root, std::string_view title); // with the title above it
void addStars(Node* root, int lit);               // above that; a glow turns behind them when one is lit
void addTitle(Node* root);                        // of the rewards
// At most eight, four to a row, which fly in one after another. The first one may be marked as that of a first pass.
void addCells(Node* root, const std::vector<Reward>& rewards, bool marksFirst = false);

inline constexpr float HintY = -121, ButtonsY = -184; // below the rewards, and below the band
inline constexpr Size ButtonSize{150, 65};

} // namespace zk::CopyRewards
