#pragma once
#include "core/Processable.h"
#include "tables/Copy.h"
#include "tables/World.h"

namespace zk {

// The rules of one type of copy, for the scene that the player is in. The copy screens' processors build on it; a type
// without one of its own goes by its row in the table.
class CopyProcessor : public Processable {
public:
    virtual void onEnterWorld(int worldId, WorldConfig* worldCfg);
    virtual void onLeaveWorld() {}
    virtual void doExitCopy(bool /*atOnce*/ = false) {
    }                             // he wants out: asks, or walks to the way out, as the type has it
    virtual void toNextScene() {} // takes him out of the copy, or to what comes after it

    int getCurCopyType() const { return _copyType; }
    void setCurCopyType(int copyType) { _copyType = copyType; }
    int getCurCopyId() const { return _copyId; }
    void setCurCopyId(int copyId) { _copyId = copyId; }
    int getCurSceneId() const { return _sceneId; }
    void setCurSceneId(int sceneId) { _sceneId = sceneId; }
    WorldConfig* getCurSceneCfg() const { return _sceneCfg; }
    void setCurSceneCfg(WorldConfig* cfg) { _sceneCfg = cfg; }
    CopyConfig* getCurCopyCfg() const { return _copyCfg; }
    void setCurCopyCfg(CopyConfig* cfg) { _copyCfg = cfg; }
    CopyTypeConfig* getCurTypeCfg() const { return _typeCfg; } // nothing for a type without a row
    void setCurTypeCfg(CopyTypeConfig* cfg) { _typeCfg = cfg; }

    virtual int getIconState() const { return _typeCfg ? _typeCfg->iconState : 0; }
    virtual bool isCanUseDodge() const { return !_typeCfg || _typeCfg->dodgeValue != 1; }
    virtual bool isSprintTo() const { return !_typeCfg || _typeCfg->noSprint != 1; }
    virtual std::string getPkModeChangeTips(int mode) const; // why a PK mode can't be chosen, empty when it can

private:
    int _copyType = 0, _copyId = 0, _sceneId = 0;
    WorldConfig* _sceneCfg = nullptr;
    CopyConfig* _copyCfg = nullptr;
    CopyTypeConfig* _typeCfg = nullptr;
};

} // namespace zk
