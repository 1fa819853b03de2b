#pragma once
#include "engine/Node.h"

namespace zk {

class RichText;

struct FlyingStarOptions {
    Point starPos{}, pausePos{}, endPos{};
    std::string_view text{}; // rich text
};

// The badge with the stars that a run can still win. It flies in, rests in sight for a moment and settles at its place.
class CopyFlyingStar : public NodeOf<CopyFlyingStar> {
public:
    explicit CopyFlyingStar(const FlyingStarOptions& options);
    CopyFlyingStar* setStar(int stars); // of three
    CopyFlyingStar* setText(std::string_view text);
    void show() { visible(true); }
    void hide() { visible(false); }
    void flyIn();
    bool isFlying() const { return _flying; } // until it has settled

private:
    FlyingStarOptions _options;
    Node* _stars;
    RichText* _text;
    bool _flying = false;
};

} // namespace zk
