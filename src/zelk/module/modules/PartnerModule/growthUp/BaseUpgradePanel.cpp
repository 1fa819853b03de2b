/*
 * Draws the side panel of a growth system: its power and properties, and for one's own systems
 * also gifts and the buttons. With isOther the constructor ends early and the gift nodes are not
 * made, so showUpgradeGiftPanel is for one's own panel only. showPropertyList rebuilds the rows
 * and showNextPanel hides or shows the lent label among them; they share _lent and _nextIsShow, so
 * the choice outlasts a rebuild.
 */
#include "module/modules/PartnerModule/growthUp/BaseUpgradePanel.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "events/Growth.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/player/RoleManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr float PowerY = 248, TitleY = 210, PropsTop = 190, PropStep = 30;
constexpr float LentX = 178;
constexpr Color Lent = Color::rgb(0x0c70cc);
// From PropsTop at 190 the own list reaches down to -20, seven rows of 30, just above the gift
// heading at -38. The other one has no gifts below it and goes on to -210.
constexpr Size OwnProps{344, 210}, OthersProps{344, 400};
constexpr float NextY = -170, GiftY = -92, GiftStep = 66, GiftScale = .75f;

} // namespace

BaseUpgradePanel::BaseUpgradePanel(bool isOther) {
    add<Sprite9>("#common2plist/qichong_diban1.png", Frame);
    add<Sprite>("#common2plist/qichong_zhanli.png")->pos(-80, PowerY);
    _power = add<Node>()->anchor(0, .5f)->pos(-40, PowerY);
    add<Sprite9>("image/jiaose_shuxingzidi.png", Size{240, 26})->pos(0, TitleY);
    add<Label>(L("Growth_shu_xing_jia_cheng"), 18, COLOR_NEW_6)->pos(0, TitleY);
    Size view = isOther ? OthersProps : OwnProps;
    _props = add<ListView>(view, PropStep)->anchor(.5f, 1)->pos(4, PropsTop);
    // What both kinds of panel need must be built above this line.
    if (isOther) return;
    constexpr float Heading = 54;
    _gifts = add<Node>()->pos(0, GiftY);
    _gifts->add<Sprite9>("image/jiaose_shuxingzidi.png", Size{240, 26})->pos(0, Heading);
    _giftTitle = _gifts->add<Label>("", 18, COLOR_NEW_6)->pos(0, Heading);
    _giftRow = _gifts->add<Node>();
    _nextStep = add<Button>(UIUtil::BLUE, L("growth_next_step"), 20)->size(150, 50)->pos(0, NextY);
    _nextStep->onTap({this, [] {
                          the<EventManager>().dispatchEvent(EventName::GROWTH_SYSTEM_OPEN_UPGRADE_PANEL,
                                                            GrowthPanelEvent{true});
                      }});
    add<Button>(UIUtil::HELP)->pos(172, PowerY)->onTap({this, [] {
                                                            the<ModuleManager>().openOrTell(
                                                                CopyRuleData{.title = L("MountUpgradePanel_title_1"),
                                                                             .rule = L("MountUpgradePanel_desc_1")});
                                                        }});
}

void BaseUpgradePanel::setWar(std::int64_t value) { GameUtil::numToPic(_power, value, NumCol::QICHOU, -5); }

// lent is an extra amount for a single property; it is written beside the row with the same key,
// and not at all if no row has it.
void BaseUpgradePanel::showPropertyList(const std::vector<growth::Prop>& props, const ItemAttr& lent) {
    _props->removeAllRows();
    // The label went with the rows, so the pointer must be cleared before showNextPanel below uses
    // it; no new label may follow.
    _lent = nullptr;
    for (const growth::Prop& prop : props) {
        Ref<Node> row = new Node;
        // A null from addProp means there is no gain to animate. Otherwise the gain alone fades
        // out and in, two seconds a round.
        if (Node* gain = growth::addProp(row.get(), prop, PropStep / 2)) {
            gain->run(sequence({fadeOut(1), fadeIn(1)})->forever());
        }
        if (lent.value > 0 && lent.key == prop.key) {
            std::string value = "+" + the<RoleManager>().getAttrValue(lent.key, lent.value);
            _lent = row->add<Label>(value, 16, Lent)->anchor(0, .5f)->pos(LentX, PropStep / 2);
        }
        _props->append(row.get(), {_props->width(), PropStep});
    }
    if (props.empty()) {
        Ref<Node> row = new Node;
        row->add<Label>("暂无属性加成", 18, COLOR_Q_2)->pos(_props->width() / 2, PropStep / 2);
        _props->append(row.get(), {_props->width(), PropStep});
    }
    _props->show();
    // A new label starts out visible, so the last choice is applied again; otherwise it would turn
    // up while the next step is on show.
    showNextPanel(_nextIsShow);
}

void BaseUpgradePanel::showNextPanel(bool isShow) {
    _nextIsShow = isShow;
    if (_lent) _lent->visible(!isShow);
}

void BaseUpgradePanel::showUpgradeGiftPanel(std::string_view title, const std::vector<Reward>& gifts) {
    _giftTitle->text(title);
    _gifts->visible(!gifts.empty());
    showGifts(_giftRow, gifts);
}

void BaseUpgradePanel::showGifts(Node* in, const std::vector<Reward>& gifts) {
    constexpr std::size_t ForSpouse = 2;
    in->removeChildren();
    // Centres the row: three gifts stand at -66, 0 and 66, two at -33 and 33. With no gifts the
    // unsigned size wraps around to a huge number, but the loop doesn't run and x goes unused.
    float x = -GiftStep * float(gifts.size() - 1) / 2;
    for (std::size_t i = 0; i < gifts.size(); ++i) {
        auto* cell = in->add<ItemCell>(gifts[i])->setShowQualityEffect(true)->anchor(.5f, .5f)->scale(GiftScale);
        cell->pos(std::exchange(x, x + GiftStep), 0);
        // The mark goes by position: the third gift gets it, so the order of the list matters, and
        // a list of two has none.
        if (i == ForSpouse)
            cell->add<Sprite>("word/zinv_peiou.png")->pos(ItemCell::WIDTH / 2, ItemCell::WIDTH - 8)->z(5);
    }
}

} // namespace zk
