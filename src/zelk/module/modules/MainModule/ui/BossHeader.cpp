/*
 * Shows a boss with its layered life bar, its buffs, its shield and the player it is after.
 * BossHeader draws, while BossHeaderProcessor listens to the server, picks out what concerns this
 * boss and calls the header. The shield panel exists only while there is a shield, and its
 * presence decides where buffs and holder stand. For the holder, a notice gives an id first; his
 * data is then taken from the player's own records or asked for, and both ways end in
 * onGCHeaderInfoRsp.
 */
#include "module/modules/MainModule/ui/BossHeader.h"

#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "module/common/ZelkUtil.h"
#include "module/common/fight/HPBars.h"
#include "module/modules/MainModule/ui/BuffUI.h"
#include "module/modules/MainModule/ui/HatredHeader.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "tables/Monster.h"

namespace zk {
namespace {

constexpr int MostLayers = 255;
constexpr std::uint32_t ShieldEffect = 0x93100011;
constexpr Color Edge{20, 30, 38, 255};

// Places with and without a shield: the buffs on the main screen, from its top, and the holder in the header.
constexpr Point BuffsAt[] = {{596, -147}, {620, -186}}, HolderAt[] = {{90, -132}, {196, -132}};

} // namespace

BossHeader::~BossHeader() = default;

void BossHeader::showHeader(const ObjInfo& objInfo) {
    MonsterHeader::showHeader(objInfo);
    _buffUI = new BuffUI;
    _buffUI->load(record().objId);
    updateBuffAndHPos(false);
    _buffUI->getRoot()->pin(.5f, 1);
    // Made after the widgets, since load() starts the talk with the server and the answers are
    // drawn into this header.
    _processor = new BossHeaderProcessor(this, record());
    _processor->load();
}

void BossHeader::clear() {
    // Goes first, so that no answer reaches a header that is half taken down.
    if (_processor) std::exchange(_processor, nullptr)->dispose();
    if (_buffUI) std::exchange(_buffUI, nullptr)->dispose();
    delShieldInfo();
    // With _hatredHeader empty, the next holder gets a newly built header.
    _hpBar = nullptr, _hatredHeader = nullptr;
    MonsterHeader::clear();
}

void BossHeader::setBg() { add<Sprite>("#main2plist/zhujiemian_bossdikuang.png")->anchor(0, 1)->pos(0, -50); }

void BossHeader::setHeaderSkin() {
    const MonsterConfig* cfg = the<CopyManager>().getMonsterCfg(record().objType);
    bool hasFace = cfg && cfg->icon.ends_with(".png");
    add<Sprite>(hasFace ? cfg->icon : "#main2plist/zhujiemian_bosstouxiang.png")->size(76, 76)->pos(42, -90);
}

void BossHeader::setHpBar() {
    const MonsterConfig* cfg = the<CopyManager>().getMonsterCfg(record().objType);
    // Without configuration the life has one layer, and a configured 0 stands for MostLayers; an
    // HpMount of 5 gives 5.
    int layers = cfg ? cfg->HpMount : 1;
    _hpBar = add<UIMultiHPBar>()->pos(86, -100);
    _hpBar->initBar(double(record().maxHp), layers ? layers : MostLayers);
    updateHpBar();
}

void BossHeader::updateHpBar() { _hpBar->setHp(double(record().hp)); }

// ---- whom it is after

void BossHeader::updateHatredHeader(const ObjInfo& holder) {
    if (_hatredHeader) return _hatredHeader->updateHeader(holder);
    // Tested only before the first build: a holder without a career gets no header, but one that
    // already stands is updated with whatever comes.
    if (!holder.record.career) return;
    _hatredHeader = add<HatredHeader>();
    _hatredHeader->showHeader(holder);
    // The comparison serves as index: 0 without a shield, 1 with one, which moves the holder from
    // x 90 to 196.
    _hatredHeader->pos(HolderAt[_shieldPanel != nullptr]);
}

void BossHeader::updateBuffAndHPos(bool isDown) {
    Point buffs = BuffsAt[isDown];
    // Keeps the distance from the middle of the screen: 596 holds for a width of 1280, and at 1600
    // it becomes 756.
    if (_buffUI) _buffUI->pos(buffs.x + the<Scene>().size().width / 2 - 640, the<Scene>().size().height + buffs.y);
    if (_hatredHeader) _hatredHeader->pos(HolderAt[isDown]);
}

// ---- its shield

void BossHeader::updateShieldInfo(std::int64_t shield) {
    // Runs for each value, so buffs and holder also move back when the shield is gone.
    updateBuffAndHPos(shield > 0);
    if (shield <= 0) return delShieldInfo();
    _curShieldNum = shield;
    if (!_shieldPanel) {
        // Until the server tells the maximum, the first value seen stands in for it: a shield of
        // 5000 shows as 5000/5000. The answer comes in through setMaxShieldNum.
        if (!_maxShieldNum) _maxShieldNum = shield;
        _processor->askForMaxShield();
        _shieldPanel = add<Node>()->pos(90, -118);
        _shieldPanel->add<Sprite>("#main2plist/zhujiemian_dunkuangdi.png")->anchor(0, .5f);
        _shieldBar = _shieldPanel->add<ProgressBar>("#main2plist/zhujiemian_dunxuetiao.png")->anchor(0, .5f)->pos(7, 0);
        _shieldPanel->add<Sprite>("#main2plist/zhujiemian_zi_dun.png")->pos(-12, 0);
        _shieldText = _shieldPanel->add<Label>("", 16.f)->outline(Edge)->pos(107, 0);
        showShieldEffect();
    }
    showShield();
}

void BossHeader::showShield() {
    // Reckoned in double, so that the factor of 100 can't overflow the integer; 3000 of 12000
    // gives 25. The 1 keeps a maximum of 0 from dividing.
    _shieldBar->percent(float(double(_curShieldNum) * 100 / double(std::max<std::int64_t>(1, _maxShieldNum))));
    _shieldText->text(std::to_string(_curShieldNum) + "/" + std::to_string(_maxShieldNum));
}

void BossHeader::setMaxShieldNum(std::int64_t most) {
    _maxShieldNum = most;
    // The answer may come after the shield is gone; the number is then just kept, as there is no
    // panel to write to.
    if (_shieldPanel) showShield();
}

void BossHeader::showShieldEffect() {
    // The effect belongs to the boss on the map and is handed over by event with his id. It is no
    // child of this header, so delShieldInfo has to remove it by itself.
    _effectNode = new Node;
    _effect = ZelkUtil::playMovie({.movieName = ShieldEffect, .parent = _effectNode.get(), .loopTime = -1});
    the<EventManager>().dispatchEvent(EventName::MAP_ADD_OBJ_DISPLAY, ObjDisplayEvent{record().objId, _effectNode});
}

// May be called with nothing to remove, as clear() and each shield value of 0 do. Bar and text are
// children of the panel, so only their references are dropped.
void BossHeader::delShieldInfo() {
    if (_shieldPanel) std::exchange(_shieldPanel, nullptr)->remove();
    if (_effect) std::exchange(_effect, nullptr)->dispose();
    if (_effectNode) std::exchange(_effectNode, nullptr)->remove();
    _shieldBar = nullptr, _shieldText = nullptr;
}

// ---- the server

void BossHeaderProcessor::registerAll(bool isRegister) {
    registerCmd(&BossHeaderProcessor::onGCUpdateHatredNotify, isRegister);
    registerCmd(&BossHeaderProcessor::onGCHeaderInfoRsp, isRegister);
    registerCmd(&BossHeaderProcessor::onGCPlayerAttrBroadcast, isRegister);
    registerCmd(&BossHeaderProcessor::onGCBossGetMaxShieldNumRsp, isRegister);
}

void BossHeaderProcessor::doLoad(const Data&) {
    if (the<RoleManager>().getCopyType() != CopyDef::Plot) request(CGGetHatredReq{_boss.objId});
}

void BossHeaderProcessor::onGCUpdateHatredNotify(const GCUpdateHatredNotify& notify) {
    int copyType = the<RoleManager>().getCopyType();
    bool isTold = copyType == CopyDef::BOSS53 || copyType == CopyDef::BOSS54 || copyType == CopyDef::BOSS55;
    if (!isTold || notify.objId != _boss.objId) return;
    _hatredId = notify.hatredId;
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    const BattleRecord* battle = the<RoleManager>().getBattleData();
    // The player's own data is at hand, so no request is needed. _hatredId has to be set before
    // this call, because onGCHeaderInfoRsp compares against it.
    if (human && battle && _hatredId == human->getPlayerId())
        onGCHeaderInfoRsp({.objId = _hatredId,
                           .objName = human->getRoleName(),
                           .hp = battle->getHp(),
                           .maxHp = battle->getMaxHp(),
                           .career = human->getCareer()});
    else if (!_hatredId.empty() && _hatredId != "0") request(CGHeaderInfoReq{_hatredId});
}

void BossHeaderProcessor::onGCHeaderInfoRsp(const GCHeaderInfoRsp& info) {
    // Drops late answers about an earlier holder, and also the answer to the request below, which
    // carries the boss's own id; so the two don't call each other in a circle.
    if (_hatredId.empty() || info.objId != _hatredId) return;
    _page->updateHatredHeader(ObjInfo(ObjRecord{
        .objId = info.objId, .objName = info.objName, .hp = info.hp, .maxHp = info.maxHp, .career = info.career}));
    request(CGHeaderInfoReq{_boss.objId});
}

void BossHeaderProcessor::onGCPlayerAttrBroadcast(const GCPlayerAttrBroadcast& change) {
    auto shield = change.baseAttr.find(RoleProp::shield);
    // A broadcast without the shield attribute leaves the panel as it is; only an explicit value
    // of 0 or less takes it away.
    if (change.playerId == _boss.objId && shield != change.baseAttr.end()) _page->updateShieldInfo(shield->second);
}

void BossHeaderProcessor::onGCBossGetMaxShieldNumRsp(const GCBossGetMaxShieldNumRsp& answer) {
    _page->setMaxShieldNum(answer.maxShieldNum);
}

} // namespace zk
