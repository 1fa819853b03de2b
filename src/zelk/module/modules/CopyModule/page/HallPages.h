#pragma once
#include "base/Callback.h"
#include "base/Geometry.h"
#include "protocol/Player.h"
#include "protocol/Records.h"
#include "state/copy/CopySceneManager.h"

#include <vector>

namespace zk {
class Node;
class Sprite;
} // namespace zk

// What the pages of the halls of copies have in common. They don't know in which hall they are shown.
namespace zk::CopyHall {

void close();                       // whichever is open
bool enter(const CopyEntry& entry); // and closes it once the player is on his way; a refusal has told its reason
// True when a sale of entries was open while his VIP level changed. It is closed, and the page opens it anew.
bool endsSale(const GCPlayerDataUpdata& changes);
void showSweepResult(const std::vector<Reward>& rewards);
// A sweep that takes no time takes scrolls, or gold for those that are missing.
void askForScrolls(int copyId, std::string title, const Callback<void()>& sweep);
Node* addSweepHint(Node* parent, const Node* sweep); // swings at the left of the button of a sweep that is worth it
Sprite* addScene(Node* parent, std::string_view picture, Size size); // fills it; what stands over is left out

} // namespace zk::CopyHall
