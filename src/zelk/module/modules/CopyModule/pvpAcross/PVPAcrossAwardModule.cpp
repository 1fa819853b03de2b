/*
 * Shows the end of the day's duels of two against four in a window: up to three of the best, then
 * the prizes for the player's own place. Names and prizes come from the load data, and duelAward
 * puts the title's item first if one was won. Window, effect and button share one way to close,
 * which leaves the duel's copy when the player is still in it.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Arena.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/RewardRow.h"
#include "module/common/window/Window.h"
#include "module/modules/CopyModule/pvp/DuelAward.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

// The duels of two against four are over for today: who was best, and what the player's own place brings.
class PVPAcrossAwardModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        constexpr std::size_t Places = 3;
        UIModule::doLoad(loadData);
        const auto& data = loadData.as<PVPAcrossAwardData>();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &PVPAcrossAwardModule::onClose});
        auto* window =
            _root->add<Window>(Size{660, 480}, "word/shaluzhanchang_zi_huodongjieshu.png", WindowType::SecondLevel);
        window->onClose({this, &PVPAcrossAwardModule::onClose});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{612, 304})->pos(0, 22);
        // With fewer than three in the ranking the loop ends early and the lines below stay empty.
        // The lines stand at 146, 108 and 70, above the prizes' heading at 22.
        for (std::size_t i = 0; i < std::min(data.rank.size(), Places); ++i)
            window
                ->add<RichText>(L("pvp_award_dijiming", i + 1) + Palette::COLOR_Q_3_STR + data.rank[i].name, 24,
                                Palette::COLOR_NEW_6)
                ->pos(0, 146 - 38 * float(i));
        window->add<Label>(L("pvp_award_paimingjiangli"), 24, Palette::COLOR_NEW_6)->pos(0, 22);
        // The strip and the prizes share the middle -62, so they have to be moved together. The
        // prizes' greatest width, 570, keeps them inside the strip's 592.
        window->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{592, 108})->pos(0, -62);
        window->add<RewardRow>(RewardRowOptions{.mostWidth = 570})->pos(0, -62)->show(duelAward(data));
        window->add<Button>(UIUtil::YELLOW_FLOWER)
            ->face("word/fubentongguan_zi_queding.png")
            ->size(170, 58)
            ->pos(0, -180)
            ->onTap({this, [this](Button*) { onClose(); }});
    }

private:
    void onClose() {
        // The type is asked for on closing, not on loading, because the player may have changed
        // copies while the window was open. In a copy of another kind the window just closes.
        int type = the<RoleManager>().getCopyType();
        if (type == CopyDef::PVPAcrossReady || type == CopyDef::PVPAcross) the<CopyManager>().leave();
        UIModule::onClose();
    }
};

} // namespace
ZK_MODULE(PVPAcrossAwardModule)
} // namespace zk
