/*
 * Walks the game's config tables and checks that each id by which a row names a row of the link,
 * icon, function or item table, in the fields looked at here, leads to a row that exists.
 */
#include "core/Tables.h"
#include "tables/Copy.h"
#include "tables/Equip.h"
#include "tables/Item.h"
#include "tables/Link.h"
#include "tables/Main.h"
#include "tables/Shop.h"

#include <gtest/gtest.h>

namespace zk {
namespace {

// Rows of one table name rows of others by their ids, and each feature writes its own.
TEST(Rows, LeadToRowsThatAreThere) {
    Client client;
    // An id of 0 means that the row names nothing and passes. A miss is reported without ending
    // the test, so one run lists all the broken ids together with the rows that hold them.
    auto expect = [](auto& table, auto id, std::string_view whose, const TableKey& key) {
        EXPECT_TRUE(!id || table.find(id)) << whose << " " << key.number << " names " << id;
    };
    auto& links = require<LinkConfig>();
    auto& icons = require<MainIconConfig>();
    auto& functions = require<FuncConfig>();
    auto& items = require<ItemConfig>();
    for (auto& [key, icon] : icons) {
        expect(functions, icon.funcId, "icon", key);
        expect(icons, icon.parentId, "icon", key);
        for (int child : icon.iconList) expect(icons, child, "icon", key);
    }
    for (auto& [key, activity] : require<CopyActConfig>()) {
        expect(functions, activity.funcId, "activity", key);
        expect(icons, activity.iconId, "activity", key);
        expect(links, activity.linkId, "activity", key);
    }
    for (auto& [key, notice] : require<MainActIconConfig>()) expect(links, notice.linkId, "notice", key);
    for (auto& [key, herald] : require<HeraldConfig>()) expect(functions, herald.funcId, "herald", key);
    for (auto& [key, goods] : require<ShopConfig>()) expect(items, goods.itemId, "goods", key);
    for (auto& [key, item] : items)
        for (int way : item.source) expect(links, way, "item", key);
    for (auto& [key, slot] : require<EquipSourceConfig>())
        for (int way : slot.source) expect(links, way, "slot", key);
    // Empty tables would pass the loops unseen, so this makes sure that rows were loaded.
    EXPECT_GT(links.size() + icons.size() + items.size(), 300u);
}

} // namespace
} // namespace zk
