/*
 * Opens a small window with a question about one player and two buttons, and sends the matching
 * request through FriendManager. The type in the load data steers everything: checkCanOpen() may
 * hold an application back, question() words the text, and confirm() or cancel() acts on the
 * answer. Four of the types are changes that the player starts himself, where cancelling does
 * nothing. For an application both buttons send an answer.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/EditBox.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Friend.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/manager/ByItself.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/FriendManager.h"

namespace zk {

using namespace Palette;

namespace {

// FriendListsModule passes 1, 2, 4 and 5 as plain numbers, so these values must not shift.
enum Type { ToBlack = 1, Remove = 2, Asks = 3, ToEnemies = 4, FromEnemies = 5 };
constexpr Size Frame{460, 220}, Answer{150, 54};

} // namespace

// Asks before the player changes what another one is to him, or whether he wants to be his friend.
class PopFriendSelectModule : public UIModule {
public:
    // Who has been answered in the list meanwhile isn't asked about again, and nobody who types is interrupted: the red
    // dot stays.
    bool checkCanOpen(const Data& loadData) override {
        const auto* data = loadData.find<PopFriendSelectData>();
        // Only an application can be held back; the player's own changes open at once.
        if (!data || data->type != Asks) return true;
        return !EditBox::focused() &&
               FriendManager::find(the<FriendManager>().getApplyFriendList(), data->friendData.playerId);
    }

protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData.as<PopFriendSelectData>();
        // Closing by this callback calls neither confirm() nor cancel(), so no refusal is sent.
        the<UIManager>().addUIShowEffect(_root.get(), {this, &PopFriendSelectModule::onClose});
        auto* frame = _root->add<Sprite9>("#common2plist/tongyong_teshudiban.png", Frame)->onTouch({this, [] {}});
        // Without the right data there is nobody to ask about, and the frame stays empty.
        if (!loadData.find<PopFriendSelectData>()) return;
        frame->add<RichText>("", 20, COLOR_NEW_5)
            ->set(question())
            ->align(Align::Centre)
            ->wrap(Frame.width - 40)
            ->anchor(.5f, .5f)
            ->pos(Frame.width / 2, Frame.height / 2 + 32);
        // The centres are 230 - 95 = 135 and 230 + 95 = 325, so the 150 wide buttons leave 40
        // between them.
        auto addAnswer = [&](const ButtonImages& images, std::string_view word, float x, bool yes) {
            auto* button = frame->add<Button>(images)->size(Answer)->pos(Frame.width / 2 + x, 48);
            button->face(word)->onTap({this, [this, yes] {
                                           if (yes) confirm();
                                           else cancel();
                                           // Either answer closes the window, without waiting for
                                           // what the request brings.
                                           onClose();
                                       }});
        };
        addAnswer(UIUtil::BLUE, "word/haoyou_zi_quxiao.png", -95, false);
        addAnswer(UIUtil::YELLOW_FLOWER, "word/haoyou_zi_queding.png", 95, true);
    }

private:
    std::vector<TextRun> question() const {
        auto plain = [](std::string text) { return TextRun{.text = std::move(text), .color = COLOR_NEW_5}; };
        TextRun name{.text = " " + _data.friendData.name + " ", .color = COLOR_Q_3};
        switch (_data.type) {
        case ToBlack: return {plain(L("friendpop_shifouba")), name, plain(L("friendpop_tianjiaheimingdan"))};
        case ToEnemies: return {plain(L("friendpop_shifouba")), name, plain(L("friendpop_tianjiachouren"))};
        case Remove:
        case FromEnemies: return {plain(L("friendpop_shifoushanchu")), name, plain(" ?")};
        // This is Asks, but also any number outside the enum, which confirm() and cancel() treat
        // as an application too.
        default: return {name, plain(L("friendpop_shenqingtishi"))};
        }
    }

    void confirm() const {
        auto& friends = the<FriendManager>();
        const PlayerId& id = _data.friendData.playerId;
        switch (_data.type) {
        case ToBlack: return friends.onAddBlacklistReq(id);
        case ToEnemies: return friends.onAddHatredReq(id);
        case FromEnemies: return friends.onRemoveHatredListReq(id);
        case Remove:
            // One type serves two lists, so membership at the moment of the answer decides. A
            // friend is removed as a friend, otherwise a blocked player leaves the blacklist, and
            // for somebody in neither list nothing is sent.
            if (friends.isFriendList(id)) friends.onRemoveFriendReq(id);
            else if (friends.isBlackFriendList(id)) friends.onRemoveBlacklistReq(id);
            return;
        default: friends.onOkAddFriendReq(FriendAnswer::Accept, id);
        }
    }

    void cancel() const {
        // For types 1, 2, 4 and 5 a no leaves things as they are. For the rest it is an answer of
        // its own, and the other player is refused.
        if (_data.type >= ToBlack && _data.type <= FromEnemies && _data.type != Asks) return;
        the<TipsWordManager>().showKey("friendpop_canrenjujue");
        the<FriendManager>().onOkAddFriendReq(FriendAnswer::Refuse, _data.friendData.playerId);
    }

    PopFriendSelectData _data;
};
ZK_MODULE(PopFriendSelectModule)
ZK_COMES_AS(Question)

} // namespace zk
