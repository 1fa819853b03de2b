/*
 * Keeps the titles the player holds, as the server's full list gives them, and joins them with the
 * title table for lists, attributes and skills. Each new list is compared with the last one to
 * find titles just gained. Those stay in _new until they are looked at and flushed, or until they
 * are no longer held.
 */
#include "state/growth/TitleManager.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "state/growth/HeroIcon.h"
#include "state/item/Attrs.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(TitleManager)

void TitleManager::registerAll(bool isRegister) { registerCmd(&TitleManager::onGCTitleDataRsp, isRegister); }

// _isKnown goes too, so the next list counts as a first one and its titles aren't taken for new.
void TitleManager::clear() {
    _titles.clear();
    _new.clear();
    _looked.clear();
    _isKnown = false;
}

void TitleManager::onGCTitleDataRsp(const GCTitleDataRsp& all) {
    bool isFirst = !std::exchange(_isKnown, true), gains = false;
    // The first list only says what was held already, so nothing in it is new. This must run
    // before _titles is replaced, or no key would be missing from it.
    for (const auto& [key, title] : all.titleMap)
        if (!isFirst && !_titles.contains(key)) gains |= _new.insert(key).second;
    _titles = all.titleMap;
    std::erase_if(_new, [this](int key) { return !getSeverData(key); }); // its days are over
    if (gains) showCangetIcon(true);
}

// A title already looked at no longer counts here, though checkIsNew still calls it new until
// flushLooked runs.
bool TitleManager::hasUnseen(int type) const {
    return std::ranges::any_of(_new, [this, type](int key) {
        const TitleConfig* title = getCfgKeyList(key);
        return title && !_looked.contains(key) && (!type || title->type == type);
    });
}

void TitleManager::showCangetIcon(bool show) { the<HeroIcon>().showTitle(show); }

void TitleManager::flushLooked() {
    // The exchange empties _looked in the same step, so each look is used up once.
    for (int key : std::exchange(_looked, {})) _new.erase(key);
}

// ---- by type

std::vector<TitleManager::Type> TitleManager::getTitleTypeList() const {
    std::vector<Type> types;
    // Types without rows are left out and the later ones move up: if type 1 has none, place 1 in
    // getTitleTypeByIndex is type 2.
    for (int type : {1, 2, PlotBoss})
        if (!getTitleTypeMapData(type).empty()) types.push_back({type, L("title_type_" + std::to_string(type))});
    return types;
}

int TitleManager::getTitleTypeByIndex(int place) const {
    auto types = getTitleTypeList();
    return place >= 1 && place <= int(types.size()) ? types[std::size_t(place) - 1].type : 1;
}

std::vector<TitleConfig*> TitleManager::getTitleTypeMapData(int type) const {
    auto titles = rowsOf<TitleConfig>();
    std::erase_if(titles, [type](const TitleConfig* title) { return title->type != type; });
    return titles;
}

std::vector<int> TitleManager::getCfgDataList(bool ownedOnly, int type) const {
    std::vector<int> held, others;
    // Both halves keep the order of the table: of keys 1 to 4 with 2 and 4 held, the list is 2, 4,
    // 1, 3.
    for (const TitleConfig* title : getTitleTypeMapData(type))
        (getSeverData(title->key) ? held : others).push_back(title->key);
    if (!ownedOnly && type != PlotBoss) held.insert(held.end(), others.begin(), others.end());
    return held;
}

std::vector<ItemAttr> TitleManager::getAttrList(int type) const {
    std::vector<ItemAttr> all;
    for (const auto& [key, title] : _titles) {
        const TitleConfig* row = getCfgKeyList(key);
        // A held title that the table doesn't know gives nothing. Values of the same attribute are
        // added up, so 100 and 50 become one entry of 150.
        if (row && (!type || row->type == type)) addAttrs(all, row->prop);
    }
    return all;
}

int TitleManager::getMaxTitleId() const {
    int highest = 0;
    for (const TitleConfig* title : getTitleTypeMapData(PlotBoss))
        if (!highest || getSeverData(title->key)) highest = title->key;
    return highest;
}

TitleConfig* TitleManager::getCfgKeyList(int titleId) const { return require<TitleConfig>().find(titleId); }

int TitleManager::getcurAdornType() const { return int(the<RoleManager>().getProp(RoleProp::curTitle)); }

// The pointer leads into _titles, so it must not be kept past the next title list or clear.
const TitleRecord* TitleManager::getSeverData(int key) const {
    auto found = _titles.find(key);
    return found == _titles.end() ? nullptr : &found->second;
}

int TitleManager::getCurTitleSkillLevel(int type) const {
    int level = 0;
    // Levels of one skill don't add up: titles that grant levels 2 and 3 give 3.
    for (const auto& [key, title] : _titles)
        if (const TitleConfig* row = getCfgKeyList(key); row && row->skillType.type == type)
            level = std::max(level, row->skillType.level);
    return level;
}

int TitleManager::getTitleSkillMaxLevel(int type) const {
    int level = 0;
    for (const auto& [key, row] : require<TitleConfig>())
        if (row.skillType.type == type) level = std::max(level, row.skillType.level);
    return level;
}

// The first row that grants exactly this level is used; without one the text is empty.
std::string TitleManager::getTitleSkillSource(int type, int level) const {
    for (const auto& [key, row] : require<TitleConfig>())
        if (row.skillType.type == type && row.skillType.level == level) return row.desc;
    return {};
}

} // namespace zk
