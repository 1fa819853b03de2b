#pragma once
#include "engine/text/TextLayout.h"
#include "module/common/BaseUI.h"
#include "protocol/PeakBattle.h"

#include <optional>

namespace zk {

class Button;
class Label;
class ListRow;
class ListView;
class NpcTips;
class RichText;
class Sprite;
class TabColumn;

// Somebody whom the player could invite.
struct PeakInviteRow {
    PlayerId playerId{};
    std::string roleName{};
    std::string segIcon{}, segName{};
    std::string stateTxt{}; // why he can't come; empty for nothing
    int state = 0;          // by which the rows are sorted
    std::string careerImg{};
    bool btnGray = false;
};

// A place of the team. Parts that are missing stay as they are.
struct PeakTeamer {
    std::optional<PlayerId> playerId{};
    std::optional<std::string> careerIcon{}, roleName{}, opIcon{}, opTxt{};
    std::optional<std::vector<TextRun>> segTxt{};
};

// A form that the player can fight in.
struct PeakForm {
    int id = 0;
    std::string name{}, icon{}, levelTxt{}; // pictures, and a text
};

// What the peak battle's screen shows: the team, the way into the battle, and who can be invited. It tells taps to
// whoever has set a callback for them: "Rule", "SegReward", "RewardShow", "SegShop", "Rank", "Enter", "Invite" and
// "Kick" (with a player's id), and "ChangeBody" (with the number of a form).
class PeakBattlePanel : public NodeOf<PeakBattlePanel, BaseUI> {
public:
    void create() override;

    PeakBattlePanel* setTitle(std::string_view title);
    PeakBattlePanel* setLeftTime(std::string_view text); // in place of the button
    PeakBattlePanel* setEndTime(std::string_view text);  // beside it
    PeakBattlePanel* setLeftEnterCount(std::string_view text);
    PeakBattlePanel* setEnterBtn(std::string_view file, bool isGray);
    PeakBattlePanel* delEnterBtn();
    PeakBattlePanel* updateChangeBodyBtn(bool isShow);
    PeakBattlePanel* showSegRewardRed(bool isShow);
    PeakBattlePanel* setTeamerInfo(int index, const PeakTeamer& info);

    // The lists are called "GangList" and "FriendList".
    PeakBattlePanel* setRows(std::string_view list, std::vector<PeakInviteRow> rows); // shown when it is on show
    PeakBattlePanel* selectPlayerList(std::string_view name);
    PeakBattlePanel* setForms(std::vector<PeakForm> forms) { return _forms = std::move(forms), this; }
    PeakBattlePanel* setUseAwakeId(int id) { return _useAwakeId = id, this; }

    void showStrategyPanel();
    void showChangeBodyPanel();

private:
    void addSmallButton(std::string_view picture, std::string_view textKey, Point at, Callback<void()> onTap);
    void addTeamer(int index);
    Node* addOverlay(Size window, std::string_view title);
    void fillRow(ListRow& row);
    void setNoPlayerTips(bool isShow);
    void markForm(int id);

    std::map<std::string, std::vector<PeakInviteRow>, std::less<>> _rows;
    std::string _shown; // list
    std::vector<PeakForm> _forms;
    int _useAwakeId = 0, _marked = 0;
    TabColumn* _tabs = nullptr;
    ListView* _list = nullptr;
    Ref<Node> _overlay, _choices, _mark;
};

} // namespace zk
