#pragma once
#include "engine/Action.h"
#include "engine/Node.h"

#include <vector>

namespace zk {

// The moment of suspense between a draw and its prize. The server has drawn by then, so whoever is in a hurry misses
// nothing: a tap anywhere in its room goes straight to the end, and with skips() there is no way to it at all.
//
//     _show = _root->add<DrawShow>(Room);
//     _show->play(_wheel, rotateTo(4, 1800 + 45 * slot)->ease("cubicOut"), {this, &WheelPage::onStopped});
//     _show->light({{1, .1f}, {2, .2f}, {slot, .3f}}, {this, &RingPage::lightUp}, {this, &RingPage::onStopped});
//
// `done` is called once. It isn't when the page is hidden, or hides before: that draws itself anew when it comes back.
// Nobody is told what he has won before the end.
class DrawShow : public NodeOf<DrawShow> {
public:
    explicit DrawShow(Size room);
    ~DrawShow() override;

    void play(Node* actor, Ref<Action> show, Callback<void()> done);
    struct Stop {
        int place = 0;
        float time = 0; // that the light stays there, in seconds
    };
    void light(const std::vector<Stop>& way, Callback<void(int place)> lightUp, Callback<void()> done);
    void finish(); // now
    void stop();   // without an end
    DrawShow* skips(bool to) { return _skips = to, this; }
    bool isPlaying() const { return bool(_show); }
    void sound(int id) const; // of a step on the way; what is skipped is silent

    bool takesTouches() const override { return isPlaying(); }
    bool touch(const TouchEvent& event) override;

protected:
    void update(float dt) override;
    void entered() override;
    void exiting() override;

private:
    void advance(float dt);

    Ref<Node> _actor;
    Ref<Action> _show;
    Callback<void()> _done;
    float _time = 0;
    bool _begun = false, _skips = false, _hurries = false;
};

// What somebody has won comes up where it stands, in a burst of light. Of several at once only the first should sound.
void popUp(Node* prize, bool sounds = true);

namespace DrawSound {
inline constexpr int Step = 2003, Hit = 3002, Crack = 3003, Won = 2006;
} // namespace DrawSound

} // namespace zk
