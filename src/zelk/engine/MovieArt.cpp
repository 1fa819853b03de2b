/*
 * Finds the pictures that show a movie, and the place of a person's hand in each of them. Two
 * tables are read at their first use and then kept: one goes by the leading digits of the movie's
 * number, the other by the name of the person's picture. The kind in the row that is found chooses
 * pose, number of pictures and offset, from which the picture paths are built. Weapons and hands
 * go by the same person poses, so their picture indexes agree.
 */
#include "engine/MovieArt.h"

#include "base/Format.h"
#include "base/Instance.h"
#include "base/Log.h"
#include "base/Resources.h"
#include "engine/MovieHands.h"

#include <algorithm>
#include <map>
#include <sstream>

namespace zk {
namespace {

constexpr float Hop = 7; // of those without legs to walk on
constexpr std::string_view LooksFile = "figure/figures.tsv", HandsFile = "figure/hands.tsv";

struct Pose {
    std::string_view name;
    int frames;
};

Pose personPose(int action) {
    switch (action) {
    case 3: return {"walk", 6};
    case 4:
    case 8:
    case 9: return {"blow", 4};
    case 10:
    case 11: return {"spell", 3};
    case 5: return {"hit", 1};
    case 6: return {"fallen", 1};
    case 18: return {"sit", 1};
    case 22:
    case 23: return {"ride", 1};
    default: return {"stand", 2};
    }
}

// Without steps, action 3 uses the standing pictures; for a monster the hop then makes the
// movement.
Pose monsterPose(int action, bool walks) {
    switch (action) {
    case 3: return {walks ? "step" : "stand", 2};
    case 4:
    case 8:
    case 9:
    case 10:
    case 11: return {"strike", 2};
    case 5: return {"hit", 1};
    case 6: return {"fallen", 1};
    default: return {"stand", 2};
    }
}

// By the digits with which the numbers of a family begin.
std::map<std::string, MovieLook> readLooks() {
    std::map<std::string, MovieLook> looks;
    std::istringstream rows(readFile(resourcePath(LooksFile)).value_or(""));
    std::string digits;
    // Columns are parted by blanks, so none may be empty. Reading ends at the first row that
    // doesn't fit, and a later row with the same digits replaces an earlier one.
    for (MovieLook look;
         rows >> digits >> look.picture >> look.kind >> look.scale >> look.head >> look.shadow >> look.seat;)
        looks[digits] = look;
    if (looks.empty()) WRITE_ERROR(std::string(LooksFile) + " tells no figure", "movie");
    return looks;
}

// By the picture of the person.
std::map<std::string, HandPlace> readHands() {
    std::map<std::string, HandPlace> hands;
    std::istringstream rows(readFile(resourcePath(HandsFile)).value_or(""));
    std::string picture;
    for (HandPlace hand; rows >> picture >> hand.x >> hand.y >> hand.angle;) hands[picture] = hand;
    return hands;
}

} // namespace

const MovieLook* MovieArt::look(std::uint32_t movie) {
    static const std::map<std::string, MovieLook> looks = readLooks();
    // The longest beginning wins: for 0x0A010203 it tries "0A010203", then "0A01020", and so on
    // down to "0". The pointer leads into the static map and stays valid.
    for (std::string digits = format("%08X", movie); !digits.empty(); digits.pop_back())
        if (auto found = looks.find(digits); found != looks.end()) return &found->second;
    return nullptr;
}

MovieArt MovieArt::find(std::uint32_t movie, int action, int direction) {
    const MovieLook* look = MovieArt::look(movie);
    if (!look) return {};
    // Seen from behind in directions 4 to 6. All are drawn looking to the right.
    bool isBack = direction >= 4 && direction <= 6;
    // Direction 3 is a mirrored front, 5 a plain back, and 4 both mirrored and from behind.
    MovieArt art{.scale = look->scale, .foot = 1.5f, .mirrored = direction >= 2 && direction <= 4};
    std::string start = "figure/" + look->picture + "-";
    int count = 2;
    if (look->kind == "weapon") { // one picture, which the hand turns
        // The one picture is repeated as often as the person's pose has pictures, 4 times for
        // action 4, so that the frame index also finds the hand.
        art.frames.assign(std::size_t(personPose(action).frames),
                          the<PictureCache>().get("figure/" + look->picture + ".png"));
        return art;
    }
    bool isPerson = look->kind == "person", isWalker = look->kind == "walker", isMonster = look->kind == "monster";
    if (isPerson || isWalker || isMonster || look->kind == "villager") {
        // A villager passes 0 and so stands, whatever the action is.
        Pose pose = isPerson ? personPose(action) : monsterPose(isWalker || isMonster ? action : 0, isWalker);
        if (isPerson) start += isBack ? "back-" : "front-";
        if (isMonster && action == 3) art.hop = Hop;
        start += std::string(pose.name) + "-";
        count = pose.frames;
    } else if (look->kind == "beast" && action == 22) {
        count = 1;                     // under a rider who stands still
    } else if (look->kind == "face") { // each action is another one
        start += std::to_string(action) + "-";
        art.foot = 0;
    } else if (look->kind == "effect" || look->kind == "centred") {
        count = 3;
        art.foot = 0;
    }
    // A scale of 1.5 puts "*1.50" behind the path, one of 1 or less nothing.
    std::string finer = art.scale > 1 ? format("*%.2f", double(art.scale)) : "";
    for (int frame = 1; frame <= count; ++frame)
        art.frames.push_back(the<PictureCache>().get(start + std::to_string(frame) + ".png" + finer));
    // Half the height brings the middle of the picture to where the movie stands.
    if (look->kind == "centred") art.foot = art.frames.front()->size.height / 2;
    return art;
}

const HandPlace* findHand(int action, bool isBack, std::size_t frame) {
    static const std::map<std::string, HandPlace> hands = readHands();
    std::string picture = (isBack ? "back-" : "front-") + std::string(personPose(action).name) + "-";
    // Frames count from 0 but pictures from 1: action 4 from the front at frame 0 looks for
    // "front-blow-1".
    auto found = hands.find(picture + std::to_string(frame + 1));
    return found == hands.end() ? nullptr : &found->second;
}

} // namespace zk
