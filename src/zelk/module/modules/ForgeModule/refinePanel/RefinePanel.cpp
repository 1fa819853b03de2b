/*
 * Shows how far attack, defence and life of a piece are refined and sends the requests to refine
 * them. Tapping a material refines its own kind, while the side buttons ask for whichever kind is
 * possible, once or repeatedly. Both ways pass through canRefine, which tells the player why
 * nothing happens. An answer refreshes the piece and then informs the repeater; a change of items
 * redraws the page. Kinds count from 1, and the arrays are read at kind - 1.
 */
#include "module/modules/ForgeModule/refinePanel/RefinePanel.h"

#include "core/Spending.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"

#include <algorithm>
#include <cmath>

namespace zk {

using namespace Palette;

ZK_SPENDS(CGEquipBurnishReq, GCEquipBurnishRsp)

ZK_PAGE(RefinePanel)

namespace {

constexpr const char* Names[] = {"攻击", "防御", "生命"};
constexpr Size Slot{170, 170}, ButtonSize{142, 56};
constexpr float CellY = 196, NameY = 132, SlotStep = 200, SlotY = 16, PowerY = -124, SourceY = -212;
constexpr std::uint32_t Glow = 0x94100035;

} // namespace

RefinePanel::RefinePanel(Node* container)
    : PiecePage(container, ForgeManager::type_equipRefine, "image/duanzao_ditu.png") {
    _cell = _board->add<ItemCell>()->anchor(.5f, .5f)->tipsOptions({.hideBtn = true})->scale(1.2f)->pos(0, CellY);
    _name = _board->add<Label>("", 24.f)->pos(0, NameY);
    for (int kind = 1; kind <= Kinds; ++kind) addMaterial(kind);
    _glow = ZelkUtil::playMovie({.movieName = Glow, .parent = _board, .y = PowerY, .loopTime = -1});
    _board->add<Sprite9>("#common2plist/jiaose_wenzidi.png", Size{300, 44})->pos(0, PowerY);
    _board->add<Label>("精炼战力", 20.f, COLOR_Q_9)->anchor(1, .5f)->pos(-44, PowerY);
    _power = _board->add<Node>()->anchor(0, .5f)->pos(-18, PowerY);
    _board->add<Button>(UIUtil::BLUE, "材料获取途径", 20)
        ->size(190, 54)
        ->pos(0, SourceY)
        ->onTap({this, &RefinePanel::showSources});
    _side->add<Button>(UIUtil::YELLOW_FLOWER, "立即精炼")
        ->size(ButtonSize)
        ->pos(75, 0)
        ->onTap({this, [this] { refine(BurnishType::Any); }});
    auto* every = _side->add<Button>(UIUtil::BLUE)->size(ButtonSize)->pos(-75, 0);
    // Each round goes through refineAny, whose result says whether a request was sent.
    _repeater = new Repeater("RefineProcessor_autoRefine", every, "自动精炼", "停止", [this] { return refineAny(); });
}

void RefinePanel::addMaterial(int kind) {
    Material& made = _materials[kind - 1];
    // Kinds 1, 2 and 3 land at -200, 0 and 200, with the second in the middle.
    auto* slot = _board->add<Node>()->pos(SlotStep * float(kind - 2), SlotY);
    slot->add<Sprite9>("#common2plist/jiaose_wenzidi.png", Slot);
    ItemId material = the<ForgeManager>().getRefineMaterialItemId(kind);
    auto* button = slot->add<Button>("image/fenjie_kuangzi.png")->pos(0, 24);
    // The kind is cast straight to BurnishType and canRefine casts it back, so the numbers of both
    // must agree.
    button->onTap({this, [this, kind] { refine(BurnishType(kind)); }});
    if (const ItemConfig* cfg = the<BagManager>().getCfg(material))
        button->add<Sprite>(GameUtil::getItemIcon(material, cfg->icon))->size(63, 63)->pos(button->width() / 2, 38);
    made.badge = button->add<Sprite>("#main2plist/zhujiemian_dahongdian.png")->pos(button->width() - 4, 72);
    made.count = made.badge->add<Label>("", 16.f)->pos(15, 15);
    made.isMost = slot->add<Sprite>("word/jinglian_man.png")->pos(-56, 58);
    made.gain = slot->add<RichText>("", 18.f)->pos(0, -48);
}

void RefinePanel::registerAll(bool isRegister) {
    PiecePage::registerAll(isRegister);
    registerCmd(&RefinePanel::onGCEquipBurnishRsp, isRegister);
    registerCmd(&RefinePanel::onGCItemChangeNotify, isRegister);
}

void RefinePanel::showPage() {
    PiecePage::showPage();
    _glow->play();
}

void RefinePanel::hidePage() {
    // The glow loops without end, so it is stopped here and started again by showPage.
    _glow->stop();
    PiecePage::hidePage();
}

void RefinePanel::dispose() {
    if (isDisposed()) return;
    PiecePage::dispose();
    // Comes after the base class, because hidePage still uses the glow should the base call it on
    // the way.
    _glow->dispose();
}

ItemData* RefinePanel::usualPiece() {
    // Prefers the piece that ForgeManager offers for refining, then the first one worn. With
    // nothing worn the page has no piece, and update must cope with null.
    if (ItemData* open = the<ForgeManager>().getCnaRefineItemData()) return open;
    const ItemMap& worn = the<BagManager>().getEquips();
    return worn.empty() ? nullptr : worn.begin()->second.get();
}

// ---- what it shows

int RefinePanel::level(int kind) const {
    if (!piece()) return 0;
    auto found = piece()->getBurnishMap().find(kind);
    // A kind without an entry has not been refined yet and counts as level 0.
    return found == piece()->getBurnishMap().end() ? 0 : found->second;
}
bool RefinePanel::isAtMost(int kind) const {
    // A piece whose maximum is 0 is at most from the start, since 0 >= 0. Callers have to tell
    // that case from a piece that is really finished.
    return piece() && level(kind) >= the<ForgeManager>().getEquipRefineMax(*piece());
}
int RefinePanel::held(int kind) {
    return the<BagManager>().getItemCount(the<ForgeManager>().getRefineMaterialItemId(kind));
}

void RefinePanel::update() {
    ItemData* own = piece();
    _cell->setItemData(own);
    _name->text(own ? the<EquipManager>().getEquipName(*own) : "");
    if (own) _name->color(GameUtil::getQualityRGB(GameUtil::getConfigQuality(own->getItemId()), 3));
    // The first list holds what the present levels give, the second what one level of each kind
    // gives. Both are read by position below, so they must come back in the order of the kinds.
    std::vector<ItemAttr> gains = the<ForgeManager>().getRefineAttrList({{1, level(1)}, {2, level(2)}, {3, level(3)}}),
                          steps = the<ForgeManager>().getRefineAttrList({{1, 1}, {2, 1}, {3, 1}});
    for (int kind = 1; kind <= Kinds; ++kind) {
        const Material& material = _materials[kind - 1];
        // The badge has little room, so 1500 pieces show as 999.
        material.count->text(std::to_string(std::min(held(kind), 999)));
        // The test for a level above 0 keeps the mark off pieces that can't be refined at all.
        material.isMost->visible(level(kind) > 0 && isAtMost(kind));
        std::int64_t gain = gains[std::size_t(kind) - 1].value, next = steps[std::size_t(kind) - 1].value;
        std::string text = "#f7b71e" + std::string(Names[kind - 1]) + ": " + std::to_string(gain);
        material.gain->set(!own ? "" : isAtMost(kind) ? text : text + " #7df130+" + std::to_string(next));
    }
    // Power is rounded up: 1234.2 shows as 1235.
    GameUtil::numToPic(_power, std::int64_t(std::ceil(GameUtil::getPowerByAttr(gains))), NumCol::ZHANLI_SHUXING);
}

void RefinePanel::onGCItemChangeNotify(const GCItemChangeNotify&) { update(); }

// ---- refining

void RefinePanel::showSources() const {
    // The source of the first material stands for all three kinds.
    if (const ItemConfig* cfg = the<BagManager>().getCfg(the<ForgeManager>().getRefineMaterialItemId(1)))
        the<ModuleManager>().openOrTell(
            SourcePopData{.showType = 2, .itemName = "精炼石", .quality = 5, .source = cfg->source});
}

bool RefinePanel::canRefine(BurnishType type) const {
    // Returns false so that a refusal can be told and returned in one statement.
    auto refuse = [](std::string_view why) {
        the<TipsWordManager>().showWord(why);
        return false;
    };
    if (!piece() || _bagType != GameDef::BAGTYPE_EQUIP) return refuse("请选择装备"); // only what is worn
    bool isRefinable = the<ForgeManager>().getEquipRefineMax(*piece()) > 0;
    // Both cases look the same to isAtMost, so the words are chosen by whether the piece has a
    // maximum above 0.
    std::string_view whyNot = isRefinable ? "已达最大上限" : "该品质装备不可以精练";
    int kind = int(type);
    if (type != BurnishType::Any) {
        ItemId material = the<ForgeManager>().getRefineMaterialItemId(kind);
        // Lacking material is checked before the maximum, so the player is shown the sources even
        // for a finished kind.
        if (!held(kind)) return the<ModuleManager>().openOrTell(SourcePopData{.itemId = material}), false;
        return !isAtMost(kind) || refuse(whyNot);
    }
    bool hasAny = false;
    for (kind = 1; kind <= Kinds; ++kind) {
        // One kind with both material and room is enough. If only the first material is held and
        // that kind is finished, hasAny becomes true and the maximum is named; with no material at
        // all the sources open.
        if (held(kind) && !isAtMost(kind)) return true;
        hasAny |= held(kind) > 0;
    }
    if (hasAny) return refuse(whyNot);
    return showSources(), false;
}

void RefinePanel::refine(BurnishType type) {
    // A tap by hand ends the repetition, even if the refining is then refused.
    _repeater->stop();
    if (canRefine(type)) request(CGEquipBurnishReq{_pos, type});
}

// Sends the request itself instead of calling refine, which would stop the repeater that is
// asking.
bool RefinePanel::refineAny() {
    if (!canRefine(BurnishType::Any)) return false;
    request(CGEquipBurnishReq{_pos, BurnishType::Any});
    return true;
}

void RefinePanel::onGCEquipBurnishRsp(const GCEquipBurnishRsp&) {
    // The refresh comes before answered(), so that a following round is judged on the refreshed
    // piece.
    refreshPiece();
    _repeater->answered();
}

} // namespace zk
