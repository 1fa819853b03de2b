#pragma once
#include "core/Processable.h"
#include "device/GameLauncher.h"
#include "device/PayService.h"
#include "device/SDKDef.h"
#include "events/Net.h"

namespace zk {

struct ServerConfig;

// The phone's platform: its account service and payment. Where there is none, the account is typed by hand.
class SDKManager : public Disposable {
public:
    bool isAccessSDK() const { return false; }
    bool isInitSDKSuccess() const { return false; }
    SDKDef::LoginState getLoginState() const { return SDKDef::LoginState::kLogout; }
    void showLogin() {}
    void logout() {}
    void exitGame();
    // What was bought comes as a change of the player's properties. A purchase that wasn't answered can be tried again:
    // it keeps its order, also over the end of the client, so that it is paid once.
    void doPay(const PayParam& purchase);
    void onCredited(); // the game server has given him what he paid for

    std::string getUrl(std::string_view name) const; // of a service, such as "center"; empty when it is switched off
    std::string getChannelId() const;
    void openTheGameStore() const;
    void showFBActivity() const;

    static ServerRecord recordOf(const ServerConfig& server);
    // The servers of a page of ten, later.
    void getServerPageInfo(int segId, int pageId, Callback<void(const std::vector<ServerRecord>&)> callback);

private:
    void onPaid(const std::string& place, const std::string& order, bool isPaid);
    void closeOrder(const std::string& place);

    Ref<PayService> _payment;
    std::map<std::string, double> _asked; // purchases without an answer, and since when
    std::pair<std::string, double> _last; // purchase, and when he tapped it
};

} // namespace zk
