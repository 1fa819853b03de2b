#pragma once
#include "protocol/Records.h"
#include "tables/Values.h"

#include <string>
#include <string_view>

namespace zk {

// Where the panels beside a boss send the hero, with one tap: he lets go of his fight and walks there.
class BossWalk {
public:
    void toBoss(std::uint32_t bossId, MapPos at, std::string name); // and fights it
    void toPlayer(MapPos at);                                       // who stands first, and fights him
    void toObj(const ObjId& obj, std::string_view reason);          // such as the way out

    // A boss has fallen. He is told when he is still on his way to it.
    void onFallen(std::uint32_t bossId);

private:
    std::uint32_t _bossId = 0; // that he was last sent to
    std::string _name;
};

} // namespace zk
