/*
 * Pops up a panel about one item, with its icon, level, kind and description, and with buttons for
 * splitting, selling, storing, taking out or using it. doLoad picks the item out of whichever load
 * data came, then addBody fixes the panel's height, on which the header, the text list and the
 * buttons all base their positions. The source button swaps the text list between the description
 * and the ways to get the item. The actions look the item up by its place in the bag, and several
 * check first that it is still there.
 */
#include "module/modules/BagModule/PropTipsPopModule.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "events/Bag.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/window/SaleWindow.h"
#include "module/manager/ItemUse.h"
#include "module/manager/LinkManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(PropTipsPopModule)

namespace {

constexpr float Width = 286, Lowest = 380, Highest = 520, WithModel = 450;
constexpr float Header = 113, Footer = 66, Inner = Width - 36, NameWidth = 166;
constexpr Size ActionSize{101, 40};
constexpr float ActionBottom = 86, ActionStep = 41;
constexpr std::string_view Warehouse = "Warehouse";
constexpr const char *Heading = "#e3951c", *Warning = "#ea1b1b", *Plain = "#d8c4b3";

// Companions and what they wear are shown in the same way as what is used up.
template <class... Kinds> Ref<ItemData> itemOf(const Data& loadData) {
    // Each kind is looked for in turn and null means that the load data isn't of that kind. If
    // none matches, the result stays null and doLoad shows the shield with an empty panel.
    Ref<ItemData> item;
    ((loadData.find<Kinds>() ? void(item = loadData.find<Kinds>()->itemData) : void()), ...);
    return item;
}

// The tests run in order: pet first, then soldier, then gear, and whatever matches none of them is
// called a prop.
std::string kindOf(ItemId id) {
    if (ObjType::isPet(id)) return L("item_kind_pet");
    return L(ObjType::isSoldier(id) ? "item_kind_soldier" : ObjType::isEquip(id) ? "item_kind_gear" : "item_kind_prop");
}

bool isWarehouseOpen() { return the<ModuleManager>().isOpen(Warehouse); }

} // namespace

void PropTipsPopModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _item = itemOf<PropTipsData, PetTipsPopData, SoldierTipsPopData, SoldierEquipTipsData>(loadData);
    _showsSource = false;
    NodeUtil::newShield(_root.get(), {this, &PropTipsPopModule::closeSelf}, 128);
    _panel = _root->add<Node>();
    const ItemConfig* cfg = _item ? the<BagManager>().getCfg(_item->getItemId()) : nullptr;
    if (cfg) {
        // The body has to come first: it sets _height and moves the panel aside for a model, while
        // the other two only read _height.
        addBody(*cfg);
        addHeader(*cfg);
        addButtons(*cfg);
    }
}

void PropTipsPopModule::doUnLoad(const Data& loadData) {
    // The model is disposed of through its handle, so this must happen before the handle is
    // overwritten with an empty one.
    _model.dispose();
    _model = {};
    _item = nullptr;
    UIModule::doUnLoad(loadData);
}

// ---- what it shows

void PropTipsPopModule::addBody(const ItemConfig& cfg) {
    // This copy of the text is never shown. It is wrapped to the inner width just to learn how
    // tall the panel must be before its background is made.
    RichText measured(infoText(cfg), 17);
    float text = measured.wrap(Inner)->height() + 20;
    _model = UIUtil::createSpineShowTips(_root.get(), {-Width / 2, 0}, _item->getItemId(), WithModel);
    // A text of 250 gives 270 + 113 + 66 = 449. One of 100 gives 299 and is raised to 380, and one
    // of 400 gives 599 and is cut to 520, the rest being scrolled. With a model the height is 450
    // whatever the text.
    _height = _model.node ? WithModel : std::clamp(text + Header + Footer, Lowest, Highest);
    if (_model.node) _panel->pos(Width / 2, 0);
    auto* back = _panel->add<Sprite9>(GameUtil::getTipsBgByQuality(cfg.quality), Size{Width, _height});
    // The empty handler is there to take touches on the panel itself, as the shield behind it
    // closes the tips when tapped.
    back->onTouch({this, [](const TouchEvent&) {}});
    _panel->add<Sprite>("#common2plist/tongyong_fengexian.png")->size(Inner, 3)->pos(0, Footer - _height / 2);
    _sourceBtn = _panel->add<Button>(UIUtil::YELLOW_FLOWER, "获取途径", 18.f)
                     ->size(130, 42)
                     ->pos(0, Footer / 2 - _height / 2 + 2)
                     ->countsOnce()
                     ->onTap({this, &PropTipsPopModule::onSourceHandler});
    showBody(infoText(cfg), 17, -2);
}

void PropTipsPopModule::showBody(const std::string& text, float fontSize, float lineSpacing) {
    // The old list has to go before the new one is added, or both texts would lie on top of each
    // other.
    if (_body) _body->remove();
    Size view{Inner, _height - Header - Footer};
    auto* list = _panel->add<ListView>(view)->anchor(.5f, 1)->pos(0, _height / 2 - Header);
    _body = list;
    Ref<RichText> shown = new RichText(text, fontSize);
    shown->wrap(Inner)->lineSpacing(lineSpacing)->onLink({this, [this](const LinkEvent& link) {
                                                              onPathHandler(link.target);
                                                          }});
    list->append(shown.get());
}

void PropTipsPopModule::addHeader(const ItemConfig& cfg) {
    float top = _height / 2, left = -Width / 2;
    _panel->add<Sprite>(GameUtil::getBorderSkin(cfg.quality))->pos(left + 58, top - 60);
    _panel->add<Sprite>(GameUtil::getItemIcon(_item->getItemId()))->pos(left + 58, top - 60);
    // The lock is drawn for a bind value of 0, not for a set one, and only if the item carries its
    // item data.
    if (_item->getBind() == 0 && _item->getItemData())
        _panel->add<Sprite>("#common2plist/beibao_bangdingsuo.png")->pos(left + 30, top - 84);
    auto* name = _panel->add<Label>(cfg.name, 20.f, GameUtil::getQualityRGB(cfg.quality, 3))
                     ->outline({20, 20, 20, 255})
                     ->anchor(0, .5f)
                     ->pos(left + 106, top - 36);
    // Long names shrink to fit: one 200 wide is scaled by 166 / 200 = 0.83. Short ones keep their
    // size, and the inner max keeps an empty name from dividing by zero.
    name->scale(std::min(1.f, NameWidth / std::max(1.f, name->width())));
    bool isHighEnough = cfg.useLevel <= the<RoleManager>().getLevel();
    _panel
        ->add<RichText>(std::string(Plain) + "等级：" + (isHighEnough ? "#15e83d" : Warning) +
                            std::to_string(std::max(1, cfg.useLevel)),
                        17.f)
        ->anchor(0, .5f)
        ->pos(left + 106, top - 64);
    _panel->add<RichText>(Plain + kindOf(_item->getItemId()), 17.f)->anchor(0, .5f)->pos(left + 106, top - 88);
}

std::string PropTipsPopModule::infoText(const ItemConfig& cfg) const {
    auto& bag = the<BagManager>();
    std::string text = std::string(Heading) + "道具信息\n";
    // Both time descriptions are optional; one that comes back empty adds no line at all.
    if (auto locked = bag.getItemCanUseTimeDesc(cfg.lockTime)) text += Warning + *locked + "\n";
    if (auto left = bag.getItemLeftTimeDesc(_item->getVanishTime())) text += Warning + *left + "\n";
    if (!cfg.desc.empty()) text += Plain + cfg.desc;
    return text;
}

void PropTipsPopModule::onSourceHandler() {
    const ItemConfig* cfg = the<BagManager>().getCfg(_item->getItemId());
    // Flipped first, so the label and the text below both follow the new state. The config needs
    // no null check, since the button is made only after doLoad found one.
    _showsSource = !_showsSource;
    _sourceBtn->text(_showsSource ? "返回" : "获取途径");
    _showsSource ? showBody(the<LinkManager>().getWays(cfg->source), 16, 10) : showBody(infoText(*cfg), 17, -2);
}

void PropTipsPopModule::onPathHandler(const std::string& linkId) {
    the<LinkManager>().gotoLink(linkId);
    closeSelf();
}

// ---- what can be done

void PropTipsPopModule::addButtons(const ItemConfig& cfg) {
    bool isStoring = isWarehouseOpen();
    // Buttons stack upwards along the panel's right edge. At a height of 380 the first sits at 86
    // - 190 = -104 and the next at -63. A button that isn't shown leaves no gap, as y moves on
    // only after one is added.
    float y = ActionBottom - _height / 2;
    auto add = [&](bool shows, std::string_view label, Callback<void()> action) {
        if (!shows) return;
        _panel->add<Button>(UIUtil::YELLOW_FLOWER, label, 18.f)
            ->size(ActionSize)
            ->pos((Width + ActionSize.width) / 2, y)
            ->onTap({this, [action] { action(); }});
        y += ActionStep;
    };
    if (_item->getBagType() == GameDef::BAGTYPE_BAG) {
        add(!isStoring && _item->getCount() > 1, "拆分", {this, &PropTipsPopModule::onSplit});
        add(!isStoring && canBeSold(cfg), "出售", {this, &PropTipsPopModule::onSeal});
        add(isStoring, "存入", {this, [this] { move(true); }});
        add(true, "使用", {this, &PropTipsPopModule::onUse});
    } else if (_item->getBagType() == GameDef::BAGTYPE_DEPOT) {
        add(isStoring, "取出", {this, [this] { move(false); }});
    }
}

// The pile may have grown or shrunk since it was tapped.
void PropTipsPopModule::onSplit() {
    int pos = _item->getPos();
    const ItemData* held = the<BagManager>().getBagDataByPos(pos);
    if (!held || held->getCount() <= 1) return;
    // At least one must stay in the old pile, so a pile of 5 can give away 4 at most. The tips
    // close only once a number has been chosen.
    the<ModuleManager>().openOrTell(SetNumbData{.title = L("popTips_djslcaifen"),
                                                .itemData = _item,
                                                .maxCount = held->getCount() - 1,
                                                .parentCallBack = {this, [this, pos](int count) {
                                                                       request(CGSplitItemReq{pos, count});
                                                                       closeSelf();
                                                                   }}});
}

void PropTipsPopModule::onSeal() {
    askToSell(_root.get(), *the<BagManager>().getCfg(_item->getItemId()), _item->getCount(),
              {this, &PropTipsPopModule::sell});
}

void PropTipsPopModule::sell() {
    // The item may have gone while the player was being asked, so the bag is checked again before
    // its place is sent. The tips close either way.
    if (GameUtil::isStillThere(*_item)) request(CGRecycleReq{{_item->getPos()}});
    closeSelf();
}

void PropTipsPopModule::move(bool intoWarehouse) {
    // No request is sent from here; the move is passed on as an event that carries the direction
    // and the item's place.
    the<EventManager>().dispatchEvent(
        EventName::WAREHOUSE_PROCESSOR_ITEM_OPERATES,
        MoveItemsEvent{intoWarehouse ? DepotMove::Store : DepotMove::TakeOut, {_item->getPos()}});
    closeSelf();
}

void PropTipsPopModule::onUse() {
    if (GameUtil::isStillThere(*_item)) GameUtil::checkAndUseItem(_item->getPos());
    closeSelf();
}

} // namespace zk
