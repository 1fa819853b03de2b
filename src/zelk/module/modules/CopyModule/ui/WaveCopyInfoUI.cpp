/*
 * Shows two lines about a copy fought in waves and turns hangup on when they are built. updateUI
 * picks one of two layouts by the copy's second type: money and equip copies count bosses and
 * other monsters, the rest give the wave or the final boss and the monsters left. Death notices
 * refresh the first layout alone, going by the type that updateUI stored.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/RichText.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "protocol/CopyDef.h"
#include "protocol/ObjType.h"
#include "protocol/World.h"
#include "state/copy/CopyManager.h"
#include "state/world/HangupManager.h"
#include "tables/Monster.h"

namespace zk {
namespace {

// Copies that are fought in waves: the wave, or the boss of the last one, and the monsters that are left.
class WaveCopyInfoUI : public CopyInfoUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig* scene) override {
        // Stored for onMonsterDead, which learns of a death but not of the copy it happened in.
        _secondType = copy ? copy->secondType : 0;
        if (tellsBosses()) return showBosses(state.bossCount, state.monsterCount - state.bossCount);
        int waves = scene ? scene->maxwave : 0;
        // Stays null before the last wave, and then the first line gives the wave out of maxwave
        // instead of a name.
        const ObjConfig* boss = copy && ObjType::isBoss(copy->condition) && waves == state.wave
                                    ? the<CopyManager>().getObjCfg(copy->condition)
                                    : nullptr;
        _first->set(boss ? L("wavecopy_jishaboss", boss->ObjName) : L("wavecopy_dangqianhuihe", state.wave, waves));
        _second->set(L("wavecopy_shenyuguaiwu", state.monsterCount));
    }

protected:
    void initUI() override {
        addGround(84);
        _first = addLine(26, "", 20);
        _second = addLine(58, "", 20);
        the<HangupManager>().setHangup(true);
    }
    void registerAll(bool isRegister) override { registerCmd(&WaveCopyInfoUI::onMonsterDead, isRegister); }

private:
    bool tellsBosses() const { return _secondType == CopyDef::sec_money || _secondType == CopyDef::sec_equip; }
    void showBosses(int bosses, int others) {
        _first->set(L("wavecopy_bossnum", bosses));
        _second->set(L("wavecopy_xiaoguaishuliang", others));
    }
    // There the count holds the bosses in its upper half.
    void onMonsterDead(const GCMonsterDeadNotify& death) {
        // A count of 0x00020007 means 2 bosses among 7 monsters, so 5 others are shown.
        if (int bosses = death.monsterCount >> 16; tellsBosses())
            showBosses(bosses, (death.monsterCount & 0xFFFF) - bosses);
    }

    RichText *_first = nullptr, *_second = nullptr;
    int _secondType = 0;
};

} // namespace
ZK_CLASS(WaveCopyInfoUI)
} // namespace zk
