#include "module/modules/SettingModule/SettingBattlePage.h"

#include "module/modules/SettingModule/SettingRows.h"
#include "state/task/TaskManager.h"

namespace zk {

void SettingBattlePage::doLoad(const Data& loadData) {
    BasePage::doLoad(loadData);
    auto* list = _root->add<ListView>(Size{560, 460}, SettingRows::Row.height)->anchor(.5f, .5f);
    if (!the<TaskManager>().isNewBie()) SettingRows::addAutoFly(list);
}

} // namespace zk
