/*
 * Shows another player's figure, power and worn equipment in a window. Loading sends a request by
 * id and name, and the answer's handler stores the player in _other and then fills the widgets
 * that build made. The equipment grid holds no data of its own here but reads _other through a
 * callback, so _other must be set before the grid is refreshed.
 */
#include "module/modules/CheckRoleModule/NewCheckOtherModule.h"

#include "core/Language.h"
#include "engine/Sprite.h"
#include "loaddata/Bag.h"
#include "loaddata/CheckRole.h"
#include "loaddata/Equip.h"
#include "loaddata/Partner.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/EquipGrid.h"
#include "module/common/looks/RoleFigure.h"
#include "protocol/ObjType.h"

namespace zk {

ZK_MODULE(NewCheckOtherModule)

namespace {

constexpr Size Panel{600, 650}, Board{560, 560};
constexpr int OthersPiece = 3; // mode of the tips

} // namespace

void NewCheckOtherModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&NewCheckOtherModule::onGCGetPlayerDetailInfoRsp, isRegister);
}

void NewCheckOtherModule::build() {
    NodeUtil::newShield(_root.get(), {this, &NewCheckOtherModule::closeSelf});
    // The empty handler takes taps on the panel itself, so that they don't reach the shield behind
    // it, which closes the window.
    _root->add<Sprite9>("image/zhujiemian_wanjiaxinxidi.png", Panel)->onTap({this, [](Node*) {}});
    auto* content = _root->add<Node>()->pos(0, -24);
    content->add<Sprite9>("image/beibao_di.png", Board);
    _figure = content->add<RoleFigure>();
    // Looks the slot up at each call, so the grid follows whatever _other holds then. A slot
    // without a piece gives null.
    _grid = content->add<EquipGrid>([this](int slot) -> ItemData* {
        auto worn = _other.equips.find(slot);
        return worn == _other.equips.end() ? nullptr : worn->second.get();
    });
    _grid->onPiece({this, &NewCheckOtherModule::onPiece});
    _root->add<Sprite>("#common2plist/qichong_zhanli.png")->pos(-74, 286);
    _power = _root->add<Node>()->anchor(0, .5f)->pos(-34, 286);
    _root->add<Button>(UIUtil::SMALL_BLUE, L("growth_up_title"), 18.f)
        ->size(92, 42)
        ->pos(-226, 286)
        ->onTap({this, [this] { the<ModuleManager>().openOrTell(CheckGrowthData{_playerId}); }});
    _root->add<Button>(UIUtil::CLOSE)->pos(Panel.width / 2 - 20, Panel.height / 2 - 20)->onTap({this, [this] {
                                                                                                    closeSelf();
                                                                                                }});
}

void NewCheckOtherModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    auto asked = loadData.as<CheckRoleData>();
    // Kept to recognise the answer; it is empty when the player is asked for by name alone.
    _playerId = asked.playerId;
    request(CGGetPlayerDetailInfoReq{asked.playerId, asked.roleName});
}

void NewCheckOtherModule::onGCGetPlayerDetailInfoRsp(const GCGetPlayerDetailInfoRsp& answer) {
    // With an empty id the first answer is accepted, and its id is stored below, so later answers
    // about other players are dropped.
    if (!_playerId.empty() && answer.humanData.playerId != _playerId) return; // the guild's window asks for its leader
    _other = otherPlayer(answer);
    // Refers into _other, so it is taken only after the new answer is stored.
    const PlayerRecord& human = *_other.humanData;
    _playerId = human.getPlayerId(); // he may have been asked for by his name
    _figure->show(human, human.getGangName().empty() ? "" : L("CheckRolePanel_xianmeng") + human.getGangName());
    GameUtil::numToPic(_power, human.getPower(), NumCol::QICHOU, -6);
    _grid->refresh();
}

void NewCheckOtherModule::onPiece(const Ref<ItemData>& piece) {
    // An empty slot can be tapped as well and has nothing to show.
    if (!piece) return;
    // Ring tips get the owner's whole record, other equipment only the piece's own eqstre data.
    // Both hide their buttons, as the piece belongs to someone else.
    if (ObjType::isRing(piece->getItemId()))
        the<ModuleManager>().openOrTell(
            RingTipsData{.itemData = piece, .mode = OthersPiece, .playerData = _other.humanData, .hideBtn = true});
    else
        the<ModuleManager>().openOrTell(EquipTipsData{
            .itemData = piece, .mode = OthersPiece, .eqstreData = piece->getEqstreData(), .notBtns = true});
}

} // namespace zk
