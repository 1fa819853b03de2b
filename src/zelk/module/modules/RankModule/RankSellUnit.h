#pragma once
#include "engine/Sprite.h"
#include "state/activity/RankManager.h"

namespace zk {

class Label;

// A place in a ranking. The first three are told by their ground alone.
class RankSellUnit : public NodeOf<RankSellUnit> {
public:
    static constexpr Size Cell{536, 57};

    RankSellUnit();
    RankSellUnit* updateData(const RankRow& row, RankType type);
    RankSellUnit* setSelect(bool to);
    const PlayerId& getRankLink() const { return _rankLink; }

private:
    static std::string getPowerStr(RankType type, std::int64_t value);

    int _rank = 0;
    PlayerId _rankLink;
    Sprite9 *_ground, *_frame;
    Label *_number, *_name, *_gang, *_value;
    Sprite* _realm;
    Node* _vip;
};

} // namespace zk
