#pragma once
#include "core/Processable.h"
#include "engine/text/TextLayout.h"
#include "protocol/Friend.h"

namespace zk {

// A mail that the player has got.
class EmailData : public Object {
public:
    explicit EmailData(EmailRecord record) : record(std::move(record)) {}
    EmailRecord record;
};

// The player's mail.
class EmailManager : public BaseManager {
public:
    static constexpr int RedId = 135; // of the mail's tab

    void registerAll(bool isRegister) override;
    void clear() override;

    // The newest first, but what has come since the player is in the game stands last: a mail keeps its place.
    const std::vector<Ref<EmailData>>& getOrderEmailList() const { return _mails; }
    static bool isEmailDataHasAttachment(const EmailRecord& mail) {
        return !mail.isReceived && !mail.attachment.empty();
    }
    bool isEmailHasAttachment(std::int64_t emailId) const;
    static std::vector<TextRun> parseEmail(const EmailRecord& mail); // its text
    std::string getEmailSendName(std::int64_t emailId) const;
    std::string getEmailTitle(std::int64_t emailId) const;

    void checkAttchEmail(); // tells the player once that there is something to take

private:
    const EmailRecord* find(std::int64_t emailId) const;
    void onGCEmailListNotify(const GCEmailListNotify& all);
    void onGCNewEmailNotify(const GCNewEmailNotify& mail);
    void onGCEmailOperateRsp(const GCEmailOperateRsp& done);
    void updateRed() const;

    std::vector<Ref<EmailData>> _mails;
    bool _hasTold = false;
};

} // namespace zk
