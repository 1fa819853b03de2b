#pragma once
#include "engine/Node.h"

#include <string>

namespace zk {

class IconSet;
struct MainIcon;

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
    // The same with an icon of a bar, or one that an icon of the bar opens.
    struct Bar {
        Object* owner; // nothing is called once it is disposed
        std::function<void()> unfold{};
        std::function<void()> arrange{};                 // its icons, with the new one among them
        std::function<Point(const MainIcon&)> placeOf{}; // on the screen
        bool opensChildren = false;                      // also what another icon opens counts as open from then on
    };
    void open(IconSet& icons, int id, const Bar& bar);
    bool isRunning() const { return bool(_node); }
    void stop();

private:
    void moveOn();
    void end();

    Options _options;
    Ref<Node> _node, _plate, _sprite;
};

} // namespace zk
