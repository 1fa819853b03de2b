/*
 * Declares the forge page that refines three attributes of a worn piece. PiecePage supplies the
 * chosen piece and the frame of the page; this class says which piece to begin with, draws it in
 * update() and sends the requests.
 */
#pragma once
#include "engine/Movie.h"
#include "module/modules/ForgeModule/PiecePage.h"
#include "protocol/Forge.h"
#include "protocol/Player.h"

namespace zk {

class DigitText;
class ItemCell;
class Label;
class RichText;

// Refines attack, defence and life of a worn piece, each with a material of its own.
class RefinePanel : public PiecePage {
public:
    explicit RefinePanel(Node* container);
    void showPage() override;
    void hidePage() override;
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;
    ItemData* usualPiece() override;
    void update() override;

private:
    static constexpr int Kinds = 3;
    // The nodes of one kind, filled by addMaterial and kept at index kind - 1. update() writes to
    // them later, so addMaterial must have run for each kind.
    struct Material {
        Node* badge;
        Label* count;
        Node* isMost;
        RichText* gain;
    };
    void addMaterial(int kind);
    int level(int kind) const;
    bool isAtMost(int kind) const;
    static int held(int kind);

    bool canRefine(BurnishType kind) const; // tells the player why not
    void refine(BurnishType kind);
    bool refineAny();
    void showSources() const;
    void onGCEquipBurnishRsp(const GCEquipBurnishRsp& answer);
    void onGCItemChangeNotify(const GCItemChangeNotify& change);

    ItemCell* _cell;
    Label* _name;
    Material _materials[Kinds];
    Node* _power;
    Ref<MoviePlayer> _glow;
};

} // namespace zk
