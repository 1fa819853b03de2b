/*
 * Asks the server for the awake slots of the rune tower, turns the answer into numbered places and
 * opens the screen with them.
 */
#include "state/copy/AwakeOrderManager.h"

#include "core/Notices.h"
#include "core/Tables.h"
#include "tables/Role.h"

namespace zk {

ZK_MANAGER(AwakeOrderManager)

void AwakeOrderManager::registerAll(bool isRegister) { registerCmd(&AwakeOrderManager::onOrder, isRegister); }

void AwakeOrderManager::ask() {
    _isAsked = true;
    request(CGGetRubbleTowerAwakeDataReq{});
}

std::vector<CopyAwakeSetData::Awake> AwakeOrderManager::placesOf(const std::vector<TowerAwakeSlot>& slots) {
    std::vector<CopyAwakeSetData::Awake> places;
    for (const TowerAwakeSlot& slot : slots) {
        // pos counts from 1: the third slot finds two places in the list and gets 3.
        CopyAwakeSetData::Awake place{.isLive = slot.value != 1, .pos = int(places.size()) + 1};
        if (const AwakeConfig* hero = require<AwakeConfig>().find(slot.key)) {
            place.awakeId = slot.key;
            place.name = hero->name;
            place.heroHeadImg = hero->heroHeadImg;
        }
        // A slot without a config row goes in too, with no awakeId, so that the places after it
        // keep their numbers.
        places.push_back(std::move(place));
    }
    return places;
}

void AwakeOrderManager::onOrder(const GCGetRubbleTowerAwakeDataRsp& answer) {
    // Taking the flag back lets one request open one screen; an answer that nobody waits for is
    // dropped.
    if (!std::exchange(_isAsked, false)) return;
    CopyAwakeSetData data{.posInfoData = placesOf(answer.awakeData)};
    for (const auto& place : data.posInfoData)
        if (place.awakeId) data.btnInfoData.push_back(place);
    openScreen(std::move(data));
}

} // namespace zk
