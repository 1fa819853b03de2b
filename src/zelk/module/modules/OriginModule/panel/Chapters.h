#pragma once
#include "engine/Node.h"

#include <string>

namespace zk {

struct OriginConfig;
struct SkillConfig;

inline constexpr const char* ChapterNames[] = {"初源篇", "战源篇", "真源篇", "本源篇", "祖源篇"};
inline constexpr int Chapters = 5;
inline std::string chapterPicture(int chapter) { return "image/benyuan_qiu" + std::to_string(chapter) + ".png"; }

const SkillConfig* originSkill(const OriginConfig& origin);                    // of the player's career
std::string originSkillWords(int skillId, int level, std::string_view colour); // rich text on a dark ground
void addOriginGround(Node* root); // what both pages stand on; it takes all touches

} // namespace zk
