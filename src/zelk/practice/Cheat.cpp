/*
 * Splits a typed line into words at white space, looks up the first in a table and hands the
 * player and all the words to the function found there. Each function reads its arguments by
 * position, word 0 being the command itself, and returns false when it can't do what was asked. An
 * unknown command, an empty line and a false result all end in the same error.
 */
#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "tables/Item.h"
#include "tables/Role.h"

#include <algorithm>
#include <charconv>
#include <sstream>

// Commands of the developer's console, with which a role gets what is to be tried.
namespace zk {
namespace {

constexpr int NotUsable = 8, Given = 4, MostAtOnce = 100000;

using Arguments = std::vector<std::string>;

// A missing word, one that doesn't begin with a number and a number too large for T all leave
// otherwise as it was, for from_chars writes only on success. Reading stops at the first character
// that doesn't fit, so "12x" gives 12.
template <class T> T numberAt(const Arguments& words, std::size_t at, T otherwise = T()) {
    if (at < words.size()) std::from_chars(words[at].data(), words[at].data() + words[at].size(), otherwise);
    return otherwise;
}

bool addItem(PracticePlayer& player, const Arguments& words) {
    ItemId id = numberAt<ItemId>(words, 1);
    if (!require<ItemConfig>().find(id)) return false;
    player.giveItem(id, std::clamp(numberAt(words, 2, 1), 1, MostAtOnce), numberAt(words, 3, 1) ? 1 : 0, Given);
    return true;
}

bool addExp(PracticePlayer& player, const Arguments& words) {
    practiceGainExp(player, std::clamp<std::int64_t>(numberAt<std::int64_t>(words, 1), 0, 1'000'000'000'000), Given);
    return true;
}

// By the name of the property or its number; a level comes with the experience that it takes.
bool setProperty(PracticePlayer& player, const Arguments& words) {
    if (words.size() < 3) return false;
    int key = numberAt<int>(words, 1);
    // 0 also stands for a word that isn't a number, which is then looked up as a name.
    if (!key) {
        auto found = RoleProp::propNum().find(words[1]);
        if (found == RoleProp::propNum().end()) return false;
        key = found->second;
    }
    std::int64_t value = std::clamp<std::int64_t>(numberAt<std::int64_t>(words, 2), 0, 1'000'000'000'000'000);
    if (key != RoleProp::level) {
        player.setProp(key, value, Given);
        return true;
    }
    // Each round gives just the experience missing for the next level, until value or the last
    // level in the table is reached. A value below the present level changes nothing and still
    // counts as done.
    while (player.role.level < value && require<PlayerExpConfig>().find(player.role.level + 1)) {
        int before = player.role.level;
        practiceGainExp(player, player.prop(RoleProp::expMax) - player.prop(RoleProp::exp), Given);
        // Without this, a gain that doesn't raise the level would keep the loop running for ever.
        if (player.role.level == before) return false;
    }
    return true;
}

// Somebody who looks like him, a step aside.
bool addImage(PracticePlayer& player, const Arguments& words) {
    MapPos at = practicePosition(player);
    RoleRecord twin = player.role;
    static int number = 0;
    twin.playerId = "image" + std::to_string(++number);
    if (words.size() > 1) twin.roleName = words[1];
    // Successive images stand 100, 140, 180, 220 and then 60 points aside, so five in a row don't
    // cover one another.
    at.x += float(60 + number % 5 * 40);
    practiceTell(player, GCObjEnterNotify{.playerList = {practiceFigure(twin, at)}});
    return true;
}

struct Word {
    std::string_view word;
    bool (*run)(PracticePlayer&, const Arguments&);
};
constexpr Word Words[] = {{"additem", addItem}, {"addexp", addExp}, {"setproperty", setProperty}, {"image", addImage}};

} // namespace

ZK_ANSWER(CGCheatReq) {
    std::istringstream text(request.gmMsg);
    Arguments words;
    for (std::string word; text >> word;) words.push_back(word);
    auto command = std::ranges::find(Words, words.empty() ? "" : words[0], &Word::word);
    if (command == std::end(Words) || !command->run(player, words)) player.error(NotUsable);
}

} // namespace zk
