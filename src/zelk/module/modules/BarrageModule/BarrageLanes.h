#pragma once
#include "engine/Clip.h"
#include "engine/RichText.h"
#include "protocol/Records.h"

#include <array>
#include <deque>

namespace zk {

struct BarrageLine {
    std::vector<TextRun> text{};
    bool isOwn = false;                 // in a frame
    std::optional<PlayerInfo> sender{}; // with his portrait
};

// Lines that fly over the screen from right to left, in twelve lanes. What finds no free lane waits. It stands in the
// lower left corner and takes no touches.
class BarrageLanes : public NodeOf<BarrageLanes> {
public:
    void add(BarrageLine line);
    void clearScreen(); // what waits stays
    int flying() const { return _flying; }

private:
    struct Flyer : public NodeOf<Flyer> {
        Flyer();
        void show(const BarrageLine& line);
        Ref<Sprite9> ground, frame;
        Ref<RichText> text;
        Ref<Node> head;
        Ref<RoundPicture> portrait;
        Ref<Sprite> portraitFrame;
    };
    void showNext();
    void start(std::size_t lane, const BarrageLine& line);
    void land(Ref<Flyer> flyer);

    std::array<bool, 12> _busy{};
    std::deque<BarrageLine> _waiting;
    std::deque<Ref<Flyer>> _spare;
    int _flying = 0;
};

} // namespace zk
