#pragma once
#include "core/Processable.h"
#include "protocol/Activity.h"
#include "tables/Activity.h"

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace zk {

// What the windows with a tab for each activity have in common: which activities have one, which was shown last, and
// where something waits to be claimed. Windows are told by their module keys.
class FestivalActivityManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    const ActivityPageConfig* getPageInfo(int activityId,
                                          std::string_view window) const; // nothing without a page there
    std::vector<int> getOpenPanelList(std::string_view window) const;     // in the order of their tabs
    std::vector<int> getOpenActIdListByClassify(int classify) const;      // of a class, such as 20 for flowers

    int getShowIndex(std::string_view window) const; // 0 before any was shown
    void setShowIndex(int activityId, std::string_view window) { _shown[std::string(window)] = activityId; }

    bool isCanget(int activityId) const { return _canGet.contains(activityId); }

private:
    void onGCServiceActivityMarksRsp(const GCServiceActivityMarksRsp& marks); // comes when activities begin, too
    void markIcons();
    void findBegun();

    std::map<std::string, int, std::less<>> _shown;
    std::set<int> _canGet, _running;
};

} // namespace zk
