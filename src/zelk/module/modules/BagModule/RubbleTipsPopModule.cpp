/*
 * Shows the tips of one rune: name, level, type, effect and the tower floor that unlocks it.
 * doLoad lays down a shield that closes the tips and calls fill only when there is an item with a
 * rune config. fill measures the effect text first, because the height of the background, and with
 * it the position of nearly everything else, depends on that.
 */
#include "module/modules/BagModule/RubbleTipsPopModule.h"

#include "base/Format.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "loaddata/Bag.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/RunesCells.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/growth/RubblesManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(RubbleTipsPopModule)

namespace {

constexpr float Width = 286, Lowest = 227, Highest = 520, Header = 113, Footer = 66, Margin = 26;
constexpr float FromTop = 126;
constexpr std::string_view Green = "#2fcd2f", Line = "#common2plist/tongyong_fengexian.png";
constexpr Color Source{110, 216, 251, 255};

} // namespace

void RubbleTipsPopModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    NodeUtil::newShield(_root.get(), {this, &RubbleTipsPopModule::closeSelf}, 128);
    const auto* data = loadData.find<RubbleTipsPopData>();
    const RuneConfig* cfg =
        data && data->itemData ? the<RubblesManager>().getRuneCfg(data->itemData->getItemId()) : nullptr;
    if (cfg) fill(*data->itemData, *cfg);
}

void RubbleTipsPopModule::fill(const ItemData& rune, const RuneConfig& cfg) {
    int level = std::max(1, rune.getLevel());
    // Past the end of a list its last entry holds.
    auto atLevel = [level](const auto& byLevel) {
        // At level 5 a list of three gives index 2, its last entry. The level is at least 1, but
        // an empty list would break the index, so callers check for that first.
        return byLevel[std::size_t(std::min(level, int(byLevel.size()))) - 1];
    };
    std::string words;
    // Attributes take precedence over the written description. With neither, the text stays empty
    // and the tip gets its lowest height.
    if (!cfg.attr.empty()) words = RubblesManager::getRubblesAttrDesc(atLevel(cfg.attr), Green, Green);
    else if (!cfg.desc.empty()) words = std::string(Green) + atLevel(cfg.desc);
    Ref<RichText> text = new RichText(words, 16);
    text->lineSpacing(10)->wrap(Width - 2 * Margin);
    // A text of 100 gives 120 + 113 + 66 = 299; beyond 520 the list scrolls.
    float height = std::clamp(text->height() + 20 + Header + Footer, Lowest, Highest);

    auto* tip = _root->add<Sprite9>(GameUtil::getTipsBgByQuality(cfg.quality), Size{Width, height});
    tip->anchor(0, 1)
        ->pos(0, the<Scene>().size().height / 2 - FromTop)
        ->pin(.5f, 1)
        ->onTouch({this, [](const TouchEvent&) {}});
    auto* name = tip->add<Label>(cfg.name, 18, GameUtil::getQualityRGB(cfg.quality, 3))->outline(Palette::COLOR_Q_T_O);
    name->pos(Width / 2, height - 24);
    // The lock sits just left of the centred name: for a name 80 wide, at 143 - 40 - 16 = 87.
    tip->add<Sprite>("#common2plist/beibao_bangdingsuo.png")->pos(Width / 2 - name->width() / 2 - 16, height - 24);
    tip->add<Sprite>(Line)->size(Width - 40, 3)->pos(Width / 2, height - 42);
    // A grid of one by one with its only slot under key 1. The cell gets an item of its own, made
    // from the record, as the rune here is only a const reference.
    tip->add<RunesCells>(RunesOptions{.noShowName = true})
        ->setLayoutData(1, 1)
        ->setItemDatas({{1, new ItemData(rune.record())}})
        ->rendCells()
        ->scale(.7f)
        ->pos(28, height - 108);
    float y = height - 66;
    for (auto& [label, value] :
         {std::pair<std::string, std::string>{"等级：", std::to_string(level)}, {"类型：", "符石"}}) {
        tip->add<RichText>(label + Palette::COLOR_NEW_12_STR + value, 17, Palette::COLOR_Q_9)
            ->anchor(0, .5f)
            ->pos(108, y);
        y -= 24;
    }
    auto* list = tip->add<ListView>(Size{Width - 2 * Margin, height - Header - Footer})->anchor(0, 0);
    list->pos(Margin, Footer)->append(text.get());
    tip->add<Sprite>(Line)->size(Width - 40, 3)->pos(Width / 2, Footer - 8);
    // Floor 0 means that no floor has to be reached.
    tip->add<Label>(cfg.floor ? format("[符石塔%s层解锁]", cfg.floor) : "默认获得", 20, Source)->pos(Width / 2, 30);
}

} // namespace zk
