/*
 * Popup that lists the pieces fit for one slot of a growth system next to the places where more
 * can be found. Loading collects the candidates and the power of the piece now worn, then builds
 * both lists. Choosing a piece puts it on and choosing a source follows its link; either one
 * closes the popup.
 */
#include "engine/ListView.h"
#include "loaddata/Partner.h"
#include "module/UIModule.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/window/PopWindow.h"
#include "module/manager/LinkManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"

namespace zk {
namespace {

constexpr Size Frame{640, 250}, Pieces{330, 180}, Ways{260, 188};
// Four cells of 82 take 328, which just fits the 330 of the list; a change to one of these numbers
// affects the others.
constexpr float PiecesX = -146, WaysX = 170, TitleY = 98, ListY = -16, Cell = 82;
constexpr int Columns = 4;
constexpr int Sources[] = {21006, 21003, 1012};

// The pieces in the bag that an empty slot of a growth system can take, and where to find others.
class SelectEquip : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto asked = loadData.as<SelectEquipData>();
        // Stored as references, so the pieces stay alive for as long as the rows may be filled
        // from them.
        for (ItemData* piece : the<GrowthSystemManager>().getEquipPosList(asked.type, asked.pos))
            _pieces.push_back(piece);
        const ItemData* worn = the<GrowthSystemManager>().getEquipDataByPos(asked.type, asked.pos);
        // An empty slot counts as 0, so any piece with some power is marked as better.
        _wornPower = worn ? GameUtil::getEquipPower(*worn) : 0;
        auto* window = _root->add<PopWindow>(PopWindowOptions{.winSize = Frame,
                                                              .isMask = true,
                                                              .onExitCallBack = {this, &SelectEquip::closeSelf},
                                                              .btnMode = PopWindowOptions::None});
        window->add<Label>("请选择装备", 20, Palette::COLOR_Q_9)->pos(PiecesX, TitleY);
        window->add<Label>("如何获得装备", 20, Palette::COLOR_Q_9)->pos(WaysX, TitleY);
        if (_pieces.empty()) window->add<Label>("没有可穿戴的装备", 18, Palette::COLOR_NEW_12)->pos(PiecesX, ListY);
        auto* pieces = window->add<ListView>(Pieces, Cell)->columns(Columns)->anchor(.5f, .5f)->pos(PiecesX, ListY);
        pieces->rows({this, [this] { return int(_pieces.size()); }}, {this, &SelectEquip::fillPiece});
        auto* ways = window->add<ListView>(Ways)->anchor(.5f, .5f)->pos(WaysX, ListY + 1);
        UIUtil::setPathwayToListView(ways, {std::begin(Sources), std::end(Sources)},
                                     {this, [this](int linkId) {
                                          the<LinkManager>().gotoLink(linkId);
                                          closeSelf();
                                      }});
    }
    void doUnLoad(const Data& loadData) override {
        // Lets go of the pieces before the base class unloads.
        _pieces.clear();
        UIModule::doUnLoad(loadData);
    }

private:
    void fillPiece(ListRow& row) {
        // Rows are numbered from 1: row 1 shows the piece at index 0.
        const Ref<ItemData>& piece = _pieces[std::size_t(row.index() - 1)];
        // A row may be filled more than once, and would otherwise pile up cells.
        row.removeChildren();
        auto* cell = row.add<ItemCell>(piece.get());
        // A limit of 0 gets no sign; 3 is shown as "3阶".
        if (int step = the<GrowthSystemManager>().getEquipLimitLevel(piece->getItemId()))
            cell->showLeftTopTips(std::to_string(step) + "阶");
        cell->setLevel(int(piece->getLevelAttrList().size()), true);
        // Has to be strictly stronger: a piece equal to the worn one is not marked.
        cell->setBetterIcon(GameUtil::getEquipPower(*piece) > _wornPower);
        cell->onTap({this, [this](const Ref<ItemData>& chosen) {
                         // The bag is told the position and not the item, so it is read at the
                         // moment of the tap.
                         the<BagManager>().dressEquip(chosen->getPos());
                         closeSelf();
                     }});
    }

    std::vector<Ref<ItemData>> _pieces;
    double _wornPower = 0;
};
ZK_MODULE(SelectEquip)

} // namespace
} // namespace zk
