/*
 * Builds a banner and two cards once, then lets draw fill them from the activity's config. Each
 * card pairs a place picture with a copy picture by its index and counts down to the activity's
 * close. The buttons lead elsewhere: those on the cards to the module "Copy", the one on the
 * banner to the survey, which gets the activity's id to find its config.
 */
#include "core/Language.h"
#include "engine/Sprite.h"
#include "loaddata/Preferential.h"
#include "module/ModuleManager.h"
#include "module/common/Countdown.h"
#include "module/common/activity/ActivityPage.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/OpenActivityManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size Card{288, 330}, Place{248, 140};
constexpr float BannerHeight = 120, CardY = -62;
constexpr std::string_view Titles[] = {"word/shuangbeifuli_zi_fuliyi.png", "word/shuangbeifuli_zi_fulier.png"};

} // namespace

// Two copies that pay double while the activity runs, and a survey about it.
class DoubleActivityPanel : public ActivityPage {
public:
    explicit DoubleActivityPanel(Node* container) : ActivityPage(container) {
        auto* banner = _root->add<Sprite>("image/banner_31.png")->size(Room.width, BannerHeight);
        banner->pos(0, (Room.height - BannerHeight) / 2);
        _root->add<Sprite>("word/shuangbeifuli_zi_xuanchuan.png")->scale(1.3f)->pos(0, banner->y());
        _root->add<Button>(UIUtil::BLUE, L("doubleactivity_yijianfankui"), 18)
            ->size(130, 46)
            ->pos(80 - Room.width / 2, banner->y())
            ->onTap({this, [this] { the<ModuleManager>().openOrTell(FeedbackData{activityId()}); }});
        for (int i = 0; i < 2; ++i) {
            // At 153 to either side, cards 288 wide leave 18 between them.
            auto* card = _root->add<Sprite9>("image/duanzao_ditu.png", Card)->pos(i ? 153 : -153, CardY);
            // Inside a card positions count from its lower left corner, unlike those in _root, so
            // its middle is at 144.
            float middle = Card.width / 2;
            card->add<Sprite>(Titles[i])->scale(1.2f)->pos(middle, Card.height - 30);
            _places[i] = card->add<Sprite>()->pos(middle, Card.height - 122);
            // The place picture spans 138 to 278, so this one at 162 lies over its lower part and
            // has to be added after it.
            _copies[i] = card->add<Sprite>()->scale(1.2f)->pos(middle, Card.height - 168);
            _left[i] = card->add<Countdown>(18.f, COLOR_NEW_10,
                                            CountdownOptions{.text = L("doubleactivity_daojishi") + "%s", .over = ""});
            _left[i]->anchor(.5f, .5f)->pos(middle, 112);
            card->add<Button>(UIUtil::YELLOW_FLOWER)
                ->face("word/shuangbeifuli_zi_qianwangfuben.png")
                ->size(170, 58)
                ->pos(middle, 52)
                ->onTap({this, [] { the<ModuleManager>().openOrTell("Copy"); }});
        }
    }

protected:
    // Nothing is requested: the config and the close time are enough for draw.
    bool ask() override { return false; }

    void draw() override {
        const auto &names = cfg().otherParam.copyName, &places = cfg().otherParam.copyImage;
        for (std::size_t i = 0; i < 2; ++i) {
            // A config list with fewer than two entries leaves that card's picture as it was; the
            // countdown runs all the same.
            if (i < names.size()) _copies[i]->picture(names[i]);
            if (i < places.size()) _places[i]->picture(places[i])->size(Place);
            _left[i]->until(double(the<OpenActivityManager>().getCloseTime(activityId())));
        }
    }

private:
    Sprite *_places[2], *_copies[2];
    Countdown* _left[2];
};

ZK_PAGE(DoubleActivityPanel)

} // namespace zk
