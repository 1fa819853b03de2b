#pragma once
#include "engine/Sprite.h"

namespace zk {

// A picture that is uncovered around its middle, clockwise from the top, or from one of its edges.
class ProgressTimer : public NodeOf<ProgressTimer> {
public:
    enum Kind { Radial, FromLeft, FromRight, FromBottom, FromTop };
    explicit ProgressTimer(std::string_view picture, Kind kind = Radial);

    ProgressTimer* percent(float to);
    float percent() const { return _percent; }
    ProgressTimer* reverse(bool to); // the other way round
    ProgressTimer* picture(std::string_view name);
    ProgressTimer* fill(Color color); // plain, in place of a picture
    // Runs from one percentage to another; of two runs the later one decides.
    ProgressTimer* run(float time, float from, float to, Callback<void()> done = {});
    using NodeOf<ProgressTimer>::run;

protected:
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;

private:
    Ref<Picture> _picture;
    Kind _kind;
    Color _fill{0, 0, 0, 0};
    float _percent = 0;
    bool _reverse = false;
};

} // namespace zk
