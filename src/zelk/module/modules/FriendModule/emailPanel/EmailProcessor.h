#pragma once
#include "core/AlertMode.h"
#include "core/Processable.h"
#include "events/Friend.h"

#include <set>
#include <vector>

namespace zk {

class EmailPanel;

// Which mail is shown, which ones are ticked, and what is done with them. Places count from 1. It goes on listening
// while the friends' screen is closed.
class EmailProcessor : public Processable {
public:
    explicit EmailProcessor(EmailPanel& page) : _page(page) {}
    void load(const Data& loadData) override;

    const EmailRecord* selectedMail() const { return mailAt(_selectMailIndex); } // nothing when there is none
    const EmailRecord* mailAt(int place) const;
    int selectMailIndex() const { return _selectMailIndex; }
    bool isTicked(int place) const { return _selectCheckBoxIndexList.contains(place); }

    void onSelectMailItem(int place);
    void onSelectCheckIndex(int place, bool ticked);
    void allSelectCheckBoxLogic();
    void allUnSelectCheckBoxLogic();
    void onDeleteLogic();
    void requestReceiveSelectEmail();
    void requestDeleteSelectEmail();
    bool isAttachEmail() const; // one of the mails that a button would act on holds something

protected:
    void registerAll(bool isRegister) override;

private:
    std::vector<std::int64_t> meant() const; // the ticked mails and the one that is shown
    void operate(const std::vector<std::int64_t>& ids, EmailOperation operation);
    void ask(std::string_view question, std::string_view yes, std::string_view no, Callback<void(AlertMode)> answer);
    void onGetNewEmailEvent(const NewEmailEvent& event);
    void onGCEmailOperateRsp(const GCEmailOperateRsp& done);
    void onGCEmailListNotify(const GCEmailListNotify&) { beginAnew(); } // after the connection has broken
    void beginAnew();

    EmailPanel& _page; // holds it
    int _selectMailIndex = 1;
    std::set<int> _selectCheckBoxIndexList;
};

} // namespace zk
