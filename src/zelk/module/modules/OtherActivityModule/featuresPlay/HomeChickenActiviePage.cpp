/*
 * Lists ways to gain levels, as lines of rich text with links, under a banner and above a recharge
 * button. advise writes the lines from the player's level, each time the page is shown and
 * whenever an update brings a new level. The links carry numbers as targets, and follow turns
 * these into an action after testing the level again. The numbers in the texts and in follow must
 * therefore agree.
 */
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Task.h"
#include "loaddata/Benefit.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/window/Window.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Player.h"
#include "state/player/RoleManager.h"
#include "state/task/TaskManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Room{590, 484};
constexpr int Goal = 60, DailyFrom = 55, BlessingFrom = 50, Blessing = 5; // levels, and a page of the welfare hall
constexpr std::string_view Screen = "FeaturesPlay";

} // namespace

// How to get to level 60 quickly.
class HomeChickenActiviePage : public BasePage {
public:
    explicit HomeChickenActiviePage(Node* container) : BasePage(container) {
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Room);
        _root->add<Sprite>("image/banner_12.png")->size(Room.width - 16, 108)->pos(0, Room.height / 2 - 62);
        for (int i = 0; i < int(std::size(_lines)); ++i) {
            _lines[i] = _root->add<RichText>("", 20, COLOR_NEW_5)->anchor(0, .5f);
            // Four lines, 56 apart from the top down: 90, 34, -22 and -78.
            _lines[i]->onLink({this, &HomeChickenActiviePage::follow})->pos(-250, 90 - 56 * float(i));
        }
        _root->add<Button>(UIUtil::YELLOW_FLOWER, "前往充值")
            ->size(170, 58)
            ->pos(0, -180)
            ->onTap({this, [] {
                         // The window that holds this page is closed first. What follows uses the
                         // manager alone and no member of the page.
                         the<ModuleManager>().close(Screen);
                         the<ModuleManager>().openOrTell("Vip");
                     }});
    }
    void showPage() override {
        BasePage::showPage();
        advise();
    }

protected:
    void registerAll(bool isRegister) override {
        BasePage::registerAll(isRegister);
        registerCmd(&HomeChickenActiviePage::onPlayerData, isRegister);
    }

private:
    void onPlayerData(const GCPlayerDataUpdata& update) {
        if (RoleManager::valueIn(update, RoleProp::level)) advise();
    }
    void advise() {
        int level = the<RoleManager>().getLevel();
        auto from = [level](int least) {
            // Green once the level is reached, red before: at level 52 the blessing from 50 is
            // green and the daily task from 55 is red.
            return (level >= least ? "#0d773f（" : "#dd1c1c（") + std::to_string(least) + "级开启）";
        };
        // Level 47 leaves 13, and from 60 on it stays at 0 instead of going below.
        std::string left = std::to_string(std::max(0, Goal - level));
        _lines[0]->set("离60级还差" + left + "级，急速升级攻略：");
        _lines[1]->set("1.完成：#0d773f<line:1001>主线任务#4e6070  #0d773f<line:1002>日常任务" + from(DailyFrom));
        _lines[2]->set("2.参与：#0d773f<line:1003>每日祈福" + from(BlessingFrom));
        _lines[3]->set("3.急速飞升：首充直升#dd1c1c60级");
    }
    void follow(const LinkEvent& link) {
        // The main task has no least level. The limits are the same constants that advise prints,
        // so text and test cannot drift apart.
        int level = the<RoleManager>().getLevel(), needs = link.target == "1002"   ? DailyFrom
                                                           : link.target == "1003" ? BlessingFrom
                                                                                   : 0;
        if (level < needs) return the<TipsWordManager>().showWord("未达到指定等级");
        // Returns here, so the close at the end is not reached for the daily task.
        if (link.target == "1002") return the<TaskManager>().toRunDailyTask();
        if (link.target == "1001") the<EventManager>().dispatchEvent(EventName::GUIDE_SELECT_MAIN_TASK_EVENT, 1);
        else the<ModuleManager>().openOrTell(BenefitData{.openPage = Blessing});
        the<ModuleManager>().close(Screen);
    }

    RichText* _lines[4];
};
ZK_PAGE(HomeChickenActiviePage)

} // namespace zk
