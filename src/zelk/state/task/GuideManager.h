#pragma once
#include "core/Processable.h"
#include "events/Guide.h"
#include "protocol/Guide.h"
#include "tables/Guide.h"

#include <map>
#include <set>

namespace zk {

// Which guides of the tutorial run, and which are over. The server remembers them, so that each comes once.
class GuideManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    const std::map<int, int>& getGuideMap() const { return _running; } // guide to its step
    bool isGuideDone(int guideId) const { return _done.contains(guideId); }
    void addGuide(int guideId, int step = 1);
    void jumpGuideToStep(int guideId, int step); // a running one
    void postpone(int guideId);                  // ends it, and it comes again when its time has come
    void tempCloseAllGuide();
    void preloadAudio(int guideId);
    // A developer can do without: none starts while this is set, or while the device says so.
    static inline bool LOCK_GUIDE = false;
    static constexpr std::string_view OverOnDevice = "client_over_guide";
    bool isAllowed() const;
    bool isShown() const { return _isShown; }     // the player is new, and is shown the game
    std::vector<int> createGuideFormList() const; // that he is to be led through now
    GuideConfig* getGuideCfg(int guideId) const;
    OperateConfig* getOperateCfg(int operateId) const;
    // The guide of the main task may stop unless somebody forbids it.
    void setCanStopMainTaskGuide(std::string_view key, bool on = false);
    bool canStopMainTaskGuide() const { return _forbidding.empty(); }

private:
    void onGCGuideListNotify(const GCGuideListNotify& list);
    void onStepChange(const GuideStep& done);
    void onUnloaded(const std::string& moduleName);
    void record(int guideId, int step);
    bool isDue(const GuideBegin& begin) const;

    std::map<int, int> _running;
    std::set<int> _done;
    std::map<int, double> _later; // when those that were put off may come again
    std::set<std::string, std::less<>> _forbidding;
    bool _isShown = false;
};

} // namespace zk
