/*
 * Turns events into what the player sees: tips, questions, screens and the details of an item.
 * Each handler passes its event on to the manager that shows it, and nothing is stored here.
 * Screens take the longest way, as onOpen decides whether one opens at once or joins the queue of
 * UIManager.
 */
#include "module/manager/NoticeManager.h"

#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/Busy.h"
#include "module/manager/ByItself.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/ItemTips.h"

namespace zk {

ZK_MANAGER(NoticeManager)

void NoticeManager::registerAll(bool isRegister) {
    addEvent(EventName::TELL_PLAYER, &NoticeManager::onTell, isRegister);
    addEvent(EventName::ASK_PLAYER, &NoticeManager::onAsk, isRegister);
    addEvent(EventName::OPEN_SCREEN, &NoticeManager::onOpen, isRegister);
    addEvent(EventName::SHOW_ITEM, &NoticeManager::onShowItem, isRegister);
}

void NoticeManager::onTell(const std::string& text) { the<TipsWordManager>().showWord(text); }
void NoticeManager::onAsk(const AskPlayerEvent& question) {
    the<AlertManager>().showAlert(
        {.alertType = question.alertType, .content = question.content, .finishHandler = question.answer});
}
void NoticeManager::onOpen(const OpenScreenEvent& screen) {
    auto& modules = the<ModuleManager>();
    // A key that ModuleManager doesn't know is dropped without a word.
    if (!modules.exists(screen.key)) return;
    ByItself kind = comesAs(screen.key);
    // Kind No opens at once, and so does Moment while the player is free. Everything else goes
    // into the queue together with its data.
    if (kind != ByItself::No && (kind != ByItself::Moment || !isPlayerFree()))
        return the<UIManager>().pushWaitingOpenModule(screen.key, screen.loadData);
    modules.open(screen.key, screen.loadData);
    // Asked again because open may have left the screen closed, and then nothing must be queued
    // for it.
    if (kind == ByItself::Moment && modules.isOpen(screen.key))
        the<UIManager>().pushWaitingOpenModule(screen.key); // others wait
}

void NoticeManager::onShowItem(const ItemRecord& item) {
    GameUtil::clickItemDataHandler(new ItemData(item), {.hideBtn = true});
}

} // namespace zk
