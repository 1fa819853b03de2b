/*
 * Builds a sheet of a player's attributes and fills it from his records. The constructor lays out
 * the bars and, from the table in groups(), the scrolling list, and keeps the label of each value
 * under its key in _values. show() then goes through these labels and writes the values, so a new
 * attribute needs only an entry in the table if its value is read the usual way. A help window can
 * stand over the sheet, one at a time.
 */
#include "module/modules/RoleModule/AttributeView.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/window/HelpInfoPage.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Paper{484, 560}, List{456, 412}, Line{452, 29}, BarSize{217, 13};
constexpr float Left = -222, ListY = -66, Second = 228, ValueAfter = 112;

} // namespace

// The table is static because the help buttons keep references to its groups. The last number
// tells how many attributes at the start get a row of their own; above 0 it also gives the group
// icons.
const std::vector<AttributeView::Group>& AttributeView::groups() {
    using namespace RoleProp;
    static const std::vector<Group> all = {
        {"基础属性", "base_attribute_tip", {attack, defense, holyDamage, mp, hitRatio, dodge, crit, tenacit}, 4},
        {"极品属性",
         "best_attribute_tip",
         {extraDamage, extraImmune, critDamage, critImmune, critEx, tenacitEx, critExDamage, critExImmune,
          attributeAttack, attributeDefense},
         0},
        {"特殊属性",
         "special_attribute_tip",
         {absorbHp, resistVampirism, moveSpeed, extraDamageBoss, glamourValue, punishTime},
         0}};
    return all;
}

AttributeView::AttributeView() {
    add<Sprite9>("image/tongyong_zhipian.png", Paper);
    add<Sprite>("#common2plist/qichong_zhanli.png")->anchor(0, .5f)->pos(Left, 246);
    _power = add<Node>()->anchor(0, .5f)->pos(Left + 76, 246);
    _exp = addBar("#common2plist/juese_exp.png", "经验值", 204);
    _life = addBar("#common2plist/juese_shengmingzhi.png", "生命值", 168);
    add<Sprite9>("image/jiaoshe_anniu.png", Size{44, 40})->pos(206, 204);
    add<Button>(ButtonImages{"word/cm_but_shi_normal.png"})->pos(206, 204)->onTap({this, [] {
                                                                                       the<ModuleManager>().openOrTell(
                                                                                           "WorldLevel");
                                                                                   }});
    _list = add<ScrollView>(List)->anchor(.5f, .5f)->pos(0, ListY);
    float top = 0;
    // Each group begins where the one before ended; the heights run downwards from 0.
    for (const Group& group : groups()) top = addGroup(group, top);
}

AttributeView::Bar AttributeView::addBar(std::string_view icon, std::string_view caption, float y) {
    add<Sprite>(icon)->pos(Left + 12, y);
    add<Label>(caption, 18.f, COLOR_NEW_6)->anchor(0, .5f)->pos(Left + 32, y);
    add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{BarSize.width + 6, BarSize.height + 7})->pos(26, y);
    auto* bar = add<ProgressBar>("#common2plist/tongyong_jindutiao.png", BarSize)->pos(26, y);
    return {bar, add<Label>("", 16.f)->outline({20, 30, 38, 255})->pos(26, y)};
}

void AttributeView::Bar::show(std::int64_t now, std::int64_t most) {
    text->text(std::to_string(now) + "/" + std::to_string(most));
    // Reckons in double, so that now * 100 cannot overflow. 250 of 200 fills the bar to 100 while
    // the text still reads 250/200, and a most of 0 leaves it empty.
    bar->percent(most > 0 ? std::clamp(float(double(now) * 100 / double(most)), 0.f, 100.f) : 0);
}

// Returns where the next group begins. The first has 4 single rows and 2 pairs, so it takes 36 + 6
// * 29 + 12 = 222.
float AttributeView::addGroup(const Group& group, float top) {
    Node* list = _list->content();
    list->add<Sprite9>("image/jiaose_shuxingzidi.png", Size{240, 26})->pos(List.width / 2, top - 17);
    list->add<Label>(group.title, 18.f, COLOR_NEW_6)->pos(List.width / 2, top - 17);
    list->add<Button>(ButtonImages{"image/cm_but_wenhao_normal.png"})
        ->size(28, 28)
        ->pos(List.width - 20, top - 17)
        ->onTap({this, [this, &group] { openHelp(group); }});
    top -= 36;
    int column = 0, row = 0;
    Node* line = nullptr;
    for (int i = 0; i < int(group.keys.size()); ++i) {
        if (column == 0) {
            line = list->add<Node>()->pos(0, top -= Line.height);
            // Every other row has a band behind it, beginning with the first of the group.
            if (++row % 2) line->add<Sprite9>("#common2plist/jiaose_wenzidi.png", Line)->anchor(0, 0)->opacity(110);
        }
        addAttribute(line, group.keys[std::size_t(i)], column ? Second : 8, group.alone > 0);
        // With 4 alone, entries 0 to 3 keep column 0 and so open a new row each. Entry 4 sends the
        // next to column 1, and entry 5 sends it back to 0.
        column = i < group.alone || column ? 0 : 1;
    }
    return top - 12;
}

void AttributeView::addAttribute(Node* row, int key, float x, bool hasIcon) {
    float y = Line.height / 2;
    if (hasIcon) {
        std::string icon = GameUtil::getPropIcon(key);
        row->add<Sprite>(icon.empty() ? "image/icon_baoji.png" : icon)->size(20, 20)->pos(x + 10, y);
        x += 24;
    }
    std::string name = key == RoleProp::extraDamageBoss ? L("propWord_bossSH") : GameUtil::getAttrNameByKey(key);
    auto* caption = row->add<Label>(name + "：", 16.f, COLOR_NEW_6)->anchor(0, .5f)->pos(x, y);
    // The 24 for the icon is taken off again, so values line up with or without one: from x = 8
    // both begin at 120. A long caption pushes its value further right, 6 behind its end. The
    // label is kept for show().
    _values[key] = row->add<Label>("", 16.f, COLOR_NEW_5)
                       ->anchor(0, .5f)
                       ->pos(std::max(x + ValueAfter - (hasIcon ? 24 : 0), x + caption->width() + 6), y);
}

void AttributeView::show(const PlayerRecord& human, const BattleRecord* battle) {
    auto& role = the<RoleManager>();
    auto read = [&](int key) -> std::int64_t {
        // Keys below battleAttrMax come from the battle record and read 0 without one; the others
        // come from the player's record.
        if (key < RoleProp::battleAttrMax) return battle ? battle->getProp(key) : 0;
        return key == RoleProp::punishTime ? role.getPkValue(human.getProp(key)) : human.getProp(key);
    };
    for (auto [key, label] : _values) {
        std::string text = role.getAttrValue(key, read(key));
        // This one shows its present value and its most in a single label.
        if (key == RoleProp::mp) text += "/" + role.getAttrValue(key, read(RoleProp::maxMp));
        label->text(text);
    }
    _exp.show(human.getExp(), human.getExpMax());
    _life.show(read(RoleProp::hp), read(RoleProp::maxHp));
    // The exchange stores the new power and gives the former, so the digits are made anew only if
    // it has changed.
    if (std::exchange(_shownPower, human.getPower()) != human.getPower())
        GameUtil::numToPic(_power, human.getPower(), NumCol::QICHOU, -6);
}

void AttributeView::openHelp(const Group& group) {
    // A window that is still open goes first, so _help never loses hold of one.
    closeHelp();
    _help = new HelpInfoPage(this);
    _help->load(HelpInfoPageData{.infoList = {L(group.help)},
                                 .closeFunc = {this, &AttributeView::closeHelp},
                                 .title = group.title,
                                 .opacity = 100});
    _help->setLocalZOrder(100);
    _help->showPage();
}

void AttributeView::closeHelp() {
    // _help is emptied before the window is disposed of, so a second call on the way finds nothing
    // to do. The local Ref holds the window until dispose has returned.
    if (Ref<HelpInfoPage> help = std::exchange(_help, {})) help->dispose();
}

} // namespace zk
