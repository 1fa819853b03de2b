#include "core/Questions.h"

#include "core/MsgManager.h"
#include "core/Spending.h"

#include <algorithm>
#include <set>

namespace zk {
namespace {

// A request whose name holds one of these asks.
constexpr std::string_view Words[] = {"Get", "Ask", "Data", "Info", "List", "Rank", "Record", "Times"};

std::set<std::string_view>& others() {
    static std::set<std::string_view> all;
    return all;
}

// CGMallDataReq is answered by GCMallDataRsp.
std::uint32_t answerTo(std::string_view request) {
    return nameHash("GC" + std::string(request.substr(2, request.size() - 5)) + "Rsp");
}

} // namespace

QuestionEntry::QuestionEntry(std::string_view request) { others().insert(request); }

bool Questions::has(std::string_view request) {
    auto isIn = [request](std::string_view word) { return request.find(word) != request.npos; };
    return (others().contains(request) || std::ranges::any_of(Words, isIn)) && !SpendingRequests::has(request);
}

void Questions::onSend(std::string_view name, ByteView frame) {
    if (!has(name)) return;
    auto isThis = [frame](const Question& one) { return std::ranges::equal(one.frame, frame); };
    std::erase_if(_lost, isThis);
    if (std::ranges::none_of(_asked, isThis))
        _asked.push_back({name, answerTo(name), Bytes(frame.begin(), frame.end())});
}

// The server answers in turn, so an answer ends the waiting of those before it as well: not each is called like its
// question. With the login a new connection begins.
void Questions::onMessage(std::uint64_t number) {
    if (number == nameHash("GCLoginRsp")) _lost = std::exchange(_asked, {});
    auto answered = std::ranges::find(_asked, number, &Question::answer);
    if (answered != _asked.end()) _asked.erase(_asked.begin(), answered + 1);
}

void Questions::askAgain() {
    auto& messages = the<MsgManager>();
    for (const Question& one : std::exchange(_lost, {})) {
        onSend(one.name, one.frame);
        if (messages.onSend) messages.onSend(one.name, one.frame);
        if (messages.transport()) messages.transport()->send(one.frame);
    }
}

} // namespace zk
