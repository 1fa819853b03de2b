/*
 * Builds the portrait of a selected monster from overridable steps: ground, life bar, face, then
 * name and close button. showHeader starts from default values and lays the given info over them;
 * updateHeader adds later infos to the same record and redraws only the text and the bar. Closing
 * the portrait selects the player himself.
 */
#include "module/modules/MainModule/ui/MonsterHeader.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/modules/MainModule/ui/GlintBar.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"
#include "state/world/TargetManager.h"
#include "tables/Monster.h"

namespace zk {

void MonsterHeader::showHeader(const ObjInfo& objInfo) {
    clear();
    _objInfo = new ObjInfo(ObjRecord{.objName = L("MonsterHeader_guai"), .level = 1, .hp = 100, .maxHp = 100});
    _objInfo->attachObjInfo(objInfo);
    setBg();
    // This runs right after setBg, so only the pieces of the ground get the empty touch handler.
    for (const auto& ground : children()) ground->onTouch({this, [](const TouchEvent&) {}}); // no walk to behind it
    setHpBar();
    setHeaderSkin();
    _level = add<Label>("", 20.f)->outline({20, 30, 38, 255})->anchor(0, .5f)->pos(levelPlace());
    updateLevel();
    add<Button>("#common2plist/cm_but_guanbixiao_normal.png")
        ->pos(cancelPlace())
        ->z(1)
        ->onTap({this, [] { the<TargetManager>().setCurrSelectObjId(the<RoleManager>().getPlayerId()); }});
}

void MonsterHeader::setBg() {
    add<Sprite9>("#main2plist/zhujiemian_bossdikuang.png", Size{242, 60})->anchor(0, 1)->pos(36, -6);
    add<Sprite>("#main2plist/zhujiemian_guaiwutouxiang.png")->anchor(0, 1);
}

void MonsterHeader::setHpBar() {
    _hpBar = add<GlintBar>("#main2plist/zhujiemian_xiaoguaihongtiao.png", "#main2plist/zhujiemian_guangbiao.png")
                 ->anchor(0, .5f)
                 ->pos(80, -44);
    updateHpBar();
}

void MonsterHeader::updateHpBar() { _hpBar->show(record().hp, record().maxHp); }

void MonsterHeader::setHeaderSkin() {
    const MonsterConfig* cfg = the<CopyManager>().getMonsterCfg(record().objType);
    // Without a row, or with an icon that is no .png name, the common monster face is used.
    bool hasFace = cfg && cfg->icon.ends_with(".png");
    add<Sprite>(hasFace ? cfg->icon : "#main2plist/zhujiemian_xiaoguaitouxiang.png")->size(60, 60)->pos(38, -38);
}

void MonsterHeader::updateLevel() {
    bool isAlone = CopyUtil::isSingleCopy(the<RoleManager>().getCopyType());
    // A single copy shows the bare name; elsewhere a wolf of level 12 reads "Wolf  Lv.12".
    _level->text(record().objName + (isAlone ? "" : "  Lv." + std::to_string(record().level)));
}

void MonsterHeader::updateHeader(const ObjInfo& objInfo) {
    // After clear there is no label or bar on show to update.
    if (children().empty()) return;
    _objInfo->attachObjInfo(objInfo);
    updateLevel();
    updateHpBar();
}

} // namespace zk
