/*
 * Builds two small panels of the city: one sets the count of collected chests above their rewards
 * and a button, the other shows the time left and the experience gained at the bonfire. In both,
 * doLoad lays out the fixed parts with empty texts and then hands its data to updatePage, so the
 * first filling and later news take the same path. An update therefore needs the labels and nodes
 * that doLoad has stored.
 */
#include "module/modules/MainModule/InfoPage/CityInfoPages.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

#include <cstdlib>

namespace zk {

using namespace FightLook;

// ---- chests

void CollectInfoPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<CollectInfoData>();
    constexpr float CellStep = 80;
    addGround(220);
    addTitle();
    auto* title = word(_root.get(), L("copy_new_caijibaoxiang"), {Side, -17}, 18, Palette::COLOR_Q_9);
    title->anchor(0, .5f);
    _count = word(_root.get(), "", {Side + title->width() + 6, -17}, 18, Palette::COLOR_NEW_10);
    _count->anchor(0, .5f);
    word(_root.get(), L("copy_new_manbaoxiangjiangli"), {Width / 2, -54}, 18);
    // Centres the row by its full length: three rewards take 240, so x starts at (Width - 240) /
    // 2.
    float x = (Width - CellStep * float(data.rewardItems.size())) / 2;
    for (const Reward& reward : data.rewardItems) {
        _root->add<ItemCell>(reward)->pos(x, -154);
        x += CellStep;
    }
    _root->add<Button>(UIUtil::YELLOW, L("copy_new_qianwangbaoxiang"), 18)
        ->size(150, 38)
        ->pos(Width / 2, -188)
        ->onTap(data.findWayFunc);
    updatePage(data);
}

void CollectInfoPage::updatePage(const CollectInfoData& data) {
    // isMax wins over a count that comes with it.
    if (data.isMax) _count->text(L("copy_new_canjiman20"));
    else if (data.count) _count->text(*data.count);
}

// ---- the bonfire

void RoastInfoPage::doLoad(const Data& loadData) {
    addGround(150);
    addTitle(40);
    auto* left = word(_root.get(), L("SDiscountPanel_shengYuShiJian"), {Side, -20}, 18, Palette::COLOR_Q_9);
    left->anchor(0, .5f);
    _time = word(_root.get(), "", {Side + left->width() + 6, -20}, 18, Palette::COLOR_NEW_10);
    _time->anchor(0, .5f);
    word(_root.get(), L("copy_new_leijihuodejingyan"), {Side, -60}, 18)->anchor(0, .5f);
    // A bare node, as numToPic takes it as the place for the number.
    _exp = _root->add<Node>()->anchor(0, .5f)->pos(Side, -90);
    auto* vip = _root->add<Sprite>("word/fubenz-zi-vip.png")->anchor(0, .5f)->pos(Side, -126);
    auto* bonus = _root->add<Sprite>("word/quanchengkaohuo_zi_kexiangjiacheng.png");
    bonus->anchor(0, .5f)->pos(Side + vip->width() + 4, -126);
    word(_root.get(), "20%", {bonus->x() + bonus->width() + 6, -126}, 20, Palette::COLOR_NEW_10)->anchor(0, .5f);
    updatePage(loadData.as<RoastInfoData>());
}

void RoastInfoPage::updatePage(const RoastInfoData& data) {
    if (data.exp) GameUtil::numToPic(_exp, *data.exp, NumCol::FUBEN_ZI, 5);
    // The sign is dropped, so -65 and 65 give the same text.
    if (data.time) _time->text(GameUtil::timeFormat("%H:%M:%S", std::abs(*data.time)));
}

ZK_PAGE(CollectInfoPage)
ZK_PAGE(RoastInfoPage)

} // namespace zk
