/*
 * Lays out the pieces, windows and figures that the helpers make on sheets and takes named shots
 * of them; it has no expectations of its own. The fixture enters the game and names four links
 * before a test starts. Figures that need disposing are collected in the fixture and disposed of
 * before the base is torn down. Content that isn't ready at once is given frames or time before
 * its shot.
 */
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "module/LayerManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/NpcTips.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/choice/TabBar.h"
#include "module/common/window/LinkGotoPanel.h"
#include "module/manager/RenderTextureManager.h"
#include "module/modules/CopyModule/ui/CopyFlyingStar.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "support/SheetTest.h"
#include "tables/Item.h"
#include "tables/Link.h"

namespace zk {
namespace {

// Draws everything that the helpers make into build/gallery.
class NodeHelpersGallery : public SheetTest {
protected:
    // The link names must be in place before a panel is built from them. The table counts from 1
    // and the list of names from 0, hence the - 1.
    NodeHelpersGallery() {
        enterGame();
        for (int i = 1; i <= 4; ++i)
            require<LinkConfig>().add({i, ""}).textTable = {
                {std::vector{"日常任务", "商城购买", "竞技场", "世界首领"}[std::size_t(i) - 1]}};
    }
    // The players are moved out of the field first, so it is already empty while they are disposed
    // of. The figures go before the base ends the game they were made in.
    void TearDown() override {
        for (Ref<MoviePlayer>& player : std::exchange(players, {})) player->dispose();
        for (UIUtil::ShowTips& tips : shown) tips.dispose();
        SheetTest::TearDown();
    }
    // Keeps the players that createRoleSpine returns, because TearDown has to dispose of them.
    GameUtil::MoviePlayers players;
    std::vector<UIUtil::ShowTips> shown;
};

// Shared by the row of cells and the scrolling list. The row relies on there being at least three
// entries, as it puts stars on the third.
const std::vector<Reward> Rewards{{0x20010001, 5, 1}, {0x20030001, 12, 0}, {0x200C0305, 1, 1}};

} // namespace

TEST_F(NodeHelpersGallery, Pieces) {
    Node* page = sheet();
    // The left edge of the next button. Buttons are placed by their centre, so half the width is
    // added: one 100 wide stands at -520, and the next begins at -450.
    float x = -570;
    for (auto& [images, text] : {std::pair{UIUtil::SMALL_BLUE, "小蓝"},
                                 {UIUtil::BLUE, "大蓝"},
                                 {UIUtil::YELLOW_FLOWER, "大黄"},
                                 {UIUtil::LARGE_YELLOW, "更大黄"},
                                 {UIUtil::GREEN, "大绿"},
                                 {UIUtil::CLOSE, ""},
                                 {UIUtil::HELP, ""}}) {
        auto* button = page->add<Button>(images, text);
        button->pos(x + button->width() / 2, 310);
        x += button->width() + 20;
    }
    UIUtil::createBtnEffect(page->add<Button>(UIUtil::GREEN, "看这里")->pos(530, 310));

    GameUtil::numToPic(page->add<Node>()->pos(-600, 220), 12345, NumCol::ZHANLI);
    // The same helper as above with the plus sign switched on.
    GameUtil::numToPic(page->add<Node>()->pos(-400, 220), 88, NumCol::PUTONG, 0, true);
    GameUtil::createPropIconNode(page, {{GameUtil::getPropIcon(107), "", "1200", 18, Palette::COLOR_NEW_5},
                                        {GameUtil::getPropIcon(105), "", "3.5万", 18, Palette::COLOR_NEW_6}})
        ->pos(-260, 235);
    page->add<SetNumbBar>(SetNumbOptions{.maxCount = 99, .initCount = 12, .keybord = true})->pos(100, 235);
    NodeUtil::newDoubleBtn(page, "word/jishou_zi_jishou.png", "word/jineng_zi_jineng.png", {})->pos(270, 235);

    std::vector<Ref<ItemCell>> cells;
    GameUtil::updateItemList(page->add<Node>()->pos(-600, 100), cells, Rewards);
    // Comes after updateItemList, which fills the cells; before that the list is empty.
    GameUtil::setItemCellShowStar(cells[2].get(), 3);
    auto* list = page->add<ListView>(Size{280, 70}, 64.f, ScrollView::Horizontal)->anchor(0, 0)->pos(-300, 105);
    UIUtil::addItemOnList(list, Rewards, 10, .8f);
    NodeUtil::newTwoBeStrongBtn(
        page, {{"image/icon_a.png", "强化装备", 1}, {"#main2plist/cm_but_guaji_normal.png", "挂机修炼", 2}})
        ->pos(130, 150);
    auto* cooling = page->add<Button>("#main2plist/cm_but_jineng_normal.png")->pos(340, 140);
    // A child of the button, so its position counts from the button and not from the sheet.
    NodeUtil::newSectorCDEffect(cooling, {.cdTime = 10, .abduce = 40, .progress = 70})->pos(45, 45);
    page->add<CopyFlyingStar>(FlyingStarOptions{.starPos = {520, 140}, .text = "还剩#f5a40801:30"})->setStar(2);

    page->add<NpcTips>("暂时没有记录")->pos(-480, -40);
    page->add<NpcTips>("还没有加入仙盟，快去找一个吧！", NpcTipsOptions{.scale = .8f, .linkText = "前往仙盟"})
        ->pos(-60, -40);
    UIUtil::createBubbleTalk(page, "跟我来！", UIUtil::Tail::Left)->pos(280, -60);
    UIUtil::createBubbleTalk(page, "前面有妖兽，小心。", UIUtil::Tail::Right)->pos(620, -60);
    for (int dir = 1; dir <= 4; ++dir) {
        // Directions 1 to 4 give x = -500, -200, 100 and 400. The red dot marks the exact point
        // that the navigator is meant to show.
        Point at{-500 + 300 * float(dir - 1), -210};
        page->add<Sprite>("#main2plist/zhujiemian_hongdian.png")->pos(at);
        UIUtil::addNavigator(page, at, {.dir = dir, .text = "点击这里"});
    }
    // A line that was drawn once, shown as a picture.
    the<RenderTextureManager>().addToRender(
        "line", {260, 40},
        {page,
         []() -> Ref<Node> {
             // Anchored by its corner, so the line starts just inside the 260 by 40 picture
             // instead of being centred on its origin.
             return (new Label("画好的一行字", 24.f, Palette::COLOR_NEW_6))->anchor(0, 0)->pos(10, 4);
         }},
        {page,
         [page](const std::string&, const Ref<Picture>& picture) { page->add<Sprite>(picture)->pos(-480, -330); }});
    frame();
    shot("helpers-pieces");
    // The second round is needed for the line drawn as a picture: the first draws it, and this one
    // shows the sprite made from it. The shot has the same name in both rounds.
    frame();
    shot("helpers-pieces");
}

TEST_F(NodeHelpersGallery, Windows) {
    Node* page = sheet(Color::rgb(0x35606f));
    // The close functions in this test have empty bodies, since the windows are looked at and not
    // closed.
    NodeUtil::newBgLevel2(page, {.size = {600, 400}, .title = "领取奖励", .closeFunc = {page, [] {}}})->pos(-300, 100);
    NodeUtil::newBgLevel3(page, {.title = "word/jishou_zi_jishou.png", .closeFunc = {page, [] {}}, .shield = false})
        ->pos(330, 120);
    // No row is added here for link 9. It stands in the middle so that the sheet shows how the
    // panel deals with it between named links.
    page->add<LinkGotoPanel>(std::vector{1, 2, 9, 3, 4}, Callback<void()>{page, [] {}})->pos(-100, -120);
    shot("helpers-windows");

    // From here on the pointer means the new sheet, so what follows is drawn there.
    page = sheet(Color::rgb(0x35606f));
    auto* window = NodeUtil::newBgLevel1(page, {.title = "word/jineng_zi_jineng.png", .closeFunc = {page, [] {}}});
    updateMoney(window);
    window->add<TabBar>()
        ->loadTabs({{"1",
                     {"#common2plist/beibao_jiaosehui.png", "#common2plist/beibao_jiaoseliang.png"},
                     {"word/jineng_zi_jineng.png", "word/jineng_zi_jineng.png"}},
                    {"2",
                     {"#common2plist/beibao_beibaotubiaohui.png", "#common2plist/beibao_beibaotubiaoliang.png"},
                     {"word/jishou_zi_jishou.png", "word/jishou_zi_jishou.png"}}},
                   "1")
        ->setRedPointFun(2, true);
    shot("helpers-first-level");

    page = sheet(Color::rgb(0x35606f));
    Node* band = NodeUtil::newObtainBBg(page, "word/shizhuang_huodexinshizhuang.png", {});
    players = GameUtil::createRoleSpine(band->add<Node>()->pos(0, -130), {.scale = .6f});
    shown.push_back(UIUtil::createRoleSpineShowTips(page, {-470, 0}, {.career = 2}));
    // The figure is named in the item's row before the next line builds the tips from that item.
    require<ItemShowConfig>().add({0x20700001, ""}).movieList = {"70110001"};
    shown.push_back(UIUtil::createSpineShowTips(page, {470, 0}, 0x20700001));
    // Gives the figures time to appear before the shot.
    wait(.5);
    shot("helpers-figures");
}

} // namespace zk
