/*
 * Shows what was thrown out of the guild's warehouse, newest cleaning first, with the items as
 * links that open their details. The records are asked for when the window opens and again when a
 * new day begins. Each reply is cut into rows of a few items, and fillRow writes a row as one rich
 * text whose link targets are positions in that row's list.
 */
#include "core/Date.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Day.h"
#include "module/modules/GangModule/GangItemName.h"
#include "module/modules/GangModule/popModule/GangPopup.h"
#include "module/util/ItemTips.h"
#include "module/util/Palette.h"
#include "protocol/GuildWarehouse.h"

#include <charconv>

namespace zk {

using namespace Palette;

namespace {
constexpr Size WindowSize{640, 520};
constexpr std::size_t ItemsInRow = 5;
constexpr float RowWidth = 596, RowHeight = 136, TimeX = 16, ItemsX = 196, Margin = 3;
constexpr std::string_view Bracket = "#a2501e";
} // namespace

// What the daily cleaning has thrown out of the guild's warehouse.
class GangCleanRecordModule : public GangPopup {
protected:
    void registerAll(bool isRegister) override {
        GangPopup::registerAll(isRegister);
        registerCmd(&GangCleanRecordModule::onGCGetWarehouseCleanRecordRsp, isRegister);
        addEvent(EventName::NEW_DAY, &GangCleanRecordModule::ask, isRegister); // with which the warehouse is cleaned
    }
    void doLoad(const Data& loadData) override {
        GangPopup::doLoad(loadData);
        // Rows from an earlier load would otherwise be shown in the new list until the reply
        // comes.
        _rows.clear();
        auto* window = addWindow(WindowSize, "", WindowType::SpecialLevel, {.showContentBg = true});
        window->add<Label>("日志最长保留7天", 18, COLOR_Q_2)->pos(0, 226);
        _list = window->add<ListView>(Size{RowWidth, 440}, RowHeight)->anchor(.5f, 1)->pos(0, 204);
        _list->rows({this, [this] { return int(_rows.size()); }}, {this, &GangCleanRecordModule::fillRow});
        ask();
    }

private:
    void ask() { request(CGGetWarehouseCleanRecordReq{}); }
    // One row of the list, not one cleaning: a long cleaning fills several of these, and time is
    // empty in the later ones.
    struct Cleaned {
        std::string time{}; // with the first row of each cleaning
        std::vector<Ref<ItemData>> items{};
    };

    // The latest first, each on as many rows as it needs.
    void onGCGetWarehouseCleanRecordRsp(const GCGetWarehouseCleanRecordRsp& answer) {
        _rows.clear();
        for (auto each = answer.cleanRecord.rbegin(); each != answer.cleanRecord.rend(); ++each) {
            const auto& [time, cleaning] = *each;
            for (std::size_t i = 0; i < cleaning.list.size(); ++i) {
                // Twelve items make rows of 5, 5 and 2, and only the one begun at i = 0 gets the
                // time. As i = 0 opens a row before anything is added, back() is valid below and
                // no row mixes two cleanings. A cleaning without items leaves no row.
                if (i % ItemsInRow == 0) _rows.push_back({i ? "" : Date(time).format("%Y.%m.%d ") + "清理:"});
                _rows.back().items.push_back(gangRecordItem(cleaning.list[i].item, cleaning.list[i].immExtraAttr));
            }
        }
        _list->show();
    }

    void fillRow(ListRow& row) {
        const Cleaned& cleaned = _rows[std::size_t(row.index()) - 1];
        std::string text;
        for (std::size_t i = 0; i < cleaned.items.size(); ++i) {
            const ItemData& item = *cleaned.items[i];
            // The item's position in this row, as text, is handed to gangItemName for the link;
            // the handler below reads it back. A line break goes before every item but the first.
            text.append(text.empty() ? "" : "\n").append(Bracket) += "【" + gangItemName(item, std::to_string(i));
            text += gangItemGrowth(item);
            text.append(Bracket) += "】*" + std::to_string(item.getCount());
        }
        row.removeChildren();
        auto* items = row.add<RichText>(text, 18)->lineSpacing(6)->anchor(0, 0)->pos(ItemsX, Margin);
        // Captures its own copy of the item references, so a link still finds its items after a
        // new reply has cleared _rows.
        items->onLink({this, [items = cleaned.items](const LinkEvent& link) {
                           // Starts out of range on purpose: from_chars leaves it unchanged when
                           // the target is no number, and the test below then ignores the tap. In
                           // a row of five, "2" opens the third item, while a failed parse leaves
                           // 5.
                           std::size_t at = items.size();
                           std::from_chars(link.target.data(), link.target.data() + link.target.size(), at);
                           if (at < items.size()) GameUtil::clickItemDataHandler(items[at], {.hideBtn = true});
                       }});
        // The height follows the text, not RowHeight. It must be set before the label is placed,
        // which hangs from the row's top: a text 110 high gives a row of 116 and puts the time at
        // 113.
        row.size(RowWidth, items->height() + 2 * Margin);
        row.add<Label>(cleaned.time, 18, COLOR_NEW_5)->anchor(0, 1)->pos(TimeX, row.height() - Margin);
    }

    std::vector<Cleaned> _rows;
    ListView* _list = nullptr;
};
ZK_MODULE(GangCleanRecordModule)

} // namespace zk
