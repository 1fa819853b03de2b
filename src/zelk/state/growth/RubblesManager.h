#pragma once
#include "core/Processable.h"
#include "protocol/Rubbles.h"
#include "state/item/ItemData.h"
#include "tables/Equip.h"

namespace zk {

// The player's runes: those in the rune bag, and those that he wears in sets.
class RubblesManager : public BaseManager {
public:
    static constexpr int OwnSet = 1001, BagMax = 300;
    using Runes = std::map<int, Ref<ItemData>>; // by place in the bag, or by slot

    void registerAll(bool isRegister) override;
    void clear() override;

    RuneConfig* getRuneCfg(ItemId itemId) const;
    // What attributes a rune gives, a line each, as rich text. Colours as "#rrggbb", usually the text's own.
    static std::string getRubblesAttrDesc(const std::vector<ItemAttr>& attrs, std::string_view nameColour = {},
                                          std::string_view valueColour = {});

    const Runes& getBagRubbleList() const { return _bag; }
    int getBagRubbelsCount() const { return int(_bag.size()); }
    int getRubblesBagMax() const { return BagMax; }
    const Runes& getAwakeRubbles(int awakeId = OwnSet) const;
    bool checkRubblesRedWid(); // a rune in the bag could be worn

private:
    void onGCRubbleDataRsp(const GCRubbleDataRsp& all);
    void onGCRubbleObtainNotify(const GCRubbleObtainNotify& gained);
    void onGCRubbleLoseNotify(const GCRubbleLoseNotify& lost);
    void onGCWearRubbleRsp(const GCWearRubbleRsp& worn);
    void onGCUnloadRubbleRsp(const GCUnloadRubbleRsp& taken);
    void onGCUpgradeRubbleRsp(const GCUpgradeRubbleRsp& raised);
    static void move(Runes& from, int at, Runes& to, int place);

    Runes _bag;
    std::map<int, Runes> _sets;
};

} // namespace zk
