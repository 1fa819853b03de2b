#include "engine/RichText.h"
#include "module/modules/ActivityNew/panel/PrizeListPage.h"
#include "module/util/Palette.h"
#include "state/activity/OpenActivityManager.h"

namespace zk {

// Prizes for new guilds. Of each there are only so many on the server, and the guild's leader takes it.
class ActivityCreateGuildAwardPanel : public PrizeListPage {
public:
    explicit ActivityCreateGuildAwardPanel(Node* container) : PrizeListPage(container, "活动时间:", 100, 30) {
        using namespace Palette;
        _rules =
            _root->add<RichText>("", 18, COLOR_NEW_5)->wrap(580)->anchor(0, 1)->pos(_left + 8, Wide.height / 2 - 38);
        _root->add<RichText>("温馨提示：#da1a27仅盟主可以领取奖励，每个仙盟只可领取一次奖励！", 18, COLOR_NEW_6)
            ->anchor(0, .5f)
            ->pos(_left + 8, 12 - Wide.height / 2);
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
        int left = known && known->prizeCount.contains(key) ? known->prizeCount.at(key) : 0;
        entry.left = std::to_string(left) + "/" + std::to_string(reward(key).count);
        if (known && known->prizeState.contains(key)) entry.state = known->prizeState.at(key);
        return entry;
    }

private:
    RichText* _rules;
};
ZK_PAGE(ActivityCreateGuildAwardPanel)

} // namespace zk
