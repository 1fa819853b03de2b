/*
 * Creates the head with the page, before draw() fills it from cfg().
 */
#include "module/common/activity/HeadedPage.h"

namespace zk {

HeadedPage::HeadedPage(Node* container)
    : ActivityPage(container),
      _head(_root->add<ActivityHead>(Size{Room.width, HeadHeight})->pos(0, (Room.height - HeadHeight) / 2)) {}

} // namespace zk
