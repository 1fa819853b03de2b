/*
 * Draws the city battle panel in one of two views, and a separate row of skill buttons with
 * cooldowns. Loading the panel only stores the data and lays the ground; showNormalPage or
 * showKingPage then builds the nodes of its view, and the matching update method changes them. The
 * updates use these nodes mostly unchecked, so an update must follow the show method of the same
 * view. The local variant runs through the same code and differs where isLocal() is asked. The
 * skill page works by itself, from taps and the cooldown event.
 */
#include "module/modules/MainModule/InfoPage/ServerBattleInfoPage.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/world/SkillManager.h"
#include "state/world/WorldProcessManager.h"
#include "tables/Skill.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace zk {

using namespace FightLook;

namespace {

constexpr Size Bar{126, 16};
constexpr float RankY = -98, RankStep = 24;

// The tray takes the full 126 by 16, while the bar is 122 by 12 and begins 2 further right, which
// leaves a rim of 2 on all sides. Both are anchored at the left, so the given point is the tray's
// left edge.
ProgressBar* addBar(Node* to, std::string_view picture, std::string_view tray, Point at) {
    to->add<Sprite9>(tray, Bar)->anchor(0, .5f)->pos(at);
    auto* bar = to->add<ProgressBar>(picture, Size{Bar.width - 4, Bar.height - 4});
    return bar->anchor(0, .5f)->pos(at.x + 2, at.y);
}

// Puts an empty value 2 behind the end of a caption. This relies on the caption being anchored at
// its left, so that x plus width is its right edge. The width is read once: a caption that changes
// later doesn't move its value.
Label* addValue(Node* to, Label* after, Color color) {
    return word(to, "", {after->x() + after->width() + 2, after->y()}, 16, color)->anchor(0, .5f);
}

} // namespace

// The copy outlives the load data, because the show methods read texts and callbacks from it
// afterwards.
void ServerBattleInfoPage::doLoad(const Data& loadData) {
    _data = loadData.as<CityBattleData>();
    addGround(isLocal() ? 250 : _data.height);
}

// Picks the table entry by the kind of battle: "qufu" becomes "serverbattle_qufu" here and
// "localbattle_qufu" in the local page. A key used by both pages needs both entries.
std::string ServerBattleInfoPage::text(std::string_view key) const {
    return L((isLocal() ? "localbattle_" : "serverbattle_") + std::string(key));
}

Button* ServerBattleInfoPage::addButton(const ButtonImages& images, std::string_view label, float x, float y,
                                        TapFunc onTap) {
    return _root->add<Button>(images, label, 18)->size(110, 36)->pos(x, y)->onTap(std::move(onTap));
}

// ---- an outer city

void ServerBattleInfoPage::showNormalPage() {
    addTotem();
    addRanks();
    constexpr float Y = -212;
    if (isLocal()) {
        addButton(UIUtil::BLUE, text("xianmengpaihang"), Width / 2 - 60, Y, _data.showRankFunc);
        addButton(UIUtil::YELLOW, text("xianmengjiacheng"), Width / 2 + 60, Y, _data.gangAddonFunc);
    } else addButton(UIUtil::BLUE, text("qufupaihang"), Width / 2, Y, _data.showRankFunc);
    // Both names are taken out of the copy so that the first update skips its owner branch. The
    // holder is then written below in full, not cut to a width of 90, and the button beside it
    // isn't touched until an update brings a name.
    CityBattleData start = _data;
    start.serverName.reset(), start.gangName.reset();
    updateNormalPage(start);
    _owner->text(_data.serverName.value_or(_data.gangName.value_or("")));
}

void ServerBattleInfoPage::addTotem() {
    constexpr float Y = -24, OwnerY = -58;
    _root->add<Sprite>(isLocal() ? "word/gongchengzhan_zi_tuteng.png" : "word/jingcaihuodong_zi_tuteng.png")
        ->pos(30, Y);
    _hp = isLocal() ? addBar(_root.get(), "image/zhujiemian_jindutiao.png", "image/zhujiemian_jindutiaodi.png", {56, Y})
                    : addBar(_root.get(), "#common2plist/xianmengzhengba_bosstiao.png",
                             "#common2plist/xianmengzhengba_hongtiaodi.png", {56, Y});
    // The text is centred on the bar: 56 + 126 / 2 = 119.
    _hpText = word(_root.get(), "", {56 + Bar.width / 2, Y});
    _root->add<Button>(UIUtil::BLUE, L("needday_qianwang"), 18)
        ->size(64, 32)
        ->pos(Width - 38, Y)
        ->onTap(_data.findFunc);

    auto* held = word(_root.get(), text("zhanlingfu"), {Side, OwnerY}, 16, Palette::COLOR_Q_9)->anchor(0, .5f);
    _owner = addValue(_root.get(), held, {});
    _enter = _root->add<Button>(UIUtil::YELLOW, text("qianwangwangcheng"), 16)->size(92, 32)->pos(Width - 52, OwnerY);
    _enter->onTap(_data.enterFirstCity);
}

void ServerBattleInfoPage::addRanks() {
    const std::string heads[] = {L("GangListModule_paiming"), text("qufu"), L("copy_new_shanghai")};
    constexpr float Columns[] = {30, 128, 222};
    for (int i = 0; i < 3; ++i) word(_root.get(), heads[i], {Columns[i], RankY + 4}, 16, Palette::COLOR_Q_9);
    // The rows get a node of their own, since fillRanks empties it on each call and the column
    // heads must survive that.
    _ranks = _root->add<Node>();
}

// Rebuilds the table from nothing and takes at most three entries, in the order given. With RankY
// at -98 and a step of 24 they lie at -122, -146 and -170. An empty list leaves only the heads.
void ServerBattleInfoPage::fillRanks(const std::vector<CityBattleData::Rank>& ranks) {
    _ranks->removeChildren();
    for (std::size_t i = 0; i < std::min<std::size_t>(3, ranks.size()); ++i) {
        float y = RankY - RankStep * float(i + 1);
        Color color = rankColor(int(i) + 1);
        word(_ranks, ranks[i].rank, {30, y}, 16, color);
        if (ranks[i].isSelf)
            _ranks->add<Sprite>("word/kuafugongchengzhan_benfu.png")->name("own")->scale(.7f)->pos(60, y);
        word(_ranks, GameUtil::getStringByWidth(ranks[i].server, 104, 16), {128, y}, 16, color);
        word(_ranks, ranks[i].hurt, {222, y}, 16, color);
    }
}

void ServerBattleInfoPage::updateNormalPage(const CityBattleData& data) {
    if (data.rankList) fillRanks(*data.rankList);
    if (data.hpRate) {
        // The rate is a fraction while the bar takes percent: 0.25 becomes 25.
        _hp->percent(float(*data.hpRate * 100));
        _hpText->text(percent(*data.hpRate * 100));
    }
    // The name decides whether the holder is updated at all; the id only decides about the button.
    // An id sent without its name therefore changes nothing.
    if (const auto& owner = isLocal() ? data.gangName : data.serverName) {
        _owner->text(GameUtil::getStringByWidth(*owner, 90, 16));
        // The guild's id is text, and atoll turns both "0" and an empty string into 0, which hides
        // the button as it does for a server id of 0.
        _enter->visible(isLocal() ? std::atoll(data.gangId.c_str()) > 0 : data.serverId > 0);
    }
}

// ---- the royal city

void ServerBattleInfoPage::showKingPage() {
    _headline = _root->add<RichText>("", 18)->anchor(.5f, .5f)->pos(Width / 2, -22);
    if (!isLocal()) _headline->outline({65, 65, 65, 255});
    _todo = word(_root.get(), "", {Width / 2, -50}, 16, Palette::COLOR_NEW_14);
    auto line = [this](std::string_view words, float y) {
        return word(_root.get(), words, {Side, y}, 16)->anchor(0, .5f);
    };
    // The lines run down from here in steps of 26. Between guilds there is one more: tamer -78,
    // guild -104, shield caption -130, bar -154. Between servers the caption is at -104 and the
    // bar at -128, which is why the buttons below have two heights.
    float y = -78;
    _tamer = addValue(_root.get(), line(text("xunshouwanjia"), y), Palette::COLOR_NEW_4);
    // Between servers this label is never made, so _gang stays null and updateKingPage has to
    // check it.
    if (isLocal()) _gang = addValue(_root.get(), line(text("suosuxianmeng"), y -= 26), Palette::COLOR_NEW_3);
    line(text("xunshouwanjiahudunzhi"), y -= 26);
    addShield(y - 24);
    y = isLocal() ? -218 : -188;
    addButton(UIUtil::BLUE, text(isLocal() ? "xianmengpaihang" : "qufupaihang"), Width / 2 - 60, y, _data.showRankFunc);
    _find = addButton(UIUtil::YELLOW, _data.btnText.value_or(" "), Width / 2 + 60, y, _data.findFunc);
    updateKingPage(_data);
}

// Bar and number share one node so that they can be hidden together; the caption above them is
// outside it and stays.
void ServerBattleInfoPage::addShield(float y) {
    _shield = _root->add<Node>();
    Point at{(Width - Bar.width) / 2, y};
    _shieldBar = addBar(_shield, "#main2plist/zhujiemian_dunxuetiao.png", "#main2plist/zhujiemian_xiaoguaidi.png", at);
    _shieldText = word(_shield, "", {Width / 2, y});
}

void ServerBattleInfoPage::updateKingPage(const CityBattleData& data) {
    if (data.txtMap) _headline->set(*data.txtMap);
    if (data.txt) _todo->text(*data.txt);
    if (data.name) _tamer->text(*data.name);
    if (data.gangName && _gang) _gang->text(data.gangName->empty() ? L("rank_no_name_text") : *data.gangName);
    if (data.btnText) _find->text(*data.btnText);
    // Unlike the texts above, the shield is set on every call: a missing value counts as 0 and
    // hides the bar, so partial updates must carry it along. The lower bound of 1 keeps the
    // division from a maximum of 0. With 4 of 10 the bar stands at 40 and the text is "4/10".
    int left = data.curShieldNum.value_or(0), most = std::max(1, data.maxShieldNum);
    _shield->visible(left > 0);
    _shieldBar->percent(100 * float(left) / float(most));
    _shieldText->text(std::to_string(left) + "/" + std::to_string(most));
}

// ---- the divine beast

namespace {
constexpr int BeastSkills[] = {202, 203, 204};
constexpr double Lag = .15; // of the server's word that a skill is ready
} // namespace

void ServerBattleSkillPage::registerAll(bool isRegister) {
    addEvent(EventName::SKILL_PAGE_START_CD, &ServerBattleSkillPage::onCoolDown, isRegister);
}

void ServerBattleSkillPage::doLoad(const Data&) {
    float x = -100;
    // The buttons are 100 apart, at -100, 0 and 100. A skill without a table entry still gets its
    // button, with no icon and an empty name.
    for (int id : BeastSkills) {
        const SkillConfig* cfg = the<SkillManager>().getSkillCfg(id);
        auto* button = _root->add<Button>("#main2plist/cm_but_jinengb_normal.png")->pos(x, 0);
        x += 100;
        _skills[id].button = button;
        Point middle{button->width() / 2, button->height() / 2};
        if (cfg) button->add<Sprite>(cfg->icon)->pos(middle);
        button->add<Sprite>("#main2plist/zhujiemian_jinengzhezhao.png")->pos(middle);
        Point below{middle.x, middle.y - 26};
        button->add<Sprite>("#main2plist/zhujiemian_jinengmingzidi.png")->pos(below);
        button->add<Label>(cfg ? cfg->name : "", 16, Color{255, 236, 129, 255})
            ->outline({113, 37, 10, 255})
            ->anchor(.5f, .5f)
            ->pos(below);
        button->onTap({this, [id] { the<WorldProcessManager>().getObjSkillProcessor().attack(id, 1); }});
    }
}

// Drops the button pointers and the held cooldowns. With the map empty, a late cooldown event or
// end of a sweep finds no entry and does nothing.
void ServerBattleSkillPage::onUnload() { _skills.clear(); }

void ServerBattleSkillPage::onCoolDown(const SkillIdEvent& event) {
    auto skill = _skills.find(event.id);
    const SkillConfig* cfg = the<SkillManager>().getSkillCfg(event.id);
    if (skill == _skills.end() || !cfg) return;
    // A skill that starts again while its sweep still runs gets a new one, so the old one has to
    // go first or two would lie on the button.
    if (skill->second.cooldown) skill->second.cooldown->remove();
    Button* button = skill->second.button;
    // The lag is added before rounding up, so a cooldown of 10000 ms gives ceil(10.15) = 11
    // seconds and one of 9500 ms gives ceil(9.65) = 10.
    int seconds = int(std::ceil(cfg->cooldownTime / 1000. + Lag));
    // The callback takes the id and looks the skill up again, because a reference into the map
    // would dangle once onUnload has cleared it.
    auto* sweep = NodeUtil::newSectorCDEffect(
        button, {.cdTime = float(seconds), .abduce = 50, .done = {this, [this, id = event.id] {
                                                                      if (auto found = _skills.find(id);
                                                                          found != _skills.end())
                                                                          found->second.cooldown = nullptr;
                                                                  }}});
    skill->second.cooldown = sweep;
    sweep->scale(.78f)->pos(button->width() / 2, button->height() / 2);
    auto* number = sweep->add<Node>()->anchor(.5f, .5f)->pos(sweep->width() / 2, sweep->height() / 2 - 15);
    // Keeps the moment of readiness rather than a counter, so ticks that come late don't add up to
    // an error. Above 100 it shows whole minutes: 125 gives "2f", while 100 is still "100". The
    // bound of 0 stops a late tick from showing a negative number.
    auto showLeft = [number, ready = the<Clock>().running() + seconds] {
        auto left = std::max(0l, std::lround(ready - the<Clock>().running()));
        std::string text = left > 100 ? std::to_string(left / 60) + "f" : std::to_string(left);
        GameUtil::numToPic(number, text, NumCol::Battle_WHITE);
    };
    // Fills the number at once, as the repeated call waits a second before its first turn.
    showLeft();
    number->run(sequence({delay(1), call({number, showLeft})})->forever());
}

ZK_PAGE(ServerBattleInfoPage)
ZK_PAGE(LocalBattleInfoPage)
ZK_PAGE(ServerBattleSkillPage)

} // namespace zk
