/*
 * Shows field bosses by kind, layer and row, with details of the chosen one. Control runs down
 * these steps: showKind reads a config table into _all, showLayer narrows it to _shown, choose
 * sets _chosen, and showChosen refills the details. The server's answers come later and on their
 * own, filling _back, _followed and _leftScore and redrawing what depends on them. Bosses the
 * player follows are also written into the relive data kept by CopyManager, which outlives this
 * window.
 */
#include "base/Format.h"
#include "core/Date.h"
#include "core/DateUtil.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Movie.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/Common.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/common/Countdown.h"
#include "module/common/NodeUtil.h"
#include "module/common/ZelkUtil.h"
#include "module/common/choice/TabRow.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/AlertManager.h"
#include "module/modules/CopyModule/processor/BossSceneProcessor.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "protocol/FieldBoss.h"
#include "protocol/ObjDef.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/copy/CopyUtil.h"
#include "state/item/BagManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/world/ResourceManager.h"
#include "tables/Boss.h"

#include <algorithm>
#include <map>

namespace zk {

using namespace Palette;

namespace {

// The kinds of field bosses. Their order is that of the tabs.
struct Kind {
    // The copy type goes into the request for states and picks the processor; the function id
    // decides whether the tab is open to the player.
    int copyType, funcId;
    std::string_view name;
};
// Tab 1 is element 0. showKind picks the config table by the same position, so a new order here
// needs the same change there.
constexpr Kind Kinds[] = {{CopyDef::BOSS53, 460, "boss_shijieboss"},
                          {CopyDef::BOSS54, 461, "boss_bosszhijia"},
                          {CopyDef::BOSS55, 462, "boss_manhuangjindi"}};

constexpr Point Middle{-54, -24};
constexpr Size Side{316, 494}, Entry{300, 90}, Details{728, 494}, Tab{145, 51};
constexpr float Below = -33;   // the tabs
constexpr int TooStrong = 100; // levels above a boss that drops nothing then
constexpr Color Edge{20, 30, 38, 255};

} // namespace

// The bosses of the field: when they are back, what they drop, who has killed them, and the way there.
class BossBattleModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&BossBattleModule::onScore, isRegister);
        registerCmd(&BossBattleModule::onStates, isRegister);
        registerCmd(&BossBattleModule::onKills, isRegister);
        registerCmd(&BossBattleModule::onDrops, isRegister);
        registerCmd(&BossBattleModule::onPlayerData, isRegister);
    }

    void build() override {
        NodeUtil::newBgLevel1(_root.get(), {.title = "世界BOSS", .closeFunc = {this, &BossBattleModule::closeSelf}});
        auto* page = _root->add<Node>()->pos(Middle);
        std::vector<std::string> names;
        for (const Kind& kind : Kinds) names.push_back(L(kind.name));
        _kinds = page->add<TabRow>(names, Tab, Callback<void(int)>{this, &BossBattleModule::showKind});
        _kinds->pos(-530, 252);
        page->add<Button>(UIUtil::BLUE, L("boss_diaoluojilu"))
            ->size(150, 50)
            ->pos(290, 252)
            ->onTap({this, [this] { request(CGGetNewBossDropRecordReq{}); }});
        page->add<Button>(UIUtil::BLUE, "积分商店")
            ->size(150, 50)
            ->pos(450, 252)
            ->onTap({this, [this] {
                         // The window gives way only if the shop has really opened; otherwise the
                         // player stays here.
                         if (the<ModuleManager>().openOrTell(ShopData{.openPage = 14})) closeSelf();
                     }});
        auto* side = page->add<Sprite9>("#common2plist/tongyong_toudi1.png", Side)->pos(-372, Below);
        _list = side->add<ListView>(Size{Entry.width, Side.height - 16}, Entry.height)->gap(4)->anchor(0, 0)->pos(8, 8);
        // Rows are counted and filled from _shown whenever the list asks, so a change of _shown
        // has to be followed by a reload.
        _list->rows({this, [this] { return int(_shown.size()); }}, {this, &BossBattleModule::fillRow});
        _list->onRowTap({this, [this](ListRow& row, Point) {
                             // A second tap on the chosen row would only rebuild the same details.
                             if (row.index() != _chosen) choose(row.index());
                         }});
        buildDetails(page->add<Node>()->pos(166, Below));
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Paired with the false in doUnLoad; the two have to stay balanced.
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
        // Forgets the score of an earlier visit, so that go() can't hand on an old number before
        // the new answer is in.
        _leftScore.reset();
        request(CGGetNewBossScoreReq{});
        // On a later visit this works only because doUnLoad has set _kind to null. Otherwise the
        // first kind would pass for already shown, and neither list nor states would be fetched
        // again.
        showKind(1);
    }

    void doUnLoad(const Data& loadData) override {
        // Empties the member before disposing of the movie, so the next showFigure makes a new one
        // instead of using the disposed one.
        if (_figure) std::exchange(_figure, {})->dispose();
        _shown.clear();
        _chosen = 0;
        _kind = nullptr;
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
        UIModule::doUnLoad(loadData);
    }

private:
    // A config row together with its table key and the monster's level, so that the list and the
    // details need not look these up again.
    struct Boss : FieldBossConfig {
        std::uint32_t id = 0;
        int level = 0;
    };

    // ---- what there is

    template <class Row> std::vector<Boss> bossesOf() {
        std::vector<Boss> bosses;
        for (const auto& [key, row] : require<Row>()) {
            // Rows of other monster types in the same table are not listed.
            if (row.monsterType != 1) continue;
            auto id = std::uint32_t(key.number);
            const MonsterConfig* monster = the<CopyManager>().getMonsterCfg(id);
            // A boss without a monster config stays in the list with level 0.
            bosses.push_back({row, id, monster ? monster->level : 0});
        }
        // Sorted so that the rows don't depend on the order in which the table is walked.
        std::ranges::sort(bosses, {}, &Boss::id);
        return bosses;
    }

    void showKind(int index) {
        const Kind& kind = Kinds[index - 1];
        // Both point into Kinds, so comparing addresses is enough to tell a tap on the open tab.
        if (&kind == _kind) return;
        if (!the<FuncManager>().checkLevelAndShowError(kind.funcId)) {
            // Marks the tab still shown: with the second kind open, _kind - Kinds is 1, which
            // gives tab 2. With none open yet it is 0.
            _kinds->select(_kind ? int(_kind - Kinds) + 1 : 0); // the tap has marked the closed one
            return;
        }
        _kind = &kind;
        _kinds->select(index);
        _all = index == 1 ? bossesOf<Boss53Config>() : index == 2 ? bossesOf<Boss54Config>() : bossesOf<Boss55Config>();
        // These times belong to the kind just left. The rows appear at once without countdowns,
        // and onStates adds them when the request below is answered.
        _back.clear();
        // Must come before showLayer, which looks at _layerTabs to decide whether to filter at
        // all.
        showLayers();
        showLayer(1);
        request(CGGetAllNewBossInfoReq{kind.copyType});
    }

    void showLayers() {
        int layers = 0;
        // At most five tabs: layers 1 to 3 give three, a highest layer of 8 still gives five.
        for (const Boss& boss : _all) layers = std::max(layers, std::min(boss.layer, 5));
        _layers->removeChildren();
        // The old row of tabs went with the children, so the pointer must not stay. Null also has
        // a meaning of its own: this kind has no layers, and showLayer then lists every boss.
        _layerTabs = nullptr;
        if (layers < 1) return;
        std::vector<std::string> names;
        for (int i = 1; i <= layers; ++i) names.push_back(L("boss_dijiceng", GameUtil::numToChineseNum(i)));
        _layerTabs =
            _layers->add<TabRow>(names, Size{100, 44}, Callback<void(int)>{this, &BossBattleModule::showLayer});
    }

    // Serves both the first showing of a kind and a tap on a layer tab. Without tabs the number is
    // ignored.
    void showLayer(int layer) {
        if (_layerTabs) _layerTabs->select(layer);
        _shown.clear();
        for (const Boss& boss : _all)
            if (!_layerTabs || boss.layer == layer) _shown.push_back(boss);
        _list->reload();
        // The old place means nothing in the new list, so the choice goes back to the first row,
        // or to 0 for none when the list is empty.
        choose(_shown.empty() ? 0 : 1);
        // Comes after _shown is filled, because the entries left are looked up by the scene of its
        // first boss.
        showTerms();
    }

    // Places count from 1 as the list's rows do: 3 means _shown[2]. For 0 or a place past the end
    // it gives null, which callers have to check. The pointer holds only until _shown changes.
    const Boss* chosen() const {
        return _chosen > 0 && _chosen <= int(_shown.size()) ? &_shown[std::size_t(_chosen) - 1] : nullptr;
    }

    // ---- the list

    void fillRow(ListRow& row) {
        // The list may hand over a row that was filled before; without this the new parts would
        // lie on top of the old.
        row.removeChildren();
        const Boss& boss = _shown[std::size_t(row.index()) - 1];
        bool isChosen = row.index() == _chosen;
        row.add<Sprite9>(isChosen ? "#common2plist/cm_but_lan_pressed.png" : "#common2plist/cm_but_lan_normal.png",
                         Entry)
            ->anchor(0, 0);
        Color words = isChosen ? COLOR_NEW_5 : COLOR_NEW_6;
        const MonsterConfig* monster = the<CopyManager>().getMonsterCfg(boss.id);
        if (monster && !monster->icon.empty()) row.add<Sprite>(monster->icon)->size(62, 62)->pos(46, 45);
        row.add<Label>(boss.bossName, 20, words)->anchor(0, .5f)->pos(90, 62);
        row.add<Label>(format("%s级", boss.level), 17, words)->anchor(0, .5f)->pos(90, 30);
        // A boss the server hasn't mentioned gets an entry of 0 here, which counts as not
        // followed.
        if (_followed[boss.id] > 0) row.add<Label>("已关注", 17, COLOR_Q_11)->anchor(1, .5f)->pos(Entry.width - 12, 62);
        auto* back = row.add<Countdown>(
            17.f, COLOR_Q_6,
            CountdownOptions{.text = L("ShopSellUnit_shengYu") + ":%s", .over = "", .format = DateUtil::getTimeStr3});
        back->anchor(1, .5f)->pos(Entry.width - 12, 30);
        // The countdown starts only for a return still to come. A boss that is back, or whose time
        // isn't known, has 0, a past time or no entry.
        if (auto at = _back.find(boss.id); at != _back.end() && at->second > GameUtil::getTimerS())
            back->until(at->second);
    }

    void choose(int index) {
        _chosen = index;
        // The look of a row depends on _chosen, so both the row left and the row taken have to be
        // drawn again.
        _list->refresh();
        showChosen();
    }

    // ---- the chosen one

    void buildDetails(Node* details) {
        details->add<Sprite9>("image/duanzao_ditu.png", Details);
        _place = details->add<Node>()->scale(.8f)->pos(0, -42); // the tallest fits below its name
        _name = details->add<Label>("", 26, COLOR_NEW_12)->outline(Edge, 2)->pos(0, 212);
        _warning = details->add<Label>("", 18, COLOR_NEW_14)->outline(Edge)->pos(0, 180);
        _follow = details->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png",
                                         "#common2plist/tongyong_gouxuan.png", L("boss_guanzhu"), 20.f);
        _follow->labelColor(COLOR_NEW_12)->anchor(0, .5f)->pos(-340, 212);
        _follow->onChange({this, [this](bool on, CheckBox*) { follow(on); }});
        details->add<Button>(UIUtil::BLUE, L("boss_jishajilu"))
            ->size(140, 48)
            ->pos(280, 212)
            ->onTap({this, [this] {
                         // Asks only; the window with the records opens when the answer reaches
                         // onKills.
                         if (const Boss* boss = chosen()) request(CGGetNewBossKillRecordReq{boss->id});
                     }});
        _toggle = details->add<Button>(UIUtil::BLUE)->size(140, 48)->pos(280, 156);
        _toggle->countsOnce()->onTap({this, [this] {
                                          // Choosing another boss doesn't reset this, so the
                                          // player can go through the list comparing either drops
                                          // or properties.
                                          _showsProps = !_showsProps;
                                          showChosen();
                                      }});
        _heading = details->add<Label>("", 20, COLOR_Q_9)->outline(Edge)->anchor(0, .5f)->pos(-340, -52);
        _drops = details->add<RewardRow>(RewardRowOptions{.scale = .9f, .mostWidth = 660})->pos(0, -108);
        _props = details->add<RichText>("", 20, COLOR_NEW_12)->wrap(660)->anchor(0, 1)->pos(-340, -74);
        _layers = details->add<Node>()->pos(-340, -150);
        _terms = details->add<RichText>("", 18, COLOR_NEW_12)->wrap(470)->anchor(0, .5f)->pos(-340, -212);
        _rule = details->add<Button>(UIUtil::HELP)->pos(140, -212);
        _ruleWord = details->add<Label>(L("boss_wanfajieshao"), 18, COLOR_NEW_12)->anchor(1, .5f)->pos(112, -212);
        _rule->onTap({this, [] {
                          the<ModuleManager>().openOrTell(
                              CopyRuleData{.title = L("boss53_desc_biaoti"), .rule = L("boss53_desc_neirong")});
                      }});
        details->add<Button>(UIUtil::YELLOW_FLOWER, "挑战")->size(170, 58)->pos(260, -208)->onTap({this, [this] {
                                                                                                       go();
                                                                                                   }});
    }

    // Refills all the details from the chosen boss and also serves for none: texts and drops then
    // become empty and the figure is hidden.
    void showChosen() {
        const Boss* boss = chosen();
        _name->text(boss ? boss->bossName : "");
        // For a boss of level 200 the warning begins at player level 301; at exactly 300 it isn't
        // shown yet.
        bool tooStrong = boss && the<RoleManager>().getLevel() > boss->level + TooStrong;
        _warning->text(tooStrong ? L("boss_dengjiguogaowudiaoluo") : "");
        _isSetting = true; // not the player's choice
        _follow->selected(boss && _followed[boss->id] > 0);
        _isSetting = false;
        _toggle->text(_showsProps ? L("boss_xiyoudiaoluo") : "BOSS信息");
        _heading->text(L(_showsProps ? "popTips_jichusuxing" : "boss_xiyoudiaoluo"));
        _drops->visible(!_showsProps);
        _props->visible(_showsProps);
        std::vector<Prize> drops;
        std::string props;
        if (boss) {
            // Drops are listed by career. If the player's career has no entry, the row stays
            // empty.
            auto own = boss->showDropItemList.find(the<RoleManager>().getHumanData()->getCareer());
            if (own != boss->showDropItemList.end()) drops = own->second;
            // Each value is coloured on its own, and the colour code after it brings the next name
            // back to the usual colour. Percentages go through getAttrValue, plain numbers through
            // getNumShow.
            for (const ItemAttr& attr : boss->propList)
                props += GameUtil::getPropName(attr.key) + ":  #22f668" +
                         (RoleProp::isPercent(attr.key) ? the<RoleManager>().getAttrValue(attr.key, attr.value)
                                                        : GameUtil::getNumShow(double(attr.value))) +
                         COLOR_NEW_12_STR + "      ";
        }
        _drops->show(drops);
        _props->set(props);
        showFigure(boss ? boss->id : 0);
    }

    // Takes 0 for no boss. Without a config the place is only hidden and the movie kept, so the
    // next boss with a figure can reuse it.
    void showFigure(std::uint32_t id) {
        const ObjConfig* figure = id ? the<CopyManager>().getObjCfg(id) : nullptr;
        _place->visible(figure);
        if (!figure) return;
        MovieName movie = the<ResourceManager>().getMonsterMovie(*figure);
        // One player is kept and given another movie, so figures never pile up under _place.
        if (_figure) _figure->setMovieName(movie, ObjAction::STAND, ObjDirection::SOUTH_WEST);
        else _figure = ZelkUtil::playStateMovie({.movieName = movie, .parent = _place});
    }

    // What it takes to go there.
    void showTerms() {
        // The help text behind the button is written for this one kind, so button and word are
        // hidden for the others. The casts give the two different types a common one for the loop.
        for (Node* rule : {static_cast<Node*>(_rule), static_cast<Node*>(_ruleWord)})
            rule->visible(_kind->copyType == CopyDef::BOSS53);
        // Needs _kind: showKind sets it before showLayer gets here, and onPlayerData checks it
        // first.
        if (_kind->copyType == CopyDef::BOSS53)
            _terms->set(L("boss_bosspilao") + format("%s/%s", the<RoleManager>().getProp(RoleProp::fatigueSecondValue),
                                                     the<CopyManager>().getBossOtherCfg().fatigue2MaxValue));
        else if (_kind->copyType == CopyDef::BOSS54)
            _terms->set(L("boss_vipdengjibuzuhuafeiyuanbao") + "\n" + L("boss_buzengjiapilao"));
        else _terms->set(entriesLeft() + L("boss_buzengjiapilao"));
    }

    // Nothing where he may enter as often as he likes.
    std::string entriesLeft() const {
        // The first boss shown stands for the whole list, since the terms take a single copy
        // config.
        const CopyConfig* copy = _shown.empty() ? nullptr : the<CopyManager>().getCopyCfg(_shown.front().sceneId);
        if (!copy || copy->times <= 0) return "";
        // A count below zero is shown as 0.
        return L("boss_shengyujinrucishu") + format("%s  ", std::max(0, CopyUtil::getCopyTimes(copy->copyId))) +
               COLOR_Q_9_STR + L("boss_tishengvipjiacishu") + COLOR_NEW_12_STR + "\n";
    }

    BossSceneProcessor* processor() const {
        // The result is null when no kind is open or the processor is of another class, so callers
        // check it before use.
        return _kind ? dynamic_cast<BossSceneProcessor*>(the<CopyManager>().getProcessorByType(_kind->copyType))
                     : nullptr;
    }

    void follow(bool on) {
        const Boss* boss = chosen();
        BossSceneProcessor* rules = processor();
        // showChosen sets the box from code while _isSetting is true; if that reached the lines
        // below, merely looking at a boss would send a follow and raise the alert.
        if (_isSetting || !boss || !rules) return;
        // Marked here at once, without waiting for an answer. It has to precede keepRelives and
        // the refresh, which both read it.
        _followed[boss->id] = on;
        keepRelives();
        _list->refresh();
        rules->setBossAttention(boss->id, on);
        if (on)
            the<AlertManager>().showAlert({.alertType = "boss_alert_guanzhutishi",
                                           .content = L("boss_guanzhuchenggong"),
                                           .mode = AlertMode::YES,
                                           .yesLabel = L("tips_sure"),
                                           .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
    }

    void go() {
        const Boss* boss = chosen();
        BossSceneProcessor* rules = processor();
        if (!boss || !rules) return;
        // Everything taken from the boss is copied here, before closeSelf: the pointer leads into
        // _shown, which doUnLoad clears.
        CopyEntry entry{.worldId = boss->sceneId, .monsterId = boss->id, .selectData = {.autoAttack = true}};
        // Only this kind is entered with a score. It stays empty if the server hasn't answered
        // yet, which is different from a score of 0.
        if (_kind->copyType == CopyDef::BOSS53) entry.leftScore = _leftScore;
        rules->checkAndEnterScene(entry);
        closeSelf(); // questions on the way outlive it
    }

    // ---- what the server tells

    void onPlayerData(const GCPlayerDataUpdata& changes) {
        // Of all the player's changes only these two lead to a new terms line, and only once a
        // kind is open.
        bool isTerm = RoleManager::valueIn(changes, RoleProp::vipLevel) ||
                      RoleManager::valueIn(changes, RoleProp::fatigueSecondValue);
        if (_kind && isTerm) showTerms();
    }
    void onScore(const GCGetNewBossScoreRsp& answer) { _leftScore = answer.leftScore; }

    void onStates(const GCGetAllNewBossInfoRsp& answer) {
        if (!_kind) return;
        // Turns the time left into a point in time: 90000 ms told at second 1000 become 1090. Zero
        // or less becomes 0, meaning the boss isn't waited for.
        for (auto [id, milliseconds] : answer.bossList)
            _back[id] = milliseconds > 0 ? GameUtil::getTimerS() + milliseconds / 1000. : 0;
        // Replaces the whole map, so a boss absent from the answer counts as not followed.
        _followed = answer.bossCareMap;
        // Reads both maps filled above, so it can't move before them.
        keepRelives();
        _list->refresh();
        showChosen();
    }

    // Of those that he follows.
    void keepRelives() {
        CopyBossRelive& relives = the<CopyManager>().getBossReliveData();
        auto now = std::int64_t(GameUtil::getTimerS());
        // Set only once, as the entries are stored as seconds after it. With a start of 1000 a
        // return at 1090 is kept as 90, and moving the start later would shift every entry already
        // there.
        if (!relives.startTime) relives.startTime = now;
        for (const Boss& boss : _all) {
            // Old entries go first, so a boss never stands twice and one no longer followed
            // vanishes. Only bosses of the open kind are touched; those of other kinds keep their
            // entries.
            std::erase_if(relives.bossReliveDataList, [&](const auto& each) { return each.monsterId == boss.id; });
            // Added only if followed and still to return; a boss without a known time has 0 here
            // and is left out.
            if (auto back = std::int64_t(_back[boss.id]); _followed[boss.id] > 0 && back > now)
                relives.bossReliveDataList.push_back({boss.sceneId, boss.id, back - relives.startTime});
        }
    }

    void onKills(const GCGetNewBossKillRecordRsp& answer) {
        RecordListData record{.titleLable = L("boss_jishajilu")};
        // One line for each kill in the order of the answer; with no kills the window still opens,
        // only without lines.
        for (const FieldBossKill& kill : answer.killDataList) {
            Date at(kill.killTime);
            record.labelInfo.push_back(
                L("boss_beijisha", at.getHour(), at.getMinute(), at.getSeconds(), kill.roleName));
        }
        the<ModuleManager>().openOrTell(std::move(record));
    }

    void onDrops(const GCGetNewBossDropRecordRsp& answer) {
        RecordListData record{.titleLable = L("boss_diaoluojilu")};
        for (const FieldBossDrop& drop : answer.bossDropRecordList) {
            const ItemConfig* item = the<BagManager>().getItemCfg(drop.item.itemId);
            // If the item has no config the line ends after the boss, otherwise its name follows
            // in the colour of its quality.
            record.labelInfo.push_back(
                Date(drop.killTime).format("%m-%d  %H:%M:%S") +
                L("boss_jishaxinxi", drop.roleName, drop.sceneName, drop.bossName) +
                (item ? GameUtil::getQualityRGBString(GameUtil::getConfigQuality(drop.item.itemId)) + item->name : ""));
        }
        the<ModuleManager>().openOrTell(std::move(record));
    }

    // Points into Kinds. It is null before a kind has opened and after unloading, which is why the
    // handlers of answers check it.
    const Kind* _kind = nullptr;
    // All bosses of the open kind, and copies of those in the open layer.
    std::vector<Boss> _all, _shown;
    std::map<std::uint32_t, double> _back; // by the client's clock
    // By boss id; above 0 means followed.
    std::map<std::uint32_t, int> _followed;
    // Counts from 1, with 0 for none.
    int _chosen = 0;
    std::optional<int> _leftScore; // nothing before the server has told
    // The second is true only while showChosen sets the follow box itself.
    bool _showsProps = false, _isSetting = false;
    ListView* _list = nullptr;
    TabRow *_kinds = nullptr, *_layerTabs = nullptr;
    Node *_place = nullptr, *_layers = nullptr;
    Label *_name = nullptr, *_warning = nullptr, *_heading = nullptr, *_ruleWord = nullptr;
    CheckBox* _follow = nullptr;
    Button *_toggle = nullptr, *_rule = nullptr;
    RewardRow* _drops = nullptr;
    RichText *_props = nullptr, *_terms = nullptr;
    Ref<MoviePlayer> _figure;
};

ZK_MODULE(BossBattleModule)

} // namespace zk
