/*
 * Shows a chapter's origins as a row that moves one place at a time until the wanted one stands in
 * the middle. goTo sets _target, calculateMovePosition brings in a cell at the edge where one is
 * due and starts the move, and onMoved clears away what has left and calls it again. When _current
 * reaches _target, the arrows are freed and ORIGIN_UPDATE_SKIN_INFO tells the position. Cells that
 * leave go to _spare and are used again within the chapter.
 */
#include "module/modules/OriginModule/panel/OriginScrollPanel.h"

#include "core/EventManager.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Growth.h"
#include "module/util/Palette.h"
#include "state/growth/OriginManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr float Width = 150, Height = 190;
// Slots run from 1 to 7. Cells rest in 2 to 6; 1 and 7 lie beyond the edges, where they enter and
// leave.
constexpr int Middle = 4, Before = 1, Behind = 7, AtOnce = 3;
constexpr float StepTime = .2f, FirstScale = 1.2f, MiddleScale = 1.3f, ArrowInset = 65, ArrowY = -30;

} // namespace

// ---- an origin

OriginCell::OriginCell() {
    size(Width, Height)->anchor(.5f, .5f);
    Node* in = add<Node>()->pos(Width / 2, Height / 2);
    in->add<Sprite>("image/benyuan_guangxiaodi.png");
    _holder = in->add<Node>()->pos(0, -50);
    _name = in->add<Label>("", 20, Palette::COLOR_Q_10)->outline({20, 30, 38, 255})->pos(0, 100);
    _state = in->add<Sprite>()->pos(0, -72);
}

void OriginCell::show(const OriginConfig& origin) {
    // A cell from _spare still holds the players of its former origin.
    clear();
    position = origin.id % OriginManager::ChapterStep;
    _name->text(origin.name);
    if (!origin.spineId.empty()) _players = GameUtil::createSpineOrMovie(_holder, {.spineName = origin.spineId});
    const OriginData* data = the<OriginManager>().getDataById(origin.id);
    // An origin without data counts as 0 percent and shows no state at all.
    int percent = data ? data->percent : 0;
    _state->visible(percent > 0);
    _state->picture(percent >= OriginManager::Won ? "word/benyuan_yiduohui.png" : "word/benyuan_jinxingzhong.png");
}

void OriginCell::clear() {
    _players.dispose();
    _players = {};
}

// ---- all of them

// They stand further apart on a wider screen.
static float widthShare(int slot) {
    constexpr float Shares[] = {-.5f, -.375f, -.198f, 0, .198f, .375f, .5f};
    return Shares[slot - 1];
}
Point OriginScrollPanel::slotPlace(int slot) {
    float beside = slot == Before ? -200.f : slot == Behind ? 200.f : slot == Middle ? 25.f : 10.f;
    // At a width of 1280, slot 1 is at x -640 - 200 = -840, out of sight, and slot 4 at 25. Odd
    // slots stand at y -30, even ones at -60.
    return {the<Scene>().size().width * widthShare(slot) + beside, slot % 2 ? -30.f : -60.f};
}

OriginScrollPanel::OriginScrollPanel() {
    _place = add<Node>();
    float edge = the<Scene>().size().width / 2 - ArrowInset;
    auto addArrow = [this](float x, int by) {
        auto* arrow = add<Button>("image/benyuan_jiantou_normal.png")->pos(x, ArrowY)->pin(x < 0 ? 0 : 1, .5f);
        arrow->onTap({this, [this, by] { goTo(_current + by); }});
        return arrow;
    };
    _left = addArrow(-edge, -1);
    _left->rotation(180);
    _right = addArrow(edge, 1);
}

void OriginScrollPanel::load(int chapter, int originId) {
    auto& origins = the<OriginManager>();
    // A step still under way would otherwise call onMoved on the cells and list of the new
    // chapter.
    stopActions();
    for (const auto& cell : _cells) cell->remove();
    _cells.clear();
    _spare.clear();
    _list = origins.getCfgByType(chapter);
    _current = 1;
    setMoving(false);
    if (_list.empty()) return;
    const OriginConfig* now = origins.getCurCfgAndData(chapter).cfg;
    int asked = originId ? originId : now ? now->id : 0;
    // With no id asked for, the chapter's current origin is taken, and with neither, 0 becomes
    // position 1.
    _target = std::clamp(asked % OriginManager::ChapterStep, 1, int(_list.size()));
    // The row starts with position 1 in the middle and up to two cells behind it, in slots 5 and
    // 6, and then rolls to the target: position 4 takes three steps, .6 seconds.
    for (int i = 1; i <= std::min(AtOnce, int(_list.size())); ++i) addCell(i, Middle + i - 1);
    _cells.front()->scale(FirstScale);
    calculateMovePosition();
}

void OriginScrollPanel::addCell(int position, int slot, bool atFront) {
    Ref<OriginCell> cell = _spare.empty() ? Ref<OriginCell>(new OriginCell) : _spare.back();
    if (!_spare.empty()) _spare.pop_back();
    _place->addChild(cell.get());
    cell->slot = slot;
    // A spare cell comes with the scale and place it left with, so both are set anew, as is its
    // touch handler, which holds the position.
    cell->scale(1)->pos(slotPlace(slot))->pin(.5f + widthShare(slot), .5f);
    cell->show(*_list[std::size_t(position) - 1]);
    cell->onTouch({this, [this, position](const TouchEvent& event) {
                       if (event.phase == TouchEvent::Began) goTo(position);
                   }});
    if (atFront) _cells.push_front(cell);
    else _cells.push_back(cell);
}

void OriginScrollPanel::goTo(int position) {
    // Ignored during a move, so _target stays fixed until the row rests. A touch on the middle one
    // passes, and just reports it again.
    if (_isMoving || position < 1 || position > int(_list.size())) return;
    _target = position;
    calculateMovePosition();
}

void OriginScrollPanel::calculateMovePosition() {
    if (_target == _current) {
        setMoving(false);
        return the<EventManager>().dispatchEvent(EventName::ORIGIN_UPDATE_SKIN_INFO, IndexEvent{_current});
    }
    setMoving(true);
    bool isBack = _target < _current;
    _current += isBack ? -1 : 1;
    // _current has already changed here. Going from 5 to 4 brings position 2 into slot 1, and
    // moveAll then shifts it to slot 2; going from 1 to 2 brings position 4 into slot 7, and on to
    // 6. Near the ends of the list there is none to add.
    if (isBack && _current > 2) addCell(_current - 2, Before, true);
    if (!isBack && _current + 2 <= int(_list.size())) addCell(_current + 2, Behind);
    moveAll(isBack ? 1 : -1);
}

void OriginScrollPanel::moveAll(int by) {
    for (const auto& cell : _cells) {
        cell->slot += by;
        cell->run(together(
            {moveTo(StepTime, slotPlace(cell->slot)), scaleTo(StepTime, cell->slot == Middle ? MiddleScale : 1)}));
    }
    // Run on the panel itself and as long as the cells' own moves, so onMoved comes once per step,
    // and stopActions in load can cancel it.
    run(sequence({delay(StepTime), call({this, &OriginScrollPanel::onMoved})}));
}

void OriginScrollPanel::onMoved() {
    std::erase_if(_cells, [this](const Ref<OriginCell>& cell) {
        // The pin must follow the new slot, or a change of the screen's size would place the cell
        // by its old one.
        cell->pin(.5f + widthShare(cell->slot), .5f);
        if (cell->slot > Before && cell->slot < Behind) return false;
        cell->remove();
        _spare.push_back(cell);
        return true;
    });
    calculateMovePosition();
}

void OriginScrollPanel::setMoving(bool to) {
    _isMoving = to;
    // Reads _current and _list, so at rest both must be up to date before the call. At position 1
    // the left arrow is grey, at the last the right one, and during a move both.
    bool canGoBack = !to && _current > 1, canGoOn = !to && _current < int(_list.size());
    _left->touchable(canGoBack)->grey(!canGoBack);
    _right->touchable(canGoOn)->grey(!canGoOn);
}

} // namespace zk
