/*
 * Declares the team panel, whose handlers either pass the team data they receive to updateTeam or,
 * where a notice is only a sign of change, ask for the data again.
 */
#pragma once
#include "core/AlertMode.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "protocol/Team.h"

namespace zk {

class DigitText;
class ListRow;
class ListView;
class Sprite;

// The other members of the player's team, and the experience that they bring him.
class TeamsCopyUI : public CopyInfoUI {
protected:
    void initUI() override;
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void addExpRow();
    void addButtonRow();
    void fillRow(ListRow& row);
    void updateTeam(const std::optional<TeamData>& team);

    void onGCGetTeamDataRsp(const GCGetTeamDataRsp& answer) { updateTeam(answer.teamData); }
    void onGCUpdateTeamDataNotify(const GCUpdateTeamDataNotify& notify) { updateTeam(notify.teamData); }
    // This notice and the four below are not read for their contents; asking for the whole team
    // keeps updateTeam the one place that changes what is shown.
    void onGCJoinTeamNotify(const GCJoinTeamNotify&) { reqTeamData(); }
    void onGCQuitTeamNotify(const GCQuitTeamNotify&) { reqTeamData(); }
    void onGCDeleteMemberTeamNotify(const GCDeleteMemberTeamNotify&) { reqTeamData(); }
    void onGCLeaderChangeNotify(const GCLeaderChangeNotify&) { reqTeamData(); }
    void onGCLeadingSettingRsp(const GCLeadingSettingRsp&) { reqTeamData(); }
    void reqTeamData() { request(CGGetTeamDataReq{}); }

    void onOpenTeams();
    void onLeave();
    void onLeaveAnswer(AlertMode answer);

    // Without the player himself. The list reads it on demand through callbacks, so it has to be
    // replaced before the list is shown anew.
    std::vector<TeamMember> _others;
    Ref<ListView> _list;
    Ref<Node> _joinRow, _expRow, _buttonRow;
    std::vector<Ref<Sprite>> _figures;
    Ref<DigitText> _bonus;
};

} // namespace zk
