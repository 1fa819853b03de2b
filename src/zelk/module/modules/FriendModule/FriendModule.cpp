/*
 * Puts the friends page and the mail page into one tab screen and keeps the red dot of the mail
 * tab up to date. registerAll() ties updateReds() to an event and to the red point triggers.
 * doLoad() tells FriendManager about the opening before the base class loads, and askedPage()
 * reads the wanted page from the load data.
 */
#include "core/RedPointManager.h"
#include "events/Activity.h"
#include "loaddata/Friend.h"
#include "module/common/window/TabScreen.h"
#include "state/people/EmailManager.h"
#include "state/people/FriendManager.h"

namespace zk {
namespace {

enum Tab { Friends = 1, Mail };
const TabScreen::Page Pages[] = {{Friends, "FriendPanel", 0, {"image/haoyou_haoyou.png"}, {"好友"}},
                                 {Mail, "EmailPanel", 0, {"image/haoyou_youjian.png"}, {"邮件"}}};
constexpr int FriendsRed = 136;

} // namespace

// Whom the player knows, and his mail.
class FriendModule : public TabScreen {
public:
    FriendModule() : TabScreen("好友", Pages) {}

protected:
    void registerAll(bool isRegister) override {
        TabScreen::registerAll(isRegister);
        addEvent(EventName::BENEFI_RED_POIND_EVENT, &FriendModule::updateReds, isRegister);
        // Built once for both directions, so that exactly what is added for this owner is deleted
        // again.
        const std::vector<int> reds{EmailManager::RedId, FriendsRed};
        auto& dots = the<RedPointManager>();
        if (isRegister) dots.addRedListTrigger(reds, this, {this, [this](int, bool) { updateReds(); }});
        else dots.delRedListTrigger(reds, this);
    }

    void doLoad(const Data& loadData) override {
        the<FriendManager>().openFriendModule();
        TabScreen::doLoad(loadData);
    }

    int askedPage(const Data& loadData) const override { return loadData.as<FriendData>().openPage; }
    bool isRed(const Page& page) override {
        // Only the mail tab can be red; for the friends page this is false whatever the red points
        // say.
        return page.number == Mail && the<RedPointManager>().getRedState(EmailManager::RedId);
    }

private:
    void updateReds() { updateRed(Mail); }
};
ZK_MODULE(FriendModule)

} // namespace zk
