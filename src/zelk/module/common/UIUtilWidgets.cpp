/*
 * Builds small compound widgets under a node that the caller passes in. The previews share one
 * panel helper and gather their movie players in the returned record, so that one dispose ends
 * them all. Portraits and frames fall back on default pictures when the player's own can't be
 * used. Flying icons need no owner, since each removes itself at the end of its path.
 */
#include "module/common/UIUtilWidgets.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "engine/draw/Picture.h"
#include "module/common/NodeUtil.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/AlertManager.h"
#include "module/manager/LinkManager.h"
#include "module/manager/PlayerHeadManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "tables/Head.h"
#include "tables/Item.h"

#include <algorithm>
#include <cmath>

namespace zk::UIUtil {
namespace {

constexpr Size PathwayRow{250, 56};
constexpr float PreviewWidth = 300, PedestalY = 70, FigureY = 66;
constexpr int MostIcons = 10;
constexpr float FlyTime = .8f, FlyEvery = .05f, IconSize = 56, FlyAside = 90, FlyRise = 130;

// Heights are counted from the lower edge, which lies half the height below the node: for 520 the
// pedestal stands at 70 - 260 = -190. The figures use FigureY in the same way.
ShowTips panel(Node* parent, Point at, float height) {
    ShowTips made;
    made.node = parent->add<Node>()->pos(at);
    made.node->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Size{PreviewWidth, height});
    made.node->add<Sprite>("image/xinshouyindao_faguangdi.png")->scale(1.3f)->pos(0, 10);
    made.node->add<Sprite>("image/juese_jiaodi.png")->pos(0, PedestalY - height / 2);
    return made;
}

} // namespace

// ---- asking

void showComfirmAlert(std::string_view text, Callback<void()> onYes) {
    the<AlertManager>().showAlert({.alertType = AlertType::COMFIRM_ALERT,
                                   .content = textOrKey(text),
                                   .finishHandler = {&the<AlertManager>(), [onYes](AlertMode answer) {
                                                         // Any other answer just ends the question, and the
                                                         // callback doesn't run.
                                                         if (answer == AlertMode::YES) onYes();
                                                     }}});
}

ColorLayer* addShowEffect(Node* node, Callback<void()> closeFunc, float opacity) {
    // Depth -1 draws the shield behind what stands at depth 0, so it doesn't cover the panel.
    return NodeUtil::newShield(node, std::move(closeFunc), opacity)->z(-1);
}

// ---- lists

void addItemOnList(ListView* list, const RewardList& rewards, float gap, float scale) {
    float side = ItemCell::WIDTH * scale;
    for (const Prize& reward : rewards) {
        Ref<Node> row = new Node;
        row->add<ItemCell>(reward)->scale(scale);
        // The row is a bare node, so its extent is given here: the scaled cell plus the gap in
        // width, the cell alone in height.
        list->append(row.get(), {side + gap, side});
    }
}

void setPathwayToListView(ListView* list, const std::vector<int>& source, Callback<void(int)> callback) {
    list->removeAllRows();
    for (int linkId : source) {
        // Ids without a configuration are skipped, so there may be fewer rows than ids; a row is
        // known by its link id and not by its index.
        if (!the<LinkManager>().getLinkCfg(linkId)) continue;
        Ref<Node> row = new Node;
        auto* button =
            row->add<Button>("#common2plist/cm_but_xialahongbai_normal.png", the<LinkManager>().getTitle(linkId), 20.f)
                ->size(PathwayRow)
                ->tag(linkId);
        button->labelColor(Palette::COLOR_NEW_5)
            ->labelOutline({}, 0)
            ->pos(PathwayRow.width / 2, PathwayRow.height / 2)
            ->onTap({button, [callback, linkId] { callback(linkId); }});
        button->add<Sprite>("#common2plist/xuanjue_jiantou.png")
            ->z(1)
            ->scale(.5f)
            ->pos(PathwayRow.width - 24, PathwayRow.height / 2);
        // The extra 6 keep neighbouring rows apart.
        list->append(row.get(), {PathwayRow.width, PathwayRow.height + 6});
    }
    list->show();
}

// ---- pictures of players

std::string getPlayerHead(std::string_view playerId, bool usual, int career) {
    // A photo is looked for only when the id is the player's own and the usual picture isn't asked
    // for. In all other cases, and when the photo comes back empty, the career's picture is used.
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    if (!usual && human && !playerId.empty() && human->getPlayerId() == playerId)
        if (std::string photo = the<PlayerHeadManager>().getPhoto(human->getPlayerId(), human->getHeadName());
            !photo.empty())
            return photo;
    return GameUtil::getCareerImage(career);
}

std::string getPictureFrame(std::string_view playerId, bool usual, int career) {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // Only the player's own id leads to the head that is worn; others get the default frame, as
    // does a head without a record or pictures.
    const HeadConfig* frame =
        !usual && human && human->getPlayerId() == playerId ? require<HeadConfig>().find(human->getHeadId()) : nullptr;
    if (!frame || frame->image.empty()) return "#main2plist/touxiangkuang_moren.png";
    // Pictures are listed by career from 1, and a career out of range takes the nearest: of two
    // pictures, career 3 gets the second and 0 the first.
    return "#main2plist/" + frame->image[std::size_t(std::clamp(career, 1, int(frame->image.size()))) - 1];
}

std::string getPlayerCareerIcon(int career) {
    return career == 2 ? "#main2plist/liaotian_zhiye_2.png" : "#main2plist/liaotian_zhiye_1.png";
}

// ---- previews

void ShowTips::dispose() {
    // Both fields are emptied before anything is disposed, so a second call, even one made from
    // within the first, finds nothing left to do.
    for (Ref<MoviePlayer>& player : std::exchange(players, {})) player->dispose();
    if (Node* held = std::exchange(node, nullptr)) held->remove();
}

ShowTips createSpineShowTips(Node* parent, Point at, ItemId itemId, float height) {
    const ItemShowConfig* show = require<ItemShowConfig>().find(itemId);
    // The empty record has no node and no players, and disposing it does nothing.
    if (!show || show->movieList.empty()) return {};
    // Equipment picks its look by its level, other items by the player's career, or by 1 while
    // there is no player data.
    int step = ObjType::isEquip(itemId)            ? BagManager::getEquipLevel(itemId)
               : the<RoleManager>().getHumanData() ? the<RoleManager>().getHumanData()->getCareer()
                                                   : 1;
    // Looks count from 1 and the last one serves all higher steps: of three looks, step 7 shows
    // the third. The clamp needs a list that isn't empty, which the return above ensures.
    const std::string& look = show->movieList[std::size_t(std::clamp(step, 1, int(show->movieList.size()))) - 1];
    ShowTips made = panel(parent, at, height);
    // A look is either a still picture, which goes away with the node, or a movie, whose player
    // must be kept for dispose.
    if (look.ends_with(".png")) made.node->add<Sprite>(look);
    else
        made.players.push_back(
            ZelkUtil::playStateMovie({.movieName = look, .parent = made.node, .y = FigureY - height / 2}));
    return made;
}

ShowTips createRoleSpineShowTips(Node* parent, Point at, const GameUtil::RoleSpineOptions& figure, float height) {
    ShowTips made = panel(parent, at, height);
    made.players = GameUtil::createRoleSpine(made.node->add<Node>()->pos(0, FigureY - height / 2), figure);
    return made;
}

ShowTips createFootmarkMovie(Node* parent, const MovieName& movie) {
    constexpr int Steps = 3;
    constexpr float StepX = 70, StepY = 16;
    ShowTips made{.node = parent->add<Node>()};
    // The steps stand at x -70, 0 and 70 with y -16, 16 and -16, which gives the zigzag of two
    // feet.
    for (int i = 0; i < Steps; ++i)
        made.players.push_back(ZelkUtil::playMovie({.movieName = movie,
                                                    .parent = made.node,
                                                    .x = float(i - 1) * StepX,
                                                    .y = i % 2 ? StepY : -StepY,
                                                    .loopTime = -1}));
    return made;
}

// ---- effects and pointers

Node* createBtnEffect(Node* button) {
    constexpr float Around = 12;
    auto* glow = button
                     ->add<Sprite9>("image/zhujiemian_renwuxuanzhong.png",
                                    Size{button->width() + Around, button->height() + Around})
                     ->z(2)
                     ->pos(button->width() / 2, button->height() / 2);
    // One pulse takes a second: half of it down to 80, half back to full.
    return glow->run(sequence({fadeTo(.5f, 80), fadeTo(.5f, 255)})->forever());
}

// Takes one file or several joined by "|". For "a.png|b.png" it starts with a.png and then loops
// through both, .05 seconds each. A single file adds no turns and is brought to the common icon
// size; pictures that take turns aren't resized.
static Ref<Sprite> flyingIcon(const FlyingIcons& entry) {
    std::string files = entry.iconUrl.empty() ? GameUtil::getItemIcon(entry.itemId) : entry.iconUrl;
    std::vector<Ref<Action>> turns;
    Ref<Sprite> icon = new Sprite(std::string_view(files).substr(0, files.find('|')));
    for (std::size_t at = 0; files.find('|') != std::string::npos && at < files.size();) {
        // After the last "|" find gives npos, which min turns into the end of the string; at then
        // passes the end and the loop stops.
        std::size_t end = std::min(files.find('|', at), files.size());
        // The icon runs this action itself, so holding a Ref in it would close a circle and keep
        // the icon alive.
        turns.push_back(
            call({icon.get(), [icon = icon.get(), file = files.substr(at, end - at)] { icon->picture(file); }}));
        turns.push_back(delay(FlyEvery));
        at = end + 1;
    }
    if (turns.empty()) icon->size(IconSize, IconSize);
    else icon->run(sequence(turns)->forever());
    return icon;
}

// They part on their way, so that each is seen.
void showEffectTo(const std::vector<FlyingIcons>& entries, Node* layer, Point target, Point from) {
    // Counts on across the entries, so that a second entry doesn't start on top of the first.
    // Icons 0, 1 and 2 start after 0, .05 and .1 seconds and bend 90 to the left, straight up and
    // 90 to the right. An entry with a count of 0 adds none.
    int flying = 0;
    for (const FlyingIcons& entry : entries)
        for (int i = 0; i < std::min(entry.count, MostIcons); ++i, ++flying) {
            Ref<Sprite> icon = flyingIcon(entry);
            Point aside = from + Point{float(flying % 3 - 1) * FlyAside, FlyRise};
            layer->addChild(icon.get(), 1000);
            // Icons wait unseen until their delay is over. The second control point lies two
            // thirds of the way from aside to the target and at the target's height, so the path
            // comes in level: from aside.x 90 to target.x 300 it is at 230.
            icon->pos(from)->opacity(0)->run(sequence(
                {delay(float(flying) * FlyEvery), fadeIn(.05f),
                 curveTo(FlyTime, aside, {(aside.x + 2 * target.x) / 3, target.y}, target)->ease("in"), removeSelf()}));
        }
}

Node* createBubbleTalk(Node* parent, std::string_view text, Tail tail) {
    constexpr Size Margin{50, 44};
    bool right = tail == Tail::Right;
    auto* talk = parent->add<Node>();
    auto* box = talk->add<Sprite9>(right ? "#main2plist/haoyou_duihuadi1.png" : "#main2plist/haoyouduihuadi2.png");
    auto* words = talk->add<RichText>(text, 18.f, Palette::COLOR_NEW_5)->anchor(.5f, .5f);
    // Wrapping must come before the box is measured; shorter words keep their own width, and the
    // bubble shrinks to them.
    if (words->width() > 240) words->wrap(240);
    Size size{words->width() + Margin.width, words->height() + Margin.height};
    // The tip is at the origin, at a lower corner of the box. For a box of 200 by 80 the middle is
    // at 100, 40 with a left tail and at -100, 40 with a right one.
    Point middle{right ? -size.width / 2 : size.width / 2, size.height / 2};
    box->size(size)->pos(middle);
    words->pos(middle.x + (right ? -4 : 4), middle.y);
    return talk;
}

Node* addNavigator(Node* container, Point at, const NavigatorOptions& options) {
    constexpr float Away = 46, Nudge = 14;
    auto* navigator = container->add<Node>()->pos(at)->z(100);
    // The picture points left, so it stands right of the point and is turned with it.
    float degrees = 90.f * float(options.dir - 1), radians = -degrees * 3.14159265f / 180;
    // The picture's rotation runs clockwise and this angle the other way, hence the minus above. A
    // dir of 2 gives 90 degrees and a direction of 0, -1: the arrow stands below the point and
    // points up.
    Point away{std::cos(radians), std::sin(radians)};
    navigator->add<Sprite>(options.file)->rotation(degrees)->pos(away * Away);
    if (!options.text.empty()) {
        auto* words = navigator->add<RichText>(options.text, options.fontsize, Palette::COLOR_NEW_5)
                          ->wrap(options.labelwidth)
                          ->anchor(.5f, .5f)
                          ->z(1);
        Size box{options.labelwidth + 30, words->height() + 26};
        // Half the box is added along the direction so that its near edge keeps the same distance
        // whatever its size: at dir 1 and the usual width the middle is 46 + 40 + 77.5 = 163.5 to
        // the right.
        Point place{away.x * (Away + 40 + box.width / 2), away.y * (Away + 40 + box.height / 2)};
        navigator->add<Sprite9>(options.bgfile, box)->pos(place);
        words->pos(place);
    }
    // The two moves cancel out, so the pointer doesn't drift when repeated. A motion passed in is
    // repeated too and has to end where it began to stay in place.
    Ref<Action> motion =
        options.motion ? options.motion
                       : sequence({moveBy(.35f, away * Nudge)->ease("out"), moveBy(.35f, away * -Nudge)->ease("in")});
    return navigator->run(motion->forever());
}

} // namespace zk::UIUtil
