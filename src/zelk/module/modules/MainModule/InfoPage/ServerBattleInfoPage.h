#pragma once
#include "engine/text/TextLayout.h"
#include "events/Combat.h"
#include "module/common/fight/FightParts.h"

namespace zk {

class ProgressTimer;

// A battle over four cities, between servers or between the guilds of one. What is missing stays as it is.
struct CityBattleData {
    struct Rank {
        std::string rank{}, server{}, hurt{}; // texts
        bool isSelf = false;
    };

    // One of the outer cities, with its totem
    std::optional<double> hpRate{};          // that the totem has left, 0 to 1
    std::optional<std::string> serverName{}; // who holds the city: a server
    std::int64_t serverId = 0;               // 0 for nobody
    std::optional<std::string> gangName{};   // or a guild, in the royal city that of the tamer
    std::string gangId{};                    // "0" for none
    std::optional<std::vector<Rank>> rankList{};
    TapFunc enterFirstCity{};
    TapFunc gangAddonFunc{};

    // The royal city, with its divine beast
    std::optional<std::vector<TextRun>> txtMap{}; // how it stands
    std::optional<std::string> txt{};             // what to do
    std::optional<std::string> name{};            // who tames it
    std::optional<int> curShieldNum{};
    int maxShieldNum = 10;
    std::optional<std::string> btnText{}; // of what findFunc does

    TapFunc findFunc{};
    TapFunc showRankFunc{};
    float height = 240; // of the page between servers
};

// The city that the player stands in. One page shows one of the two views for its whole life.
class ServerBattleInfoPage : public FightPage {
public:
    using FightPage::FightPage;
    void showNormalPage();
    void showKingPage();
    void updateNormalPage(const CityBattleData& data);
    void updateKingPage(const CityBattleData& data);

protected:
    void doLoad(const Data& loadData) override;
    virtual bool isLocal() const { return false; } // between guilds

private:
    std::string text(std::string_view key) const; // of either battle
    void addTotem();
    void addRanks();
    void addShield(float y);
    void fillRanks(const std::vector<CityBattleData::Rank>& ranks);
    Button* addButton(const ButtonImages& images, std::string_view label, float x, float y, TapFunc onTap);

    CityBattleData _data;
    ProgressBar *_hp = nullptr, *_shieldBar = nullptr;
    Label *_hpText = nullptr, *_owner = nullptr, *_todo = nullptr, *_tamer = nullptr, *_gang = nullptr,
          *_shieldText = nullptr;
    RichText* _headline = nullptr;
    Node *_ranks = nullptr, *_shield = nullptr;
    Button *_enter = nullptr, *_find = nullptr;
};

class LocalBattleInfoPage : public ServerBattleInfoPage {
public:
    using ServerBattleInfoPage::ServerBattleInfoPage;

protected:
    bool isLocal() const override { return true; }
};

// The skills of the divine beast, for who rides it.
class ServerBattleSkillPage : public BasePage {
public:
    using BasePage::BasePage;
    void updatePage() {}

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void onUnload() override;

private:
    void onCoolDown(const SkillIdEvent& skill);

    struct Skill {
        Button* button = nullptr;
        Ref<ProgressTimer> cooldown;
    };
    std::map<int, Skill> _skills;
};

} // namespace zk
