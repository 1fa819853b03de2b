/*
 * Shows a notice on a sliding board for each activity that has begun, one at a time, with a button
 * that leads there. The notice on show is kept as its link id, while those still to come wait in a
 * queue. New activity times and the end of entering a world make it check whether the shown notice
 * is out of date. Whatever moves it on goes through showNext, which drops outdated notices and
 * closes the module when none is left.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "device/GameLauncher.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/IconCell.h"
#include "module/common/window/SideNotice.h"
#include "module/manager/ByItself.h"
#include "module/manager/LinkManager.h"
#include "module/util/Palette.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "tables/Copy.h"

#include <deque>

namespace zk {
namespace {

constexpr Size Board{372, 176};
constexpr float TextX = -74, DescWidth = 210, SlideTime = .5f, Beyond = 400;
constexpr Point IconAt{-130, -18}, CloseAt{172, 74}, GoAt{106, -58};

// None of the activities that its button leads to runs any more, or he has found his way there.
bool isOver(int linkId) {
    // Several activities may share one link, and one that runs is enough: with times 0 and 300 the
    // notice stays. A negative time counts as not running. Being in a copy of a matching type ends
    // it at once, even if the activity still runs. A link of 0, or one that no activity has, is
    // never over.
    auto& copies = the<CopyManager>();
    bool isKnown = false, runs = false;
    for (const auto& [id, act] : require<CopyActConfig>()) {
        if (!linkId || act.linkId != linkId) continue;
        if (act.copyType == copies.getCopyType() && act.copyType != CopyDef::MainScene) return true;
        isKnown = true;
        runs = runs || copies.getCopyActivityTime(int(id.number)) > 0;
    }
    return isKnown && !runs;
}

// An activity has begun: what it is, and a button that leads there. Several come one after another while they run.
class CopyActivityPopTipsModule : public UIModule {
public:
    bool checkCanOpen(const Data&) override { return !GameLauncher::IS_AUDIT_VERSION; }
    // Joins the end of the queue; the notice on show is not disturbed.
    void reOpenUpdate(const Data& loadData) override { _waiting.push_back(loadData.as<CopyActivityPopData>()); }

protected:
    void build() override {
        _board = _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Board)->pin(1, .5f);
        _board->add<SideNotice>();
        auto* in = _board->add<Node>()->pos(Board.width / 2, Board.height / 2);
        in->add<Sprite>("word/zhujiemian_huodongkaiqi.png")->scale(.7f)->pos(0, 66);
        in->add<Button>(UIUtil::CLOSE)->scale(.7f)->pos(CloseAt)->onTap({this, &CopyActivityPopTipsModule::showNext});
        _icon = in->add<IconCell>(IconCellData{.name = "zi_chongzhi.png"}, 0)->scale(1.2f)->pos(IconAt);
        _desc = in->add<RichText>("", 18, Palette::COLOR_NEW_5)->wrap(DescWidth)->anchor(0, .5f)->pos(TextX, 12);
        in->add<Button>(UIUtil::BLUE, L("boss_likeqianwang"), 18.f)
            ->size(120, 44)
            ->pos(GoAt)
            ->onTap({this, &CopyActivityPopTipsModule::go});
    }

    void registerAll(bool isRegister) override {
        registerCmd(&CopyActivityPopTipsModule::onTimes, isRegister);
        addEvent(EventName::WORLD_ENTER_END, &CopyActivityPopTipsModule::lookAgain, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Replaces whatever was left in the queue from an earlier opening.
        _waiting = {loadData.as<CopyActivityPopData>()};
        showNext();
    }

private:
    void onTimes(const GCCopyActivityStateNotify&) { lookAgain(); }
    // Called for times and for world entry alike, since the player may have reached the activity
    // by another way than this button.
    void lookAgain() {
        if (isOver(_linkId)) showNext();
    }

    void showNext() {
        // Waiting notices are checked only now, as an activity may have ended while its notice
        // stood in the queue.
        std::erase_if(_waiting, [](const CopyActivityPopData& notice) { return isOver(notice.linkId); });
        if (_waiting.empty()) return closeSelf();
        // Moved out before pop_front destroys the element.
        CopyActivityPopData notice = std::move(_waiting.front());
        _waiting.pop_front();
        _icon->changeIconImage(notice.icon)->changeIconFont(notice.font);
        _desc->set(notice.desc, 18);
        _linkId = notice.linkId;
        Point rest = SideNotice::place(Board);
        // A slide still under way would go on moving the board after it has been set back to its
        // start.
        _board->stopActions();
        // Starts 400 beyond half the screen's width, at the height where it will rest. On a screen
        // 1280 wide that is x 1040.
        _board->pos(the<Scene>().size().width / 2 + Beyond, rest.y);
        _board->run(moveTo(SlideTime, rest));
    }

    // Without a link to follow the tap does nothing and the notice stays. Otherwise the next one
    // comes up, but only if following the link has not unloaded the module.
    void go() {
        if (_linkId <= 0) return;
        Ref<Object> self = this; // the link may close it
        the<LinkManager>().gotoLink(_linkId);
        if (isLoaded()) showNext();
    }

    std::deque<CopyActivityPopData> _waiting;
    Ref<Node> _board;
    Ref<IconCell> _icon;
    Ref<RichText> _desc;
    // Stays 0 until the first notice is shown. isOver(0) is false, so an early event does not move
    // the queue on.
    int _linkId = 0;
};

} // namespace
ZK_MODULE(CopyActivityPopTipsModule)
ZK_COMES_AS(Card, [](const Data& loadData) { return !isOver(loadData.as<CopyActivityPopData>().linkId); })
} // namespace zk
