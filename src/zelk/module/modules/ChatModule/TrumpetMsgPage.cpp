/*
 * Builds a framed panel with the sender's head, his name and the message, and fills it from the
 * TrumpetData handed to onChosen. The widgets are made once in the constructor, so a later trumpet
 * replaces their contents without rebuilding the page.
 */
#include "engine/Button.h"
#include "engine/RichText.h"
#include "module/BasePage.h"
#include "module/common/chat/ChatSender.h"
#include "module/util/GameUtil.h"
#include "state/people/ChatManager.h"

namespace zk {
namespace {

constexpr Size Frame{454, 155}, Paper{321, 93}, Text{290, 70};
constexpr Point HeadPlace{-170, 0}, PaperPlace{52, -20};
constexpr float NameX = -106, NameY = 50;

} // namespace

// The trumpet that scrolls over the screen now, with its sender.
class TrumpetMsgPage : public BasePage {
public:
    explicit TrumpetMsgPage(Node* container) : BasePage(container) {
        setLocalZOrder(1);
        _root->add<Sprite9>("#main2plist/liaotian_tishikuang.png", Frame)->onTouch({this, [] {}});
        _head = _root->add<ChatHead>(1.1f)->pos(HeadPlace);
        _name = _root->add<ChatNameLine>(290, Color::rgb(0xff8f16))->pos(NameX, NameY);
        auto* paper = _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Paper)->pos(PaperPlace);
        paper->add<Sprite>("#main2plist/icon_labaa.png")->pos(18, Paper.height - 20);
        _text = paper->add<RichText>("", ChatText::FontSize, ChatText::Plain)->wrap(Text.width)->anchor(0, 1);
        // Anchored at its top left, the text grows downward from 93 - 9 = 84.
        _text->pos(10, Paper.height - 9);
        _root->add<Button>("#common2plist/cm_but_guanbixiao_normal.png")
            ->pos(Frame.width / 2 - 18, Frame.height / 2 - 18)
            ->onTap({this, &TrumpetMsgPage::hidePage});
    }

    void onChosen(const Data& data) override {
        const auto& trumpet = data.as<TrumpetData>();
        // A copy, because the name is rewritten with the server for this page while the trumpet's
        // own data must keep the plain one.
        PlayerInfo sender = trumpet.playerInfo;
        sender.name = "[" + GameUtil::getServerAndName(sender.playerId, sender.name) + "]";
        _head->show(sender);
        _name->show(sender, trumpet.titleImg);
        // The leading spaces keep the first line clear of the icon, which sits at x = 18 while the
        // text begins at x = 10.
        _text->set({ChatText::word("    " + trumpet.message)}); // behind the trumpet
    }

private:
    Ref<ChatHead> _head;
    Ref<ChatNameLine> _name;
    Ref<RichText> _text;
};
ZK_PAGE(TrumpetMsgPage)

} // namespace zk
