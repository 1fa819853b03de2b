#pragma once
#include "core/Processable.h"
#include "protocol/Hangup.h"
#include "protocol/Player.h"

#include <map>
#include <set>
#include <string>

namespace zk {

// What the player has set: switches and numbers by name. They last until the client ends, some of them on the device.
class SettingManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    // What his character does by itself. The server keeps these, by the same numbers.
    enum Server_Setting : int {
        rangeType = 1,
        equipWhite,
        equipGreed,
        equipBlue,
        equipPurple,
        equipOrange,
        moneyPick,
        otherPick,
        autoCostEquip,
        autoTeam,
        autoRelive
    };
    enum SubmitType : int { kAdvice = 1, kBug = 2 };

    bool getSetting(std::string_view name) const { return getNumber(name) != 0; }
    std::int64_t getNumber(std::string_view name) const;
    void setSetting(std::string_view name, std::int64_t value);
    void setSettingAndLocal(std::string_view name, std::int64_t value); // kept on the device too

    std::int64_t getOfflineTime() const { return _offlineTime; } // seconds for being offline
    // Walks that he starts may end in a flight.
    bool isAutoFly() const { return getSetting("autoFly"); }
    void setAutoFly(bool on) { setSettingAndLocal("autoFly", on); }

    // Players who are drawn; 0 hides all.
    void setshowPlayer(int count);
    int getPreShowPlayer() const { return _preShowPlayer; } // the number before they were hidden
    void sendSettingPlayerEven();                           // the scene is to go by it
    void gameFrameCheck(bool on);                           // draws less often where the device is slow
    void onInGame();

    bool getState(int id) const;
    void setChange(int id, bool on); // counts at once; the server hears of all changes with the next call
    void requestSettingSaveData();
    bool isAutoRelive() const { return getState(autoRelive); }

private:
    void onGCOffLineDataNotify(const GCOffLineDataNotify& notify);
    void onGCHangupSettingRsp(const GCHangupSettingRsp& kept);

    mutable std::map<std::string, std::int64_t, std::less<>> _values;
    std::int64_t _offlineTime = 0;
    int _preShowPlayer = 0;
    std::map<int, int> _states, _changes;
    std::map<int, int> _sent; // of which the server hasn't told since
};

} // namespace zk
