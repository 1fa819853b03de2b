/*
 * Shows looks as a folding tree: one FoldingNode for each type of menu, with a row for each of its
 * entries. Headings are made by initMenuList(), rows only when a line is opened or an entry in it
 * is selected, and update() refreshes both from what the subclass answers. Taps and selections
 * from code take the same path through onMenu() and onRow(), which keep _chosen and tell the
 * listener. Opening a line and selecting an entry also scroll the tree to bring them in sight.
 */
#include "module/common/looks/LookTree.h"

#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr ButtonImages Row{"#common2plist/cm_but_yeqianxiao_normal.png"},
    SelectedRow{"#common2plist/cm_but_yeqianxiao_pressed.png"};
constexpr float CategoryHeight = 58, EntryHeight = 82, EntryInset = 8;
constexpr float IconSize = 60, IconX = 42, TextX = 84;
constexpr int UsualQuality = 4, PictureQuality = 5; // of the frame before there is an icon, and around a plain picture
constexpr Color Good{34, 138, 52}, Bad{220, 58, 58}, Overview{97, 97, 97}, Title{83, 130, 155};

} // namespace

// ---- an entry

FashionTreeChildNode::FashionTreeChildNode(Size own, GrowthvaryEntry* entry)
    : FoldingEntry(own, Row, ""), _entry(entry) {
    button()->swallow(false);
    // An entry whose fashion record isn't a single fashion gets a larger name in the middle, with
    // no state and no picture.
    bool sumsUp = entry->fashion && !entry->fashion->isFashion();
    float middle = button()->height() / 2;
    const ItemConfig* item = the<BagManager>().getCfg(entry->itemId);
    Color color = sumsUp ? Overview : GameUtil::getQualityRGB(item ? item->quality : 1, 2);
    auto* name = button()->add<Label>(entry->name, sumsUp ? 28.f : 18.f, color)->anchor(0, .5f);
    name->pos(sumsUp ? 24 : TextX, sumsUp ? middle : middle + 15);
    _state = button()->add<Label>("", 20)->anchor(0, .5f)->pos(TextX, middle - 15)->visible(!sumsUp);
    _worn = button()->add<Sprite>("word/shizhuang_chuandaizhong.png");
    _worn->pos(button()->width() - 46, middle - 15)->visible(false);
    // Leaves _border null, which setRoleClickHandler() checks for.
    if (sumsUp) return;
    // The item's icon comes first, then the picture of the skin; with neither the frame stays
    // empty.
    std::string picture = item          ? GameUtil::getItemIcon(entry->itemId, item->icon)
                          : entry->skin ? entry->skin->iconUrl
                                        : "";
    int quality = item ? item->quality : picture.empty() ? UsualQuality : PictureQuality;
    _border = button()->add<Sprite>(GameUtil::getBorderSkin(quality))->size(IconSize, IconSize)->pos(IconX, middle);
    if (!picture.empty()) _border->add<Sprite>(picture)->scale(.72f)->pos(IconSize / 2, IconSize / 2);
}

void FashionTreeChildNode::setRoleClickHandler(Callback<void(ItemId)> handler) {
    if (_border) _border->onTap({this, [this, handler] { handler(_entry->itemId); }});
}

void FashionTreeChildNode::showCanCompoundIcon(bool can) {
    _canCompoundFla = can;
    UIUtil::updateObjRedWid(button(), can);
}

void FashionTreeChildNode::tellState(std::string_view text, bool isGood) {
    _state->text(text)->color(isGood ? Good : Bad);
}

// Three cases: not owned is told in the bad color, worn in the good one together with the picture
// for it, and owned but not worn leaves the text empty.
void FashionTreeChildNode::showState(const SkinState& state) {
    _worn->visible(state.state == SkinState::Worn);
    tellState(!state.has() ? "未激活" : state.state == SkinState::Worn ? "已激活" : "", state.has());
}

void FashionTreeChildNode::setSelected(bool selected, bool opens) {
    TreeNode::setSelected(selected, opens);
    // Kept and set again after the images change, so the row has the same size whether it is
    // selected or not.
    Size size = button()->size();
    button()->images(selected ? SelectedRow : Row)->size(size);
}

// ---- the tree

LookTree::Line* LookTree::find(int type) {
    auto found = std::ranges::find(_lines, type, [](const Line& line) { return line.menu.type; });
    return found == _lines.end() ? nullptr : &*found;
}

const std::vector<Ref<GrowthvaryEntry>>& LookTree::entriesOf(const Line& line) const {
    // An empty list that lives on, so a reference can be returned for a type without entries.
    static const std::vector<Ref<GrowthvaryEntry>> none;
    auto found = entries().find(line.menu.type);
    return found == entries().end() ? none : found->second;
}

void LookTree::initMenuList(const std::vector<GrowthvaryMenu>& menu) {
    std::size_t before = _lines.size();
    for (const GrowthvaryMenu& each : menu) {
        // A type that is already there is skipped, so the call can be repeated with a longer menu
        // and keeps the lines and their rows.
        if (find(each.type)) continue;
        auto* node = new FoldingNode({width(), CategoryHeight}, each.name);
        node->closedColor(Title)->button()->labelSize(_titleSize);
        appendNode(node);
        node->setSelectedHandler({this, &LookTree::onMenu});
        node->viewChildNodes(false);
        // Adding may move the lines in memory, so no Line pointer should be kept across this call.
        _lines.push_back({each, node});
    }
    if (_lines.size() != before) layout();
}

void LookTree::initNodeChild(Line& line) {
    // Rows are made once. Entries that join a line after that get no row here, though update()
    // still counts them for the red mark.
    if (!line.rows.empty()) return;
    for (const Ref<GrowthvaryEntry>& entry : entriesOf(line)) {
        Ref<FashionTreeChildNode> row = makeRow({width() - EntryInset, EntryHeight}, entry.get());
        row->setSelectedHandler({this, &LookTree::onRow});
        line.node->appendNode(row.get());
        line.rows.push_back(row.get());
    }
    update(line);
}

void LookTree::update(Line& line) {
    const auto& all = entriesOf(line);
    // Asks the entries and not the rows, so a folded line that was never opened can be marked too.
    // A line without entries has a question of its own.
    bool red = all.empty() ? isLineRed(line.menu.type)
                           : std::ranges::any_of(all, [this](const auto& entry) { return isRed(*entry); });
    for (FashionTreeChildNode* row : line.rows) {
        row->showState(stateOf(*row->entry()));
        row->showCanCompoundIcon(isRed(*row->entry()));
    }
    line.node->button()->text(titleOf(line.menu));
    line.node->showCanCompoundIcon(red);
}

void LookTree::updateMenuState(std::optional<int> type) {
    for (Line& line : _lines)
        if (!type || line.menu.type == *type) update(line);
}

// As little as possible is scrolled away to have its entries in sight.
void LookTree::open(Line& line) {
    initNodeChild(line);
    openChildNodes(line.node);
    // Marks the chosen entry again if it is in this line.
    for (FashionTreeChildNode* row : line.rows)
        if (row->entry() == _chosen) line.node->toSelectedNode(row);
    // The line's index times the height of a heading, which is right as long as the lines before
    // it are folded.
    float above = CategoryHeight * float(&line - _lines.data());
    // The scroll at which the last row just touches the lower edge. For the third line with 5 rows
    // in a view of 500 that is 116 + 58 + 410 - 500 = 84. With 10 rows it would be 494, and the
    // clamp stops at 116, so that the heading stays in sight at the top.
    float below = above + CategoryHeight + EntryHeight * float(line.rows.size()) - height();
    stopScrolling();
    scroll({0, std::clamp(below, 0.f, above)});
}

void LookTree::onMenu(TreeNode* node) {
    auto line = std::ranges::find(_lines, node, &Line::node);
    if (line == _lines.end()) return;
    toSelectedNode(node);
    bool isOpen = node->isViewChildren(), isSingle = entriesOf(*line).empty();
    // A line without entries has nothing to fold, so each tap opens it again and, below, clears
    // the choice and tells the listener with null.
    if (!isOpen || isSingle) open(*line);
    else {
        node->viewChildNodes(false);
        layout();
    }
    if (!isSingle) return;
    _chosen = nullptr;
    _onSelectData(nullptr);
}

void LookTree::onRow(TreeNode* node) {
    GrowthvaryEntry* entry = static_cast<FashionTreeChildNode*>(node)->entry();
    _chosen = entry;
    _onSelectData(entry);
}

void LookTree::setSelectPage(int type) {
    Line* line = find(type);
    // An open line is left alone, since onMenu() would fold it.
    if (line && !line->node->isViewChildren()) onMenu(line->node);
}

void LookTree::setSelectItem(const GrowthvaryEntry* entry) {
    Line* line = find(entry->type);
    if (!line) return;
    // The line may never have been opened, and without its rows there would be nothing to select.
    initNodeChild(*line);
    for (FashionTreeChildNode* row : line->rows) {
        if (row->entry() != entry) continue;
        float top = -(line->node->pos().y + row->pos().y + EntryHeight);
        stopScrolling();
        // Moves only as far as needed: in a view of 400 a row with its top at 600 allows 282 to
        // 600, so a scroll of 0 becomes 282 and one of 300 stays.
        scroll({0, std::clamp(scroll().y, top + EntryHeight - height(), top)});
        // Runs the row's own click, so the selection takes the same way as a tap.
        return row->onButtonClickHandler();
    }
}

} // namespace zk
