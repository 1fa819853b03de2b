#pragma once
#include "engine/draw/Picture.h"
#include "events/Chat.h"
#include "module/UIModule.h"
#include "protocol/Player.h"

namespace zk {

class Button;
class Sprite;
class Sprite9;
struct LinkEvent;

// The chat bar of the main screen: the newest lines, and the ways to the chat, the bag and the friends. A line is
// drawn into a picture once; what comes meanwhile is left to the chat.
class MainChatModule : public UIModule {
public:
    void sendPosition();                      // tells the world where the hero is
    Claim onRecord(const TouchEvent& event);  // of a button that records while it is held
    void onClickText(const LinkEvent& event); // of a text with links

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    struct Line {
        Ref<Sprite> picture;
        std::string key;
        bool isTall() const;
    };

    void onUpdateChatList(const ChatLineEvent& line);
    void place(const std::string& key, const Ref<Picture>& picture);
    void dropOldest(std::string_view newKey);
    void onSelectEmojiEvent(const SelectEmojiEvent& emoji);
    void onShowOrHide(bool show);
    void onMoveChatPanel(const std::string& way);
    void onShowBgOrHide(bool show);
    void showpBagFilledTips(bool full);
    void onUpdataFuncRsp(const GCUpdataFuncRsp& functions);
    void updateButtons();
    Claim openChat(const TouchEvent& event);

    Ref<Node> _bar;
    Ref<Sprite9> _background;
    Ref<Button> _bag, _friends;
    Ref<Sprite> _bagFull;
    std::vector<Line> _lines; // at most two, the older one first
    std::string _drawing;     // key of the line that is being drawn
    std::string _way = "up";
};

} // namespace zk
