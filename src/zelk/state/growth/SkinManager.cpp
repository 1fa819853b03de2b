/*
 * Keeps the skins the player has and the one worn for each growth type, as the server's messages
 * tell it. Possession is stored by type and skin with an end time, the worn skin by type alone. A
 * skin's state is worked out from both maps and the clock whenever it is asked for, so running out
 * needs no message. The red dots join that state with the skin table and the item counts in the
 * bag.
 */
#include "state/growth/SkinManager.h"

#include "base/Clock.h"
#include "core/InGame.h"
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "events/Growth.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(SkinManager)

namespace {

// Each kind of red dot stands for one system.
struct RedKind {
    int redType, growthType;
    std::string_view event;
};
constexpr RedKind Reds[] = {
    {13, GrowthSystemType::E_MOUNT, EventName::SKIN_RED_EVENT_MOUNT},
    {14, GrowthSystemType::E_PET, EventName::SKIN_RED_EVENT_PET},
    {15, GrowthSystemType::E_ROLE_WING, EventName::SKIN_RED_EVENT_WING},
    {16, GrowthSystemType::E_FA_QI, EventName::SKIN_RED_EVENT_FAQI},
    {17, GrowthSystemType::E_SHEN_BING, EventName::SKIN_RED_EVENT_SHENBING},
};

} // namespace

ZK_IN_GAME(0, [] {
    // Walks the whole of Reds, so a row added there gets its dot worked out here as well.
    for (const RedKind& kind : Reds) the<SkinManager>().checkSkinRedWidByRedType(false, kind.redType);
})

void SkinManager::registerAll(bool isRegister) {
    registerCmd(&SkinManager::onGCActivateVaryNotify, isRegister);
    registerCmd(&SkinManager::onGCClearVaryNotify, isRegister);
    registerCmd(&SkinManager::onGCUseGrowthVaryRsp, isRegister);
}

// Both maps go together, because getWornSkin does not ask whether the skin is still owned.
void SkinManager::clear() {
    _owned.clear();
    _worn.clear();
}

GrowthvaryConfig* SkinManager::getVariantCfg(int skinId) const { return require<GrowthvaryConfig>().find(skinId); }

// Looks only for an entry and not at its end time, so a skin that checkSkinState calls Expired
// still gives 1 here until the server clears it.
int SkinManager::getSkinLevel(int type, int skinKey) const {
    auto skins = _owned.find(type);
    return skins != _owned.end() && skins->second.contains(skinKey);
}

std::vector<int> SkinManager::getOwned() const {
    std::vector<int> owned;
    for (const auto& [type, skins] : _owned)
        for (const auto& [skinId, end] : skins)
            if (checkSkinState(skinId).has()) owned.push_back(skinId);
    return owned;
}

// The caller gives no type, so the types are searched in ascending order and the first one that
// holds the id decides. An id found nowhere gives the default state.
SkinState SkinManager::checkSkinState(int skinId) const {
    for (const auto& [type, skins] : _owned) {
        auto own = skins.find(skinId);
        if (own == skins.end()) continue;
        // An end of 0 means no end, and without the first test it would count as long past. A skin
        // that ends at 500 is Expired as soon as the clock reads 500, even while it is worn, since
        // this comes before the worn test.
        if (own->second > 0 && double(own->second) <= the<Clock>().now()) return {SkinState::Expired, own->second};
        return {getWornSkin(type) == skinId ? SkinState::Worn : SkinState::Owned, own->second};
    }
    return {};
}

bool SkinManager::canMake(int skinId) const {
    const GrowthvaryConfig* skin = getVariantCfg(skinId);
    SkinState state = checkSkinState(skinId);
    // A skin held without an end time can't be made again, while one held for a limited time can.
    // A cost of 0 or less marks a skin that isn't made from items.
    if (!skin || skin->costItem.count <= 0 || (state.has() && !state.endTime)) return false;
    return the<BagManager>().getItemCount(skin->costItem.itemId) >= skin->costItem.count;
}

int SkinManager::getWornSkin(int type) const {
    auto worn = _worn.find(type);
    return worn == _worn.end() ? 0 : worn->second;
}

static void tellWorn(int type) {
    the<EventManager>().dispatchEvent(EventName::GROWTH_SYSTEM_MANAGER_HUAN_HUA_STATE, GrowthStateEvent{type});
}

// The map is written before the event goes out, so a listener that asks getWornSkin finds the new
// skin.
void SkinManager::onGCUseGrowthVaryRsp(const GCUseGrowthVaryRsp& worn) {
    _worn[worn.growthType] = worn.varyId;
    tellWorn(worn.growthType);
}

void SkinManager::onGCClearVaryNotify(const GCClearVaryNotify& lost) {
    _owned[lost.growthType].erase(lost.varyId);
    // Losing a skin that isn't worn changes nothing that is shown, so the event is only sent when
    // the worn one goes.
    if (getWornSkin(lost.growthType) != lost.varyId) return;
    _worn.erase(lost.growthType);
    tellWorn(lost.growthType);
}

bool SkinManager::checkSkinRedWidByRedType(bool, int redType) {
    auto red = std::find_if(std::begin(Reds), std::end(Reds),
                            [redType](const RedKind& kind) { return kind.redType == redType; });
    // A kind that isn't in Reds touches no dot and sends no event.
    if (red == std::end(Reds)) return false;
    auto& skins = require<GrowthvaryConfig>();
    bool on = std::any_of(skins.begin(), skins.end(), [&](auto& entry) {
        return entry.second.type == red->growthType && canMake(int(entry.first.number));
    });
    // The dot is set before the event, so whoever redraws on the event reads the new state.
    the<RedPointManager>().setRedState(redId(red->growthType), on);
    the<EventManager>().dispatchEvent(red->event);
    return on;
}

} // namespace zk
