/*
 * Washes the chosen piece for random attributes and lets the player keep or drop the result. A
 * result waits on the piece as its temporary attributes; while there are any, the page shows them
 * in place of the settled ones and swaps the wash button for cancel and save. A wash passes
 * through a chain of checks, from first-time warning to materials, payment and rare attributes,
 * where each dialog's answer starts the next step and wash sends the request. Locks are row
 * numbers from 1 and belong to one piece.
 */
#include "module/modules/ForgeModule/washPanel/WashPanel.h"

#include "base/Clock.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Forge.h"
#include "loaddata/Forge.h"
#include "loaddata/Main.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/PriceLabel.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

ZK_SPENDS(CGImmortallRefineReq, GCImmortallRefineRsp)
ZK_SPENDS(CGBuyRefineExpReq, GCBuyRefineExpRsp)

ZK_PAGE(WashPanel)

namespace {

constexpr Size Rows{640, 156}, Row{640, 50}, BarSize{300, 20}, Properties{381, 180}, ButtonSize{132, 54};
constexpr float CellY = 208, TitleY = 112, RowsY = 14, CostY = -104, BarY = -172;
constexpr int MostLocks = 2, RareStar = 12, ClickPause = 1000;
constexpr double SettlesWithin = .5; // seconds, after which a tap is meant for the new buttons
constexpr std::string_view AutoBuyTold = "setAutoBuy", RareTold = "washTopTips";

const WashCostConfig& costs() { return requireRecord<WashCostConfig>(); }
// Levels start at 0, so the highest is one less than the number of rows: 11 rows make 10. The
// table must not be empty, since clamp needs an upper bound no lower than 0.
int washLevels() { return int(require<WashLevelConfig>().size()) - 1; } // from 0
int washLevel() {
    const PlayerRecord* player = the<RoleManager>().getHumanData();
    return std::clamp(player ? int(player->getImmRefineLv()) : 0, 0, washLevels());
}

// The common yes-or-no dialog. Callers that need more, such as setAutoBuy and checkRare, change
// the returned options before showing them.
AlertOptions question(std::string_view type, std::string content, Callback<void(AlertMode)> answer) {
    return {.alertType = type,
            .content = std::move(content),
            .finishHandler = std::move(answer),
            .yesLabel = L("alert_sure"),
            .noLabel = L("alert_cancel")};
}

} // namespace

// The three builders fill _board and _side, which come from the base page.
WashPanel::WashPanel(Node* container) : PiecePage(container, ForgeManager::type_wash, "image/duanzao_ditu.png") {
    addBoard();
    addLevelBar();
    addButtons();
}

void WashPanel::addBoard() {
    _board->add<Button>("image/fubendating_icon_vip.png")->pos(-300, 214)->onTap({this, &WashPanel::showSuit});
    _board->add<Label>("洗练套装", 16.f, COLOR_Q_9)->pos(-300, 176);
    _cell = _board->add<ItemCell>()->anchor(.5f, .5f)->tipsOptions({.hideBtn = true})->pos(0, CellY);
    _name = _board->add<Label>("", 20.f)->pos(0, CellY - 56);
    _title = _board->add<Label>("", 20.f, COLOR_Q_9)->pos(0, TitleY);
    _board->add<RichText>(L("wash_top_tips"), 16.f)
        ->onLink({this, [this] { showProperties(); }})
        ->anchor(1, .5f)
        ->pos(Rows.width / 2, TitleY);
    _rows = _board->add<ListView>(Rows, Row.height)->gap(3)->anchor(.5f, .5f)->pos(0, RowsY);
    // Both callbacks look at shown() when they are called, so the list follows the piece without
    // being wired again.
    _rows->rows({this, [this] { return int(shown().size()); }}, {this, &WashPanel::fillRow});
    // Shares the place of the rows, and is visible just for a piece that has none.
    _first = _board->add<Label>("首次洗练可激活三条属性", 20.f, COLOR_NEW_12)->pos(0, RowsY);
    _board->add<Label>(L("wash_xiaoHao"), 20.f, COLOR_Q_9)->anchor(0, .5f)->pos(-Rows.width / 2, CostY);
    // Both start at 0; updateCosts gives them their real places.
    _lockCell = addCost(0);
    _washCell = addCost(0);
}

// Icon and text share one node, so updateCosts can move or hide the pair through the cell's
// parent.
WashPanel::CostCell WashPanel::addCost(float x) {
    auto* place = _board->add<Node>()->pos(x, CostY);
    return {place->add<ItemCell>()->anchor(.5f, .5f)->scale(.5f),
            place->add<RichText>("", 20.f)->anchor(0, .5f)->pos(28, 0)};
}

void WashPanel::addLevelBar() {
    _levelBar = _board->add<Node>();
    _levelBar->add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{BarSize.width + 6, BarSize.height + 6});
    _fill = _levelBar->add<ProgressBar>("#common2plist/tongyong_jindutiao.png", BarSize);
    constexpr Color Edge{20, 30, 38, 255};
    _level = _levelBar->add<Label>("", 20.f, COLOR_Q_9)->anchor(1, .5f)->pos(-BarSize.width / 2 - 10, 0);
    _exp = _levelBar->add<Label>("", 16.f)->outline(Edge);
    _minStar = _levelBar->add<Label>("", 16.f, COLOR_9)->pos(0, -28);
    _levelUp = _board->add<Button>(UIUtil::YELLOW, L("wash_up"), 18)->size(100, 40)->pos(230, BarY);
    _levelUp->onTap({this, &WashPanel::onBuyExp});
    _levelPrice = _board->add<PriceLabel>(18.f, COLOR_NEW_12, COLOR_NEW_14)->pos(230, BarY - 38);
}

void WashPanel::addButtons() {
    // This group and _pending lie on the same side node, and updateState shows one of the two.
    _normal = _side->add<Node>();
    _normal->add<Button>(UIUtil::YELLOW_FLOWER)
        ->face("word/duanzao_zi_xilian.png")
        ->size(ButtonSize)
        ->clickInterval(ClickPause)
        ->pos(72, 0)
        ->onTap({this, &WashPanel::onWash});
    _normal
        ->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png", "自动购买",
                        18.f)
        ->labelColor(COLOR_NEW_5)
        ->onChange({this, &WashPanel::setAutoBuy})
        ->pos(-128, 0);
    _pending = _side->add<Node>();
    _power = _pending->add<RichText>("", 18.f, COLOR_NEW_5)->pos(0, 34);
    // keep is captured by value, so each button holds its own answer: false to drop the result,
    // true to save it.
    auto add = [this](const ButtonImages& images, std::string_view word, float x, bool keep) {
        _pending->add<Button>(images)
            ->face(word)
            ->size(ButtonSize)
            ->clickInterval(ClickPause)
            ->pos(x, -14)
            ->onTap({this, [this, keep] {
                         if (hasSettled()) onSave(keep);
                     }});
    };
    add(UIUtil::BLUE, "word/haoyou_zi_quxiao.png", -72, false);
    add(UIUtil::YELLOW_FLOWER, "word/duanzao_zi_baocun.png", 72, true);
    _side->add<Label>(L("wash_wash_condition_tips"), 18.f, COLOR_Q_2)->pos(0, -72);
}

void WashPanel::registerAll(bool isRegister) {
    PiecePage::registerAll(isRegister);
    registerCmd(&WashPanel::onGCImmortallRefineRsp, isRegister);
    registerCmd(&WashPanel::onGCImmRefineAffirmRsp, isRegister);
    registerCmd(&WashPanel::onGCBuyRefineExpRsp, isRegister);
    registerCmd(&WashPanel::onGCItemChangeNotify, isRegister);
    // Leaving the piece is asked for by event, and mayLeave decides whether the asker hears yes at
    // once.
    addEvent(EventName::LEFT_WASH_EQUIP_EVENT, &WashPanel::mayLeave, isRegister);
}

void WashPanel::hidePage() {
    if (_properties) _properties->remove();
    PiecePage::hidePage();
}

// One that waits for a decision, else the last.
ItemData* WashPanel::usualPiece() {
    std::vector<ItemData*> pieces = the<ForgeManager>().getWashEquipList();
    // Temporary attributes mark a result not yet decided on. It is brought up first; null is
    // returned if there is nothing to wash.
    auto waiting = std::ranges::find_if(pieces, [](const ItemData* piece) { return !piece->getTmAttrList().empty(); });
    return waiting != pieces.end() ? *waiting : pieces.empty() ? nullptr : pieces.back();
}

// ---- what it shows

bool WashPanel::isPending() const { return piece() && !piece()->getTmAttrList().empty(); }
// Returns a reference into the piece, or to a static empty list when there is none, so the caller
// always has something to go through. Don't keep it past a change of the piece.
const std::vector<ItemAttr>& WashPanel::shown() const {
    static const std::vector<ItemAttr> none;
    return !piece() ? none : isPending() ? piece()->getTmAttrList() : piece()->getLevelAttrList();
}

void WashPanel::update() {
    ItemData* own = piece();
    // Locks are row numbers, which mean nothing on another piece, so a change of id drops them.
    // Another wash of the same piece keeps them.
    if (ItemSId sId = own ? own->getSId() : 0; std::exchange(_lockedPiece, sId) != sId) _locks.clear();
    _cell->setItemData(own);
    _name->text(own ? the<EquipManager>().getEquipName(*own) : "");
    if (own) _name->color(GameUtil::getQualityRGB(GameUtil::getConfigQuality(own->getItemId()), 3));
    _rows->show(_lockedPiece);
    _first->visible(own && shown().empty());
    updateState();
    updateCosts();
    updateLevel();
}

void WashPanel::fillRow(ListRow& row) {
    row.removeChildren();
    int index = row.index();
    if (index > int(shown().size())) return; // the piece has changed, and the page is about to hear of it
    row.add<Sprite9>("#common2plist/jiaose_wenzidi.png", Size{Row.width, 44})->pos(Row.width / 2, Row.height / 2);
    // Rows count from 1 and attributes from 0. _locks and the loop in checkRare use the row's
    // number, not the attribute's.
    const ItemAttr& rolled = shown()[std::size_t(index) - 1];
    // The rolled value is not an amount but the key of a row, which holds the real attribute, its
    // amount and its stars.
    if (const WashKeyConfig* cfg = require<WashKeyConfig>().find(rolled.value)) {
        std::string color = COLOR_Q_9_STR, stars;
        if (cfg->star) {
            color = GameUtil::getQualityRGBString(ForgeManager::getQulityBuyWashStar(cfg->star), 3);
            stars = "  (" + std::to_string(cfg->star) + "星)";
        }
        // Used as the text unless the row brings one of its own in show.
        std::string gain =
            GameUtil::getAttrNameByKey(cfg->key, true) + "+" + the<RoleManager>().getAttrValue(cfg->key, cfg->value);
        row.add<RichText>(color + (cfg->show.empty() ? gain : cfg->show) + stars, 18.f)
            ->anchor(0, .5f)
            ->pos(24, Row.height / 2);
    }
    row.add<Button>(_locks.contains(index) ? "image/duanzao_suo.png" : "image/duanzao_jiesuo.png")
        ->onTap({this, [this, index] { onClickLock(index); }})
        ->swallow(false)
        ->name("lock" + std::to_string(index))
        ->pos(Row.width - 40, Row.height / 2);
}

// With the suit that its stars and those of the other pieces make.
std::int64_t WashPanel::powerWith(const std::vector<ItemAttr>& washed) const {
    const auto& forge = the<ForgeManager>();
    // The quality of a washed attribute serves as its number of stars.
    auto stars = [&forge](const std::vector<ItemAttr>& row) {
        int sum = 0;
        for (const ItemAttr& attr : forge.getWashAttrList(row)) sum += attr.quality;
        return sum;
    };
    double power = GameUtil::getPowerByAttr(forge.getWashAttrList(washed));
    // The suit counts only for pieces in this bag type; for others the attributes alone make the
    // power.
    if (piece()->getBagType() == GameDef::BAGTYPE_Fly_EQUIP) {
        // Takes the piece's present stars out of the total and puts the washed ones in. With 40 in
        // all, 10 of them on this piece and 14 washed, the suit is judged by 44. Given the present
        // attributes, it comes back to 40.
        int all = forge.getWashOwnStar() - stars(piece()->getLevelAttrList()) + stars(washed);
        power += GameUtil::getPowerByAttr(rowOrNone<WashSuitConfig>(forge.getWashSuitLevel(all)).attr);
    }
    return std::int64_t(power);
}

void WashPanel::updateState() {
    bool waits = isPending();
    _title->text(L(waits ? "wash_xilianglingshishuxing" : "wash_xiliangshuxing"));
    _normal->visible(!waits);
    _pending->visible(waits);
    if (!waits) return;
    // The piece exists here, since isPending has already required it. Both sides include the suit,
    // so a wash that loses a suit level shows as a loss.
    std::int64_t change = powerWith(piece()->getTmAttrList()) - powerWith(piece()->getLevelAttrList());
    std::string text = "本次洗练后战力：";
    // A negative number brings its own sign, so only the plus is added by hand. No change shows
    // neither number nor arrow.
    if (change) text += (change > 0 ? COLOR_Q_3_STR + std::string("+") : COLOR_Q_6_STR) + std::to_string(change);
    _power->set(text);
    // The arrow of the previous result hangs on this same text and has to go before a new one is
    // added. The new one is placed by the width of the text just set.
    _power->removeChildren();
    if (change)
        _power
            ->add<Sprite>(change > 0 ? "#common2plist/tongyong_jiantoulv.png"
                                     : "#common2plist/tongyong_jiantouhong.png")
            ->pos(_power->width() + 14, _power->height() / 2);
}

void WashPanel::updateCosts() {
    showCost(_washCell, washCost());
    showCost(_lockCell, lockCost());
    bool locks = !_locks.empty();
    // With locks the pair for them stands at -220 and the wash cost moves to -70; without any, the
    // wash cost takes -220 itself.
    _lockCell.cell->parent()->visible(locks)->x(-220);
    _washCell.cell->parent()->x(locks ? -70 : -220);
}

void WashPanel::showCost(const CostCell& at, const Cost& cost) {
    at.cell->initForIcon(cost.itemId);
    std::string held = std::to_string(the<BagManager>().getItemCount(cost.itemId));
    // Shows held against needed, as in 3/5, with the held part in another colour while something
    // is missing.
    at.text->set((cost.missing() ? "#ff5a46" : "#7df130") + held + "#7df130/" + std::to_string(cost.count));
}

void WashPanel::updateLevel() {
    const PlayerRecord* player = the<RoleManager>().getHumanData();
    std::int64_t exp = player ? player->getImmRefineExp() : 0;
    const WashLevelConfig& cfg = rowOrNone<WashLevelConfig>(washLevel());
    // At the highest level there is nothing to buy, so the button and the price vanish and the bar
    // moves to the middle.
    bool isMax = washLevel() >= washLevels();
    _levelBar->pos(isMax ? 0 : -70, BarY);
    _levelUp->visible(!isMax);
    // The table counts from 0 and the player from 1, so level 0 reads LV1.
    _level->text("LV" + std::to_string(washLevel() + 1));
    _exp->text(isMax ? L("wash_max_tips") : std::to_string(exp) + "/" + std::to_string(cfg.exp));
    // A needed amount of zero or less fills the bar instead of being divided by. Otherwise 25 of
    // 100 gives 25.
    _fill->percent(isMax || cfg.exp <= 0 ? 100 : 100 * float(double(exp) / cfg.exp));
    _minStar->text(L("wash_level_star", cfg.minStar));
    _levelPrice->visible(!isMax);
    _levelPrice->money(cfg.costGetExp.goldType, cfg.costGetExp.count);
}

void WashPanel::onClickLock(int row) {
    // erase tells how many it removed: 1 means the row was locked and is now free, 0 that it is to
    // be locked, unless two already are.
    if (!_locks.erase(row)) {
        if (int(_locks.size()) >= MostLocks) return the<TipsWordManager>().showWord("最多只能锁定2条");
        _locks.insert(row);
    }
    _rows->refresh();
    // The price of locking depends on how many rows are locked, so the costs are drawn again.
    updateCosts();
}

// Attributes that washing can bring to such a piece.
void WashPanel::showProperties() {
    const WashPosConfig* cfg = piece() ? require<WashPosConfig>().find(piece()->getPos()) : nullptr;
    if (!cfg) return;
    // A window still open from an earlier tap is replaced, not covered.
    if (_properties) _properties->remove();
    _properties = _root->add<Node>()->z(100);
    // Shared by the shield and the window, and goes through the member, so either way of closing
    // removes both.
    auto close = [this] { _properties->remove(); };
    NodeUtil::newShield(_properties.get(), {this, close}, 100);
    auto* window =
        _properties->add<Window>(Properties, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
    window->onClose({this, close});
    window->add<Label>(L("wash_show_title"), 22.f, COLOR_NEW_6)->pos(0, 60);
    std::string text;
    // The separator goes before each name but the first, as text is empty only then.
    for (int key : cfg->keys) text += (text.empty() ? "" : "、") + GameUtil::getAttrNameByKey(key);
    window->add<RichText>(text, 18.f, COLOR_NEW_5)->lineSpacing(8)->align(Align::Centre)->wrap(320)->pos(0, -10);
}

void WashPanel::showSuit() {
    auto& forge = the<ForgeManager>();
    the<ModuleManager>().openOrTell(EquipWashSuitTipsData{.level = forge.getWashSuitLevel(forge.getWashOwnStar())});
}

// ---- what it costs

int WashPanel::Cost::missing() const { return std::max(0, count - the<BagManager>().getItemCount(itemId)); }

// The higher material is taken as soon as the bag holds enough of it for one wash. washCost and
// wash both ask here, so the cost shown and the kind requested agree.
bool WashPanel::isHigh() const {
    return the<BagManager>().getItemCount(costs().higCost.itemId) >= costs().higCost.count;
}

WashPanel::Cost WashPanel::washCost() const {
    const ItemCount& cost = isHigh() ? costs().higCost : costs().ordCost;
    return {cost.itemId, int(cost.count)};
}

WashPanel::Cost WashPanel::lockCost() const {
    const auto& byRows = costs().lockCost;
    if (byRows.empty()) return {};
    // Without locks nothing is due, but a real item id is still returned, so that the cell has an
    // icon to show.
    if (_locks.empty()) return {byRows.front().itemId, 0};
    // One lock reads entry 0, two read entry 1. If the table has fewer entries than there are
    // locks, the last one applies.
    const ItemCount& cost = byRows[std::min(_locks.size(), byRows.size()) - 1];
    return {cost.itemId, int(cost.count)};
}

void WashPanel::setAutoBuy(bool to) {
    _autoBuy = to;
    auto& told = the<AlertShowManager>();
    // The notice comes with the first change of the box, whether ticked or cleared, and not again
    // during this login. It is marked as told before it is shown.
    if (told.isNoNeedShow(AutoBuyTold, AlertNoShowTips::NO_TIP_THIS_LOGIN)) return;
    told.setNoNeedShow(AutoBuyTold, AlertNoShowTips::NO_TIP_THIS_LOGIN, int(AlertMode::YES));
    AlertOptions notice = question(AutoBuyTold, L("wash_auto_buy_tips"), {});
    notice.mode = AlertMode::OK;
    the<AlertManager>().showAlert(std::move(notice));
}

void WashPanel::buy(const Cost& missing) {
    auto& shop = the<ShopManager>();
    const ShopConfig *forGold = shop.getShopDeailByItemId(1, missing.itemId),
                     *forBound = shop.getShopDeailByItemId(2, missing.itemId);
    // Neither shop sells the item, so the player is shown where else it comes from.
    if (!forGold && !forBound) return void(the<ModuleManager>().openOrTell(SourcePopData{.itemId = missing.itemId}));
    // The lock type is 0 if both shops sell it, 1 if only the one for gold does, and 2 if only the
    // one for bound gold does. The amount asked for is what is missing, not the whole cost: 3 held
    // of 5 asks for 2.
    the<ModuleManager>().openOrTell(ShopBuyAndSourceData{.mallId = forGold ? forGold->key : 0,
                                                         .bindMallId = forBound ? forBound->key : 0,
                                                         .lockType = !forGold    ? 2
                                                                     : !forBound ? 1
                                                                                 : 0,
                                                         .buyNum = missing.missing()});
}

// ---- washing: one question after another, and none that he has said not to be asked again

void WashPanel::onWash() {
    if (!piece() || !hasSettled()) return;
    // A piece with attributes has been washed before, so the warning about the first wash is
    // skipped.
    if (!piece()->getLevelAttrList().empty()) return checkMaterials();
    the<AlertManager>().showAlert(question("onFirstTipsClickHandler",
                                           "洗练后无法存进仙盟仓库！你是否确定要洗练当前仙器？",
                                           {this, [this](AlertMode answer) {
                                                if (answer == AlertMode::YES) checkMaterials();
                                            }}));
}

void WashPanel::checkMaterials() {
    // Asked again because this may run from a dialog's answer, and the piece may have changed
    // while it was open.
    if (!piece()) return the<TipsWordManager>().showKey("AdvancedProcessor_qingXuanZheZhuangBei");
    std::int64_t bound = 0, gold = 0;
    // The wash cost comes first. Without automatic buying the first shortage opens the shop and
    // ends the attempt; the player has to tap wash again.
    for (const Cost& cost : {washCost(), lockCost()}) {
        if (!cost.missing()) continue;
        if (!_autoBuy) return buy(cost);
        const ShopConfig *forBound = the<ShopManager>().getShopDeailByItemId(2, cost.itemId),
                         *forGold = the<ShopManager>().getShopDeailByItemId(1, cost.itemId);
        // Bound gold is preferred wherever that shop sells the item. Two missing at a bound price
        // of 10 add 20 to bound and nothing to gold.
        if (forBound) bound += forBound->buyPriceValue * cost.missing();
        else if (forGold) gold += forGold->buyPriceValue * cost.missing();
        else return buy(cost);
    }
    // Nothing has to be bought, so there is no payment to check.
    if (!bound && !gold) return checkRare();
    // With 20 bound and 30 gold to pay, 20 is the needed count and 30 the deal count. With gold
    // alone, 30 is the needed count and the deal count is 0.
    GameUtil::checkGoldEnough({.needGoldCount = bound ? bound : gold,
                               .useBind = bound > 0,
                               .dealCount = bound ? gold : 0,
                               .finishHandler = {this, [this](AlertMode answer) {
                                                     if (answer == AlertMode::YES) checkRare();
                                                 }}});
}

void WashPanel::checkRare() {
    if (!piece()) return;
    bool isRare = false;
    int row = 0;
    // ++row must stay on the left of the &&, where it runs for every attribute. Behind the quality
    // test it would skip the common ones, and the numbers would no longer match the locks. A
    // locked row doesn't count as being at risk.
    for (const ItemAttr& attr : the<ForgeManager>().getWashAttrList(piece()->getLevelAttrList()))
        isRare |= !_locks.contains(++row) && attr.quality >= RareStar;
    if (!isRare) return wash();
    AlertOptions asked = question(RareTold, "当前有稀有洗炼属性,是否确定洗炼？", {this, [this](AlertMode answer) {
                                                                                      if (answer == AlertMode::YES)
                                                                                          wash();
                                                                                  }});
    asked.noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN;
    the<AlertManager>().showAlert(std::move(asked));
}

void WashPanel::wash() {
    // The end of the chain. Locks, automatic buying and the kind of material are read now, not
    // when the player first tapped.
    request(CGImmortallRefineReq{.bagType = _bagType,
                                 .pos = _pos,
                                 .refineType = isHigh() ? 2 : 1,
                                 .buy = _autoBuy,
                                 .locks = {_locks.begin(), _locks.end()}});
}

// The buttons to wash and to keep what came of it take each other's place.
void WashPanel::onAnswer() {
    // Stamped before the refresh that swaps the buttons, so a tap meant for the old button finds
    // the pause already running.
    _answeredAt = the<Clock>().running();
    refreshPiece();
}
// After an answer at 100.0 a tap at 100.3 is ignored, and one at 100.5 counts.
bool WashPanel::hasSettled() const { return the<Clock>().running() - _answeredAt >= SettlesWithin; }

void WashPanel::onSave(bool keep) {
    // Both choices use the same request; keep false gives up the washed attributes and leaves the
    // settled ones.
    if (piece()) request(CGImmRefineAffirmReq{_bagType, _pos, keep});
}

void WashPanel::onBuyExp() {
    const WashLevelConfig::Purchase& price = rowOrNone<WashLevelConfig>(washLevel()).costGetExp;
    auto pay = [this](AlertMode answer) {
        if (answer == AlertMode::YES) request(CGBuyRefineExpReq{});
    };
    // Runs second: the question names the price, its yes leads here to the check of the purse, and
    // that check's yes leads to pay. The price is captured as a copy, so what was agreed to is
    // what gets checked.
    auto check = [this, price, pay](AlertMode answer) {
        if (answer == AlertMode::YES)
            GameUtil::checkGoldEnough({.needGoldCount = price.count,
                                       .useBind = price.goldType == RoleProp::bindGold,
                                       .finishHandler = {this, pay}});
    };
    the<AlertManager>().showAlert(
        question("wash_up_tips", L("wash_up_tips", price.count, GameUtil::getPropName(price.goldType), price.exp),
                 {this, check}));
}

// What waits would be lost, so he is asked.
void WashPanel::mayLeave(const LeaveWashEvent& asked) {
    // Nothing would be lost, so the asker may go on at once, without a dialog.
    if (!isPending()) return asked.callBack(AlertMode::YES);
    // A yes first drops the waiting result. The asker hears either answer, so a no reaches it too.
    // Its callback is copied, since the event itself may be gone by the time the player answers.
    the<AlertManager>().showAlert({.alertType = "check_left_state",
                                   .content = L("wash_left_wash_tips"),
                                   .finishHandler = {this, [this, goOn = asked.callBack](AlertMode answer) {
                                                         if (answer == AlertMode::YES) onSave(false);
                                                         goOn(answer);
                                                     }}});
}

} // namespace zk
