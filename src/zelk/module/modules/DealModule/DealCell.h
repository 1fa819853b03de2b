#pragma once
#include "engine/Node.h"
#include "protocol/Records.h"

#include <array>
#include <vector>

namespace zk {

class Button;
class ItemCell;
class Label;
class RichText;

// What one side gives in a swap: up to four things, and gold. Its head names who gets them.
class DealCell : public NodeOf<DealCell> {
public:
    static constexpr Size Frame{288, 532};

    explicit DealCell(bool isLocked); // then it is only looked at

    DealCell* setItemDataList(const std::vector<ItemRecord>& list);
    DealCell* setMoneyNum(std::string_view text, int type); // gold alone is shown
    DealCell* setTargetName(std::string_view name, Color color = {});

    DealCell* onRemove(Callback<void(const ItemRecord& item)> handler) { return _onRemove = std::move(handler), this; }
    DealCell* onChange(Callback<void(const ItemRecord& item)> handler) { return _onChange = std::move(handler), this; }
    DealCell* onMoney(Callback<void()> handler) { return _onMoney = std::move(handler), this; }

private:
    struct Row {
        ItemCell* cell = nullptr;
        Label* name = nullptr;
        Button* remove = nullptr;
    };
    void addRow(Node* content, int index);
    void addMoney();
    const ItemRecord* at(int index) const;

    bool _isLocked;
    Label *_target, *_money = nullptr;
    std::array<Row, 4> _rows;
    std::vector<ItemRecord> _itemDataList;
    Callback<void(const ItemRecord&)> _onRemove, _onChange;
    Callback<void()> _onMoney;
};

} // namespace zk
