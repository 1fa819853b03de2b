#pragma once
#include "engine/Sprite.h"

namespace zk {

// A bar that is filled by a percentage from one of its ends. It is cut, not squeezed.
class ProgressBar : public NodeOf<ProgressBar> {
public:
    enum Direction { ToRight, ToLeft, Up, Down };
    explicit ProgressBar(std::string_view picture, Size size = {}, Direction direction = ToRight);

    ProgressBar* percent(float to); // below 0 it is empty, above 100 full
    float percent() const { return _percent; }
    ProgressBar* picture(std::string_view name);
    Point end() const; // the middle of the edge of what is filled

protected:
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;

private:
    Ref<Picture> _picture;
    Direction _direction;
    float _percent = 0;
};

} // namespace zk
