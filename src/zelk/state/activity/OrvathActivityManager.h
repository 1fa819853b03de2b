#pragma once
#include "core/Processable.h"
#include "protocol/Orvath.h"

#include <map>
#include <typeindex>

namespace zk {

// Celebrations: activities that run together under a function. What the server tells of them has no activity in it, so
// the last answer of each kind is kept, with what a later claim or purchase has changed in it:
//
//     if (auto* gifts = the<OrvathActivityManager>().data<GCChargeGiftDataRsp>()) ...
class OrvathActivityManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    // The open activities of a function, each with the row that holds for it; nothing before the server has told them.
    const std::map<int, int>* getOpenActMap(int funcId) const;

    template <class Answer> const Answer* data() const {
        auto found = _answers.find(typeid(Answer));
        return found == _answers.end() ? nullptr : found->second.template find<Answer>();
    }

private:
    template <class Answer> void keep(const Answer& answer) { _answers[typeid(Answer)] = answer; }
    template <class... Answers> void keepAll(bool isRegister);
    template <class Change, class Answer> void change(const Change& change);
    void onGCCelebrationActivityRsp(const GCCelebrationActivityRsp& open) { _open[open.funcId] = open.openActMap; }

    std::map<int, std::map<int, int>> _open;
    std::map<std::type_index, Data> _answers;
};

} // namespace zk
