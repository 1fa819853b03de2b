/*
 * Shows the player one of several boxes about the connection, or runs a series of tries to get it
 * back. The type string in the load data picks the path when the module loads, and most paths end
 * in showBox, which replaces the box before it. The tries are driven by a named timer that counts
 * in _tries; when they run out, a box offers another round or the way back to the server choice.
 * The waiting layer opened for the tries and the timer have to be ended on unload too, since the
 * module can be closed in the middle of a round.
 */
#include "module/modules/NetModule/NetErrorModule.h"

#include "core/Language.h"
#include "device/SDKManager.h"
#include "engine/Button.h"
#include "engine/RichText.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "events/Module.h"
#include "module/ModuleManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/LoginManager.h"

namespace zk {

ZK_MODULE(NetErrorModule)

namespace {

constexpr std::string_view RetryTimer = "Net_Try_Reconnect";
// With 5 here, reEnterGame runs six times in a round: once at the start and five times from the
// timer.
constexpr int MostTries = 5; // after the first one
constexpr double RetryInterval = 2;
constexpr Size PairedButton{110, 46};
constexpr int AboveGuides = 50000; // which take all touches but one
constexpr std::string_view Yellow = "#common2plist/cm_but_huangse_normal.png",
                           SmallYellow = "#common2plist/cm_but_qianhuang_normal.png",
                           SmallGreen = "#common2plist/cm_but_lvshexiao_normal.png";

void tellWaiting(std::string_view event) { the<EventManager>().dispatchEvent(event, WaitingLayerEvent{"net", 0}); }

} // namespace

void NetErrorModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _root->z(AboveGuides);
    const auto& data = loadData.as<NetErrorData>();
    if (data.type == "showTryReconnect") showTryReconnect();
    else if (data.type == "showNetErrorTips") showNetErrorTips();
    else if (data.type == "showServerMaintain") showServerMaintain(data);
    else if (data.type == "showBlockadeAccount") showBlockadeAccount(data);
    else if (data.type == "showElsewhereLogin")
        showBox({440, 220}, L("Net_Alert_Elsewhere_Login"), {{Yellow, L("common_ok"), 0, &NetErrorModule::onReLogin}});
    else showBox({440, 220}, data.txt, {{Yellow, L("common_ok"), 0, &NetErrorModule::logout}});
}

void NetErrorModule::doUnLoad(const Data& loadData) {
    // The tries have no box, so _node may be null already. The timer must go as well, or onTry
    // would keep entering the game after a login has been answered and the module closed.
    _node = nullptr;
    the<SchedulerCaller>().removeCaller(RetryTimer);
    tellWaiting(EventName::CLOSE_WAITING_LAYER);
    UIModule::doUnLoad(loadData);
}

// Sizes and places count from the middle of the box. With a height of 220 the text hangs down from
// y = 76 and the buttons stand at y = -60, which is 50 above the lower edge.
void NetErrorModule::showBox(Size size, const std::string& text, const std::vector<Button>& buttons) {
    if (_node) _node->remove();
    _node = _root->add<Node>();
    // The handler does nothing on purpose: a touch beside the box neither closes it nor counts as
    // an answer.
    _node->add<ColorLayer>(Color{0, 0, 0, 100})->onTouch({this, [](const TouchEvent&) {}});
    _node->add<Sprite9>("#common2plist/tongyong_teshudiban.png", size);
    // The text is at most 350 wide and leaves 40 of the box free: a box of 440 gives 350, one of
    // 377 gives 337.
    _node->add<RichText>(text, 20.f, Palette::COLOR_NEW_5)
        ->wrap(std::min(350.f, size.width - 40))
        ->align(Align::Centre)
        ->anchor(.5f, 1)
        ->pos(0, size.height / 2 - 34);
    for (const Button& button : buttons) {
        auto* made = _node->add<zk::Button>(button.picture, button.text, 20.f)->pos(button.x, 50 - size.height / 2);
        if (buttons.size() > 1) made->size(PairedButton);
        // The member pointer is copied into the handler, because the list of buttons is a
        // temporary of the caller and is gone by the time of the tap.
        made->onTap({this, [this, act = button.onTap] { (this->*act)(); }});
    }
}

// ---- coming back

void NetErrorModule::showTryReconnect() {
    tellWaiting(EventName::OPEN_WAITING_LAYRE);
    _tries = 0;
    // One call more than there are tries: the last one doesn't try again but gives up. The count
    // must be back at 0 before the timer starts, as a second round uses the same field.
    the<SchedulerCaller>().addCaller(RetryTimer, {this, &NetErrorModule::onTry}, MostTries + 1, RetryInterval);
    the<LoginManager>().reEnterGame();
}

void NetErrorModule::onTry() {
    // Calls 1 to 5 enter the game again; call 6 makes _tries 6, closes the waiting layer and asks
    // the player.
    if (++_tries <= MostTries) return the<LoginManager>().reEnterGame();
    tellWaiting(EventName::CLOSE_WAITING_LAYER);
    showNetErrorTips();
}

void NetErrorModule::showNetErrorTips() {
    showBox({377, 206}, L("Net_Alert_Connect_Error_Online"),
            {{SmallYellow, L("Net_Reconnect_Btn_Text"), -80, &NetErrorModule::onReConnect},
             {SmallGreen, L("Net_Back_Login_Btn_Text"), 80, &NetErrorModule::onReLogin}});
}

void NetErrorModule::onReConnect() {
    // The box goes first, so that the new round shows only the waiting layer. Clearing _node keeps
    // showBox from removing the same box a second time.
    if (_node) _node->remove();
    _node = nullptr;
    showTryReconnect();
}

// ---- the server has ended it

void NetErrorModule::showServerMaintain(const NetErrorData& data) {
    // While the server list is open the player isn't in a game, so the button just closes the box
    // and leaves him at the list. The server's own tips are added only in this case; in the game
    // the button leaves the client.
    bool atLogin = the<ModuleManager>().getModuleState("ServerSelect") == ModuleState::MODULE_OPENED;
    if (atLogin)
        showBox({377, 215}, L("Net_Alert_Server_Maintain_Login") + "\n<fs16>#da1a27" + data.tips,
                {{Yellow, L("common_ok"), 0, &NetErrorModule::onMaintained}});
    else
        showBox({377, 205}, L("Net_Alert_Server_Maintain_Online"),
                {{Yellow, L("common_ok"), 0, &NetErrorModule::logout}});
}

void NetErrorModule::showBlockadeAccount(const NetErrorData& data) {
    std::string until = GameUtil::timeFormat(L("Net_BlockAccount_Limit_Time"), double(data.time));
    showBox({440, 220}, L("Net_Alert_Blockade_Account") + "\n<fs16>#da1a27" + until,
            {{Yellow, L("common_ok"), 0, &NetErrorModule::onReLogin}});
}

void NetErrorModule::onMaintained() { closeSelf(); }
void NetErrorModule::logout() { the<SDKManager>().exitGame(); }

// Shared by three boxes: a login elsewhere, a blocked account, and the player's own choice to stop
// reconnecting.
void NetErrorModule::onReLogin() {
    the<LoginManager>().backToSelectSever();
    closeSelf();
}

} // namespace zk
