/*
 * Taps the skill pad of the main screen and checks the cooldowns it shows, the casts it sends and
 * the words it refuses with. Input comes in three ways: taps on named buttons, events told to the
 * client's parts, and properties set on the server's player, which need a wait to arrive. Most
 * tests begin with start(), which empties the log of requests, so that counts begin at zero. The
 * last test puts its own Panel in place of the pad and checks the SkillProcessor between events
 * and panel alone.
 */
#include "engine/Button.h"
#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "events/Combat.h"
#include "events/Guide.h"
#include "events/Main.h"
#include "module/modules/MainModule/processor/SkillProcessor.h"
#include "practice/PracticeServer.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/LockManager.h"
#include "state/world/SkillManager.h"
#include "state/world/TargetManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr int Field = 1002;

class SkillPad : public PlayerTest {
protected:
    void start(int scene = Field) {
        enterMainScreen(9.5, scene);
        forgetSent();
    }
    // The payload travels with the very type of the argument: 150. goes out as a double,
    // std::vector{1002} as a vector of int.
    template <class Payload> void tell(std::string_view event, const Payload& payload) {
        the<EventManager>().dispatchEvent(event, payload);
    }
    void tell(std::string_view event) { the<EventManager>().dispatchEvent(event); }
    void tapButton(std::string_view name) { tap(findNamed(name)); }
    // The cooldown that a button shows, nothing when it shows none.
    ProgressTimer* sweep(std::string_view name) const {
        // Only a timer without a name is taken for a cooldown. The button itself has to be on the
        // screen, as its children are read at once.
        for (const auto& child : findNamed(name)->children())
            if (auto* timer = dynamic_cast<ProgressTimer*>(child.get()); timer && timer->name().empty()) return timer;
        return nullptr;
    }
    PracticePlayer& player() { return *server().player(); }
    Hero& hero() { return *the<WorldManager>().getHero(); }
    ObjId selected() { return the<TargetManager>().getCurrSelectObjId(); }
};

TEST_F(SkillPad, FitsAllScreens) {
    struct Shape {
        const char* name;
        Size size;
    };
    for (const Shape& shape :
         {Shape{"skills-16-9", {1280, 720}}, {"skills-4-3", {1280, 960}}, {"skills-20-9", {1600, 720}}}) {
        resize(shape.size);
        start();
        // Cooldowns, a closed function and running auto-fight are brought about together, so that
        // one picture holds all these looks.
        for (int skill : {1003, 1004, 1002}) tell(EventName::SKILL_PAGE_START_CD, SkillIdEvent{skill});
        the<FuncManager>().setFuncState(107, false);
        tell(EventName::UPDATE_MAIN_PANEL_SKILL_STATUS);
        the<HangupManager>().setHangup(true);
        wait(.3);
        shot(shape.name);
        // Both screens go, so that the next round builds them from nothing at the new size.
        close("Main");
        close("World");
        wait(.1);
    }
}

// A skill is cast on the nearest monster; its button shows the cooldown, the others a short one.
TEST_F(SkillPad, CastsAndCoolsDown) {
    start();
    player().setProp(RoleProp::attack, 1); // so that the monster lasts
    tell(EventName::SKILL_PAGE_START_CD, SkillIdEvent{1001});
    EXPECT_FALSE(sweep("Skill1"));
    EXPECT_TRUE(sweep("Skill2")) << "they share a cooldown";
    // Tapped while the shared cooldown still runs, and yet the cast goes out, once, within the
    // four seconds.
    tapButton("Skill2");
    wait(4);
    ASSERT_EQ(sent<CGUseSkillReq>(), 1);
    EXPECT_EQ(last<CGUseSkillReq>().skillType, 1002);
    ASSERT_TRUE(sweep("Skill2"));
    EXPECT_FALSE(sweep("Skill3")) << "the shared one is over";
    // Its own cooldown is longer than the shared one, and a tap during it sends nothing: the count
    // stays at 1.
    tapButton("Skill2");
    wait(1);
    EXPECT_EQ(sent<CGUseSkillReq>(), 1);
    // Its cooldown goes with the skill when slots are changed.
    push(GCSwitchSkillRsp{{{1002, 1, 1, 3}, {1003, 1, 1, 2}}});
    // The last number of each entry is the slot. Skill 1002 moves from the second to the third and
    // takes its sweep along, while 1003 comes to the second without one.
    EXPECT_FALSE(sweep("Skill2"));
    EXPECT_TRUE(sweep("Skill3"));
    tell(EventName::SKILL_EFFECT_CLEAR_SKILLS_CD, std::vector{1002});
    EXPECT_FALSE(sweep("Skill3"));
    tapButton("Skill2");
    wait(3);
    EXPECT_EQ(last<CGUseSkillReq>().skillType, 1003);
    tapButton("Skill1");
    wait(1);
    // The first tap is left out of the count. Of the next two, .2 seconds apart, the second falls
    // into a running cast and has to be kept until that ends: two requests, the last for 1002,
    // which now sits in slot 3.
    forgetSent();
    tapButton("Skill1");
    wait(.2);
    tapButton("Skill3");
    wait(1);
    EXPECT_EQ(sent<CGUseSkillReq>(), 2) << "a tap in the middle of a cast counts";
    EXPECT_EQ(last<CGUseSkillReq>().skillType, 1002);
}

TEST_F(SkillPad, LongCooldownsCountMinutes) {
    start();
    // 150 seconds are 2 minutes and a half and read 2f. After 31.5 there are 118.5 left, which
    // read 1f, so minutes are rounded down.
    tell(EventName::DISABLED_JUMP_EVENT, 150.);
    EXPECT_TRUE(sees("2f"));
    wait(31.5);
    EXPECT_TRUE(sees("1f"));
    // A shorter cooldown may not replace the longer one. 150 - 31.5 - 19 leaves 99.5, shown as 100
    // because seconds are rounded up.
    tell(EventName::DISABLED_JUMP_EVENT, 9.);
    wait(19);
    EXPECT_TRUE(sees("100")) << "the running one stays";
    wait(100);
    EXPECT_FALSE(sweep("Dodge"));
}

TEST_F(SkillPad, ClosedSlotsAreLocked) {
    start();
    the<FuncManager>().setFuncState(103, false);
    tell(EventName::UPDATE_MAIN_PANEL_SKILL_STATUS);
    EXPECT_TRUE(findNamed("Lock"));
    tapButton("Skill3");
    wait(3);
    EXPECT_EQ(sent<CGUseSkillReq>(), 0);
    int done = 0;
    // The object only serves as the owner of the listener, which writes to a local variable. So
    // the listener has to be removed before the test ends.
    Ref<Object> ear = new Object;
    the<EventManager>().addEventListener<int>(EventName::OPEN_MAIN_ICON_DONE, ear.get(), [&](int id) { done = id; });
    tell(EventName::OPEN_MAIN_ICON_START, 103);
    wait(.1);
    tap("确定"); // the origin that it comes with
    wait(.7);
    EXPECT_EQ(done, 103);
    EXPECT_FALSE(findNamed("Lock"));
    // Auto-fight flies in; a touch hurries it.
    tell(EventName::OPEN_MAIN_ICON_START, 105);
    EXPECT_FALSE(findNamed("HangUp"));
    wait(1);
    shot("skills-new");
    // The touch cuts the flight short, so 105 is done although 106 is told right after it. For 106
    // no end is reported, even three seconds later.
    tapAt({640, 200});
    tell(EventName::OPEN_MAIN_ICON_START, 106);
    wait(.7);
    EXPECT_EQ(done, 105);
    EXPECT_TRUE(findNamed("HangUp"));
    wait(3);
    EXPECT_EQ(done, 105);
    the<EventManager>().removeAll(ear.get());
}

TEST_F(SkillPad, NewSkillsShowAtOnce) {
    start();
    push(GCGetSkillDataRsp{{{1001, 1, 0, 1}}});
    EXPECT_FALSE(findNamed("AngrySkill"));
    EXPECT_FALSE(findNamed("LingBaoSkill"));
    // With the treasure's button missing, the dodge moves down to its place; in DodgeAndTreasure
    // it stands above 100.
    EXPECT_LT(findNamed("Dodge")->y(), 100);
    push(GCAddNewSkillNotify{{{1006, 1, 0, 0}}});
    EXPECT_TRUE(findNamed("AngrySkill"));
}

TEST_F(SkillPad, RefusalsAreTold) {
    start();
    // The flags are set on the client's hero directly, so each refusal comes from the client and
    // nothing is sent.
    hero().inCage = true;
    tapButton("Skill2");
    tapButton("Dodge");
    wait(.5);
    EXPECT_EQ(sent<CGUseSkillReq>(), 0);
    EXPECT_TRUE(sees("您被困在牢笼中"));
    hero().inCage = false;
    tapButton("AngrySkill");
    wait(1);
    EXPECT_TRUE(sees("怒气不足"));
    hero().shenQi = true;
    tapButton("HangUp");
    wait(1);
    EXPECT_TRUE(sees("驾驭神兽时不能使用技能"));
    EXPECT_FALSE(the<HangupManager>().getHangup());
}

TEST_F(SkillPad, TargetsFromTheNearestOn) {
    start();
    auto& world = the<WorldManager>();
    std::vector<ObjId> all;
    // The ids are gathered first, because removing objects while walking over their map would
    // break the walk. The hero stays, as distances are measured from him.
    for (const auto& [id, obj] : world.getQuarnel().getObjs())
        if (obj.get() != &hero()) all.push_back(id);
    for (const ObjId& id : all) world.removeObj(id);
    // They are added as 3, 1, 2 but stand 100, 200 and 300 away, so the order of the taps can only
    // come from the distance. Number 2 is a human, which shows that players and monsters are both
    // chosen.
    for (int i : {3, 1, 2}) {
        Point at = hero().getPosition() + Point{100.f * float(i), 0};
        world.addObj(new ObjInfo(ObjRecord{.objId = std::to_string(i), .pos = {at.x, at.y}, .hp = 1, .maxHp = 1},
                                 i == 2 ? ObjCategory::HUMAN : ObjCategory::MONSTER));
    }
    std::string way;
    auto next = [&] {
        tapButton("Tab");
        way += selected();
    };
    for (int i = 0; i < 5; ++i) next();
    // After the farthest the round starts again with the nearest.
    EXPECT_EQ(way, "12312");
    // 2 was chosen last, so it would be 3's turn. With 3 gone, the round goes on with 1.
    world.removeObj("3");
    next();
    EXPECT_EQ(way, "123121") << "who has left is passed over";
    // The round is forgotten. The next tap chooses 1 again, where going on would have given 2.
    tell(EventName::SKILL_PANEL_CLEAR_TAB_INFO);
    next();
    EXPECT_EQ(way, "1231211");
}

TEST_F(SkillPad, AutoFightHeedsLocks) {
    start();
    // Two quick taps have to count as one, or the second would switch it off again.
    doubleTap(findNamed("HangUp"));
    EXPECT_TRUE(the<HangupManager>().getHangup());
    wait(.1);
    EXPECT_TRUE(sees("挂机中"));
    // A lock that nobody will lift. Five taps leave it in place.
    the<LockManager>().lock("forgotten");
    for (int i = 0; i < 5; ++i) tapButton("HangUp");
    EXPECT_FALSE(the<HangupManager>().getHangup());
    EXPECT_TRUE(the<LockManager>().islock());
    tapButton("HangUp");
    EXPECT_FALSE(the<LockManager>().islock()) << "the sixth tap frees him";
    // The tap that frees him does nothing more; auto-fight stays off.
    EXPECT_FALSE(the<HangupManager>().getHangup());
    the<EventManager>().dispatchEvent(EventName::BTN_AUTO_ATTACK);
    EXPECT_TRUE(the<HangupManager>().getHangup()) << "without a word it means on";
    tell(EventName::BTN_AUTO_ATTACK, AutoAttackEvent{false});
    EXPECT_FALSE(the<HangupManager>().getHangup());
    tell(EventName::BTN_AUTO_ATTACK, AutoAttackEvent{});
    tell(EventName::SKILL_PAGE_CHANGE_HANGUP_VISIBLE, false);
    EXPECT_FALSE(the<HangupManager>().getHangup());
    EXPECT_FALSE(findNamed("HangUp"));
}

TEST_F(SkillPad, RageFillsAndIsCastByItself) {
    start();
    player().setProp(RoleProp::skillPower, 50);
    wait(.1);
    // Half the rage gives 177.5, midway between 100 and 255.
    EXPECT_FLOAT_EQ(findNamed("AngrySkill")->opacity(), 177.5f);
    player().setProp(RoleProp::skillPower, 100);
    wait(.5);
    shot("skills-rage");
    EXPECT_EQ(sent<CGUseSkillReq>(), 0) << "only in auto-fight";
    // Full rage isn't enough: it takes auto-fight and the event of the setting before the skill is
    // cast by itself. That it was cast shows in the rage, which falls below 100.
    the<HangupManager>().setHangup(true);
    tell(EventName::SETTING_AUTO_ANGRY_SKILL);
    wait(4);
    EXPECT_LT(the<RoleManager>().getProp(RoleProp::skillPower), 100);
}

TEST_F(SkillPad, RageAndDodgesAreTrueAfterALostConnection) {
    open("NetState");
    start();
    player().setProp(RoleProp::sprintCount, 2);
    wait(.1);
    ASSERT_TRUE(findNamed("Count2"));
    cut();
    wait(.05);
    // The saved role is changed while the line is cut, so no message can tell of it. The pad has
    // to take the new values from the login that follows.
    PropMap& kept = server().rolesOf("practice").front().role.baseAttr;
    kept[RoleProp::sprintCount] = 1, kept[RoleProp::skillPower] = 50;
    wait(3);
    EXPECT_FALSE(findNamed("Count2"));
    EXPECT_FLOAT_EQ(findNamed("AngrySkill")->opacity(), 177.5f);
}

TEST_F(SkillPad, DodgeAndTreasure) {
    start();
    // Only with the treasure shown does the dodge stand this high.
    EXPECT_GT(findNamed("Dodge")->y(), 100) << "above the treasure";
    player().setProp(RoleProp::sprintCount, 1);
    wait(.1);
    EXPECT_TRUE(findNamed("Count1"));
    EXPECT_FALSE(findNamed("Count2"));
    Point before = hero().getPosition();
    tapButton("Dodge");
    wait(.5);
    EXPECT_GT(distance(before, hero().getPosition()), 100);
    EXPECT_TRUE(sweep("Dodge"));
    tapButton("LingBaoSkill");
    wait(5);
    EXPECT_TRUE(sweep("LingBaoSkill"));
    EXPECT_EQ(last<CGUseSkillReq>().skillType, the<SkillManager>().getLingBaoSkill()->skillType);
}

// Writes each call into one string, so a single comparison covers their order, their values and
// that none came twice or uncalled for.
struct Panel : SkillPanel {
    std::string told;
    void showPage() override { told += "show "; }
    void hidePage() override { told += "hide "; }
    void onOpenIcon(int funcId) override { told += std::to_string(funcId) + " "; }
    void updateAngerySkillShow(std::int64_t rage) override { told += "rage" + std::to_string(rage) + " "; }
    void updateSprintCount(std::int64_t count) override { told += "dodges" + std::to_string(count) + " "; }
    void updateHangup(bool on) override { told += on ? "on " : "off "; }
};

TEST_F(SkillPad, ProcessorServesAnotherPad) {
    enterGame();
    wait(.5);
    Panel panel;
    Ref<SkillProcessor> processor = new SkillProcessor(&panel);
    processor->load();
    // Of these four ids only 101 and 106 may reach the panel; 100 and 107 lie just outside.
    for (int id : {100, 101, 106, 107}) tell(EventName::OPEN_MAIN_ICON_START, id);
    tell(EventName::PAGE_SHOW_HIDE_EVENT, PageShowEvent{"mainSkillPanel", true});
    // News about a page of another name is passed over, so no "hide" shows up in the string.
    tell(EventName::PAGE_SHOW_HIDE_EVENT, PageShowEvent{"another", false});
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::skillPower, 100}, {RoleProp::sprintCount, 2}}});
    the<HangupManager>().setHangup(true);
    EXPECT_EQ(panel.told, "101 106 show rage100 dodges2 on ");
    EXPECT_EQ(sent<CGUseSkillReq>(), 0) << "not in the open world";
    // The player's own wish is served where auto-fight holds back.
    tell(EventName::SKILL_USE_ANGERY_SKILL);
    EXPECT_EQ(last<CGUseSkillReq>().skillType, the<SkillManager>().getAngerySkill()->skillType);
    the<HangupManager>().setHangup(false);
    // Done while the panel still exists, since the processor was given a bare pointer to it.
    processor->dispose();
}

} // namespace
} // namespace zk
