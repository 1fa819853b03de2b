#pragma once
#include "module/BasePage.h"
#include "protocol/CopyRoom.h"

#include <functional>

namespace zk {

class Button;
class CheckBox;
class Label;
class ListRow;
class ListView;
class RewardBox;
struct CopyData;

// A page on which players gather for a team copy. It shows the open rooms of the chosen copy or, once the player sits
// in one, who else does, with two boxes and two buttons for what he can do there. The pages derived from it tell which
// copy it is.
class CopyRoomPage : public BasePage {
public:
    void load(const Data& loadData = {}) override; // CopyData
    void unload() override;

protected:
    // What the pages do each in its own way.
    struct Ways {
        std::string_view timer;                                         // of the countdown to joining by itself
        bool memberLeavesOnGreen = false, captainLeavesOnGreen = false; // that button; else the yellow one
    };
    CopyRoomPage(Node* container, const Ways& ways) : BasePage(container), _ways(ways) {}

    virtual void addCopies() = 0; // builds what stands at the left
    virtual void begin(const CopyData& asked, bool isAsked) = 0;
    virtual int getCopyId() const = 0; // 0 while none is chosen
    virtual void updateInfo() { updateRoom(); }
    virtual bool mayJoin() { return true; }           // or tells why not
    virtual bool concerns(int) const { return true; } // messages about the rooms of that copy
    virtual std::string shownName(const PlayerId&, const std::string& name) const { return name; }

    void registerAll(bool isRegister) override;
    void updateRoom(); // asks for the copy's rooms, unless he sits in one
    void openCreate();

    static constexpr float PanelX = 116, PanelWidth = 414, Top = 248; // of the right half
    Label* _name = nullptr;                                           // of the copy
    RewardBox* _drops = nullptr;

private:
    enum class Mode { None, List, Member, Captain };
    struct Row {
        PlayerId playerId{}; // nobody: here one can be invited
        int career = 1;
        std::string name{}, caption{}, value{};
        bool isReady = false;
        std::string_view mark{}, action{}; // a picture, or the text of a button in its place
        std::function<void()> act{};
    };

    void addRoomPanel();
    void addControls();
    void resetShowList(const std::vector<CopyRoomRow>& rooms);
    void resetShowList(const CopyRoomData& room);
    void showRows(std::vector<Row> rows);
    void fillRow(ListRow& row);
    void updateOption(Mode mode);
    void setBox(CheckBox* box, std::string_view name, std::string_view textKey, bool isOn);

    void onEnterCopy(std::string_view name, bool isOn = false); // a tap on one of the boxes or buttons
    void onAutoCreateClick(bool isOn);
    void countDown();
    void stopCountdown();
    void changeAutoReadyBtn(bool to);
    void join(int roomId);
    void invite();

    void onRoomList(const GCCopyRoomListRsp& answer);
    void onJoin(const GCCopyRoomJoinNotify& notify);
    void onInviteList(const GCCopyRoomInviteListRsp& lists);
    void onRoomOf(int copyId);
    void onRoom(const GCCopyRoomInfoNotify& notify) { onRoomOf(notify.roomData.copyId); }
    template <class Notify> void onChange(const Notify& notify) { onRoomOf(notify.copyId); }

    Ways _ways;
    bool _isRefused = false, _quickJoin = false, _autoReady = false, _isSetting = false, _isInviting = false;
    int _joinsIn = 0; // seconds
    std::vector<Row> _rows;
    ListView* _panel = nullptr;
    Label *_nobody = nullptr, *_countdown = nullptr;
    CheckBox *_first = nullptr, *_second = nullptr;
    Button *_green = nullptr, *_yellow = nullptr;
};

} // namespace zk
