/*
 * Lays out the panel beside a look: the power as picture digits at the top, then a title, then a
 * scrolling list of attributes. The list keeps its rows between calls of show(), fills as many as
 * it needs and hides the rest. The side hands out its title and its list, so callers fill those
 * directly, while the power goes through showPower().
 */
#include "module/common/looks/LookSide.h"

#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"

#include <cmath>

namespace zk {

using namespace Palette;

namespace {

constexpr float LineHeight = 30, Inset = 18, ArrowAt = .6f;
constexpr float PowerY = 250, TitleY = 212, ListTop = 194;
constexpr Size List{304, 152};

} // namespace

// ---- attributes

AttrList::Row& AttrList::row(std::size_t place) {
    // Makes rows up to the place asked for. The reference returned holds only until a later call
    // adds rows, since the vector may then move them.
    while (_rows.size() <= place) {
        auto* line = content()->add<Node>();
        auto label = [line](Color color) { return line->add<Label>("", 18, color)->anchor(0, .5f); };
        Row made{line, label(COLOR_NEW_6), label(COLOR_NEW_5), label(COLOR_Q_3), nullptr};
        made.arrow = line->add<Sprite>("#common2plist/tongyong_jiantoulv.png");
        _rows.push_back(made);
    }
    return _rows[place];
}

AttrList* AttrList::show(const std::vector<AttrLine>& lines, int columns) {
    const auto& role = the<RoleManager>();
    // Each column gets an equal share, so columns must be at least 1; it is a divisor further down
    // as well.
    float width = this->width() / float(columns);
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const AttrLine& line = lines[i];
        Row& shown = row(i);
        // Fills line by line: with two columns, index 3 gives down 1 and across 1, and so the
        // right half at y -45.
        auto [down, across] = std::div(int(i), columns);
        shown.node->pos(float(across) * width, -LineHeight * (float(down) + .5f))->visible(true);
        shown.name->text(GameUtil::getAttrNameByKey(line.key, true) + ": ");
        // Placed by the width of the name, whose text therefore has to be set first.
        shown.value->text(role.getAttrValue(line.key, line.value, line.isPercent))->pos(shown.name->width(), 0);
        for (Node* part : {static_cast<Node*>(shown.arrow), static_cast<Node*>(shown.gain)})
            part->visible(line.showsGain);
        shown.arrow->pos(width * ArrowAt + 10, 0);
        shown.gain->text(role.getAttrValue(line.key, line.gain, line.isPercent))->pos(width * ArrowAt + 26, 0);
    }
    // Rows left over from a longer list are hidden, not removed, and shown again when needed.
    for (std::size_t i = lines.size(); i < _rows.size(); ++i) _rows[i].node->visible(false);
    // Rounds up, so 5 attributes in two columns take 3 lines. The content keeps a height of at
    // least 1 even without any.
    int down = (int(lines.size()) + columns - 1) / columns;
    contentSize({this->width(), std::max(1.f, LineHeight * float(down))});
    // A shorter list may leave the old scroll position beyond its end.
    clampScroll();
    return this;
}

// ---- the side

LookSide::LookSide() {
    add<Sprite9>("#common2plist/tongyong_toudi1.png", Area);
    _powerPlace = add<Node>()->size(Area.width, 44)->anchor(.5f, .5f)->pos(0, PowerY);
    add<Sprite>("#common2plist/qichong_zhanli.png")->pos(-90, PowerY);
    _power = add<Node>()->anchor(0, .5f)->pos(-52, PowerY);
    _title = addHeading("", TitleY);
    _attrs = add<AttrList>(List)->anchor(0, 1)->pos(Inset - Area.width / 2, ListTop);
}

void LookSide::onPower(Callback<void()> handler) {
    // The tap belongs to a node of its own across the whole width, so the room beside the digits
    // reacts too.
    _powerPlace->onTap({this, [handler] { handler(); }});
}

Label* LookSide::addHeading(std::string_view text, float y, Node* parent) {
    // Without a parent the heading goes on the side itself; y counts in whichever node it is.
    if (!parent) parent = this;
    parent->add<Sprite9>("image/jiaose_shuxingzidi.png", Size{240, 26})->pos(0, y);
    return parent->add<Label>(text, 18, COLOR_NEW_6)->pos(0, y);
}

void LookSide::showPower(double power) {
    GameUtil::numToPic(_power, std::int64_t(std::ceil(power)), NumCol::QICHOU, -5);
}

} // namespace zk
