#pragma once
#include "core/Processable.h"
#include "events/Guide.h"
#include "tables/Guide.h"

#include <map>
#include <set>

namespace zk {

// Which guides of the tutorial run, and which are over.
class GuideManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    const std::map<int, int>& getGuideMap() const { return _running; } // guide to its step
    bool isGuideDone(int guideId) const { return _done.contains(guideId); }
    void addGuide(int guideId, int step = 1);
    void tempCloseAllGuide();
    // A developer can do without: none starts while this is set, or while the device says so.
    static inline bool LOCK_GUIDE = false;
    static constexpr std::string_view OverOnDevice = "client_over_guide";
    void createGuideFormList(); // starts what the player's tasks call for
    GuideConfig* getGuideCfg(int guideId) const;
    OperateConfig* getOperateCfg(int operateId) const;
    // The guide of the main task may stop unless somebody forbids it.
    void setCanStopMainTaskGuide(std::string_view key, bool on = false);
    bool canStopMainTaskGuide() const { return _forbidding.empty(); }

private:
    void onStepChange(const GuideStep& done);
    void onDone(int guideId);

    std::map<int, int> _running;
    std::set<int> _done;
    std::set<std::string, std::less<>> _forbidding;
};

} // namespace zk
