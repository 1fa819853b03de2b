/*
 * Turns pictures, fills and triangles into quads and sends them to OpenGL ES in batches. The
 * drawing methods build four corners, quad() cuts them to the present clip, and emit() hands them
 * on: to a measurement, to the list of a kept screen or to the batch that flush() draws. Targets
 * form a stack, and the first stencil opens a layer on it whose result comes back as one quad.
 * Between beginScreen() and endScreen() the screen's quads are gathered and compared with the
 * frame before, then the boxes that differ are drawn anew.
 */
#include "engine/draw/Canvas.h"

#include "base/Log.h"
#include "engine/draw/Changes.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/FrameList.h"
#include "engine/draw/ShownScreen.h"
#include "engine/draw/TextureContent.h"

#include <GLES3/gl3.h>
#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <cstring>
#include <optional>
#include <utility>

namespace zk {
namespace {

// The indices are 16 bits wide and each quad has four vertices, so this can't go above 16384. The
// constructor fills the index buffer for exactly this many.
constexpr int MostQuads = 4096; // of one draw call
// The fragment shader has one sampler and one comparison for each slot, so a change here needs the
// same change there.
constexpr int Slots = 4;        // textures that one draw call can read
constexpr float MinArea = 4000; // points from which quads of one kind are worth a draw call of their own
// It has to be above the shader's last comparison: a slot of 255 passes none of them and leaves
// the texel white, so just the vertex colour counts.
constexpr std::uint8_t NoTexture = 255;

// Its 24 bytes are without gaps. begin() describes them to OpenGL by their offsets, and
// contentOf() reads them as three words of 64 bits.
struct GpuVertex {
    float x, y, u, v;
    std::uint8_t color[4];
    // All four go to the shader as "extra", scaled to 0..1, but it reads just slot and grey;
    // opaque serves the code here, which turns blending off by it and skips what lies below.
    std::uint8_t slot, grey, opaque, unused; // opaque: nothing below shows through
};

// The programs differ in what a pixel costs; most pixels need no more than the second.
enum ProgramKind { Flat, Plain, Mixed, Cut, ProgramKinds };
// In the order of ProgramKind. The constructor puts each behind a #define, which picks the parts
// of the shader text that are compiled.
constexpr const char* Names[ProgramKinds] = {"FLAT", "PLAIN", "MIXED", "CUT"};

// Points become clip space by view, with the scale in xy and the shift in zw, so a new target
// needs a new uniform but no new vertices.
constexpr const char* VertexShader = R"(
attribute vec2 at;
attribute vec2 texel;
attribute vec4 tint;
attribute vec4 extra;
uniform vec4 view;
varying vec2 uv;
varying vec4 color;
#if defined(MIXED) || defined(CUT)
varying vec2 kind;
#endif
void main() {
    gl_Position = vec4(at * view.xy + view.zw, 0.0, 1.0);
    uv = texel;
    color = tint;
#if defined(MIXED) || defined(CUT)
    kind = vec2(extra.x * 255.0, extra.y);
#endif
})";

// The slot arrives as an interpolated float, so it is compared at the halves between the whole
// numbers; a value of 1.99 still reads page2. CUT drops a pixel altogether, since one that is
// merely transparent would still change the stencil.
constexpr const char* FragmentShader = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying vec2 uv;
varying vec4 color;
uniform sampler2D page0;
#if defined(FLAT)
void main() { gl_FragColor = color; }
#elif defined(PLAIN)
void main() { gl_FragColor = texture2D(page0, uv) * color; }
#else
varying vec2 kind;
uniform sampler2D page1;
uniform sampler2D page2;
uniform sampler2D page3;
uniform float threshold;
void main() {
    vec4 c = vec4(1.0);
    if (kind.x < 0.5) c = texture2D(page0, uv);
    else if (kind.x < 1.5) c = texture2D(page1, uv);
    else if (kind.x < 2.5) c = texture2D(page2, uv);
    else if (kind.x < 3.5) c = texture2D(page3, uv);
    c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), kind.y);
    c *= color;
#ifdef CUT
    if (c.a <= threshold) discard;
#endif
    gl_FragColor = c;
}
#endif
)";

// The head with the #define is passed as a string of its own ahead of the source, so the source
// can't begin with a #version line.
GLuint compile(GLenum kind, const std::string& head, const char* source) {
    GLuint shader = glCreateShader(kind);
    const char* texts[] = {head.c_str(), source};
    glShaderSource(shader, 2, texts, nullptr);
    glCompileShader(shader);
    GLint sound = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &sound);
    if (!sound) {
        char text[512];
        glGetShaderInfoLog(shader, sizeof text, nullptr, text);
        WRITE_ERROR(std::string("a shader can't be compiled: ") + text, "draw");
    }
    return shader;
}

// What lies on the left of a line is inside.
struct Edge {
    // a * x + b * y + c is zero on the line and grows towards the inside. {1, 0, -20} keeps what
    // has x >= 20.
    float a, b, c;
    float inside(const GpuVertex& v) const { return a * v.x + b * v.y + c; }
};

// The box bounds everything even when there are edges, so a test against it alone can rule a quad
// out but can't prove that a slanted clip shows it.
struct Clip {
    Rect box;                // nothing outside is drawn
    std::vector<Edge> edges; // and nothing outside these, where a clip is slanted
};

// The buffers hold colours multiplied by alpha, so the clear colour has to be multiplied too: red
// 255 with alpha 128 clears to about .5 in both channels.
void clearTo(Color color) {
    float alpha = color.a / 255.f;
    glClearColor(color.r / 255.f * alpha, color.g / 255.f * alpha, color.b / 255.f * alpha, alpha);
    glClear(GL_COLOR_BUFFER_BIT);
}

// Slot, grey and opaque are taken over from the first end, as they are the same all over a quad;
// position, texel and colour are mixed.
GpuVertex between(const GpuVertex& from, const GpuVertex& to, float share) {
    GpuVertex v = from;
    v.x += (to.x - from.x) * share, v.y += (to.y - from.y) * share;
    v.u += (to.u - from.u) * share, v.v += (to.v - from.v) * share;
    for (int i = 0; i < 4; ++i) v.color[i] = std::uint8_t(from.color[i] + (to.color[i] - from.color[i]) * share);
    return v;
}

// Compared exactly, and in the order in which place() lays the corners. A mirrored box passes, one
// turned by a quarter doesn't, as its first side then runs upwards.
bool isBox(const GpuVertex (&at)[4]) {
    return at[0].y == at[1].y && at[1].x == at[2].x && at[2].y == at[3].y && at[3].x == at[0].x;
}

// From the lower left corner round to the upper left one, in one colour.
bool isUpright(const GpuVertex (&at)[4]) {
    // within() moves texels along x and y separately and doesn't touch colours, so a quad with a
    // turned picture or a colour gradient has to fail here and take the way through emitCut().
    auto alike = [&](int i) { return std::equal(at[0].color, at[0].color + 4, at[i].color); };
    return isBox(at) && at[0].x < at[1].x && at[0].y < at[3].y && at[0].v == at[1].v && at[1].u == at[2].u &&
           alike(1) && alike(2) && alike(3);
}

// What the box leaves of an upright quad.
struct Quad {
    GpuVertex corners[4];
};
// Each corner is pulled into the box and its texel moves by the same share. With x from 0 to 100,
// u from 0 to 1 and a box that begins at 20, the left corners come to x 20 and u .2. The quad must
// be upright, which also keeps wide and high above zero, and must overlap the box, as quad() has
// checked.
Quad within(const Rect& box, const GpuVertex (&at)[4]) {
    Quad quad{{at[0], at[1], at[2], at[3]}};
    float wide = at[1].x - at[0].x, high = at[3].y - at[0].y;
    for (GpuVertex& corner : quad.corners) {
        float x = std::clamp(corner.x, box.x, box.right()), y = std::clamp(corner.y, box.y, box.top());
        corner.u += (at[1].u - at[0].u) * (x - corner.x) / wide;
        corner.v += (at[3].v - at[0].v) * (y - corner.y) / high;
        corner.x = x, corner.y = y;
    }
    return quad;
}

} // namespace

// What is drawn into, and the quads that wait to go there.
struct Target {
    // Which one is bound is state of OpenGL, so show() has to run whenever another Target becomes
    // the present one.
    GLuint frameBuffer = 0;
    Size points;
    int width = 0, height = 0; // pixels
    int x = 0, y = 0;          // of its lower left corner, where it is only a part of its points
    // The last one is in force. The first covers the whole target and popClip() leaves it there,
    // so back() has something to return.
    std::vector<Clip> clips;
    // How many stencils are nested. Pixels inside all of them hold this number in the stencil
    // buffer, and drawing is let through where the two are equal.
    int stencilDepth = 0;
    // Blending is set once for a whole batch, so the quads in it have to agree in this.
    bool erases = false;
    bool upperRowFirst = false; // as windows keep their pixels
    std::uint64_t content = 0;  // of all that was drawn so far, where the screen needs to know it
    // Four corners for each quad, in the order that the index buffer expects: round the quad, with
    // the diagonal from the first to the third.
    std::vector<GpuVertex> batch;
    // The ids of the textures that the waiting quads refer to by number. Those from usedSlots on
    // are left over from earlier batches.
    std::array<GLuint, Slots> slots{};
    int usedSlots = 0;

    // A layer holds just a part of its target but is drawn with the same points. Shifting the
    // viewport does that: for a layer that begins at pixel 100, 50 it starts at -100, -50, so that
    // pixel falls on the layer's 0, 0.
    void show() const { // what is sent next goes here
        glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
        glViewport(-x, -y, width, height);
        if (stencilDepth) glEnable(GL_STENCIL_TEST);
        else glDisable(GL_STENCIL_TEST);
        if (stencilDepth) glStencilFunc(GL_EQUAL, stencilDepth, 0xFF);
    }
};

// Stencils need a buffer of their own. Screens have none, since it makes each of their pixels dearer: what is cut out
// is drawn beside them and then goes onto them as one picture.
struct Layer {
    Ref<RenderTexture> texture;
    int idle = 0; // frames
    // Stays set after popLayer() until the next begin(). The quad that shows the layer may still
    // wait in a batch or in the screen's list, and drawing something else into the layer would
    // change what it shows.
    bool taken = false;
    Size size() const { return texture->picture()->size; } // pixels
};

// A screen's quad waits until all are known, and then goes out where the screen has changed.
struct KeptQuad {
    GpuVertex corners[4];
    // A plain pointer that keeps nothing alive, yet drawKept() reads through it in endScreen().
    // The texture has to live until then.
    const Texture* texture;
    bool erases;
    Rect box;              // points
    std::uint64_t content; // of all of it

    // Nothing can be seen through it anywhere in its box.
    bool covers() const { return corners[0].opaque && !erases && isBox(corners); }
    // Quads with the same number can share a draw call without a change of texture or blending.
    // Texture 5, opaque, neither grey nor erasing, gives 5 * 8 + 2 = 42. Without a texture the
    // upper bits are 0.
    std::uint64_t look() const {
        return std::uint64_t(texture ? texture->id() : 0) << 3 | unsigned(corners[0].grey != 0) << 2 |
               unsigned(corners[0].opaque) << 1 | unsigned(erases);
    }

    // Where in its texture the screen's upper left pixel would lie, if its pixels go there as they are.
    std::optional<Point> copied(Size pixels, Size points) const {
        // Corner 0 is the lower left one and corner 2 the upper right one. Texture rows count from
        // above and points from below, hence the subtraction from the height: with one pixel to a
        // point, a screen 1000 high and a whole texture whose top lies at 900, the screen's first
        // row would be row -100 of the texture.
        const GpuVertex &low = corners[0], &high = corners[2];
        if (!texture || !covers() || low.grey) return std::nullopt;
        // A copy takes the texels as they are, so any tint or transparency rules it out.
        for (const GpuVertex& corner : corners)
            for (std::uint8_t color : corner.color)
                if (color != 255) return std::nullopt;
        float scaleX = pixels.width / points.width, scaleY = pixels.height / points.height;
        float wide = float(texture->width()), tall = float(texture->height());
        // A twentieth of a pixel is allowed for what float arithmetic loses.
        auto near = [](float a, float b) { return std::abs(a - b) < .05f; };
        Point at{low.u * wide - low.x * scaleX, high.v * tall - (pixels.height - high.y * scaleY)};
        Point whole{std::round(at.x), std::round(at.y)};
        // Texels and pixels have to match one to one and lie on whole pixels. The differences keep
        // their sign, so a mirrored picture fails as well.
        if (!near((high.u - low.u) * wide, (high.x - low.x) * scaleX) ||
            !near((low.v - high.v) * tall, (high.y - low.y) * scaleY) || !near(at.x, whole.x) || !near(at.y, whole.y))
            return std::nullopt;
        return whole;
    }
};

// A box of the screen that is drawn anew.
struct ChangedPart {
    Rect pixels, box;      // the same in points
    // Quads before it are hidden in this box and needn't be drawn there. It stays 0 if no quad
    // covers the box, and then the ground has to be cleared first.
    std::size_t first = 0; // the quad that it begins with
    bool covered = false;  // by that one
    bool shows(std::size_t number, const KeptQuad& quad) const { return number >= first && box.intersects(quad.box); }
};

// Being a Target itself, it is the present one; the targets below it wait in the list. Methods
// therefore use batch, clips and the rest directly, whatever they draw into.
struct Canvas::Inner : Target {
    struct Program {
        GLuint id = 0;
        // A program keeps its uniforms while others are in use, so the values last sent are noted
        // here and use() sends them again just when they differ.
        GLint view = 0, page = 0, threshold = 0;
        int pageSlot = 0;
        Size points; // that it was told last
        bool upperRowFirst = false;
    };
    std::array<Program, ProgramKinds> programs;
    GLuint vertices = 0, indices = 0;
    // Below zero except while pushStencil() draws a shape. flush() takes that as the sign to
    // choose among the other programs instead of Cut.
    float threshold = -1;             // what is less opaque isn't drawn
    std::vector<GpuVertex> cut, kept; // a quad on its way through the clip
    std::vector<Target> targets;      // those below wait with their quads, so that none is begun twice in a frame
    std::vector<Layer> layers;
    struct OpenLayer {
        std::size_t index;
        Rect pixels; // of the target below
    };
    std::vector<OpenLayer> openLayers;
    // In this state emit() widens the box and draws nothing. It begins empty, and pushStencil()
    // takes it out again.
    std::optional<Rect> measured;    // has a value while quads are only measured
    bool keeps = false;              // this frame is one of the screen's
    // slotOf() sets this and sourceContent, and keep() and contentOf() read them, so slotOf() has
    // to come before the quads of each texture, even on a screen where the slot itself isn't used.
    const Texture* source = nullptr; // of the quads that come next
    std::uint64_t sourceContent = 0;
    Color ground; // of the screen, below all that is drawn on it
    Color formerGround;
    FrameList<KeptQuad> screen;
    Around around;
    std::uint64_t textures = 0; // their changes until this frame
    Changes changes;
    DrawOrder order;
    std::unique_ptr<ShownScreen> shown;
    // The last two are copied in end(), so that whoever asks in the middle of a frame gets the
    // numbers of a whole one.
    int drawCalls = 0, sprites = 0, lastDrawCalls = 0, lastSprites = 0;

    void pushTarget(Target to) {
        // Has to come before the push, as isScreen() is true just while no target waits below.
        if (isScreen()) around.steady = false; // what is drawn there has to be drawn again, or shows something new
        // Moves the Target part of this object onto the stack along with its waiting quads. They
        // aren't flushed: they go out when the target is the present one again.
        targets.push_back(std::exchange(static_cast<Target&>(*this), std::move(to)));
        show();
    }
    void popTarget() {
        // The batch belongs to the target that is about to be overwritten, so its quads have to be
        // drawn while its frame buffer is still bound.
        flush();
        static_cast<Target&>(*this) = std::move(targets.back());
        targets.pop_back();
        show();
    }
    void pushLayer(Rect shape);
    void popLayer();
    void flush();
    void drawQuads(std::size_t from, std::size_t to, ProgramKind kind, bool opaque = false);
    void use(ProgramKind kind, int slot);
    // Call it before slotOf(): the flush gives up all slots, and a number fetched earlier would
    // then point at another texture.
    void setErases(bool to) {
        if (erases == to) return;
        // A screen's quads each remember whether they erase, so nothing has to go out there.
        if (!isScreen()) flush();
        erases = to;
    }
    bool isScreen() const { return keeps && targets.empty(); }
    bool remembers() const { return isScreen() && !measured; }
    // Gives the texture a number for the present batch, the old one if it has one already. With
    // all four slots taken, a fifth texture first sends the batch out and then gets slot 0. The
    // number holds until the next flush(), apart from the one in emit(), which keeps the slots.
    std::uint8_t slotOf(const Texture* texture) {
        source = texture;
        if (keeps) sourceContent = texture ? textureContent(texture->id()) : 0;
        if (!texture || isScreen()) return NoTexture; // a screen's quads get theirs when they go out
        for (int i = 0; i < usedSlots; ++i)
            if (slots[std::size_t(i)] == texture->id()) return std::uint8_t(i);
        if (usedSlots == Slots) flush();
        slots[std::size_t(usedSlots)] = texture->id();
        return std::uint8_t(usedSlots++);
    }
    void emit(const GpuVertex (&corners)[4]) {
        if (measured) return measure(corners);
        if (isScreen()) return keep(corners);
        // What is drawn beside the screen leaves its trace here. popLayer() passes it on as the
        // content of the layer's quad, so a change inside a layer shows up as a change of the
        // screen.
        if (keeps) content = contentOf(corners, content);
        if (batch.size() >= MostQuads * 4) flushKeepingSlots();
        batch.insert(batch.end(), corners, corners + 4);
        ++sprites;
    }
    // The corners that emit() is about to add already carry slot numbers, and their caller may add
    // more with the same ones. The ids are still in slots, so giving back the count is enough for
    // the next flush() to bind them again.
    void flushKeepingSlots() {
        int kept = usedSlots;
        flush();
        usedSlots = kept;
    }
    void measure(const GpuVertex (&corners)[4]) {
        for (const GpuVertex& v : corners) {
            Rect& all = *measured;
            // The first point starts the box, and the tiny size keeps it from counting as empty at
            // the next point. From (10, 20) and (30, 5) comes x 10, y 5, width 20 and height
            // 15.01.
            if (all.empty()) all = {v.x, v.y, .01f, .01f};
            float right = std::max(all.right(), v.x), top = std::max(all.top(), v.y);
            all.x = std::min(all.x, v.x), all.y = std::min(all.y, v.y);
            all.width = right - all.x, all.height = top - all.y;
        }
    }
    std::uint64_t contentOf(const GpuVertex (&corners)[4], std::uint64_t before) const;
    void keep(const GpuVertex (&corners)[4]);
    const std::vector<Rect>& findChanges();
    std::vector<ChangedPart> changedParts(const std::vector<Rect>& boxes) const;
    void drawKept(const std::vector<Rect>& boxes);
    void clearGround(const std::vector<ChangedPart>& parts) const;
    std::size_t copyGround(const std::vector<ChangedPart>& parts) const;
    void emitCut();
    void quad(const GpuVertex (&corners)[4]);
    void fillScreen();
};

void Canvas::Inner::use(ProgramKind kind, int slot) {
    Program& program = programs[kind];
    glUseProgram(program.id);
    if (program.points != points || program.upperRowFirst != upperRowFirst) {
        program.points = points, program.upperRowFirst = upperRowFirst;
        float up = upperRowFirst ? -1 : 1;
        // Maps 0..width and 0..height to -1..1. With a width of 800, x 0 gives -1 and x 800 gives
        // 1. With the upper row first the sign of y turns: the upper edge comes to -1, where
        // OpenGL has its first row.
        glUniform4f(program.view, 2 / points.width, 2 * up / points.height, -1, -up);
    }
    // pageSlot starts at 0 because the constructor points page0 at unit 0; the cached value and
    // the uniform have to stay equal.
    if (kind == Plain && program.pageSlot != slot) glUniform1i(program.page, program.pageSlot = slot);
    if (kind == Cut) glUniform1f(program.threshold, threshold);
}

// Draws quads from up to but without to, out of the batch that flush() has uploaded. For Plain the
// whole range must share the slot of its first quad. Blending is switched off for opaque ones,
// where it would cost time and change nothing.
void Canvas::Inner::drawQuads(std::size_t from, std::size_t to, ProgramKind kind, bool opaque) {
    use(kind, batch[from * 4].slot);
    if (opaque) glDisable(GL_BLEND);
    // The offset is in bytes of the index buffer: six indices of two bytes for each quad, so quad
    // 10 begins at 120.
    glDrawElements(GL_TRIANGLES, GLsizei((to - from) * 6), GL_UNSIGNED_SHORT,
                   reinterpret_cast<const void*>(from * 6 * sizeof(std::uint16_t)));
    if (opaque) glEnable(GL_BLEND);
    ++drawCalls;
}

// Quads of one kind that take much room go out by themselves, with the cheapest program; small ones go together, since
// a draw call costs more than their pixels.
void Canvas::Inner::flush() {
    // The slots are given up even if no quad waits: a texture may have got one and then all of its
    // quads fell outside the clip.
    int used = std::exchange(usedSlots, 0);
    if (batch.empty()) return;
    for (int i = 0; i < used; ++i) {
        glActiveTexture(GLenum(GL_TEXTURE0 + i));
        glBindTexture(GL_TEXTURE_2D, slots[std::size_t(i)]);
    }
    // With unit 0 active again, a later glBindTexture changes that unit and not the last slot
    // bound here.
    glActiveTexture(GL_TEXTURE0);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(batch.size() * sizeof(GpuVertex)), batch.data(), GL_STREAM_DRAW);
    // Colours come multiplied by alpha, so they are added as they are to what the alpha leaves of
    // the ground. Erasing adds nothing and just takes away. Blend::Add needs no case here:
    // setColor() gives it alpha 0, so all of the ground remains.
    glBlendFunc(erases ? GL_ZERO : GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    std::size_t quads = batch.size() / 4;
    if (threshold >= 0) {
        drawQuads(0, quads, Cut);
    } else {
        // A grey quad is like no other, not even another grey one, and so forms a run by itself.
        // Opaque ones are kept apart because blending is switched for a whole run.
        auto alike = [this](std::size_t a, std::size_t b) {
            const GpuVertex &one = batch[a * 4], &other = batch[b * 4];
            return one.slot == other.slot && !one.grey && !other.grey && one.opaque == other.opaque;
        };
        auto kindOf = [this](std::size_t quad) {
            const GpuVertex& v = batch[quad * 4];
            return v.grey ? Mixed : v.slot == NoTexture ? Flat : Plain;
        };
        // For a box of 100 by 100 it is 20000 / 2 = 10000. It also holds for a triangle whose last
        // corner is doubled, and abs() makes it independent of the direction of the corners.
        auto areaOf = [this](std::size_t quad) {
            const GpuVertex* at = &batch[quad * 4]; // half the product of its diagonals
            return std::abs((at[2].x - at[0].x) * (at[3].y - at[1].y) - (at[3].x - at[1].x) * (at[2].y - at[0].y)) / 2;
        };
        // Order is kept throughout, since later quads lie over earlier ones. With runs of 300,
        // 5000 and 200 points the first waits, then goes out as Mixed just before the second,
        // which goes alone; the third follows after the loop. That makes three calls.
        std::size_t waiting = 0; // from there to the present run, small ones
        for (std::size_t first = 0, next; first < quads; first = next) {
            float area = areaOf(first);
            for (next = first + 1; next < quads && alike(first, next); ++next) area += areaOf(next);
            if (area < MinArea) continue;
            if (waiting < first) drawQuads(waiting, first, Mixed);
            // An erasing quad may be opaque by its colour, but it works through blending and must
            // keep it.
            drawQuads(first, next, kindOf(first), batch[first * 4].opaque && !erases);
            waiting = next;
        }
        if (waiting < quads) drawQuads(waiting, quads, Mixed);
    }
    batch.clear();
}

// A quad that reaches over the present clip loses what lies outside.
void Canvas::Inner::quad(const GpuVertex (&corners)[4]) {
    // The corners must already have their slot. Quads that lie inside pass unchanged, upright ones
    // are trimmed and stay one quad, and the rest are cut as polygons.
    const Clip& clip = clips.back();
    float left = std::min({corners[0].x, corners[1].x, corners[2].x, corners[3].x}),
          right = std::max({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    float bottom = std::min({corners[0].y, corners[1].y, corners[2].y, corners[3].y}),
          top = std::max({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    // Merely touching the box counts as outside, so no quads without area come out of the trimming
    // below.
    if (right <= clip.box.x || left >= clip.box.right() || top <= clip.box.y || bottom >= clip.box.top()) return;
    if (clip.edges.empty() && left >= clip.box.x && right <= clip.box.right() && bottom >= clip.box.y &&
        top <= clip.box.top())
        return emit(corners);

    // Besides being quicker, this leaves a box a box, so that on a screen covers() can still find
    // it to hide what lies below.
    if (clip.edges.empty() && isUpright(corners)) return emit(within(clip.box, corners).corners);
    cut.assign(corners, corners + 4);
    emitCut();
}

// Cuts the polygon by one line after another, each time keeping the corners inside and adding one
// where a side crosses the line. cut and kept are swapped instead of made anew, so their memory is
// used again from quad to quad.
void Canvas::Inner::emitCut() {
    const Clip& clip = clips.back();
    auto cutBy = [this](const Edge& edge) {
        kept.clear();
        for (std::size_t i = 0; i < cut.size(); ++i) {
            const GpuVertex& from = cut[i];
            const GpuVertex& to = cut[(i + 1) % cut.size()];
            float here = edge.inside(from), there = edge.inside(to);
            if (here >= 0) kept.push_back(from);
            // The share of the way at which the side meets the line: 3 inside and 1 outside gives
            // 3 / 4. The two signs differ here, so the divisor can't be zero.
            if ((here < 0) != (there < 0)) kept.push_back(between(from, to, here / (here - there)));
        }
        cut.swap(kept);
    };
    cutBy({1, 0, -clip.box.x});
    cutBy({-1, 0, clip.box.right()});
    cutBy({0, 1, -clip.box.y});
    cutBy({0, -1, clip.box.top()});
    for (const Edge& edge : clip.edges) cutBy(edge);
    // Fans out from corner 0 and puts two triangles into each quad. Five corners give 0 1 2 3 and
    // then 0 3 4 4, whose second triangle has no area. With fewer than three corners left, nothing
    // is emitted.
    for (std::size_t i = 1; i + 1 < cut.size(); i += 2) {
        const GpuVertex& last = cut[std::min(i + 2, cut.size() - 1)];
        emit({cut[0], cut[i], cut[i + 1], last});
    }
}

// Covers the target as far as the present clip allows. It serves to change the stencil while
// colours are masked, so its white isn't seen.
void Canvas::Inner::fillScreen() {
    GpuVertex v{0, 0, 0, 0, {255, 255, 255, 255}, NoTexture, 0, 0, 0};
    GpuVertex corners[4] = {v, v, v, v};
    corners[1].x = corners[2].x = points.width;
    corners[2].y = corners[3].y = points.height;
    quad(corners);
}

// Needs a current OpenGL context, as do the destructor and all drawing.
Canvas::Canvas() : _inner(std::make_unique<Inner>()) {
    Inner& in = *_inner;
    for (int kind = 0; kind < ProgramKinds; ++kind) {
        Inner::Program& program = in.programs[std::size_t(kind)];
        std::string head = std::string("#define ") + Names[kind] + "\n";
        GLuint vertex = compile(GL_VERTEX_SHADER, head, VertexShader),
               fragment = compile(GL_FRAGMENT_SHADER, head, FragmentShader);
        program.id = glCreateProgram();
        glAttachShader(program.id, vertex);
        glAttachShader(program.id, fragment);
        const char* attributes[] = {"at", "texel", "tint", "extra"};
        // Has to happen before linking. With the same places in all programs, begin() can describe
        // the vertices once and use() can change programs freely.
        for (GLuint i = 0; i < 4; ++i) glBindAttribLocation(program.id, i, attributes[i]);
        glLinkProgram(program.id);
        glDeleteShader(vertex);
        glDeleteShader(fragment);
        glUseProgram(program.id);
        auto place = [&program](const std::string& name) { return glGetUniformLocation(program.id, name.c_str()); };
        // The cheaper programs lack some of these uniforms. Their place is then -1, which OpenGL
        // ignores. Values go to the program in use, hence the glUseProgram before.
        for (int i = 0; i < Slots; ++i) glUniform1i(place("page" + std::to_string(i)), i);
        program.view = place("view"), program.page = place("page0"), program.threshold = place("threshold");
    }

    std::vector<std::uint16_t> order;
    order.reserve(MostQuads * 6);
    for (int quad = 0; quad < MostQuads; ++quad)
        for (int corner : {0, 1, 2, 0, 2, 3}) order.push_back(std::uint16_t(quad * 4 + corner));
    glGenBuffers(1, &in.vertices);
    glGenBuffers(1, &in.indices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, in.indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(order.size() * 2), order.data(), GL_STATIC_DRAW);
    in.batch.reserve(MostQuads * 4);
}

// Deletes what the constructor made. The layers and the kept screen hold their own resources and
// go with _inner.
Canvas::~Canvas() {
    glDeleteBuffers(1, &_inner->vertices);
    glDeleteBuffers(1, &_inner->indices);
    for (const Inner::Program& program : _inner->programs) glDeleteProgram(program.id);
}

void Canvas::begin(int pixelWidth, int pixelHeight, Size points) {
    Inner& in = *_inner;
    GLint screen = 0;
    // Whatever frame buffer is bound at the call is taken as the screen, so the caller has to bind
    // the right one first.
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &screen);
    in.targets.clear();
    in.frameBuffer = GLuint(screen);
    in.points = points;
    in.width = pixelWidth, in.height = pixelHeight;
    in.drawCalls = in.sprites = 0;
    in.clips = {{{0, 0, points.width, points.height}, {}}};
    in.stencilDepth = 0;
    in.erases = false;
    in.openLayers.clear();
    // The comma matters: idle is worked out from taken before taken is cleared for the new frame.
    for (Layer& layer : in.layers) layer.idle = layer.taken ? 0 : layer.idle + 1, layer.taken = false;
    // Moves the layers behind a dropped one to other indices. That is allowed because openLayers,
    // which refers to them by index, was emptied above.
    std::erase_if(in.layers, [](const Layer& layer) { return layer.idle > 300; });

    // Must come before the attributes: glVertexAttribPointer notes the buffer that is bound at
    // that moment.
    glBindBuffer(GL_ARRAY_BUFFER, in.vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, in.indices);
    auto attribute = [](GLuint place, GLint count, GLenum type, GLboolean share, std::size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, count, type, share, sizeof(GpuVertex), reinterpret_cast<const void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, GL_FALSE, offsetof(GpuVertex, x));
    attribute(1, 2, GL_FLOAT, GL_FALSE, offsetof(GpuVertex, u));
    // GL_TRUE scales the bytes to 0..1; the vertex shader multiplies the slot by 255 to get its
    // number back.
    attribute(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(GpuVertex, color));
    attribute(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(GpuVertex, slot));
    in.threshold = -1;
    glEnable(GL_BLEND);
    in.show();
}

void Canvas::end() {
    _inner->flush();
    _inner->lastDrawCalls = _inner->drawCalls;
    _inner->lastSprites = _inner->sprites;
}

void Canvas::clear(Color color) {
    Inner& in = *_inner;
    // On a kept screen the colour is just noted. findChanges() compares it with the one before,
    // and clearGround() uses it where no quad covers a changed box.
    if (in.isScreen()) {
        in.ground = color;
        return;
    }
    // Quads that still wait were drawn before the clear; sent out later they would lie on top of
    // it.
    in.flush();
    clearTo(color);
}

// ---- what is drawn

namespace {

// Colours are multiplied by alpha; without an alpha of its own a colour adds light.
// A vertex that is already opaque by its picture stays so only in a full colour.
void setColor(GpuVertex& vertex, Color tint, const Paint& paint) {
    // The vertex must have its picture's opaque flag already, since that is narrowed below and not
    // set. A tint of 255, 128, 0, 255 at alpha .5 becomes 128, 64, 0, 128. The product must not
    // exceed 1, as a byte has no room for more.
    float alpha = paint.alpha * tint.a / 255;
    vertex.color[0] = std::uint8_t(tint.r * alpha + .5f);
    vertex.color[1] = std::uint8_t(tint.g * alpha + .5f);
    vertex.color[2] = std::uint8_t(tint.b * alpha + .5f);
    vertex.color[3] = paint.blend == Blend::Add ? 0 : std::uint8_t(255 * alpha + .5f);
    vertex.grey = paint.grey ? 255 : 0;
    vertex.opaque = vertex.opaque && vertex.color[3] == 255;
}

struct Texels {
    float u0, v0, u1, v1;
};

// Lays the corners as lower left, lower right, upper right, upper left before the transform.
// isBox(), within() and the index buffer all count on this order.
void place(GpuVertex (&corners)[4], const Affine& to, const Rect& box, const Texels& uv) {
    const float xs[] = {box.x, box.right()}, ys[] = {box.y, box.top()};
    const float us[] = {uv.u0, uv.u1}, vs[] = {uv.v1, uv.v0}; // the upper row of a picture comes first
    constexpr int Right[] = {0, 1, 1, 0}, Up[] = {0, 0, 1, 1};
    for (int i = 0; i < 4; ++i) {
        Point at = to.apply(Point{xs[Right[i]], ys[Up[i]]});
        corners[i].x = at.x, corners[i].y = at.y;
        corners[i].u = us[Right[i]], corners[i].v = vs[Up[i]];
    }
}

// Mirrors within the box before the given transform applies: x becomes 2 * box.x + width - x, so
// with x 10 and width 100 the edges 10 and 110 change places.
Affine flipped(const Affine& to, const Rect& box, bool x, bool y) {
    return to *
           Affine{x ? -1.f : 1.f, 0, 0, y ? -1.f : 1.f, x ? 2 * box.x + box.width : 0, y ? 2 * box.y + box.height : 0};
}

} // namespace

void Canvas::picture(const Picture& picture, const Affine& to, const Rect& into, const Paint& paint, bool flipX,
                     bool flipY) {
    if (!picture.texture || paint.alpha <= 0 || into.empty()) return;
    // The flip goes into the transform, and the second call runs without it; the rest needs to
    // know nothing of flips.
    if (flipX || flipY) return this->picture(picture, flipped(to, into, flipX, flipY), into, paint);
    // nineSlice() sends just Contain and Cover back here, so the two can't call each other without
    // end.
    if (picture.fit == Fit::Stretch) {
        Affine moved = to * Affine{1, 0, 0, 1, into.x, into.y};
        return nineSlice(picture, moved, {into.width, into.height}, {}, paint);
    }
    Inner& in = *_inner;
    // Before slotOf(), since it may flush and give up the slots.
    in.setErases(paint.blend == Blend::Erase);
    GpuVertex vertex{};
    vertex.slot = in.slotOf(picture.texture.get());
    vertex.opaque = picture.opaque;
    setColor(vertex, paint.tint, paint);
    GpuVertex corners[4] = {vertex, vertex, vertex, vertex};

    Rect box = into;
    Texels uv{picture.u0, picture.v0, picture.u1, picture.v1};
    if (picture.fit != Fit::Fill) {
        // For a shape of 100 by 50 in a box of 200 by 200 the scales are 2 and 4. Contain takes 2
        // and centres 200 by 100. Cover takes 4, which makes 400 by 200, and drops a quarter of
        // the texels on the left and on the right.
        float wide = into.width / picture.shape.width, high = into.height / picture.shape.height;
        if (picture.fit == Fit::Contain) {
            float scale = std::min(wide, high);
            box.width = picture.shape.width * scale, box.height = picture.shape.height * scale;
            box.x += (into.width - box.width) / 2, box.y += (into.height - box.height) / 2;
        } else {
            float scale = std::max(wide, high);
            float lostX = (1 - wide / scale) / 2 * (uv.u1 - uv.u0), lostY = (1 - high / scale) / 2 * (uv.v1 - uv.v0);
            uv = {uv.u0 + lostX, uv.v0 + lostY, uv.u1 - lostX, uv.v1 - lostY};
        }
    }
    if (picture.fit != Fit::Cover) {
        // The texture holds just this part of the shape, so the box shrinks to it. Its y counts
        // from below while v grows downwards, so the upper edge of the part is measured back from
        // v1.
        const Rect& part = picture.filled;
        float wide = uv.u1 - uv.u0, high = uv.v1 - uv.v0;
        uv = {uv.u0 + part.x * wide, uv.v1 - part.top() * high, uv.u0 + part.right() * wide, uv.v1 - part.y * high};
        box = {box.x + part.x * box.width, box.y + part.y * box.height, part.width * box.width,
               part.height * box.height};
    }
    place(corners, to, box, uv);
    in.quad(corners);
}

void Canvas::part(const Picture& picture, const Affine& to, const Rect& into, const Rect& part, const Paint& paint,
                  bool flipX, bool flipY) {
    if (part.empty()) return;
    // The part is given in shares of the box and clipped with the unflipped transform: {0, 0, .5,
    // 1} shows the left half of what appears, flipped or not.
    pushClip(to, {into.x + part.x * into.width, into.y + part.y * into.height, part.width * into.width,
                  part.height * into.height});
    this->picture(picture, to, into, paint, flipX, flipY);
    popClip();
}

void Canvas::nineSlice(const Picture& picture, const Affine& to, Size size, const Caps& caps, const Paint& paint,
                       bool flipX, bool flipY) {
    if (!picture.texture || paint.alpha <= 0 || size.width <= 0 || size.height <= 0) return;
    // The flip is put into the transform around the whole box, so the caps change sides along with
    // the picture.
    if (flipX || flipY)
        return nineSlice(picture, flipped(to, {0, 0, size.width, size.height}, flipX, flipY), size, caps, paint);
    if (picture.fit == Fit::Contain || picture.fit == Fit::Cover)
        return this->picture(picture, to, {0, 0, size.width, size.height}, paint);

    // Lines across the picture, as shares of it, and where they lie in the box.
    Size whole = picture.fit == Fit::Stretch ? picture.shape : picture.size;
    Caps own = caps;
    float shrink = 1;
    if (picture.fit == Fit::Stretch) {
        // A stretched picture has no caps of its own: its thirds serve instead. They keep their
        // size while the box is at least as large as the shape and shrink evenly below that.
        own = {whole.width / 3, whole.width / 3, whole.height / 3, whole.height / 3};
        shrink = std::min({1.f, size.width / whole.width, size.height / whole.height});
    }
    // A length of 30 with caps of 10 in a box of 100 gives shares 0, 1/3, 2/3, 1 at 0, 10, 90,
    // 100. In a box of 15 the caps are squeezed by .75 and meet at 7.5; the middle is then empty
    // and is skipped below.
    auto lines = [shrink](float length, float first, float last, float box, float(&shares)[4], float(&at)[4]) {
        float squeeze = first + last > 0 ? std::min(shrink, box / (first + last)) : 1;
        shares[0] = 0, shares[1] = first / length, shares[2] = 1 - last / length, shares[3] = 1;
        at[0] = 0, at[1] = first * squeeze, at[2] = box - last * squeeze, at[3] = box;
    };
    // The more the middle stretches, the further its ends move to the middle of their pixels: a smoothed edge would
    // smear the corners far into it.
    auto pixelsIn = [](float stretched, float share, float length, float pixels) {
        // Goes from nothing, where the middle isn't stretched, towards half a pixel. A middle of
        // 10 points stretched to 80 gives (1 - 10 / 80) / 2 = .4375 pixels, divided by the pixels
        // to get a share of the picture. The limit of share / 2 keeps the two ends from crossing.
        return stretched <= 0 ? 0 : std::min(share / 2, std::max(0.f, 1 - share * length / stretched) / 2 / pixels);
    };
    float us[4], xs[4], vs[4], ys[4];
    lines(whole.width, own.left, own.right, size.width, us, xs);
    lines(whole.height, own.bottom, own.top, size.height, vs, ys);

    Inner& in = *_inner;
    in.setErases(paint.blend == Blend::Erase);
    GpuVertex vertex{};
    vertex.slot = in.slotOf(picture.texture.get());
    vertex.opaque = picture.opaque;
    setColor(vertex, paint.tint, paint);
    float width = picture.u1 - picture.u0, height = picture.v1 - picture.v0;
    float inX = pixelsIn(xs[2] - xs[1], us[2] - us[1], whole.width, std::abs(width) * float(picture.texture->width()));
    float inY =
        pixelsIn(ys[2] - ys[1], vs[2] - vs[1], whole.height, std::abs(height) * float(picture.texture->height()));
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            Rect box{xs[column], ys[row], xs[column + 1] - xs[column], ys[row + 1] - ys[row]};
            if (box.empty()) continue;
            GpuVertex corners[4] = {vertex, vertex, vertex, vertex};
            float left = us[column], right = us[column + 1], low = vs[row], high = vs[row + 1];
            // Just the middle column and row are pulled in. The corners keep their texels to the
            // edge, so they stay in their true size.
            if (column == 1) left += inX, right -= inX;
            if (row == 1) low += inY, high -= inY;
            place(corners, to, box,
                  {picture.u0 + left * width, picture.v1 - high * height, picture.u0 + right * width,
                   picture.v1 - low * height});
            in.quad(corners);
        }
}

void Canvas::fill(const Affine& to, const Rect& box, const Paint& paint) {
    if (paint.alpha <= 0 || box.empty()) return;
    _inner->setErases(paint.blend == Blend::Erase);
    GpuVertex vertex{};
    vertex.slot = _inner->slotOf(nullptr);
    // Starts as opaque, since no picture can let anything through; setColor() takes it back if the
    // colour does.
    vertex.opaque = true;
    setColor(vertex, paint.tint, paint);
    GpuVertex corners[4] = {vertex, vertex, vertex, vertex};
    place(corners, to, box, {});
    _inner->quad(corners);
}

void Canvas::triangles(const Picture* picture, const Affine& to, const std::vector<Vertex>& points,
                       const Paint& paint) {
    if (paint.alpha <= 0 || (picture && !picture->texture)) return;
    Inner& in = *_inner;
    in.setErases(paint.blend == Blend::Erase);
    // Fetched once for all triangles. This works because a full batch goes out through
    // flushKeepingSlots(), so the number stays right for the whole loop.
    std::uint8_t slot = in.slotOf(picture ? picture->texture.get() : nullptr);
    // Three points make one quad with its last corner doubled, so the second triangle has no area
    // and triangles can share a batch with all else. One or two points left over at the end are
    // ignored.
    for (std::size_t i = 0; i + 2 < points.size(); i += 3) {
        GpuVertex corners[4]{};
        for (std::size_t k = 0; k < 4; ++k) {
            const Vertex& from = points[i + std::min<std::size_t>(k, 2)];
            Point at = to.apply(from.at);
            corners[k].x = at.x, corners[k].y = at.y;
            if (picture) {
                corners[k].u = picture->u0 + from.u * (picture->u1 - picture->u0);
                corners[k].v = picture->v0 + from.v * (picture->v1 - picture->v0);
            }
            Color tint{std::uint8_t(from.color.r * paint.tint.r / 255), std::uint8_t(from.color.g * paint.tint.g / 255),
                       std::uint8_t(from.color.b * paint.tint.b / 255),
                       std::uint8_t(from.color.a * paint.tint.a / 255)};
            corners[k].slot = slot;
            corners[k].opaque = !picture || picture->opaque;
            setColor(corners[k], tint, paint);
        }
        in.quad(corners);
    }
}

// ---- where it shows

void Canvas::pushClip(const Affine& to, const Rect& box) {
    // Starts from the present clip, so a new one can narrow it but not widen it.
    Clip clip = _inner->clips.back();
    clip.box = clip.box.intersected(to.apply(box));
    if (!to.upright()) {
        Point corners[] = {to.apply(Point{box.x, box.y}), to.apply(Point{box.right(), box.y}),
                           to.apply(Point{box.right(), box.top()}), to.apply(Point{box.x, box.top()})};
        float turned = to.a * to.d - to.b * to.c < 0 ? -1.f : 1.f; // a mirrored box runs the other way round
        for (int i = 0; i < 4; ++i) {
            Point from = corners[i], way = corners[(i + 1) % 4] - from;
            // The line runs through the corner along the side, with its inside to the left. From
            // (0, 0) with a way of (10, 0) it is 10 * y, which is positive above the lower side.
            clip.edges.push_back({-way.y * turned, way.x * turned, (way.y * from.x - way.x * from.y) * turned});
        }
    }
    _inner->clips.push_back(std::move(clip));
}

void Canvas::popClip() {
    if (_inner->clips.size() > 1) _inner->clips.pop_back();
}

// Tests the box alone. False means that nothing of it can show; true may still turn out hidden
// behind a slanted edge.
bool Canvas::sees(const Affine& to, const Rect& box) const {
    return _inner->clips.back().box.intersects(to.apply(box));
}

// Room for a shape of so many points of the present target.
void Canvas::Inner::pushLayer(Rect shape) {
    float scaleX = float(width) / points.width, scaleY = float(height) / points.height;
    // Rounded outwards to whole pixels, so the layer's pixels lie exactly on those of the target.
    // At two pixels to a point, a shape from 10.3 to 15.3 takes pixels 20 to 31. Even an empty
    // shape gets one pixel.
    Rect pixels{std::floor(shape.x * scaleX), std::floor(shape.y * scaleY), 0, 0};
    pixels.width = std::max(1.f, std::ceil(shape.right() * scaleX) - pixels.x);
    pixels.height = std::max(1.f, std::ceil(shape.top() * scaleY) - pixels.y);
    auto fits = [&](const Layer& layer) {
        return !layer.taken && layer.size().width >= pixels.width && layer.size().height >= pixels.height;
    };
    auto layer = std::find_if(layers.begin(), layers.end(), fits);
    if (layer == layers.end()) {
        // Rounded up to multiples of 64, as 100 to 128, so that a shape that grows a little from
        // frame to frame can still use the same layer.
        auto rounded = [](float length) { return (int(length) + 63) / 64 * 64; };
        int wide = rounded(pixels.width), high = rounded(pixels.height);
        // The size in points is set equal to the pixels, which is what Layer::size() relies on.
        layers.push_back({new RenderTexture(wide, high, {float(wide), float(high)}, true)});
        layer = std::prev(layers.end());
    }
    layer->taken = true;
    openLayers.push_back({std::size_t(layer - layers.begin()), pixels});

    Target target;
    target.frameBuffer = layer->texture->_frameBuffer;
    // Keeps the measures of the target below, so shapes are drawn with the same coordinates in
    // both. The offsets add up if that target is itself only a part.
    target.points = points;
    target.width = width, target.height = height;
    target.x = x + int(pixels.x), target.y = y + int(pixels.y);
    target.clips = clips;
    target.clips.back().box = clips.back().box.intersected(shape);
    pushTarget(std::move(target));
    // The layer may hold what an earlier frame left in it. The clear comes after pushTarget(),
    // which has bound the layer's frame buffer.
    glClearColor(0, 0, 0, 0);
    glClearStencil(0);
    glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void Canvas::Inner::popLayer() {
    // Read before popTarget(), which replaces it with the content of the target below.
    std::uint64_t drawn = content;
    popTarget();
    auto [index, pixels] = openLayers.back();
    openLayers.pop_back();
    const Layer& layer = layers[index];
    setErases(false);
    GpuVertex vertex{0, 0, 0, 0, {255, 255, 255, 255}, slotOf(layer.texture->picture()->texture.get()), 0, 0, 0};
    // After slotOf(), which sets it from the texture alone. What was drawn in the layer tells
    // more: if it is the same as in the last frame, the quad counts as the same.
    sourceContent = drawn;
    GpuVertex corners[4] = {vertex, vertex, vertex, vertex};
    float scaleX = points.width / float(width), scaleY = points.height / float(height);
    place(corners, {}, {pixels.x * scaleX, pixels.y * scaleY, pixels.width * scaleX, pixels.height * scaleY},
          {0, pixels.height / layer.size().height, pixels.width / layer.size().width, 0});
    // Past quad() on purpose: the layer took over the clips, so its content is cut already and
    // must not be cut a second time.
    emit(corners);
}

void Canvas::pushStencil(const std::function<void(Canvas&)>& shape, float threshold, bool inverted) {
    Inner& in = *_inner;
    // Just the outermost stencil opens a layer; nested ones count up in its buffer.
    if (in.stencilDepth == 0) {
        Rect room = in.clips.back().box;
        // The shape runs once to find its box and again below to be drawn, so it has to draw the
        // same both times. Inverted, all that lies outside the shape shows, so the whole clip is
        // needed.
        if (!inverted) {
            in.measured = Rect{};
            shape(*this);
            room = std::exchange(in.measured, std::nullopt)->intersected(room);
        }
        in.pushLayer(room);
    }
    // Quads that wait belong to the stencil as it was before and have to go out under it.
    in.flush();
    // Neither number is part of any quad, so a change of just these would go unnoticed without
    // this. A threshold of .5, inverted, gives 500 * 2 + 1 = 1001.
    in.content = Changes::mixed(in.content, std::uint64_t(threshold * 1000) * 2 + inverted);
    int level = in.stencilDepth++;
    glEnable(GL_STENCIL_TEST);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    // Just pixels inside all outer stencils hold level, so a nested one can only narrow them. A
    // pixel that the shape hits twice still counts once, since after the first hit it no longer
    // equals level.
    glStencilFunc(GL_EQUAL, level, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
    if (inverted) { // everything is let in, then the shape is taken out
        in.fillScreen();
        in.flush();
        glStencilFunc(GL_EQUAL, level + 1, 0xFF);
        glStencilOp(GL_KEEP, GL_KEEP, GL_DECR);
    }
    in.threshold = threshold;
    shape(*this);
    // The shape has to go out while the threshold selects the Cut program and the colours are
    // masked.
    in.flush();
    in.threshold = -1;
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    glStencilFunc(GL_EQUAL, level + 1, 0xFF);
}

void Canvas::popStencil() {
    Inner& in = *_inner;
    if (in.stencilDepth == 0) return;
    // With the last stencil the whole layer is done, so its buffer needn't be put right.
    if (in.stencilDepth == 1) return in.popLayer();
    in.flush();
    int level = in.stencilDepth--;
    // Lowers the pixels of this level by one, so that they count as part of the outer stencil
    // again. The fill goes through the present clip, so clips pushed since pushStencil() have to
    // be popped first, or some pixels would keep the old number.
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    glStencilFunc(GL_EQUAL, level, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP, GL_DECR);
    in.fillScreen();
    in.flush();
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    glStencilFunc(GL_EQUAL, level - 1, 0xFF);
}

// ---- drawing into a texture

RenderTexture::RenderTexture(Size size)
    : RenderTexture(int(std::ceil(size.width * PictureCache::pixelsPerPoint)),
                    int(std::ceil(size.height * PictureCache::pixelsPerPoint)), size, false) {}

RenderTexture::RenderTexture(int width, int height, Size size, bool stencil) : _picture(new Picture) {
    width = std::max(1, width), height = std::max(1, height);
    _picture->texture = new Texture(width, height);
    _picture->size = _picture->shape = size;
    _picture->v0 = 1, _picture->v1 = 0; // its lower row comes first
    // A layer can be made in the middle of a frame, so the frame buffer bound before is put back
    // at the end.
    GLint before = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    glGenFramebuffers(1, &_frameBuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _frameBuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _picture->texture->id(), 0);
    if (stencil) {
        glGenRenderbuffers(1, &_stencil);
        glBindRenderbuffer(GL_RENDERBUFFER, _stencil);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_STENCIL_INDEX8, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, _stencil);
    }
    // A new texture has no defined content. The stencil isn't cleared here; pushLayer() does that
    // at each use.
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(before));
}

RenderTexture::~RenderTexture() {
    glDeleteFramebuffers(1, &_frameBuffer);
    if (_stencil) glDeleteRenderbuffers(1, &_stencil);
}

void Canvas::pushTarget(RenderTexture& target) {
    // The texture keeps its id while its pixels change, so the change has to be told; a screen's
    // quads take their content from textureContent() for that id.
    textureChanged(target._picture->texture->id());
    Target to;
    to.frameBuffer = target._frameBuffer;
    to.points = target._picture->size;
    to.width = target._picture->texture->width(), to.height = target._picture->texture->height();
    // Starts with a clip of its own: those of the target below are in other coordinates and don't
    // apply here.
    to.clips = {{{0, 0, to.points.width, to.points.height}, {}}};
    _inner->pushTarget(std::move(to));
}

void Canvas::popTarget() {
    if (!_inner->targets.empty()) _inner->popTarget();
}

// ---- a screen that keeps what stays as it is

void Canvas::beginScreen(int pixelWidth, int pixelHeight, Size points) {
    begin(pixelWidth, pixelHeight, points);
    Inner& in = *_inner;
    in.keeps = true;
    in.screen.begin();
    in.formerGround = in.ground;
    // Compares the count of texture changes with the one at the last frame and stores the new one.
    // If it differs, no part is taken over from the frame before, since quads that stayed alike
    // might show other pixels.
    in.around = {.anew = std::exchange(in.textures, textureChanges()) != textureChanges()};
    if (!in.shown || !in.shown->isOf(pixelWidth, pixelHeight)) {
        in.shown = std::make_unique<ShownScreen>(pixelWidth, pixelHeight);
        // Making the kept screen may bind another frame buffer, so the present one is bound again.
        in.show();
    }
}

// Two quads with the same number are taken as the same picture in the same place. Positions go in
// bit by bit, so the smallest move counts, and the unused byte goes in as well and has to stay 0.
std::uint64_t Canvas::Inner::contentOf(const GpuVertex (&corners)[4], std::uint64_t before) const {
    static_assert(sizeof(GpuVertex) == 3 * sizeof(std::uint64_t));
    std::uint64_t all = Changes::mixed(before, sourceContent * 2 + erases);
    for (GpuVertex corner : corners) {
        corner.slot = 0; // it is another one from frame to frame
        std::uint64_t words[3];
        std::memcpy(words, &corner, sizeof corner);
        for (std::uint64_t word : words) all = Changes::mixed(all, word);
    }
    return all;
}

void Canvas::Inner::keep(const GpuVertex (&corners)[4]) {
    auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    auto [low, high] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    KeptQuad quad{{corners[0], corners[1], corners[2], corners[3]},
                  source,
                  erases,
                  {left, low, right - left, high - low},
                  contentOf(corners, 0)};
    screen.add(quad);
    ++sprites;
}

bool Canvas::repeats(DrawnPart& drawn) {
    Inner& in = *_inner;
    // A part can be taken over if nothing in it changed, nothing around it is drawn anew and its
    // quads went straight onto the screen. On false the caller draws it, with enter() before and
    // leave() after.
    if (drawn.change != DrawnPart::None || in.around.anew || !in.remembers()) return false;
    // Positions are kept relative to the part around, so they hold when quads before it come or
    // go. With that part at 40 in the last frame and at 50 now, first 5 means quad 45; if 52 quads
    // are there already, first becomes 2.
    std::size_t first = in.around.before + drawn.first;
    drawn.first = std::uint32_t(in.screen.size()) - in.around.now;
    in.screen.repeat(first, drawn.count);
    in.sprites += int(drawn.count);
    return true;
}

// Returns the state of the part around, which leave() needs back. Parts nest, and anew passes down
// to all within.
Canvas::Around Canvas::enter(const DrawnPart& drawn) {
    Inner& in = *_inner;
    Around outer = in.around;
    if (in.remembers())
        in.around = {.before = outer.before + drawn.first,
                     .now = std::uint32_t(in.screen.size()),
                     .anew = outer.anew || drawn.change == DrawnPart::All};
    return outer;
}

void Canvas::leave(DrawnPart& drawn, const Around& outer) {
    Inner& in = *_inner;
    if (!in.remembers()) return;
    // With the outer part beginning at 50, this one at 52 and 60 quads now, it notes first 2 and
    // count 8. An unsteady part is marked Below, which keeps repeats() from taking it over next
    // time.
    drawn = {.first = in.around.now - outer.now,
             .count = std::uint32_t(in.screen.size()) - in.around.now,
             .change = in.around.steady ? DrawnPart::None : DrawnPart::Below};
    // Worked out before around is overwritten: if something within can't be repeated, neither can
    // the parts around it.
    bool steady = in.around.steady && outer.steady;
    in.around = outer;
    in.around.steady = steady;
}

const std::vector<Rect>& Canvas::Inner::findChanges() {
    changes.begin(width, height);
    // The ground shows through anywhere, so a new colour marks the whole screen as changed.
    if (ground != formerGround) changes.come({0, 0, float(width), float(height)}, 1);
    float scaleX = float(width) / points.width, scaleY = float(height) / points.height;
    auto pixels = [&](const Rect& box) {
        return Rect{box.x * scaleX, box.y * scaleY, box.width * scaleX, box.height * scaleY};
    };
    // Quads that vanished matter as much as new ones, since what lay below them shows again. The
    // boxes are passed in pixels, counted from the lower edge.
    screen.compare(
        [&](const KeptQuad& quad, std::uint64_t stretch) {
            changes.gone(pixels(quad.box), Changes::mixed(quad.content, stretch));
        },
        [&](const KeptQuad& quad, std::uint64_t stretch) {
            changes.come(pixels(quad.box), Changes::mixed(quad.content, stretch));
        });
    return changes.end();
}

bool Canvas::endScreen(bool always) {
    Inner& in = *_inner;
    const std::vector<Rect>& boxes = in.findChanges();
    // From here on quads are really drawn. With keeps still set, slotOf() and emit() would go on
    // working out contents for them.
    in.keeps = false;
    if (!boxes.empty()) in.drawKept(boxes);
    // If nothing changed, the frame buffer is left alone unless the caller insists. The result
    // tells whether anything was put there.
    if (!boxes.empty() || always) in.shown->copyTo(in.frameBuffer);
    end();
    return !boxes.empty() || always;
}

// Each part begins with the last quad that covers all of it, or with the bare ground.
std::vector<ChangedPart> Canvas::Inner::changedParts(const std::vector<Rect>& boxes) const {
    std::vector<ChangedPart> parts;
    float scaleX = points.width / float(width), scaleY = points.height / float(height);
    for (const Rect& box : boxes)
        parts.push_back({box, {box.x * scaleX, box.y * scaleY, box.width * scaleX, box.height * scaleY}});
    // Goes from the top downwards, so the first quad that covers a box is the last one drawn
    // there, and all before it are hidden in that box.
    for (std::size_t i = screen.size(); i-- > 0;) {
        if (!screen[i].covers()) continue;
        const Rect& over = screen[i].box;
        for (ChangedPart& part : parts)
            if (!part.covered && over.x <= part.box.x && over.y <= part.box.y && over.right() >= part.box.right() &&
                over.top() >= part.box.top())
                part.first = i, part.covered = true;
    }
    return parts;
}

void Canvas::Inner::drawKept(const std::vector<Rect>& boxes) {
    std::vector<ChangedPart> parts = changedParts(boxes);
    Target target;
    target.frameBuffer = shown->frameBuffer();
    // The kept screen has its upper row first. clearGround() and copyGround() turn their boxes
    // over for the same reason.
    target.upperRowFirst = true;
    target.points = points;
    target.width = width, target.height = height;
    target.clips = {Clip{}};
    // keep() has counted these quads already, so the number is put back at the end.
    int drawn = sprites;
    pushTarget(std::move(target));
    // The order matters: bare ground first, then the copied quads, then those that need blending
    // on top of them.
    clearGround(parts);
    std::size_t copied = copyGround(parts);
    order.begin(points);
    for (std::size_t i = copied; i < screen.size(); ++i)
        if (std::any_of(parts.begin(), parts.end(), [&](const ChangedPart& part) { return part.shows(i, screen[i]); }))
            order.add(i, screen[i].box, screen[i].look());
    order.each([&](std::size_t i) {
        KeptQuad& kept = screen[i];
        setErases(kept.erases);
        // A quad goes out once for each box it shows in, cut to that box. The boxes mustn't
        // overlap, or a half transparent quad would be blended twice onto the same pixels.
        for (const ChangedPart& part : parts) {
            if (!part.shows(i, kept)) continue;
            std::uint8_t slot = slotOf(kept.texture);
            // Changes the kept quad itself. That doesn't disturb the next comparison, since its
            // content was worked out with the slot as 0.
            for (GpuVertex& corner : kept.corners) corner.slot = slot;
            clips.back().box = part.box;
            quad(kept.corners);
        }
    });
    popTarget();
    sprites = drawn;
}

void Canvas::Inner::clearGround(const std::vector<ChangedPart>& parts) const {
    // glClear takes no notice of the viewport, so the scissor has to hold it to the box.
    glEnable(GL_SCISSOR_TEST);
    for (const ChangedPart& part : parts) {
        if (part.covered) continue;
        const Rect& box = part.pixels;
        // Boxes count from the lower edge but the first row here is the upper one: with a height
        // of 1000, a box from 700 to 800 begins at row 200.
        glScissor(int(box.x), height - int(box.top()), int(box.width), int(box.height));
        clearTo(ground);
    }
    glDisable(GL_SCISSOR_TEST);
}

// The first quads, as far as their pixels go to the screen as they are; tells how many did.
std::size_t Canvas::Inner::copyGround(const std::vector<ChangedPart>& parts) const {
    float scaleX = float(width) / points.width, scaleY = float(height) / points.height;
    auto fromAbove = [this](const Rect& box) { return Rect{box.x, float(height) - box.top(), box.width, box.height}; };
    for (std::size_t i = 0; i < screen.size(); ++i) {
        const KeptQuad& kept = screen[i];
        std::optional<Point> move = kept.copied({float(width), float(height)}, points);
        // Stops at the first quad that can't be copied, since later ones may lie over it and have
        // to be drawn after it.
        if (!move) return i;
        // Edges are rounded, not widths, so that pictures that touch in points neither overlap nor
        // leave a gap in pixels.
        float left = std::round(kept.box.x * scaleX), low = std::round(kept.box.y * scaleY);
        Rect pixels{left, low, std::round(kept.box.right() * scaleX) - left, std::round(kept.box.top() * scaleY) - low};
        for (const ChangedPart& part : parts) {
            Rect into = fromAbove(pixels.intersected(part.pixels));
            if (part.shows(i, kept) && !into.empty()) shown->copyFrom(*kept.texture, into, *move);
        }
    }
    return screen.size();
}

std::vector<std::uint8_t> Canvas::readPixels() {
    Inner& in = *_inner;
    // Quads that still wait would be missing from what is read.
    in.flush();
    std::size_t row = std::size_t(in.width) * 4;
    std::vector<std::uint8_t> pixels(row * std::size_t(in.height));
    glReadPixels(0, 0, in.width, in.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // OpenGL gives the lower row first. Rows are swapped from both ends towards the middle, so
    // that the upper one comes first; with an odd height the middle row stays.
    for (std::size_t low = 0, high = std::size_t(in.height) - 1; low < high; ++low, --high)
        std::swap_ranges(pixels.begin() + std::ptrdiff_t(low * row), pixels.begin() + std::ptrdiff_t((low + 1) * row),
                         pixels.begin() + std::ptrdiff_t(high * row));
    return pixels;
}

int Canvas::drawCalls() const { return _inner->lastDrawCalls; }
int Canvas::sprites() const { return _inner->lastSprites; }

} // namespace zk
