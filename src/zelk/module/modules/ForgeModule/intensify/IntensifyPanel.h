#pragma once
#include "core/AlertMode.h"
#include "engine/Movie.h"
#include "module/BasePage.h"
#include "protocol/Forge.h"
#include "protocol/Player.h"
#include "state/item/ItemData.h"

#include <deque>

namespace zk {

class Button;
class ItemCell;
class Label;
class PageTab;
class ProgressBar;
class WornList;

// Raises the slots of what the player wears, blow by blow or one after another until he stops it.
class IntensifyPanel : public BasePage {
public:
    explicit IntensifyPanel(Node* container);

    void showPage() override;
    void hidePage() override;
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;

private:
    struct Gain {
        int exp = 0, crit = 1;
    };
    void addList();
    void addAnvil();
    void addButtons();

    void findPieces();
    void fillPiece(Node* row, const ItemData& piece);
    void onSelect(int slot);
    void selectAt(int index); // in the list, from 1
    int level() const;
    bool isMax() const;
    void update();
    void updateAttributes();
    void updateProgress();
    void updateCost();
    void updateRed(int page);

    void onIntensify();
    void onAuto();
    void setAuto(bool on);
    void strikeAgain();
    bool strike();
    void onChecked(AlertMode answer);
    void onGCIntensifyEquipRsp(const GCIntensifyEquipRsp& answer);
    void onGCError(const GCError&) { setAuto(false); } // the server may know of a limit that the client doesn't
    void showLevelUp();
    void showNextGain();

    std::vector<int> _slots; // of the list
    int _slot = 0;           // chosen
    bool _auto = false, _showsGain = false;
    int _level = 0; // of the slot before the last blow
    std::deque<Gain> _gains;
    Ref<MoviePlayer> _fire;
    WornList* _list;
    PageTab* _tab;
    ItemCell* _cell;
    Label *_name, *_now, *_next, *_exp, *_cost, *_gain;
    Node* _attributes;
    ProgressBar* _bar;
    Button *_once, *_autoBtn;
};

} // namespace zk
