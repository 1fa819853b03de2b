/*
 * Lists the friend requests the player has received and lets him accept, refuse or block each one,
 * or accept or refuse them all. The list comes from the load data or else from the FriendManager,
 * and a later GCFriendDataRsp replaces it. Answering one request removes it from the local copy at
 * once, before the answer is passed to the FriendManager. Every change to the copy is followed by
 * refresh(), except when all are answered, which closes the window.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Friend.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NpcTips.h"
#include "module/common/chat/ChatSender.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/FriendModule/PlayerList.h"
#include "module/util/UIUtil.h"
#include "state/people/FriendManager.h"

namespace zk {

using namespace Palette;

namespace {

// Shared by the legend and the row button, so that the legend explains the very icon the player
// taps.
constexpr std::string_view BlockIcon = "image/haoyou_lahei.png";
constexpr Size Frame{700, 540}, Row{640, 92}, View{640, 326}, Answer{88, 42};

} // namespace

// Who wants to be the player's friend.
class FriendApplyModule : public UIModule {
protected:
    void build() override {
        auto players = addPlayerList(_root.get(), L("friend_haoyoushenqingliebiao"), Frame, Row, View, 30);
        auto* window = players.window->onClose({this, &FriendApplyModule::onClose});
        _list = players.list;
        _empty = window->add<NpcTips>(L("friendnode_meirenshenqing"), NpcTipsOptions{.scale = .8f, .lableSize = 22});
        _empty->pos(-70, 30);
        auto* legend = window->add<Node>()->pos(-330, -196);
        auto* before = legend->add<Label>(L("friend_tongguo"), 16, COLOR_Q_2)->anchor(0, .5f);
        // Placed by the measured width w of the first text: the 24 wide icon covers w + 6 to w +
        // 30 and the second text starts at w + 36, which leaves 6 on either side.
        legend->add<Sprite>(BlockIcon)->size(24, 24)->pos(before->width() + 18, 0);
        legend->add<Label>(L("friend_tongguolahei"), 16, COLOR_Q_2)->anchor(0, .5f)->pos(before->width() + 36, 0);
        // The tap handler copies the answer, because it runs long after build() and its locals are
        // gone.
        auto addAll = [&](const ButtonImages& images, std::string_view textKey, float x, FriendAnswer answer) {
            window->add<Button>(images, L(textKey), 20)->size(140, 52)->pos(x, -196)->onTap({this, [this, answer] {
                                                                                                 answerAll(answer);
                                                                                             }});
        };
        addAll(UIUtil::BLUE, "friend_quanbujujue", 96, FriendAnswer::Refuse);
        addAll(UIUtil::YELLOW_FLOWER, "friend_quanbutongyi", 250, FriendAnswer::Accept);
    }

    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&FriendApplyModule::onGCFriendDataRsp, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &FriendApplyModule::onClose});
        const auto* asked = loadData.find<FriendApplyData>();
        // Load data wins even if its list is empty; the FriendManager is asked only when no such
        // data came along.
        _applyList = asked ? asked->applyList : the<FriendManager>().getApplyFriendList();
        _list->rows({this, [this] { return int(_applyList.size()); }}, {this, &FriendApplyModule::fill});
        refresh();
    }

private:
    // Keeps the placeholder and the rows in step with _applyList, so call it after changing the
    // list.
    void refresh() {
        _empty->visible(_applyList.empty());
        _list->refresh();
    }
    void onGCFriendDataRsp(const GCFriendDataRsp& all) {
        // The whole local copy is overwritten, including any rows already removed by reply().
        _applyList = all.applyList;
        refresh();
    }
    void fill(ListRow& row) {
        // Rows count from 1, the vector from 0.
        const FriendRecord& player = _applyList[std::size_t(row.index()) - 1];
        constexpr float TextX = 104, Upper = 62, Lower = 30, Middle = Row.height / 2;
        row.removeChildren();
        row.add<Sprite9>("#common2plist/cm_but_lan_normal.png", Row)->anchor(0, 0);
        row.add<ChatHead>(.88f)->pos(52, Middle)->show({.playerId = player.playerId, .career = player.career});
        addPlayerName(&row, player.playerName, player.vipLevel, {TextX, Upper});
        row.add<Label>(L("friend_qingqiujiahaoyou"), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(TextX, Lower);
        auto addAnswer = [&](Button* button, float x, FriendAnswer answer) {
            button->pos(x, Middle)->onTap({this, [this, id = player.playerId, answer] { reply(id, answer); }});
        };
        addAnswer(row.add<Button>(UIUtil::YELLOW, L("friend_tongyi"), 18)->size(Answer), 428, FriendAnswer::Accept);
        addAnswer(row.add<Button>(UIUtil::SMALL_BLUE, L("friend_jujue"), 18)->size(Answer), 524, FriendAnswer::Refuse);
        addAnswer(row.add<Button>(BlockIcon)->size(40, 40), 602, FriendAnswer::Block);
    }

    // The id is taken by value on purpose: erasing destroys the record and refresh() may rebuild
    // the row whose button called this, yet the id is still needed for the last line.
    void reply(PlayerId id, FriendAnswer answer) {
        std::erase_if(_applyList, [&](const FriendRecord& one) { return one.playerId == id; });
        refresh();
        the<FriendManager>().onOkAddFriendReq(answer, id);
    }

    void answerAll(FriendAnswer answer) {
        auto& tips = the<TipsWordManager>();
        // With nothing to answer, only a notice appears; no request is made and the window stays
        // open.
        if (_applyList.empty()) return tips.showWord("当前没有申请");
        // Two texts are enough, as build() passes only Accept and Refuse here; Block exists just
        // for single rows.
        tips.showWord(answer == FriendAnswer::Accept ? "已同意所有申请" : "已拒绝所有申请");
        // The id stays empty and the last argument is true, so the listed ids are not passed one
        // by one.
        the<FriendManager>().onOkAddFriendReq(answer, {}, true);
        onClose();
    }

    std::vector<FriendRecord> _applyList;
    ListView* _list = nullptr;
    NpcTips* _empty = nullptr;
};
ZK_MODULE(FriendApplyModule)

} // namespace zk
