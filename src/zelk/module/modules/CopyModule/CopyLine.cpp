/*
 * Turns each part of a line, in order, into a run of rich text.
 */
#include "module/modules/CopyModule/CopyLine.h"

namespace zk::CopyLine {

std::vector<TextRun> runsOf(const std::vector<LinePart>& parts) {
    std::vector<TextRun> runs;
    for (const LinePart& part : parts) {
        TextRun run{.text = part.text, .size = float(part.size), .picture = part.file, .scale = .8f};
        // A lone "." is parsed as a probe: only if it comes back alone was the colour understood,
        // else the run keeps its default.
        if (auto colour = RichText::parse("#" + part.color + "."); colour.size() == 1 && colour[0].text == ".")
            run.color = colour[0].color;
        runs.push_back(std::move(run));
    }
    return runs;
}

} // namespace zk::CopyLine
