/*
 * Covers a tower fight from the entry window through the view during the climb to the log of its
 * players. The entry page is filled once, while the log and the climb page build their nodes in
 * doLoad and end it with updatePage, which can be called again later. The log keeps a copy of its
 * rows and the list asks fillRow for them. In the climb page several controls share one place, and
 * updatePage decides which of them is seen.
 */
#include "module/modules/MainModule/InfoPage/PVPTowerInfoPage.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/common/activity/RankRow.h"
#include "module/common/item/MoneyLabel.h"
#include "module/common/item/RewardRow.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"

namespace zk {

using namespace FightLook;

// ---- the way in; places count from the middle of the window's room

void PVPTowerEnterPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<PVPTowerEnterData>();
    constexpr Size Picture{856, 448};
    auto* window = _root->add<Window>(Size{900, 560}, "word/juezhanhuashan_zi_juezhanhuashan.png",
                                      WindowType::FirstLevel, WindowOptions{.titleX = -110});
    window->onClose(data.closeFunc);
    Rect room = window->area();
    auto* in = window->add<Node>()->pos(room.middle());
    in->add<Sprite>("image/chuangjue_beijing.png")->size(Picture)->onTouch([](const TouchEvent&) { return true; });
    in->add<Sprite9>("image/shijieboss_heitiao.png", Size{Picture.width, 130})->pos(0, -64);
    constexpr auto Plate = "#main2plist/zhujiemian_renwubiaotidi.png";
    in->add<Sprite9>(Plate, Size{330, 134})->pos(-253, 147);
    in->add<Sprite9>(Plate, Size{220, 44})->pos(310, 68);
    // Title and value are one line in two colours. The line is returned because the money below is
    // placed by its width.
    auto text = [in](std::string_view title, std::string_view value, Point at) {
        return line(in, Palette::COLOR_Q_9_STR + L(title) + Palette::COLOR_NEW_12_STR + std::string(value), at, 20);
    };
    text("copy_new_dengjixuqiu", std::to_string(data.level) + L("skillUpLevel"), {-396, 184});
    text("copy_new_kaifangshijian", data.openTime, {-396, 148});
    in->add<Button>(UIUtil::HELP)->name("rule")->pos(-376, 104)->onTap(data.showRuleFunc);

    in->add<Button>(UIUtil::BLUE, L("copy_new_rizhi"))->size(150, 52)->pos(320, 180)->onTap(data.showLogFunc);
    in->add<Button>(UIUtil::BLUE, "荣誉商城")->size(150, 52)->pos(320, 116)->onTap(data.showHonerShopFunc);
    // The value stays empty here: the MoneyLabel takes its place, 2 after the end of the title.
    auto* money = text("copy_new_lilianzhi", "", {220, 68});
    in->add<MoneyLabel>(RoleProp::arenaMoney)->pos(222 + money->width(), 68);

    addRewards(in, data.rewardItems);
    in->add<Button>(UIUtil::YELLOW_FLOWER, L("copyWorldBossEnter"))->size(170, 58)->pos(0, -184)->onTap(data.enterFunc);
}

void PVPTowerEnterPage::addRewards(Node* window, const std::vector<Reward>& rewards) {
    window->add<Sprite>("word/husongxiannv_zi_huodongjiangli.png")->pos(0, -18);
    window->add<RewardRow>(RewardRowOptions{.step = 87.5f, .scale = .8f, .mine = true})->pos(0, -84)->show(rewards);
}

// ---- the log

namespace {
// Middles of the columns, from the left edge of a table 760 wide. Heads and rows both use them, so
// they move together.
constexpr float LogColumns[] = {52, 216, 372, 474, 576, 690};
}

void PVPTowerLogPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<PVPTowerLogData>();
    auto* window = _root->add<Window>(Size{820, 540}, L("copy_new_zhanchangrizhi"), WindowType::SecondLevel);
    window->onClose(data.closeFunc);
    constexpr Size Table{760, 428};
    constexpr float HeadHeight = 40, RowHeight = 55;
    auto* paper = window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{Table.width + 12, Table.height + 12});
    paper->pos(0, -20)->onTouch([](const TouchEvent&) { return true; });
    // Stands on the table's upper left corner, at -380 and 194, so that columns count to the right
    // and heights downward.
    auto* in = window->add<Node>()->pos(-Table.width / 2, -20 + Table.height / 2);
    constexpr std::string_view Heads[] = {"Promote_mingCi", "new_wanjia",        "new_zuigaocengshu",
                                          "new_jisha",      "new_zuidalianzhan", "towerdefensecopy_jifen"};
    in->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{Table.width, HeadHeight})->anchor(0, 1);
    for (int i = 0; i < 6; ++i)
        in->add<Label>(L(Heads[i]), 18, Palette::COLOR_NEW_6)->pos(LogColumns[i], -HeadHeight / 2);
    _list = in->add<ListView>(Size{Table.width, Table.height - HeadHeight}, RowHeight);
    _list->anchor(0, 1)->pos(0, -HeadHeight);
    _list->rows({this, [this] { return int(_rows.size()); }}, {this, &PVPTowerLogPage::fillRow});
    // The list must exist and know its two functions before this, since updatePage shows it at
    // once.
    updatePage(data);
}

void PVPTowerLogPage::updatePage(const PVPTowerLogData& data) {
    // Copied, because fillRow reads the rows later, when the caller's data may be gone. The list
    // is shown again after the change so that it takes up the new number of rows.
    _rows = data.logInfo;
    _list->show();
}

void PVPTowerLogPage::fillRow(ListRow& row) {
    // The row's index starts at 1.
    const auto& player = _rows[std::size_t(row.index()) - 1];
    std::vector<RankText> texts{{LogColumns[1], player.name}};
    const int numbers[] = {player.maxFloor, player.killed, player.maxKilled, player.score};
    // Shifted by two, as the first column is the place, which is passed on its own, and the second
    // the name: maxFloor lands at 372 and score at 690.
    for (int i = 0; i < 4; ++i) texts.push_back({LogColumns[i + 2], std::to_string(numbers[i])});
    // The row's ground is 53 high in a row of 55, which leaves a gap of 2 between players.
    fillRank(row, player.rank, texts, false, {760, 53});
}

// ---- during the climb

namespace {
constexpr float CellScale = .7f, ContentHeight = 286;
constexpr Size TopButton{112, 34};
} // namespace

void PVPTowerInfoPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<PVPTowerInfoData>();
    // The extra 54 holds the buttons of addButtons, which lie under the list.
    addGround(ContentHeight + 54);
    auto* list = _root->add<ListView>(Size{Width, ContentHeight}, ContentHeight)->anchor(0, 1)->pos(0, -5);
    Ref<Node> content = new Node;
    auto* at = content->size(Width, ContentHeight)->add<Node>()->pos(0, ContentHeight);
    addFloor(at, data);
    addScore(at);
    list->append(content.get());
    // These hang on the root and not on the content, so they stay put when the list is scrolled.
    addButtons(data);
    updatePage(data);
}

void PVPTowerInfoPage::addFloor(Node* content, const PVPTowerInfoData& data) {
    _risk = word(content, "", {Side, -14});
    _risk->anchor(0, .5f);
    _floor = content->add<Sprite>("#main2plist/juezhanhuashan_zi_1a.png");
    _floor->scale(.6f)->anchor(1, .5f)->pos(Width - Side, -15);
    _limit = line(content, "", {Side, -42});
    auto button = [&](std::string_view text, Point at, const TapFunc& onTap) {
        return content->add<Button>(UIUtil::BLUE, L(text), 18)->size(TopButton)->pos(at)->onTap(onTap);
    };
    // This button and the next lie where _limit has its line. updatePage shows either the two
    // buttons or the text.
    _first = button("copy_new_shouweidengding", {Width / 2 - 60, -46}, data.showFirstPageFunc);
    _record = button("copy_new_mibaojilu", {Width / 2 + 60, -46}, data.showRecordPageFunc);
    _rewardWord = word(content, L("copy_new_mibaojiangli") + ":", {Side, -82}, 18, Palette::COLOR_Q_9);
    _rewardWord->anchor(0, .5f);
    _addon = content->add<Button>(UIUtil::YELLOW, L("copy_new_xianmengjiacheng"), 18);
    _addon->size(104, 34)->pos(Width - 60, -84)->onTap(data.showAddonFunc);
    // As the cells stand on this node, it is lowered by their scaled height and their upper edge
    // comes to -106.
    _reward.node = content->add<Node>()->pos(Side, -106 - ItemCell::WIDTH * CellScale);
}

void PVPTowerInfoPage::addScore(Node* content) {
    auto* own = word(content, L("copy_new_wodejifen"), {Side, -180}, 18, Palette::COLOR_Q_9);
    own->anchor(0, .5f);
    _score = word(content, "", {Side + own->width() + 4, -180}, 18, Palette::COLOR_NEW_10);
    _score->anchor(0, .5f);
    _next = line(content, "", {Side, -208});
    Point at{Side, -226 - ItemCell::WIDTH * CellScale};
    _nextReward.node = content->add<Node>()->pos(at);
    _got = content->add<Sprite>("word/fuli_yilingqua.png");
}

void PVPTowerInfoPage::addButtons(const PVPTowerInfoData& data) {
    constexpr float Y = -ContentHeight - 30;
    auto button = [&](std::string_view text, float x, const TapFunc& onTap) {
        return _root->add<Button>(UIUtil::BLUE, L(text), 18)->size(TopButton)->pos(x, Y)->onTap(onTap);
    };
    button("copy_new_jifenpaihang", Width / 2 - 60, data.showRankPageFunc);
    _top = button("copy_new_dingcengjiangli", Width / 2 + 60, data.showTopRewardFunc);
    // Has the same place as _top, so showTop and showBack together would put one button over the
    // other.
    _back = button("copy_new_fanhui", Width / 2 + 60, data.backToFunc);
}

// Optional values that are missing leave their nodes alone, but limitStr, showAddon, showTop and
// showBack take effect at every call. A caller that only wants to change the score must still fill
// them in, or the limit vanishes and the two upper buttons return.
void PVPTowerInfoPage::updatePage(const PVPTowerInfoData& data) {
    if (data.tips) _risk->text(*data.tips)->color(data.color);
    bool isClimbing = data.limitStr && !data.limitStr->empty();
    _limit->set(isClimbing ? *data.limitStr : "", 16);
    _first->visible(!isClimbing);
    _record->visible(!isClimbing);
    if (data.items) {
        GameUtil::updateItemList(_reward.node, _reward.cells, *data.items, CellScale);
        // Read just together with items, as color is with tips and allRewardDone with nextItems.
        _rewardWord->text(data.rewardStr);
    }
    if (data.score) _score->text(std::to_string(*data.score));
    if (data.nextScore) _next->set(*data.nextScore, 16);
    if (data.nextItems) {
        GameUtil::updateItemList(_nextReward.node, _nextReward.cells, *data.nextItems, CellScale);
        _got->visible(data.allRewardDone);
        // An empty list has no last cell to measure by, so the mark then keeps its place.
        if (!_nextReward.cells.empty()) { // in the middle of them
            constexpr float Cell = ItemCell::WIDTH * CellScale;
            Point last = _nextReward.cells.back()->pos();
            // The last cell's left edge plus its width is the length of the whole row, and half of
            // that is its middle: with cells of 70 and the last at 160 the mark goes to 115, half
            // a cell up.
            _got->pos(_nextReward.node->pos() + Point{(last.x + Cell) / 2, Cell / 2});
        }
    }
    _addon->visible(data.showAddon);
    _top->visible(data.showTop);
    _back->visible(data.showBack);
    // The number is part of the picture's name, so a floor of 3 needs a picture ending in 3a.png.
    if (data.floor) _floor->picture("#main2plist/juezhanhuashan_zi_" + std::to_string(*data.floor) + "a.png");
}

ZK_PAGE(PVPTowerEnterPage)
ZK_PAGE(PVPTowerLogPage)
ZK_PAGE(PVPTowerInfoPage)

} // namespace zk
