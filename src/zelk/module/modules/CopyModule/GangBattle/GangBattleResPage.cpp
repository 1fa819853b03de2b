/*
 * Draws a small window with two amounts, two buttons and a row of rewards for the next score.
 * Everything comes ready in the load data and is laid out once; the page asks for nothing and has
 * no way to update itself. Taps on the buttons, the shield and the window's close go back through
 * the callbacks in that data.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "loaddata/Battle.h"
#include "module/common/NodeUtil.h"
#include "module/common/fight/FightParts.h"
#include "module/common/item/ItemCell.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {
namespace {

// Positions inside the window count from its middle, so Left, -190, is 30 inside the left edge at
// -220.
constexpr Size Frame{440, 290};
constexpr float Left = -190, CellStep = 88;

// What the player has gathered in the territory war, and what to do with it. It hangs down from its place.
class GangBattleResPage : public BasePage {
public:
    using BasePage::BasePage;

protected:
    void doLoad(const Data& loadData) override {
        const auto& data = loadData.as<GangBattleResData>();
        Size screen = the<Scene>().size();
        // The shield hangs on the page's root, which need not be in the middle of the screen. At
        // three times the screen's size it still covers the screen when the root is well off
        // centre.
        NodeUtil::newShield(_root.get(), data.closeFunc, 0)->size(screen.width * 3, screen.height * 3);
        _window = _root->add<Window>(Frame, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
        // Moved down by half its height, 145, so that its top edge lies at the page's own place.
        _window->onClose(data.closeFunc)->pos(0, -Frame.height / 2)->onTouch([](const TouchEvent&) { return true; });
        addLine("copy_new_wodeziyuan", data.res, 100);
        addLine("copy_new_wodejifen", data.score, 52);
        addButton("fashion_huoQu", 50, data.getResFunc);
        addButton("copy_new_duihuan", 142, data.exchangeFunc);
        _window->add<Label>(L("copy_new_dadaojifenjiangli", data.nextScore), 18, Palette::COLOR_NEW_6)
            ->anchor(0, .5f)
            ->pos(Left, 10);
        // exchange hands out the current x and stores the next: cells stand at -190, -102, -14 and
        // so on. The row doesn't wrap.
        float x = Left;
        for (const Reward& reward : data.rewardItems)
            _window->add<ItemCell>(reward)->setShowQualityEffect(true)->pos(std::exchange(x, x + CellStep), -100);
    }

private:
    // The value begins where the caption ends, as measured from the label, so captions of
    // different lengths in other languages don't overlap it.
    void addLine(std::string_view key, std::int64_t value, float y) {
        auto* label = _window->add<Label>(L(key), 20, Palette::COLOR_NEW_6)->anchor(0, .5f)->pos(Left, y);
        _window->add<Label>(GameUtil::getNumShow(double(value)), 20, Palette::COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(Left + label->width(), y);
    }
    // The callback is captured by value, so the button doesn't depend on the load data living on
    // after doLoad.
    void addButton(std::string_view key, float x, const Callback<void()>& call) {
        _window->add<Button>(UIUtil::YELLOW, L(key), 18)->size(84, 40)->pos(x, 100)->onTap({this, [call] { call(); }});
    }

    Window* _window = nullptr;
};

} // namespace
ZK_PAGE(GangBattleResPage)
} // namespace zk
