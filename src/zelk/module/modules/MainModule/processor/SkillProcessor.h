#pragma once
#include "core/Processable.h"
#include "events/Combat.h"
#include "protocol/Artifacts.h"
#include "protocol/Player.h"
#include "protocol/Skill.h"

namespace zk {

// What a skill pad is told by its processor. A pad answers what it has buttons for.
class SkillPanel {
public:
    virtual ~SkillPanel() = default;
    virtual void showPage() {}
    virtual void hidePage() {}
    virtual void hideSkillBtns(bool /*hide*/) {}
    virtual void onGuaJiBtnMove(bool /*toLeft*/) {}
    virtual void onHangup(bool /*on*/) {}     // auto-fight is to go on or off
    virtual void updateHangup(bool /*on*/) {} // it has
    virtual void udpateHangupBtn() {}
    virtual void updateSkillBtns() {}
    virtual void updateAngerySkillIcon() {}
    virtual void updateAngerySkillShow(std::int64_t /*rage*/) {}
    virtual void updateSprintCount(std::int64_t /*count*/) {}
    virtual void updateRebornTimer() {}
    virtual void updateArtifactsSkillOpen() {}
    virtual void updateArtifactsSkill() {}
    virtual void addGuideSkillBtns() {}
    virtual void removeGuideSkillBtns() {}
    virtual void addGuideSkillBtnsEffect() {}
    virtual void onOpenIcon(int /*funcId*/) {}
};

// Listens for a skill pad that only shows, and casts the rage skill for it. SkillPage does both by itself: the two
// don't go together.
class SkillProcessor : public Processable {
public:
    explicit SkillProcessor(SkillPanel* page) : _page(page) {}
    void dispose() override;

    void doUseAngerySkill();
    void checkAutoUseAngrySkill();

protected:
    void registerAll(bool isRegister) override;

private:
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& update);
    void onGCGetRingCDRsp(const GCGetRingCDRsp&) { _page->updateRebornTimer(); }
    void onGCGetSkillDataRsp(const GCGetSkillDataRsp&) { _page->updateAngerySkillIcon(); }
    void onGCSwitchSkillRsp(const GCSwitchSkillRsp&) { _page->updateSkillBtns(); }
    void onGCUpdataFuncRsp(const GCUpdataFuncRsp&) { _page->udpateHangupBtn(); }
    void onGCGetArtifactsDataRsp(const GCGetArtifactsDataRsp&) { updateArtifacts(); }
    void onGCOpenArtiDataNotify(const GCOpenArtiDataNotify&) { updateArtifacts(); }
    void onGCSwitchArtiSkillRsp(const GCSwitchArtiSkillRsp&) { updateArtifacts(); }
    void updateArtifacts();

    void onMoveHangup(bool toLeft) { _page->onGuaJiBtnMove(toLeft); }
    void onSkillIconMove(bool hide) { _page->hideSkillBtns(hide); }
    void onAddGuideBtns() { _page->addGuideSkillBtns(); }
    void onRemoveGuideBtns() { _page->removeGuideSkillBtns(); }
    void onGuideBtnsEffect() { _page->addGuideSkillBtnsEffect(); }
    void onBtnAutoAttack(const AutoAttackEvent& event) { _page->onHangup(event.on); }
    void onMapAutoAttack(bool on);
    void onPageShow(const PageShowEvent& event);
    void onOpenIcon(int funcId);

    SkillPanel* _page;
};

} // namespace zk
