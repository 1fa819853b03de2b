/*
 * Turns changes of items and properties into checks of red dots, spread over time. The constructor
 * builds tables from the configuration that lead from an item id, a masked id or a property to the
 * types concerned. Items go straight to pushAndCheckRedData, while properties are first gathered
 * for half a second. From the queue checkRedWidget takes one type per tick and calls the function
 * registered for it.
 */
#include "module/manager/RedWidgetManager.h"

#include "base/Log.h"
#include "core/Tables.h"
#include "tables/Main.h"

#include <algorithm>
#include <charconv>

namespace zk {

ZK_MANAGER(RedWidgetManager)

namespace {

constexpr std::string_view PropTimer = "RedWidgetManager_delay_checkProp",
                           CheckTimer = "RedWidgetManager_checkRedWidget";
constexpr double PropDelay = .5, CheckInterval = 1;

// The whole text must be digits of base 16: "1f" gives 31, but "0x1f" gives nothing, as from_chars
// takes no prefix and stops at the x.
std::optional<std::int64_t> fromHex(std::string_view text) {
    std::int64_t value = 0;
    auto end = text.data() + text.size();
    auto read = std::from_chars(text.data(), end, value, 16);
    if (text.empty() || read.ec != std::errc() || read.ptr != end) return {};
    return value;
}

} // namespace

RedWidgetManager::RedWidgetManager() {
    for (auto& [key, row] : require<RedPointItemsConfig>()) {
        auto type = RED_TYPE(row.redType);
        for (std::int64_t item : row.itemIdList) _items2TypeMap.emplace(item, type);
        for (int prop : row.propTypeList) _propType2TypeMap.emplace(prop, type);
        // Both are needed for a rule on a group of ids. The row's lists above count even without
        // them.
        if (row.andKey.empty() || row.andResult.empty()) continue;
        auto mask = fromHex(row.andKey), result = fromHex(row.andResult);
        if (!mask || !result) {
            WRITE_ERROR("cfg.main.redpointitemsconfig: " + row.andKey + " or " + row.andResult +
                            " is no hexadecimal number",
                        "RedWidgetManager");
            continue;
        }
        _masks.insert(*mask);
        // Results share the table with plain ids, so one search serves both. With mask ff00 and
        // result 1200, item 0x1234 becomes 0x1200 and finds the row's type.
        _items2TypeMap.emplace(*result, type);
    }
}

void RedWidgetManager::registerAll(bool isRegister) {
    registerCmd(&RedWidgetManager::onItemChange, isRegister);
    registerCmd(&RedWidgetManager::needCheckRedByAttr, isRegister);
}

void RedWidgetManager::onItemChange(const GCItemChangeNotify& notify) {
    for (const auto& item : notify.changeItemList) needCheckRedByItem(item.itemId, item.isGet);
}

void RedWidgetManager::needCheckRedByItem(std::int64_t itemId, bool isGet) {
    auto push = [&](std::int64_t key) {
        auto [first, last] = _items2TypeMap.equal_range(key);
        for (auto at = first; at != last; ++at) pushAndCheckRedData(at->second, isGet);
        return first != last;
    };
    // An id that is listed itself settles the matter, and the masks are tried for the others
    // alone.
    if (push(itemId)) return;
    for (std::int64_t mask : _masks) push(itemId & mask);
}

void RedWidgetManager::needCheckRedByAttr(const GCPlayerDataUpdata& update) {
    for (const PropMap* changed : {&update.baseAttr, &update.baseAttrI64})
        for (auto& [prop, value] : *changed)
            if (_propType2TypeMap.contains(prop)) _changedProps.insert(prop);
    // A running timer isn't started again, so a steady stream of changes can't put the check off:
    // it comes half a second after the first.
    if (!_changedProps.empty() && !the<SchedulerCaller>().hasCaller(PropTimer))
        the<SchedulerCaller>().addCaller(PropTimer, {this, &RedWidgetManager::checkProperties}, 1, PropDelay);
}

void RedWidgetManager::checkProperties() {
    // The set is emptied before the loop, so that the next change starts a new round.
    for (int prop : std::exchange(_changedProps, {})) {
        auto [first, last] = _propType2TypeMap.equal_range(prop);
        for (auto at = first; at != last; ++at) pushAndCheckRedData(at->second);
    }
}

void RedWidgetManager::pushAndCheckRedData(RED_TYPE type, bool isGet) {
    if (std::ranges::any_of(_redCheckList, [type](const Waiting& waiting) { return waiting.type == type; })) return;
    _redCheckList.push_back({type, isGet});
    if (!the<SchedulerCaller>().hasCaller(CheckTimer))
        the<SchedulerCaller>().addCaller(CheckTimer, {this, &RedWidgetManager::checkRedWidget}, 0, CheckInterval);
}

void RedWidgetManager::checkRedWidget() {
    // The timer ends one tick after the last check, and the next push starts it again.
    if (_redCheckList.empty()) return the<SchedulerCaller>().removeCaller(CheckTimer);
    Waiting next = _redCheckList.front();
    _redCheckList.pop_front(); // a change during the check gets one of its own
    // A type for which nobody has registered is dropped, though it has used up its tick.
    if (auto check = _checks.find(next.type); check != _checks.end()) check->second(next.isGet, next.type);
}

} // namespace zk
