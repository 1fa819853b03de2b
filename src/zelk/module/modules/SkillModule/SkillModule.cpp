/*
 * Shows the active and the passive skills on two tabs and keeps the red mark of the passive tab up
 * to date. TabScreen asks isRed() for a tab's mark, and a change of items has it worked out again.
 */
#include "module/common/window/TabScreen.h"
#include "protocol/Player.h"
#include "state/world/SkillManager.h"

namespace zk {

namespace {

constexpr int Passive = 2;
const TabScreen::Page Pages[] = {
    {1,
     "ActiveSkillPage",
     0,
     {"image/jineng_zhudong.png", "image/jineng_zhudong1.png"},
     {"word/jineng_zi_zhudong.png", "word/jineng_zi_zhudong1.png"}},
    {Passive,
     "PassiveSkillPage",
     0,
     {"image/jineng_beidong.png", "image/jineng_beidong1.png"},
     {"word/jineng_zi_beidong.png", "word/jineng_zi_beidong1.png"}},
};

} // namespace

// The skills of the player's career: those that he uses, and those that work by themselves.
class SkillModule : public TabScreen {
public:
    SkillModule() : TabScreen("word/jineng_zi_jineng.png", Pages) {}

protected:
    void registerAll(bool isRegister) override {
        // The base class registers its own handlers here, so the call has to stay.
        TabScreen::registerAll(isRegister);
        registerCmd(&SkillModule::onGCItemChangeNotify, isRegister);
    }
    bool isRed(const Page& page) override {
        // Passive must match the number in Pages, as updateRed() and this test find the tab by it.
        return page.number == Passive && the<SkillManager>().checkCanSkillUp() != 0;
    }

private:
    void onGCItemChangeNotify(const GCItemChangeNotify&) { updateRed(Passive); }
};

ZK_MODULE(SkillModule)

} // namespace zk
