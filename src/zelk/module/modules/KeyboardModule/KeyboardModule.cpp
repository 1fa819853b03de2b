/*
 * Puts a number pad beside a given point and passes the code of each tapped key to the opener's
 * callback. It keeps no text itself, so what a digit or Delete does to the number is up to the
 * opener. Those keys leave the pad open, while OK and a touch outside also call closeCallback and
 * close it.
 */
#include "module/modules/KeyboardModule/KeyboardModule.h"

#include "engine/Button.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/util/Palette.h"

namespace zk {

ZK_MODULE(KeyboardModule)

namespace {

constexpr Size Key{84, 82};
constexpr float Margin = 10;
constexpr int Rows = 3, Columns = 4;
// 4 * 84 + 20 = 356 wide and 3 * 82 + 20 = 266 high.
constexpr Size Board{Columns * Key.width + 2 * Margin, Rows* Key.height + 2 * Margin};
constexpr float Away = 30; // from the point that it was opened for
// Digits are sent as character codes, 48 to 57, so they cannot be mistaken for Delete (8) or Ok
// (10).
constexpr int Codes[Rows][Columns] = {
    {'1', '2', '3', KeyboardModule::Delete}, {'4', '5', '6', KeyboardModule::Ok}, {'7', '8', '9', '0'}};

// Beside the point, and whole on the screen.
Point placeFor(float x, float y) {
    Size screen = the<Scene>().size();
    // The screen must be at least 376 wide, or the lower bound of the clamp would pass the upper
    // one.
    float left = std::clamp(x - Board.width / 2, Margin, screen.width - Board.width - Margin);
    // This is the board's upper edge, with y growing upward. A point at 200 is below 266 + 30 + 10
    // = 306, so the board goes above it: top 496, lower edge 230. A point at 400 has room beneath
    // and gets top 370. The first and third cases catch points off the screen.
    float top = y < 0                              ? Board.height + Margin
                : y < Board.height + Away + Margin ? y + Board.height + Away
                : y > screen.height                ? screen.height - 15
                                                   : y - Away;
    return {left, top};
}

} // namespace

void KeyboardModule::doLoad(const Data& loadData) {
    _data = loadData.as<KeyboardData>();
    UIModule::doLoad(loadData);
    // placeFor reckons in screen coordinates, so the root's origin has to be in the screen's
    // corner.
    _root->pos(0, 0)->pin(0, 0);
    // Added before the board and therefore beneath it: it gets the touches that the board does not
    // take.
    auto* outside = _root->add<Node>()->fillScreen();
    outside->onTouch({this, &KeyboardModule::onOutside});
    createNumBoard();
}

void KeyboardModule::createNumBoard() {
    auto* board = _root->add<Sprite9>("#common2plist/tongyong_teshudiban.png", Board, Rect{40, 40, 1, 1})
                      ->anchor(0, 1)
                      ->pos(placeFor(_data.x, _data.y));
    board->onTouch({this, [](const TouchEvent&) {}}); // between the keys
    board->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{Board.width - 16, Board.height - 16})
        ->pos(Board.width / 2, Board.height / 2);
    for (int row = 0; row < Rows; ++row)
        for (int column = 0; column < Columns; ++column) {
            int code = Codes[row][column];
            std::string_view back = code == Delete ? "#common2plist/cm_but_huangse_normal.png"
                                    : code == Ok   ? "#common2plist/cm_but_lvse_normal.png"
                                                   : "image/tongyong_jianpangezi.png";
            auto* key = board->add<Button>(back)->size(Key.width - 6, Key.height - 6);
            if (code == Delete) key->face("image/tongyong_jianpanshanchujian.png");
            else if (code == Ok) key->face("image/tongyong_jianpanok.png");
            else
                key->text(std::string(1, char(code)))
                    ->labelSize(30)
                    ->labelColor(Palette::COLOR_NEW_5)
                    ->labelOutline({}, 0);
            // Row 0 is the top one, though y grows upward: the key '1' has its centre at (52,
            // 215).
            key->pos(Margin + (float(column) + .5f) * Key.width,
                     Board.height - Margin - (float(row) + .5f) * Key.height);
            key->onTap({this, [this, code] { onKeyClick(code); }});
        }
}

void KeyboardModule::onKeyClick(int code) {
    // OK is reported like the other keys before the pad closes.
    _data.callback(code);
    if (code != Ok) return;
    _data.closeCallback();
    closeSelf();
}

void KeyboardModule::onOutside(const TouchEvent& event) {
    if (event.phase != TouchEvent::Began) return;
    _data.closeCallback();
    // Leaves the closing to a single scheduler call, instead of taking the touched node away
    // inside its own handler.
    the<SchedulerCaller>().addCaller("keyboard_delay_close", {this, [this] { closeSelf(); }}, 1, 0);
}

} // namespace zk
