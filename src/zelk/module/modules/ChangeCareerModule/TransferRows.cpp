/*
 * Lays out the building blocks that the transfer pages share: headed sections, and rows of skills
 * or equipment. addTransferPart() gives a node whose origin is at the left edge, halfway down the
 * section, and the rows centre themselves on that height. Callers pass the same `y` from section
 * to section, so the order of the calls is the order on the screen.
 */
#include "module/modules/ChangeCareerModule/TransferRows.h"

#include "engine/Label.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "module/common/item/ItemCell.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/item/BagManager.h"
#include "state/world/SkillManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr float RowHeight = 88, SkillStep = 172, EquipStep = 104, FrameSize = 62, ArrowGap = 60;
constexpr float TextWidth = SkillStep - 8;

// In the middle where there is room, else from the left end on.
Node* newRow(Node* to, float room, float length) {
    // Three pieces of 104 need 312, so in a room of 624 the view is 312 wide and stands from 156
    // to 468. Seven would need 728; the view then takes the full 624 and the rest is scrolled to.
    float width = std::min(room, length);
    auto* row = to->add<ScrollView>(Size{width, RowHeight}, ScrollView::Horizontal)->showBar(false)->anchor(.5f, .5f);
    return row->pos(room / 2, 0)->content();
}

} // namespace

Node* addTransferPart(Node* to, std::string_view title, float width, float height, float gap, float& y) {
    to->add<Sprite>("image/zhuanzhi_biaotidi.png")->pos(width / 2, y - 12);
    to->add<Sprite>(title)->pos(width / 2, y - 12);
    // With y at 0, a height of 88 and a gap of 6, the heading is at -12, the place at -24 - 44 =
    // -68, and y ends at -118.
    y -= 24;
    Node* place = to->add<Node>()->pos(0, y - height / 2);
    y -= height + gap;
    return place;
}

void addSkillFrame(Node* to, std::string_view icon, std::string_view text, Point middle) {
    auto* frame = to->add<Sprite>("#main2plist/cm_but_jineng_normal.png")->size(FrameSize, FrameSize)->pos(middle);
    frame->add<Sprite>(icon)->size(FrameSize - 12, FrameSize - 12)->pos(FrameSize / 2, FrameSize / 2);
    // The text is cut to a width a little under one step, so that neighbours don't touch. A result
    // shorter than the original means something was cut, and the ellipsis shows it.
    std::string line = GameUtil::getStringByWidth(text, TextWidth, 16);
    to->add<Label>(line.size() < text.size() ? line + "…" : line, 16, Palette::COLOR_NEW_5)
        ->pos(middle.x, middle.y - 42);
}

void addSkillRow(Node* to, const std::vector<TransCareerConfig::Skill>& skills, float width, bool isStep) {
    // A step compares two skills, so further ones are left out, and a list with fewer is no
    // problem. Two skills need 2 * 172 + 60 = 404: their middles are at 86 and 318, with the arrow
    // between them at 202.
    std::size_t count = isStep ? std::min<std::size_t>(2, skills.size()) : skills.size();
    Node* row = newRow(to, width, float(count) * SkillStep + (isStep ? ArrowGap : 0));
    float x = 0;
    for (std::size_t i = 0; i < count; ++i) {
        addSkillFrame(row, the<SkillManager>().getSkillIconBySkillId(skills[i].skillId), skills[i].desc,
                      {x + SkillStep / 2, -34});
        x += SkillStep;
        if (!isStep || i + 1 >= count) continue;
        row->add<Sprite>("image/kuafuzhenba_jiantou.png")->pos(x + ArrowGap / 2, -34);
        x += ArrowGap;
    }
}

void addEquipRow(Node* to, const std::vector<ItemId>& pieces, float width, bool hasNames) {
    Node* row = newRow(to, width, float(pieces.size()) * EquipStep);
    float x = 0;
    for (ItemId piece : pieces) {
        row->add<ItemCell>(piece, ItemCellParam{.count = 2, .bind = 0})
            ->scale(.8f)
            ->anchor(.5f, .5f)
            ->pos(x + EquipStep / 2, hasNames ? -34 : -44);
        // A piece without a configuration keeps its cell and its place in the row but gets no
        // name. With names the cells sit 10 higher, to leave room for the line at -76.
        const ItemConfig* cfg = the<BagManager>().getCfg(piece);
        if (cfg && hasNames)
            row->add<Label>(cfg->name, 16, GameUtil::getQualityRGB(cfg->quality, 2))->pos(x + EquipStep / 2, -76);
        x += EquipStep;
    }
}

} // namespace zk
