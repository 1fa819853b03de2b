#include "module/modules/SettingModule/SettingHangUpPage.h"

#include "core/DateUtil.h"
#include "core/Language.h"
#include "events/Role.h"
#include "module/manager/OfflineHangupManager.h"
#include "module/util/Palette.h"
#include "state/player/SettingManager.h"

namespace zk {

ZK_PAGE(SettingHangUpPage)

namespace {

constexpr std::string_view LockTimer = "setting_tips_cd";
constexpr Size ListSize{560, 385};
constexpr Point ListPlace{0, 43};
constexpr float HeadingHeight = 28, LineHeight = 31, GroupGap = 5; // so that all can be seen at once
constexpr float Left = 20, BoxLeft = 40, BoxColumn = 175, SwitchX = 500;
constexpr int Columns = 3;
constexpr float LineY = -152, TimeY = -182, NoteY = -220;

struct Choice {
    std::string_view text;
    int setting;
};
// Several choices are boxes, a single one with a description is a switch.
struct Group {
    std::string_view heading;
    std::vector<Choice> choices;
    bool isSwitch = false;
};

const std::vector<Group>& groups() {
    using enum SettingManager::Server_Setting;
    static const std::vector<Group> all{
        {"setting_gua_ji_fan_wei", {{"setting_dang_qian_ping_mu", rangeType}}},
        {"setting_zi_dong_shi_qu",
         {{"setting_bai_se_zhuang_bei", equipWhite},
          {"setting_Greed_zhuang_bei", equipGreed},
          {"setting_lan_se_zhuang_bei", equipBlue},
          {"setting_zi_se_zhuang_bei", equipPurple},
          {"setting_cheng_se_yi_shang", equipOrange},
          {"setting_gold_Icon", moneyPick},
          {"setting_other_things", otherPick}}},
        {"setting_zi_dong_tun_shi", {{"setting_tun_shi_titletext", autoCostEquip}}, true},
        {"setting_off_line_team", {{"setting_team_txt", autoTeam}}, true},
        {"setting_auto_buy", {{"setting_buy_live_Lb", autoRelive}}, true},
    };
    return all;
}

} // namespace

SettingHangUpPage::SettingHangUpPage(Node* container) : BasePage(container) {
    auto* list = _root->add<ListView>(ListSize)->anchor(.5f, .5f)->pos(ListPlace);
    for (const Group& group : groups()) {
        int lines = (int(group.choices.size()) + Columns - 1) / Columns;
        Size size{ListSize.width, HeadingHeight + LineHeight * float(lines) + GroupGap};
        Ref<Node> row = new Node;
        row->size(size);
        row->add<Label>(L(group.heading), 20.f, Palette::COLOR_NEW_6)
            ->anchor(0, .5f)
            ->pos(Left, size.height - HeadingHeight / 2);
        for (int i = 0; i < int(group.choices.size()); ++i) {
            const Choice& choice = group.choices[std::size_t(i)];
            bool on = the<SettingManager>().getState(choice.setting);
            float y = size.height - HeadingHeight - LineHeight * (float(i / Columns) + .5f);
            if (group.isSwitch) {
                row->add<Label>(L(choice.text), 18.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(Left, y);
                SettingRows::addSwitch(row.get(), {SwitchX, size.height / 2}, on, change(choice.setting));
            } else {
                SettingRows::addBox(row.get(), {BoxLeft + BoxColumn * float(i % Columns), y}, L(choice.text), on,
                                    change(choice.setting));
            }
        }
        if (&group != &groups().back())
            row->add<Sprite9>("#common2plist/tongyong_fengexian.png", Size{size.width - 2 * Left, 4})
                ->pos(size.width / 2, 2);
        list->append(row.get(), size);
    }
    addOfflineTime();
    lock();
}

void SettingHangUpPage::addOfflineTime() {
    _root->add<Sprite9>("#common2plist/tongyong_fengexian.png", Size{ListSize.width, 4})->pos(0, LineY);
    _root->add<Label>(L("setting_gua_ji_time"), 20.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(-260, TimeY);
    _root->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", Size{210, 36})->pos(5, TimeY);
    _time = _root->add<Label>("", 20.f, Palette::COLOR_Q_6)->anchor(.5f, .5f)->pos(5, TimeY);
    _root->add<Button>("#common2plist/cm_but_jiahao_normal.png")
        ->pos(140, TimeY)
        ->onTap({this, [] { the<OfflineHangupManager>().gotoShopBuyCard(); }});
    _root->add<Label>(L("setting_gua_ji_Lb"), 16.f, Palette::COLOR_Q_2)->anchor(0, .5f)->pos(-260, NoteY);
    showTime(the<SettingManager>().getOfflineTime());
}

void SettingHangUpPage::registerAll(bool isRegister) {
    BasePage::registerAll(isRegister);
    registerCmd(&SettingHangUpPage::onGCOffLineDataNotify, isRegister, MsgManager::MSG_MAX_LEVEL);
}

void SettingHangUpPage::dispose() {
    if (!isDisposed()) the<SchedulerCaller>().removeCaller(LockTimer);
    BasePage::dispose();
}

SettingRows::OnSwitch SettingHangUpPage::change(int setting) {
    return {this, [this, setting](bool on) { onChange(setting, on); }};
}

void SettingHangUpPage::onChange(int setting, bool on) {
    the<SettingManager>().setChange(setting, on);
    if (_locked) SettingRows::tell("setting_tips_shezhitishi_");
    else lock();
}

void SettingHangUpPage::lock() {
    _locked = true;
    the<SchedulerCaller>().addCaller(LockTimer, {this, [this] { _locked = false; }}, 1, 1);
}

void SettingHangUpPage::showTime(std::int64_t seconds) {
    _time->text(DateUtil::getTimeStr4(double(seconds)).value_or("0"));
}

void SettingHangUpPage::onGCOffLineDataNotify(const GCOffLineDataNotify& notify) {
    if (!notify.intParam.offLineTime) return;
    the<EventManager>().dispatchEvent(EventName::UPDATE_MONEY_SHOW);
    showTime(*notify.intParam.offLineTime);
}

} // namespace zk
