#pragma once
#include "module/modules/CopyModule/page/CopyRoomPage.h"
#include "tables/Copy.h"

#include <utility>

namespace zk {

class RichText;

// Rooms for the team copies, which are listed beside them.
class CopyTeamPage : public CopyRoomPage {
public:
    explicit CopyTeamPage(Node* container) : CopyTeamPage(container, {"copy_team_update_auto_create"}) {}

protected:
    CopyTeamPage(Node* container, const Ways& ways) : CopyRoomPage(container, ways) {}

    void addCopies() override;
    void begin(const CopyData& asked, bool isAsked) override;
    int getCopyId() const override { return _selected ? _copies[std::size_t(_selected) - 1]->copyId : 0; }
    void updateInfo() override;

    virtual std::vector<const CopyTeamConfig*> getCopies() const;       // in the order of the list
    virtual void showCounts();                                          // of the day's runs
    virtual void fillState(ListRow& row, int level, bool isOpen) const; // from which level on the copy is open

    int _times = 0, _runs = 0; // today, and that a day has; the first copy of a kind counts them for all
    Label* _counts = nullptr;
    RichText* _hint = nullptr;

private:
    std::pair<int, int> getFirstAndSelectIndex(int copyId) const; // the first row in sight and the chosen one, from 1
    int getCopyState(int copyId) const;
    void fillCopy(ListRow& row);
    void onSelected(int index);

    std::vector<const CopyTeamConfig*> _copies;
    int _selected = 0;
    ListView* _list = nullptr;
};

} // namespace zk
