/*
 * Builds a small portrait with a face, a caption and a name, and turns a tap on its ground into a
 * selection of that player. showHeader must come before updateHeader, which changes the name and
 * face made there. If the portrait shows the player himself, a tap only brings a tip.
 */
#include "module/modules/MainModule/ui/HatredHeader.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "state/player/RoleManager.h"
#include "state/world/TargetManager.h"

namespace zk {

void HatredHeader::showHeader(const ObjInfo& objInfo) {
    clear();
    // The default name stays until an info brings a real one.
    _objInfo = new ObjInfo(ObjRecord{.objName = L("Hatred_chouHenMuBiao")});
    _objInfo->attachObjInfo(objInfo);
    auto* back = add<Sprite>("#main2plist/zhujiemian_bossdi2.png")->anchor(0, 1);
    back->onTap({this, &HatredHeader::onClickHeader});
    _face = add<Sprite>(GameUtil::getCareerImage(record().career))->size(46, 46)->pos(31, -30);
    add<Label>(L("boss_guishuwanjia"), 16.f)->anchor(0, .5f)->pos(62, -18);
    _name = add<Label>(record().objName, 18.f)->bold(true)->anchor(0, .5f)->pos(62, -41);
}

void HatredHeader::updateHeader(const ObjInfo& objInfo) {
    _objInfo->attachObjInfo(objInfo);
    _name->text(record().objName);
    _face->picture(GameUtil::getCareerImage(record().career))->size(46, 46);
}

void HatredHeader::onClickHeader() {
    PlayerId own = the<RoleManager>().getPlayerId();
    if (record().objId == own) the<TipsWordManager>().showKey("Hatred_beiBossGongJi");
    else the<TargetManager>().setCurrSelectObjId(own, record().objId);
}

} // namespace zk
