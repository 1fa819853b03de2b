/*
 * Lists the one-player copies as cards in a horizontal strip. families() is a fixed table, and
 * doLoad turns each of its rows into a CopySingleCell that _cards keeps. A progress notice can
 * then update the cards in place, without building the list again. The screen closes by itself
 * once the player has entered a copy.
 */
#include "engine/ListView.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/TitleInMiddle.h"
#include "module/modules/CopyModule/single/CopySingleCell.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

constexpr Size WindowSize{1180, 600}, Card{260, 420};
constexpr std::string_view AllDay = "全天开放";

std::vector<SingleCopyRow> families() {
    // These rows share one screen for choosing a difficulty, and the second type in openData tells
    // it which family to show.
    auto family = [](int copyId, std::string_view title, std::string_view picture, int secondType) {
        return SingleCopyRow{copyId,
                             std::string(title),
                             std::string(picture),
                             std::string(AllDay),
                             std::string(SingleCopyEnterData::key),
                             SingleCopyEnterData{secondType}};
    };
    // Cards appear in this order. The last two rows go their own way: the tower has its own
    // screen, and the other gives a scene number as text, which the card enters directly.
    return {family(2201, "坐骑试炼", "image/fuben_jinjie1.png", CopyDef::sec_mount),
            family(2501, "守护灵宠", "image/fuben_lingchong2.png", CopyDef::sec_pet),
            family(2511, "龙皇宝殿", "image/fuben_longhuang1.png", CopyDef::sec_money),
            family(2211, "灵石矿洞", "image/fuben_jinjie4.png", CopyDef::sec_stone),
            {CopyDef::COPY_ID_TOWER, "七星塔", "image/fuben_jingyan4.png", std::string(AllDay), "TowerEnter"},
            {110031, "灵药秘园", "image/fuben_lingchong3.png", std::string(AllDay), "110031"}};
}

// The copies for one player, a card for each family.
class CopySingleEnterModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&CopySingleEnterModule::onCopyData, isRegister);
        addEvent(EventName::WORLD_ENTER_END, &CopySingleEnterModule::onEntered, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window =
            _root
                ->add<Window>(WindowSize, "word/fubendating_zi_normal_1.png|image/fubendating_icon_sword.png",
                              WindowType::FirstLevel, TitleInMiddle)
                ->onClose({this, &CopySingleEnterModule::onClose});
        Rect room = window->area();
        auto* list = window->add<ListView>(Size{room.width, Card.height}, Card.width, ListView::Horizontal);
        list->anchor(.5f, .5f)->pos(room.middle());
        // Cards from an earlier load would otherwise be held and updated along with the new ones.
        _cards.clear();
        for (SingleCopyRow& family : families()) {
            // The slot is 260 wide and the card 250. The card is anchored at its middle and put at
            // 130, which leaves 5 free on each side.
            Ref<Node> place = new Node;
            _cards.push_back(place->add<CopySingleCell>()->pos(Card.width / 2, Card.height / 2)->setCopyInfo(family));
            list->append(place.get(), Card);
        }
        the<UIManager>().addUIShowEffect(_root.get(), {this, &CopySingleEnterModule::onClose});
    }

private:
    void onCopyData(const GCUpdateCopyDataNotify&) {
        // The notice is not read; every card fetches its own progress again.
        for (auto& card : _cards) card->updateState();
    }
    void onEntered() {
        // The event also comes for worlds that are no copy; the id is then 0 and the screen stays
        // open.
        if (the<RoleManager>().getCopyId()) closeSelf(); // he is in one of them
    }

    std::vector<Ref<CopySingleCell>> _cards;
};

} // namespace
ZK_MODULE(CopySingleEnterModule)
} // namespace zk
