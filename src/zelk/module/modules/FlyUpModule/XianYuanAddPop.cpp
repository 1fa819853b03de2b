#include "module/modules/FlyUpModule/XianYuanAddPop.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "events/Growth.h"
#include "module/common/ItemCell.h"
#include "module/common/NodeUtil.h"
#include "module/common/UIDownListBox.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size WindowSize{840, 530}, Grid{792, 316}, Cell{99, 104};
constexpr int Columns = 8, FewestCells = 32, HighestStep = 15, HighestQuality = 7, PreciousFrom = 5;
constexpr float GridY = 38, FiltersY = -152, BottomY = -212, NameWidth = 96;

const ItemConfig* cfgOf(const ItemData& item) { return the<BagManager>().getCfg(item.getItemId()); }

// Why he should think about it; empty for what is of no worth.
std::string warningFor(const ItemData& item, const ItemConfig& cfg) {
    ItemId id = item.getItemId();
    bool isSoldiers = ObjType::isSoldierEquip(id) || ObjType::isSoldier(id);
    if (ObjType::isEquip(id) && !ObjType::isSoldierEquip(id) && GameUtil::isMyCareerItem(id) &&
        cfg.quality >= PreciousFrom)
        return L("SmeltAddPop_desc_2");
    if (cfg.isXianYuanLowQuality && (isSoldiers || item.getLevel() <= 0)) return {};
    return L("SmeltAddPop_desc_3") + (ObjType::isJinJieDan(id) ? "\n#da1a27(进阶丹转换率较低，请谨慎熔炼)" : "");
}

} // namespace

XianYuanAddPop::XianYuanAddPop(Node* container, Items items, Done done)
    : BasePage(container), _items(std::move(items)), _done(std::move(done)) {
    auto leave = [this] { _done({}); };
    _root->z(50);
    NodeUtil::newShield(_root.get(), {this, leave}, 100);
    _window = _root->add<Window>(WindowSize, "仙元吞噬", WindowType::SecondLevel)->onClose({this, leave});
    _window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{Grid.width + 8, Grid.height + 8})->pos(0, GridY);
    _list = _window->add<ListView>(Grid, Cell.height)->columns(Columns)->anchor(.5f, .5f)->pos(0, GridY);
    _list->rows({this,
                 [this] {
                     int full = (int(_items.size()) + Columns - 1) / Columns * Columns;
                     return std::max(FewestCells, std::min(full, the<BagManager>().getMaxBagCellNum()));
                 }},
                {this, &XianYuanAddPop::fillCell});
    addFilters();
    _gain = _window->add<RichText>("", 20, COLOR_NEW_5)->anchor(0, .5f)->pos(-390, BottomY);
    _window->add<Button>(UIUtil::YELLOW_FLOWER, "放入")
        ->size(170, 58)
        ->pos(300, -206)
        ->onTap({this, &XianYuanAddPop::onSmelt});
    onQuickSelectType();
}

void XianYuanAddPop::registerAll(bool isRegister) {
    addEvent(EventName::GUIDE_ON_CLICK_SMELT_BTN, &XianYuanAddPop::onSmelt, isRegister);
}

void XianYuanAddPop::addFilters() {
    std::vector<std::string> steps{"全部阶数"}, qualities;
    for (int step = 1; step <= HighestStep; ++step) steps.push_back(std::to_string(step) + "阶及以下");
    for (int quality = 1; quality <= HighestQuality; ++quality)
        qualities.push_back(GameUtil::getQualityColorName(quality) + "及以下");
    auto box = [this](std::vector<std::string> texts, int selected, float x, int shift, int XianYuanAddPop::*to) {
        _window
            ->add<UIDownListBox>(
                DownListOptions{.texts = std::move(texts), .width = 170, .selected = selected, .up = true},
                Callback<void(int)>{this,
                                    [this, to, shift](int index) {
                                        this->*to = index - shift;
                                        onQuickSelectType();
                                    }})
            ->pos(x, FiltersY);
    };
    box(std::move(steps), 1, -394, 1, &XianYuanAddPop::_step);
    box(std::move(qualities), _quality, -212, 0, &XianYuanAddPop::_quality);
    auto check = [this](std::string_view text, float x, bool XianYuanAddPop::*to) {
        auto* made = _window->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png",
                                            "#common2plist/tongyong_gouxuan.png", text, 18.f);
        made->labelColor(COLOR_NEW_5)->selected(this->*to)->pos(x, FiltersY);
        made->onChange({this, [this, to](bool selected) {
                            this->*to = selected;
                            onQuickSelectType();
                        }});
    };
    check("1星及以下装备", 0, &XianYuanAddPop::_oneStar);
    check("道具(非珍稀)", 200, &XianYuanAddPop::_props);
}

void XianYuanAddPop::fillCell(ListRow& row) {
    row.removeChildren();
    auto place = std::size_t(row.index() - 1);
    auto* cell = row.add<ItemCell>()->anchor(.5f, 1)->pos(Cell.width / 2, Cell.height - 2);
    if (place >= _items.size()) return void(cell->setItemData(nullptr));
    const Ref<ItemData>& item = _items[place];
    cell->setItemData(item.get())->showSelectIcon()->updateSelectIconFlag(_selected.contains(item->getPos()));
    cell->onTap({this, &XianYuanAddPop::onSelect});
    const ItemConfig& cfg = *cfgOf(*item);
    row.add<Label>(GameUtil::getStringByWidth(cfg.name, NameWidth, 16), 16, GameUtil::getQualityRGB(cfg.quality, 2))
        ->pos(Cell.width / 2, 12);
}

// ---- picking

void XianYuanAddPop::onQuickSelectType() {
    _selected.clear();
    for (const Ref<ItemData>& item : _items)
        if (checkCanOnekey(*item)) _selected.insert(item->getPos());
    updateGainExpValue();
}

bool XianYuanAddPop::checkCanOnekey(const ItemData& item) const {
    ItemId id = item.getItemId();
    if (!ObjType::isEquip(id)) return _props && ObjType::isProp(id);
    if (_oneStar) return the<EquipManager>().getEquipStar(item) <= 1;
    return cfgOf(item)->quality <= _quality && (_step == 0 || BagManager::getEquipLevel(id) <= _step);
}

void XianYuanAddPop::onSelect(const Ref<ItemData>& item) {
    if (!item) return;
    if (_selected.erase(item->getPos())) return updateGainExpValue();
    std::string warning = warningFor(*item, *cfgOf(*item));
    if (warning.empty()) return select(item);
    the<AlertManager>().showAlert({.alertType = AlertType::SMELT_CLICK_GOOD_ITEM,
                                   .content = warning,
                                   .finishHandler = {this,
                                                     [this, item](AlertMode answer) {
                                                         if (answer == AlertMode::YES) select(item);
                                                     }},
                                   .yesLabel = L("SmeltAddPop_push_2"),
                                   .noLabel = L("SmeltAddPop_no"),
                                   .size = {440, 240},
                                   .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
}

void XianYuanAddPop::select(const Ref<ItemData>& item) {
    _selected.insert(item->getPos());
    updateGainExpValue();
}

void XianYuanAddPop::updateGainExpValue() {
    std::int64_t gain = 0;
    for (const Ref<ItemData>& item : _items)
        if (_selected.contains(item->getPos())) gain += cfgOf(*item)->xianYuanExp * item->getCount();
    _gain->set("#4e6070仙元经验:#0d773f" + std::to_string(gain));
    _list->refresh();
}

void XianYuanAddPop::onSmelt() {
    if (_selected.empty()) return the<TipsWordManager>().showKey("SmeltProcessor_tips_3");
    _done({_selected.begin(), _selected.end()});
}

} // namespace zk
