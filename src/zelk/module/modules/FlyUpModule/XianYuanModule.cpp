/*
 * Shows the player's level and experience of immortal affinity, lets him smelt items into it and
 * convert it into other goods. Loading asks the server for data and draws at once from what the
 * managers hold; the answers and changes of the player's data lead to the same full redraw. The
 * picked items link the parts: the popup fills them, the cells and the progress text show them,
 * the upgrade button sends their positions and the server's answer empties them. They are compared
 * with the bag on loading, after a change of the pick and before sending.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "events/Day.h"
#include "events/Growth.h"
#include "events/Role.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/window/Window.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/FlyUpModule/XianYuanAddPop.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameDef.h"
#include "protocol/Player.h"
#include "state/growth/FlyUpManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size WindowSize{990, 670}, LeftPanel{456, 552}, Smelting{478, 240}, Converting{478, 304};
constexpr Point Left{-263, -23}, UpperRight{212, 133}, LowerRight{212, -147};
constexpr auto Paper = "#common2plist/tongyong_toudi1.png";
constexpr Color Edge{20, 30, 38, 255};
constexpr int Columns = 6, FewestRows = 2;
// BarWidth and BarPercent are both widths, the first of the level's bar and the second of the
// small bar on each conversion card.
constexpr float Cell = 76, BarWidth = 400, BarPercent = 266;

FlyUpManager& affinity() { return the<FlyUpManager>(); }
std::int64_t prop(int key) { return the<RoleManager>().getProp(key); }
// Kept between 0 and the highest level, so that whatever is looked up by level gets one in that
// range, even if the property is outside it.
int level() {
    return int(std::clamp<std::int64_t>(prop(RoleProp::xianYuanLevel), 0, affinity().getMaxXianYuanLevel()));
}

// What he can do without comes first.
XianYuanAddPop::Items smeltable() {
    XianYuanAddPop::Items items;
    // A place in the bag can be without an item, so that is tested before canSmelt takes it by
    // reference.
    for (const auto& [pos, item] : the<BagManager>().getBagItems())
        if (item && affinity().canSmelt(*item)) items.push_back(item);
    // Tuples compare from the left: career decides first, then quality, then level. A quality 5
    // item of another career therefore comes before a quality 2 item of his own.
    auto worth = [](const Ref<ItemData>& item) {
        ItemId id = item->getItemId();
        return std::tuple{GameUtil::isMyCareerItem(id), the<BagManager>().getCfg(id)->quality, item->getLevel()};
    };
    // Being stable, the sort leaves items of equal worth in the order in which the bag gave them.
    std::ranges::stable_sort(items, {}, worth);
    return items;
}

} // namespace

// Immortal affinity: its title, what it gives, what raises it, and what it can be changed into.
class XianYuanModule : public UIModule {
public:
    void dispose() override {
        // The member is emptied before the popup is disposed, so nothing that runs meanwhile can
        // reach the popup through _addPop.
        if (_addPop) std::exchange(_addPop, nullptr)->dispose();
        the<EventManager>().dispatchEvent(EventName::ROLE_MODULE_CHECK_RED_WIDGET, IndexEvent{GameDef::ROLE_PAGE_ROLE});
        UIModule::dispose();
    }

protected:
    // Each entry passes isRegister on, so one line here serves for both signing on and signing
    // off.
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&XianYuanModule::onGCXianYuanDataRsp, isRegister);
        registerCmd(&XianYuanModule::onGCPlayerDataUpdata, isRegister);
        registerCmd(&XianYuanModule::onGCXianYuanTranslateRsp, isRegister);
        registerCmd(&XianYuanModule::onGCItemDevourRsp, isRegister);
        addEvent(EventName::FLY_UP_MANAGER_UPDATE_UI_XIAN_YUAN_RED_STATE, &XianYuanModule::onRed, isRegister);
        addEvent(EventName::NEW_DAY, &XianYuanModule::ask, isRegister);
        addEvent(EventName::GUIDE_ON_CLICK_ADD_BTN, &XianYuanModule::openAddPop, isRegister, MsgManager::MSG_MIN_LEVEL);
        addEvent(EventName::GUIDE_ON_CLICK_UPDATE_BTN, &XianYuanModule::onClickUpdateXianYuan, isRegister,
                 MsgManager::MSG_MIN_LEVEL);
    }

    void build() override {
        auto* window = _root->add<Window>(WindowSize, "word/xianyuan_zi_xianyuan.png");
        window->onClose({this, &XianYuanModule::onClose});
        updateMoney(window, Point{WindowSize.width / 2 - 475, WindowSize.height / 2 - 35});
        addTitle(window->add<Sprite9>(Paper, LeftPanel)->pos(Left)->add<Node>()->pos(LeftPanel.width / 2, 0));
        addSmelting(window->add<Sprite9>(Paper, Smelting)->pos(UpperRight)->add<Node>()->pos(Smelting.width / 2, 0));
        addConverting(
            window->add<Sprite9>(Paper, Converting)->pos(LowerRight)->add<Node>()->pos(Converting.width / 2, 0));
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {});
        // Put up before asking; the answer in onGCXianYuanDataRsp takes it away, or doUnLoad if he
        // leaves earlier.
        the<UIManager>().showWaitingAction(this, _root.get());
        ask();
        // doUnLoad keeps the picked items, so some of them may have left the bag by the next
        // loading. They must go before updateModule counts and draws them.
        dropGone();
        updateModule();
    }
    void doUnLoad(const Data& loadData) override {
        // The answer may not have come yet, and then nothing else would take the waiting sign
        // away.
        the<UIManager>().hideWaitingAction(this);
        if (_addPop) std::exchange(_addPop, nullptr)->dispose();
        UIModule::doUnLoad(loadData);
    }

private:
    // One card of the conversions. Target and name are given in _exchanges; the pointers are null
    // until addConverting has made the nodes, so updateExchange may not run before build.
    struct Exchange { // into what
        FlyUpManager::Conversion to;
        std::string_view name;
        Label *title = nullptr, *gain = nullptr, *value = nullptr, *noOpen = nullptr;
        Node* bar = nullptr;
        ProgressBar* fill = nullptr;
        Button* button = nullptr;
    };

    // ---- what is always there. Each part's origin is the middle of its lower edge.

    void addTitle(Node* in) {
        float top = LeftPanel.height;
        in->add<Label>("仙元等级", 20, COLOR_NEW_6)->anchor(1, .5f)->pos(0, top - 32);
        _level = in->add<Node>()->anchor(0, .5f)->pos(10, top - 32);
        in->add<Button>(UIUtil::HELP)->pos(194, top - 34)->onTap({this, [] {
                                                                      the<ModuleManager>().openOrTell(
                                                                          CopyRuleData{.title = L("XianYuan_tipsName"),
                                                                                       .rule = L("XianYuan_tipsDesc")});
                                                                  }});
        _titles = in->add<Node>()->pos(0, top - 102);
        in->add<Label>("头衔效果:", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(-206, top - 166);
        _effect = in->add<RichText>("", 18, COLOR_NEW_5)->wrap(412)->anchor(0, 1)->pos(-206, top - 180);
        _props = in->add<Node>()->pos(-206, top - 250);
        in->add<Sprite9>("image/lingchong_jindudi.png", Size{BarWidth + 10, 28})->pos(0, 158);
        _bar = in->add<ProgressBar>("image/lingchong_jindutiao.png", Size{BarWidth, 20})->pos(0, 158);
        _exp = in->add<RichText>("", 16, COLOR_NEW_12)->outline(Edge)->anchor(.5f, .5f)->pos(0, 158);
        _leftToday = in->add<RichText>("", 18, COLOR_NEW_5)->anchor(.5f, .5f)->pos(0, 118);
        in->add<Button>(UIUtil::YELLOW_FLOWER, "提升仙元")
            ->size(170, 58)
            ->pos(0, 50)
            ->onTap({this, &XianYuanModule::onClickUpdateXianYuan});
    }

    void addSmelting(Node* in) {
        in->add<Label>("吞噬物品", 20, COLOR_NEW_6)->pos(0, Smelting.height - 24);
        // The count below is in whole rows of six. With 3 picked it is at least 2 rows, so 12
        // cells; with 12 picked 12 / 6 + 1 makes 3 rows, so 18 cells, and a full last row still
        // leaves room for the add symbol.
        _cells = in->add<ListView>(Size{Cell * Columns, 180}, Cell)->columns(Columns)->anchor(.5f, 0)->pos(0, 10);
        // There is always a place to spare.
        _cells->rows({this, [this] { return std::max(FewestRows, int(_items.size()) / Columns + 1) * Columns; }},
                     {this, &XianYuanModule::fillCell});
    }

    void addConverting(Node* in) {
        float top = Converting.height;
        in->add<Label>("当前等级", 18, COLOR_NEW_6)->anchor(1, .5f)->pos(-122, top - 28);
        _from = in->add<Node>()->anchor(0, .5f)->pos(-112, top - 28);
        in->add<Label>("转换后等级", 18, COLOR_NEW_6)->anchor(1, .5f)->pos(130, top - 28);
        _to = in->add<Node>()->anchor(0, .5f)->pos(140, top - 28);
        _cost = in->add<RichText>("", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(-222, top - 60);
        _times = in->add<RichText>("", 18, COLOR_NEW_5)->anchor(1, .5f)->pos(222, top - 60);
        // The cards go down in steps of 68: with a height of 304 they stand at 194, 126 and 58.
        float y = top - 110;
        for (Exchange& row : _exchanges) {
            auto* card = in->add<Node>()->pos(0, std::exchange(y, y - 68));
            card->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{450, 62});
            card->add<Sprite>(GameUtil::getPropIcon(row.to))->size(40, 40)->pos(-192, 0);
            row.title = card->add<Label>(row.name, 18, COLOR_NEW_5)->anchor(0, .5f)->pos(-160, 15);
            row.gain = card->add<Label>("", 18, COLOR_Q_3)->anchor(1, .5f)->pos(-160 + BarPercent, 15);
            // Its middle is at -160 + 133 = -27, halfway between the left edge of the title at
            // -160 and the right edge of the gain at 106.
            row.bar = card->add<Node>()->pos(-160 + BarPercent / 2, -13);
            row.bar->add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{BarPercent, 20});
            row.fill = row.bar->add<ProgressBar>("#common2plist/qichong_jindutiao1.png", Size{BarPercent - 6, 14});
            row.fill->anchor(.5f, .5f);
            row.value = row.bar->add<Label>("", 16, COLOR_NEW_12)->outline(Edge);
            row.noOpen = card->add<Label>("", 18, COLOR_Q_6)->anchor(0, .5f)->pos(-160, -13);
            row.button = card->add<Button>(UIUtil::YELLOW, "转换", 18)->size(100, 44)->pos(166, 0);
            // The handler keeps a reference to the row, so the rows must not move in memory.
            // _exchanges is a plain array member for which that holds; a vector that grows would
            // break it.
            row.button->onTap({this, [this, &row] { onClickExChange(row.to, row.name); }});
        }
    }

    // ---- as it is now

    void updateModule() {
        // Everything is read from the managers again, so this can follow any answer of the server,
        // in any order.
        updateCommonNode();
        updateTitleNode();
        updateProps();
        // Must be set before the cells are refreshed, since fillCell reads it for the cell with
        // the add symbol.
        _red = affinity().checkXianYuanRedWidget();
        _cells->refresh();
        // The first number is the level he has, the second the one he would have after paying for
        // one conversion.
        int now = level(), after = affinity().getExChangeXianYuanLevel(now, prop(RoleProp::xianYuanExp));
        GameUtil::numToPic(_from, now, NumCol::ZHANLI_RW);
        GameUtil::numToPic(_to, after, NumCol::ZHANLI_RW);
        int from = affinity().getOpenSysYuanLevel();
        if (now >= from)
            _cost->set("#44403d兑换#da1a27消耗#44403d仙元经验" + std::to_string(affinity().getTranslateCost(now)));
        else _cost->set("#44403d仙元低于" + std::string(COLOR_Q_6_STR) + std::to_string(from) + "级#44403d时不可兑换");
        // Level and remaining times are the same for all cards; whether a single target is open is
        // added in updateExchange.
        for (Exchange& row : _exchanges) updateExchange(row, now >= from && translateTimes() > 0);
    }

    // What adds up to levels shows how far he is with it; what he can't have yet, from when on.
    void updateExchange(Exchange& row, bool canConvert) {
        auto data = affinity().makeGrowSysData(row.to);
        row.gain->text("+" + std::to_string(data.upExp));
        // A locked target has its notice in this spot, and a target without a sum has no progress
        // to show, so in both cases the bar is hidden.
        row.bar->visible(data.funState && data.sumExp > 0);
        // A sum of 0 must not be divided by. Otherwise 50 of 200 gives 25.
        row.fill->percent(data.sumExp > 0 ? float(100 * double(data.curExp) / double(data.sumExp)) : 0);
        row.value->text(GameUtil::getNumShow(double(data.curExp)) + "/" + GameUtil::getNumShow(double(data.sumExp)));
        // Relies on the visibility set just before. Title and gain move up to 15 to leave room for
        // the bar or the notice, and stand at 0 when there is neither.
        float y = row.bar->visible() || !data.funState ? 15 : 0; // nothing stands below
        row.title->y(y);
        row.gain->y(y);
        row.noOpen->visible(!data.funState)->text(std::to_string(data.funLevel) + "级开启");
        // Grey goes by the same three conditions that onClickExChange checks: level, remaining
        // times and an open target.
        row.button->grey(!canConvert || !data.funState, true);
    }

    void updateCommonNode() {
        // The picked items are counted in again, so a redraw caused by the server does not lose
        // the number behind the experience.
        showProgress(gain());
        std::int64_t left = affinity().getLeftToday(), vip = prop(RoleProp::vipLevel);
        _leftToday->set("#4e6070今日剩余提升仙元:" + std::string(left > 0 ? COLOR_Q_3_STR : COLOR_Q_6_STR) +
                        std::to_string(left) + "(VIP" + std::to_string(vip) + ")");
        _times->set("#4e6070今日剩余次数:  " + std::string(translateTimes() > 0 ? "#0d773f" : "#da1a27") +
                    std::to_string(translateTimes()));
    }

    // What is picked stands behind what he has, red when today has no room for it.
    void showProgress(std::int64_t gain) {
        // A most of 0 or less means there is no further level: the bar is full and the text says
        // so, without any numbers. Otherwise 300 of 1200 fills 25 percent.
        std::int64_t exp = prop(RoleProp::xianYuanExp), most = affinity().getUpgradeExpByLevel(level());
        _bar->percent(most > 0 ? float(100 * double(exp) / double(most)) : 100);
        if (most <= 0) return void(_exp->set("已满级"));
        std::string text = std::to_string(exp) + "/" + std::to_string(most);
        // With 100 left today a pick worth 100 is still green and one worth 101 is red, the same
        // limit at which onClickUpdateXianYuan refuses. Nothing picked adds no text.
        if (gain) text += (gain <= affinity().getLeftToday() ? "#5fe03d +" : "#ff5a46 +") + std::to_string(gain);
        _exp->set(text);
    }

    void updateTitleNode() {
        int now = level();
        bool isTop = now >= affinity().getMaxXianYuanLevel();
        GameUtil::numToPic(_level, now, NumCol::ZHANLI_RW);
        _effect->set("对头衔等级低于自身的玩家额外造成#0d773f" +
                     std::to_string(affinity().getEffectAddtionByLevel(now)) + "%伤害");
        // The badges are made anew each time, so the former ones have to go or they would lie on
        // top of each other.
        _titles->removeChildren();
        auto title = [this](int of, float x) {
            auto badge = GameUtil::getXianYuanImage(of);
            // Step 0 means there is no badge for this level, so words stand in its place.
            if (!badge.step) return void(_titles->add<Label>("无头衔", 18, COLOR_Q_2)->pos(x, 0));
            _titles->add<Sprite>(badge.image)->size(72, 72)->pos(x, 0);
            GameUtil::numToPic(_titles->add<Node>()->anchor(.5f, .5f)->pos(x, -34), badge.step, NumCol::XIANYUANNUM);
        };
        // At the highest level the one badge stands in the middle. Below it the present one moves
        // to the left, with an arrow and the next level's badge after it, and now + 1 stays within
        // the highest level.
        title(now, isTop ? 0.f : -100.f);
        if (isTop) return;
        _titles->add<Sprite>("#common2plist/xuanjue_jiantou.png")->size(44, 36);
        title(now + 1, 100);
    }

    void updateProps() {
        _props->removeChildren();
        int at = 0;
        for (const auto& [now, next] : affinity().getBasePropAndNextLevelAddition()) {
            // Both numbers are written in the way that belongs to the attribute's key. A next of 0
            // leaves out the green addition.
            auto value = [key = now.key](std::int64_t of) { return the<RoleManager>().getAttrValue(key, of); };
            auto* line = _props->add<RichText>(GameUtil::getAttrNameByKey(now.key, true) + ":" + value(now.value) +
                                                   (next ? std::string(COLOR_Q_3_STR) + "  +" + value(next) : ""),
                                               18, COLOR_NEW_5);
            // Two to a line, as at / 2 is a whole division: 0 and 1 stand at height 0, 2 and 3 at
            // -30, the odd ones 212 to the right.
            line->anchor(0, .5f)->pos(at % 2 ? 212 : 0, -30 * float(at / 2));
            ++at;
        }
    }

    int translateTimes() const { return int(prop(RoleProp::translateTimes)); }

    // ---- smelting

    void fillCell(ListRow& row) {
        row.removeChildren();
        // Rows count from 1, places from 0. Places below the number of picked items show one and
        // give it back on a tap, the next place opens the popup, and those after it stay empty.
        auto place = std::size_t(row.index() - 1);
        auto* cell = row.add<ItemCell>()->scale(.9f)->pos(3, 3);
        cell->setItemData(place < _items.size() ? _items[place].get() : nullptr);
        if (place < _items.size())
            cell->onTap({this, [this, place] {
                             // Later items move down by one place. The refresh in updateSelection
                             // gives their cells new handlers; with the old ones the next tap
                             // would remove the wrong item.
                             _items.erase(_items.begin() + std::ptrdiff_t(place));
                             updateSelection();
                         }});
        else if (place == _items.size()) {
            cell->showAddSymbol({this, &XianYuanModule::openAddPop});
            cell->setRedWig(_red);
        }
    }

    // What he has sold or used meanwhile can't be smelted.
    void dropGone() {
        // It is the object that is compared, not its kind: if another item of the same id now lies
        // at that position, the picked one still counts as gone.
        std::erase_if(_items, [](const Ref<ItemData>& item) {
            return the<BagManager>().getBagDataByPos(item->getPos()) != item.get();
        });
    }

    void updateSelection() {
        // Comes first, so that the sum and the cells are drawn from the same list.
        dropGone();
        showProgress(gain());
        _cells->refresh();
    }

    // Each stack counts with all its pieces, as in the popup, so both show the same sum for the
    // same pick.
    std::int64_t gain() const {
        std::int64_t gain = 0;
        for (const Ref<ItemData>& item : _items)
            gain += the<BagManager>().getCfg(item->getItemId())->xianYuanExp * item->getCount();
        return gain;
    }

    void openAddPop() {
        // The guide event can ask for the popup as well as the cell, and a second one would take
        // the first one's place in _addPop without disposing it.
        if (_addPop) return;
        // The list is made at this moment; what was picked earlier is not ticked in it, and the
        // popup starts from its own filters.
        _addPop = new XianYuanAddPop(_root.get(), smeltable(), {this, &XianYuanModule::showSelectCells});
        _addPop->load();
    }

    // Nothing leaves what was picked before.
    void showSelectCells(const std::vector<int>& places) {
        // The popup is closed whether or not something was picked, and the empty member lets
        // openAddPop make a new one. places can still be read afterwards, as it is not a member of
        // the popup.
        std::exchange(_addPop, nullptr)->dispose();
        if (places.empty()) return;
        _items.clear();
        for (int pos : places)
            if (ItemData* item = the<BagManager>().getBagDataByPos(pos)) _items.push_back(item);
        updateSelection();
    }

    void onClickUpdateXianYuan() {
        auto& tips = the<TipsWordManager>();
        if (level() >= affinity().getMaxXianYuanLevel()) return tips.showWord("仙元已达最大等级");
        // Before the test for an empty list, since the last picked item may have just left the
        // bag, and before the positions are collected for the order.
        dropGone();
        if (_items.empty()) return tips.showWord("请先选择吞噬物品");
        // The order goes as a whole or not at all: with 500 left today 500 is sent, while 501 is
        // refused and the pick stays as it is.
        if (gain() > affinity().getLeftToday())
            return tips.showWord("今日获得的仙元经验已达上限，提升VIP等级可提升每日获得仙元经验上限");
        CGItemDevourReq order;
        // Only positions are sent. _items stays filled until onGCItemDevourRsp, so the pick is
        // still there if no answer comes.
        for (const Ref<ItemData>& item : _items) order.itemPosList.push_back(item->getPos());
        request(order);
    }

    // ---- converting

    void onClickExChange(FlyUpManager::Conversion to, std::string_view name) {
        auto& tips = the<TipsWordManager>();
        // The tests go from the affinity level to the target's own condition to the remaining
        // times, and the first that fails tells him what he lacks.
        int now = level(), from = affinity().getOpenSysYuanLevel();
        if (now < from) return tips.showWord("请先将仙元等级提升至" + std::to_string(from) + "级");
        auto data = affinity().makeGrowSysData(to);
        if (!data.funState) return tips.showWord("请先将角色提升至" + std::to_string(data.funLevel) + "级");
        if (translateTimes() <= 0) return tips.showWord("兑换次数不足");
        std::string question = "是否消耗#0b8109仙元经验" + std::to_string(affinity().getTranslateCost(now)) +
                               "#44403d转换成#0b8109" + std::to_string(data.upExp) +
                               (to == FlyUpManager::EXPID ? "点" : "") + std::string(name);
        // Paying can cost a level: if he has 12 now and would have 11 afterwards, the question
        // says so in red.
        if (affinity().getExChangeXianYuanLevel(now, prop(RoleProp::xianYuanExp)) < now)
            question += "\n#da1a27(仙元将掉级)";
        the<AlertManager>().showAlert({.alertType = AlertType::SHOP_CLICK_BUY,
                                       .content = question,
                                       .finishHandler = {this,
                                                         [this, to](AlertMode answer) {
                                                             // Any answer but YES leaves everything as it is. The
                                                             // target is held by value, as the answer comes long
                                                             // after this method has returned.
                                                             if (answer == AlertMode::YES)
                                                                 request(CGXianYuanTranslateReq{to});
                                                         }},
                                       .size = {480, 270},
                                       .btnConY = -90});
    }

    // ---- what the server tells

    void ask() { request(CGXianYuanDataReq{}); } // what is left today
    // Also receives the answer to the request made on a new day, when there is no waiting sign
    // from doLoad any more.
    void onGCXianYuanDataRsp(const GCXianYuanDataRsp&) {
        the<UIManager>().hideWaitingAction(this);
        updateModule();
    }
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changed) {
        // Returns at the first of these values that has changed, so one message causes one redraw
        // at most, and messages about other values cause none.
        for (int key : {RoleProp::xianYuanLevel, RoleProp::xianYuanExp, RoleProp::immortalLuck, RoleProp::exp,
                        RoleProp::vipLevel})
            if (RoleManager::valueIn(changed, key)) return updateModule();
    }
    void onGCXianYuanTranslateRsp(const GCXianYuanTranslateRsp&) { updateModule(); }
    void onGCItemDevourRsp(const GCItemDevourRsp&) {
        // The smelted items must leave the pick before the redraw, or their gain would still be
        // added behind the new experience.
        _items.clear();
        updateModule();
    }
    // Only the mark on the add cell depends on this, so the cells are enough.
    void onRed(bool state) {
        _red = state;
        _cells->refresh();
    }

    // Holds the items themselves rather than positions, which lets dropGone notice when a position
    // has got another item.
    XianYuanAddPop::Items _items; // picked
    Ref<XianYuanAddPop> _addPop;
    bool _red = false;
    Node *_level = nullptr, *_titles = nullptr, *_props = nullptr, *_from = nullptr, *_to = nullptr;
    RichText *_effect = nullptr, *_exp = nullptr, *_leftToday = nullptr, *_cost = nullptr, *_times = nullptr;
    ProgressBar* _bar = nullptr;
    ListView* _cells = nullptr;
    Exchange _exchanges[3] = {
        {FlyUpManager::EXPID, "经验"}, {FlyUpManager::GOLDID, "元宝"}, {FlyUpManager::BINDGOLDID, "绑定元宝"}};
};
ZK_MODULE(XianYuanModule)

} // namespace zk
