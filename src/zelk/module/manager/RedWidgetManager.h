#pragma once
#include "core/Processable.h"
#include "protocol/Bag.h"
#include "protocol/Player.h"

#include <deque>
#include <map>
#include <set>

namespace zk {

// Has red dots checked again when the items or properties that they depend on change: one kind a second, each once
// however much has changed. The features check and show their dots themselves:
//
//     the<RedWidgetManager>().onCheck(RedWidgetManager::canForge, {this, &ForgeManager::checkCanForgeWidget});
class RedWidgetManager : public BaseManager {
public:
    enum RED_TYPE {
        skillUp = 1,
        canForge,
        gemMount,
        canRingForge,
        canCompoundEquip,
        canTreasure,
        canMount,
        canPet,
        canRoleWing,
        canFaqi,
        canExchangeInstrument,
        shengBin,
        skinMount,
        skinPet,
        skinWing,
        skinFaqi,
        skinShenbin,
        fashion,
    };
    // `isGet`: more of an item has come.
    using Check = Callback<void(bool isGet, RED_TYPE type)>;

    RedWidgetManager();
    void registerAll(bool isRegister) override;
    void onCheck(RED_TYPE type, Check check) { _checks[type] = std::move(check); }
    void pushAndCheckRedData(RED_TYPE type, bool isGet = false);

private:
    void onItemChange(const GCItemChangeNotify& notify);
    void needCheckRedByAttr(const GCPlayerDataUpdata& update);
    void needCheckRedByItem(std::int64_t itemId, bool isGet);
    void checkProperties();
    void checkRedWidget();

    std::multimap<std::int64_t, RED_TYPE> _items2TypeMap;
    std::multimap<int, RED_TYPE> _propType2TypeMap;
    std::set<std::int64_t> _masks;
    std::map<RED_TYPE, Check> _checks;
    struct Waiting {
        RED_TYPE type;
        bool isGet;
    };
    std::deque<Waiting> _redCheckList;
    std::set<int> _changedProps;
};

} // namespace zk
