/*
 * Shows whom to defeat in a story copy, and the copy's description if it has one. initUI() finds
 * the target's name through the current copy and scene and draws the condition with 0 killed.
 * Kills aren't counted: a result message with result 1 sets the number to 1.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/CopyModule/ui/CopyTarget.h"
#include "module/util/Palette.h"
#include "state/copy/CopyManager.h"
#include "tables/Monster.h"

namespace zk {
namespace {

constexpr const char* Gold = "#f7b71e";

// A copy of the plot: whom to defeat, and its story.
class NewPlotCopyUI : public CopyInfoUI {
protected:
    void initUI() override {
        // There may be no copy or no target. _target then stays empty, and showCondition() writes
        // an error text in place of the condition.
        const CopyConfig* copy = BaseProcessor::current().getCurCopyCfg();
        const MonsterConfig* target =
            copy ? the<CopyManager>().getMonsterCfg(targetOf(copy, BaseProcessor::current().getCurSceneCfg()))
                 : nullptr;
        if (target) _target = target->name;
        addGround(250);
        addHeading(20, copy ? copy->name : "");
        addLine(50, std::string(Gold) + "通关条件:", 16);
        auto* kill = addLine(76, "击杀:", 16);
        // Starts 4 behind the measured width of the label on the same line, so a longer label
        // pushes it along.
        _condition = addLine(76, "", 16)->x(LineX + kill->width() + 4);
        showCondition(0);
        if (!copy || copy->copyTxt.empty()) return;
        addLine(106, std::string(Gold) + "副本描述:", 16);
        auto* box = _root->add<ScrollView>(Size{232, 124})->anchor(0, 1)->pos(LineX, -120);
        // Wrapped at 220 to stay within the box's width of 232; text higher than 124 has to be
        // scrolled.
        box->content()
            ->add<RichText>(copy->copyTxt, 16.f, Palette::COLOR_NEW_12)
            ->wrap(220)
            ->outline({20, 30, 38, 255})
            ->anchor(0, 1);
    }
    void registerAll(bool isRegister) override { registerCmd(&NewPlotCopyUI::onCopyResultNotify, isRegister); }

private:
    void showCondition(int killed) {
        _condition->set(_target.empty() ? "副本通关条件配置错误" : L("copy_new_jishatiaojian", _target, killed, 1));
    }
    void onCopyResultNotify(const GCCopyResultNotify& result) {
        if (result.result == 1) showCondition(1);
    }

    std::string _target;
    RichText* _condition = nullptr;
};

} // namespace
ZK_CLASS(NewPlotCopyUI)
} // namespace zk
