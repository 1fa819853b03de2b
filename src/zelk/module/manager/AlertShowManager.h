#pragma once
#include "core/Processable.h"

#include <map>

namespace zk {

// For how long an answer is remembered. Each is the text of the check box that asks for it.
namespace AlertNoShowTips {
inline constexpr std::string_view NO_TIP_TODAY = "alershow_notiptoday";
inline constexpr std::string_view NO_TIP_EVER = "alershow_notipever";
inline constexpr std::string_view NO_TIP_TODAY_AND_BUYUSE = "alershow_notiptodayandbuyuse";
inline constexpr std::string_view NO_TIP_THIS_LOGIN = "alershow_notipthislogin"; // not kept on the device
} // namespace AlertNoShowTips

// Remembers answers, so that a question is not asked again. Screens also keep choices of their own here for the login.
class AlertShowManager : public BaseManager {
public:
    void clear() override { _noTipThisLogin.clear(); }
    void setNoNeedShow(std::string_view alertType, std::string_view alertNoShowTips, int value);
    int isNoNeedShow(std::string_view alertType, std::string_view alertNoShowTips) const; // 0 for nothing remembered

private:
    std::map<std::string, int, std::less<>> _noTipThisLogin;
};

} // namespace zk
