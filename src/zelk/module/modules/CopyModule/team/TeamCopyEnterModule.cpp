/*
 * Shows the team copies of one kind as pages to turn, and leads from a page into its copy. doLoad
 * chooses the kind, filters the list by level and builds the pages, whose texts are later
 * refreshed in place when copy data or items change. Page n belongs to _copies[n - 1], and _runs
 * follows the same order, so the list must stay as it is once the pages exist. A challenge passes
 * from onEnterCopy, which may first ask about VIP or going alone, to enter, which checks the
 * conditions and dispatches the event that changes the world.
 */
#include "base/Format.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/PageView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "events/World.h"
#include "loaddata/TeamCopy.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/manager/AlertManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Team.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/item/BagManager.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/VipManager.h"

namespace zk {
namespace {

// The limit itself is included: at level 50 a lone player is asked, at 51 he enters straight away.
constexpr int AloneUpTo = 50;  // level of the copies before which somebody alone is asked
constexpr int Recommended = 5; // players
constexpr Size WindowSize{610, 384}, View{570, 330}, Scenery{554, 110};
// ArrowX is multiplied by the direction, giving -330 and 330. Lines holds the heights of the three
// text rows, from the top down.
constexpr float ArrowX = 330, Left = 22, Right = 300, Lines[] = {176, 142, 108};
constexpr Color Edge{20, 30, 38, 255};

int vipExtra() { return the<VipManager>().getVipPrerogation(VipPrerogationType::ExpCopyExtraTimes); }

// The team copies of a kind, a page each.
class TeamCopyEnterModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&TeamCopyEnterModule::onCopyData, isRegister);
        registerCmd(&TeamCopyEnterModule::onItems, isRegister);
        addEvent(EventName::GUIDE_TEAM_COPY_CHALLENGE_EVENT, &TeamCopyEnterModule::onEnterCopy, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        int asked = loadData.as<TeamCopyEnterData>().secondType;
        // A second type of 0 means that none was asked for, and the equipment copies are shown.
        _secondType = asked ? asked : int(CopyDef::sec_equip);
        // The list has to be ready before the pages, since newPage also reads its first entry.
        readCopies();
        auto* window = _root->add<Window>(WindowSize, "word/fubendating_zi_normal_2.png", WindowType::SecondLevel)
                           ->onClose({this, &TeamCopyEnterModule::onClose});
        _view = window->add<PageView>(View)->anchor(.5f, .5f);
        // Both lists hold pointers to labels of the pages built below, so entries of an earlier
        // load must go. A leftover in _runs would also shift its indices against _copies.
        _runs.clear();
        _tickets.clear();
        for (const CopyConfig* copy : _copies) _view->addPage(newPage(*copy).get());
        _left = addArrow(window, -1);
        _right = addArrow(window, 1);
        // Pages count from 1, so the size of the list is the last page: three copies open on page
        // 3. The handler is set only afterwards, hence the direct call of updateArrows.
        _view->turnTo(int(_copies.size()), false);
        _view->onPageChange({this, [this](int) { updateArrows(); }});
        updateArrows();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &TeamCopyEnterModule::onClose});
        // This comes after turnTo because it judges the copy on the page that is shown. Its result
        // matters only to onEnterCopy.
        showExpBecomeVipAlert();
    }

private:
    void leaveFor(std::string_view screen) {
        the<ModuleManager>().openOrTell(screen);
        onClose();
    }

    // Those that he may enter or, as a view ahead, the first one.
    void readCopies() {
        auto& copies = the<CopyManager>();
        _copies = _secondType == CopyDef::sec_money ? copies.getMoneyCopy()
                  : _secondType == CopyDef::sec_exp ? copies.getExpCopy()
                                                    : copies.getEquipCopy();
        // The first copy is remembered before the filter can remove it. With copies of level 30,
        // 40 and 50, a player of level 45 keeps two, while one of level 20 loses them all and gets
        // the first back, its level written in red.
        CopyConfig* first = _copies.empty() ? nullptr : _copies.front();
        std::erase_if(_copies, [](const CopyConfig* copy) { return copy->level > the<RoleManager>().getAllLevel(); });
        if (_copies.empty() && first) _copies = {first};
    }
    CopyConfig* shown() const {
        // Gives null when the page number has no copy behind it, as with an empty list, so callers
        // must check.
        int page = _view->page();
        return page >= 1 && page <= int(_copies.size()) ? _copies[std::size_t(page) - 1] : nullptr;
    }

    // ---- a page

    Ref<Node> newPage(const CopyConfig& copy) {
        Ref<Node> page = new Node;
        page->size(View)->anchor(.5f, .5f);
        // The background is looked up by the first copy of the list, so the pages share one
        // picture.
        const CopyTeamConfig* entry = the<CopyManager>().getCopyTeamCfg(_copies.front()->copyId);
        // The centre lies at 330 - 24 - 55 = 251, which leaves 24 above the scenery. Its sprite is
        // sized 110 / .4 = 275 high to go with the .4 given to part.
        Point middle{View.width / 2, View.height - 24 - Scenery.height / 2};
        if (entry && !entry->bg.empty())
            page->add<Sprite>("word/" + entry->bg)
                ->part({0, .3f, 1, .4f})
                ->size(Scenery.width, Scenery.height / .4f)
                ->pos(middle);
        page->add<Label>(copy.name, 24.f, Palette::COLOR_NEW_12)->outline(Edge, 2)->pos(middle - Point{0, 34});
        // False only for the copy shown as a view ahead, since readCopies has dropped the others
        // above the player's level.
        bool isReached = the<RoleManager>().getAllLevel() >= copy.level;
        addLine(page.get(), Left, 0,
                std::string("#784619进入等级：") + (isReached ? "#388d12" : "#f4390d") +
                    GameUtil::getLevelStrByOne(copy.level));
        addLine(page.get(), Left, 1, "#784619人数推荐：#25180c" + std::to_string(Recommended));
        // Pushed once for each page in page order, which onCopyData relies on.
        _runs.push_back(addLine(page.get(), Left, 2, runsOf(copy)));
        bool isExp = _secondType == CopyDef::sec_exp;
        if (isExp) addVipLine(page.get());
        // Only the first ticket is shown. On experience pages the VIP text and its button may take
        // the upper two rows at the right, so the ticket moves down to 108; elsewhere it stands at
        // 176.
        if (!copy.ticket.empty()) addTicket(page.get(), copy.ticket.front(), Lines[isExp ? 2 : 0]);
        page->add<Button>(UIUtil::YELLOW_FLOWER, "立即挑战", 24.f)
            ->size(220, 65)
            ->pos(View.width / 2, 44)
            ->onTap({this, &TeamCopyEnterModule::onEnterCopy});
        page->add<Button>(UIUtil::BLUE, "前往组队", 18.f)
            ->size(100, 39)
            ->pos(View.width - 72, 44)
            ->onTap({this, [this] { leaveFor("TeamPlatform"); }});
        return page;
    }
    static std::string runsOf(const CopyConfig& copy) {
        return "#784619剩余次数：" +
               CopyUtil::getLeftTimesStr(the<CopyManager>().getCopyItem(copy.copyId), copy, "#388d12");
    }
    // Rewrites the line on every page, whichever copy the notice is about.
    void onCopyData(const GCUpdateCopyDataNotify&) {
        for (std::size_t i = 0; i < _runs.size(); ++i) _runs[i]->set(runsOf(*_copies[i]));
    }
    static RichText* addLine(Node* page, float x, int line, const std::string& text, float size = 20) {
        return page->add<RichText>(text, size)->anchor(0, .5f)->pos(x, Lines[line]);
    }
    void addTicket(Node* page, const ItemCount& ticket, float y) {
        auto* label = page->add<Label>("入场券:", 20.f, Palette::COLOR_Q_2)->anchor(0, .5f)->pos(Right, y);
        // The icon starts 4 after the measured end of the label, and the count 44 after that, so a
        // longer label pushes both to the right.
        float x = Right + label->width() + 4;
        page->add<ItemCell>(ticket.itemId)->anchor(0, .5f)->scale(.5f)->pos(x, y);
        // The ticket is kept beside its text so that onItems can count again without going back to
        // the copy.
        _tickets.emplace_back(page->add<RichText>(heldOf(ticket), 20.f), ticket);
        _tickets.back().first->anchor(0, .5f)->pos(x + 44, y);
    }
    static std::string heldOf(const ItemCount& ticket) {
        // Holding 1 of 2 gives a red 1 followed by a green /2; from 2 on, the whole text is green.
        int held = the<BagManager>().getItemCount(ticket.itemId);
        return (held < ticket.count ? "#f4390d" : "#388d12") + std::to_string(held) + "#388d12/" +
               std::to_string(ticket.count);
    }
    void onItems(const GCItemChangeNotify&) {
        for (auto& [text, ticket] : _tickets) text->set(heldOf(ticket));
    }
    void addVipLine(Node* page) {
        // Whoever already has extra entries gets only the line with their number. The others get
        // the offer and a button to the recharge screen.
        if (int extra = vipExtra(); extra > 0)
            return void(
                addLine(page, Right, 0, format("#784619当前#0cd411VIP#784619额外增加#388d12%s#784619次", extra)));
        addLine(page, Right, 0, "#0cd411VIP#784619额外增加#0cd4111#784619次", 18);
        page->add<Button>(UIUtil::YELLOW, "成为VIP", 18.f)
            ->size(100, 39)
            ->pos(Right + 50, Lines[1])
            ->onTap({this, [this] { leaveFor("Recharge"); }});
    }

    // ---- turning

    Button* addArrow(Node* window, int way) {
        // Both arrows use the same picture, and the one leading back is turned by 180 degrees.
        auto* arrow = window->add<Button>("#main2plist/cm_but_shousuo_normal.png")->pos(ArrowX * float(way), 0);
        arrow->rotation(way < 0 ? 180 : 0)->name(way < 0 ? "previous" : "next");
        return arrow->onTap({this, [this, way] { _view->turn(way); }});
    }
    void updateArrows() {
        // The first page hides the left arrow and the last one the right, so a single page shows
        // neither.
        _left->visible(_view->page() > 1);
        _right->visible(_view->page() < _view->count());
    }

    // ---- the challenge

    // Whoever has used his entries up learns that a VIP has more.
    bool showExpBecomeVipAlert() {
        // Asks only on experience copies, with no entries left and no extra ones from VIP. True
        // means that the alert was shown and the challenge has to stop.
        const CopyConfig* copy = shown();
        if (_secondType != CopyDef::sec_exp || !copy || CopyUtil::getCopyTimes(copy->copyId) > 0 || vipExtra() > 0)
            return false;
        // The answer is bound to the module manager and captures nothing of this screen, so
        // handling it doesn't depend on this module.
        the<AlertManager>().showAlert(
            {.alertType = AlertType::TEAM_COPY_ASK_VIP,
             .content = "您当前的次数已用完，成为#bd5400VIP1#44403d后，#388d12每天可额外获得一次挑战机会#44403d，"
                        "是否马上成为VIP体验？",
             .finishHandler = {&the<ModuleManager>(),
                               [](AlertMode answer) {
                                   if (answer == AlertMode::YES) the<ModuleManager>().openOrTell("Recharge");
                               }},
             .yesLabel = "成为VIP"});
        return true;
    }

    void onEnterCopy() {
        // A copy set by the guide takes precedence over the page that is shown, and the page
        // counts only when the guide's scene has no configuration.
        const CopyConfig* copy = shown();
        if (const CopyConfig* guided = the<CopyManager>().getCopyCfg(the<CopyManager>().getMultiCopyGuideScene()))
            copy = guided;
        if (!copy || showExpBecomeVipAlert()) return;
        if (copy->level > AloneUpTo || the<TeamManager>().getMemberCount() > 1) return enter(*copy);
        // YES goes in alone and NO opens the team platform; another answer does neither. This
        // point is reached only for copies up to level 50 with at most one member in the team.
        the<AlertManager>().showAlert({.alertType = AlertType::TEAM_COPY_ASK_JOIN,
                                       .content = L("teamCopyTips"),
                                       .finishHandler = {this,
                                                         [this, copy](AlertMode answer) {
                                                             if (answer == AlertMode::YES) enter(*copy);
                                                             else if (answer == AlertMode::NO)
                                                                 the<ModuleManager>().openOrTell(
                                                                     TeamPlatformData{.openPage = 2});
                                                         }},
                                       .yesLabel = L("teamCopySingleGo"),
                                       .noLabel = L("teamCopyJoin"),
                                       .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
    }
    void enter(const CopyConfig& copy) {
        // front() below needs at least one scene, so a copy without any is not entered.
        if (copy.sceneList.empty()) return;
        // Even a lone player enters with a team: if he has none, its creation is requested before
        // the entry event can be dispatched.
        if (!the<TeamManager>().hasTeam()) request(CGCreateTeamReq{});
        // The world id is copied into the lambda, so an answer that comes later doesn't need the
        // configuration or the arguments of this call.
        auto go = [worldId = copy.sceneList.front()](int autoBuy) {
            the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD,
                                              EnterWorldEvent{.worldId = worldId, .autoBuy = autoBuy});
        };
        auto onAnswer = [go](AlertMode answer) {
            if (answer == AlertMode::YES) go(1);
        };
        // When the check passes, entry follows at once with autoBuy 0. Otherwise it depends on a
        // YES reaching onAnswer, which enters with autoBuy 1.
        if (CopyUtil::checkEnterCondition(copy.copyId, 1, {this, onAnswer})) go(0);
    }

    int _secondType = 0;
    std::vector<CopyConfig*> _copies;
    std::vector<RichText*> _runs; // that are left of each
    std::vector<std::pair<RichText*, ItemCount>> _tickets;
    PageView* _view = nullptr;
    Button *_left = nullptr, *_right = nullptr;
};

} // namespace
ZK_MODULE(TeamCopyEnterModule)
} // namespace zk
