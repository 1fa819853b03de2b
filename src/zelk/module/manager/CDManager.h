#pragma once
#include "core/Processable.h"
#include "engine/Node.h"
#include "protocol/Player.h"

#include <map>
#include <set>

namespace zk {

struct SkillIdEvent;

// Shows the cooldown of a skill or an item: a cell that is registered for one gets a sweep that runs down on it.
class CooldownCell {
public:
    virtual ~CooldownCell() = default;
    virtual Node* cdNode() = 0; // the cell itself
    // Takes the sweep in where it wants it. True keeps it for the next cooldown, false has it removed at the end.
    virtual bool addCDEffect(Node* effect, double cd) = 0;
    virtual void updateCD(double) {} // milliseconds left, at each tick
    virtual void removeCDEffect() {} // the sweep has been removed
    virtual Size getCDEffectSize() = 0;
    virtual std::string_view getCDEffectStr() { return "image/zhujiemian_jinengcd.png"; }
};

// The cooldowns of one player or other object: of skills, items, and the groups that these share. Times are
// milliseconds; all three kinds of ids lie in one map.
class CDObjManager : public Disposable {
public:
    void startCD(std::int64_t skillType);
    void startItemCD(std::int64_t itemType);
    void notifyCD(std::int64_t cdId, double cd, double startTime, bool useCDEffect);
    bool checkCDOver(std::int64_t cdId) const; // of its own and its group's, the longer one counts
    void registerCDNotify(std::int64_t cdId, CooldownCell* cell);
    void unRegisterCDNotify(std::int64_t cdId, CooldownCell* cell);
    bool addSkillToCommonCDMap(std::int64_t cdId); // false for an unknown skill or item
    void clearCdList(const std::vector<std::int64_t>& cdList);
    static bool isCommonCDId(std::int64_t cdId) { return getCommonCd(cdId) > 0; }
    static double getCommonCd(std::int64_t cdId); // length of a group's, 0 for no group

private:
    struct Info {
        double startTime = 0, cd = 0;
    };
    struct Member {
        std::int64_t group = 0;
        int registrations = 0;
    };
    const Info* find(std::int64_t cdId) const;
    const Info* longest(std::int64_t cdId) const;
    void startEffects();
    void startEffect(std::int64_t cdId);

    std::map<std::int64_t, Info> _cdInfos;
    std::map<std::int64_t, std::set<CooldownCell*>> _cells;
    std::map<std::int64_t, Member> _members;
    std::vector<std::int64_t> _toStart; // on the next frame
};

// Starts the cooldowns of the player's skills and items as he uses them. Others are started by who uses them.
class CDManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    CDObjManager& getInstance(std::string_view objId); // made on first request

private:
    void onCast(const SkillIdEvent& skill);
    void onItemChange(const GCItemChangeNotify& change);

    std::map<std::string, Ref<CDObjManager>, std::less<>> _instances;
};

} // namespace zk
