#pragma once
#include "base/SecondsLeft.h"
#include "module/PageHost.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/MainModule/InfoPage/ServerBattleInfoPage.h"
#include "protocol/Siege.h"

#include <vector>

namespace zk {

struct GCPlayerAttrBroadcast;
struct GCPlayerDataUpdata;
struct GCPlayerReliveRsp;

// One of the four cities that are fought over. In an outer one the sides strike at its totem; whoever holds the city
// may go on to the royal one. There somebody tames the divine beast, and is hunted by all others. A side is a guild in
// the local siege and a server in the other: each panel tells of its own, in the words of this one.
class CityBattlePanel : public CopyInfoUI {
public:
    void dispose() override;

protected:
    struct King {
        int totems = 0;     // that still stand
        PlayerId tamerId{}; // who has tamed the beast
        bool isTamed = false;
        bool isOwn = false;  // he is of the player's side
        std::string tamer{}; // his name, as it is shown
        std::string tamerGuild{};
        std::int64_t shield = 0; // that he begins with
        std::int64_t startTime = 0;
    };
    struct City {
        double totemRate = 0;
        std::vector<CityBattleData::Rank> ranks{}; // best first
        std::int64_t startTime = 0;
    };

    void initUI() override;
    void registerAll(bool isRegister) override;

    // ---- what the two sieges differ in
    virtual std::vector<SiegeCity>& cities() = 0; // the record of the siege itself
    virtual int curSceneId() = 0;
    virtual void askState(bool isKing) = 0;
    virtual std::string_view infoPage() const = 0;
    virtual std::string_view ranking() const = 0; // screen with all sides
    virtual bool isHeld(const SiegeCity& city) const = 0;
    virtual bool isOwnCity(const SiegeCity& city) const = 0;
    virtual void fillHolder(const SiegeCity& city) = 0; // into _data
    virtual void openBonus() {}

    SiegeCity& city() { return cities()[std::size_t(_city)]; }
    bool isKing() const { return _city == 3; }
    static CityBattleData::Rank rank(int place, std::string name, double hurt, bool isSelf);
    void onKing(const King& king);
    void onCity(const City& state); // whose holder stands in its record already
    void onCitiesChange();
    void walkTo(MapPos place, std::string_view reason);

    CityBattleData _data;

private:
    void update();
    void goToTotem() { walkTo(city().totemPos, "find_totem"); }
    void goToGate();
    void goToTamer();
    void addGate();

    void onRevived(const GCPlayerReliveRsp&);
    void onAttributes(const GCPlayerAttrBroadcast& attributes);
    void onOwnAttributes(const GCPlayerDataUpdata& player);
    void setShield(const PropMap& attributes);
    void onBeast(bool rides);

    void countDown(std::int64_t startTime);
    void drawTime();
    void endCountDown();

    int _city = 0; // its place in the list
    PlayerId _tamer;
    Callback<void()> _action; // of the button in the royal city
    SecondsLeft _secondsLeft;
    Ref<Node> _time;
    Ref<ServerBattleSkillPage> _skills;
    PageHost _pages;
};

} // namespace zk
