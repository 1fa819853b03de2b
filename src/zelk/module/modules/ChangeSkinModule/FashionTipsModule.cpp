/*
 * Shows one won look on a band: the figure, the item, the name and the power it adds, with buttons
 * to leave it or to wear it. The loaded record names either a skin or a fashion, and the skin
 * number decides which of the two paths is taken, in the condition for the question as well as in
 * doLoad() and wear(). doLoad() builds the band and show() fills it from the table row; wear()
 * later reads the same record again.
 */
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "loaddata/ChangeSkin.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/common/looks/LookShowcase.h"
#include "module/manager/ByItself.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/growth/ChangeSkinManager.h"
#include "state/growth/FashionManager.h"

#include <cmath>

namespace zk {

using namespace Palette;

// Shows a look that the player has just won on his figure, and what it gives, and asks whether he wears it.
class FashionTipsModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    void show(const LookShowcase::Look& look, const std::string& name, ItemId itemId,
              const std::vector<ItemAttr>& attrs);
    void wear();

    // Kept from doLoad(), since wear() runs only when the button is tapped.
    FashionTipData _new;
    Ref<Node> _band;
};

ZK_MODULE(FashionTipsModule)
ZK_COMES_AS(Question, [](const Data& loadData) { // he hasn't put it on himself
    const auto& look = loadData.as<FashionTipData>();
    // A skin number of 0 means a fashion: with skinId 0 and fashionId 12, fashion 12 is checked.
    bool isFashion = !look.skinId;
    int id = isFashion ? look.fashionId : look.skinId;
    return the<ChangeSkinManager>().checkSkinState(id, isFashion).state == SkinState::Owned;
})

namespace {

constexpr Point Middle{0, 60}; // above the power that rolls up
constexpr Point FigureAt{-110, -104}, CellAt{72, -6}, NameAt{126, 26}, PowerAt{126, -18};
constexpr float FigureScale = .78f, ButtonY = -100;
constexpr Size ButtonSize{170, 56};
constexpr Color Edge{20, 30, 38, 255}, Gain = Color::rgb(0xefe04a);
constexpr int Usual = 10001; // without a number

} // namespace

void FashionTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _new = loadData.as<FashionTipData>();
    auto close = [this] { closeSelf(); };
    _band = NodeUtil::newObtainBBg(
        _root.get(), _new.skinId ? "word/huanxing_huodexinhuanxing.png" : "word/shizhuang_huodexinshizhuang.png",
        {this, close});
    _band->pos(Middle);
    _band->add<Button>(UIUtil::CLOSE)->pos(430, 112)->onTap({this, close});
    // A skin number is looked up first. If it is 0 or has no row, the fashion is tried, with Usual
    // in place of a fashion number of 0. If that finds no row either, the band keeps only its
    // picture and buttons.
    if (const GrowthvaryConfig* skin = _new.skinId ? require<GrowthvaryConfig>().find(_new.skinId) : nullptr)
        show(LookShowcase::Look::of(*skin), skin->name, skin->itemId, skin->prop);
    else if (const FashionConfig* fashion =
                 the<FashionManager>().getFashionCfg(_new.fashionId ? _new.fashionId : Usual))
        show(LookShowcase::Look::of(*fashion), fashion->name, fashion->propId, fashion->attrsAt(0));
    _band->add<Button>(UIUtil::BLUE, "暂时不穿")->size(ButtonSize)->pos(114, ButtonY)->onTap({this, close});
    // With neither number the look of Usual is only an example, so there is nothing to put on and
    // the button is grey and dead.
    bool isKnown = _new.skinId || _new.fashionId;
    _band->add<Button>(UIUtil::YELLOW_FLOWER, "立即穿上")
        ->size(ButtonSize)
        ->pos(304, ButtonY)
        ->grey(!isKnown)
        ->touchable(isKnown)
        ->onTap({this, &FashionTipsModule::wear});
}

void FashionTipsModule::show(const LookShowcase::Look& look, const std::string& name, ItemId itemId,
                             const std::vector<ItemAttr>& attrs) {
    auto* figure = _band->add<LookShowcase>();
    figure->pos(FigureAt)->scale(FigureScale);
    figure->show(look);
    _band->add<ItemCell>(itemId)->anchor(.5f, .5f)->pos(CellAt);
    _band->add<Label>(name, 24, COLOR_NEW_12)->outline(Edge)->anchor(0, .5f)->pos(NameAt);
    auto* word = _band->add<Sprite>("#common2plist/tongyong_zi_zhandouli.png");
    word->anchor(0, .5f)->pos(PowerAt);
    // The arrow and the number keep clear of the word picture whatever its width: if that is 60
    // wide, the arrow is placed at 126 + 60 + 16 = 202 and the number starts at 218.
    _band->add<Sprite>("#common2plist/tongyong_jiantoulv.png")->pos(PowerAt.x + word->width() + 16, PowerAt.y);
    // Rounded up, so 120.2 is shown as 121.
    auto power = std::int64_t(std::ceil(GameUtil::getPowerByAttr(attrs)));
    _band->add<Label>(std::to_string(power), 24, Gain)
        ->outline(Edge)
        ->anchor(0, .5f)
        ->pos(PowerAt.x + word->width() + 32, PowerAt.y);
}

void FashionTipsModule::wear() {
    // A skin is asked for with its type from the table, while a fashion goes through its manager.
    // In both cases the window closes at once, without waiting for an answer; with nothing to wear
    // it stays open.
    if (const GrowthvaryConfig* skin = _new.skinId ? require<GrowthvaryConfig>().find(_new.skinId) : nullptr)
        the<MsgManager>().request(CGUseGrowthVaryReq{skin->type, _new.skinId});
    else if (_new.fashionId) the<FashionManager>().wear(_new.fashionId);
    else return;
    closeSelf();
}

} // namespace zk
