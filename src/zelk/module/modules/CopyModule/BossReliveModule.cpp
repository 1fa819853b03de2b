/*
 * Shows a queue of returning bosses as one card at a time near the right edge. Loading starts the
 * queue with a single boss, and opening the module again while it is up only appends to it. The
 * front entry belongs to the card on screen, so the close button and the go button both pop it and
 * then call showNext, which builds the next card or closes the module when nothing is left.
 */
#include "module/modules/CopyModule/BossReliveModule.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/window/SideNotice.h"
#include "module/modules/CopyModule/processor/BossSceneProcessor.h"
#include "module/util/Palette.h"
#include "state/copy/CopyManager.h"
#include "tables/Monster.h"

namespace zk {

ZK_MODULE(BossReliveModule)

namespace {

constexpr Size CardSize{160, 240};
constexpr float FromRight = 300;

} // namespace

void BossReliveModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _bossList.assign(1, loadData.as<BossReliveData>());
    showNext();
}

// The card on screen is not touched; the new boss waits until those before it are popped.
void BossReliveModule::reOpenUpdate(const Data& loadData) { _bossList.push_back(loadData.as<BossReliveData>()); }

void BossReliveModule::showNext() {
    if (_card) _card->remove();
    _card = nullptr;
    // The old card is already gone here, and the front of the queue is read below, so an empty
    // queue has to leave first.
    if (_bossList.empty()) return closeSelf();
    const MonsterConfig* boss = the<CopyManager>().getMonsterCfg(_bossList.front().monsterId);
    _card = _root->add<Node>()
                ->pos(the<Scene>().size().width / 2 - FromRight, SideNotice::middle(CardSize.height))
                ->pin(1, .5f);
    _card->add<SideNotice>();
    auto* frame = _card->add<Sprite9>("#common2plist/tongyong_teshudiban.png", CardSize, Rect{20, 24, 1, 1});
    frame->onTap({this, [] { // all that he waits for
                      if (!the<CopyManager>().getBossReliveData().bossReliveDataList.empty())
                          the<ModuleManager>().openOrTell("WisdomBossTips");
                  }});
    _card->add<Label>(L("boss_bossxinxi"), 20, Palette::COLOR_NEW_6)->pos(0, 98);
    _card->add<Sprite>("#main2plist/zhujiemian_kaiqitubiaodi.png")->pos(0, 32);
    // Without a config the card still comes up with its ground picture and both buttons, only
    // without portrait, name and level.
    if (boss) {
        _card->add<Sprite>(boss->icon)->pos(0, 32);
        _card->add<Label>(boss->name + "Lv." + std::to_string(boss->level), 18, Palette::COLOR_Q_6)->pos(0, -32);
    }
    _card->add<Button>(UIUtil::YELLOW_FLOWER, L("boss_likeqianwang"), 18.f)
        ->size(120, 42)
        ->pos(0, -82)
        ->onTap({this, &BossReliveModule::onGoto});
    _card->add<Button>(UIUtil::CLOSE)
        ->scale(.8f)
        ->pos(CardSize.width / 2 - 4, CardSize.height / 2 - 6)
        ->onTap({this, [this] {
                     _bossList.pop_front();
                     showNext();
                 }});
}

void BossReliveModule::onGoto() {
    // A copy, because pop_front destroys the entry that a reference would point to.
    BossReliveData boss = _bossList.front();
    _bossList.pop_front();
    goToBoss(boss.sceneId, boss.monsterId);
    showNext();
}

} // namespace zk
