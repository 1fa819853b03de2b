#pragma once
#include "engine/Movie.h"

// Movies and figures on a screen. Whoever plays one disposes it, unless it removes itself.
namespace zk::ZelkUtil {

struct MovieOptions {
    MovieName movieName{};
    Node* parent = nullptr;
    float x = 0;
    float y = 0;
    int action = 0; // 0 for the usual one; so is the next
    int direction = 0;
    int loopTime = 1; // -1 for ever
    Callback<void()> completeFunc{};
    bool playEndRemove = false;
    bool useBlend = false; // adds light
    float scaleX = 1;
    float scaleY = 1;
    int zorder = 0;
    std::string_view framePath{}; // a loaded sheet for its frames
    float playTime = 0;           // seconds that a frame stands
};

Ref<MoviePlayer> playMovie(const MovieOptions& options, const MovieName& instead = {}); // `instead` for a missing movie
Ref<MoviePlayer> createMovie(const MovieOptions& options);                              // waits for play()
Ref<MoviePlayer> playStateMovie(MovieOptions options);                                  // stands, for ever

struct SpineOptions {
    std::string_view file; // "spine/NAME/NAME"
    Node* parent = nullptr;
    float x = 0;
    float y = 0;
    float scaleX = 1;
    float scaleY = 1;
    int zorder = 0;
};
Ref<MoviePlayer> playSpine(const SpineOptions& options);

bool isAnimationExist(std::string_view path); // what stands before the first "_" counts
bool isSpineExist(std::string_view file);

// Runs the action when gold, and unless only that counts bound gold with it, covers the price; else tells that it
// doesn't. It asks nothing: callers have done so.
void useGoldDoST(std::int64_t price, Callback<void()> action, bool onlyGold = false);

} // namespace zk::ZelkUtil
