/*
 * Runs a series of copies as a row of cards, with the details of the chosen one below and buttons
 * to fight, sweep and buy entries. CopyMoneyPage supplies its own table through getCopyCfg, and
 * both tables are turned into the same card rows. resetCopyInfo() joins these with configuration
 * and progress and derives the limits that the other methods read: the last open card, the last
 * passed one and the entries left. Positions count from one, and resetCopyInfo() must run before
 * anything is shown or chosen.
 */
#include "module/modules/CopyModule/page/CopyPetPage.h"

#include "base/Format.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/ActivityManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/VipManager.h"

namespace zk {

ZK_PAGE(CopyPetPage)
ZK_PAGE(CopyMoneyPage)

namespace {

constexpr int SweepLevel = 300, Stars = 3, Seen = 3;
constexpr Size Board{1060, 496}, CardSize{320, 300}, CardPicture{296, 210}, ButtonSize{170, 58};
constexpr float StarStep = 40, ScrollTime = .2f, RewardStep = 90;
constexpr Point ListAt{0, 92}, InfoAt{-496, -84}, RewardsAt{480, -110}, SweepAt{230, -204}, StartAt{415, -204};

} // namespace

CopyPetPage::CopyPetPage(Node* container) : BasePage(container) {}

void CopyPetPage::registerAll(bool isRegister) {
    registerCmd(&CopyPetPage::onCopyData, isRegister);
    registerCmd(&CopyPetPage::onPlayerData, isRegister);
}

std::vector<CopyCardConfig> CopyPetPage::getCopyCfg() const {
    std::vector<CopyCardConfig> rows;
    // Copied into the common card type, so that the code below does not need to know which table a
    // row came from.
    for (const CopyPetConfig* row : the<CopyManager>().getPetCfg()) rows.push_back(*row);
    return rows;
}
std::vector<CopyCardConfig> CopyMoneyPage::getCopyCfg() const {
    std::vector<CopyCardConfig> rows;
    for (const CopyGoldConfig* row : the<CopyManager>().getGoldCfg()) rows.push_back(*row);
    return rows;
}

void CopyPetPage::load(const Data& loadData) {
    if (isLoaded()) return;
    BasePage::load(loadData);
    if (_root->children().empty()) addControls();
    resetCopyInfo();
    // Starts at the last open card, hence after resetCopyInfo(). With none open it is still 1,
    // because selected() subtracts one to get its index.
    _selectPos = std::max(_upperLimit, 1);
    showEntries();
    showSelected();
    // Three cards are in view, so starting one earlier puts the chosen one in the middle: position
    // 5 starts at 4.
    _list->reload(std::max(1, _selectPos - 1));
}

void CopyPetPage::addControls() {
    _root->add<Sprite9>("image/fubendating_bg.png", Board);
    _list = _root->add<ListView>(Size{CardSize.width * Seen, CardSize.height}, CardSize.width, ListView::Horizontal)
                ->anchor(.5f, .5f)
                ->pos(ListAt);
    _list->rows({this, [this] { return int(_cards.size()); }}, {this, &CopyPetPage::fillCard});
    for (int way : {-1, 1}) {
        auto* arrow = _root->add<Button>("#common2plist/tongyong_jiantou.png")->pos(float(way) * 504, ListAt.y);
        arrow->scaleX(float(-way));
        arrow->onTap({this, [this, way] { onArrow(way); }});
    }
    _root->add<Label>("副本信息", 20.f, Palette::COLOR_Q_9)->anchor(0, .5f)->pos(InfoAt);
    _entries = _root->add<Label>("", 18.f, Palette::COLOR_NEW_12)->anchor(0, .5f)->pos(InfoAt + Point{0, -32});
    _root->add<Button>("#common2plist/cm_but_jiahao_normal.png")
        ->name("more")
        ->size(34, 34)
        ->pos(InfoAt + Point{190, -32})
        ->onTap({this, &CopyPetPage::openVipBuyTime});
    _level = _root->add<Label>("", 18.f, Palette::COLOR_NEW_12)->anchor(0, .5f)->pos(InfoAt + Point{240, -32});
    _desc = _root->add<RichText>("", 18.f, Palette::COLOR_NEW_12)->wrap(535)->anchor(0, 1)->pos(InfoAt + Point{0, -54});
    _rewards = _root->add<Node>()->pos(RewardsAt);
    if (the<FuncManager>().checkFuncOpenLevel(getSweepFuncId()))
        _root->add<Button>(UIUtil::BLUE, "扫荡副本")
            ->size(ButtonSize)
            ->pos(SweepAt)
            ->onTap({this, &CopyPetPage::onAccomplishClick});
    _root->add<Button>(UIUtil::YELLOW_FLOWER, "开始挑战")
        ->size(ButtonSize)
        ->pos(StartAt)
        ->onTap({this, &CopyPetPage::onEnterCopyClicked});
}

// ---- what there is

// The first copy tells how many entries the series has.
void CopyPetPage::resetCopyInfo() {
    auto& copies = the<CopyManager>();
    _cards.clear();
    // Cleared up front, since an empty series returns early and must not keep old numbers.
    _upperLimit = _curPos = _free = _left = 0;
    for (const CopyCardConfig& row : getCopyCfg()) {
        Card card{row, copies.getCopyCfg(row.copyId), copies.getCopyItem(row.copyId)};
        // Rows without a copy configuration get no card and no position, so the other methods use
        // card.cfg without asking.
        if (!card.cfg) continue;
        _cards.push_back(card);
        int pos = int(_cards.size());
        // The last card whose level is met sets the limit: with levels 50, 80 and 120, a player at
        // 90 gets 2. Every position up to the limit counts as open, so the rows have to come in
        // order of rising level.
        if (card.cfg->level <= the<RoleManager>().getLevel()) _upperLimit = pos;
        if (card.progress && card.progress->state == CopyDef::StatePassed) _curPos = pos;
    }
    if (_cards.empty()) return;
    const Card& first = _cards.front();
    _free = first.cfg->times;
    // Bought entries are added and runs taken off: 2 free, 1 bought and 2 runs leave 1. Without
    // progress the free ones are what is left.
    _left = _free + (first.progress ? first.progress->buyTimes - first.progress->times : 0);
}

// Purchases raise only the first number, so 2 free and 1 bought show as 3/2 before the first run.
// The first number does not go below 0.
void CopyPetPage::showEntries() { _entries->text(format("刷本次数：%s/%s", std::max(0, _left), _free)); }

// The player's choice stays.
void CopyPetPage::onCopyData(const GCUpdateCopyDataNotify&) {
    resetCopyInfo();
    showEntries();
    _list->refresh();
}

void CopyPetPage::onPlayerData(const GCPlayerDataUpdata& changes) {
    // The offer is put together again from the current VIP level and progress.
    if (CopyHall::endsSale(changes)) openVipBuyTime();
}

const CopyPetPage::Card* CopyPetPage::selected() const {
    // Null when the position lies past the cards, as in an empty series. The pointer leads into
    // _cards and is dead after the next resetCopyInfo(), so do not keep it.
    return _selectPos <= int(_cards.size()) ? &_cards[std::size_t(_selectPos) - 1] : nullptr;
}

// ---- the cards

void CopyPetPage::fillCard(ListRow& row) {
    int pos = row.index();
    const Card& card = _cards[std::size_t(pos) - 1];
    Point middle{CardSize.width / 2, CardSize.height / 2 + 8};
    // The children are made once and found again by name. What depends on the position is set
    // below on each fill, because a row can come back for another card.
    if (row.isNew()) {
        auto* picture = row.add<Button>("image/fuben_changjing.png")->size(CardPicture)->pos(middle)->name("picture");
        picture->swallow(false);
        row.add<Label>("", 20.f, Palette::COLOR_NEW_12)
            ->outline({20, 30, 38, 255})
            ->pos(middle + Point{0, 122})
            ->name("state");
        row.add<Label>("", 24.f, Palette::COLOR_NEW_12)
            ->outline({20, 30, 38, 255}, 2)
            ->pos(middle + Point{0, -78})
            ->name("title");
        row.add<Node>()->pos(middle + Point{0, -126})->name("stars");
        // Lets the opacity set below reach the picture and the labels too.
        row.cascadeOpacity(true);
    }
    bool isOpen = pos <= _upperLimit;
    auto* picture = row.child<Button>("picture");
    if (!card.row.bg.empty()) picture->images({card.row.bg});
    // The tap is bound anew with each fill, as it carries the position of the card now in the row.
    picture->size(CardPicture)->grey(!isOpen)->onTap({this, [this, pos] { select(pos); }});
    row.child<Label>("state")->text(isOpen ? "已开启" : format("%s级开启", card.cfg->level));
    row.child<Label>("title")->text(card.cfg->name);
    row.opacity(pos == _selectPos ? 255 : 150);
    Node* stars = row.child("stars");
    stars->removeChildren();
    // Stars show only up to the last passed card, and no more than three.
    int count = pos <= _curPos && card.progress ? std::min(Stars, card.progress->star) : 0;
    for (int i = 0; i < count; ++i)
        stars->add<Sprite>("image/fubendating_xingxing.png")
            ->size(36, 36)
            ->pos((float(i) - float(count - 1) / 2) * StarStep, 0);
}

void CopyPetPage::select(int pos) {
    // Cards that are still locked cannot be chosen, so the choice stays as it was.
    if (pos > _upperLimit) return;
    _selectPos = pos;
    // The refresh dims the old card and lights the new one; then the list moves so that the new
    // one stands in the middle where there is room.
    _list->refresh()->toRow(std::max(1, pos - 1), ScrollTime);
    showSelected();
}

void CopyPetPage::onArrow(int way) {
    // The arrows move the view by one card within its range and leave the choice alone.
    float most = _list->range().x, to = _list->scroll().x + float(way) * CardSize.width;
    _list->scrollTo({std::clamp(to, 0.f, most), 0}, ScrollTime);
}

void CopyPetPage::showSelected() {
    _rewards->removeChildren();
    const Card* card = selected();
    if (!card) return;
    _level->text(format("等级限制：%s级以上", card->cfg->level));
    _desc->set(card->cfg->copyTxt);
    // Rewards run from right to left, each 90 further on. After the loop x is the next free place,
    // which is where the mark for double rewards goes.
    float x = -ItemCell::WIDTH;
    for (const Reward& drop : card->row.dropItems) {
        _rewards->add<ItemCell>(drop)->setShowQualityEffect(true)->pos(x, -ItemCell::WIDTH / 2);
        x -= RewardStep;
    }
    if (the<ActivityManager>().getDoubleCopyList().contains(card->row.copyId))
        _rewards->add<Sprite>("word/fuben_shuangbei.png")->pos(x + ItemCell::WIDTH / 2, 0);
}

// ---- entering

void CopyPetPage::openVipBuyTime() {
    const Card* card = selected();
    if (!card) return;
    // A VIP level without an entry may buy nothing, so its limit is 0.
    auto most = card->cfg->vipBuyCount.find(the<VipManager>().getVipLevel());
    int limit = most == card->cfg->vipBuyCount.end() ? 0 : most->second,
        bought = card->progress ? card->progress->buyTimes : 0;
    CopyBuyTimeForVipData sale{.copyId = card->row.copyId,
                               .cost = card->cfg->buyMoney,
                               .vipBuyCount = card->cfg->vipBuyCount,
                               .curLeftBuyTime = limit - bought};
    // With nothing left to buy, say 3 bought of 3, the buy button gets a function that gives the
    // reason and closes the offer.
    if (limit <= bought)
        sale.buyFunc = {this, [] {
                            the<TipsWordManager>().showKey("copypet_vip_buytime_buy_count_not_enough");
                            the<ModuleManager>().close(CopyBuyTimeForVipData::key);
                        }};
    the<ModuleManager>().openOrTell(std::move(sale));
}

void CopyPetPage::onAccomplishClick() {
    auto& tips = the<TipsWordManager>();
    // Only a passed card can be swept. This check also keeps selected() below from being null,
    // since _curPos never exceeds the number of cards.
    if (_selectPos > _curPos) tips.showKey("copypet_did_not_pass_cur");
    else if (the<RoleManager>().getLevel() < SweepLevel) tips.showKey("copypet_sweep_limit", SweepLevel);
    else if (_left <= 0) tips.showKey("copypet_sweep_lefttime_use_out");
    else
        CopyHall::askForScrolls(selected()->row.copyId, L(sweepTitle()),
                                {this, [this, copy = selected()->row.copyId] { request(CGAccomplishCopyReq{copy}); }});
}

void CopyPetPage::onEnterCopyClicked() {
    if (_left <= 0) return the<TipsWordManager>().showKey("copypet_sweep_lefttime_use_out");
    const Card* card = selected();
    // The fight enters the first scene of the copy and not the copy's own id. With an empty scene
    // list nothing is sent.
    if (card && !card->cfg->sceneList.empty()) CopyHall::enter({.worldId = card->cfg->sceneList.front(), .line = 1});
}

} // namespace zk
