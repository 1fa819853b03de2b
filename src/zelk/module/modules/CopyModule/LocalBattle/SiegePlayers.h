#pragma once
#include "module/UIModule.h"
#include "protocol/Siege.h"

namespace zk {

class ListView;
class ListRow;

// Somebody who takes part in a siege, as lists tell of him.
struct SiegePlayerRow {
    std::string name{}, server{}, online{}, scene{};
    Color onlineColor{}, sceneColor{};
    int zone = 0;
};
// Servers only tell of their own players.
SiegePlayerRow siegePlayerRow(const SiegeJoinRow& player, bool isCross);

// Who takes part, in the server's order.
class SiegePlayers : public UIModule {
protected:
    explicit SiegePlayers(bool isCross) : _isCross(isCross) {}
    void doLoad(const Data& loadData) override;
    void showPlayers(const std::vector<SiegeJoinRow>& players);

private:
    void fillRow(ListRow& row);

    bool _isCross;
    std::vector<SiegePlayerRow> _players;
    ListView* _list = nullptr;
};

} // namespace zk
