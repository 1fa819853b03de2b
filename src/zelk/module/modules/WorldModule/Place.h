#pragma once
#include "engine/Node.h"

#include <string>
#include <vector>

namespace zk {

class Drawing;
class Picture;

// What kind of place a scene is: its ground and what stands about, a row of "place/places.tsv".
struct Place {
    std::string ground{}; // a tile that joins at all sides
    Color edge{}, path{}; // of its roads
    std::string hall{};   // behind the square in the middle, if anything
    std::string post{};   // at the square's corners, so here
    std::vector<std::string> things{};

    static const Place& of(int scene); // the first one for a scene that no row tells

    // Its roads and the square where they meet, for a scene of that size, as far as the view goes.
    void pave(Drawing* ground, Size scene, const Rect& view) const;
};

// Ground as far as the node goes.
class Tiles : public NodeOf<Tiles> {
public:
    explicit Tiles(std::string_view picture);

protected:
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;

private:
    Ref<Picture> _picture;
};

} // namespace zk
