/*
 * Shows how the battle of the camps ended: won or lost, the personal and the camp's score, and the
 * rewards for both. Everything comes from the load data except the player's own camp, which the
 * role manager supplies to pick the right score. Two static helpers lay out the captioned lines
 * and the reward rows. Each way of closing that is wired up here goes through onClose, which
 * leaves the copy before it closes the window.
 */
#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Arena.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/RewardRow.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

// The battle of three camps is over. Who closes it leaves the field.
class BattleResultModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        constexpr Size Frame{458, 549};
        UIModule::doLoad(loadData);
        const auto& data = loadData.as<BattleResultData>();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &BattleResultModule::onClose});
        auto* window = _root->add<Window>(Frame, "won_treasure_huo_dong_jie_shu", WindowType::SecondLevel);
        window->onClose({this, &BattleResultModule::onClose});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{Frame.width - 48, 372})->pos(0, 22);

        // Only the first place among the camps counts as won; it also decides the colour and
        // whether the sound plays.
        bool isWon = data.campRank == 1;
        window
            ->add<Label>(L(isWon ? "copyBattleSuccess" : "copyBattleFail"), 28,
                         isWon ? Palette::COLOR_Q_3 : Palette::COLOR_Q_6)
            ->pos(0, 178);
        if (isWon) the<AudioManager>().playAudio(2006);
        // Looked up with find because the camp may be missing from the scores, in which case 0 is
        // shown.
        auto camp = data.campScore.find(the<RoleManager>().getCamp());
        int campScore = camp == data.campScore.end() ? 0 : camp->second;
        addLine(window, "copyBattlePersonScore", std::to_string(data.score), 138);
        addLine(window, "copyBattleResultCampScore", std::to_string(campScore), 106);
        addRewards(window, "copyBattlePersonReward", data.reward, 72);
        addRewards(window, "copyBattleCampReward", data.campReward, -48);
        window->add<Button>(UIUtil::YELLOW_FLOWER, L("copyBattleSure"))
            ->size(170, 58)
            ->pos(0, -212)
            ->onTap({this, [this](Button*) { onClose(); }});
    }

private:
    static constexpr float Left = -190;

    // The value stands 4 units behind the caption, wherever that ends. An empty value leaves the
    // caption alone, which addRewards uses for its headings.
    static void addLine(Node* window, std::string_view word, const std::string& value, float y) {
        auto* label = window->add<Label>(L(word), 20, Palette::COLOR_NEW_6);
        label->anchor(0, .5f)->pos(Left, y);
        window->add<Label>(value, 20, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(Left + label->width() + 4, y);
    }
    // Without rewards a word takes their place on the caption's line and no row is made. Otherwise
    // the row sits 56 below the caption: the personal one at 72 - 56 = 16, the camp's at -48 - 56
    // = -104, which keeps the two blocks apart.
    static void addRewards(Node* window, std::string_view word, const std::vector<Reward>& rewards, float y) {
        addLine(window, word, rewards.empty() ? L("SearchPop_wu") : "", y);
        if (!rewards.empty())
            window->add<RewardRow>(RewardRowOptions{.step = 83, .mostWidth = 390})->pos(0, y - 56)->show(rewards);
    }
    // Leaving comes first, while the module is still open.
    void onClose() {
        the<CopyManager>().leave();
        UIModule::onClose();
    }
};

} // namespace
ZK_MODULE(BattleResultModule)
} // namespace zk
