#pragma once
#include "engine/draw/Picture.h"

#include <vector>

namespace zk {

// How a family of movies is drawn, a row of "figure/figures.tsv". Its pictures have their own size and stand with their
// feet where the movie stands.
struct MovieLook {
    std::string picture{};
    std::string kind{}; // tells its poses: person, monster, walker (one with steps), villager, beast, face, effect,
                        // centred (an effect around its place) or weapon (in a person's hand)
    float scale = 1;    // of its pictures
    float head = 0;     // height at which it ends
    float shadow = 0;   // size of its shadow, 0 for none
    float seat = 0;     // height at which one sits on it
};

// The pictures of one action, seen from one side.
struct MovieArt {
    std::vector<Ref<Picture>> frames{};
    float scale = 1;
    float foot = 0; // from the lower edge to where the movie stands
    float hop = 0;  // how much higher every other frame stands
    bool mirrored = false;

    // Nothing for a movie that nobody has drawn. Actions without a picture of their own show it standing.
    static MovieArt find(std::uint32_t movie, int action, int direction);
    static const MovieLook* look(std::uint32_t movie);
};

} // namespace zk
