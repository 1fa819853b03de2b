#pragma once
#include "base/Callback.h"
#include "state/activity/RankManager.h"

#include <map>
#include <set>

namespace zk {

// The player whom a ranking shows, or what has grown beside him.
struct RankFigure {
    std::string name{};
    std::int64_t power = 0;
    bool isGrowth = false;
    int career = 1;
    PlayerLooks looks{};          // a player's
    std::string spineName{};      // of what has grown
    std::uint32_t childMovie = 0; // that a child wears
    bool operator==(const RankFigure&) const = default;
};

// Which ranking is shown, and who is chosen in it. Each has two lists: the best, and the places around the player.
class RankProcessor : public Processable {
public:
    explicit RankProcessor(Callback<void()> answered) : _answered(std::move(answered)) {}
    void unload() override;

    RankType getCurType() const { return _curType; }
    int getCurGroup() const { return _curLeftType; }
    void setCurGroup(int group) { _curLeftType = group; }
    int getLeftIndex(RankType type) const; // its group, from 1
    bool checkTypeInPage(RankType type) const;

    void onTagChange(RankType type);
    bool isLookSelf() const { return _isLookSelfList.contains(_curType); }
    void onLookSelf(bool to);

    const std::vector<RankRow>& getRows() const; // of the list that is shown
    const PlayerId& getSelected() const;         // there; empty for nobody
    bool onSellclick(const PlayerId& rankLink);  // false for who was chosen already
    const RankFigure* getFigure();               // nothing while nobody is known

protected:
    void registerAll(bool isRegister) override;

private:
    static constexpr std::size_t RandentSelfCount = 11; // places around the player
    void setDefSelected();
    void onGetPlayerRankRsp(const GCGetPlayerRankingInfRsp&) { _answered(); }
    void onGetGangRankRsp(const GCGetGangRankingInfRsp&) {
        if (_curType == RankType::gangType) _answered();
    }

    Callback<void()> _answered;
    RankType _curType = RankType::powerType;
    int _curLeftType = 1;
    std::set<RankType> _isLookSelfList;
    std::map<std::pair<RankType, bool>, PlayerId> _selected; // also by whether the places around him show
    mutable std::vector<RankRow> _around;
    RankFigure _figure;
};

} // namespace zk
