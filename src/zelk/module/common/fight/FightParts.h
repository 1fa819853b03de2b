#pragma once
#include "engine/Button.h"
#include "module/BasePage.h"
#include "tables/Values.h"

#include <array>
#include <optional>

// What the pages beside a fight are made of: each is drawn downward from its upper left corner.
namespace zk {

class Label;
class ListRow;
class ListView;
class ProgressBar;
class RichText;
class Sprite;
struct RoleValueEvent;

using TapFunc = Callback<void(Button* target)>;

namespace FightLook {
inline constexpr Color Edge{20, 30, 38, 255};
inline constexpr float Width = 260, Side = 12;
Color rankColor(int rank);                           // the first three have one of their own
std::string percent(double value, int decimals = 1); // of 100
Label* word(Node* to, std::string_view text, Point at, float fontSize = 16, Color color = {});
RichText* line(Node* to, std::string_view text, Point at, float fontSize = 16); // from its left end
Button* help(Node* to, Point at, TapFunc onTap);
} // namespace FightLook

// Base of these pages: a dark ground that takes all touches that fall on it.
class FightPage : public BasePage {
public:
    using BasePage::BasePage;
    void setPosition(float x, float y) { pos(x, y); }
    static std::int64_t expGained(const RoleValueEvent& change, int reason); // 0 where it was another

protected:
    Node* addGround(float height);
    Node* addTitle(float height = 34); // the strip at its top
};

// The life that a boss has left, and the way to it.
class BossLife : public NodeOf<BossLife> {
public:
    BossLife(std::string_view go, TapFunc onGo, float width = 160);
    void set(double percent);

private:
    ProgressBar* _bar;
    Label* _text;
};

struct HurtRank {
    int rank = 0; // 0 shows nothing
    std::string name{};
    std::string hurt{};  // share in percent, without the sign
    bool isTeam = false; // the name is its leader's
};

// Who has hurt the boss most, under the heads of its columns.
class HurtRanks : public NodeOf<HurtRanks> {
public:
    using Heads = std::array<std::string, 3>;
    HurtRanks(float width, float height, const Heads& heads);
    void set(std::vector<HurtRank> ranks, bool marksOwner = false); // whom the boss belongs to: the first
    int count() const { return int(_ranks.size()); }

private:
    void fillRow(ListRow& row);

    std::vector<HurtRank> _ranks;
    float _width;
    bool _marksOwner = false;
    ListView* _list;
};

struct SceneBoss {
    std::uint32_t bossId = 0;
    double hpRate = 0; // 0 to 1
    std::string name{};
};

// Several bosses with their life and the way to each. The button is named by the boss's id.
class BossList : public NodeOf<BossList> {
public:
    BossList(float height, TapFunc onGo, bool tellsLevel = true);
    void set(std::vector<SceneBoss> bosses);           // all of them anew
    void update(const std::vector<SceneBoss>& bosses); // from the first on; further ones stay
    void
    updateText(const std::map<std::uint32_t, std::string>& texts); // in place of the life, such as when one is back

private:
    void fillRow(ListRow& row);

    std::vector<SceneBoss> _bosses;
    std::map<std::uint32_t, std::string> _texts; // in place of a life, until it has one again
    TapFunc _onGo;
    bool _tellsLevel;
    ListView* _list;
};

} // namespace zk
