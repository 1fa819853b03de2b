/*
 * Fills the text part of the star copy panel with the target of the current wave and a hint for
 * it. A state whose wave differs from the stored one starts a new count, and between states each
 * death notice adds one kill. Both paths end in showTarget, which writes wave, kills and monsters
 * into one line.
 */
#include "base/Numbers.h"
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "module/modules/CopyModule/ui/StarCopyUI.h"
#include "module/util/Palette.h"
#include "protocol/World.h"
#include "tables/Copy.h"

#include <algorithm>
#include <optional>

namespace zk {
namespace {

constexpr std::string_view Gold = "#f7b71e";
constexpr float Height = 239, HintTop = 90;

// A team's fight for equipment, against the clock: what is left of the wave, and a hint for it.
class TeamEquipCopyUI : public StarCopyUI {
public:
    TeamEquipCopyUI() : StarCopyUI({}) {}

protected:
    void addTexts() override {
        addGround(Height);
        addLine(20, std::string(Gold) + "通关目标:");
        _target = addLine(46, "hello", 20);
        addLine(74, std::string(Gold) + "通关提示:");
        constexpr float Width = PanelWidth - 2 * LineX;
        auto* box = _root->add<ScrollView>(Size{Width, Height - HintTop - 6})->anchor(0, 1)->pos(LineX, -HintTop);
        _hint = box->content()->add<RichText>("", 18.f, Palette::COLOR_NEW_12);
        _hint->wrap(Width)->lineSpacing(2)->anchor(0, 1);
    }
    void registerAll(bool isRegister) override {
        StarCopyUI::registerAll(isRegister);
        registerCmd(&TeamEquipCopyUI::onMonsterDead, isRegister);
    }

    void showState(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig*) override {
        // An empty _wave differs from any number, so the first state counts as a new wave, even
        // wave 0. A later state of the same wave leaves both counts as they are.
        if (_wave != state.wave) {
            _wave = state.wave;
            _killCount = 0;
            _monsterCount = state.monsterCount;
            showHint(copy);
        }
        showTarget();
    }

private:
    void onMonsterDead(const GCMonsterDeadNotify&) {
        _killCount = addClamped(_killCount, 1);
        // showTarget reads *_wave, so a death before the first state must not reach it.
        if (_wave) showTarget();
    }
    void showTarget() { _target->set(L("coopy_new_dijibo", *_wave, _killCount, _monsterCount), 18); }
    // A wave without one has that of the first.
    void showHint(const CopyConfig* copy) {
        if (!copy || copy->copyDesc.empty()) return;
        // With two entries, wave 2 takes entry 1, while wave 3 gives index 2, which is past the
        // end, so entry 0 is shown. Wave 0 or less is treated as wave 1.
        std::size_t wave = std::size_t(std::max(1, *_wave)) - 1;
        _hint->set(copy->copyDesc[wave < copy->copyDesc.size() ? wave : 0]);
    }

    std::optional<int> _wave;
    int _killCount = 0, _monsterCount = 0; // since the wave began, and when it did
    RichText *_target = nullptr, *_hint = nullptr;
};

} // namespace
ZK_CLASS(TeamEquipCopyUI)
} // namespace zk
