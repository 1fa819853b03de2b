/*
 * Lists trades of items and currency for a prize, through a shared base page and two layouts of
 * it. On draw the base sorts the keys of the offers into _order; each row of the list then turns
 * its key back into the config entry, works out how often the trade is left and lays out costs,
 * prize and button. The derived pages must create the list with addOffers in their constructors,
 * and they supply the wording and the width. A change of items refreshes the rows without a new
 * sort.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "module/common/Countdown.h"
#include "module/common/NodeUtil.h"
#include "module/common/activity/ActivityHead.h"
#include "module/common/activity/ActivityPage.h"
#include "module/common/activity/ActivitySide.h"
#include "module/common/activity/CostRow.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/activity/OpenActivityManager.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr std::string_view Card = "#common2plist/tongyong_wenzidikuang.png";
constexpr float HeadHeight = 108, RulesHeight = 110, Gap = 6;
constexpr Size Offer{607, 112}, WideOffer{700, 110}, ButtonSize{130, 50};

} // namespace

// Trades items and bound gold for others. Each offer can be taken so many times, or any number.
class ExchangePage : public ActivityPage {
public:
    ExchangePage(Node* container, Size offer) : ActivityPage(container), _offerSize(offer) {}

protected:
    // Has to run before anything draws or refreshes, because the other methods use _list without a
    // check. The count is read from _order at the time of asking, so the list follows the last
    // draw.
    ListView* addOffers(float height, float gap) {
        _list = _root->add<ListView>(Size{_offerSize.width, height}, _offerSize.height)->gap(gap)->delayCreate();
        return _list->rows({this, [this] { return int(_order.size()); }}, {this, &ExchangePage::fillOffer});
    }
    void registerAll(bool isRegister) override {
        ActivityPage::registerAll(isRegister);
        drawOn<GCConvertActivityRsp>(isRegister);
        registerCmd(&ExchangePage::onItems, isRegister);
    }
    // A claim changes both the count left and what he can still afford, so the rows are filled
    // again; their order depends on neither.
    void onClaimed(int) override { _list->refresh(); }

    void draw() override {
        _order.resize(cfg().reward.size());
        // A key is the place in the config counted from 1, and it is also what claim sends.
        // Sorting moves the keys, not the offers, so each key stays valid.
        for (std::size_t i = 0; i < _order.size(); ++i) _order[i] = int(i) + 1;
        // Offers with the same sortIndex keep the order of the config: indexes 5, 1, 5 give the
        // keys 2, 1, 3.
        std::ranges::stable_sort(_order, {}, [this](int key) { return offer(key).sortIndex; });
        _list->show(activityId());
    }

    // Not asked for 0, since fillOffer shows the picture for a used-up offer and returns before it
    // needs a text.
    virtual std::string leftText(int left) const = 0; // below 0 for any number
    virtual bool isWide() const { return false; }

private:
    void onItems(const GCItemChangeNotify&) {
        if (_root->visible()) _list->refresh(); // else its offers are still those of another activity
    }
    const ActivityReward& offer(int key) const { return cfg().reward[std::size_t(key) - 1]; }

    // How often he can still take it, below 0 for any number.
    int leftOf(int key) const {
        if (offer(key).count <= 0) return -1;
        // Until the server has answered there is no data, and the offer counts as not yet taken.
        // The same holds for a key that the map lacks.
        const auto* known = the<OpenActivityManager>().data<GCConvertActivityRsp>(activityId());
        auto made = known ? known->convertMap.find(key) : std::map<int, int>::const_iterator();
        bool has = known && made != known->convertMap.end();
        // The clamp keeps odd counts in range: of 5 allowed, 2 made leave 3, and 7 made leave 0
        // rather than a negative number, which would read as unlimited.
        return std::max(0, offer(key).count - (has ? std::clamp(made->second, 0, offer(key).count) : 0));
    }

    void fillOffer(ListRow& row) {
        // Rows count from 1 and _order from 0, so row 1 shows _order[0].
        int key = _order[std::size_t(row.index()) - 1], left = leftOf(key);
        // A copy, because the money is appended to it below and the config must stay as it is.
        std::vector<Reward> costs = offer(key).item;
        // Any money type other than bindGold is shown as gold.
        int currency = offer(key).moneyType == RoleProp::bindGold ? RoleProp::bindGold : RoleProp::gold;
        if (offer(key).costMoney > 0) costs.push_back({BagManager::getCoinToItemId(currency), offer(key).costMoney});
        float middle = _offerSize.height / 2, right = _offerSize.width - 84;
        row.removeChildren();
        row.add<Sprite9>(Card, _offerSize)->anchor(0, 0);
        auto* cost = row.add<CostRow>(CostRowOptions{.step = isWide() ? 92.f : 74.f, .signs = isWide()})->show(costs);
        // The money was pushed last, so its cell has the number costs.size(): two items and gold
        // make it cell 3. The text is captured by value, as the tap comes long after this call.
        if (offer(key).costMoney > 0) {
            std::string text = "兑换需要消耗" + std::to_string(offer(key).costMoney) +
                               (currency == RoleProp::bindGold ? "绑定元宝" : "元宝");
            cost->cell(int(costs.size()))->onTap({this, [text](const Ref<ItemData>&, ItemCell*) {
                                                      the<TipsWordManager>().showWord(text);
                                                  }});
        }
        // In the wide layout everything after the costs moves with their width: a width of 200
        // puts them at 112, the sign at 242 and the prize at 304. The narrow layout has fixed
        // places instead.
        cost->pos(isWide() ? 12 + cost->width() / 2 : 165, middle);
        float x = isWide() ? cost->x() + cost->width() / 2 + 30 : 345;
        if (isWide()) row.add<Label>("=", 26, COLOR_NEW_6)->pos(x, middle + 10);
        else row.add<Sprite>("image/huangjinghuiyuan_jiantou.png")->pos(x, middle);
        if (const auto& prizes = offer(key).prize; !prizes.empty()) {
            // Grey only at exactly 0 left; the -1 of an unlimited offer counts as true and keeps
            // its colour.
            auto* cell = row.add<ItemCell>(prizes[0])->setShowQualityEffect(true)->setColourGray(!left);
            cell->anchor(.5f, .5f)->scale(.9f)->pos(x + 62, middle);
        }
        if (!left) return void(row.add<Sprite>("word/zadan_zi_yiduihuan.png")->pos(right, middle));
        row.add<Label>(leftText(left), 18, COLOR_NEW_5)->pos(right, middle + 34);
        // The tap captures the key and not the row, because a row can be filled with another offer
        // later.
        row.add<Button>(UIUtil::GREEN, "兑换")
            ->grey(!cost->isEnough(), true)
            ->size(ButtonSize)
            ->pos(right, middle - 10)
            ->onTap({this, [this, key] { claim(key); }});
    }

    ListView* _list = nullptr;
    Size _offerSize;
    std::vector<int> _order; // keys of the offers
};

class ChangePaperPanel : public ExchangePage {
public:
    explicit ChangePaperPanel(Node* container) : ExchangePage(container, Offer) {
        _head = _root->add<ActivityHead>(Size{Room.width, HeadHeight})->pos(0, (Room.height - HeadHeight) / 2);
        _head->timeText(L("consumerank_huodongdaojishi", "%s"));
        // Positions count from the middle of the page, so a list shortened by head and gap has to
        // sink by half of that, (108 + 6) / 2 = 57.
        addOffers(Room.height - HeadHeight - Gap, Gap)->pos(0, -(HeadHeight + Gap) / 2);
    }

protected:
    void draw() override {
        _head->show(cfg());
        ExchangePage::draw();
    }
    // An unlimited offer shows no text here, whereas the wide page spells it out.
    std::string leftText(int left) const override { return left < 0 ? "" : "可兑换" + std::to_string(left) + "次"; }

private:
    ActivityHead* _head;
};
ZK_PAGE(ChangePaperPanel)

// In the windows with large pages, beside a picture and with its rules in sight.
class ActivityChangePaperPanel : public ExchangePage {
public:
    explicit ActivityChangePaperPanel(Node* container) : ExchangePage(container, WideOffer) {
        // Puts the list against the right edge, which leaves the rest of the width to the side
        // picture. The texts above it start 8 inside its left edge.
        float right = (Wide.width - WideOffer.width) / 2;
        float top = Wide.height / 2, textX = right - WideOffer.width / 2 + 8;
        _side = _root->add<ActivitySide>();
        _root->add<Label>("活动时间:", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(textX, top - 16);
        _left = _root->add<Countdown>(18.f, COLOR_Q_3, CountdownOptions{.over = "#da1a27活动已结束"});
        _left->anchor(0, .5f)->pos(textX + 90, top - 16);
        _root->add<Label>("活动说明:", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(textX, top - 44);
        _rules = _root->add<RichText>("", 18, COLOR_NEW_5)->wrap(580)->anchor(0, 1)->pos(textX + 90, top - 33);
        addOffers(Wide.height - RulesHeight, 3)->pos(right, -RulesHeight / 2);
    }

protected:
    void draw() override {
        _side->show(cfg());
        _rules->set(cfg().act_rule);
        // A negative close time is not handed to the countdown.
        if (std::int64_t end = the<OpenActivityManager>().getCloseTime(activityId()); end >= 0)
            _left->until(double(end));
        ExchangePage::draw();
    }
    std::string leftText(int left) const override {
        return "今日全服剩余:" + (left < 0 ? std::string("不限") : std::to_string(left));
    }
    // Besides the spacing, this puts signs between the costs and an equals sign instead of the
    // arrow before the prize.
    bool isWide() const override { return true; }

private:
    ActivitySide* _side;
    Countdown* _left;
    RichText* _rules;
};
ZK_PAGE(ActivityChangePaperPanel)

} // namespace zk
