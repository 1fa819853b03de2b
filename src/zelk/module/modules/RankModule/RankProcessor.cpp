/*
 * Keeps which ranking and which of its two lists is shown, and who is chosen in each, and builds
 * the figure displayed for the chosen one. The rankings themselves live in RankManager; what is
 * kept here is a type, a group, a set of types showing the places around the player, and a map of
 * choices. getRows and getSelected both depend on the current type and on isLookSelf, so these two
 * must be set before either is read. getFigure starts from the chosen player's data and then
 * replaces name, power and look as the current ranking needs.
 */
#include "module/modules/RankModule/RankProcessor.h"

#include "core/Tables.h"
#include "state/growth/ChangeBodyManager.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/growth/SkinManager.h"
#include "state/player/RoleManager.h"
#include "state/world/ResourceManager.h"
#include "tables/Role.h"

#include <algorithm>

namespace zk {
namespace {

// What a ranking of growth systems shows of a player.
struct GrowthRank {
    RankType type;
    int system;
    // Null where RankPlayer supplies no power for the system; getFigure then takes the number from
    // the row of the ranking.
    std::int64_t RankPlayer::*power;
    int RankPlayer::*level;
    // Null for systems without skins, which showGrowth treats like a skin id of 0.
    int RankPlayer::*skin = nullptr;
};
// getFigure searches this by type. A type that isn't listed keeps the player's own figure, apart
// from the gang and transbody rankings, which getFigure handles itself.
constexpr GrowthRank GrowthRanks[] = {
    {RankType::mountType, GrowthSystemType::E_MOUNT, &RankPlayer::mountPower, &RankPlayer::mountLevel,
     &RankPlayer::mountId},
    {RankType::petType, GrowthSystemType::E_PET, &RankPlayer::petPower, &RankPlayer::petLevel, &RankPlayer::petId},
    {RankType::wingType, GrowthSystemType::E_ROLE_WING, &RankPlayer::featherPower, &RankPlayer::featherLevel,
     &RankPlayer::featherId},
    {RankType::superWpType, GrowthSystemType::E_SHEN_BING, &RankPlayer::specialWeaponPower,
     &RankPlayer::specialWeaponLevel, &RankPlayer::specialWeaponId},
    {RankType::magicWpType, GrowthSystemType::E_FA_QI, &RankPlayer::castWeaponPower, &RankPlayer::castWeaponLevel,
     &RankPlayer::castWeaponId},
    {RankType::capeType, GrowthSystemType::E_CAPE, &RankPlayer::capePower, &RankPlayer::capeLevel, &RankPlayer::capeId},
    {RankType::pet_magicWpType, GrowthSystemType::E_PET_EQUIP, nullptr, &RankPlayer::petWeaponLevel},
    {RankType::pet_mountType, GrowthSystemType::E_PET_MOUNT, &RankPlayer::petMountPower, &RankPlayer::petMountLevel},
    {RankType::pet_wingType, GrowthSystemType::E_PET_WING, &RankPlayer::petFeatherPower, &RankPlayer::petFeatherLevel},
    {RankType::kidType, GrowthSystemType::E_CHILD_ADWANCE, &RankPlayer::childPower, &RankPlayer::childLevel}};

// Careers count from 1, so of three entries career 2 takes index 1. A career outside the list,
// such as 0 or 5, falls back to the first entry, and an empty list gives an empty string.
std::string ofCareer(const std::vector<std::string>& all, int career) {
    if (all.empty()) return {};
    return all[career >= 1 && career <= int(all.size()) ? std::size_t(career) - 1 : 0];
}

// A skin covers a system's own look.
void showGrowth(RankFigure& figure, const GrowthRank& rank, const RankPlayer& player) {
    int skin = rank.skin ? player.*rank.skin : 0;
    // A skin id above 0 is looked up first, whatever the level of the system is.
    if (const GrowthvaryConfig* variant = skin > 0 ? the<SkinManager>().getVariantCfg(skin) : nullptr) {
        figure.spineName = ofCareer(variant->spineId, figure.career);
        figure.name = variant->name;
    } else if (skin > 0 || player.*rank.level <= 0) {
        // With an unknown skin, or with neither skin nor level, the figure keeps the player's name
        // and an empty spineName.
        return;
    } else if (const GrowthConfig* row = the<GrowthSystemManager>().getCfg(rank.system, player.*rank.level)) {
        figure.spineName = row->modelOf(figure.career);
        figure.name = row->nameOf(figure.career);
    }
}

RankFigure figureOf(const RankPlayer& player) {
    // A career below 1 is raised to 1, the lowest that the lists by career know.
    RankFigure figure{
        .name = player.roleName, .power = player.power, .career = std::max(1, player.career), .looks = player.looks};
    const GrowthConfig* wings =
        player.featherLevel > 0 ? the<GrowthSystemManager>().getCfg(GrowthSystemType::E_ROLE_WING, player.featherLevel)
                                : nullptr;
    // The wings always follow from the feather level, replacing the id that came with the looks;
    // without a level or its row they are 0.
    figure.looks.wingId = wings ? wings->avatar1 : 0;
    return figure;
}

} // namespace

void RankProcessor::registerAll(bool isRegister) {
    registerCmd(&RankProcessor::onGetPlayerRankRsp, isRegister);
    registerCmd(&RankProcessor::onGetGangRankRsp, isRegister);
}

// Choices and list modes are dropped, while the current type and group stay as they were.
void RankProcessor::unload() {
    _selected.clear();
    _isLookSelfList.clear();
    Processable::unload();
}

int RankProcessor::getLeftIndex(RankType type) const {
    auto groups = the<RankManager>().rankBtnType();
    auto holds = [type](const RankManager::Group& group) { return std::ranges::count(group.openType, type) > 0; };
    auto found = std::ranges::find_if(groups, holds);
    // Counts from 1: a type found in the third group gives 3. A type in no group gives 1, the same
    // as the first group.
    return found == groups.end() ? 1 : int(found - groups.begin()) + 1;
}

bool RankProcessor::checkTypeInPage(RankType type) const {
    // The current group counts from 1 and must be at least that, as 1 is taken off for the index.
    // A group past the end holds no type.
    auto groups = the<RankManager>().rankBtnType();
    return _curLeftType <= int(groups.size()) &&
           std::ranges::count(groups[std::size_t(_curLeftType) - 1].openType, type) > 0;
}

// ---- the lists

void RankProcessor::onTagChange(RankType type) {
    // Changing to another ranking puts all rankings back to their best list, while the choices
    // made in each are kept. Calling this again with the same type leaves the mode alone.
    if (std::exchange(_curType, type) != type) _isLookSelfList.clear();
    setDefSelected();
}

void RankProcessor::setDefSelected() {
    const auto& rows = getRows();
    // Fills in the first row only where nobody is chosen yet in this list, so an earlier choice
    // survives a change of ranking.
    if (getSelected().empty() && !rows.empty()) _selected[{_curType, isLookSelf()}] = rows.front().playerId;
}

void RankProcessor::onLookSelf(bool to) {
    // Switching back needs no new choice: the best list has its own key in _selected, so its
    // former choice shows again.
    if (!to) return void(_isLookSelfList.erase(_curType));
    // Must come before getRows and setDefSelected, which both read the mode from this set.
    _isLookSelfList.insert(_curType);
    int rank = the<RankManager>().getRankByRankLink(_curType, the<RoleManager>().getPlayerId());
    const auto& rows = getRows();
    // The player's own row is found by rank and replaces what was chosen here before. If the list
    // doesn't hold that rank, an earlier choice stays or the first row is taken.
    auto own = std::ranges::find(rows, rank, &RankRow::rank);
    if (own != rows.end()) _selected[{_curType, true}] = own->playerId;
    else setDefSelected();
}

const std::vector<RankRow>& RankProcessor::getRows() const {
    auto& ranks = the<RankManager>();
    if (!isLookSelf()) return ranks.getRankingData(_curType);
    // The list around the player is copied anew on each call, so a reference returned earlier
    // shows the new content afterwards. It is cut to its first 11 rows.
    _around = ranks.getSelfRankList(_curType);
    if (_around.size() > RandentSelfCount) _around.resize(RandentSelfCount);
    return _around;
}

const PlayerId& RankProcessor::getSelected() const {
    // Lives as long as the program, so that a reference can be returned when nothing is chosen.
    static const PlayerId nobody;
    auto found = _selected.find({_curType, isLookSelf()});
    return found == _selected.end() ? nobody : found->second;
}

bool RankProcessor::onSellclick(const PlayerId& rankLink) {
    // Stores the choice and compares it with the former one. If there was none, the map first
    // creates an empty id, so a first real choice counts as a change.
    return std::exchange(_selected[{_curType, isLookSelf()}], rankLink) != rankLink;
}

// ---- who is shown

const RankFigure* RankProcessor::getFigure() {
    auto& ranks = the<RankManager>();
    const RankPlayer* player = ranks.getPlayerRankData(getSelected());
    if (!player) return nullptr;
    // Built afresh on each call, so nothing of the one shown before remains. The returned pointer
    // leads to this member, and the next successful call overwrites what it points to.
    _figure = figureOf(*player);
    if (const RankGang* gang = _curType == RankType::gangType ? ranks.getGangRankData(getSelected()) : nullptr) {
        _figure.name = gang->gangName; // with its leader's figure
        _figure.power = gang->gangPower;
    }
    auto rank = std::ranges::find(GrowthRanks, _curType, &GrowthRank::type);
    if (rank != std::end(GrowthRanks)) {
        _figure.isGrowth = true;
        _figure.power = rank->power ? player->*rank->power : 0;
        if (!rank->power) { // the ranking goes by it
            const auto& rows = getRows();
            // If the chosen id is no longer among the rows, the power stays 0.
            auto row = std::ranges::find(rows, getSelected(), &RankRow::playerId);
            if (row != rows.end()) _figure.power = row->number;
        }
        showGrowth(_figure, *rank, *player);
        // Comes after showGrowth, so that the name given to the child wins over the name from the
        // tables.
        if (_curType == RankType::kidType && player->childLevel > 0 && !player->childName.empty())
            _figure.name = player->childName;
        if (_curType == RankType::kidType && player->childImmYouId > 0) {
            constexpr int Decoration = 2048;
            _figure.childMovie =
                the<ResourceManager>().getRepUIDecorateByLayer(1, Decoration, std::uint32_t(player->childImmYouId));
        }
    }
    // This type isn't in GrowthRanks, so the power shown remains the player's own. Without a table
    // row for the hero the player's name remains too, though the spine is set.
    if (_curType == RankType::transbodyType && player->awakeLevelId > 0) {
        const AwakeConfig* hero = require<AwakeConfig>().find(player->awakeLevelId);
        _figure.isGrowth = true;
        _figure.spineName = the<ChangeBodyManager>().getHeroSysShowAvatarId(player->awakeLevelId);
        if (hero) _figure.name = hero->name;
    }
    return &_figure;
}

} // namespace zk
