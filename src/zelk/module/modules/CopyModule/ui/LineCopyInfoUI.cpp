/*
 * Builds a small panel with two buttons that open the modules MonsterList and WorldBoss, after
 * closing BossActivity. It keeps no state of its own.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "module/ModuleManager.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/util/UIUtil.h"

namespace zk {
namespace {

// Where bosses stand on several lines: who is there, and the way to another.
class LineCopyInfoUI : public CopyInfoUI {
protected:
    void initUI() override {
        the<ModuleManager>().close("BossActivity");
        addGround(64);
        // The buttons stand 61 to either side of the middle, and at a width of 114 they leave a
        // gap of 122 - 114 = 8.
        addButton("linecopy_chakanboss", PanelWidth / 2 - 61,
                  {this, [] { the<ModuleManager>().openOrTell("MonsterList"); }});
        addButton("linecopy_qiehuan", PanelWidth / 2 + 61,
                  {this, [] { the<ModuleManager>().openOrTell("WorldBoss"); }});
    }

private:
    void addButton(std::string_view text, float x, Callback<void(Button*)> onTap) {
        _root->add<Button>(UIUtil::BLUE, L(text), 18.f)->size(114, 38)->pos(x, -32)->onTap(std::move(onTap));
    }
};

} // namespace
ZK_CLASS(LineCopyInfoUI)
} // namespace zk
