#pragma once
#include "engine/Movie.h"
#include "engine/Node.h"

#include <map>
#include <optional>
#include <string>

namespace zk {

class DigitText;
class Label;
class Sprite;
class Sprite9;

// How an icon looks. The pictures are frames of the main screen's sheet.
struct IconCellData {
    std::string image = "cm_but_huodongtubiao_normal.png";
    std::string name{}; // a picture of its name, or none
    std::string bgImg = "#main2plist/zhujiemian_tubiaodi.png";
    float bgImgScaleX = 0, bgImgScaleY = 0; // none: the background is as large as the icon
    bool noWordBg = false;                  // no strip behind the name
};

// One function icon of the main screen's bars: a tap opens something, marks tell what is going on there. The cell lives
// as long as its bar and is moved between its shown and its hidden place.
class IconCell : public NodeOf<IconCell> {
public:
    using Listener = Callback<void(int key, Point at, IconCell* cell)>;
    // `key` is the icon's row in the table. An icon without a listener takes no touches.
    IconCell(const IconCellData& data, int key, Listener listener = {});
    ~IconCell() override;

    int key() const { return _key; }
    IconCell* setIconClickFunc(Listener listener);
    void click(); // as a tap does

    // ---- the mark in its corner: one of the two
    IconCell* showDot();
    IconCell* showNumber(int number); // "9+" from 10 on
    IconCell* removeState();
    IconCell* addWidget(Node* widget); // something else in that place

    // ---- texts and pictures
    // Below the icon; an empty one removes it, and without a colour it keeps the one that it has.
    IconCell* setTopText(std::string_view text, std::optional<Color> color = {}, float fontSize = 18);
    IconCell* changeIconImage(std::string_view file);
    IconCell* changeIconFont(std::string_view file);
    IconCell* addActivityTips();
    IconCell* removeActivityTips();
    IconCell* showIconDesc(std::string_view picture, Point at = {}, bool bobs = false); // in front of its neighbours
    IconCell* delIconDesc();
    IconCell* setImageNum(std::string_view number);
    IconCell* addBtnText(std::string_view name, std::string_view text,
                         Point at = {});                                      // again with the name: a new text
    IconCell* addBtnSprite(std::string_view name, Node* node, Point at = {}); // takes the place of the one of that name
    IconCell* delBtnNode(std::string_view name);
    Node* getBtnNode(std::string_view name) const;

    // ---- effects
    IconCell* createIconImage(std::string_view file); // a figure of "spine/…", or another icon
    IconCell* addEffectMovie(std::uint32_t movie);    // each one once
    IconCell* disposeEffect();                        // all of them
    void showGoldEffect();                            // one flash

    // ---- its place
    IconCell* moveToShow(Point to, float time);
    IconCell* moveToHide(Point to, float time); // and leaves its parent
    Point getTarPos() const;
    IconCell* setTarPos(Point to);

    // ---- what the bar keeps here
    int effectState = 0;
    std::uint32_t effectId = 0x94400005;
    float iconWidth = 72;

private:
    void showState(Ref<Node> badge);
    void startMove(Point to, float time, bool leaves);

    IconCellData _data;
    Listener _listener;
    int _key;
    Ref<Sprite9> _bg;
    Ref<Sprite> _icon, _nameImage, _tips, _desc;
    Ref<Node> _state;
    Ref<Label> _text;
    Ref<DigitText> _number;
    std::map<std::string, Ref<Node>, std::less<>> _named;
    std::map<std::uint32_t, Ref<MoviePlayer>> _movies;
    Ref<MoviePlayer> _figure;
    Point _target;
    bool _hasTarget = false;
};

} // namespace zk
