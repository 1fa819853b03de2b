#include "base/Instance.h"
#include "base/Log.h"
#include "base/Resources.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Picture.h"
#include "engine/text/WordPicture.h"
#include <SDL_image.h>
#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>
#include <vector>

namespace zk {

float PictureCache::pixelsPerPoint = 1;

namespace {

constexpr Size PlateSize{60, 60}; // of a name that nothing is known of
constexpr std::string_view PlateShape = "plate-clear";
constexpr std::string_view Nothing = "image/cm_null.png";

std::vector<std::string_view> split(std::string_view line) {
    std::vector<std::string_view> fields;
    for (std::size_t at = 0; at <= line.size();) {
        std::size_t end = std::min(line.find('\t', at), line.size());
        fields.push_back(line.substr(at, end - at));
        at = end + 1;
    }
    return fields;
}

float number(std::string_view text) {
    float value = 0;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return value;
}

// A table of picture names; those with a * stand for many, and exact ones go first.
template <class Row> class NameTable {
public:
    template <class Read> void load(std::string_view file, Read read) {
        auto content = readFile(resourcePath(file));
        if (!content) return WRITE_ERROR(std::string(file) + " is missing", "picture");
        _text = std::move(*content);
        std::string_view rest = _text;
        while (!rest.empty()) {
            std::string_view line = rest.substr(0, rest.find('\n'));
            rest.remove_prefix(std::min(rest.size(), line.size() + 1));
            auto fields = split(line);
            if (fields.size() < 4) continue;
            std::size_t star = fields[0].find('*');
            if (star == std::string_view::npos) _exact[fields[0]] = read(fields);
            else _patterns.push_back({fields[0].substr(0, star), fields[0].substr(star + 1), read(fields)});
        }
    }
    const Row* find(std::string_view name) const {
        if (auto found = _exact.find(name); found != _exact.end()) return &found->second;
        for (const Pattern& pattern : _patterns)
            if (name.size() >= pattern.start.size() + pattern.end.size() && name.starts_with(pattern.start) && name.ends_with(pattern.end)) return &pattern.row;
        return nullptr;
    }

private:
    struct Pattern { std::string_view start, end; Row row; };
    std::string _text;
    std::map<std::string_view, Row> _exact;
    std::vector<Pattern> _patterns;
};

struct ShapeRow { std::string_view shape; Size size; };
struct WordRow { std::string_view text, style; float fontSize = 0; };

void multiplyAlpha(std::uint8_t* pixels, std::size_t count) {
    for (std::uint8_t* p = pixels; p < pixels + count * 4; p += 4)
        for (int i = 0; i < 3; ++i) p[i] = std::uint8_t((p[i] * p[3] + 127) / 255);
}

// The pixels of a surface as RGBA rows without gaps.
std::vector<std::uint8_t> pixelsOf(SDL_Surface* surface) {
    SDL_Surface* plain = SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_RGBA32, 0);
    std::vector<std::uint8_t> pixels(std::size_t(plain->w) * plain->h * 4);
    for (int y = 0; y < plain->h; ++y)
        std::copy_n(static_cast<std::uint8_t*>(plain->pixels) + std::ptrdiff_t(y) * plain->pitch, plain->w * 4, pixels.begin() + std::ptrdiff_t(y) * plain->w * 4);
    SDL_FreeSurface(plain);
    return pixels;
}

Ref<Picture> fromSurface(SDL_Surface* surface, Size points) {
    if (!surface) return nullptr;
    std::vector<std::uint8_t> pixels = pixelsOf(surface);
    multiplyAlpha(pixels.data(), pixels.size() / 4);
    Ref<Picture> made = the<Atlas>().add(surface->w, surface->h, pixels.data());
    made->size = points == Size{} ? Size{float(surface->w), float(surface->h)} : points;
    made->shape = made->size;
    SDL_FreeSurface(surface);
    return made;
}

// A drawn shape: its text and what its head says.
struct Shape {
    std::string svg;
    Size size;
    Fit fit = Fit::Contain;
    std::map<int, Ref<Picture>> rasters; // by quarters of their own size
};

float attribute(std::string_view svg, std::string_view name) {
    std::size_t at = svg.find(name);
    return at == std::string_view::npos ? 0 : number(svg.substr(at + name.size()));
}

} // namespace

struct PictureCache::Inner {
    NameTable<ShapeRow> shapes;
    NameTable<WordRow> words;
    std::map<std::string, Shape, std::less<>> drawn;
    std::map<std::string, Ref<Picture>, std::less<>> pictures;

    Shape* shape(std::string_view name, std::string_view file = {}) {
        auto found = drawn.find(name);
        if (found == drawn.end()) {
            Shape made;
            // A name with a folder is another picture of the client.
            std::string path = !file.empty() ? std::string(file) : (name.find('/') == std::string_view::npos ? "art/" : "") + std::string(name) + ".svg";
            if (auto content = readFile(resourcePath(path))) {
                std::string_view head = std::string_view(*content).substr(0, content->find('>'));
                made.size = {attribute(head, "width=\""), attribute(head, "height=\"")};
                if (head.find("data-stretch") != std::string_view::npos) made.fit = Fit::Stretch;
                if (head.find("data-cover") != std::string_view::npos) made.fit = Fit::Cover;
                made.svg = std::move(*content);
            } else {
                WRITE_ERROR("there is no shape " + path, "picture");
            }
            found = drawn.emplace(name, std::move(made)).first;
        }
        return found->second.size.width > 0 && found->second.size.height > 0 ? &found->second : nullptr;
    }

    // The shape's pixels, fine enough for a picture of that size.
    Ref<Picture> raster(Shape& shape, Size size) {
        float wide = size.width / shape.size.width, high = size.height / shape.size.height;
        float scale = shape.fit == Fit::Stretch ? 1 : shape.fit == Fit::Cover ? std::max(wide, high) : std::min(wide, high);
        int quarters = std::clamp(int(std::ceil(scale * pixelsPerPoint * 4 - .01f)), 1, 32);
        Ref<Picture>& made = shape.rasters[quarters];
        if (made) return made;
        int width = std::max(1, int(std::lround(shape.size.width * float(quarters) / 4))), height = std::max(1, int(std::lround(shape.size.height * float(quarters) / 4)));
        SDL_RWops* bytes = SDL_RWFromConstMem(shape.svg.data(), int(shape.svg.size()));
        made = fromSurface(IMG_LoadSizedSVG_RW(bytes, width, height), shape.size);
        SDL_RWclose(bytes);
        if (!made) {
            WRITE_ERROR(std::string("a shape can't be drawn: ") + IMG_GetError(), "picture");
            made = new Picture;
        }
        return made;
    }

    Ref<Picture> draw(std::string_view shapeName, Size size, std::string_view file = {}) {
        Shape* found = shape(shapeName, file);
        if (!found) return nullptr;
        if (size == Size{}) size = found->size;
        Ref<Picture> pixels = raster(*found, size);
        Ref<Picture> made = new Picture;
        made->texture = pixels->texture;
        made->keeper = pixels;
        made->u0 = pixels->u0, made->v0 = pixels->v0, made->u1 = pixels->u1, made->v1 = pixels->v1;
        made->size = size;
        made->shape = found->size;
        made->fit = found->fit;
        return made;
    }

    static std::string fileOf(std::string_view name) { return std::string(name.starts_with('#') ? name.substr(1) : name); }

    Ref<Picture> load(std::string_view name) {
        std::string file = fileOf(name);
        if (resourceExists(file)) {
            if (Ref<Picture> made = fromSurface(IMG_Load(resourcePath(file).c_str()), {})) return made;
            WRITE_ERROR(file + " can't be read: " + IMG_GetError(), "picture");
        }
        std::string vector = file.substr(0, file.rfind('.')) + ".svg";
        if (resourceExists(vector))
            if (Ref<Picture> made = draw(vector, {}, vector)) return made;
        const ShapeRow* row = shapes.find(name);
        const WordRow* word = words.find(name);
        if (word && (!row || row->shape == "word")) {
            Ref<Picture> made = drawWords(word->text, word->style, word->fontSize);
            made->words = word->text;
            return made;
        }
        if (row && row->shape == "empty") {
            Ref<Picture> made = new Picture;
            made->size = row->size;
            return made;
        }
        if (row && row->shape != "word")
            if (Ref<Picture> made = draw(row->shape, row->size)) return made;
        if (LOG_LEVEL > 0) WRITE_INFO("no picture " + std::string(name), "picture");
        Ref<Picture> plate = draw(PlateShape, row ? row->size : PlateSize);
        return plate ? plate : Ref<Picture>(new Picture);
    }
};

PictureCache::PictureCache() : _inner(std::make_unique<Inner>()) {
    _inner->shapes.load("art/pictures.tsv", [](const auto& fields) { return ShapeRow{fields[1], {number(fields[2]), number(fields[3])}}; });
    _inner->words.load("art/words.tsv", [](const auto& fields) { return WordRow{fields[1], fields[2], number(fields[3])}; });
}

PictureCache::~PictureCache() = default;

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

bool PictureCache::exists(std::string_view name) {
    return _inner->shapes.find(name) || _inner->words.find(name) || resourceExists(Inner::fileOf(name));
}

Ref<Picture> PictureCache::make(int width, int height, const std::uint8_t* rgba, float scale) {
    std::vector<std::uint8_t> pixels(rgba, rgba + std::size_t(width) * height * 4);
    multiplyAlpha(pixels.data(), pixels.size() / 4);
    Ref<Picture> made = the<Atlas>().add(width, height, pixels.data());
    made->size = made->shape = {float(width) / scale, float(height) / scale};
    return made;
}

Ref<Picture> PictureCache::find(std::string_view path) const {
    auto found = _inner->pictures.find(path);
    return found == _inner->pictures.end() ? nullptr : found->second;
}

bool PictureCache::isHeldElsewhere(std::string_view path) const {
    auto found = _inner->pictures.find(path);
    return found != _inner->pictures.end() && found->second->references() > 1;
}

void PictureCache::drop(std::string_view path) {
    if (auto found = _inner->pictures.find(path); found != _inner->pictures.end()) _inner->pictures.erase(found);
}

} // namespace zk
