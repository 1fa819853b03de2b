/*
 * Runs the pages of the three gifts: which one is chosen, what its tab, button and progress line
 * say, and what a tap on the button does. selectPage redraws the whole page, while most answers
 * from the server redraw just the parts that depend on a gift's state. The figures come from
 * FirstRechargeManager; _gift and _shown keep what is on the screen, and _players the running
 * movies. addParts must have run before a page is chosen, because the update methods use its
 * labels and button unchecked.
 */
#include "module/modules/FirstRechargeModule/RechargeGifts.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Main.h"
#include "loaddata/FirstRecharge.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/common/ZelkUtil.h"
#include "module/common/choice/TabRow.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/player/RoleManager.h"
#include "state/shop/FirstRechargeManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr int Gifts = 3, GoldOfMoney = 10, Many = 30; // players
constexpr float ProgressY = 46, PeopleY = -42;

// What the second line of a tab says, for the gifts of a new role and the offers of the day.
constexpr std::string_view Texts[][2] = {
    {"firstRecharge_caifubaozhang", "firstRecharge_chaojifanli"},
    {"firstRecharge_zhanlibiaosheng", "firstRecharge_chengzhuangsuipian"},
    {"firstRecharge_zhanqi3jie", "firstRecharge_shenbingjinghua"},
};

} // namespace

// Returns a copy, and a default gift when the manager has no entry yet, so callers can read state
// and type without a check.
FirstRechargeGift RechargeGifts::giftOf(int gift) {
    const auto& all = the<FirstRechargeManager>().getRechargeData();
    auto found = all.find(gift);
    return found == all.end() ? FirstRechargeGift{} : found->second;
}

void RechargeGifts::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&RechargeGifts::onGCGetFirstAwardDataRsp, isRegister);
    registerCmd(&RechargeGifts::onGCTakeFirstAwardRsp, isRegister);
    registerCmd(&RechargeGifts::onGCVipTopUpRsp, isRegister);
}

void RechargeGifts::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    // The page below is chosen from what the manager already holds; onData brings the screen up to
    // date when the answer comes.
    the<FirstRechargeManager>().reqRechargeData();
    int asked = loadData.as<FirstRechargeData>().openPage;
    // An openPage of 0 means no wish. Then the first unfinished gift in the order 2, 1, 3 is
    // taken: with 2 finished and 1 not, page 1 opens.
    for (int gift : {2, 1, 3})
        if (!asked && giftOf(gift).state != FirstRechargeState::kFinish) asked = gift;
    // If all three are finished, asked is still 0 and becomes page 1; a wish of 7 would become
    // page 3. Texts and the tabs rely on this range.
    selectPage(std::clamp(asked, 1, Gifts));
    the<EventManager>().dispatchEvent(EventName::MAIN_ICON_ADD_SHOUCHONG, false);
}

void RechargeGifts::doUnLoad(const Data& loadData) {
    stopMovies();
    UIModule::doUnLoad(loadData);
}

// ---- the parts that stay

void RechargeGifts::addParts(Node* window) {
    // The row gets three empty captions, since each tab carries two labels of its own, which
    // updateTabs fills.
    _tabs = window->add<TabRow>(std::vector<std::string>(Gifts), _layout.tab,
                                Callback<void(int)>{this, &RechargeGifts::selectPage});
    _tabs->pos(_layout.tabs);
    float middle = _layout.tab.width / 2, height = _layout.tab.height;
    for (int gift = 1; gift <= Gifts; ++gift)
        _words[gift] = {_tabs->tab(gift)->add<Label>("", 20)->pos(middle, height * .66f),
                        _tabs->tab(gift)->add<Label>("", 16)->pos(middle, height * .28f)};
    _people = window->add<Label>("", 16, COLOR_9)->pos(_layout.button.x, _layout.button.y + PeopleY);
    _button = window->add<Button>(UIUtil::YELLOW_FLOWER)
                  ->size(190, 62)
                  ->pos(_layout.button)
                  ->clickInterval(1000)
                  ->onTap({this, &RechargeGifts::onButton});
    _progress = window->add<Label>("", 18, COLOR_Q_9)->pos(_layout.button.x, _layout.button.y + ProgressY);
}

void RechargeGifts::updateTabs() {
    _tabs->select(_gift);
    for (auto& [gift, words] : _words) {
        FirstRechargeType type = giftOf(gift).type;
        const FirstRechargeConfig* cfg = the<FirstRechargeManager>().getFirstRechargeCfg(gift);
        // Adding 9 before the integer division rounds up: a limit of 60 gives 6 and one of 65
        // gives 7. Without a config it is 0.
        std::int64_t money = cfg ? (cfg->limit + GoldOfMoney - 1) / GoldOfMoney : 0;
        Color color = gift == _gift ? COLOR_NEW_5 : COLOR_NEW_6;
        words.title->text(L("firstRecharge_leichong_" + std::to_string(gift), money))->color(color);
        // The comparison serves as the column: false takes the text for a new role, true the one
        // for the day.
        words.text->text(L(Texts[gift - 1][type == FirstRechargeType::kDaily]))->color(color);
    }
    updateRedPoint();
}

// ---- the chosen gift

void RechargeGifts::selectPage(int gift) {
    // The updates below read _gift instead of taking it as an argument, so it is set first. The
    // old movies are stopped before showPictures, which adds the new ones to the same list.
    _gift = gift;
    stopMovies();
    updateTabs();
    if (const FirstRechargeConfig* cfg = the<FirstRechargeManager>().getFirstRechargeCfg(gift)) showAwards(*cfg);
    showPictures(gift, giftOf(gift).type);
    updateButton();
    updatePeople();
}

void RechargeGifts::updateButton() {
    constexpr std::string_view Words[] = {"word/shouchong_zi_chongdianqianwanwan.png", "word/shouchong_zi_lingqu.png",
                                          "word/shouchong_zi_yilingqu.png"};
    // The shown state is remembered so that a tap acts on what the button says, even if the
    // manager has moved on since.
    _shown = giftOf(_gift).state;
    // Every state besides these two counts as over. Only these two are used as an index into
    // Words, so kDisable has to be 0 and kEnable 1.
    bool isOver = _shown != FirstRechargeState::kDisable && _shown != FirstRechargeState::kEnable;
    _button->face(Words[isOver ? 2 : int(_shown)])->grey(isOver, true);
    // Comes last because it reads the _shown set above.
    updateProgress();
}

void RechargeGifts::updateProgress() {
    const FirstRechargeConfig* cfg = the<FirstRechargeManager>().getFirstRechargeCfg(_gift);
    // A negative curRecharge counts as nothing paid: with a limit of 60, a value of -1 leaves 60
    // missing, and 25 leaves 35.
    std::int64_t missing = cfg ? cfg->limit - std::max<std::int64_t>(0, giftOf(_gift).curRecharge) : 0;
    // The line is emptied as soon as the gift can be claimed or nothing is missing.
    bool tells = _shown == FirstRechargeState::kDisable && missing > 0;
    _progress->text(tells ? L("firstRecharge_chongzhijindu", missing) : "");
}

void RechargeGifts::updatePeople() {
    // Small numbers aren't told: 29 people still give the plain invitation, 30 give the count.
    int people = the<FirstRechargeManager>().getPersonAccount();
    _people->text(people < Many ? L("firstRecharge_lijichongzhi") : L("firstRecharge_chongzhirenshu", people));
}

void RechargeGifts::updateRedPoint() {
    // Goes through all the tabs and not just the chosen one, so a gift that can be claimed shows
    // on the other pages too.
    for (int gift = 1; gift <= Gifts; ++gift)
        UIUtil::updateObjRedWid(_tabs->tab(gift), giftOf(gift).state == FirstRechargeState::kEnable, {},
                                _layout.pulses);
}

void RechargeGifts::onButton() {
    // After leading to the recharge the next line returns, so a claim is sent only from kEnable.
    if (_shown == FirstRechargeState::kDisable) the<ModuleManager>().openOrTell(VipData{.openPage = 1});
    if (_shown != FirstRechargeState::kEnable) return;
    bool isFirst = _gift == 1;
    // Gift 1 is claimed with flag 1 and the tab from tabsOfFirst, which is 0 unless a subclass
    // says otherwise. The others use flag 2 and count from 1, so gift 3 sends tab 2.
    request(CGTakeFirstAwardReq{
        .flag = isFirst ? 1 : 2, .tabs = isFirst ? tabsOfFirst() : _gift - 1, .day = int(giftOf(_gift).type) - 1});
}

// ---- what the server tells

void RechargeGifts::onData() {
    // Awards, pictures and running figures are left alone, so an answer doesn't restart the movies
    // of the open page.
    updateButton();
    updateRedPoint();
    updatePeople();
}

// On to the next one that isn't claimed.
void RechargeGifts::onGCTakeFirstAwardRsp(const GCTakeFirstAwardRsp&) {
    // Refreshed before the search, because with all gifts finished no page is selected below and
    // the button must still turn to claimed. The search starts at 1, so after a claim of gift 2 an
    // open gift 1 comes before 3.
    updateButton();
    updateRedPoint();
    for (int gift = 1; gift <= Gifts; ++gift)
        if (giftOf(gift).state != FirstRechargeState::kFinish) return selectPage(gift);
}

// Chooses the same page again, which redraws its awards and pictures too and starts its movies
// anew.
void RechargeGifts::onGCVipTopUpRsp(const GCVipTopUpRsp&) { selectPage(_gift); }

// ---- figures and pictures

void RechargeGifts::addPicture(Node* side, const ShowPicture& picture) {
    if (!picture.id.empty()) side->add<Sprite>(picture.id)->pos(picture.x, picture.y)->scale(picture.scale);
}

void RechargeGifts::addRole(Node* side, const AwardShow& show) {
    const PlayerRecord* player = the<RoleManager>().getHumanData();
    // Without data of the player, career 1 and weapon 0 stand in. A career that has no entry gets
    // no figure.
    auto avatar = show.role.find(player ? player->getCareer() : 1);
    if (avatar == show.role.end()) return;
    // One figure may consist of several players; each is kept, so that stopMovies can dispose it.
    for (auto& part : GameUtil::createRoleSpine(
             side->add<Node>(), {.avatarId = avatar->second, .weaponId = player ? player->getWeaponId() : 0}))
        _players.push_back(part);
}

void RechargeGifts::addMovie(Node* side, const AwardShow& show) {
    const PlayerRecord* player = the<RoleManager>().getHumanData();
    auto movie = show.movie.find(player ? player->getCareer() : 1);
    // Entry 0 is the movie for careers without one of their own; if that is absent too, the side
    // has none.
    if (movie == show.movie.end()) movie = show.movie.find(0);
    if (movie == show.movie.end()) return;
    auto [id, x, y, scale] = movie->second;
    _players.push_back(
        ZelkUtil::playStateMovie({.movieName = id, .parent = side, .x = x, .y = y, .scaleX = scale, .scaleY = scale}));
}

void RechargeGifts::stopMovies() {
    // The list is emptied before the players are disposed, so calling this again, as selectPage
    // and doUnLoad both may, disposes none twice.
    for (auto& player : std::exchange(_players, {})) player->dispose();
}

} // namespace zk
