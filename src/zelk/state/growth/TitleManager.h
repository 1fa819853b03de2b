#pragma once
#include "core/Processable.h"
#include "protocol/Realm.h"
#include "state/item/BagManager.h"
#include "tables/Role.h"

#include <set>

namespace zk {

// The titles that the player holds, and the skills that they grant.
class TitleManager : public BaseManager {
public:
    static constexpr int SpecialTitle = 10000; // greater keys are those of the plot bosses

    void registerAll(bool isRegister) override;
    void clear() override;

    TitleConfig* getCfgKeyList(int titleId) const;
    int getcurAdornType() const; // the worn one, 0 none
    int getSpecialTitleFla() const { return SpecialTitle; }
    const TitleRecord* getSeverData(int key) const; // nothing for one that he does not hold

    // By type: 1 those of activities, 2 honours, 3 those of the plot bosses, of whom each is worth more than the last.
    static constexpr int PlotBoss = 3;
    struct Type {
        int type = 0;
        std::string name;
    };
    std::vector<Type> getTitleTypeList() const;
    int getTitleTypeByIndex(int place) const;                      // from 1
    std::vector<TitleConfig*> getTitleTypeMapData(int type) const; // by key
    // Keys, held ones first. Those of plot bosses are only listed once they are won: a page of their own shows the way.
    std::vector<int> getCfgDataList(bool ownedOnly, int type) const;
    std::vector<ItemAttr> getAttrList(int type = 0) const; // what held ones give together, 0: all
    std::vector<ItemAttr> getPlotBossAttrList() const { return getAttrList(PlotBoss); }
    double getTitleAddPower(int type = 0) const { return BagManager::power(getAttrList(type)); }
    bool isUnLockPlotBoss(int key) const { return getSeverData(key); }
    int getMaxTitleId() const; // the highest of the plot bosses that he holds, or else the first one
    void requestOnorOff(bool on, int key = 0) { request(CGAdornTitleReq{on ? key : 0}); }
    // Those that he has got since the start of the game and has not looked at. One that he sees stays new until he
    // turns away from the list.
    bool checkIsNew(int key) const { return _new.contains(key); }
    bool hasUnseen(int type = 0) const; // 0: of any type
    void showCangetIcon(bool show);     // the mark on the main screen that tells of a new one
    void addLooked(int key) { _looked.insert(key); }
    void flushLooked();

    // Skills by their type.
    int getCurTitleSkillLevel(int type) const; // 0 not learnt
    int getTitleSkillMaxLevel(int type) const;
    std::string getTitleSkillSource(int type, int level) const; // how the title that grants it is won

private:
    void onGCTitleDataRsp(const GCTitleDataRsp& all);

    std::map<int, TitleRecord> _titles;
    std::set<int> _new, _looked;
    bool _isKnown = false;
};

} // namespace zk
