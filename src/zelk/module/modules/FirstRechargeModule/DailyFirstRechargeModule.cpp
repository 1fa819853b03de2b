/*
 * Shows the recharge gifts of the day with their awards and pictures, and beside them a column of
 * rewards for recharging on several days. RechargeGifts carries the tabs and the choice of gift,
 * and this class fills in the awards and pictures through overrides. The day rows are its own:
 * build creates them once, a tap requests the reward, and updateDays brings them up to date from
 * FirstRechargeManager after new data or an answer to a claim.
 */
#include "base/Format.h"
#include "core/Tables.h"
#include "device/GameLauncher.h"
#include "engine/Button.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/activity/FirstRechargeWindow.h"
#include "module/common/item/ItemCell.h"
#include "module/modules/FirstRechargeModule/RechargeGifts.h"
#include "module/util/UIUtil.h"
#include "state/shop/FirstRechargeManager.h"

namespace zk {
namespace {

constexpr int Columns = 3;
constexpr Point FirstAward{-160, 76}, Side{-290, -60};
constexpr Size DayRow{268, 106};
constexpr float DaysX = 284, DaysTop = 76, Step = 88;

} // namespace

// The offers of the day, and beside them the rewards for recharging on several days.
class DailyFirstRechargeModule : public RechargeGifts {
public:
    DailyFirstRechargeModule()
        : RechargeGifts({.tabs = {-407, 208}, .tab = {174, 58}, .button = {-136, -182}, .pulses = true}) {}

    // The window does not open in an audit version.
    bool checkCanOpen(const Data&) override { return !GameLauncher::IS_AUDIT_VERSION; }
    void dispose() override {
        the<UIManager>().disposeTexture(_moduleName);
        RechargeGifts::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        RechargeGifts::registerAll(isRegister);
        registerCmd(&DailyFirstRechargeModule::onGCGetTopup300AwardsRsp, isRegister);
    }

    void build() override {
        auto* window = _root->add<FirstRechargeWindow>(Callback<void()>{this, &DailyFirstRechargeModule::onClose});
        // These two nodes stay for the life of the window; a change of gift replaces only their
        // children.
        _pictures = window->add<Node>();
        _awards = window->add<Node>();
        addParts(window);
        window->add<Sprite>("word/leijichongzhi_jiangli_zi.png")->pos(DaysX, 158);
        for (int index = 1; index <= FirstRechargeManager::ContiRewards; ++index) addDay(window, index);
    }

    void doLoad(const Data& loadData) override {
        RechargeGifts::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &DailyFirstRechargeModule::onClose});
    }
    void doUnLoad(const Data& loadData) override {
        // Brings the red point up to date on leaving, after whatever he claimed here.
        the<FirstRechargeManager>().updateFRRedPoint();
        RechargeGifts::doUnLoad(loadData);
    }

    int tabsOfFirst() const override { return 2; }

    void showAwards(const FirstRechargeConfig& gift) override {
        _awards->removeChildren();
        int place = 0;
        for (const Prize& award : gift.awards) {
            _awards->add<ItemCell>(award)->setShowQualityEffect(true)->pos(
                FirstAward.x + Step * float(place % Columns), FirstAward.y - Step * float(place / Columns));
            ++place;
        }
    }

    void showPictures(int gift, FirstRechargeType type) override {
        _pictures->removeChildren();
        bool isDaily = type == FirstRechargeType::kDaily;
        // The second daily gift has no pictures of its own in use and borrows those of the first.
        int source = gift == 2 && isDaily ? 1 : gift;
        const FirstRechargeConfig* cfg = the<FirstRechargeManager>().getFirstRechargeCfg(
            source, isDaily || gift == 1 ? FirstRechargeType::kDaily : FirstRechargeType::kCreateRole);
        // The old pictures are gone by now, so a gift without config or pictures leaves the side
        // empty.
        if (!cfg || cfg->show.empty()) return;
        const AwardShow& show = cfg->show.front();
        Node* side = _pictures->add<Node>()->pos(Side);
        addPicture(side, show.descImg);
        addPicture(side, show.img);
        addRole(side, show);
        addMovie(side, show);
    }

    void onData() override {
        RechargeGifts::onData();
        updateDays();
    }

private:
    // Plain pointers to parts that the row's nodes hold; they are good only as long as the window
    // stands.
    struct Day {
        RichText* text;
        ItemCell* cell;
        Button* button;
        Sprite* got;
    };

    void addDay(Node* window, int index) {
        // Each row lies 106 + 6 = 112 below the one before: 76, -36, -148.
        auto* row = window->add<Sprite9>("image/zhujiemian_jindutiaodi.png", DayRow)
                        ->pos(DaysX, DaysTop - float(index - 1) * (DayRow.height + 6));
        auto* button = row->add<Button>(UIUtil::YELLOW_FLOWER, "领取", 18)->size(110, 44)->pos(190, 38);
        // Grey from the start, until updateDays knows that the reward is ready. The index is
        // captured by value and tells the server which reward is meant.
        button->clickInterval(1000)->grey(true, true)->onTap({this, [this, index] {
                                                                  request(CGGetTopup300AwardsReq{index});
                                                              }});
        // The mark for a claimed reward sits at the same spot as the button, so only one of the
        // two may be visible.
        _days[index] = {row->add<RichText>(" ", 18)->pos(DayRow.width / 2, 90),
                        row->add<ItemCell>()->setShowQualityEffect(true)->scale(.8f)->pos(24, 10), button,
                        row->add<Sprite>("word/fuli_yilingqu.png")->pos(190, 38)};
        _days[index].got->visible(false);
    }

    void updateDays() {
        const auto& gifts = the<FirstRechargeManager>();
        int reached = gifts.getContiTopupDay();
        for (auto& [index, day] : _days) {
            const ContiRechargeConfig* cfg = require<ContiRechargeConfig>().find(index);
            // A row without config stays as addDay made it, with a grey button.
            if (!cfg) continue;
            bool isGot = gifts.isContiRewardTaken(index), isReady = gifts.isContiRewardReady(index);
            // The count turns from red to yellow once enough days are reached: 2 of 3 is red, 3 of
            // 3 yellow.
            day.text->set(format("#ffffff累计%s天%s(%s/%s)#ffffff充值%s元宝", cfg->day,
                                 cfg->day <= reached ? "#f3ff30" : "#f21745", reached, cfg->day, cfg->gold));
            // The cell has room for one reward, so only the first of the config is shown.
            if (!cfg->reward.empty()) day.cell->setReward(cfg->reward.front());
            day.button->grey(!isReady, true)->visible(!isGot);
            UIUtil::updateObjRedWid(day.button, isReady);
            day.got->visible(isGot);
        }
    }
    // The answer itself is not read; the rows take the new state from FirstRechargeManager.
    void onGCGetTopup300AwardsRsp(const GCGetTopup300AwardsRsp&) { updateDays(); }

    Ref<Node> _pictures, _awards;
    // By the index of the reward, from 1, the same number that the config and the request use.
    std::map<int, Day> _days;
};
ZK_MODULE(DailyFirstRechargeModule)

} // namespace zk
