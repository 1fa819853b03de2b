#pragma once
#include "base/Geometry.h"

#include <string>
#include <vector>

namespace zk {

// What kind of place a scene is: its ground and what stands about, a row of "place/places.tsv".
struct Place {
    std::string ground{}; // a tile that joins at all sides
    Color edge{}, path{}; // of its roads
    std::string hall{};   // behind the square in the middle
    std::string post{};   // at the square's corners
    std::vector<std::string> things{};

    static const Place& of(int scene); // the first one for a scene that no row tells
};

} // namespace zk
