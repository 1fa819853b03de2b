/*
 * Opens a small card about one activity at the position that the caller gives. The caller also
 * hands over the activity's data, from which show() writes the name, times, description and
 * rewards once; nothing is requested and nothing is updated while the card is open. The card
 * closes by its button or through the shield behind it.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/DailyActivity.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/util/Palette.h"
#include "state/activity/DailyActivityManager.h"

namespace zk {

using namespace Palette;

// An activity: its hours, what it is, and what it brings.
class DailyActivityInfoModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& asked = loadData.as<DailyActivityInfoData>();
        NodeUtil::newShield(_root.get(), {this, &DailyActivityInfoModule::closeSelf}, 0);
        auto* window = _root->add<Sprite9>("#common2plist/tongyong_teshudiban.png", Board, Rect{20, 24, 1, 1});
        window->pos(asked.pos.x, asked.pos.y)->onTouch({this, [](const TouchEvent&) {}});
        // A node in the middle of the board, so that the positions in show() are measured from the
        // centre and not from a corner.
        auto* in = window->add<Node>()->pos(Board.width / 2, Board.height / 2);
        in->add<Button>(UIUtil::CLOSE)
            ->scale(.8f)
            ->pos(Board.width / 2 - 4, Board.height / 2 - 4)
            ->onTap({this, &DailyActivityInfoModule::closeSelf});
        // Two lines divide the card into head, description and rewards.
        for (float y : {78.f, -20.f}) in->add<Sprite>("image/richang_tanchuangxian.png")->pos(0, y);
        // Without data the card still opens, with its frame and close button only.
        if (asked.data) show(in, *asked.data);
    }

private:
    static constexpr Size Board{261, 315};

    // Static because it needs nothing but the node and the activity; the module's own state plays
    // no part in it.
    static void show(Node* in, const ActivityData& activity) {
        in->add<Sprite>("image/richang_fubenkuang.png")->scale(.86f)->pos(-84, 114);
        in->add<Sprite>(activity.cfg.icon)->size(54, 54)->pos(-84, 114);
        in->add<Label>(activity.cfg.name, 20.f, COLOR_NEW_6)->anchor(0, .5f)->pos(-46, 126);
        in->add<Label>(std::to_string(activity.row.curTimes) + "/" + std::to_string(activity.row.maxTimes), 18.f,
                       COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(-46, 100);
        in->add<RichText>(
              L("dailyactivity_huodongmiaoshu", activity.timeText(), activity.cfg.openLevel, activity.cfg.desc), 16,
              COLOR_NEW_5)
            ->wrap(230)
            ->lineSpacing(2)
            ->anchor(0, 1)
            ->pos(-115, 72);
        in->add<Label>(L("dailyactivity_huoyuedujiangli") + std::to_string(activity.row.maxActive), 18.f, COLOR_NEW_6)
            ->anchor(0, .5f)
            ->pos(-115, -38);
        in->add<Label>(L("dailyactivity_huodongjiangli"), 18.f, COLOR_NEW_6)->anchor(0, .5f)->pos(-115, -62);
        // At most three rewards fit. The exchange gives a cell the current x and moves it on, so
        // they stand at -108, -38 and 32.
        float x = -108;
        for (std::size_t i = 0; i < std::min<std::size_t>(3, activity.cfg.reward.size()); ++i)
            in->add<ItemCell>(activity.cfg.reward[i])->scale(.8f)->pos(std::exchange(x, x + 70), -140);
    }
};
ZK_MODULE(DailyActivityInfoModule)

} // namespace zk
