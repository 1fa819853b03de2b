#pragma once
#include "module/UIModule.h"
#include "protocol/Siege.h"
#include "tables/Values.h"

#include <array>

namespace zk {

class Button;
class Label;
class RichText;
class Sprite;
class Window;

// The screen of a siege of four cities: who holds them and their prizes, who is lord of the royal one, what the battle
// brings, and the way into it. Both sieges have one; they differ in what a side is, a guild or a server.
class SiegeScreen : public UIModule {
protected:
    enum { King = 4, Cities = 4 };

    struct Look {
        std::string_view texts;   // what the keys of its texts begin with
        std::string_view screens; // and those of its popups
        int icon = 0;             // on the main screen
        std::array<std::string_view, Cities> cities{}, titles{};
        std::string_view ownMark, otherMark; // of a city that somebody holds
        std::array<std::string_view, 2> captions{};
        float stageHeight = 0;
        bool isCross = false;
    };
    // What the records of both sieges have in common.
    struct Standing {
        SiegeState& state;
        bool &isParticipant, &isInspire;
        int& inspireCount;
        std::vector<SiegeCity>& cityList;
    };
    template <class Record> static Standing standingOf(Record& record) {
        return {record.state, record.isParticipant, record.isInspire, record.inspireCount, record.cityList};
    }

    explicit SiegeScreen(const Look& look) : _look(look) {}

    virtual Standing standing() const = 0;
    virtual bool isOwn(const SiegeCity& city) const = 0;          // his side holds it
    virtual bool isHeld(const SiegeCity& city) const = 0;         // anybody does
    virtual const std::vector<Reward>& battleRewards() const = 0; // of fighting
    virtual const std::vector<Reward>& inspireRewards() const = 0;
    virtual void updateEnterBtnInfo() = 0;
    virtual void onEnter() = 0;
    virtual void ask() = 0;                // for the record anew
    virtual void takeReward(int city) = 0; // of the day
    virtual void showReward(int city) = 0;
    virtual bool mayInspire() { return true; }
    virtual void sendInspire() = 0;
    virtual void showWinners() = 0;
    virtual bool hasToDo() const = 0; // for the red dot of its icon

    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

    std::string text(std::string_view key) const; // of this siege
    void open(std::string_view popup) const;
    void showWinner(int index, std::string_view guild, std::string_view name); // 0 the lord, 1 his spouse

    // What a refresh and the answers do.
    void refresh();
    void rewardTaken(int city);
    void inspired();
    void checkIcon();
    void enterCity(); // the chosen one, in a battle
    void closePopup();
    void onSelectCity(int city);

    const Look _look;
    Window* _window = nullptr;
    struct Winner {
        RichText *guild = nullptr, *name = nullptr;
        Node* place = nullptr; // where the figure stands
    };
    std::array<Winner, 2> _winners;
    Node* _stage = nullptr;  // theirs
    Node* _middle = nullptr; // between it and the rewards
    Button *_enter = nullptr, *_join = nullptr;
    Ref<Node> _popup; // over the screen

private:
    enum Way { None, Take, Show };
    struct City {
        Node* frame = nullptr;
        Sprite* mark = nullptr;
        Label* holder = nullptr;
        Button* reward = nullptr;
        Way way = None;
    };

    void onState(const GCAskCrossSiegeStatueRsp& siege);
    void askAgain();
    template <class... Args> void tell(std::string_view key, const Args&... args) const;
    void addStage();
    void showStrategy(int type);
    void addCity(Node* panel, int city);
    void showCity(int city);
    void setReward(City& city, std::string_view label, Way way);
    void showCityReward(int city);
    void onInspire();
    void doInspire();

    std::array<City, Cities> _cities;
    int _curIndex = 1;
    bool _hasChosen = false;  // it by himself
    int _repeatedAnswers = 0; // that are still to come, and leave him what he has chosen
    Button* _inspireButton = nullptr;
};

} // namespace zk
