/*
 * Turns the player, a fashion, a skin or a suit into one plain Look, and plays that Look as movies
 * on a pedestal. show() compares it by value with the current one, and only a different one stops
 * what plays and starts anew. Whatever runs is a child of _stage with its players in _players,
 * which also tells play() whether it has started. Entering and leaving the screen start and stop
 * the same Look, so one that is set while off the screen waits for entered().
 */
#include "module/common/looks/LookShowcase.h"

#include "core/Tables.h"
#include "engine/AudioManager.h"
#include "engine/Sprite.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/ZelkUtil.h"
#include "module/util/UIUtil.h"
#include "protocol/Fashion.h"
#include "protocol/ObjDef.h"
#include "protocol/RoleProp.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr float FigureScale = 1.6f, RiderScale = 1.2f, ModelScale = .85f, PetScale = 1.3f;
constexpr Point Pedestal{0, -8}, CastWeapon{-130, 60}, Pet{126, -10}, Trail{0, 30}, Middle{0, 120};
constexpr int OnMount = 22; // how somebody sits there
constexpr std::uint32_t Shine = 0x94400004;
constexpr int Won = 2014, Footmarks = 100;

} // namespace

// ---- looks

LookShowcase::Look LookShowcase::Look::ofPlayer() {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // Without a record the look is empty, and its career of 0 keeps play() from making a figure.
    if (!human) return {};
    return {.career = human->getCareer(),
            .avatarId = human->getAvatarId(),
            .weaponId = human->getWeaponId(),
            .wingId = human->getFeatherId(),
            .immYouId = human->getImmYouId()};
}

LookShowcase::Look LookShowcase::Look::of(const FashionConfig& fashion) {
    // Starts from what the player wears and replaces just one part, the weapon or else the
    // clothes, with the image for his career.
    Look look = ofPlayer();
    (fashion.type == int(FashionType::Weapon) ? look.weaponId : look.avatarId) = fashion.imageOf(look.career);
    return look;
}

LookShowcase::Look LookShowcase::Look::of(const GrowthvaryConfig& skin) {
    if (skin.spineId.empty()) return {};
    // An index rather than a career: 1 for career 2, else 0. A skin with a single movie has it
    // clamped to 0, so both get that movie; the check for an empty list above keeps size() - 1
    // from wrapping around.
    std::size_t career = the<RoleManager>().getProp(RoleProp::career) == 2;
    const std::string& movie = skin.spineId[std::min(career, skin.spineId.size() - 1)];
    return skin.type == Footmarks ? Look{.footmark = movie} : Look{.model = movie};
}

// A figure that wears all that belongs to it.
LookShowcase::Look LookShowcase::Look::of(const VarySuitConfig& suit) {
    // A movie of the whole suit takes the place of a figure put together from its parts.
    if (!suit.spineId.empty()) return {.model = suit.spineId};
    // Only the career comes from the player. What the suit doesn't name stays 0 and isn't shown,
    // even if he wears something there.
    Look look{.career = ofPlayer().career};
    for (auto [part, type] : suit.condition) {
        // Type 0 marks a part as a fashion; any other type is looked up among the skins. Parts
        // that no table knows are passed over.
        if (!type) {
            const FashionConfig* fashion = require<FashionConfig>().find(part);
            if (!fashion) continue;
            (fashion->type == int(FashionType::Weapon) ? look.weaponId : look.avatarId) = fashion->imageOf(look.career);
        } else if (const GrowthvaryConfig* skin = require<GrowthvaryConfig>().find(part)) {
            switch (type) {
            case GrowthSystemType::E_MOUNT: look.mountId = skin->avatar1; break;
            case GrowthSystemType::E_ROLE_WING: look.wingId = skin->avatar1; break;
            case GrowthSystemType::E_FA_QI: look.castWeaponId = skin->avatar1; break;
            case GrowthSystemType::E_PET: look.petId = skin->avatar1; break;
            case GrowthSystemType::E_SHEN_BING: look.weaponId = skin->avatar1; break;
            // Goes through of() for the movie that fits the career; it stays empty if the skin
            // itself isn't of the Footmarks type.
            case Footmarks: look.footmark = of(*skin).footmark; break;
            }
        }
    }
    return look;
}

// ---- the pedestal

LookShowcase::LookShowcase() {
    add<Sprite>("image/qichong_dizuo.png")->pos(Pedestal);
    _stage = add<Node>();
}

void LookShowcase::show(const Look& look) {
    if (look == _look) return;
    // The old movies go before the new look is stored, and the new one starts here only on the
    // screen; otherwise entered() does it.
    stop();
    _look = look;
    if (isRunning()) play();
}

void LookShowcase::play() {
    // Players still held mean that the look already runs, and a second start would put every movie
    // there twice.
    if (!_players.empty()) return;
    // Stays null without a mount or when no art is found for it; the figure then stands at the
    // usual scale and no mount is drawn.
    const MovieLook* mount = _look.mountId ? MovieArt::look(_look.mountId) : nullptr;
    if (_look.career) {
        float scale = mount ? RiderScale : FigureScale;
        // The seat height is multiplied by the rider's scale, the same that the mount is drawn
        // with below, so the two stay fitted together.
        auto* rider = _stage->add<Node>()->pos(0, mount ? mount->seat * scale : 0);
        // This assigns the whole list while the movies below are appended to it, so the figure has
        // to come first.
        _players = GameUtil::createRoleSpine(rider, {.scale = scale,
                                                     .career = _look.career,
                                                     .avatarId = _look.avatarId,
                                                     .weaponId = _look.weaponId,
                                                     .wingId = _look.wingId,
                                                     .immYouId = _look.immYouId,
                                                     .action = mount ? OnMount : ObjAction::STAND});
    }
    auto add = [this](const MovieName& movie, Point at, float scale, int order) {
        _players.push_back(ZelkUtil::playMovie({.movieName = movie,
                                                .parent = _stage,
                                                .x = at.x,
                                                .y = at.y,
                                                .loopTime = -1,
                                                .scaleX = scale,
                                                .scaleY = scale,
                                                .zorder = order}));
    };
    // Order -2 puts the mount behind the rider, and the trail at -3 lies behind both.
    if (mount) add(_look.mountId, {}, RiderScale, -2);
    if (_look.petId) add(_look.petId, Pet, PetScale, 5);
    if (_look.castWeaponId) add(_look.castWeaponId, CastWeapon, PetScale, 5);
    if (!_look.model.empty()) add(_look.model, {}, ModelScale, 0);
    if (_look.footmark.empty()) return;
    auto trail = UIUtil::createFootmarkMovie(_stage, _look.footmark);
    trail.node->pos(_look.career ? Point{0, -14} : Trail)->z(-3);
    // The trail's players join the others, so that stop() disposes them too.
    _players.insert(_players.end(), trail.players.begin(), trail.players.end());
}

void LookShowcase::stop() {
    // The exchange leaves _players empty, which lets the next play() pass its check.
    for (const auto& player : std::exchange(_players, {})) player->dispose();
    _stage->removeChildren();
}

void LookShowcase::cheer() {
    the<AudioManager>().playAudio(Won);
    // The sound is played even off the screen, the movement and the shine only on it.
    if (!isRunning()) return;
    UIUtil::ranScaleAction(_stage);
    // A child of the showcase and not of _stage, so a show() soon after doesn't clear it away; it
    // removes itself at its end.
    ZelkUtil::playMovie({.movieName = Shine,
                         .parent = this,
                         .x = Middle.x,
                         .y = Middle.y,
                         .playEndRemove = true,
                         .useBlend = true,
                         .zorder = -1});
}

} // namespace zk
