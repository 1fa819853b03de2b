/*
 * Shows the prizes of a ranking as a scrolling list in a window. Loading copies the reward data
 * into a member and then hands the list two callbacks, one that tells the number of rows and one
 * that fills a row from that copy. The rank bands come first in the order of the data, and one
 * more row at the end holds the prize for taking part.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/FlowerRank.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{421, 568}, Row{340, 119};
constexpr float CellStep = 80, CellScale = .9f;

std::string bandOf(const ActivityReward& reward) {
    // A band of 1 to 1 reads "1", one of 4 to 10 reads "4-10".
    auto [first, last] = reward.rankRange;
    return std::to_string(first) + (first == last ? "" : "-" + std::to_string(last));
}

} // namespace

// What each place of a ranking by flowers wins, and everybody who takes part.
class FlowerRewardModule : public UIModule {
protected:
    void build() override {
        auto* window = _root->add<Window>(Frame, "", WindowType::SpecialLevel,
                                          WindowOptions{.showContentBg = true, .offy = 58, .offHeight = 10});
        window->onClose({this, &FlowerRewardModule::onClose});
        window->add<Label>(L("flower_rank_jiangliliebiao"), 24, COLOR_NEW_6)->pos(0, Frame.height / 2 - 34);
        _list = window->add<ListView>(Size{Row.width, 488}, Row.height)->gap(4)->pos(0, -24);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto* data = loadData.find<FlowerRewardData>();
        _data = data ? *data : FlowerRewardData();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &FlowerRewardModule::onClose});
        // Three bands make four rows, the last for taking part; without data there are no rows at
        // all, not even that one.
        int rows = data ? int(_data.rewardDataList.size()) + 1 : 0;
        _list->rows({this, [rows] { return rows; }}, {this, &FlowerRewardModule::fill});
    }

private:
    void fill(ListRow& row) {
        // Rows count from 1, so row 1 is place 0.
        std::size_t place = std::size_t(row.index()) - 1;
        bool isForAll = place >= _data.rewardDataList.size();
        std::string title = isForAll ? "参与奖励" : format("总排行第%s名", bandOf(_data.rewardDataList[place]));
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Row)->anchor(0, 0);
        row.add<Label>(title, 18, COLOR_NEW_6)->anchor(0, .5f)->pos(14, Row.height - 18);
        // exchange returns the old x and then moves it on, so the cells stand at 14, 94, 174 and
        // so on.
        float x = 14;
        for (const Prize& prize : isForAll ? _data.participatePrize : _data.rewardDataList[place].prize)
            row.add<ItemCell>(prize)->scale(CellScale)->pos(std::exchange(x, x + CellStep), 10);
    }

    FlowerRewardData _data;
    ListView* _list = nullptr;
};
ZK_MODULE(FlowerRewardModule)

} // namespace zk
