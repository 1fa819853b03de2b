/*
 * Shows the name and the animation of the origin that is fought for, and hands the copy's time to
 * the exit button with each new wave. The origin is sought by the copy that the player is in, and
 * failing that by the one last selected.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Action.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/modules/CopyModule/ui/AwakeCopyUI.h"
#include "state/copy/CopyManager.h"
#include "state/growth/OriginManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

// Searches the table in its order and returns the first match, or null. The result points into the
// table and doesn't belong to the caller.
const OriginConfig* originOf(int copyId) {
    for (const auto& [id, origin] : require<OriginConfig>())
        if (origin.copyId == copyId) return &origin;
    return nullptr;
}

// The fight for an origin, which slides into the panel.
class OriginCopyUI : public AwakeCopyUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig*, const WorldConfig*) override {
        // _curWave is empty at first, and an empty optional differs from any number, so the first
        // update passes even with wave 0.
        if (_curWave == state.wave) return;
        _curWave = state.wave;
        the<CopyManager>().showExitBtn(true, state.time);
    }
    void dispose() override {
        AwakeCopyUI::dispose();
        _movie.dispose();
    }

protected:
    void initUI() override {
        auto& origins = the<OriginManager>();
        const OriginConfig* origin = originOf(the<RoleManager>().getCopyId()); // he may have last looked at another one
        if (!origin) origin = origins.getOriginCfgById(origins.getCurSelectedOriginId());
        addGround(200);
        addHeading(20, L("origin_copytitle", origin ? origin->name : ""));
        // Without an origin or its animation the panel keeps just the ground and the heading.
        if (!origin || origin->spineId.empty()) return;
        auto* ground = _root->add<Sprite>("image/benyuan_texiaodi.png")->scale(1.2f);
        // Only x is taken from the middle of the screen. The height is already the final one, so
        // the picture slides sideways.
        ground->pos(_root->fromScreen(the<Scene>().centre()).x, -120);
        _movie = GameUtil::createSpineOrMovie(ground, {.spineName = origin->spineId, .x = 50, .y = 12, .scale = .5f});
        ground->run(sequence({delay(1), moveTo(.5f, {PanelWidth / 2, -120})->ease("sineOut")}));
    }

private:
    std::optional<int> _curWave;
    GameUtil::ModelPlayers _movie;
};

} // namespace
ZK_CLASS(OriginCopyUI)
} // namespace zk
