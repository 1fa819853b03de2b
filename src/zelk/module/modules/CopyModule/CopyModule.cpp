#include "module/modules/CopyModule/CopyModule.h"

#include "core/RedPointManager.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "events/Main.h"
#include "events/World.h"
#include "module/common/MoneyBar.h"
#include "module/common/NodeUtil.h"
#include "module/common/TabBar.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(CopyModule)

namespace {

// A copy with a page in the hall. Its row is what others ask for; they stand in the order of their buttons.
struct Row {
    int row, group, funcId, redId;
    const char* title;
    std::string_view page;
};
constexpr Row Rows[] = {
    {7, 1, 450, 124, "符石塔", "CopyRuneTowerPage"}, {10, 1, 76, 130, "守护灵宠", "CopyPetPage"},
    {11, 1, 77, 131, "龙皇宝殿", "CopyMoneyPage"},   {12, 2, 482, 132, "灵渺幻境", "CopyTeamExpPage"},
    {8, 2, 80, 133, "乾坤神殿", "CopyEquipPage"},
};
constexpr std::pair<int, int> GroupReds[] = {{1, 125}, {2, 126}};
constexpr ButtonImages TabImages{"#common2plist/cm_but_yeqianheng_normal.png",
                                 "#common2plist/cm_but_yeqianheng_pressed.png"};
constexpr Size ButtonSize{145, 51};
constexpr float ButtonStep = 155, ButtonX = -508, ButtonY = 230;

const Row* find(int row) {
    const Row* found = std::ranges::find(Rows, row, &Row::row);
    return found == std::end(Rows) ? nullptr : found;
}
// The player's level is enough, also before the server has told of it.
bool isOpen(const Row& row) {
    const FuncConfig* function = the<FuncManager>().getFuncCfg(row.funcId);
    return the<FuncManager>().getFuncState(row.funcId) ||
           (function && function->limit <= the<RoleManager>().getLevel());
}
// Of a group in which one is open; all of them are shown then.
const Row* firstOf(int group) {
    auto isIn = [group](const Row& row) { return row.group == group; };
    bool isAnyOpen = std::ranges::any_of(Rows, [&](const Row& row) { return isIn(row) && isOpen(row); });
    return isAnyOpen ? std::ranges::find_if(Rows, isIn) : nullptr;
}
const Row* firstOfAll() {
    for (auto [group, redId] : GroupReds)
        if (const Row* first = firstOf(group)) return first;
    return nullptr;
}
std::vector<int> redIds() {
    std::vector<int> ids;
    for (auto [group, redId] : GroupReds) ids.push_back(redId);
    for (const Row& row : Rows) ids.push_back(row.redId);
    return ids;
}

} // namespace

void CopyModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::COPY_MODULE_SELECT_PAGE, &CopyModule::onSelectPageEvent, isRegister);
    if (isRegister) the<RedPointManager>().addRedListTrigger(redIds(), this, {this, &CopyModule::onRed});
    else the<RedPointManager>().delRedListTrigger(redIds(), this);
}

void CopyModule::build() {
    NodeUtil::newBgLevel1(_root.get(),
                          {.title = "word/brenvikta_zi_fubendating.png", .closeFunc = {this, &CopyModule::closeSelf}});
    _root->add<Sprite>("image/qianghua_xian.png")->pos(-54, 200);
    _buttons = _root->add<Node>();
    _place = _root->add<Node>()->pos(-54, -56);
    _tabs = _root->add<TabBar>()->onSelect({this, &CopyModule::onSelectTab});
    std::vector<TabBar::Tab> tabs;
    for (auto [group, redId] : GroupReds) {
        std::string number = std::to_string(group), end = number + ".png";
        tabs.push_back({number,
                        {"image/zudui_icon_normal_" + end, "image/zudui_icon_pressed_" + end},
                        {"word/fubendating_zi_normal_" + end, "word/fubendating_zi_pressed_" + end}});
    }
    _tabs->loadTabs(std::move(tabs));
}

bool CopyModule::checkCanOpen(const Data& loadData) {
    int asked = loadData.as<CopyData>().openPage;
    if (asked && !find(asked)) return false;
    if (asked ? isOpen(*find(asked)) : firstOfAll() != nullptr) return true;
    the<TipsWordManager>().showWord("副本大厅尚未开启");
    return false;
}

void CopyModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _loadData = loadData.as<CopyData>();
    the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
    the<EventManager>().dispatchEvent(EventName::MAIN_ICON_SHOW_GUIDE, IconGuideEvent{});
    updateMoney(_root.get());
    select(_loadData.openPage ? _loadData.openPage : firstOfAll()->row);
    the<AudioManager>().playAudio(2001);
}

void CopyModule::reOpenUpdate(const Data& loadData) {
    const Row* row = find(loadData.as<CopyData>().openPage);
    if (row && isOpen(*row)) select(row->row);
}

void CopyModule::doUnLoad(const Data& loadData) {
    the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
    UIModule::doUnLoad(loadData);
    the<AudioManager>().playAudio(2002);
}

// ---- choosing

void CopyModule::select(int row) {
    const Row* chosen = find(row);
    if (!chosen) return;
    _row = row;
    if (std::string group = std::to_string(chosen->group); _tabs->getSelected() != group) _tabs->setSelected(group);
    updateTopBtnList();
    _pages.unload(); // each choice loads its page afresh
    _pages.show(chosen->page, _place.get(), _loadData);
}

bool CopyModule::onSelectTab(const std::string& name) {
    int group = std::stoi(name);
    const Row* first = firstOf(group);
    if (!first) the<TipsWordManager>().showWord("该副本未开启");
    else if (!find(_row) || find(_row)->group != group) select(first->row);
    return first != nullptr;
}

void CopyModule::onSelectPageEvent(const IndexEvent& event) { select(event.index); }

void CopyModule::updateTopBtnList() {
    _buttons->removeChildren();
    float x = ButtonX;
    for (const Row& row : Rows) {
        if (row.group != find(_row)->group) continue;
        bool isChosen = row.row == _row;
        auto* button = _buttons->add<Button>(TabImages, row.title, 22.f)->size(ButtonSize)->pos(x, ButtonY);
        button->tag(row.redId)->enabled(!isChosen)->labelOutline({}, 0);
        button->labelColor(isChosen ? Palette::COLOR_NEW_5 : Palette::COLOR_NEW_6);
        button->onTap({this, [this, &row] {
                           if (isOpen(row)) select(row.row);
                           else the<TipsWordManager>().showWord("该副本未开启");
                       }});
        UIUtil::updateObjRedWid(button, the<RedPointManager>().getRedState(row.redId), Point{67, 23});
        x += ButtonStep;
    }
}

void CopyModule::onRed(int redId, bool state) {
    for (auto [group, id] : GroupReds)
        if (id == redId) return _tabs->setRedPointFun(group, state);
    UIUtil::updateObjRedWid(_buttons->childByTag(redId), state, Point{67, 23});
}

} // namespace zk
