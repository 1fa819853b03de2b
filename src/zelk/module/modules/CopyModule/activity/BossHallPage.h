#pragma once
#include "core/Tables.h"
#include "events/World.h"
#include "module/BasePage.h"
#include "protocol/Boss.h"
#include "protocol/Player.h"
#include "tables/Boss.h"

namespace zk {

class Button;
class Countdown;
class ItemCell;
class Label;
class ListRow;
class ListView;
class MoviePlayer;
class RewardRow;
class RichText;
class TabRow;

// A page of the hall of activities with bosses: a list with how they stand, the figure of the chosen one, what it may
// drop, and the way to it. Pages differ in where their bosses come from and in what it takes to go there.
class BossHallPage : public BasePage {
public:
    void load(const Data& loadData = {}) override;
    void unload() override;

protected:
    struct Boss {
        std::uint32_t id = 0;
        int sceneId = 0;
        int level = 0; // that it takes; what kind of level is the page's affair
        std::string name{}, need{};
        bool isTooStrong = false; // he doesn't meet the need
        std::vector<Reward> drops{};
        bool isCross = false;
        std::string refreshText{}; // for one that is back at a fixed hour
        std::string picture{};     // behind its row
        bool isDead = false;
        std::string state{};
        double backAt = 0; // by the client's clock, 0 when it is there or nobody knows
    };
    // Words are pictures or keys of texts.
    struct Look {
        std::string_view enter;                                           // on the button
        std::string_view hint{};                                          // below the list
        bool hasScore = false;                                            // boss score and fatigue stand above
        std::string_view ruleTitle{}, rule{}, ruleWord{};                 // behind the question mark, and beside it
        std::vector<std::string> tabs{};                                  // groups of bosses
        std::string_view title{};                                         // above the figure
        std::string_view drops = "word/shijieboss_zi_diaoluojiangli.png"; // above what it may drop
        std::string_view dead = "word/shijieboss_yijisha.png";            // over a fallen one
        bool isUpright = false;                                           // the name, beside the figure
    };
    BossHallPage(Node* container, Look look);

    virtual void showGroup(int group) = 0; // from 1: gives the bosses to showBosses and asks how they stand
    virtual void enterClicked(const Boss& boss) = 0;
    virtual std::string limit(const Boss&) const { return {}; } // why he can't go there; the button is grey then
    virtual bool canEnter(const Boss& boss) const { return limit(boss).empty(); }
    virtual void fillState(ListRow& row, const Boss& boss, Point rightEnd); // when it is there
    virtual void chosenShown(const Boss*) {}                                // another one, or nothing
    void registerAll(bool isRegister) override;

    void showBosses(std::vector<Boss> bosses, int chosen); // chosen from 1
    // 0 there; -1 back at its fixed hour; else seconds until it is back. Others keep what they had.
    void showStates(const std::map<std::uint32_t, int>& states);
    static void setStates(std::vector<Boss>& bosses, const std::map<std::uint32_t, int>& states);
    RichText* need() const { return _need; } // beside the button
    Button* enterButton() const { return _enter; }
    Label* dropNote() const { return _dropNote; } // beside the heading of the drops
    void choose(int index);
    std::vector<Boss>& bosses() { return _bosses; }
    const Boss* chosen() const;
    int group() const { return _group; }
    bool isTired() const; // his fatigue has still to cool down
    void refresh();

    bool refuse(std::string_view tip) const;  // and says so; always false
    bool isElsewhere(const Boss& boss) const; // tells him when he stands there already
    void ask(std::string_view alertType, const std::string& question, int sceneId, bool canSilence);
    void enter(const EnterWorldEvent& to);

    template <class Row> static std::vector<Boss> bossesOf() {
        std::vector<Boss> bosses;
        for (const auto& [key, row] : require<Row>()) bosses.push_back(bossOf(std::uint32_t(key.number), row));
        sort(bosses);
        return bosses;
    }
    static int lastFor(const std::vector<Boss>& bosses, std::int64_t level); // the best he can fight, else the first

private:
    static Boss bossOf(std::uint32_t id, const BossConfig& row);
    static void sort(std::vector<Boss>& bosses);
    void addList();
    void addDetails();
    void addScore();
    void fillRow(ListRow& row);
    void showChosen();
    void showFigure(std::uint32_t monsterId);
    void showScore();
    void onRule();
    void onFatigue(const GCBossFatigueCdRsp& answer);
    void onPlayerData(const GCPlayerDataUpdata& change);

    const Look _look;
    std::vector<Boss> _bosses;
    int _chosen = 0, _group = 1;
    ListView* _list = nullptr;
    TabRow* _tabs = nullptr;
    Node *_figurePlace = nullptr, *_risk = nullptr;
    RewardRow* _drops = nullptr;
    Button* _enter = nullptr;
    Label *_name = nullptr, *_score = nullptr, *_dropNote = nullptr;
    RichText* _need = nullptr;
    Countdown* _fatigue = nullptr;
    Ref<MoviePlayer> _figure;
};

} // namespace zk
