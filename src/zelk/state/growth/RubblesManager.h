#pragma once
#include "core/Processable.h"
#include "protocol/Player.h"
#include "protocol/Rubbles.h"
#include "state/item/ItemData.h"
#include "tables/Equip.h"
#include "tables/Runes.h"

namespace zk {

// The player's runes: those in the rune bag, and those that he wears in sets.
class RubblesManager : public BaseManager {
public:
    static constexpr int OwnSet = 1001, BagMax = 300, Slots = RuneSetConfig::Slots;
    static constexpr int EssenceStone = 23;     // type of those that are only worth their essence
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
    std::map<int, int> getAwakeTypeMap() const; // quality of the worn one, by type
    // In display order: the best first. Of one type, or with 0 of all.
    std::vector<ItemData*> getBagSortRubbleList(int stoneType = 0) const;
    std::map<int, std::vector<ItemId>> getAllRubblesData() const; // by the floor that unlocks them, 1 from the start
    int getUnlockFloor(int slot) const;                           // of the rune tower, 0 for open from the start
    int getRubbleTowerLevel() const;                              // the highest floor that he has cleared

    std::int64_t getUpgradeEssence(const ItemData& rune) const;     // for its next level, 0 at the top
    std::int64_t getRubbleSoule(const ItemData& rune) const;        // essence that taking it apart brings
    std::vector<std::pair<ItemId, int>> getOpenExchangeCfg() const; // runes and their prices in fragments

    // The boxes.
    const GCRubbleBoxDataRsp& getRubbleBoxData() const { return _boxes; }
    const RuneBoxConfig* getRubbleBoxCfg(int box) const;
    // Runes that he has got since the screen of the boxes has emptied this list.
    std::vector<ItemRecord>& getBoxGetShowRubbleList() { return _won; }

    // Red dots.
    bool canWearMore() const;                                 // an empty open slot, and a rune for it
    bool canWearBetter() const;                               // one that is worth more than the worn one of its type
    bool checkRubblesCahgenRedWidByType(int stoneType) const; // the bag holds a better one than is worn
    bool checkRubblesRedWidByPos(const ItemData& rune) const; // he can raise it
    bool checkRubblesRedWid();

private:
    void onGCRubbleDataRsp(const GCRubbleDataRsp& all);
    void onGCRubbleObtainNotify(const GCRubbleObtainNotify& gained);
    void onGCRubbleLoseNotify(const GCRubbleLoseNotify& lost);
    void onGCWearRubbleRsp(const GCWearRubbleRsp& worn);
    void onGCUnloadRubbleRsp(const GCUnloadRubbleRsp& taken);
    void onGCRubbleBoxDataRsp(const GCRubbleBoxDataRsp& boxes) { _boxes = boxes; }
    void onGCOpenRubbleBoxRsp(const GCOpenRubbleBoxRsp& opened);
    void onGCUpgradeRubbleRsp(const GCUpgradeRubbleRsp& raised);
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes);
    static void move(Runes& from, int at, Runes& to, int place);

    Runes _bag;
    std::map<int, Runes> _sets;
    GCRubbleBoxDataRsp _boxes;
    std::vector<ItemRecord> _won;
};

} // namespace zk
