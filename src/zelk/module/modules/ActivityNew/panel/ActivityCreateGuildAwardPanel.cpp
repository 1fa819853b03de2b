/*
 * Draws guild prizes as a table with a goal, a remaining count, the items and a claim button. The
 * constructor lays out the fixed parts around the list; draw sets the rules and leaves the rest to
 * PrizeListPage, which gets the data of a key from entryOf and hands it to fillEntry. Counts and
 * states are taken from the stored GCCreateGangDataRsp, not worked out here.
 */
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/activity/ActivityHead.h"
#include "module/common/activity/PrizeButton.h"
#include "module/common/item/RewardRow.h"
#include "module/modules/ActivityNew/panel/PrizeListPage.h"
#include "module/util/Palette.h"
#include "state/activity/OpenActivityManager.h"

#include <algorithm>

namespace zk {

// Prizes for new guilds. Of each there are only so many on the server, and the guild's leader takes it.
class ActivityCreateGuildAwardPanel : public PrizeListPage {
public:
    // The 134 above the list hold the time, the rules and the column heads, the 30 below it the
    // hint. The heads are centred 115 under the top edge and are 32 high, so they end at 131, just
    // above the first row.
    explicit ActivityCreateGuildAwardPanel(Node* container) : PrizeListPage(container, "活动时间:", 134, 30) {
        using namespace Palette;
        _rules =
            _root->add<RichText>("", 18, COLOR_NEW_5)->wrap(580)->anchor(0, 1)->pos(_left + 8, Wide.height / 2 - 38);
        _root->add<RichText>("温馨提示：#da1a27仅盟主可以领取奖励，每个仙盟只可领取一次奖励！", 18, COLOR_NEW_6)
            ->anchor(0, .5f)
            ->pos(_left + 42, 12 - Wide.height / 2);
        auto* help = _root->add<Button>(UIUtil::HELP)->scale(.7f)->pos(_left + 20, 12 - Wide.height / 2);
        help->onTap({this, [this] { ActivityHead::showRules(cfg().act_rule); }});
        constexpr float Y = Wide.height / 2 - 115;
        _root->add<Sprite9>("#common2plist/tongyong_jinbiwenzidi.png", Size{Row.width, 32})
            ->pos(_left + Row.width / 2, Y);
        // Heads are placed from _left and the cells of fillEntry from the row's own edge, both
        // with the same four middles, so head and cells stay in line when a constant changes.
        for (auto [text, x] : {std::pair("目标", Goal), {"剩余份数", Left}, {"奖励物品", Prizes}, {"领取", Take}})
            _root->add<Label>(text, 18, COLOR_NEW_12)->pos(_left + x, Y);
    }

protected:
    void registerAll(bool isRegister) override {
        PrizeListPage::registerAll(isRegister);
        drawOn<GCCreateGangDataRsp>(isRegister);
    }
    void draw() override {
        _rules->set("#994e17活动说明:#4e6070" + cfg().act_rule);
        PrizeListPage::draw();
    }
    Entry entryOf(int key) const override {
        const auto* known = the<OpenActivityManager>().data<GCCreateGangDataRsp>(activityId());
        const auto& goals = cfg().rewardDes;
        Entry entry{std::size_t(key) <= goals.size() ? goals[std::size_t(key) - 1] : ""};
        // Without an answer, or when it lacks this key, nothing counts as left: a prize with a
        // count of 10 then reads 0/10.
        int left = known && known->prizeCount.contains(key) ? known->prizeCount.at(key) : 0;
        entry.left = std::to_string(left) + "/" + std::to_string(reward(key).count);
        if (known && known->prizeState.contains(key)) entry.state = known->prizeState.at(key);
        return entry;
    }

    void fillEntry(ListRow& row, int key, const Entry& entry, const std::vector<Prize>& prizes) override {
        constexpr Size Plate{176, 44};
        constexpr float Middle = Row.height / 2;
        // A row can be filled more than once, so the cells of the last fill have to go first.
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Row)->anchor(0, 0);
        row.add<Sprite9>("#common2plist/tongyong_jinbiwenzidi.png", Plate)->pos(Goal, Middle);
        auto* goal = row.add<RichText>(entry.title, 18)->anchor(.5f, .5f)->pos(Goal, Middle);
        // A goal wider than 164 shrinks to fit its plate, so 328 gives a scale of 0.5. The lower
        // bound of 1 keeps an empty text from dividing by zero.
        goal->scale(std::min(1.f, (Plate.width - 12) / std::max(1.f, goal->width())));
        row.add<Label>(entry.left, 20, Color::rgb(0xb35b2c))->pos(Left, Middle);
        auto* cells = row.add<RewardRow>(RewardRowOptions{.step = 88, .scale = .9f})->show(prizes);
        cells->got(entry.state == AMState::kGot)->pos(Prizes, Middle);
        auto* button = row.add<PrizeButton>(PrizeLook{.size = {130, 50}})->state(entry.state);
        button->onTake({this, [this, key] { claim(key); }})->pos(Take, Middle);
    }

private:
    static constexpr float Goal = 100, Left = 244, Prizes = 420, Take = 620; // middles of the columns

    RichText* _rules;
};
ZK_PAGE(ActivityCreateGuildAwardPanel)

} // namespace zk
