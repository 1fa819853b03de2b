#pragma once
#include "engine/text/TextLayout.h"
#include "module/modules/BagModule/EquipAttrs.h"
#include "module/util/Palette.h"

namespace zk {

// Colours of the tips of equipment, which stand on dark ground.
namespace EquipColor {
inline constexpr Color Label = Palette::COLOR_Q_9, Value = Palette::COLOR_NEW_10, Missing = Palette::COLOR_NEW_14,
                       Special = Palette::COLOR_Q_T_Q_4, Enchanted = Palette::COLOR_Q_4;
}

struct EquipTextOptions {
    const EquipAttrs* other = nullptr; // compared section by section
    int flyStep = 0;                   // of who wears it
    bool isOthers = false;             // another player's: his growth systems aren't known
};
// All attributes of a piece with their headings, stars, gems and notes.
std::vector<TextRun> equipTipsText(const ItemData& piece, const EquipAttrs& attrs, const EquipTextOptions& options);

// One of the five stars that show how far an ordinary piece is intensified.
std::string_view starOfLevel(int star, int level);

} // namespace zk
