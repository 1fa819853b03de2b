/*
 * Lets the player tick items in a grid, partly by filters, and hands their bag positions to a
 * callback. The constructor builds the grid, the filters and the line with the gain, then ticks by
 * the default filters. A change of a filter stores its value in a member and ticks the grid anew,
 * while the grid itself reports its own changes; both ways end in a new sum of experience.
 * Confirming and leaving finish through the same callback, where an empty list means that nothing
 * was chosen.
 */
#include "module/modules/FlyUpModule/XianYuanAddPop.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "events/Growth.h"
#include "module/common/NodeUtil.h"
#include "module/common/choice/TickGrid.h"
#include "module/common/choice/UIDownListBox.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size WindowSize{840, 530}, Grid{792, 324};
constexpr int Columns = 8, FewestCells = 32, HighestStep = 15, HighestQuality = 7, PreciousFrom = 5;
constexpr float GridY = 38, FiltersY = -152, BottomY = -212;

const ItemConfig* cfgOf(const ItemData& item) { return the<BagManager>().getCfg(item.getItemId()); }

// Why he should think about it; empty for what is of no worth.
std::string warningFor(const ItemData& item) {
    const ItemConfig& cfg = *cfgOf(item);
    ItemId id = item.getItemId();
    bool isSoldiers = ObjType::isSoldierEquip(id) || ObjType::isSoldier(id);
    // Good gear of his own career is looked at first, so its text wins even where the low quality
    // flag is set.
    if (ObjType::isEquip(id) && !ObjType::isSoldierEquip(id) && GameUtil::isMyCareerItem(id) &&
        cfg.quality >= PreciousFrom)
        return L("SmeltAddPop_desc_2");
    // Flagged items pass without a question as long as they have no level; for soldiers and their
    // gear the level does not count.
    if (cfg.isXianYuanLowQuality && (isSoldiers || item.getLevel() <= 0)) return {};
    return L("SmeltAddPop_desc_3") + (ObjType::isJinJieDan(id) ? "\n#da1a27(进阶丹转换率较低，请谨慎熔炼)" : "");
}

} // namespace

XianYuanAddPop::XianYuanAddPop(Node* container, Items items, Done done) : BasePage(container), _done(std::move(done)) {
    auto leave = [this] { _done({}); };
    _root->z(50);
    NodeUtil::newShield(_root.get(), {this, leave}, 100);
    _window = _root->add<Window>(WindowSize, "仙元吞噬", WindowType::SecondLevel)->onClose({this, leave});
    _window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{Grid.width + 8, Grid.height + 8})->pos(0, GridY);
    _grid = _window->add<TickGrid>(Grid, Columns, std::move(items), FewestCells)->pos(0, GridY);
    _grid->warning(warningFor)->onChange({this, &XianYuanAddPop::updateGainExpValue});
    addFilters();
    _gain = _window->add<RichText>("", 20, COLOR_NEW_5)->anchor(0, .5f)->pos(-390, BottomY);
    _window->add<Button>(UIUtil::YELLOW_FLOWER, "放入")
        ->size(170, 58)
        ->pos(300, -206)
        ->onTap({this, &XianYuanAddPop::onSmelt});
    // Has to come last, since it ticks _grid and writes to _gain.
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
    // The lists count from 1, and shift turns the index into the value kept. For steps, entry 4
    // less 1 is step 3 and entry 1 becomes 0, which stands for any; for qualities the index is the
    // value itself.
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

// ---- picking

void XianYuanAddPop::onQuickSelectType() {
    std::set<int> picked;
    for (const Ref<ItemData>& item : _grid->items())
        if (checkCanOnekey(*item)) picked.insert(item->getPos());
    _grid->tick(picked);
    updateGainExpValue();
}

// For gear the one star box takes the place of both lists: with it on, a one star piece of quality
// 6 is picked though the quality list says 4. What is neither gear nor a prop is left to ticking
// by hand.
bool XianYuanAddPop::checkCanOnekey(const ItemData& item) const {
    ItemId id = item.getItemId();
    if (!ObjType::isEquip(id)) return _props && ObjType::isProp(id);
    if (_oneStar) return the<EquipManager>().getEquipStar(item) <= 1;
    return cfgOf(item)->quality <= _quality && (_step == 0 || BagManager::getEquipLevel(id) <= _step);
}

// A stack counts in full: 3 pieces worth 20 each add 60.
void XianYuanAddPop::updateGainExpValue() {
    std::int64_t gain = 0;
    for (const Ref<ItemData>& item : _grid->items())
        if (_grid->ticked().contains(item->getPos())) gain += cfgOf(*item)->xianYuanExp * item->getCount();
    _gain->set("#4e6070仙元经验:#0d773f" + std::to_string(gain));
}

void XianYuanAddPop::onSmelt() {
    std::vector<int> places;
    for (const Ref<ItemData>& item : _grid->chosen()) places.push_back(item->getPos());
    // To the receiver an empty list would mean leaving, so the page stays open and tells him
    // instead.
    if (places.empty()) return the<TipsWordManager>().showKey("SmeltProcessor_tips_3");
    // The receiver disposes this page, so no member may be touched after the call; places is local
    // and outlasts it.
    _done(places);
}

} // namespace zk
