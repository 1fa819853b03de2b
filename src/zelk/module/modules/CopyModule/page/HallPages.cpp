/*
 * Collects steps that several copy pages need: entering and closing the hall, the sweep's dialogs,
 * and two picture helpers. The functions keep no state; windows go through ModuleManager, and
 * entering through CopySceneManager.
 */
#include "module/modules/CopyModule/page/HallPages.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Sprite.h"
#include "loaddata/Boss.h"
#include "loaddata/Copy.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk::CopyHall {

void close() {
    for (std::string_view hall : {"Copy", "Copy2", "Copy3", "CopyMulti", "TeamPlatform", "TeamCopyEnter"})
        the<ModuleManager>().close(hall);
}

bool enter(const CopyEntry& entry) {
    // The hall is closed after the check has agreed, so a refused player still has it before him.
    if (!the<CopySceneManager>().checkAndEnterScene(entry)) return false;
    close();
    return true;
}

bool endsSale(const GCPlayerDataUpdata& changes) {
    constexpr std::string_view Sale = CopyBuyTimeForVipData::key;
    if (!RoleManager::valueIn(changes, RoleProp::vipLevel) || !the<ModuleManager>().isOpen(Sale)) return false;
    the<ModuleManager>().close(Sale);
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

void askForScrolls(int copyId, std::string title, const Callback<void()>& sweep) {
    constexpr ItemId Scroll = 0x200A0005;
    constexpr int Count = 3;
    auto& bag = the<BagManager>();
    const ItemConfig* scroll = bag.getItemCfg(Scroll);
    the<ModuleManager>().openOrTell(
        BossItemTipsData{.itemId = Scroll,
                         .bagCount = bag.getItemCount(Scroll),
                         .count = Count,
                         .txt = std::move(title),
                         .countTxt = L("copypet_sweep_cost_desc", Count),
                         .priceTxt = L("copypet_sweep_cost_subdesc", Count * (scroll ? scroll->buyPriceValue : 0)),
                         .callback = {&bag,
                                      [sweep] {
                                          sweep();
                                          the<ModuleManager>().close(BossItemTipsData::key);
                                      }},
                         .sceneId = copyId});
}

Node* addSweepHint(Node* parent, const Node* sweep) {
    constexpr float Swing = 10, Gap = 6;
    auto* hint = parent->add<Sprite>("word/tongyong_saodang.png");
    // A hint 60 wide beside a button 100 wide starts 50 + 6 + 10 + 30 = 96 left of its centre. The
    // 10 for the swing keep a gap of 6 at its nearest.
    Point at = sweep->pos() - Point{sweep->width() / 2 + Gap + Swing + hint->width() / 2, 0};
    return hint->pos(at)->run(sequence({moveTo(.4f, at + Point{Swing, 0}), moveTo(.4f, at)})->forever());
}

Sprite* addScene(Node* parent, std::string_view picture, Size size) {
    auto* scene = parent->add<Sprite>(picture);
    // The larger ratio covers both sides: a picture of 200x100 for 400x300 grows by 3 to 600x300,
    // and the middle two thirds of its width are kept.
    float grown = std::max(size.width / scene->width(), size.height / scene->height());
    Size all{scene->width() * grown, scene->height() * grown};
    float x = size.width / all.width, y = size.height / all.height;
    return scene->size(all)->part({(1 - x) / 2, (1 - y) / 2, x, y});
}

} // namespace zk::CopyHall
