#include "module/modules/GangModule/GangMembers.h"

#include "core/Language.h"
#include "core/MsgManager.h"
#include "engine/Button.h"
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

constexpr std::pair<std::string_view, float> Columns[] = {
    {"GangMemberModule_name", 150},  {"GangMemberModule_zhiwei", 330},   {"GangMemberModule_zhandouli", 470},
    {"GangMemberModule_level", 600}, {"GangMemberModule_zhangong", 710}, {"GangMemberModule_lixian", 850}};
constexpr Size BoxButton{160, 54}, Slot{335, 52};
constexpr float BoxX = 330;

void appoint(const PlayerId& memberId, GangPost post) {
    the<MsgManager>().request(CGAppointGangPostReq{memberId, post});
}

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
    Ref<Node> box = root->add<Node>()->z(101);
    auto close = [box = box.get()] { box->remove(); };
    auto* window = NodeUtil::newBgLevel3(
        box.get(), {.size = {400, 330}, .title = L("gang_ren_ming"), .closeFunc = {root, close}, .opacity = 50});
    auto* list = window->add<ListView>(Slot, Slot.height + 4)->size(Slot.width, 220)->anchor(.5f, .5f)->pos(0, -20);
    const GangConfig* cfg = gang.getGangCfg();
    auto addSlot = [&](GangPost post, const GangMember* holder) {
        Ref<Node> row = new Node;
        row->size(Slot.width, Slot.height + 4);
        row->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Slot)->anchor(0, 0);
        row->add<Label>(GangManager::getPostStr(post), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(14, 26);
        row->add<Label>(holder ? holder->memberName : "未任命", 18, COLOR_NEW_5)->pos(160, 26);
        auto give = [member, post, root, close, held = holder ? *holder : GangMember{}] {
            close();
            if (held.memberId.empty()) return appoint(member.memberId, post);
            ask(root, L("GangMemberModule_shiFouTiHuang") + held.memberName + L("GangMemberModule_zhiWu"),
                [member, post, held] {
                    appoint(held.memberId, GangPost::Member);
                    appoint(member.memberId, post);
                });
        };
        row->add<Button>(UIUtil::YELLOW, L("gang_ren_ming"), 18)->size(84, 38)->pos(284, 26)->onTap({root, give});
        list->append(row.get());
    };
    for (GangPost post : {GangPost::ViceLeader, GangPost::Elder}) {
        if (post == GangPost::ViceLeader && !gang.isGangBangZhu()) continue;
        int held = 0;
        for (const GangMember* each : gang.getGangMemberData())
            if (each->post == post) addSlot(post, each), ++held;
        std::size_t place = std::size_t(post) - 1;
        int places = cfg && place < cfg->postCount.size() ? std::min(cfg->postCount[place], 50) : 0;
        for (; held < places; ++held) addSlot(post, nullptr);
    }
}

} // namespace

void addGangMemberHead(Node* to, Point leftEnd) {
    for (auto [key, x] : Columns) to->add<Label>(L(key), 20, COLOR_NEW_6)->pos(leftEnd.x + x, leftEnd.y);
}

void fillGangMember(ListRow& row, const GangMember& member, bool chosen) {
    row.removeChildren();
    row.add<Sprite9>("#common2plist/juezhanhuashan_di2.png", GangMemberRow, Rect{136, 30, 1, 1})->anchor(0, 0);
    if (chosen) row.add<Sprite9>("image/paihangbang_xuanzhongzhuangtai.png", GangMemberRow)->anchor(0, 0);
    bool isOnline = member.lastTime == 0;
    std::string online = isOnline          ? L("gang_zai_xian")
                         : member.lastTime ? GangProcessor::getDisTime(*member.lastTime)
                                           : L("GangMemberModule_lixian");
    std::string texts[] = {GameUtil::getStringByWidth(member.memberName, 160, 18),
                           GangManager::getPostStr(member.post),
                           GameUtil::getNumShow(double(member.power)),
                           std::to_string(member.level),
                           std::to_string(member.gangContribute),
                           online};
    for (std::size_t i = 0; i < std::size(texts); ++i)
        row.add<Label>(texts[i], 18, i == 5 && isOnline ? COLOR_Q_3 : COLOR_NEW_5)
            ->pos(Columns[i].second, GangMemberRow.height / 2);
    if (member.vipLevel > 0)
        row.add<Label>("V" + std::to_string(member.vipLevel), 18, COLOR_Q_14)->pos(44, GangMemberRow.height / 2);
}

void askToExpel(Object* owner, const GangMember& member, std::function<void()> done) {
    ask(owner, L("GangMemberModule_shiFouKaiChu") + member.memberName, [id = member.memberId, done] {
        the<MsgManager>().request(CGDeleteMemberGangReq{id});
        if (done) done();
    });
}

void openGangListBox(Node* root, const GangMember& member) {
    auto& gang = the<GangManager>();
    GangPost own = gang.getPlayerPost(), other = member.post;
    bool leads = own == GangPost::Leader, helps = own == GangPost::ViceLeader;
    struct Entry {
        std::string_view label;
        bool isShown;
        std::function<void()> act;
    };
    const Entry entries[] = {
        {"GangMemberModule_shiliao", true, [member] { the<GangManager>().openChat(member); }},
        {"GangMemberModule_zhiliao", true, [member] { the<GangManager>().openCheckPlayer(member); }},
        {"GangMemberModule_haoyou", !the<FriendManager>().isFriendList(member.memberId),
         [member] { the<GangManager>().oncAddFriend(member); }},
        {"GangMemberModule_zhuanrang", leads,
         [root, member] {
             UIUtil::showComfirmAlert(L("gang_shi_fou_zhuan_rang_bang_zhu") + member.memberName,
                                      {root, [id = member.memberId] { appoint(id, GangPost::Leader); }});
         }},
        {"gang_jie_gu",
         (leads && (other == GangPost::ViceLeader || other == GangPost::Elder)) || (helps && other == GangPost::Elder),
         [root, member] {
             ask(root, L("GangMemberModule_shiFouJieChu") + member.memberName + L("GangMemberModule_zhiWu"),
                 [id = member.memberId] { appoint(id, GangPost::Member); });
         }},
        {"GangMemberModule_zhiwu", (leads || helps) && other == GangPost::Member,
         [root, member] { openAppointment(root, member); }},
        {"GangMemberModule_zhuchu", leads || (helps && other > GangPost::ViceLeader),
         [root, member] { askToExpel(root, member); }},
    };
    Ref<Node> box = root->add<Node>()->z(100);
    auto close = [box = box.get()] { box->remove(); };
    NodeUtil::newShield(box.get(), {root, close}, 60);
    auto count = std::ranges::count_if(entries, &Entry::isShown);
    Size size{BoxButton.width + 32, float(count) * 60 + 24};
    box->add<Sprite9>("#common2plist/tongyong_teshudiban.png", size)->pos(BoxX, 0);
    float y = size.height / 2 - 42;
    for (const Entry& entry : entries) {
        if (!entry.isShown) continue;
        auto* button = box->add<Button>(UIUtil::BLUE, L(entry.label), 20)->size(BoxButton)->pos(BoxX, y);
        button->onTap({root, [close, act = entry.act] {
                           auto chosen = act; // closing takes the button away
                           close();
                           chosen();
                       }});
        y -= 60;
    }
}

} // namespace zk
