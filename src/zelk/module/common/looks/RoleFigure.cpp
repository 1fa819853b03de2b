/*
 * Builds a player's figure with its labels and runs its spine animation while the node is in the
 * running scene. show() fills the texts and stores career and looks, play() makes the spines from
 * what was stored, and stop() disposes them. Entering the scene calls play() and leaving it calls
 * stop(), so show() may come before or after the node enters.
 */
#include "module/common/looks/RoleFigure.h"

#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

constexpr Point Feet{0, -86}, Pedestal{0, -94}, Plate{0, 206};
constexpr Color Edge{20, 30, 38, 255};

} // namespace

RoleFigure::RoleFigure() {
    add<Sprite>("image/qichong_dizuo.png")->scale(.75f)->pos(Pedestal);
    _figure = add<Node>()->pos(Feet);
    add<Sprite>("#common2plist/beibao_jiaosemingzidi.png")->pos(Plate);
    _name = add<RichText>("", 20.f)->anchor(.5f, .5f)->pos(Plate);
    _guild = add<Label>("", 16.f, Palette::COLOR_NEW_12)->outline(Edge)->pos(Plate.x, Plate.y + 26);
    _spouse = add<Label>("", 16.f, Palette::COLOR_NEW_12)->outline(Edge);
}

void RoleFigure::addRename(Callback<void(Button*)> onTap) {
    add<Button>(ButtonImages{"image/cm_but_gaiming_normal.png"})->pos(Plate.x + 132, Plate.y)->onTap(std::move(onTap));
}

void RoleFigure::show(const PlayerRecord& player, const std::string& guildLine) {
    _name->set("#4e6070Lv." + std::to_string(player.getLevel()) + " " + player.getRoleName());
    _guild->text(guildLine);
    std::string spouse = player.getMarryRoleName();
    // The spouse's line sits 26 above the plate when there is no guild, and 48 above it when the
    // guild already takes the place at 26.
    _spouse->text(spouse.empty() ? "" : spouse + "的爱人")->pos(Plate.x, Plate.y + (guildLine.empty() ? 26 : 48));
    // Texts are refreshed on each call, but a running figure is rebuilt only when career or looks
    // differ.
    if (!_players.empty() && player.getCareer() == _career && player.looks() == _looks) return;
    _career = player.getCareer();
    _looks = player.looks();
    stop();
    // Off the screen the values are just kept, and entered() starts the figure from them later.
    if (isRunning()) play();
}

void RoleFigure::play() {
    // Career 0, as before the first show(), leaves nothing to play. A filled list means that the
    // figure is already there, and a second set would be stacked on it.
    if (!_career || !_players.empty()) return;
    _players = GameUtil::createRoleSpine(_figure, {.scale = 1.5f,
                                                   .career = _career,
                                                   .avatarId = _looks.avatarId,
                                                   .weaponId = _looks.weaponId,
                                                   .wingId = _looks.wingId,
                                                   .immYouId = _looks.immYouId,
                                                   .immYouFairyId = _looks.immYouFairyId});
}

void RoleFigure::stop() {
    // The list is emptied before its players are disposed, so play() can fill it again and a
    // repeated stop() does nothing.
    for (const auto& player : std::exchange(_players, {})) player->dispose();
}

} // namespace zk
