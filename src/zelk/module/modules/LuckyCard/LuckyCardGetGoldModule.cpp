/*
 * Presents an item that was won over a darkened screen until the player taps. build() lays out the
 * nodes once with an empty cell and text, and doLoad() fills both from the LuckyCardGetGoldData
 * that the opener passes, then plays the sound and lets the cell pop up.
 */
#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "loaddata/LuckyCard.h"
#include "module/UIModule.h"
#include "module/common/activity/DrawShow.h"
#include "module/common/item/ItemCell.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr Size Frame{696, 230};
constexpr int GotSound = 2009;

} // namespace

// The gold that a lucky card has brought.
class LuckyCardGetGoldModule : public UIModule {
protected:
    void build() override {
        _root->add<ColorLayer>(Color{0, 0, 0, 100});
        auto* frame = _root->add<Sprite9>("image/xingyunkapai_di1.png", Frame);
        // Children of the frame are measured from its lower left corner, so this is the middle
        // near the top, (348, 202). What hangs on the root is measured from the middle of the
        // screen.
        Point title{Frame.width / 2, Frame.height - 28};
        frame->add<Sprite>("#common2plist/tongyong_biaotilan_c.png")->pos(title);
        frame->add<Sprite>("word/huodewuping_zi_huodewuping.png")->pos(title);
        _cell = frame->add<ItemCell>()->setShowQualityEffect(true)->anchor(.5f, .5f)->pos(Frame.width / 2, 122);
        frame->add<Sprite9>("image/kuafu_ditiao.png", Size{Frame.width - 20, 40})->pos(Frame.width / 2, 54);
        _text = frame->add<RichText>("", 20)->anchor(.5f, .5f)->pos(Frame.width / 2, 54);
        _root->add<Label>(L("showget_clickclose"), 18, Palette::COLOR_NEW_12)
            ->outline({20, 30, 38, 255})
            ->pos(0, -Frame.height / 2 - 26);
        // Covers the whole screen and, with its z of 1, the frame as well, so that a tap on the
        // item closes the window too.
        _root->add<Node>()
            ->size(the<Scene>().size())
            ->anchor(.5f, .5f)
            ->fillScreen()
            ->z(1)
            ->onTouch({this, [this](const TouchEvent& event) {
                           // Waits for the end of the touch; the press and any movement do
                           // nothing.
                           if (event.phase == TouchEvent::Ended) closeSelf();
                       }});
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // The module has to be opened with this type of data, which it reads without a check.
        const auto& won = loadData.as<LuckyCardGetGoldData>();
        _cell->initForIcon(won.itemId, {.count = std::int64_t(won.count), .bind = won.bind});
        _text->set(won.content);
        the<AudioManager>().playAudio(GotSound);
        popUp(_cell, false);
    }

private:
    // Both are null until build() has made them, so it has to run before they are filled.
    ItemCell* _cell = nullptr;
    RichText* _text = nullptr;
};
ZK_MODULE(LuckyCardGetGoldModule)

} // namespace zk
