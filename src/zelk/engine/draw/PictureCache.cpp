/*
 * Turns picture names into pictures whose pixels lie in the atlas. A name goes through
 * PictureCache::get: a picture kept from before is handed out again, otherwise Inner::load tries a
 * bitmap file, an SVG beside it, the two name tables and at last a plate. Pictures of the same
 * shape and fineness share one raster. A thread can draw shapes beforehand, and large ones may be
 * drawn in the background, so a picture can be handed out before it has pixels and be filled
 * later. The maps are touched without a lock, so get and its neighbours belong to one thread; only
 * ShapesAhead guards what it shares.
 */
#include "base/Instance.h"
#include "base/Log.h"
#include "base/Resources.h"
#include "engine/Background.h"
#include "engine/Scene.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Picture.h"
#include "engine/text/WordPicture.h"

#include <SDL_image.h>
#include <algorithm>
#include <atomic>
#include <charconv>
#include <chrono>
#include <cmath>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

namespace zk {

float PictureCache::pixelsPerPoint = 1;
float PictureCache::onPixel(float points) { return std::round(points * pixelsPerPoint) / pixelsPerPoint; }

namespace {

constexpr Size PlateSize{60, 60}; // of a name that nothing is known of
constexpr std::string_view PlateShape = "plate-clear";
constexpr std::string_view Nothing = "image/cm_null.png";

// The fields are views into the line, so its text has to outlive them. The loop also runs with at
// equal to the size, which is why "a" with a tab behind it gives two fields, the last one empty,
// and an empty line gives one.
std::vector<std::string_view> split(std::string_view line) {
    std::vector<std::string_view> fields;
    for (std::size_t at = 0; at <= line.size();) {
        std::size_t end = std::min(line.find('\t', at), line.size());
        fields.push_back(line.substr(at, end - at));
        at = end + 1;
    }
    return fields;
}

// Reads as far as the text is a number and ignores the rest, so 60" height= gives 60. Text that
// doesn't start with a number gives 0.
float number(std::string_view text) {
    float value = 0;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return value;
}

// A table of picture names from the files of a folder; those with a * stand for many, and exact ones go first.
template <class Row> class NameTable {
public:
    // Joins all files before the first line is cut, because keys and rows are views into _text.
    // Loading once more would append to it and could move it away from under them, so a table is
    // loaded once.
    template <class Read> void load(const std::string& folder, Read read) {
        for (const std::string& file : listFolder(resourcePath(folder)))
            _text += readFile(resourcePath(folder + "/" + file)).value_or("") + "\n";
        // Each listed file adds at least a line end, so the text is empty only when the folder
        // lists no files.
        if (_text.empty()) return WRITE_ERROR(folder + " is missing", "picture");
        std::string_view rest = _text;
        while (!rest.empty()) {
            std::string_view line = rest.substr(0, rest.find('\n'));
            rest.remove_prefix(std::min(rest.size(), line.size() + 1));
            auto fields = split(line);
            // Blank and short lines are skipped here, so read may use fields 0 to 3 without a
            // test.
            if (fields.size() < 4) continue;
            // Only the first star counts: "a*b" is kept as the start "a" and the end "b". Of equal
            // exact names the last one read wins, of fitting patterns the first.
            std::size_t star = fields[0].find('*');
            if (star == std::string_view::npos) _exact[fields[0]] = read(fields);
            else _patterns.push_back({fields[0].substr(0, star), fields[0].substr(star + 1), read(fields)});
        }
    }
    // The length is tested so that start and end can't share letters: "ab*ba" refuses "aba",
    // though it both starts and ends that way. The row belongs to the table.
    const Row* find(std::string_view name) const {
        if (auto found = _exact.find(name); found != _exact.end()) return &found->second;
        for (const Pattern& pattern : _patterns)
            if (name.size() >= pattern.start.size() + pattern.end.size() && name.starts_with(pattern.start) &&
                name.ends_with(pattern.end))
                return &pattern.row;
        return nullptr;
    }

    const std::map<std::string_view, Row>& all() const { return _exact; }

private:
    struct Pattern {
        std::string_view start, end;
        Row row;
    };
    std::string _text;
    std::map<std::string_view, Row> _exact;
    std::vector<Pattern> _patterns;
};

struct ShapeRow {
    std::string_view shape;
    Size size;
};
struct WordRow {
    std::string_view text, style;
    float fontSize = 0;
};

// Works in place and rounds to the nearest: 200 at alpha 128 gives (25600 + 127) / 255 = 100.
// Running it twice over the same pixels would darken them, so each way to the atlas does it once.
void multiplyAlpha(std::uint8_t* pixels, std::size_t count) {
    for (std::uint8_t* p = pixels; p < pixels + count * 4; p += 4)
        for (int i = 0; i < 3; ++i) p[i] = std::uint8_t((p[i] * p[3] + 127) / 255);
}

// On their way to the atlas, multiplied by alpha.
Pixels takePixels(SDL_Surface* surface) {
    // The surface is owned from here on and freed on every way out. No surface, or one that can't
    // be converted, gives empty pixels, which is how callers see a failure.
    if (!surface) return {};
    SDL_Surface* plain = SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_RGBA32, 0);
    SDL_FreeSurface(surface);
    if (!plain) return {};
    Pixels pixels{plain->w, plain->h, std::vector<std::uint8_t>(std::size_t(plain->w) * plain->h * 4)};
    // Copied row by row, since a surface's pitch may be larger than four bytes for each pixel of
    // its width.
    for (int y = 0; y < plain->h; ++y)
        std::copy_n(static_cast<std::uint8_t*>(plain->pixels) + std::ptrdiff_t(y) * plain->pitch, plain->w * 4,
                    pixels.rgba.begin() + std::ptrdiff_t(y) * plain->w * 4);
    SDL_FreeSurface(plain);
    multiplyAlpha(pixels.rgba.data(), pixels.rgba.size() / 4);
    return pixels;
}

// Nothing for no pixels.
Ref<Picture> toAtlas(const Pixels& pixels, Size points) {
    // The pixels have to be multiplied by alpha already. Without a size in points, one pixel
    // counts as one point.
    if (pixels.rgba.empty()) return nullptr;
    Ref<Picture> made = the<Atlas>().add(pixels.width, pixels.height, pixels.rgba.data());
    made->size = points == Size{} ? Size{float(pixels.width), float(pixels.height)} : points;
    made->shape = made->size;
    return made;
}

// A drawn shape: its text and what its head says.
struct Shape {
    std::string path, svg;
    Size size;
    Fit fit = Fit::Contain;

    explicit Shape(std::string file);
    bool isThere() const { return size.width > 0 && size.height > 0; }
    // Takes long to draw, and much memory: more than a ninth of the screen.
    bool isLarge(int quarters) const {
        // Measured in points as shown, so a denser screen doesn't make a shape large by itself:
        // 400 by 300 at 8 quarters and 2 pixels per point has the scale 1 and the area 120000,
        // which is large.
        float scale = float(quarters) / 4 / PictureCache::pixelsPerPoint;
        return size.width * size.height * scale * scale > 100000;
    }
    // How fine it is drawn for a picture of that size, in quarters of its own.
    int quartersFor(Size picture) const {
        // A shape of 100 by 50 contained in 150 by 60 has the scales 1.5 and 1.2 and takes 1.2; at
        // 2 pixels per point that is 9.6, so 10 quarters, or 250 by 125 pixels. The .01 keeps a
        // rounding error from costing a whole quarter more. Steps of a quarter let pictures of
        // nearly the same size share a raster. The shape has to be there, or this divides by zero.
        float wide = picture.width / size.width, high = picture.height / size.height;
        float scale = fit == Fit::Stretch ? 1 : fit == Fit::Cover ? std::max(wide, high) : std::min(wide, high);
        return std::clamp(int(std::ceil(scale * PictureCache::pixelsPerPoint * 4 - .01f)), 1, 32);
    }
    Pixels draw(int quarters) const {
        auto fine = [quarters](float length) { return std::max(1, int(std::lround(length * float(quarters) / 4))); };
        // The stream reads svg where it lies and the loader leaves it open, so it is closed here.
        // Nothing of the shape is changed, so a thread with its own copy may draw.
        SDL_RWops* bytes = SDL_RWFromConstMem(svg.data(), int(svg.size()));
        Pixels drawn = takePixels(IMG_LoadSizedSVG_RW(bytes, fine(size.width), fine(size.height)));
        SDL_RWclose(bytes);
        return drawn;
    }
};
// A name with a folder is another picture of the client.
std::string shapePath(std::string_view name) {
    return (name.find('/') == std::string_view::npos ? "art/" : "") + std::string(name) + ".svg";
}

// The name has to include the equals sign and the quote, as the number is read right behind it. A
// missing attribute gives 0, which isThere takes for a shape that isn't there.
float attribute(std::string_view svg, std::string_view name) {
    std::size_t at = svg.find(name);
    return at == std::string_view::npos ? 0 : number(svg.substr(at + name.size()));
}

Shape::Shape(std::string file) : path(std::move(file)), svg(readFile(resourcePath(path)).value_or("")) {
    // Only the text up to the first > is searched, so that sizes of the parts inside the drawing
    // don't count. A file that can't be read leaves svg empty and the size 0.
    std::string_view head = std::string_view(svg).substr(0, svg.find('>'));
    size = {attribute(head, "width=\""), attribute(head, "height=\"")};
    if (head.find("data-stretch") != std::string_view::npos) fit = Fit::Stretch;
    if (head.find("data-cover") != std::string_view::npos) fit = Fit::Cover;
}

// Whether every player sees it soon: on his way into the game, on the main screen or on most others.
bool isOfEveryPlayer(std::string_view name) {
    constexpr std::string_view Starts[] = {"#main2plist/", "#common2plist/", "image/chuangjue",
                                           "image/lixian", "image/jiqing",   "word/chuangjue"};
    return std::any_of(std::begin(Starts), std::end(Starts),
                       [name](std::string_view start) { return name.starts_with(start); });
}

// Draws shapes on a thread of its own before they are asked for, so that a new screen costs no frame.
class ShapesAhead {
public:
    struct Wish {
        std::string path;
        Size size;
    };
    ~ShapesAhead() {
        // The thread looks at the flag between two wishes, so the join waits for the shape being
        // drawn at most. It has to come before the members go, as the thread uses them.
        _ends = true;
        if (_thread.joinable()) _thread.join();
    }
    void start(std::vector<Wish> wishes) {
        // A second start does nothing, because the thread stays joinable until the end.
        if (!_thread.joinable()) _thread = std::thread([this, wishes = std::move(wishes)] { run(wishes); });
    }
    Pixels take(const std::string& path, int quarters) {
        std::lock_guard lock(_mutex);
        auto found = _drawn.find({path, quarters});
        if (found == _drawn.end()) return {};
        // The entry stays behind without pixels, so run still finds its key and doesn't draw the
        // shape again for a later wish. Empty pixels tell the caller to draw for himself.
        Pixels pixels = std::move(found->second);
        found->second = {};
        return pixels;
    }

private:
    void run(const std::vector<Wish>& wishes) {
        // These shapes are the thread's own, so it shares none with Inner::drawn. Each file is
        // read once, however many sizes of it are wished for.
        std::map<std::string, Shape> shapes;
        for (const Wish& wish : wishes) {
            if (_ends) return;
            const Shape& shape = shapes.try_emplace(wish.path, wish.path).first->second;
            if (!shape.isThere()) continue;
            // Must come to the same number as in Inner::draw, or take looks under another key and
            // the work is lost.
            int quarters = shape.quartersFor(wish.size == Size{} ? shape.size : wish.size);
            {
                // The lock is held for the lookup and for storing but not while drawing, so take
                // doesn't wait for a whole shape.
                std::lock_guard lock(_mutex);
                if (_drawn.contains({wish.path, quarters})) continue;
            }
            Pixels pixels = shape.draw(quarters);
            std::lock_guard lock(_mutex);
            _drawn[{wish.path, quarters}] = std::move(pixels);
        }
    }

    std::thread _thread;
    std::atomic<bool> _ends = false;
    std::mutex _mutex;
    std::map<std::pair<std::string, int>, Pixels> _drawn; // empty once taken
};

} // namespace

struct PictureCache::Inner : Object {
    // One drawing of a shape at one fineness, shared by the pictures that show it. Without pixels
    // and with someone waiting, it is being drawn; without both, the next request draws it.
    struct Raster {
        Ref<Picture> pixels;
        std::vector<Ref<Picture>> awaited; // by these, while it is drawn
        bool isLarge = false;
    };

    NameTable<ShapeRow> shapes;
    NameTable<WordRow> words;
    // Background work keeps references to a shape and a raster until it ends. That holds because
    // map nodes don't move, shapes are not erased, and forgetUnseen passes over rasters without
    // pixels.
    std::map<std::string, Shape, std::less<>> drawn; // by path
    std::map<std::pair<std::string, int>, Raster> rasters;
    std::map<std::string, Ref<Picture>, std::less<>> pictures;
    ShapesAhead ahead;
    // Views of the names in the table of words, drawn from the back.
    std::vector<std::string_view> wordsAhead;

    // Copies the place in the texture and leaves size, shape and fit alone, as they differ from
    // picture to picture. The keeper holds the raster's pixels and also tells forgetUnseen whose
    // they are.
    static void fill(Picture& picture, const Ref<Picture>& pixels) {
        picture.texture = pixels->texture;
        picture.keeper = pixels;
        picture.u0 = pixels->u0, picture.v0 = pixels->v0, picture.u1 = pixels->u1, picture.v1 = pixels->v1;
        picture.opaque = pixels->opaque, picture.filled = pixels->filled;
    }

    // The waiting list is emptied on failure too: a later request then tries again, and no
    // reference left there makes a picture seem to be in use.
    void finish(const Shape& shape, Raster& raster, const Pixels& pixels) {
        raster.pixels = toAtlas(pixels, shape.size);
        if (!raster.pixels) WRITE_ERROR(shape.path + " can't be drawn: " + IMG_GetError(), "picture");
        for (const Ref<Picture>& picture : std::exchange(raster.awaited, {}))
            if (raster.pixels) fill(*picture, raster.pixels);
    }

    // Gives the picture the shape's pixels, as fine as that. False when there are none.
    bool rasterize(const Shape& shape, int quarters, const Ref<Picture>& picture) {
        // True can also mean that the pixels come later, so the picture may be shown empty for a
        // while. The first to ask starts the drawing, the others only join the list.
        Raster& raster = rasters[{shape.path, quarters}];
        if (raster.pixels) return fill(*picture, raster.pixels), true;
        raster.awaited.push_back(picture);
        if (raster.awaited.size() > 1) return true; // it is being drawn
        raster.isLarge = shape.isLarge(quarters);
        // Room is made before the new pixels are there. This raster has none yet, so it isn't
        // dropped itself.
        if (raster.isLarge) forgetUnseen();
        Pixels pixels = ahead.take(shape.path, quarters);
        if (pixels.rgba.empty() && raster.isLarge && Background::sparesFrames) {
            auto later = std::make_shared<Pixels>();
            // The work draws from a copy of the shape and writes to pixels that it shares with the
            // end of the job. Only there are raster and pictures touched, and then the scene is
            // drawn anew, since the pictures had been shown without pixels.
            the<Background>().run([shape, quarters, later] { *later = shape.draw(quarters); },
                                  {this, [this, &shape, &raster, later] {
                                       finish(shape, raster, *later);
                                       the<Scene>().redraw();
                                   }});
            return true;
        }
        finish(shape, raster, pixels.rgba.empty() ? shape.draw(quarters) : pixels);
        return bool(raster.pixels);
    }

    // Large pictures that nobody shows leave memory when the next one comes.
    void forgetUnseen() {
        // A name goes first when its picture shows these pixels and only the map holds it; that
        // releases its keeper. If the raster's own reference is then the last one, the raster goes
        // too. A picture still held elsewhere keeps both, and small rasters stay.
        std::erase_if(rasters, [this](const auto& entry) {
            const Ref<Picture>& pixels = entry.second.pixels;
            if (!entry.second.isLarge || !pixels) return false;
            std::erase_if(pictures, [&pixels](const auto& named) {
                return named.second->keeper.get() == pixels.get() && named.second->references() == 1;
            });
            return pixels->references() == 1;
        });
    }

    Ref<Picture> draw(const std::string& path, Size size, float finer = 1) {
        // Missing shapes are remembered as well, so the file is looked for and the error written
        // once for each path.
        auto found = drawn.find(path);
        if (found == drawn.end()) {
            found = drawn.emplace(path, path).first;
            if (!found->second.isThere()) WRITE_ERROR("there is no shape " + path, "picture");
        }
        const Shape& shape = found->second;
        if (!shape.isThere()) return nullptr;
        Ref<Picture> made = new Picture;
        made->size = size == Size{} ? shape.size : size;
        made->shape = shape.size;
        made->fit = shape.fit;
        // A finer drawing changes only the number of pixels; the size in points stays what was
        // asked for.
        int quarters = shape.quartersFor({made->size.width * finer, made->size.height * finer});
        return rasterize(shape, quarters, made) ? made : nullptr;
    }

    static std::string fileOf(std::string_view name) {
        return std::string(name.starts_with('#') ? name.substr(1) : name);
    }

    // "x.png*1.6" is drawn finer, for who shows it 1.6 times as large as it is.
    Ref<Picture> load(std::string_view name) {
        // For "x.png*1.6" the name becomes "x.png" and finer 1.6: a shape 100 points wide at 1
        // pixel per point takes 7 quarters and is 175 pixels wide. A number below 1 or none at all
        // counts as 1.
        float finer = 1;
        if (std::size_t star = name.rfind('*'); star != std::string_view::npos) {
            finer = std::max(1.f, number(name.substr(star + 1)));
            name = name.substr(0, star);
        }
        std::string file = fileOf(name);
        // Files go before the tables, so a bitmap put into the resources replaces a drawn shape. A
        // file that can't be read falls through to the next source.
        if (resourceExists(file)) {
            if (Ref<Picture> made = toAtlas(takePixels(IMG_Load(resourcePath(file).c_str())), {})) return made;
            WRITE_ERROR(file + " can't be read: " + IMG_GetError(), "picture");
        }
        // For "image/a.png" this is "image/a.svg".
        std::string vector = file.substr(0, file.rfind('.')) + ".svg";
        if (resourceExists(vector))
            if (Ref<Picture> made = draw(vector, {}, finer)) return made;
        // The tables are asked with the # still in front, which only file names go without.
        const ShapeRow* row = shapes.find(name);
        const WordRow* word = words.find(name);
        // A name in both tables is drawn as words only when its shape says "word"; any other shape
        // goes first.
        if (word && (!row || row->shape == "word")) {
            Ref<Picture> made = drawWords(word->text, word->style, word->fontSize);
            made->words = word->text;
            return made;
        }
        // Takes up room and shows nothing: it has a size but no pixels.
        if (row && row->shape == "empty") {
            Ref<Picture> made = new Picture;
            made->size = row->size;
            return made;
        }
        if (row && row->shape != "word")
            if (Ref<Picture> made = draw(shapePath(row->shape), row->size, finer)) return made;
        WRITE_ERROR("there is no picture " + std::string(name), "picture");
        // An unknown name shows a plate, in the size of its row if it has one. Should even that
        // fail, an empty picture is returned, because get writes to the result without a test.
        Ref<Picture> plate = draw(shapePath(PlateShape), row ? row->size : PlateSize);
        return plate ? plate : Ref<Picture>(new Picture);
    }
};

PictureCache::PictureCache() : _inner(std::make_unique<Inner>()) {
    // The columns are name, shape, width and height; for words below they are name, text, style
    // and font size.
    _inner->shapes.load("art/pictures", [](const auto& fields) {
        return ShapeRow{fields[1], {number(fields[2]), number(fields[3])}};
    });
    _inner->words.load("art/words", [](const auto& fields) {
        return WordRow{fields[1], fields[2], number(fields[3])};
    });
}

PictureCache::~PictureCache() = default;

// The pixels per point have to be set by now, as they decide the fineness under which the drawings
// are found later. Names with a * are left out, since they name no single picture. A wish without
// a size means the shape's own.
void PictureCache::drawAhead() {
    std::vector<ShapesAhead::Wish> wishes;
    for (const auto& [name, row] : _inner->shapes.all())
        if (isOfEveryPlayer(name) && row.shape != "word" && row.shape != "empty")
            wishes.push_back({shapePath(row.shape), row.size});
    for (const char* figure : {"figure", "light"}) wishes.push_back({shapePath(figure), {}});
    for (const std::string& file : listFolder(resourcePath("figure")))
        for (std::string start : {"man-front-", "woman-front-"})
            if (file.starts_with(start + "stand-") || file.starts_with(start + "walk-"))
                wishes.push_back({"figure/" + file, {}});
    for (std::string folder : {"image", "world"})
        for (const std::string& file : listFolder(resourcePath(folder)))
            if (file.ends_with(".svg")) wishes.push_back({folder + "/" + file, {}});
    _inner->ahead.start(std::move(wishes));
    for (const auto& [name, row] : _inner->words.all())
        if (isOfEveryPlayer(name)) _inner->wordsAhead.push_back(name);
}

// Fonts belong to one thread, so words are drawn between the frames, a few at a time.
bool PictureCache::drawWordsAhead(double seconds) {
    // The clock is read before each picture, so one that takes long can overrun the time. True
    // means that some are left and another call is needed.
    auto ends = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    while (!_inner->wordsAhead.empty() && std::chrono::steady_clock::now() < ends) {
        get(_inner->wordsAhead.back());
        _inner->wordsAhead.pop_back();
    }
    return !_inner->wordsAhead.empty();
}

// The same name gives the same picture until it is dropped or forgotten. Plates for unknown names
// are kept too, so their error isn't written at every request.
Ref<Picture> PictureCache::get(std::string_view name) {
    auto found = _inner->pictures.find(name);
    if (found != _inner->pictures.end()) return found->second;
    Ref<Picture> made;
    if (name.empty() || name == Nothing) {
        made = new Picture;
        made->size = {10, 10};
    } else {
        made = _inner->load(name);
    }
    made->path = name;
    _inner->pictures.emplace(std::string(name), made);
    return made;
}

// Loads nothing; a name that only a pattern covers counts as well.
bool PictureCache::exists(std::string_view name) {
    return _inner->shapes.find(name) || _inner->words.find(name) || resourceExists(Inner::fileOf(name));
}

// Takes colours not yet multiplied by alpha and works on a copy, so the caller's bytes stay as
// they are. Scale is pixels per point: 200 pixels at 2 are 100 points. The cache keeps no
// reference to the result.
Ref<Picture> PictureCache::make(int width, int height, const std::uint8_t* rgba, float scale) {
    std::vector<std::uint8_t> pixels(rgba, rgba + std::size_t(width) * height * 4);
    multiplyAlpha(pixels.data(), pixels.size() / 4);
    Ref<Picture> made = the<Atlas>().add(width, height, pixels.data());
    made->size = made->shape = {float(width) / scale, float(height) / scale};
    return made;
}

Ref<Picture> PictureCache::add(std::string_view path, std::string_view file) {
    return add(path, readPictureFile(file));
}

// Null for empty pixels, and then a picture already under that path stays. Otherwise it is
// replaced, while those who hold the old one keep it.
Ref<Picture> PictureCache::add(std::string_view path, Pixels pixels) {
    multiplyAlpha(pixels.rgba.data(), pixels.rgba.size() / 4);
    Ref<Picture> made = toAtlas(pixels, {});
    if (!made) return nullptr;
    made->path = path;
    _inner->pictures.insert_or_assign(std::string(path), made);
    return made;
}

Ref<Picture> PictureCache::find(std::string_view path) const {
    auto found = _inner->pictures.find(path);
    return found == _inner->pictures.end() ? nullptr : found->second;
}

// The cache's own reference is the first, so more than one means that someone else has the
// picture.
bool PictureCache::isHeldElsewhere(std::string_view path) const {
    auto found = _inner->pictures.find(path);
    return found != _inner->pictures.end() && found->second->references() > 1;
}

// Holders keep their picture; the next get under this path loads a new one.
void PictureCache::drop(std::string_view path) {
    if (auto found = _inner->pictures.find(path); found != _inner->pictures.end()) _inner->pictures.erase(found);
}

} // namespace zk
