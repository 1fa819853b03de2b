/*
 * Asks each row of a table once a second whether something waits, and sends an event only when the
 * answer differs from the one before. The event carries the row's number and a callback that opens
 * the matching window. begin starts the timer with no answers remembered, and clear stops it.
 */
#include "core/InGame.h"
#include "core/RedPointManager.h"
#include "events/Main.h"
#include "loaddata/Friend.h"
#include "module/ModuleManager.h"
#include "state/people/EmailManager.h"
#include "state/people/FriendManager.h"
#include "state/people/GangManager.h"
#include "state/player/FuncManager.h"

// Icons above the chat tell who or what waits for the player, until he has seen to it.
namespace zk {
namespace {

bool hasFriends() { return the<FuncManager>().getFuncState(FriendManager::FRIEND_FUNID); }

struct Waiting {
    int icon; // as the table of these icons counts
    bool (*waits)();
    void (*seeTo)();
};
// The events' callbacks keep a reference to a row, which holds because the table lives as long as
// the program.
const Waiting All[] = {
    {1, [] { return hasFriends() && the<RedPointManager>().getRedState(EmailManager::RedId); },
     [] { the<ModuleManager>().openOrTell(FriendData{.openPage = 2}); }},
    {2, [] { return hasFriends() && !the<FriendManager>().getApplyFriendList().empty(); },
     [] { the<ModuleManager>().openOrTell(FriendApplyData{the<FriendManager>().getApplyFriendList()}); }},
    {3, [] { return the<GangManager>().isOfficer() && the<GangManager>().getHaveRequest() > 0; },
     [] { the<ModuleManager>().openOrTell("GangApply"); }},
};

class WaitingIcons : public BaseManager {
public:
    void begin() {
        _shown.clear();
        the<SchedulerCaller>().addCaller(Timer, {this, &WaitingIcons::update}, 0, 1);
    }
    void clear() override { the<SchedulerCaller>().removeCaller(Timer); }

private:
    static constexpr std::string_view Timer = "WaitingIcons_update";

    void update() {
        for (const Waiting& one : All) {
            bool waits = one.waits();
            // Stores the new answer and compares the old one in one go. A number not yet in the
            // map starts as false, so the first round tells only of icons to show and sends
            // nothing for the rest.
            if (std::exchange(_shown[one.icon], waits) == waits) continue;
            the<EventManager>().dispatchEvent(
                EventName::MAIN_SHOW_TIPS_ICON,
                TipsIconEvent{.isShow = waits, .index = one.icon, .callback = {this, [&one](int) { one.seeTo(); }}});
        }
    }

    std::map<int, bool> _shown;
};
ZK_MANAGER(WaitingIcons)
ZK_IN_GAME(0, [] { the<WaitingIcons>().begin(); })

} // namespace
} // namespace zk
