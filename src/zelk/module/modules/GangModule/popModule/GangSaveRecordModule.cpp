/*
 * Lists the moves in and out of the guild's warehouse, newest first. Loading builds an empty list
 * and sends a request; the answer replaces _moves, sorts it and shows the list, whose rows are
 * then filled from _moves by position. A new day sends the same request again, so an open window
 * follows the daily cleaning.
 */
#include "core/Date.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Day.h"
#include "module/modules/GangModule/GangItemName.h"
#include "module/modules/GangModule/popModule/GangPopup.h"
#include "module/util/GameUtil.h"
#include "module/util/ItemTips.h"
#include "module/util/Palette.h"
#include "protocol/GuildWarehouse.h"
#include "protocol/ObjType.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {
constexpr Size WindowSize{760, 520}, Row{716, 38};
// The x values are measured from the left edge of a row, TitleY from the middle of the window.
constexpr float TitleY = 226, TimeX = 14, NameX = 196, FlagX = 372, ItemX = 432;
// The flag of a move into the warehouse; a move with another flag is shown as taken out.
constexpr int Saved = 1;
} // namespace

// Who has put something into the guild's warehouse, and who has taken something out.
class GangSaveRecordModule : public GangPopup {
protected:
    void registerAll(bool isRegister) override {
        GangPopup::registerAll(isRegister);
        registerCmd(&GangSaveRecordModule::onGCAskWareRewordRsp, isRegister);
        addEvent(EventName::NEW_DAY, &GangSaveRecordModule::ask, isRegister); // with which the warehouse is cleaned
    }
    void doLoad(const Data& loadData) override {
        GangPopup::doLoad(loadData);
        // Emptied before the list is built, so that its row count starts at 0 and not with the
        // moves of an earlier load.
        _moves.clear();
        auto* window = addWindow(WindowSize, "", WindowType::SpecialLevel, {.showContentBg = true});
        window->add<Sprite>("#common2plist/tongyong_biaotilan_c.png")->pos(0, TitleY);
        window->add<Label>("存取记录", 20, COLOR_NEW_5)->pos(0, TitleY);
        _list = window->add<ListView>(Size{Row.width, 436}, Row.height)->anchor(.5f, 1)->pos(0, 200);
        _list->rows({this, [this] { return int(_moves.size()); }}, {this, &GangSaveRecordModule::fillRow});
        ask();
    }

private:
    void ask() { request(CGAskWareRewordReq{}); }
    void onGCAskWareRewordRsp(const GCAskWareRewordRsp& answer) {
        // Each answer is the whole record and takes the place of the last one; nothing is merged.
        _moves = answer.rewords;
        // Descending by time. Being stable, the sort keeps moves of the same time in the order in
        // which the server sent them.
        std::ranges::stable_sort(_moves, std::greater(), &GuildWarehouseMove::time);
        _list->show();
    }

    void fillRow(ListRow& row) {
        // Rows count from 1, so row 1 shows _moves[0].
        const GuildWarehouseMove& move = _moves[std::size_t(row.index()) - 1];
        Ref<ItemData> item = gangRecordItem(move.item, move.immExtraAttr);
        bool isSaved = move.flag == Saved;
        // A row can be filled more than once, so what it held before must go first or the texts
        // would pile up.
        row.removeChildren();
        // Odd rows get a background strip, which tells neighbouring rows apart.
        if (row.index() % 2) row.add<Sprite9>("word/zinv_jiluxingxidi.png", Row)->anchor(0, 0);
        auto add = [&row](std::string_view text, float x, Color color) {
            row.add<Label>(text, 18, color)->anchor(0, .5f)->pos(x, Row.height / 2);
        };
        add(Date(move.time).format("%Y.%m.%d  %H:%M"), TimeX, COLOR_NEW_5);
        // The name is cut to the room before the next column less a gap of 10: 372 - 196 - 10 =
        // 166.
        add(GameUtil::getStringByWidth(move.name, FlagX - NameX - 10, 18), NameX, COLOR_NEW_6);
        add(isSaved ? "存入" : "取出", FlagX, isSaved ? COLOR_Q_3 : COLOR_Q_6);
        std::string text = gangItemName(*item, "item") + gangItemGrowth(*item);
        // The count is left out just for growth equipment without a level. Five pieces of an
        // ordinary item end in "*5".
        if (!ObjType::isGrowthEquip(item->getItemId()) || item->getLevel() > 0)
            text += "*" + std::to_string(item->getCount());
        // The link handler holds its own reference to the item, which therefore outlives this call
        // and is there when the link is tapped.
        row.add<RichText>(text, 18)
            ->anchor(0, .5f)
            ->pos(ItemX, Row.height / 2)
            ->onLink({this, [item] { GameUtil::clickItemDataHandler(item, {.hideBtn = true}); }});
    }

    std::vector<GuildWarehouseMove> _moves;
    ListView* _list = nullptr;
};
ZK_MODULE(GangSaveRecordModule)

} // namespace zk
