/*
 * Draws what a player sees around the peak battle: the score, the report, the boss, the small map,
 * and the tabs that switch between report and boss. A panel's create() builds its nodes and keeps
 * pointers to those that change; the setters write through these pointers, so a panel must be set
 * up before it is filled. The outer panel registers the others by name, and changePanel uses these
 * names to remove one and build the other. A panel rebuilt this way starts empty, and its callback
 * is the moment to fill it.
 */
#include "module/modules/CopyModule/PeakBattleModule/PeakBattleInfoPanel.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr Color Own{100, 231, 255, 255}, Rival{255, 117, 117, 255}, Edge{20, 30, 38, 255};
constexpr std::string_view Ground = "#main2plist/zhujiemian_renwubiaotidi.png";
constexpr float Width = 260, TabsHeight = 46;

// The text starts at the point and is centred on its height; a caller that wants another alignment
// changes the anchor afterwards, as the score does.
Label* word(Node* to, std::string_view text, Point at, Color color = Palette::COLOR_NEW_12) {
    auto* label = to->add<Label>(text, 16.f, color)->outline(Edge);
    label->anchor(0, .5f)->pos(at);
    return label;
}
// Hangs from the panel's origin by its upper left corner, which is why whatever lies on it has a
// negative y.
Sprite9* addGround(Node* to, float height) {
    auto* ground = to->add<Sprite9>(Ground, Size{Width, height});
    ground->anchor(0, 1)->onTouch([](const TouchEvent&) { return true; });
    return ground;
}

} // namespace

// ---- the score

void KillInfoPanel::create() {
    add<Sprite9>(Ground, Size{420, 34});
    add<Sprite>("image/dianfengduijue_jisha.png");
    for (float x : {-190.f, 190.f}) add<Sprite>("image/dianfengduijue_jifen.png")->pos(x, 0);
    // In the order of the enum that indexes _counts. Anchor 0 lets a number grow to the right and
    // 1 to the left, so a longer one grows away from its icon: at -170 away from the icon at -190,
    // at -24 away from the one in the middle.
    constexpr struct {
        float x, anchor;
        Color color;
    } Places[] = {{-170, 0, Own}, {-24, 1, Own}, {24, 0, Own}, {170, 1, Rival}};
    for (std::size_t i = 0; i < Counts; ++i) {
        _counts[i] = word(this, "0", {Places[i].x, 0}, Places[i].color);
        _counts[i]->anchor(Places[i].anchor, .5f);
    }
}

KillInfoPanel* KillInfoPanel::set(int which, std::int64_t count) {
    _counts[std::size_t(which)]->text(GameUtil::getNumShow(double(count)));
    return this;
}

// ---- the report

void ReportInfoPanel::create() {
    constexpr float Head = 32, Title = 20, RowHeight = 36;
    constexpr std::string_view Icons[] = {"image/dianfengduijue_jisha.png", "image/dianfengduijue_siwang.png",
                                          "image/dianfengduijue_zhugong.png", "image/dianfengduijue_jifen.png"};
    // A head, two titles, six rows and a margin: 32 + 40 + 216 + 6 = 294. More rows in _lines need
    // more height here.
    addGround(this, Head + 2 * Title + 6 * RowHeight + 6);
    // The place in Icons is also the index that set() takes, so both must keep the same order.
    for (std::size_t i = 0; i < 4; ++i) {
        float x = 20 + 60 * float(i);
        add<Sprite>(Icons[i])->pos(x, -Head / 2);
        _counts[i] = word(this, "0", {x + 16, -Head / 2});
    }
    // The upper edge of whatever comes next. The first side's rows take -52 to -160, the second's
    // -180 to -288.
    float y = -Head;
    for (std::size_t side = 0; side < 2; ++side) {
        Color color = side ? Rival : Own;
        word(this, L(side ? "peakbattle_difang" : "peakbattle_jifang"), {8, y - Title / 2}, color);
        y -= Title;
        for (Line& line : _lines[side]) {
            line.icon = add<Sprite>("image/dianfengduijue_jianxian.png");
            line.icon->size(28, 28)->pos(24, y - RowHeight / 2)->visible(false);
            line.name = word(this, "", {44, y - 9}, color);
            line.info = add<RichText>("", 16.f, Palette::COLOR_NEW_12);
            line.info->outline(Edge)->anchor(0, .5f)->pos(44, y - 26);
            y -= RowHeight;
        }
    }
}

ReportInfoPanel* ReportInfoPanel::set(int which, std::int64_t count) {
    _counts[std::size_t(which)]->text(GameUtil::getNumShow(double(count)));
    return this;
}

ReportInfoPanel* ReportInfoPanel::setRow(int side, int index, const Row& row) {
    // The index comes from outside and is checked; the side is 0 or 1 from the two public setters.
    if (index < 1 || index > 3) return this;
    Line& line = _lines[std::size_t(side)][std::size_t(index) - 1];
    // A name starts at 44 and may take 180, so it ends by 224, short of the chest centred at 240.
    if (row.name) line.name->text(GameUtil::getStringByWidth(*row.name, 180, 16));
    if (row.info) line.info->set(*row.info, 16);
    // The icon stays hidden until a first picture comes, and the size is set again so that a new
    // picture keeps to 28 by 28.
    if (row.careerIcon) line.icon->visible(true)->picture(*row.careerIcon), line.icon->size(28, 28);
    // One sprite serves all six rows: it is made for the first carrier and then moved to the row
    // of the latest.
    if (row.chest.value_or(false)) {
        if (!_chest) _chest = add<Sprite>("image/dianfengduijue_baoxiang.png");
        _chest->pos(Width - 20, line.icon->y());
    }
    return this;
}

// ---- the boss

void BossInfoPanel::create() {
    constexpr Size Bar{180, 16};
    addGround(this, 236);
    _refresh = add<RichText>("", 16.f, Palette::COLOR_Q_9);
    _refresh->outline(Edge)->anchor(0, .5f)->pos(12, -18);
    _name = word(this, "", {12, -46});
    add<Sprite9>("image/zhujiemian_jindutiaodi.png", Bar)->anchor(0, .5f)->pos(12, -72);
    // Four smaller than its ground both ways and two further right, which leaves a rim of two all
    // round.
    _life = add<ProgressBar>("#common2plist/shijieboss_xuetiao.png", Size{Bar.width - 4, Bar.height - 4});
    _life->anchor(0, .5f)->pos(14, -72);
    _percent = add<Label>("", 16.f)->outline(Edge);
    _percent->pos(12 + Bar.width / 2, -72);
    auto button = [this](const ButtonImages& look, std::string_view text, Size size, Point at, std::string_view call) {
        add<Button>(look, L(text), 18)->size(size)->pos(at)->onTap({this, [run = callback(call)] { run(); }});
    };
    button(UIUtil::YELLOW, "fuli_qiangwang", {56, 34}, {226, -60}, "FindWay");
    word(this, L("peakbattle_jipingjiangli"), {12, -102}, Palette::COLOR_Q_9);
    _rewards = add<Node>()->pos(12, -184);
    button(UIUtil::BLUE, "peakbattle_chakanbossshuoming", {130, 36}, {Width / 2, -212}, "BossHelp");
}

BossInfoPanel* BossInfoPanel::setRefreshTime(std::string_view text) { return _refresh->set(text, 16), this; }
BossInfoPanel* BossInfoPanel::setBossName(std::string_view name) { return _name->text(name), this; }
BossInfoPanel* BossInfoPanel::setHpRate(double rate) {
    return _life->percent(float(std::clamp(rate, 0., 1.) * 100)), this;
}
BossInfoPanel* BossInfoPanel::setHpRateLb(double rate) {
    // Keeps a tiny floating point excess from adding a percent: 0.07 * 100 comes out just above 7
    // and would be raised to 8. A rate of 0.001 still gives 1%, and 0 gives 0%.
    constexpr double Rounding = 1e-9;
    _percent->text(std::to_string(int(std::ceil(std::clamp(rate, 0., 1.) * 100 - Rounding))) + "%");
    return this;
}
BossInfoPanel* BossInfoPanel::setRewardItems(const std::vector<Reward>& items) {
    GameUtil::updateItemList(_rewards, _cells, items, .75f);
    return this;
}

// ---- the map

void MapInfoPanel::create() {
    add<Sprite9>("image/dianfengduijue_xiaoditu.png", Area)->anchor(0, 0)->onTouch([](const TouchEvent&) {
        return true;
    });
}

MapInfoPanel* MapInfoPanel::mark(std::string_view name, std::string_view picture, Point at) {
    // The first call for a name makes the marker; later ones just move it, so their picture is not
    // used.
    Node* marker = getNd(name);
    if (!marker) addNd(name, marker = add<Sprite>(picture));
    // Whoever is outside the map stays visible at its edge: an x of 230 is drawn at 200.
    marker->pos(std::clamp(at.x, 0.f, Area.width), std::clamp(at.y, 0.f, Area.height));
    return this;
}

MapInfoPanel* MapInfoPanel::setTowerGray(std::string_view name, bool isGray) {
    constexpr std::pair<std::string_view, Point> Towers[] = {
        {"Tower1", {36, 51}},   {"Tower2", {61, 29}},  {"Tower3", {50, 87}},   {"Tower4", {106, 38}},
        {"Tower5", {102, 113}}, {"Tower6", {161, 67}}, {"Tower7", {135, 117}}, {"Tower8", {176, 91}}};
    auto tower = std::ranges::find(Towers, name, &std::pair<std::string_view, Point>::first);
    if (tower == std::end(Towers)) return this;
    // Graying a tower twice is harmless, since mark() finds the marker by its name and puts it in
    // the same place.
    if (isGray) return mark(name, "image/dianfengduijue_huita.png", tower->second);
    delNd(name, true);
    return this;
}

// ---- all of them

void PeakBattleInfoPanel::create() {
    auto* tabs =
        NodeUtil::newDoubleBtn(this, "word/dianfengduijue_zi_chakanzhanjia.png",
                               "word/dianfengduijue_zi_bossxinxia.png", {this, &PeakBattleInfoPanel::changePanel});
    Rect box = tabs->contentBox();
    // Shrinks tabs that are too wide but does not enlarge narrow ones; the inner max avoids a
    // division by zero for an empty box.
    float scale = std::min(1.f, Width / std::max(1.f, box.width));
    tabs->scale(scale);
    // Brings the upper left corner of the scaled box to the origin. With x = -150 and a width of
    // 300 the scale is 260 / 300, and the shift to the right is 130.
    tabs->pos(-box.x * scale, -(box.y + box.height) * scale);
}

template <class Panel> void PeakBattleInfoPanel::addPanel(std::string_view name, Node* container, float x, float y) {
    Ref<Panel> panel = new Panel;
    panel->init(container);
    panel->pos(x, y);
    // The name is registered here even if the panel hangs in another container, so getNd on this
    // object finds it.
    addNd(name, panel.get());
}
PeakBattleInfoPanel* PeakBattleInfoPanel::addKillInfoPanel(Node* container, float x, float y) {
    return addPanel<KillInfoPanel>("KillInfoPanel", container, x, y), this;
}
PeakBattleInfoPanel* PeakBattleInfoPanel::addMapInfoPanel(Node* container, float x, float y) {
    return addPanel<MapInfoPanel>("MapInfoPanel", container, x, y), this;
}
PeakBattleInfoPanel* PeakBattleInfoPanel::addReportInfoPanel() {
    return addPanel<ReportInfoPanel>("ReportInfoPanel", this, 0, -TabsHeight), this;
}
PeakBattleInfoPanel* PeakBattleInfoPanel::addBossInfoPanel() {
    return addPanel<BossInfoPanel>("BossInfoPanel", this, 0, -TabsHeight), this;
}

void PeakBattleInfoPanel::changePanel(int index) {
    bool isReport = index == 1;
    std::string_view name = isReport ? "ReportInfoPanel" : "BossInfoPanel";
    // Report and boss take the same place below the tabs, so the other one goes first.
    delInfoPanel(isReport ? "BossInfoPanel" : "ReportInfoPanel");
    if (!getNd(name)) isReport ? addReportInfoPanel() : addBossInfoPanel();
    // Runs on a repeated tap too, when the panel is kept, and after the panel exists, so the
    // callback can already look it up.
    getCallback(name)({});
}

} // namespace zk
