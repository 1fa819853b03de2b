/*
 * Lays out one territory's facts from top to bottom in a window whose height follows the number of
 * score rewards. A cursor, _y, starts near the top edge; each helper draws at it and then moves it
 * down, so the order of the calls in doLoad is the order on the screen. The data is complete when
 * the page opens and isn't updated afterwards.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/modules/CopyModule/GangBattle/GangBattlePages.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"

namespace zk {

using namespace Palette;

namespace {

constexpr float Width = 500, Left = -206, CellStep = 106, RowStep = 80, CellScale = .9f;
constexpr std::size_t CellsOfRow = 4;

// Tells who holds a territory, what it gives, and when it is fought for again.
class GangBattleRoomInfoPage : public BasePage {
public:
    using BasePage::BasePage;

protected:
    void doLoad(const Data& loadData) override {
        const auto& data = loadData.as<GangBattleRoomInfoData>();
        // Rounds up to whole rows: five items give (5 + 3) / 4 = 2 rows and a height of 606, none
        // give 0 rows and 446. The daily items don't count in the height; a second row of them
        // would need more than the fixed part provides.
        std::size_t rows = (data.scoreItems.size() + CellsOfRow - 1) / CellsOfRow;
        float height = 446 + RowStep * float(rows);
        auto* window = NodeUtil::newBgLevel2(
            _root.get(), {.size = {Width, height}, .title = data.title, .closeFunc = data.closeFunc});
        Rect room = window->area();
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{room.width, room.height})->pos(room.middle());
        _in = window->add<Node>()->pos(0, room.middle().y);
        // Relative to _in, which sits at the middle of the window's inner area. It must be set
        // before the first addLine.
        _y = room.height / 2 - 24;
        addLine("copy_new_zhanlingxianmeng", data.gangName);
        addLine("copy_new_xianmengmengzhu", data.playerName);
        addLine("copy_new_meirifuli", L("copy_new_banghuifuli"));
        addCells(data.dailyItems);
        // Here the colon is added by hand, and the value is empty because the cells below take its
        // place.
        addLine("copy_new_bossjifenjiangli", "", "：");
        addCells(data.scoreItems);
        addLine("copy_new_zhengduoxianmeng", "");
        addRivals(data.gangName1, data.gangName2);
        _in->add<Label>(L("copy_new_xiacilingdizhankaishi"), 18, COLOR_NEW_6)->pos(0, _y);
        _in->add<Label>(data.timeTxt, 18, COLOR_Q_3)->pos(0, _y - 26);
    }

private:
    // Puts the value right behind the measured caption and then steps 30 down.
    void addLine(std::string_view key, const std::string& value, std::string_view colon = "") {
        auto* label = _in->add<Label>(L(key) + std::string(colon), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, _y);
        _in->add<Label>(value, 18, COLOR_NEW_5)->anchor(0, .5f)->pos(Left + label->width(), _y);
        _y -= 30;
    }
    // Fills rows of four from the left. The fifth item, i = 4, falls in column 0 of row 1, 80
    // below the first. The cells hang from their top left corner, hence the 14 up from the line's
    // middle. Afterwards the cursor moves past the rows: 164 for five items, only 4 for an empty
    // list.
    void addCells(const std::vector<Reward>& items) {
        for (std::size_t i = 0; i < items.size(); ++i) {
            auto* cell = _in->add<ItemCell>(items[i])->setShowQualityEffect(true)->scale(CellScale);
            cell->anchor(0, 1)->pos(Left + CellStep * float(i % CellsOfRow), _y + 14 - RowStep * float(i / CellsOfRow));
        }
        _y -= RowStep * float((items.size() + CellsOfRow - 1) / CellsOfRow) + 4;
    }
    // The left name ends at -30 and the right one begins at 30, so both grow away from the sign
    // between them. Cut to 180, they reach at most 210 from the middle, within the half width of
    // 250.
    void addRivals(const std::string& odd, const std::string& even) {
        constexpr float Beside = 30, Widest = 180;
        _in->add<Sprite>("word/xianmenglingdi_zi_vs.png")->pos(0, _y);
        for (bool isOdd : {true, false})
            _in->add<Label>(GameUtil::getStringByWidth(isOdd ? odd : even, Widest, 18), 18, COLOR_NEW_5)
                ->anchor(isOdd ? 1 : 0, .5f)
                ->pos(isOdd ? -Beside : Beside, _y);
        _y -= 34;
    }

    Node* _in = nullptr;
    float _y = 0; // of the next line
};

} // namespace
ZK_PAGE(GangBattleRoomInfoPage)
} // namespace zk
