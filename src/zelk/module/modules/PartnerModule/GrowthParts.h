#pragma once
#include "engine/Button.h"
#include "engine/ProgressBar.h"
#include "module/common/GameUtilNodes.h"
#include "tables/Growth.h"

// Pieces that the pages of growth systems are made of.
namespace zk {
class Countdown;
class Label;
} // namespace zk

namespace zk::growth {

// How a system looks on a level.
struct Form {
    std::string spineName{}, name{};
    std::vector<std::string> levelPic{}; // digits of its step
};
Form formOf(const GrowthConfig& row); // for the player's career
// The form on a page of that size, with its name above it. Whoever asked disposes the model.
GameUtil::ModelPlayers addForm(Node* page, Size room, const Form& form);

// An attribute that a level gives, and what the next one adds.
struct Prop {
    int key = 0;
    std::string name{}, value{}, gain{};
};
std::vector<Prop> propsOf(const GrowthData* system, bool withGains = true);
Node* addProp(Node* to, const Prop& prop, float y); // the part with the gain; nothing without one

// "2阶5星奖励" for advancing to that level, or "Lv.15奖励" where steps and stars don't count.
std::string giftTitle(int type, int level);

// The button of a skill or a pill.
Button* addIconButton(Node* to, Point at);
void setIcon(Button* button, std::string_view picture);

// Under a form: it is worn, or a button puts it on.
class WearSign : public NodeOf<WearSign> {
public:
    WearSign();
    WearSign* onWear(Callback<void()> handler);
    void show(bool isWorn, std::string_view worn, std::string_view wear);
    Button* button() const { return _wear; }

private:
    Label* _worn;
    Button* _wear;
};

class BlessingBar : public NodeOf<BlessingBar> {
public:
    explicit BlessingBar(float width = 330);
    void show(std::int64_t value, std::int64_t most);
    void showAddon(std::int64_t addon, bool isLucky); // floats over it, larger with luck

private:
    ProgressBar* _bar;
    Label* _label;
};

void showSuccess(Node* at); // a level has been reached

// Tells that what raising a system takes is missing, and offers it.
void offerMaterial(int type, bool withOffer = true);

// Until when the blessing of a system lasts, if it runs out at all.
void showBlessingTime(Countdown* to, int type, std::string_view before = {});

} // namespace zk::growth
