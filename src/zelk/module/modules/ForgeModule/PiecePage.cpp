/*
 * Keeps the place of one piece, as bag type and position, in step between a page and the BagPanel
 * beside it. A choice comes either from the page, through choose, or from a tap in the list,
 * through onPiece, and both end in the page's update. The piece itself is looked up by its place
 * each time, so it may be null once that place is empty. Repeater runs a page's step in a loop
 * that the server's answers drive.
 */
#include "module/modules/ForgeModule/PiecePage.h"

#include "core/SchedulerCaller.h"
#include "engine/Button.h"
#include "engine/Sprite.h"
#include "events/Forge.h"
#include "loaddata/Forge.h"
#include "module/modules/ForgeModule/BagPanel.h"
#include "module/util/TopNode.h"
#include "state/item/BagManager.h"

#include <iterator>

namespace zk {
namespace {

constexpr float BoardX = -167, ListX = 371, ListY = 28, SideY = -174;
constexpr double NextStepAfter = .5;

} // namespace

PiecePage::PiecePage(Node* container, int forgeType, std::string_view ground)
    : BasePage(container), _board(_root->add<Node>()->pos(BoardX, 0)), _forgeType(forgeType),
      _list(new BagPanel(_root->add<Node>()->pos(ListX, ListY), forgeType)) {
    _board->add<Sprite9>(ground, Board);
    _side = _root->add<Node>()->pos(ListX, SideY);
}

void PiecePage::registerAll(bool isRegister) {
    registerCmd(&PiecePage::onGCDressEquipRsp, isRegister);
    registerCmd(&PiecePage::onGCError, isRegister);
    addEvent(EventName::FORGE_ITEMCELL_CLICK, &PiecePage::onPiece, isRegister);
}

void PiecePage::load(const Data& loadData) {
    BasePage::load(loadData);
    _list->load();
}

void PiecePage::unload() {
    _list->unload();
    BasePage::unload();
}

void PiecePage::dispose() {
    // A second call must not dispose the list and the repeater again.
    if (isDisposed()) return;
    if (_repeater) _repeater->dispose();
    _list->dispose();
    BasePage::dispose();
}

void PiecePage::showPage() {
    BasePage::showPage();
    registerAll(true);
    _list->showPage();
}

void PiecePage::hidePage() {
    // The repeater is stopped first, since its timer would otherwise go on working for a page that
    // no longer hears the answers.
    if (_repeater) _repeater->stop();
    registerAll(false);
    _list->hidePage();
    BasePage::hidePage();
}

void PiecePage::onChosen(const Data& asked) {
    const ForgeData& data = asked.as<ForgeData>();
    const ItemMap& there = the<BagManager>().items(data.bagType);
    // Without a bag, or without a position or index in it, the piece chosen before stays if it is
    // still there. A position goes before an index.
    if (!data.bagType || !(data.bagPos || data.bagIndex)) return refreshPiece();
    if (data.bagPos) return choose(the<BagManager>().getEquipData(data.bagType, data.bagPos));
    if (data.bagType == GameDef::BAGTYPE_BAG) {
        std::vector<ItemData*> pieces = the<BagManager>().getEquipsInBag();
        // The index counts from 1, so 3 means pieces[2]; in the other bags it means two steps from
        // the first entry. One that is out of range chooses nothing.
        bool isThere = data.bagIndex > 0 && data.bagIndex <= int(pieces.size());
        return choose(isThere ? pieces[std::size_t(data.bagIndex) - 1] : nullptr);
    }
    bool isThere = data.bagIndex > 0 && data.bagIndex <= int(there.size());
    choose(isThere ? std::next(there.begin(), data.bagIndex - 1)->second.get() : nullptr);
}

ItemData* PiecePage::piece() const { return the<BagManager>().getEquipData(_bagType, _pos); }

void PiecePage::choose(const ItemData* piece) {
    _bagType = piece ? piece->getBagType() : 0;
    _pos = piece ? piece->getPos() : 0;
    // The list tells nobody of this, so update has to be called here.
    _list->setSelectEquipData(_bagType, _pos);
    update();
}

void PiecePage::refreshPiece() {
    // The place may have been emptied. What usualPiece gives instead may be null too, and then the
    // place becomes 0, 0.
    if (!piece()) return choose(usualPiece());
    refreshList();
    update();
}

void PiecePage::refreshList() { _list->setSelectEquipData(_bagType, _pos); }
void PiecePage::onGCDressEquipRsp(const GCDressEquipRsp&) { refreshPiece(); }

void PiecePage::onPiece(const ForgeItemEvent& chosen) {
    if (chosen.forgeType != _forgeType) return;
    if (_repeater) _repeater->stop(); // it was meant for the other piece
    _bagType = chosen.itemData.bagType;
    _pos = chosen.itemData.pos;
    update();
}

// The server may know of a limit that the client doesn't.
void PiecePage::onGCError(const GCError&) {
    if (_repeater) _repeater->stop();
}

// ---- step by step

Repeater::Repeater(std::string_view timer, Button* button, std::string_view start, std::string_view stop,
                   std::function<bool()> step)
    : _timer(timer), _start(start), _stop(stop), _button(button), _step(std::move(step)) {
    _button->text(_start)->countsOnce()->onTap({this, &Repeater::toggle});
}

void Repeater::toggle() {
    if (_on) return stop();
    _on = true;
    _button->text(_stop);
    run();
}

void Repeater::run() {
    // A step that returns true leaves the loop waiting for answered; a covered button or a false
    // step ends it.
    if (isCovered(_button.get()) || !_step()) stop();
}

void Repeater::stop() {
    // The timer is removed even when the repeater is off, but the button's text is put back only
    // if it was on.
    the<SchedulerCaller>().removeCaller(_timer);
    if (std::exchange(_on, false)) _button->text(_start);
}

void Repeater::answered() {
    // An answer that comes after stop must not start the loop again.
    if (_on) the<SchedulerCaller>().addCaller(_timer, {this, &Repeater::run}, 1, NextStepAfter);
}

void Repeater::dispose() {
    stop();
    Disposable::dispose();
}

} // namespace zk
