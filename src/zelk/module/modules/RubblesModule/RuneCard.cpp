/*
 * Fills a card with a rune's icon, its name and level in the quality's colour, and a wrapped text.
 * The configuration is looked up before anything is added, so a false result leaves the card
 * untouched.
 */
#include "module/modules/RubblesModule/RuneCard.h"

#include "engine/Label.h"
#include "engine/RichText.h"
#include "module/common/item/RunesCells.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/growth/RubblesManager.h"

#include <algorithm>

namespace zk {

bool addRune(Node* card, const Ref<ItemData>& rune, float textWidth) {
    const RuneConfig* cfg = the<RubblesManager>().getRuneCfg(rune->getItemId());
    if (!cfg) return false;
    constexpr float TextX = 112;
    // A level below 1 counts as 1, which also keeps level - 1 from wrapping round as an index
    // below.
    std::size_t level = std::size_t(std::max(1, rune->getLevel()));
    auto* cell = card->add<RunesCells>(RunesOptions{.noShowName = true});
    cell->setLayoutData(1, 1)->setItemDatas({{1, rune}})->rendCells()->touchable(false);
    cell->pos(14, (card->height() - RunesCells::WIDTH) / 2);
    card->add<Label>(cfg->name + "Lv." + std::to_string(level), 20, GameUtil::getQualityRGB(cfg->quality, 2))
        ->anchor(0, .5f)
        ->pos(TextX, card->height() - 24);
    // Attributes come first; past their end the description is used, held at its last entry: with
    // no attributes and three descriptions, level 5 gives index min(5, 3) - 1 = 2.
    std::string text = level <= cfg->attr.size() ? RubblesManager::getRubblesAttrDesc(cfg->attr[level - 1])
                       : cfg->desc.empty()       ? ""
                                                 : cfg->desc[std::min(level, cfg->desc.size()) - 1];
    card->add<RichText>(text, 16.f, Palette::COLOR_NEW_5)
        ->wrap(textWidth)
        ->anchor(0, 1)
        ->pos(TextX, card->height() - 42);
    return true;
}

} // namespace zk
