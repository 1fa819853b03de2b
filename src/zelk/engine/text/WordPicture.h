#pragma once
#include "engine/draw/Picture.h"

#include <string_view>

namespace zk {

// Colours of drawn letters, from their upper to their lower edge.
struct LetterStyle {
    std::uint32_t top = 0xffffff;
    std::uint32_t bottom = 0xffffff;
    std::uint32_t edge = 0x1b2a33;
    float edgeWidth = 1.5f; // for letters of 24 points
    bool bold = true;
};

// Words that look like artwork: letters with a run of colour and an edge, as one picture.
Ref<Picture> drawLetters(std::string_view text, float fontSize, const LetterStyle& style);

// The same in one of the styles of the table of words: title, button, label, number, mark; column is
// a label that is written downwards.
Ref<Picture> drawWords(std::string_view text, std::string_view style, float fontSize);

} // namespace zk
