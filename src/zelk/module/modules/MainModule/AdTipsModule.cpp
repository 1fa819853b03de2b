/*
 * Shows the advert that the load data names, either as a card sliding in from the right or as a
 * large centred frame, with a button leading to the offer. A table holds what the adverts say,
 * where they lead and whether they are open; showAd() checks the type against it once, and the
 * later lookups rely on that. The code at the end picks an advert by the player's level and what
 * he lacks, queues it, and has it checked again when its turn comes.
 */
#include "module/modules/MainModule/AdTipsModule.h"

#include "core/InGame.h"
#include "core/Language.h"
#include "device/GameLauncher.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "loaddata/FestivalActivity.h"
#include "loaddata/FirstRecharge.h"
#include "loaddata/Preferential.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/SideNotice.h"
#include "module/manager/ByItself.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "state/player/FuncManager.h"
#include "state/player/Once.h"
#include "state/player/RoleManager.h"
#include "state/shop/CostRebateManager.h"
#include "state/shop/FirstRechargeManager.h"
#include "state/shop/VipManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(AdTips)

namespace {

constexpr int Investment = 355, InvestPlan = 15, VipCards = 160; // a function, and pages of the activities
constexpr std::string_view FirstRecord = "showFirstRecordPlanAd", Marriage = "showVipMarryTips",
                           FlyShoes = "showVipFlyShoesTips", FirstGift = "showFirstGiftAd", VipCard = "showVipCardAd",
                           TitlePlan = "showTitlePlanAd";

// What an advert says, and where it leads: nowhere while the offer is closed, which its text tells then.
struct Advert {
    std::string_view type, button;
    void (*go)();
    std::string_view picture{}; // of a card, or the caption of a large one
    bool (*isOpen)() = [] { return true; };
    std::string_view closedTip{};
};
template <class LoadData> void openWith(LoadData data) { the<ModuleManager>().openOrTell(std::move(data)); }
// The VipCard entry has no picture because addRebates() draws items instead. The picture for
// FirstGift is used when its movie isn't there.
const Advert Adverts[] = {
    {FirstGift, "AdTips_chongzhi", [] { openWith(FirstRechargeData{}); }, "image/xinshouyindao_fabao.png"},
    {VipCard, "vip_card_ji_huo", [] { openWith(FestivalActivityData{.openPage = VipCards}); }},
    {"showInvestPlanAd", "AdTips_touzi", [] { openWith(PreferentialData{.openPage = InvestPlan}); },
     "icon/item/icon_yuanbao.png", [] { return the<FuncManager>().getFuncState(Investment); },
     "AdTips_Invest_noActive"},
    {TitlePlan, "AdTips_goumai", [] { openWith(CostRebateData{}); }, "image/xinshouyindao_fabao.png",
     [] { return the<CostRebateManager>().isCostRebateOpen(); }, "AdTips_Title_noActive"},
    {"showClothPlanAd", "AdTips_lingqu", [] { the<ModuleManager>().openOrTell("FreeBuyOpen"); },
     "image/xinshouyindao_chibang.png", [] { return the<ModuleManager>().exists("FreeBuyOpen"); },
     "AdTips_Cloths_noActive"},
    {FirstRecord, "quick_buy_recharge", [] { openWith(VipData{.openPage = 1}); }, "word/chongzhi_guanggaozimu.png"},
    {Marriage, "quick_buy_recharge", [] { openWith(VipData{.openPage = 1}); }, "word/chongzhi_guanggaozimu3.png"},
    {FlyShoes, "quick_buy_recharge", [] { openWith(VipData{.openPage = 1}); }, "word/chongzhi_guanggaozimu2.png"},
};
// Returns null for a type that isn't in the table.
const Advert* find(std::string_view type) {
    auto found = std::ranges::find(Adverts, type, &Advert::type);
    return found == std::end(Adverts) ? nullptr : found;
}
bool isCentred(std::string_view type) { return type == FirstRecord || type == Marriage || type == FlyShoes; }

constexpr Size Card{280, 290}, Rebates{256, 196};
constexpr float Beyond = 200, SlideTime = .5f, ShownFor = 20;
constexpr ItemId FirstCard = 550502663, SecondCard = 550502666;
constexpr std::uint32_t GiftMovie = 0x50E10002;

constexpr Size RecordFrame{729, 375}, VipFrame{720, 380};
constexpr float FigureX = 210, FigureY = -92, BobTime = .7f, SlowBobTime = .8f;

} // namespace

bool AdTips::checkCanOpen(const Data&) { return !GameLauncher::IS_AUDIT_VERSION; }

void AdTips::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _data = loadData.as<AdTipsData>();
    showAd();
}

void AdTips::doUnLoad(const Data& loadData) {
    // The list is emptied before its movies are disposed, so a movie can't be reached through the
    // field once it is gone.
    for (auto& effect : std::exchange(_effects, {})) effect->dispose();
    UIModule::doUnLoad(loadData);
}

void AdTips::showAd() {
    // An unknown type draws nothing. Past this line find() can't return null for the current type,
    // and the code below dereferences it unchecked.
    if (!find(_data.type)) return;
    if (isCentred(_data.type)) return showCentred();
    Node* card = addCard();
    _data.type == VipCard ? addRebates(card) : addGift(card);
}

void AdTips::onGoto() {
    const Advert& advert = *find(_data.type);
    // Read before go(), so that new load data arriving meanwhile can't change whether this advert
    // closes. The FirstRecord frame stays open behind what its button opens; the others close even
    // if the offer was closed and just a tip was shown.
    bool stays = _data.type == FirstRecord;
    if (advert.isOpen()) advert.go();
    else the<TipsWordManager>().showKey(advert.closedTip);
    if (!stays) onClose();
}

void AdTips::onClose() {
    // FirstRecord is also the type that showCentred() opens through addUIShowEffect(); the others
    // leave by closeSelf().
    if (_data.type == FirstRecord) UIModule::onClose();
    else closeSelf();
}

// A time of 0 or less sets no limit, and the advert then stays until it is closed in another way.
void AdTips::goLater(SeenFor* shown) {
    if (_data.time > 0) shown->lasts(_data.time, {this, &AdTips::onClose});
}

void AdTips::addGoto(Node* at, Point place) {
    at->add<Button>(isCentred(_data.type) ? UIUtil::YELLOW_FLOWER : UIUtil::GREEN, L(find(_data.type)->button))
        ->size(150, 53)
        ->pos(place)
        ->onTap({this, &AdTips::onGoto});
}

// ---- cards

Node* AdTips::addCard() {
    float right = the<Scene>().size().width / 2;
    auto* card = _root->add<Window>(Card, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
    Point rest = SideNotice::place(Card) + Point{_data.x, 0};
    // It starts at the height of its resting place, so it slides in level. In a scene 1000 wide it
    // starts at x 700, and being 280 wide it has its left edge at 560, still outside the right
    // edge at 500.
    card->pos(right + Beyond, rest.y)->run(moveTo(SlideTime, rest)->ease("out"));
    card->add<Button>("#common2plist/cm_but_xiaoguanbi_normal.png")
        ->pos(Card.width / 2 - 8, Card.height / 2 - 8)
        ->onTap({this, &AdTips::onClose});
    goLater(card->add<SideNotice>());
    addGoto(card, {0, -104});
    return card;
}

void AdTips::addGift(Node* card) {
    // The text keys are built from the type, so a new type for a card needs an entry "AdTips_"
    // plus the type, and a second one ending in "_2".
    card->add<Label>(L("AdTips_" + _data.type), 24, Palette::COLOR_NEW_6)->pos(0, 112);
    card->add<Sprite>("image/xinshouyindao_faguangdi.png")->scale(.7f)->pos(0, 24);
    // The movie is played if its files are present, and otherwise the table's picture takes its
    // place. It loops without end, so it is kept in _effects for doUnLoad() to dispose of. The
    // negative scaleX mirrors it.
    if (_data.type == FirstGift && ZelkUtil::isAnimationExist("animation/50E10002/50E10002"))
        _effects.push_back(ZelkUtil::playMovie({.movieName = GiftMovie,
                                                .parent = card,
                                                .y = -30,
                                                .action = 2,
                                                .direction = 1,
                                                .loopTime = -1,
                                                .scaleX = -.85f,
                                                .scaleY = .85f}));
    else card->add<Sprite>(find(_data.type)->picture)->size(110, 110)->pos(0, 28);
    card->add<Label>(L("AdTips_" + _data.type + "_2"), 18, Palette::COLOR_NEW_5)->pos(0, -52);
}

void AdTips::addRebates(Node* card) {
    card->add<Sprite9>("image/duanzao_ditu.png", Rebates)->pos(0, 26);
    // The height of a row's text: 72 for the first and, 92 lower, -20 for the second.
    float y = 72;
    for (auto [key, item] : {std::pair{"AdTips_rebate_1", FirstCard}, {"AdTips_rebate_2", SecondCard}}) {
        auto* cell = card->add<ItemCell>(item, ItemCellParam{.bind = 0})->setShowQualityEffect(true);
        cell->pos(-112, y - ItemCell::WIDTH / 2);
        if (item == SecondCard) // it changes how he looks
            cell->onTap({this, [] { the<ModuleManager>().open(DoublePreviewTipsData{.itemId = SecondCard}); }});
        card->add<Label>(L(key), 26, Palette::COLOR_NEW_12)
            ->outline(Color{200, 30, 30, 255})
            ->anchor(0, .5f)
            ->pos(-20, y);
        y -= 92;
    }
}

// ---- large ones

void AdTips::showCentred() {
    bool isRecord = _data.type == FirstRecord;
    // Either way of covering the background is handed onClose(), which treats the two kinds
    // differently.
    if (isRecord) the<UIManager>().addUIShowEffect(_root.get(), {this, &AdTips::onClose});
    else NodeUtil::newShield(_root.get(), {this, &AdTips::onClose});
    Size size = isRecord ? RecordFrame : VipFrame;
    auto* frame = _root->add<Node>();
    auto* back = frame->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", size);
    // The empty handler lets the frame take touches without acting on them, while the layer behind
    // it has onClose().
    back->onTouch({this, [](const TouchEvent&) {}});
    if (isRecord) back->opacity(165.75f);
    goLater(frame->add<SeenFor>());
    // Places are measured from the frame's middle, so they follow its size: at a height of 380 the
    // caption sits at 138 and the button at -150.
    frame->add<Sprite>(find(_data.type)->picture)->pos(0, size.height / 2 - 52);
    for (float x : {-FigureX, FigureX}) frame->add<Sprite>("image/juese_jiaodi.png")->pos(x, FigureY);
    // The figures for FirstRecord come from the load data, the other two types have fixed ones. In
    // all three the left side stands still and the right side bobs.
    if (isRecord) {
        addFigure(frame, _data.animation1, {-FigureX, FigureY}, false);
        addFigure(frame, _data.animation2, {FigureX, FigureY}, true);
    } else if (_data.type == Marriage) {
        addFigure(frame, "animation/10F11002/10F11002_2_2", {-FigureX - 50, FigureY}, false);
        addFigure(frame, "animation/10F12002/10F12002_2_2", {-FigureX + 50, FigureY}, false);
        addFigure(frame, "animation/98200005/98200005", {FigureX, FigureY}, true);
    } else {
        addFigure(frame, "animation/10F11002/10F11002_2_2", {-FigureX, FigureY}, false);
        // The shoes are a sprite and not a movie, so they can't go through addFigure() and get the
        // same bobbing here.
        auto* shoes = frame->add<Sprite>("#main2plist/cm_but_feixie_normal.png")->scale(2)->pos(FigureX, FigureY + 70);
        shoes->run(sequence({moveBy(SlowBobTime, {0, 10}), moveBy(SlowBobTime, {0, -10})})->forever());
    }
    addGoto(frame, {0, 40 - size.height / 2});
    frame->add<Button>(UIUtil::CLOSE)->pos(size.width / 2 - 12, size.height / 2 - 12)->onTap({this, &AdTips::onClose});
}

// An empty name leaves the spot bare, which lets the load data give one figure or none. The
// bobbing moves the node around the movie, up by 10 and back by 10, so repeating it doesn't make
// the figure drift; a round takes 1.4 for FirstRecord and 1.6 otherwise.
void AdTips::addFigure(Node* at, std::string_view name, Point place, bool bobs) {
    if (name.empty()) return;
    auto* spot = at->add<Node>()->pos(place);
    _effects.push_back(ZelkUtil::playMovie({.movieName = name, .parent = spot, .loopTime = -1}));
    float time = _data.type == FirstRecord ? BobTime : SlowBobTime;
    if (bobs) spot->run(sequence({moveBy(time, {0, 10}), moveBy(time, {0, -10})})->forever());
}

// Sorted by rising level, and this order is relied on twice: the first entry's level serves as the
// lowest of all, and the first entry that fits is the one shown. For TitlePlan, lacks() tells that
// the offer is open, not that the player is without it.
static constexpr struct Offer {
    std::string_view type;
    int fromLevel;
    bool (*lacks)();
} Offers[] = {{FirstGift, 30, [] { return the<FirstRechargeManager>().getTopUpGold() == 0; }},
              {VipCard, 50, [] { return the<VipManager>().getVipLevel() <= 0; }},
              {TitlePlan, 60, [] { return the<CostRebateManager>().isCostRebateOpen(); }}};

// Asks again whether the offer still fits, as the player may have recharged while the advert was
// waiting. A type that isn't among the offers passes without a check.
ZK_COMES_AS(Greeting, [](const Data& loadData) {
    auto offer = std::ranges::find(Offers, loadData.as<AdTipsData>().type, &Offer::type);
    return offer == std::end(Offers) || offer->lacks();
})

// One a day, a while after the player has come: the first that he could use and doesn't have.
ZK_IN_GAME(24, [] {
    int level = the<RoleManager>().getLevel();
    // The level is tested first, so below 30 the question about today isn't asked at all.
    if (level < Offers[0].fromLevel || !isFirstTimeToday(AdTipsData::key)) return;
    for (const Offer& offer : Offers)
        if (level >= offer.fromLevel && offer.lacks() && isFirstTime(offer.type))
            return the<UIManager>().pushWaitingOpenModule(
                AdTipsData::key, AdTipsData{.type = std::string(offer.type), .time = ShownFor});
})

} // namespace zk
