/*
 * Lets a player make up a red packet and send it. The first combo box picks the item, and its
 * config fills the other three, so a new choice there refills them. The text comes from a random
 * preset or from the edit box, and say() keeps the stored and the displayed one alike. send()
 * reads the boxes at the moment of the tap, and the answer picks a new preset and asks for the
 * income again. Indices into the choices count from one throughout.
 */
#include "base/Format.h"
#include "base/Utf8.h"
#include "core/Date.h"
#include "core/Lexicon.h"
#include "core/Tables.h"
#include "engine/EditBox.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "module/common/choice/UIComboBox.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/RedPacketActivityModule/panel/RedPacketPage.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Player.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

// The form stands on the left, the words take what is left after a gap of 8. In a room 800 wide
// the words would get 800 - 330 - 8 = 462.
constexpr Size Room = ActivityPage::Room, Form{330, HeadedPage::Below.height},
               Words{Room.width - Form.width - 8, Form.height};
constexpr std::string_view BoundGold = "#common2plist/icon_bangdingyuanbao.png";
constexpr const char* Captions[] = {"redpacket__packet_money", "redpacket__packet_num", "redpacket__anouce_money",
                                    "redpacket__open_consume"};

template <class Number> std::vector<std::string> textsOf(const std::vector<Number>& numbers) {
    std::vector<std::string> texts;
    for (Number number : numbers) texts.push_back(std::to_string(number));
    return texts;
}
// Turns a place counted from one into its value: of {10, 20, 30}, index 2 gives 20. An index of 0
// or 4, or an empty list, gives a zero value instead of reading past the end.
template <class Number> Number chosen(const std::vector<Number>& numbers, int index) {
    return index >= 1 && index <= int(numbers.size()) ? numbers[std::size_t(index) - 1] : Number();
}

// What fits into the announcement: a character of several bytes takes twice as much room as a letter.
std::string fitting(std::string_view text) {
    // The sum may reach 120 but not pass it, which makes 80 letters or 40 characters of several
    // bytes, or a mixture such as 40 letters and 20 characters.
    constexpr float Most = 120, Letter = 1.5f, Character = 3;
    float sum = 0;
    std::size_t at = 0;
    while (at < text.size()) {
        // Steps over the continuation bytes of UTF-8, which begin with the bits 10, so that a cut
        // never falls inside a character.
        std::size_t next = at + 1;
        while (next < text.size() && (static_cast<unsigned char>(text[next]) & 0xC0) == 0x80) ++next;
        sum += next - at > 1 ? Character : Letter;
        // Leaves before the place moves on, so the character that goes over the limit is dropped
        // whole: the 81st letter would make 121.5.
        if (sum > Most) break;
        at = next;
    }
    return std::string(text.substr(0, at));
}

} // namespace

// Hands out a red packet that others open: what it is made of, how often it can be opened, what it promises and costs,
// and what the sender says.
class SendRedPacketPanel : public RedPacketPage {
public:
    explicit SendRedPacketPanel(Node* container) : RedPacketPage(container) {
        addWords();
        addForm();
    }
    void hidePage() override {
        RedPacketPage::hidePage();
        closeBoxes();
    }

protected:
    void registerAll(bool isRegister) override {
        RedPacketPage::registerAll(isRegister);
        drawOn<GCRedBagDataRsp>(isRegister);
        registerCmd(&SendRedPacketPanel::onSent, isRegister);
        registerCmd(&SendRedPacketPanel::onItems, isRegister);
    }
    bool ask() override { return the<RedPacketManager>().reqRedList(false), true; }

    void draw() override {
        RedPacketPage::draw();
        auto& packets = the<RedPacketManager>();
        std::int64_t most = packets.sendLimit();
        // The income on show stops at the limit: 620 of at most 500 reads 500/500.
        _income->text(
            format("%s%d/%d", L("redpacket__send_packet_get"), std::min(packets.getSendIncome(), most), most));
        // The icon follows the end of the label, whose width changes with the numbers, so the text
        // has to be set first.
        _icon->pos(_income->x() + _income->width() / 2 + 18, _income->y());
        // Only an empty text is replaced, so drawing again keeps what the sender has typed.
        if (_detail.empty()) choosePreset();
        showItems();
    }

private:
    // The order is that of Captions and of the rows from top to bottom. Boxes comes last and so
    // gives their number.
    enum Box { Item, Times, Promise, Price, Boxes };

    // ---- the choices

    void addForm() {
        // Centre of the form, measured from the middle of the page. In a room 800 wide it is -235,
        // and the form reaches from -400 to -70.
        float x = (Form.width - Room.width) / 2;
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Form)->pos(x, BelowY);
        // Has to be filled before the boxes are made, since optionsOf reads it for the first box
        // and, through packet(), for the others.
        for (auto& [key, packet] : require<RedPacketConfig>()) _items.push_back(ItemId(key.number));
        for (int box = Boxes - 1; box >= 0; --box) { // an open list hangs over those below
            // The rows are 62 apart: the first lies 44 below the upper edge of the form, the last
            // 44 + 3 * 62 = 230 below it.
            float y = BelowY + Form.height / 2 - 44 - 62 * float(box);
            _root->add<Label>(L(Captions[box]), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(x + 20 - Form.width / 2, y);
            _boxes[box] = _root->add<UIComboBoxEx>(
                ComboBoxOptions{.texts = optionsOf(Box(box)),
                                .off = "image/yurenhongbao_shuzidi.png",
                                .on = "image/yurenhongbao_shuzidi.png",
                                .listSize = {170, 120},
                                .listBg = "image/shouchong_kuozhanxinxidi.png",
                                .btnTextSize = 18,
                                .btnTextColor = {95, 224, 61, 255},
                                .listItemSize = {170, 32},
                                .btnBg = "image/cm_null.png",
                                .shownUntil = "("},
                Callback<void(int)>{this, [this, box](int index) { onChosen(Box(box), index); }});
            // Opening one box closes the others, so two lists never hang open together. The z goes
            // from 4 for the item down to 1 for the price.
            _boxes[box]->onOpening({this, [this, box] { closeBoxes(_boxes[box]); }})->z(Boxes - box)->pos(x + 60, y);
            if (box == Promise || box == Price) _boxes[box]->add<Sprite>(BoundGold)->size(24, 24)->pos(-64, 0);
        }
        _root->add<Button>(UIUtil::GREEN)
            ->face("word/yurenhongbao_zi_fahongbao.png")
            ->size(170, 58)
            ->clickInterval(1000)
            ->pos(x, BelowY - Form.height / 2 + 48)
            ->onTap({this, &SendRedPacketPanel::send});
    }

    // Gives a reference, so the stand-by for an unknown item is static and outlives the call. Its
    // lists are empty, which leaves the boxes without options and makes chosen() give zeros.
    const RedPacketConfig& packet() const {
        static const RedPacketConfig none{};
        const RedPacketConfig* found = the<RedPacketManager>().getredPacketConfig(chosen(_items, _item));
        return found ? *found : none;
    }
    std::vector<std::string> optionsOf(Box box) const {
        if (box == Times) return textsOf(packet().openTimes);
        if (box == Promise) return textsOf(packet().virtualMoney);
        if (box == Price) return textsOf(packet().openMoney);
        std::vector<std::string> names;
        for (ItemId id : _items) {
            const ItemConfig* item = the<BagManager>().getCfg(id);
            names.push_back(format("%s(%d)", item ? item->name : "", the<BagManager>().getItemCount(id)));
        }
        return names;
    }
    void closeBoxes(const UIComboBoxEx* except = nullptr) {
        // Entries are null until addForm has made their boxes, hence the check.
        for (UIComboBoxEx* box : _boxes)
            if (box && box != except) box->setButtonSelected(false);
    }
    void showItems() { _boxes[Item]->setTexts(optionsOf(Item)); }
    void onItems(const GCItemChangeNotify&) { showItems(); }

    // Another packet has other choices, of which the first is the one on show.
    void onChosen(Box box, int index) {
        // The other three boxes need no handling here, because send() reads them itself. It also
        // ends the matter if setting their index below should report a choice in turn.
        if (box != Item) return;
        _item = index;
        // New texts and the first index go together, for an old index could lie outside the new
        // list.
        for (Box other : {Times, Promise, Price}) _boxes[other]->setTexts(optionsOf(other))->setButtonSelectIndex(1);
    }

    // ---- what he says

    void addWords() {
        // Centre of the right part. In a room 800 wide it is 169, and the part begins at -62,
        // which is 8 after the form's end.
        constexpr float X = (Room.width - Words.width) / 2;
        float top = BelowY + Words.height / 2;
        _root->add<Sprite9>("image/duanzao_ditu.png", Words)->pos(X, BelowY);
        auto* envelope = _root->add<Sprite>("image/hongbao_da.png")->size(132, 172)->pos(X, top - 100);
        envelope->add<Sprite>(BoundGold)->size(54, 54)->pos(66, 72);
        _root->add<Label>(L("redpacket__anounce"), 18, COLOR_Q_9)
            ->anchor(0, .5f)
            ->pos(X + 18 - Words.width / 2, top - 204);
        _box = _root->add<EditBox>(Size{130, 36}, "#common2plist/tongyong_xianshikuang.png")->hint("点击输入");
        _box->textColor(COLOR_NEW_5)->anchor(0, .5f)->pos(X + 106 - Words.width / 2, top - 204);
        _box->onReturn({this, &SendRedPacketPanel::onTyped});
        constexpr Size View{Words.width - 28, 82};
        _view = _root->add<ScrollView>(View)->anchor(0, 1)->pos(X + 18 - Words.width / 2, top - 228);
        _text = _view->content()->add<RichText>("", 18, COLOR_NEW_12)->wrap(View.width - 10)->lineSpacing(3);
        _text->anchor(0, 1);
        _income =
            _root->add<Label>(L("redpacket__send_packet_get"), 18, COLOR_Q_9)->pos(X - 8, top - Words.height + 24);
        _icon = _root->add<Sprite>(BoundGold)->size(26, 26);
    }
    // The one place that changes the text: what is stored for sending and what the player sees are
    // set together.
    void say(const std::string& text) {
        _detail = text;
        _text->set(std::vector<TextRun>{{.text = text}}); // what he types is no markup
        _view->toStart();
    }
    void choosePreset() {
        const auto& presets = packet().detail;
        // An empty list is caught first, as there would be no index to draw from it.
        say(presets.empty() ? "" : presets[std::size_t(randomInt(0, int(presets.size()) - 1))]);
    }
    void onTyped() {
        std::string typed = Lexicon::filter(fitting(_box->text()));
        // Cleared even if nothing is left of the input, so that send() does not take the same
        // words a second time.
        _box->clear();
        // Empty input leaves the former text standing.
        if (!typed.empty()) say(typed);
    }

    void send() {
        closeBoxes();
        // Words still in the box, not yet confirmed with return, count as typed and go out with
        // this packet.
        if (!_box->text().empty()) onTyped();
        ItemId item = chosen(_items, _item);
        const ItemConfig* cfg = the<BagManager>().getCfg(item);
        // Without the item in the bag the player is told its name, and nothing is sent.
        if (the<BagManager>().getItemCount(item) <= 0)
            return the<TipsWordManager>().showWord(L("redpacket__no_inbag") + (cfg ? cfg->name : ""));
        the<RedPacketManager>().sendPacket(
            {.itemId = item,
             .count = chosen(packet().openTimes, _boxes[Times]->getSelectedIndex()),
             .virtualMoney = chosen(packet().virtualMoney, _boxes[Promise]->getSelectedIndex()),
             .openMoney = chosen(packet().openMoney, _boxes[Price]->getSelectedIndex()),
             .detail = _detail});
    }
    // The text just sent gives way to a preset, so typed words serve for one packet only.
    void onSent(const GCSendRedBagRsp&) {
        the<TipsWordManager>().showWord("红包已发出");
        choosePreset();
        the<RedPacketManager>().reqRedList(false); // what it brings
    }

    std::vector<ItemId> _items; // of which packets are made
    // Counted from one like the index of a combo box, so the first item is chosen from the start.
    int _item = 1;              // its place among them
    UIComboBoxEx* _boxes[Boxes] = {};
    EditBox* _box = nullptr;
    ScrollView* _view = nullptr;
    RichText* _text = nullptr;
    Label* _income = nullptr;
    Sprite* _icon = nullptr;
    // Goes out with the packet; empty until draw() has chosen a preset.
    std::string _detail;
};
ZK_PAGE(SendRedPacketPanel)

} // namespace zk
