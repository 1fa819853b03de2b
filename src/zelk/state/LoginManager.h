#pragma once
#include "core/Processable.h"
#include "device/SDKManager.h"
#include "events/Net.h"
#include "protocol/Login.h"
#include "protocol/Player.h"

namespace zk {

// The way into the game: the account, the chosen server, and the connection to it.
class LoginManager : public BaseManager {
public:
    struct Segment { // of servers, ten a page
        int pseg = 0;
        int pagenum = 0;
        std::vector<std::vector<ServerRecord>> pageList{};
    };

    void registerAll(bool isRegister) override;

    bool isAccessSDK() const { return the<SDKManager>().isAccessSDK(); }
    void setAccount(std::string_view account);
    const std::string& getAccount() const { return _account; }
    void initAccountInfo(); // takes up the account and the last server

    std::vector<ServerRecord> getSelfSeverList() const;      // where the account has played
    std::vector<ServerRecord> getRecommendSeverList() const; // the last chosen one first
    std::vector<Segment> getSegInfo() const;
    bool isTestPackage() const { return false; }
    void selectServer(const ServerRecord& server);
    void showServerList();
    int getInServerId() const { return _serverId; }
    int getCurServerId() const { return _serverId; }
    std::string getServerName() const;

    void initLogin(); // connects and logs the account in
    void requestLogin(const PlayerId& playerId);
    void waitForAnswer(); // nothing else can be tapped meanwhile; the player sees it from the second second on
    void takeOver(const GCLoginRsp& answer); // the role is in the game: its records, the clock, the address
    void loginLock() { _locked = true; }     // until all start-up data is there
    void loginUnlock() { _locked = false; }
    bool isLocked() const { return _locked; }
    void reEnterGame(); // one try to come back; success comes as NET_STATUS_CHANGE
    void backToSelectSever();
    void backToSelectRole(); // on the same server, where the account stays logged in
    bool choosesRole() const { return _choosesRole; }
    void enterAtOnce(); // with the first role of the practice server

    bool isDeveloper() const { return _isDeveloper; } // the server takes commands of the console from him

    void setClientIp(std::string_view ip) { _clientIp = ip; }
    void setWhere(int where) { _where = where; } // 2 role screen, 3 loading, 4 main screen
    int getWhere() const { return _where; }
    void putPlayerData(SDKDef::PutDataTiming, const PlayerId&, std::string_view, int) {}
    void updateBeforeLoginTime(const PlayerId& playerId);

private:
    enum class Goal { None, Login, Reenter, AtOnce };
    void connect(Goal goal);
    void showWaiting(bool isWaiting);
    bool isUnderWay() const;                     // a try to get in still has time to succeed
    void takeServer(const ServerRecord& server); // a proposed one isn't his yet
    std::string playedKey() const;
    void rememberServer(); // as one where this account has played
    void onNetStatus(const NetStatusEvent& event);
    void onGCInitRsp(const GCInitRsp& answer);
    void onGCCloseNotify(const GCCloseNotify&);
    void onGCError(const GCError&);
    void endTry();
    void onGCLoginRsp(const GCLoginRsp& answer);
    void resumeGame();

    std::string _account, _clientIp;
    PlayerId _playerId; // of the role in the game, empty before
    int _serverId = 0, _where = 0;
    Goal _goal = Goal::None;
    double _triedAt = 0;  // when the last connection was begun
    std::string _triedAs; // for which account and server
    bool _locked = false, _isDeveloper = false;
    bool _choosesRole = false; // rather than entering with his usual one
    bool _isFirstTry = false;  // the player waits for his login to get through
};

} // namespace zk
