/*
 * Puts gems into the holes of worn pieces, replaces them and takes them out. refresh hands the
 * worn slots to the list, whose choice leads to onSelect and on to showHoles. That stores the hole
 * data of the piece in _cfg and its cells in _cells, and the red marks, the picker and mount all
 * read these, so they have to be rebuilt whenever the piece or its gems change. A tap on a hole
 * opens the picker, which sends a request or leads to the shop. A successful mounting comes back
 * as an answer that starts again at refresh.
 */
#include "module/modules/ForgeModule/gemMountingPanel/GemMountingPanel.h"

#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/Button.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Forge.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/common/ZelkUtil.h"
#include "module/common/choice/PiecePicker.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/ForgeModule/PageTab.h"
#include "module/modules/ForgeModule/WornList.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_PAGE(GemMountingPanel)

using namespace Palette;

namespace {

constexpr Size Anvil{728, 560};
constexpr float ListX = -372, AnvilX = 166;
constexpr Point Middle{0, 20};
// Clockwise from the upper right; the sixth one stands at the top.
constexpr Point Holes[] = {{230, 110}, {230, -90}, {0, -150}, {-230, -90}, {-230, 110}, {0, 196}};
constexpr int Red = 1;
constexpr std::uint32_t Glow = 0x94100084;
constexpr std::string_view GlowTimer = "GemMountingPanel_delayShowMainMovie";
constexpr double GlowAfter = .5;

// A gem to show in the picker when the bag has none of its type, and the shop entry that a tap on
// it opens.
struct ShopEntry {
    ItemId gem;
    int mallId;
};
constexpr ShopEntry RedGem{0x200C010A, 10043}, BlueGem{0x200C020A, 10039};

} // namespace

GemMountingPanel::GemMountingPanel(Node* container) : BasePage(container) {
    _list = _root->add<WornList>(
        "当前可镶嵌装备", [this](Node* row, const ItemData& piece) { fillPiece(row, piece); },
        Callback<void(int)>{this, [this](int) { onSelect(); }});
    _list->pos(ListX, 0);
    // Asked for each slot by the list, so the marks follow the state held by ForgeManager at that
    // moment and nothing is stored here.
    _list->setRed(
        [](int slot) { return the<ForgeManager>().getRedRedState(ForgeManager::type_gemmounting).contains(slot); });
    _plate = _root->add<Node>()->pos(AnvilX, 0);
    _plate->add<Sprite9>("image/duanzao_ditu.png", Anvil);
    _tab = _plate->add<PageTab>("镶嵌", ForgeManager::type_gemmounting);
    _cell = _plate->add<ItemCell>()->anchor(.5f, .5f)->scale(1.2f)->pos(Middle);
    _name = _plate->add<Label>("", 20.f)->pos(Middle.x, Middle.y - 66);
    _plate->add<Label>("点击已镶嵌的宝石可以替换或卸下", 16.f, COLOR_9)->pos(0, -256);
    // The glow starts half a second late through the scheduler. Until then there is no movie,
    // which is why dispose checks for it and hidePage takes the timer away.
    auto glow = [this] {
        _glow = ZelkUtil::playMovie(
            {.movieName = Glow, .parent = _cell, .x = 38, .y = 38, .action = 3, .loopTime = -1, .zorder = -20});
    };
    the<SchedulerCaller>().addCaller(GlowTimer, {this, glow}, 1, GlowAfter);
}

void GemMountingPanel::dispose() {
    // A second call does nothing. The glow is let go before the base class disposes of the page
    // that holds its parent cell.
    if (isDisposed()) return;
    if (_glow) _glow->dispose();
    BasePage::dispose();
}

void GemMountingPanel::registerAll(bool isRegister) {
    registerCmd(&GemMountingPanel::onGCAddEquipGemRsp, isRegister);
    registerCmd(&GemMountingPanel::onGCDecEquipGemRsp, isRegister);
    registerCmd(&GemMountingPanel::onGCDressEquipRsp, isRegister);
    registerCmd(&GemMountingPanel::onGCPlayerDataUpdata, isRegister);
    addEvent(EventName::FORGE_MODULE_CHECK_FORGE_RED_END, &GemMountingPanel::updateRed, isRegister);
}

void GemMountingPanel::updateRed(int page) {
    // The event is sent for the other forge pages too. For this one the marks are updated in
    // place, without building the holes again, so an open picker stays.
    if (page != ForgeManager::type_gemmounting) return;
    _list->refresh();
    _tab->updateRed();
    updateHoleRed();
}

void GemMountingPanel::showPage() {
    BasePage::showPage();
    refresh();
}

void GemMountingPanel::hidePage() {
    // Without this the timer could start the glow on a page that is already hidden.
    the<SchedulerCaller>().removeCaller(GlowTimer);
    if (_picker) _picker->remove();
    BasePage::hidePage();
}

void GemMountingPanel::refresh() {
    auto& forge = the<ForgeManager>();
    // Runs the check for the red marks before the list is filled, since its rows ask for that
    // state.
    forge.checkCanGemMountWidget();
    std::vector<int> slots;
    for (const ItemData* piece : forge.getNormalEquipList(the<BagManager>().getEquips()))
        slots.push_back(piece->getPos());
    _list->show(std::move(slots));
}

// A small icon for each open hole, the first one at the right end.
void GemMountingPanel::fillPiece(Node* row, const ItemData& piece) {
    auto holes = the<ForgeManager>().getGemHoleCfgbyItem(piece);
    // Starts one step past the right end, because x is lowered before each use. With four holes it
    // starts at 226 and the icons stand at 196, 166, 136 and 106; the last is at 106 for any
    // number of holes.
    float x = 106 + 30 * float(holes.holeMap.size());
    for (const auto& [hole, place] : holes.holeMap) {
        std::string_view icon = !holes.gemMap.contains(hole) ? "image/tips_weixiangqian.png"
                                : holes.gemType == Red       ? "image/tips_hongbaoshi.png"
                                                             : "image/tips_huangbaoshi.png";
        row->add<Sprite>(icon)->size(26, 26)->pos(x -= 30, 28);
    }
}

// ---- the chosen piece

void GemMountingPanel::onSelect() {
    // An open picker belongs to a hole of the piece chosen before, and its actions would now go to
    // the new slot.
    if (_picker) _picker->remove();
    ItemData* piece = _list->piece();
    _cell->setItemData(piece);
    _name->text(piece ? the<EquipManager>().getEquipNameWithIntenLevel(*piece) : "穿戴装备后才可镶嵌");
    _name->color(piece ? GameUtil::getQualityRGB(GameUtil::getConfigQuality(piece->getItemId()), 3) : COLOR_9);
    showHoles();
}

void GemMountingPanel::showHoles() {
    if (_holes) _holes->remove();
    _holes = _plate->add<Node>();
    // Without a piece the default config has no open holes and no gems, so all six are drawn
    // closed.
    _cfg = _list->piece() ? the<ForgeManager>().getGemHoleCfgbyItem(*_list->piece()) : ForgeManager::GemHoleCfg();
    // The pointers in it belong to the cells just removed with _holes. It is filled again by
    // addHole, and only then can the marks be set.
    _cells.clear();
    for (int hole = 1; hole <= int(std::size(Holes)); ++hole) addHole(hole);
    updateHoleRed();
}

// Where the bag has a gem for an empty hole, or a better one.
void GemMountingPanel::updateHoleRed() {
    // The best level in the bag for the one gem type that this piece takes.
    int best = the<ForgeManager>().getGemsInBag().maxLevel[_cfg.gemType];
    for (auto [hole, cell] : _cells) {
        auto mounted = _cfg.gemMap.find(hole);
        // The low byte of a gem's id is its level, and an empty hole counts as 0. With a gem of
        // level 5 mounted, a 6 in the bag sets the mark and another 5 does not; a closed hole
        // never has one.
        int level = mounted == _cfg.gemMap.end() ? 0 : int(mounted->second & 0xFF);
        UIUtil::updateObjRedWid(cell, _cfg.holeMap.contains(hole) && best > level);
    }
}

// Holes are counted from 1, while the positions and the opening conditions are indexed from 0. A
// mounted gem is drawn even if its hole is closed, with a sign laid over it, and can still be
// tapped. A gem id without a config is drawn like an empty hole.
void GemMountingPanel::addHole(int hole) {
    auto* at = _holes->add<Node>()->pos(Holes[hole - 1]);
    bool isOpen = _cfg.holeMap.contains(hole);
    auto mounted = _cfg.gemMap.find(hole);
    const GemConfig* gem = mounted == _cfg.gemMap.end() ? nullptr : the<ForgeManager>().getGemCfg(mounted->second);
    auto* cell = _cells[hole] = at->add<ItemCell>()->name("hole" + std::to_string(hole))->anchor(.5f, .5f);
    if (gem) {
        cell->initForIcon(mounted->second, {.bind = 1});
        cell->setClickFunction({this, [this, hole](const Ref<ItemData>&, ItemCell*) { openPicker(hole); }});
        at->add<Label>(gem->name, 16, GameUtil::getQualityRGB(gem->quality, 3))->pos(0, -52);
        // At most two attributes fit below the name, at -72 and -92.
        float y = -72;
        for (std::size_t i = 0; i < std::min<std::size_t>(2, gem->prop.size()); ++i, y -= 20)
            at->add<Label>(GameUtil::getAttrNameByKey(gem->prop[i].key) + "+" +
                               the<RoleManager>().getAttrValue(gem->prop[i].key, gem->prop[i].value),
                           16, COLOR_NEW_12)
                ->pos(0, y);
        if (!isOpen) at->add<Sprite>("word/xiangqian_weishengxiao.png")->z(5);
    } else {
        cell->setItemData(nullptr);
        if (isOpen) cell->showAddSymbol({this, [this, hole] { openPicker(hole); }});
        else cell->setNotOpen();
    }
    // There may be no config, or fewer conditions than holes. A closed hole with a gem in it does
    // not get the unlock text, which would lie on the gem's name at the same place.
    if (_cfg.orgCfg && hole <= int(_cfg.orgCfg->openCondition.size()))
        addCondition(at, _cfg.orgCfg->openCondition[std::size_t(hole) - 1], !isOpen && !gem);
}

// What opens a hole: a step of the piece, told while it is closed, or a VIP level, always told.
void GemMountingPanel::addCondition(Node* at, const GemHoleConfig::Condition& condition, bool isClosed) {
    if (condition.kind == GemHoleConfig::Vip) {
        // The three parts are laid out side by side from 46: exchange gives the present x and
        // moves it on by the width of the part. Widths of 20 and 12 would put them at 46, 66 and
        // 78.
        float x = 46;
        for (Node* piece :
             std::initializer_list<Node*>{at->add<Sprite>("word/xiangqian_zi_v.png"),
                                          at->add<DigitText>(std::to_string(condition.limit), NumCol::ZHANLI_RW),
                                          at->add<Sprite>("word/xiangqian_zi_zhuanshu.png")})
            piece->anchor(0, .5f)->pos(std::exchange(x, x + piece->width()), 0);
    } else if (isClosed)
        at->add<Label>(GameUtil::numToChineseNum(condition.limit) + "阶装备解锁", 16, COLOR_NEW_14)->pos(0, -52);
}

// ---- gems

void GemMountingPanel::openPicker(int hole) {
    if (_picker) _picker->remove();
    std::vector<Ref<ItemData>> gems;
    for (ItemData* gem : the<ForgeManager>().getGemsInBag().gems)
        if (the<ForgeManager>().getGemCfg(gem->getItemId())->gemType == _cfg.gemType) gems.push_back(gem);
    // The level is negated so that the highest comes first; among equal levels the lower bind
    // value leads. Levels 3, 7 and 7 become 7, 7, 3.
    std::ranges::stable_sort(
        gems, {}, [](const Ref<ItemData>& gem) { return std::pair(-int(gem->getItemId() & 0xFF), gem->getBind()); });
    bool isFilled = _cfg.gemMap.contains(hole), hasGems = !gems.empty();
    if (!hasGems) gems.push_back(new ItemData(_cfg.gemType == Red ? RedGem.gem : BlueGem.gem));
    // The hole and the flag are captured by value, since the tap comes after this method has
    // returned.
    auto onPick = [this, hole, hasGems](const Ref<ItemData>& gem) {
        if (hasGems) mount(hole, gem);
        else openShop(_cfg.gemType);
    };
    _picker = _plate->add<PiecePicker>("点击操作宝石",
                                       !hasGems   ? "前往商城可购买"
                                       : isFilled ? "替换宝石"
                                                  : "镶嵌宝石",
                                       std::move(gems), Callback<void(const Ref<ItemData>&)>{this, onPick});
    _picker->beside(Holes[hole - 1], Anvil);
    if (!hasGems) _picker->rowName(_cfg.gemType == Red ? "可镶嵌红宝石" : "可镶嵌蓝宝石");
    // Taking out depends only on a gem being there, so it is offered for a closed hole as well,
    // while mount refuses that one.
    if (isFilled)
        _picker->addAction("卸 下", {this, [this, hole] { request(CGDecEquipGemReq{_list->selected(), hole}); }});
}

void GemMountingPanel::openShop(int gemType) {
    the<ModuleManager>().openOrTell(ShopData{.mallId = gemType == Red ? RedGem.mallId : BlueGem.mallId});
}

void GemMountingPanel::mount(int hole, const Ref<ItemData>& gem) {
    if (!_cfg.holeMap.contains(hole)) return the<TipsWordManager>().showWord("未生效宝石无法操作");
    // The request names the worn slot, the gem's place in the bag and the hole counted from 1.
    request(CGAddEquipGemReq{_list->selected(), gem->getPos(), hole});
}

// Some holes open with his VIP level.
void GemMountingPanel::onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
    // This message carries other changes too, and only a new VIP level can open holes, so the rest
    // causes no rebuild.
    if (RoleManager::valueIn(changes, RoleProp::vipLevel)) refresh();
}

void GemMountingPanel::onGCAddEquipGemRsp(const GCAddEquipGemRsp&) {
    the<TipsWordManager>().showKey("GemMountingProcessor_xiangQianChengGong");
    // Starts from the list again, as the icons in its rows, the holes and the marks all depend on
    // what is mounted.
    refresh();
}

} // namespace zk
