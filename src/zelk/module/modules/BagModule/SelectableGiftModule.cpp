/*
 * Lets the player tick rewards of a gift, then asks to open it or to raise its level.
 * checkCanOpen() vets the gift, doLoad() keeps it with its config, and show() builds the window
 * from the two. Taps change _selectList, and the rows are drawn from it. Sending a request leaves
 * the window as it is: the reply to opening closes it, and the reply to an upgrade swaps in the
 * new gift and calls show() again.
 */
#include "module/modules/BagModule/SelectableGiftModule.h"

#include "base/Format.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/CheckBox.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/item/BagManager.h"
#include "tables/ItemUse.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGOpenGiftSelectReq, GCOpenGiftSelectRsp)
ZK_SPENDS(CGUpgradeGiftSelectReq, GCUpgradeGiftSelectRsp)

ZK_MODULE(SelectableGiftModule)

namespace {

constexpr Size WindowSize{660, 400}, View{480, 150}, Entry{120, 150};
constexpr float ListY = 28, ArrowX = 278, AlertWidth = 540;

// Null for a level below 1 or past the end, so a table may have fewer entries than there are
// levels; level 1 reads entry 0.
template <class T> const T* at(const std::vector<T>& list, int level) { // levels count from 1
    return level >= 1 && level <= int(list.size()) ? &list[std::size_t(level) - 1] : nullptr;
}

} // namespace

void SelectableGiftModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&SelectableGiftModule::onOpened, isRegister);
    registerCmd(&SelectableGiftModule::upgradeSucess, isRegister);
}

// Without a gift or a config for it the refusal is silent; a gift that can't be used yet gets a
// word. doLoad() uses both without testing them again, so it relies on this.
bool SelectableGiftModule::checkCanOpen(const Data& loadData) {
    const auto* data = loadData.find<SelectableGiftData>();
    if (!data || !data->itemData || !require<GiftSelectConfig>().find(data->itemData->getItemId())) return false;
    if (the<BagManager>().canUseItem(*data->itemData)) return true;
    the<TipsWordManager>().showWord("未达到使用等级");
    return false;
}

void SelectableGiftModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _gift = loadData.as<SelectableGiftData>().itemData;
    _cfg = require<GiftSelectConfig>().find(_gift->getItemId());
    NodeUtil::newShield(_root.get(), {this, &SelectableGiftModule::closeSelf});
    _content = nullptr;
    show();
}

// The inner max keeps the upper bound from falling below 1, as std::clamp needs its bounds in
// order. With a maxLevel of 5, level 0 counts as 1 and level 7 as 5.
int SelectableGiftModule::level() const { return std::clamp(_gift->getLevel(), 1, std::max(1, _cfg->maxLevel)); }

const std::vector<Reward>& SelectableGiftModule::items() const {
    static const std::vector<Reward> none;
    const auto* list = at(_cfg->itemList, level());
    return list ? *list : none;
}

void SelectableGiftModule::show() {
    if (_content) _content->remove();
    // Each build starts with the first place ticked, so ticks made before an upgrade are dropped.
    _selectList = {1};
    auto* window = _root->add<Window>(WindowSize, "word/yuyuelongmen_jianglixuanze.png", WindowType::SecondLevel)
                       ->onClose({this, &SelectableGiftModule::closeSelf});
    _content = window;
    window->add<RichText>("#25180c请选择仙器奖励", 18)->pos(0, 126);
    _list = window->add<ListView>(View, Entry.width, ListView::Horizontal)->anchor(.5f, .5f)->pos(0, ListY);
    _list->rows({this, [this] { return int(items().size()); }}, {this, &SelectableGiftModule::fillRow});
    for (int way : {-1, 1}) {
        auto* arrow = window->add<Button>("#common2plist/tongyong_jiantou.png")->pos(ArrowX * float(way), ListY);
        if (way > 0) arrow->scaleX(-1); // the picture points to the left
        // Four entries fill the 480 points exactly, so the arrows appear from the fifth reward on.
        arrow->visible(float(items().size()) * Entry.width > View.width);
        arrow->onTap({this, [this, way] { scrollBy(Entry.width * float(-way)); }});
    }
    const std::string* desc = at(_cfg->desc, level());
    const std::int64_t* cost = at(_cfg->upgradeCost, level());
    window->add<RichText>(desc ? format(*desc, cost ? *cost : 0) : " ", 18, Palette::COLOR_NEW_5)
        ->wrap(400)
        ->anchor(0, .5f)
        ->pos(-290, -84);
    if (level() < _cfg->maxLevel)
        window->add<Button>(UIUtil::BLUE, "升级", 18.f)
            ->size(96, 42)
            ->pos(200, -84)
            ->onTap({this, &SelectableGiftModule::upgradeClicked});
    window->add<Button>(UIUtil::GREEN)
        ->face("word/haoyou_zi_queding.png")
        ->size(150, 54)
        ->pos(0, -148)
        ->onTap({this, &SelectableGiftModule::confirmClicked});
}

void SelectableGiftModule::fillRow(ListRow& row) {
    int index = row.index();
    const Reward& reward = items()[std::size_t(index) - 1];
    row.removeChildren();
    row.add<ItemCell>(reward)->setShowQualityEffect(true)->anchor(.5f, .5f)->pos(Entry.width / 2, 108);
    if (const ItemConfig* cfg = the<BagManager>().getCfg(reward.itemId)) {
        auto* name = row.add<Label>(cfg->name, 18, GameUtil::getQualityRGB(cfg->quality, 2))->pos(Entry.width / 2, 54);
        // Shrinks a name wider than 116 points and never enlarges one: a width of 145 gives .8.
        // The inner max avoids dividing by zero.
        name->scale(std::min(1.f, (Entry.width - 4) / std::max(1.f, name->width())));
    }
    row.add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png")
        ->selected(_selectList.contains(index))
        ->onChange({this, [this, index] { onSelectOwnBtn(index); }})
        ->pos(Entry.width / 2, 24);
}

// With one choice the tick moves; with more, one too many is not taken.
void SelectableGiftModule::onSelectOwnBtn(int index) {
    if (_selectList.erase(index)) return _list->refresh(), void();
    if (_cfg->choose <= 1) _selectList.clear();
    if (_cfg->choose > 1 && int(_selectList.size()) >= _cfg->choose)
        the<TipsWordManager>().showWord(format("当前仅可选择%s个道具", _cfg->choose));
    else _selectList.insert(index);
    // Runs after a refusal too, so that the tick of the refused box follows _selectList again.
    _list->refresh();
}

void SelectableGiftModule::scrollBy(float step) {
    // The furthest left the content may go, or 0 when all of it fits. Six rewards give 480 - 720 =
    // -240. From an offset of 120 the right arrow's step of -120 leads to -240, which scrollTo()
    // gets as 240; another tap stays there.
    float most = std::min(0.f, View.width - Entry.width * float(items().size()));
    float x = std::clamp(-_list->scroll().x + step, most, 0.f);
    _list->scrollTo({-x, 0}, .2f);
}

void SelectableGiftModule::confirmClicked() {
    // Asks for no more than the list offers: a choose of 3 with two rewards and one tick leaves 1
    // missing.
    int missing = std::min(std::max(1, _cfg->choose), int(items().size())) - int(_selectList.size());
    if (missing > 0) return the<TipsWordManager>().showWord(L("select_gift_module_remain_count", missing));
    request(CGOpenGiftSelectReq{_gift->getPos(), {_selectList.begin(), _selectList.end()}});
}

// ---- making it better

void SelectableGiftModule::upgradeClicked() {
    const std::int64_t* cost = at(_cfg->upgradeCost, level());
    std::int64_t price = cost ? *cost : 0;
    // Decided once, so that the text, the label and the answer follow the same case. Without a
    // cost entry for the level the price is 0.
    bool enough = price <= GameUtil::getGoldCount();
    the<AlertManager>().showAlert(
        {.alertType = "SelectableGiftModule_upgrade",
         .content = enough ? format("是否确定消耗%s元宝进行升级?", price) : L("quick_buy_no_gold"),
         .finishHandler = {this,
                           [this, enough](AlertMode answer) {
                               if (answer != AlertMode::YES) return;
                               if (enough) return void(request(CGUpgradeGiftSelectReq{_gift->getPos()}));
                               the<ModuleManager>().openOrTell(VipData{.openPage = 1});
                               closeSelf();
                           }},
         .yesLabel = L(enough ? "alert_sure" : "vip_biaoqian_1"),
         .size = {AlertWidth, 235}});
}

void SelectableGiftModule::upgradeSucess(const GCUpgradeGiftSelectRsp& upgraded) {
    // Looks the gift up again by its place, as its id or level may have changed. If nothing with a
    // config is found there, the old view stays. Otherwise gift and config change together,
    // because level() and items() combine the two.
    Ref<ItemData> gift = the<BagManager>().getBagDataByPos(upgraded.pos);
    const GiftSelectConfig* cfg = gift ? require<GiftSelectConfig>().find(gift->getItemId()) : nullptr;
    if (!cfg) return;
    _gift = gift;
    _cfg = cfg;
    show();
}

} // namespace zk
