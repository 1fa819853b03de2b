/*
 * Follows pictures from their name to the screen and to their end: small ones share the pages of
 * an atlas, the cache finds them by name or gives a plate instead, and large ones are drawn in the
 * background. Tests hold a Ref and look at `texture`, which is empty as long as there is nothing
 * to show. With Background::sparesFrames on, a large picture arrives only after calls of update();
 * the flag is shared by the whole program, so each test that sets it turns it off again. The last
 * test paints sheets for people to look at.
 */
#include "base/Log.h"
#include "base/Resources.h"
#include "engine/Background.h"
#include "engine/Label.h"
#include "engine/Movie.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "engine/draw/Atlas.h"
#include "support/Listener.h"
#include "support/Painting.h"

#include <deque>
#include <filesystem>
#include <fstream>
#include <random>
#include <unistd.h>

namespace zk {
namespace {

class DrawPictures : public Painting {
protected:
    // Writes a file that the cache finds by the returned name; a drawn one stands for a PNG.
    std::string write(const std::string& file, std::string_view content) {
        std::filesystem::create_directories(_folder);
        std::ofstream(_folder / file, std::ios::binary) << content;
        // The name is relative to the resources and always ends in ".png": "drawn.svg" is asked
        // for as "drawn.png".
        return std::filesystem::relative(_folder / file, resourceRoot()).replace_extension(".png").string();
    }
    ~DrawPictures() override { std::filesystem::remove_all(_folder); }

private:
    std::filesystem::path _folder = std::filesystem::temp_directory_path() / ("pictures" + std::to_string(getpid()));
};

// Pictures come and go for a long time: none may ever show another's pixels, also not at its edges, and their places
// are used again.
TEST_F(DrawPictures, TheAtlasGivesPlacesAgain) {
    // A fixed seed gives the same order of sizes and removals on every run.
    std::mt19937 random(7);
    auto upTo = [&random](int most) { return 1 + int(random() % unsigned(most)); };
    struct Held {
        Ref<Picture> picture;
        Color color;
    };
    std::deque<Held> held;
    int pages = 0;
    for (int i = 0; i < 4000; ++i) {
        Color color{std::uint8_t(upTo(255)), std::uint8_t(upTo(255)), std::uint8_t(upTo(255)), 255};
        held.push_back({plain(color, upTo(60), upTo(60)), color});
        // From the 101st picture on, a random one leaves for each that comes, which leaves gaps
        // all over the pages.
        if (held.size() > 100) held.erase(held.begin() + std::ptrdiff_t(random() % held.size()));
        // By now the number held has long been steady, so the thousands that follow must do with
        // these pages.
        if (i == 500) pages = the<Atlas>().pages();
    }
    EXPECT_EQ(the<Atlas>().pages(), pages);

    Pixels seen = paint([&] {
        for (std::size_t i = 0; i < held.size(); ++i)
            canvas.picture(*held[i].picture, {}, {float(i % 10) * 10, float(i / 10) * 10, 10, 10}, {});
    });
    // The outermost pixels of a cell would be the first to show the colour of a neighbour in the
    // atlas.
    for (std::size_t i = 0; i < held.size(); ++i)
        for (Point corner : {Point{0, 0}, Point{9, 0}, Point{0, 9}, Point{9, 9}, Point{5, 5}})
            EXPECT_EQ(seen.at(float(i % 10) * 10 + corner.x, float(i / 10) * 10 + corner.y), held[i].color) << i;

    held.clear();
    // So large a picture finds room on an old page only if the freed places have been joined
    // again.
    Ref<Picture> half = plain(Color{}, 512, 500); // a page that is empty is whole again
    EXPECT_EQ(the<Atlas>().pages(), pages);
}

TEST_F(DrawPictures, LostAndBrokenFilesGiveAQuietPlateAndALineInTheLog) {
    constexpr std::string_view Svg =
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="30" height="20"><rect width="30" height="20" fill="#ff0000"/></svg>)";
    std::string whole = readFile(resourcePath("../tests/support/dot.png")).value_or("");
    ASSERT_FALSE(whole.empty());
    std::string log;
    LogSink before = setLogSink([&log](std::string_view line) { log += std::string(line) + "\n"; });
    auto& cache = the<PictureCache>();

    EXPECT_EQ(cache.get(write("good.png", whole))->size, (Size{2, 2}));
    EXPECT_EQ(cache.get(write("drawn.svg", Svg))->size, (Size{30, 20}));
    // Good files leave no line, so every line further down belongs to a bad one.
    EXPECT_EQ(log, "");

    for (const std::string& name :
         {write("cut.png", whole.substr(0, whole.size() / 2)), write("empty.png", ""), write("text.png", "<html>"),
          write("short.svg", Svg.substr(0, 20)), write("nosvg.svg", "nothing"), std::string("image/never_drawn.png"),
          std::string("#no2plist/x.png")}) {
        log.clear();
        Ref<Picture> plate = cache.get(name);
        EXPECT_TRUE(plate->texture) << name;
        EXPECT_EQ(plate->size, (Size{60, 60})) << name;
        // Looks for the first three letters of the file's name, such as "cut"; the ending may
        // differ, as a drawn file is asked for as ".png".
        EXPECT_NE(log.find(name.substr(name.find_last_of("/") + 1, 3)), std::string::npos)
            << name << " is not told: " << log;
        log.clear();
        // The plate is cached like any picture: the second call returns the same one and logs
        // nothing.
        EXPECT_EQ(cache.get(name), plate);
        EXPECT_EQ(log, "") << "told once";
    }
    // The sink writes into the local `log`, so it has to go before the test returns.
    setLogSink(std::move(before));
}

TEST_F(DrawPictures, NamesLeadToShapesAndWords) {
    auto& cache = the<PictureCache>();
    // Without a texture nothing is drawn, but the size is there for whoever lays things out by it.
    Ref<Picture> nothing = cache.get("image/cm_null.png");
    EXPECT_FALSE(nothing->texture);
    EXPECT_GT(nothing->size.width, 0);

    Ref<Picture> back = cache.get("#common2plist/cm_but_fanhui_normal.png"),
                 power = cache.get("#common2plist/juese_zi_zhanli.png");
    EXPECT_EQ(power->words, "战力");
    EXPECT_TRUE(back->texture);
    // A shape that many pictures share is drawn once.
    Ref<Picture> one = cache.get("icon/item/100.png"), other = cache.get("icon/item/200.png");
    EXPECT_NE(one, other);
    // Two names give two pictures, but both lean on the same keeper.
    EXPECT_EQ(one->keeper, other->keeper);
    EXPECT_EQ(one->size, (Size{63, 63}));
}

TEST_F(DrawPictures, ADroppedPictureStaysWithWhoShowsIt) {
    auto& cache = the<PictureCache>();
    constexpr std::string_view Name = "icon/item/100.png";
    EXPECT_FALSE(cache.find(Name));
    Ref<Picture> shown = cache.get(Name);
    EXPECT_EQ(cache.find(Name), shown);
    EXPECT_TRUE(cache.isHeldElsewhere(Name));
    cache.drop(Name);
    // Dropping a name that was never asked for must do nothing.
    cache.drop("never/asked.png");
    EXPECT_FALSE(cache.find(Name));
    // drop() takes away only the cache's own hold; `shown` keeps its texture.
    EXPECT_TRUE(shown->texture);
    shown = cache.get(Name);
    // Now only the cache holds it, and that doesn't count as elsewhere.
    shown = nullptr;
    EXPECT_FALSE(cache.isHeldElsewhere(Name));
}

TEST_F(DrawPictures, LargeOnesHoldUpNoFrameAndLeaveOnceNobodyShowsThem) {
    auto& cache = the<PictureCache>();
    constexpr std::string_view Cave = "image/benyuan_beijing1.png", Town = "mapImages/loading/denglu_beijing.jpg";
    // Every call lets the background work move on once before it looks, so comesTrue has to repeat
    // it.
    auto isDrawn = [](const Ref<Picture>& picture) {
        the<Background>().update();
        return bool(picture->texture);
    };
    Background::sparesFrames = true;
    // The second request comes while the first is still waiting to be drawn.
    Ref<Picture> cave = cache.get(Cave), again = cache.get(Cave);
    EXPECT_FALSE(cave->texture);
    // The size is known before the drawing is done.
    EXPECT_EQ(cave->size, (Size{1280, 720}));
    EXPECT_TRUE(comesTrue([&] { return isDrawn(cave); }));
    Ref<Picture> town = cache.get(Town);
    // Asking for another large picture must not push out one that is still shown.
    EXPECT_EQ(cache.find(Cave), cave);
    EXPECT_TRUE(comesTrue([&] { return isDrawn(town); }));
    cave = again = nullptr;
    // From here on get() returns large pictures fully drawn. This request also clears out the
    // cave, which nobody holds now, while the town is still held and stays.
    Background::sparesFrames = false;
    EXPECT_TRUE(cache.get("image/lingchong_beijing.png")->texture);
    EXPECT_FALSE(cache.find(Cave));
    EXPECT_EQ(cache.find(Town), town);
}

TEST_F(DrawPictures, ALargeFigureStaysToBeSeenWhileItsNextPoseIsDrawn) {
    constexpr std::uint32_t Fox = 0x70110006;
    constexpr int Standing = 2, Striking = 4;
    // The using line makes drawAll callable from the test.
    struct Shown : Movie {
        using Movie::drawAll, Movie::Movie;
    };
    Background::sparesFrames = true;
    Ref<Shown> fox = new Shown(Fox, Standing, 2);
    // Anything that differs from an empty painting counts as seen, whichever pose it is.
    auto isSeen = [&] {
        the<Background>().update();
        return paint([&] { fox->drawAll(canvas, {}, {}); }).rgba != paint([] {}).rgba;
    };
    EXPECT_TRUE(comesTrue(isSeen));
    fox->set(Fox, Striking, 2);
    // Asked once and without waiting: there must be no gap between the two poses.
    EXPECT_TRUE(isSeen());
    Background::sparesFrames = false;
}

// All drawn shapes, small, as they are and large: build/gallery/shapes-1.png and on.
TEST_F(DrawPictures, GalleryOfShapes) {
    constexpr int Columns = 7, Rows = 7;
    // Seven cells and the margin of 6 fill the width: 7 * 182 + 6 = 1280. Seven rows take 714 of
    // 720.
    constexpr Size Cell{182, 102};
    std::vector<std::string> names;
    for (const std::string& file : listFolder(resourcePath("art")))
        if (file.ends_with(".svg")) names.push_back(file.substr(0, file.size() - 4));
    // With an empty folder the loop would paint nothing and the test would still pass.
    ASSERT_GT(names.size(), 100u);
    // 49 shapes fit on a sheet, so 101 names would make three, the last with 3 shapes.
    for (std::size_t first = 0, sheet = 1; first < names.size(); first += Columns * Rows, ++sheet) {
        Node* page = the<Scene>().root()->add<Node>();
        page->add<ColorLayer>(Color::rgb(0x7f949c))->pos(the<Scene>().centre());
        for (std::size_t i = first; i < std::min(names.size(), first + Columns * Rows); ++i) {
            std::size_t place = i - first;
            // Rows go down from the top while y grows upwards: place 8 is column 1 and row 1, at x
            // = 188 and y = 516.
            Node* cell = page->add<Node>()->pos(float(place % Columns) * Cell.width + 6,
                                                720 - float(place / Columns + 1) * Cell.height);
            std::string name = "art/" + names[i] + ".png";
            cell->add<Sprite9>(name, Size{24, 24})->pos(14, 50);
            cell->add<Sprite9>(name, Size{56, 44})->pos(60, 50);
            cell->add<Sprite9>(name, Size{82, 76})->pos(134, 50);
            cell->add<Label>(names[i], 11.f)->anchor(0, .5f)->pos(0, 5);
        }
        shot("shapes-" + std::to_string(sheet));
        // Otherwise the next sheet would be painted over this one.
        page->remove();
    }
}

} // namespace
} // namespace zk
