#pragma once
#include "core/Processable.h"
#include "protocol/Benefit.h"
#include "protocol/Player.h"
#include "protocol/Recharge.h"
#include "tables/Activity.h"
#include "tables/Benefit.h"
#include "tables/Text.h"

#include <optional>

namespace zk {

// What the welfare hall gives: signing in, gifts for login days and levels, blessings, gift codes.
class BenefitManager : public BaseManager {
public:
    // Pages of the hall; the login gifts have a screen of their own.
    enum PageId { kSign = 1, kLevelGift, kNotice, kOnline, kBlessing, kCDKey, kSit, kLogin = 13 };
    static constexpr int LoginIcon = 134104; // of the main screen
    enum class SignChestState { kDisable, kEnable, kFinish };
    enum class LevelGiftState { kCanGet = 1, kTooLow, kGot };

    void registerAll(bool isRegister) override;
    void onUnload() override;
    void clear() override;
    void ask(); // for all that counts days

    int getShowIndex() const { return _showIndex; } // page last shown
    void setShowIndex(int pageId) { _showIndex = pageId; }
    bool canGetByIndex(int pageId) const;      // something waits there
    const NoticeConfig* getNoticeData() const; // nothing without a notice

    // Signing in. Cells count the sign-ins of this month, from 1.
    int getSignTotalDay() const;
    int getSignInDays() const { return _sign ? _sign->count : -1; } // below 0 until it is known
    bool isSignInToday() const { return _sign && _sign->todayState != SignState::kEnable; }
    SignState getSignState(int cell) const;
    const SignInConfig& getSignDayCfg(int cell) const;
    const SignInConfig& getSignTodayCfg() const; // of the last sign-in, or of the next one while today has none
    int getSignInAwardRate() const;              // times the award that the player gets today
    std::vector<Reward> getSignInCfgByCareer(int cell) const; // what it may bring him
    std::vector<int> getSignChestDays() const;                // sign-ins that the chests take, fewest first
    const SignChestConfig& getSignChestCfgByDay(int day) const;
    SignChestState getSignChestState(int day) const;

    // Gifts for login days.
    const std::optional<GCGetLoginGiftDataRsp>& getLoginData() const { return _login; } // nothing until it is known
    bool checkLoginOpen() const;                                                        // some day has not been claimed

    // Gifts for levels.
    std::map<int, int> getLevelGiftNum() const { return _levelGifts.levelGiftNum; } // left by gift, -1 without limit
    int getLevelGiftNum(int index) const;
    LevelGiftState checkLevelGiftCanget(const GiftLevelConfig& gift) const;
    bool checkLevelGiftgettedAll() const;
    void onGetLevelGiftHandler(int index) { request(CGGetLevelGiftReq{index}); }

    void checkRewardKey(const std::string& code) { request(CGGiftCodeReq{code}); }

    bool isBlessingFree() const; // the next one for coins

private:
    void onGCGetReportCountRsp(const GCGetReportCountRsp& all);
    void onGCReportRsp(const GCReportRsp& signedIn);
    void onGCGetReportLevelAwardRsp(const GCGetReportLevelAwardRsp& chest);
    void onGCGetLoginGiftDataRsp(const GCGetLoginGiftDataRsp& all);
    void onGCGetLoginGiftRsp(const GCGetLoginGiftRsp& gift);
    void onGCGetGiftLevelDataRsp(const GCGetGiftLevelDataRsp& all);
    void onGCgoldtotaelDate(const GCGetgoldtotaelDateRsp& blessings);
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes);
    void onOnline() { tellChange(); }
    void onRecharged(const GCVipTopUpRsp&) { request(CGGetReportCountReq{}); } // he may sign in once more
    void tellChange();

    std::optional<GCGetReportCountRsp> _sign;
    std::optional<GCGetLoginGiftDataRsp> _login;
    std::optional<GCGetgoldtotaelDateRsp> _blessings;
    GCGetGiftLevelDataRsp _levelGifts;
    int _showIndex = kSign;
};

} // namespace zk
