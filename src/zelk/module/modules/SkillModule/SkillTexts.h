#pragma once
#include "engine/text/TextLayout.h"

namespace zk {

struct SkillConfig;

// What the page for raising skills writes about them, as rich text. SkillUpPanel follows the links in it.
namespace SkillTexts {

std::string getSkillTypeName(int skillType);
std::string getSkillName(int skillId); // of a realm's skill with its level
int getLevel(int skillId);             // of any skill, 0 for one that the player lacks
int getMaxLevel(int skillId);
std::vector<TextRun> getSkillSourceTb(const SkillConfig& skill); // how it is won; nothing where there is no such way
std::vector<TextRun> getSkillDesceTb(int skillId);

} // namespace SkillTexts
} // namespace zk
