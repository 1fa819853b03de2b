/*
 * Runs a scratch card that four word items pay for, beside the prizes and the words themselves.
 * The first touch sends the request while the finger goes on wiping, so the answer can come before
 * or after the finger is lifted. touchCard and onWon both call show, and the one that comes second
 * uncovers the prize. A delayed renew then puts the card back, and it also ends a round whose
 * answer does not come. _phase tells every handler whether a message or touch still belongs to the
 * present round.
 */
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "loaddata/Chat.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/activity/DrawShow.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/AlertType.h"
#include "module/manager/Busy.h"
#include "module/manager/LinkManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/OtherActivityModule/featuresPlay/ScratchCover.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Player.h"
#include "state/activity/FeaturesPlayManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Room{596, 484}, Card{450, 84};
constexpr float Top = Room.height / 2, CardY = -142, WordsY = -32;
constexpr int PrizesInRow = 7, FewestRows = 2;
constexpr float LongestWait = 5; // for an answer
constexpr std::string_view Screen = "FeaturesPlay";

} // namespace

// Four words make a card. A touch on it asks the server for the prize, and the finger wipes its cover away.
class TreasureActivityPage : public BasePage {
public:
    explicit TreasureActivityPage(Node* container) : BasePage(container) {
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Room);
        addPrizes();
        addWords();
        addCard();
        std::string source = the<FeaturesPlayManager>().getCurSoureText();
        _root->add<RichText>("获取途径：" + source, 18, COLOR_NEW_5)
            ->onLink({this, &TreasureActivityPage::follow})
            ->anchor(0, .5f)
            ->pos(24 - Room.width / 2, 24 - Top);
    }

    // A page destroyed in the middle of a round must still give back its share of drawsOnShow.
    ~TreasureActivityPage() override { keepSecret(false); }

    void showPage() override {
        BasePage::showPage();
        renew();
    }
    void hidePage() override {
        BasePage::hidePage();
        _phase = Ready;
        keepSecret(false);
        // Drops a waiting renew, so that it does not run on a hidden page. showPage renews the
        // card anyway.
        _root->stopActions();
    }

protected:
    void registerAll(bool isRegister) override {
        BasePage::registerAll(isRegister);
        registerCmd(&TreasureActivityPage::onWon, isRegister);
        registerCmd(&TreasureActivityPage::onGiven, isRegister);
        registerCmd(&TreasureActivityPage::onItems, isRegister);
        registerCmd(&TreasureActivityPage::onPlayerData, isRegister);
        registerCmd(&TreasureActivityPage::onRefused, isRegister);
    }

private:
    // Ready has a whole cover, Wiping has the finger on it, Released waits for the answer, and
    // Shown lets the prize be seen. Every round goes back to Ready through renew or hidePage.
    enum Phase { Ready, Wiping, Released, Shown }; // of the card

    // Nobody is told of the prize before he has seen it.
    void keepSecret(bool to) {
        // drawsOnShow is a counter outside this page, so it moves only when the wish changes.
        // Asking twice for secrecy adds 1, and the first release takes that 1 away again.
        if (std::exchange(_isSecret, to) != to) drawsOnShow += to ? 1 : -1;
    }

    // ---- what can be won

    void addPrizes() {
        constexpr Size List{590, 180};
        constexpr float RowHeight = 90, Step = 83;
        _root->add<Label>("刮奖可得", 20, COLOR_NEW_6)->pos(0, Top - 20);
        // Must be filled before the list gets its callbacks, since both of them read it.
        _prizes = the<FeaturesPlayManager>().getTreasureRewardItems();
        auto* list = _root->add<ListView>(List, RowHeight)->pos(0, Top - 40 - List.height / 2);
        // Rounds up to whole rows: 15 prizes need 3. For 5 prizes one row would do, but two are
        // shown.
        auto rows = [this] { return std::max(FewestRows, (int(_prizes.size()) + PrizesInRow - 1) / PrizesInRow); };
        list->rows({this, rows}, {this, [this](ListRow& row) {
                                      // Cells are made anew at each filling, so they do not pile
                                      // up when a row is filled again.
                                      row.removeChildren();
                                      for (int i = 0; i < PrizesInRow; ++i) {
                                          // Rows count from 1 and cells from 0, so the fourth cell
                                          // of the second row shows prize 10. Cells beyond the
                                          // last prize stay as empty frames.
                                          auto prize = std::size_t((row.index() - 1) * PrizesInRow + i);
                                          auto* cell = row.add<ItemCell>()->setBgShowAlways(true);
                                          cell->scale(.9f)->pos(8 + Step * float(i), 10);
                                          if (prize < _prizes.size()) cell->setReward(_prizes[prize]);
                                          else cell->clear();
                                      }
                                  }});
    }

    // ---- the words

    void addWords() {
        for (ItemId word : the<FeaturesPlayManager>().getTreasureNeedItems()) {
            // Read before the word is added, so the size is the number of words so far. Four words
            // stand at -180, -60, 60 and 180, even about the middle; another number of words would
            // need another offset than 1.5.
            float x = (float(_words.size()) - 1.5f) * 120;
            auto* cell = _root->add<ItemCell>()->setBgShowAlways(true)->anchor(.5f, .5f)->pos(x, WordsY);
            auto* plus =
                _root->add<Button>("#common2plist/cm_but_jiahao_normal.png")->size(34, 34)->pos(x + 34, WordsY - 28);
            plus->name("ask" + std::to_string(_words.size() + 1))->onTap({this, [this, word] { invite(word); }});
            _words.push_back({word, cell, plus});
        }
    }
    void drawWords() {
        for (Word& word : _words) {
            int held = the<BagManager>().getItemCount(word.id);
            // A word that he lacks is grey and cannot be touched, and its plus button appears
            // instead.
            word.cell->initForIcon(word.id, {.count = held, .bind = 1});
            word.cell->setColourGray(held == 0)->touchable(held > 0);
            word.plus->visible(held == 0);
        }
    }

    // He asks all players for a word that he lacks.
    void invite(ItemId word) {
        auto& game = the<FeaturesPlayManager>();
        const ItemConfig* cfg = the<BagManager>().getItemCfg(word);
        if (!cfg) return;
        if (int left = game.getSendChatCDTime())
            return the<TipsWordManager>().showWord("发送聊天冷却时间剩余" + std::to_string(left) + "秒");
        // substr counts bytes, and common Chinese characters take three each in UTF-8, so 9 keeps
        // three whole characters. A shorter name is taken as it is.
        constexpr std::size_t ThreeCharacters = 9;
        // Runs after invite has returned. The captured reference is bound to the manager itself
        // and not to the local name, and the word is copied.
        auto onAnswer = [&game, word](AlertMode answer) {
            if (answer != AlertMode::YES) return;
            game.sendChatWord(word);
            the<ModuleManager>().open(ChatLoadData{.channel = 0});
            the<ModuleManager>().close(Screen);
        };
        the<AlertManager>().showAlert(
            {.alertType = AlertType::Teams_Apply_TIPS,
             .content = "是否邀请世界频道的玩家给您赠送一个" + cfg->name.substr(0, ThreeCharacters) + "字",
             .finishHandler = {this, onAnswer},
             .size = {480, 270},
             .btnConY = -90});
    }

    void follow(const LinkEvent& link) {
        the<LinkManager>().gotoLink(link.target);
        the<ModuleManager>().close(Screen);
    }

    // ---- the card

    void addCard() {
        _card = _root->add<Sprite9>("image/duanzao_ditu.png", Card)->pos(0, CardY);
        _card->add<Label>("恭喜你中奖了：", 20, COLOR_NEW_12)->anchor(1, .5f)->pos(Card.width / 2, Card.height / 2);
        _prize = _card->add<ItemCell>()->setShowQualityEffect(true)->anchor(.5f, .5f)->scale(.8f)->touchable(false);
        _prize->pos(Card.width / 2 + 44, Card.height / 2);
        // Added after the label and the prize so that it lies over them. The text and the hand
        // come later still and so stay above the cover.
        _cover = _card->add<ScratchCover>("image/jiqingdabao_guaka.png", Card)->pos(Card.width / 2, Card.height / 2);
        _text = _card->add<Label>("", 24, COLOR_NEW_12)
                    ->outline({40, 55, 70, 255}, 2)
                    ->pos(Card.width / 2, Card.height / 2);
        _hand = _card->add<Sprite>("image/jiqingdabao_shou.png");
        _card->onTouch({this, &TreasureActivityPage::touchCard});
    }

    // Its cover is whole again, over whatever the words now allow.
    void renew() {
        // Has to come before drawState, which leaves the card alone in any other phase.
        _phase = Ready;
        keepSecret(false);
        _root->stopActions();
        _cover->renew();
        // A fade that is still running would otherwise take the restored cover away again.
        _cover->stopActions();
        _prize->clear();
        drawState();
    }

    void drawState() {
        drawWords();
        // The words follow the bag at any time, but the card does not change during a round, even
        // if the words have been used up meanwhile.
        if (_phase != Ready) return;
        _state = the<FeaturesPlayManager>().getState();
        _text->text(_state == FeaturesPlayManager::engoughItem      ? "划动刮大奖"
                    : _state == FeaturesPlayManager::noEngoughLevel ? "9 0 级 可 刮 奖"
                                                                    : "集齐\"激情打宝\"可刮奖");
        _text->visible(true);
        _hand->stopActions();
        _hand->visible(_state == FeaturesPlayManager::engoughItem)->pos(70, 26);
        if (_hand->visible())
            _hand->run(sequence({moveTo(2, {Card.width - 60, 26}), delay(1), moveTo(0, {70, 26})})->forever());
    }

    Claim touchCard(const TouchEvent& event) {
        if (event.phase == TouchEvent::Began) {
            if (_phase != Ready || _state != FeaturesPlayManager::engoughItem) return false;
            // Both are set before the request goes out, so the answer finds a round in progress
            // and a win of the round before does not count for this one.
            _phase = Wiping, _hasWon = false;
            keepSecret(true);
            _text->visible(false);
            _hand->visible(false);
            the<FeaturesPlayManager>().scratch();
        }
        // The round may have been ended under the finger, by a refusal for instance. The rest of
        // that touch is then taken but wipes nothing.
        if (_phase != Wiping) return true;
        _cover->wipe(event.at);
        if (event.phase == TouchEvent::Began || event.phase == TouchEvent::Moved) return true;
        // Any phase but Began and Moved ends the round, a cancelled touch as well. How much was
        // wiped plays no part.
        _phase = Released;
        // The wait has to be started before show is called, because show stops it when the prize
        // is already known. The other way round it would cut the showing of the prize short.
        _root->run(sequence({delay(LongestWait), call({this, &TreasureActivityPage::renew})}));
        show();
        return true;
    }

    // What his finger has left of the cover goes, too.
    void show() {
        // Needs both the lifted finger and the answer. Moving on to Shown keeps a second call from
        // starting the effects again.
        if (_phase != Released || !_hasWon) return;
        _phase = Shown;
        keepSecret(false);
        _cover->run(fadeOut(.3f));
        popUp(_prize);
        // Ends the wait for an answer, so that the time for looking at the prize is the only thing
        // that renews the card.
        _root->stopActions();
        float rest = the<FeaturesPlayManager>().delayUpdateTime();
        _root->run(sequence({delay(rest), call({this, &TreasureActivityPage::renew})}));
    }

    void onWon(const GCDabaoRsp& won) {
        // An answer that comes after the wait has run out finds the card Ready and is dropped.
        // Only the first item of an answer is shown.
        if (won.itemList.empty() || (_phase != Wiping && _phase != Released)) return;
        const ItemRecord& prize = won.itemList[0];
        _prize->initForIcon(prize.itemId, {.count = prize.count, .bind = prize.bind});
        _hasWon = true;
        show();
    }
    void onRefused(const GCError&) {
        // Without a prize to come the card starts over at once instead of waiting out the five
        // seconds. An error that arrives while a prize is shown leaves it there.
        if (_phase == Wiping || _phase == Released) renew();
    }
    void onGiven(const GCGiveDabaoItemRsp&) { drawState(); }
    void onItems(const GCItemChangeNotify& change) {
        // One changed word is enough to draw all of them, so the search ends at the first.
        for (const ItemRecord& item : change.changeItemList)
            if (std::ranges::find(_words, item.itemId, &Word::id) != _words.end()) return drawState();
    }
    void onPlayerData(const GCPlayerDataUpdata& update) {
        // The level is one of the things that decide whether the card may be scratched.
        if (RoleManager::valueIn(update, RoleProp::level)) drawState();
    }

    struct Word {
        ItemId id;
        ItemCell* cell;
        Button* plus;
    };
    std::vector<Reward> _prizes;
    std::vector<Word> _words;
    Node *_card = nullptr, *_hand = nullptr;
    ItemCell* _prize = nullptr;
    ScratchCover* _cover = nullptr;
    Label* _text = nullptr;
    int _state = FeaturesPlayManager::noEngoughLevel;
    Phase _phase = Ready;
    bool _hasWon = false, _isSecret = false;
};
ZK_PAGE(TreasureActivityPage)

} // namespace zk
