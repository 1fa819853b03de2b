#pragma once
#include "engine/Clip.h"

namespace zk {

// A round portrait with its frame around it.
class HeadPortrait : public NodeOf<HeadPortrait> {
public:
    HeadPortrait(float radius, std::string_view photo, std::string_view frame);
    HeadPortrait* photo(std::string_view picture) { return _photo->picture(picture), this; }
    HeadPortrait* frame(std::string_view picture);

private:
    float _radius;
    RoundPicture* _photo;
    Sprite* _frame;
};

} // namespace zk
