/*
 * Handles player messages and events that belong to no single screen. Changes of money and other
 * properties become lines in the system channel and tips, a rise in power opens or updates its
 * window, and requests for a player's menu, a purchase or an advertised item end in a window or a
 * message to the server. Gains are worked out as new value minus the one in RoleManager, so the
 * handler must run before the state is updated. Apart from the place of a menu that was asked for,
 * nothing is remembered here.
 */
#include "module/modules/MainModule/processor/CommonProcessor.h"

#include "base/Log.h"
#include "base/Numbers.h"
#include "core/ClassRegistry.h"
#include "core/Tables.h"
#include "engine/Scene.h"
#include "loaddata/Consign.h"
#include "loaddata/Main.h"
#include "loaddata/Role.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/common/fight/FightParts.h"
#include "module/manager/Busy.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "protocol/Shop.h"
#include "protocol/Skill.h"
#include "state/LoginManager.h"
#include "state/copy/HuntManager.h"
#include "state/item/BagManager.h"
#include "state/people/ChatManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"
#include "state/world/SkillManager.h"
#include "tables/Role.h"

namespace zk {

ZK_CLASS(CommonProcessor)

namespace {

namespace Reason = PLAY_CHARGE_NOTIFY_REASON;
constexpr int ToggleKey = 59; // F2 hides and shows the main view, for pictures
constexpr int MostCheatLevel = 100;

// How a kind of money is told in the system channel.
struct Money {
    int key;
    // Keys of texts, not the texts themselves. Kinds that do not tell team shares apart repeat the
    // same key.
    std::string_view get, teamGet, teamMemberGet, consume;
    bool hasTip;
};
constexpr Money Moneys[] = {
    {RoleProp::tael, "taelGet", "taelTeamGet", "taelTeamMemberGet", "taelConsume", true},
    {RoleProp::bindTael, "bindTaelGet", "bindTaelTeamGet", "bindTaelTeamMemberGet", "bindTaelConsume", true},
    {RoleProp::gold, "goldGet", "goldGet", "goldGet", "goldConsume", false},
    {RoleProp::circulateGold, "goldGet", "goldGet", "goldGet", "goldConsume", false},
    {RoleProp::bindGold, "bindGoldGet", "bindGoldGet", "bindGoldGet", "bindGoldConsume", false},
};

void tellChange(int key, std::int64_t gain) {
    if (gain == 0) return;
    std::string_view text = gain > 0 ? "propGet" : "propConsume";
    std::string name = GameUtil::getAttrNameByKey(key);
    // A loss is told as a positive amount: -30 becomes "propConsume" with 30. A plain minus would
    // overflow for the lowest 64-bit value.
    std::int64_t amount = gain > 0 ? gain : subClamped(std::int64_t(0), gain);
    the<TipsWordManager>().showGain(L(text, amount, name));
    the<ChatManager>().writeSysLog(text, amount, name);
}

} // namespace

// The messages are heard before the state takes them in, so the old values are still there.
void CommonProcessor::registerAll(bool isRegister) {
    registerCmd(&CommonProcessor::onPlayerData, isRegister, MsgManager::MSG_MAX_LEVEL);
    registerCmd(&CommonProcessor::onOtherAttr, isRegister, MsgManager::MSG_MAX_LEVEL);
    registerCmd(&CommonProcessor::onPlayerInfo, isRegister);
    registerCmd(&CommonProcessor::onAdvertisedGoods, isRegister);
    addEvent(EventName::SHOP_CLICK_BUY_EVENT, &CommonProcessor::onBuy, isRegister);
    addEvent(EventName::BAG_BAG_SHOP_BUY_WINDOW_EVENT, &CommonProcessor::onShowBuyPop, isRegister);
    addEvent(EventName::ROLE_SHOW_PLAYER_MENU, &CommonProcessor::onShowPlayerMenu, isRegister);
    addEvent(EventName::ROLE_EXP_CHANGE_EVENT, &CommonProcessor::onExp, isRegister);
}

void CommonProcessor::doLoad(const Data&) {
    Node* layer = the<LayerManager>().getLayer(LAYER::MAIN_LAYER);
    // The handler returns true for its own key and false for others.
    the<Scene>().onKey(layer, {this, [layer](int code) {
                                   if (code == ToggleKey) layer->visible(!layer->visible());
                                   return code == ToggleKey;
                               }});
    // All three conditions must hold before a request is sent; level 100 still passes, 101 does
    // not.
    if (!ToCheat || !the<LoginManager>().isDeveloper() || the<RoleManager>().getLevel() > MostCheatLevel) return;
    request(CGCheatReq{"addexp 1100000000"});
    // Counts the skills so that just the first four of the career's list are asked for. An unknown
    // career asks for none.
    int learned = 0;
    if (const CareerConfig* career = require<CareerConfig>().find(the<RoleManager>().getProp(RoleProp::career)))
        for (int skillId : career->skillList)
            if (++learned <= 4) request(CGUpgradeSkillReq{skillId});
    request(CGCheatReq{"additem 538968065 99"});
}

void CommonProcessor::onPlayerData(const GCPlayerDataUpdata& update) {
    const auto& role = the<RoleManager>();
    auto& chat = the<ChatManager>();
    auto gainOf = [&](int key) {
        // The message carries new totals, and maybe not each property. With 100 held and 130 in
        // the message the gain is 30; a missing property gives 0, which later steps pass over.
        auto value = RoleManager::valueIn(update, key);
        return value ? subClamped(*value, role.getProp(key)) : 0;
    };
    // A fall in power is not shown. An open window gets the old and new value by event, a closed
    // one is opened with them, and if the module does not exist nothing happens.
    if (auto power = RoleManager::valueIn(update, RoleProp::power); power && *power > role.getProp(RoleProp::power)) {
        PowerUpData data{role.getProp(RoleProp::power), *power};
        auto& modules = the<ModuleManager>();
        if (modules.isOpen(PowerUpData::key)) the<EventManager>().dispatchEvent(EventName::ROLE_POWER_UPTOSHOW, data);
        else if (modules.exists(PowerUpData::key)) modules.open(data);
    }
    for (const Money& money : Moneys) {
        std::int64_t gain = gainOf(money.key);
        // Losses get their line here and then leave the loop with the zeros, so what follows deals
        // with gains.
        if (gain < 0) chat.writeSysLog(money.consume, subClamped(std::int64_t(0), gain));
        if (gain <= 0) continue;
        // The reason tells a share of the team's pickings from money of one's own. For the gold
        // kinds the keys are equal, so it makes no difference there.
        chat.writeSysLog(update.reason == Reason::teamPickMoney   ? money.teamGet
                         : update.reason == Reason::teamOtherPick ? money.teamMemberGet
                                                                  : money.get,
                         gain);
        // The tip comes on top of the line in the channel, for the kinds marked in the table.
        if (money.hasTip && update.reason != Reason::goldtotael && !isGainUnseen(update.reason))
            the<TipsWordManager>().showGain(L("propGet", gain, GameUtil::getAttrNameByKey(money.key)));
        if (money.key == RoleProp::bindTael && update.reason == Reason::guaJiPrize)
            the<HuntManager>().addGetBindTeal(gain);
    }
    // Unlike the money above, these show a tip for losses as well, and the reason is not looked
    // at.
    for (int key : {RoleProp::cult, RoleProp::gangMoney, RoleProp::exploit, RoleProp::nimbus, RoleProp::rubbleEssence,
                    RoleProp::rubbleFragment})
        tellChange(key, gainOf(key));
    // Tells the new level itself, not a difference.
    if (auto vip = RoleManager::valueIn(update, RoleProp::vipLevel)) chat.writeSysLog("vipUp", *vip);
    // The guild's name is a text and comes in a map of its own; an update without it says nothing
    // about membership.
    if (auto gang = update.baseAttrString.find(RoleProp::gangName); gang != update.baseAttrString.end())
        tellMembership(gang->second);
}

void CommonProcessor::onExp(const RoleValueEvent& change) {
    the<HuntManager>().addGetExp(FightPage::expGained(change, Reason::guaJiPrize));
}

// His guild's name comes also with a new post in it, and when the guild is renamed.
void CommonProcessor::tellMembership(const std::string& guild) {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // Compares whether there was a guild with whether there is one. From none to "Wolves" is a
    // joining, from "Wolves" to none a leaving; from "Wolves" to "Bears" both are filled and
    // nothing is told. The old name is still in the record because this message is heard early.
    if (!human || human->getGangName().empty() == guild.empty()) return;
    if (guild.empty()) {
        the<ChatManager>().writeSysLog("gangQuit");
        return the<TipsWordManager>().showKey("gangQuit"); // maybe others have sent him away
    }
    the<ChatManager>().writeSysLog("gangJoin", guild);
    // Officers take their time, and only the guild's window shows it by itself.
    if (!the<ModuleManager>().isOpen("GangMain")) the<TipsWordManager>().showKey("gangJoin", guild);
}

void CommonProcessor::onOtherAttr(const GCOtherAttrChangeNotify& update) {
    // The values here are taken as gains, not as new totals, so nothing is subtracted.
    for (int key : {RoleProp::gangCurrency, RoleProp::gangExp})
        if (auto found = update.baseAttr.find(key); found != update.baseAttr.end()) tellChange(key, found->second);
}

void CommonProcessor::onBuy(const ShopClickBuyEvent& goods) {
    // A full bag ends it here with a word to the player, before a purchase is begun.
    if (the<BagManager>().isBagFull()) the<TipsWordManager>().showWord("您当前的背包已满，无法购买.");
    else the<ShopManager>().buy(goods.key, goods.count);
}

void CommonProcessor::onShowBuyPop(const ShopBuyPopData& data) { the<ModuleManager>().open(data); }

void CommonProcessor::onShowPlayerMenu(const PlayerMenuEvent& event) {
    // The answer does not bring the place back, so it waits here until onPlayerInfo. A second
    // request before then overwrites it.
    _playerMenuPos = event.pos;
    request(CGGetPlayerInfoReq{event.playerId, event.name});
}

void CommonProcessor::onPlayerInfo(const GCGetPlayerInfoRsp& answer) {
    // No menu opens for the player himself.
    if (answer.playerInfo.playerId == the<RoleManager>().getPlayerId()) return;
    PlayerMenuData data;
    // The menu's data extends the answer: this fills the inherited part and leaves `pos` to the
    // next step.
    static_cast<GCGetPlayerInfoRsp&>(data) = answer;
    // Taken out as it is used, so that a later answer without a place does not open at this one.
    data.pos = std::exchange(_playerMenuPos, std::nullopt); // lists ask for him without a place
    the<ModuleManager>().openOrTell(std::move(data));
}

void CommonProcessor::onAdvertisedGoods(const GCCheckADGoodsRsp& answer) {
    // The window gets its own copy of the item, as it stays open after the answer is gone. The
    // left button has a name but no callback.
    the<ModuleManager>().openOrTell(CellPopData{.itemData = new ItemData(answer.data.itemData),
                                                .consignItem = answer.data,
                                                .rBtnName = L("CommonProcessor_gouMai"),
                                                .lBtnName = L("CommonProcessor_quXiao"),
                                                .rBtnCallback = {this, [this](const CellPopData::Choice& choice) {
                                                                     // Sent when the right button is pressed, with the
                                                                     // count chosen in the window.
                                                                     request(CGConsignBuyReq{choice.sId, choice.count});
                                                                 }}});
}

} // namespace zk
