#pragma once
#include "core/AlertMode.h"
#include "core/Processable.h"
#include "protocol/CopyDef.h"
#include "protocol/Team.h"
#include "state/copy/WerewolfKillManager.h"

namespace zk {

struct CopyConfig;

// The way into the werewolf copy: the team that goes there, its invitation, and how often a player may go. The five
// difficulties are copies of their own, whose entries the first one counts.
class WerewolfKillProcessor : public Processable {
public:
    static constexpr int COPY_LIST[] = {CopyDef::COPY_ID_WEREWOLF_FIRST, 40002, 40003, 40004,
                                        CopyDef::COPY_ID_WEREWOLF_LAST};
    enum Echo : int { REFUSE, AGRESS };
    static constexpr int INVIST = 30; // seconds to answer

    explicit WerewolfKillProcessor(Callback<void()> updateTeamUI = {}) : _updateTeamUI(std::move(updateTeamUI)) {}
    void dispose() override;

    void requestCreateTeam() { request(CGCreateTeamReq{}); }
    void requestQuickJoin() { request(CGApplyJoinReq{}); }
    void requestLeaveTeam() { request(CGQuitTeamReq{}); }
    void requestEnterFight(int copyId);
    void requestTeamBroadcastReq(int copyId);
    void requestAddCopyTimes(int copyId);

    // The team is asked to go in. Everybody sees the time run, and who doesn't lead or follow has to answer.
    void showTeamCopyNotify(const GCTeamCopyNotify& invitation);
    void onConfirmEnterTeamCopy(AlertMode answer);
    void showTeamCopyEchoNotify(const GCTeamCopyEchoNotify& answer);
    void endInvitation();
    void updataCopyData();

    int getCopySurplusTimes() const; // entries left today, below 0 when he has had more than he may
    int getCanBuyTimes() const;
    int getCurCanIndex() const; // difficulties that are open

    void setHeroInfo(std::map<int, PlayerId> drawn) { the<WerewolfKillManager>().setHeroInfo(std::move(drawn)); }
    int getMyselfHeroType() const { return the<WerewolfKillManager>().getMyselfHeroType(); }
    void setGetCopyScore(int score) { the<WerewolfKillManager>().setGetCopyScore(score); }
    int getGetCopyScore() const { return the<WerewolfKillManager>().getGetCopyScore(); }
    // Who is left of both sides travels in one number.
    static int getSurplusVillager(std::int64_t param) { return int(param & 0xFF); }
    static int getSurplusWereWolf(std::int64_t param) { return int(param >> 8 & 0xFF); }

protected:
    void registerAll(bool isRegister) override;

private:
    template <class Message> void updateTeamUI(const Message&) { _updateTeamUI(); }
    void onTimeOver();
    static int boughtTimes();

    Callback<void()> _updateTeamUI;
    bool _hasInvited = false;
};

} // namespace zk
