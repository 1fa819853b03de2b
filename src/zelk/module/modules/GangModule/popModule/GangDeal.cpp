/*
 * Builds the window for one item of the guild warehouse and sends the deal when its button is
 * tapped. The direction, saving in or taking out, is fixed at construction and decides the texts,
 * the largest count and the request. A derived class calls show, which keeps the item and its unit
 * price; the parts of the window and the later callbacks all work from these two. Before a
 * take-out is sent, the item's presence and the guild money are checked against the current state
 * of GangManager.
 */
#include "module/modules/GangModule/popModule/GangDeal.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/GangModule/GangItemName.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/ObjType.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size WindowSize{445, 423};
constexpr float Left = -192, BesideIcon = -100;
constexpr std::string_view Good = "#0b8109", Bad = "#da1a27";
// Upper limit for one deal, however large the pile is.
constexpr int MostAtOnce = 99;

struct Requirement {
    std::string text;
    bool isMet;
    std::string_view missing; // told behind it when it isn't
};

// What using the item takes.
Requirement requirementOf(const ItemData& item) {
    // The kinds are tested from special to general: growth equipment goes by the step of its
    // system, flying equipment without a minimum level by the flying step, and everything else by
    // the player's level.
    ItemId id = item.getItemId();
    auto& role = the<RoleManager>();
    if (ObjType::isGrowthEquip(id)) {
        const GrowthEquipConfig* cfg = the<GrowthSystemManager>().getEquipCfgById(id);
        int least = cfg ? cfg->limitLevel : 0;
        // Without a config the text shows step 0 and the requirement counts as not met.
        return {std::to_string(least) + "阶", cfg && the<GrowthSystemManager>().getSystemStep(cfg->growthType) >= least,
                "(阶数不足)"};
    }
    const ItemConfig* cfg = the<BagManager>().getCfg(id);
    // Flying equipment with a minimum level above 0 skips this and is judged by level below.
    if (ObjType::isFlyEquip(id) && cfg && cfg->minLevel <= 0)
        return {"飞升" + std::to_string(cfg->flyupLevel) + "阶", role.getProp(RoleProp::flyStep) >= cfg->flyupLevel,
                "(阶数不足)"};
    bool isEquip = ObjType::isEquip(id);
    // Equipment uses minLevel and other items useLevel. The result is at least 1, so an item with
    // level 0 or without a config asks for level 1.
    int least = std::max(1, !cfg ? 1 : isEquip ? cfg->minLevel : cfg->useLevel);
    return {(ObjType::isFlyEquip(id) ? "人物" : "") + RoleManager::levelText(least), role.getAllLevel() >= least,
            isEquip && !ObjType::isFlyEquip(id) ? "(人物等级不足)" : "(等级不足)"};
}

// Finds the piece that the player wears in the slot of this one. Growth equipment is looked up by
// its system and dress position, the rest through BagManager. addPower reads a null result as an
// empty slot.
const ItemData* wornInstead(const ItemData& item) {
    const GrowthEquipConfig* cfg = ObjType::isGrowthEquip(item.getItemId())
                                       ? the<GrowthSystemManager>().getEquipCfgById(item.getItemId())
                                       : nullptr;
    if (cfg) return the<GrowthSystemManager>().getEquipDataByPos(cfg->growthType, cfg->dressPos);
    return the<BagManager>().getChangeTargetEquipData(item);
}

} // namespace

void GangDeal::show(const Ref<ItemData>& item) {
    _item = item;
    // Without an item no window is built, so none of the methods that read _item can be reached
    // from it.
    if (!item) return;
    bool saves = _deal == GangManager::SaveIn;
    // Must be set before addCount, which derives the largest count and the first price from it.
    _price = the<GangManager>().getUnitPrice(*item, _deal);
    auto* window = addWindow(WindowSize, saves ? "仓库存入" : "仓库兑换");
    addItem(window);
    addPower(window);
    addCount(window);
    window->add<Button>(UIUtil::YELLOW_FLOWER, saves ? "存入" : "取出")
        ->size(170, 54)
        ->pos(0, -150)
        ->onTap({this, &GangDeal::deal});
}

void GangDeal::addItem(Window* window) {
    bool saves = _deal == GangManager::SaveIn;
    auto* cell = window->add<ItemCell>(_item.get())->pos(Left, 64);
    // For saving, the cell shows a single bound piece whatever the pile holds; the pile's size has
    // its own line in addCount.
    if (saves) cell->setCount(1)->setBind(1);

    window->add<RichText>(gangItemName(*_item) + std::string(Good) + gangItemGrowth(*_item), 20)
        ->anchor(0, .5f)
        ->pos(BesideIcon, 128);

    // Growth equipment that is being saved shows no requirement line.
    if (saves && ObjType::isGrowthEquip(_item->getItemId())) return;
    Requirement needs = requirementOf(*_item);
    std::string text = "要求：" + std::string(needs.isMet ? Good : Bad) + needs.text;
    if (!needs.isMet) text += needs.missing;
    window->add<RichText>(text, 18, COLOR_NEW_5)->anchor(0, .5f)->pos(BesideIcon, 100);
    // The red shade for an unmet requirement is applied to items being taken out, not to those
    // being saved.
    if (!saves) cell->setRedShader(!needs.isMet);
}

// Beside what is worn in its place.
void GangDeal::addPower(Window* window) {
    bool isGrowth = ObjType::isGrowthEquip(_item->getItemId());
    if (!isGrowth && !ObjType::isEquip(_item->getItemId())) return;
    const ItemData* worn = wornInstead(*_item);
    double power = GameUtil::getEquipPower(*_item);
    // An empty slot counts as power 0, so the gain is then the item's whole power. With 1500
    // against a worn 1200 the gain is 300 and the arrow is green; against 1800 it is -300 and red.
    auto gain = clampTo<std::int64_t>(power - (worn ? GameUtil::getEquipPower(*worn) : 0));
    auto* line = window->add<Node>()->pos(BesideIcon, 72);
    Node* label = line->add<Label>("战力：", 18, COLOR_NEW_5)->anchor(0, .5f);
    auto* digits = line->add<DigitText>(std::to_string(clampTo<std::int64_t>(power)), NumCol::ZHUJIEMIANVIP);
    digits->anchor(0, .5f)->pos(label->width(), 0);
    // The same SId means that the item is the worn piece itself, and comparing it with itself
    // would tell nothing.
    bool isWornItself = isGrowth && worn && worn->getSId() == _item->getSId();
    if (isWornItself || (!isGrowth && gain == 0)) return;
    // The digits are drawn scaled, so their width is multiplied by the scale before the arrow is
    // placed behind them.
    float x = digits->x() + digits->width() * digits->scale() + 18;
    line->add<Sprite>(gain > 0 ? "image/duanzao_jiantou_lv.png" : "image/duanzao_jiantou_hong.png")->pos(x, 0);
    line->add<Label>(std::to_string(gain), 18, gain > 0 ? COLOR_Q_3 : COLOR_Q_6)->anchor(0, .5f)->pos(x + 14, 0);
}

// With 200 pieces the pile gives 99. If the guild money is 500 and a piece costs 30, a take-out is
// cut to 500 / 30 = 16. With money 20 the division gives 0, which is raised to 1 so that the bar
// keeps a valid range; deal then refuses for lack of money. The test for a price above 0 also
// prevents a division by zero.
std::int64_t GangDeal::mostPieces() const {
    std::int64_t most = std::clamp(_item->getCount(), 1, MostAtOnce);
    if (_deal == GangManager::TakeOut && _price > 0)
        most = std::min(most, the<GangManager>().getRoomMoneyValue() / _price);
    return std::max<std::int64_t>(1, most);
}

void GangDeal::addCount(Window* window) {
    auto line = [&](std::string_view text, float x, float y) {
        return window->add<RichText>(text, 18, COLOR_NEW_5)->anchor(0, .5f)->pos(x, y);
    };
    line(L("剩余数量：") + std::string(Good) + std::to_string(std::max(1, _item->getCount())), Left, 36);
    line(L("ShopBuyPopModule_num"), Left, -8);
    std::int64_t most = mostPieces();
    // showPrice writes into _cost, which is created further down, so the first price is shown by
    // the call at the end of this method.
    _count = window->add<SetNumbBar>(SetNumbOptions{.maxCount = most, .keybord = true, .width = 100},
                                     Callback<void(std::int64_t)>{this, &GangDeal::showPrice});
    _count->pos(-30, -8);
    window->add<Button>(UIUtil::YELLOW, L("popTips_zuida"), 18)
        ->size(84, 38)
        ->pos(144, -8)
        ->onTap({this, [this, most] { _count->setCurCount(most); }});
    _cost = line("", Left, -56);
    std::int64_t held = the<GangManager>().getRoomMoneyValue();
    // Red means that the money doesn't cover even one piece. Saving earns money, so it stays green
    // there.
    bool isEnough = _deal == GangManager::SaveIn || held >= _price;
    line("剩余贡金:" + std::string(isEnough ? Good : Bad) + std::to_string(held), Left, -86);
    showPrice(1);
}

void GangDeal::showPrice(std::int64_t count) {
    std::string_view what = _deal == GangManager::SaveIn ? "获得贡金:" : "消耗贡金:";
    // The product is clamped, so a huge price can't overflow into a wrong figure.
    _cost->set(std::string(what) + std::string(Good) + std::to_string(mulClamped(_price, count)));
}

// Others may have taken it meanwhile, and put something else in its place.
bool GangDeal::liesThere() const {
    // The place alone proves nothing, so the item id and the SId have to match as well.
    const ItemMap& room = the<GangManager>().getWareHouseItemCellData();
    auto found = room.find(_item->getPos());
    return found != room.end() && found->second->getItemId() == _item->getItemId() &&
           found->second->getSId() == _item->getSId();
}

void GangDeal::deal() {
    if (_deal == GangManager::TakeOut && !liesThere()) {
        the<TipsWordManager>().showWord("该物品已被取走");
        return onClose();
    }
    int count = int(_count->count());
    // At price 30, 5 pieces cost 150; with 100 held, 50 are missing. A result of 0 or less means
    // there is enough. Saving ignores the figure.
    std::int64_t missing = subClamped(mulClamped(_price, count), the<GangManager>().getRoomMoneyValue());
    if (_deal == GangManager::SaveIn) request(CGWarehouseSellReq{{_item->getPos()}, {count}});
    else if (missing > 0) return the<TipsWordManager>().showWord("取出失败，还差" + std::to_string(missing) + "贡金");
    else if (_item->getPos() == GangManager::OwnItem) request(CGWarehouseBuyReq{{}, {}, count});
    else request(CGWarehouseBuyReq{{_item->getPos()}, {count}, 0});
    // Reached after a request has been sent, without waiting for the answer. A lack of money
    // returns earlier and leaves the window open for a smaller count.
    onClose();
}

} // namespace zk
