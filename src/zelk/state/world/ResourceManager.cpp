/*
 * Chooses movies and pictures, with a substitute where the wanted one has no table. Whether a
 * movie exists is asked of MovieTables at each call, and nothing is stored here. Substitutes are
 * returned without a check of their own, except the one for unknown monsters.
 */
#include "state/world/ResourceManager.h"

#include "core/LoadingManager.h"
#include "core/MovieTables.h"
#include "state/world/WorldObj.h"
#include "tables/Monster.h"

namespace zk {
namespace {

constexpr std::uint32_t Monster = 0x70110001, Man = 0x10110001, Woman = 0x10120001;
constexpr std::uint32_t Unknown = 0x7011000C; // in place of a monster's figure that is missing

} // namespace

bool ResourceManager::hasMovie(const MovieName& movie) const { return the<MovieTables>().hasTable(movie); }
MovieName ResourceManager::getResName(const MovieName& movie) const {
    return hasMovie(movie) ? movie : MovieName(Monster);
}
std::string ResourceManager::getMovieFromMovie(const MovieName& movie) const {
    return "animation/" + movie.digits() + "/" + movie.digits();
}
MovieName ResourceManager::getRepAvatarDecorate(int category) const {
    return category == ObjCategory::HUMAN ? Man : Monster;
}
MovieName ResourceManager::getMonsterMovie(const ObjConfig& monster) const {
    // Falls back in two steps: a missing clothes layer or movie leads to Unknown, and if that has
    // no table either, getResName() gives Monster.
    auto body = monster.DecorateData.find(AvatarLayer::CLOTHES);
    return body != monster.DecorateData.end() && hasMovie(body->second) ? MovieName(body->second) : getResName(Unknown);
}
ResourceManager::Looks ResourceManager::getDefaultRoleAvatar(int career) const {
    // Careers other than 2 get the man's figure, unknown numbers included.
    return {{AvatarLayer::CLOTHES, career == 2 ? Woman : Man}};
}

std::string ResourceManager::getDefaultBackImage() const {
    const auto& images = the<LoadingManager>().getBackImageCfg().images;
    return images.empty() ? "" : images.front();
}

} // namespace zk
