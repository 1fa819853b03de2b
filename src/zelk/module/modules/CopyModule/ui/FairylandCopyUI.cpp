/*
 * Runs the side panel of one floor, with an info page and, where the floor has bosses, a second
 * page behind a tab. initUI reads floor and bosses first, since tabs, pages and the key line are
 * built from them. Server messages then update the kill count, the key flag and the boss that the
 * player stands at. A popup offers the buff, and a separate notice stays up until a timer closes
 * it. The pages are made when first needed and held until they are closed.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/manager/AlertManager.h"
#include "module/modules/CopyModule/fairyland/FairylandCountdownPage.h"
#include "module/modules/CopyModule/ui/BossPanel.h"
#include "module/modules/MainModule/InfoPage/FairylandInfoPage.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/Player.h"
#include "state/copy/CopyManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view Timer = "fairyland_countdown";
constexpr int Announced = 1800; // seconds until the end from which on nothing is announced any more
constexpr Size Tab{126, 34};
constexpr float KeysBelow = -302;

// A floor of the fairyland: its task and its bosses, a buff that can be bought, and the keys for the next floor.
class FairylandCopyUI : public BossPanel {
public:
    void dispose() override {
        // The timer is known by its name and not by its panel, so a second dispose could stop the
        // one that a newer panel has started.
        if (!isDisposed()) {
            the<SchedulerCaller>().removeCaller(Timer);
            closePage(_infoPage);
            closePage(_bossPage);
            closePage(_itemPage);
            closePage(_countdownPage);
        }
        BossPanel::dispose();
    }

protected:
    void initUI() override {
        int sceneId = the<RoleManager>().getSceneId();
        // A scene that is not in the table leaves the floor at 1.
        if (const auto* scene = require<BossSceneConfig>().find(sceneId)) _floor = scene->level;
        readBosses<Boss7Config>();
        the<CopyManager>().setExitBtnState(true, "", {this, &FairylandCopyUI::onExitCopyBtn});
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(sceneId);
        updateTabBtn(copy ? copy->name : "");
        // The key line has to exist before changeTab, which moves it.
        _keyLine = _root->add<Sprite9>("#main2plist/zhujiemian_renwubiaotidi.png", Size{PanelWidth, 30})->z(1);
        _keyLine->anchor(0, .5f);
        _keys = FightLook::line(_keyLine, "", {FightLook::Side, 15}, 18);
        updateKeyNum();
        changeTab("Info");
        announce();
    }
    void doLoad(const Data&) override {
        // Both answers come later: the count goes to the info page, the flag to the key line and
        // to gate events.
        request(CGGetBossSevenTaskDstReq{});
        request(CGGetBossSevenKeyFlagReq{});
    }
    void registerAll(bool isRegister) override {
        registerGifts(isRegister);
        registerCmd(&FairylandCopyUI::onItems, isRegister);
        registerCmd(&FairylandCopyUI::onKills, isRegister);
        registerCmd(&FairylandCopyUI::onKeyFlag, isRegister);
        registerCmd(&FairylandCopyUI::onObjEnterNotify, isRegister);
        registerCmd(&FairylandCopyUI::onObjLeaveNotify, isRegister);
        addEvent(EventName::FAIRYLAND_GATE_WAY, &FairylandCopyUI::onGateWay, isRegister);
    }
    // The id is 0 while he stands at none.
    const Boss* standsAt() const override { return boss(_curBossId); }

private:
    // ---- its two pages

    void updateTabBtn(std::string_view copyName) {
        // Without bosses there is just a title; _tabs stays empty and changeTab has no buttons to
        // restyle.
        if (_bosses.empty()) return showTitle(copyName);
        // Centre of the first tab: 126 / 2 + 2 = 65. The second follows at 65 + 126 + 4 = 195.
        float x = Tab.width / 2 + 2;
        for (auto [name, text] :
             {std::pair<const char*, std::string>{"Info", copyName}, {"Boss", L("fairyland_bosspaihang")}}) {
            constexpr std::string_view Chosen = "#main2plist/cm_but_duiwu_pressed.png";
            auto* tab = _root->add<Button>(ButtonImages{"image/shijieboss_heitiao.png", Chosen, Chosen}, text, 18.f);
            // The handler copies name, a pointer to a literal, so it stays valid after the loop.
            tab->size(Tab)->name(name)->pos(x, -Tab.height / 2)->onTap({this, [=, this] { changeTab(name); }});
            _tabs.push_back(tab);
            x += Tab.width + 4;
        }
    }
    void changeTab(const std::string& name) {
        for (Button* tab : _tabs) {
            bool isChosen = tab->name() == name; // which has a light ground
            // The chosen tab is disabled, so a further tap on it does nothing.
            tab->enabled(!isChosen)
                ->labelColor(isChosen ? Palette::COLOR_Q_2 : Palette::COLOR_NEW_12)
                ->labelOutline({20, 30, 38, 255}, isChosen ? 0 : 1);
        }
        bool isInfo = name == "Info";
        if (isInfo) showInfoPage();
        else showBossInfoPage();
        // The other page is hidden and not closed, so it keeps what it has been told. On the first
        // call it has not been made yet and the pointer is null. The cast gives both branches one
        // type.
        if (BasePage* other = isInfo ? static_cast<BasePage*>(_bossPage.get()) : _infoPage.get()) other->hidePage();
        // The info page has the keys at its fixed place below; on the boss page they move up to
        // just under the title.
        _keyLine->pos(0, isInfo ? KeysBelow : -TitleHeight - 17);
    }
    void showInfoPage() {
        // Made once; later visits show the same page again, with the buff state it was given at
        // first.
        if (_infoPage) return _infoPage->showPage();
        _infoPage = makePage<FairylandInfoPage>(
            FairylandInfoData{.floor = _floor,
                              .isHaveBoss = !_bosses.empty(),
                              .isHaveBuff = FairylandInfoPage::hasBuff(),
                              .useItemFunc = {this, &FairylandCopyUI::onUseItemBtn},
                              .showItemInfoFunc = {this, &FairylandCopyUI::showItemInfoPage}},
            {0, -TitleHeight});
    }
    void showBossInfoPage() {
        if (_bossPage) _bossPage->showPage();
        else _bossPage = makePage<FairylandBossInfoPage>({}, {0, -TitleHeight});
    }

    // ---- the buff

    void showItemInfoPage() {
        // One popup at a time: taps are ignored while it is open.
        if (_itemPage) return;
        Size screen = the<Scene>().size();
        _itemPage = makePage<FairylandItemInfoPage>(
            FairylandItemInfoData{.itemId = the<CopyManager>().getBossSceneOtherCfg().buffShow,
                                  .isHaveBuff = FairylandInfoPage::hasBuff(),
                                  .useFunc = {this, &FairylandCopyUI::onUseItemBtn},
                                  .closeFunc = {this, [this] { closePage(_itemPage); }}},
            _root->fromScreen({screen.width / 2, screen.height / 2}));
        // Lifts the popup above the key line, which has a z of 1.
        _itemPage->setLocalZOrder(3);
    }
    void onUseItemBtn() {
        // Who has the buff already is not asked to pay again.
        if (FairylandInfoPage::hasBuff()) return;
        const BossOtherConfig& other = the<CopyManager>().getBossSceneOtherCfg();
        const ItemConfig* item = the<BagManager>().getItemCfg(other.buffShow);
        the<AlertManager>().showAlert({.alertType = "fairyland_use_item",
                                       .content = L("fairyland_shiyongtishi", other.bossSevenBuffCost.amount,
                                                    GameUtil::getPropName(other.bossSevenBuffCost.currency),
                                                    item ? item->name : "", item ? item->desc : ""),
                                       .finishHandler = {this,
                                                         [this](AlertMode answer) {
                                                             // Any other answer leaves both the money and the
                                                             // popup as they are.
                                                             if (answer != AlertMode::YES) return;
                                                             request(CGBossSevenBuyBuffReq{});
                                                             // Closed without waiting for the answer. This
                                                             // handler also serves the info page, from where the
                                                             // popup need not be open.
                                                             closePage(_itemPage);
                                                         }},
                                       .size = {480, 260},
                                       .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
    }

    // ---- keys and ways

    void updateKeyNum() {
        // No task for the floor above means that this is the highest one, and no key count is
        // shown.
        const auto* next = require<Boss7TaskConfig>().find(_floor + 1);
        if (!next) return void(_keys->set(L("fairyland_zuigaoceng")));
        int held = the<BagManager>().getItemCount(the<CopyManager>().getBossSceneOtherCfg().bossSevenKey);
        // A way that the key flag tells as open costs nothing more. With 2 keys of 3 the 2 is red
        // and the /3 green; with 3 of 3, or 2 of 0 on an open way, all is green.
        int needed = FairylandInfoPage::isOpen(_floor + 1, _keyFlag) ? 0 : next->costKeyNum;
        std::string count = std::to_string(held), cost = "/" + std::to_string(needed);
        _keys->set(L("fairyland_xucengyaoshi",
                     held >= needed ? "#5fe03d" + count + cost : "#da1a27" + count + "#5fe03d" + cost));
    }
    void onItems(const GCItemChangeNotify& change) {
        // Other item changes do not touch the line.
        if (std::ranges::find(change.changeItemList, the<CopyManager>().getBossSceneOtherCfg().bossSevenKey,
                              &ItemRecord::itemId) != change.changeItemList.end())
            updateKeyNum();
    }
    void onKeyFlag(const GCGetBossSevenKeyFlagRsp& answer) {
        // Stored first, because updateKeyNum reads it to tell whether the next floor is open.
        _keyFlag = answer.keyFlag;
        updateKeyNum();
    }
    // Needs the info page, which initUI makes by choosing the info tab and which changing tabs
    // merely hides.
    void onKills(const GCGetBossSevenTaskDstRsp& answer) { _infoPage->updateKillNum(answer.count); }
    void onGateWay(const GateWayEvent& gate) {
        // The event is const, so a copy takes the key flag that this panel has from the server.
        GateWayEvent known = gate;
        known.keyFlag = _keyFlag;
        _infoPage->onGateWayEvent(known);
    }
    void onExitCopyBtn() {
        the<AlertManager>().showAlert({.alertType = "fairyland_exit_copy",
                                       .content = L("fairyland_tichutishi"),
                                       .finishHandler = {this,
                                                         [](AlertMode answer) {
                                                             if (answer == AlertMode::YES) the<CopyManager>().leave();
                                                         }},
                                       .size = {450, 235}});
    }

    // ---- the boss that he stands at

    void onObjEnterNotify(const GCObjEnterNotify& objs) {
        // Takes the first monster in the notice whose type is one of this floor's bosses. Without
        // one the earlier boss stays.
        auto entered = std::ranges::find_if(objs.monsterList, [this](const auto& obj) { return boss(obj.objType); });
        // The object's id is kept beside the type, because the leave notice names objects and not
        // types.
        if (entered != objs.monsterList.end()) _curBossId = entered->objType, _curBossObjId = entered->objId;
    }
    void onObjLeaveNotify(const GCObjLeaveNotify& objs) {
        // Other objects that leave do not matter; both fields are cleared together, so that they
        // always tell of the same boss.
        if (std::ranges::find(objs.objList, _curBossObjId) != objs.objList.end()) _curBossId = 0, _curBossObjId.clear();
    }

    // Until the last half hour a notice tells when the monsters are back.
    void announce() {
        const auto* first = require<Boss7TaskConfig>().find(1);
        // A missing table row gives 0, which ends below like a time already in the last half hour.
        int left = first ? the<CopyManager>().getCopyActivityTime(first->sceneId) : 0;
        if (left <= Announced) return;
        Size screen = the<Scene>().size();
        _countdownPage =
            makePage<FairylandCountdownPage>({}, _root->fromScreen({screen.width / 2, screen.height - 150}));
        // With 3000 seconds left it gets 3000 - 1800 = 1200. The check above keeps this greater
        // than 0.
        the<SchedulerCaller>().addCaller(Timer,
                                         {this,
                                          [this] {
                                              // Takes its own entry out before it closes the
                                              // notice, so that the name is free again.
                                              the<SchedulerCaller>().removeCaller(Timer);
                                              closePage(_countdownPage);
                                          }},
                                         1, left - Announced);
    }

    // Until the server answers, the flag is 0 and the key line is reckoned with that.
    int _floor = 1, _keyFlag = 0;
    std::vector<Button*> _tabs;
    Sprite9* _keyLine = nullptr;
    RichText* _keys = nullptr;
    std::uint32_t _curBossId = 0;
    ObjId _curBossObjId;
    // An empty Ref means that the page is not open, which is what the show methods test before
    // they make one.
    Ref<FairylandInfoPage> _infoPage;
    Ref<FairylandBossInfoPage> _bossPage;
    Ref<FairylandItemInfoPage> _itemPage;
    Ref<FairylandCountdownPage> _countdownPage;
};

} // namespace
ZK_CLASS(FairylandCopyUI)
ZK_SPENDS(CGBossSevenBuyBuffReq, GCAddBuffNotify)
} // namespace zk
