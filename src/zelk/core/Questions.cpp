#include "core/Questions.h"

#include "core/Processable.h"
#include "core/Spending.h"
#include "engine/Scene.h"
#include "events/Net.h"
#include "protocol/Login.h"

#include <algorithm>
#include <iterator>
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

auto is(ByteView frame) {
    return [frame](const auto& one) { return std::ranges::equal(one.frame, frame); };
}

} // namespace

QuestionEntry::QuestionEntry(std::string_view request) { others().insert(request); }

bool Questions::has(std::string_view request) {
    auto isIn = [request](std::string_view word) { return request.find(word) != request.npos; };
    return (others().contains(request) || std::ranges::any_of(Words, isIn)) && !SpendingRequests::has(request);
}

// Of commands only those count that the player gives himself, or that cost him something.
void Questions::onSend(std::string_view name, ByteView frame) {
    if (!has(name)) {
        if (auto answer = SpendingRequests::answerTo(name); answer || the<Scene>().isTouching())
            _asked.push_back({name, answer.value_or(answerTo(name))});
        return;
    }
    std::erase_if(_lost, is(frame));
    Question question{name, answerTo(name), Bytes(frame.begin(), frame.end())};
    if (Processable* who = _opening.get()) {
        std::erase_if(_shown, [&](const Shown& one) { return one.who.get() == who && is(frame)(one); });
        _shown.push_back({question, who});
    }
    if (std::ranges::none_of(_asked, is(frame))) _asked.push_back(std::move(question));
}

// The server answers in turn, so an answer ends the waiting of those before it as well: not each is called like its
// question. With the login a new connection begins.
void Questions::onMessage(std::uint64_t number) {
    if (number == nameHash("GCLoginRsp")) _lost = std::exchange(_asked, {});
    auto answered = std::ranges::find(_asked, number, &Question::answer);
    if (answered != _asked.end()) _asked.erase(_asked.begin(), answered + 1);
    if (number == nameHash("GCHeartBeatRsp") && _untilTold > 0) awaitAll(_untilTold - 1);
}

// The answer to a heart beat shows that all before it has been told.
void Questions::awaitAll(int beats) {
    _untilTold = beats;
    if (beats) the<MsgManager>().request(CGHeartBeatReq{});
    else the<EventManager>().dispatchEvent(EventName::NET_ANSWER_LOST);
}

void Questions::whileOpening(Processable* who, const std::function<void()>& open) {
    forgetClosed();
    Weak<Processable> before = std::exchange(_opening, who);
    open();
    _opening = before;
}

void Questions::forgetClosed() {
    std::erase_if(_shown, [](const Shown& one) { return !one.who.get() || !one.who.get()->isLoaded(); });
}

void Questions::askAgain() {
    auto& messages = the<MsgManager>();
    forgetClosed();
    bool hasLostCommand = std::erase_if(_lost, [](const Question& one) { return one.frame.empty(); }) > 0;
    std::vector<Question> again; // the latest ones last, as they were chosen
    for (const Shown& one : _shown)
        if (std::ranges::none_of(_asked, is(one.frame)) && std::ranges::none_of(_lost, is(one.frame)))
            again.push_back(one);
    std::ranges::move(std::exchange(_lost, {}), std::back_inserter(again));
    for (const Question& one : again) {
        onSend(one.name, one.frame);
        if (messages.onSend) messages.onSend(one.name, one.frame);
        if (messages.transport()) messages.transport()->send(one.frame);
    }
    constexpr int Beats = 2; // as some answers lead to further questions
    if (hasLostCommand) awaitAll(Beats);
}

} // namespace zk
