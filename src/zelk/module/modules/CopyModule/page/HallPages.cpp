#include "module/modules/CopyModule/page/HallPages.h"

#include "engine/Action.h"
#include "engine/Sprite.h"
#include "loaddata/Copy.h"
#include "module/ModuleManager.h"

#include <algorithm>

namespace zk::CopyHall {

void close() {
    for (std::string_view hall : {"Copy", "Copy2", "Copy3", "CopyMulti", "TeamPlatform", "TeamCopyEnter"})
        the<ModuleManager>().close(hall);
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

Node* addSweepHint(Node* parent, const Node* sweep) {
    constexpr float Swing = 10, Gap = 6;
    auto* hint = parent->add<Sprite>("word/tongyong_saodang.png");
    Point at = sweep->pos() - Point{sweep->width() / 2 + Gap + Swing + hint->width() / 2, 0};
    return hint->pos(at)->run(sequence({moveTo(.4f, at + Point{Swing, 0}), moveTo(.4f, at)})->forever());
}

Sprite* addScene(Node* parent, std::string_view picture, Size size) {
    auto* scene = parent->add<Sprite>(picture);
    float grown = std::max(size.width / scene->width(), size.height / scene->height());
    Size all{scene->width() * grown, scene->height() * grown};
    float x = size.width / all.width, y = size.height / all.height;
    return scene->size(all)->part({(1 - x) / 2, (1 - y) / 2, x, y});
}

} // namespace zk::CopyHall
