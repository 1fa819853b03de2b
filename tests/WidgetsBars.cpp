/*
 * Feeds numbers to a loading bar, two kinds of health bar and the headers built around such bars,
 * then checks what they report or show. The widgets are put on the fixture's stage, and callbacks
 * are registered together with _owner. Where a value moves in steps or drains, a test has to let
 * frames or time pass before it reads the result.
 */
#include "engine/Label.h"
#include "engine/Shapes.h"
#include "module/LayerManager.h"
#include "module/common/fight/HPBars.h"
#include "module/common/fight/HeaderUI.h"
#include "module/common/window/LoadingUI.h"
#include "support/SheetTest.h"

namespace zk {
namespace {

// Bars that a screen places and feeds with numbers.
class Bars : public SheetTest {
protected:
    Bars() : SheetTest(Color::rgb(0x59707c)) {}
};

TEST_F(Bars, LoadingTellsEachValueAndItsEnd) {
    std::vector<float> told;
    Ref<LoadingUI> bar = new LoadingUI;
    bar->startLoading(stage(), {_owner.get(), [&](float percent) { told.push_back(percent); }}, 2,
                      {.bar = "image/Loading_jindutiao.png", .barSize = {400, 14}});
    bar->showProgress(5, true);
    wait(.2);
    // The 2 given to startLoading is the step: on the way to 5 the bar tells 0, 2 and 4, and the
    // last step is cut short at 5.
    EXPECT_EQ(told, (std::vector<float>{0, 2, 4, 5}));
    // Going back from 5 to 3 is told as one value, with no steps down, although the second
    // argument is the same as before.
    bar->showProgress(3, true);
    frame();
    bar->showProgress(100);
    // The bar must still stand at 100 a frame later; End is told after 100, as a value of its own.
    bar->endLoading(3); // frames
    frame();
    EXPECT_EQ(bar->getPercent(), 100);
    wait(.1);
    EXPECT_EQ(told, (std::vector<float>{0, 2, 4, 5, 3, 100, LoadingUI::End}));
    bar->dispose();
}

TEST_F(Bars, LossDrainsAway) {
    auto* bar = stage()->add<UIHPBar>("image/Loading_jindutiao.png", "image/Loading_jindutiao.png", Size{200, 14});
    // 150 is capped, so both percentages start from 100.
    bar->setPercent(150);
    EXPECT_EQ(bar->backPercentage(), 100);
    bar->setPercent(50);
    wait(.15);
    EXPECT_EQ(bar->getPercentage(), 50);
    // The back bar still stands at 100 after .15 seconds, which leaves the loss of 50 visible
    // behind the front bar.
    EXPECT_EQ(bar->backPercentage(), 100);
    // 19 hits, from 49 down to 31, take about .57 seconds. If each one started the back bar's
    // delay again, it would still be near 100 at the end.
    for (float left = 49; left > 30; left -= 1) bar->setPercent(left), wait(.03); // hit again and again
    EXPECT_LT(bar->backPercentage(), 60) << "further hits do not hold it up";
    wait(.5);
    EXPECT_EQ(bar->backPercentage(), bar->getPercentage());
    // A rise has nothing to drain: the back bar is at 80 at once, without a wait.
    bar->setPercent(80);
    EXPECT_EQ(bar->backPercentage(), 80);
}

TEST_F(Bars, BossLayersAreCounted) {
    auto* bar = stage()->add<UIMultiHPBar>();
    bar->setHp(10); // nothing is known of it yet
    EXPECT_EQ(bar->layer(), 0);
    bar->initBar(1000, 4);
    struct Case {
        double hp;
        int layer;
    };
    // Four layers of 1000 are 250 each, and a layer that is begun counts: 751 is in the fourth,
    // while 750 fills exactly three. Going from 1 to 600 shows that the count can rise again.
    for (auto [hp, layer] : {Case{1000, 4}, {751, 4}, {750, 3}, {1, 1}, {600, 3}}) {
        bar->setHp(hp);
        EXPECT_EQ(bar->layer(), layer) << hp;
        EXPECT_TRUE(sees("X" + std::to_string(layer))) << hp;
    }
    bar->setHp(0);
    EXPECT_FALSE(sees("X"));
}

TEST_F(Bars, HeaderIsPutTogetherByItsOwner) {
    std::string tapped;
    Ref<HeaderUI> human = new HeaderUI;
    human->init(stage())->pos(-400, 200);
    human->showHumanBg(true)
        ->showHumanIcon("#main2plist/cm_but_nan_normal.png")
        ->setHeaderName("云中鹤 60级")
        ->showHumanHpBar(true)
        ->setHumanHpBarRate(.6f)
        ->showSoulBar(true)
        ->setSoulBarRate(.8f)
        ->showPowerBg(true)
        ->setPower(123456)
        ->showHumanBuffBtn(true)
        ->showPkBtn(true)
        ->showPkBtn(true)
        ->showBuffList(true);
    auto* buffs = human->getNd<HeaderBuffList>("BuffList");
    buffs->updateBuff({{1001, "icon/buff/1.png"}, {1002, "icon/buff/1.png"}, {1003, "icon/buff/1.png"}});
    buffs->delBuffIcon(1002)->pos(-40, -72);
    Ref<HeaderUI> boss = new HeaderUI;
    boss->init(stage())->pos(50, 200);
    // The second rate replaces the first: 2.4 is two full layers and .4 of a third, hence X3
    // below.
    boss->showBossBg(true)->setHeaderName("赤焰魔君")->setBossHpRate(5.5f)->setBossHpRate(2.4f);
    boss->showShieldBg(true)->setShieldBarRate(.5f)->setShieldLb("护盾 50%");
    Ref<HeaderUI> monster = new HeaderUI;
    monster->init(stage())->pos(-400, -100);
    monster->showMonsterBg(true)->setHeaderName("山贼")->setMonsterBarRate(.5f)->showCancelBtn(true);
    frame();
    shot("headers");

    EXPECT_TRUE(sees("X3"));
    // Only the layer being emptied and the one under it may exist, so nothing may be left over
    // from the rate of 5.5.
    for (int layer = 1; layer <= 7; ++layer)
        EXPECT_EQ(boss->getNd("BossHpBar" + std::to_string(layer)) != nullptr, layer == 2 || layer == 3) << layer;
    // The Ref keeps the button alive after showPkBtn(false), so that its parent can still be asked
    // for.
    Ref<Node> pk = human->getNd("PkBtn");
    tap(pk.get());
    EXPECT_EQ(tapped, "") << "nobody listens yet";
    // The handler is set when the button already exists and has been tapped, and the next tap must
    // reach it.
    human->setHd("ShowPk", {_owner.get(), [&] { tapped += "pk "; }});
    tap(pk.get());
    EXPECT_EQ(tapped, "pk ");
    human->showPkBtn(false);
    EXPECT_FALSE(pk->parent());
    human->showBossBuffBtn(true);
    EXPECT_EQ(human->getNd("HumanBuffBtn")->pos(), (Point{84, -28})) << "one buff button at a time";
}

} // namespace
} // namespace zk
