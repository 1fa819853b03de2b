#pragma once
#include "core/Processable.h"
#include "protocol/DailyActivity.h"

#include <optional>

namespace zk {

// The quiz that the player takes part in.
class QuestionManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { clearAllData(); }

    void requestQuestiondata() { request(CGAskQuestionStateReq{}); }
    const std::optional<GCAskQuestionStateRsp>& getQuestionData() const { return _state; } // nothing before the first
    void clearAllData() { _state.reset(); }

private:
    void onGCAskQuestionStateRsp(const GCAskQuestionStateRsp& state) { _state = state; }

    std::optional<GCAskQuestionStateRsp> _state;
};

} // namespace zk
