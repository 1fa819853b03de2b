/*
 * Draws the parts of a boss copy's side panel, each under a name of its own and independent of the
 * others. A show method given nothing drops its part; otherwise part() finds or creates it, the
 * fixed nodes are built only when it is new, and the changing values are set on each call. Taps
 * are passed on to handlers that the owner registers by name, so this node decides nothing about
 * the game. Lists of bosses are kept in BossRows, which draws each row with the same line as the
 * single boss.
 */
#include "module/modules/CopyModule/ui/CopyUINode.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view Ground = "#main2plist/zhujiemian_renwukuang.png";
constexpr Color Edge{20, 30, 38, 255}, HurtEdge{65, 65, 65, 255}, Orange{255, 143, 22};
constexpr float Width = 260, Side = 12, BottomY = -224;
constexpr float RowHeight = 60, HurtHeight = 20;
constexpr int HurtRows = 4;

// A dark ground that keeps taps from the world behind it.
Sprite9* addGround(Node* to, Size size) {
    return to->add<Sprite9>(Ground, size)->anchor(0, 1)->onTouch([](const TouchEvent&) { return true; });
}

// The line of a boss: its name over its life, and the way to it. Its origin is the lower left corner.
class BossLineNode : public NodeOf<BossLineNode> {
public:
    explicit BossLineNode(Callback<void(std::uint32_t)> onGo) : _onGo(std::move(onGo)) {
        constexpr Size Tray{160, 16};
        constexpr float BarY = 17, NameY = 41;
        _name = add<RichText>("", 18.f)->outline(Edge)->anchor(0, .5f)->pos(Side, NameY);
        _life = add<Node>();
        _life->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Tray)->anchor(0, .5f)->pos(Side, BarY);
        // The bar is 4 smaller than its tray and starts 2 further in, which leaves a rim of 2 all
        // round: 156 by 12 inside 160 by 16.
        _bar = _life->add<ProgressBar>("image/zhujiemian_jindutiao.png", Size{Tray.width - 4, Tray.height - 4});
        _bar->anchor(0, .5f)->pos(Side + 2, BarY);
        _text = _life->add<Label>("", 16.f)->outline(Edge)->anchor(.5f, .5f)->pos(Side + Tray.width / 2, BarY);
        _go = add<Button>(UIUtil::YELLOW, L("needday_qianwang"), 18.f)->size(68, 34)->pos(214, 27);
        // The boss is read at the tap, so a line that has been given another boss leads to the one
        // it shows now.
        _go->onTap({this, [this] { _onGo(_boss); }});
    }
    void show(const BossRow& boss) {
        _boss = boss.bossId;
        _name->set(boss.bossName);
        _life->visible(!boss.hpHide);
        // hp is a share of the whole, so .5 fills half of the bar.
        _bar->percent(float(100 * boss.hp));
        _text->text(boss.hpText)->color(boss.hpColor);
        _go->name(std::to_string(boss.bossId));
    }

private:
    Callback<void(std::uint32_t)> _onGo;
    std::uint32_t _boss = 0;
    RichText* _name;
    Node* _life;
    ProgressBar* _bar;
    Label* _text;
    Button* _go;
};

} // namespace

// ---- several bosses

BossRows::BossRows(Size view, Callback<void(std::uint32_t)> onGo) : _onGo(std::move(onGo)) {
    _list = add<ListView>(view, RowHeight)->anchor(0, 1);
    // The list asks for the number of rows and for their content through these two calls, so _rows
    // is the only store. Each change to it has to be followed by a refresh or reload.
    _list->rows({this, [this] { return int(_rows.size()); }}, {this, &BossRows::fillRow});
}

// Adds behind the rows already there; update() instead overwrites from the top.
void BossRows::append(std::vector<BossRow> rows) {
    std::ranges::move(rows, std::back_inserter(_rows));
    _list->refresh();
}

void BossRows::update(const std::vector<BossRow>& rows) {
    // The rows only grow: if 5 are held and 3 come, the first 3 are replaced and the last 2 stay.
    // To shorten the list, clear() has to come first.
    _rows.resize(std::max(_rows.size(), rows.size()));
    std::ranges::copy(rows, _rows.begin());
    _list->refresh();
}

void BossRows::clear() {
    _rows.clear();
    _list->reload();
}

void BossRows::setText(int index, std::string_view text) {
    // Rows count from 1. A text for a row that does not exist is ignored, so a caller's timer may
    // run on after the list was cleared.
    if (index < 1 || index > int(_rows.size())) return;
    _rows[std::size_t(index) - 1].hpText = text;
    _list->refresh();
}

void BossRows::fillRow(ListRow& row) {
    // A line is built once per list row. When the list uses the row again for another boss, it is
    // only refilled.
    if (row.isNew()) row.add<BossLineNode>(_onGo)->name("boss");
    row.child<BossLineNode>("boss")->show(_rows[std::size_t(row.index()) - 1]);
}

// ---- parts

std::pair<BaseUI*, bool> CopyUINode::part(std::string_view name) {
    // The flag tells the caller whether to build the part's fixed nodes. Ignoring it would stack a
    // second set over the first on each update.
    if (auto* made = getNd<BaseUI>(name)) return {made, false};
    auto* fresh = add<BaseUI>();
    addNd(name, fresh);
    return {fresh, true};
}

// What the part held goes with it, list rows included; the next show starts from an empty part.
void CopyUINode::drop(std::string_view name) { delNd(name, true); }

Label* CopyUINode::word(Node* to, std::string_view text, Point at, Color color, float fontSize) {
    return to->add<Label>(text, fontSize, color)->outline(Edge)->anchor(.5f, .5f)->pos(at);
}

Callback<void(std::uint32_t)> CopyUINode::onGo() {
    // The handler is looked up by name at the tap, not when the button is built, so the owner may
    // register it later.
    return {this, [this](std::uint32_t boss) { callHd("FindBossClicked", boss)(); }};
}

CopyUINode* CopyUINode::showBg(float width, float height) {
    // Lies behind the parts even if it is added after them.
    addGround(this, {width, height})->z(-1);
    return this;
}

void CopyUINode::showRuleBtn(bool isShown) {
    // Hiding drops the button, and showing it twice changes nothing, as only a new part gets one.
    if (!isShown) return drop("RuleBtn");
    if (auto [button, isNew] = part("RuleBtn"); isNew)
        button->add<Button>(UIUtil::HELP)
            ->name("rules")
            ->size(32, 32)
            ->pos(24, BottomY)
            ->onTap({this, [this] { callHd("RuleClicked")(); }});
}

// ---- the boss that he stands at

void CopyUINode::showBossInfo(const std::optional<BossRow>& boss) {
    if (!boss) return drop("BossInfo");
    auto [place, isNew] = part("BossInfo");
    // The line's origin is its lower left corner, so y -65 with a height of 60 makes it reach from
    // -5 down to -65.
    if (isNew) place->add<BossLineNode>(onGo())->name("boss")->pos(0, -35 - RowHeight / 2);
    place->child<BossLineNode>("boss")->show(*boss);
}

void CopyUINode::showType53Node(const std::optional<FirstPlace>& first) { showFirst(first, true); }
void CopyUINode::showTypeGuideWorldBossNode(const std::optional<FirstPlace>& first) { showFirst(first, false); }

void CopyUINode::showFirst(const std::optional<FirstPlace>& first, bool tellsView) {
    // Both public variants share this one part. Whether the line about leaving the view is there
    // is settled when the part is built; switching variants needs a drop in between.
    if (!first) return drop("Node53");
    auto [box, isNew] = part("Node53");
    if (isNew) {
        word(box, L("boss_dangqianshanghaidiyi"), {Width / 2, -88}, Palette::COLOR_Q_9, 18);
        auto* name = box->add<RichText>()->outline(Edge)->anchor(.5f, .5f)->pos(Width / 2, -116);
        // Set once for the label. Which player it reports comes from the link of the text that is
        // set below on each call, so it follows a change of first place.
        name->onLink({this, [this](const LinkEvent& link) { callHd("FindFirstClicked", PlayerId(link.target))(); }});
        box->addNd("FirstRt", name);
        word(box, L("boss_paimingjiangli"), {Width / 2, -148}, Palette::COLOR_NEW_12);
        if (tellsView) word(box, L("boss_tuolishiye"), {Width / 2, -174}, Palette::COLOR_NEW_10);
    }
    TextRun name{.text = first->name, .size = 18, .color = Orange, .underline = true};
    name.link = first->playerId;
    box->getNd<RichText>("FirstRt")->set(std::vector{name});
}

void CopyUINode::showHurtInfo(const std::optional<HurtInfo>& hurts) {
    constexpr float Columns[] = {36, 126, 216}, HeadY = -80, FirstY = -102;
    if (!hurts) return drop("HurtNode");
    auto [box, isNew] = part("HurtNode");
    // Headings, the empty list node and the player's own line are fixed; only the rows and his
    // number change later.
    if (isNew) {
        constexpr std::string_view Heads[] = {"new_paihang", "copy_new_mingcheng", "copy_new_shanghai"};
        for (int i = 0; i < 3; ++i) word(box, L(Heads[i]), {Columns[i], HeadY}, Palette::COLOR_Q_9);
        box->addNd("HurtList", box->add<Node>());
        box->add<Sprite9>("image/jizhanboss_di.png", Size{Width - 4, 24})->pos(Width / 2, -188);
        auto* own = word(box, L("copy_new_wodeshanghai"), {Side, -188}, Palette::COLOR_NEW_12)->anchor(0, .5f);
        // Starts 4 behind the heading's measured width, so that a longer translation does not run
        // into the number.
        box->addNd("HurtLb", word(box, "", {Side + own->width() + 4, -188}, Palette::COLOR_NEW_10)->anchor(0, .5f));
    }
    Node* list = box->getNd("HurtList");
    // The rows are made anew each time, so a shorter list leaves no old lines behind.
    list->removeChildren();
    // At most four rows fit above the player's own line at -188: they stand at -102, -122, -142
    // and -162.
    for (int i = 0; i < std::min(HurtRows, int(hurts->hurtList.size())); ++i) {
        const HurtLine& line = hurts->hurtList[std::size_t(i)];
        const std::string texts[] = {line.rank, GameUtil::getStringByWidth(line.name, 120, 16), line.hurt};
        for (int column = 0; column < 3; ++column)
            word(list, texts[column], {Columns[column], FirstY - HurtHeight * float(i)}, line.color)->outline(HurtEdge);
    }
    box->getNd<Label>("HurtLb")->text(hurts->hurtTxt);
}

// ---- all bosses, and the others

void CopyUINode::showBossList(const std::optional<std::vector<BossRow>>& bosses, bool reload) {
    if (!bosses) return drop("BossListNode");
    auto [box, isNew] = part("BossListNode");
    if (isNew) box->addNd("BossList", box->add<BossRows>(Size{Width, 190}, onGo())->pos(0, -8));
    auto* rows = box->getNd<BossRows>("BossList");
    // With reload the old rows go first. Without it a shorter list would leave its predecessor's
    // last rows standing, as update() does not shrink.
    if (reload) rows->clear();
    rows->update(*bosses);
}

void CopyUINode::updateBossItem(int index, std::string_view timeTxt) {
    // A text that comes while the list is not shown is dropped; it does not create the part.
    if (auto* box = getNd<BaseUI>("BossListNode")) box->getNd<BossRows>("BossList")->setText(index, timeTxt);
}

void CopyUINode::showOtherBossBtn(bool isShown) {
    // As with the rules button, hiding removes it and a repeated show leaves the existing one in
    // place.
    if (!isShown) return drop("OtherBossBtn");
    if (auto [place, isNew] = part("OtherBossBtn"); isNew)
        place->add<Button>(UIUtil::YELLOW, L("boss_qitaboss"), 16.f)
            ->size(88, 36)
            ->pos(Width - 48, BottomY)
            ->countsOnce()
            ->onTap({this, [this] { callHd("OtherBossClicked")(); }});
}

void CopyUINode::showOtherInfo(const std::optional<std::vector<BossRow>>& bosses) {
    if (!bosses) return drop("OtherNode");
    auto [box, isNew] = part("OtherNode");
    if (isNew) {
        // Stands to the right of the panel, 4 beyond its width, and in front of the other parts.
        box->z(1)->pos(Width + 4, -100);
        addGround(box, {Width, 150});
        box->addNd("BossList", box->add<BossRows>(Size{Width, 140}, onGo())->pos(0, -5));
    }
    // Each call adds its bosses to those already listed, so a long list can come in portions. To
    // start over, the part has to be dropped by a call without a list.
    box->getNd<BossRows>("BossList")->append(*bosses);
}

void CopyUINode::updateOtherBossItem(int index, std::string_view timeTxt) {
    if (auto* box = getNd<BaseUI>("OtherNode")) box->getNd<BossRows>("BossList")->setText(index, timeTxt);
}

void CopyUINode::showExchangeInfo(std::optional<bool> tips) {
    // Three cases: no value removes the whole part, false shows the arrow alone, and true shows it
    // with the bubble. This line asks whether there is a value, not what it is.
    if (!tips) return drop("ExchangeNode");
    auto [box, isNew] = part("ExchangeNode");
    if (isNew) {
        box->pos(Width / 2, -280);
        box->add<Button>("image/jizhanboss_jiantou1.png")
            ->name("exchange")
            ->grows()
            ->countsOnce()
            ->onTap({this, [this] { callHd("ExchangeClicked")(); }});
    }
    // The bubble comes and goes while the arrow stays. It is built only if it is not there yet, so
    // repeated calls with true add no second one.
    if (!*tips) {
        box->delNd("TipsNode", true);
    } else if (!box->getNd("TipsNode")) {
        auto* bubble = box->add<Sprite9>("image/jizhanboss_di1.png", Size{150, 53})->anchor(0, .5f)->pos(32, 0);
        word(bubble, L("boss_tishi1"), {75, 37}, Palette::COLOR_NEW_12);
        word(bubble, L("boss_tishi2"), {75, 17}, Palette::COLOR_NEW_10);
        box->addNd("TipsNode", bubble);
    }
}

// ---- what the player's own state says

void CopyUINode::showPiLao(std::string_view pilaoTxt) {
    // An empty text means that there is nothing to tell, and the heading goes too.
    if (pilaoTxt.empty()) return drop("PiLaoNode");
    auto [box, isNew] = part("PiLaoNode");
    if (isNew) {
        auto* head = word(box, L("copy_new_pilaodu"), {46, BottomY}, Orange)->anchor(0, .5f);
        // The value begins where the heading ends, and later calls change only this label.
        box->addNd("PiLaoLb",
                   word(box, "", {46 + head->width(), BottomY}, Palette::COLOR_NEW_10)->anchor(0, .5f)->name("tired"));
    }
    box->getNd<Label>("PiLaoLb")->text(pilaoTxt);
}

// The bar slides into its window from the left, a point for each point of anger.
void CopyUINode::showAngryInfo(std::optional<int> angry) {
    constexpr float BarWidth = 105;
    if (!angry) return drop("AngryNode");
    auto [box, isNew] = part("AngryNode");
    if (isNew) {
        box->pos(330, -62);
        box->add<Sprite>("image/jizhanboss_guaiwu")->size(64, 64)->pos(0, 26);
        box->add<Sprite>("word/jizhanboss_shaqizhi.png")->pos(0, -16);
        box->add<Sprite9>("image/jizhanboss_jiantou_jindutiaodi.png", Size{BarWidth + 5, 14})->pos(4, -36);
        // The window cuts off what lies outside its 105 points, so the bar can be moved in whole
        // instead of being resized.
        auto* window = box->add<ClipNode>(Size{BarWidth, 14})->anchor(.5f, .5f)->pos(4, -36);
        auto* bar = window->add<Node>();
        // Its right end lies at the node's origin, so at x 0 the whole bar is to the left of the
        // window and out of sight. The glowing tip is a child of the same node and moves along
        // with it.
        bar->add<Sprite9>("#main2plist/zhujiemian_touxiangxuetiao.png", Size{BarWidth, 10})->anchor(1, .5f)->pos(0, 7);
        bar->add<Sprite>("#main2plist/zhujiemian_guangbiao.png")->size(12, 14)->pos(-4, 7);
        box->addNd("HpBar", bar);
        box->add<Sprite>("image/xunbao_fushidiban1.png")->scale(.5f)->pos(-56, -36);
        box->add<Sprite>("image/shaqi.png")->pos(-56, -36);
        box->addNd("HpNode", box->add<Node>()->name("angry")->anchor(.5f, .5f)->pos(4, -58));
    }
    // 40 moves the bar 42 points in, 100 fills the window. Values beyond that are held at the
    // ends, while the digits below give the number as it came.
    box->getNd("HpBar")->x(BarWidth * std::clamp(float(*angry), 0.f, 100.f) / 100);
    GameUtil::numToPic(box->getNd("HpNode"), *angry, NumCol::ZHANDOULIDI, -3);
}

// No clock runs here: the caller passes the remaining time each time it changes, and nothing at
// all to take the notice away.
void CopyUINode::showAngryTips(std::optional<int> leftTime) {
    if (!leftTime) return drop("AngryTipsNode");
    auto [box, isNew] = part("AngryTipsNode");
    if (isNew) {
        box->pos(270, -142);
        addGround(box, {185, 50});
        word(box, L("boss_nvqizhiman"), {185 / 2.f, -14}, Palette::COLOR_NEW_14);
        auto* head = word(box, L("boss_tuichudaojishi"), {20, -35}, Palette::COLOR_NEW_12)->anchor(0, .5f);
        box->addNd("LeftTimeLb", word(box, "", {22 + head->width(), -35}, Palette::COLOR_NEW_10)->anchor(0, .5f));
    }
    box->getNd<Label>("LeftTimeLb")->text(std::to_string(*leftTime));
}

void CopyUINode::showTips(std::string_view text, float x, float y) {
    if (text.empty()) return drop("TipsLb");
    auto [place, isNew] = part("TipsLb");
    // The place is taken only when the label is built. A later call with another x or y changes
    // just the text, unless an empty text has dropped the part before.
    if (isNew) place->addNd("Text", word(place, "", {x, y}, Orange));
    place->getNd<Label>("Text")->text(text);
}

} // namespace zk
