/*
 * Lays out the mail list on the left and the chosen mail on the right, and draws both from the
 * processor's state. Taps and ticks go to the processor, which changes its selection or sends a
 * request and then calls the update methods here. The panel keeps no copy of the selection: rows
 * and content ask the processor again at each drawing. Mail data comes from EmailManager, and
 * places in the list count from 1.
 */
#include "module/modules/FriendModule/emailPanel/EmailPanel.h"

#include "base/Utf8.h"
#include "core/Date.h"
#include "core/Language.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/NpcTips.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/RunesCells.h"
#include "module/manager/LinkManager.h"
#include "module/modules/FriendModule/emailPanel/EmailProcessor.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/ObjType.h"
#include "state/people/EmailManager.h"

namespace zk {

using namespace Palette;

ZK_PAGE(EmailPanel)

namespace {

constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png", Tick = "#common2plist/tongyong_gouxuan.png",
                           NoTick = "#common2plist/tongyong_gouxuankuang.png";
// The two papers stand side by side: the list spans -332 ± 198, so -530 to -134, and the content
// 206 ± 324, so -118 to 530, with 16 between them.
constexpr Size Side{396, 560}, Content{648, 560}, Row{380, 84}, Body{608, 250}, Things{608, 92}, Answer{150, 54};
constexpr float SideX = -332, ContentX = 206, FootHeight = 56, Cell = 86;
// Both limits belong together: eight Chinese characters of three UTF-8 bytes make 24 bytes. A
// title of nine such characters is cut to eight and gets the dots, and one of eight stays whole.
constexpr std::size_t LongestTitle = 8, TitleBytes = 24; // in the list

std::string shortTitle(const std::string& title) {
    return utf8::count(title) > LongestTitle ? std::string(utf8::cutBytes(title, TitleBytes)) + "..." : title;
}

} // namespace

// The processor gets a page whose widgets do not exist yet. That works because its constructor
// just stores the reference; it first draws in load, after this constructor has finished.
EmailPanel::EmailPanel(Node* container) : BasePage(container), _processor(new EmailProcessor(*this)) {
    auto* side = _root->add<Sprite9>(Paper, Side)->pos(SideX, 0);
    _list = side->add<ListView>(Size{Row.width, Side.height - FootHeight - 12}, Row.height)->gap(4);
    _list->anchor(0, 0)->pos(8, FootHeight);
    _list->rows({this, [] { return int(the<EmailManager>().getOrderEmailList().size()); }},
                {this, &EmailPanel::fillMail});
    _list->onRowTap({this, [this](ListRow& row, Point) { _processor->onSelectMailItem(row.index()); }});
    _all = side->add<CheckBox>(NoTick, Tick, "全选", 18)->labelColor(COLOR_NEW_5)->pos(34, FootHeight / 2);
    // The box for all hands over to the processor, which changes its set of ticks and has the rows
    // drawn again from it.
    _all->onChange({this, [this](bool on) {
                        if (on) _processor->allSelectCheckBoxLogic();
                        else _processor->allUnSelectCheckBoxLogic();
                    }});
    _root->add<Sprite9>(Paper, Content)->pos(ContentX, 0);
    _empty =
        _root->add<NpcTips>(L("email_empty"), NpcTipsOptions{.scale = .8f, .lableSize = 22})->pos(ContentX - 60, 0);
    addContent();
}

void EmailPanel::addContent() {
    _content = _root->add<Node>()->pos(ContentX, 0);
    float left = -Body.width / 2;
    // Adds a caption and returns the empty label behind it. The value starts 8 after the measured
    // caption, so captions of other lengths need no new numbers.
    auto addLine = [&](std::string_view caption, float y) {
        auto* name = _content->add<Label>(caption, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(left, y);
        return _content->add<Label>("", 20, COLOR_NEW_5)->anchor(0, .5f)->pos(left + name->width() + 8, y);
    };
    _sender = addLine("发件人:", 250);
    _title = addLine("标    题:", 214);
    _content->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{Body.width + 16, Body.height + 16})
        ->pos(0, 62);
    _body = _content->add<ScrollView>(Body)->pos(0, 62);
    // The text hangs from its upper left corner and grows downward. Wrapping at 608 - 16 = 592
    // leaves 8 free on either side.
    _text = _body->content()->add<RichText>("", 18, COLOR_NEW_5)->wrap(Body.width - 16)->anchor(0, 1)->pos(8, 0);
    _text->lineSpacing(6)->onLink({this, [](const LinkEvent& link) { the<LinkManager>().gotoLink(link.target); }});
    _content->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{Things.width + 16, Things.height + 12})
        ->pos(0, -134);
    _things = _content->add<ScrollView>(Things, ScrollView::Horizontal)->pos(0, -134);
    _delete = _content->add<Button>(UIUtil::BLUE, "删除")->size(Answer)->pos(-95, -234);
    _delete->onTap({this, [this] { _processor->onDeleteLogic(); }});
    _receive = _content->add<Button>(UIUtil::YELLOW_FLOWER, "领取")->size(Answer)->pos(95, -234);
    _receive->onTap({this, [this] { _processor->requestReceiveSelectEmail(); }});
}

void EmailPanel::doLoad(const Data& loadData) { _processor->load(loadData); }

void EmailPanel::dispose() {
    // The processor refers to this page, so it is disposed before the page's own base. The
    // exchange empties the member first, and a second call then finds nothing to dispose.
    if (_processor) std::exchange(_processor, nullptr)->dispose();
    BasePage::dispose();
}

void EmailPanel::updatePanel() {
    _list->show();
    updateEmailContentUI();
}

void EmailPanel::updateAllListItem() { _list->refresh(); }

void EmailPanel::updateBtnsUI() {
    // Deleting looks at the shown mail alone, while receiving looks at the ticked ones too, so a
    // changed tick can change the second button.
    _delete->grey(!_processor->selectedMail());
    _receive->grey(!_processor->isAttachEmail());
}

void EmailPanel::fillMail(ListRow& row) {
    const EmailRecord* mail = _processor->mailAt(row.index());
    // A place past the end of the list gives null, and the row then stays empty. The old children
    // go first, so that a row filled again does not pile them up.
    row.removeChildren();
    if (!mail) return;
    row.add<Sprite9>("#common2plist/cm_but_lan_normal.png", Row)->anchor(0, 0);
    if (row.index() == _processor->selectMailIndex())
        row.add<Sprite9>("image/haoyou_xuanzhongkuang.png", Row)->anchor(0, 0);
    // Status 0 is an unread mail, the same test by which the processor decides to send the Read
    // request.
    row.add<Sprite>(mail->status == 0 ? "image/youjian_youjian.png" : "image/youjian_youjiankai.png")
        ->pos(40, Row.height / 2);
    if (EmailManager::isEmailDataHasAttachment(*mail)) row.add<Sprite>("image/youjian_libao.png")->pos(62, 24);
    row.add<Label>(shortTitle(mail->title), 20, mail->status ? COLOR_Q_2 : COLOR_NEW_5)->anchor(0, .5f)->pos(82, 56);
    row.add<Label>(Date(mail->createTime).format(L("email_word_send_time")), 16, COLOR_NEW_6)
        ->anchor(0, .5f)
        ->pos(82, 26);
    auto* box = row.add<CheckBox>(NoTick, Tick)->pos(Row.width - 34, Row.height / 2);
    // The tick is set before the handler is attached, so drawing a row is not taken for the
    // player's choice.
    box->selected(_processor->isTicked(row.index()));
    // The place is copied into the handler rather than read from the row later.
    box->onChange({this, [this, place = row.index()](bool on) { _processor->onSelectCheckIndex(place, on); }});
}

void EmailPanel::updateEmailContentUI() {
    const EmailRecord* mail = _processor->selectedMail();
    _content->visible(mail);
    _empty->visible(!mail);
    updateBtnsUI();
    // The cells are removed before the early return, so an empty list does not leave the last
    // mail's things behind.
    _things->content()->removeChildren();
    if (!mail) return;
    auto& mails = the<EmailManager>();
    _sender->text(mails.getEmailSendName(mail->emailId))->color(COLOR_Q_4);
    _title->text(mails.getEmailTitle(mail->emailId));
    _text->set(EmailManager::parseEmail(*mail));
    // The height is read after the text was set, since it depends on the wrapped lines.
    _body->contentSize({Body.width, _text->height()})->show(mail->emailId);
    float x = 4;
    for (const ItemRecord& thing : mail->attachment) {
        Ref<ItemData> item = new ItemData(thing);
        Node* cell = nullptr;
        // Rubble is drawn by RunesCells as a single rune in the middle, where the key 1 joins
        // position and item. It is then scaled to the width of an ItemCell to fit the same row.
        if (ObjType::isRubble(thing.itemId)) {
            auto* rune = _things->content()->add<RunesCells>(RunesOptions{.noShowName = true, .showTips = true});
            constexpr float Middle = RunesCells::WIDTH / 2;
            cell = rune->setPositionList({{1, {Middle, Middle}}})->setItemDatas({{1, item}})->rendCells();
            cell->scale(ItemCell::WIDTH / RunesCells::WIDTH);
        } else {
            cell = _things->content()->add<ItemCell>(item.get());
        }
        // Received things stay visible but grey. The exchange places the cell at the old x and
        // moves on by 86: 4, 90, 176; after three cells x is 262, which becomes the content's
        // width below.
        cell->grey(mail->isReceived, true)->pos(std::exchange(x, x + Cell), -ItemCell::WIDTH - 8);
    }
    _things->contentSize({x, Things.height})->show(mail->emailId);
}

} // namespace zk
