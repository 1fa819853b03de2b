/*
 * Raises the equipment level of a worn piece one step at a time, by a single tap or by a repeater
 * that calls the same step. step checks the limits and the money and sends the request, but alters
 * nothing on the page. The answer refreshes the piece and then tells the repeater, so each
 * repeated step can build on the level before it. update redraws the whole page from the piece,
 * while a change of money redraws only the sum owned.
 */
#include "module/modules/ForgeModule/equiplevel/EquipLevelPanel.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Forge.h"
#include "events/Guide.h"
#include "events/Role.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/PriceLabel.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/ForgeModule/PieceRow.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"

#include <cmath>

namespace zk {

using namespace Palette;

ZK_SPENDS(CGGrowLevelEquipReq, GCGrowLevelEquipRsp)

ZK_PAGE(EquipLevelPanel)

namespace {

constexpr Size NameSize{560, 38}, ButtonSize{142, 56};
constexpr float CellY = 188, NameY = 104, AttributeY = 48, AttributeStep = 42, GainY = -110, MoneyY = -190;
constexpr float ButtonX = 75;
constexpr int SuccessSound = 2014;

} // namespace

EquipLevelPanel::EquipLevelPanel(Node* container)
    : PiecePage(container, ForgeManager::type_equiplevel, "image/shengji_ditu.png") {
    // The enlargement sits on a holder node, apart from the cell's own scale, so the action that
    // the answer runs on the cell does not have to know of it.
    _cell = _board->add<Node>()->scale(1.2f)->pos(0, CellY)->add<ItemCell>()->anchor(.5f, .5f);
    _cell->tipsOptions({.hideBtn = true});
    _board->add<Sprite9>("image/qianghua_dengjidi.png", NameSize)->pos(0, NameY);
    _now = _board->add<Label>("", 20.f, COLOR_NEW_12)->pos(0, NameY);
    _next = _board->add<Label>("", 20.f, COLOR_NEW_10)->pos(150, NameY);
    _arrow = _board->add<Sprite>("image/duanzao_shuxingduanxian.png")->pos(0, NameY);
    _attributes = _board->add<Node>();
    _gain = _board->add<Label>("", 22.f, COLOR_NEW_10)->pos(0, GainY);
    _board->add<Label>(L("forge_equiplevel_nowown"), 20.f, COLOR_Q_9)->anchor(0, .5f)->pos(-250, MoneyY);
    _board->add<Sprite>("#common2plist/icon_bangdingyinliang.png")->size(28, 28)->pos(-134, MoneyY);
    _owned = _board->add<Label>("", 20.f, COLOR_NEW_12)->anchor(0, .5f)->pos(-112, MoneyY);
    _cost = _board->add<PriceLabel>(20.f, COLOR_NEW_12, COLOR_NEW_14)->before(L("forge_equiplevel_cost"));
    _cost->pos(150, MoneyY);
    _auto = _side->add<Button>(UIUtil::BLUE)->size(ButtonSize)->pos(-ButtonX, 0);
    _once = _side->add<Button>(UIUtil::YELLOW_FLOWER, L("forge_equiplevel_up"))->size(ButtonSize);
    _once->pos(ButtonX, 0)->onTap({this, &EquipLevelPanel::onOnce});
    // The repeater gets step itself, not onOnce, which would stop it. The result of step tells it
    // whether a request went out.
    _repeater = new Repeater("EquipLevelPanel_onkey", _auto, L("EquipLevelPanel_one_upgrate"),
                             L("EquipLevelPanel_upgrate"), [this] { return step(); });
}

void EquipLevelPanel::registerAll(bool isRegister) {
    PiecePage::registerAll(isRegister);
    registerCmd(&EquipLevelPanel::onGCGrowLevelEquipRsp, isRegister);
    addEvent(EventName::ROLE_MONEY_CHANGE_EVENT, &EquipLevelPanel::updateMoney, isRegister);
    // Lets other code trigger the same path as a tap on the single button, including the stop of a
    // running repeat.
    addEvent(EventName::EQUIP_LEVEL_PANEL_ON_CLICK_INTENSIFY, &EquipLevelPanel::onOnce, isRegister);
}

ItemData* EquipLevelPanel::usualPiece() {
    std::vector<ItemData*> pieces = the<ForgeManager>().getNormalEquipList(the<BagManager>().getEquips());
    return pieces.empty() ? nullptr : pieces.front();
}

// Gives 0 without a piece, so it can be called before any check for null.
int EquipLevelPanel::level() const { return piece() ? piece()->getEquipLevel() : 0; }

// ---- what it shows

void EquipLevelPanel::update() {
    ItemData* own = piece();
    _cell->setItemData(own);
    // False at the highest level as well as without a piece. At level 7 with more to come, 7
    // stands at -150 and 8 at 150; at the highest, the present level stands alone in the middle.
    bool hasNext = own && level() < the<ForgeManager>().getEquipLevelMax();
    std::string name = own ? the<EquipManager>().getEquipName(*own) : L("EquipLevelProcessor_noEquip");
    name += " " + L("EquipLevelPanel_level");
    _now->text(name + std::to_string(level()))->x(hasNext ? -150 : 0);
    _next->text(hasNext ? name + std::to_string(level() + 1) : "");
    _arrow->visible(hasNext);
    // Only a missing piece greys the buttons. At the highest level they stay as they are, and step
    // tells the player why nothing happens.
    for (Button* button : {_once, _auto}) button->grey(!own, true);
    updateAttributes();
    _cost->visible(hasNext);
    // Costs are looked up by the level to be reached, not the present one; step asks for the same
    // entry.
    if (hasNext) _cost->money(RoleProp::bindTael, the<ForgeManager>().getEquipLevelCost(level() + 1));
    updateMoney();
}

void EquipLevelPanel::updateAttributes() {
    _attributes->removeChildren();
    _gain->text(L("EquipLevelPanel_war", 0));
    if (!piece()) return;
    auto& forge = the<ForgeManager>();
    ItemId id = piece()->getItemId();
    std::vector<ItemAttr> now = forge.getEquipLevelAttrList(id, level()), next;
    // Left empty at the highest level, and then neither a gain per row nor a gain in power is
    // shown.
    if (level() < forge.getEquipLevelMax()) next = forge.getEquipLevelAttrList(id, level() + 1);
    // Where the present level gives no attributes, the keys of the next one fill the rows with
    // default values, so the player still sees what the first step brings.
    if (now.empty())
        for (const ItemAttr& attr : next) now.push_back({.key = attr.key});
    float y = AttributeY;
    for (std::size_t i = 0; i < now.size(); ++i, y -= AttributeStep) {
        auto [key, value] = std::pair(now[i].key, now[i].value);
        // The gain is the difference at the same index, so both lists have to hold the same keys
        // in the same order. From 120 to 150 it shows 30.
        std::string gain = i < next.size() ? the<RoleManager>().getAttrValue(key, next[i].value - value) : "";
        addAttrLine(_attributes, y, GameUtil::getAttrNameByKey(key), the<RoleManager>().getAttrValue(key, value), gain);
    }
    // Each power is rounded up before the subtraction, so the gain fits the whole numbers: 100.9
    // and 102.1 become 101 and 103, a gain of 2 and not 1.2.
    if (!next.empty())
        _gain->text(L("EquipLevelPanel_war",
                      int(std::ceil(GameUtil::getPowerByAttr(next)) - std::ceil(GameUtil::getPowerByAttr(now)))));
}

void EquipLevelPanel::updateMoney() {
    // The sum owned counts bound and ordinary taels together.
    std::int64_t bound = GameUtil::getGoldCountByType(RoleProp::bindTael);
    _owned->text(GameUtil::getNumShow(double(addClamped(bound, GameUtil::getTaelCount()))));
}

// ---- raising it

void EquipLevelPanel::onOnce() {
    // A tap on the single button ends a running repeat first, so that exactly one step follows.
    _repeater->stop();
    step();
}

// False where a limit or the money ends it, which the player is told.
bool EquipLevelPanel::step() {
    // Sent before the checks, so a tap that is refused is reported too, as is each repeated step.
    the<EventManager>().dispatchEvent(EventName::BUTTON_CLICK_EVENT, std::string("equipUpBtn"));
    if (!piece()) return false;
    auto& forge = the<ForgeManager>();
    auto refuse = [](std::string_view why) {
        the<TipsWordManager>().showKey(why);
        return false;
    };
    // The highest level is checked first, so a finished piece gets that message and not the one
    // about the player's level. The second limit lets a piece reach his level but not pass it: at
    // 80, a piece of 79 can still be raised and one of 80 cannot.
    if (level() >= forge.getEquipLevelMax()) return refuse("EquipLevelPanel_max_level");
    if (level() >= the<RoleManager>().getAlllevelTrans()) return refuse("EquipLevelPanel_max_level_no_roleLevel");
    if (!GameUtil::checkCostTael(RoleProp::bindTael, forge.getEquipLevelCost(level() + 1))) return false;
    request(CGGrowLevelEquipReq{_bagType, _pos});
    return true;
}

void EquipLevelPanel::onGCGrowLevelEquipRsp(const GCGrowLevelEquipRsp&) {
    the<TipsWordManager>().showKey("forge_equiplevel_success");
    the<AudioManager>().playAudio(SuccessSound);
    UIUtil::ranScaleAction(_cell);
    // The piece has to be refreshed before the repeater hears of the answer, or a step taken from
    // there could still work with the old level.
    refreshPiece();
    _repeater->answered();
}

} // namespace zk
