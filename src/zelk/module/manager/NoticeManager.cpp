#include "module/manager/NoticeManager.h"

#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"

namespace zk {

ZK_MANAGER(NoticeManager)

void NoticeManager::registerAll(bool isRegister) {
    addEvent(EventName::TELL_PLAYER, &NoticeManager::onTell, isRegister);
    addEvent(EventName::ASK_PLAYER, &NoticeManager::onAsk, isRegister);
    addEvent(EventName::OPEN_SCREEN, &NoticeManager::onOpen, isRegister);
}

void NoticeManager::onTell(const std::string& text) { the<TipsWordManager>().showWord(text); }
void NoticeManager::onAsk(const AskPlayerEvent& question) {
    the<AlertManager>().showAlert(
        {.alertType = question.alertType, .content = question.content, .finishHandler = question.answer});
}
void NoticeManager::onOpen(const OpenScreenEvent& screen) {
    if (the<ModuleManager>().exists(screen.key)) the<ModuleManager>().open(screen.key, screen.loadData);
}

} // namespace zk
