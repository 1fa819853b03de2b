#pragma once
#include "core/Processable.h"
#include "protocol/Copy.h"
#include "protocol/Player.h"

namespace zk {

// Sells further entries of the day to copies, one at a time: nothing more is bought until the server has answered.
class EntrySale : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _copyId = 0; }

    int left(int copyId) const; // entries that the player can still buy today
    void ask(int copyId);       // what it costs, and buys one with his consent; or tells that he can't
    void buy(int copyId);

private:
    void onCopyData(const GCUpdateCopyDataNotify& notify);
    void onError(const GCError&) { _copyId = 0; }

    int _copyId = 0; // being bought
    std::int64_t _until = 0;
};

} // namespace zk
