/*
 * Opens a window that lists the runes in groups, one for each floor that RubblesManager gives.
 * build makes the window and an empty list once; each doLoad then empties the list and has
 * addGroup append the groups in the order in which the manager returns them.
 */
#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/RunesCells.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "state/growth/RubblesManager.h"

namespace zk {

using namespace Palette;

// All runes that there are, by the floor of the tower that unlocks them.
class RubblesAllModule : public UIModule {
protected:
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void addGroup(int floor, const std::vector<ItemId>& runes);
    ListView* _list;
};

ZK_MODULE(RubblesAllModule)

namespace {

constexpr Size WindowSize{580, 580}, View{532, 420}, Space{36, 33};
constexpr int OpenSound = 2001, Columns = 4;
constexpr float Heading = 44, NameBelow = 26;

} // namespace

void RubblesAllModule::build() {
    auto* window = NodeUtil::newBgLevel3(
        _root.get(),
        {.size = WindowSize, .title = "rubble_from_fushizonglan", .closeFunc = {this, &RubblesAllModule::onClose}});
    _list = window->add<ListView>(View)->gap(4);
    _list->anchor(.5f, .5f)->pos(0, 4);
    window->add<RichText>(L("rubble_from_fushihuoqu"), 18.f, COLOR_Q_2)->anchor(.5f, .5f)->pos(0, -236);
}

void RubblesAllModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<AudioManager>().playAudio(OpenSound);
    // The module can be loaded again with its old rows still in place, so they go before new ones
    // are added.
    _list->removeAllRows()->toStart();
    for (const auto& [floor, runes] : the<RubblesManager>().getAllRubblesData()) addGroup(floor, runes);
}

void RubblesAllModule::addGroup(int floor, const std::vector<ItemId>& runes) {
    std::map<int, Ref<ItemData>> items;
    // The grid takes its items by place, counting from 1: three runes get the keys 1, 2 and 3.
    for (ItemId rune : runes) items[int(items.size()) + 1] = new ItemData(rune);
    Ref<Node> group = new Node;
    auto* grid = group->add<RunesCells>(RunesOptions{.delayRendTime = .05, .showTips = true});
    grid->setLayoutData(0, Columns, Space, Columns)->setItemDatas(std::move(items))->rendCells();
    // Measured after the runes are laid out, since it depends on the grid. A grid 100 high gives
    // 44 + 100 + 26 + 6 = 176, with the heading centred at 154.
    float height = Heading + grid->height() + NameBelow + 6;
    grid->pos((View.width - grid->width()) / 2, NameBelow);
    auto* plate = group->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{View.width - 8, Heading - 8});
    plate->pos(View.width / 2, height - Heading / 2);
    // Floor 1 and below need no climbing, so their runes are headed as unlocked from the start.
    std::string title = floor <= 1 ? "默认解锁" : "通关符石塔" + std::to_string(floor) + "层解锁";
    group->add<Label>(title, 20, COLOR_NEW_6)->pos(View.width / 2, height - Heading / 2);
    // The row gets its own height, because groups differ in how many lines of runes they hold.
    _list->append(group.get(), {View.width, height});
}

} // namespace zk
