#include "module/modules/CopyModule/page/HallPages.h"

#include "loaddata/Copy.h"
#include "module/ModuleManager.h"

namespace zk::CopyHall {

void close() {
    for (std::string_view hall : {"Copy", "Copy2", "Copy3"}) the<ModuleManager>().close(hall);
}

bool enter(const CopyEntry& entry) {
    if (!the<CopySceneManager>().checkAndEnterScene(entry)) return false;
    close();
    return true;
}

void showSweepResult(const std::vector<Reward>& rewards) {
    the<ModuleManager>().open(
        CopyOverData{.funcName = "createPanel2",
                     .stateName = "word/fubentongguan_zi_shaodangwancheng.png",
                     .rightClick = CopyOverData::Click{.img = "word/fubentongguan_zi_queding.png"},
                     .leftTime = 10,
                     .itemList = rewards});
}

} // namespace zk::CopyHall
