#pragma once
#include "core/Processable.h"
#include "engine/Movie.h"
#include "engine/Node.h"
#include "tables/Values.h"

#include <string>

namespace zk {

class Button;
class Label;
class ListView;
class Sprite;

// Who marries, as the names on a card tell it.
struct MarryScreenData {
    std::string ownName{}, youName{}; // the latter empty until somebody is chosen
    int career = 1;                   // the player's
};

// A wedding package on its card.
class MarryItemCell : public Disposable {
public:
    static constexpr Size Card{242, 390};

    explicit MarryItemCell(int type); // 1 blue, 2 red, 3 yellow
    void dispose() override;

    Node* getContainer() const { return _root.get(); }
    int getType() const { return _type; }
    void addClickedEvent(Callback<void()> handler);
    void setSelectState(bool to);
    void updateCell(const MarryScreenData& data);
    const Price& getCoinValue() const { return _cost; }

private:
    void showTitle(ItemId itemId);

    int _type;
    Price _cost;
    ItemId _titleId = 0;
    Ref<Node> _root;
    Node *_ground, *_title;
    Sprite *_coin, *_tick;
    Label *_price, *_names[2];
    ListView* _prizes;
    Ref<MoviePlayer> _movie;
};

} // namespace zk
