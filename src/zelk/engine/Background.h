#pragma once
#include "base/Callback.h"

#include <functional>
#include <memory>

namespace zk {

// Work that would hold up a frame. It runs on a thread of its own, one piece after the other, and may touch nothing
// that the client uses meanwhile; its result is taken over in `done`, between two frames.
class Background : public Object {
public:
    Background();
    ~Background() override; // waits for the piece that runs, and drops the others
    void run(std::function<void()> work, Callback<void()> done);
    void update(); // once a frame

    // Whether somebody looks on. Pictures that would hold up a frame are then drawn here and show when they are done;
    // otherwise each stands in the first frame.
    static bool sparesFrames;

private:
    struct Inner;
    std::unique_ptr<Inner> _inner;
};

} // namespace zk
