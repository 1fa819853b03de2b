/*
 * Lets the player choose how many closed places to open and pays with keys, or with bound gold for
 * the missing ones. Loading fixes the limits first and then builds the view. The typed number and
 * changes of items both lead to the key line, and that line, the open button and the gold price
 * rest on the same count of missing keys. With enough keys the request goes out at once; otherwise
 * a question takes the place of the view, and its answer goes back or on to the gold check.
 */
#include "module/modules/BagModule/AddCellTips.h"

#include "base/Format.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/common/choice/NumInputLabel.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/GameUtilMoney.h"
#include "module/util/Palette.h"
#include "protocol/Bag.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "tables/ItemUse.h"

#include <algorithm>

namespace zk {

ZK_MODULE(AddCellTips)
ZK_SPENDS(CGAddCellReq, GCPlayerDataUpdata)

namespace {

constexpr ItemId Key = 0x20020062;
// A type other than OfBag is handled as the warehouse. GoldForKey is the bound gold asked for one
// missing key.
constexpr int OfBag = 1, GoldForKey = 20, MostInDepot = 1200;
constexpr Size WindowSize{470, 320}, AnswerSize{130, 52};

} // namespace

void AddCellTips::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const auto* data = loadData.find<AddCellData>();
    _data = data ? *data : AddCellData();
    auto& bag = the<BagManager>();
    // If the bag can have 200 places and 150 are open, 50 is the most that can be asked for.
    _most = _data.type == OfBag ? bag.getMaxBagCellNum() - int(the<RoleManager>().getProp(RoleProp::cellNum))
                                : MostInDepot - int(the<RoleManager>().getProp(RoleProp::depotCellNum));
    // std::clamp needs an upper bound that is not below the lower one, so the limit stays at 1
    // even when no place is left.
    _most = std::max(1, _most);
    _data.num = std::clamp(_data.num, 1, _most);
    const BagOpenConfig* cfg = require<BagOpenConfig>().find(1);
    // A missing row or a price below 1 counts as one key for a place, so the need never drops to
    // zero.
    _baseCost = std::max(1, !cfg ? 1 : _data.type == OfBag ? cfg->costNum : cfg->depotCostNum);
    _window = NodeUtil::newBgLevel3(_root.get(), {.size = WindowSize, .closeFunc = {this, &AddCellTips::closeSelf}});
    _content = nullptr;
    showNormal();
}

void AddCellTips::showNormal() {
    if (_content) _content->remove();
    _window->setTitle("扩展背包");
    _content = _window->add<Node>();
    _content->add<Label>("增加格子:", 20, Palette::COLOR_NEW_6)->anchor(1, .5f)->pos(-20, 70);
    _content->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", Size{120, 36})->pos(56, 70);
    _count = _content->add<NumInputLabel>(std::to_string(_data.num), 20.f, Palette::COLOR_NEW_5);
    _count->onChange({this, &AddCellTips::onCount})->pos(56, 70);
    // Shows the number that was really taken: if 0 reached onCount, 1 is stored and appears here.
    _count->onClose({_count, [this] { _count->setNumber(std::to_string(_data.num)); }});
    _content->add<Label>("需求道具:", 20, Palette::COLOR_NEW_6)->anchor(1, .5f)->pos(-20, 10);
    _content->add<ItemCell>(Key, ItemCellParam{.bind = 1})->anchor(.5f, .5f)->scale(.8f)->pos(30, 10);
    _keys = _content->add<RichText>("", 20, Palette::COLOR_NEW_5);
    _keys->anchor(0, .5f)->pos(70, 10);
    _content->add<Label>("扩展钥匙不足，可用绑定元宝补足缺额", 18, Palette::COLOR_Q_6)->pos(0, -48);
    _content->add<Button>(UIUtil::YELLOW_FLOWER, "立即开启")
        ->size(150, 54)
        ->pos(0, -104)
        ->onTap({this, &AddCellTips::onOpen});
    onCount(_data.num);
}

void AddCellTips::onCount(std::int64_t count) {
    // The comparison is made in 64 bits, so a very long entry is caught before the cast to int
    // could cut it.
    if (count > _most) return void(_count->setNumber(std::to_string(_most)));
    _data.num = int(std::max<std::int64_t>(count, 1));
    showKeys();
}

void AddCellTips::showKeys() {
    // An item change also calls this, possibly while the question has replaced the view that held
    // the key line.
    if (!_keys) return;
    bool enough = missingKeys() <= 0;
    _keys->set(
        format("%s%s/%s", enough ? "#0b8109" : "#da1a27", the<BagManager>().getItemCount(Key), _data.num * _baseCost));
}

std::int64_t AddCellTips::missingKeys() const {
    // Zero or less means enough keys. Three places at 2 keys each with 4 keys held leave 2
    // missing, which cost 40 gold.
    return std::int64_t(_data.num) * _baseCost - the<BagManager>().getItemCount(Key);
}

void AddCellTips::onOpen() {
    if (missingKeys() > 0) return showQuestion();
    request(CGAddCellReq{_data.type, _data.num});
    closeSelf();
}

// The chosen number stays in _data, so cancelling rebuilds the first view with it.
void AddCellTips::showQuestion() {
    _content->remove();
    _window->setTitle("提 示");
    _content = _window->add<Node>();
    _content
        ->add<RichText>(
            format("您的扩展钥匙不足，是否花费#da1a27%s#4e6070绑定元宝补足缺额？", missingKeys() * GoldForKey), 20,
            Palette::COLOR_NEW_5)
        ->wrap(360)
        ->pos(0, 30);
    _content->add<Button>(UIUtil::BLUE, "取 消")
        ->size(AnswerSize)
        ->pos(-90, -90)
        ->onTap({this, &AddCellTips::showNormal});
    _content->add<Button>(UIUtil::YELLOW_FLOWER, "确 定")
        ->size(AnswerSize)
        ->pos(90, -90)
        ->onTap({this, &AddCellTips::pay});
}

// What the gold check asks stands above; this popup is no longer needed.
void AddCellTips::pay() {
    // The request is copied into the handler, which is bound to the message manager, because the
    // answer comes when this popup is already closed.
    auto send = [request = CGAddCellReq{_data.type, _data.num}](AlertMode answer) {
        if (answer == AlertMode::YES) the<MsgManager>().request(request);
    };
    // Worked out before closeSelf, so that nothing of this popup is read after it has closed.
    std::int64_t cost = missingKeys() * GoldForKey;
    closeSelf();
    GameUtil::checkGoldEnough({.needGoldCount = cost, .useBind = 1, .finishHandler = {&the<MsgManager>(), send}});
}

} // namespace zk
