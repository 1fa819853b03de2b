/*
 * Shows a guild fight over a boss beside the battle, along with its rankings and the explanation
 * of a side's buff. PVPBossInfoPage builds its nodes in doLoad, through addSides and addScore, and
 * later changes them in updatePage, which skips each value that is missing. The other three pages
 * are filled once from their load data and have no update. They share addWindow for their frame,
 * and both rankings use RankTable for their rows. Taps are passed to the callbacks of the load
 * data, with 1 or 2 for the side where it matters.
 */
#include "module/modules/MainModule/InfoPage/PVPBossInfoPage.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

using namespace FightLook;

// ---- beside the fight

namespace {
constexpr Size WideButton{114, 36};
constexpr float CellScale = .7f;
} // namespace

void PVPBossInfoPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<PVPBossInfoData>();
    // The list shows 240 of a content that is 356 high, so the lower part, with the score's prizes
    // and the ranking buttons, is reached by scrolling.
    constexpr float View = 240, Whole = 356;
    addGround(View + 10);
    auto* list = _root->add<ListView>(Size{Width, View}, Whole)->anchor(0, 1)->pos(0, -5);
    Ref<Node> content = new Node;
    // This inner node sits at the content's upper edge, so all places below are counted downward
    // as negative y.
    auto* at = content->size(Width, Whole)->add<Node>()->pos(0, Whole);
    _side = at->add<Sprite>(data.groupImg.value_or(""))->pos(154, -20);
    _life = at->add<BossLife>(L("needday_qianwang"), data.findBossFunc, 122)->pos(0, -20);
    addSides(at, data);
    addScore(at, data);
    list->append(content.get());
    // Comes last because it writes through the pointers that the steps above have set.
    updatePage(data);
}

void PVPBossInfoPage::addSides(Node* content, const PVPBossInfoData& data) {
    auto* owner = word(content, L("copy_new_guishuxianmeng") + ":", {Side, -104}, 18, Palette::COLOR_Q_9);
    owner->anchor(0, .5f);
    // Placed after the measured width of the title, so that a longer translation pushes the name
    // along instead of covering it.
    _gang = word(content, "", {Side + owner->width() + 4, -104}, 18);
    _gang->anchor(0, .5f);
    // Side 1 gets the left place and side 2 the right one, both for the buffs, 54 apart, and for
    // the buttons, 120 apart.
    for (int side : {1, 2}) {
        auto* buff = content->add<Button>(side == 1 ? data.bufficon1 : data.bufficon2)->size(44, 44);
        buff->name("buff" + std::to_string(side))->pos(Side + 24 + 54 * float(side - 1), -64);
        buff->onTap({this, [show = data.showSkillInfoFunc, side] { show(side); }});
        content->add<Button>(UIUtil::BLUE, L(side == 1 ? "copy_new_gongfangziyuan" : "copy_new_shoufangziyuan"), 18)
            ->size(WideButton)
            ->pos(Width / 2 + (side == 1 ? -60.f : 60.f), -138)
            ->onTap({this, [find = data.findResPosFunc, side] { find(side); }});
    }
    content->add<Button>(UIUtil::BLUE, L("copy_new_shanghaipaiming"), 18)
        ->size(WideButton)
        ->pos(Width / 2 + 60, -64)
        ->onTap(data.showHurtRankPageFunc);
}

void PVPBossInfoPage::addScore(Node* content, const PVPBossInfoData& data) {
    auto* own = word(content, L("copy_new_wodejifen"), {Side, -174}, 18, Palette::COLOR_Q_9);
    own->anchor(0, .5f);
    _score = word(content, "", {Side + own->width() + 4, -174}, 18, Palette::COLOR_NEW_10);
    _score->anchor(0, .5f);
    _next = line(content, "", {Side, -202}, 18);
    // Lowered by the height of a scaled cell, because the cells stand on this node and reach
    // upward to -220.
    _prizes = content->add<Node>()->pos(Side, -220 - ItemCell::WIDTH * CellScale);
    auto button = [&](std::string_view text, float x, const TapFunc& onTap) {
        content->add<Button>(UIUtil::BLUE, text, 18)->size(WideButton)->pos(x, -302)->onTap(onTap);
    };
    button(L("siegecopy_bangpaipaiming"), Width / 2 - 60, data.showGangRankPageFunc);
    button(L("copy_new_jifenpaihang"), Width / 2 + 60, data.showPlayerRankPageFunc);
}

void PVPBossInfoPage::updatePage(const PVPBossInfoData& data) {
    if (data.groupImg) _side->picture(*data.groupImg);
    if (data.progress) _life->set(*data.progress);
    if (data.gangName) _gang->text(GameUtil::getStringByWidth(*data.gangName, 150, 18));
    if (data.score) _score->text(std::to_string(*data.score));
    if (data.nextScore) _next->set(*data.nextScore, 18);
    // _cells is kept between updates and handed over again with the node, so the two must stay a
    // pair.
    if (data.nextItems) GameUtil::updateItemList(_prizes, _cells, *data.nextItems, CellScale);
}

// ---- rankings

namespace {

// A window with a light ground, where all touches end.
Window* addWindow(Node* root, Size size, std::string_view title, Callback<void()> closeFunc) {
    // A window without a title takes another type than one with a title.
    auto type = title.empty() ? WindowType::SpecialLevel : WindowType::SecondLevel;
    auto* window = root->add<Window>(size, title, type)->onClose(std::move(closeFunc));
    Rect room = window->area();
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{room.width, room.height})
        ->pos(room.middle())
        ->onTouch([](const TouchEvent&) { return true; });
    return window;
}

// Places, names and scores under their heads, downward from its upper edge.
class RankTable : public NodeOf<RankTable> {
public:
    // The columns are counted from the left edge, as the rows need them. The heads hang from the
    // table's middle and so take off half the width: at 240 the columns are 31.2, 120 and 204, and
    // the heads stand at -88.8, 0 and 84. The ranks are copied because rows can be filled after
    // the load data is gone; the heads are read just here.
    RankTable(Size size, const std::vector<FightRank>& ranks, const std::string (&heads)[3])
        : _ranks(ranks), _columns{size.width * .13f, size.width * .5f, size.width * .85f} {
        for (int i = 0; i < 3; ++i)
            add<Label>(heads[i], 18, Palette::COLOR_NEW_6)->pos(_columns[i] - size.width / 2, -HeadHeight / 2);
        auto* list = add<ListView>(Size{size.width, size.height - HeadHeight}, RowHeight)->anchor(.5f, 1);
        list->pos(0, -HeadHeight);
        list->rows({this, [this] { return int(_ranks.size()); }}, {this, &RankTable::fillRow});
    }

private:
    static constexpr float HeadHeight = 34, RowHeight = 34;
    void fillRow(ListRow& row) {
        // Rows count from 1, the vector from 0.
        const FightRank& rank = _ranks[std::size_t(row.index()) - 1];
        // The name gets at most half of the table's width, which is 120 in a table of 240.
        const std::string texts[] = {std::to_string(rank.rank), GameUtil::getStringByWidth(rank.name, _columns[1], 18),
                                     rank.score};
        // A row may be filled more than once, and without this the new texts would lie over the
        // old ones.
        row.removeChildren();
        for (int i = 0; i < 3; ++i) row.add<Label>(texts[i], 18, Palette::COLOR_NEW_5)->pos(_columns[i], RowHeight / 2);
    }

    std::vector<FightRank> _ranks;
    float _columns[3];
};

// The text is used as it stands, but the fallback is a language key and is looked up.
std::string either(const std::string& text, std::string_view usual) { return text.empty() ? L(usual) : text; }

} // namespace

void PVPBossRankPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<PVPBossRankData>();
    pos(220, -60);
    auto* window = addWindow(_root.get(), {290, 440}, "", data.closeFunc);
    const std::string heads[] = {L("Promote_mingCi"), L("copy_new_xianmeng"), L("towerdefensecopy_jifen")};
    window->add<RankTable>(Size{240, 320}, data.rankInfo, heads)->pos(0, 196);
    auto own = [window](std::string_view title, std::int64_t value, float y) {
        window->add<Label>(L(title) + ":" + std::to_string(value), 18, Palette::COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(-108, y);
    };
    own("copy_new_xianmengpaiming", data.rank, -148);
    own("towerdefensecopy_jifen", data.score, -176);
}

void PVPBossRankPage2::doLoad(const Data& loadData) {
    const auto& data = loadData.as<PVPBossRankData2>();
    constexpr float Inner = 310;
    auto* window = addWindow(_root.get(), {370, 530}, data.title, data.closeFunc);
    const std::string heads[] = {either(data.title1, "Promote_mingCi"), either(data.title2, "copy_new_xianmeng"),
                                 either(data.title3, "towerdefensecopy_jifen")};
    window->add<RankTable>(Size{Inner, 290}, data.rankInfo, heads)->pos(0, 192);
    // Gives back the text so that a caller can change its layout: the third one below replaces the
    // left anchor with a centred one and wraps at 250.
    auto text = [window](std::string_view words, float x, float y, Color color) {
        return window->add<RichText>(words, 16, color)->anchor(0, .5f)->pos(x, y);
    };
    text(data.txt1, 8 - Inner / 2, -114, Palette::COLOR_NEW_5);
    text(data.txt2, 12, -114, Palette::COLOR_NEW_5);
    window->add<Sprite9>("image/fuben_wodepaimingdi.png", Size{Inner + 10, 48})->pos(0, -154);
    text(data.txt3, 0, -154, Palette::COLOR_NEW_12)->wrap(Inner - 60)->align(Align::Centre)->anchor(.5f, .5f);
    window->add<Button>(UIUtil::YELLOW, data.btnTxt, 20)->size(150, 42)->pos(0, -208)->onTap(data.showRewardFunc);
}

// ---- a side's buff

void SkillInfoPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<SideBuffData>();
    constexpr float Left = -160, Inner = 320;
    auto* window = addWindow(_root.get(), {380, 350}, "", data.closeFunc);
    const std::string value = Palette::COLOR_Q_3_STR;
    // A colour code holds until the next one, so the value's colour runs to the end of its line.
    // The third line switches back before its closing words.
    const std::string lines[] = {
        data.name,
        L("copy_new_dangqianxiaoguo") + value + data.curTxt,
        L("copy_new_dangqiancengshu") + value + std::to_string(data.floor) + Palette::COLOR_NEW_5_STR +
            L("copy_new_zuigaocengshu"),
        L("copy_new_jileijiaceng"),
        L("copy_new_dangqianziyuan") + value + std::to_string(data.res),
        L("copy_new_jishahuode", data.group, data.name),
    };
    float y = 150;
    for (const std::string& each : lines) {
        auto* text = window->add<RichText>(each, 18, Palette::COLOR_NEW_5)->wrap(Inner)->anchor(0, 1)->pos(Left, y);
        // Each line starts below the real height of the one before, as wrapping can make it
        // taller: after one of 22 at 150 the next starts at 118.
        y -= text->height() + 10;
    }
    // From here the places are fixed, so the lines above share the room between 150 and this one.
    window->add<Label>(L("copy_new_zhenshoushuaxing"), 18, Palette::COLOR_Q_4)->anchor(0, .5f)->pos(Left, -112);
    window->add<Label>(L("copy_new_dianjixunluxiaoguai"), 18, Palette::COLOR_Q_3)
        ->underline()
        ->anchor(0, .5f)
        ->pos(Left, -142)
        ->onTap(data.findResource);
}

ZK_PAGE(PVPBossInfoPage)
ZK_PAGE(PVPBossRankPage)
ZK_PAGE(PVPBossRankPage2)
ZK_PAGE(SkillInfoPage)

} // namespace zk
