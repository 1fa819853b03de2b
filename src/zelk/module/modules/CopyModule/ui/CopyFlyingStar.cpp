/*
 * Builds a badge with a row of three stars over a line of rich text and moves it along three
 * points given in its options. The stars and the text can be changed at any time, in flight or at
 * rest.
 */
#include "module/modules/CopyModule/ui/CopyFlyingStar.h"

#include "engine/Action.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr int Most = 3;
constexpr float StarSize = 40, StarStep = 46, FlyTime = .3f, PauseTime = 1;
constexpr Size Badge{220, 96};

} // namespace

CopyFlyingStar::CopyFlyingStar(const FlyingStarOptions& options) : _options(options) {
    pos(options.starPos);
    add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Badge);
    // The row starts one step to the left, so the stars stand at -46, 0 and 46 around the badge's
    // middle.
    _stars = add<Node>()->pos(-StarStep, 18);
    for (int i = 0; i < Most; ++i)
        _stars->add<Sprite>("image/tips_xingxing.png")->size(StarSize, StarSize)->pos(float(i) * StarStep, 0);
    _text = add<RichText>("", 18.f, Palette::COLOR_NEW_12)->anchor(.5f, .5f)->pos(0, -26);
    setText(options.text)->setStar(Most);
}

CopyFlyingStar* CopyFlyingStar::setStar(int stars) {
    // The count drops by one per star: with 2 the first two see 2 and 1 and stay bright, the third
    // sees 0 and turns grey.
    for (const Ref<Node>& star : _stars->children()) star->grey(stars-- <= 0);
    return this;
}

CopyFlyingStar* CopyFlyingStar::setText(std::string_view text) {
    _text->set(text);
    return this;
}

void CopyFlyingStar::flyIn() {
    // A flight still under way is stopped first; otherwise its last call could clear _flying in
    // the middle of the new one.
    stopActions();
    _flying = true;
    show();
    pos(_options.starPos)
        ->run(sequence({moveTo(FlyTime, _options.pausePos)->ease("out"), delay(PauseTime),
                        moveTo(FlyTime, _options.endPos)->ease("in"), call({this, [this] { _flying = false; }})}));
}

} // namespace zk
