#include "practice/PracticeServer.h"
#include "protocol/Skill.h"

// Origins: the first one is won, and the next is on its way.
namespace zk {

ZK_ANSWER(CGAskBenSourceDataReq) {
    player.send(GCAskBenSourceDataRsp{{{.id = 10001, .percent = 100, .level = 3}, {.id = 10002, .percent = 45}}});
}

} // namespace zk
