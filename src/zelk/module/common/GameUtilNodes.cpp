/*
 * Builds pieces that screens share: numbers in digit pictures, rows of rewards, figures put
 * together from several movies, and lines of icons with text. The builders hang their nodes on one
 * the caller passes in. drawDigits and updateItemList can run again on the same node and reuse
 * what they made before, while the others add something new at each call. Figures come back as
 * movie players, and the caller has to keep these to dispose them.
 */
#include "module/common/GameUtilNodes.h"

#include "base/Resources.h"
#include "core/MovieTables.h"
#include "core/SchedulerCaller.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/MovieArt.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "module/common/ZelkUtil.h"
#include "tables/Item.h"

namespace zk::GameUtil {
namespace {

constexpr std::string_view DigitsName = "digits";
constexpr float CellStep = 87;
constexpr int MainCity = 1001;
// Career 2 picks the second look; every other value falls to the first, so the index stays in
// range.
constexpr std::uint32_t UsualLooks[] = {0x10110001, 0x10120001}; // by career
constexpr float PropIconSize = 34, PropGap = 18;

} // namespace

DigitText* drawDigits(Node* node, std::string text, NumCol font, float gap) {
    // The old digits are reused only when they are the sole child. With a second child beside them
    // the node is emptied and they are made anew, so nothing else stays below the number.
    auto* digits = node->children().size() == 1 ? node->child<DigitText>(DigitsName) : nullptr;
    if (!digits) {
        node->removeChildren();
        digits = node->add<DigitText>()->name(DigitsName)->anchor(0, 0);
    }
    digits->set(text, font, gap);
    node->size(digits->size());
    return digits;
}

void updateItemList(Node* node, std::vector<Ref<ItemCell>>& cells, const RewardList& rewards, float scale) {
    // Surplus cells go from the back, so the ones that stay keep their index and place. With no
    // rewards the row ends up empty.
    while (cells.size() > rewards.size()) {
        cells.back()->remove();
        cells.pop_back();
    }
    for (std::size_t i = 0; i < rewards.size(); ++i) {
        if (i == cells.size()) cells.emplace_back(new ItemCell);
        // A kept cell may hang on another node or on none by now, so its parent is checked each
        // time.
        if (cells[i]->parent() != node) node->addChild(cells[i].get());
        // The step shrinks with the cells: at a scale of .5 the third one stands at 2 * 87 * .5 =
        // 87.
        cells[i]->setReward(rewards[i])->scale(scale)->pos(float(i) * CellStep * scale, 0);
    }
}

void setItemCellShowStar(ItemCell* cell, int stars) {
    if (cell) cell->setStars(stars);
}

MoviePlayers createRoleSpine(Node* node, const RoleSpineOptions& options) {
    MoviePlayers players;
    // Players are collected in the order of these calls: the body is first, then the parts in the
    // order of the list below.
    auto play = [&](const MovieName& movie, int zorder) {
        players.push_back(ZelkUtil::playMovie({.movieName = movie,
                                               .parent = node,
                                               .action = options.action,
                                               .loopTime = -1,
                                               .scaleX = options.scale,
                                               .scaleY = options.scale,
                                               .zorder = zorder}));
    };
    MovieName body = options.avatarId ? options.avatarId : MovieName(UsualLooks[options.career == 2]);
    play(body, 0);
    // A part without a movie is not drawn: its stand-in would be a second figure.
    struct {
        // These refer to the caller's options, which outlive the loop, so no name is copied.
        const MovieName& movie;
        int zorder;
    } parts[] = {{options.wingId, -1},  {options.mountId, -2},      {options.weaponId, 1},
                 {options.immYouId, 2}, {options.immYouFairyId, 3}, {options.petId, 4}};
    const MovieLook* look = MovieArt::look(body.id());
    // Parts with a zorder below this are left out. For a look known as no person that drops wing,
    // mount and weapon (-1, -2, 1) and keeps 2 to 4. A body without a look counts as a person and
    // may have all six.
    int first = look && look->kind != "person" ? 2 : -2; // what is no person wears and rides nothing
    for (auto& [movie, zorder] : parts)
        if (zorder >= first && movie && (the<MovieTables>().hasTable(movie) || MovieArt::look(movie.id())))
            play(movie, zorder);
    return players;
}

void ModelPlayers::dispose() {
    // Each field is emptied before its player is disposed, so a second call finds nothing to do.
    // The local reference keeps the player alive until its dispose has returned.
    for (Ref<MoviePlayer>* player : {&model, &effect})
        if (Ref<MoviePlayer> held = std::exchange(*player, nullptr)) held->dispose();
}

ModelPlayers createSpineOrMovie(Node* parent, const SpineOrMovieOptions& options) {
    ModelPlayers made;
    // Folder and file share the name: "abc" gives "spine/abc/abc".
    std::string spine = "spine/" + std::string(options.spineName) + "/" + std::string(options.spineName);
    if (!options.spineName.empty() && ZelkUtil::isSpineExist(spine))
        made.model = ZelkUtil::playSpine({.file = spine,
                                          .parent = parent,
                                          .x = options.x,
                                          .y = options.y,
                                          .scaleX = options.scale,
                                          .scaleY = options.scale});
    else
        made.model =
            ZelkUtil::playMovie({.movieName = options.movieName ? options.movieName : MovieName(options.spineName),
                                 .parent = parent,
                                 .x = options.x,
                                 .y = options.y,
                                 .direction = options.direction,
                                 .loopTime = -1,
                                 .scaleX = options.scale,
                                 .scaleY = options.scale});
    // The effect has the model's place but not its scale, and zorder 1 puts it in front.
    if (options.effectName)
        made.effect = ZelkUtil::playMovie({.movieName = options.effectName,
                                           .parent = parent,
                                           .x = options.x,
                                           .y = options.y,
                                           .loopTime = -1,
                                           .useBlend = true,
                                           .zorder = 1});
    return made;
}

Node* createPropIconNode(Node* parent, const std::vector<PropIcon>& entries) {
    auto* line = parent->add<Node>();
    // x is where the next piece begins. An entry with an icon puts the picture's middle at 17 and
    // its text at 38; if that text is 50 wide, the next entry begins at 38 + 50 + 18 = 106.
    float x = 0;
    for (const PropIcon& entry : entries) {
        if (!entry.icon.empty()) {
            line->add<Sprite>(entry.icon)->size(PropIconSize, PropIconSize)->pos(x + PropIconSize / 2, 0);
            x += PropIconSize + 4;
        }
        auto* label = line->add<Label>(entry.name + entry.text, entry.fontSize, entry.color)->anchor(0, .5f)->pos(x, 0);
        x += label->width() + PropGap;
    }
    // The last entry has added a gap that nothing follows. Without entries x is 0, and max keeps
    // the width from becoming -18.
    line->size(std::max(0.f, x - PropGap), 0);
    return line;
}

Node* getPlotBossTitleNode(Node* parent, int titleId) {
    const ItemShowConfig* show = require<ItemShowConfig>().find(titleId);
    // A title that is known but has no picture gives null too, so callers must check the result.
    return show && !show->movieList.empty() ? parent->add<Sprite>(show->movieList.front()) : nullptr;
}

std::vector<float> getFullScreeCenterPosList(const std::vector<float>& widths) {
    float left = 0;
    // Starts half the total width left of 0. Widths 100 and 50 begin at -75 and give the middles
    // -25 and 50.
    for (float width : widths) left -= width / 2;
    std::vector<float> middles;
    for (float width : widths) {
        middles.push_back(left + width / 2);
        left += width;
    }
    return middles;
}

void toMainCity() {
    the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, EnterWorldEvent{.worldId = MainCity});
}

void dealDelayHandler(Disposable* owner, Callback<void()> function, double delayTime) {
    auto& timers = the<SchedulerCaller>();
    // The owner's id makes the key, so calls of different owners don't replace each other. The
    // owner must not be null, even when a call is only dropped.
    std::string key = "deal_delay_" + std::to_string(owner->getGuid());
    if (function) timers.addCaller(key, {&timers, [function] { function(); }}, 1, delayTime);
    else timers.removeCaller(key);
}

} // namespace zk::GameUtil
