#pragma once
#include "engine/Node.h"

#include <string>

namespace zk {

inline constexpr const char* ChapterNames[] = {"初源篇", "战源篇", "真源篇", "本源篇", "祖源篇"};
inline constexpr int Chapters = 5;
inline std::string chapterPicture(int chapter) { return "image/benyuan_qiu" + std::to_string(chapter) + ".png"; }

void addOriginGround(Node* root); // what both pages stand on; it takes all touches

} // namespace zk
