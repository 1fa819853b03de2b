/*
 * Draws the window for one grade of banquets, tidies the theme typed into it, and asks before
 * money is spent. build makes the nodes once and fill then writes a grade into them, so fill needs
 * build to have run. The theme and the two invitation flags live in members that a subclass reads
 * through its accessors, while taps on the times made by addDay reach it as slot numbers. The
 * question and the payment are free functions without state: they pass the answer on through
 * callbacks.
 */
#include "module/common/banquet/BanquetDetails.h"

#include "base/Utf8.h"
#include "core/Lexicon.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/EditBox.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "events/Day.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/banquet/BanquetMain.h"
#include "module/common/window/Window.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {
// The columns are placed by their middles and must not meet: the left one reaches from -390 to
// -18, the right one, 399 wide, from -9.5 to 389.5.
constexpr Size WindowSize{825, 540}, LeftSize{372, 470};
constexpr float LeftX = -204, SideX = 190, Y = -22;
constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png";
} // namespace

// A character of several bytes weighs its bytes and one of a single byte 1.5, so 24 is reached by
// eight characters of three bytes or by sixteen letters. The notice goes by plain bytes instead:
// 20 letters are cut to 16 without a word, 25 bring it up. The filter comes last and sees only
// what is kept.
std::string tidyTheme(std::string_view typed) {
    constexpr std::size_t MostBytes = 24;
    std::string text = Lexicon::delErrorChar(typed);
    if (text.size() > MostBytes) the<TipsWordManager>().showKey("login_role_err_name_long");
    double weight = 0;
    std::size_t end = 0;
    while (end < text.size()) {
        std::size_t length = utf8::length(text, end);
        weight += length > 1 ? double(length) : 1.5;
        // Leaves before end moves on, so the character that would go over is dropped whole and
        // none is split. Seven wide ones and two letters weigh exactly 24 and stay; a third letter
        // makes 25.5 and is left out.
        if (weight > MostBytes) break;
        end += length;
    }
    return Lexicon::filter(std::string_view(text).substr(0, end));
}

// ---- a time

BanquetSlot::BanquetSlot(float fontSize, Callback<void()> onBook, Callback<void()> onWord) {
    constexpr Size Slot{170, 48};
    _ground = add<Sprite9>("#common2plist/cm_but_zhuangbeilanb_normal.png", Slot);
    _time = add<Label>("10:00", fontSize, COLOR_NEW_5)->anchor(0, .5f)->pos(-74, 0);
    _book = add<Button>(UIUtil::GREEN, "约", 18)->size(54, 36)->pos(52, 0)->visible(false);
    _book->onTap({this, [onBook] { onBook(); }});
    _word = add<Sprite>()->pos(46, 0)->visible(false);
    _word->onTap({this, [onWord](Node*) { onWord(); }});
}

// The button and the word share the right end of the slot, so at most one is visible, and canBook
// wins over a word. An empty word keeps the old picture, which is hidden then anyway.
BanquetSlot* BanquetSlot::set(std::string_view time, std::string_view word, std::string_view ground, bool canBook) {
    _time->text(time);
    _ground->picture(ground);
    _book->visible(canBook);
    _word->visible(!canBook && !word.empty());
    if (!word.empty()) _word->picture(word);
    return this;
}

// ---- the window

void BanquetDetails::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    // showDay is virtual, so the event reaches the override of a subclass.
    addEvent(EventName::NEW_DAY, &BanquetDetails::showDay, isRegister);
}

// The order matters at the end: addInvitations puts its nodes into _side, which must exist by
// then. What depends on the grade is left at a placeholder, such as the counts at 0, until fill.
void BanquetDetails::build() {
    auto* window = _root->add<Window>(WindowSize, BanquetTitle, WindowType::SecondLevel);
    window->onClose({this, &BanquetDetails::onClose});
    auto* left = window->add<Node>()->pos(LeftX, Y);
    left->add<Sprite9>(Paper, LeftSize);
    _picture = left->add<Sprite>("image/yanxi2.png")->size(356, 190)->pos(0, 132);
    left->add<ColorLayer>(BanquetVeil, Size{356, 36})->anchor(.5f, .5f)->pos(0, 209);
    _title = left->add<Sprite>()->pos(-118, 209);
    addTheme(left);
    // The number starts 8 after its heading, however wide the picture of that is.
    auto addCount = [left](float x, std::string_view heading) {
        auto* word = left->add<Sprite>(heading)->anchor(0, .5f)->pos(x, -8);
        return left->add<Node>()->anchor(0, .5f)->pos(x + word->width() + 8, -8);
    };
    _tables = addCount(-168, "word/jiuyan_zi_jiuzuonshuliang.png");
    _guests = addCount(14, "word/jiuyan_zi_nakerenshu.png");
    for (Node* count : {_tables, _guests}) GameUtil::numToPic(count, 0, NumCol::PUTONGGONGJI);
    addRewards(left);
    _side = window->add<Node>()->pos(SideX, Y);
    _side->add<Sprite9>(Paper, Side);
    addInvitations();
}

void BanquetDetails::addTheme(Node* left) {
    left->add<Sprite9>("image/jiuyan_yanximingzidi.png", Size{356, 40})->pos(0, 50);
    left->add<Label>("主题：", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(-164, 50);
    _themeText = left->add<RichText>("", 20, COLOR_NEW_5)->anchor(.5f, .5f)->pos(-8, 50);
    _input = left->add<EditBox>(Size{200, 40})->align(Align::Centre);
    _input->anchor(.5f, .5f)->pos(-8, 50);
    // The box lies exactly over the theme text, so the text is hidden while he types. The box is
    // given what he typed last, not the theme shown, which may be the grade's own; at the first
    // time it is therefore empty.
    _input->onBegin({this, [this] {
                         _themeText->visible(false);
                         _input->setText(_lastTheme);
                     }});
    _input->onEnd({this, [this] {
                       std::string typed = _input->text();
                       _themeText->visible(true);
                       _input->setText("");
                       // Compares before tidying, and only a change sets the theme. Whoever opens
                       // the box and leaves it as it was keeps the theme shown, for instance the
                       // one that fill took from the grade.
                       if (typed != _lastTheme) setTheme(_lastTheme = tidyTheme(typed));
                   }});
    left->add<Button>(UIUtil::YELLOW, "修改", 18)->size(70, 34)->pos(138, 50)->onTap({this, [this] {
                                                                                          _input->focus();
                                                                                      }});
}
// The one place that changes _theme, so that what is shown and what theme() returns stay the same.
void BanquetDetails::setTheme(std::string theme) {
    _theme = std::move(theme);
    _themeText->set(_theme);
}

void BanquetDetails::addRewards(Node* left) {
    constexpr float Half = 89; // from the middle to that of either half
    left->add<Sprite9>("image/jiuyan_jianglidi.png", Size{4 * Half, 186})->pos(0, -134);
    // Their order and their numbers of cells are what fill relies on: cell 0 is for booking, 1 and
    // 2 for guests, 3 for the host. The numbers must add up to the size of _cells, since next runs
    // through it unchecked.
    constexpr struct {
        std::string_view heading;
        float x, y, scale;
        int cells;
    } Parts[] = {{"word/jiuyan_zi_bayanjiangli.png", -Half, -64, 1, 1},
                 {"word/jiuyan_zi_kerenshouyi.png", Half, -64, .7f, 2},
                 {"word/jiuyan_zi_zhurenshouyi.png", Half, -152, .7f, 1}};
    ItemCell** next = _cells;
    for (const auto& part : Parts) {
        left->add<Sprite>(part.heading)->pos(part.x, part.y);
        // Centres the cells under their heading: a single one stands at part.x, two stand half a
        // step to either side of it.
        float step = ItemCell::WIDTH * part.scale + 10, first = part.x - step * float(part.cells - 1) / 2;
        for (int i = 0; i < part.cells; ++i) {
            float y = part.y - 16 - ItemCell::WIDTH * part.scale / 2;
            *next = left->add<ItemCell>()->scale(part.scale)->anchor(.5f, .5f);
            (*next++)->pos(first + step * float(i), y);
        }
    }
    left->add<Label>("参与人数决定收益", 16, COLOR_Q_2)->pos(-Half, -190);
}

void BanquetDetails::addInvitations() {
    float top = Side.height / 2;
    _side->add<Sprite>("word/jiuyan_zi_yaoqingjiabing.png")->anchor(0, .5f)->pos(-186, top - 24);
    // Takes the flag by reference, so it must be a member and not a local: the box writes to it
    // long after this has returned. The boxes start selected because both flags start as true;
    // change one and the other has to follow.
    auto addBox = [this, top](float x, std::string_view label, bool& flag) {
        auto* box = _side->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png",
                                         "#common2plist/tongyong_gouxuan.png", label, 18.f);
        box->labelColor(COLOR_NEW_5)->selected(true)->scale(.9f)->anchor(0, .5f)->pos(x, top - 24);
        box->onChange({this, [&flag](bool on, CheckBox*) { flag = on; }});
    };
    addBox(-84, "仙盟兄弟", _guild);
    addBox(56, "真挚好友", _friends);
    _side->add<Sprite>("word/jiuyan_zi_dangqixuanzhe.png")->anchor(0, .5f)->pos(-186, top - 60);
    _date = _side->add<Label>("", 16, COLOR_NEW_5)->anchor(0, .5f)->pos(-84, top - 60);
    // Calls the override of a subclass too, while build is still running. An override can count on
    // _date, but not on nodes that the subclass adds after this build.
    showDay();
}
void BanquetDetails::showDay() {
    _date->text("今日日期：" + GameUtil::timeFormat("%Y年%m月%d日", GameUtil::getTimerS()));
}

// Slots count from 1, odd ones at the left and even ones at the right, in rows 53 apart around the
// middle. Five slots make three rows: 1 and 2 at y 53, 3 and 4 at 0, and 5 alone at -53. They are
// appended to the vector, which is not emptied first. The day is returned for the caller to place;
// _side holds it from then on.
Node* BanquetDetails::addDay(std::string_view label, float height, int slots, float fontSize,
                             std::vector<BanquetSlot*>& to, Callback<void(int)> onBook, Callback<void(int)> onWord) {
    Ref<Node> day = new Node;
    day->add<Sprite9>("image/duanzao_ditu.png", Size{384, height});
    day->add<Label>(label, 18, COLOR_Q_9)->upright()->pos(-174, 0);
    for (int slot = 1; slot <= slots; ++slot) {
        auto* one = day->add<BanquetSlot>(fontSize, Callback<void()>{this, [onBook, slot] { onBook(slot); }},
                                          Callback<void()>{this, [onWord, slot] { onWord(slot); }});
        int rows = (slots + 1) / 2, row = (slot - 1) / 2;
        to.push_back(one->pos((slot - 1) % 2 ? 102.f : -72.f, 53 * (float(rows - 1) / 2 - float(row))));
    }
    _side->addChild(day.get());
    return day.get();
}

// May be called again for another grade. It also sets the theme back to the grade's own. Guests
// are counted for all tables: 10 tables of 8 give 80.
void BanquetDetails::fill(int index, const BoozeGrade& grade) {
    const BanquetLook& look = BanquetLook::of(index);
    _picture->picture(look.picture)->size(356, 190);
    _title->picture(look.title);
    setTheme(grade.desc);
    GameUtil::numToPic(_tables, grade.tableNum, NumCol::PUTONGGONGJI);
    GameUtil::numToPic(_guests, grade.tableNum * grade.containNum, NumCol::PUTONGGONGJI);
    // One prize for each cell, in the order of addRewards. Guests have two cells, so further
    // rewards are not shown, and a missing one passes an empty Prize instead of leaving that of an
    // earlier grade.
    std::vector<Prize> prizes{grade.reserveReward, {}, {}, grade.doneReward};
    for (std::size_t i = 0; i < std::min<std::size_t>(2, grade.partakeReward.size()); ++i)
        prizes[i + 1] = grade.partakeReward[i];
    for (std::size_t i = 0; i < prizes.size(); ++i) _cells[i]->setReward(prizes[i]);
}

// ---- the question

void addBanquetQuestion(Node* to, const BanquetQuestion& question) {
    auto* window = to->add<Window>(Size{356, 312}, "", WindowType::SpecialLevel,
                                   WindowOptions{.showContentBg = true, .offHeight = 78});
    // Closing the window counts as a no. Neither button removes the window here, so that is up to
    // onNo and onYes.
    window->onClose(question.onNo);
    window->add<Label>("提 示", 24, COLOR_NEW_6)->pos(0, 118);
    window->add<RichText>(question.what, 16, COLOR_NEW_5)
        ->wrap(310)
        ->align(Align::Centre)
        ->anchor(.5f, .5f)
        ->pos(0, 50);
    std::string money = question.cost.currency == RoleProp::gold ? "元宝" : "绑元";
    window->add<Label>("需要花费:" + std::to_string(question.cost.amount) + money, 20, COLOR_NEW_5)->pos(0, -16);
    window->add<Label>("注：若没有设置主题将使用默认主题", 16, COLOR_Q_2)->pos(0, -52);
    window->add<Button>(UIUtil::BLUE)
        ->face("word/haoyou_zi_quxiao.png")
        ->size(145, 56)
        ->pos(-84, -114)
        ->onTap({window, [no = question.onNo] { no(); }});
    // Copies the cost and the callback, because question is only a reference and may be gone when
    // he taps. Yes does not book at once: payBanquet comes between.
    window->add<Button>(UIUtil::GREEN)
        ->face("word/fubentongguan_zi_queding.png")
        ->size(145, 56)
        ->pos(84, -114)
        ->onTap({window, [cost = question.cost, yes = question.onYes] { payBanquet(cost, yes); }});
}

// Runs pay only if the check answers YES; with another answer nothing happens. Bound gold is used
// only where the price is in it. The handler is tied to the TipsWordManager because a free
// function has no object of its own to offer.
void payBanquet(const Price& cost, Callback<void()> pay) {
    GameUtil::checkGoldEnough({.needGoldCount = cost.amount,
                               .useBind = cost.currency == RoleProp::bindGold ? 1 : 0,
                               .finishHandler = {&the<TipsWordManager>(), [pay](AlertMode answer) {
                                                     if (answer == AlertMode::YES) pay();
                                                 }}});
}

} // namespace zk
