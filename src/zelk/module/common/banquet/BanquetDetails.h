#pragma once
#include "module/UIModule.h"
#include "tables/Homeland.h"

#include <optional>

namespace zk {

class Button;
class EditBox;
class ItemCell;
class Label;
class RichText;
class Sprite;
class Sprite9;

// What a player may write as a theme: eight wide characters or sixteen narrow ones. Longer ones are cut, and much
// longer ones are told to be.
std::string tidyTheme(std::string_view typed);

// A time that can be booked: its label, a button while it is free, a word otherwise.
class BanquetSlot : public NodeOf<BanquetSlot> {
public:
    BanquetSlot(float fontSize, Callback<void()> onBook, Callback<void()> onWord);
    BanquetSlot* set(std::string_view time, std::string_view word, std::string_view ground, bool canBook);

private:
    Sprite9* _ground;
    Label* _time;
    Button* _book;
    Sprite* _word;
};

// A grade of banquets with what it brings, its theme and who is invited. Times to book stand at the right.
class BanquetDetails : public UIModule {
protected:
    static constexpr Size Side{399, 470};
    void build() override;
    void registerAll(bool isRegister) override;
    void fill(int index, const BoozeGrade& grade);
    virtual void showDay();              // it is another one, or has just been opened
    Node* side() const { return _side; } // content counts from its middle
    // A day's times in two columns.
    Node* addDay(std::string_view label, float height, int slots, float fontSize, std::vector<BanquetSlot*>& to,
                 Callback<void(int slot)> onBook, Callback<void(int slot)> onWord);

    const std::string& theme() const { return _theme; }
    int inviteFriendFlag() const { return _friends; }
    int inviteGangFlag() const { return _guild; }

private:
    void addRewards(Node* left);
    void addTheme(Node* left);
    void addInvitations();
    void setTheme(std::string theme);

    Label* _date = nullptr;
    Node *_side = nullptr, *_tables = nullptr, *_guests = nullptr;
    Sprite *_picture = nullptr, *_title = nullptr;
    RichText* _themeText = nullptr;
    EditBox* _input = nullptr;
    ItemCell* _cells[4]{}; // for booking, for guests, for the host
    std::string _theme, _lastTheme;
    bool _friends = true, _guild = true;
};

// Asks before a banquet is booked: what, and for how much.
struct BanquetQuestion {
    std::string what;
    Price cost;
    Callback<void()> onYes, onNo;
};
void addBanquetQuestion(Node* to, const BanquetQuestion& question);
// Whether he can pay, and then the call.
void payBanquet(const Price& cost, Callback<void()> pay);

} // namespace zk
