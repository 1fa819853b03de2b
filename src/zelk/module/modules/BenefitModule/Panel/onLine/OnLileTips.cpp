/*
 * A small window that lists what a draw may bring, one line for each possible item. The type in
 * the load data chooses the source: the online rewards or the treasures of a rare stone, each
 * looked up by the given index. Both ways share addList and addLine and differ in title, colours
 * and size.
 */
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Benefit.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/util/Palette.h"
#include "state/activity/NewnessStoneManager.h"
#include "state/activity/OnLineManager.h"
#include "state/item/BagManager.h"

namespace zk {

// What a draw may bring: that of some minutes online, or a rare stone.
class OnLileTips : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& asked = loadData.as<OnLileTipsData>();
        bool isStone = asked.type == "rareStoneTips";
        the<UIManager>().addUIShowEffect(_root.get(), {this, [this](const TouchEvent&) { closeSelf(); }});
        auto* panel =
            _root->add<Sprite9>(isStone ? "#common2plist/tips_di.png" : "#common2plist/tongyong_toudi1.png", Board);
        // The empty handler gives the panel touches of its own, apart from the one around it that
        // closes the window.
        panel->onTouch({this, [](const TouchEvent&) {}});
        _root->add<Button>(UIUtil::CLOSE)
            ->scale(.8f)
            ->pos(Board.width / 2 - 4, Board.height / 2 - 4)
            ->onTap({this, &OnLileTips::closeSelf});
        // For online rewards the index is the number of the slot in OnlinePanel, counted from 1.
        if (asked.type == "onLineTips") showDraw(the<OnLineManager>().getNewCfg(asked.index));
        if (isStone) showStone(the<NewnessStoneManager>().getTreasure(asked.index));
    }

private:
    static constexpr Size Board{235, 275};

    void showDraw(const OnlineAwardConfig* draw) {
        // Without a matching reward the window keeps only its panel and close button.
        if (!draw) return;
        _root->add<Label>(std::to_string(draw->key) + "分钟在线奖励", 22.f, Palette::COLOR_NEW_6)->pos(-8, 112);
        _root->add<Label>("随机获得以下一种:", 20.f, Palette::COLOR_NEW_5)->pos(0, 82);
        ListView* list = addList(205, -34);
        for (const Reward& award : draw->award) addLine(list, award.itemId, award.count, "#9a4c13", "#4e6070");
        // Called once after the last line has been appended, not for each line.
        list->reload();
    }
    void showStone(const std::vector<RareStoneConfig::Treasure>& treasures) {
        // No treasures means neither a title nor a list.
        if (treasures.empty()) return;
        _root->add<Label>("随机获得以下一种:", 22.f, Palette::COLOR_NEW_12)->pos(-8, 112);
        ListView* list = addList(220, -20);
        for (const auto& treasure : treasures)
            addLine(list, treasure.item.itemId, treasure.item.count, "#83f3ff", "#ba03fe");
        list->reload();
    }
    ListView* addList(float height, float y) {
        // The step of 30 equals the height that addLine gives each line, so the two must change
        // together.
        return _root->add<ListView>(Size{220, height}, 30)->anchor(.5f, .5f)->pos(0, y);
    }
    // The two strings are colour codes, not texts: each is put in front of the part it colours,
    // first the name of the item, then the count.
    static void addLine(ListView* list, ItemId itemId, std::int64_t count, std::string name, std::string number) {
        const ItemConfig* item = the<BagManager>().getCfg(itemId);
        // An item without a config is skipped and leaves no gap.
        if (!item) return;
        auto* line = new Node;
        line->add<RichText>(name + item->name + number + "X" + std::to_string(count), 20)->anchor(0, .5f)->pos(8, 15);
        list->append(line, {220, 30});
    }
};
ZK_MODULE(OnLileTips)

} // namespace zk
