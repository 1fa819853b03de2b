/*
 * Shows one currency's icon with the amount held to its right, rewritten on each
 * ROLE_MONEY_CHANGE_EVENT between entered and exiting.
 */
#include "module/common/item/MoneyLabel.h"

#include "core/EventManager.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"

namespace zk {

MoneyLabel::MoneyLabel(int currency) : _currency(currency) {
    add<Sprite>(GameUtil::getPropIcon(currency))->size(28, 28)->anchor(0, .5f);
    _amount = add<Label>("", 20, Palette::COLOR_NEW_12);
    // The icon takes 0 to 28, so starting at 32 leaves a gap of 4.
    _amount->anchor(0, .5f)->pos(32, 0);
}

void MoneyLabel::entered() {
    the<EventManager>().addEventListener(EventName::ROLE_MONEY_CHANGE_EVENT, this, &MoneyLabel::show);
    // Fills in the text, which is empty until now.
    show();
}
void MoneyLabel::exiting() { the<EventManager>().removeEventListener(EventName::ROLE_MONEY_CHANGE_EVENT, this); }

void MoneyLabel::show() { _amount->text(GameUtil::getNumShow(double(the<RoleManager>().getProp(_currency)))); }

} // namespace zk
