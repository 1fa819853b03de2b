#pragma once
#include "base/Format.h"
#include "engine/DigitText.h"
#include "engine/Movie.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/MoneyBar.h"
#include "tables/Values.h"

// Helpers that make nodes for the game's own things: numbers, rewards, figures.
namespace zk::GameUtil {

using zk::updateMoney;

// A number or a short text in digit pictures, in place of what the node held. The node takes its size; digits run from
// its left edge.
DigitText* drawDigits(Node* node, std::string text, NumCol font, float gap);
template <class T> DigitText* numToPic(Node* node, const T& value, NumCol font, float gap = 0, bool showAdd = false) {
    return drawDigits(node, (showAdd ? "+" : "") + format("%s", value), font, gap);
}

// Exactly these rewards as item cells in a row that starts at the node. The caller keeps the cells between calls.
void updateItemList(Node* node, std::vector<Ref<ItemCell>>& cells, const RewardList& rewards, float scale = 1);
void setItemCellShowStar(ItemCell* cell, int stars); // its tips then show them too; another item takes them away

using MoviePlayers = std::vector<Ref<MoviePlayer>>;

// What a figure wears; what is missing is as usual.
struct RoleSpineOptions {
    float scale = 1;
    int career = 1;
    MovieName avatarId{}, weaponId{}, wingId{}, immYouId{}, immYouFairyId{}, mountId{}, petId{};
    int action = 2; // stands
};
// A player's figure, playing in the node. Whoever asked disposes every player.
MoviePlayers createRoleSpine(Node* node, const RoleSpineOptions& options);

struct SpineOrMovieOptions {
    std::string_view spineName{}; // a skeletal figure, where there is one of that name
    MovieName movieName{};        // else this movie; without one spineName names it
    float x = 0;
    float y = 0;
    float scale = 1;
    int direction = 0;
    MovieName effectName{}; // played around it
};
struct ModelPlayers {
    Ref<MoviePlayer> model, effect; // without an effect that is empty
    void dispose();
};
ModelPlayers createSpineOrMovie(Node* parent, const SpineOrMovieOptions& options);

struct PropIcon {
    std::string icon{};
    std::string name{};
    std::string text{};
    float fontSize = 18;
    Color color{};
};
Node* createPropIconNode(Node* parent, const std::vector<PropIcon>& entries); // icons with their amounts in one line
Node* getPlotBossTitleNode(Node* parent, int titleId); // a title's picture; nothing for an unknown one
std::vector<float> getFullScreeCenterPosList(const std::vector<float>& widths); // middles of columns around the centre

void toMainCity();
// Runs the function once after the delay. An owner has one such call: a new one replaces it, an empty one drops it.
void dealDelayHandler(Disposable* owner, Callback<void()> function = {}, double delayTime = .1);

} // namespace zk::GameUtil
