#include "module/modules/WorldModule/Place.h"

#include "base/Log.h"
#include "base/Resources.h"

#include <map>
#include <sstream>

namespace zk {
namespace {

constexpr std::string_view File = "place/places.tsv";

struct Places {
    std::vector<Place> all;
    std::map<int, std::size_t> ofScene;
};

std::string picture(const std::string& name) { return "place/" + name + ".png"; }

Color readColor(const std::string& text) {
    return Color::rgb(std::uint32_t(std::strtoul(text.c_str() + text.starts_with('#'), nullptr, 16)));
}

// Place, edge of the path, path, hall, post, things, scenes.
Places readPlaces() {
    Places places;
    std::istringstream rows(readFile(resourcePath(File)).value_or(""));
    for (std::string row; std::getline(rows, row);) {
        std::istringstream fields(row);
        std::vector<std::string> texts;
        for (std::string text; std::getline(fields, text, '\t');) texts.push_back(text);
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
        for (int scene = 0; scenes >> scene;) places.ofScene[scene] = places.all.size();
        places.all.push_back(std::move(place));
    }
    if (places.all.empty()) places.all.emplace_back();
    return places;
}

} // namespace

const Place& Place::of(int scene) {
    static const Places places = readPlaces();
    auto found = places.ofScene.find(scene);
    return places.all[found == places.ofScene.end() ? 0 : found->second];
}

} // namespace zk
