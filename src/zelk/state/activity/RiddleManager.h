#pragma once
#include "core/Processable.h"
#include "protocol/Riddle.h"
#include "tables/Festival.h"

#include <optional>

namespace zk {

struct FindWayEvent;

// The poem riddle that the player is after.
class RiddleManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _told = {}, _isTold = false; }
    void clear(bool givesUp); // the poem

    struct DigData {
        std::string content1, content2; // the lines of the poem
        int copyId = 0;                 // the scene that it means
        MapPos pos{};                   // where to dig there
    };
    std::optional<DigData> getDigData() const; // nothing while he has no poem
    std::vector<const RiddleSceneConfig*> getRiddleSceneCfg() const;
    const RiddleSceneConfig* getRiddleSceneObjBySceneId(int sceneId) const;

    void ask() { request(CGRiddleReq{}); }
    void dig() { request(CGRiddleDigReq{}); }
    bool isTold() const { return _isTold; } // by the server
    bool isSolved() const { return _told.isSolved; }
    int getDigCount() const { return _told.digCount; }
    int getLeft() const { return _told.left; }

private:
    void onGCRiddleRsp(const GCRiddleRsp& told) { _told = told, _isTold = true; }
    void onArrived(const FindWayEvent& way);

    GCRiddleRsp _told;
    bool _isTold = false;
};

} // namespace zk
