/*
 * Common ground of the task pages: makes the strip of the origins under the page's root and
 * refreshes it whenever one of two messages comes.
 */
#include "module/modules/MainModule/InfoPage/TaskPage.h"

namespace zk {

namespace {
constexpr Point EffectPlace{400, -110}; // beside the page
}

TaskPage::TaskPage(Node* container)
    : BasePage(container), _origin(new OriginStrip(_root->add<Node>()->pos(EffectPlace)->z(1))) {}

void TaskPage::registerAll(bool isRegister) {
    registerCmd(&TaskPage::onGCAskBenSourceDataRsp, isRegister);
    registerCmd(&TaskPage::onGCUpBenSourceDataNotify, isRegister);
}

} // namespace zk
