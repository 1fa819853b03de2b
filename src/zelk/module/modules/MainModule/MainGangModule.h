/*
 * Declares the guild's panel in the side box: a start message sets it up anew, while a message
 * about the copy only renews the count of monsters.
 */
#pragma once
#include "events/Main.h"
#include "module/UIModule.h"
#include "protocol/Copy.h"
#include "protocol/Guild.h"

namespace zk {

class RichText;

// Counts down an activity of the guild, in the side box.
class MainGangModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void showPanel();
    void showTime();
    void showMonsters(int count);
    void onStart(const GCGangActivityStartNotify&) { showPanel(); }
    void onCopyInfo(const GCGetCopyInfoRsp& info) { showMonsters(info.monsterCount); }
    void onExpandEvent(bool wasHidden);
    void onItem(const MinBoxItemEvent& event);

    Ref<Node> _panel;
    Ref<RichText> _time, _kills;
    // Read from the activity in showPanel and kept, as later counts come without it.
    int _memberCount = 0;
    bool _isHidden = false;
};

} // namespace zk
