/*
 * Shows how much offline time is left and, from level 60 on, sells the card that adds to it.
 * Loading builds the shared panel and the explanations, then one of two lower parts: how far the
 * player is from level 60, or the purchase with its choice of currency. A purchase passes through
 * a question to the player and a check of his gold before it reaches the shop. Later the server's
 * notices update the time and the item event updates the number of cards owned.
 */
#include "module/modules/OfflineHangupModule/offLineShowModule.h"

#include "core/DateUtil.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/modules/OfflineHangupModule/HourglassPanel.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/shop/ShopManager.h"
#include "tables/Role.h"

namespace zk {

ZK_MODULE(offLineShowModule)

namespace {

constexpr int ThresholdLevel = 60;
// One card, sold as two shop entries, one for each currency; the entry that is bought decides
// which gold is spent.
constexpr int CardForGold = 10027, CardForBoundGold = 20008;
constexpr ItemId CardItem = 544276484;
constexpr std::string_view GoldIcon = "#common2plist/icon_yuanbao.png",
                           BoundGoldIcon = "#common2plist/icon_bangdingyuanbao.png";
constexpr std::string_view Alert = "3"; // one with all plain questions
constexpr float TextLeft = -120;

// An entry the shop doesn't know costs 0 here, so callers needn't test for null.
std::int64_t priceOf(int goods) {
    const ShopConfig* row = the<ShopManager>().getShopCfgById(goods);
    return row ? row->buyPriceValue : 0;
}

} // namespace

void offLineShowModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&offLineShowModule::onOfflineTimeChangeNotify, isRegister, MsgManager::MSG_MAX_LEVEL);
    addEvent(EventName::SHOW_GET_ITEM_TIPS, &offLineShowModule::updatbagNum, isRegister);
}

void offLineShowModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _panel = _root->add<HourglassPanel>("word/lixianguaji_zi2.png", "word/lixianguaji_zi3.png",
                                        Callback<void()>(this, &offLineShowModule::closeSelf));
    _root->add<Sprite>("word/lixianguaji_zi4.png")->anchor(0, .5f)->pos(TextLeft, 185);
    float y = 160;
    // Each text hangs from y and moves it down by its own height and a gap of 10: a first text 40
    // high puts the second at 160 - 40 - 10 = 110. The path below therefore follows however the
    // texts wrap.
    for (const char* key : {"offLineShow_1", "offLineShow_2", "offLineShow_3", "offLineShow_4", "offLineShow_tip"}) {
        auto* text =
            _root
                ->add<RichText>(L(key), 18.f,
                                key == std::string_view("offLineShow_tip") ? Palette::COLOR_8 : Palette::COLOR_NEW_12)
                ->wrap(540)
                ->anchor(0, 1)
                ->pos(TextLeft, y);
        y -= text->height() + 10;
    }
    _panel->addPath(L("offLineShow_chanchutujing"), {TextLeft, y - 12})->anchor(0, .5f);
    showTime(the<SettingManager>().getOfflineTime(), 0);
    int level = the<RoleManager>().getLevel();
    // Only the purchase part has this label. It is cleared before the choice, so that updatbagNum
    // finds null in the low part and not a label from an earlier load.
    _cowNumText = nullptr;
    if (level < ThresholdLevel) showLowTips(level);
    else showHightTips();
}

// Sets the text and the sand from one value, so that they agree. The time is 0 on loading and 1
// when a notice changes the amount.
void offLineShowModule::showTime(std::int64_t seconds, float time) {
    _panel->setTime(DateUtil::getTimeStr4(double(seconds)).value_or("0"));
    _panel->setSand(seconds, time);
}

void offLineShowModule::showLowTips(int level) {
    std::int64_t missing = 0;
    // Adds up the rows of the levels still to be reached: at level 57 those of 58, 59 and 60. A
    // level without a row adds nothing. The sum is shown divided by 60 and cut to a whole number,
    // so 5430 gives 90.
    for (int next = level + 1; next <= ThresholdLevel; ++next)
        if (const OfflineLevelConfig* row = require<OfflineLevelConfig>().find(next)) missing += row->levelupTime;
    _root
        ->add<RichText>(L("offLineShow_chalevel", ThresholdLevel - level, int(missing / 60)), 18.f,
                        Palette::COLOR_NEW_12)
        ->anchor(0, .5f)
        ->pos(TextLeft, -225);
    _root->add<Button>("#common2plist/cm_but_huangseda_normal.png", "先上60级", 22.f)
        ->size(130, 50)
        ->pos(355, -225)
        ->onTap({this, &offLineShowModule::closeSelf});
}

// Starts with bound gold if it covers the price, and also if neither kind does. Plain gold is
// chosen first only when the bound gold falls short and the plain gold is enough: with both prices
// at 100, 40 bound and 300 plain start on plain.
bool offLineShowModule::getInitSelectBindType() {
    return GameUtil::getBindGoldCount() >= priceOf(CardForBoundGold) || GameUtil::getGoldCount() < priceOf(CardForGold);
}

void offLineShowModule::showHightTips() {
    // The row may be null, so the lines below fall back to item 0, a count of 1 and an empty name
    // instead of failing.
    const ShopConfig* card = the<ShopManager>().getShopCfgById(CardForGold);
    _root->add<ItemCell>(card ? card->itemId : 0, ItemCellParam{.count = card ? card->count : 1})->pos(TextLeft, -160);
    _root->add<RichText>(card ? card->name : "", 18.f, Color{255, 140, 253, 255})
        ->anchor(0, .5f)
        ->pos(TextLeft + 95, -100);
    auto label = [this](std::string_view text, Point at) {
        return _root->add<Label>(text, 18.f, Palette::COLOR_NEW_12)->anchor(0, .5f)->pos(at);
    };
    label("单价:", {TextLeft + 95, -130});
    _yuanbao = _root->add<Sprite>(GoldIcon)->pos(TextLeft + 160, -130)->scale(.8f);
    label(card && card->buyPriceValue ? std::to_string(card->buyPriceValue) : "888", {TextLeft + 182, -130});
    label("拥有数量:", {TextLeft + 270, -130});
    _cowNumText = label("", {TextLeft + 355, -130});
    label("使用币种:", {TextLeft, -225});
    auto box = [this](std::string_view text, float x) {
        return _root
            ->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png", text, 18.f)
            ->labelColor(Palette::COLOR_NEW_12)
            ->pos(x, -225);
    };
    _goldBox = box("元宝", TextLeft + 110);
    _boundBox = box("绑定元宝", TextLeft + 220);
    // The first choice is made before the handlers are attached, and after the currency icon and
    // both boxes exist, since choose uses all three.
    choose(getInitSelectBindType());
    // The two boxes act as one switch. Unticking the gold box reports false and so chooses bound
    // gold, which means that one of them is ticked at any time.
    _goldBox->onChange({this, [this](bool selected) { choose(!selected); }});
    _boundBox->onChange({this, [this](bool selected) { choose(selected); }});
    _root->add<Button>("#common2plist/cm_but_huangseda_normal.png", "购买", 22.f)
        ->size(130, 50)
        ->pos(355, -225)
        ->onTap({this, &offLineShowModule::onBuyItem});
    updatbagNum();
}

// Sets both boxes from one value. Their handlers turn the states set here back into that same
// value, so the choice stays stable even if they are called on the way.
void offLineShowModule::choose(bool bound) {
    _isBindType = bound;
    _goldBox->selected(!bound);
    _boundBox->selected(bound);
    _yuanbao->picture(bound ? BoundGoldIcon : GoldIcon);
}

// Only asks; nothing is spent until onBuyItemGoto gets a yes.
void offLineShowModule::onBuyItem() {
    std::string cost = std::to_string(priceOf(CardForGold));
    the<AlertManager>().showAlert(
        {.alertType = Alert,
         .content = "是否花费" + cost + (_isBindType ? "绑定元宝购买离线挂机卡*1?" : "元宝购买离线挂机卡*1?"),
         .finishHandler = {this, &offLineShowModule::onBuyItemGoto},
         .yesLabel = L("alert_sure"),
         .size = {480, 235}});
}

void offLineShowModule::onBuyItemGoto(AlertMode answer) {
    if (answer != AlertMode::YES) return;
    // Copied, because the gold check answers through a handler: a box ticked in the meantime must
    // not change which entry is bought after the check was made for the other currency.
    bool bound = _isBindType;
    GameUtil::checkGoldEnough({.needGoldCount = priceOf(CardForGold),
                               .useBind = bound ? 1 : 0,
                               .finishHandler = {this, [bound](AlertMode enough) {
                                                     if (enough == AlertMode::YES)
                                                         the<ShopManager>().buy(bound ? CardForBoundGold : CardForGold,
                                                                                1);
                                                 }}});
}

// Also called by the item event while the low part is shown, where there is no label to fill.
void offLineShowModule::updatbagNum() {
    if (_cowNumText) _cowNumText->text(std::to_string(the<BagManager>().getItemCount(CardItem)));
}

void offLineShowModule::onOfflineTimeChangeNotify(const GCOffLineDataNotify& notify) {
    // A notice may come without an offline time; then the shown one stays. A time of 0 that is
    // present is still shown.
    if (notify.intParam.offLineTime) showTime(*notify.intParam.offLineTime, 1);
}

} // namespace zk
