/*
 * Offers a newcomer a gift window and fetches the gift from the server. FirstRewardOpener hears of
 * modules that close and, after a talk, queues the window with UIManager. The window's button, its
 * show effect and the guide event all lead to the same request; the response marks the gift as
 * seen, starts the way to the first task and closes the window. Opener and window share that mark,
 * which ends the offers.
 */
#include "module/modules/MainModule/FirstRewardModule.h"

#include "core/Language.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Guide.h"
#include "events/Module.h"
#include "loaddata/Main.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/ByItself.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/player/Once.h"
#include "state/player/RoleManager.h"
#include "state/task/TaskManager.h"
#include "state/world/LockManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"
#include "tables/Text.h"

namespace zk {

ZK_MODULE(FirstRewardModule)
ZK_COMES_AS(News)
ZK_SPENDS(CGTakeFirstRewardReq, GCTakeFirstRewardRsp)

namespace {

// Serves as the name under which the window is queued, as the name to compare when a module
// closes, and as the mark for a gift that was taken.
constexpr std::string_view Gift = "FirstReward";
constexpr Size Board{620, 420};
constexpr Point FigureAt{-210, -10};
constexpr float TitleY = 170, TextX = -95, TextWidth = 295, TextY = 82, CellX = -130, CellStep = 95, CellY = -65;
constexpr ItemId Unknown = 2687500289; // whose name stands for a gift without one

} // namespace

void FirstRewardModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&FirstRewardModule::onTakeRsp, isRegister);
    addEvent(EventName::GUIDE_TAKE_FIRST_REWARD_EVENT, &FirstRewardModule::take, isRegister);
}

void FirstRewardModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<LockManager>().lock(_moduleName); // whom he is on his way to would speak behind it
    if (Hero* hero = the<WorldManager>().getHero()) hero->stop();
    the<UIManager>().addUIShowEffect(_root.get(), {this, &FirstRewardModule::take});
    auto* board = _root->add<Node>();
    board->add<Sprite9>("#common2plist/tongyong_sanjidiban.png", Board, Rect{160, 90, 1, 1})->onTouch({this, [] {}});
    board->add<Sprite>("image/hecheng_juese.png")->scale(.95f)->pos(FigureAt);
    board->add<Sprite>("word/huanying_zi_jianmianli.png")->pos(40, TitleY);
    board->add<RichText>(L("first_reward_text"), 22, Palette::COLOR_NEW_5)
        ->wrap(TextWidth + 60)
        ->anchor(0, .5f)
        ->pos(TextX, TextY);
    addGifts(board);
    board->add<Button>(UIUtil::YELLOW_FLOWER, L("first_reward_take"))
        ->size(160, 60)
        ->pos(60, -158)
        ->onTap({this, &FirstRewardModule::take});
    board->add<Button>(UIUtil::CLOSE)
        ->pos(Board.width / 2 - 15, Board.height / 2 - 10)
        ->onTap({this, &FirstRewardModule::closeSelf});
}

void FirstRewardModule::doUnLoad(const Data& loadData) {
    // Must name the same lock as doLoad, or it would outlast the window.
    the<LockManager>().unlock(_moduleName);
    UIModule::doUnLoad(loadData);
}

void FirstRewardModule::addGifts(Node* board) {
    auto& bag = the<BagManager>();
    // Starts one step early, since the loop adds CellStep before it places a cell: -130 + 40 + 95
    // puts the first at 5, the next at 100. Gifts for other careers are skipped before that step
    // and so leave no gap.
    float x = CellX + 40;
    for (const Reward& gift : requireRecord<GlobalConfig>().firstReward) {
        if (!GameUtil::isMyCareerItem(gift.itemId)) continue;
        x += CellStep;
        auto* cell = board->add<ItemCell>(gift)->pos(x - ItemCell::WIDTH / 2, CellY - ItemCell::WIDTH / 2);
        cell->playMovie();
        const ItemConfig* item = bag.getCfg(gift.itemId);
        if (!item) item = bag.getCfg(Unknown);
        if (item) board->add<Label>(item->name, 18, GameUtil::getQualityRGB(item->quality, 2))->pos(x, CellY - 52);
    }
}

// Only asks. The window stays up until onTakeRsp, so a request without a response changes nothing
// here.
void FirstRewardModule::take() { request(CGTakeFirstRewardReq{}); }

void FirstRewardModule::onTakeRsp(const GCTakeFirstRewardRsp&) {
    isFirstTime(Gift); // from now on it is seen
    if (const TaskData* task = the<TaskManager>().getTaskById(requireRecord<GlobalConfig>().firstTask))
        the<TaskFindWayManager>().findWay(task->way());
    onClose();
}

// It welcomes a new player after his first talk, and after later ones until he has taken it.
class FirstRewardOpener : public BaseManager {
public:
    void clear() override { _waits = false; }

protected:
    void registerAll(bool isRegister) override {
        addEvent(EventName::MODULABLE_UNLOADED, &FirstRewardOpener::onClosed, isRegister);
    }

private:
    void onClosed(const std::string& moduleName) {
        constexpr std::string_view Newcomer = "Newcomer";
        constexpr int New = 3; // level
        // Has to come before the return below, which the gift's own closing takes as well;
        // otherwise _waits would stay set and a gift left behind would not be offered again.
        if (moduleName == Gift) _waits = false;
        bool hasLeft = !the<RoleManager>().getHumanData(); // in the middle of the talk
        if (moduleName != TaskTalkData::key || _waits || hasLeft) return;
        // The mark counts from here on, not the level: a player marked after a talk at level 2
        // still gets the offer at level 5, while one without the mark at level 4 gets none.
        if (the<RoleManager>().getLevel() <= New) isFirstTime(Newcomer);
        if (!hasSeen(Newcomer) || hasSeen(Gift)) return;
        // Set before the window is queued, so that further talks closing in the meantime don't
        // queue it again.
        _waits = true;
        the<UIManager>().pushWaitingOpenModule(Gift);
    }

    bool _waits = false; // for its turn
};
ZK_MANAGER(FirstRewardOpener)

} // namespace zk
