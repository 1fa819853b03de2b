/*
 * Lets the player settle the number of pieces, the way of splitting and the wishes of one red
 * packet, and sends it. doLoad takes the item from the load data and sets first values; then the
 * tabs, the keyboard and the edit box change _split, _count and _wishes, and send hands these to
 * the manager with the item. The config is looked up by _itemId each time and may be null. The
 * keyboard and the edit box call back into this module, which decides the order of steps in
 * doUnLoad.
 */
#include "core/Date.h"
#include "core/HeartBeat.h"
#include "core/Language.h"
#include "core/Lexicon.h"
#include "engine/CheckBox.h"
#include "engine/EditBox.h"
#include "engine/RichText.h"
#include "loaddata/Common.h"
#include "loaddata/LuckyMoney.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/choice/TabRow.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/LuckyMoney/Blessing.h"
#include "module/modules/LuckyMoney/RedPacketLook.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Guild.h"
#include "state/people/ChatText.h"
#include "state/people/GangManager.h"
#include "state/people/LuckyMoneyManager.h"
#include "state/player/RoleManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size WindowSize{400, 500}, CountBox{120, 38}, WishBox{340, 84}, SplitSize{150, 46};
// Delete and Ok are the two key codes that onKey treats apart; any other code is added to the
// typed text as a character.
constexpr int Delete = 8, Ok = 10, MostTyped = 99999;
constexpr float Left = -170;
constexpr std::string_view SplitKeys[] = {"system_packet_random", "system_packet_average"};

} // namespace

// The player gives a red packet: in how many pieces, of what sizes, and with which wishes.
class LuckyMoneySendModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&LuckyMoneySendModule::onGCGangInfoRsp, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _itemId = loadData.as<LuckyMoneySendData>().itemId;
        const RedGiftConfig* kind = this->kind();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &LuckyMoneySendModule::onClose});
        _window = NodeUtil::newBgLevel3(_root.get(), {.size = WindowSize,
                                                      .title = kind ? std::string_view(kind->name) : "",
                                                      .closeFunc = {this, &LuckyMoneySendModule::onClose},
                                                      .shield = false});
        // Without a config only an empty window remains, which can still be closed.
        if (!kind) return;
        _count = kind->maxCount;
        // One of the prepared wishes is picked at random: with 3 of them the index is drawn from 0
        // to 2. An empty list is tested for first, since its upper end would be -1.
        _wishes = kind->anounce.empty() ? "" : kind->anounce[std::size_t(randomInt(0, int(kind->anounce.size()) - 1))];
        addKind(*kind);
        addCount();
        addWishes();
        _window->add<Label>(L("system_packet_num_range"), 16, COLOR_Q_2)->pos(0, -160);
        _window->add<Button>(UIUtil::YELLOW_FLOWER, "发红包")
            ->size(170, 54)
            ->pos(0, -204)
            ->onTap({this, &LuckyMoneySendModule::send});
    }

    void doUnLoad(const Data& loadData) override {
        // The keyboard goes first, because its closing callback is onTyped, which still writes to
        // _number. The base comes before the Refs are emptied for a like reason: the end of typing
        // uses _text and _edit.
        if (the<ModuleManager>().isOpen(KeyboardData::key)) the<ModuleManager>().close(KeyboardData::key);
        UIModule::doUnLoad(loadData); // which ends his typing
        _window = nullptr, _number = nullptr, _range = nullptr, _text = nullptr, _edit = nullptr;
    }

private:
    const RedGiftConfig* kind() const { return the<LuckyMoneyManager>().getredPacketConfigByItemId(_itemId); }

    void addKind(const RedGiftConfig& kind) {
        _window
            ->add<RichText>(
                COLOR_NEW_6_STR + L("system_packet_type") + COLOR_NEW_5_STR + L(luckymoney::kindKey(kind.openType)), 20)
            ->anchor(0, .5f)
            ->pos(Left, 170);
        auto onSplit = [this](int tab) { _split = RedGiftSplit(tab - 1); };
        auto* splits = _window->add<TabRow>(std::vector<std::string>{"随机红包", "普通红包"}, SplitSize,
                                            Callback<void(int)>{this, onSplit});
        splits->select(1)->pos(-SplitSize.width - 3, 124);
        // Set outright, so that a choice from an earlier load does not linger, whether or not
        // select calls onSplit.
        _split = RedGiftSplit::Random;
        // The keys stand in the order of the tabs, so each hint lands under its own tab: the first
        // on the left at -78, the second on the right at 78.
        for (int i = 0; i < 2; ++i) _window->add<Label>(L(SplitKeys[i]), 16, COLOR_Q_2)->pos(i ? 78 : -78, 88);
    }

    // ---- pieces

    void addCount() {
        _window->add<Label>(L("system_packet_num"), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, 46);
        auto* box = _window->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", CountBox)->pos(76, 46);
        _number =
            box->add<Label>(std::to_string(_count), 20, COLOR_NEW_5)->pos(CountBox.width / 2, CountBox.height / 2);
        box->onTap({this, &LuckyMoneySendModule::openKeyboard});
        _window->add<Label>("个", 20, COLOR_NEW_6)->pos(154, 46);
        _range = _window->add<Label>("", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(Left, 8);
        // The range is shown at once with the guild number known so far. For a guild packet a
        // member then asks for the guild's data, and the answer calls showRange again.
        showRange();
        if (kind()->openType == RedGiftKind::Guild && the<GangManager>().isGangMember()) request(CGGangInfoReq{});
    }

    void showRange() {
        const RedGiftConfig* kind = this->kind();
        // The answer with the guild's data may arrive when there is no label, for instance after
        // doUnLoad.
        if (!kind || !_range) return;
        std::string range = format("%s（%d-%d）", L("system_packet_range"), kind->minCount, kind->maxCount);
        if (kind->openType == RedGiftKind::Guild)
            range += L("system_packet_guild_people_num", the<LuckyMoneyManager>().getGuildPlayerNum());
        _range->text(range);
    }
    void onGCGangInfoRsp(const GCGangInfoRsp&) { showRange(); }

    void openKeyboard() {
        // Typing starts from nothing, though the label keeps the old number until the first key.
        // If the keyboard is closed without one, _count is still 0 and onTyped lifts it to
        // minCount.
        _typed.clear();
        _count = 0;
        the<ModuleManager>().open(KeyboardData{.x = 478,
                                               .y = 655,
                                               .callback = {this, &LuckyMoneySendModule::onKey},
                                               .closeCallback = {this, &LuckyMoneySendModule::onTyped}});
    }

    // The digits are kept in _typed and the number is read from them anew after each key. A
    // leading 0 shows as 1 but stays in the text, so 0 and then 5 gives "05", which is 5. Deleting
    // the last digit shows 0.
    void onKey(int code) {
        if (code == Ok) return;
        if (code == Delete) {
            if (!_typed.empty()) _typed.pop_back();
            _count = _typed.empty() ? 0 : std::atoi(_typed.c_str());
        } else if (_count <= MostTyped) {
            // The limit is tested on the number before this digit: 99999 still takes one more,
            // 999999 takes none. This keeps atoi well within the range of int.
            _typed += char(code);
            _count = std::max(1, std::atoi(_typed.c_str()));
        }
        _number->text(std::to_string(_count));
    }

    void onTyped() {
        const RedGiftConfig* kind = this->kind();
        if (!kind || !_number) return;
        auto& tips = the<TipsWordManager>();
        if (_count > kind->maxCount) tips.showWord(L("system_packet_max") + std::to_string(kind->maxCount));
        if (_count < kind->minCount) tips.showWord(L("system_packet_min") + std::to_string(kind->minCount));
        // A number out of range is told of and then corrected, not refused: with 5 to 100 allowed,
        // 120 becomes 100 and 3 becomes 5.
        _count = std::max(kind->minCount, std::min(_count, kind->maxCount));
        _number->text(std::to_string(_count));
    }

    // ---- wishes

    void addWishes() {
        _window->add<Sprite9>("#common2plist/tongyong_toudi1.png", WishBox)->pos(0, -66);
        _text = _window->add<Label>(_wishes, 18, COLOR_NEW_5)->wrap(WishBox.width - 24)->anchor(0, 1);
        _text->pos(-WishBox.width / 2 + 12, -66 + WishBox.height / 2 - 12);
        // The box lies over the label in the same place, and the two take turns: the label shows
        // the wishes while nobody types, and the box holds text only during typing.
        _edit = _window->add<EditBox>(WishBox)->pos(0, -66);
        _edit->fontSize(18)->textColor(COLOR_NEW_5);
        _edit->onBegin({this, [this] {
                            _text->visible(false);
                            _edit->setText(_wishes);
                        }});
        _edit->onEnd({this, [this] {
                          // The text is cut first and filtered afterwards. A plain letter weighs
                          // 1.5 and a Chinese sign its 3 bytes, up to 60, so 30 letters and 5
                          // signs make 45 + 15 and still fit. The result is in _wishes before the
                          // box is cleared.
                          _wishes = Lexicon::filter(luckymoney::cutBlessing(_edit->text()));
                          _edit->clear();
                          _text->text(_wishes)->visible(true);
                      }});
    }

    void send() {
        const RedGiftConfig* kind = this->kind();
        auto& tips = the<TipsWordManager>();
        if (!kind) return;
        // Without a count, or when HeartBeat refuses, the window stays open for another try. Past
        // these two tests it closes in either case, after the message about the missing guild as
        // well as after sending, and does not wait for the server's answer.
        if (_count <= 0) return tips.showKey("system_packet_input_num");
        if (the<HeartBeat>().refuses()) return;
        if (kind->openType == RedGiftKind::Guild && the<RoleManager>().getHumanData()->getGangId().empty())
            tips.showKey("system_packet_add_guild");
        else the<LuckyMoneyManager>().SendRedGiftRsq(_itemId, _count, _split, _wishes);
        onClose();
    }

    ItemId _itemId = 0;
    int _count = 0;
    RedGiftSplit _split = RedGiftSplit::Random;
    // _typed holds the digits as they were keyed in, and _count the number read from them.
    std::string _wishes, _typed;
    Ref<Window> _window;
    Ref<Label> _number, _range, _text;
    Ref<EditBox> _edit;
};
ZK_MODULE(LuckyMoneySendModule)

} // namespace zk
