/*
 * Opens rune boxes, singly or one after another, and shows the runes that came out while those of
 * ticked qualities are recycled. An opening passes through boxOpenHandler, ask, pay and send, and
 * each step may end it. The server's answer redraws the boxes and, in a run, starts the next
 * opening after a pause; _autoOpenFla carries the run and is cleared when the player declines or
 * an error arrives. The runes gained live in a list of RubblesManager that this screen clears,
 * reads and marks, and both the grid and the recycling work from it.
 */
#include "core/Language.h"
#include "core/Spending.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Main.h"
#include "loaddata/Rubbles.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/MoneyBar.h"
#include "module/common/item/RunesCells.h"
#include "module/manager/AlertManager.h"
#include "module/manager/AlertShowManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/RubblesModule/RunePicker.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Player.h"
#include "protocol/Rubbles.h"
#include "state/growth/RubblesManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <array>

namespace zk {

using namespace Palette;

// Five boxes, of which one can be opened at a time, and the runes that have come out of them.
class RubblesFromModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    // Boxes count from 1 here and in the messages, so box n has its slot at index n - 1.
    static constexpr int Boxes = 5, Direct = 4; // the one that gold opens out of turn
    struct Slot {
        Node* plate;
        Button* box;
        Sprite* icon;
        Label* price;
        // Written by showBox and read by boxOpenHandler, so the player is asked for the price that
        // is on view.
        ItemCount cost{}; // of the next opening, nothing while it is unknown
    };

    void addBox(int box);
    void addStrip();
    void addButtons();
    void showBoxes();
    void showBox(int box, bool isCurrent);
    void showPity();
    int currentBox() const;
    bool isWaiting() const;

    void boxOpenHandler(int box, bool isDirect = false);
    void ask(int box, bool isDirect, const ItemCount& cost);
    void pay(int box, bool isDirect, const ItemCount& cost);
    void send(int box, bool isDirect);
    void boxOpenHandlerOneKey();
    void setAuto(bool to);
    void openNext();

    void showRunes();
    void onAutoRecycle();
    void showEssence();

    void onGCRubbleBoxDataRsp(const GCRubbleBoxDataRsp&);
    void onGCOpenRubbleBoxRsp(const GCOpenRubbleBoxRsp&);
    void onGCRubbleObtainNotify(const GCRubbleObtainNotify&);
    void onGCRubbleLoseNotify(const GCRubbleLoseNotify& lost);
    void onGCError(const GCError&);

    std::array<Slot, Boxes> _slots{};
    Button *_direct, *_oneKey;
    RichText* _pity;
    Label* _essence;
    RunesCells* _grid;
    QualityBoxes* _qualities;
    // Change it through setAuto, which keeps the text of the button in step.
    bool _autoOpenFla = false;
};

ZK_MODULE(RubblesFromModule)

namespace {

constexpr Point Middle{-54, -24};
constexpr int OpenSound = 2001, Columns = 8, Places = 16;
constexpr ItemId Gold = 0xA0100001, Taels = 0xA0300001;
constexpr int Gone = 10000;      // more than any place in the bag: a rune that has been taken apart
constexpr float AutoPause = .5f; // between two boxes, so that the player sees what comes and can stop
constexpr std::string_view Pictures[] = {"chest-bronze", "chest-silver", "chest-gold", "chest-rune", "chest-rune-high"};
constexpr float BoxStep = 208, BoxY = -26;

} // namespace

void RubblesFromModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&RubblesFromModule::onGCRubbleBoxDataRsp, isRegister);
    registerCmd(&RubblesFromModule::onGCOpenRubbleBoxRsp, isRegister);
    registerCmd(&RubblesFromModule::onGCRubbleObtainNotify, isRegister);
    registerCmd(&RubblesFromModule::onGCRubbleLoseNotify, isRegister);
    registerCmd(&RubblesFromModule::onGCError, isRegister);
}

void RubblesFromModule::build() {
    NodeUtil::newBgLevel1(_root.get(), {.title = "符石宝箱", .closeFunc = {this, &RubblesFromModule::onClose}});
    auto* won = _root->add<Sprite9>("image/duanzao_ditu.png", Size{1060, 214})->pos(Middle.x, Middle.y + 173);
    _grid = won->add<RunesCells>(RunesOptions{
        .otherUrl = "image/fushi_huishou.png", .otherPos = {-24, 24}, .noShowName = true, .showTips = true});
    // Eight columns and sixteen places make two rows, filled in showRunes by cell numbers from 1
    // to 16.
    _grid->setLayoutData(0, Columns, {30, 10}, Places)->setShowBg(true)->setOtherEnabled(RunesCells::Marks::OnRunes);
    _grid->rendCells()->pos((1060 - _grid->width()) / 2, 16);
    for (int box = 1; box <= Boxes; ++box) addBox(box);
    addStrip();
    addButtons();
}

void RubblesFromModule::addBox(int box) {
    Slot& slot = _slots[std::size_t(box) - 1];
    // Box 3 is in the middle: box 1 stands at -54 - 416 = -470 and box 5 at -54 + 416 = 362.
    float x = Middle.x + BoxStep * float(box - 3);
    slot.plate = _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{168, 214})->pos(x, Middle.y + BoxY - 24);
    // An arrow leads to the next box, so the last one has none.
    if (box < Boxes) _root->add<Sprite>("image/kuafuzhenba_jiantou.png")->pos(x + BoxStep / 2, Middle.y + BoxY);
    slot.box = _root->add<Button>(GameUtil::getItemIcon(0, Pictures[box - 1]))->scale(1.4f);
    slot.box->pos(x, Middle.y + BoxY + 26)->onTap({this, [this, box](Button*) { boxOpenHandler(box); }});
    slot.icon = _root->add<Sprite>()->pos(x - 40, Middle.y + BoxY - 44);
    slot.price = _root->add<Label>("0", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(x - 20, Middle.y + BoxY - 44);
    if (box == Direct) {
        _direct = _root->add<Button>(UIUtil::YELLOW, L("rubble_from_zhijiekaiqi"), 18.f)->size(120, 42);
        _direct->clickInterval(1000);
        _direct->pos(x, Middle.y + BoxY - 80)->onTap({this, [this](Button*) { boxOpenHandler(Direct, true); }});
        _root->add<RichText>(L("rubble_from_bide"), 16.f, COLOR_Q_2)->anchor(.5f, .5f)->pos(x, Middle.y + BoxY - 114);
    }
    if (box == Boxes) {
        _root->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Size{156, 36})->pos(x, Middle.y + BoxY - 90);
        _pity = _root->add<RichText>(L("rubble_from_bencibichu"), 18.f)->anchor(.5f, .5f)->pos(x, Middle.y + BoxY - 90);
    }
}

void RubblesFromModule::addStrip() {
    float y = Middle.y - 190;
    // Nothing has to happen when a box is ticked, hence the empty callback: onAutoRecycle reads
    // the ticks when runes arrive.
    _qualities = _root->add<QualityBoxes>(std::initializer_list<int>{3, 4, 6}, "色", 104.f, Callback<void()>{});
    _qualities->pos(Middle.x - 500, y);
    _root->add<Label>("获得后自动回收", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(Middle.x - 196, y);
    _essence = _root->add<Label>("", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(Middle.x + 200, y);
}

void RubblesFromModule::addButtons() {
    float y = Middle.y - 248;
    auto* all = _root->add<Button>(UIUtil::BLUE, "符石总览", 18.f)->size(130, 46)->pos(Middle.x - 450, y);
    all->onTap({this, [](Button*) { the<ModuleManager>().open("RubblesAll"); }});
    auto* recycle =
        _root->add<Button>(UIUtil::BLUE, L("rubble_from_yijianhuishou"))->size(170, 54)->pos(Middle.x - 100, y);
    recycle->onTap({this, [](Button*) { the<ModuleManager>().open(RubblesData{.openPage = 2}); }});
    _oneKey = _root->add<Button>(UIUtil::YELLOW_FLOWER, L("rubble_from_yijiankaiqi"))->size(170, 54);
    _oneKey->pos(Middle.x + 100, y)->countsOnce()->onTap({this, [this](Button*) { boxOpenHandlerOneKey(); }});
}

void RubblesFromModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<AudioManager>().playAudio(OpenSound);
    // The list belongs to the manager and outlives this screen. Without clearing it, runes from an
    // earlier visit would be shown and could be recycled too.
    the<RubblesManager>().getBoxGetShowRubbleList().clear();
    setAuto(false);
    updateMoney(_root.get());
    showEssence();
    // Stays until the box data arrive. doUnLoad hides it as well, for a screen that is closed
    // before the answer.
    the<UIManager>().showWaitingAction(this, _root.get());
    request(CGRubbleBoxDataReq{});
}

void RubblesFromModule::doUnLoad(const Data& loadData) {
    the<UIManager>().hideWaitingAction(this);
    UIModule::doUnLoad(loadData);
}

// ---- the boxes

int RubblesFromModule::currentBox() const {
    // The first box with state 1 is the current one. Numbers outside 1 to 5 are skipped, as they
    // would have no slot, and without a match, as before the data arrive, it is box 1.
    for (auto [box, state] : the<RubblesManager>().getRubbleBoxData().rubbleBoxState)
        if (state == 1 && box >= 1 && box <= Boxes) return box;
    return 1;
}

void RubblesFromModule::showBoxes() {
    for (int box = 1; box <= Boxes; ++box) showBox(box, box == currentBox());
    // When the direct box is itself the current one, it can be opened the ordinary way and the
    // button is not needed.
    _direct->visible(currentBox() != Direct);
    showPity();
}

void RubblesFromModule::showBox(int box, bool isCurrent) {
    Slot& slot = _slots[std::size_t(box) - 1];
    slot.plate->grey(!isCurrent);
    // Also undoes the block that send puts on a box, which is why the answer to an opening and an
    // error both lead here.
    slot.box->grey(!isCurrent)->touchable(isCurrent);
    const RuneBoxConfig* cfg = the<RubblesManager>().getRubbleBoxCfg(box);
    if (!cfg) return;
    int held = the<BagManager>().getItemCount(cfg->costItem.itemId);
    // The item pays if there is one and enough of it is held, otherwise taels do. With 3 held and
    // 1 needed the label reads 3/1; with none held it shows just the price in taels.
    bool byItem = cfg->costItem.itemId && held >= cfg->costItem.count;
    slot.cost = byItem ? cfg->costItem : ItemCount{Taels, cfg->costMoney};
    slot.icon->picture(GameUtil::getItemIcon(slot.cost.itemId))->size(28, 28);
    slot.price->text(byItem ? std::to_string(held) + "/" + std::to_string(slot.cost.count)
                            : std::to_string(slot.cost.count));
}

// Every so many openings of the last box bring a red rune.
void RubblesFromModule::showPity() {
    const RuneBoxConfig* cfg = the<RubblesManager>().getRubbleBoxCfg(Boxes);
    // The remainder below needs a divisor above 0, so in the other cases the text stays as it is.
    if (!cfg || cfg->redEvery <= 0) return;
    int opened = std::max(0, the<RubblesManager>().getRubbleBoxData().boxFiveTimes);
    // The openings still to come before the sure one. With a red rune every 10 and 23 opened, 10 -
    // 3 - 1 = 6; after 29 it is 0 and the text says that this opening brings it.
    int missing = cfg->redEvery - opened % cfg->redEvery - 1;
    _pity->set(missing ? format("#e8edf2差#22e039%s次#e8edf2必出#ff7a6a红色", missing) : "#e8edf2本次必出#ff7a6a红色");
}

bool RubblesFromModule::isWaiting() const { return the<SpendingRequests>().isAwaited<CGOpenRubbleBoxReq>(); }

void RubblesFromModule::boxOpenHandler(int box, bool isDirect) {
    auto& tips = the<TipsWordManager>();
    auto& service = the<RubblesManager>();
    // The server has not answered the last opening yet, and its answer may change the current box
    // and the price.
    if (isWaiting()) return tips.showWord("正在开箱，请稍后！");
    // isDirect counts as 1, so a direct opening needs two free places. With room for 100 runes, an
    // ordinary opening is refused at 100 and a direct one already at 99.
    if (service.getBagRubbelsCount() >= service.getRubblesBagMax() - isDirect) {
        setAuto(false);
        tips.showWord(isDirect ? "背包剩余格子不足！" : "背包已满！");
        return void(the<ModuleManager>().open("RubblesRecycle"));
    }
    const RuneBoxConfig* cfg = service.getRubbleBoxCfg(box);
    // A direct opening costs gold from the configuration, an ordinary one the price stored by
    // showBox.
    ItemCount cost = isDirect && cfg ? ItemCount{Gold, cfg->costMoneyExtra} : _slots[std::size_t(box) - 1].cost;
    // A count of 0 means that no price is known yet, and nothing is asked. The test for the
    // configuration is what allows ask to use it without a check.
    if (cost.count > 0 && the<BagManager>().getCfg(cost.itemId)) ask(box, isDirect, cost);
}

void RubblesFromModule::ask(int box, bool isDirect, const ItemCount& cost) {
    const ItemConfig& item = *the<BagManager>().getCfg(cost.itemId);
    // Copies box, kind and cost, because the answer comes after this method has returned and the
    // slot's cost may have changed by then. Declining also ends a run.
    auto answered = [this, box, isDirect, cost](AlertMode answer) {
        if (answer == AlertMode::YES) pay(box, isDirect, cost);
        else setAuto(false);
    };
    the<AlertManager>().showAlert({.alertType = isDirect ? "boxOpenHandler_true" : "boxOpenHandler",
                                   .content = L(isDirect ? "rubble_from_open_tips2" : "rubble_from_open_tips",
                                                GameUtil::getQualityRGBString(item.quality, 2), cost.count, item.name),
                                   .finishHandler = {this, answered},
                                   .yesLabel = L("alert_sure"),
                                   .noLabel = L("alert_cancel"),
                                   .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
}

void RubblesFromModule::pay(int box, bool isDirect, const ItemCount& cost) {
    // The checks for gold and taels answer through this callback, so the request goes out only
    // after a YES, and a run ends with anything else.
    auto paid = [this, box, isDirect](AlertMode answer) {
        if (answer == AlertMode::YES) send(box, isDirect);
        else setAuto(false);
    };
    if (cost.itemId == Gold)
        return GameUtil::checkGoldEnough({.needGoldCount = cost.count, .finishHandler = {this, paid}});
    if (cost.itemId == Taels)
        return void(GameUtil::checkCoinEnough(
            {.coinType = RoleProp::tael, .needCount = cost.count, .finishHandler = {this, paid}}));
    // Counted again, since the items may have been spent between the drawing of the price and the
    // answer. If they are short, the run stops and the player is shown where to get them.
    if (the<BagManager>().getItemCount(cost.itemId) >= cost.count) return send(box, isDirect);
    setAuto(false);
    the<ModuleManager>().openOrTell(SourcePopData{.itemId = cost.itemId});
}

void RubblesFromModule::send(int box, bool isDirect) {
    // Asked again because another opening may have been sent while the question was open.
    if (isWaiting()) return;
    // Blocks further taps on this box until showBoxes runs for the answer or for an error.
    _slots[std::size_t(box) - 1].box->touchable(false);
    request(CGOpenRubbleBoxReq{box, isDirect ? RubbleBoxOpen::Direct : RubbleBoxOpen::Ordinary});
}

void RubblesFromModule::setAuto(bool to) {
    _autoOpenFla = to;
    _oneKey->text(L(to ? "AdvertisePop_quXiao" : "rubble_from_yijiankaiqi"));
}

void RubblesFromModule::boxOpenHandlerOneKey() {
    setAuto(!_autoOpenFla);
    // Switching off sends nothing and does not call back an opening under way: its runes still
    // arrive, but no other box follows.
    if (_autoOpenFla) boxOpenHandler(currentBox());
}
void RubblesFromModule::openNext() {
    // The flag is checked again after the pause, as the player may have stopped the run meanwhile.
    // The current box is looked up anew, since the last opening may have moved it.
    if (_autoOpenFla && !isWaiting()) boxOpenHandler(currentBox());
}

// ---- what came out

// The last ones, in a grid that counts by its own cells: places in the bag are soon taken by others.
void RubblesFromModule::showRunes() {
    const auto& won = the<RubblesManager>().getBoxGetShowRubbleList();
    // With 20 gained, the first 4 are left out: entry 4 goes to cell 1 and entry 19 to cell 16.
    std::size_t first = won.size() > Places ? won.size() - Places : 0;
    std::map<int, Ref<ItemData>> runes;
    std::set<int> gone;
    for (std::size_t i = first; i < won.size(); ++i) {
        int cell = int(i - first) + 1;
        // A copy, so that clearing the position below leaves the manager's entry intact, where
        // onAutoRecycle still needs it.
        ItemRecord shown = won[i];
        // Must be read before the position is cleared, or the mark for a recycled rune would be
        // lost.
        if (shown.pos >= Gone) gone.insert(cell);
        shown.pos = 0;
        runes[cell] = new ItemData(shown);
    }
    _grid->setItemDatas(std::move(runes))->setOtherValueMap(std::move(gone))->rendCells();
}

// Where one of them lay there may be another one by now.
void RubblesFromModule::onAutoRecycle() {
    auto& service = the<RubblesManager>();
    const auto& bag = service.getBagRubbleList();
    CGRubbleResolveReq request;
    for (const ItemRecord& rune : service.getBoxGetShowRubbleList()) {
        const RuneConfig* cfg = service.getRuneCfg(rune.itemId);
        // The place alone does not prove that the rune is still there. If it was gained at place
        // 12 with sId 7 and place 12 now holds sId 9, it is left alone. Entries set to Gone have a
        // place that the bag does not have, so they are not sent again.
        auto held = bag.find(rune.pos);
        if (cfg && _qualities->has(cfg->quality) && held != bag.end() && held->second->getSId() == rune.sId)
            request.posList.push_back(rune.pos);
    }
    // The local variable hides the module's own request method, so the message goes through
    // MsgManager. Without a match nothing is sent.
    if (!request.posList.empty()) the<MsgManager>().request(request);
}

void RubblesFromModule::showEssence() {
    _essence->text("拥有符石精华：" + std::to_string(the<RoleManager>().getProp(RoleProp::rubbleEssence)));
}

// ---- what the server says

void RubblesFromModule::onGCRubbleBoxDataRsp(const GCRubbleBoxDataRsp&) {
    showBoxes();
    the<UIManager>().hideWaitingAction(this);
}

void RubblesFromModule::onGCOpenRubbleBoxRsp(const GCOpenRubbleBoxRsp&) {
    showBoxes();
    // Drives the run: each answer plans one next opening, and openNext decides after the pause
    // whether it still takes place.
    if (_autoOpenFla) _root->run(sequence({delay(AutoPause), call({this, &RubblesFromModule::openNext})}));
}

void RubblesFromModule::onGCRubbleObtainNotify(const GCRubbleObtainNotify&) {
    // Runs first, so the player sees a rune come out even if it is recycled right away.
    showRunes();
    onAutoRecycle();
}

void RubblesFromModule::onGCRubbleLoseNotify(const GCRubbleLoseNotify& lost) {
    // Writes into the manager's own list, through the reference. The grid then shows the recycled
    // mark for these runes, and a later one that lands in the same place is not mistaken for them.
    for (ItemRecord& rune : the<RubblesManager>().getBoxGetShowRubbleList())
        if (std::ranges::count(lost.posList, rune.pos)) rune.pos = Gone;
    showRunes();
    // Recycling yields essence, so the amount is read again here.
    showEssence();
}

// It may have been the opening that was refused: the player can try again.
void RubblesFromModule::onGCError(const GCError&) {
    // Ends the run first, so that a refused opening is not repeated by itself. showBoxes then
    // makes the current box tappable again.
    setAuto(false);
    showBoxes();
}

} // namespace zk
