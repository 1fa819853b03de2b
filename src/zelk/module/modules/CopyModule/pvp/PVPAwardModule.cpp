/*
 * Shows the end of a duel activity: up to three names of the best, then the prizes for the
 * player's own place. The load data supplies both, with the title's item put before the other
 * prizes by duelAward. The button and the show effect close it through the same method, which also
 * takes the player out of the duel's copy if he is still in one.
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
#include "module/modules/CopyModule/pvp/DuelAward.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

// The activity is over: who was best, and what the player's own place brings.
class PVPAwardModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        constexpr std::string_view Places[] = {"一", "二", "三"};
        UIModule::doLoad(loadData);
        const auto& data = loadData.as<PVPAwardData>();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &PVPAwardModule::onClose});
        _root->add<Sprite9>("image/fubentongguan_di.png", Size{818, 320});
        _root->add<Sprite>("word/xianjiedoufa_huodongjieshu.png")->pos(0, 196);
        // The ranking may hold fewer names than there are places, and names beyond the third have
        // no numeral, so the shorter length ends the loop.
        for (std::size_t i = 0; i < std::min(data.rank.size(), std::size(Places)); ++i) {
            // The lines stand at 118, 84 and 50. The place's text ends at -10 and the name starts
            // at 0, which keeps the gap between them the same however long either is.
            float y = 118 - 34 * float(i);
            _root->add<RichText>(L("pvp_award_dijiming", Places[i]), 18, Palette::COLOR_NEW_12)
                ->anchor(1, .5f)
                ->pos(-10, y);
            _root->add<Label>(data.rank[i].name, 18, Palette::COLOR_NEW_10)->anchor(0, .5f)->pos(0, y);
        }
        _root->add<Label>(L("pvp_award_paimingjiangli"), 20, Palette::COLOR_Q_9)->pos(0, 4);
        _root->add<RewardRow>(RewardRowOptions{.mostWidth = 760})->pos(0, -62)->show(duelAward(data));
        _root->add<Button>(UIUtil::YELLOW_FLOWER, L("gang_bang_que_ding"))
            ->size(170, 58)
            ->pos(0, -204)
            ->onTap({this, [this](Button*) { onClose(); }});
    }

private:
    // The player may have left the copy by the time he closes this, or be in one of another kind,
    // so leave is called for the two duel types alone.
    void onClose() {
        int type = the<RoleManager>().getCopyType();
        if (type == CopyDef::PVPReady || type == CopyDef::PVP) the<CopyManager>().leave();
        UIModule::onClose();
    }
};
ZK_MODULE(PVPAwardModule)

} // namespace zk
