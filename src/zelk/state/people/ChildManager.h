#pragma once
#include "core/Processable.h"
#include "protocol/Growth.h"
#include "protocol/Love.h"
#include "tables/Love.h"

namespace zk {

// The child of a couple: its birth, and what each parent puts by for it.
class ChildManager : public BaseManager {
public:
    static constexpr auto SUCCESS = ChildBirthResult::Success;

    void registerAll(bool isRegister) override;
    void clear() override;

    // Until it is born. Absorbing light brings that moment forward, for gold or now and then for free.
    const ChildBirthInfo& getChildBirthDataInfo() const { return _birth; }
    bool checkChildBorn() const { return _birth.isBorn; }
    bool checkTodayAbsorted() const; // nothing more today
    bool checkTotalAbsorted() const; // nor ever
    bool canAbsorbFree() const;      // right now
    void childBirthInfoReq() { request(CGChildBirthInfoReq{}); }
    void childBirthAbsorbReq(ChildAbsorb kind) { request(CGChildBirthAbsorbReq{kind}); }
    void childBirthBornReq() { request(CGChildBirthBornReq{}); }

    // What the spouse has put by for it.
    const GCMateWelfareNotify& getChildDataInfo() const { return _welfare; }
    bool checkMateWelfareRed() const { return _welfare.welfareItemCount > 0; }
    void getMateWelfareReq() { request(CGGetMateWelfareReq{}); }

private:
    void onGCChildBirthInfoRsp(const GCChildBirthInfoRsp& answer) { takeIn(answer.birthInfo); }
    void onGCChildBirthAbsorbRsp(const GCChildBirthAbsorbRsp& answer) { takeIn(answer.birthInfo); }
    void onGCChildBirthBornRsp(const GCChildBirthBornRsp& answer);
    void onGCMateWelfareNotify(const GCMateWelfareNotify& welfare);
    void takeIn(const ChildBirthInfo& birth);
    bool isOnItsWay() const { return _birth.birthTimer > 0 && !_birth.isBorn; }
    void onNewDay();

    ChildBirthInfo _birth;
    bool _isKnown = false; // the server has told how things stand
    GCMateWelfareNotify _welfare;
};

} // namespace zk
