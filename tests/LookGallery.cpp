/*
 * Draws six sample pages out of the shared widgets, filled with made-up goods, names and numbers,
 * and takes a picture of each, look-1 to look-6. A test gets its sheet into _root, either by
 * itself or through level1(), hangs the widgets on it, waits a tenth of a second and calls shot().
 * Lists are filled through rows(), which ties the callbacks to _owner. The tests share no state,
 * so they can run in any order. Only the page of prizes also checks a text; the rest leave it to
 * the pictures to show a change.
 */
#include "engine/ListView.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/Countdown.h"
#include "module/common/NodeUtil.h"
#include "module/common/activity/PrizeButton.h"
#include "module/common/activity/RankRow.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/choice/TabBar.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/MoneyBar.h"
#include "module/manager/GameUtilMoney.h"
#include "module/util/GameUtil.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "support/SheetTest.h"

namespace zk {
namespace {

using namespace Palette;
constexpr auto Paper = "#common2plist/tongyong_toudi1.png", Card = "#common2plist/tongyong_wenzidikuang.png";
// Added to positions so that a page can be laid out around its own middle. The page reaches from
// -54 - 530 = -584 to -54 + 530 = 476: a list 316 wide at Middle.x - 372 starts at -584, and
// details 728 wide at Middle.x + 166 end at 476.
constexpr Point Middle{-54, -24}; // of the 1060 x 560 that a level-1 window has for its page
constexpr Color Edge{20, 30, 38, 255};
constexpr ItemId Sword = 0x10115460, Crown = 0x10415460, Potion = 0x20010001, Gem = 0x200C0103, Box = 0x20030001;

// The six kinds of page, as screens lay them out with the shared widgets. Their pictures show what a change of a widget
// does to all of them.
class LookGallery : public SheetTest {
protected:
    // The game is entered here, before any test body runs, so the bodies can build their pages at
    // once.
    LookGallery() : SheetTest({0, 0, 0, 0}) { enterGame(); }

    // Builds the frame that the pages with tabs share and leaves its sheet in _root. Call it
    // before anything is added to _root, which is null until then. The text given as tab is both
    // the name of the first tab and the second argument of loadTabs().
    Node* level1(std::string_view title, const char* tab) {
        _root = sheet(Color::rgb(0x3d5a50));
        NodeUtil::newBgLevel1(_root, {.title = title, .closeFunc = {_owner.get(), [] {}}, .opacity = 200});
        updateMoney(_root);
        TabBar::Tab pictures{.name = tab,
                             .icons = {"image/zudui_icon_normal_1.png", "image/zudui_icon_pressed_1.png"},
                             .fonts = {"word/fubendating_zi_normal_1.png", "word/fubendating_zi_pressed_1.png"}};
        // A copy, so the three tabs share their pictures and differ in the name only. The last two
        // are both called "other", the name that the red point is set for.
        TabBar::Tab other = pictures;
        other.name = "other";
        auto* tabs = _root->add<TabBar>()->loadTabs({pictures, other, other}, tab);
        tabs->setRedPointFun("other", true);
        return _root;
    }
    // Gives the list a function for its number of rows and one that fills a row, both tied to
    // owner, and returns what the list returns, so calls can be chained. The count is captured by
    // value because the function outlives this call; for the same reason fill shouldn't refer to
    // locals of the test.
    template <class Fill> static ListView* rows(ListView* list, Object* owner, int count, Fill fill) {
        return list->rows({owner, [count] { return count; }}, {owner, fill});
    }
    Node* _root = nullptr;
};

TEST_F(LookGallery, ListAndDetails) {
    // The two parts share the 1060 of the page: 316 + 728 = 1044, which leaves a gap of 16 between
    // them.
    constexpr Size List{316, 560}, Entry{300, 88}, Details{728, 560};
    level1("锻造", "forge");
    auto* side = _root->add<Sprite9>(Paper, List)->pos(Middle.x - 372, Middle.y);
    side->add<Label>("可强化装备", 20, COLOR_NEW_6)->pos(List.width / 2, List.height - 26);
    auto* list = side->add<ListView>(Size{Entry.width, 500}, Entry.height)->gap(6)->anchor(0, 0)->pos(8, 8);
    rows(list, _owner.get(), 8, [=](ListRow& row) {
        // Rows count from 1, so it is the first one that looks chosen.
        std::string look = row.index() == 1 ? "pressed" : "normal";
        row.add<Sprite9>("#common2plist/cm_but_lan_" + look + ".png", Entry)->anchor(0, 0);
        row.add<ItemCell>(row.index() % 2 ? Sword : Crown)->scale(.9f)->pos(10, 9);
        // Steps through the qualities to show their colours: rows 1 to 7 get 2 to 8, and row 8
        // gets 1 + 0 = 1.
        row.add<Label>("赤焰剑", 20, GameUtil::getQualityRGB(1 + row.index() % 8, 2))->anchor(0, .5f)->pos(94, 58);
        row.add<Label>("强化 +15", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(94, 30);
    });
    _root->add<Sprite9>("image/duanzao_ditu.png", Details)->pos(Middle.x + 166, Middle.y);
    auto* in = _root->add<Node>()->pos(Middle.x + 166, Middle.y);
    in->add<ItemCell>(Sword)->anchor(.5f, .5f)->scale(1.2f)->pos(0, 188);
    in->add<Label>("赤焰剑", 24, GameUtil::getQualityRGB(6, 3))->pos(0, 118);
    // The three lines come at 24, -14 and -52, 38 apart, so the strips of 36 leave 2 between them.
    float y = 24;
    for (const char* line : {"攻击 12840", "暴击 1965", "命中 860"}) {
        in->add<Sprite9>("#common2plist/jiaose_wenzidi.png", Size{560, 36})->pos(0, y);
        in->add<Label>(line, 18, COLOR_NEW_12)->pos(0, y);
        y -= 38;
    }
    in->add<Button>(UIUtil::BLUE, "自动强化")->size(170, 58)->pos(-105, -205);
    in->add<Button>(UIUtil::YELLOW_FLOWER, "强化")->size(170, 58)->pos(105, -205);
    wait(.1);
    shot("look-1");
}

TEST_F(LookGallery, Goods) {
    level1("商城", "shop");
    // Two columns share 688, which is 344 for each: a card of 340 that starts at 2 has a margin of
    // 2 on both sides. Nine goods leave the last line half empty.
    auto* list = _root->add<ListView>(Size{688, 500}, 105.f)->columns(2)->pos(Middle.x - 186, Middle.y - 30);
    rows(list, _owner.get(), 9, [](ListRow& row) {
        auto* card = row.add<Sprite9>(Card, Size{340, 100})->anchor(0, 0)->pos(2, 2);
        // Takes its size from the card, so the frame of the chosen goods still fits when the card
        // changes.
        if (row.index() == 1) card->add<Sprite9>("image/haoyou_xuanzhongkuang.png", card->size())->anchor(0, 0);
        // One page shows each state of the goods: row 5 is sold out, and rows 3, 6 and 9, where
        // the remainder is 0, have the price in the colour for too little money.
        bool soldOut = row.index() == 5, enough = row.index() % 3;
        card->add<ItemCell>(row.index() % 2 ? Potion : Gem)->setColourGray(soldOut)->pos(12, 12);
        card->add<Label>("坐骑进阶丹", 20, GameUtil::getQualityRGB(4, 2))->anchor(0, .5f)->pos(102, 70);
        card->add<Sprite>(GameUtil::getPropIcon(RoleProp::gold))->size(28, 28)->pos(116, 30);
        card->add<Label>("128", 20, enough ? COLOR_NEW_5 : COLOR_Q_6)->anchor(0, .5f)->pos(136, 30);
        if (soldOut) card->add<Sprite>("#common2plist/shangdian_zi_yishouwan.png")->pos(290, 70);
    });
    _root->add<Sprite9>(Paper, Size{356, 560})->pos(Middle.x + 352, Middle.y);
    _root->add<SetNumbBar>(SetNumbOptions{.maxCount = 9, .keybord = true})->pos(Middle.x + 380, Middle.y - 138);
    _root->add<Button>(UIUtil::YELLOW_FLOWER, "购买")->size(170, 58)->pos(Middle.x + 352, Middle.y - 226);
    wait(.1);
    shot("look-2");
}

TEST_F(LookGallery, Prizes) {
    constexpr Size Banner{607, 108}, Row{607, 112};
    _root = sheet(Color::rgb(0x3d5a50));
    auto* window = _root->add<Window>(Size{891, 571}, "特惠活动")->onClose({_owner.get(), [] {}});
    // The window counts from its middle, so the place is worked out from half its size: 445.5 -
    // 475 = -29.5 and 285.5 - 35 = 250.5.
    updateMoney(window, Point{891 / 2.f - 475, 571 / 2.f - 35});
    auto* page = window->add<Node>()->pos(99, -23);
    auto* banner = page->add<Sprite>("image/yanxi2.png")->size(Banner)->pos(0, 178);
    banner->add<Sprite9>("image/kuafu_ditiao.png", Size{Banner.width, 36})->pos(Banner.width / 2, 18);
    auto* left = banner->add<Countdown>(20.f, COLOR_NEW_12, CountdownOptions{.text = "剩余时间 #7df130%s"});
    // 190000 seconds are 2 days (172800), 4 hours (14400) and 46 minutes (2760), with 40 seconds
    // over. Those 40 keep the minutes from changing before the text is checked below.
    left->lasts(190000)->anchor(1, .5f)->pos(Banner.width - 20, 18);
    auto* list = page->add<ListView>(Size{Row.width, 348}, Row.height)->gap(6)->anchor(.5f, .5f)->pos(0, -58);
    rows(list, _owner.get(), 3, [=](ListRow& row) {
        // Goes with Needs, place by place, so that a state suits the progress of 3280: 3000 is
        // reached and can be taken, 8000 is still out of reach, 1000 has been taken already. A
        // fourth row would need an entry in both.
        constexpr AMState States[] = {AMState::kCanGet, AMState::kDisable, AMState::kGot};
        constexpr int Needs[] = {3000, 8000, 1000};
        // Rows count from 1 and the arrays from 0.
        std::size_t at = std::size_t(row.index()) - 1;
        row.add<Sprite9>(Card, Row)->anchor(0, 0);
        row.add<Label>("累计充值 3000 元宝", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(16, 95);
        float x = 14;
        // std::exchange hands out the old x and moves it on, so the cells stand at 14, 98 and 182.
        // In the row whose prize has been taken they are grey.
        for (ItemId item : {Gem, Potion, Box})
            row.add<ItemCell>(Reward{item, 10, 0})
                ->setColourGray(States[at] == AMState::kGot)
                ->scale(.9f)
                ->pos(std::exchange(x, x + 84), 7);
        row.add<PrizeButton>()->progress(3280, Needs[at])->state(States[at])->pos(520, 56);
    });
    wait(.1);
    shot("look-3");
    // The %s of the countdown is filled with days, hours and minutes, and the colour code before
    // it isn't part of what is seen.
    EXPECT_TRUE(sees("剩余时间 2天04时46分"));
}

TEST_F(LookGallery, Ranking) {
    level1("排行榜", "rank");
    auto* board = _root->add<Sprite9>(Paper, Size{552, 560})->pos(Middle.x - 254, Middle.y);
    // Eight rows of 57 fill the height of 456 exactly; the other four of the twelve lie beyond it.
    auto* list = board->add<ListView>(Size{536, 456}, 57.f)->anchor(0, 0)->pos(8, 60);
    rows(list, _owner.get(), 12, [](ListRow& row) {
        fillRank(row, row.index(), {{180, "醉卧沙场君莫笑"}, {336, "天下第一"}, {460, "9886万"}}, row.index() == 5);
    });
    // The upper part reaches from 4 to 280 and the lower one from -280 to -12 around the middle,
    // so together with a gap of 16 they are as high as the board beside them, 560.
    _root->add<Sprite9>("image/duanzao_ditu.png", Size{492, 276})->pos(Middle.x + 284, Middle.y + 142);
    _root->add<Sprite9>(Paper, Size{492, 268})->pos(Middle.x + 284, Middle.y - 146);
    wait(.1);
    shot("look-4");
}

// A window of the second level stands on the bare sheet, so level1() with its tabs and money isn't
// used.
TEST_F(LookGallery, Popup) {
    _root = sheet(Color::rgb(0x3d5a50));
    auto* window = _root->add<Window>(Size{460, 392}, "商城购买", WindowType::SecondLevel);
    window->onClose({_owner.get(), [] {}})->add<Sprite9>(Paper, Size{412, 100})->pos(0, 78);
    window->add<ItemCell>(Potion)->pos(-192, 40);
    window->add<Label>("购买数量", 20, COLOR_NEW_6)->anchor(0, .5f)->pos(-200, -6);
    window->add<SetNumbBar>(SetNumbOptions{.maxCount = 99, .keybord = true})->pos(10, -6);
    window->add<Button>(UIUtil::YELLOW_FLOWER, "购买")->size(170, 58)->pos(0, -136);
    wait(.1);
    shot("look-5");
}

TEST_F(LookGallery, PanelInACopy) {
    _root = sheet(Color::rgb(0x9cc49a));
    auto* panel = _root->add<Node>()->pos(-638, 105);
    // Anchored at its upper left corner, the panel hangs down from its node, which is why the
    // parts below have a negative y.
    panel->add<Sprite9>("#main2plist/zhujiemian_renwudi.png", Size{260, 250})->anchor(0, 1);
    panel->add<RichText>("#f5a408赤焰妖王 #fffbe5Lv.80", 18)->outline(Edge)->anchor(0, .5f)->pos(12, -16);
    panel->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Size{160, 16})->anchor(0, .5f)->pos(12, -40);
    // The bar is 4 smaller than its frame in both directions and starts 2 further right, so an
    // edge of 2 stays visible all round.
    panel->add<ProgressBar>("image/zhujiemian_jindutiao.png", Size{156, 12})->percent(64)->anchor(0, .5f)->pos(14, -40);
    panel->add<Label>("64.2%", 16)->outline(Edge)->pos(92, -40);
    panel->add<Button>(UIUtil::YELLOW, "前往", 18)->size(68, 34)->pos(214, -30);
    constexpr Color Colors[] = {COLOR_NEW_14, COLOR_NEW_3, COLOR_NEW_4, COLOR_NEW_11};
    for (int rank = 1; rank <= 4; ++rank) {
        // The lines stand at -94, -116, -138 and -160, and their columns at 30, 123 and 216. Each
        // line takes its colour from its rank.
        float x = 30, y = -72 - 22 * float(rank);
        for (const char* text : {"1", "独孤求败", "32.5%"})
            panel->add<Label>(text, 16, Colors[rank - 1])->outline(Edge)->pos(std::exchange(x, x + 93), y);
    }
    wait(.1);
    shot("look-6");
}

} // namespace
} // namespace zk
