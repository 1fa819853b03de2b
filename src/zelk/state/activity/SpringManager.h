#pragma once
#include "core/Processable.h"
#include "protocol/Spring.h"
#include "tables/Spring.h"

namespace zk {

// What a guest of the hot spring can ask for.
class SpringManager : public BaseManager {
public:
    void registerAll(bool isRegister) override { registerCmd(&SpringManager::onPractice, isRegister); }

    const SpringExtraConfig* getSpringExtraCfg() const; // nothing without a row
    std::string getSpringNpcName(int npcId) const;      // empty for an unknown one
    void rquestSpringdata() { request(CGSpringDataReq{}); }
    void finedPractice() { request(CGSpringPracticeReq{}); } // cultivates with another guest

private:
    void onPractice(const GCSpringPracticeRsp& answer);
};

} // namespace zk
