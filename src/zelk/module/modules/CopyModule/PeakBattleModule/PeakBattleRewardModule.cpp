/*
 * Shows a window with four groups of prizes for the peak battle: for a win, for a loss and for two
 * kinds of boss drops. The module reads the battle config and pushes it into the panel, which
 * holds no state of the battle. Taps travel the other way: the panel raises a callback by name,
 * and the module decides what it does. The names "Close" and "SegReward" therefore have to be the
 * same on both sides.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/BaseUI.h"
#include "module/common/item/MoneyBar.h"
#include "module/common/item/RewardRow.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/battle/PeakBattleManager.h"
#include "tables/Battle.h"

namespace zk {
namespace {

using namespace Palette;

// The groups stand 412 apart across and 162 apart in height, so backings of this size leave gaps
// of 12 and 6 between them. A larger size needs new places in doLoad.
constexpr Size Group{400, 156};

class PeakBattleRewardPanel : public NodeOf<PeakBattleRewardPanel, BaseUI> {
public:
    void create() override {
        auto* window = add<Window>(Size{880, 530}, L("peakbattle_jiangliyulan"), WindowType::SecondLevel);
        window->onClose({this, [this] { callHd("Close")(); }});
        addScore("peakbattle_huoshenggerenjifen", "+3", -400);
        addScore("peakbattle_shiligerenjifen", "+1", -160);
        add<Button>(UIUtil::BLUE, L("peakbattle_saijiduanweijiangli"), 20)
            ->size(190, 52)
            ->name("SegReward")
            ->pos(300, -206)
            ->onTap({this, [this](Button*) { callHd("SegReward")(); }});
    }
    // The name is the key of a group. The first call builds the backing, the texts and the row; a
    // later call with the same name finds the row and replaces just its rewards, so another place,
    // heading or note would have no effect then.
    void setRewardItems(std::string_view name, const std::vector<Prize>& rewards, Point at, std::string_view heading,
                        std::string_view note) {
        if (!getNd(name)) {
            auto* group = add<Sprite9>("#common2plist/tongyong_toudi1.png", Group)->pos(at);
            group->add<Label>(heading, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(16, Group.height - 24);
            group->add<Label>(note, 16, COLOR_Q_2)->anchor(1, .5f)->pos(Group.width - 16, Group.height - 24);
            // 400 - 32 leaves the row 368, which keeps the margin of 16 that the heading and the
            // note have on either side.
            addNd(name, group->add<RewardRow>(RewardRowOptions{.step = 80, .mostWidth = Group.width - 32}));
            getNd(name)->pos(Group.width / 2, 62);
        }
        getNd<RewardRow>(name)->show(rewards);
    }

private:
    // The score is placed after the measured width of its caption, so a translation of another
    // length still fits: a caption at -400 that is 150 wide puts the score at -244.
    void addScore(std::string_view key, std::string_view score, float x) {
        auto* caption = add<Label>(L(key), 20, COLOR_NEW_6);
        caption->anchor(0, .5f)->pos(x, -206);
        add<Label>(score, 22, COLOR_Q_3)->anchor(0, .5f)->pos(x + caption->width() + 6, -206);
    }
};

// What a match of the peak battle and its bosses bring.
class PeakBattleRewardModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &PeakBattleRewardModule::onClose});
        auto* panel = new PeakBattleRewardPanel;
        panel->init(_root.get());
        updateMoney(_root.get());
        panel->setCallback("Close", {this, [this](const Data&) { onClose(); }});
        panel->setCallback("SegReward", {this, [this](const Data&) {
                                             // This window gives way to the one with the segments
                                             // instead of staying open beneath it.
                                             closeSelf();
                                             the<ModuleManager>().open("PeakBattleSegReward");
                                         }});
        const PeakBattleConfig& cfg = the<PeakBattleManager>().getBattleCfg();
        // The left column tells of the match, won above and lost below; the right one tells of the
        // boss drops.
        panel->setRewardItems("Reward1", cfg.winRewardShow, {-206, 116}, L("peakbattle_danchanghuoshengjiangli"),
                              L("peakbattle_cuihuiqizhi"));
        panel->setRewardItems("Reward2", cfg.bossGoodReward, {206, 116}, L("peakbattle_bossdiaoluo"),
                              L("peakbattle_teshubossdiaoluo", cfg.bossName));
        panel->setRewardItems("Reward3", cfg.loseRewardShow, {-206, -46}, L("peakbattle_danchangshibaijiangli"), "");
        panel->setRewardItems("Reward4", cfg.bossNormalReward, {206, -46}, L("peakbattle_putongdiaoluo"),
                              L("peakbattle_shiquhuode"));
    }
};

} // namespace
ZK_MODULE(PeakBattleRewardModule)
} // namespace zk
