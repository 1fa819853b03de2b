#include "module/modules/CopyModule/page/HallPages.h"

#include "engine/Action.h"
#include "engine/Sprite.h"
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

Node* addSweepHint(Node* parent, Point at) {
    auto* hint = parent->add<Sprite>("word/tongyong_saodang.png")->pos(at);
    return hint->run(sequence({moveTo(.4f, at + Point{10, 0}), moveTo(.4f, at)})->forever());
}

} // namespace zk::CopyHall
