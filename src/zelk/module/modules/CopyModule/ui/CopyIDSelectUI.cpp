/*
 * Lays out five cards face down, lets the player draw an identity by tapping one, and counts down
 * to the fight. A tap only sends a request: cards turn when the server tells who holds which
 * identity, either as a whole map or one draw at a time. Both messages first store the holder in
 * _heroes, then go through turnFor(), which picks the card, and showOpenAction(), which fills and
 * turns it. When the countdown runs out, the callback given at construction starts the fight.
 */
#include "module/modules/CopyModule/ui/CopyIDSelectUI.h"

#include "core/Date.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"
#include "tables/Werewolf.h"

namespace zk {
namespace {

constexpr int FirstType = 4, LastType = 8;
constexpr int HiddenSeconds = 5; // at the end, in which the last cards turn
constexpr Size Back{172, 260}, Text{145, 70};
constexpr float Step = 198, CardY = -10, TitleY = 186, CountdownY = -196, ChooserY = -150;
constexpr float PictureY = 91, NameY = 0, SkillY = -32, TextY = -86;
constexpr float TurnTime = .75f;
constexpr Color Edge{20, 30, 38, 255};

} // namespace

CopyIDSelectUI::CopyIDSelectUI(Node* container, Callback<void()> onFight)
    : BasePage(container), _onFight(std::move(onFight)) {}

void CopyIDSelectUI::load(const Data& loadData) {
    // The cards are built once; building them again would put a second set over the first and
    // leave _cards pointing to the new one.
    if (isLoaded()) return;
    BasePage::load(loadData);
    initUI();
}

// ---- the cards

void CopyIDSelectUI::initUI() {
    _root->pos(_container->fromScreen(the<Scene>().centre()))->pin(.5f, .5f);
    _root->add<Sprite9>("image/fubentongguan_di.png", Size{1080, 470});
    _root->add<Sprite>("word/langrensha_xuanzeshenfen.png")->pos(0, TitleY);
    for (int index = 1; index <= MAX_ID; ++index) mkIDItem(index);
    _countdown = _root->add<Label>("", 20.f, Palette::COLOR_NEW_10)->outline(Edge)->pos(0, CountdownY);
}

void CopyIDSelectUI::mkIDItem(int index) {
    Card& card = this->card(index);
    // Card 3 is the middle one, so the five stand at -396, -198, 0, 198 and 396.
    auto* item = _root->add<Node>()->pos(float(index - 3) * Step, CardY);
    // The divider stands half a step to the right of its card, which is why the last card has
    // none.
    if (index < MAX_ID)
        item->add<Sprite>("#common2plist/fubentongguan_hentiao.png")->scale(.7f)->rotation(90)->pos(Step / 2, 0);
    card.back = item->add<Button>("image/langrensha_kabei.png")->size(Back)->clickInterval(1000);
    card.back->name("card " + std::to_string(index))->onTap({this, [this, index] { onBtnClick(index); }});

    card.front = item->add<Node>()->visible(false);
    card.front->add<Sprite9>("image/langrensha_kazheng.png", Back);
    card.highlight = card.front->add<Sprite9>("image/haoyou_xuanzhongkuang.png", Size{Back.width + 8, Back.height + 8});
    card.picture = card.front->add<Sprite>()->pos(0, PictureY);
    card.name = card.front->add<Label>("", 20.f, Palette::COLOR_NEW_5)->pos(0, NameY);
    card.skill = card.front->add<Sprite>()->scale(.5f)->pos(0, SkillY);
    card.text = card.front->add<Label>("", 16.f, Palette::COLOR_NEW_5)->box(Text.width, Text.height);
    card.text->align(Align::Centre)->pos(0, TextY);
    card.chooser = item->add<Label>("", 16.f, Palette::COLOR_NEW_12)->outline(Edge)->pos(0, ChooserY)->visible(false);
}

void CopyIDSelectUI::onBtnClick(int index) {
    int heroType = mkHeroType();
    // A card that shows an identity, or a tap when all identities are taken, asks for nothing.
    if (card(index).heroType || !heroType) return;
    card(index).back->enabled(false);
    // Remembered before the request goes out, so that the player's identity can turn up on the
    // card he touched.
    _own = index;
    request(CGTeamCopyChoiceHeroReq{heroType});
}

int CopyIDSelectUI::mkHeroType() const {
    std::vector<int> free;
    // Identities 4 to 8 are five, one for each card.
    for (int type = FirstType; type <= LastType; ++type)
        if (!_heroes.contains(type)) free.push_back(type);
    return free.empty() ? 0 : free[std::size_t(randomInt(1, int(free.size()))) - 1];
}

int CopyIDSelectUI::mkIndex() const {
    std::vector<int> free;
    // The card that the player tapped is left out, so that a teammate's draw arriving before his
    // own cannot take it.
    for (int index = 1; index <= MAX_ID; ++index)
        if (index != _own && !_cards[std::size_t(index) - 1].heroType) free.push_back(index);
    return free.empty() ? 0 : free[std::size_t(randomInt(1, int(free.size()))) - 1];
}

// On his own card, if it is his and he has touched one, else on any.
void CopyIDSelectUI::turnFor(int heroType) {
    // An identity that is already on a card is passed over. The whole map and a single notice may
    // thus name the same draw without turning two cards.
    for (const Card& shown : _cards)
        if (shown.heroType == heroType) return;
    // Both callers have put the identity into _heroes before, so the lookup finds its holder. The
    // tapped card is used only while it is still face down; a 0 from mkIndex() turns nothing.
    bool isOwn = _own && _heroes[heroType] == the<RoleManager>().getPlayerId();
    if (int index = isOwn && !card(_own).heroType ? _own : mkIndex()) showOpenAction(index, heroType);
}

void CopyIDSelectUI::showOpenAction(int index, int heroType) {
    Card& card = this->card(index);
    const CopyTeamOtherConfig* identity = require<CopyTeamOtherConfig>().find(heroType);
    // Without a table row the card stays face down and free for another identity.
    if (card.heroType || !identity) return;
    // Set before the animation starts, so that the card counts as taken while it is still turning.
    card.heroType = heroType;
    card.name->text(identity->name);
    card.text->text(identity->copyTxt);
    card.skill->picture("icon/skill/" + identity->skillImage);
    card.picture->picture(identity->idImage);
    const PlayerId& chooser = _heroes[heroType];
    const TeamMember* member = the<TeamsManager>().getMemberInfo(chooser);
    card.highlight->visible(chooser == the<RoleManager>().getPlayerId());
    card.chooser->text(L("player_xuan_pai", GameUtil::getServerAndName(chooser, member ? member->name : "")));
    // The two sides share one turn: the back takes .75 s to stand edge-on and vanishes, then the
    // front comes up from the other edge in another .75 s. The chooser's name follows after 1.5 s,
    // when the front lies flat.
    card.back->enabled(false)->run(sequence({turnTo(TurnTime, -90), hide()}));
    card.front->turn(90)->run(sequence({delay(TurnTime), show(), turnTo(TurnTime, 0)}));
    card.chooser->run(sequence({delay(2 * TurnTime), show()}));
}

// ---- what the team draws

void CopyIDSelectUI::onGetTeamCopyHeroInfo(const GCGetTeamCopyHeroInfoRsp& info) {
    _heroes = info.heroTypeMap;
    // Milliseconds are rounded up to whole seconds: 1000 gives 1, 1001 gives 2, and 0 or less
    // gives 0.
    _secondsLeft = info.surplusTime > 0 ? (info.surplusTime - 1) / 1000 + 1 : 0;
    // A new state may come during a countdown. The old one is stopped so that two do not count the
    // same seconds.
    _countdown->stopActions();
    // The call comes before the delay, so the first number shows without waiting a second.
    _countdown->run(sequence({call({this, &CopyIDSelectUI::onSecond}), delay(1)})->forever());
    for (const auto& [heroType, playerId] : info.heroTypeMap) turnFor(heroType);
}

void CopyIDSelectUI::onSecond() {
    if (_secondsLeft <= 0) {
        _countdown->stopActions();
        the<TipsWordManager>().showKey("copy_zhao_lang_ren");
        return _onFight();
    }
    // The player sees five seconds fewer than are left: 12 shows as 7 and 5 as 0. From 4 on the
    // label is hidden while the count goes on to the fight.
    int shown = _secondsLeft - HiddenSeconds;
    _countdown->visible(shown >= 0)->text(L("id_select_second", std::max(0, shown)));
    --_secondsLeft;
}

void CopyIDSelectUI::onGCTeamCopyChoiceHeroNotify(const GCTeamCopyChoiceHeroNotify& drawn) {
    // Stored first, since turnFor() reads the holder from the map.
    _heroes[drawn.heroType] = drawn.playerId;
    turnFor(drawn.heroType);
}

} // namespace zk
