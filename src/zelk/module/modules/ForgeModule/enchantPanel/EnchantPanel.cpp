/*
 * Shows what a chosen piece would become with special attributes and pays for the change with
 * spare copies of it. Three blocks are redrawn from the chosen piece: the stands, the attribute
 * table and the suit. spareFor sorts the spares the same way for the stands and for the request,
 * so the copies on show are the first to be spent. onEnchant checks the piece, its config and the
 * number of spares, then sends the request at once or after a yes to the bind question. It changes
 * nothing on the page itself; the answer does, by choosing the usual piece anew.
 */
#include "module/modules/ForgeModule/enchantPanel/EnchantPanel.h"

#include "core/Language.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/ForgeModule/PieceRow.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace zk {

using namespace Palette;

ZK_PAGE(EnchantPanel)

namespace {

constexpr Size SuitBox{680, 128};
// CostX is used with both signs: the spares stand at -170 and 170 around the piece at 0, and the
// arrows between them at half of that, -85 and 85.
constexpr float SuitY = 206, ResultY = 88, RowY = -24, CostX = 170, CellScale = .85f;
constexpr float TitleY = -98, AttributeY = -132, AttributeStep = 38;
constexpr Color Edge{20, 30, 38, 255};
// UsuallySpent only helps usualPiece to pick what is shown first. What is really spent comes from
// costNum of the piece's EnchantConfig.
constexpr int SuccessSound = 2014, UsuallySpent = 2;

} // namespace

// The stands are made in the initialiser list, which works because the base class is built before
// the members and addStand needs the inherited _board. They are thus added before everything in
// the body below.
EnchantPanel::EnchantPanel(Node* container)
    : PiecePage(container, ForgeManager::type_enchant, "image/duanzao_ditu.png"), _result(addStand({0, ResultY})),
      _own(addStand({0, RowY})), _cost{addStand({-CostX, RowY}), addStand({CostX, RowY})} {
    _board->add<Sprite9>("#common2plist/jiaose_wenzidi.png", SuitBox)->pos(0, SuitY);
    _suitTitle = _board->add<RichText>("", 18.f)->pos(0, SuitY + 46);
    _suitNow = _board->add<RichText>("", 16.f, COLOR_NEW_12)->pos(0, SuitY);
    _suitNext = _board->add<RichText>("", 16.f, COLOR_NEW_12)->pos(170, SuitY);
    _suitArrow = _board->add<Sprite>("image/duanzao_shuxingduanxian.png")->pos(0, SuitY);
    _board->add<Label>(L("enchat_tips2"), 16.f, COLOR_9)->pos(0, SuitY - 46);
    // Half way between result and piece, then 6 lower: (88 - 24) / 2 - 6 = 26.
    _board->add<Sprite>("image/mohua_jiantou1.png")->scale(.6f)->pos(0, (ResultY + RowY) / 2 - 6);
    _board->add<Sprite>("image/mohua_jiantou2.png")->scale(.8f)->pos(CostX / 2, RowY);
    _board->add<Sprite>("image/mohua_jiantou2.png")->flip(true)->scale(.8f)->pos(-CostX / 2, RowY);
    _title = _board->add<Label>("", 20.f, COLOR_Q_9)->pos(0, TitleY);
    _attributes = _board->add<Node>();
    _side->add<Button>(UIUtil::YELLOW_FLOWER)
        ->face("word/mohua_zi_mohua.png")
        ->size(144, 65)
        ->onTap({this, &EnchantPanel::onEnchant});
    _side->add<Label>(L("enchat_mo_tips"), 18.f, COLOR_Q_2)->pos(0, -72);
}

void EnchantPanel::registerAll(bool isRegister) {
    PiecePage::registerAll(isRegister);
    registerCmd(&EnchantPanel::onGCEquipAdvanceRsp, isRegister);
    registerCmd(&EnchantPanel::onGCItemChangeNotify, isRegister);
}

// The first that can be enchanted now.
ItemData* EnchantPanel::usualPiece() {
    // A piece counts as ready when it has no special attributes yet and at least two spares exist.
    // With none ready the first of the list is taken, even an enchanted one, and with an empty
    // list the result is null, which the update methods accept.
    std::vector<ItemData*> pieces = the<ForgeManager>().getEnchantEquipList();
    auto ready = std::ranges::find_if(pieces, [](const ItemData* piece) {
        return piece->getSpecialAttrList().empty() &&
               int(the<ForgeManager>().getNotSpecailAttrEquipList(piece->getItemId()).size()) >= UsuallySpent;
    });
    return ready != pieces.end() ? *ready : pieces.empty() ? nullptr : pieces.front();
}

void EnchantPanel::update() {
    updateStands();
    updateAttributes();
    updateSuit();
}

// ---- the pieces

EnchantPanel::Stand EnchantPanel::addStand(Point at) {
    // The scale is set on the holder, so the offsets inside shrink with it: the name at -54 ends
    // up about 46 below the middle of the stand.
    auto* stand = _board->add<Node>()->pos(at)->scale(CellScale);
    stand->add<Sprite>("image/hecheng_dizuo.png")->pos(0, -34);
    stand->add<Sprite>("image/fenjie_kuangzi.png");
    return {stand->add<ItemCell>()->anchor(.5f, .5f)->tipsOptions({.hideBtn = true}),
            stand->add<Label>("", 20.f)->outline(Edge)->pos(0, -54),
            stand->add<Label>("", 18.f, COLOR_NEW_14)->outline(Edge)->anchor(1, .5f)->pos(34, -26)};
}

// Also undoes what showMissing leaves behind, the grey and the "0/1", since the same stand may
// have shown a missing spare before. A null piece empties the stand; the name's colour then stays
// as it was, as there is no text to see it on.
void EnchantPanel::show(const Stand& stand, ItemData* piece) {
    stand.cell->setItemData(piece)->setColourGray(false);
    stand.count->text("");
    stand.name->text(piece ? the<EquipManager>().getEquipName(*piece) : "");
    if (piece) stand.name->color(GameUtil::getQualityRGB(BagManager::getEquipQuality(piece->getItemId()), 3));
}

void EnchantPanel::showMissing(const Stand& stand, ItemId itemId) {
    // The config may be absent: the name is then empty and the colour that of quality 1.
    const ItemConfig* cfg = the<EquipManager>().getEquipCfg(itemId);
    stand.cell->initForIcon(itemId)->setColourGray(true);
    stand.count->text("0/1");
    stand.name->text(cfg ? cfg->name : "")->color(GameUtil::getQualityRGB(cfg ? cfg->quality : 1, 3));
}

Ref<ItemData> EnchantPanel::enchanted(const ItemData& piece) const {
    const EnchantConfig* cfg = the<ForgeManager>().getEnchantCfg(piece.getItemId());
    // The special attributes are set on a copy, so the player's own piece stays untouched. Without
    // a config the copy gets an empty list and looks like a piece not enchanted.
    Ref<ItemData> preview = piece.copy();
    preview->setSpecialAttrList(cfg ? cfg->attrList : std::vector<ItemAttr>());
    return preview;
}

// Those of which nothing has been made go first, and among them those that are bound as the piece is.
std::vector<ItemData*> EnchantPanel::spareFor(const ItemData& piece) {
    std::vector<ItemData*> spare = the<ForgeManager>().getNotSpecailAttrEquipList(piece.getItemId());
    // The tuple is compared from left to right, and false comes before true: first whether the
    // spare has level attributes, then its two levels added up, then whether its bind state
    // differs from the piece's. With no level attributes, a spare of 0 + 0 goes before one of 0 +
    // 3 even if only the latter matches in binding. Equal ones keep the order of the bag list.
    std::ranges::stable_sort(spare, {}, [&piece](const ItemData* each) {
        return std::tuple(!each->getLevelAttrList().empty(), each->getLevel() + each->getEquipLevel(),
                          (each->getBind() == 0) != (piece.getBind() == 0));
    });
    return spare;
}

// Spares may have come or gone, which alters the cost stands. The attributes and the suit are not
// redrawn here.
void EnchantPanel::onGCItemChangeNotify(const GCItemChangeNotify&) { updateStands(); }

void EnchantPanel::updateStands() {
    ItemData* own = piece();
    show(_own, own);
    // Open means chosen and not yet enchanted. Otherwise the result and both cost stands are
    // emptied and only the piece itself is left.
    bool isOpen = own && own->getSpecialAttrList().empty();
    // The temporary Ref keeps the preview alive until show has returned.
    show(_result, isOpen ? enchanted(*own).get() : nullptr);
    std::vector<ItemData*> spare;
    if (isOpen) spare = spareFor(*own);
    // With a single spare, the first stand shows it and the second shows the same item in grey
    // with "0/1".
    for (std::size_t i = 0; i < std::size(_cost); ++i)
        if (isOpen && i >= spare.size()) showMissing(_cost[i], own->getItemId());
        else show(_cost[i], isOpen ? spare[i] : nullptr);
}

void EnchantPanel::updateAttributes() {
    _attributes->removeChildren();
    ItemData* own = piece();
    _title->text(!own ? "" : own->getSpecialAttrList().empty() ? L("enchat_tips1") : L("enchat_yi_mo_hua"));
    if (!own) return;
    const ItemConfig* cfg = the<EquipManager>().getEquipCfg(own->getItemId());
    // "now" is the left column and "then" the right one. A piece without base attributes of its
    // own falls back on those of its config. If it is already enchanted, the special attributes
    // are added into "now" and "then" stays empty, which leaves the right column blank.
    std::vector<ItemAttr> now = own->getBaseAttrList(), then;
    if (now.empty() && cfg) now = cfg->attr;
    if (own->getSpecialAttrList().empty()) then = GameUtil::combineProp(now, enchanted(*own)->getSpecialAttrList());
    else now = GameUtil::combineProp(now, own->getSpecialAttrList());
    auto power = [](const std::vector<ItemAttr>& attrs) {
        return std::to_string(std::int64_t(std::ceil(GameUtil::getPowerByAttr(attrs))));
    };
    auto& role = the<RoleManager>();
    float y = AttributeY;
    const auto& rows = then.empty() ? now : then; // what is new stands last
    // Both lists are read by the same index, so "then" must begin with the keys of "now" in the
    // same order. With two attributes now and three then, the third row starts from "0"; the rows
    // stand at -132, -170 and -208, and the power line follows at -246.
    for (std::size_t i = 0; i < rows.size(); ++i, y -= AttributeStep)
        addAttrLine(_attributes, y, GameUtil::getAttrNameByKey(rows[i].key),
                    i < now.size() ? role.getAttrValue(now[i].key, now[i].value) : "0",
                    then.empty() ? "" : role.getAttrValue(then[i].key, then[i].value), AttrChange::Next);
    addAttrLine(_attributes, y, GameUtil::getPropName(RoleProp::power), power(now), then.empty() ? "" : power(then),
                AttrChange::Next);
}

// ---- the suit

std::string EnchantPanel::suitText(int level) const {
    const EnchantSuitConfig* cfg = require<EnchantSuitConfig>().find(level);
    // A level without a suit config is told as a suit not yet active, so callers need no check of
    // their own.
    if (!cfg) return "#b5ebff未激活套装";
    std::string text = GameUtil::getQualityRGBString(cfg->quality, 3) + cfg->name + "套装";
    for (const ItemAttr& attr : cfg->attr) text += "\n#fffbe5" + GameUtil::getPropAdd(attr);
    return text;
}

void EnchantPanel::updateSuit() {
    ItemData* own = piece();
    // No value where there is no piece or its position belongs to no suit; the texts are then
    // emptied and the arrow is hidden.
    auto suit = own ? the<ForgeManager>().getEnchantSuitData(own->getPos()) : std::nullopt;
    bool hasNext = suit && !suit->isMax;
    // With a next level the two texts stand at -170 and 170 around the arrow; without one the
    // present text moves to the middle.
    _suitNow->set(suit ? suitText(suit->suitLevel) : "")->x(hasNext ? -170 : 0);
    _suitNext->set(hasNext ? suitText(suit->asked()) : "");
    _suitArrow->visible(hasNext);
    if (!suit) return void(_suitTitle->set(""));
    std::string slots;
    for (int slot : suit->suitPostList) {
        auto [ofHim, ofKid] = the<BagManager>().getTheSameFlyRing(ObjType::equip(slot, 0, 0, 0));
        auto& forge = the<ForgeManager>();
        // A slot has two candidates, and the higher enchant level of them decides. With levels 1
        // and 3 and 2 asked for, the slot counts as reached and gets the first colour.
        int level = std::max(forge.getEquipDataEnchatLevel(ofHim), forge.getEquipDataEnchatLevel(ofKid));
        slots += (slots.empty() ? "" : "#eedc10，") + std::string(level >= suit->asked() ? "#7df130" : "#ff5a46") +
                 L("equipPos_" + std::to_string(slot));
    }
    // Sets the colour back, or the words after the list would take on that of the last slot.
    slots += "#eedc10";
    const EnchantSuitConfig* next = require<EnchantSuitConfig>().find(suit->asked());
    // The shorter title serves both the highest suit and a next level without a config, as the
    // longer one needs that config's quality and name.
    if (!hasNext || !next) return void(_suitTitle->set(L("enchat_title_tips1", "#eedc10", suit->number(), slots)));
    _suitTitle->set(L("enchat_title_tips2", "#eedc10", suit->number(), slots,
                      GameUtil::getQualityRGBString(next->quality, 3), next->name, "#eedc10"));
}

// ---- enchanting

void EnchantPanel::onEnchant() {
    ItemData* own = piece();
    if (!own) return;
    if (!own->getSpecialAttrList().empty()) return the<TipsWordManager>().showKey("enchat_bu_neng_mu_hua");
    const EnchantConfig* cfg = the<ForgeManager>().getEnchantCfg(own->getItemId());
    if (!cfg) return;
    std::vector<ItemData*> spare = spareFor(*own);
    // Too few spares end it here with the ways to get the item. Past this check the resize below
    // can only shorten the list, so no null pointer gets into it.
    if (int(spare.size()) < cfg->costNum)
        return void(the<ModuleManager>().openOrTell(SourcePopData{.itemId = own->getItemId()}));
    // Keeps the first costNum of the sorted spares: of five with a cost of 2, the two least worked
    // on. A negative cost is taken as 0 before the cast, which would otherwise make it a huge
    // size.
    spare.resize(std::size_t(std::max(0, cfg->costNum)));
    CGEquipAdvanceReq order{.bagType = own->getBagType(), .pos = own->getPos()};
    for (const ItemData* each : spare) order.costPosList.push_back(each->getPos());
    // The question is asked only if the piece's bind value is not 0 and that of at least one spare
    // to be spent is 0. The spares cut off above have no say in it.
    bool binds =
        own->getBind() != 0 && std::ranges::any_of(spare, [](const ItemData* each) { return each->getBind() == 0; });
    if (!binds) return request(order);
    // The order is captured by value, so the answer sends just the positions picked before the
    // question. Any answer but YES drops it.
    the<AlertManager>().showAlert({.alertType = "enchattips",
                                   .content = "进阶材料含有绑定仙器，进阶后也将获得绑定仙器，是否确定？",
                                   .finishHandler = {this,
                                                     [this, order](AlertMode answer) {
                                                         if (answer == AlertMode::YES) request(order);
                                                     }},
                                   .yesLabel = L("AdvancedProcessor_desc2"),
                                   .noLabel = L("AdvancedProcessor_desc1"),
                                   .size = {440, 240}});
}

void EnchantPanel::onGCEquipAdvanceRsp(const GCEquipAdvanceRsp& answer) {
    // The same response type also reports pieces that are worn; those must not move the choice or
    // play the success here.
    if (answer.equip.bagType == GameDef::BAGTYPE_EQUIP) return; // a piece has advanced, which he left that page for
    the<AudioManager>().playAudio(SuccessSound);
    the<TipsWordManager>().showWord("魔化成功！");
    // The piece just enchanted is no longer ready, so this moves on to the next one with enough
    // spares, if there is one.
    choose(usualPiece());
    the<ForgeManager>().checkCanForgeWidget();
}

} // namespace zk
