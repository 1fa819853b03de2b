#pragma once
#include "module/BasePage.h"
#include "protocol/Records.h"

#include <array>
#include <optional>

// The pages of the screen of the territories, and what it gives them.
namespace zk {

class Button;
class Label;
class RichText;
class Sprite;

constexpr int Territories = 10;

struct GangBattleRoom { // a territory on the map
    std::string roomName{};
    std::string gangName{}; // that holds it
    std::string color{};    // before that name
};

struct GangBattleRoomsData {
    std::vector<GangBattleRoom> roomList{};
    std::vector<Reward> rewardItems{};
    std::string time{}; // of the next war
    std::optional<std::string> curRoomName{}, nextRivalName{}, rivalName{};
    Callback<void(int room)> roomInfoFunc{};
    Callback<void()> showGuessFunc{}, showHelpFunc{}, showEnterFunc{};
};

// The map.
class GangBattleRoomPage : public BasePage {
public:
    using BasePage::BasePage;
    void updatePage(const GangBattleRoomsData& data); // what it doesn't tell stays

protected:
    void doLoad(const Data& loadData) override;

private:
    void addRoom(int room, const GangBattleRoom& data, const Callback<void(int)>& onTap);
    void addOwnGuild(const GangBattleRoomsData& data);
    void addBar(const GangBattleRoomsData& data);

    struct Room {
        Label* name = nullptr;
        RichText* holder = nullptr;
    };
    std::array<Room, Territories> _rooms;
    Label *_curRoom = nullptr, *_nextRival = nullptr, *_rival = nullptr, *_time = nullptr;
};

// GangBattleRoomInfoPage: one territory.
struct GangBattleRoomInfoData {
    std::string title{}, gangName{}, playerName{};
    std::string gangName1{}, gangName2{}; // of the two that fight
    std::string timeTxt{};
    std::vector<Reward> dailyItems{}, scoreItems{};
    Callback<void()> closeFunc{};
};

struct GangBattleSide { // a guild in the coming war
    int rank = 0;       // its slot
    std::string name{}; // of the territory of that number
    std::string info{};
    bool btnGray = true;
    std::string_view statefile{};
};

struct GangBattleGuessData {
    std::string title{};
    std::vector<GangBattleSide> infoList{};
    std::vector<Reward> winList{}, participateList{};
    Callback<void(int rank)> supportFunc{};
    Callback<void()> guessHelpFunc{}, closeFunc{};
};

// Who meets whom, and whom the player backs.
class GangBattleGuessPage : public BasePage {
public:
    using BasePage::BasePage;
    void updateSupport(int rank);                        // he has backed that one
    void updateInfoList(std::vector<GangBattleSide> to); // guessing has begun or ended meanwhile

protected:
    void doLoad(const Data& loadData) override;

private:
    void addSide(Node* row, const GangBattleSide& side, const Callback<void(int)>& onSupport);
    void addPrizes(Node* in, const GangBattleGuessData& data);
    void draw();

    struct Side {
        Button* support = nullptr;
        Label* info = nullptr;
        Sprite* state = nullptr;
    };
    std::vector<GangBattleSide> _infoList;
    std::vector<Side> _sides;
};

} // namespace zk
