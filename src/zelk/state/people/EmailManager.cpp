/*
 * Holds the player's mails as the server reports them and keeps the red points in step. The full
 * list replaces all mails, later ones are added at the end, and the answers to operations change
 * or remove single ones. After each of these updateRed looks through the mails again and passes
 * the result on to the friends' button.
 */
#include "state/people/EmailManager.h"

#include "core/InGame.h"
#include "core/Notices.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "engine/RichText.h"
#include "events/Friend.h"
#include "state/people/FriendManager.h"
#include "state/player/FuncManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(EmailManager)
ZK_SPENDS(CGEmailOperateReq, GCEmailOperateRsp)
ZK_IN_GAME(13, [] { the<EmailManager>().checkAttchEmail(); })

void EmailManager::registerAll(bool isRegister) {
    registerCmd(&EmailManager::onGCEmailListNotify, isRegister);
    registerCmd(&EmailManager::onGCNewEmailNotify, isRegister);
    registerCmd(&EmailManager::onGCEmailOperateRsp, isRegister);
}

void EmailManager::clear() {
    _mails.clear();
    // The reminder may be given again after this.
    _hasTold = false;
}

// Null for an unknown id. The pointer leads into a mail of the list, so don't keep it beyond the
// next change there.
const EmailRecord* EmailManager::find(std::int64_t emailId) const {
    for (const Ref<EmailData>& mail : _mails)
        if (mail->record.emailId == emailId) return &mail->record;
    return nullptr;
}

bool EmailManager::isEmailHasAttachment(std::int64_t emailId) const {
    const EmailRecord* mail = find(emailId);
    return mail && isEmailDataHasAttachment(*mail);
}
std::string EmailManager::getEmailSendName(std::int64_t emailId) const {
    const EmailRecord* mail = find(emailId);
    return mail ? mail->sendName : "";
}
std::string EmailManager::getEmailTitle(std::int64_t emailId) const {
    const EmailRecord* mail = find(emailId);
    return mail ? mail->title : "";
}

std::vector<TextRun> EmailManager::parseEmail(const EmailRecord& mail) {
    // A letter's content is taken literally, so marks in it stay visible as text; other mails are
    // rich text.
    if (!mail.isLetter) return RichText::parse(mail.content);
    std::vector<TextRun> runs;
    for (std::string_view rest = mail.content;;) {
        std::size_t end = rest.find('\n');
        runs.push_back({.text = std::string(rest.substr(0, end))});
        // The last piece has no line end after it. "a\nb" gives three runs: a, a break, b; empty
        // content gives one empty run.
        if (end == rest.npos) return runs;
        runs.push_back({.breaks = true});
        rest.remove_prefix(end + 1);
    }
}

void EmailManager::onGCEmailListNotify(const GCEmailListNotify& all) {
    _mails.clear();
    for (const EmailRecord& mail : all.emailList) _mails.emplace_back(new EmailData(mail));
    // The newest come first, and mails of the same time keep the server's order.
    std::ranges::stable_sort(_mails, std::greater(),
                             [](const Ref<EmailData>& mail) { return mail->record.createTime; });
    updateRed();
}

void EmailManager::onGCNewEmailNotify(const GCNewEmailNotify& mail) {
    _mails.emplace_back(new EmailData(mail.email));
    updateRed();
    the<EventManager>().dispatchEvent(EventName::GET_NEW_EMAIL, NewEmailEvent{_mails.back()});
}

void EmailManager::onGCEmailOperateRsp(const GCEmailOperateRsp& done) {
    for (auto [id, operation] : done.opcodeList) {
        auto found = std::ranges::find(_mails, id, [](const Ref<EmailData>& mail) { return mail->record.emailId; });
        // A mail that is no longer in the list is passed over, and the rest of the answer still
        // counts.
        if (found == _mails.end()) continue;
        EmailRecord& mail = (*found)->record;
        if (operation == EmailOperation::Read) mail.status = 1;
        // Taking the things also marks the mail as read, or it would keep the red point on.
        if (operation == EmailOperation::Receive) mail.status = 1, mail.isReceived = true;
        // Has to stay last: mail refers into the entry that is erased here.
        if (operation == EmailOperation::Delete) _mails.erase(found);
    }
    updateRed();
}

void EmailManager::updateRed() const {
    bool waits = std::ranges::any_of(_mails, [](const Ref<EmailData>& mail) {
        // A mail that has been read still counts while its things haven't been taken.
        return mail->record.status == 0 || isEmailDataHasAttachment(mail->record);
    });
    the<RedPointManager>().setRedState(RedId, waits);
    // Comes after setRedState, because the friends' button reads the mail's red point.
    the<FriendManager>().updateRed();
}

void EmailManager::checkAttchEmail() {
    // The order matters: while the function is closed the flag stays unset, so an early call
    // doesn't use up the reminder. The first call after that does, even when nothing waits.
    if (!the<FuncManager>().getFuncState(FriendManager::FRIEND_FUNID) || std::exchange(_hasTold, true)) return;
    auto holdsThings = [](const Ref<EmailData>& mail) { return isEmailDataHasAttachment(mail->record); };
    if (auto count = std::ranges::count_if(_mails, holdsThings)) tellKey("email_things_wait", count);
}

} // namespace zk
