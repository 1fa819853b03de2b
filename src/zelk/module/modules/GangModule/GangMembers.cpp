/*
 * Draws the head and rows of member lists and opens what can be done with one member: two kinds of
 * button column, an appointment window and a question before expulsion. Both menus gather Options
 * and hand them to openOptions, which closes its column before it runs the chosen one; that may in
 * turn open a window or an alert. The actions run long after the call that built them, so they
 * hold copies of the member. Changes of post and expulsions go out as requests, and the local
 * member data is not edited here.
 */
#include "module/modules/GangModule/GangMembers.h"

#include "core/Language.h"
#include "core/MsgManager.h"
#include "engine/Button.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/common/UIUtilWidgets.h"
#include "module/manager/AlertManager.h"
#include "module/manager/AlertType.h"
#include "module/modules/GangModule/GangProcessor.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/FriendManager.h"
#include "state/people/GangManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

// The order is shared with GangMemberLook::columns and with the texts in fillGangMember: one index
// picks the title, the place and the value. A new column has to be added in all three.
constexpr std::string_view Heads[] = {"GangMemberModule_name",      "GangMemberModule_zhiwei",
                                      "GangMemberModule_zhandouli", "GangMemberModule_level",
                                      "GangMemberModule_zhangong",  "GangMemberModule_lixian"};
constexpr Size BoxButton{160, 54}, Slot{335, 52};
constexpr float BoxX = 330, ButtonStep = 60;

struct Option {
    std::string_view label;
    std::function<void()> act;
};

// A column of buttons, of which one closes it before it acts. So does a tap beside it.
void openOptions(Node* root, const std::vector<Option>& options, Point at, float opacity) {
    Ref<Node> box = root->add<Node>()->z(100);
    // The closure takes a plain pointer although the outer box is a Ref. The handlers below hang
    // on the box itself, so a Ref in them would keep it alive in a circle.
    auto close = [box = box.get()] { box->remove(); };
    NodeUtil::newShield(box.get(), {root, close}, opacity);
    // Three options give a height of 204. The first button then stands 102 - 42 = 60 above the
    // middle, the next at 0 and the last at -60, so the column stays centred for any number of
    // options.
    Size size{BoxButton.width + 32, float(options.size()) * ButtonStep + 24};
    box->add<Sprite9>("#common2plist/tongyong_teshudiban.png", size)->pos(at);
    float y = at.y + size.height / 2 - 42;
    for (const Option& option : options) {
        auto* button = box->add<Button>(UIUtil::BLUE, L(option.label), 20)->size(BoxButton)->pos(at.x, y);
        button->onTap({root, [close, act = option.act] {
                           auto chosen = act; // closing takes the button away
                           close();
                           chosen();
                       }});
        y -= ButtonStep;
    }
}

Option lookAt(const GangMember& member) {
    return {"GangMemberModule_zhiliao", [member] { the<GangManager>().openCheckPlayer(member); }};
}
Option befriend(const GangMember& member) {
    return {"GangMemberModule_haoyou", [member] { the<GangManager>().oncAddFriend(member); }};
}

void appoint(const PlayerId& memberId, GangPost post) {
    the<MsgManager>().request(CGAppointGangPostReq{memberId, post});
}

// Runs yes for the answer YES alone; with another answer nothing happens.
void ask(Object* owner, const std::string& text, std::function<void()> yes) {
    the<AlertManager>().showAlert({.alertType = AlertType::MOUNT_UPGRADE,
                                   .content = text,
                                   .finishHandler = Callback<void(AlertMode)>{owner,
                                                                              [yes](AlertMode answer) {
                                                                                  if (answer == AlertMode::YES) yes();
                                                                              }},
                                   .yesLabel = L("GangMemberModule_ok"),
                                   .noLabel = L("GangMemberModule_no"),
                                   .size = {440, 240},
                                   .btnConY = -77});
}

// The places of a post, first those that somebody holds.
void openAppointment(Node* root, const GangMember& member) {
    auto& gang = the<GangManager>();
    // One above the z of the option column, so it lies over a column under the same root.
    Ref<Node> box = root->add<Node>()->z(101);
    auto close = [box = box.get()] { box->remove(); };
    auto* window = NodeUtil::newBgLevel3(
        box.get(), {.size = {400, 330}, .title = L("gang_ren_ming"), .closeFunc = {root, close}, .opacity = 50});
    auto* list = window->add<ListView>(Slot, Slot.height + 4)->size(Slot.width, 220)->anchor(.5f, .5f)->pos(0, -20);
    const GangConfig* cfg = gang.getGangCfg();
    // Adds one row for a place of the post; a null holder makes a vacant one. The lambda takes its
    // surroundings by reference and must not outlive this function, while the button's own action
    // copies what it needs.
    auto addSlot = [&](GangPost post, const GangMember* holder) {
        Ref<Node> row = new Node;
        row->size(Slot.width, Slot.height + 4);
        row->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Slot)->anchor(0, 0);
        row->add<Label>(GangManager::getPostStr(post), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(14, 26);
        row->add<Label>(holder ? holder->memberName : "未任命", 18, COLOR_NEW_5)->pos(160, 26);
        // The holder is copied because the pointer leads into GangManager's list, which can change
        // while the window is open. For a vacant place an empty GangMember is kept, and its empty
        // memberId leads straight to the appointment without a question.
        auto give = [member, post, root, close, held = holder ? *holder : GangMember{}] {
            close();
            if (held.memberId.empty()) return appoint(member.memberId, post);
            ask(root, L("GangMemberModule_shiFouTiHuang") + held.memberName + L("GangMemberModule_zhiWu"),
                [member, post, held] {
                    // A replacement is two requests: first the old holder goes back to Member,
                    // then the new one gets the post, so the place is given up before it is
                    // filled.
                    appoint(held.memberId, GangPost::Member);
                    appoint(member.memberId, post);
                });
        };
        row->add<Button>(UIUtil::YELLOW, L("gang_ren_ming"), 18)->size(84, 38)->pos(284, 26)->onTap({root, give});
        list->append(row.get());
    };
    for (GangPost post : {GangPost::ViceLeader, GangPost::Elder}) {
        // A vice leader's places are offered to the leader alone; others who come here see just
        // those of the elders.
        if (post == GangPost::ViceLeader && !gang.isGangBangZhu()) continue;
        int held = 0;
        for (const GangMember* each : gang.getGangMemberData())
            if (each->post == post) addSlot(post, each), ++held;
        // The number of the post less one is its index in postCount. Without a config, or with too
        // short a list, there are no vacant rows, but holders are still listed. With 5 places and
        // 3 holders, 2 vacant rows follow; with more holders than places, none. The limit of 50
        // keeps a huge configured number from flooding the list.
        std::size_t place = std::size_t(post) - 1;
        int places = cfg && place < cfg->postCount.size() ? std::min(cfg->postCount[place], 50) : 0;
        for (; held < places; ++held) addSlot(post, nullptr);
    }
}

} // namespace

void addGangMemberHead(Node* to, Point leftEnd, const GangMemberLook& look) {
    for (std::size_t i = 0; i < std::size(Heads); ++i)
        if (look.columns[i] > 0)
            to->add<Label>(L(Heads[i]), 20, COLOR_NEW_6)->pos(leftEnd.x + look.columns[i], leftEnd.y);
}

void fillGangMember(ListRow& row, const GangMember& member, bool chosen, const GangMemberLook& look) {
    float middle = look.row.height / 2;
    // A row can be filled again, for example when the choice changes, so its old content has to go
    // first. The background is added before the rest, to lie beneath it.
    row.removeChildren();
    row.add<Sprite9>("#common2plist/juezhanhuashan_di2.png", look.row, Rect{136, 30, 1, 1})->anchor(0, 0);
    if (chosen) row.add<Sprite9>("image/bangpai_xuanxiangzhezhao.png", look.row)->anchor(0, 0);
    // lastTime has three cases: 0 means online, another value is the time from which the absence
    // is counted, and no value at all gives the plain offline word. An empty optional doesn't
    // equal 0, so the last case isn't taken for online.
    bool isOnline = member.lastTime == 0;
    std::string online = isOnline          ? L("gang_zai_xian")
                         : member.lastTime ? GangProcessor::getDisTime(*member.lastTime)
                                           : L("GangMemberModule_lixian");
    std::string texts[] = {GameUtil::getStringByWidth(member.memberName, 160, 18),
                           GangManager::getPostStr(member.post),
                           std::to_string(member.power),
                           std::to_string(member.level),
                           std::to_string(member.gangContribute),
                           online};
    // Index 5 is the online text, the one with a colour of its own while the member is there. A
    // column at 0 is skipped here just as in the head.
    for (std::size_t i = 0; i < std::size(texts); ++i)
        if (look.columns[i] > 0)
            row.add<Label>(texts[i], 18, i == 5 && isOnline ? COLOR_Q_3 : COLOR_NEW_5)->pos(look.columns[i], middle);
    if (member.vipLevel > 0)
        row.add<DigitText>("v" + std::to_string(member.vipLevel), NumCol::HAOYOU)->anchor(.5f, .5f)->pos(44, middle);
}

// done runs as soon as the request is sent, not when the server has answered, so it must not count
// on the member being gone. It may be empty.
void askToExpel(Object* owner, const GangMember& member, std::function<void()> done) {
    ask(owner, L("GangMemberModule_shiFouKaiChu") + member.memberName, [id = member.memberId, done] {
        the<MsgManager>().request(CGDeleteMemberGangReq{id});
        if (done) done();
    });
}

void openGangListBox(Node* root, const GangMember& member) {
    auto& gang = the<GangManager>();
    // The choice of buttons rests on two posts, the player's own and the member's, as they are at
    // this moment. An open column doesn't follow later changes.
    GangPost own = gang.getPlayerPost(), other = member.post;
    bool leads = own == GangPost::Leader, helps = own == GangPost::ViceLeader;
    struct Entry {
        Option option;
        bool isShown;
    };
    // The order here is the order of the buttons from the top. Handing over the leadership is for
    // a leader; he may also dismiss vice leaders and elders, whereas a vice leader may dismiss
    // elders alone. Only a plain Member can be appointed, so an elder must first lose his post.
    // The test for expulsion compares posts by number and relies on those below a vice leader
    // having greater ones.
    const Entry entries[] = {
        {{"GangMemberModule_shiliao", [member] { the<GangManager>().openChat(member); }}, true},
        {lookAt(member), true},
        {befriend(member), !the<FriendManager>().isFriendList(member.memberId)},
        {{"GangMemberModule_zhuanrang",
          [root, member] {
              UIUtil::showComfirmAlert(L("gang_shi_fou_zhuan_rang_bang_zhu") + member.memberName,
                                       {root, [id = member.memberId] { appoint(id, GangPost::Leader); }});
          }},
         leads},
        {{"gang_jie_gu",
          [root, member] {
              ask(root, L("GangMemberModule_shiFouJieChu") + member.memberName + L("GangMemberModule_zhiWu"),
                  [id = member.memberId] { appoint(id, GangPost::Member); });
          }},
         (leads && (other == GangPost::ViceLeader || other == GangPost::Elder)) || (helps && other == GangPost::Elder)},
        {{"GangMemberModule_zhiwu", [root, member] { openAppointment(root, member); }},
         (leads || helps) && other == GangPost::Member},
        {{"GangMemberModule_zhuchu", [root, member] { askToExpel(root, member); }},
         leads || (helps && other > GangPost::ViceLeader)},
    };
    // Hidden entries are dropped before the layout, so the column has no gaps and its height fits
    // what is left.
    std::vector<Option> shown;
    for (const Entry& entry : entries)
        if (entry.isShown) shown.push_back(entry.option);
    openOptions(root, shown, {BoxX, 0}, 60);
}

void openGangMemberMenu(Node* root, const GangMember& member, Point at) {
    // The point is turned into root's coordinates before the shift, which is 160 / 2 + 20 = 100.
    // The column is 192 wide, so its left edge lies 4 to the right of the point.
    openOptions(root, {lookAt(member), befriend(member)}, root->fromScreen(at) + Point{BoxButton.width / 2 + 20, 0}, 0);
}

} // namespace zk
