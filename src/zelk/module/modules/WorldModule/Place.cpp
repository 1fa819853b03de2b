/*
 * Decides what the ground of a scene looks like and draws it. The table of places is read once, at
 * the first call of Place::of, which then finds a scene's row by its number. pave() draws roads
 * and square in that row's colours, and Tiles fills a node with one repeated picture.
 */
#include "module/modules/WorldModule/Place.h"

#include "base/Instance.h"
#include "base/Log.h"
#include "base/Resources.h"
#include "engine/Shapes.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Picture.h"

#include <map>
#include <sstream>

namespace zk {
namespace {

constexpr std::string_view File = "place/places.tsv";

struct Places {
    std::vector<Place> all;
    std::map<int, std::size_t> ofScene;
};

std::string picture(const std::string& name) { return name.empty() ? "" : "place/" + name + ".png"; }

Color readColor(const std::string& text) {
    // Adding the bool skips a leading '#', so "#ff8000" and "ff8000" give the same colour.
    return Color::rgb(std::uint32_t(std::strtoul(text.c_str() + text.starts_with('#'), nullptr, 16)));
}

// Place, edge of the path, path, hall, post, things, scenes.
Places readPlaces() {
    Places places;
    // A missing file reads as an empty one and leads to the single default place below.
    std::istringstream rows(readFile(resourcePath(File)).value_or(""));
    for (std::string row; std::getline(rows, row);) {
        std::istringstream fields(row);
        std::vector<std::string> texts;
        for (std::string text; std::getline(fields, text, '\t');) texts.push_back(text);
        // An empty field between two tabs still counts, so a place without a hall keeps its seven.
        if (texts.size() != 7) {
            WRITE_ERROR(std::string(File) + " has a row of " + std::to_string(texts.size()) + " fields", "world");
            continue;
        }
        Place place{.ground = picture("ground-" + texts[0]),
                    .edge = readColor(texts[1]),
                    .path = readColor(texts[2]),
                    .hall = picture(texts[3]),
                    .post = picture(texts[4])};
        std::istringstream things(texts[5]), scenes(texts[6]);
        for (std::string thing; things >> thing;) place.things.push_back(picture(thing));
        // The index is taken before the place is added, so it is already the right one. A scene
        // named in two rows belongs to the later.
        for (int scene = 0; scenes >> scene;) places.ofScene[scene] = places.all.size();
        places.all.push_back(std::move(place));
    }
    // Place::of falls back on the first place, so there has to be one.
    if (places.all.empty()) places.all.emplace_back();
    return places;
}

} // namespace

const Place& Place::of(int scene) {
    // The table lives until the program ends and does not change, so callers may keep the
    // reference.
    static const Places places = readPlaces();
    auto found = places.ofScene.find(scene);
    return places.all[found == places.ofScene.end() ? 0 : found->second];
}

void Place::pave(Drawing* ground, Size scene, const Rect& view) const {
    Point middle{scene.width / 2, scene.height / 2};
    auto road = [&](std::vector<Point> points, float width) {
        // The edge is drawn first and 12 wider, so 6 of it shows on either side of the path. The
        // circles round off the bends, where straight pieces would leave notches.
        for (auto [wide, color] : {std::pair{width + 12, edge}, {width, path}}) {
            ground->line(points, wide, color);
            for (Point bend : points) ground->circle(bend, wide / 2, color);
        }
    };
    road({{view.x, middle.y - 60},
          {middle.x * .6f, middle.y},
          {middle.x * 1.4f, middle.y},
          {view.right(), middle.y + 80}},
         130);
    road({{middle.x, view.y}, middle, {middle.x, view.top()}}, 120);
    // The order matters: each path circle covers a slightly larger edge circle, 242 on 250 and 165
    // on 170, and leaves a narrow rim.
    ground->circle(middle, 250, edge, 48);
    ground->circle(middle, 242, path, 48);
    ground->circle(middle, 170, edge, 48);
    ground->circle(middle, 165, path, 48);
}

Tiles::Tiles(std::string_view picture) : _picture(the<PictureCache>().get(picture)) {}

void Tiles::draw(Canvas& canvas, const Affine& place, const Paint& paint) {
    constexpr float Overlap = .02f; // so that no line shows between them
    Size tile = _picture->size;
    // Whole tiles are drawn, so the last ones may reach past the node: a width of 250 takes three
    // tiles of 100. The tile's size must be above zero for the loops to advance.
    for (float y = 0; y < height(); y += tile.height)
        for (float x = 0; x < width(); x += tile.width)
            canvas.picture(*_picture, place, {x, y, tile.width + Overlap, tile.height + Overlap}, paint);
}

} // namespace zk
