/*
 * Shows how long the player has sat and offers the gathered experience at several ratios, some
 * free and some for gold. Loading, news from SitManager and a change of vip level all lead to
 * update, which sets the bar and builds the rows of options anew. A free claim is requested at
 * once, while a paid one passes through the gold check and an alert before its request. A second
 * page without content is registered at the end.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "module/BasePage.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/player/RoleManager.h"
#include "state/world/SitManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size Whole{810, 565}, Bar{470, 35}, Option{538, 87};
constexpr float OptionStep = 88, FirstOptionY = 76, ButtonX = 440;
// Sent with the claim to tell the two kinds apart.
constexpr int Free = 1, Paid = 2;

// From 60 minutes on only whole hours are named: 59 stays in minutes, while 60 and 119 both read
// as 1 hour.
std::string timeText(int minutes) {
    return minutes < 60 ? std::to_string(minutes) + L("sit_word_unit_minutes")
                        : std::to_string(minutes / 60) + L("sit_word_unit_hour");
}

std::string titleOf(int ratio) {
    // Ratios up to 2 each have a text of their own, such as sit_word_exp_ratio_2; higher ones
    // share a text that takes the Chinese numeral.
    if (ratio <= 2) return L("sit_word_exp_ratio_" + std::to_string(ratio));
    return L("sit_word_exp_ratio", GameUtil::numToChineseNum(ratio));
}

} // namespace

// Sitting in meditation, and the experience that it has gathered.
class SitPanel : public BasePage {
public:
    explicit SitPanel(Node* container) : BasePage(container) {
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Whole);
        _root->add<Sprite9>("image/fuli_riqidida.png", Size{760, 54})->pos(0, 244);
        _root->add<Sprite>("word/fuli_zi_dazuoshouyi.png")->pos(0, 244);
        _root->add<Label>(L("sit_word_time"), 20.f, COLOR_NEW_6)->anchor(1, .5f)->pos(-250, 170);
        _root->add<Sprite9>("#common2plist/fuli_dazuo_jindudi.png", Bar)->pos(-8, 170);
        _bar = _root->add<ProgressBar>("#common2plist/fuli_dazuo_jindutiao.png", Size{460, 25})->pos(-8, 170);
        _time = _root->add<Label>("", 18.f)->outline({20, 30, 38, 255})->pos(-8, 170);
        _root->add<Button>(UIUtil::YELLOW_FLOWER)
            ->face("word/fuli_zi_dazhuoshouyi.png")
            ->size(140, 54)
            ->pos(310, 170)
            ->onTap({this, &SitPanel::start});
        _options = _root->add<Node>();
    }

protected:
    void registerAll(bool isRegister) override {
        addEvent(EventName::SIT_UPDATE_SITINFO, &SitPanel::update, isRegister);
        registerCmd(&SitPanel::onPlayerData, isRegister);
    }
    void doLoad(const Data&) override { update(); }

private:
    void onPlayerData(const GCPlayerDataUpdata& changes) {
        // Player data covers much else, so the rows are rebuilt only if the vip level is among the
        // changes.
        if (RoleManager::valueIn(changes, RoleProp::vipLevel)) update();
    }
    void update() {
        const auto& sit = the<SitManager>();
        // A maximum of 0 must not be divided by. Whole numbers round down, so 50 of 480 minutes
        // give 10, and anything under one percent hides the bar.
        int percent = sit.getSitTimeMax() > 0 ? sit.getSitTime() * 100 / sit.getSitTimeMax() : 0;
        _bar->percent(float(percent))->visible(percent > 0);
        _time->text(timeText(sit.getSitTime()));
        // The old rows go first, then the new ones are stacked downwards from 76 in steps of 88:
        // 76, -12, -100.
        _options->removeChildren();
        float y = FirstOptionY;
        for (const SitOption& option : sit.getExpRatioList()) addOption(option, std::exchange(y, y - OptionStep));
    }
    void addOption(const SitOption& option, float y) {
        const auto& sit = the<SitManager>();
        auto* row = _options->add<Sprite9>("image/fuli_qiandaodi.png", Option)->pos(0, y);
        std::string exp = std::to_string(mulClamped(sit.getSitExp(), option.ratio));
        row->add<RichText>(L("sit_desc_cur_exp", titleOf(option.ratio), exp), 20, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(24, Option.height / 2);
        // A free ratio above the current one names the vip level it needs and gets no button.
        if (!option.isUseGold && option.ratio > sit.getCurExpRatio()) {
            row->add<Label>(L("sit_word_vipcanget", option.vip), 20.f, COLOR_Q_6)->pos(ButtonX, Option.height / 2);
            return;
        }
        // Of the free options only the one equal to the current ratio can be claimed: at ratio 2
        // the button for 1 stays grey. A paid option needs nothing but some experience.
        bool canClaim = sit.getSitExp() > 0 && (option.isUseGold || option.ratio == sit.getCurExpRatio());
        auto* button = row->add<Button>(UIUtil::YELLOW)->face("word/fuli_zi_lingqu.png")->size(120, 46);
        // The button of a paid option sits lower to leave room for the price above it.
        button->pos(ButtonX, option.isUseGold ? 32 : Option.height / 2)->grey(!canClaim, true)->touchable(canClaim);
        // The option is copied, as the handler outlives the loop and its reference.
        button->onTap({this, [this, option] { collect(option); }});
        if (!option.isUseGold) return;
        row->add<Label>("(", 18.f, COLOR_Q_3)->pos(ButtonX - 32, 69);
        row->add<Sprite>(GameUtil::getPropIcon(RoleProp::gold))->size(24, 24)->pos(ButtonX - 14, 69);
        row->add<Label>(std::to_string(sit.getCost()) + ")", 18.f, COLOR_Q_3)->anchor(0, .5f)->pos(ButtonX + 2, 69);
    }

    // The result of startSit picks the text: a result of 1 shows sit_tip_start_1.
    void start() { the<TipsWordManager>().showKey("sit_tip_start_" + std::to_string(the<SitManager>().startSit())); }
    void collect(const SitOption& option) {
        if (!option.isUseGold) return request(CGGetSitExpReq{Free});
        // Any answer but YES ends the matter without a request.
        auto onAnswer = [this](AlertMode answer) {
            if (answer == AlertMode::YES) request(CGGetSitExpReq{Paid});
        };
        // The ratio is copied for later use, while the cost is read again when the alert is built.
        auto ask = [this, onAnswer, ratio = option.ratio] {
            the<AlertManager>().showAlert({.alertType = AlertType::GET_SIT_EXP,
                                           .content = L("sit_alert_tip_get_exp", the<SitManager>().getCost(), ratio),
                                           .finishHandler = {this, onAnswer},
                                           .yesLabel = L("sit_tip_btn_buy_exp"),
                                           .noLabel = L("sit_tip_btn_cancle"),
                                           .size = {440, 240},
                                           .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
        };
        // The alert is not opened here: ask is handed over with the cost and runs only when it is
        // called.
        ZelkUtil::useGoldDoST(the<SitManager>().getCost(), {this, ask}, true);
    }

    ProgressBar* _bar;
    Label* _time;
    Node* _options;
};
ZK_PAGE(SitPanel)

// Nothing is given here yet.
class VipGiftPanel : public BasePage {
public:
    using BasePage::BasePage;
};
ZK_PAGE(VipGiftPanel)

} // namespace zk
