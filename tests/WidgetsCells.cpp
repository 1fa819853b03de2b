/*
 * Checks the cells for runes, skills and items, the number keyboard and the window for choosing an
 * item. The tests read the result back through the texts on screen, the cell number under a point,
 * or values left by callbacks. Rune grids are set up first and drawn by rendCells, at once or
 * after a delay. Cooldowns go through the player's cooldown object, which passes them on to the
 * cells on the stage.
 */
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "events/Module.h"
#include "loaddata/Common.h"
#include "module/LayerManager.h"
#include "module/common/choice/NumInputLabel.h"
#include "module/common/fight/SkillCell.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/RunesCells.h"
#include "module/util/Palette.h"
#include "state/LoginManager.h"
#include "state/player/RoleManager.h"
#include "support/SheetTest.h"

namespace zk {
namespace {

constexpr ItemId Rune = 0x20500101;
constexpr int Skill = 1002; // with a cooldown of 6 seconds

// Runes, skills and items in their cells, and the keyboard for numbers.
class Cells : public SheetTest {
protected:
    // Keys are cell numbers and start at 1; each cell gets an item object of its own.
    static std::map<int, Ref<ItemData>> runes(int count) {
        std::map<int, Ref<ItemData>> all;
        for (int i = 1; i <= count; ++i) all[i] = new ItemData(Rune);
        return all;
    }
};

TEST_F(Cells, RunesLieInRowsOrColumns) {
    // A 0 for rows or columns leaves that number to be worked out from the count; at is a point in
    // the grid, measured from its lower left corner.
    struct Case {
        int rows, columns, count;
        Size space, size;
        int cell;
        Point at;
    };
    // A cell is 86 wide and high. Ten runes in 4 columns need 3 rows: 4 * 86 + 3 * 36 = 452 by 3 *
    // 86 + 2 * 33 = 324. Cell 5 opens the middle row, at 86 + 33 + 43 = 162. With only the rows
    // given, cells run down the columns, so cell 2 is below cell 1. One row of 6 goes on to 8 when
    // there are 8 runes.
    for (const Case& c :
         {Case{0, 4, 10, {36, 33}, {452, 324}, 5, {43, 162}}, Case{2, 0, 5, {33, 33}, {324, 205}, 2, {43, 43}},
          Case{1, 6, 8, {33, 33}, {919, 86}, 8, {876, 43}}, Case{0, 0, 1, {33, 33}, {86, 86}, 1, {43, 43}}}) {
        auto* grid =
            stage()->add<RunesCells>()->setLayoutData(c.rows, c.columns, c.space)->setItemDatas(runes(c.count));
        grid->pos(-500, -150)->rendCells();
        EXPECT_EQ(grid->size(), c.size);
        EXPECT_EQ(grid->cellAt(grid->toScreen(c.at)), c.cell);
        grid->remove();
    }
}

TEST_F(Cells, RunesComeAndGo) {
    int tapped = 0;
    auto* grid = stage()->add<RunesCells>()->setLayoutData(0, 4)->setItemDatas(runes(2))->rendCells()->pos(-500, -150);
    grid->setClickFunction({_owner.get(), [&](const Ref<ItemData>&, int cell) { tapped = cell; }});
    // Counts the runes that are drawn, by the start of their names.
    auto named = [&] {
        int count = 0;
        for (const std::string& text : texts()) count += text.starts_with("烈火Lv.");
        return count;
    };
    EXPECT_EQ(named(), 2);
    // Null empties a cell, and the call gives back the number of the cell it changed.
    EXPECT_EQ(grid->updateItemData(nullptr, 1), 1);
    EXPECT_EQ(grid->updateItemData(nullptr, 2), 2);
    EXPECT_EQ(named(), 0);
    EXPECT_EQ(grid->updateItemData(new ItemData(Rune), 7), 1) << "the first free cell";
    EXPECT_EQ(named(), 1);

    // Six runes in 4 columns make two rows, so the lower left cell tapped below is number 5.
    grid->setItemDatas(runes(6))->rendCells(); // a page that is used again for more of them
    EXPECT_EQ(named(), 6);
    frame();
    tapAt(grid->toScreen({43, 43}));
    EXPECT_EQ(tapped, 5);
    shot("runes");
}

TEST_F(Cells, RunesAreDrawnLayerByLayer) {
    auto* grid = stage()->add<RunesCells>(RunesOptions{.delayRendTime = .05, .otherUrl = "word/haoyou_zi_queding.png"});
    // Runes lie in cells 1 and 2, marks are set for 1 and 3. OnRunes therefore shows one mark,
    // OnAll both, and taking away the one in cell 1 leaves one.
    grid->setLayoutData(1, 0, {33, 33}, 4)->setItemDatas(runes(2))->setOtherValueMap({1, 3})->setShowBg(true);
    // rendCells is called again before the delayed drawing of the first call has begun; the mark
    // must still appear once, not twice.
    grid->setOtherEnabled(RunesCells::Marks::OnRunes)->rendCells()->rendCells()->pos(-500, 0);
    EXPECT_FALSE(sees("烈火"));
    wait(.3);
    EXPECT_TRUE(sees("烈火"));
    auto marks = [&] {
        int count = 0;
        for (const std::string& text : texts()) count += text == "确定";
        return count;
    };
    EXPECT_EQ(marks(), 1) << "not where no rune lies";
    grid->setOtherEnabled(RunesCells::Marks::OnAll)->rendCells();
    wait(.3);
    EXPECT_EQ(marks(), 2);
    grid->setOtherByCellKey(false, 1);
    EXPECT_EQ(marks(), 1);
}

TEST_F(Cells, SkillCoolsDownAndOutlivesThePlayer) {
    enterGame();
    auto cooldowns = [] { return &the<CDManager>().getInstance(the<RoleManager>().getPlayerId()); };
    Ref<SkillCell> cell = stage()->add<SkillCell>()->setSkillData(Skill, true)->pos(0, 0);
    stage()->add<SkillCell>()->setSkillData(Skill)->pos(120, 0);
    stage()->add<SkillCell>()->setSkillData(Skill)->setGray(true)->pos(240, 0);
    // The cooldown is counted in milliseconds and the clock in seconds, hence the factor 1000.
    // What is left is rounded up: 2.4 seconds after the first wait show 3, 1.5 after the second
    // show 2.
    cooldowns()->notifyCD(Skill, 2500, the<Clock>().now() * 1000, true);
    wait(.1);
    EXPECT_TRUE(sees("3"));
    wait(.9);
    shot("skills");
    EXPECT_TRUE(sees("2"));
    // Grey hides the number but does not stop the cooldown, which shows again as soon as the grey
    // is gone.
    cell->setGray(true);
    EXPECT_FALSE(sees("2"));
    cell->setGray(false);
    EXPECT_TRUE(sees("2"));
    wait(2);
    EXPECT_FALSE(cell->isCDing());
    EXPECT_FALSE(sees("1"));

    // Fetched while the player is still known, because the lookup goes by the player's id and
    // clear() comes next.
    CDObjManager* of = cooldowns();
    Ref<ItemCell> item = stage()->add<ItemCell>();
    item->setItemData(new ItemData(0x20010001), true);
    the<RoleManager>().clear(); // back to the choice of roles, where the screens close last
    item->remove(), cell->remove();
    item = nullptr, cell = nullptr;
    // Nothing is expected of these calls but that they run through after the cells have been
    // removed and released.
    of->notifyCD(Skill, 2500, the<Clock>().now() * 1000, true);
    of->notifyCD(0x20010001, 2500, the<Clock>().now() * 1000, true);
    wait(.1);
}

TEST_F(Cells, NumbersAreTypedOnTheirKeyboard) {
    std::int64_t told = -1;
    int closed = 0;
    auto* label = stage()
                      ->add<NumInputLabel>("1000", 24.f, Palette::COLOR_NEW_5)
                      ->onChange({_owner.get(), [&](std::int64_t number) { told = number; }})
                      ->onClose({_owner.get(), [&] { ++closed; }});
    frame();
    Point number = label->toScreen({20, 10});
    // The second press comes when the first may already have opened the keyboard, and must not
    // close it again.
    for (int i = 0; i < 2; ++i) {
        press(number);
        frame();
        release(number);
        frame();
    }
    ASSERT_TRUE(the<ModuleManager>().isOpen("Keyboard")) << "a double tap opens it, too";
    shot("keyboard");
    auto keys = [&](std::string_view digits) {
        for (char digit : digits) tap(std::string(1, digit));
    };
    keys("5");
    EXPECT_EQ(label->text(), "5") << "the first digit replaces what it showed";
    // Together with the 5 these are eight digits, so the final 2 is dropped. The label groups the
    // digits with commas, the callback gets the plain number.
    keys("6789012");
    EXPECT_EQ(label->text(), "5,678,901") << "no more than seven digits";
    EXPECT_EQ(told, 5678901);
    // A tap beside the keyboard closes it, and the label tells that once.
    tapAt({20, 20});
    frame();
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(the<ModuleManager>().isOpen("Keyboard"));
    EXPECT_EQ(NumInputLabel::calculateWithCn("1.5万"), "15000");
}

TEST_F(Cells, OneOfSeveralItemsIsChosen) {
    enterGame();
    ItemId chosen = 0;
    int events = 0;
    the<EventManager>().addEventListener<ItemIdEvent>(
        EventName::SEND_SELECTED_ITEM, _owner.get(),
        [&](const ItemIdEvent& event) { chosen = event.itemId, ++events; });
    SelectItemWindowData data{
        .itemList = {0x20010001, 0x10415460, 0x200C0103, 0x20030001, 0x10115460, 0x20500101, 0x20600001}};
    // Columns lie 86 apart around the centre of the screen: column 2 of 5 is at (2 - 3) * 86 =
    // -86, column 1 of 2 at (1 - 1.5) * 86 = -43.
    auto tapCell = [&](int column, int inRow, float y) {
        tapAt(the<Scene>().centre() + Point{(float(column) - float(inRow + 1) / 2) * 86, y});
    };
    ASSERT_TRUE(open(data));
    tapCell(2, 5, 60);
    // Seven items fill a row of five and a row of two, so this is the sixth item, and it replaces
    // the choice made just before.
    tapCell(1, 2, -30);
    shot("select-item");
    tap("确定");
    EXPECT_EQ(chosen, 0x20500101u) << "the last one that was tapped";
    ASSERT_TRUE(open(data));
    // Confirming without a choice closes the window but sends no event.
    tap("确定");
    ASSERT_TRUE(open(data));
    tapCell(1, 5, 60);
    tap("取消");
    EXPECT_EQ(events, 1) << "nothing chosen, and a choice taken back";
    EXPECT_FALSE(the<ModuleManager>().isOpen("SelectItemWindow"));
}

} // namespace
} // namespace zk
