/*
 * Declares the screen for another player, which keeps his id, his data, and pointers to the
 * figure, grid and power nodes; one handler takes the detail answer and another a single piece.
 */
#pragma once
#include "module/UIModule.h"
#include "state/player/OtherPlayerData.h"

namespace zk {

class EquipGrid;
class Label;
class RoleFigure;

// Another player: his figure, his power and what he wears.
class NewCheckOtherModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void onGCGetPlayerDetailInfoRsp(const GCGetPlayerDetailInfoRsp& answer);
    void onPiece(const Ref<ItemData>& piece);

    PlayerId _playerId{};
    OtherPlayerData _other;
    RoleFigure* _figure = nullptr;
    EquipGrid* _grid = nullptr;
    Node* _power = nullptr;
};

} // namespace zk
