/*
 * Keeps the shown place and the ticked places, and turns the player's choices into Read, Receive
 * and Delete requests. Places are looked up in the manager's current list at each use, while
 * requests carry mail ids. The state is changed before the page is told to draw, because the page
 * reads it back. Replies and notices from the server arrive here too, and a deletion or a new list
 * resets the choice.
 */
#include "module/modules/FriendModule/emailPanel/EmailProcessor.h"

#include "engine/Scene.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/FriendModule/emailPanel/EmailPanel.h"
#include "state/people/EmailManager.h"

#include <algorithm>

namespace zk {

static const std::vector<Ref<EmailData>>& mails() { return the<EmailManager>().getOrderEmailList(); }

void EmailProcessor::load(const Data& loadData) {
    Processable::load(loadData);
    _page.updatePanel();
}

void EmailProcessor::registerAll(bool isRegister) {
    addEvent(EventName::GET_NEW_EMAIL, &EmailProcessor::onGetNewEmailEvent, isRegister);
    registerCmd(&EmailProcessor::onGCEmailOperateRsp, isRegister);
    registerCmd(&EmailProcessor::onGCEmailListNotify, isRegister);
}

const EmailRecord* EmailProcessor::mailAt(int place) const {
    // With three mails, places 1 to 3 give mails()[0] to mails()[2], while 0 and 4 give null. The
    // callers rely on this for an empty list, where the shown place is still 1.
    return place >= 1 && place <= int(mails().size()) ? &mails()[std::size_t(place) - 1]->record : nullptr;
}

// ---- choosing

void EmailProcessor::onSelectMailItem(int place) {
    const EmailRecord* mail = mailAt(place);
    if (!mail) return;
    // The status is not touched here; the rows and the content are drawn again when the reply with
    // Read comes.
    if (mail->status == 0) request(CGEmailOperateReq{{{mail->emailId, EmailOperation::Read}}});
    _selectMailIndex = place;
    _page.updateAllListItem();
    _page.updateEmailContentUI();
}

void EmailProcessor::onSelectCheckIndex(int place, bool ticked) {
    if (ticked) _selectCheckBoxIndexList.insert(place);
    else _selectCheckBoxIndexList.erase(place);
    // A tick changes neither the shown mail nor another row, so the buttons are enough.
    _page.updateBtnsUI();
}

void EmailProcessor::allSelectCheckBoxLogic() {
    // The set ignores places that were ticked before.
    for (int place = 1; place <= int(mails().size()); ++place) _selectCheckBoxIndexList.insert(place);
    _page.updateAllListItem();
    _page.updateBtnsUI();
}

void EmailProcessor::allUnSelectCheckBoxLogic() {
    _selectCheckBoxIndexList.clear();
    _page.updateAllListItem();
    _page.updateBtnsUI();
}

// ---- what is done with them

std::vector<std::int64_t> EmailProcessor::meant() const {
    std::set<int> places = _selectCheckBoxIndexList;
    // The set joins both choices without doubles: ticks {2, 5} with 2 shown stay {2, 5}, and with
    // 1 shown they become {1, 2, 5}. Places without a mail fall out below.
    places.insert(_selectMailIndex);
    std::vector<std::int64_t> ids;
    for (int place : places)
        if (const EmailRecord* mail = mailAt(place)) ids.push_back(mail->emailId);
    return ids;
}

void EmailProcessor::operate(const std::vector<std::int64_t>& ids, EmailOperation operation) {
    CGEmailOperateReq all;
    for (std::int64_t id : ids) all.opcodeList[id] = operation;
    // With no ids there is no request at all.
    if (!all.opcodeList.empty()) request(all);
}

void EmailProcessor::requestReceiveSelectEmail() { operate(meant(), EmailOperation::Receive); }
void EmailProcessor::requestDeleteSelectEmail() { operate(meant(), EmailOperation::Delete); }

bool EmailProcessor::isAttachEmail() const {
    return std::ranges::any_of(meant(), [](std::int64_t id) { return the<EmailManager>().isEmailHasAttachment(id); });
}

void EmailProcessor::ask(std::string_view question, std::string_view yes, std::string_view no,
                         Callback<void(AlertMode)> answer) {
    the<AlertManager>().showAlert({.alertType = "email_show_alert",
                                   .content = std::string(question),
                                   .finishHandler = std::move(answer),
                                   .yesLabel = std::string(yes),
                                   .noLabel = std::string(no)});
}

// The question is about these mails, whatever is chosen by the time of its answer.
void EmailProcessor::onDeleteLogic() {
    std::vector<std::int64_t> asked = meant();
    // The mails are received before they are deleted, so that what they hold is taken out first.
    // This needs two requests, because opcodeList keeps one operation for each id.
    if (isAttachEmail())
        return ask("您删除的邮件中有尚未领取的邮件,是否先领取附件", "领取并删除", "取消",
                   {this, [this, asked](AlertMode answer) {
                        if (answer != AlertMode::YES) return;
                        operate(asked, EmailOperation::Receive);
                        operate(asked, EmailOperation::Delete);
                    }});
    // Without ticks just the shown mail is meant, and it goes without a question if it holds
    // nothing to receive.
    if (_selectCheckBoxIndexList.empty()) return requestDeleteSelectEmail();
    ask("是否删除所有选中的邮件", "是", "否", {this, [this, asked](AlertMode answer) {
                                                   if (answer == AlertMode::YES) operate(asked, EmailOperation::Delete);
                                               }});
}

// The mails have other places now, and a second tap was meant for the one that is gone.
void EmailProcessor::beginAnew() {
    the<Scene>().swallowSecondTap();
    // Old places would now point at other mails, so the choice is reset before the page draws from
    // it.
    _selectMailIndex = 1;
    _selectCheckBoxIndexList.clear();
    _page.updatePanel();
}

void EmailProcessor::onGCEmailOperateRsp(const GCEmailOperateRsp& done) {
    auto holds = [&](EmailOperation operation) {
        return std::ranges::any_of(done.opcodeList, [=](const auto& entry) { return entry.second == operation; });
    };
    auto& tips = the<TipsWordManager>();
    if (holds(EmailOperation::Delete)) tips.showWord("邮件删除成功");
    else if (holds(EmailOperation::Receive)) tips.showWord("邮件领取成功");
    // Delete comes first, as it moves the places and needs the full reset; Read and Receive leave
    // the mails where they are, and the choice is kept.
    if (holds(EmailOperation::Delete)) {
        beginAnew();
    } else if (holds(EmailOperation::Read) || holds(EmailOperation::Receive)) {
        _page.updateAllListItem();
        _page.updateEmailContentUI();
    }
    // Stands apart from the chain above, so a reply can report both received mails and a full bag.
    if (holds(EmailOperation::BagFull)) tips.showKey("email_tip_bag_full");
}

void EmailProcessor::onGetNewEmailEvent(const NewEmailEvent&) {
    // The new mail is the only one, so it becomes the shown one.
    if (mails().size() == 1) _selectMailIndex = 1;
    _page.updateAllListItem();
    _page.updateEmailContentUI();
}

} // namespace zk
