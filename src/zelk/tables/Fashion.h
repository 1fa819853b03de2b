#pragma once
#include "tables/Growth.h"

// Fashions, and the wardrobe that holds them together with the skins of the growth systems.
namespace zk {

struct FashionConfig {
    static constexpr std::string_view table = "cfg.equip.fashionconfig";

    std::string name{};
    int type = 1;       // 1 clothes, 2 a weapon; 3 and 4 are no fashions but the lines that sum up either kind
    int growthType = 0; // above 0 it has stars; else it comes from an activity or for a time, and is only activated
    ItemId propId = 0;  // the item that activates it and gives it stars
    std::vector<int> costItemNum{};                // so many of it activate it, and so many each star takes
    std::vector<std::vector<ItemAttr>> attrList{}; // what it gives without stars, with one, and so on
    std::vector<std::uint32_t> imageList{};        // how it looks on the figure, by career
    GrowthvaryConfig::Condition condition{};
    std::vector<std::string> source{}; // ways of getting it: links by their ids, others in words
    std::string sourceTip{};           // one text in place of them all

    ZK_FIELDS(name, type, growthType, propId, costItemNum, attrList, imageList, condition, source, sourceTip)

    bool isFashion() const { return type == 1 || type == 2; }
    int maxStar() const { return growthType > 0 ? std::max(0, int(attrList.size()) - 1) : 0; }
    const std::vector<ItemAttr>& attrsAt(int star) const { // nothing past the last one
        static const std::vector<ItemAttr> none;
        return star >= 0 && star < int(attrList.size()) ? attrList[std::size_t(star)] : none;
    }
    int costOf(int star) const { // that the step to that star takes, 0 for the activation
        return star >= 0 && star < int(costItemNum.size()) ? costItemNum[std::size_t(star)] : 1;
    }
    std::uint32_t imageOf(int career) const {
        if (imageList.empty()) return 0;
        return imageList[std::size_t(std::clamp(career, 1, int(imageList.size()))) - 1];
    }
};

// A level that all clothes, or all weapons, share. The rates raise what they give by ten-thousandths; the costs, in
// essence, are those of reaching this level.
struct FashionLevelConfig {
    static constexpr std::string_view table = "cfg.equip.fashionlevelconfig";

    std::vector<ItemAttr> clothesFashionAttrRate{};
    std::vector<ItemAttr> weaponFashionAttrRate{};
    std::int64_t clothesFashionCostNum = 0;
    std::int64_t weaponFashionCostNum = 0;

    ZK_FIELDS(clothesFashionAttrRate, weaponFashionAttrRate, clothesFashionCostNum, weaponFashionCostNum)
};

// A level of the wardrobe, from 0.
struct VaryLevelConfig {
    static constexpr std::string_view table = "cfg.growth.varylevelconfig";

    int attrRate = 0;   // percent that the skins give more
    int upgradeExp = 0; // for the next level, 0 on the last one
    ZK_FIELDS(attrRate, upgradeExp)
};

// Skins and fashions that belong together. The keys begin at 1000.
struct VarySuitConfig {
    static constexpr std::string_view table = "cfg.growth.varysuitconfig";

    std::string name{};
    std::vector<ItemAttr> prop{};
    std::map<int, int> condition{}; // its parts: 0 for a fashion, else the skin's type, by id
    std::string spineId{};          // a movie that shows all of it
    int titleId = 0;                // that it brings
    ItemId titleItemId = 0;         // and what stands for that
    ZK_FIELDS(name, prop, condition, spineId, titleId, titleItemId)
};

} // namespace zk
