/*
 * Builds and updates the view of two realms and the conditions between them, and holds the rules
 * its hosts share. A host calls createInfoPanel first, since the updates find their nodes under
 * the names registered there. It then fills a RealmInfo with the help of propTexts and
 * tellConditions and passes it to updateInfoPanel. rise checks the same conditions once more
 * before it asks the server.
 */
#include "module/modules/RoleModule/realm/RealmNode.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "core/MsgManager.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Realm.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cstdio>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Card{208, 226}, PropRow{150, 30}, PropList{150, 125}, Conditions{432, 150}; // beside the figure, too
constexpr float RealmX = 112, ItemY = -66, PowerY = -116, ButtonY = -190;

} // namespace

// Both cards are built alike; the two names are the keys under which updatePropInfo later finds
// the picture and the list.
void RealmNode::addRealm(std::string_view name, std::string_view list, std::string_view heading, float x) {
    auto* card = add<Sprite9>("image/duanzao_ditu.png", Card)->pos(x, 122);
    auto* picture = card->add<Sprite>()->pos(Card.width / 2, 196);
    card->add<Label>(L(heading), 18, COLOR_Q_9)->pos(Card.width / 2, 156);
    auto* props = card->add<ListView>(PropList, PropRow.height)->anchor(.5f, 0)->pos(Card.width / 2, 12);
    addNd(name, picture)->addNd(list, props);
}

RealmNode* RealmNode::createInfoPanel() {
    y(-20);
    addRealm("CurNameSp", "CurPropList", "realm_dangqianjingjieshuxing", -RealmX);
    addRealm("NextNameSp", "NextPropList", "realm_xiajiejingjieshuxing", RealmX);
    add<Sprite>("image/huangjinghuiyuan_jiantou.png")->scale(.7f)->pos(0, 205);
    // Lies right on the next realm's picture: the card is centred at 122 and 226 high, so its
    // picture at 196 comes to 122 - 113 + 196 = 205.
    add<Label>("", 18, COLOR_NEW_12)->outline({20, 30, 38, 255})->pos(RealmX, 205)->name("none");
    add<Sprite9>("image/duanzao_ditu.png", Conditions)->pos(0, -74);
    add<Label>(L("realm_jinshengtiaojian"), 20, COLOR_Q_9)->pos(0, -18);

    auto* upgrade = add<Node>();
    auto* item = upgrade->add<ItemCell>()->scale(.8f)->pos(-30, ItemY - 31);
    auto* itemLabel = upgrade->add<Label>(L("realm_suoxudaoju"), 18, COLOR_NEW_12)->anchor(1, .5f)->pos(-42, ItemY);
    auto* count = upgrade->add<RichText>("", 16.f, COLOR_NEW_12)->anchor(0, .5f)->pos(42, ItemY);
    // The two power texts get no position here, because updateCdtInfo places them according to
    // whether an item is needed.
    auto* powerLabel = upgrade->add<Label>(L("realm_suoxuzongzhanli"), 18, COLOR_NEW_12)->anchor(1, .5f);
    auto* power = upgrade->add<RichText>("", 18.f, COLOR_NEW_12)->anchor(0, .5f);
    auto* button =
        upgrade->add<Button>(UIUtil::YELLOW_FLOWER, L("realm_jingjietisheng"))->size(170, 58)->pos(0, ButtonY);
    // Both hosts call setHd after this method has returned, so the callable is made before its
    // handler is there and must not be run until a tap.
    button->clickInterval(500)->onTap({this, [handler = callHd("UpgradeClick")](Button*) { handler(); }});
    // This text and "highest" hang on the view itself, not on the upgrade node, so they can show
    // while that node is hidden.
    add<Label>(L("realm_wu"), 30, COLOR_NEW_12)->pos(0, -76)->visible(false)->name("noConditions");
    add<Label>(L("realm_yidaodazuigaojingjie"), 18, COLOR_Q_3)->pos(0, ButtonY)->visible(false)->name("highest");
    addNd("UpgradeNode", upgrade)->addNd("ItemNode", item)->addNd("ItemCountRt", count);
    addNd("needPropTextLb", itemLabel)
        ->addNd("powerTextLb", powerLabel)
        ->addNd("PowerRt", power)
        ->addNd("UpgradeBtn", button);
    return this;
}

RealmNode* RealmNode::updateInfoPanel(const RealmInfo& info) {
    updatePropInfo(info);
    updateCdtInfo(info);
    updateUpgradeInfo(info);
    return this;
}

void RealmNode::showProps(std::string_view list, const std::optional<std::vector<std::string>>& texts) {
    // Missing texts leave the list as it is, whereas an empty vector clears it.
    if (!texts) return;
    auto* view = getNd<ListView>(list);
    view->removeAllRows();
    for (const std::string& text : *texts) {
        Ref<Node> row = new Node;
        row->add<RichText>(text, 18.f, COLOR_NEW_12)->anchor(0, .5f)->pos(4, PropRow.height / 2);
        view->append(row.get(), PropRow);
    }
    view->show();
}

void RealmNode::updatePropInfo(const RealmInfo& info) {
    if (info.curNameImg) getNd<Sprite>("CurNameSp")->picture(*info.curNameImg);
    if (info.nextNameImg) getNd<Sprite>("NextNameSp")->picture(*info.nextNameImg);
    showProps("CurPropList", info.curPropTxts);
    showProps("NextPropList", info.nextPropTxts);
}

// Without an item the power takes its place.
void RealmNode::updateCdtInfo(const RealmInfo& info) {
    getNd<ItemCell>("ItemNode")->initForIcon(info.itemId);
    getNd<RichText>("ItemCountRt")->set(info.itemTxt);
    for (auto name : {"needPropTextLb", "ItemNode", "ItemCountRt"}) getNd(name)->visible(info.isNeedProp);
    if (!info.powerTxt) return;
    // Texts and item share one place: the power stands at -116 below an item, or moves up to -66
    // when none is needed.
    float y = info.isNeedProp ? PowerY : ItemY;
    getNd("powerTextLb")->pos(-42, y);
    getNd<RichText>("PowerRt")->set(*info.powerTxt)->pos(-30, y);
}

void RealmNode::updateUpgradeInfo(const RealmInfo& info) {
    // The upgrade node holds the conditions as well as the button, so one switch trades them all
    // for the two texts of the highest realm.
    getNd("UpgradeNode")->visible(!info.btnHide);
    for (auto name : {"noConditions", "highest"}) child(name)->visible(info.btnHide);
    child<Label>("none")->text(info.btnHide ? L("realm_wu") : "");
    getNd("NextNameSp")->opacity(info.btnHide ? 50 : 255); // under that word
}

int RealmNode::current() {
    constexpr int Most = 1000;
    // Clamping before the cast keeps a server value within int and leaves room for the hosts'
    // realm + 1: 5000 becomes 1000, and -3 becomes 0.
    return int(std::clamp<std::int64_t>(the<RoleManager>().getProp(RoleProp::realm), 0, Most));
}

bool RealmNode::concerns(const GCPlayerDataUpdata& changes) {
    // Of the player's values, these two decide what the view shows: the realm picks the rows, the
    // power colours a condition. Items arrive in a message of their own.
    return RoleManager::valueIn(changes, RoleProp::realm) || RoleManager::valueIn(changes, RoleProp::power);
}

std::vector<std::string> RealmNode::propTexts(const RealmConfig& realm, Values values) {
    std::vector<std::string> texts;
    for (const ItemAttr& attr : realm.prop) {
        std::string value = std::to_string(attr.value);
        // Signed writes 50 as "+50" and 0 as the word "realm_wu". Plain leaves the number bare,
        // zero included, and None puts the word in place of each value.
        if (values == Values::Signed) value = attr.value ? "+" + value : L("realm_wu");
        texts.push_back(
            L("realm_prop", GameUtil::getPropName(attr.key), values == Values::None ? L("realm_wu") : value));
    }
    return texts;
}

std::string RealmNode::getPower(std::int64_t power) {
    constexpr int Shortened = 100000;
    // Up to and including 100000 the number is written out. Above that it is given in units of
    // 10000 with two decimals, so 123456 becomes 12.35 plus the suffix. Even the largest int64
    // needs 18 characters here, so the buffer is long enough.
    if (power <= Shortened) return std::to_string(power);
    char text[32];
    std::snprintf(text, sizeof text, "%.2f", double(power) / 10000);
    return text + L("numinput_wan");
}

void RealmNode::tellConditions(RealmInfo& info, const RealmConfig& next) {
    info.itemId = next.item.itemId;
    // An item id of 0 means that rising takes no item; itemTxt then stays empty and the view hides
    // the item's parts.
    info.isNeedProp = next.item.itemId != 0;
    if (info.isNeedProp) {
        int held = the<BagManager>().getItemCount(info.itemId);
        // The text starts with its colour: 3 held of 5 needed gives a red "3/5", and 5 of 5 a
        // green one.
        info.itemTxt = std::string(held >= next.item.count ? "#2af054" : "#dd1c1c") + std::to_string(held) + "/" +
                       std::to_string(next.item.count);
    }
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // Without a player record the power counts as 0, so the text can still be drawn.
    std::int64_t power = human ? human->getPower() : 0;
    info.powerTxt = L(power >= next.power ? "realm_zhanli" : "realm_zhanlibuzu", getPower(power), getPower(next.power));
}

void RealmNode::rise(int realm) {
    // addClamped stops at the limit of int instead of overflowing. At the highest realm no row is
    // found, and the method ends without a tip.
    const RealmConfig* next = require<RealmConfig>().find(addClamped(realm, 1));
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    if (!next || !human) return;
    auto& tips = the<TipsWordManager>();
    // The item comes first, so a player who lacks both item and power is told of the item alone.
    if (next->item.itemId && the<BagManager>().getItemCount(next->item.itemId) < next->item.count)
        return tips.showKey("realm_shengjicailiaobuzu");
    if (human->getPower() < next->power) return tips.showKey("realm_shengjizhanlibuzu");
    // Nothing changes on this side yet; the hosts redraw when the server's player data arrives.
    the<MsgManager>().request(CGRealmUpgradeReq{});
}

} // namespace zk
