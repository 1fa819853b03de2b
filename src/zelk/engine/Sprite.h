#pragma once
#include "engine/Node.h"

namespace zk {

// A picture. It takes the picture's size unless it is given another one, and is placed by its middle.
class Sprite : public NodeOf<Sprite> {
public:
    explicit Sprite(std::string_view picture = "image/cm_null.png");
    explicit Sprite(Ref<Picture> picture);

    Sprite* picture(std::string_view name); // its size follows; place, scale, tint and children stay
    Sprite* picture(Ref<Picture> picture);
    const Ref<Picture>& picture() const { return _picture; }
    const std::string& pictureName() const { return _pictureName; }
    Sprite* flip(bool x, bool y = false); // the picture alone, not the children
    bool flipX() const { return _flipX; }
    bool flipY() const { return _flipY; }
    Sprite* blend(Blend to);
    Sprite* part(const Rect& shown); // only this part of the picture, 0 to 1 from its lower left corner
    const Rect& part() const { return _part; }

    std::string shownText() const override;

protected:
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;

private:
    Ref<Picture> _picture;
    std::string _pictureName;
    Rect _part{0, 0, 1, 1};
    Blend _blend = Blend::Normal;
    bool _flipX = false, _flipY = false;
};

// A picture that is stretched to any size while its corners stay as they are. The caps tell the part that stretches,
// counted from the picture's upper left corner; without them it is the middle third.
class Sprite9 : public NodeOf<Sprite9> {
public:
    explicit Sprite9(std::string_view picture, Size size = {}, Rect stretched = {});

    Sprite9* picture(std::string_view name); // keeps its size and caps
    const std::string& pictureName() const { return _pictureName; }
    Sprite9* stretched(const Rect& part);
    Sprite9* flip(bool x, bool y = false);
    Sprite9* blend(Blend to);

protected:
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;

private:
    Ref<Picture> _picture;
    std::string _pictureName;
    Rect _stretched;
    Blend _blend = Blend::Normal;
    bool _flipX = false, _flipY = false;
};

} // namespace zk
