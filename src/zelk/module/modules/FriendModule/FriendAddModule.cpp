/*
 * Lists players the server proposes for a friend task and asks all of them for friendship with a
 * single request. Building the window already requests the candidates; each answer replaces the
 * stored list and redraws the rows, and the blue button repeats that request. The yellow button
 * sends the ids of whatever list is held at that moment. The server's reply to it sets a flag that
 * marks the rows as asked and turns later taps into a mere notice.
 */
#include "engine/Button.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/FriendModule/PlayerList.h"
#include "module/util/GameUtil.h"
#include "module/util/UIUtil.h"
#include "protocol/Friend.h"

namespace zk {

using namespace Palette;

namespace {

constexpr std::string_view Done = "一键添加成功,请耐心等候";
constexpr Size Frame{720, 560}, Row{660, 104}, View{660, 368}, Answer{190, 56};

} // namespace

// Players to befriend for the task that asks for friends, all of them with one tap.
class FriendAddModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&FriendAddModule::onGCGetAddBranchTaskFriendRsp, isRegister);
        registerCmd(&FriendAddModule::onGCOneKeyAddBranchTaskFriendRsp, isRegister);
    }

    void build() override {
        auto [window, list] = addPlayerList(_root.get(), "word/haoyou_zi_tianjiahaoyou.png", Frame, Row, View, 24);
        window->onClose({this, &FriendAddModule::onClose});
        _list = list;
        // The list pulls its row count and contents through these callbacks, so until the first
        // answer arrives it has 0 rows.
        _list->rows({this, [this] { return int(_candidates.size()); }}, {this, &FriendAddModule::fill});
        window->add<Button>(UIUtil::BLUE)
            ->face("word/haoyou_zi_zzaimiliangyuan.png")
            ->size(Answer)
            ->pos(-110, -210)
            ->onTap({this, [this] { request(CGGetAddBranchTaskFriendReq{}); }});
        window->add<Button>(UIUtil::YELLOW_FLOWER)
            ->face("word/haoyou_zi_yijiantianjia.png")
            ->size(Answer)
            ->pos(110, -210)
            ->onTap({this, &FriendAddModule::askAll});
        request(CGGetAddBranchTaskFriendReq{});
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &FriendAddModule::onClose});
    }

private:
    void fill(ListRow& row) {
        // Rows count from 1, so row 1 shows _candidates[0].
        const FriendCandidate& player = _candidates[std::size_t(row.index()) - 1];
        constexpr float Left = 108, Right = 330, Upper = 78, Step = 28;
        // A row may be filled more than once; without this the new children would pile up on the
        // old ones.
        row.removeChildren();
        row.add<Sprite9>("#common2plist/cm_but_lan_normal.png", Row)->anchor(0, 0);
        row.add<Sprite>(player.career == 2 ? "image/duorenwfuben_touxiangnv.png" : "image/duorenwfuben_touxiangnan.png")
            ->pos(54, Row.height / 2);
        addPlayerName(&row, player.name, player.vipLevel, {Left, Upper});
        auto addLine = [&](float x, float y, const std::string& text) {
            row.add<RichText>(text, 18, COLOR_NEW_5)->anchor(0, .5f)->pos(x, y);
        };
        // With Upper 78 and Step 28, the name and the two lines below it sit at heights 78, 50 and
        // 22 of the 104 high row.
        addLine(Left, Upper - Step, "等级:#0b8109" + std::to_string(player.level));
        addLine(Left, Upper - 2 * Step, "仙盟:#0b8109" + (player.gangName.empty() ? "无" : player.gangName));
        addLine(Right, Upper - Step, player.line == 0 ? "位置:#da1a27离线" : "位置:#0b8109" + player.sceneName);
        addLine(Right, Upper - 2 * Step, "战力:#ba03fe" + GameUtil::getNumShow(double(player.power)));
        if (_hasAsked) row.add<Sprite>("word/bangpai_yishengqing")->pos(Row.width - 70, Row.height / 2);
    }

    void askAll() {
        // The flag is set by the server's answer, not by the tap, so this notice appears only once
        // the request has been answered.
        if (_hasAsked) return the<TipsWordManager>().showWord(Done);
        CGOneKeyAddBranchTaskFriendReq all;
        for (const FriendCandidate& player : _candidates) all.playerIdList.push_back(player.playerId);
        request(all);
    }

    void onGCGetAddBranchTaskFriendRsp(const GCGetAddBranchTaskFriendRsp& answer) {
        // The list must be replaced before show(), because the row callbacks read _candidates.
        _candidates = answer.firendList;
        _list->show();
    }
    void onGCOneKeyAddBranchTaskFriendRsp(const GCOneKeyAddBranchTaskFriendRsp&) {
        _hasAsked = true;
        the<TipsWordManager>().showWord(Done);
        _list->show();
    }

    std::vector<FriendCandidate> _candidates;
    bool _hasAsked = false;
    ListView* _list = nullptr;
};
ZK_MODULE(FriendAddModule)

} // namespace zk
