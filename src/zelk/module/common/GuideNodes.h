#pragma once
#include "engine/Movie.h"
#include "engine/Node.h"
#include "engine/text/TextLayout.h"

#include <string>
#include <variant>

// What the tutorial shows over a screen.
namespace zk {

class RenderNode;
class RichText;
class Sprite;
class Sprite9;

struct SpotlightOptions {
    std::string_view file1{}; // its shape is the hole
    std::string_view file2{}; // a frame around the hole, or none
    Color color{0, 0, 0, 128};
    Point at{}; // middle of the hole
    Size size{};
    float length = 0;            // by which it grows and shrinks
    float time = .5f;            // seconds for that
    float time2 = .2f;           // seconds from the whole screen to the hole
    bool still = false;          // it is there at once and doesn't breathe
    Callback<void()> callback{}; // a touch beside it
};

// Darkens the screen but for a hole that closes in on one control and then breathes around it. Only that control can be
// touched. Its origin belongs into the lower left corner of the screen.
class Spotlight : public NodeOf<Spotlight> {
public:
    explicit Spotlight(const SpotlightOptions& options);
    void start(const SpotlightOptions& options); // anew, for another control
    void move(Point at, Size size);              // the control has moved
    Rect hole() const;
    bool letsThrough(Point screen) const; // a touch that begins there

    bool takesTouches() const override { return _pulsing; }
    bool touch(const TouchEvent& event) override;
    bool isHit(Point) const override { return true; }

private:
    void step(float dt);
    void drawHole(Point at, Size size);

    SpotlightOptions _options;
    std::string _shape, _edge;
    Ref<RenderNode> _render;
    Ref<Sprite9> _frame;
    Point _holeAt;
    Size _holeSize;
    float _shrunk = 0, _growth = 0, _direction = 1;
    bool _pulsing = false;
};

struct GuideHumanOptions {
    Point humanPos{};
    std::variant<std::string, std::vector<TextRun>> text{};
    int spine = 0; // a movie in place of the picture
    Point spinePos{-130, -70};
    Point humanScale{.6f, .6f};
    int action = 2;
    std::string bgImg = "#common2plist/xinshouyindao_kuang.png";
    bool isNotShowText = false, isNotShowHuman = false;
};

// Somebody who explains, with a speech box.
class GuideHuman : public NodeOf<GuideHuman> {
public:
    explicit GuideHuman(const GuideHumanOptions& options);
    ~GuideHuman() override;
    void say(const GuideHumanOptions& options); // the same figure elsewhere, with another text
    RichText* richText() const { return _text.get(); }

private:
    void setText(const GuideHumanOptions& options);

    Ref<Sprite9> _box;
    Ref<RichText> _text;
    Ref<MoviePlayer> _movie;
};

} // namespace zk
