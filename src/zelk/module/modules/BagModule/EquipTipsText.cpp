/*
 * Turns the attributes of a piece of equipment into a list of text runs. equipTipsText makes a
 * Writer for one call; its write goes through the sections in the order given and has the other
 * methods append words, pictures and line breaks to one shared list. A row therefore has to end
 * with line(), or the next one continues behind it. starOfLevel stands apart from the Writer and
 * picks the picture of a single star by arithmetic alone.
 */
#include "module/modules/BagModule/EquipTipsText.h"

#include "core/Language.h"
#include "engine/RichText.h"
#include "module/util/GameUtil.h"
#include "protocol/RoleProp.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr int Stars = 5;
constexpr float Heading = 20, Text = 18, IconScale = .45f;
constexpr std::string_view Indent = "  ";

std::string_view titleOf(EquipAttrs::Type type) {
    switch (type) {
    case EquipAttrs::Base: return "popTips_jichusuxing";
    case EquipAttrs::Extra: return "popTips_fujiauxing";
    case EquipAttrs::Intensify: return "popTips_duangzaosuxing";
    case EquipAttrs::Gems: return "popTips_gemattr";
    case EquipAttrs::Refine: return "popTips_jingliangsuxing";
    case EquipAttrs::Wash: return "popTips_xiliangsuxing";
    case EquipAttrs::Fairy: return "popTips_zhulinsuxing";
    }
    return "";
}

std::string valueOf(int key, std::int64_t value) { return the<RoleManager>().getAttrValue(key, value); }

// Keeps only references to its input, which has to outlive it. It serves for one text, since write
// moves the runs out at the end.
class Writer {
public:
    Writer(const ItemData& piece, const EquipAttrs& attrs, const EquipTextOptions& options)
        : _piece(piece), _attrs(attrs), _options(options) {}
    std::vector<TextRun> write();

private:
    void text(std::string_view words, Color color, float size = Text) {
        _runs.push_back({.text = std::string(words), .size = size, .color = color});
    }
    // A break is a run without words, whose size gives the height.
    void line(float height = Text) { _runs.push_back({.size = height, .breaks = true}); }
    void picture(std::string_view name, float scale = 1) {
        _runs.push_back({.picture = std::string(name), .scale = scale});
    }
    void heading(const EquipAttrs::Section& section);
    void stars();
    void triesLeft();
    void row(const ItemAttr& attr, EquipAttrs::Type type);
    void special();
    void gems();
    void refined(const EquipAttrs::Section& section);
    void note(std::string_view title, std::string_view words);

    const ItemData& _piece;
    const EquipAttrs& _attrs;
    const EquipTextOptions& _options;
    std::vector<TextRun> _runs;
};

std::vector<TextRun> Writer::write() {
    const ItemConfig& cfg = *the<BagManager>().getEquipCfg(_piece.getItemId());
    if (auto left = the<BagManager>().getItemLeftTimeDesc(_piece.getVanishTime())) {
        text(*left, EquipColor::Missing);
        line();
    }
    for (const EquipAttrs::Section& section : _attrs.sections) {
        heading(section);
        // Gems come from _attrs.gems and not from the section's own attributes, as a picture and a
        // name go before the rows of each gem.
        if (section.type == EquipAttrs::Gems) gems();
        else if (section.type == EquipAttrs::Refine) refined(section);
        else
            for (const ItemAttr& attr : section.attrs) row(attr, section.type);
        if (section.type == EquipAttrs::Base) special();
        line(10);
    }
    if (cfg.passiveEffect > 0)
        if (std::string tips = the<EquipManager>().getPassiveEffectTips(cfg.passiveEffect); !tips.empty())
            note("特戒神技: ", tips);
    if (!cfg.desc.empty()) note("物品描述: ", cfg.desc);
    return std::move(_runs);
}

void Writer::heading(const EquipAttrs::Section& section) {
    std::string title = L(titleOf(section.type));
    if (section.type == EquipAttrs::Fairy) title += "【" + GameUtil::numToChineseNum(_attrs.fairyGrade) + "品】";
    text(title + ": ", EquipColor::Label, Heading);
    // 0 means that there is nothing to compare with or no difference, and then no arrow is drawn.
    int better = _options.other ? _attrs.compare(*_options.other, section.type) : 0;
    if (better) picture(better > 0 ? "#common2plist/tongyong_jiantoulv.png" : "#common2plist/tongyong_jiantouhong.png");
    if (section.type == EquipAttrs::Intensify) _attrs.isFlying ? triesLeft() : stars();
    line(Heading);
}

void Writer::stars() {
    for (int star = 1; star <= Stars; ++star) {
        text(" ", {}, Heading);
        picture(starOfLevel(star, _attrs.intensifyLevel));
    }
}

// The tries left are the piece's level minus its intensify level. With level 6, intensified to 4
// and 9 allowed by the wearer's step, it reads +4 with 2 tries, in the colour Missing because 9 is
// more than 6. If 6 or fewer are allowed, the number gets the colour Value. The words for the
// highest level appear only when the piece has used up its level and the wearer's step allows no
// more than that level; intensified to 6 with 9 allowed, it shows 0 tries instead.
void Writer::triesLeft() {
    int level = _attrs.intensifyLevel, allowed = ForgeManager::getFlyEquipIntensifyMaX(_options.flyStep);
    text("+" + std::to_string(level), Palette::COLOR_Q_T_Q_6, Heading);
    if (_attrs.level >= allowed && level >= _attrs.level) return text(" (已强化至最大等级)", EquipColor::Value);
    text(" (可强化次数 ", EquipColor::Value);
    text(std::to_string(std::max(0, _attrs.level - level)),
         allowed <= _attrs.level ? EquipColor::Value : EquipColor::Missing);
    text(")", EquipColor::Value);
}

void Writer::row(const ItemAttr& attr, EquipAttrs::Type type) {
    auto name = RoleProp::propKey().find(attr.key);
    // A key without a known property leaves no row, not even an empty line.
    if (name == RoleProp::propKey().end()) return;
    Color nameColor = EquipColor::Label, valueColor = EquipColor::Value;
    std::string behind;
    // In such a row quality names the growth system and level the step it has to reach before the
    // attribute counts. A value of -1 is kept out, because quality and level then hold the two
    // ends of a range.
    if (type == EquipAttrs::Extra && _attrs.isFlying && attr.quality > 0 && attr.value != -1) {
        bool counts = !_options.isOthers && the<GrowthSystemManager>().getSystemStep(attr.quality) >= attr.level;
        nameColor = valueColor = counts ? EquipColor::Value : EquipColor::Missing;
        behind = " (" + L("growth_name_" + std::to_string(attr.quality)) + std::to_string(attr.level) + "阶激活)";
    }
    // The order of these colour choices matters: a percentage overrides the colour set above, and
    // a washed quality overrides both.
    if (RoleProp::attrPercent2ValueMap.contains(name->second)) nameColor = valueColor = EquipColor::Special;
    if (type == EquipAttrs::Wash && attr.quality > 0)
        nameColor = valueColor = GameUtil::getQualityRGB(ForgeManager::getQulityBuyWashStar(attr.quality), 3);
    text(std::string(Indent) + GameUtil::getAttrNameByKey(attr.key, true) + ":", nameColor);
    // A value still undecided is shown as question marks with its range, from quality to level;
    // the activation note is added only to a known value.
    text(attr.value == -1 ? "+???? (" + valueOf(attr.key, attr.quality) + "~" + valueOf(attr.key, attr.level) + ")"
                          : "+" + valueOf(attr.key, attr.value) + behind,
         valueColor);
    line();
}

void Writer::special() {
    for (const ItemAttr& attr : _attrs.special) {
        text("  魔化加成：" + GameUtil::getAttrNameByKey(attr.key) + "+" + valueOf(attr.key, attr.value),
             EquipColor::Enchanted);
        line();
    }
}

void Writer::gems() {
    for (const auto& [hole, id] : _attrs.gems) {
        const GemConfig* gem = the<ForgeManager>().getGemCfg(id);
        // A gem without a config is left out together with its rows.
        if (!gem) continue;
        picture(GameUtil::getItemIcon(0, gem->icon), IconScale);
        text(" " + gem->name, GameUtil::getQualityRGB(gem->quality, 3));
        line();
        for (const ItemAttr& attr : gem->prop) row(attr, EquipAttrs::Gems);
    }
}

void Writer::refined(const EquipAttrs::Section& section) {
    int most = the<ForgeManager>().getEquipRefineMax(_piece);
    for (std::size_t i = 0; i < section.attrs.size(); ++i) {
        const ItemAttr& attr = section.attrs[i];
        // Materials and refine levels are counted from 1, the attributes from 0. An index missing
        // in refined shows as level 0.
        int index = int(i) + 1;
        auto level = _attrs.refined.find(index);
        if (ItemId material = the<ForgeManager>().getRefineMaterialItemId(index); the<BagManager>().getCfg(material)) {
            picture(GameUtil::getItemIcon(material), IconScale);
            text(" ", {});
        }
        text(GameUtil::getAttrNameByKey(attr.key, true) + ": ", EquipColor::Label);
        text("+" + valueOf(attr.key, attr.value), EquipColor::Value);
        text("(精炼度" + std::to_string(level == _attrs.refined.end() ? 0 : level->second) + "/" +
                 std::to_string(most) + ")",
             EquipColor::Label);
        line();
    }
}

void Writer::note(std::string_view title, std::string_view words) {
    text(title, EquipColor::Label, Heading);
    line(Heading);
    text(Indent, {});
    for (TextRun& run : RichText::parse(words)) {
        // Runs that bring no size or colour of their own get those of the tips; an alpha of 0
        // counts as no colour. What the words do set is kept.
        if (!run.size) run.size = Text;
        if (!run.color.a) run.color = Palette::COLOR_NEW_12;
        _runs.push_back(std::move(run));
    }
    line();
}

} // namespace

// Each five levels fill the five stars of the last ones with the next picture; after fifteen it begins anew.
std::string_view starOfLevel(int star, int level) {
    // At level 7 the group is (7 + 4) / 5 - 1 = 1, so the stars stand for levels 6 to 10. Stars 1
    // and 2 are reached and get the second picture; star 3 would be 8, falls back to 3 and keeps
    // the first. Below level 5 the fallback gives 0 or less, which is the empty star. At level 17
    // star 2 stands for 17, which wraps to 2 and the first picture, while star 3 falls back to 13
    // and the third.
    int group = std::max(0, (level + Stars - 1) / Stars - 1), own = group * Stars + star;
    if (own > level) own -= Stars;
    if (own > 3 * Stars) own = std::max(1, own % (3 * Stars));
    if (own <= 0) return "image/zhujiemian_xingxingb.png";
    if (own <= Stars) return "image/zuoqi_xingxinglv.png";
    return own <= 2 * Stars ? "image/zhujiemian_xingxinga.png" : "image/zuoqi_xingxingzi.png";
}

std::vector<TextRun> equipTipsText(const ItemData& piece, const EquipAttrs& attrs, const EquipTextOptions& options) {
    return Writer(piece, attrs, options).write();
}

} // namespace zk
