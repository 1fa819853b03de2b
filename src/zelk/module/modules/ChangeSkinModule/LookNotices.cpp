/*
 * Compares four messages with what the managers hold as each arrives: two that bring looks and two
 * that tell what is worn. A look that he didn't have goes into a list, which a timer hands over
 * half a second later to the queue of waiting windows. A look that is no longer worn and has
 * expired is named in a tip and in the chat's system log. Questions are held back until begin()
 * has run, but the notices of ended looks aren't.
 */
#include "core/InGame.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "loaddata/ChangeSkin.h"
#include "module/UIManager.h"
#include "module/manager/TipsWordManager.h"
#include "state/growth/ChangeSkinManager.h"
#include "state/growth/FashionManager.h"
#include "state/growth/SkinManager.h"
#include "state/people/ChatManager.h"

namespace zk {

// Asks the player about each look that he has won whether he wears it, and tells him when the time of one that he wears
// is over.
class LookNotices : public BaseManager {
public:
    void begin() { _isIn = true; }
    void registerAll(bool isRegister) override;
    void clear() override;
    void dispose() override;

private:
    // These still find what was known before.
    void onGCAddFashionNotify(const GCAddFashionNotify& gained);
    void onGCActivateVaryNotify(const GCActivateVaryNotify& gained);
    void onGCDressFashionRsp(const GCDressFashionRsp& worn);
    void onGCUseGrowthVaryRsp(const GCUseGrowthVaryRsp& worn);
    void tellEnded(int id, bool isFashion);
    void ask(const FashionTipData& look);
    void askAll();

    // Looks that wait for the timer; askAll() takes them out, clear() throws them away.
    std::vector<FashionTipData> _new;
    bool _isIn = false; // what comes before that is what he has anyway
};

ZK_MANAGER(LookNotices)
ZK_IN_GAME(0, [] { the<LookNotices>().begin(); })

namespace {

constexpr std::string_view Timer = "LookNotices_askAll";
constexpr double Later = .5; // by then a page that puts it on by itself has done so

} // namespace

void LookNotices::registerAll(bool isRegister) {
    // The comparison depends on this level. Had the managers taken in the message already, a look
    // just won would count as one he has, and the look worn before would equal the new one, so
    // neither question nor notice would come.
    constexpr int First = MsgManager::MSG_MAX_LEVEL;
    registerCmd(&LookNotices::onGCAddFashionNotify, isRegister, First);
    registerCmd(&LookNotices::onGCActivateVaryNotify, isRegister, First);
    registerCmd(&LookNotices::onGCDressFashionRsp, isRegister, First);
    registerCmd(&LookNotices::onGCUseGrowthVaryRsp, isRegister, First);
}

void LookNotices::clear() {
    _isIn = false;
    _new.clear();
    // The timer goes together with the list, so no askAll() is left over from before.
    the<SchedulerCaller>().removeCaller(Timer);
}

void LookNotices::dispose() {
    clear();
    BaseManager::dispose();
}

// ---- new ones

void LookNotices::onGCAddFashionNotify(const GCAddFashionNotify& gained) {
    for (const FashionRecord& fashion : gained.fashionList)
        if (!the<FashionManager>().checkSkinState(fashion.fashionId).has()) ask({.fashionId = fashion.fashionId});
}

void LookNotices::onGCActivateVaryNotify(const GCActivateVaryNotify& gained) {
    const GrowthvaryConfig* skin = require<GrowthvaryConfig>().find(gained.varyId);
    // Besides being new to him, a skin needs a table row and must pass isReadyFor().
    if (skin && !the<SkinManager>().checkSkinState(gained.varyId).has() && ChangeSkinManager::isReadyFor(*skin))
        ask({.skinId = gained.varyId});
}

void LookNotices::ask(const FashionTipData& look) {
    if (!_isIn) return;
    _new.push_back(look);
    // askAll() takes the whole list at once, so looks that come within the same wait are asked
    // about together.
    the<SchedulerCaller>().addCaller(Timer, {this, &LookNotices::askAll}, 1, Later);
}

void LookNotices::askAll() {
    // The list is emptied before the loop starts, so a look added meanwhile lands in the new list
    // and not in the one being walked.
    for (const FashionTipData& look : std::exchange(_new, {}))
        the<UIManager>().pushWaitingOpenModule(FashionTipData::key, look);
}

// ---- those that end

void LookNotices::onGCDressFashionRsp(const GCDressFashionRsp& worn) {
    auto before = the<FashionManager>().getWearFashion();
    // Avatar and weapon are compared separately: if only the weapon changes, only the old weapon
    // can be reported.
    if (before.avatarId != worn.avatarId) tellEnded(before.avatarId, true);
    if (before.weaponId != worn.weaponId) tellEnded(before.weaponId, true);
}

void LookNotices::onGCUseGrowthVaryRsp(const GCUseGrowthVaryRsp& worn) {
    int before = the<SkinManager>().getWornSkin(worn.growthType);
    if (before != worn.varyId) tellEnded(before, false);
}

void LookNotices::tellEnded(int id, bool isFashion) {
    // An id of 0 means that nothing was worn there. A change alone isn't enough either: a look
    // that was merely swapped for another and hasn't expired is passed over.
    if (!id || the<ChangeSkinManager>().checkSkinState(id, isFashion).state != SkinState::Expired) return;
    const FashionConfig* fashion = isFashion ? require<FashionConfig>().find(id) : nullptr;
    const GrowthvaryConfig* skin = isFashion ? nullptr : require<GrowthvaryConfig>().find(id);
    std::string name = fashion ? fashion->name : skin ? skin->name : "";
    the<TipsWordManager>().showKey("look_ended", name);
    the<ChatManager>().writeSysLog("look_ended", name);
}

} // namespace zk
