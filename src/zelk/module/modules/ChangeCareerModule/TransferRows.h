#pragma once
#include "base/Geometry.h"
#include "tables/ChangeCareer.h"

#include <string_view>

namespace zk {

class Node;

// What a career transfer brings, in rows that the player scrolls sideways. Each starts at the left end of its node.
void addSkillRow(Node* to, const std::vector<TransCareerConfig::Skill>& skills, float width,
                 bool isStep = false); // with an arrow from the first to the second, which are all there are
void addEquipRow(Node* to, const std::vector<ItemId>& pieces, float width, bool hasNames);
// A heading, and a place of that height below it; `y` goes on to what comes next.
Node* addTransferPart(Node* to, std::string_view title, float width, float height, float gap, float& y);
void addSkillFrame(Node* to, std::string_view icon, std::string_view text, Point middle); // its text is below

} // namespace zk
