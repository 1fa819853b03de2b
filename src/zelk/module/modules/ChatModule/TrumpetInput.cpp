/*
 * Lets the player write a trumpet message and sends it as a CGTrumpetReq. The text lives in
 * `_message`: the edit box receives it when typing begins and gives it back, filtered and cut,
 * when typing ends, and a label shows it the rest of the time. send checks level, waiting time,
 * text and stock in that order and stops at the first that fails. What passes reaches shout at
 * once, or after a YES to the gold prompt when there is no trumpet left. The number in stock is
 * drawn on load and again whenever a notice says that trumpets have changed.
 */
#include "base/Utf8.h"
#include "core/HeartBeat.h"
#include "core/Lexicon.h"
#include "core/Spending.h"
#include "engine/CheckBox.h"
#include "engine/EditBox.h"
#include "engine/RichText.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameEnum.h"
#include "protocol/Player.h"
#include "state/item/BagManager.h"
#include "state/people/ChatManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"
#include "tables/Shop.h"

namespace zk {

using namespace Palette;
using namespace ENUM::CHAT_DEFINE;

namespace {
constexpr Size WindowSize{470, 298}, Box{279, 124};
constexpr Point BoxPlace{72, 4};
constexpr float Left = -67; // of everything beside the figure
} // namespace

// The player writes a message that scrolls over everybody's screen.
class TrumpetInput : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&TrumpetInput::onGCItemChangeNotify, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // A text left from an earlier opening would otherwise show up again.
        _message.clear();
        auto* window = _root->add<Window>(WindowSize, L("chat_kuafulaba"), WindowType::SecondLevel);
        window->onClose({this, &TrumpetInput::onClose});
        window->add<Sprite>("image/liaotian_renwu.png")->scale(.82f)->pos(-150, -24);
        _count = window->add<RichText>("", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, 88);
        _left = window->add<Label>("", 16, COLOR_Q_2)->anchor(1, .5f)->pos(208, -70);
        addBox(window);
        _buys = window->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png",
                                      L("copy_new_zidonggoumai"), 18.f);
        _buys->labelColor(COLOR_NEW_5)->pos(Left + 14, -108);
        window->add<Button>(UIUtil::YELLOW_FLOWER, L("common_alert_yes"))
            ->size(130, 46)
            ->pos(146, -110)
            ->onTap({this, &TrumpetInput::send});
        // These two write into widgets made above, including the label from addBox, so they can't
        // run earlier.
        showCount();
        showMessage();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &TrumpetInput::onClose});
    }

    void doUnLoad(const Data& loadData) override {
        UIModule::doUnLoad(loadData); // which ends his typing
        // Ending the typing may call takeTyped, which still uses `_box`, `_text` and `_left`; they
        // are let go of after that.
        _count = nullptr, _text = nullptr, _left = nullptr, _buys = nullptr, _box = nullptr;
    }

private:
    void addBox(Node* window) {
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Box)->pos(BoxPlace);
        // Wrapped 20 narrower than the box, for a margin of 10 on both sides. The anchor is the
        // top left corner, so the text grows downward from y = 4 + 62 - 10 = 56.
        _text = window->add<Label>("", 18)->wrap(Box.width - 20)->anchor(0, 1);
        _text->pos(BoxPlace.x - Box.width / 2 + 10, BoxPlace.y + Box.height / 2 - 10);
        _box = window->add<EditBox>(Box)->pos(BoxPlace);
        _box->fontSize(18)->textColor(COLOR_NEW_5)->limit(TRUMPET_MAX_FONT);
        // The label is hidden while the box shows the same text, or the two would lie over each
        // other.
        _box->onBegin({this, [this] {
                           _text->visible(false);
                           _box->setText(_message);
                       }});
        _box->onEnd({this, &TrumpetInput::takeTyped});
    }

    void takeTyped() {
        // Cut after filtering, since the filter may change the length. The cut counts characters
        // and not bytes, in step with the count in showMessage.
        _message = utf8::cutCharacters(Lexicon::filter(_box->text()), TRUMPET_MAX_FONT);
        _box->clear();
        _text->visible(true);
        showMessage();
    }

    void showMessage() {
        // An empty message is replaced by a hint in another colour. The hint stays out of
        // `_message`, so it can't be sent.
        _text->text(_message.empty() ? L("chat_dianjishuru") : _message)
            ->color(_message.empty() ? COLOR_Q_2 : COLOR_NEW_5);
        _left->text(L("chat_ninhaikeshuru", TRUMPET_MAX_FONT - int(utf8::count(_message))));
    }

    static int trumpets() { return the<BagManager>().getItemCount(TRUMPET_ITEM_ID); }
    void showCount() {
        _count->set({ChatText::word(L("chat_dangqianshengyulaba"), COLOR_NEW_6),
                     ChatText::word(std::to_string(trumpets()), trumpets() ? COLOR_Q_3 : COLOR_Q_6)});
    }

    void onGCItemChangeNotify(const GCItemChangeNotify& notify) {
        // One matching record is enough. The notice merely says when to redraw; the number itself
        // comes from the BagManager.
        for (const ItemRecord& item : notify.changeItemList)
            if (item.itemId == TRUMPET_ITEM_ID) return showCount();
    }

    void send() {
        auto& tips = the<TipsWordManager>();
        if (the<RoleManager>().getLevel() < SEND_TRUMPET_LEVEL)
            return tips.showKey("chat_v365caikefalaba", SEND_TRUMPET_LEVEL);
        // The fraction is dropped for display: with 4.7 left the tip says 4, and below 1 it says 0
        // while sending is still refused.
        if (double left = the<ChatManager>().getSendTrumpetCd(); left > 0)
            return tips.showKey("chat_labalengquezhong", int(left));
        if (utf8::isBlank(_message)) return tips.showKey("chat_no_kong_bai_zi_fu");
        // With no trumpet and the box not ticked, a popup for the item opens and this window
        // stays. Without a config its list of sources is empty.
        if (trumpets() == 0 && !_buys->selected()) {
            const ItemConfig* cfg = the<BagManager>().getItemCfg(TRUMPET_ITEM_ID);
            return void(the<ModuleManager>().openOrTell(SourcePopData{
                .showType = 1, .itemId = TRUMPET_ITEM_ID, .source = cfg ? cfg->source : std::vector<int>{}}));
        }
        if (the<HeartBeat>().refuses()) return; // what he has written stays
        // A trumpet in stock is used without asking about gold, even if the box is ticked.
        if (trumpets() > 0) return shout();
        constexpr int ForGold = 1;
        const ShopConfig* sold = the<ShopManager>().getShopDeailByItemId(ForGold, TRUMPET_ITEM_ID);
        // No separate purchase is requested here: after a YES the same CGTrumpetReq goes out as
        // with a trumpet in stock. The price counts as 0 if the shop doesn't list the item.
        GameUtil::checkGoldEnough({.needGoldCount = sold ? sold->price() : 0,
                                   .dontShowBuyVipGuide = true,
                                   .finishHandler = {this, [this](AlertMode answer) {
                                                         if (answer == AlertMode::YES) shout();
                                                     }}});
    }

    void shout() {
        // The wait starts along with the request, not with its answer, so reopening the window at
        // once doesn't allow a second message.
        the<ChatManager>().setSendTrumpetCd(SEND_TRUMPET_CD);
        request(CGTrumpetReq{_message});
        onClose();
    }

    // Filtered and at most TRUMPET_MAX_FONT characters long, as takeTyped leaves it; what is still
    // in the box isn't part of it.
    std::string _message;
    Ref<RichText> _count;
    Ref<Label> _text, _left;
    Ref<CheckBox> _buys;
    Ref<EditBox> _box;
};
ZK_MODULE(TrumpetInput)
ZK_SPENDS(CGTrumpetReq, GCTrumpetNotify)

} // namespace zk
