/*
 * Shows the outcome of a fight or a sweep: the rank, the rewards and, after a win, the best rank
 * so far with its gold. The lines are laid at fixed heights from the load data, and amounts and
 * rank changes go through two small text helpers. Closing does more than hide the window: it
 * leaves the arena copy if the player is still in it, and arranges for the arena's screen to open
 * if it is not there already.
 */
#include "base/Format.h"
#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Arena.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

// Below ten thousand the number stays whole; above that it is shortened to two decimals. 9999
// stays "9999", 25000 becomes "2.50万" and 150000000 becomes "1.50亿". The unit is chosen before
// rounding, so 99999999 reads "10000.00万".
std::string amountText(std::int64_t amount) {
    if (amount < 10000) return std::to_string(amount);
    if (amount < 100000000) return format("%.2f万", double(amount) / 1e4);
    return format("%.2f亿", double(amount) / 1e8);
}

// Only a positive change is told as a rise; zero and negative ones both get the wording of no
// change.
std::string rankLine(std::string_view key, int rank, int change) {
    return L(key) + Palette::COLOR_NEW_10_STR + std::to_string(rank) + Palette::COLOR_NEW_12_STR +
           (change > 0 ? L("arenaresult_shangshengjiwei", change) : L("arenaresult_wubianhua"));
}

} // namespace

// How a fight in the arena, or a sweep, has ended. From here he comes back to the arena's screen.
class ArenaResultModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& data = loadData.as<ArenaResultData>();
        bool isWon = data.result == 1;
        the<UIManager>().addUIShowEffect(_root.get(), {this, &ArenaResultModule::onClose});
        _root->add<Sprite9>("image/fubentongguan_di.png", Size{818, 300});
        _root->add<Sprite>(isWon ? "word/jingjichang_tiaozhanchenggong.png" : "word/jingjichang_tiaozhanshibai.png")
            ->pos(0, 186);
        // A lost fight passes 0, so its line reads as unchanged whatever changeRank holds.
        addLine(rankLine("arenaresult_nindepaiming", data.rank, isWon ? data.changeRank : 0), 108);
        addLine(L("arenaresult_huodejiangli"), 64);
        addRewards(data.rewardAttrs);
        // historyRank is optional and may be dereferenced only after this test. The gold line
        // hangs below it and is left out when there is none.
        if (isWon && data.historyRank) {
            addLine(rankLine("arenaresult_lishipaiming", *data.historyRank, data.historyChangeRank), -28);
            if (data.gold > 0)
                addLine(L("arenaresult_zuigaojiangli") + Palette::COLOR_Q_9_STR + std::to_string(data.gold) +
                            L("arenaresult_yuanbao"),
                        -66);
        }
        _root->add<Button>(UIUtil::YELLOW_FLOWER, L("arenaresult_queding"))
            ->size(170, 58)
            ->pos(0, -190)
            ->onTap({this, [this](Button*) { onClose(); }});
        if (isWon) the<AudioManager>().playAudio(2006);
    }

private:
    void addLine(const std::string& text, float y) { _root->add<RichText>(text, 20, Palette::COLOR_NEW_12)->pos(0, y); }
    void addRewards(const PropMap& rewards) {
        std::vector<GameUtil::PropIcon> icons;
        for (const auto& [key, amount] : rewards)
            icons.push_back({GameUtil::getPropIcon(key), GameUtil::getPropName(key), amountText(amount), 20,
                             Palette::COLOR_NEW_10});
        // Without rewards no node is made, and the space under the heading stays empty.
        if (!icons.empty()) GameUtil::createPropIconNode(_root.get(), icons)->anchor(.5f, .5f)->pos(0, 22);
    }

    // After a sweep the arena's screen still lies below.
    void onClose() {
        // The copy type is asked first because a sweep can end with the player outside the arena
        // copy, where there is nothing to leave.
        if (the<RoleManager>().getCopyType() == CopyDef::Arena) the<CopyManager>().leave();
        auto& role = the<RoleManager>();
        // The delayed call is tied to the role manager and captures nothing of this module, which
        // closes right away. It asks for the human data only when it fires, as the player may be
        // gone from the game by then.
        auto openArena = [&role] {
            if (role.getHumanData()) the<ModuleManager>().open("Arena");
        };
        if (!the<ModuleManager>().isOpen("Arena"))
            the<SchedulerCaller>().addCaller("ArenaResultModule.openArena", {&role, openArena}, 1, 2.5);
        UIModule::onClose();
    }
};
ZK_MODULE(ArenaResultModule)

} // namespace zk
