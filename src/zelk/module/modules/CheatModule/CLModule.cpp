/*
 * Lays a measuring aid over the screen: a handle that can be dragged, and behind it a menu that
 * closes the module, toggles a grid with coordinates or toggles a layer for measuring distances.
 * The root is pinned to the screen's origin, so touch points, grid lines and printed numbers share
 * one system. The menu is made at the first tap and then hidden or shown, while grid and layer are
 * created and removed each time they are toggled.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "module/modules/CheatModule/CheatModule.h"

#include <algorithm>
#include <cmath>

namespace zk {

// Helps to place widgets: a grid with the points of the screen, and the way from one point to another. Its handle can
// be dragged out of the way.
class CLModule : public UIModule {
public:
    bool checkCanOpen(const Data&) override { return CheatModule::isAllowed; }

protected:
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    Claim onMenuTouch(const TouchEvent& event);
    void showMenuItem();
    void showLinePanel();
    void showPointPanel();
    void measure(Point from, Point to);

    Node *_menu, *_handle;
    Ref<Node> _items, _lines, _points;
    // A child of `_points`, so it must be nulled whenever that layer goes.
    Label* _measured = nullptr;
};

ZK_MODULE(CLModule)

namespace {

constexpr const char* Handle = "image/chongwu_fanbeixuanzhong.png";
constexpr float Border = 100, TapReach = 30;
constexpr int Lines = 10;

// Keeps a point 100 away from the screen's edges, so that the handle stays within reach: x = 30
// becomes 100. The screen has to be at least 200 wide and high for the clamp to be valid.
Point within(Point at) {
    Size screen = the<Scene>().size();
    return {std::clamp(at.x, Border, screen.width - Border), std::clamp(at.y, Border, screen.height - Border)};
}
// Rounds down for negative values too: -0.5 gives -1, where a bare cast would give 0.
std::string whole(float x, float y) {
    return std::to_string(int(std::floor(x))) + ", " + std::to_string(int(std::floor(y)));
}

} // namespace

void CLModule::build() {
    // Raised above its siblings, because the grid and the measuring layer are added to the same
    // root later and the layer covers the whole screen.
    _menu = _root->add<Node>()->pos(Border, the<Scene>().size().height - Border)->z(1);
    _handle = _menu->add<Sprite>(Handle)->size(56, 56)->onTouch({this, &CLModule::onMenuTouch});
}

void CLModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _root->pos(0, 0)->pin(0, 0)->z(20000); // its points are those of the screen
}

Claim CLModule::onMenuTouch(const TouchEvent& event) {
    if (event.phase == TouchEvent::Began) _handle->scale(.9f);
    // Moves the whole menu and not just the handle, so that open buttons come along.
    if (event.phase == TouchEvent::Moved) _menu->pos(within(event.at));
    if (event.phase != TouchEvent::Ended && event.phase != TouchEvent::Cancelled) return true;
    _handle->scale(1);
    Point end = within(event.at);
    // The end is clamped but the start isn't. With the handle at x = 100, a tap on its edge at 72
    // ends at 100, which is 28 apart and still below TapReach.
    bool isTap = std::abs(end.x - event.start.x) < TapReach && std::abs(end.y - event.start.y) < TapReach;
    if (event.phase == TouchEvent::Ended && isTap) showMenuItem();
    return true;
}

void CLModule::showMenuItem() {
    // The first call falls through and builds the buttons; later ones just flip their visibility.
    if (_items) return void(_items->visible(!_items->visible()));
    _items = _menu->add<Node>();
    float y = 0;
    auto add = [&](std::string_view text, void (CLModule::*action)()) {
        // `y` is shared with the lambda, so the buttons land at 0, -50 and -100.
        _items->add<Button>(Handle, L(text), 16)->size(76, 44)->pos(70, y)->onTap({this, action});
        y -= 50;
    };
    add("CL_guangBi", &CLModule::closeSelf);
    add("CL_wanLuo", &CLModule::showLinePanel);
    add("CL_zuoBiao", &CLModule::showPointPanel);
}

void CLModule::showLinePanel() {
    if (_lines) return std::exchange(_lines, nullptr)->remove();
    Size screen = the<Scene>().size();
    auto* grid = _root->add<Drawing>();
    _lines = grid;
    constexpr Color Black{0, 0, 0, 255}, Red{255, 0, 0, 255}, Cyan{0, 255, 255, 255};
    auto write = [grid](float value, Color color, Point at) {
        char text[16];
        // Rounded to one decimal, and "%g" drops a trailing zero: 113.64 is written as 113.6, and
        // 75 as 75.
        std::snprintf(text, sizeof text, "%g", std::round(value * 10) / 10);
        grid->add<Label>(text, 14.f, color)->pos(at);
    };
    for (int i = 1; i <= Lines; ++i) {
        float x = screen.width * float(i) / Lines, y = screen.height * float(i) / Lines;
        grid->line({{x, 0}, {x, screen.height}}, 1, Black)->line({{0, y}, {screen.width, y}}, 1, Black);
        // Red counts from the left or bottom edge, cyan from the right or top one and so not above
        // 0. On a screen 1000 wide the third line reads 300 in red and -700 in cyan.
        write(x, Red, {x, 10});
        write(x - screen.width, Cyan, {x, screen.height - 10});
        write(y, Red, {20, y});
        write(y - screen.height, Cyan, {screen.width - 20, y});
    }
}

void CLModule::showPointPanel() {
    // Cleared whether the layer is being removed or made, or measure would write into a label that
    // went with the old layer.
    _measured = nullptr;
    if (_points) return std::exchange(_points, nullptr)->remove();
    _points = _root->add<Node>()->size(the<Scene>().size());
    _points->onTouch({this, [this](const TouchEvent& event) {
                          if (event.phase == TouchEvent::Ended) measure(event.start, event.at);
                          return true;
                      }});
}

// Rewrites one label for each drag. The last line is end minus start, so dragging from 100, 50 to
// 40, 80 gives -60, 30.
void CLModule::measure(Point from, Point to) {
    if (!_measured) _measured = _points->add<Label>("", 20.f, Color{0, 255, 0, 255})->pos(the<Scene>().centre());
    _measured->text("point1: " + whole(from.x, from.y) + "\npoint2: " + whole(to.x, to.y) +
                    "\nwidth: " + whole(to.x - from.x, to.y - from.y));
}

} // namespace zk
