/*
 * Lays out widgets, windows, cells and movies on empty sheets and saves pictures of them for
 * somebody to look at. sheet() gives a fresh page whose origin is the middle, caption() writes a
 * heading on it, and shot() stores what is drawn at that moment, so everything has to be placed
 * before it. Only the last test has checks of its own; it goes through a whole table of figures
 * and fails when something is logged while they load.
 */
#include "base/Log.h"
#include "base/Resources.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/DigitText.h"
#include "engine/EditBox.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Movie.h"
#include "engine/PageView.h"
#include "engine/ProgressBar.h"
#include "engine/ProgressTimer.h"
#include "engine/RichText.h"
#include "engine/Shapes.h"
#include "engine/Slider.h"
#include "engine/Sprite.h"
#include "module/LayerManager.h"
#include "module/common/GuideNodes.h"
#include "module/common/choice/NumInputLabel.h"
#include "module/common/choice/UIComboBox.h"
#include "module/common/choice/UIDownListBox.h"
#include "module/common/fight/HPBars.h"
#include "module/common/fight/SkillCell.h"
#include "module/common/item/IconCell.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/MoneyBar.h"
#include "module/common/item/RunesCells.h"
#include "module/common/tree/UITree.h"
#include "module/common/window/BgPage.h"
#include "module/common/window/PopWindow.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "support/SheetTest.h"
#include "tables/Item.h"

#include <set>
#include <sstream>

namespace zk {
namespace {

// Draws every widget with sample content into build/gallery: the place to see what there is and how it looks.
class Gallery : public SheetTest {};

TEST_F(Gallery, Controls) {
    Node* page = sheet();
    caption({-620, 330}, "按钮");
    float x = -560;
    // Three buttons stand at -560, -380 and -200, which leaves x at -20. The 35 added below moves
    // the next row of states to 15, 230 and 445.
    for (auto& images : {UIUtil::YELLOW_FLOWER, UIUtil::YELLOW, UIUtil::BLUE}) {
        page->add<Button>(images, "确定")->pos(x, 285);
        x += 180;
    }
    x += 35;
    page->add<Button>(UIUtil::BLUE, "不可用")->enabled(false)->pos(x, 285);
    auto* marked = page->add<Button>(UIUtil::BLUE, "有提示")->pos(x + 215, 285);
    UIUtil::updateObjRedWid(marked, true);
    page->add<Button>(UIUtil::BLUE, "灰色")->grey(true, true)->pos(x + 430, 285);

    caption({-620, 230}, "勾选与页签");
    page->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png", "不再提示")
        ->labelColor(Palette::COLOR_NEW_5)
        ->pos(-590, 190);
    page->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png", "自动使用")
        ->labelColor(Palette::COLOR_NEW_5)
        ->selected(true)
        ->pos(-440, 190);
    // The callbacks of the tabs and boxes on this sheet are empty, since only their looks matter
    // here.
    auto* tabs = page->add<TabGroup>(std::vector<std::string>{"全部", "装备", "材料"},
                                     TabGroupLook{.off = "#common2plist/cm_but_xialahongbai_normal.png",
                                                  .on = "#common2plist/cm_but_xialahongbai_pressed.png",
                                                  .offColor = Palette::COLOR_NEW_5,
                                                  .onColor = Palette::COLOR_NEW_6,
                                                  .inRow = true,
                                                  .tabSize = {110, 46}},
                                     Callback<void(int)>());
    tabs->select(2);
    tabs->pos(-280, 190);

    caption({-620, 140}, "选择框");
    auto* combo = page->add<UIComboBoxEx>(ComboBoxOptions{.texts = {"紫色以下", "橙色以下", "红色以下"},
                                                          .listItemTextColors = {{2, Palette::COLOR_NEW_3}}},
                                          Callback<void(int)>())
                      ->pos(-540, 100);
    // The first box only looks pressed, while the next two have their lists opened, so closed and
    // open states land on one picture.
    combo->setButtonSelected(true);
    page->add<UIComboBox>(PlainComboBoxOptions{.texts = {"战士", "法师", "弓手"}}, Callback<void(int)>())
        ->pos(-420, 100)
        ->showList();
    auto* down = page->add<UIDownListBox>(DownListOptions{.texts = {"一阶", "二阶", "三阶", "四阶", "五阶"}},
                                          Callback<void(int)>())
                     ->pos(-140, 100);
    down->showList();
    down->addButtonRedState(2);

    caption({160, 140}, "数字与进度");
    page->add<DigitText>("1234567890", NumCol::YUANBAOA)->pos(220, 100);
    auto* bar = page->add<UIMultiHPBar>()->pos(390, 100);
    bar->initBar(5000, 10);
    bar->setHp(3400);
    page->add<DigitText>("+8888", NumCol::ADDEXP)->pos(220, 60);
    page->add<DigitText>("65432", NumCol::ZHANLI)->pos(400, 60);
    page->add<NumInputLabel>("12", 20.f, Palette::COLOR_NEW_5)->pos(250, 20);

    caption({-620, -90}, "树");
    // Anchored at its lower left corner, so the position is that corner and not the middle.
    auto* tree = page->add<UITree>(Size{220, 240})->anchor(0, 0)->pos(-620, -350);
    for (std::string name : {"武器", "防具"}) {
        // appendNode() returns the new row, and the rows of the second level are hung on that.
        auto* row = tree->appendNode(new TreeNode({200, 60}, UIUtil::BLUE, name));
        for (std::string level : {"一阶", "二阶"})
            row->appendNode(new TreeNode({190, 50}, UIUtil::YELLOW, level + name));
    }
    tree->setSelectedNode({1});

    caption({-360, -90}, "文字");
    // Marks inside the text change it from there on: a # with six digits sets the colour,
    // <line:more> begins a link and <fs24> sets the size, with 18 to start from. The two literals
    // are joined by the language, so the <fs16> split between them is whole again.
    page->add<RichText>("#4e6070攻击提升#e06a00128点#4e6070，<line:more>查看详情#4e6070。\n<fs24>第二行更大一些，\n<"
                        "fs16>第三行小一些。",
                        18.f)
        ->anchor(0, 1)
        ->pos(-360, -110);
    page->add<Label>("带描边的标题", 30.f, Palette::COLOR_NEW_12)
        ->outline(Palette::COLOR_NEW_6, 2)
        ->anchor(0, .5f)
        ->pos(-360, -230);
    page->add<EditBox>(Size{240, 40}, "#common2plist/tongyong_xianshikuang.png")->pos(-240, -290);

    caption({160, -90}, "列表");
    struct Rows : Object {};
    // A thousand rows of 50 in a view 220 high: about five are in sight, which shows that a long
    // list can be filled through its callbacks.
    page->add<ListView>(Size{260, 220}, 50.f)
        ->anchor(0, 0)
        ->pos(160, -330)
        ->rows({_owner.get(), [] { return 1000; }},
               {_owner.get(), [](ListRow& row) {
                    // Rows are used again for other indexes. Their children are built only once,
                    // when the row is new; after that just the text is changed, found by its name.
                    // Adding children on every call would pile them up.
                    if (row.isNew()) {
                        row.add<Sprite9>("#common2plist/cm_but_xialahongbai_normal.png", Size{256, 46})->pos(130, 25);
                        row.add<Label>("", 20.f, Palette::COLOR_NEW_5)->name("text")->anchor(.5f, .5f)->pos(130, 25);
                    }
                    row.child<Label>("text")->text("第" + std::to_string(row.index()) + "行");
                }});
    wait(.1);
    shot("controls");
    page->removeChildren();
}

TEST_F(Gallery, Windows) {
    Node* page = sheet();
    // The close handlers do nothing, as nobody closes these windows. A title may be plain text,
    // empty or the path of a picture, and the windows here show each kind.
    page->add<Window>(Size{400, 300}, "公告", WindowType::SecondLevel)->onClose({_owner.get(), [] {}})->pos(-420, 180);
    page->add<Window>(Size{400, 300}, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true})
        ->onClose({_owner.get(), [] {}})
        ->pos(0, 180);
    page->add<Window>(Size{400, 300}, "word/jishou_zi_jishou.png", WindowType::SecondLevelNew)
        ->onClose({_owner.get(), [] {}})
        ->pos(420, 180);
    page->add<Window>(Size{400, 300}, "word/jishou_zi_jishou.png", WindowType::PlatformType)
        ->onClose({_owner.get(), [] {}})
        ->pos(-420, -170);
    auto* asks =
        page->add<PopWindow>(PopWindowOptions{.winSize = {400, 220}, .btnMode = PopWindowOptions::Both})->pos(0, -170);
    // A child of the pop-up, so its position counts from there and not from the sheet.
    asks->add<Label>("是否花费100元宝？", 20.f, Palette::COLOR_1)->anchor(.5f, .5f)->pos(0, 20);
    page->add<GuideHuman>(GuideHumanOptions{.humanPos = {440, -150}, .text = "点击这里，#e06a00强化#4e6070你的装备！"});
    wait(.1);
    shot("windows");
    // A new sheet, because a window of this size would cover the small ones.
    sheet()->add<Window>(Size{1160, 660}, "word/jishou_zi_jishou.png")->onClose({_owner.get(), [] {}});
    shot("window-first-level");
    sheet()->add<Window>(Size{100, 100}, "word/jishou_zi_jishou.png", WindowType::BgLevel)->onClose({_owner.get(), [] {
                                                                                                     }});
    shot("window-bg-level");
    // Icon and word, each in its normal and its pressed state.
    BgTab pictures{"image/zudui_icon_normal_1.png", "image/zudui_icon_pressed_1.png",
                   "word/fubendating_zi_normal_1.png", "word/fubendating_zi_pressed_1.png"};
    Ref<BgPage> tabbed = new BgPage(sheet());
    // Two tabs made of pictures and two of plain words, one short and one long, to compare them in
    // one column. One tab is selected and another gets a red mark.
    tabbed->load({.closeFunc = {_owner.get(), [] {}},
                  .tabList = {pictures, pictures, {.wordNormal = "活动"}, {.wordNormal = "活动副本"}},
                  .selectIndex = 1});
    tabbed->setTabRed(3, true);
    wait(.1);
    shot("window-tabbed");
    tabbed->dispose();
}

TEST_F(Gallery, Cells) {
    enterGame();
    Node* page = sheet();
    caption({-620, 330}, "物品");
    float x = -610, y = 230;
    // One cell for each quality from 1 to 8, starting at -610 in steps of 90. The loop leaves x at
    // 110, where the three empty cells go on.
    for (int quality = 1; quality <= 8; ++quality, x += 90) {
        constexpr ItemId items[] = {0x20010001, 0x10415460, 0x200C0103, 0x20030001,
                                    0x10115460, 0x20500101, 0x20600001, 0x20700001};
        // The array starts at 0, hence quality - 1. The count is the square, from 1 to 64, to show
        // one and two digits, and the odd qualities are bound.
        auto* cell =
            page->add<ItemCell>(items[quality - 1],
                                ItemCellParam{.count = quality * quality, .bind = quality % 2, .quality = quality})
                ->pos(x, y);
        // Each further mark gets a cell of its own, so that none hides another; quality 1 stays
        // plain for comparison.
        if (quality == 2) cell->setRedWig(true);
        if (quality == 3) cell->setBetterIcon(true);
        if (quality == 4) cell->setRedShader(true);
        if (quality == 5) cell->showLeftTopTips("限时");
        if (quality == 6) cell->showRightBottomTips("已满");
        if (quality == 7) cell->showSelectIcon()->updateSelectIconFlag(true);
        if (quality == 8) cell->setTrendFlag(true);
    }
    // The background has to be kept by the flag, as the cell holds no item.
    page->add<ItemCell>()->setBgShowAlways(true)->clear()->pos(x, y);
    page->add<ItemCell>()->showAddSymbol({_owner.get(), [] {}})->pos(x + 90, y);
    page->add<ItemCell>()->showLockSymbol()->pos(x + 180, y);

    caption({-620, 190}, "图标");
    x = -570;
    // The same picture six times: the first is bare, the others carry a dot, a number of one
    // digit, one of two, a time and the activity mark.
    for (int i = 0; i < 6; ++i, x += 100) {
        auto* cell = page->add<IconCell>(IconCellData{.name = "zhujiemian_zi_renwubai.png"}, i)->pos(x, 110);
        if (i == 1) cell->showDot();
        if (i == 2) cell->showNumber(5);
        if (i == 3) cell->showNumber(12);
        if (i == 4) cell->setTopText("12:30:00");
        if (i == 5) cell->addActivityTips();
    }
    caption({60, 190}, "技能");
    for (int i = 0; i < 5; ++i) page->add<SkillCell>()->setSkillData(1001 + i)->pos(120 + float(i) * 105, 110);
    caption({-620, 30}, "符文");
    std::map<int, Ref<ItemData>> runes;
    // Keys run from 1 to 6, and two kinds of rune take turns: 0x20500101 on the odd ones,
    // 0x20500202 on the even.
    for (int i = 1; i <= 6; ++i) runes[i] = new ItemData(i % 2 ? 0x20500101 : 0x20500202);
    // Layout and items are set first; rendCells() then builds the cells from them.
    page->add<RunesCells>(RunesOptions{.showDesc = true})
        ->setLayoutData(0, 5, {33, 60})
        ->setItemDatas(runes)
        ->setShowBg(true)
        ->rendCells()
        ->pos(-400, -170);
    wait(.1);
    shot("cells");
}

TEST_F(Gallery, Sliders) {
    Node* page = sheet();
    caption({-620, 330}, "滑条、开关、翻页");
    // Three positions of one slider: at 4, untouched, and at 10, the end of its range.
    page->add<Slider>(212.f, 10.f)->pos(-450, 260)->set(4);
    page->add<Slider>(212.f, 10.f)->pos(-150, 260);
    page->add<Slider>(212.f, 10.f)->pos(150, 260)->set(10);
    page->add<Switch>(true)->pos(350, 260);
    page->add<Switch>()->pos(450, 260);
    auto* pages = page->add<PageView>(Size{500, 300})->pos(0, 0);
    for (const char* name : {"左页", "右页"}) {
        auto* one = new Node;
        one->add<Sprite9>("#common2plist/tongyong_baidiban.png", Size{480, 280});
        one->add<Label>(name, 40.f, Palette::COLOR_NEW_5);
        pages->addPage(one);
    }
    // Takes screen coordinates, where 640, 360 is the middle of the pages. It pulls 200 to the
    // left, two fifths of a page.
    drag({640, 360}, {440, 360}, .1);
    // So short a wait catches the pages while they still move, with parts of both in sight; the
    // longer one after the picture lets them come to rest.
    wait(.05);
    shot("sliders");
    wait(.5);
}

TEST_F(Gallery, Movies) {
    Node* page = sheet();
    // A global switch, so it is set back at the end, or the tests that run later would inherit it.
    DEBUG = 1;
    float x = -560;
    for (auto [id, action] :
         {std::pair{0x10110001u, 2}, {0x10210005u, 6}, {0x10320002u, 2}, {0x50000004u, 22}, {0x70110003u, 4}}) {
        Movie* movie = page->add<Movie>(id, action, 2);
        // The position is the middle of the movie, so half its width is added to make it begin at
        // x. The next begins 20 further on, but a narrow one counts as 160 to leave room for its
        // caption: a width of 90 moves x by 180, one of 300 by 320.
        float width = movie->entry().rect.width;
        movie->pos(x + width / 2, -200)->play(0);
        // The label is read from the entry that the movie uses, not from the numbers asked for.
        caption({x, -280}, movie->movieName().digits() + " " + std::to_string(movie->entry().action) + "_" +
                               std::to_string(movie->entry().direction));
        x += std::max(width, 160.f) + 20;
    }
    wait(.3);
    shot("movies");
    DEBUG = 0;
}

// All that "figure/figures.tsv" names, with the first movie that shows it: build/gallery/figures-1.png and on.
TEST_F(Gallery, Figures) {
    // A sheet holds 55 figures, and 11 cells of 115 by 5 of 142 cover 1265 by 710.
    constexpr int Columns = 11, Rows = 5;
    constexpr Size Cell{115, 142};
    std::string log;
    // Collects whatever is logged while the figures load. The sink refers to the local string, so
    // the former one must be put back before the test ends.
    LogSink before = setLogSink([&log](std::string_view line) { log += std::string(line) + "\n"; });
    // A table that can't be read counts as empty; the check for more than 100 pictures then fails.
    std::istringstream rows(readFile(resourcePath("figure/figures.tsv")).value_or(""));
    std::set<std::string> seen;
    Node* page = nullptr;
    for (std::string row; std::getline(rows, row);) {
        // The digits end at the first tab and the picture at the second, if there is one. Every
        // row needs the first tab, since without it the second substr() would start beyond the end
        // and throw.
        std::string digits = row.substr(0, row.find('\t')), picture = row.substr(digits.size() + 1);
        picture = picture.substr(0, picture.find('\t'));
        // Several movies can share a picture; insert() reports false for one already seen, so only
        // the first of them is drawn.
        if (!seen.insert(picture).second) continue;
        // The new picture is already in the set, hence the - 1: the first gets place 0, the 55th
        // place 54, and the 56th place 0 again, on a new sheet.
        int place = int(seen.size() - 1) % (Columns * Rows);
        if (place == 0) page = sheet();
        // Short numbers are filled up with zeros on the right, so "1011" becomes "10110000".
        digits.resize(8, '0');
        Movie* movie = page->add<Movie>(MovieName("0x" + digits), 2, 1);
        // The box is widened, a width of 60 counting as 100, and the lower limits keep an empty
        // box from causing a division by zero.
        Size its{std::max(40.f, movie->box().width / .6f), std::max(60.f, movie->box().height)}; // with its wings
        // Shrinks but never enlarges. The room is 102 high and 125 wide: a figure that counts as
        // 200 by 204 gets the smaller of .625 and .5, so .5.
        float fit = std::min({1.f, (Cell.height - 40) / its.height, (Cell.width + 10) / its.width});
        // Places fill a row from left to right and then go down: place 12 is column 1 of row 1, at
        // -485, 84.
        Point at{-600 + float(place % Columns) * Cell.width, 226 - float(place / Columns) * Cell.height};
        movie->scale(fit)->pos(at.x + Cell.width / 2 - 20, at.y);
        caption(at + Point{-10, -12}, digits);
        // Taken when the last place is filled, so the size of the set divides evenly: 55 gives
        // figures-1, 110 gives figures-2.
        if (place == Columns * Rows - 1) shot("figures-" + std::to_string(seen.size() / (Columns * Rows)));
    }
    // Saves the sheet that was begun but not filled. If the last one was just full, this shows it
    // a second time.
    shot("figures-last");
    setLogSink(std::move(before));
    EXPECT_GT(seen.size(), 100u);
    EXPECT_EQ(log, "") << "a picture is missing";
}

} // namespace
} // namespace zk
