#include "module/modules/NetModule/NetStateModule.h"

#include "base/Log.h"
#include "core/HeartBeat.h"
#include "core/Language.h"
#include "core/Questions.h"
#include "device/SysUtils.h"
#include "loaddata/Login.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"

#include <ctime>

namespace zk {

ZK_ASKS(CGHeartBeatReq) // its answer tells that all before it has been answered

ZK_MODULE(NetStateModule)

namespace {

constexpr std::string_view HeartBeatTimer = "Heart_Beat_Schedule", DelayTimer = "Delay_Heart_Beat",
                           ErrorTimer = "delay_show_net_error";
constexpr double BeatEvery = 5; // seconds
constexpr int MostUnheard = 3;  // heart beats without any message, then the connection counts as lost
constexpr double ShortAbsence = 30, LongAbsence = 7200;
constexpr double BeatAfterReturn = 3, ErrorAfterReturn = 10;
constexpr double ShortConnection = 10;
constexpr int MostShort = 4; // one after the other, then the player is asked

// For developers.
void tell(const std::string& tip, const std::string& line) {
    if (DEBUG <= 0) return;
    if (!tip.empty()) the<TipsWordManager>().showWord(tip);
    WRITE_ERROR(line, "net");
}

} // namespace

void NetStateModule::registerAll(bool isRegister) {
    Modulable::registerAll(isRegister);
    addEvent(EventName::NET_STATUS_CHANGE, &NetStateModule::onNetChange, isRegister);
    registerCmd(&NetStateModule::onCloseNotify, isRegister);
    addEvent(EventName::EVENT_APP_EVENT, &NetStateModule::onAppEvent, isRegister);
    addEvent(EventName::LOGIN_ANSWERED, &NetStateModule::onAnswered, isRegister);
    addEvent(EventName::LOGIN_BACK_TO_SERVERS, &NetStateModule::onLeftGame, isRegister);
}

void NetStateModule::doLoad(const Data& loadData) {
    Modulable::doLoad(loadData);
    _netState = the<SysUtils>().getNetState();
    _state = State::Close;
    the<SysUtils>().addNetFunction({this, &NetStateModule::onNetCallback});
}

void NetStateModule::doUnLoad(const Data& loadData) {
    the<SysUtils>().addNetFunction({});
    the<ModuleManager>().close("NetError");
    Modulable::doUnLoad(loadData);
}

void NetStateModule::dispose() {
    stopTimers();
    Modulable::dispose();
}

void NetStateModule::stopTimers() {
    for (std::string_view timer : {HeartBeatTimer, DelayTimer, ErrorTimer}) the<SchedulerCaller>().removeCaller(timer);
}

// The player has left on purpose, and chooses a server again.
void NetStateModule::onLeftGame() {
    stopTimers();
    _state = State::Close;
}

void NetStateModule::onNetChange(const NetStatusEvent& event) {
    if (event.status == NetStatus::Success) {
        onNetSuccess();
    } else if (event.status != NetStatus::Connecting && _state == State::Connected) {
        onLost();
    }
}

// A server that hasn't answered yet was none: the tries that run go on and are counted, and what the player has been
// asked stays.
void NetStateModule::onLost() {
    if (_isAnswered || !the<ModuleManager>().isOpen("NetError")) return onNetFailed();
    the<SchedulerCaller>().removeCaller(HeartBeatTimer);
    _state = State::Reconnect;
}

void NetStateModule::onNetSuccess() {
    tell("网络连接成功", "网络链接成功..");
    _state = State::Connected;
    _isAnswered = false;
    _unheard = 0;
    _connectedAt = the<Clock>().running();
    the<SchedulerCaller>().removeCaller(ErrorTimer);
    the<SchedulerCaller>().addCaller(HeartBeatTimer, {this, &NetStateModule::onHeartBeat}, 0, BeatEvery);
}

void NetStateModule::onAnswered() {
    _isAnswered = true;
    the<ModuleManager>().close("NetError");
}

void NetStateModule::onNetFailed() {
    tell("网络已经断线,尝试重新连接", "网络已经短线,尝试重新连接中...");
    the<SchedulerCaller>().removeCaller(ErrorTimer);
    the<SchedulerCaller>().removeCaller(HeartBeatTimer);
    _state = State::Reconnect;
    the<ModuleManager>().close("NetError"); // whatever it showed gives way to a fresh start
    _short = the<Clock>().running() - _connectedAt < ShortConnection ? _short + 1 : 0;
    if (_short < MostShort) return onShowNetError();
    _short = 0; // a server that takes him in only to drop him
    the<ModuleManager>().open(NetErrorData{.type = "showNetErrorTips"});
}

// A connection on which the heart beat was answered is left alone.
void NetStateModule::checkReturn() {
    if (the<MsgManager>().received() == _receivedAtReturn) onShowNetError();
}

void NetStateModule::onShowNetError() { the<ModuleManager>().open(NetErrorData{.type = "showTryReconnect"}); }

// The network may keep a connection alive behind which nobody listens any more.
bool NetStateModule::isServerSilent() {
    std::uint64_t received = the<MsgManager>().received();
    _unheard = std::exchange(_received, received) == received ? _unheard + 1 : 0;
    return _unheard > MostUnheard;
}

void NetStateModule::onHeartBeat() {
    if (isServerSilent()) {
        the<MsgManager>().disconnect();
        return onLost();
    }
    std::int64_t now = the<SchedulerCaller>().getServerTime(), device = std::time(nullptr);
    if (LOG_LEVEL > 0)
        print("client time = " + std::to_string(device) + " server time = " + std::to_string(now) +
              " offset = " + std::to_string(device - now));
    request(CGHeartBeatReq{now});
    the<HeartBeat>().onBeat();
}

void NetStateModule::onNetCallback(const std::string& netState) {
    if (_netState.empty()) {
        _netState = netState;
        return;
    }
    if (_state == State::ServerClose) return tell("", "服务器主动断开,不进行自动重连");
    tell("网络连接方式切换,重新连接", "网络连接方式切换,不是服务器主动断开,重新连接");
    _netState = netState;
    // Before the login there is nothing to come back to.
    if (_state != State::Close) onNetFailed();
}

void NetStateModule::onCloseNotify(const GCCloseNotify& notify) {
    std::string reason = std::to_string(int(notify.reason));
    if (_state != State::ServerClose) the<ModuleManager>().close("NetError"); // tries that run make room for the reason
    tell("服务器要求断开网络," + reason, "服务器请求断开网络," + reason);
    stopTimers();
    _state = State::ServerClose;
    the<MsgManager>().stopNetHandle();
    NetErrorData data{.type = "showNetError", .tips = notify.tips, .time = notify.time, .txt = L("net_wangluocuowu")};
    switch (notify.reason) {
    case ServerCloseReason::ElsewhereLogin: data.type = "showElsewhereLogin"; break;
    case ServerCloseReason::BlockadeAccount: data.type = "showBlockadeAccount"; break;
    case ServerCloseReason::ServerMaintain: data.type = "showServerMaintain"; break;
    default: break;
    }
    the<ModuleManager>().open(std::move(data));
}

void NetStateModule::onAppEvent(const std::string& event) {
    auto& timers = the<SchedulerCaller>();
    double now = the<Clock>().running();
    if (event == "APP_ENTER_BACKGROUND_EVENT") {
        timers.removeCaller(DelayTimer);
        _enterTime = now;
    } else if (event == "APP_ENTER_FOREGROUND_EVENT" && _enterTime) {
        double away = now - *_enterTime;
        if (_state == State::Close || _state == State::ServerClose || away <= ShortAbsence) return;
        if (away > LongAbsence) {
            the<ModuleManager>().open(NetErrorData{.type = "showNetError", .txt = L("net_wangluocuowu")});
            return;
        }
        timers.addCaller(ErrorTimer, {this, &NetStateModule::checkReturn}, 1, ErrorAfterReturn);
        timers.addCaller(DelayTimer,
                         {this,
                          [this] {
                              _receivedAtReturn = the<MsgManager>().received();
                              onHeartBeat();
                          }},
                         1, BeatAfterReturn);
        _enterTime.reset();
    }
}

} // namespace zk
