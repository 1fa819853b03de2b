/*
 * Chooses rows of the herald table and turns them into a tappable icon, and draws two kinds of
 * cards on request. On loading, makeData sorts the rows into one map by level and one by guide;
 * later level updates and guide steps take rows out through byLevel and byGuide and hand them to
 * showIcon. _showing ties the icon to its row, for the notice page and for removing the icon once
 * the function opens. Both cards use _infoPanel, so a new one replaces the old.
 */
#include "module/modules/MainModule/HeraldModule.h"

#include "base/Log.h"
#include "base/Numbers.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Main.h"
#include "module/LayerManager.h"
#include "module/UIManager.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/modules/MainModule/icon/IconSet.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/task/GuideManager.h"

namespace zk {

ZK_MODULE(HeraldModule)

namespace {

// The timer is added and removed under this key, so each place has to use the same one.
constexpr std::string_view LevelTimer = "HeraIdProcessor_delayOnpropChangeLevel";
constexpr double LevelDelay = .5;
constexpr int NewScreen = 1;           // the kind of icon for a function with a screen
constexpr Point FromCorner{-150, 322}; // from the lower right corner, above the skill pad and beside auto-fight
constexpr float CellGap = 80;

// Goes up by 10 and down by 10 in 1.6 seconds, so each round ends where it began and the picture
// doesn't drift.
Ref<Action> bobbing() { return sequence({moveBy(.8f, {0, 10}), moveBy(.8f, {0, -10})})->forever(); }

} // namespace

void HeraldModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&HeraldModule::onPlayerData, isRegister);
    addEvent(EventName::GUIDE_STEP_CHANGE, &HeraldModule::onGuideStep, isRegister);
    addEvent(EventName::UPDATE_FUNC_EVENT, &HeraldModule::onFuncUpdate, isRegister);
}

void HeraldModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _root->pos(0, 0)->pin(0, 0);
    _showing = nullptr;
    makeData();
}

void HeraldModule::doUnLoad(const Data& loadData) {
    // The card hangs in a layer of its own and not under _root, so it has to be taken away here.
    closePanel();
    // The timer's callback uses this module and would put up an icon after the unloading.
    the<SchedulerCaller>().removeCaller(LevelTimer);
    for (auto& player : std::exchange(_players, {})) player->dispose();
    _node = nullptr;
    UIModule::doUnLoad(loadData);
}

void HeraldModule::dispose() {
    the<SchedulerCaller>().removeCaller(LevelTimer);
    UIModule::dispose();
}

// ---- the choice

// Of several rows for one level or guide the last one counts.
void HeraldModule::makeData() {
    // start stays 1 and guide 0 if no row with a reached condition is still closed.
    int level = the<RoleManager>().getLevel(), start = 1, guide = 0;
    _levels.clear();
    _guides.clear();
    for (auto& [key, row] : require<HeraldConfig>()) {
        const auto& when = row.condition;
        bool closed = !the<FuncManager>().getFuncState(row.funcId);
        if (when.level > level) {
            // Rows for later levels are kept without a look at their function, which may open
            // before the level comes; byLevel checks it then.
            _levels[when.level] = &row;
        } else if (when.guideId && !the<GuideManager>().isGuideDone(when.guideId)) {
            // A row whose level is reached but whose guide is still to be done waits for the
            // guide, even if its function is open already; byGuide checks that.
            _guides[when.guideId] = &row;
        } else if (closed && when.level) {
            // A reached row counts only while its function is closed. The last such row in the
            // order of the table sets start, whatever the levels before it.
            _levels[when.level] = &row;
            start = when.level;
        } else if (closed && when.guideId) {
            // The guide is done, so no further step of it need come; the row goes into the map
            // just for byGuide to take it out below.
            _guides[when.guideId] = &row;
            guide = when.guideId;
        }
    }
    // Must be set before byLevel, which passes over anything lower. With closed rows at levels 5
    // and 9, in that order, start is 9: the row for 9 is chosen, and the one for 5 stays in the
    // map without ever being shown.
    _oldLevel = start;
    HeraldConfig* chosen = byLevel(start);
    // A row after a guide wins over the one by level, which byLevel has already taken out and
    // which won't come back before the next load.
    if (guide)
        if (HeraldConfig* after = byGuide(guide)) chosen = after;
    showIcon(chosen);
}

// Takes out the highest row that the level has reached and whose function is still closed, or
// gives null. Rows with open functions are dropped on the way down. From rows 12, 15 and 20 with
// _oldLevel 10, level 16 tries 15 first; if that is open it goes on to 12, otherwise it returns 15
// and sets _oldLevel to 16, which rules out 12 from then on.
HeraldConfig* HeraldModule::byLevel(int level) {
    for (auto at = _levels.upper_bound(level); at != _levels.begin();) {
        auto [own, row] = *--at;
        if (own < _oldLevel) break;
        // erase gives the row after the erased one, so the next step back lands on the one before
        // it.
        at = _levels.erase(at);
        if (the<FuncManager>().getFuncState(row->funcId)) continue;
        _oldLevel = own + 1;
        return row;
    }
    return nullptr;
}

// Each row can be had once: it leaves the map even if its function turns out to be open and null
// is returned.
HeraldConfig* HeraldModule::byGuide(int guideId) {
    auto found = _guides.find(guideId);
    if (found == _guides.end()) return nullptr;
    HeraldConfig* row = found->second;
    _guides.erase(found);
    if (!the<FuncManager>().getFuncState(row->funcId)) return row;
    if (LOG_LEVEL > 0) WRITE_ERROR("guide:config request to show herald, but it had done.", "herald");
    return nullptr;
}

void HeraldModule::onPlayerData(const GCPlayerDataUpdata& update) {
    auto level = RoleManager::valueIn(update, RoleProp::level);
    // Updates without a level are of no interest here.
    if (!level) return;
    _newLevel = clampTo<int>(*level);
    // The callback reads _newLevel when it runs, so a further level that arrives during the delay
    // counts.
    the<SchedulerCaller>().addCaller(LevelTimer, {this, [this] { showIcon(byLevel(_newLevel)); }}, 1, LevelDelay);
}

void HeraldModule::onGuideStep(const GuideStep& event) {
    // If no row belongs to the guide, byGuide gives null and the present icon stays.
    if (event.step == 0) showIcon(byGuide(event.id));
}

void HeraldModule::onFuncUpdate() {
    if (!_showing || !the<FuncManager>().getFuncState(_showing->funcId)) return;
    // Cleared together with the icon, as showing() would otherwise go on naming a function that
    // has opened.
    _showing = nullptr;
    if (_node) std::exchange(_node, nullptr)->remove();
}

// ---- the icon

void HeraldModule::showIcon(HeraldConfig* cfg) {
    // Null means nothing new to announce; what is on view stays.
    if (!cfg) return;
    _showing = cfg;
    if (_node) _node->remove();
    // Figures of the last icon are disposed apart from its node, since _players holds them too.
    for (auto& player : std::exchange(_players, {})) player->dispose();
    const auto& notice = cfg->sysNoticeData;
    bool isScreen = cfg->type == NewScreen;
    // The place is counted from the right edge: on a scene 1136 wide the icon stands at 986, and
    // the pin is to that side.
    _node = _root->add<Node>()->pos(the<Scene>().size().width + FromCorner.x, FromCorner.y)->pin(1, 0);
    auto* touch = _node->add<Button>("#common2plist/cm_null.png");
    touch->size(isScreen ? Size{180, 70} : Size{130, 120})->onTap({this, &HeraldModule::openNotice});
    touch->onPress({this, [this] { _node->scale(.9f); }});
    touch->onRelease({this, [this] { _node->run(scaleTo(.2f, 1)); }});
    if (isScreen) {
        _node->add<Sprite>("#main2plist/zhujiemian_kaiqibossdi.png");
        if (!notice.image.empty())
            _node->add<Sprite>(notice.image)
                ->pos(cfg->icon.x.value_or(30), cfg->icon.y.value_or(-25))
                ->scale(cfg->icon.scaleX, cfg->icon.scaleY);
        _node->add<RichText>(notice.sysName, 16.f)->wrap(180)->align(Align::Centre)->anchor(.5f, .5f);
        // This kind shows neither a level nor a picture from addPicture.
        return;
    }
    _node->add<Sprite9>("#main2plist/zhujiemian_kaiqidi.png", Size{130, 112});
    addPicture(_node.get(), *cfg);
    _node->add<Sprite9>("#main2plist/zhujiemian_renwukaiqi.png", Size{126, 24})->pos(0, 42);
    auto* level =
        _node->add<DigitText>(std::to_string(cfg->openLevel), NumCol::TASKOPENSYS, -5.f)->anchor(1, .5f)->pos(-12, 42);
    // Only ever shrinks the digits: a height of 40 gives a scale of .5, one of 16 stays at 1. The
    // inner max keeps a height of 0 from dividing.
    level->scale(std::min(1.f, 20 / std::max(1.f, level->height())));
    _node->add<Label>("级开启", 16.f, Palette::COLOR_8)->anchor(0, .5f)->pos(-8, 42);
    _node->add<Label>(notice.sysName, 18.f)->outline({30, 40, 50, 255})->anchor(.5f, .5f)->pos(0, -42);
}

// Tells about it among all functions to come, which stand in the order of the table.
void HeraldModule::openNotice() {
    // Pages count from 1, so the third row of the table opens "SystemNotice|3". Rows are compared
    // by address, which works because _showing points into the table itself.
    int page = 1;
    for (auto& [key, row] : require<HeraldConfig>()) {
        if (&row == _showing) break;
        ++page;
    }
    openFeature("SystemNotice|" + std::to_string(page));
}

void HeraldModule::addPicture(Node* icon, const HeraldConfig& cfg) {
    // The first that is given counts: image, then spine, then animation. The last two are kept in
    // _players to be disposed with the icon.
    const auto& look = cfg.icon;
    if (!look.image.empty())
        icon->add<Sprite>("#main2plist/" + look.image)
            ->pos(look.x.value_or(0), look.y.value_or(0))
            ->scale(look.scaleX, look.scaleY);
    else if (!look.spine.empty())
        _players.push_back(ZelkUtil::playSpine({.file = look.spine,
                                                .parent = icon,
                                                .x = look.x.value_or(0),
                                                .y = look.y.value_or(0),
                                                .scaleX = look.scaleX,
                                                .scaleY = look.scaleY}));
    else if (!look.animation.empty())
        _players.push_back(ZelkUtil::playMovie({.movieName = MovieName(look.animation),
                                                .parent = icon,
                                                .x = look.x.value_or(0),
                                                .y = look.y.value_or(0),
                                                .loopTime = -1,
                                                .scaleX = look.scaleX,
                                                .scaleY = look.scaleY}));
}

// ---- cards

void HeraldModule::closePanel() {
    // The member is emptied before the node is removed, so a second call finds nothing to do.
    if (_infoPanel) std::exchange(_infoPanel, nullptr)->remove();
}

void HeraldModule::showEffect1(const Forecast& card) {
    closePanel();
    _infoPanel =
        the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->add<Node>()->pos(the<Scene>().centre())->pin(.5f, .5f);
    _infoPanel->add<Sprite9>("#main2plist/xinshouyindao_di.png", Size{490, 105});
    _infoPanel->add<Sprite>("image/xinshouyindao_yugaodi.png");
    _infoPanel->add<Sprite>("#main2plist/" + std::string(card.icon))->pos(-190, 8);
    _infoPanel->add<Sprite>("#main2plist/" + std::string(card.name))->pos(-190, -32);
    _infoPanel->add<RichText>(card.desc, 20.f)->anchor(0, .5f)->pos(-135, 20);
    _infoPanel->add<RichText>(card.limit, 18.f, Palette::COLOR_8)->wrap(370)->anchor(0, .5f)->pos(-135, -20);
    the<UIManager>().addUIShowEffect(_infoPanel.get(), {this, &HeraldModule::closePanel});
}

void HeraldModule::showEffect2(const Gain& card) {
    closePanel();
    _infoPanel =
        the<LayerManager>().getLayer(LAYER::FRAME_LAYER)->add<Node>()->pos(the<Scene>().centre())->pin(.5f, .5f);
    Node* panel = _infoPanel.get();
    panel->add<Sprite>("image/xinshouyindao_faguangzhuanpan.png")->run(rotateBy(5, 360)->forever());
    panel->add<Sprite>("image/xinshouyindao_faguangdi.png");
    panel->add<Sprite>("image/xinshouyindao_dizuo.png")->pos(0, -190);

    // The words of the title stand side by side around the middle.
    std::vector<Node*> words;
    // A level puts its number and one more word before the title; with 0 both are left out.
    if (card.level) {
        words.push_back(panel->add<DigitText>(std::to_string(card.level), NumCol::XINSHOUYINDAO, -10.f));
        words.push_back(panel->add<Sprite>("word/xinshouyindao_zi_ji.png"));
    }
    words.push_back(panel->add<Sprite>(card.titletype));
    if (!card.title.empty()) words.push_back(panel->add<Sprite>(card.title));
    // Each word takes its width and a gap of 8. Widths of 40, 30 and 120 add up to 214, so the
    // words start at -107, -59 and -21. The gap after the last one counts too, which sets the row
    // 4 left of the middle.
    float width = 0;
    for (Node* word : words) width += word->width() + 8;
    float x = -width / 2;
    for (Node* word : words) {
        word->anchor(0, .5f)->pos(x, 230);
        x += word->width() + 8;
    }
    Point at{card.at.x, card.at.y - 180};
    // A name with a slash is a path and used as it is; one without gets the "#main2plist/" prefix.
    // The picture stands on its lower edge, so its height doesn't move its foot.
    if (!card.image.empty())
        panel->add<Sprite>(card.image.find('/') == std::string::npos ? "#main2plist/" + card.image : card.image)
            ->anchor(.5f, 0)
            ->pos(at)
            ->run(bobbing());
    else if (!card.spine.empty())
        ZelkUtil::playSpine(
            {.file = card.spine, .parent = panel, .x = at.x, .y = at.y, .scaleX = card.scale, .scaleY = card.scale});
    else if (card.animation.id())
        ZelkUtil::playMovie({.movieName = card.animation,
                             .parent = panel,
                             .x = at.x,
                             .y = at.y,
                             .loopTime = -1,
                             .scaleX = card.scale,
                             .scaleY = card.scale});
    if (!card.desc.empty()) {
        auto* speech = panel->add<Sprite>("image/xinshouyindao_wenzikuang.png")->pos(210, 60);
        speech->add<RichText>(card.desc, 18.f, Palette::COLOR_NEW_5)
            ->wrap(115)
            ->anchor(.5f, .5f)
            ->pos(speech->width() / 2, speech->height() / 2);
    }
    // Filtered in a copy before placing, so that the cells left over are centred among themselves:
    // two stand at -40 and 40, three at -80, 0 and 80.
    std::vector<Reward> items = card.itemList;
    std::erase_if(items, [](const Reward& item) { return !GameUtil::isMyCareerItem(item.itemId); });
    for (std::size_t i = 0; i < items.size(); ++i)
        panel->add<ItemCell>(items[i])->playMovie()->anchor(.5f, .5f)->pos(
            (float(i) - float(items.size() - 1) / 2) * CellGap, -262);
    // The hint moves down from -265 to -325 to make room for the row of items.
    panel->add<Label>(L(card.level ? "Herald_dianJiGuangBi" : "Herald_dianJiHuoDe"), 20.f)
        ->anchor(.5f, .5f)
        ->pos(0, items.empty() ? -265 : -325);
    the<UIManager>().addUIShowEffect(panel, {this, &HeraldModule::closePanel});
}

} // namespace zk
