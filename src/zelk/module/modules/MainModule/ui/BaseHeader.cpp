/*
 * Builds and refreshes a player's portrait from an ObjInfo. showHeader starts with the player's
 * own values, lays the given ones over them, creates the widgets and fills them through redraw().
 * Later updateHeader merges new values into the same _objInfo and redraws without building
 * anything again. The list of buffs is placed on the main screen and not under this node, so it
 * has to be positioned and disposed separately.
 */
#include "module/modules/MainModule/ui/BaseHeader.h"

#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/UIUtilWidgets.h"
#include "module/modules/MainModule/ui/BuffUI.h"
#include "module/modules/MainModule/ui/GlintBar.h"
#include "protocol/GameDef.h"
#include "state/growth/ChangeCareerManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

constexpr Size Plate{318, 98};
constexpr Point Head{48, -44}, Level{84, -74}, Career{44, -90};
constexpr Point LifeAt{94, -16}, ManaAt{90, -31};
constexpr float Radius = 37.5f;
constexpr Color Edge{20, 30, 38, 255};

// What nothing else is known of counts as the player's own.
ObjRecord ownRecord() {
    auto& role = the<RoleManager>();
    ObjRecord own;
    // Without human data the id and name keep the defaults of ObjRecord; the rest is still filled
    // in.
    if (const PlayerRecord* human = role.getHumanData())
        own.objId = human->getPlayerId(), own.objName = human->getRoleName();
    own.level = int(role.getProp(RoleProp::level));
    own.hp = role.getProp(RoleProp::hp), own.maxHp = role.getProp(RoleProp::maxHp);
    own.mp = role.getProp(RoleProp::mp), own.maxMp = role.getProp(RoleProp::maxMp);
    own.power = role.getProp(RoleProp::power), own.career = int(role.getProp(RoleProp::career));
    return own;
}

} // namespace

// Defined here because the header only declares the classes behind its Refs, and destroying those
// needs the full types.
BaseHeader::~BaseHeader() = default;

void BaseHeader::clear() {
    // The member is emptied before dispose() runs, so a second clear() finds nothing left to
    // dispose.
    if (_buffUI) std::exchange(_buffUI, nullptr)->dispose();
    ObjHeader::clear();
}

void BaseHeader::showHeader(const ObjInfo& objInfo) {
    // Comes first because _buffUI is overwritten below; an earlier one would otherwise be lost
    // without its dispose().
    clear();
    _objInfo = new ObjInfo(ownRecord());
    _objInfo->attachObjInfo(objInfo);
    _bg = add<Sprite9>(getBgSkinName(), Plate)->anchor(0, 1);
    _bg->onTap({this, &BaseHeader::onClickHeader}); // as the portrait; the hero doesn't walk to what lies behind
    setBars();
    setHeaderSkin();
    setNameUI();
    _buffUI = new BuffUI;
    _buffUI->load(record().objId);
    _buffUI->pos(buffPlace().x, buffPlace().y);
    _buffUI->getRoot()->pin(x() > 0 ? .5f : 0,
                            1); // the player's own portrait stands in the corner, others in the middle
    // Has to be last: it writes into widgets that setBars and setNameUI create.
    redraw();
}

void BaseHeader::setHeaderSkin() {
    std::string face = UIUtil::getPlayerHead(record().objId, false, record().career);
    // The button is a square of 75 with its anchor in the middle, so (Radius, Radius) inside it is
    // the centre for both face and frame.
    auto* button = add<Node>()->size(2 * Radius, 2 * Radius)->anchor(.5f, .5f)->pos(Head);
    _head = button->add<RoundPicture>(face, Radius)->pos(Radius, Radius);
    _frame = button->add<Sprite>(UIUtil::getPictureFrame(record().objId, false, record().career))->pos(Radius, Radius);
    button->onTap({this, &BaseHeader::onClickHeader});
}

void BaseHeader::updateHeaderImage(const PlayerId& playerId) {
    // Calls for another player, or before a portrait has been built, change nothing.
    if (!_head || playerId != record().objId) return;
    _head->picture(UIUtil::getPlayerHead(playerId, false, record().career));
    _frame->picture(UIUtil::getPictureFrame(playerId, false, record().career));
}

void BaseHeader::setNameUI() {
    auto* career = add<Sprite>("#main2plist/zhujiemian_zhiyekuang.png")->pos(Career);
    _career = career->add<Sprite>()->pos(career->width() / 2, career->height() / 2);
    auto* level = add<Sprite>("#main2plist/zhujiemian_dengjikuang.png")->pos(Level);
    _level = level->add<Label>("", 16.f)->outline(Edge)->pos(level->width() / 2, level->height() / 2);
}

// Transfers show in the name of the player's own career; nothing tells those of others.
void BaseHeader::showCareer() {
    constexpr float MostWidth = 66, MostScale = .73f;
    const ObjRecord& shown = record();
    const auto& role = the<RoleManager>();
    _career->visible(shown.career == GameDef::ZHAN_SHI || shown.career == GameDef::FA_SHI);
    if (!_career->visible()) return;
    int transfers = shown.objId == role.getPlayerId() ? role.getTransLevel() : 0;
    _career->picture(ChangeCareerManager::careerNameImage(shown.career, transfers));
    // Measured after the picture is set, as names differ in width. A picture 100 wide gets .66,
    // one 60 wide would get 1.1 and is held at .73; the 1 keeps a width of 0 from dividing.
    _career->scale(std::min(MostScale, MostWidth / std::max(1.f, _career->width())));
}

void BaseHeader::setBars() {
    _hpBar = add<GlintBar>("#main2plist/zhujiemian_touxiangxuetiao.png", "#main2plist/zhujiemian_touxiangguangbiao.png")
                 ->anchor(0, .5f)
                 ->pos(LifeAt);
    // The bar is anchored at its left end, so half its width is added to centre the text.
    _hpText = add<Label>("", 16.f)->outline(Edge)->pos(LifeAt.x + _hpBar->width() / 2, LifeAt.y);
    _mpBar = add<ProgressBar>("#main2plist/zhujiemian_touxianglinghun.png")->anchor(0, .5f)->pos(ManaAt);
}

void BaseHeader::redraw() {
    if (!_bg) return;
    const ObjRecord& shown = record();
    _level->text(std::to_string(shown.level));
    showCareer();
    _hpBar->show(shown.hp, shown.maxHp);
    _hpText->text(std::to_string(shown.hp) + "/" + std::to_string(shown.maxHp));
    // Without a maximum there is nothing to divide by, and the bar shows full.
    _mpBar->percent(shown.maxMp > 0 ? float(beganPercent(shown.mp, shown.maxMp)) : 100.f);
}

void BaseHeader::updateHeader(const ObjInfo& objInfo) {
    // Needs the _objInfo that showHeader makes.
    _objInfo->attachObjInfo(objInfo);
    redraw();
}

} // namespace zk
