#include "module/manager/NoticeManager.h"

#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/Busy.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/ItemTips.h"
#include "state/copy/CopyManager.h"

#include <algorithm>
#include <utility>

namespace zk {

ZK_MANAGER(NoticeManager)

// Popups that the player hasn't asked for: each waits until those before it have closed.
static constexpr std::string_view InTurn[] = {
    "ItemHint",     "ItemQuickUse",    "ItemRareTips",    "ItemVanishTips", "TipsGrowUp",
    "GangInvite",   "CopyPopTips",     "PopFriendSelect", "FriendFlower",   "ServerBattleHonour",
    "TreeActivity", "AchievementTips", "CopyContiPopTips"};
// These come at once unless he is busy, and the others wait for them.
static constexpr std::string_view First[] = {"OriginGet", "ChildBirthEffect"};

// Of these the ones that cover the whole screen don't come in the middle of a fight.
static constexpr std::string_view AfterFights[] = {"ItemRareTips", "ItemVanishTips", "ChildBirthEffect",
                                                   "ServerBattleHonour"};

static bool isInFight() {
    auto& copies = the<CopyManager>();
    return copies.getCurProcessor() && !copies.canJoinTeamCopy();
}

void NoticeManager::registerAll(bool isRegister) {
    addEvent(EventName::TELL_PLAYER, &NoticeManager::onTell, isRegister);
    addEvent(EventName::ASK_PLAYER, &NoticeManager::onAsk, isRegister);
    addEvent(EventName::OPEN_SCREEN, &NoticeManager::onOpen, isRegister);
    addEvent(EventName::SHOW_ITEM, &NoticeManager::onShowItem, isRegister);
    addEvent(EventName::WORLD_ENTER_END, &NoticeManager::onEnterWorld, isRegister);
}

void NoticeManager::onTell(const std::string& text) { the<TipsWordManager>().showWord(text); }
void NoticeManager::onAsk(const AskPlayerEvent& question) {
    the<AlertManager>().showAlert(
        {.alertType = question.alertType, .content = question.content, .finishHandler = question.answer});
}
void NoticeManager::onOpen(const OpenScreenEvent& screen) {
    if (!the<ModuleManager>().exists(screen.key)) return;
    if (std::ranges::count(AfterFights, screen.key) && isInFight()) _held.push_back(screen);
    else if (std::ranges::count(First, screen.key) && isPlayerFree()) {
        the<ModuleManager>().open(screen.key, screen.loadData);
        if (the<ModuleManager>().isOpen(screen.key)) the<UIManager>().pushWaitingOpenModule(screen.key);
    } else if (std::ranges::count(InTurn, screen.key) || std::ranges::count(First, screen.key))
        the<UIManager>().pushWaitingOpenModule(screen.key, screen.loadData);
    else the<ModuleManager>().open(screen.key, screen.loadData);
}

void NoticeManager::onEnterWorld() {
    if (isInFight()) return;
    for (const OpenScreenEvent& screen : std::exchange(_held, {})) onOpen(screen);
}

void NoticeManager::onShowItem(const ItemRecord& item) {
    GameUtil::clickItemDataHandler(new ItemData(item), {.hideBtn = true});
}

} // namespace zk
