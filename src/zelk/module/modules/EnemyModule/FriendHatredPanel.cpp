/*
 * Lists the enemies held by FriendManager and leads the player to one of them. The panel keeps no
 * copy of the list: show() and fill() read it anew, and each answer that can change it calls
 * show(). The hunt runs in steps through the server: hunt() asks where the enemy is,
 * onGCFindEnemyInfoRsp() asks the player whether he will pay, a yes requests the transfer, and its
 * answer closes the module. _hunted carries the enemy's id from the first step to the last
 * request.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/NpcTips.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Player.h"
#include "state/people/FriendManager.h"
#include "state/player/RoleManager.h"
#include "tables/World.h"

namespace zk::enemy {

using namespace Palette;

namespace {

constexpr Size View{696, 412}, Row{696, 84};
constexpr float Columns[] = {50, 172, 304, 418, 524, 632}; // portrait, name, level, kills, deaths, the way to him

// Level 80 with transLevel 2 gives "80(2转)", with transLevel 0 it gives "80级".
std::string levelOf(const FriendRecord& enemy) {
    return enemy.transLevel > 0 ? format("%d(%d转)", enemy.level, enemy.transLevel) : format("%d级", enemy.level);
}

} // namespace

// The list of them. A tap on one shows what can be done with him; who is online can be gone after.
class FriendHatredPanel : public BasePage {
public:
    explicit FriendHatredPanel(Node* container) : BasePage(container) {
        _list = _root->add<ListView>(View, Row.height)->gap(4);
        _list->onRowTap({this, [this](ListRow& row, Point) { onTap(row); }});
        _empty = _root->add<NpcTips>(L("friendhatred_meiyou"), NpcTipsOptions{.scale = .8f, .lableSize = 22});
        _empty->pos(-70, 0);
    }

protected:
    void registerAll(bool isRegister) override {
        BasePage::registerAll(isRegister);
        registerCmd(&FriendHatredPanel::onGCHatredFriendListRsp, isRegister);
        registerCmd(&FriendHatredPanel::onGCFriendDataRsp, isRegister);
        registerCmd(&FriendHatredPanel::onGCAddBlacklistRsp, isRegister);
        registerCmd(&FriendHatredPanel::onGCRemoveBlacklistRsp, isRegister);
        registerCmd(&FriendHatredPanel::onGCFindEnemyInfoRsp, isRegister);
        registerCmd(&FriendHatredPanel::onGCTransferToEnemyRsp, isRegister);
    }
    void doLoad(const Data&) override { show(); }
    // Forgets the marked enemy, so that no row is highlighted when the page is loaded again.
    void onUnload() override { _chosen.clear(); }

private:
    static const std::vector<FriendRecord>& enemies() { return the<FriendManager>().getFriendHatredList(); }

    void show() {
        _empty->visible(enemies().empty());
        // The number of rows is passed as a function that reads the list when called, not as a
        // fixed value.
        _list->rows({this, [] { return int(enemies().size()); }}, {this, &FriendHatredPanel::fill});
    }

    void fill(ListRow& row) {
        // Rows count from 1 and the vector from 0, so row 1 shows element 0.
        const FriendRecord& enemy = enemies()[std::size_t(row.index()) - 1];
        float middle = Row.height / 2;
        // A row can be filled more than once, as after refresh(); without this the new nodes would
        // pile up on the old ones.
        row.removeChildren();
        row.add<Sprite9>("#common2plist/cm_but_lan_normal.png", Row)->anchor(0, 0);
        if (enemy.playerId == _chosen) row.add<Sprite9>("#common2plist/cm_but_lan_pressed.png", Row)->anchor(0, 0);
        // A lastTime of 0 marks an enemy who is online. For others the portrait is grey and a text
        // takes the place of the button, so hunt() can't be started from their rows.
        bool isOnline = enemy.lastTime == 0;
        row.add<Sprite>("#common2plist/beibao_pinzhi_bai.png")->size(70, 70)->pos(Columns[0], middle);
        row.add<Sprite>(GameUtil::getCareerImage(enemy.career))->size(62, 62)->grey(!isOnline)->pos(Columns[0], middle);
        std::string texts[] = {GameUtil::getStringByWidth(enemy.playerName, 130, 20), levelOf(enemy),
                               std::to_string(enemy.killNum), std::to_string(enemy.beKillNum)};
        for (int i = 0; i < 4; ++i) row.add<Label>(texts[i], 20, COLOR_NEW_5)->pos(Columns[i + 1], middle);
        if (!isOnline) return void(row.add<Label>(L("friend_lixian"), 18, COLOR_Q_2)->pos(Columns[5], middle));
        row.add<Button>(UIUtil::YELLOW, L("enemy_hunt"), 18)
            ->size(96, 44)
            ->pos(Columns[5], middle)
            ->onTap({this, [this, id = enemy.playerId] { hunt(id); }});
    }

    void hunt(const PlayerId& id) {
        // No hunt starts while the player has a copy id; he gets a tip and nothing is sent.
        if (the<RoleManager>().getCopyId()) return the<TipsWordManager>().showKey("copy_tips_already_in_copy");
        _hunted = id;
        request(CGFindEnemyReq{id});
    }

    void onTap(ListRow& row) {
        // The id is kept rather than the row number, so the highlight stays with the same enemy if
        // the list changes its order. The refresh below draws the mark.
        _chosen = enemies()[std::size_t(row.index()) - 1].playerId;
        _list->refresh();
        request(CGGetPlayerInfoReq{.playerId = _chosen});
    }

    void onGCHatredFriendListRsp(const GCHatredFriendListRsp&) { show(); }
    void onGCFriendDataRsp(const GCFriendDataRsp&) { show(); } // after a lost connection
    void onGCAddBlacklistRsp(const GCAddBlacklistRsp&) { show(); }
    void onGCRemoveBlacklistRsp(const GCRemoveBlacklistRsp&) { show(); }

    void onGCFindEnemyInfoRsp(const GCFindEnemyInfoRsp& found) {
        // Too little gold ends the hunt before the question is asked.
        if (!found.enoughGold) return GameUtil::showGoldShortage();
        // A scene that isn't in the table doesn't stop the hunt; the question then has an empty
        // scene name.
        const WorldConfig* scene = require<WorldConfig>().find(found.sceneId);
        auto go = [this](AlertMode answer) {
            // Any answer other than YES sends nothing. The id comes from _hunted, as this handler
            // takes none from the answer to the search.
            if (answer == AlertMode::YES) request(CGTransferToEnemyReq{_hunted});
        };
        the<AlertManager>().showAlert(
            {.alertType = "enemy_hunt",
             .content = L("enemy_hunt_ask", scene ? scene->sceneName : "", EnemyTransferPrice),
             .finishHandler = {this, go}});
    }
    // Closes the whole enemy window and not just this page.
    void onGCTransferToEnemyRsp(const GCTransferToEnemyRsp&) { the<ModuleManager>().close("Enemy"); }

    ListView* _list;
    NpcTips* _empty;
    PlayerId _chosen, _hunted;
};
ZK_PAGE(enemy::FriendHatredPanel)

} // namespace zk::enemy
