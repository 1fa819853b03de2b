/*
 * Lists the reward tiers from GrabBossShowConfig, one row for a tier. doLoad builds the window and
 * adds the first tier at once, while the others wait in a queue of delayed calls under RowTimer.
 * Both ways end in addTier, which builds a row, appends it to _list and slides it in. doUnLoad has
 * to empty the queue, as the waiting calls use the module and its list.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/RewardRow.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "tables/GrabBoss.h"

namespace zk {
namespace {

constexpr std::string_view RowTimer = "GrabBossRewardShowModule.loadNext";
constexpr Size Frame{700, 410}, List{670, 320}, Row{670, 100};

// What the places in the guilds' fight for bosses bring.
class GrabBossRewardShowModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window = _root->add<Window>(Frame, "", WindowType::SpecialLevel);
        window->onClose({this, &GrabBossRewardShowModule::onClose});
        window->add<Sprite9>("image/zhanchang_biaotou.png", Size{300, 40})->pos(0, Frame.height / 2 - 34);
        window->add<Label>(L("grabbossreward_jiliang"), 22, Palette::COLOR_Q_9)->pos(0, Frame.height / 2 - 34);
        _list = window->add<ListView>(List, Row.height);
        _list->anchor(.5f, .5f)->pos(0, -26);
        bool isFirst = true;
        // The exchange yields true just once, so with five tiers one is added now and four are
        // queued. The queued calls hold a reference into the table, not a copy, so the table has
        // to stay loaded until they have run.
        for (const auto& [key, tier] : require<GrabBossShowConfig>())
            if (std::exchange(isFirst, false)) addTier(tier);
            else
                the<UIManager>().pushDelayCallFunc(
                    this, RowTimer, [this, &tier] { addTier(tier); }, .05);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &GrabBossRewardShowModule::onClose});
    }
    void doUnLoad(const Data& loadData) override {
        // Done before the base class unloads; a call still waiting would append to a list that is
        // no longer in use.
        the<UIManager>().clearDelayCallFunc(this, RowTimer);
        UIModule::doUnLoad(loadData);
    }

private:
    void addTier(const GrabBossShowConfig& tier) {
        // The Ref holds the row while it is being built, before the list has it.
        Ref<ListRow> row = new ListRow;
        auto* line = row->size(Row)->add<Node>();
        // Four less than the row's height leaves a gap between rows. The box is 96 high, so its
        // middle is at 48, which is why the contents stand at Row.height / 2 - 2.
        line->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{Row.width, Row.height - 4})->anchor(0, 0);
        line->add<Label>(tier.rewardTitle, 20, Palette::COLOR_NEW_6)->anchor(0, .5f)->pos(18, Row.height / 2 - 2);
        // Starting at 168 and at most 490 wide, the rewards end by 658, within the row's 670.
        line->add<RewardRow>(RewardRowOptions{.step = 88, .mine = true, .mostWidth = 490})
            ->show(tier.reward)
            ->anchor(0, .5f)
            ->pos(168, Row.height / 2 - 2);
        _list->append(row.get());
        // Moves the inner line and not the row itself, whose position belongs to the list.
        the<UIManager>().showObjListAction(
            {line}, {.runTime = .3f, .vdirection = ObjListAction::Up, .moveValue = 100, .easing = "sineOut"});
    }

    ListView* _list = nullptr;
};

} // namespace

ZK_MODULE(GrabBossRewardShowModule)

} // namespace zk
