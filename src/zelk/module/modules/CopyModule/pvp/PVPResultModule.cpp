#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Arena.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopyManager.h"
#include "state/world/LockManager.h"

#include <cstdlib>

namespace zk {

static constexpr std::string_view LockTimer = "copy_over_lock_click";

// A duel of one against one is over. Who closes it goes on.
class PVPResultModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& data = loadData.as<PVPResultData>();
        bool isWon = data.result == 1;
        _isLocked = true;
        the<SchedulerCaller>().addCaller(LockTimer, {this, [this] { _isLocked = false; }}, 1, 2);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &PVPResultModule::onClose});
        _root->add<Sprite9>("image/fubentongguan_di.png", Size{818, 200});
        _root->add<Sprite>(isWon ? "word/xianjiedoufa_tiaozhanchenggong.png" : "word/xianjiedoufa_tiaozhanshibai.png")
            ->pos(0, 136);
        addLine("pvp_result_nindepaiming", data.rank, data.changeRank, "pvp_result_shangshenjiwei",
                "pvp_result_xiajiangjiwei", 28);
        addLine("pvp_result_nindejifen", data.score, data.changeScore, "pvp_result_zengjiajifen",
                "pvp_result_jianshaojifen", -28);
        _root->add<Button>(UIUtil::YELLOW_FLOWER, L("pvp_result_queding"))
            ->size(170, 58)
            ->pos(0, -142)
            ->onTap({this, [this](Button*) { onClose(); }});
        if (isWon) the<AudioManager>().playAudio(2006);
    }
    void doUnLoad(const Data& loadData) override {
        the<SchedulerCaller>().removeCaller(LockTimer);
        UIModule::doUnLoad(loadData);
    }

private:
    void addLine(std::string_view word, int value, int change, std::string_view more, std::string_view less, float y) {
        std::string text = L(word) + Palette::COLOR_NEW_10_STR + std::to_string(value) + Palette::COLOR_NEW_12_STR;
        std::int64_t by = std::abs(std::int64_t(change));
        text += change == 0 ? L("pvp_result_wubianhua") : L(change > 0 ? more : less, by);
        _root->add<RichText>(text, 20, Palette::COLOR_NEW_12)->pos(0, y);
    }
    void onClose() {
        if (_isLocked) return;
        _isLocked = true;
        the<LockManager>().unlock("PVPWaitStart");
        the<CopyManager>().leave();
        the<UIManager>().addUICloseEffect(_moduleName);
    }

    bool _isLocked = false; // just after it has opened
};
ZK_MODULE(PVPResultModule)

} // namespace zk
