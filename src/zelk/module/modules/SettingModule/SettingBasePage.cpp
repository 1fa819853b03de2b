/*
 * Builds the basic settings page: a list of switches, the number of players shown and a panel of
 * things to hide, with buttons below it for changing the account, writing to the staff and going
 * back to the login. Each control starts from the value the settings manager holds and writes its
 * change back at once, so there is nothing to confirm. The rows appear in the order in which the
 * constructor adds them. Two ways out close the settings before they leave the game.
 */
#include "module/modules/SettingModule/SettingBasePage.h"

#include "core/Language.h"
#include "loaddata/Setting.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/modules/SettingModule/SettingRows.h"
#include "module/util/Palette.h"
#include "protocol/Player.h"
#include "state/LoginManager.h"
#include "state/player/SettingManager.h"

namespace zk {

ZK_PAGE(SettingBasePage)

using namespace SettingRows;

namespace {

constexpr Size ListSize{560, 400};
constexpr Point ListPlace{0, 36};
constexpr float SwitchX = Row.width - 60, ButtonY = -205, LineY = -168, ButtonGap = 185;
constexpr float BoxHeight = 44, BoxLeft = 40, BoxColumn = 270;

// Each pair is the language key of the label and the name of the setting; a further pair gets its
// box and its place in the panel without other changes.
constexpr std::pair<std::string_view, std::string_view> Hidden[] = {
    {"setting_hideWp", "hideMagicWp"},
    {"setting_hidePet", "hidePet"},
    {"setting_hideTitle", "hideTitle"},
    {"setting_hideMonster", "hideMonster"},
    {"setting_hideCompanion", "hideCompanion"},
    {"setting_hideOtherSkillEffect", "hideOtherSkillEffect"},
    {"setting_hideSelfSkillEffect", "hideSelfSkillEffect"},
};

// The first step leads to ten players, the others each to twenty more.
std::int64_t stepFrom(std::int64_t count) { return count < 10 ? 10 - count : 20; }

} // namespace

SettingBasePage::SettingBasePage(Node* container) : BasePage(container) {
    auto* list = _root->add<ListView>(ListSize, Row.height)->anchor(.5f, .5f)->pos(ListPlace);
    list->gap(6);
    addSwitches(list);
    addAutoFly(list);
    addPlayerCount(list);
    addHidePanel(list);
    addButtons();
}

void SettingBasePage::addSwitches(ListView* list) {
    // The setting is read once, when the row is made; later the switch only reports changes and
    // does not follow those made elsewhere.
    auto add = [list](std::string_view text, std::string_view setting, OnSwitch onSwitch) {
        addSwitch(addRow(list, L(text)), {SwitchX, Row.height / 2}, the<SettingManager>().getSetting(setting),
                  std::move(onSwitch));
    };
    add("setting_you_xi_yin_yue", "gameMusic",
        {this, [](bool on) { the<SettingManager>().setSettingAndLocal("gameMusic", on); }});
    add("setting_you_xi_yin_xiao", "gameAudio",
        {this, [](bool on) { the<SettingManager>().setSettingAndLocal("gameAudio", on); }});
    add("setting_ju_jue_si_liao", "refusePrivateChat", {this, &SettingBasePage::refusePrivateChat});
    add("setting_ju_jue_hao_you_shen_qing", "refuseFriend",
        {this, [](bool on) { the<SettingManager>().setSetting("refuseFriend", on); }});
}

void SettingBasePage::refusePrivateChat(bool refuses) {
    the<SettingManager>().setSetting("refusePrivateChat", refuses);
    // The server is told as well, as 1 for refusing and 0 for accepting; the other switches here
    // only go to the settings manager.
    request(CGSystemSettingsReq{{refuses ? 1 : 0}});
}

// ---- what is seen in the world

void SettingBasePage::addPlayerCount(ListView* list) {
    auto& settings = the<SettingManager>();
    // Gives both the count at the start and the first step: a stored 4 gets a step of 6 and so
    // leads to 10, from where the step is 20.
    std::int64_t count = settings.getNumber("showPlayer");
    std::string none = L("setting_quan_guan_bi");
    _players = addRow(list, "显示玩家数量(同屏人数)")
                   ->add<SetNumbBar>(SetNumbOptions{.minCount = 0,
                                                    .maxCount = settings.getNumber("showPlayerMax"),
                                                    .initCount = count,
                                                    .var = stepFrom(count),
                                                    .speedTime = .3f,
                                                    .width = 90,
                                                    .minText = none,
                                                    .maxText = "30+"},
                                     Callback<void(std::int64_t)>{this, &SettingBasePage::onPlayerCount})
                   ->pos(Row.width - 110, Row.height / 2);
}

void SettingBasePage::onPlayerCount(std::int64_t count) {
    tell("setting_tips_shezhichenggong");
    // The bar keeps one fixed step, so it is set anew after each change. Left at 10 after the
    // first step from 0, it would lead from 10 to 20 instead of 30.
    _players->setStep(stepFrom(count));
    the<SettingManager>().setshowPlayer(int(count));
    // The check is on for any count above zero and off when no players are shown.
    the<SettingManager>().gameFrameCheck(count != 0);
}

void SettingBasePage::addHidePanel(ListView* list) {
    // Two boxes share a line and an odd last one gets its own: 7 boxes give (7 + 1) / 2 = 4 lines,
    // and the panel is 4 * 44 + 12 = 188 high.
    int lines = (int(std::size(Hidden)) + 1) / 2;
    Size size{Row.width, float(lines) * BoxHeight + 12};
    Ref<Sprite9> panel = new Sprite9("#common2plist/tongyong_diban_c.png", size);
    for (int i = 0; i < int(std::size(Hidden)); ++i) {
        Point at{BoxLeft + float(i % 2) * BoxColumn, size.height - 6 - BoxHeight * (float(i / 2) + .5f)};
        // A view suffices for the callback that keeps it, since it points to a literal of the
        // constant table and lasts as long as the program.
        std::string_view setting = Hidden[i].second;
        addBox(panel.get(), at, L(Hidden[i].first), the<SettingManager>().getSetting(setting),
               {this, [setting](bool on) { the<SettingManager>().setSettingAndLocal(setting, on); }});
    }
    // The size is passed along because the panel is much higher than the row height the list was
    // made with.
    list->append(panel.get(), size);
}

// ---- the ways out

void SettingBasePage::addButtons() {
    _root->add<Sprite9>("#common2plist/tongyong_fengexian.png", Size{Row.width, 4})->pos(0, LineY);
    _root->add<Button>(UIUtil::GREEN, L("setting_qie_huang_zhang_hao"))
        ->pos(-ButtonGap, ButtonY)
        ->onTap({this, &SettingBasePage::changeAccount});
    _root->add<Button>(UIUtil::BLUE, L("setting_lian_xi_gm"))
        ->size(150, 60)
        ->pos(0, ButtonY)
        ->onTap({this, [] { the<ModuleManager>().open(ContactGMData{}); }});
    _root->add<Button>(UIUtil::YELLOW_FLOWER, L("setting_fan_hui_deng_lu"))
        ->pos(ButtonGap, ButtonY)
        ->onTap({this, &SettingBasePage::backToLogin});
}

void SettingBasePage::changeAccount() {
    the<ModuleManager>().close(SettingData::key);
    // With an SDK login the account belongs to the SDK, so it has to log out there; otherwise
    // going back to the choice of server is enough.
    if (the<LoginManager>().isAccessSDK()) the<SDKManager>().logout();
    else the<LoginManager>().backToSelectSever();
}

void SettingBasePage::backToLogin() {
    // Unlike changeAccount this never logs out of the SDK, so the account stays the same.
    the<ModuleManager>().close(SettingData::key);
    the<LoginManager>().backToSelectSever();
}

} // namespace zk
