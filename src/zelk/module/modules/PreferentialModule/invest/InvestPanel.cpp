/*
 * Shows one of two lists from InvestManager, the plan's income by day or the rebates for
 * everybody, with a foot for buying and a button that switches the view. InvestManager holds the
 * state; the page keeps the view and a sorted copy of the incomes. Replies from the server lead to
 * draw, which copies and sorts before the list fills its rows. A row's button goes through take,
 * which either tells why not or asks InvestManager for the income. Buying runs from askToBuy over
 * the alert to onAnswer.
 */
#include "base/Format.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Activity.h"
#include "module/common/activity/HeadedPage.h"
#include "module/common/activity/PrizeButton.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/AlertType.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/RoleProp.h"
#include "state/activity/InvestManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Room = ActivityPage::Room;
constexpr float Foot = 62, Gap = 6;
constexpr Size Row{Room.width, 92}, List{Room.width, HeadedPage::Below.height - Foot - Gap};

} // namespace

// The investment plan: what it pays each day, and on a second view what everybody gets the more players have bought it.
class InvestPanel : public HeadedPage {
public:
    explicit InvestPanel(Node* container) : HeadedPage(container) {
        // The foot takes the lowest 62 of the area below the head. The list is shorter by 62 + 6
        // and moves up by half of that, 34, so it ends 6 above the foot.
        float footY = BelowY - Below.height / 2 + Foot / 2;
        _list = _root->add<ListView>(List, Row.height)->gap(Gap)->pos(0, BelowY + (Foot + Gap) / 2);
        _list->rows({this, [this] { return int(_incomes.size()); }}, {this, &InvestPanel::fillIncome});
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{Room.width, Foot})->pos(0, footY);
        _note = _root->add<RichText>("", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(20 - Room.width / 2, footY);
        _buy = _root->add<Button>(UIUtil::YELLOW_FLOWER)->size(150, 52)->pos(Room.width / 2 - 90, footY);
        _buy->onTap({this, &InvestPanel::askToBuy});
        _gold = _buy->add<Sprite>("#common2plist/icon_yuanbao.png")->size(28, 28)->pos(28, 27);
        _other = _root->add<Button>(UIUtil::BLUE, "", 18)->size(130, 46);
        // 3 - _view turns 1 into 2 and 2 into 1.
        _other->pos(Room.width / 2 - 80, Room.height / 2 - 36)->onTap({this, [this] { showView(3 - _view); }});
    }
    void hidePage() override {
        HeadedPage::hidePage();
        askAgain(); // others buy it meanwhile
        // Set without showView, since a page that goes away needs no drawing; the next draw starts
        // with the plan.
        _view = Plan;
    }

protected:
    void registerAll(bool isRegister) override {
        HeadedPage::registerAll(isRegister);
        drawOn<GCInvestmentInfoRsp>(isRegister);
        drawOn<GCBuyInvestmentRsp>(isRegister);
        drawOn<GCGetIncomeRsp>(isRegister);
        addEvent(EventName::INVEST_PANEL_CHANGE_PAGE, &InvestPanel::onChangePage, isRegister);
    }
    bool ask() override { return the<InvestManager>().ask(), true; }

    void draw() override {
        HeadedPage::draw();
        auto& plan = the<InvestManager>();
        bool isPlan = _view == Plan, isBought = plan.isInvest();
        // Sorting works on this copy, so the manager's own order stays. It has to be filled before
        // _list->show, because the row count and fillIncome read it.
        _incomes = isPlan ? plan.getInvestRebateData() : plan.getAllRebateData();
        // What can be taken comes first. In the plan a kGot day ranks next, for its VIP bonus is
        // still open; for everybody a kGot entry is done and goes last. Equal ranks keep their
        // order. In the plan, days 1 to 4 as kGetVip, kGot, kCanGet and kClose come out as 3, 2,
        // 4, 1.
        std::ranges::stable_sort(_incomes, std::greater(), [isPlan](const InvestManager::Income& income) {
            switch (income.state) {
            case InvestIncomeState::kCanGet: return 4;
            case InvestIncomeState::kGot: return isPlan ? 3 : 1;
            case InvestIncomeState::kClose: return 2;
            default: return 1;
            }
        });
        _list->show(_view);

        _head->title(isPlan ? "word/touzhijihua_zi_touzijihua.png" : "word/touzijihua_zi_quanfufanli.png");
        _note->set(isPlan ? L("invest_text_buyTip") : L("invest_buy_num", plan.getBuyPeople()));
        // The label is shifted by 16 to make room for the gold icon, which goes once the plan is
        // bought.
        _buy->text(isBought ? "" : L("invest_btn_enable"))->labelOffset(isBought ? 0 : 16, 0)->grey(isBought, true);
        _buy->face(isBought ? "word/touzhijihua_zi_yijihuo.png" : "");
        _gold->visible(!isBought);
        _other->text(L(isPlan ? "invest_btn_all_rebate" : "invest_btn_invest_rebate"));
        auto canGet = [](const auto& incomes) {
            return std::ranges::count(incomes, InvestIncomeState::kCanGet, &InvestManager::Income::state) > 0;
        };
        // Looks at the list that is not in view: the red mark on the switch button tells of
        // something to take behind it.
        bool isRed = canGet(isPlan ? plan.getAllRebateData() : plan.getInvestRebateData());
        UIUtil::updateObjRedWid(_other, isRed);
    }

private:
    enum View { Plan = 1, Everybody }; // as INVEST_PANEL_CHANGE_PAGE tells them

    void showView(int view) {
        // The range is tested before the exchange, so an event with index 5 leaves _view alone. A
        // view already shown is not drawn again.
        if ((view != Plan && view != Everybody) || std::exchange(_view, view) == view) return;
        draw();
    }
    void onChangePage(const IndexEvent& asked) { showView(asked.index); }

    void fillIncome(ListRow& row) {
        const InvestManager::Income& income = _incomes[std::size_t(row.index()) - 1];
        // In the plan kGot means that the day's own income is taken and the VIP bonus is still to
        // come; at kGetVip the bonus is taken too.
        bool isBonus = _view == Plan && income.state == InvestIncomeState::kGot;
        // key is a number of buyers in the view for everybody, but a day in the plan.
        std::string title = _view == Everybody ? L("invest_buy_num", income.key)
                            : isBonus          ? L("invest_text_vipDouble", income.vipLevel)
                                               : "第" + std::to_string(income.key) + "天";
        float middle = Row.height / 2;
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Row)->anchor(0, 0);
        row.add<Label>(title, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(18, middle);
        // Too early is only a look: the button tells why.
        bool isTaken = income.state == InvestIncomeState::kGetVip ||
                       (_view == Everybody && income.state == InvestIncomeState::kGot);
        // Take a day in state kGot with vipLevel 4: a player at level 5 can take the bonus, while
        // one at level 2 sees the disabled look and gets a tip from take.
        bool canTake = income.state == InvestIncomeState::kCanGet || (isBonus && isVip(income.vipLevel));
        auto* button = row.add<PrizeButton>(
            PrizeLook{.text = L("vipgift_lingqu_2"), .size = {120, 46}, .fontSize = 20, .isAlive = true});
        button->state(isTaken ? AMState::kGot : canTake ? AMState::kCanGet : AMState::kDisable);
        if (_view == Everybody)
            button->progress(format("(%d/%d)", the<InvestManager>().getBuyPeople(), income.key), COLOR_NEW_6);
        // income is captured as a copy: the reference points into _incomes, which the next draw
        // replaces while the button may still be there.
        button->onTake({this, [this, income] { take(income); }})->pos(Row.width - 78, middle);
        // Places are 81 apart, also past a hidden reward: with the second of three hidden, the
        // others stand at 172 and 334.
        float x = 172;
        for (const Reward& reward : income.reward) { // what suits another career leaves its place empty
            bool isShown = _view == Plan || GameUtil::isMyCareerItem(reward.itemId);
            if (isShown)
                row.add<ItemCell>(reward)
                    ->setShowQualityEffect(true)
                    ->setColourGray(isTaken)
                    ->anchor(0, .5f)
                    ->scale(.85f)
                    ->pos(x, middle);
            x += 81;
        }
    }

    static bool isVip(int level) { return the<RoleManager>().getProp(RoleProp::vipLevel) >= level; }

    void take(const InvestManager::Income& income) {
        auto& plan = the<InvestManager>();
        // A closed day of the plan has two causes, and the tip names the one that holds: the plan
        // is bought but the day has not come, or it was never bought.
        if (income.state == InvestIncomeState::kClose && _view == Plan)
            return the<TipsWordManager>().showKey(plan.isInvest() ? "invest_text_lessDay" : "invest_text_noActive");
        bool isBonus = _view == Plan && income.state == InvestIncomeState::kGot;
        if (isBonus && !isVip(income.vipLevel)) return the<TipsWordManager>().showKey("invest_text_vipLimit");
        // The bonus is asked for by the same call as the day's own income; VipBonus added to the
        // day tells the two apart.
        plan.getIncome(income.key + (isBonus ? InvestConfig::VipBonus : 0));
    }

    void askToBuy() {
        if (the<InvestManager>().isInvest()) return;
        the<AlertManager>().showAlert({.alertType = AlertType::SHOP_CLICK_BUY,
                                       .content = L("invest_alertContent"),
                                       .finishHandler = {this, &InvestPanel::onAnswer},
                                       .yesLabel = L("consign_buy_buy"),
                                       .noLabel = L("common_cancel"),
                                       .size = {440, 240}});
    }
    void onAnswer(AlertMode answer) {
        if (answer != AlertMode::YES) return;
        // Gold is counted after the yes, so the amount at that moment decides, and exactly the
        // price is enough.
        if (GameUtil::getGoldCount() >= InvestConfig::Price) the<InvestManager>().buy();
        else GameUtil::showGoldShortage();
    }

    ListView* _list;
    RichText* _note;
    Button *_buy, *_other;
    Sprite* _gold;
    std::vector<InvestManager::Income> _incomes; // in the list
    int _view = Plan;
};
ZK_PAGE(InvestPanel)

} // namespace zk
