/*
 * Compares the words in the bag and the player's level with the one DabaoConfig record, which also
 * supplies the prizes, the places where words are found and the delay. Nothing of the result is
 * stored: getState() works it out anew at each call. Item changes and level changes both end in
 * initRedState(), which marks the icon and dispatches how many words are held. The only state kept
 * here is the time until which the next invitation has to wait.
 */
#include "state/activity/FeaturesPlayManager.h"

#include "base/Clock.h"
#include "core/InGame.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Main.h"
#include "protocol/Chat.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "tables/Link.h"

#include <algorithm>
#include <cmath>

namespace zk {

ZK_MANAGER(FeaturesPlayManager)
ZK_SPENDS(CGDabaoReq, GCDabaoRsp)
ZK_SPENDS(CGAskDabaoItemReq, GCChatWordNotify) // everybody reads it
ZK_IN_GAME(3, [] { the<FeaturesPlayManager>().initRedState(); })

static constexpr int Icon = 2010;
static constexpr double InviteEvery = 60;

void FeaturesPlayManager::registerAll(bool isRegister) {
    registerCmd(&FeaturesPlayManager::onItems, isRegister, MsgManager::MSG_NORMAL_LEVEL); // once the bag knows them
    registerCmd(&FeaturesPlayManager::onPlayerData, isRegister, MsgManager::MSG_NORMAL_LEVEL);
}

const std::vector<ItemId>& FeaturesPlayManager::getTreasureNeedItems() const {
    return requireRecord<DabaoConfig>().words;
}
float FeaturesPlayManager::delayUpdateTime() const { return requireRecord<DabaoConfig>().delay; }

static int wordsHeld() {
    // Counts the kinds of word held, not the copies: three of one word and none of the others make
    // 1.
    return int(std::ranges::count_if(requireRecord<DabaoConfig>().words,
                                     [](ItemId word) { return the<BagManager>().getItemCount(word) > 0; }));
}

FeaturesPlayManager::State FeaturesPlayManager::getState() const {
    const DabaoConfig& cfg = requireRecord<DabaoConfig>();
    if (the<RoleManager>().getAllLevel() < cfg.level) return noEngoughLevel;
    // An empty word list has to be ruled out first, or 0 held of 0 needed would pass as a full
    // card.
    return !cfg.words.empty() && wordsHeld() == int(cfg.words.size()) ? engoughItem : noEngoughItem;
}

std::vector<Reward> FeaturesPlayManager::getTreasureRewardItems() const {
    std::vector<Reward> items;
    for (const DabaoConfig::Drawn& drawn : requireRecord<DabaoConfig>().prize) items.push_back(drawn.item);
    return items;
}

std::string FeaturesPlayManager::getCurSoureText() const {
    std::string text;
    // Links without a row are left out. The separator goes in front of a name only when text is
    // already there, so a skipped link leaves no stray one.
    for (int link : requireRecord<DabaoConfig>().source)
        if (const LinkConfig* cfg = require<LinkConfig>().find(link))
            text += (text.empty() ? "" : "#4e6070、") + std::string("#0d773f<line:") + std::to_string(link) + ">" +
                    cfg->name;
    return text;
}

void FeaturesPlayManager::sendChatWord(ItemId itemId) {
    // The wait begins with the request, not with its answer: sent at 100 seconds, it lasts until
    // 160.
    _invited = the<Clock>().running() + InviteEvery;
    request(CGAskDabaoItemReq{itemId});
}

int FeaturesPlayManager::getSendChatCDTime() const {
    // Rounded up, so that 0.2 seconds left still show as 1 and 0 means that the wait is over.
    return int(std::ceil(std::max(0., _invited - the<Clock>().running())));
}

void FeaturesPlayManager::initRedState() {
    the<RedPointManager>().markIcon(Icon, getState() == engoughItem);
    the<EventManager>().dispatchEvent(EventName::PASSION_ICON_PERCENT, IconPercentEvent{wordsHeld()});
}

void FeaturesPlayManager::onPlayerData(const GCPlayerDataUpdata& update) {
    if (RoleManager::valueIn(update, RoleProp::level)) initRedState();
}

} // namespace zk
