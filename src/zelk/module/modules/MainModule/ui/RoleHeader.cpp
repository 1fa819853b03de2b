/*
 * Extends the base portrait with the player's power, money, PK mode and the buffs that the client
 * adds by itself. showHeader builds the pieces, and the update methods for power, money, mode and
 * buffs return early while their piece is missing. A rise in power plays a burst first and then
 * counts up on a timer, which clear must stop. A change of PK mode is sent to the server and also
 * dispatched locally as if answered, which brings the new mode to the message's handlers.
 */
#include "module/modules/MainModule/ui/RoleHeader.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Combat.h"
#include "events/Guide.h"
#include "module/ModuleManager.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/MainModule/ui/BuffUI.h"
#include "module/util/GameUtil.h"
#include "protocol/CopyDef.h"
#include "state/player/RoleManager.h"
#include "state/shop/VipManager.h"
#include "state/world/SkillManager.h"

namespace zk {
namespace {

constexpr std::string_view PowerTimer = "RoleHeader.scheduleAddPower";
constexpr std::uint32_t PowerBurst = 0x93100008;
constexpr int PunishBuff = 5102, Modes = 4;
constexpr float PowerGap = -5, RollingGap = -4;
constexpr Point Power{108, -64}, PkMode{344, -24};
constexpr float MoneyY = -83, FirstMoney = 116, MoneyStep = 68;
constexpr Color Edge{20, 30, 38, 255};

} // namespace

void RoleHeader::showHeader(const ObjInfo& objInfo) {
    BaseHeader::showHeader(objInfo);
    // _power is the value to reach and _shownPower the one on screen; equal values mean that
    // nothing rolls.
    _power = _shownPower = record().power;
    _powerText = add<DigitText>(std::to_string(_power), NumCol::HUIXINYIJI, PowerGap)->anchor(0, 0)->pos(Power);
    _powerText->scale(.75f);
    add<Node>()->size(190, 30)->pos(94, -40)->onTap({this, [] { the<ModuleManager>().openOrTell("RoleHpMpPop"); }});
    initPkMode();
    initGold();
    updatePkBuff();
    updateVipBuffs(the<VipManager>().getVipLevel());
}

void RoleHeader::clear() {
    // The timer writes into the power text, so it has to stop before the children are removed.
    the<SchedulerCaller>().removeCaller(PowerTimer);
    BaseHeader::clear();
}

void RoleHeader::onClickHeader() { the<ModuleManager>().openOrTell("Role"); }
Point RoleHeader::buffPlace() const { return {247, the<Scene>().size().height - 112}; }

// ---- power

void RoleHeader::updatePower(std::int64_t power, bool atOnce) {
    if (!_powerText) return;
    std::int64_t before = std::exchange(_power, power);
    // A loss is never rolled. Stopping the timer keeps an earlier roll from writing over the
    // number set here.
    if (atOnce || power < before) {
        the<SchedulerCaller>().removeCaller(PowerTimer);
        _shownPower = power;
        _powerText->set(std::to_string(power), NumCol::HUIXINYIJI, PowerGap);
        return;
    }
    // A rise that comes while an earlier one still rolls starts from that one's end, not from the
    // number on screen.
    _shownPower = before;
    // Rounded up so that a roll takes at most 30 ticks: a rise of 100 gives 99 / 30 + 1 = 4, so 25
    // ticks, and a rise of 30 gives 1, so 30 ticks.
    _powerStep = (subClamped(power, before) - 1) / 30 + 1; // at least 1
    auto roll = [this] {
        // Checked when the burst ends, because the value may have been set at once in the
        // meantime. An unchanged power has nothing to roll either.
        if (_shownPower != _power)
            the<SchedulerCaller>().addCaller(PowerTimer, {this, &RoleHeader::scheduleAddPower}, 0, .02);
    };
    ZelkUtil::playMovie({.movieName = PowerBurst,
                         .parent = _powerText.get(),
                         .x = 50,
                         .y = 13,
                         .completeFunc = {this, roll},
                         .playEndRemove = true});
}

void RoleHeader::scheduleAddPower() {
    // The last step is cut to land exactly on the target: with a step of 4, a rise of 102 ends on
    // a step of 2. The clamped sum can't overflow near the largest number.
    _shownPower = std::min(_power, addClamped(_shownPower, _powerStep));
    if (_shownPower >= _power) the<SchedulerCaller>().removeCaller(PowerTimer);
    _powerText->set(std::to_string(_shownPower), NumCol::HUIXINYIJI, RollingGap);
}

// ---- money

void RoleHeader::initGold() {
    float x = FirstMoney;
    // Each label member is paired with its icon and filled through the pointer. The icons stand at
    // x 116, 184 and 252, each text 13 to the right of its own.
    for (auto [label, icon] : {std::pair{&_gold, "#common2plist/icon_yuanbao.png"},
                               {&_bindGold, "#common2plist/icon_bangdingyuanbao.png"},
                               {&_tael, "#common2plist/icon_tongbi.png"}}) {
        add<Sprite>(icon)->scale(.7f)->pos(x, MoneyY);
        *label = add<Label>("", 16.f)->outline(Edge)->anchor(0, .5f)->pos(x + 13, MoneyY);
        x += MoneyStep;
    }
    updateGold();
}

void RoleHeader::updateGold() {
    // The three labels are made together in initGold, so testing one is enough.
    if (!_gold) return;
    _gold->text(GameUtil::getQMoneyNumShow(double(GameUtil::getGoldCount())));
    _bindGold->text(GameUtil::getQMoneyNumShow(double(GameUtil::getBindGoldCount())));
    _tael->text(GameUtil::getQMoneyNumShow(double(GameUtil::getTaelCount())));
}

// ---- the PK mode

void RoleHeader::initPkMode() {
    auto* button = add<Button>("#main2plist/cm_but_header_bg.png")->pos(PkMode);
    Point middle{button->width() / 2, button->height() / 2};
    _pkWord = button->add<Sprite>("#main2plist/cm_but_heping_normal.png")->name("pkWordSpr")->pos(middle);
    button->add<Sprite>("#main2plist/zhujiemian_touxiangjiantou.png")->name("pkArrowSpr")->pos(middle.x, -4);
    button->onTap({this, [] { the<ModuleManager>().openOrTell("pkselect"); }});
    updateFightMode();
}

void RoleHeader::updateFightMode() {
    std::vector<PkModeConfig*> modes = the<SkillManager>().getPkModeDataList();
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    if (!_pkWord || modes.empty()) return;
    // The first mode stands in while the player's data is missing or his mode is not in the list.
    const PkModeConfig* shown = modes.front();
    for (const PkModeConfig* mode : modes)
        if (human && mode->modeType == human->getPkMode()) shown = mode;
    _pkWord->picture(shown->flaUrl);
}

void RoleHeader::onChangeFightMode(const FightModeEvent& event) {
    auto& role = the<RoleManager>();
    int copyType = role.getCopyType();
    // In these copies nothing is sent, and the lock stays as it was.
    if (copyType == CopyDef::BattleField || copyType == CopyDef::Siege)
        return the<TipsWordManager>().showKey("pkModeNoEffectTips");
    // A mode from 1 to 4 asks for just that one; another number means the next in turn.
    bool isNamed = event.mode >= 1 && event.mode <= Modes;
    if (!isNamed && _isLocked) return the<TipsWordManager>().showKey("copy_bunengqiehuanzhandoumoshi");
    // Only a named mode sets or lifts the lock, and it gets through even while the lock holds.
    // Stepping on is refused until then.
    if (isNamed) _isLocked = event.isLock;
    const PlayerRecord* human = role.getHumanData();
    // Stepping wraps round: mode 2 gives 2 % 4 + 1 = 3, and mode 4 gives 0 + 1 = 1. Without player
    // data it starts at 1.
    int mode = isNamed ? event.mode : human ? int(human->getPkMode()) % Modes + 1 : 1;
    the<EventManager>().dispatchEvent(EventName::BUTTON_CLICK_EVENT, std::string("fightModeBtn"));
    the<MsgManager>().request(CGSwitchPKModeReq{mode});
    // HeaderPanel::onPkMode listens for this message, so the tip and the button follow without
    // waiting for the server.
    the<MsgManager>().dispatchMsg(GCSwitchPKModeRsp{mode});
}

// ---- buffs that only this client knows

void RoleHeader::addClientBuff(int buffId, int lastTime) {
    _buffUI->addBuffData({.buffId = buffId,
                          .targetId = record().objId,
                          .lastTime = lastTime,
                          .overlayCount = 1,
                          .param = {2, 0, 200, 0},
                          .startTime = GameUtil::getTimer()});
    _buffUI->addBuffIcon(buffId);
}

void RoleHeader::removeClientBuff(int buffId) {
    _buffUI->removeBuffData(buffId);
    _buffUI->removeBuffIcon(buffId);
}

void RoleHeader::updatePkBuff() {
    // The old entry goes first, so that the buff starts again with the time now left, or stays
    // away if none is left.
    removeClientBuff(PunishBuff);
    if (int left = the<RoleManager>().getPkBuffTime(); left > 0) addClientBuff(PunishBuff, left);
}

// Only the last one of a VIP level shows.
void RoleHeader::updateVipBuffs(int vipLevel) {
    std::vector<int> buffs = the<VipManager>().getVipBuffList(vipLevel);
    // Every buff on this level's list is removed before the last one is added back. An empty list
    // changes nothing.
    for (int buff : buffs) removeClientBuff(buff);
    if (!buffs.empty()) addClientBuff(buffs.back(), -1);
}

void RoleHeader::onUpdateRoleBuffData(const RoleBuffEvent& event) {
    if (!_buffUI || !event.buffCfg.buffId) return;
    // Any state but "add" counts as a removal.
    if (event.state != "add") return removeClientBuff(event.buffCfg.buffId);
    _buffUI->addBuffData(event.buffCfg);
    _buffUI->addBuffIcon(event.buffCfg.buffId);
}

void RoleHeader::onUpdatePlayerData(const GCPlayerDataUpdata& update) {
    if (!_buffUI) return;
    // An update carries only some values; a buff is touched only if its own value is among them.
    if (RoleManager::valueIn(update, RoleProp::punishTime)) updatePkBuff();
    if (auto vip = RoleManager::valueIn(update, RoleProp::vipLevel)) updateVipBuffs(int(*vip));
}

} // namespace zk
