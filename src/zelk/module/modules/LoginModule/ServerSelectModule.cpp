/*
 * Runs the first screen, where the server is chosen and the login begins. loadPanel lets the
 * buttons fly in, and after that onEntered starts the account login, with the SDK's own window or
 * without it. Server choices come back as events and change the server button. When the first
 * answer arrives, onInitServerRsp either logs in with a fitting role or opens the role list.
 * onLoginRsp then takes over the player and goes on to the loading screen.
 */
#include "module/modules/LoginModule/ServerSelectModule.h"

#include "core/Language.h"
#include "core/Lexicon.h"
#include "device/SDKManager.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/DeviceStore.h"
#include "engine/EditBox.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "loaddata/Login.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/LoginModule/LoginScene.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/LoginManager.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MODULE(ServerSelectModule)

namespace {

constexpr std::string_view RetryTimer = "server_select_update_show_login";
// Has to cover the flight in flyIn, .2 + .35 = .55 seconds, since touches are held off and the
// login waits just this long.
constexpr float EntranceTime = .6f;
constexpr double RetryInterval = 2;
constexpr int OpeningSound = 2023, GateMusic = 104;
constexpr Size ServerButton{400, 70}, AccountBox{400, 56};

} // namespace

void ServerSelectModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::LOGIN_SELECT_SERVER_EVENT, &ServerSelectModule::onSelectEventback, isRegister);
    registerCmd(&ServerSelectModule::onInitServerRsp, isRegister);
    addEvent(EventName::SDK_LOGIN_EVENT, &ServerSelectModule::onShowChangeBtn, isRegister);
    registerCmd(&ServerSelectModule::onLoginRsp, isRegister);
}

void ServerSelectModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<AudioManager>().playAudio(OpeningSound);
    the<AudioManager>().playMusic(GateMusic);
    loadPanel();
}

void ServerSelectModule::doUnLoad(const Data& loadData) {
    // The timer isn't part of _root and would go on asking for the login after this screen is
    // gone.
    the<SchedulerCaller>().removeCaller(RetryTimer);
    the<ModuleManager>().close("ServerList");
    UIModule::doUnLoad(loadData);
    // _accountInput is tested for null elsewhere, so it must not keep a box from an earlier load.
    _serverNameText = nullptr, _dropState = nullptr, _accountInput = nullptr;
}

void ServerSelectModule::loadPanel() {
    Size screen = the<Scene>().size();
    _root->add<LoginScene>("mapImages/loading/denglu_beijing.jpg");
    _root->add<Sprite>("word/logo.png")->pos(0, 190);

    auto* server = _root->add<Button>("image/cm_but_fuwuqi_normal.png")->grows();
    server->size(ServerButton)->onTap({this, &ServerSelectModule::onServerClick});
    Point middle{ServerButton.width / 2, ServerButton.height / 2};
    _dropState = server->add<Node>()->pos(50, middle.y);
    _dropState->add<Sprite>("#common2plist/denglu_baoman.png");
    _serverNameText =
        server->add<Label>(L("login_sever_select"), 24.f, Palette::COLOR_NEW_12)->anchor(0, .5f)->pos(80, middle.y);
    server->add<Label>("点击换服", 18.f, Palette::COLOR_9)->anchor(1, .5f)->pos(ServerButton.width - 30, middle.y);
    // The name of the last server is shown only to someone who is logged in already. Otherwise the
    // button keeps asking for a choice.
    if (the<SDKManager>().getLoginState() == SDKDef::LoginState::kLogin)
        if (std::string last = the<DeviceStore>().getStringForKey("serverName"); !last.empty())
            _serverNameText->text(last);
    flyIn(server, -360, -80);

    auto* login =
        _root->add<Button>("#common2plist/cm_but_huangseda_normal.png")->face("word/cm_but_denglu_normal.png");
    // Without the SDK an account must have been typed before the login can start. The handler
    // belongs to the login manager and uses nothing of this module.
    login->size(220, 70)->onTap({&the<LoginManager>(), [] {
                                     auto& login = the<LoginManager>();
                                     if (login.isAccessSDK() || !login.getAccount().empty()) login.initLogin();
                                     else the<TipsWordManager>().showWord("请输入账号");
                                 }});
    flyIn(login, -480, -190);

    std::string version = GameLauncher::GAME_VERSION.empty() ? "1.0.0" : GameLauncher::GAME_VERSION;
    _root->add<Label>(L("ServerSelectModule_bangBei") + version, 16.f, Palette::COLOR_NEW_12)
        ->outline({0, 0, 0, 160})
        ->anchor(0, .5f)
        ->pos(100 - screen.width / 2, 50 - screen.height / 2)
        ->pin(0, 0);

    // Only without the SDK is there a box for the account. With it _accountInput stays null, which
    // onSelectEventback relies on.
    if (!the<LoginManager>().isAccessSDK()) {
        _accountInput = _root->add<EditBox>(AccountBox, "image/denglu_fuwuqiditu.png")
                            ->hint("请输入账号")
                            ->fontSize(24)
                            ->align(Align::Centre);
        _accountInput->pos(0, 10);
        _accountInput->onChange({this, &ServerSelectModule::onAccountTyped});
    }

    // Nothing is touched while the buttons fly in.
    auto* shield = the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->add<Node>()->fillScreen();
    shield->onTouch({shield, [](const TouchEvent&) {}});
    shield->run(sequence({delay(EntranceTime), removeSelf()}));
    // Waits as long as the shield, so the login window doesn't come up while the buttons are still
    // moving.
    _root->add<Node>()->run(sequence({delay(EntranceTime), call({this, &ServerSelectModule::onEntered})}));
}

void ServerSelectModule::flyIn(Node* button, float from, float to) {
    button->pos(0, from);
    button->run(sequence({delay(.2f), moveTo(.35f, {0, to})->ease("backOut")}));
}

// Without the SDK the account is set up at once. With it the window is shown only to someone
// logged out; for one who is logged in nothing happens here.
void ServerSelectModule::onEntered() {
    if (!the<SDKManager>().isAccessSDK()) the<LoginManager>().initAccountInfo();
    else if (the<SDKManager>().getLoginState() == SDKDef::LoginState::kLogout) showLogin();
}

// Shows the login window now if the SDK is ready, or else looks again every two seconds. The old
// timer is removed first, so repeated taps on the server button don't leave a second one. Showing
// the window doesn't end the timer; a login event or unloading does.
void ServerSelectModule::showLogin() {
    auto& timers = the<SchedulerCaller>();
    timers.removeCaller(RetryTimer);
    if (the<SDKManager>().isInitSDKSuccess()) return the<SDKManager>().showLogin();
    timers.addCaller(RetryTimer,
                     {this,
                      [] {
                          if (the<SDKManager>().isInitSDKSuccess()) the<SDKManager>().showLogin();
                      }},
                     0, RetryInterval);
}

void ServerSelectModule::onShowChangeBtn(const SdkLoginEvent& event) {
    the<SchedulerCaller>().removeCaller(RetryTimer);
    // A login event without state only stops the timer, and the next tap on the server button may
    // start over.
    if (event.state) the<LoginManager>().initAccountInfo();
}

void ServerSelectModule::onServerClick() {
    // Someone still logged out of the SDK gets the login window first, and the server list only
    // with a later tap.
    if (the<LoginManager>().isAccessSDK() && the<SDKManager>().getLoginState() == SDKDef::LoginState::kLogout)
        showLogin();
    else the<LoginManager>().showServerList();
}

void ServerSelectModule::onAccountTyped() {
    std::string account = Lexicon::delErrorChar(_accountInput->text());
    // Written back only when characters were taken out, so ordinary typing isn't disturbed.
    if (account != _accountInput->text()) _accountInput->setText(account);
    the<LoginManager>().setAccount(account);
}

void ServerSelectModule::onSelectEventback(const ServerRecord& server) {
    _serverNameText->text(server.name);
    // The signs of the server chosen before would otherwise stay below the new ones.
    _dropState->removeChildren();
    bool isNew = server.type == 0;
    _dropState->add<Sprite>(isNew ? "#common2plist/denglu_tongchanga.png" : "#common2plist/denglu_baoman.png")
        ->grey(server.type >= 2);
    if (isNew) _dropState->add<Sprite>("word/denglu_xinfu.png")->pos(195, 0);
    // A server that brings an account with it fills in the box and sets that account for the
    // login. One without leaves what was typed.
    if (server.account.empty() || !_accountInput) return;
    _accountInput->setText(server.account);
    the<LoginManager>().setAccount(server.account);
}

void ServerSelectModule::onInitServerRsp(const GCInitRsp& answer) {
    auto& login = the<LoginManager>();
    const RoleRecord* chosen = nullptr;
    // The first role that belongs to the chosen server wins, even if the answer's index points to
    // another.
    for (const RoleRecord& role : answer.roleList)
        if (!chosen && GameUtil::getServerId(role.playerId) == login.getInServerId()) chosen = &role;
    if (!answer.roleList.empty() && !chosen)
        chosen = &answer.roleList[std::size_t(std::clamp(answer.index, 1, int(answer.roleList.size())) - 1)];
    // Goes straight into the game unless he wants to choose a role himself. Without any role the
    // role list opens as well, for him to make one.
    if (chosen && !login.choosesRole()) {
        login.loginLock();
        login.requestLogin(chosen->playerId);
        return;
    }
    RoleListData data;
    // Fills the part of the load data that is the answer itself, from which the role list takes
    // the existing roles.
    static_cast<GCInitRsp&>(data) = answer;
    the<ModuleManager>().open(std::move(data));
    closeSelf();
}

void ServerSelectModule::onLoginRsp(const GCLoginRsp& answer) {
    auto& login = the<LoginManager>();
    login.takeOver(answer);
    the<ModuleManager>().open("Loading");
    closeSelf();
    // Only the entry is reported here, since a role that was just made logs in from the role list
    // instead.
    login.putPlayerData(SDKDef::PutDataTiming::kEnterGame, answer.humanData.playerId, answer.humanData.roleName,
                        answer.humanData.level);
    login.updateBeforeLoginTime(answer.humanData.playerId);
}

} // namespace zk
