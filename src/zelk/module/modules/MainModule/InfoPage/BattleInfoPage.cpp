/*
 * Draws score pages that switch between views of the data last handed in. New data and a tap on a
 * tab both end in draw, which picks the view and its fill method. That method asks begin whether
 * to build the nodes, then writes the current values into them. The label and button pointers are
 * good only for the view that is built, so each fill method has to call begin before it uses them.
 * doLoad must come before the first draw with data, since addTabs creates _content.
 */
#include "module/modules/MainModule/InfoPage/BattleInfoPage.h"

#include "base/Format.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

using namespace FightLook;

// ---- both kinds

void ScorePage::addTabs(std::string_view first, TapFunc onFirst, std::string_view second) {
    constexpr Size Tab{116, 38};
    addGround(250);
    // With centres 124 apart and a width of 116, the tabs leave a gap of 8.
    _first = _root->add<Button>(UIUtil::BLUE, first, 18)->size(Tab)->pos(Width / 2 - 62, -26);
    _first->onTap(std::move(onFirst));
    _root->add<Button>(UIUtil::BLUE, second, 18)->size(Tab)->pos(Width / 2 + 62, -26)->onTap({this, [this] {
                                                                                                  if (_view != Personal)
                                                                                                      redraw(Personal);
                                                                                              }});
    _content = _root->add<Node>()->pos(0, -50);
}

// True tells the caller to build the view on an emptied _content; false means either that its
// nodes still stand or that there is no data.
bool ScorePage::begin(int view, bool hasData) {
    if (hasData && view == _drawn) return false;
    _content->removeChildren();
    // The cells belong to the prize node that has just gone; kept here, they would be taken for
    // cells of the new one.
    _cells.clear();
    // Without data nothing counts as drawn, so the same view is built afresh when its data comes.
    _drawn = hasData ? view : None;
    return hasData;
}

void ScorePage::fillOwn(const OwnScore& own) {
    if (begin(Personal, true)) {
        auto text = [this](std::string_view words, float x, float y, Color color = {}) {
            auto* label = word(_content, words, {x, y}, 18, color);
            label->anchor(0, .5f);
            return label;
        };
        auto* mine = text(L("siegecopy_wodejifen") + ":", Side, -18);
        _score = text("", Side + mine->width() + 4, -18, Palette::COLOR_NEW_4);
        auto* reach = text(L("needday_dadao"), Side, -50);
        _next = text("", Side + reach->width() + 2, -50, Palette::COLOR_NEW_4);
        _nextWord = text(L("siegecopy_jifenjiangli"), 0, -50);
        _prize = _content->add<Node>()->pos(Side, -150);
    }
    _score->text(std::to_string(own.score));
    _next->text(std::to_string(own.nextScore));
    // The word follows the number, whose width changes with its digits, so it is placed anew on
    // each update.
    _nextWord->x(_next->x() + _next->width() + 2);
    // Four or more prizes get .7 in place of .9.
    GameUtil::updateItemList(_prize, _cells, own.itemList, own.itemList.size() > 3 ? .7f : .9f);
}

// ---- the battlefield

namespace {
constexpr std::string_view CampWords[] = {"word/huodongdating_ren.png", "word/huodongdating_xian.png",
                                          "word/huodongdating_mo.png"};
constexpr Color CampColors[] = {Palette::COLOR_NEW_14, {255, 40, 217, 255}, {42, 240, 84, 255}};
} // namespace

void BattleInfoPage::doLoad(const Data&) {
    addTabs(L("copy_new_sanguomingjiang"), {this, &BattleInfoPage::onSwitch}, L("copy_new_gerenjifen"));
}

void BattleInfoPage::draw() {
    if (!_data) return;
    if (_view == None) _view = Personal;
    // If the part for the chosen view is absent, the page is emptied but _view stays, and the next
    // data with that part brings it back.
    if (_view == Personal && _data->geren) fillOwn(*_data->geren);
    else if (_view == Leaders && _data->mingjiang) fillLeaders();
    else if (_view == Camps && _data->zhenying) fillCamps();
    else begin(None, false);
}

// Its label tells where it leads.
void BattleInfoPage::onSwitch() {
    if (_view == None) return;
    // _lastWide starts as Camps, so the first tap leads to Leaders, as the first label says. The
    // views alternate even with Personal in between: Leaders, Personal, then Camps.
    _lastWide = _lastWide == Leaders ? Camps : Leaders;
    _first->text(L(_lastWide == Leaders ? "copy_new_zhenyingjifen" : "copy_new_sanguomingjiang"));
    redraw(_lastWide);
}

Label* BattleInfoPage::addCamp(int camp, float y, float x) {
    _content->add<Sprite>(CampWords[camp])->pos(32, y);
    return word(_content, "", {x, y}, 18, CampColors[camp]);
}

void BattleInfoPage::fillLeaders() {
    if (begin(Leaders, true)) {
        word(_content, L("siegecopy_jishadijiang"), {Width / 2, -16}, 18, Palette::COLOR_Q_9);
        for (int i = 0; i < 3; ++i) {
            float y = -54 - 48 * float(i);
            _rows[std::size_t(i)] = addCamp(i, y, 110);
            _chase[std::size_t(i)] = _content->add<Button>(UIUtil::YELLOW, L("arenacopy_zhuisha"), 18);
            // The handler reads the player from the button's name at the moment of the tap, so an
            // update only has to rename the button.
            _chase[std::size_t(i)]->size(80, 38)->pos(Width - 50, y)->onTap({this, [this](Button* target) {
                                                                                 if (_data->chaseFunc)
                                                                                     _data->chaseFunc(target->name());
                                                                             }});
        }
    }
    for (std::size_t i = 0; i < 3; ++i) {
        const auto& leader = (*_data->mingjiang)[i];
        // Skips text and button together, so that a row never pairs one player's name with
        // another's id.
        if (!leader || leader->name.empty()) continue;
        std::string name = GameUtil::getServerAndName(leader->playerId, leader->name);
        _rows[i]->text(GameUtil::getStringByWidth(name, 110, 18));
        _chase[i]->name(leader->playerId);
    }
}

void BattleInfoPage::fillCamps() {
    if (begin(Camps, true))
        for (int i = 0; i < 3; ++i) _rows[std::size_t(i)] = addCamp(i, -34 - 48 * float(i), Width / 2);
    // Tests whether there is a score, not its value, so 0 is written too.
    for (std::size_t i = 0; i < 3; ++i)
        if (auto score = (*_data->zhenying)[i]) _rows[i]->text(std::to_string(*score) + L("common_fen"));
}

// ---- the siege

void SiegeInfoPage::doLoad(const Data&) {
    addTabs(L("copy_new_xianmengpaiming"),
            {this,
             [this] {
                 if (_view != Gangs) redraw(Gangs);
             }},
            L("copy_new_gerenjifen"));
}

void SiegeInfoPage::draw() {
    if (!_data) return;
    if (_view == None) _view = Personal;
    if (_view == Personal && _data->geren) fillOwn(*_data->geren);
    else if (_view == Gangs && _data->xianmeng) fillGangs(*_data->xianmeng);
    else begin(None, false);
}

void SiegeInfoPage::fillGangs(const SiegeInfoData::Gangs& gangs) {
    if (begin(Gangs, true)) {
        _flag = line(_content, "", {Side, -16}, 18);
        line(_content,
             L("siegecopy_gongchengxianmeng") + Palette::COLOR_NEW_4_STR + L("towerdefensecopy_jifen") +
                 Palette::COLOR_NEW_12_STR + L("copy_new_paihangbang") + ":",
             {Side, -46}, 18);
        _rows = _content->add<Node>();
    }
    _flag->set(L("siegecopy_qizhishenyu") + Palette::COLOR_NEW_4_STR + format("%s%%", gangs.hp));
    // Unlike the flag's line, the rows are made anew on each update, so a guild that is no longer
    // listed disappears.
    _rows->removeChildren();
    for (std::size_t i = 0; i < gangs.rankList.size(); ++i) {
        if (!gangs.rankList[i]) continue;
        const SiegeInfoData::Row& row = *gangs.rankList[i];
        // The colour goes by the place in the list, not by rank: the fourth entry is the player's
        // own guild, whatever its rank.
        Color color = i == 3 ? Palette::COLOR_NEW_14 : Palette::COLOR_NEW_3;
        // The height goes by the index as well, from -78 to -168 in steps of 30, so an absent
        // entry leaves its line blank.
        float y = -78 - 30 * float(i);
        word(_rows, std::to_string(row.rank), {28, y}, 18, color);
        word(_rows, GameUtil::getStringByWidth(row.name, 120, 18), {112, y}, 18, color);
        word(_rows, std::to_string(row.score), {214, y}, 18, color);
    }
}

ZK_PAGE(BattleInfoPage)
ZK_PAGE(SiegeInfoPage)

} // namespace zk
