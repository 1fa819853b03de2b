#pragma once
#include "core/Processable.h"
#include "protocol/CopyRoom.h"

#include <optional>

namespace zk {

// The room in which players gather for a team copy.
class CopyTeamManager : public BaseManager {
public:
    static constexpr std::size_t Seats = 3;
    static constexpr std::string_view StartQuestion = "copy_team_start"; // the alert

    void registerAll(bool isRegister) override;
    void clear() override;

    CopyRoomData* getRoomData() { return _room ? &*_room : nullptr; } // nothing while he sits in none
    void setRoomData(std::optional<CopyRoomData> room = {});
    bool isCaptain() const;
    bool getReadyState() const;
    void readyStart() { request(CGCopyRoomReadyReq{1}); }
    void startCopyTeam();        // asks the captain
    void startCopyTeamConfirm(); // he has said yes
    bool getAutoStartState() const { return _autoStart; }
    void setAutoStartState(bool on);
    void startAuto(); // counts down once the room is full and everybody is ready
    void setUpdateDelayTimeToPage(Callback<void(std::string text)> tell = {}) { _tellCountdown = std::move(tell); }

    std::int64_t getSendBroadcastEndTime() const {
        return _broadcastEnd;
    } // until then he can't call on the world again
    void resetSendBroadcastTime();
    const std::map<PlayerId, CopyRoomMember>& getTempMemberList() const { return _inCopy; } // the team inside the copy
    std::string getCareerIcon(int career) const;

private:
    void onGCCopyRoomInfoNotify(const GCCopyRoomInfoNotify& notify) { setRoomData(notify.roomData); }
    void onGCCopyRoomJoinNotify(const GCCopyRoomJoinNotify& notify);
    void onGCCopyRoomExitNotify(const GCCopyRoomExitNotify& notify) { remove(notify.playerId); }
    void onGCCopyRoomKickNotify(const GCCopyRoomKickNotify& notify) { remove(notify.playerId); }
    void onGCCopyRoomReadyNotify(const GCCopyRoomReadyNotify& notify);
    void onGCCopyRoomStartNotify(const GCCopyRoomStartNotify& notify);
    void onEnterWorld();
    void remove(const PlayerId& playerId);
    bool isEverybodyReady() const;
    void stopCountdown();
    void countDown();

    std::optional<CopyRoomData> _room;
    std::map<PlayerId, CopyRoomMember> _inCopy;
    Callback<void(std::string)> _tellCountdown;
    std::int64_t _broadcastEnd = 0;
    bool _autoStart = false;
    int _secondsLeft = 0;
};

} // namespace zk
