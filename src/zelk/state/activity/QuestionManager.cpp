#include "state/activity/QuestionManager.h"

namespace zk {

ZK_MANAGER(QuestionManager)

void QuestionManager::registerAll(bool isRegister) {
    registerCmd(&QuestionManager::onGCAskQuestionStateRsp, isRegister);
}

} // namespace zk
