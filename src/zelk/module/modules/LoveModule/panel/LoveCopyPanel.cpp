/*
 * Lets a married player team up with the spouse for the copy they enter together, buy further
 * entries and start the fight. Loading reports him ready, unless he is ready already or came by
 * invitation. The team notice then fills the list of others, and draw() rebuilds the page from
 * that list and the managers' state. The begin notice opens a wait window, whose callback enters
 * the scene and closes the module. A married player who closes the page earlier sends an exit
 * request, so leaving the page also leaves the team.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "events/Net.h"
#include "events/World.h"
#include "loaddata/Copy.h"
#include "loaddata/Love.h"
#include "module/BasePage.h"
#include "module/common/UIUtilWidgets.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/LoveModule/LoveLook.h"
#include "module/util/GameUtil.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyTeamManager.h"
#include "state/copy/CopyUtil.h"
#include "state/people/LoveManager.h"
#include "state/player/RoleManager.h"
#include "state/world/LockManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr int Copy = CopyDef::LOVE_ID, WaitLayer = 14;
constexpr Size Place{616, 118};
// The two places stand 130 apart (158 and 28) and are 118 high, which leaves a gap of 12 between
// them.
constexpr float OwnY = 158, OtherY = 28, NoteY = -98, RewardY = 130;
constexpr std::string_view NoEntries = "当日可进入次数为0";

// The copy that husband and wife enter together. Who looks at this page is ready for it.
class LoveCopyPanel : public BasePage {
public:
    // The marriage is looked up once here, for greying two buttons; the requests and dispose() ask
    // the manager afresh.
    explicit LoveCopyPanel(Node* container) : BasePage(container), _isMarried(the<LoveManager>().isMarry()) {
        Node* stage = love::addStage(_root.get());
        stage->add<Label>("伴侣组队", 22, COLOR_Q_9)->pos(0, 250);
        _own = addPlace(stage, OwnY);
        _other = addPlace(stage, OtherY);
        // The invite button lies on the second strip, where the spouse's row also goes; draw()
        // shows one or the other.
        _invite = stage->add<Button>(UIUtil::YELLOW, L("playerMenu_yaoQingRuDui"), 20)->size(170, 54)->pos(0, OtherY);
        _invite->onTap({this, [this] { request(CGMarryCopyInviteReq{}); }});
        stage->add<Label>("必须伴侣双方组队方可进入副本,任意一方购买\n次数后,另一方也可获得相应次数", 18, COLOR_9)
            ->align(Align::Centre)
            ->pos(0, NoteY);
        _leave = stage->add<Button>(UIUtil::BLUE, "离开队伍")->size(love::MainButton)->pos(-love::ButtonX, -212);
        // No exit request is made here; that is left to dispose() when the module closes.
        _leave->onTap({this, [] { the<ModuleManager>().close(LoveData::key); }});
        _fight =
            stage->add<Button>(UIUtil::YELLOW_FLOWER, "开始战斗")->size(love::MainButton)->pos(love::ButtonX, -212);
        _fight->onTap({this, &LoveCopyPanel::onFight});

        Node* sheet = love::addSheet(_root.get(), 0, love::Side.height, "副本奖励");
        _rewards = sheet->add<ListView>(Size{350, 180}, 86)->columns(4)->anchor(.5f, .5f)->pos(0, RewardY);
        // Both callbacks read _prizes when they are called, so draw() replaces the vector first
        // and then calls show().
        _rewards->rows({this, [this] { return int(_prizes.size()); }}, {this, &LoveCopyPanel::fillPrize});
        _entriesText = addCount(sheet, "今日剩余可进入次数:", -20);
        _salesText = addCount(sheet, "今日剩余可购买次数:", -66);
        sheet->add<Label>("次数24点重置", 16, COLOR_Q_2)->pos(0, -106);
        _coin = sheet->add<Sprite>()->size(28, 28)->pos(-34, -158);
        _price = sheet->add<Label>("", 20, COLOR_NEW_5)->anchor(0, .5f)->pos(-12, -158);
        sheet->add<Button>(UIUtil::GREEN, L("consign_buy_buy"))
            ->size(150, 54)
            ->pos(0, -212)
            ->onTap({this, &LoveCopyPanel::onBuy});
        // The fight button is not among them because draw() greys it by whether the spouse is in
        // the team.
        for (Button* button : {_invite, _leave}) button->grey(!_isMarried, true);
    }

    // Once the fight has begun the exit request must not go out: enter() closes this very module
    // on the way into the scene, and the request would take the player out of the team he enters
    // with. The first test keeps a second call from sending it again.
    void dispose() override {
        if (isDisposed()) return;
        if (the<LoveManager>().isMarry() && !_hasBegun) request(CGMarryCopyExitReq{});
        BasePage::dispose();
    }

protected:
    // One list serves for signing on and for signing off, so a handler added here is also removed
    // again.
    void registerAll(bool isRegister) override {
        registerCmd(&LoveCopyPanel::onGCMarryCopyInviteEchoRsp, isRegister);
        registerCmd(&LoveCopyPanel::onGCMarryCopyDataNotify, isRegister);
        registerCmd(&LoveCopyPanel::onGCMarryCopyBeginNotify, isRegister);
        registerCmd(&LoveCopyPanel::onGCMarryCopyExitRsp, isRegister);
        registerCmd(&LoveCopyPanel::onGCUpdateCopyDataNotify, isRegister);
        addEvent(EventName::NET_RECONNECT_SUCCESS, &LoveCopyPanel::onReconnected, isRegister);
    }

    // Draws first from what the managers know, so the counts and the price stand before any answer
    // comes. An invited player sends no ready request from here, and one who is ready already gets
    // a notice instead.
    void doLoad(const Data& loadData) override {
        draw();
        if (the<CopyTeamManager>().getReadyState()) the<TipsWordManager>().showWord("您已经在多人副本准备状态");
        else if (the<LoveManager>().isMarry() && !loadData.as<LoveData>().isInvite) request(CGMarryCopyReadyReq{});
        Hero* hero = the<WorldManager>().getQuarnel().getHero();
        // The hero may be missing, and while the lock is on he is left as he is.
        if (hero && !the<LockManager>().islock()) hero->reset("task_findway");
    }

private:
    struct Row {
        Node* in = nullptr;
        Sprite *head = nullptr, *frame = nullptr;
        Label *name = nullptr, *power = nullptr;
        void show(const MarryCopyPlayer& player) const {
            head->picture(UIUtil::getPlayerHead(player.playerId, false, player.career))->size(76, 76);
            frame->picture(UIUtil::getPictureFrame(player.playerId, false, player.career))->size(92, 92);
            name->text(player.playerName);
            power->text("战力:" + GameUtil::getNumShow(double(player.power)));
        }
    };

    Row addPlace(Node* stage, float y) {
        // The strip belongs to the stage and not to the row's node, so it stays when the row is
        // hidden and backs the invite button.
        stage->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Place)->pos(0, y);
        Row row{.in = stage->add<Node>()->pos(0, y)};
        row.head = row.in->add<Sprite>()->pos(-242, 0);
        row.frame = row.in->add<Sprite>()->pos(-242, 0);
        row.name = row.in->add<Label>("", 22, COLOR_NEW_5)->anchor(0, .5f)->pos(-170, 20);
        row.power = row.in->add<Label>("", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(-170, -18);
        return row;
    }
    static Label* addCount(Node* sheet, std::string_view caption, float y) {
        sheet->add<Sprite9>(love::Strip, Size{340, 36})->pos(0, y);
        sheet->add<Label>(caption, 18, COLOR_NEW_6)->anchor(0, .5f)->pos(-150, y);
        return sheet->add<Label>("", 20, COLOR_NEW_5)->anchor(1, .5f)->pos(150, y);
    }
    void fillPrize(ListRow& row) {
        // A row may be filled more than once; the earlier cell has to go or two would lie on each
        // other.
        row.removeChildren();
        // Row indices begin at 1 and the vector at 0: row 1 shows _prizes[0].
        row.add<ItemCell>(_prizes[std::size_t(row.index()) - 1])
            ->anchor(.5f, .5f)
            ->pos(row.width() / 2, row.height() / 2);
    }

    // ---- drawing

    static const CopyConfig* cfg() { return the<CopyManager>().getCopyCfg(Copy); }

    // Brings the page up to date and renews _entries, _sales and _prizes, on which onFight(),
    // onBuy() and enter() rely. Without a configuration those three keep their earlier values. The
    // handlers change _others before they call it, since the second place is drawn from that list.
    void draw() {
        if (const PlayerRecord* human = the<RoleManager>().getHumanData())
            _own.show({human->getPlayerId(), human->getRoleName(), human->getPower(), human->getCareer()});
        bool isTogether = !_others.empty();
        _other.in->visible(isTogether);
        if (isTogether) _other.show(_others.front());
        _invite->visible(!isTogether);
        _fight->grey(!isTogether, true);
        if (const CopyConfig* copy = cfg()) {
            const CopyProgress* progress = the<CopyManager>().getCopyItem(Copy);
            _entries = std::max(0, CopyUtil::getCopyTimes(Copy));
            // What was bought is taken from the allowance: 3 allowed and 1 bought leaves 2. A
            // missing progress record counts as none bought. The result may fall below 0, hence
            // the clamp where it is printed.
            _sales = CopyUtil::getCopyBuyCount(Copy) - (progress ? progress->buyTimes : 0);
            _prizes = copy->rewardDescList;
            _rewards->show();
            _coin->picture(GameUtil::getPropIcon(copy->buyMoney.currency))->size(28, 28);
            _price->text(std::to_string(copy->buyMoney.amount));
        }
        _entriesText->text(std::to_string(_entries))->color(_entries ? COLOR_NEW_5 : COLOR_Q_6);
        _salesText->text(std::to_string(std::max(0, _sales)));
        the<LoveManager>().checkCopyWidget(_entries);
    }

    // ---- what he does

    void onFight() {
        auto& tips = the<TipsWordManager>();
        // Entries are checked before the partner, so a player who has neither is told about the
        // entries.
        if (_entries <= 0) return tips.showWord(NoEntries);
        if (_others.empty()) return tips.showWord("请先邀请您的对象入队");
        request(CGMarryCopyBeginReq{});
    }

    void onBuy() {
        // Judged by the count of the last draw(), which is 0 until a configuration has been found.
        if (_sales <= 0) return the<TipsWordManager>().showWord("当日可购买次数为0");
        request(CGBuyCopyTimesReq{Copy});
        draw();
    }

    // ---- messages

    // Whoever loses his connection leaves the team.
    void onReconnected() {
        // Emptied before drawing, so that the spouse's row gives way to the invite button until a
        // team notice fills the list again.
        _others.clear();
        draw();
        if (the<LoveManager>().isMarry() && !the<CopyTeamManager>().getReadyState()) request(CGMarryCopyReadyReq{});
    }
    void onGCMarryCopyInviteEchoRsp(const GCMarryCopyInviteEchoRsp& answer) {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        // The echo code picks the text: 2 looks up love_copy_request2, with the spouse's name as
        // its argument.
        the<TipsWordManager>().showKey("love_copy_request" + std::to_string(answer.echo),
                                       human ? human->getMarryRoleName() : "");
    }
    void onGCMarryCopyDataNotify(const GCMarryCopyDataNotify& team) {
        // The whole list is replaced, so a notice with nobody in it brings back the invite button
        // and greys the fight.
        _others = team.otherPlayerData;
        draw();
    }
    void onGCMarryCopyExitRsp(const GCMarryCopyExitRsp&) {
        _others.clear();
        draw();
    }
    void onGCUpdateCopyDataNotify(const GCUpdateCopyDataNotify& update) {
        if (update.copyList.contains(Copy)) draw();
    }

    void onGCMarryCopyBeginNotify(const GCMarryCopyBeginNotify&) {
        // Set before the wait window opens, so that a close during the wait sends no exit request.
        _hasBegun = true;
        the<ModuleManager>().open(
            FightWaitData{.funcName = "waitStart", .layer = WaitLayer, .callback = {this, &LoveCopyPanel::enter}});
    }
    void enter() {
        const CopyConfig* copy = cfg();
        auto& tips = the<TipsWordManager>();
        // Time has passed since the begin notice, so entries and configuration are looked at
        // again. The test for an empty scene list also guards front() below.
        if (_entries <= 0 || !copy || copy->sceneList.empty()) return tips.showWord(NoEntries);
        // A player who already stands in this copy is not sent into it again.
        if (copy->copyId == the<RoleManager>().getCopyId()) return tips.showKey("copyEnterSameCopy");
        the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD,
                                          EnterWorldEvent{.worldId = copy->sceneList.front(), .autoBuy = 1});
        the<ModuleManager>().close(LoveData::key);
    }

    bool _isMarried, _hasBegun = false;
    int _entries = 0, _sales = 0; // left today
    // Empty means that he is alone; the second row, the invite button and the fight button all
    // follow from it.
    std::vector<MarryCopyPlayer> _others;
    std::vector<Reward> _prizes;
    Row _own, _other;
    ListView* _rewards;
    Label *_entriesText, *_salesText, *_price;
    Sprite* _coin;
    Button *_invite, *_leave, *_fight;
};

} // namespace
ZK_PAGE(LoveCopyPanel)
} // namespace zk
