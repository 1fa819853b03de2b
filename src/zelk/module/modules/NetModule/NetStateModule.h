#pragma once
#include "events/Net.h"
#include "module/Modulable.h"
#include "protocol/Login.h"

#include <optional>

namespace zk {

// Watches over the connection for as long as the client runs: the heart beat, the way back after a loss, and the
// server's good-byes.
class NetStateModule : public Modulable {
public:
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    enum class State { Close, Connected, Reconnect, ServerClose };
    void onAppEvent(const std::string& event);
    void onNetChange(const NetStatusEvent& event);
    void onCloseNotify(const GCCloseNotify& notify);
    void onHeartBeat();
    void onNetCallback(const std::string& netState);
    void onNetSuccess();
    void onAnswered();
    void onLost();
    bool isServerSilent();
    void onNetFailed();
    void checkReturn();
    void onShowNetError();
    void onLeftGame();
    void stopTimers();

    State _state = State::Close;
    std::string _netState;
    bool _isAnswered = false;            // the server has taken the login of this connection
    std::uint64_t _received = 0;         // messages until the last heart beat
    std::uint64_t _receivedAtReturn = 0; // from another app
    int _unheard = 0;                    // heart beats since the last message
    double _connectedAt = 0;
    int _short = 0;                   // connections in a row that were lost at once
    std::optional<double> _enterTime; // when the client went out of sight
};

} // namespace zk
