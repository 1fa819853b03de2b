#pragma once
#include "base/Codec.h"
#include "base/Instance.h"
#include "base/TypeName.h"

#include <optional>
#include <string_view>
#include <vector>

// What takes money, things or entries from the player isn't sent again while its answer is under way, however fast he
// taps. Whoever sends such a request names it once, with the message that answers it:
//
//     ZK_SPENDS(CGBuyCopyTimesReq, GCUpdateCopyDataNotify)
#define ZK_SPENDS(Request, Answer)                                                                                     \
    static const ::zk::SpendingEntry spends##Request(::zk::typeName<Request>(), ::zk::typeName<Answer>());

namespace zk {

struct SpendingEntry {
    SpendingEntry(std::string_view request, std::string_view answer);
};

class SpendingRequests : public Object {
public:
    static bool has(std::string_view request); // it spends
    static std::optional<std::uint32_t> answerTo(std::string_view request);
    bool maySend(std::string_view name, ByteView frame); // false for the same one once more
    // One of these is under way, and what the next one costs may depend on its answer.
    template <class Request> bool isAwaited() const { return isAwaited(typeName<Request>()); }
    void onMessage(std::uint64_t number); // answers and refusals end the waiting
    void clear() { _sent.clear(); }

private:
    struct Sent {
        std::string_view name;
        Bytes frame;
        std::uint32_t answer;
        double until;
    };
    bool isAwaited(std::string_view name) const;
    std::vector<Sent> _sent;
};

} // namespace zk
