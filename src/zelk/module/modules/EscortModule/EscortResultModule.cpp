/*
 * Shows the window that closes an escort, built once in doLoad from the EscortResultData it is
 * handed. A known result gets a course section through addCourse: the outcome text, the quality of
 * the one escorted and, for the two failures, the reason. The experience and tael earned are
 * listed whatever the result was. The confirm button closes the window and, for two of the four
 * results, first tells EscortManager that another escort can be taken up.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Escort.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/RoleProp.h"
#include "state/copy/EscortManager.h"
#include "tables/Escort.h"

namespace zk {

using namespace Palette;

namespace {
// The numbers matter as well as the names: addCourse appends them to a text key, so Robbed reads
// "escort_husongjieguo_3", and doLoad tests the range from the first to the last.
enum Result { Arrived = 0, TooLate, AlsoArrived, Robbed };
}

// How an escort has ended, and what it has earned.
class EscortResultModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& end = loadData.as<EscortResultData>();
        auto* window = NodeUtil::newBgLevel3(
            _root.get(),
            {.size = {460, 350}, .title = "escort_husongxiannv", .closeFunc = {this, &EscortResultModule::closeSelf}});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{412, 186})->pos(0, 20);
        // A number outside the enum has no text of its own, so the course is left out and the
        // earnings stand alone.
        if (end.result >= Arrived && end.result <= Robbed) addCourse(window, end);
        window->add<Label>(L("escort_zuizhongshouyi"), 20.f, COLOR_NEW_6)->anchor(0, .5f)->pos(-180, -14);
        float y = -14;
        for (auto [key, amount] : {std::pair{RoleProp::exp, end.escortExp}, {RoleProp::tael, end.escortTael}}) {
            window->add<Sprite>(GameUtil::getPropIcon(key))->size(30, 30)->pos(-50, y);
            window->add<Label>("X" + GameUtil::getNumShow(double(amount)), 20.f, COLOR_Q_3)
                ->anchor(0, .5f)
                ->pos(-26, y);
            // Experience stands at -14 and tael one line lower, at -50.
            y -= 36;
        }
        window->add<Button>(UIUtil::YELLOW_FLOWER, L("pvp_result_queding"))
            ->size(150, 54)
            ->pos(0, -118)
            ->onTap({this, [this, result = end.result] {
                         // The result was copied into the handler because the tap comes after
                         // doLoad has returned. TooLate and AlsoArrived merely close the window.
                         if (result == Arrived || result == Robbed) the<EscortManager>().toTakeAgain();
                         closeSelf();
                     }});
    }

private:
    static void addCourse(Node* window, const EscortResultData& end) {
        window->add<RichText>(L("escort_husongjieguo_" + std::to_string(end.result)), 22)->anchor(.5f, .5f)->pos(0, 88);
        const EscortInfoConfig& who = rowOrNone<EscortInfoConfig>(end.escortQuality);
        auto* quality = window->add<Label>(L("escort_meinvpinzhi"), 20.f, COLOR_NEW_6)->anchor(0, .5f)->pos(-180, 54);
        // The label is anchored at its left edge, so x plus width is where the next word starts.
        float x = quality->x() + quality->width();
        auto* word = window->add<Label>(who.quality, 20.f, GameUtil::parseColor3b(who.qualityColor));
        word->outline({20, 30, 38, 255})->anchor(0, .5f)->pos(x, 54);
        // Both arrivals end here, with a double mark if it was earned; what follows is for TooLate
        // and Robbed.
        if (end.result == Arrived || end.result == AlsoArrived) {
            if (end.doublePrize == 1) window->add<Sprite>("word/tongyong_duobei.png")->pos(x + word->width() + 40, 54);
            return;
        }
        auto* reason = window->add<Label>(L("escort_shibaiyuanyin"), 20.f, COLOR_NEW_6)->anchor(0, .5f)->pos(-180, 20);
        window->add<Label>(L(end.result == TooLate ? "escort_shijianjieshu" : "escort_biaochebeijie"), 20.f, COLOR_Q_6)
            ->anchor(0, .5f)
            ->pos(reason->x() + reason->width(), 20);
    }
};
ZK_MODULE(EscortResultModule)

} // namespace zk
