/*
 * Shows whom to beat for a post and what the post brings, and sets the hangup state when the panel
 * is loaded. initUI builds the lines with a placeholder name and asks for the challenge; the
 * answer gives a position, by which CrossPVEManager tells name, title picture and reward. A later
 * copy result turns the count in the condition line from 0 to 1.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CrossPVEManager.h"
#include "state/world/HangupManager.h"

namespace zk {
namespace {

constexpr const char* Gold = "#f7b71e";

// A post of the cross-server challenge: whom to beat for it, and what it brings.
class CrossPVECopyUI : public CopyInfoUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig*, const WorldConfig*) override {
        the<CopyManager>().showExitBtn(true, state.time);
    }
    void dispose() override {
        // Tested before the base call, so that a repeated dispose does not hide an exit button
        // shown since by another panel.
        if (!isDisposed()) the<CopyManager>().showExitBtn(false);
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        addGround(230);
        _root->add<Sprite9>("image/shijieboss_heitiao.png", Size{PanelWidth, 34})->anchor(0, 1);
        addLine(17, std::string(Gold) + "仙职获取条件:");
        _condition = addLine(54);
        addLine(86, std::string(Gold) + "通关奖励:");
        // Anchored at its top, so that a text of several lines grows downward from 102.
        _reward = addLine(0)->anchor(0, 1)->pos(LineX, -102);
        _reward->lineSpacing(4);
        _title = _root->add<Sprite>()->pos(PanelWidth / 2, -196);
        showCondition(0);
        request(CGGetPVEChallengeReq{});
    }
    void doLoad(const Data&) override { the<HangupManager>().setHangup(true); }
    void registerAll(bool isRegister) override {
        registerCmd(&CrossPVECopyUI::onCopyResultNotify, isRegister);
        registerCmd(&CrossPVECopyUI::onGetPVEChallengeRsp, isRegister);
    }

private:
    // The whole line is built anew from _bossName each time, so a new name shows after the next
    // call.
    void showCondition(int beaten) { _condition->set(L("cross_pve_copyui_beat", _bossName, beaten)); }
    void onGetPVEChallengeRsp(const GCGetPVEChallengeRsp& challenge) {
        auto& posts = the<CrossPVEManager>();
        posts.setCurrentChallengePos(challenge.position);
        std::string name = posts.getMonsterNameByPos(challenge.position),
                    title = posts.getTitleImgByPos(challenge.position);
        // An empty name or title leaves what is there, at first the placeholder and no picture.
        if (!name.empty()) _bossName = name;
        showCondition(0);
        _reward->set(posts.getBeatBossText());
        if (!title.empty()) _title->picture(title);
    }
    void onCopyResultNotify(const GCCopyResultNotify& result) {
        if (result.result == 1) showCondition(1);
    }

    std::string _bossName = "未知";
    RichText *_condition = nullptr, *_reward = nullptr;
    Sprite* _title = nullptr;
};

} // namespace
ZK_CLASS(CrossPVECopyUI)
} // namespace zk
