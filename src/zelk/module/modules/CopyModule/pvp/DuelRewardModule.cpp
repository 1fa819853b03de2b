#include "module/modules/CopyModule/pvp/DuelRewardModule.h"

#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/RewardRow.h"
#include "module/common/Window.h"
#include "module/util/Palette.h"

namespace zk {

static constexpr Size Row{604, 88};

void DuelRewardModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &DuelRewardModule::onClose});
    auto* window = _root->add<Window>(Size{660, 500}, "pvp_reward_show", WindowType::SecondLevel);
    window->onClose({this, &DuelRewardModule::onClose});
    _tiers = tiers();
    auto* list = window->add<ListView>(Size{Row.width, 396}, Row.height);
    list->anchor(.5f, .5f)->pos(0, -20);
    list->rows({this, [this] { return int(_tiers.size()); }}, {this, &DuelRewardModule::fillRow});
}

void DuelRewardModule::fillRow(ListRow& row) {
    const Tier& tier = _tiers[std::size_t(row.index() - 1)];
    row.removeChildren();
    row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{Row.width, Row.height - 4})->anchor(0, 0);
    row.add<Label>(tier.title, 20, Palette::COLOR_NEW_6)->anchor(0, .5f)->pos(18, 42);
    row.add<RewardRow>(RewardRowOptions{.scale = .8f, .mine = true, .mostWidth = 400})
        ->pos(380, 42)
        ->show(tier.rewards);
}

void DuelRewardModule::onClose() { the<UIManager>().addUICloseEffect(_moduleName); }

} // namespace zk
