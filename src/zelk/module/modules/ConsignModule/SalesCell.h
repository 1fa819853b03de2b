#pragma once
#include "engine/Node.h"
#include "protocol/Trade.h"

namespace zk {

class Countdown;
class ItemCell;

// Something that is or was on sale, as a card. A tap on its icon tells about it, one beside it is the owner's.
class SalesCell : public NodeOf<SalesCell> {
public:
    static constexpr Size Usual{262, 95};

    explicit SalesCell(const ConsignItem& item, Size size = Usual, bool touchEnabled = true);

    const ConsignItem& getConsignItemData() const { return _item; }
    SalesCell* setSelectState(bool to);
    SalesCell* setCollectState(bool to); // before that it shows neither mark
    bool getCollectState() const { return _isCollected; }
    SalesCell* setCount(int count);
    SalesCell* setExpireState(bool to);

    void createTime(Node* parent); // how long it is still on sale, hidden until it is counted
    void doCountDown();
    static std::string timeText(double seconds);

private:
    ConsignItem _item;
    ItemCell* _icon;
    Node *_collected, *_notCollected, *_expired, *_frame;
    Countdown* _time = nullptr;
    bool _isCollected = false;
};

} // namespace zk
