/*
 * Shows the red packets of others, one large on the left and all of them in a list on the right.
 * The list and the current packet live in RedPacketManager; arrows, rows and the skip button only
 * name another one to it through choose(), and the select event leads to drawPacket(). Opening
 * goes to the server, and its answer plays the envelope's animation, after which the gain is told
 * and the next packet is chosen. Meanwhile the open button stays disabled, and rest() brings back
 * envelope and button.
 */
#include "base/Format.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Activity.h"
#include "module/common/Countdown.h"
#include "module/common/activity/DrawShow.h"
#include "module/common/item/PriceLabel.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/RedPacketActivityModule/panel/RedPacketPage.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"

namespace zk {

using namespace Palette;

namespace {

// The packet takes 356 on the left, and the list gets the rest after a gap of 8.
constexpr Size Room = ActivityPage::Room, Packet{356, HeadedPage::Below.height},
               Others{Room.width - Packet.width - 8, Packet.height};
constexpr Size Row{Others.width - 16, 63}, Envelope{104, 136}, Message{260, 82};
constexpr Color Edge{20, 30, 38, 255};
// The first text carries colour marks and therefore goes into texts that are read as markup.
constexpr std::string_view Somebody = "#7df130[神秘人]#ffffff刚刚发了", Nothing = "暂无可拆红包";

} // namespace

// The red packets that others have handed out. The player looks at one after the other, and opens what he likes.
class UnpackRedPacketPanel : public RedPacketPage {
public:
    explicit UnpackRedPacketPanel(Node* container) : RedPacketPage(container) {
        addPacket();
        addList();
        _show = _root->add<DrawShow>(Room);
    }
    void hidePage() override {
        RedPacketPage::hidePage();
        // onList picks a packet only where none is current, so the choice is given up on leaving.
        the<RedPacketManager>().resetRedPacketId();
    }

protected:
    void registerAll(bool isRegister) override {
        RedPacketPage::registerAll(isRegister);
        registerCmd(&UnpackRedPacketPanel::onList, isRegister);
        registerCmd(&UnpackRedPacketPanel::onOpened, isRegister);
        // Choosing does not draw by itself: the manager holds the choice, and this event brings
        // the drawing.
        addEvent(EventName::SELECT_CUR_SHOW_RED_PACKET_EVENT, &UnpackRedPacketPanel::drawPacket, isRegister);
    }
    bool ask() override { return the<RedPacketManager>().reqRedList(), true; }

    void draw() override {
        RedPacketPage::draw();
        _nobody->visible(the<RedPacketManager>().getList().empty());
        showIncome();
        // While the animation plays, rest() would throw the envelope back and enable the button
        // too early.
        if (!_show->isPlaying()) rest(); // who went away meanwhile finds it closed
        drawPacket();
    }

private:
    // Takes null and does nothing then, so callers can pass on the result of a search as it is.
    static void choose(const RedPacketRecord* packet) {
        if (packet) the<RedPacketManager>().setCurRedPackage(packet->redBagId);
    }

    // The list begins with the first one that he can open.
    void onList(const GCRedBagDataRsp&) {
        auto& packets = the<RedPacketManager>();
        // A packet that is already current stays, so a list that comes later does not pull the
        // player away from it.
        if (!packets.getCurRedPackageData()) choose(packets.getFirstCanOpenRedPackage());
        // The income before any opening. onOpened subtracts it from the new total, so it has to be
        // renewed with each list.
        _gained = packets.getOpenIncome();
        // During the animation this is put off; its end shows the income and the next packet
        // anyway.
        if (!_show->isPlaying()) arrived();
    }

    // ---- the one on show

    void addPacket() {
        // The centre of the left part and its upper edge, from which the places below are
        // reckoned.
        float x = (Packet.width - Room.width) / 2, top = BelowY + Packet.height / 2;
        auto* board = _root->add<Sprite9>("image/duanzao_ditu.png", Packet);
        board->pos(x, BelowY);
        _envelope = _root->add<Sprite>("image/hongbao_da.png")->size(Envelope)->pos(x, top - 78);
        _envelope->add<Sprite>("#common2plist/icon_bangdingyuanbao.png")->size(44, 44)->pos(Envelope.width / 2, 56);
        _words = _root->add<ScrollView>(Message)->anchor(.5f, 1)->pos(x, top - 150);
        _message = _words->content()->add<RichText>("", 18)->wrap(Message.width - 15)->lineSpacing(3)->outline(Edge);
        _message->anchor(0, 1);
        for (bool isRight : {false, true}) {
            auto* arrow = _root->add<Button>("#common2plist/tongyong_jiantou.png");
            // One picture serves both arrows: a scale of -1 mirrors it for the right side.
            arrow->scale(isRight ? -1.f : 1.f, 1)->pos(x + (isRight ? 150.f : -150.f), top - 78);
            arrow->onTap({this, [isRight] {
                              // The neighbour is looked up at the tap and not when the arrow is
                              // made, since list and choice change in between.
                              auto& packets = the<RedPacketManager>();
                              choose(isRight ? packets.getNextRightRedPackage() : packets.getNextLeftRedPackage());
                          }});
            (isRight ? _right : _left) = arrow;
        }
        float low = top - Packet.height;
        _status = _root->add<RichText>("", 18, COLOR_NEW_12)->anchor(0, .5f)->pos(x + 20 - Packet.width / 2, low + 104);
        _time = _root->add<Countdown>(18.f, COLOR_NEW_14, CountdownOptions{.over = "已过期"});
        _time->anchor(1, .5f)->pos(x + Packet.width / 2 - 20, low + 104);
        auto* skip = _root->add<Button>(UIUtil::YELLOW)->face("word/yurenhongbao_zi_buchai.png")->size(130, 50);
        skip->pos(x - 84, low + 42)->onTap({this, &UnpackRedPacketPanel::skip});
        _open = _root->add<Button>(UIUtil::GREEN)->face("word/yurenhongbao_zi_chaikai.png")->size(130, 50);
        _open->name("open")->pos(x + 84, low + 42)->onTap({this, &UnpackRedPacketPanel::open});
        _price = _root->add<PriceLabel>(18.f, COLOR_NEW_12, COLOR_NEW_14)->pos(x + 84, low + 78);
    }

    void drawPacket() {
        auto& packets = the<RedPacketManager>();
        // Null if nothing is chosen, for instance with an empty list; what follows up to the early
        // return has to bear that.
        const RedPacketRecord* packet = packets.getCurRedPackageData();
        // An arrow shows only if there is a packet on its side.
        _left->visible(packets.getNextLeftRedPackage());
        _right->visible(packets.getNextRightRedPackage());
        _time->visible(packet);
        _price->visible(packet)->money(RoleProp::bindGold, packet ? packet->openMoney : 0);
        // An opened packet turns grey. The plain colour has to be set as well, or the grey would
        // stay on for the next one.
        _envelope->color(packet && packet->isOpen == RedPacketStatus::Opened ? Color{150, 150, 150, 255} : Color{});
        // The rows mark the current packet, so they are filled again whenever it changes.
        _rows->refresh();
        if (!packet) {
            _message->set("          " + std::string(Nothing));
            _words->toStart();
            return void(_status->set(L("redpacket__unopen")));
        }
        std::string said = format("%s%d绑元红包,并且对所有人说:\n", Somebody, packet->virtualMoney);
        // Only the fixed part is read as markup; the sender's words join as a run of their own
        // afterwards.
        std::vector<TextRun> runs = RichText::parse(said);
        runs.push_back({.text = packet->detail, .color = Color::rgb(0xf7b71e)}); // a player's words are no markup
        _message->set(std::move(runs));
        _words->show(packet->redBagId);
        bool isNew = packet->isOpen == RedPacketStatus::Unopened;
        // Shows lastTimes before openTimes, such as 3/10, and then whether this player has opened
        // it.
        _status->set(format("%s#f7b71e%d/%d%s", L("redpacket__unopen2"), packet->lastTimes, packet->openTimes,
                            isNew ? "#5fe03d(未拆)" : "#ff5a46(已拆)"));
        // When the time is over, the list is asked for again.
        _time->until(packets.getEndTime(*packet), {this, [] { the<RedPacketManager>().reqRedList(); }}); // newer ones
    }

    void skip() {
        auto& packets = the<RedPacketManager>();
        // Goes to the right, and from the last packet back to the first that can be opened. With
        // neither, a message says that there is none.
        const RedPacketRecord* next = packets.getNextRightRedPackage();
        if (!next) next = packets.getFirstCanOpenRedPackage();
        if (next) choose(next);
        else the<TipsWordManager>().showWord(Nothing);
    }
    void open() {
        auto& packets = the<RedPacketManager>();
        // openRedPacket takes no packet, it works on the manager's current one, so there must be
        // one.
        if (packets.getCurRedPackageData()) packets.openRedPacket();
        else the<TipsWordManager>().showWord(Nothing);
    }

    // The packet swells and turns until it bursts, and tells what was in it.
    void onOpened(const GCOpenRedBagRsp& opened) {
        auto& packets = the<RedPacketManager>();
        // Takes over the new total and keeps the former one for the difference. This comes before
        // the check for a running page, so the next gain is right even if this one is not shown.
        std::int64_t before = std::exchange(_gained, opened.openIncome);
        // The answer holds the total and not the single gain: from 300 to 350 makes 50. A negative
        // former total or one that has not grown gives 0, and then no gain is told.
        std::int64_t gain = before >= 0 && opened.openIncome > before ? opened.openIncome - before : 0;
        if (!_root->isRunning()) return;
        // Prevents a second opening during the animation; rest() enables it again.
        _open->enabled(false);
        std::vector<Ref<Action>> swelling;
        // Seven turns of .09 seconds make .63, just as long as the swelling beside them. The last
        // angle is 0, so the envelope is upright for the two turns that follow.
        for (float angle : {-5.f, 5.f, -8.f, 8.f, -11.f, 11.f, 0.f}) swelling.push_back(rotateTo(.09f, angle));
        auto burst = sequence(
            {together({sequence(std::move(swelling)), scaleTo(.63f, 1.15f)}), turnTo(.25f, 90), turnTo(.25f, 0)});
        // The id is copied, because the message is only a reference and may be gone when the
        // animation ends.
        _show->play(_envelope, burst, {this, [this, gain, id = opened.redBagId, &packets] {
                                           rest();
                                           if (gain > 0) tellGain(gain);
                                           showIncome();
                                           // Looks on from the opened packet first, then from the
                                           // start of the list.
                                           const RedPacketRecord* next = packets.getNextCanRedPackage(id);
                                           if (!next) next = packets.getFirstCanOpenRedPackage();
                                           if (next) choose(next);
                                           else drawPacket();
                                       }});
    }
    void rest() {
        // Undoes what the animation may have left at any point: size, angle and turn.
        _envelope->scale(1)->rotation(0)->turn(0);
        _open->enabled(true);
    }
    void tellGain(std::int64_t gain) {
        auto* won = _root->add<Label>(format("+%d绑元", gain), 30, COLOR_Q_9)->outline({95, 30, 10, 255}, 2)->z(5);
        won->pos(_envelope->pos());
        popUp(won);
        // Stays for .9 seconds, rises and fades for .4, and then removes itself, so no labels pile
        // up on the page.
        won->run(sequence({delay(.9f), together({moveBy(.4f, {0, 50}), fadeOut(.4f)}), removeSelf()}));
    }

    // ---- all of them

    void addList() {
        float x = (Room.width - Others.width) / 2, top = BelowY + Others.height / 2;
        _root->add<Sprite9>("image/duanzao_ditu.png", Others)->pos(x, BelowY);
        _root->add<Label>("红包列表", 20, COLOR_Q_9)->pos(x, top - 24);
        // Of the 86 left out, 44 lie above the rows for the title and 42 below them for the
        // income.
        constexpr float Height = Others.height - 86;
        _rows = _root->add<ListView>(Size{Row.width, Height}, Row.height)->pos(x, top - 44 - Height / 2);
        _rows->rows({this, [] { return int(the<RedPacketManager>().getList().size()); }},
                    {this, &UnpackRedPacketPanel::fillPacket});
        _rows->onRowTap({this, [](ListRow& row, Point) {
                             const auto& list = the<RedPacketManager>().getList();
                             // Rows count from one. The list may have grown shorter since it was
                             // drawn, so the index is checked before it is used.
                             if (row.index() <= int(list.size())) choose(&list[std::size_t(row.index()) - 1]);
                         }});
        _nobody = _root->add<Label>("暂无红包", 18, COLOR_9)->pos(_rows->pos());
        _income = _root->add<Label>(L("redpacket__unpack_get2"), 16, COLOR_Q_9)->pos(x - 10, top - Others.height + 22);
        _icon = _root->add<Sprite>("#common2plist/icon_bangdingyuanbao.png")->size(22, 22);
    }
    void fillPacket(ListRow& row) {
        // A reference and not a copy, because the address is compared with that of the current
        // packet below.
        const RedPacketRecord& packet = the<RedPacketManager>().getList()[std::size_t(row.index()) - 1];
        const RedPacketRecord* current = the<RedPacketManager>().getCurRedPackageData();
        // A row can be filled more than once, so its former contents go first.
        row.removeChildren();
        if (&packet == current) row.add<Sprite9>("image/haoyou_xuanzhongkuang.png", Row)->anchor(0, 0);
        std::string end = packet.isOpen == RedPacketStatus::Opened ? "#ff5a46(已拆)" : "";
        row.add<RichText>(
               format("%s%d红包\n#7df130<line:%d>拆红包%s", Somebody, packet.virtualMoney, packet.redBagId, end), 16)
            ->wrap(Row.width - 20)
            ->anchor(0, .5f)
            ->pos(10, Row.height / 2);
        row.add<Sprite>("image/yurenhongbao_fengexian.png")->pos(Row.width / 2, 2);
    }
    void showIncome() {
        auto& packets = the<RedPacketManager>();
        _income->text(format("%s%d/%d", L("redpacket__unpack_get2"), packets.getOpenIncome(), packets.openLimit()));
        // Set after the text, as the place depends on the label's width.
        _icon->pos(_income->x() + _income->width() / 2 + 16, _income->y());
    }

    Sprite *_envelope = nullptr, *_icon = nullptr;
    ScrollView* _words = nullptr; // senders may say a lot
    RichText *_message = nullptr, *_status = nullptr;
    Button *_left = nullptr, *_right = nullptr, *_open = nullptr;
    Countdown* _time = nullptr;
    PriceLabel* _price = nullptr;
    ListView* _rows = nullptr;
    Label *_income = nullptr, *_nobody = nullptr;
    // Made in the constructor; draw() and onList() ask it whether the animation is still playing.
    DrawShow* _show;
    std::int64_t _gained = 0; // before the latest packet
};
ZK_PAGE(UnpackRedPacketPanel)

} // namespace zk
