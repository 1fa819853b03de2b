#pragma once
#include "base/Object.h"
#include "tables/Fashion.h"

namespace zk {

// One line that the player can choose on the fashion page or in the wardrobe: a fashion, a skin, or a suit of them. Its
// manager gives out the same object each time.
struct GrowthvaryEntry : Object {
    static constexpr int Suits = 1000, Clothes = 10000, Weapons = 20000; // the last two sum up all fashions of a kind

    int id = 0;
    bool isFashon = false;
    int type = 0; // of the line that it stands under
    std::string name;
    ItemId itemId = 0; // that stands for it
    const FashionConfig* fashion = nullptr;
    const GrowthvaryConfig* skin = nullptr;
    const VarySuitConfig* suit = nullptr;
};

struct GrowthvaryMenu {
    int type = 0;
    std::string name;
};

// How far the player has come with one of them.
struct SkinState {
    enum State : int { Missing, Expired, Owned, Worn };
    int state = Missing;
    std::int64_t endTime = 0; // server time in seconds when it ends, 0 never
    bool has() const { return state >= Owned; }
};

} // namespace zk
