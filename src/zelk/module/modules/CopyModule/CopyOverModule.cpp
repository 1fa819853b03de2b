/*
 * Shows the result of a copy: a band with a picture above it, blocks of text and rewards stacked
 * inside, and buttons below. resetInfoMap() stores the data, createInfoPage() picks a Layout by
 * the name in them and builds the panel, and releaseInfoPage() stops the timers. A block is a
 * method that draws on a node of its own and returns the height it needs, or 0 for nothing, from
 * which stack() works out the positions. Buttons, countdown and onClose() all end in close(),
 * which runs the callbacks under _isLocked.
 */
#include "module/modules/CopyModule/CopyOverModule.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "module/UIManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/RunesCells.h"
#include "module/manager/AlertManager.h"
#include "module/modules/CopyModule/CopyLine.h"
#include "module/modules/CopyModule/pvpAcross/VersusNode.h"
#include "module/util/Palette.h"
#include "protocol/ObjType.h"
#include "state/copy/CopyManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(CopyOverModule)

namespace {

constexpr std::string_view LockTimer = "copy_over_lock_click", CloseTimer = "copy_over_delay_close";
constexpr std::string_view Band = "image/fubentongguan_di.png", Flourish = "#common2plist/fubentongguan_hentiao.png";

// Above and below the band that holds the blocks.
constexpr float TitleY = 34, StarY = 120, BottomY = -42, MostGap = 18;
constexpr Point SideStar{78, -30};
constexpr float SideStarTurn = 30;

constexpr float LineHeight = 26, LineSize = 20;
constexpr Size MountSize{250, 120};
constexpr float CellGap = 110, CellFrom = 600, RowWidth = 780;              // the reward row
constexpr float PairGap = 90, SecondRow = 80, HalfX = 205, HalfWidth = 380; // the rewards in two rows
constexpr Size TeamsSize{395, 212};                                         // and the teams beside them
constexpr float TeamsTop = 88, TeamRow = 25, NextTeam = 103;
constexpr float PairX = 100, OtherX = 140, TimeX = 200;
constexpr Size LeftButton{120, 50}, RightButton{115, 50}, OtherButton{100, 38};

RichText* addLine(Node* at, std::string_view text, float y = 0, float size = LineSize) {
    return at->add<RichText>(text, size, Palette::COLOR_NEW_11)->pos(0, y);
}

// Returning 0 for an empty text is what makes stack() leave the line out, so the lines around it
// close up.
float line(Node* at, std::string_view text) { return text.empty() ? 0 : (addLine(at, text), LineHeight); }

// The two lines stand 13 above and 13 below the middle, which fills the 52 that are returned.
float lines(Node* at, std::string_view upper, std::string_view lower) {
    addLine(at, upper, LineHeight / 2);
    addLine(at, lower, -LineHeight / 2);
    return 2 * LineHeight;
}

float line(Node* at, const std::vector<LinePart>& parts) {
    if (parts.empty()) return 0;
    // The line is made empty and then filled with runs, as each part brings its own size and
    // colour.
    addLine(at, "", 0, 18)->set(CopyLine::runsOf(parts));
    return LineHeight;
}

// The colour code stands before the value and nothing ends it, so callers add the code of the
// normal colour before the text that follows.
std::string coloured(const char* color, const std::string& value) { return color + value; }
template <class T> std::string green(const T& value) { return coloured(Palette::COLOR_NEW_4_STR, format("%s", value)); }

void addFlourishes(Node* at, float left, float right) {
    // Each flourish reaches 30 inwards past the given edge; the right one is the same picture
    // mirrored.
    at->add<Sprite>(Flourish)->anchor(1, .5f)->pos(left + 30, 0);
    at->add<Sprite>(Flourish)->flip(true)->anchor(0, .5f)->pos(right - 30, 0);
}

struct Won {
    Reward reward;
    std::string_view ribbon{}; // text key
};
// The order here is the order on screen: first-time rewards, team rewards, then the plain ones,
// which carry no ribbon.
std::vector<Won> allRewards(const CopyOverData& data) {
    std::vector<Won> all;
    for (const Reward& reward : data.firstItems) all.push_back({reward, "new_shoutong"});
    for (const Reward& reward : data.teamItems) all.push_back({reward, "new_duiwu"});
    for (const Reward& reward : data.itemList) all.push_back({reward});
    return all;
}

ItemCell* addCell(Node* row, const Won& won) {
    auto* cell = row->add<ItemCell>(won.reward)->setShowQualityEffect(true);
    return won.ribbon.empty() ? cell : cell->showLeftTopTips(L(won.ribbon));
}

Node* addRune(Node* row, ItemId rune) {
    // The rune is set in the middle of a square as wide as an ItemCell, so it lines up with cells
    // placed by their corner.
    constexpr float Middle = ItemCell::WIDTH / 2;
    auto* cell = row->add<RunesCells>(RunesOptions{.noShowName = true, .showTips = true});
    return cell->setPositionList({{1, {Middle, Middle}}})->setItemDatas({{1, new ItemData(rune)}})->rendCells();
}

void flyIn(Node* cell, Point to, float from, float after, float time) {
    // The cell waits unseen at its starting place, as show() comes only after the delay; otherwise
    // the waiting cells would be seen standing beside the row.
    cell->pos(to.x + from, to.y)->visible(false);
    cell->run(sequence({delay(after), show(), moveTo(time, to)->ease("backOut")}));
}

} // namespace

struct CopyOverModule::Layout {
    std::string_view funcName;
    Size size; // of the band
    std::vector<Block> blocks;
    bool stars = false; // above the title
    float up = 0;       // how much higher everything stands
};

const CopyOverModule::Layout& CopyOverModule::findLayout(std::string_view funcName) {
    using M = CopyOverModule;
    constexpr Block Title = &M::createRewardTitle1, Row = &M::createRewardItem;
    // Blocks are listed from top to bottom. A name that is not found falls back to the first
    // layout, so createPanel2 has to stay in front.
    static const std::vector<Layout> layouts{
        {"createPanel2", {818, 238}, {Title, Row}},
        {"createWinPanel14", {818, 245}, {&M::createTextMap, Row, &M::createTextMap2}, true},
        {"createWinPanel11", {818, 245}, {&M::createTextMap, &M::createTextMap2}, true},
        {"createLosePanel14", {818, 245}, {&M::createTextMap, &M::createMount, &M::createTextMap2}, true},
        {"createLosePanel15", {818, 245}, {&M::createTextMap, &M::createMount, &M::createTextMap2}},
        {"createPanel3", {818, 300}, {&M::createTitileItem, Title, Row}},
        {"createPanel4", {818, 276}, {&M::createPassNum, Title, Row}},
        {"createPanel5", {818, 300}, {Title, Row}},
        {"createPanel6", {818, 300}, {&M::createPVPFloor, Title, Row}},
        {"createPanel7", {818, 300}, {&M::createPVPBossInfo, Title, Row}},
        {"createPanel8", {818, 300}, {&M::createWinCity, Title, Row}},
        {"createPanel9", {818, 300}, {Title, Row, &M::createNextTitileItem}},
        {"createPanel10", {818, 280}, {Title, &M::createSprites, Row, &M::createText}, false, 60},
        {"createFailPanel", {818, 245}, {&M::createSprite}},
        {"createFailPanel2", {818, 245}, {&M::createMount, &M::createIntegral, &M::createBossHpRate}},
        {"createPaneQuesttion", {760, 260}, {&M::createQuesttionInfo, Title, Row}},
        {"createPanelDigTreasuer", {818, 235}, {Title, Row}, false, 50},
        {"create2v4AllOverReward", {818, 305}, {&M::create2v4AllOverInfo, Title, Row}},
        {"create2v4OverReward", {818, 484}, {&M::create2v4Score, &M::create2v4Rewards, &M::create2v4OverInfo}},
        {"createGoldBattleWin",
         {818, 250},
         {&M::createText, &M::createRewardTitle2, &M::createTipsTxt, Row, &M::createLeftLife}},
        {"createGoldBattleLose",
         {818, 250},
         {&M::createText, &M::createRewardTitle2, &M::createTipsTxt, Row, &M::createReasonTxt}},
        {"createServerBattle", {818, 250}, {&M::createText, Title, Row}},
        {"createPeakBattle", {818, 300}, {&M::createText, &M::createPeakBattleInfo}},
    };
    auto found =
        std::find_if(layouts.begin(), layouts.end(), [&](const Layout& layout) { return layout.funcName == funcName; });
    return found == layouts.end() ? layouts.front() : *found;
}

void CopyOverModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::GUIDE_CLOSE_COPY_OVER_MODULE, &CopyOverModule::onClose, isRegister);
}

void CopyOverModule::resetInfoMap(const Data& loadData) {
    _data = loadData.as<CopyOverData>();
    // Tells close() that another result has taken the place of the one it is closing.
    ++_opening;
    the<AlertManager>().clearAlert(AlertType::COPY_LEAVE); // whether he wants to leave it
}

void CopyOverModule::createInfoPage() {
    const Layout& layout = findLayout(_data.funcName);
    auto* panel = _root->add<Node>()->pos(0, layout.up);
    panel->add<Sprite9>(Band, layout.size);
    float top = layout.size.height / 2;
    panel->add<Sprite>(_data.stateName)->pos(0, top + TitleY);
    // The height of the stars is not used, because they stand above the band and not in its stack.
    if (layout.stars) createStar(panel->add<Node>()->pos(0, top + StarY));
    stack(panel, layout);
    createBottom(panel->add<Node>()->pos(0, BottomY - top));

    _isLocked = _data.delayclickTime > 0;
    // Until the timer has run, close() does nothing, so a tap meant for the fight cannot shut the
    // result at once.
    if (_isLocked)
        the<SchedulerCaller>().addCaller(LockTimer, {this, [this] { _isLocked = false; }}, 1, _data.delayclickTime);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &CopyOverModule::onClose});
}

void CopyOverModule::releaseInfoPage() {
    // Both timers call into this object and onSecond() writes to _time, so they are stopped before
    // the pointer is cleared.
    the<SchedulerCaller>().removeCaller(LockTimer);
    the<SchedulerCaller>().removeCaller(CloseTimer);
    _time = nullptr;
}

// The blocks that have something to show share the band's height.
void CopyOverModule::stack(Node* panel, const Layout& layout) {
    std::vector<std::pair<Node*, float>> shown;
    float free = layout.size.height;
    for (Block block : layout.blocks) {
        auto* at = panel->add<Node>();
        float height = (this->*block)(at);
        // The node stays on the panel, so a block that returns 0 must not have drawn anything on
        // it.
        if (height <= 0) continue;
        shown.emplace_back(at, height);
        free -= height;
    }
    // createFailPanel2 with all its blocks needs 120 + 26 + 26 = 172 of 245. That leaves 73 free,
    // a quarter of it is 18.25, so the gap is held at 18. The stack is then 208 high and starts at
    // y = 104, with middles at 44, -47 and -91. If the blocks need more than the band has, the gap
    // turns negative and they overlap a little instead of leaving the middle.
    float gap = std::min(MostGap, free / float(shown.size() + 1));
    float y = (layout.size.height - free + gap * (float(shown.size()) - 1)) / 2;
    for (auto [at, height] : shown) {
        at->y(y - height / 2);
        y -= height + gap;
    }
}

// ---- lines

float CopyOverModule::createTextMap(Node* at) { return line(at, _data.textMap); }
float CopyOverModule::createTextMap2(Node* at) { return line(at, _data.textMap2); }
float CopyOverModule::createText(Node* at) { return line(at, _data.text); }
float CopyOverModule::createTipsTxt(Node* at) { return line(at, _data.tipsTxt); }
float CopyOverModule::createReasonTxt(Node* at) { return line(at, _data.reasonTxt); }
float CopyOverModule::createPassNum(Node* at) { return line(at, L("copy_new_bencitongguan", _data.passTxt)); }

float CopyOverModule::createPVPFloor(Node* at) {
    return lines(at,
                 L("copy_new_daodajiceng",
                   coloured(Palette::COLOR_NEW_3_STR, std::to_string(_data.floor)) + Palette::COLOR_NEW_11_STR),
                 L("copy_new_gerenjifen") + ":" + green(_data.score) + Palette::COLOR_NEW_11_STR + "    " +
                     L("copy_new_jifenpaihang") + ":" + green(_data.rank));
}

float CopyOverModule::createPVPBossInfo(Node* at) {
    return lines(at,
                 L("copy_new_shenglixianmeng", green(_data.gangName)) + Palette::COLOR_NEW_11_STR + "    " +
                     L("copy_new_mengzhu", green(_data.playerName)),
                 L("copy_new_wodexianmengpaiming", green(_data.rank)));
}

float CopyOverModule::createWinCity(Node* at) {
    return lines(at, L("copy_new_nindebanghuihuode") + green(_data.roomName),
                 L("copy_new_wodejifen") + green(_data.score));
}

float CopyOverModule::createIntegral(Node* at) {
    // Only a missing value hides the line; an integral of 0 is shown.
    return _data.integral ? line(at, L("copy_integral_get_tips", *_data.integral)) : 0;
}
float CopyOverModule::createBossHpRate(Node* at) {
    return _data.bossHpRate ? line(at, L("copy_new_bossshengyuxueliang", *_data.bossHpRate)) : 0;
}

float CopyOverModule::createQuesttionInfo(Node* at) {
    return line(at, L("quest_woDeZhiFeng", green(_data.point)) + Palette::COLOR_NEW_11_STR + "      " +
                        L("quest_woPaiMing", green(_data.rank)));
}

float CopyOverModule::create2v4AllOverInfo(Node* at) {
    return line(at, L("pvpacross_reward_count", _data.count) + "      " + L("pvpacross_reward_score", _data.score) +
                        "      " + L("pvpacross_reward_rank", _data.rank));
}
float CopyOverModule::create2v4Score(Node* at) { return line(at, L("pvpacross_reward_score", _data.score)); }

// ---- pictures

float CopyOverModule::createStar(Node* at) {
    if (!_data.star) return 0;
    for (int i = 0; i < 3; ++i) {
        // With two stars, i = 0 and 1 get the first picture and i = 2 the other. The middle star
        // stays upright at full size, while the outer ones are smaller, lower and turned to
        // opposite sides.
        auto* star = at->add<Sprite>(*_data.star > i ? "image/fubendating_xingxing.png"
                                                     : "image/fubendating_shibaixingxing.png");
        float side = float(i - 1);
        if (side != 0) star->scale(.8f)->pos(side * SideStar.x, SideStar.y)->rotation(side * SideStarTurn);
    }
    return 70;
}

float CopyOverModule::createMount(Node* at) {
    at->add<Sprite9>("#common2plist/tongyong_toudi1.png", MountSize);
    // The buttons get onClose() as callback, so following one of them also closes the result.
    NodeUtil::newTwoBeStrongBtn(at, the<CopyManager>().getBeStrongInfo(), {this, &CopyOverModule::onClose})->pos(0, 16);
    return MountSize.height;
}

float CopyOverModule::createTitileItem(Node* at) {
    Node* title = GameUtil::getPlotBossTitleNode(at, _data.titleId);
    float height = title ? title->scale(.8f)->height() * .8f : 0;
    // With both parts the pair is centred: a title 40 high after scaling reaches from 33 down to
    // -7, and the skill line around -20 from there to -33, 66 in all.
    if (title) title->pos(0, LineHeight / 2);
    if (!_data.skillName.empty()) addLine(at, _data.skillName, -height / 2);
    return height + (_data.skillName.empty() ? 0 : LineHeight);
}

float CopyOverModule::createNextTitileItem(Node* at) {
    std::vector<Node*> parts;
    if (!_data.nextText.empty()) parts.push_back(addLine(at, _data.nextText));
    if (Node* title = GameUtil::getPlotBossTitleNode(at, _data.titleId)) parts.push_back(title->scale(.8f));
    if (!_data.skillName.empty()) parts.push_back(addLine(at, _data.skillName));
    std::vector<float> widths;
    float height = 0;
    for (Node* part : parts) {
        // Here the parts stand side by side. Widths are taken after scaling, with 12 added to keep
        // neighbours apart.
        widths.push_back(part->width() * part->scale() + 12);
        height = std::max(height, part->height() * part->scale());
    }
    std::vector<float> middles = GameUtil::getFullScreeCenterPosList(widths);
    for (std::size_t i = 0; i < parts.size(); ++i) parts[i]->x(middles[i]);
    return height;
}

float CopyOverModule::createSprite(Node* at) { return _data.file.empty() ? 0 : at->add<Sprite>(_data.file)->height(); }

float CopyOverModule::createSprites(Node* at) {
    constexpr float Gap = 300;
    float height = 0;
    for (const auto& [place, file] : _data.files)
        height = std::max(height, at->add<Sprite>(file)->pos((float(place) - 1.5f) * Gap, 0)->height());
    return height;
}

float CopyOverModule::createLeftLife(Node* at) {
    constexpr int Most = 5;
    constexpr float Gap = 36;
    at->add<Label>(L("gold_battle_shengyushengming"), LineSize)->anchor(1, .5f)->pos(-50, 0);
    for (int i = 0; i < Most; ++i)
        at->add<Sprite>(i < _data.life ? "image/kuafu_hongxin.png" : "image/kuafu_xindi.png")
            ->pos(-25 + Gap * float(i), 0);
    return 32;
}

// ---- rewards

float CopyOverModule::createRewardTitle1(Node* at) {
    // Uses the same test as createRewardItem(), so the title and the row appear or vanish
    // together.
    if (allRewards(_data).empty()) return 0;
    at->add<Label>("获得奖励", LineSize, Palette::COLOR_Q_T_Q_6)->outline(Palette::COLOR_Q_T_O);
    addFlourishes(at, _data.lx, _data.rx);
    return LineHeight;
}

// Unlike createRewardTitle1() this one also shows without rewards, as it names the round.
float CopyOverModule::createRewardTitle2(Node* at) {
    addFlourishes(at, -130, 130);
    at->add<Sprite>("word/kuafuzhenba_kuafuzhengba.png")->pos(0, -10);
    at->add<Label>(format("第%d场", _data.wave), 18.f, Palette::COLOR_NEW_3)->pos(0, 12);
    return 2 * LineHeight - 8;
}

float CopyOverModule::createRewardItem(Node* at) {
    std::vector<Won> all = allRewards(_data);
    if (all.empty()) return 0;
    // The last cell adds its full width and not a gap, so three rewards take 220 plus one cell. A
    // row wider than 780 is shrunk as a whole, and its offset is scaled too, which keeps it
    // centred.
    float width = CellGap * float(all.size() - 1) + ItemCell::WIDTH, scale = std::min(1.f, RowWidth / width);
    auto* row = at->add<Node>()->scale(scale)->pos(-width / 2 * scale, -ItemCell::WIDTH / 2 * scale);
    for (std::size_t i = 0; i < all.size(); ++i) {
        ItemId id = all[i].reward.itemId;
        // Rubble is shown as a rune, and such a cell gets no ribbon.
        Node* cell = ObjType::isRubble(id) ? addRune(row, id) : addCell(row, all[i]);
        // Each cell starts .1 seconds after the one before it, so they come in one by one.
        flyIn(cell, {CellGap * float(i), 0}, CellFrom, .1f * float(i), .2f);
    }
    // The full height is returned even for a shrunken row, so the blocks around it do not move
    // with the number of rewards.
    return ItemCell::WIDTH;
}

void CopyOverModule::create2RowRewardItem(Node* at) {
    std::vector<Won> all = allRewards(_data);
    // Rewards fill column by column, even indexes above and odd ones below: five give 3 columns,
    // 180 plus one cell wide.
    float columns = float((all.size() + 1) / 2), width = PairGap * (columns - 1) + ItemCell::WIDTH;
    // With no rewards columns is 0 and the width means nothing, so it is kept out of the division.
    float scale = all.empty() ? 1 : std::min(1.f, HalfWidth / width);
    auto* block = at->add<Node>()->scale(scale)->pos(-width / 2 * scale, 0);
    for (std::size_t i = 0; i < all.size(); ++i) {
        // Both cells of a column share the delay of the upper one: 4 and 5 start after .2 seconds.
        // They come from a whole scene's width away.
        std::size_t first = i - i % 2;
        flyIn(addCell(block, all[i]), {PairGap * float(i / 2), i % 2 == 0 ? 0 : -SecondRow}, the<Scene>().size().width,
              .05f * float(first), .4f);
    }
}

// ---- teams

float CopyOverModule::create2v4Rewards(Node* at) {
    if (_data.itemList.empty()) return 0;
    // The title and the row are drawn here as parts of one block, so their places are set by hand
    // and stack() sees only the summed height.
    createRewardTitle1(at->add<Node>()->pos(0, ItemCell::WIDTH / 2 + 6));
    createRewardItem(at->add<Node>()->pos(0, -LineHeight / 2));
    return ItemCell::WIDTH + LineHeight + 6;
}

float CopyOverModule::create2v4OverInfo(Node* at) {
    at->add<VersusNode>(_data.team2, _data.team4, _data.isWin);
    return VersusNode::Height;
}

float CopyOverModule::createPeakBattleInfo(Node* at) {
    // The two halves lie side by side, teams at -205 and rewards at 205, so the block is as high
    // as the teams' picture.
    auto* teams = at->add<Node>()->pos(-HalfX, 0);
    teams->add<Sprite9>("image/dianfengduijue_duizhendi.png", TeamsSize);
    addTeam(teams->add<Node>()->pos(0, TeamsTop), "peakbattle_jifang", Palette::COLOR_9, _data.teamerList);
    addTeam(teams->add<Node>()->pos(0, TeamsTop - NextTeam), "peakbattle_difang", Palette::COLOR_Q_T_Q_7,
            _data.rivalList);
    createRewardTitle1(at->add<Node>()->pos(HalfX, TeamsTop));
    create2RowRewardItem(at->add<Node>()->pos(HalfX, -8));
    return TeamsSize.height;
}

void CopyOverModule::addTeam(Node* at, std::string_view textKey, Color color,
                             const std::vector<CopyOverData::Fighter>& team) {
    constexpr float Left = -180, NameX = -145, Right = 185, IconSize = 22;
    at->add<Label>(L(textKey), 18.f, color)->anchor(0, .5f)->pos(Left, 0);
    // There is room for three fighters, at 25, 50 and 75 below the heading; further ones are not
    // shown. The next team begins 103 below this heading.
    for (std::size_t i = 0; i < team.size() && i < 3; ++i) {
        const CopyOverData::Fighter& fighter = team[i];
        float y = -TeamRow * float(i + 1);
        if (!fighter.careerIcon.empty())
            at->add<Sprite>(fighter.careerIcon)->size(IconSize, IconSize)->pos(Left + IconSize / 2, y);
        at->add<Label>(fighter.roleName, 18.f)->anchor(0, .5f)->pos(NameX, y);
        at->add<RichText>(fighter.txt, 16.f)->anchor(1, .5f)->pos(Right, y);
    }
}

// ---- the end

void CopyOverModule::createBottom(Node* at) {
    // Two buttons stand 100 to either side of the middle; a single one, left or right, stands in
    // the middle.
    float pair = _data.leftClick && _data.rightClick ? PairX : 0;
    addButton(at->add<Node>()->pos(-pair, 0), _data.leftClick, UIUtil::YELLOW_FLOWER.normal,
              {float(_data.leftClick ? _data.leftClick->width : 0), LeftButton.height}, 22);
    addButton(at->add<Node>()->pos(pair, 0), _data.rightClick, UIUtil::BLUE.normal, RightButton, 22);
    addButton(at->add<Node>()->pos(OtherX, 0), _data.otherClick, "#common2plist/cm_but_qianhuang_normal.png",
              OtherButton, 18);
    if (_data.leftTime <= 0) return;
    _time = at->add<RichText>(L("copy_new_daojishi", _data.leftTime), 18.f, Palette::COLOR_NEW_11)
                ->anchor(0, .5f)
                ->pos(TimeX, 0);
    // Comes once a second until onSecond() or releaseInfoPage() removes it.
    the<SchedulerCaller>().addCaller(CloseTimer, {this, &CopyOverModule::onSecond}, 0, 1);
}

void CopyOverModule::addButton(Node* at, const std::optional<CopyOverData::Click>& click, std::string_view picture,
                               Size size, float fontSize) {
    if (!click) return;
    auto* button = at->add<Button>(picture, click->txt, fontSize)->size(size)->grey(click->btnGray);
    // The picture is used only when the button has no text.
    if (click->txt.empty() && !click->img.empty()) button->face(click->img);
    // The click is copied into the callback, so the button does not depend on _data, which the
    // next result overwrites.
    button->onTap({this, [this, how = *click] { close(how); }});
}

void CopyOverModule::onSecond() {
    // From 3 the text goes to 2 and 1, and the third call closes through timeFunc. A 0 is never
    // displayed.
    if (--_data.leftTime >= 1) {
        _time->set(L("copy_new_daojishi", _data.leftTime));
        return;
    }
    the<SchedulerCaller>().removeCaller(CloseTimer);
    close(_data.timeFunc);
}

// Closing without a button has no action of its own, but closeFunc still runs.
void CopyOverModule::onClose() { close({}); }

void CopyOverModule::close(const CopyOverData::Click& how) {
    // Also ends the nested call when a callback asks for the closing again.
    if (_isLocked) return;
    _isLocked = true; // what is called may ask for the closing itself, or open the next result
    int opening = _opening;
    // Both callbacks are copied before either runs: the first may replace _data, which holds
    // closeFunc and, for the countdown, how itself. They are called without a check, so an empty
    // Callback has to do nothing.
    Callback<void()> action = how.func, closing = how.noCloseFunc ? Callback<void()>() : _data.closeFunc;
    action();
    closing();
    // If a callback has unloaded the window or opened the next result, whose resetInfoMap() raised
    // _opening, closing here would hit the wrong one.
    if (isLoaded() && opening == _opening) UIModule::onClose();
}

} // namespace zk
