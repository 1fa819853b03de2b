#pragma once
#include "core/Processable.h"
#include "device/GameLauncher.h"
#include "device/SDKDef.h"
#include "events/Net.h"

namespace zk {

struct ServerConfig;

// A purchase with real money.
struct PayParam {
    int proId = 0;
    int index = 0;
    std::string proName{}, proDes{};
    int proPrice = 0;
    int proAmount = 1;
};

// The phone's platform: its account service and payment. Where there is none, the account is typed by hand.
class SDKManager : public Disposable {
public:
    bool isAccessSDK() const { return false; }
    bool isInitSDKSuccess() const { return false; }
    SDKDef::LoginState getLoginState() const { return SDKDef::LoginState::kLogout; }
    void showLogin() {}
    void logout() {}
    void exitGame();
    void doPay(const PayParam& purchase); // what was bought comes as a change of the player's properties

    std::string getUrl(std::string_view name) const; // of a service, such as "center"; empty when it is switched off
    std::string getChannelId() const;
    void openTheGameStore() const;
    void showFBActivity() const;

    static ServerRecord recordOf(const ServerConfig& server);
    // The servers of a page of ten, later.
    void getServerPageInfo(int segId, int pageId, Callback<void(const std::vector<ServerRecord>&)> callback);
};

} // namespace zk
