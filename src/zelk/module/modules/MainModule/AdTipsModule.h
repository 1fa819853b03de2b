#pragma once
#include "engine/Movie.h"
#include "loaddata/Main.h"
#include "module/UIModule.h"

namespace zk {

class SeenFor;

// An offer: a card that slides in at the right, or a large one in the middle.
class AdTips : public UIModule {
public:
    bool checkCanOpen(const Data& loadData) override;

protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void showAd();
    void goLater(SeenFor* shown); // if it goes by itself
    Node* addCard();
    void addGift(Node* card);
    void addRebates(Node* card);
    void showCentred();
    void addFigure(Node* at, std::string_view name, Point place, bool bobs);
    void addGoto(Node* at, Point place);
    void onGoto();
    void onClose();

    AdTipsData _data;
    std::vector<Ref<MoviePlayer>> _effects;
};

} // namespace zk
