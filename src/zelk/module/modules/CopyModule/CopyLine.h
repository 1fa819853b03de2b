#pragma once
#include "engine/RichText.h"
#include "loaddata/Copy.h"

namespace zk::CopyLine {

// Pieces of a line as rich text shows them.
std::vector<TextRun> runsOf(const std::vector<LinePart>& parts);

} // namespace zk::CopyLine
