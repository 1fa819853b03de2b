#pragma once
#include "engine/Node.h"
#include "module/util/Palette.h"
#include "protocol/Records.h"

namespace zk {

class Label;
class Sprite;

// What something costs: an icon and the number, in red while the player has too little. It follows what he holds:
//
//     page->add<PriceLabel>()->money(RoleProp::gold, 120)->pos(0, -150);
//     _cost = page->add<PriceLabel>(18.f, COLOR_NEW_12, COLOR_NEW_14)->item(StoneId, 5); // "12/5"
class PriceLabel : public NodeOf<PriceLabel> {
public:
    explicit PriceLabel(float fontSize = 20, Color enough = Palette::COLOR_NEW_5, Color missing = Palette::COLOR_Q_6);

    PriceLabel* money(int currency, std::int64_t price); // by its property key
    PriceLabel* item(ItemId itemId, std::int64_t count);
    PriceLabel* before(std::string_view text); // such as "消耗"
    bool isEnough() const;

protected:
    void entered() override;
    void exiting() override;

private:
    void show();
    std::int64_t held() const;

    Color _enough, _missing;
    Label *_before, *_number;
    Sprite* _icon;
    int _currency = 0;
    ItemId _itemId = 0;
    std::int64_t _price = 0;
};

} // namespace zk
