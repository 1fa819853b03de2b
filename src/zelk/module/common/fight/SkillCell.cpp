/*
 * Draws a skill's icon on a button and counts the seconds of its cooldown over it. setSkillData()
 * looks the skill up, makes its icon and registers the cell with the player's cooldown manager;
 * addCDEffect(), updateCD() and removeCDEffect() then handle the sweep and the digits. Registering
 * and unregistering both go through listen().
 */
#include "module/common/fight/SkillCell.h"

#include "engine/DigitText.h"
#include "engine/Sprite.h"
#include "module/util/GameUtil.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"

#include <cmath>

namespace zk {

SkillCell::SkillCell(std::string_view picture) : NodeOf(picture) { size(WIDTH, WIDTH); }
SkillCell::~SkillCell() { listen(false); }

void SkillCell::listen(bool to) {
    if (_listens == to) return;
    _listens = to;
    // Kept from here on, so that unregistering reaches the same manager even if the player id has
    // changed since.
    if (to) _cooldowns = &the<CDManager>().getInstance(the<RoleManager>().getPlayerId());
    if (to) _cooldowns->registerCDNotify(_skillType, this);
    else _cooldowns->unRegisterCDNotify(_skillType, this);
}

SkillCell* SkillCell::setSkillData(int skillType, bool needCD) {
    // Comes before _skillType changes, as unregistering needs the old type.
    listen(false);
    if (_icon) _icon->remove();
    _icon = nullptr;
    const SkillConfig* cfg = the<SkillManager>().getSkillCfg(skillType);
    _skillType = cfg ? skillType : 0;
    _needCD = needCD;
    if (!cfg) return this;
    _icon = add<Sprite>(GameUtil::getSkillIcon(cfg->icon))->pos(width() / 2, height() / 2);
    _icon->grey(isGrey());
    hitChild(_icon.get());
    listen(needCD && !isGrey());
    return this;
}

SkillCell* SkillCell::setGray(bool to) {
    grey(to);
    if (_icon) _icon->grey(to);
    if (_icon && _needCD) listen(!to);
    return this;
}

bool SkillCell::addCDEffect(Node* effect, double cd) {
    addChild(effect, 0);
    effect->pos(width() / 2, height() / 2);
    _leftTime = int(std::ceil(cd / 1000));
    _count = add<DigitText>(std::to_string(_leftTime), NumCol::Battle_WHITE)->pos(width() / 2, height() / 2)->z(10);
    return true;
}

void SkillCell::updateCD(double leftTime) {
    int left = int(std::ceil(leftTime / 1000));
    // Times are in milliseconds and rounded up: 2300 shows 3, and the digits change once 2000 is
    // reached.
    if (!_count || left == _leftTime) return;
    _leftTime = left;
    _count->set(std::to_string(left))->visible(left > 0);
}

void SkillCell::removeCDEffect() {
    if (Ref<DigitText> count = std::exchange(_count, nullptr)) count->remove();
    _leftTime = 0;
}

} // namespace zk
