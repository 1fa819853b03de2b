#pragma once
#include "core/CopyDef.h"
#include "core/Processable.h"
#include "protocol/Copy.h"
#include "tables/Copy.h"

namespace zk {

// Copies: what they are, where their scenes lie, and which timed activities run.
class CopyManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() { _times.clear(); }

    CopyConfig* getCopyCfg(int copyId) const; // a scene's id means the copy that owns it
    int getCopyId(int sceneId) const;         // that copy, 0 for none
    int getCopyTypeBySceneId(int sceneId) const;
    CopyTypeConfig* getCopyTypeCfg(int copyType) const;
    int getCopyType() const; // of the player's scene

    // Seconds: above 0 it stays open, below 0 until it opens, 0 closed.
    int getCopyActivityTime(int id) const;
    const std::map<int, int>& getCopyActTimeMap() const { return _times; }

    // How the player leaves, while a copy wants it otherwise than usual.
    void setExitFunc(Callback<void()> function) { _exit = std::move(function); }
    void leave();

private:
    void onGCCopyActivityStateNotify(const GCCopyActivityStateNotify& notify) { _times = notify.copyList; }

    std::map<int, int> _times;
    Callback<void()> _exit;
};

} // namespace zk
