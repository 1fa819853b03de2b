#pragma once
#include "module/common/fight/FightParts.h"
#include "module/common/item/ItemCell.h"

namespace zk {

struct OwnScore {
    int score = 0;
    int nextScore = 0;              // of the prize that he is working towards
    std::vector<Reward> itemList{}; // that prize
};

// A page with two tabs over views of the same data. A view is built when it is first drawn and goes with the next one.
// Each kind of page numbers its own from 2; 0 is none yet.
class ScorePage : public FightPage {
public:
    using FightPage::FightPage;

protected:
    enum View { None, Personal };
    void addTabs(std::string_view first, TapFunc onFirst, std::string_view second);
    bool begin(int view, bool hasData); // whether it has to be built first; nothing is left of a view without data
    void fillOwn(const OwnScore& own);
    void redraw(int view) { _view = view, draw(); }
    virtual void draw() = 0;

    int _view = None;
    Button* _first = nullptr;
    Node* _content = nullptr;

private:
    int _drawn = None;
    Label *_score = nullptr, *_next = nullptr, *_nextWord = nullptr;
    Node* _prize = nullptr;
    std::vector<Ref<ItemCell>> _cells;
};

struct BattleInfoData {
    struct Leader {
        std::string name{};
        PlayerId playerId{};
    };
    std::optional<OwnScore> geren{};
    // By camp, from 1001 on. What is missing stays as it is.
    std::optional<std::array<std::optional<int>, 3>> zhenying{};
    std::optional<std::array<std::optional<Leader>, 3>> mingjiang{};
    Callback<void(const PlayerId&)> chaseFunc{};
};

// The battlefield of three camps: the player's own score, the camps', or the best player of each, who can be chased.
class BattleInfoPage : public ScorePage {
public:
    using ScorePage::ScorePage;
    void updatePage(const BattleInfoData& data) { _data = data, draw(); }

protected:
    void doLoad(const Data& loadData) override;
    void draw() override;

private:
    enum { Leaders = Personal + 1, Camps };
    void onSwitch();
    void fillCamps();
    void fillLeaders();
    Label* addCamp(int camp, float y, float x);

    std::optional<BattleInfoData> _data;
    int _lastWide = Camps; // the last of the views about all camps
    std::array<Label*, 3> _rows{};
    std::array<Button*, 3> _chase{};
};

struct SiegeInfoData {
    struct Row {
        int rank = 0;
        std::string name{};
        int score = 0;
    };
    struct Gangs {
        double hp = 0;                                // that the flag has left, in percent
        std::array<std::optional<Row>, 4> rankList{}; // the best three guilds and his own
    };
    std::optional<OwnScore> geren{};
    std::optional<Gangs> xianmeng{};
};

// The siege: the player's own score, or the guilds' and what is left of the flag.
class SiegeInfoPage : public ScorePage {
public:
    using ScorePage::ScorePage;
    void updatePage(const SiegeInfoData& data) { _data = data, draw(); }

protected:
    void doLoad(const Data& loadData) override;
    void draw() override;

private:
    enum { Gangs = Personal + 1 };
    void fillGangs(const SiegeInfoData::Gangs& gangs);

    std::optional<SiegeInfoData> _data;
    RichText* _flag = nullptr;
    Node* _rows = nullptr;
};

} // namespace zk
