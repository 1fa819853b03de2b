/*
 * Holds back a request while an identical one waits for its answer. SpendingEntry objects fill a
 * shared table from request name to the hash of the answer's name. maySend() consults it and
 * remembers what it lets through, until onMessage() sees the answer or the time runs out.
 */
#include "core/Spending.h"

#include "base/Clock.h"
#include "core/HeartBeat.h"

#include <algorithm>
#include <map>

namespace zk {
namespace {

constexpr double AnswerWithin = 5; // seconds, after which it may be tried again

// Made on first use, so static entries in other source files can register in whatever order they
// are initialized. The keys are views, so the names must outlive the map.
std::map<std::string_view, std::uint32_t>& answers() {
    static std::map<std::string_view, std::uint32_t> all;
    return all;
}

} // namespace

SpendingEntry::SpendingEntry(std::string_view request, std::string_view answer) {
    answers()[request] = nameHash(answer);
}

bool SpendingRequests::has(std::string_view request) { return answers().contains(request); }

std::optional<std::uint32_t> SpendingRequests::answerTo(std::string_view request) {
    auto answer = answers().find(request);
    return answer == answers().end() ? std::nullopt : std::optional(answer->second);
}

// A true result also records the frame as sent, so ask only when it really goes out.
bool SpendingRequests::maySend(std::string_view name, ByteView frame) {
    auto answer = answers().find(name);
    if (answer == answers().end()) return true;
    if (the<HeartBeat>().refuses()) return false;
    double now = the<Clock>().running();
    std::erase_if(_sent, [now](const Sent& sent) { return sent.until <= now; });
    // The whole content is compared: the same request with another count is a different frame and
    // passes.
    if (std::ranges::any_of(_sent, [frame](const Sent& sent) { return std::ranges::equal(sent.frame, frame); }))
        return false;
    _sent.push_back({name, Bytes(frame.begin(), frame.end()), answer->second, now + AnswerWithin});
    return true;
}

bool SpendingRequests::isAwaited(std::string_view name) const {
    double now = the<Clock>().running();
    // The time is checked here too, because expired entries are dropped only in maySend().
    return std::ranges::any_of(_sent, [&](const Sent& sent) { return sent.name == name && sent.until > now; });
}

void SpendingRequests::onMessage(std::uint64_t number) {
    if (number == nameHash("GCError")) return clear(); // it doesn't say of what
    std::erase_if(_sent, [number](const Sent& sent) { return sent.answer == number; });
}

} // namespace zk
