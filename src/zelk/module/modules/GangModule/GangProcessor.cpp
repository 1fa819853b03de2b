/*
 * Gives the guild's pages two small things: the button texts that go with a post, and how long ago
 * a time was, in words.
 */
#include "module/modules/GangModule/GangProcessor.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "core/SchedulerCaller.h"

#include <algorithm>

namespace zk::GangProcessor {

BtnTexts getBtnTexts(GangPost post) {
    std::string apply = L("GangInfoPanel_shengqing");
    switch (post) {
    // The 1 counts from one, because 0 means none: it points to the first text, the applications.
    case GangPost::Leader: return {{apply, L("仙盟邮件"), L("gang_jie_shan")}, 1};
    case GangPost::ViceLeader:
    case GangPost::Elder: return {{apply, L("GangInfoPanel_tuichu")}, 1};
    default: return {};
    }
}

std::string getDisTime(std::int64_t time, std::int64_t now) {
    constexpr std::pair<std::int64_t, std::string_view> Units[] = {{31536000, "GangMemberModule_year"},
                                                                   {2592000, "GangMemberModule_mooth"},
                                                                   {86400, "GangMemberModule_day"},
                                                                   {3600, "GangMemberModule_hour"}};
    std::int64_t passed = std::max<std::int64_t>(0, subClamped(now, time));
    // The units run from the longest down, so the first that fits wins. The comparison is strict:
    // 90000 seconds give 1 day, but exactly 86400 give 24 hours and exactly 3600 give 60 minutes.
    // A time in the future counts as 0 minutes.
    for (auto [length, key] : Units)
        if (passed > length) return L(key, passed / length);
    return L("GangMemberModule_min", passed / 60);
}
std::string getDisTime(std::int64_t time) { return getDisTime(time, the<SchedulerCaller>().getServerTime()); }

} // namespace zk::GangProcessor
