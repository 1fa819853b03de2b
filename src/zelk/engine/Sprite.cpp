/*
 * Shows pictures from the cache, either whole or in part, or stretched in nine pieces. Setters
 * store what is to be shown and ask for a redraw; draw() copies the paint it is given, puts in the
 * node's own blend and passes everything to the canvas. A Sprite takes on the size of each new
 * picture, while a Sprite9 keeps the size it got when it was made.
 */
#include "engine/Sprite.h"

#include "base/Instance.h"

namespace zk {

Sprite::Sprite(std::string_view name) {
    anchor(.5f, .5f);
    picture(name);
}

Sprite::Sprite(Ref<Picture> shown) {
    anchor(.5f, .5f);
    picture(std::move(shown));
}

Sprite* Sprite::picture(std::string_view name) {
    if (_picture && _pictureName == name) return this;
    picture(the<PictureCache>().get(name));
    // The name is stored after the other picture() has run, because that one clears it.
    _pictureName = name;
    return this;
}

Sprite* Sprite::picture(Ref<Picture> shown) {
    _picture = std::move(shown);
    // Without this, asking later for the old name would be taken for no change, though another
    // picture is shown.
    _pictureName.clear();
    // A null picture leaves the size as it was, and draw() then paints nothing.
    if (_picture) size(_picture->size);
    redraw();
    return this;
}

Sprite* Sprite::flip(bool x, bool y) {
    _flipX = x, _flipY = y;
    redraw();
    return this;
}

Sprite* Sprite::blend(Blend to) {
    _blend = to;
    redraw();
    return this;
}

Sprite* Sprite::part(const Rect& shown) {
    if (_part == shown) return this;
    _part = shown;
    redraw();
    return this;
}

std::string Sprite::shownText() const { return _picture ? _picture->words : std::string(); }

void Sprite::draw(Canvas& canvas, const Affine& place, const Paint& paint) {
    if (!_picture || !_picture->texture) return;
    Paint own = paint;
    own.blend = _blend;
    Affine at = place;
    if (!_picture->words.empty() && at.upright() && at.a == 1 && at.d == 1) // between two pixels they look washed out
        at.tx = PictureCache::onPixel(at.tx), at.ty = PictureCache::onPixel(at.ty);
    Rect into{0, 0, size().width, size().height};
    // The whole picture goes the plain way; any other part needs the call that also takes the
    // rectangle.
    if (_part == Rect{0, 0, 1, 1}) canvas.picture(*_picture, at, into, own, _flipX, _flipY);
    else canvas.part(*_picture, at, into, _part, own, _flipX, _flipY);
}

Sprite9::Sprite9(std::string_view name, Size own, Rect part) : _stretched(part) {
    anchor(.5f, .5f);
    picture(name);
    // The picture has to be loaded first, since its size stands in for a missing one.
    size(own == Size{} ? _picture->size : own);
}

Sprite9* Sprite9::picture(std::string_view name) {
    if (_picture && _pictureName == name) return this;
    _picture = the<PictureCache>().get(name);
    _pictureName = name;
    redraw();
    return this;
}

Sprite9* Sprite9::stretched(const Rect& part) {
    _stretched = part;
    redraw();
    return this;
}

Sprite9* Sprite9::flip(bool x, bool y) {
    _flipX = x, _flipY = y;
    redraw();
    return this;
}

Sprite9* Sprite9::blend(Blend to) {
    _blend = to;
    redraw();
    return this;
}

void Sprite9::draw(Canvas& canvas, const Affine& place, const Paint& paint) {
    if (!_picture->texture || size().width <= 0 || size().height <= 0) return;
    Size whole = _picture->size;
    Rect part =
        _stretched.empty() ? Rect{whole.width / 3, whole.height / 3, whole.width / 3, whole.height / 3} : _stretched;
    // The caps are what lies around the stretched part: in a picture 60 wide, a part from 20 with
    // width 10 leaves 20 on the left and 30 on the right. A part that reaches over the edge gives
    // a cap of 0.
    Caps caps{part.x, std::max(0.f, whole.width - part.right()), part.y, std::max(0.f, whole.height - part.top())};
    Paint own = paint;
    own.blend = _blend;
    canvas.nineSlice(*_picture, place, size(), caps, own, _flipX, _flipY);
}

} // namespace zk
