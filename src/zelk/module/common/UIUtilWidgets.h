#pragma once
#include "engine/Action.h"
#include "engine/CheckBox.h"
#include "engine/Shapes.h"
#include "module/common/GameUtilNodes.h"

namespace zk {
class ListView;
}

// Pieces that screens put together from widgets: lists of rewards and links, portraits, previews, pointers and effects.
namespace zk::UIUtil {

inline constexpr std::string_view COMMON_BUTTON_SHOES = "#main2plist/cm_but_feixie_normal.png";

// ---- asking
void showComfirmAlert(std::string_view textOrKey, Callback<void()> onYes);
ColorLayer* addShowEffect(Node* node, Callback<void()> closeFunc, float opacity = 125); // a shield right behind a panel

// ---- lists
void addItemOnList(ListView* list, const RewardList& rewards, float gap = 10, float scale = 1); // appends cells
// A row with the title of each link that there is.
void setPathwayToListView(ListView* list, const std::vector<int>& source, Callback<void(int linkId)> callback);

// ---- pictures of players
std::string getPlayerHead(std::string_view playerId, bool usual, int career); // the portrait
std::string getPictureFrame(std::string_view playerId, bool usual, int career);
std::string getPlayerCareerIcon(int career);

// ---- previews beside a window. Whoever asked disposes them.
struct ShowTips {
    Node* node = nullptr; // nothing where there is nothing to show
    GameUtil::MoviePlayers players{};
    void dispose();
};
ShowTips createSpineShowTips(Node* parent, Point at, ItemId itemId, float height = 520);
ShowTips createRoleSpineShowTips(Node* parent, Point at, const GameUtil::RoleSpineOptions& figure, float height = 520);
ShowTips createFootmarkMovie(Node* parent, const MovieName& movie); // the trail of a footmark

// ---- effects and pointers
Node* createBtnEffect(Node* button); // a pulsing glow around it
struct FlyingIcons {
    ItemId itemId = 0;
    std::string iconUrl{}; // in its place; several files joined by "|" take turns
    int count = 1;         // at most 10 are shown
};
void showEffectTo(const std::vector<FlyingIcons>& entries, Node* layer, Point target, Point from);
enum class Tail { Left = 1, Right = 2 };
Node* createBubbleTalk(Node* parent, std::string_view text, Tail tail = Tail::Left); // its tip is its origin

struct NavigatorOptions {
    std::string_view file = "image/xinshouyindao_yindaojiantou3.png";
    int dir = 1; // turned by a quarter for each above 1
    std::string_view text{};
    Ref<Action> motion{}; // for ever; nudges along its direction without one
    std::string_view bgfile = "#common2plist/xinshouyindao_yindaoduihuakuang.png";
    float labelwidth = 125;
    float fontsize = 20;
};
Node* addNavigator(Node* container, Point at, const NavigatorOptions& options = {}); // the tutorial's pointer

} // namespace zk::UIUtil
