#pragma once
#include "core/Processable.h"
#include "protocol/Artifacts.h"

namespace zk {

// The player's artifacts, as the server has told them last.
class ArtifactsManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _data = {}; }

    const std::map<int, ArtifactStep>& getOwnArtiMap() const { return _data.ownArtiMap; }
    const std::vector<int>& getNoOwnArtis() const { return _data.noOwnArtis; } // that he may claim
    int getCurArtifactsId() const { return _data.curArtifactsId; }             // that he wears, 0 none
    int getOnlineDays() const { return _data.onlineDays; }                     // 0 while they are unknown
    bool checkArtifactCanFor(int id, int step, int star) const; // he holds what the star after these takes

    void requestGetArtifacts(int id) { request(CGGetArtifactsReq{id}); }
    void requestDressArtifacts(int id) { request(CGDressArtiReq{id}); } // 0 takes off
    void requestInjectNimbus(int id) { request(CGInjectNimbusReq{id}); }

private:
    void onData(const GCGetArtifactsDataRsp& data);
    void onGCOpenArtiDataNotify(const GCOpenArtiDataNotify& claimable);
    void onGCArtiActivateNotify(const GCArtiActivateNotify& won) { own(won.id); }
    void onGCGetArtifactsRsp(const GCGetArtifactsRsp& claimed) { own(claimed.id); }
    void onGCDressArtiRsp(const GCDressArtiRsp& worn) { _data.curArtifactsId = worn.id; }
    void onGCInjectNimbusRsp(const GCInjectNimbusRsp& tried);
    void own(int id);
    void markIcon();

    GCGetArtifactsDataRsp _data;
};

} // namespace zk
