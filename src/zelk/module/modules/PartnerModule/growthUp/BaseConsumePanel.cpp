/*
 * Lays out the strip for raising a growth system: item, blessing, countdown and buttons. It works
 * nothing out itself. Its owner puts values in through the setters, and taps leave as events that
 * carry _type, so setType has to be called before a tap can mean any system but 1.
 */
#include "module/modules/PartnerModule/growthUp/BaseConsumePanel.h"

#include "core/EventManager.h"
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/CheckBox.h"
#include "events/Growth.h"
#include "module/common/Countdown.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

using namespace Palette;

namespace {

constexpr float ItemX = -286, BarX = -96, Left = -246, ButtonY = -6;
constexpr Size Try{118, 50}, ByItself{132, 54};

} // namespace

BaseConsumePanel::BaseConsumePanel() {
    _word = add<Label>("", 24, COLOR_Q_9);
    // The word stays outside this node, so showInstead can hide everything else at once and still
    // show it.
    _node = add<Node>();
    _icon = _node->add<ItemCell>()->anchor(.5f, .5f)->scale(.8f)->pos(ItemX, 16);
    _itemNum = _node->add<RichText>("", 18, COLOR_NEW_12)->outline({20, 30, 38, 255})->anchor(.5f, .5f);
    _itemNum->pos(ItemX, -32);
    _blessing = _node->add<growth::BlessingBar>(300.f)->pos(BarX, 34);
    _time = _node->add<Countdown>(16.f, COLOR_9)->anchor(0, .5f)->pos(Left, 6);
    _quiet = _node->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png",
                                  L("growth_no_offer"), 16.f);
    _quiet->labelColor(COLOR_9)->pos(Left + 14, -30);
    _quiet->onChange({this, [this](bool to) {
                          tell(EventName::GROWTH_SYSTEM_MANAGER_BUY_POP_TIPS_STATE, GrowthStateEvent{_type, to});
                      }});
    _btnUpgrade = _node->add<Button>(UIUtil::BLUE, L("growth_advance"), 20)->size(Try)->pos(122, ButtonY);
    // _type is read at the tap and not when the handler is made, so a later setType counts.
    _btnUpgrade->onTap(
        {this, [this] { tell(EventName::GROWTH_SYSTEM_MANAGER_UPGREDE_GROWTH_SYSTEM, GrowthStateEvent{_type}); }});
    _btnOneUpgrade = _node->add<Button>(UIUtil::YELLOW_FLOWER, "", 20)->size(ByItself)->pos(249, ButtonY);
    _btnOneUpgrade->clickInterval(500)->onTap( // a double tap begins, and doesn't stop it again
        {this, [this] { tell(EventName::GROWTH_SYSTEM_MANAGER_AUTO_UPGRADE_STATE, GrowthStateEvent{_type}); }});
    _hintIcon = _node->add<Sprite>("#common2plist/tongyong_jiantoulv.png")->pos(BarX + 166, 34);
    // Up 6 and down 6 again ends where it began, so the arrow doesn't drift however long it runs.
    _hintIcon->run(sequence({moveBy(.4f, {0, 6}), moveBy(.4f, {0, -6})})->forever());
    showAuto(false);
}

// The body can stand in this file because the calls to it are all in the constructor above; a call
// from another file would find no instance to link.
template <class Event> void BaseConsumePanel::tell(std::string_view name, Event event) {
    the<EventManager>().dispatchEvent(name, event);
}

void BaseConsumePanel::updateMinPanel(ItemId itemId) {
    // The cell is set up again just for another item, so frequent calls with the same one cost
    // little. hasData comes first because the item data is read right after it.
    if (!_icon->hasData() || _icon->getItemData()->getItemId() != itemId) _icon->initForIcon(itemId);
}
void BaseConsumePanel::setItemNumString(std::string_view text) { _itemNum->set(text); }

void BaseConsumePanel::showInstead(std::string_view word) {
    _node->visible(word.empty());
    _word->text(word);
}

void BaseConsumePanel::setRed(bool to) { UIUtil::updateObjRedWid(_btnUpgrade, to); }
void BaseConsumePanel::showUpgradeHint(bool to) { _hintIcon->visible(to); }
void BaseConsumePanel::setCheckBoxBtn(bool to) { _quiet->selected(to); }
// Changes the caption alone; starting and stopping is up to whoever receives the event.
void BaseConsumePanel::showAuto(bool isRunning) {
    _btnOneUpgrade->text(L(isRunning ? "MountUpgradePanel_stop_one_upgrade" : "MountUpgradePanel_one_upgrade"));
}

} // namespace zk
