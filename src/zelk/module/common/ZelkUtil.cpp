/*
 * Turns option records into movie players. createMovie sets a player up without starting it;
 * playMovie settles which movie to use, creates it and starts it, and the standing and skeletal
 * variants only prepare options for playMovie. Beside them are checks for existing files and for
 * enough gold.
 */
#include "module/common/ZelkUtil.h"

#include "base/Resources.h"
#include "core/MovieTables.h"
#include "engine/MovieArt.h"
#include "module/manager/GameUtilMoney.h"
#include "module/util/GameUtil.h"

namespace zk::ZelkUtil {

Ref<MoviePlayer> createMovie(const MovieOptions& options) {
    Ref<MoviePlayer> player = new MoviePlayer(options.movieName, options.action, options.direction);
    player->loops = options.loopTime;
    player->playEndRemove = options.playEndRemove;
    player->completeFunc = options.completeFunc;
    player->getMovie()->addsLight(options.useBlend)->playTime(options.playTime);
    player->getContainer()->pos(options.x, options.y)->scale(options.scaleX, options.scaleY)->z(options.zorder);
    if (options.parent) options.parent->addChild(player->getContainer());
    return player;
}

Ref<MoviePlayer> playMovie(const MovieOptions& options, const MovieName& instead) {
    MovieOptions own = options;
    // Either a table or drawn art is enough. With neither, an empty instead leaves the name as it
    // was.
    bool isThere = the<MovieTables>().hasTable(own.movieName) || MovieArt::look(own.movieName.id());
    if (instead && !isThere) own.movieName = instead;
    Ref<MoviePlayer> player = createMovie(own);
    player->play();
    return player;
}

Ref<MoviePlayer> playStateMovie(MovieOptions options) {
    constexpr int Stand = 2, SouthWest = 2;
    // 0 counts as not chosen, so a given action or direction is kept, while the loop count is
    // overwritten in any case.
    if (!options.action) options.action = Stand;
    if (!options.direction) options.direction = SouthWest;
    options.loopTime = -1;
    return playMovie(options);
}

// A skeletal figure is drawn as the movie of its number; of what nobody has drawn there is an outline.
Ref<MoviePlayer> playSpine(const SpineOptions& options) {
    constexpr std::uint32_t Figure = 0x10000001;
    // "spine/a/a" gives "a". Without a slash rfind gives npos, and adding 1 wraps it to 0, so the
    // whole text is the name.
    MovieName own(options.file.substr(options.file.rfind('/') + 1));
    return playMovie({.movieName = MovieArt::look(own.id()) ? own : MovieName(Figure),
                      .parent = options.parent,
                      .x = options.x,
                      .y = options.y,
                      .loopTime = -1,
                      .scaleX = options.scaleX,
                      .scaleY = options.scaleY,
                      .zorder = options.zorder});
}

bool isAnimationExist(std::string_view path) {
    // "12_3" is looked up as "12", a path without "_" as a whole.
    return the<MovieTables>().hasTable(MovieName(path.substr(0, path.find('_'))));
}
bool isSpineExist(std::string_view file) {
    return resourceExists(std::string(file) + ".json") || resourceExists(std::string(file) + ".skel");
}

void useGoldDoST(std::int64_t price, Callback<void()> action, bool onlyGold) {
    std::int64_t held = onlyGold ? GameUtil::getGoldCount() : GameUtil::getAllColdCount();
    // Holding exactly the price is enough.
    if (held >= price) action();
    else GameUtil::showGoldShortage();
}

} // namespace zk::ZelkUtil
