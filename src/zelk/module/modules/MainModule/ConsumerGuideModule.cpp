/*
 * Builds up to five kinds of advice panel inside one module: ways to get taels or rune essence, a
 * warning before spending without VIP, the VIP card for the boss home, and a first recharge card
 * in the corner. A request passes checkCanOpen, is kept in _data and picks its builder by number;
 * a later request adds its panel beside those on show. Buttons lead to other screens, to the
 * caller's finishHandler or into the VIP card purchase. The module closes itself with its last
 * panel, and before it leads elsewhere.
 */
#include "module/modules/MainModule/ConsumerGuideModule.h"

#include "core/Language.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "loaddata/Benefit.h"
#include "loaddata/FirstRecharge.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/NpcTips.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/LinkManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Recharge.h"
#include "protocol/Shop.h"
#include "state/activity/InvestManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/FirstRechargeManager.h"
#include "state/shop/VipManager.h"
#include "tables/Boss.h"

namespace zk {

ZK_MODULE(ConsumerGuideModule)
ZK_SPENDS(CGBuyVipCardReq, GCPlayerDataUpdata)

using namespace Palette;

namespace {

// The numbers run from 1 in the same order as the Builds table in initPanelByType, so a new kind
// has to be added in both places. 0 stands for no panel.
enum Type { Taels = 1, Vip, BossHome, FirstCharge, RuneEssence };
constexpr int RuneSource = 30056; // a link that always leads to rune essence
constexpr int BossHomeScene = 105054;
constexpr std::string_view RunePage = "RubblesGuideModule";

constexpr Size Ways{360, 454}, WaysList{280, 375}, Offer{340, 454};
constexpr Size Warning{336, 408}, Cards{404, 408}, CardRow{380, 110};
constexpr Size Half{357, 469}, FlipCard{300, 330};
constexpr Size Corner{270, 250};
// Two halves stand at -182 and 182. With frames 357 wide, they reach from 3.5 to 360.5 on either
// side, which leaves a gap of 7 in the middle.
constexpr float HalfX = 182, RowStep = 120;
constexpr Color Shade{0, 0, 0, 125};

// A figure that fits the player's career, lying across the corner card.
struct Figure {
    std::uint32_t movie;
    float rotation;
    Point offset;
};
constexpr Figure Figures[] = {{0x10310002, 42, {5, -10}}, {0x10320002, 96, {58, -147}}};

std::string priceOf(const VipCardConfig& card) { return std::to_string(card.cost.amount) + "元宝"; }

} // namespace

bool ConsumerGuideModule::checkCanOpen(const Data& loadData) {
    const auto& data = loadData.as<ConsumerGuideData>();
    // The VIP warning names the gold to be spent, so without a positive amount it has nothing to
    // say.
    return data.openType != 0 && (data.openType != Vip || data.needGoldCount > 0);
}

void ConsumerGuideModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    // The first opening takes the same way as a later one, so both are checked and built alike.
    reOpenUpdate(loadData);
}

void ConsumerGuideModule::reOpenUpdate(const Data& loadData) {
    if (!checkCanOpen(loadData)) return;
    // This replaces the request of any panel already on show; what a panel needs later than its
    // building must be copied into its handlers.
    _data = loadData.as<ConsumerGuideData>();
    initPanelByType(_data.openType);
}

void ConsumerGuideModule::doUnLoad(const Data& loadData) {
    // The field is emptied before the figure is disposed of, so no reference to a dead figure
    // stays behind. It is null unless the first recharge card was built.
    if (auto figure = std::exchange(_figure, nullptr)) figure->dispose();
    _panels.clear();
    _data = {};
    UIModule::doUnLoad(loadData);
}

void ConsumerGuideModule::initPanelByType(int type) {
    using Build = void (ConsumerGuideModule::*)(Node*);
    constexpr Build Builds[] = {&ConsumerGuideModule::initTaelPanel, &ConsumerGuideModule::initVipPanel,
                                &ConsumerGuideModule::initBossHomeVipPanel, &ConsumerGuideModule::initFirstChargeGuide,
                                &ConsumerGuideModule::initRubblesGuide};
    // Numbers outside 1 to 5 would read past Builds. A kind that is already on show closes the
    // whole module instead of getting a second panel.
    if (type < 1 || type > int(std::size(Builds)) || _panels.contains(type)) return closeSelf();
    Ref<Node> panel = _root->add<Node>();
    // The panel is entered before its builder runs, so that closeSpecific can find it by its type.
    _panels[type] = panel;
    if (type == Vip || type == RuneEssence) NodeUtil::newShield(panel.get());
    else if (type != FirstCharge) panel->add<ColorLayer>(Shade); // what lies behind can still be tapped
    (this->*Builds[type - 1])(panel.get());
}

void ConsumerGuideModule::closeSpecific(int type) {
    auto found = _panels.find(type);
    if (found == _panels.end()) return;
    // These two kinds can host a page of another module in one of their nodes, so the page is
    // hidden before that node goes.
    if (type == RuneEssence || type == Taels) _pages.hide();
    found->second->remove();
    // The iterator is dead after this, so the node must be removed from the tree first.
    _panels.erase(found);
    if (_panels.empty()) closeSelf();
}

Node* ConsumerGuideModule::addFrame(Node* panel, float x, Size size) {
    auto* frame = panel->add<Node>()->pos(x, 0);
    frame->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", size)->onTouch({this, [](const TouchEvent&) {}});
    return frame;
}

void ConsumerGuideModule::addClose(Node* panel, int type, Point place) {
    // The place is measured in the panel and not in the frame, so callers add the frame's own x:
    // for the tael offer 182 + 340 / 2 - 8 = 344.
    panel->add<Button>(UIUtil::CLOSE)->pos(place)->onTap({this, [this, type] { closeSpecific(type); }});
}

// ---- where to get more

void ConsumerGuideModule::createSourcePage(Node* panel, float x, const std::string& title,
                                           const std::vector<int>& source) {
    Node* frame = addFrame(panel, x, Ways);
    frame->add<Label>(title, 18, COLOR_Q_9)->wrap(320)->align(Align::Centre)->anchor(.5f, .5f)->pos(0, 194);
    auto* list = frame->add<ListView>(WaysList)->anchor(.5f, .5f)->pos(0, -26);
    UIUtil::setPathwayToListView(list, source, {this, [this](int linkId) {
                                                    // Following a way closes every panel, not just the
                                                    // one with the list.
                                                    closeSelf();
                                                    the<LinkManager>().gotoLink(linkId);
                                                }});
}

void ConsumerGuideModule::initTaelPanel(Node* panel) {
    // Without an item record the panel still opens, with a fixed name and an empty list of ways.
    const ItemConfig* coin = the<BagManager>().getCfg(BagManager::getCoinToItemId(RoleProp::tael));
    std::string name = coin ? coin->name : "铜钱";
    // If the player asked for the ways himself, the title just names the coin; otherwise it first
    // says that he is short of it.
    createSourcePage(panel, -HalfX, (_data.isAsked ? name : "您的" + name + "不足，") + "可以通过以下途径获得",
                     coin ? coin->source : std::vector<int>());
    // The right half has three cases: nothing recharged yet offers the first recharge, recharged
    // but not invested offers the investment, and when both are done the blessing page takes the
    // place of the offer.
    bool isNew = the<FirstRechargeManager>().getTopUpGold() == 0;
    if (!isNew && the<InvestManager>().isInvest()) { // he has taken up all that is offered
        _pages.show("BlessingPanel", panel->add<Node>()->pos(HalfX, 0), BenefitData{.miniPanel = true});
        return addClose(panel, Taels, {HalfX + Offer.width / 2 - 8, 214});
    }
    Node* offer = addFrame(panel, HalfX, Offer);
    offer->add<Sprite>(isNew ? "image/yindaoxingtanchuang_di5.png" : "image/yindaoxingtanchuang_di16.png")
        ->size(300, 320)
        ->pos(0, 12);
    offer->add<Label>("高玩秘籍", 24)->outline(COLOR_Q_T_O)->pos(0, 198);
    offer->add<Sprite>("icon/item/icon_yuanbao.png")->scale(1.6f)->pos(0, 50);
    offer->add<Label>(L(isNew ? "consumer_first" : "consumer_invest"), 20, COLOR_NEW_12)
        ->wrap(260)
        ->align(Align::Centre)
        ->anchor(.5f, .5f)
        ->pos(0, -52);
    // isNew is copied into the handler, so the button keeps to the offer that was drawn even if
    // the player's state changes meanwhile.
    offer->add<Button>(UIUtil::YELLOW_FLOWER, isNew ? "我要首充" : "我要投资")
        ->size(150, 53)
        ->pos(80, -186)
        ->onTap({this, [this, isNew] { isNew ? openTopUpPage(1) : openVip(4, 2); }});
    offer->add<Button>(UIUtil::BLUE, "元宝购买")
        ->size(150, 53)
        ->pos(-80, -186)
        ->onTap({this, [this] {
                     closeSelf();
                     the<ModuleManager>().open(BuyPopData{.goodsCount = CGAddTaelReq::Taels});
                 }});
    addClose(panel, Taels, {HalfX + Offer.width / 2 - 8, 214});
}

// Beside the ways stands the page that sells it.
void ConsumerGuideModule::initRubblesGuide(Node* panel) {
    const ItemConfig* coin = the<BagManager>().getCfg(BagManager::getCoinToItemId(RoleProp::rubbleEssence));
    // An item without a record or without ways falls back on RuneSource, so the list always has an
    // entry. If the selling page doesn't exist, the list moves to the middle.
    bool hasWays = coin && !coin->source.empty(), sells = PageEntry::has(RunePage);
    createSourcePage(panel, sells ? -HalfX : 0, "您的符石精华不足，可以通过以下途径获得",
                     hasWays ? coin->source : std::vector{RuneSource});
    if (sells) _pages.show(RunePage, panel->add<Node>()->pos(HalfX, 0));
    // The close button follows the rightmost frame: 182 + 180 - 8 = 354 with the page, 172 without
    // it.
    addClose(panel, RuneEssence, {(sells ? HalfX : 0) + Ways.width / 2 - 8, 214});
}

// ---- gold is spent without VIP

void ConsumerGuideModule::initVipPanel(Node* panel) {
    // The warning reaches from -378 to -42 and the cards from -26 to 378, so the pair is centred
    // although the widths differ.
    Node* warning = addFrame(panel, -210, Warning);
    std::string text = format("您还不是VIP，本次消费%d元宝将不会增加VIP经验，确定继续吗？", _data.needGoldCount);
    warning->add<NpcTips>(text, NpcTipsOptions{.scale = .5f, .lableSize = 36})->pos(-52, 60);
    // The handler is copied, because _data is overwritten by the next request and emptied on
    // unloading.
    warning->add<Button>(UIUtil::YELLOW_FLOWER, "确定消费")
        ->size(140, 53)
        ->pos(82, -150)
        ->onTap({this, [goOn = _data.finishHandler] { goOn(); }});
    warning->add<Button>(UIUtil::BLUE, "更多特权")->size(140, 53)->pos(-82, -150)->onTap({this, [this] {
                                                                                              openVip(2);
                                                                                          }});

    Node* offers = addFrame(panel, 176, Cards);
    constexpr std::string_view Backs[] = {"image/yindaoxingtanchuang_di4.png", "image/yindaoxingtanchuang_di3.png",
                                          "image/yindaoxingtanchuang_di2.png"};
    int place = 0;
    for (const VipCardConfig* card : the<VipManager>().getVipCardCfg()) {
        if (place == int(std::size(Backs))) break;
        // The first three cards get y -120, 0 and 120, so the first one has the smallest y. There
        // is one background for each, and further cards are left out.
        auto* row = offers->add<Sprite>(Backs[place])->size(CardRow)->pos(0, RowStep * float(place - 1));
        row->add<ItemCell>(card->itemId, ItemCellParam{.bind = 1})->setShowQualityEffect(true)->pos(16, 16);
        row->add<Label>(priceOf(*card), 22, COLOR_NEW_10)->outline(COLOR_Q_T_O)->anchor(0, .5f)->pos(108, 55);
        // The capture's ++place also moves the loop on, so it must stay the last use of place in
        // the round. It gives card types from 1: the card at index 0 is bought as type 1.
        row->add<Button>(UIUtil::BLUE, "立即开通")
            ->size(130, 50)
            ->pos(302, 55)
            ->onTap({this, [this, card, type = ++place] { vipBuyFunc(type, card->cost.amount, card->toVip); }});
    }
    addClose(panel, Vip, {176 + Cards.width / 2 - 8, Cards.height / 2 - 10});
}

// The purchase goes through three steps: the gold check calls confirm, confirm puts up the alert,
// and its YES calls buy, which sends the request. Any other answer ends the chain. The steps hold
// copies of their values, since this method may have returned before the player answers.
void ConsumerGuideModule::vipBuyFunc(int cardType, std::int64_t cost, int toVip) {
    auto buy = [this, cardType](AlertMode answer) {
        if (answer != AlertMode::YES) return;
        request(CGBuyVipCardReq{cardType});
        // The module closes as soon as the request is sent, without waiting for the server's
        // answer.
        closeSelf();
    };
    auto confirm = [this, cost, toVip, buy](AlertMode answer) {
        if (answer == AlertMode::YES)
            the<AlertManager>().showAlert({.alertType = "vip_card_confirm",
                                           .content = L("vip_card_confirm_desc", cost, toVip),
                                           .finishHandler = {this, buy},
                                           .clickMaskHandler = {this, [] {}}});
    };
    // The check is told not to offer the VIP guide, as the player is already buying a VIP card.
    GameUtil::checkGoldEnough({.needGoldCount = cost, .dontShowBuyVipGuide = true, .finishHandler = {this, confirm}});
}

// ---- the VIP level is too low for a place

void ConsumerGuideModule::initBossHomeVipPanel(Node* panel) {
    auto cards = the<VipManager>().getVipCardCfg();
    // The offer is the third card; with fewer cards the panel shows just the text.
    const VipCardConfig* card = cards.size() >= 3 ? cards[2] : nullptr;
    int toVip = card ? card->toVip : 0;
    const BossNewSceneConfig* home = require<BossNewSceneConfig>().find(BossHomeScene);
    Node* left = addFrame(panel, -HalfX, Half);
    // The level comes from the scene's record; without one it is the level that the third card
    // gives, or 0 if that is lacking too.
    left->add<NpcTips>(format("#4E6070达到#EB3505VIP%s#4E6070才可进入BOSS之家", home ? home->minVipLevel : toVip),
                       NpcTipsOptions{.scale = .5f, .lableSize = 36})
        ->pos(-52, 90);
    left->add<Label>("BOSS之家专属BOSS,极品金装\n掉不停", 20, COLOR_NEW_12)->align(Align::Centre)->pos(0, -110);

    Node* right = addFrame(panel, HalfX, Half);
    // The close button is added before the early return, so that the panel can be closed even when
    // there is no card to sell.
    addClose(panel, BossHome, {HalfX + Half.width / 2 - 8, Half.height / 2 - 10});
    if (!card) return;
    auto* turning = right->add<Sprite9>("image/vip_zhanshidi2.png", FlipCard)->pos(0, 52);
    turning->onTap({this, [this, turning] { flip(turning); }});
    addCardSides(turning);
    right->add<Label>(priceOf(*card), 22, COLOR_NEW_10)->pos(0, -138);
    // Type 3 is the card at index 2, counted from 1 as in the VIP panel.
    right->add<Button>(UIUtil::YELLOW_FLOWER, "直升VIP" + std::to_string(toVip))
        ->size(170, 58)
        ->pos(0, -192)
        ->onTap({this, [this, card] { vipBuyFunc(3, card->cost.amount, card->toVip); }});
}

void ConsumerGuideModule::addCardSides(Node* turning) {
    // The third card is read without a check, so this may be called only after its presence has
    // been tested, as initBossHomeVipPanel does.
    const VipCardConfig& card = *the<VipManager>().getVipCardCfg()[2];
    // Places on the card count from its edge, not from its centre, so the middle is 300 / 2 = 150.
    // The item cell is drawn at 1.3 of its size, hence half its width is WIDTH * .65.
    float middle = FlipCard.width / 2;
    // flip finds both sides by the names "front" and "back", so these must agree with it.
    auto* front = turning->add<Node>()->name("front");
    front->add<ItemCell>(card.itemId, ItemCellParam{.bind = 1})
        ->setShowQualityEffect(true)
        ->scale(1.3f)
        ->pos(middle - ItemCell::WIDTH * .65f, 150);
    front->add<RichText>("#475767点击查看更多特权", 18)->anchor(.5f, .5f)->pos(middle, 70);
    auto* back = turning->add<Node>()->name("back")->visible(false);
    back->add<Label>("详细特权", 22, COLOR_NEW_6)->pos(middle, 300);
    back->add<Label>(format("直升VIP%s，尊享多项特权", card.toVip), 18, COLOR_NEW_5)->pos(middle, 266);
    if (!card.vipTitleImg.empty()) back->add<Sprite>(card.vipTitleImg)->scale(.8f)->pos(middle, 222);
    back->add<RichText>(card.vipDescText, 16)->wrap(250)->anchor(.5f, 1)->pos(middle, 194);
    back->add<RichText>(card.ruleDesc, 16, COLOR_NEW_5)->wrap(250)->anchor(.5f, 0)->pos(middle, 64);
    back->add<RichText>("#44403d点击返回", 16)->anchor(.5f, .5f)->pos(middle, 36);
}

// Edge-on it changes its side.
void ConsumerGuideModule::flip(Node* turning) {
    // A card that is still turning ignores taps. The turn starts at 1 and not at 0, so this test
    // holds from its first step, and it ends at 0, which makes the card ready again.
    if (turning->turn() != 0) return;
    auto turnTo = [turning](float degrees) { turning->turn(degrees); };
    auto swapSides = [turning] {
        bool toBack = turning->child("front")->visible();
        turning->child("front")->visible(!toBack);
        turning->child("back")->visible(toBack);
        // The cast relies on the caller passing a Sprite9, as initBossHomeVipPanel does.
        static_cast<Sprite9*>(turning)->picture(toBack ? "image/vip_di3.png" : "image/vip_zhanshidi2.png");
    };
    // The card turns out to 90, where it can't be seen, swaps its sides and turns back to 0
    // instead of going on to 180, which would show the back mirrored.
    turning->run(sequence(
        {change(.1f, 1, 90, {turning, turnTo}), call({turning, swapSides}), change(.3f, 90, 0, {turning, turnTo})}));
}

// ---- nothing was ever recharged

void ConsumerGuideModule::initFirstChargeGuide(Node* panel) {
    Size screen = the<Scene>().size();
    Node* card = addFrame(panel, screen.width / 2 - 170, Corner);
    // addFrame sets only x, so the card is placed again to give it its height. At 170 from the
    // right edge and half of 270 wide, it keeps 35 free there, and 190 - 125 = 65 at the top.
    card->pos(screen.width / 2 - 170, screen.height / 2 - 190);
    card->add<Sprite>("word/chongzhi_guanggaozimu.png")->scale(.8f)->pos(0, 92);
    int career = the<RoleManager>().getHumanData() ? the<RoleManager>().getHumanData()->getCareer() : 1;
    // The comparison serves as the index: career 2 takes the second figure, any other the first.
    const Figure& figure = Figures[career == 2];
    // The offset is given at full size and shrunk with the figure: for career 2, x is -23 + 58 *
    // .45 = 3.1 and y is -46 - 147 * .45 = -112.15.
    auto* spot = card->add<Node>()->scale(.45f)->rotation(figure.rotation)->pos(Point{-23, -46} + figure.offset * .45f);
    _figure = ZelkUtil::playMovie({.movieName = figure.movie, .parent = spot, .direction = 2, .loopTime = -1});
    card->add<Button>(UIUtil::YELLOW_FLOWER, "充点小钱")->size(150, 53)->pos(0, -86)->onTap({this, [this] {
                                                                                                 openTopUpPage(2);
                                                                                             }});
    card->add<Button>("#common2plist/cm_but_xiaoguanbi_normal.png")
        ->pos(Corner.width / 2 - 8, Corner.height / 2 - 8)
        ->onTap({this, &ConsumerGuideModule::closeSelf});
}

// ---- on to other screens

void ConsumerGuideModule::openTopUpPage(int page) {
    closeSelf();
    the<ModuleManager>().openOrTell(FirstRechargeData{.openPage = page});
}

void ConsumerGuideModule::openVip(int page, int subIndex) {
    closeSelf();
    the<ModuleManager>().openOrTell(VipData{.openPage = page, .openSubIndex = subIndex});
}

} // namespace zk
