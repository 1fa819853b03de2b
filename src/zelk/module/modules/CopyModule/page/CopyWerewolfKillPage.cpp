/*
 * Shows the werewolf copy as a row of difficulty cards beside a team panel and turns taps into
 * requests to a processor. The page makes that processor on load and disposes of it on unload.
 * Both halves share cur_index: selectFight sets it and redraws cards, rewards and scroll position,
 * while the start, invite and buy buttons read it through copyId() at the tap. Team changes arrive
 * through updateTeamUI, copy data through an event and the score through a player update. Nodes
 * must be created before the update methods run, because these use their pointers untested.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Shop.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/processor/WerewolfKillProcessor.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"
#include "tables/Werewolf.h"

#include <algorithm>
#include <array>

namespace zk {
namespace {

constexpr auto& COPY_LIST = WerewolfKillProcessor::COPY_LIST;
// Taken from the processor's list at compile time, so a longer list widens the row and _cards by
// itself. A new difficulty still needs its own langrensha_ picture, numbered from 1.
constexpr int LEVELS = int(std::size(COPY_LIST)), MAX_REWARD = 5, MAX_TEAM_MEMBER = 3;
// The width is also the step from card to card: pictures 180 wide leave a gap of 8, and the view
// of 470 holds two and a half cards.
constexpr float ITEM_SIZE_WIDTH = 188, ITEM_SIZE_HEIGHT = 388;
constexpr Size ListSize{470, 380}, CardPicture{180, 370}, CardText{140, 90}, CardTextGround{160, 104};
constexpr float SmallCard = .8f, ScrollTime = .3f;
constexpr Color Shaded{204, 204, 204, 255};

constexpr Size Board{1060, 496}, TeamSize{424, 472}, RowSize{396, 84}, ButtonSize{170, 58};
// Offsets from the centre of the page. The team panel, 424 wide around 306, reaches from 94 to 518
// and so stays inside the board's half width of 530.
constexpr Point ListAt{-222, 52}, RewardsAt{-222, -194}, TeamAt{306, 0};
constexpr float ArrowX = 272, RewardStep = 82, FirstReward = -118;
constexpr float TitleY = 212, FirstRowY = 146, RowStep = 90, ScoreY = -96, TimesY = -134, ActionY = -194;
constexpr float LinesX = -190, LineButtonX = 138;
constexpr float HeadRadius = 37.5f, FrameSize = 88;
constexpr int BetweenInvitations = 60'000; // milliseconds

// Null for a seat that nobody has taken: with two members, slot 3 gives null. A slot below 1 would
// pass the test and index before the list. Use the pointer at once, for it points at an element of
// a list that changes with the team.
const TeamMember* memberAt(int slot) { // from 1
    const std::vector<TeamMember>& members = the<TeamsManager>().getTeamData().memberList;
    return slot <= int(members.size()) ? &members[std::size_t(slot) - 1] : nullptr;
}

// The hall's page of the werewolf copy: its difficulties on cards, and the team that goes there.
class CopyWerewolfKillPage : public BasePage {
public:
    using BasePage::BasePage;

    void load(const Data& loadData = {}) override {
        if (isLoaded()) return;
        BasePage::load(loadData);
        // The processor comes first, because the times and the starting difficulty below are asked
        // of it. It gets updateTeamUI as its callback.
        _processor = new WerewolfKillProcessor({this, &CopyWerewolfKillPage::updateTeamUI});
        _processor->load(loadData);
        // A root that still has its children from an earlier load is filled anew, not built twice.
        if (_root->children().empty()) createPage();
        updateCards();
        updateTeamUI();
        updateCopyTimes();
        if (const PlayerRecord* human = the<RoleManager>().getHumanData()) showScore(human->getTeamCopyScore());
        // Comes last, as it needs the cards, the reward cells and the list. An answer of 0 or less
        // becomes 1, since copyId() subtracts 1 from the index.
        selectFight(std::max(1, _processor->getCurCanIndex()));
    }
    void unload() override {
        // The field is emptied before dispose() runs, so whatever is called from there on, such as
        // the answer to a purchase alert, finds null and not a processor that is being taken down.
        if (_processor) std::exchange(_processor, nullptr)->dispose();
        BasePage::unload();
    }

protected:
    // One list serves both ways: the flag decides between adding and removing, so a handler
    // entered here is also taken off again.
    void registerAll(bool isRegister) override {
        registerCmd(&CopyWerewolfKillPage::onUpdatePlayerDataRsp, isRegister);
        addEvent(EventName::WEREWOLF_KILL_PAGE_UPDATE_COPY_TIMES, &CopyWerewolfKillPage::onCopyData, isRegister);
    }

private:
    struct Card {
        Node* node = nullptr;
        Sprite *picture = nullptr, *passed = nullptr, *lock = nullptr;
    };
    // A seat shows either empty, with the invitations, or filled, with the player. filled and the
    // pointers below it stay null until somebody first sits there; playerId is then whoever was
    // shown last.
    struct Member {
        Node *row = nullptr, *empty = nullptr, *filled = nullptr;
        RoundPicture* head = nullptr;
        Sprite *frame = nullptr, *leader = nullptr;
        Label *name = nullptr, *power = nullptr;
        PlayerId playerId{};
    };

    int copyId() const { return COPY_LIST[cur_index - 1]; }
    // A copy without a progress record counts as state 0.
    static int stateOf(int copyId) {
        const CopyProgress* progress = the<CopyManager>().getCopyItem(copyId);
        return progress ? progress->state : 0;
    }

    // ---- difficulties

    void createPage() {
        _root->add<Sprite9>("image/fubendating_bg.png", Board);
        _list = _root->add<ScrollView>(ListSize, ScrollView::Horizontal)->anchor(.5f, .5f)->pos(ListAt);
        _list->showBar(false)->contentSize({ITEM_SIZE_WIDTH * LEVELS, ITEM_SIZE_HEIGHT});
        for (int index = 1; index <= LEVELS; ++index) createItem(index);
        // One picture makes both arrows: way -1 keeps it as drawn and way 1 mirrors it with a
        // scale of -1. They stand at x -494 and 50, which is 37 beyond either edge of the list.
        for (int way : {-1, 1}) {
            auto* arrow = _root->add<Button>("#common2plist/tongyong_jiantou.png");
            arrow->name(way < 0 ? "previous" : "next")->scaleX(float(-way));
            arrow->pos(ListAt.x + float(way) * ArrowX, ListAt.y);
            arrow->onTap({this, [this, way] { selectBeside(way); }});
        }
        _root->add<Sprite>("word/fuben_zi_tongguanjiangli.png")->pos(RewardsAt + Point{-208, 0});
        Point at = RewardsAt + Point{FirstReward, 0};
        // The reference stores each new cell in _rewards. The first stands at x -340, the fifth at
        // -12.
        for (ItemCell*& reward : _rewards) {
            reward = _root->add<ItemCell>()->setShowQualityEffect(true)->anchor(.5f, .5f)->pos(at);
            at.x += RewardStep;
        }
        createTeamView();
    }

    void createItem(int index) {
        Card& card = _cards[std::size_t(index) - 1];
        const CopyConfig* cfg = the<CopyManager>().getCopyCfg(COPY_LIST[index - 1]);
        const CopyTeamTowerConfig* tower = require<CopyTeamTowerConfig>().find(COPY_LIST[index - 1]);
        // Centres the card in its step: card 1 at x 94, card 2 at 282. getItemPosX counts on these
        // places.
        card.node = _list->content()->add<Node>()->pos(ITEM_SIZE_WIDTH * (float(index) - .5f), -ListSize.height / 2);
        card.picture = card.node->add<Sprite>("image/langrensha_" + std::to_string(index) + ".png")->size(CardPicture);
        if (cfg && !cfg->enterTitle.empty()) card.node->add<Sprite>(cfg->enterTitle.front())->pos(0, 146);
        card.passed = card.node->add<Sprite>("word/langrensha_yitongguan.png")->rotation(-14)->pos(34, 92);
        card.lock = card.node->add<Sprite>("image/jineng_suo.png");
        card.node->add<Sprite9>("image/fubentongguan_di.png", CardTextGround)->pos(0, -118);
        // Without a tower row the text is empty, and without a copy config the title above is left
        // out; the card itself is still made.
        card.node->add<RichText>(tower ? tower->copyTxt : "", 20.f, Palette::COLOR_NEW_12)
            ->wrap(CardText.width)
            ->align(Align::Centre)
            ->pos(0, -118);
        // The touch is not swallowed, which leaves it to the list underneath, so a drag that
        // starts on a card can still scroll.
        auto* touch = card.node->add<Node>()->size(CardPicture)->anchor(.5f, .5f)->swallow(false);
        touch->onTap({this, [this, index] { selectFight(index); }});
    }

    // Leaves size and shade alone, as those belong to the selection in setMidList. It can
    // therefore run at any update without moving the player's choice.
    void updateCards() {
        for (int index = 1; index <= LEVELS; ++index) {
            const Card& card = _cards[std::size_t(index) - 1];
            int state = stateOf(COPY_LIST[index - 1]);
            card.passed->visible(state >= CopyDef::StatePassed);
            card.lock->visible(state == CopyDef::StateNotOpen);
            card.picture->grey(state == CopyDef::StateNotOpen);
        }
    }

    void selectFight(int index) {
        // Set before anything else, because the three steps that follow read it. A locked
        // difficulty can be selected too, to look at its rewards.
        cur_index = index;
        setMidList();
        updateReward();
        // Ends a scroll that is still running, which would otherwise pull against the new one.
        _list->stopScrolling();
        // The row's start and the scroll offset have opposite signs: a row that begins at -188 is
        // a list scrolled by 188.
        _list->scrollTo({-getItemPosX(), 0}, ScrollTime);
    }
    void selectBeside(int way) {
        // At either end the tap does nothing; the row doesn't wrap around.
        if (int next = cur_index + way; next >= 1 && next <= LEVELS) selectFight(next);
    }
    void setMidList() {
        for (int index = 1; index <= LEVELS; ++index) {
            const Card& card = _cards[std::size_t(index) - 1];
            card.node->scale(index == cur_index ? 1 : SmallCard);
            card.picture->color(index == cur_index ? Color{} : Shaded);
        }
    }
    // Where the row of cards begins in its view.
    float getItemPosX() const {
        if (cur_index == 1) return (ListSize.width - ITEM_SIZE_WIDTH) / 2;
        if (cur_index == LEVELS) return ITEM_SIZE_WIDTH / 2 - ITEM_SIZE_WIDTH * float(LEVELS - 1);
        return -ITEM_SIZE_WIDTH * float(cur_index - 2);
    }
    void updateReward() {
        const CopyConfig* cfg = the<CopyManager>().getCopyCfg(copyId());
        // Runs over the cells, not the rewards: with three rewards two cells are hidden, a sixth
        // reward is not shown, and without a config all cells are hidden.
        for (std::size_t i = 0; i < MAX_REWARD; ++i) {
            bool isShown = cfg && i < cfg->rewardDescList.size();
            _rewards[i]->visible(isShown);
            if (isShown) _rewards[i]->setReward(cfg->rewardDescList[i]);
        }
    }

    // ---- the team

    void createTeamView() {
        auto* team = _root->add<Node>()->pos(TeamAt);
        team->add<Sprite9>("#common2plist/tongyong_toudi1.png", TeamSize);
        team->add<Label>(L("fairyland_wodeduiwu"), 22.f, Palette::COLOR_NEW_6)->pos(0, TitleY);
        team->add<Button>(UIUtil::HELP)->name("rules")->pos(184, TitleY)->onTap([] {
            the<ModuleManager>().openOrTell(CopyRuleData{
                .title = L("rule_title_langrensha"), .rule = L("rule_content_langrensha"), .ruleWidth = 600});
        });
        // Lies at y 56, where the second row would be. updateTeamUI shows either this or the rows,
        // so they don't cover each other.
        _alone = team->add<Node>()->pos(0, FirstRowY - RowStep);
        addRequest(_alone, L("teamPlatformCreateTeam"), -100, &WerewolfKillProcessor::requestCreateTeam);
        addRequest(_alone, L("GangListModule_yijianshenqing"), 100, &WerewolfKillProcessor::requestQuickJoin);
        for (int slot = 1; slot <= MAX_TEAM_MEMBER; ++slot) mkTeamMemberUI(team, slot);
        _score = addLine(team, L("copy_integral"), ScoreY, L("integral_shop"), &CopyWerewolfKillPage::openShop);
        _times = addLine(team, L("copy_new_shengyucishu"), TimesY, L("add_times"), &CopyWerewolfKillPage::onAddTimes);
        auto* actions = team->add<Node>()->pos(0, ActionY);
        addRequest(actions, "", -100, &WerewolfKillProcessor::requestLeaveTeam)->face("word/langrensha_likaiduiwu.png");
        auto* start = actions->add<Button>(UIUtil::YELLOW_FLOWER)->size(ButtonSize)->pos(100, 0);
        start->face("word/langrensha_kaishizhandou.png");
        // Not made by addRequest, since this request takes an argument. The copy is read at the
        // tap, so the selection of that moment is the one entered.
        start->onTap({this, [this] { _processor->requestEnterFight(copyId()); }});
    }

    Button* addRequest(Node* at, std::string_view text, float x, void (WerewolfKillProcessor::*request)()) {
        auto* button = at->add<Button>(UIUtil::BLUE, text)->size(ButtonSize)->pos(x, 0);
        // The lambda looks up _processor at the tap and doesn't keep the one that existed when the
        // button was made. Buttons that outlive an unload thus work with the next processor.
        return button->onTap({this, [this, request] { ((*_processor).*request)(); }});
    }
    // Returns the label for the value, 110 to the right of the caption; caption and button never
    // change and aren't kept.
    Label* addLine(Node* team, std::string_view caption, float y, std::string_view text,
                   void (CopyWerewolfKillPage::*onTap)()) {
        team->add<Label>(caption, 20.f, Palette::COLOR_NEW_6)->anchor(0, .5f)->pos(LinesX, y);
        team->add<Button>(UIUtil::YELLOW, text, 18.f)->size(110, 34)->pos(LineButtonX, y)->onTap({this, onTap});
        return team->add<Label>("", 20.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(LinesX + 110, y);
    }
    void openShop() { the<ModuleManager>().openOrTell(TeamScoreShopData::key); }

    void mkTeamMemberUI(Node* team, int slot) {
        Member& member = _members[std::size_t(slot) - 1];
        // Rows go downwards: slots 1, 2 and 3 lie at y 146, 56 and -34.
        member.row = team->add<Node>()->pos(0, FirstRowY - RowStep * float(slot - 1));
        member.row->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", RowSize);
        member.empty = member.row->add<Node>();
        member.empty->add<Button>(UIUtil::BLUE, L("teamProcessorWorldBossMemberMatch"), 20)
            ->size(150, 50)
            ->pos(-86, 0)
            ->onTap([] { the<ModuleManager>().openOrTell("TeamsAddMembers"); });
        member.empty->add<Button>(UIUtil::YELLOW, L("world_invite"), 20)
            ->size(150, 50)
            ->clickInterval(BetweenInvitations)
            ->pos(86, 0)
            ->onTap({this, &CopyWerewolfKillPage::onWorldInvite});
    }

    // The parts of whoever first sits there.
    void tryNewPlayerInfoUI(Member& member) {
        if (member.filled) return;
        member.filled = member.row->add<Node>();
        member.head = member.filled->add<RoundPicture>("image/cm_null.png", HeadRadius)->pos(-152, 0);
        member.frame = member.filled->add<Sprite>()->pos(-152, 0);
        member.name = member.filled->add<Label>("", 20.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(-98, 17);
        member.filled->add<Label>(L("consign_pop_power"), 18.f, Palette::COLOR_NEW_6)->anchor(0, .5f)->pos(-98, -17);
        member.power = member.filled->add<Label>("", 18.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(-40, -17);
        member.leader = member.filled->add<Sprite>("word/langrensha_duizhang.png")->pos(164, 18);
        // Capturing the seat by reference is sound because _members is an array inside the page
        // and its elements don't move. The id is read at the tap, so it asks for whoever sits
        // there now, and a player who has left meanwhile gives no record and no request.
        member.frame->onTap({this, [this, &member] {
                                 const TeamMember* record = the<TeamsManager>().getMemberInfo(member.playerId);
                                 if (record) request(CGGetPlayerInfoReq{record->playerId, record->name});
                             }});
    }

    void updateTeamUI() {
        bool hasTeam = the<TeamsManager>().getMemberCount() > 0;
        _alone->visible(!hasTeam);
        for (int slot = 1; slot <= MAX_TEAM_MEMBER; ++slot) updateTeamMemberUI(slot, hasTeam);
    }

    void updateTeamMemberUI(int slot, bool hasTeam) {
        Member& member = _members[std::size_t(slot) - 1];
        const TeamMember* record = memberAt(slot);
        member.row->visible(hasTeam);
        member.empty->visible(!record);
        if (record) tryNewPlayerInfoUI(member);
        // Once made, the parts are hidden and shown again, not rebuilt, when players come and go.
        if (member.filled) member.filled->visible(record);
        if (!record) return;
        member.playerId = record->playerId;
        member.head->picture(UIUtil::getPlayerHead(record->playerId, false, record->career));
        member.frame->picture(UIUtil::getPictureFrame(record->playerId, false, record->career));
        // Set again after the picture, so that a frame measures 88 whatever its file's own size.
        // That leaves 6.5 around the head, whose diameter is 75.
        member.frame->size(FrameSize, FrameSize);
        member.name->text(GameUtil::getServerAndName(record->playerId, record->name));
        member.power->text(std::to_string(record->power));
        // The leader is found by id, as he needn't sit in the first slot.
        member.leader->visible(record->playerId == the<TeamsManager>().getLeaderId());
    }

    void onWorldInvite() {
        // The invitation is for the selected difficulty; one that isn't open yet ends in a hint
        // and nothing is sent.
        if (stateOf(copyId()) < CopyDef::StateOpen) return the<TipsWordManager>().showKey("copy_fubennanduweikaiqi");
        _processor->requestTeamBroadcastReq(copyId());
    }

    // ---- score and entries

    void onUpdatePlayerDataRsp(const GCPlayerDataUpdata& update) {
        // An update that doesn't carry the score leaves the label as it is.
        if (auto score = RoleManager::valueIn(update, RoleProp::teamCopyScore)) showScore(*score);
    }
    void showScore(std::int64_t score) { _score->text(std::to_string(score)); }

    void onCopyData() { updateCards(), updateCopyTimes(); }
    void updateCopyTimes() { _times->text(std::to_string(std::max(0, _processor->getCopySurplusTimes()))); }

    void onAddTimes() {
        const CopyConfig* cfg = the<CopyManager>().getCopyCfg(copyId());
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        if (!cfg || !human) return;
        // Buying is refused while the free entries are untouched. With 2 times and 1 more for gold
        // members a member has 3: at 3 left he is told they are full, at 2 he may go on to the
        // limit on purchases.
        int free = cfg->times + (human->getGoldMember() > 0 ? cfg->goldMemberCount : 0);
        if (free <= _processor->getCopySurplusTimes()) return the<TipsWordManager>().showKey("copySingleLeftTimeFull");
        int left = _processor->getCanBuyTimes();
        if (left <= 0) return the<TipsWordManager>().showKey("copySingleBuyTimeFull");
        the<AlertManager>().showAlert({.alertType = AlertType::SINGLE_COPY_BUY_TIMES,
                                       .content = L("copySingleBuyTips", left, cfg->buyMoney.amount,
                                                    GameUtil::getPropName(cfg->buyMoney.currency)),
                                       .finishHandler = {this,
                                                         [this, copyId = copyId()](AlertMode answer) {
                                                             // The page may have been unloaded while the alert
                                                             // stood open, and then there is no processor to ask.
                                                             if (answer == AlertMode::YES && _processor)
                                                                 _processor->requestAddCopyTimes(copyId);
                                                         }},
                                       .yesLabel = L("copySingleBuyTimes"),
                                       .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
    }

    Ref<WerewolfKillProcessor> _processor;
    int cur_index = 1; // the difficulty that is selected, from 1
    std::array<Card, LEVELS> _cards;
    std::array<ItemCell*, MAX_REWARD> _rewards{};
    std::array<Member, MAX_TEAM_MEMBER> _members;
    ScrollView* _list = nullptr;
    Node* _alone = nullptr; // what a player without a team can do
    Label *_score = nullptr, *_times = nullptr;
};
ZK_PAGE(CopyWerewolfKillPage)

} // namespace
} // namespace zk
