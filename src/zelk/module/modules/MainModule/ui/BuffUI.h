#pragma once
#include "events/Main.h"
#include "module/BasePage.h"
#include "protocol/Combat.h"

#include <set>

namespace zk {

class ListRow;
class ListView;

// The buffs of somebody: a small button beside his portrait that opens a list of them. Each one that he gains shows for
// a moment.
class BuffUI : public BasePage {
public:
    BuffUI();

    void addBuffData(const BuffRecord& buff);
    void removeBuffData(int buffId);
    void addBuffIcon(int buffId); // tells of it, and shows it in an open list
    void removeBuffIcon(int buffId);
    void updateBuffIcon(int buffId) { addBuffIcon(buffId); }
    void onOpenBuffList();
    void onCloseBuffList();
    int getBuffNum() const { return int(_buffList.size()); }

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& playerId) override;
    void onUnload() override;

private:
    void onMenu(const IconExpandEvent& menu);
    void onGCBuffListNotify(const GCBuffListNotify& notify);
    void onGCAddBuffNotify(const GCAddBuffNotify& notify) { take(notify.buffList); }
    void onGCUpdateBuffNotify(const GCUpdateBuffNotify& notify);
    void onGCRemoveBuffNotify(const GCRemoveBuffNotify& notify);
    void take(const std::vector<BuffRecord>& buffs);

    void refreshList();
    void fillRow(ListRow& row);
    void onTick();
    void showNotice(const BuffRecord& buff);
    void askToRemove(int buffId);

    ObjId _playerId;
    std::map<int, BuffRecord> _buffList;
    std::set<int> _told; // by the server; others are this client's own
    Ref<Node> _panel, _notice;
    Ref<ListView> _rows;
};

} // namespace zk
