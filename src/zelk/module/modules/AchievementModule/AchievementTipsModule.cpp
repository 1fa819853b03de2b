/*
 * Shows a banner for one achievement near the foot of the screen. doLoad sets its height, closes
 * at once if there is nothing to tell, and else builds the banner, which pops in, stays for
 * ShownFor, fades and closes. A tap takes the other way out through show, which closes the banner
 * and opens the achievement's page.
 */
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Module.h"
#include "loaddata/Achievement.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/common/window/SeenFor.h"
#include "module/manager/ByItself.h"
#include "module/util/Palette.h"
#include "state/activity/AchievementManager.h"

namespace zk {

// An achievement has been reached. A tap leads to it; left alone the banner goes by itself.
class AchievementTipsModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::MODULABLE_LOADED, &AchievementTipsModule::onScreen, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _root->pos(the<Scene>().size().width / 2, Bottom)->pin(.5f, 0);
        // The event tells only of screens that load from now on, so those already open are looked
        // up here. onScreen sets the height rather than adding to it: with both open it is 160 +
        // 84 = 244, not 328.
        for (std::string_view below : {PowerUpData::key, TaskTalkData::key})
            if (the<ModuleManager>().isOpen(below)) onScreen(std::string(below));
        int id = loadData.as<AchievementTipsData>().achievementId;
        const AchievementConfig* cfg = the<AchievementManager>().getAchievementCfg(id);
        bool isClaimed = the<AchievementManager>().getAchievementData(id).state == AchievementState::kReceive;
        // A prize that has been claimed already needs no banner, and an unknown id has no title to
        // show.
        if (!cfg || isClaimed) return closeSelf();
        auto* banner = _root->add<Sprite>("image/chengjiu_di.png")->pos(0, 90)->cascadeOpacity(true);
        Point middle{banner->width() / 2, banner->height() / 2};
        banner->add<Sprite>("image/chengjiu_tubiao.png")->pos(60, middle.y);
        banner->add<Label>(L("achievement_chengjiudacheng"), 22.f, Palette::COLOR_Q_9)->pos(middle.x, middle.y + 15);
        banner->add<Label>(cfg->title, 20.f, Palette::COLOR_NEW_12)->pos(middle.x, middle.y - 15);
        banner->add<Sprite>("word/chengjiu_cheng.png")->pos(banner->width() - 60, middle.y);
        banner->onTouch({this, [this, id](const TouchEvent& event) {
                             if (event.phase == TouchEvent::Ended) show(id);
                         }});
        banner->scale(2)->run(sequence({scaleTo(.1f, .9f), scaleTo(.1f, 1.1f), scaleTo(.1f, 1)}));
        banner->add<SeenFor>()->lasts(
            ShownFor, {this, [this, banner] {
                           // The module may close only after the fade, so closing is the last step
                           // of the sequence.
                           banner->run(sequence({fadeOut(1.5f), call({this, &AchievementTipsModule::closeSelf})}));
                       }});
    }

private:
    static constexpr float Bottom = 160, AbovePower = 84;
    static constexpr double ShownFor = 3.3; // until it fades

    // Most often what he has reached makes him stronger, too, and he may be on his way to somebody who speaks to him.
    void onScreen(const std::string& screen) {
        if (screen == PowerUpData::key || screen == TaskTalkData::key) _root->y(Bottom + AbovePower);
    }
    void show(int id) {
        // Holds the module through closeSelf, which may drop the last other reference while this
        // method still runs.
        Ref<Object> self = this;
        closeSelf();
        the<ModuleManager>().open(AchievementData{id});
    }
};
ZK_MODULE(AchievementTipsModule)
ZK_COMES_AS(News)

} // namespace zk
