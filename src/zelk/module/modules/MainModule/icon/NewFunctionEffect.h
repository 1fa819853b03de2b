#pragma once
#include "engine/Node.h"

#include <string>

namespace zk {

// Brings in the icon of a new function: it shows in the middle of the screen under a title, until a touch or three
// seconds later, and then flies to its place.
class NewFunctionEffect : public Object {
public:
    ~NewFunctionEffect() override;
    struct Options {
        std::string name{}, image{};                            // pictures of its name and of the icon
        Callback<void()> reached{};                             // it is about to fly: what makes room for it
        std::function<Point()> target = [] { return Point(); }; // on the screen, asked for only then
        Callback<void()> done{};
        std::string title = "word/kaiqingxingongneng_xingongnengkaiqi.png";
    };
    bool start(Options options); // false while another one runs
    bool isRunning() const { return bool(_node); }
    void stop();

private:
    void moveOn();
    void end();

    Options _options;
    Ref<Node> _node, _plate, _sprite;
};

} // namespace zk
