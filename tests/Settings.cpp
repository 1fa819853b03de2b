/*
 * Checks that choices in the settings window are kept, reach the server and change what the world
 * shows. The fixture enters the game in its constructor, so each test starts with a player in it.
 * flip finds the check box beside a text and taps it; SettingManager then holds the value, and
 * some values are stored locally while others go to the server. The hang-up choices are gathered
 * while the window is open and go out together when it closes, and after a lost connection the
 * server's list is compared with them.
 */
#include "base/FrameRate.h"
#include "core/Language.h"
#include "engine/CheckBox.h"
#include "engine/Movie.h"
#include "events/Role.h"
#include "events/World.h"
#include "loaddata/Setting.h"
#include "module/modules/SettingModule/SettingBattlePage.h"
#include "protocol/Hangup.h"
#include "protocol/Mount.h"
#include "protocol/Team.h"
#include "state/LoginManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class Settings : public PlayerTest {
protected:
    Settings() { enterGame(); }

    // The control in the row of a text.
    CheckBox* boxOf(std::string_view text) {
        Node* label = find(text);
        // Climbs from the text and stops at the nearest ancestor that is a check box or has one
        // among its direct children; of several in one row the first is taken.
        for (Node* row = label ? label->parent() : nullptr; row; row = row->parent()) {
            if (auto* own = dynamic_cast<CheckBox*>(row)) return own;
            for (const Ref<Node>& child : row->children())
                if (auto* box = dynamic_cast<CheckBox*>(child.get())) return box;
        }
        ADD_FAILURE() << "nothing is set by " << text;
        return nullptr;
    }
    void flip(std::string_view text) { tap(boxOf(text)); }
};

TEST_F(Settings, OpensOnThePageThatIsAskedFor) {
    struct Case {
        SettingData data;
        const char* seen;
    } cases[] = {{{}, "游戏音乐"},
                 {{.openPageName = "HangUp"}, "挂机范围"},
                 {{.openPage = 2}, "挂机范围"},
                 {{.openPageName = "Nonsense", .openPage = 2}, "挂机范围"}};
    // A name that fits no page falls back to the number, as the last case shows.
    for (const Case& c : cases) {
        open(c.data);
        EXPECT_TRUE(sees(c.seen)) << c.data.openPageName << c.data.openPage;
        close("Setting");
    }
    open(SettingData{.openPage = 7});
    EXPECT_FALSE(sees("游戏音乐"));
    tap("系统设置");
    EXPECT_TRUE(sees("游戏音乐"));
    tap("挂机设置");
    EXPECT_FALSE(sees("游戏音乐"));
    EXPECT_TRUE(sees("挂机范围"));
}

TEST_F(Settings, SwitchesAreKeptAndTheServerHearsOfPrivateChat) {
    open(SettingData{});
    forgetSent();
    // Turning the refusal on and off again sends 1 and then 0, one request for each flip; refusing
    // friends afterwards adds none.
    for (int refused : {1, 0}) {
        flip("拒绝私聊");
        EXPECT_EQ(last<CGSystemSettingsReq>().data, std::vector<int>{refused});
    }
    flip("拒绝好友申请");
    EXPECT_EQ(sent<CGSystemSettingsReq>(), 2);
    EXPECT_TRUE(the<SettingManager>().getSetting("refuseFriend"));
    flip("游戏音乐");
    flip("自动使用飞鞋");
    EXPECT_TRUE(sees("设置成功"));
    flip("隐藏法器");

    // A second manager knows only what the first has stored, which is how the game would find it
    // after a restart.
    SettingManager afterRestart;
    EXPECT_FALSE(afterRestart.getSetting("gameMusic"));
    EXPECT_TRUE(afterRestart.getSetting("gameAudio"));
    EXPECT_TRUE(afterRestart.isAutoFly());
    EXPECT_TRUE(afterRestart.getSetting("hideMagicWp"));
    EXPECT_FALSE(afterRestart.getSetting("refuseFriend")) << "a refusal lasts until the game ends";
}

TEST_F(Settings, PlayersShown) {
    int told = -1;
    Ref<Disposable> world = new Disposable;
    // told stays at -1 until the event comes. The listener writes to a local, so it is removed
    // again before the test ends.
    the<EventManager>().addEventListener<int>(EventName::SETTING_SHOW_PLAYER, world.get(),
                                              [&told](int count) { told = count; });
    the<SettingManager>().setshowPlayer(0);
    open(SettingData{});
    Node* row = find("显示玩家数量")->parent();
    // The buttons sit 73 to either side of a point 110 from the row's right edge, thus 183 and 37
    // away from that edge.
    auto button = [&](float x) { tapAt(row->toScreen({row->width() - 110 + x, row->height() / 2})); };
    auto less = [&] { button(-73); };
    auto more = [&] { button(73); };
    EXPECT_TRUE(sees("全关闭"));
    less();
    EXPECT_EQ(the<SettingManager>().getNumber("showPlayer"), 0) << "there is no button for less than none";
    // Up goes by 10, 30 and 40 and stops there, while the way down from 40 goes by 20 to 0.
    for (int count : {10, 30, 40, 40}) {
        more();
        EXPECT_EQ(the<SettingManager>().getNumber("showPlayer"), count);
    }
    EXPECT_TRUE(sees("30+"));
    for (int count : {20, 0}) {
        less();
        EXPECT_EQ(the<SettingManager>().getNumber("showPlayer"), count);
    }
    EXPECT_EQ(the<SettingManager>().getPreShowPlayer(), 20);
    more();
    EXPECT_EQ(told, -1) << "the world changes when the window closes";
    tapAt(the<Scene>().centre() + Point{380, 280}); // the cross
    the<EventManager>().removeAll(world.get());
    EXPECT_EQ(told, 10);
    EXPECT_FALSE(the<ModuleManager>().isOpen("Setting"));
}

TEST_F(Settings, TheWorldShowsWhomThePlayerWants) {
    open("World");
    int others = -1; // who stand around the hero already
    // The hero is a HUMAN too, which the -1 makes up for. With two other players the loop finds
    // three humans and others becomes 2, so a limit of 10 leaves 8 of the strangers.
    for (const auto& [id, obj] : the<WorldManager>().getQuarnel().getObjs())
        others += obj->getCategory() == ObjCategory::HUMAN;
    std::vector<Ref<ObjInfo>> people;
    Point hero = the<WorldManager>().getHero()->getPosition();
    for (int i = 1; i <= 12; ++i)
        people.push_back(new ObjInfo(
            ObjRecord{.objId = "p" + std::to_string(i), .objName = "路人", .pos = {hero.x + float(i) * 9, hero.y}},
            ObjCategory::HUMAN));
    people.push_back(new ObjInfo(ObjRecord{.objId = "m", .objName = "石灵", .pos = {hero.x - 90, hero.y}, .hp = 1},
                                 ObjCategory::MONSTER));
    the<EventManager>().dispatchEvent(EventName::MAP_ADD_SCENE_OBJS, people);
    wait(.1);
    auto count = [this] {
        std::vector<std::string> all = texts();
        return std::count(all.begin(), all.end(), "路人");
    };
    EXPECT_EQ(count(), 12);
    for (int most : {10, 0}) {
        the<SettingManager>().setshowPlayer(most);
        // Setting the number alone tells nobody; this call sends it on to the world.
        the<SettingManager>().sendSettingPlayerEven();
        EXPECT_EQ(count(), std::max(0, most - others));
    }
    // Monsters and the hero himself are outside the limit, even when it is 0.
    EXPECT_TRUE(sees("石灵"));
    EXPECT_TRUE(sees(the<RoleManager>().getHumanData()->getRoleName()));
    the<SettingManager>().setSettingAndLocal("hideMonster", true);
    wait(.1);
    EXPECT_FALSE(sees("石灵"));
}

TEST_F(Settings, TheWorldShowsOfPlayersWhatIsWanted) {
    open("World");
    Point hero = the<WorldManager>().getHero()->getPosition();
    std::vector<Ref<ObjInfo>> people{new ObjInfo(
        ObjRecord{.objId = "p1", .objName = "路人", .pos = {hero.x + 90, hero.y}, .title = 1}, ObjCategory::HUMAN)};
    the<EventManager>().dispatchEvent(EventName::MAP_ADD_SCENE_OBJS, people);
    push(GCObjFollowersNotify{.objId = "p1", .petId = 0x50300001, .magicWeaponId = 0x50300004});
    wait(.1);
    // Counts the movies and the title picture in the whole tree. It is a std::function so that the
    // lambda can call itself by name.
    std::function<int(Node*)> count = [&count](Node* node) {
        auto* title = dynamic_cast<Sprite*>(node);
        int found = dynamic_cast<Movie*>(node) || (title && title->pictureName() == "word/chenghao_1.png");
        for (const Ref<Node>& child : node->children()) found += count(child.get());
        return found;
    };
    int shown = count(the<Scene>().root());
    for (std::string_view hidden : {"hidePet", "hideMagicWp", "hideTitle"}) {
        the<SettingManager>().setSettingAndLocal(hidden, true);
        wait(.1);
        // Each choice must take away exactly one node, so the expected number falls by one each
        // time and stays lower.
        EXPECT_EQ(count(the<Scene>().root()), --shown) << hidden;
    }
    push(GCUpdateTeamDataNotify{TeamData{.memberList = {{.playerId = "p1"}}}});
    EXPECT_TRUE(sees("路人"));
    the<SettingManager>().setSettingAndLocal("hideCompanion", true);
    wait(.1);
    EXPECT_FALSE(sees("路人")) << "he is in the player's team";
}

TEST_F(Settings, HangUpChoicesReachTheServerWithTheClosing) {
    open(SettingData{.openPage = 2});
    // The warning doesn't undo the choice: 白色装备 is among the states that go out at the closing.
    flip("白色装备");
    EXPECT_TRUE(sees("您的操作太快了")) << "right after the opening";
    wait(5);
    EXPECT_FALSE(sees("您的操作太快了"));
    flip("当前屏幕");
    wait(.1);
    EXPECT_FALSE(sees("您的操作太快了"));
    flip("自动吞噬");
    wait(.1);
    EXPECT_TRUE(sees("您的操作太快了"));
    EXPECT_EQ(sent<CGSaveHangupSettingReq>(), 0);

    int redrawn = 0;
    Ref<Disposable> moneyBar = new Disposable;
    the<EventManager>().addEventListener(EventName::UPDATE_MONEY_SHOW, moneyBar.get(), [&redrawn] { ++redrawn; });
    tap("系统设置");
    push(GCOffLineDataNotify{});
    EXPECT_EQ(redrawn, 0) << "it tells no time";
    // 3725 seconds are 1 * 3600 + 2 * 60 + 5, shown below as 1时2分5秒.
    push(GCOffLineDataNotify{.intParam = {.offLineTime = 3725}});
    EXPECT_EQ(redrawn, 1);
    the<EventManager>().removeAll(moneyBar.get());
    tap("挂机设置");
    EXPECT_TRUE(sees("1时2分5秒")) << "the hidden page followed";

    close("Setting");
    using enum SettingManager::Server_Setting;
    // Just the three that were touched are sent, not the whole list.
    EXPECT_EQ(last<CGSaveHangupSettingReq>().states,
              (std::map<int, int>{{rangeType, 1}, {equipWhite, 1}, {autoCostEquip, 1}}));
    open(SettingData{.openPage = 2});
    EXPECT_TRUE(boxOf("白色装备")->selected());
    EXPECT_FALSE(boxOf("离线组队")->selected());
    EXPECT_TRUE(sees("自动复活")) << "nothing tells that there is more below the last line";
}

TEST_F(Settings, WhatIsSetJustBeforeLeavingIsKept) {
    open(SettingData{.openPage = 2});
    flip("白色装备");
    tap("系统设置");
    // Leaves without closing the window by hand, so the leaving itself has to save what was
    // chosen.
    tap("返回登录");
    enterGame();
    EXPECT_TRUE(the<SettingManager>().getState(SettingManager::equipWhite));
}

TEST_F(Settings, HangUpChoicesOutlastALostConnection) {
    using enum SettingManager::Server_Setting;
    auto isOn = [](int setting) { return the<SettingManager>().getState(setting); };
    open(SettingData{.openPage = 2});
    flip("白色装备");
    cut();
    close("Setting"); // into the void
    open(SettingData{.openPage = 2});
    flip("自动吞噬");
    push(GCHangupSettingRsp{}); // what the server knows once he is back
    // The server's list lacks equipWhite, whose request was lost, so it is sent again. 自动吞噬 isn't
    // in it, as its window is still open, but the client keeps both.
    EXPECT_EQ(last<CGSaveHangupSettingReq>().states, (std::map<int, int>{{equipWhite, 1}}));
    EXPECT_TRUE(isOn(equipWhite) && isOn(autoCostEquip));
    flip("自动吞噬");
    close("Setting");
    EXPECT_FALSE(isOn(autoCostEquip));
    EXPECT_EQ(last<CGSaveHangupSettingReq>().states, (std::map<int, int>{{autoCostEquip, 0}}));
    forgetSent();
    push(GCHangupSettingRsp{{{equipWhite, 1}, {autoCostEquip, 0}}});
    EXPECT_EQ(sent<CGSaveHangupSettingReq>(), 0) << "it has all";
}

TEST_F(Settings, BattlePageIsForThoseWhoKnowTheirWay) {
    // The page is built on the scene's root without its window, so loading and disposing are done
    // by hand.
    Ref<SettingBattlePage> page = new SettingBattlePage(the<Scene>().root());
    page->pos(600, 300);
    page->load();
    flip("自动使用飞鞋");
    EXPECT_TRUE(the<SettingManager>().isAutoFly());
    EXPECT_TRUE(sees("设置成功"));
    page->dispose();
}

TEST_F(Settings, SlowDevicesDrawLessOften) {
    FrameRate rate;
    auto run = [&rate](double frame) {
        // Runs 400 frames of equal length, 16 seconds at .04. That is slower than 1/60 and halves
        // the rate, while .017 is close enough to keep it.
        for (int i = 0; i < 400; ++i) rate.passed(frame);
        return rate.frameTime();
    };
    EXPECT_EQ(run(.04), 1 / 60.) << "unless told, nothing is checked";
    rate.check(true);
    EXPECT_EQ(run(.017), 1 / 60.);
    EXPECT_EQ(run(.04), 1 / 30.);
    // Ending the check restores the full rate at once, with no frames in between.
    rate.check(false);
    EXPECT_EQ(rate.frameTime(), 1 / 60.);
}

TEST_F(Settings, WaysOutOfTheGame) {
    for (const char* way : {"切换账号", "返回登录"}) {
        open("World");
        open("Main");
        wait(1);
        open(SettingData{});
        tap(way);
        wait(1);
        // Setting, World and Main must all be gone, whichever way was taken.
        EXPECT_EQ(the<ModuleManager>().openModules(), (std::vector<std::string>{"ServerSelect"})) << way;
        EXPECT_FALSE(the<RoleManager>().getHumanData()) << way;
        close("ServerSelect");
        enterGame();
    }
}

TEST_F(Settings, Look) {
    for (auto [name, size] : {std::pair{"16-9", Size{1280, 720}}, {"4-3", Size{960, 720}}, {"20-9", Size{1600, 720}}}) {
        resize(size);
        for (const char* page : {"Base", "HangUp"}) {
            open(SettingData{.openPageName = page});
            wait(.2);
            shot(std::string("setting-") + page + "-" + name);
            close("Setting");
        }
    }
}

} // namespace
} // namespace zk
