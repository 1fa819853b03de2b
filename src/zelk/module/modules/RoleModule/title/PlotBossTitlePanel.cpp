/*
 * Shows plot boss titles in two parts: on top the sum of what they give and the skills they bring,
 * below a list beside the details of one title and its action button. The constructor builds the
 * lasting nodes, and onChosen fills them when the page is shown. The state the parts share is
 * _curPos: a tap or rollToTopTitle sets it through onSelectMemberClick, and the highlight in the
 * list, the details and the button follow it. Whether a title is won or worn isn't stored here but
 * asked of TitleManager and RoleManager when it is needed.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/UIManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/window/Window.h"
#include "module/manager/LinkManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Realm.h"
#include "state/growth/TitleManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"

#include <cmath>

namespace zk {

using namespace Palette;

// The titles that plot bosses award: what they give together, the skills that come with them, and each by itself.
class PlotBossTitlePanel : public BasePage {
public:
    explicit PlotBossTitlePanel(Node* container);
    void onChosen(const Data&) override;
    void hidePage() override;

protected:
    void registerAll(bool isRegister) override { registerCmd(&PlotBossTitlePanel::onGCAdornTitleRsp, isRegister); }

private:
    // The order counts: updateBunState uses the number of a state as the index of its picture in
    // Words.
    enum class State { Worn, Won, Missing };
    struct SkillNode {
        Node* root;
        Button* button;
        Sprite* icon;
        Label* name;
        int type = 0;
    };

    void addSum();
    void addTitles();
    SkillNode addSkill(Node* parent, float x, float y);
    void showSkill(SkillNode& node, int type, int level, bool isKnown);
    void fillTitle(ListRow& row);
    void updateAll();
    void updateOne();
    void updateBunState();
    void rollToTopTitle();
    void onSelectMemberClick(int row);
    void onAction();
    State stateOf(const TitleConfig& title) const;
    const TitleConfig* chosen() const;
    void showSkillUpTipsWindow(int type);
    void hideSkillUpTipsWindow();
    void onGCAdornTitleRsp(const GCAdornTitleRsp&) { updateBunState(); }

    // Fetched once, in the constructor. Row n of the list shows _titles[n - 1].
    std::vector<TitleConfig*> _titles;
    // Counts from 1 like the rows of the list. chosen() checks it against _titles before use.
    int _curPos = 1;
    ListView* _list;
    Node *_highest, *_sumPower, *_power, *_arrow, *_missing;
    Label *_sums[3], *_values[3];
    std::vector<SkillNode> _skills;
    // The skill of the chosen title, one level below and at the level that the title brings.
    // _before is hidden when there is no lower level.
    SkillNode _before, _now;
    Button* _action;
    // Null while no tip is open.
    Ref<Node> _tips;
};

ZK_PAGE(PlotBossTitlePanel)

namespace {

// List is 264 high, which is three rows of 88, and 8 wider than a row. That is why fillTitle
// shifts the middle by 4: 308 / 2 + 4 = 158, half of 316.
constexpr Size Sum{1060, 200}, Below{1060, 288}, Row{308, 88}, List{316, 264};
constexpr float SumY = 120, BelowY = -136;
constexpr int HowToWin = 21004;

// A key of 0 takes the same word as key 1.
std::string attrText(const ItemAttr& attr) {
    return L("propWord" + std::to_string(attr.key ? attr.key : 1)) + ": " + std::to_string(attr.value);
}
// Rounds up, so a power of 1200.1 is shown as 1201.
std::int64_t powerOf(const std::vector<ItemAttr>& attrs) {
    return std::int64_t(std::ceil(GameUtil::getPowerByAttr(attrs)));
}

// Returns the empty node for the digits, not the caption. The caller keeps it and hands it to
// numToPic whenever the power changes.
Node* addPower(Node* parent, float x, float y) {
    parent->add<Sprite>("word/chenhao_zhanli.png")->pos(x, y);
    return parent->add<Node>()->anchor(0, .5f)->pos(x + 36, y);
}

} // namespace

PlotBossTitlePanel::PlotBossTitlePanel(Node* container)
    : BasePage(container), _titles(the<TitleManager>().getTitleTypeMapData(TitleManager::PlotBoss)) {
    addSum();
    addTitles();
}

void PlotBossTitlePanel::addSum() {
    auto* box = _root->add<Node>()->pos(0, SumY);
    box->add<Sprite9>("image/duanzao_ditu.png", Sum);
    box->add<Sprite>("word/chenhao_shuxingjiacheng.png")->pos(-260, 80);
    box->add<Sprite9>("image/chenhao_tishidia.png", Size{100, 28})->pos(-474, 82);
    box->add<Label>(L("title_danQingGuangZhi"), 16, COLOR_NEW_12)->pos(-474, 82);
    _highest = box->add<Node>()->pos(-420, 10);
    _sumPower = addPower(box, -300, 44);
    float y = 10;
    // std::exchange hands out the old y and moves it on, so the lines stand at 10, -20 and -50.
    for (Label*& sum : _sums)
        sum = box->add<Label>(L("title_gongJI") + ": 0", 18, COLOR_NEW_12)
                  ->anchor(0, .5f)
                  ->pos(-318, std::exchange(y, y - 30));
    int count = int(the<SkillManager>().getTitleSkillCfgList().size());
    // The skills divide the room into equal gaps, with one gap before the first and one after the
    // last. Three skills give gaps of 150 and stand at 70, 220 and 370.
    constexpr float Left = -80, Room = 600;
    for (int i = 0; i < count; ++i) _skills.push_back(addSkill(box, Left + Room * float(i + 1) / float(count + 1), 10));
}

void PlotBossTitlePanel::addTitles() {
    auto* box = _root->add<Node>()->pos(0, BelowY);
    box->add<Sprite9>("#common2plist/tongyong_toudi1.png", Below);
    _list = box->add<ListView>(List, Row.height)->anchor(.5f, .5f)->pos(-362, 0);
    _list->rows({this, [this] { return int(_titles.size()); }}, {this, &PlotBossTitlePanel::fillTitle});
    _list->onRowTap({this, [this](ListRow& row, Point) { onSelectMemberClick(row.index()); }});
    box->add<Sprite9>("image/duanzao_ditu.png", Size{700, 272})->pos(170, 0);
    auto* in = box->add<Node>()->pos(170, 0);
    in->add<Sprite>("word/chenhao_zi_jingjiechenhao.png")->pos(0, 112);
    _power = addPower(in, -280, 70);
    float y = 26;
    for (Label*& value : _values)
        value = in->add<Label>("", 18, COLOR_NEW_12)->anchor(0, .5f)->pos(-304, std::exchange(y, y - 32));
    _missing = in->add<Sprite>("word/chenhao_weihuode.png")->pos(-250, -96);
    _before = addSkill(in, 40, 34);
    _now = addSkill(in, 220, 34);
    // showSkill changes the grey of the icon only, so these two plates stay grey whichever title
    // is chosen.
    _before.button->grey(true), _now.button->grey(true);
    _arrow = in->add<Sprite>("image/huangjinghuiyuan_jiantou.png")->pos(130, 34);
    _action = in->add<Button>(UIUtil::YELLOW_FLOWER)->size(170, 58)->pos(130, -96);
    _action->clickInterval(500)->onTap({this, [this](Button*) { onAction(); }});
}

// ---- skills

PlotBossTitlePanel::SkillNode PlotBossTitlePanel::addSkill(Node* parent, float x, float y) {
    SkillNode node{};
    node.root = parent->add<Node>()->pos(x, y);
    node.button = node.root->add<Button>("image/jineng_jinengdi.png");
    node.icon = node.root->add<Sprite>("image/jineng_jinengdi.png");
    node.name = node.root->add<Label>("", 18, COLOR_NEW_12)->pos(0, -56);
    return node;
}

// Can be called again and again on a node from addSkill. A type without a config hides the whole
// node and leaves the rest of it as it was. A skill at level 0 is named as level 1, because that
// is the first level there is to win.
void PlotBossTitlePanel::showSkill(SkillNode& node, int type, int level, bool isKnown) {
    const TitleSkillConfig* cfg = the<SkillManager>().getTitleSkillCfgByType(type);
    node.root->visible(cfg != nullptr);
    if (!cfg) return;
    node.icon->picture(cfg->icon.empty() ? "image/jineng_jinengdi.png" : SkillManager::skillIcon(cfg->icon));
    node.icon->grey(!isKnown);
    node.name->text(format(cfg->name, std::max(level, 1)))->color(isKnown ? COLOR_NEW_12 : COLOR_9);
    // Set anew on every fill, because _before and _now change their type with the chosen title and
    // the tip must match what is shown.
    node.button->onTap({this, [this, type](Button*) { showSkillUpTipsWindow(type); }});
}

void PlotBossTitlePanel::showSkillUpTipsWindow(int type) {
    const TitleSkillConfig* cfg = the<SkillManager>().getTitleSkillCfgByType(type);
    // An open tip goes first, so that there is never more than one and _tips doesn't lose hold of
    // a node that is still on the page.
    hideSkillUpTipsWindow();
    if (!cfg) return;
    auto& titles = the<TitleManager>();
    // At the top level next equals level, and the line about the next level is left out. With a
    // maximum of 3, level 0 gives next 1, while level 3 gives 3 and no line.
    int level = titles.getCurTitleSkillLevel(type), next = std::min(level + 1, titles.getTitleSkillMaxLevel(type));
    _tips = _root->add<Node>()->z(20);
    auto* tip = _tips->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Size{360, 250});
    UIUtil::addShowEffect(_tips.get(), {this, [this] { hideSkillUpTipsWindow(); }}, 0);
    tip->add<Sprite>(SkillManager::skillIcon(cfg->icon))->pos(56, 196);
    tip->add<Label>(format(cfg->name, std::max(level, 1)), 20, COLOR_Q_9)->anchor(0, .5f)->pos(104, 210);
    tip->add<Label>(level ? "已获得" : "未获得", 16, level ? COLOR_NEW_10 : COLOR_NEW_14)
        ->anchor(0, .5f)
        ->pos(104, 182);
    tip->add<Label>(cfg->describe, 18, COLOR_NEW_12)->wrap(312)->anchor(0, 1)->pos(24, 150);
    if (next > level)
        tip->add<Label>("下一级：" + titles.getTitleSkillSource(type, next), 16, COLOR_9)->anchor(0, .5f)->pos(24, 28);
}

void PlotBossTitlePanel::hideSkillUpTipsWindow() {
    // _tips is emptied before the node is removed, so a second call, even one made during the
    // removal, finds null and does nothing.
    if (Ref<Node> tips = std::exchange(_tips, nullptr)) tips->remove();
}

// ---- what they give

void PlotBossTitlePanel::onChosen(const Data&) {
    // The selection comes last: rollToTopTitle scrolls the list that reload has just set up, and
    // it fills the details and the button on the way.
    updateAll();
    _list->reload();
    rollToTopTitle();
}

void PlotBossTitlePanel::hidePage() {
    hideSkillUpTipsWindow();
    BasePage::hidePage();
}

void PlotBossTitlePanel::updateAll() {
    auto& titles = the<TitleManager>();
    int highest = titles.getMaxTitleId();
    // The picture is made anew each time, so the old one has to go or they would pile up.
    _highest->removeChildren();
    if (Node* picture = GameUtil::getPlotBossTitleNode(_highest, highest))
        picture->grey(!titles.isUnLockPlotBoss(highest));
    auto attrs = titles.getPlotBossAttrList();
    GameUtil::numToPic(_sumPower, powerOf(attrs), NumCol::ZHANLI_SHUXING);
    // There is room for three attributes only, while the power above counts the whole list. A
    // label without an attribute falls back to a zero.
    for (std::size_t i = 0; i < std::size(_sums); ++i)
        _sums[i]->text(i < attrs.size() ? attrText(attrs[i]) : L("title_gongJI") + ": 0");
    // Types are taken to run from 1 without gaps, so _skills[0] shows type 1.
    for (std::size_t i = 0; i < _skills.size(); ++i) {
        int level = titles.getCurTitleSkillLevel(int(i) + 1);
        showSkill(_skills[i], int(i) + 1, level, level > 0);
    }
}

void PlotBossTitlePanel::fillTitle(ListRow& row) {
    const TitleConfig& title = *_titles[std::size_t(row.index()) - 1];
    Point middle{Row.width / 2 + 4, Row.height / 2};
    // A row is filled again on each refresh, so what it held goes first. The order of adding
    // matters too: plate, then mark, then picture on top.
    row.removeChildren();
    row.add<Sprite9>("image/chenhao_chenghaodi.png", Size{Row.width, Row.height - 4})->pos(middle);
    if (row.index() == _curPos)
        row.add<Sprite9>("image/chenhao_xuanzhong.png", Size{Row.width, Row.height - 4})->pos(middle);
    if (Node* picture = GameUtil::getPlotBossTitleNode(&row, title.key))
        picture->grey(!the<TitleManager>().isUnLockPlotBoss(title.key))->pos(middle);
}

// The last one that is won before the first that isn't.
void PlotBossTitlePanel::rollToTopTitle() {
    // row counts the won titles at the head of the list. As rows count from 1, that is also the
    // row of the last of them: won, won, missing, won gives 2.
    int row = 0;
    while (row < int(_titles.size()) && the<TitleManager>().isUnLockPlotBoss(_titles[std::size_t(row)]->key)) ++row;
    // With nothing won yet, the first row is chosen.
    row = std::max(row, 1);
    onSelectMemberClick(row);
    _list->toRow(row);
}

void PlotBossTitlePanel::onSelectMemberClick(int row) {
    // Must be set before the calls below, which all read it, the refresh by way of fillTitle.
    _curPos = row;
    _list->refresh();
    updateOne();
    updateBunState();
}

const TitleConfig* PlotBossTitlePanel::chosen() const {
    return _curPos >= 1 && _curPos <= int(_titles.size()) ? _titles[std::size_t(_curPos) - 1] : nullptr;
}

void PlotBossTitlePanel::updateOne() {
    const TitleConfig* title = chosen();
    if (!title) return;
    GameUtil::numToPic(_power, powerOf(title->prop), NumCol::ZHANLI_SHUXING);
    // Labels beyond the title's attributes are emptied, or they would keep the text of the title
    // chosen before.
    for (std::size_t i = 0; i < std::size(_values); ++i)
        _values[i]->text(i < title->prop.size() ? attrText(title->prop[i]) : "");
    _missing->visible(stateOf(*title) == State::Missing);
    // A title that brings level 3 shows level 2, the arrow and level 3. One that brings level 1
    // shows its skill alone at 130, midway between the two usual places at 40 and 220.
    auto [type, level] = title->skillType;
    bool isFirst = level <= 1;
    showSkill(_now, type, level, true);
    // Comes after showSkill, which writes the name afresh and would wipe out the prefix.
    if (isFirst) _now.name->text("新获得 " + _now.name->text());
    if (isFirst) _before.root->visible(false);
    else showSkill(_before, type, level - 1, true);
    _now.root->x(isFirst ? 130 : 220);
    // showSkill hides _now when the skill has no config, and then the arrow goes as well, so this
    // has to follow it.
    _arrow->visible(!isFirst && _now.root->visible());
}

// ---- putting one on

PlotBossTitlePanel::State PlotBossTitlePanel::stateOf(const TitleConfig& title) const {
    // Worn is tested first, since a title that is worn and unlocked would otherwise come out as
    // Won.
    if (the<RoleManager>().getProp(RoleProp::curTitle) == title.key) return State::Worn;
    return the<TitleManager>().isUnLockPlotBoss(title.key) ? State::Won : State::Missing;
}

void PlotBossTitlePanel::updateBunState() {
    constexpr std::string_view Words[] = {"word/chenhao_zi_xiexiachenghao.png",
                                          "word/tongyongwenzi_zi_peidaichenhao.png",
                                          "word/chenhao_zi_huodejingjie.png"};
    const TitleConfig* title = chosen();
    _action->visible(title != nullptr);
    if (title) _action->face(Words[int(stateOf(*title))]);
}

// The state is worked out at the tap, not read off the button's picture. A request changes nothing
// on the page by itself: the picture follows when onGCAdornTitleRsp comes in. Taking off passes no
// key, as only the current title can be meant.
void PlotBossTitlePanel::onAction() {
    const TitleConfig* title = chosen();
    if (!title) return;
    switch (stateOf(*title)) {
    case State::Worn: return the<TitleManager>().requestOnorOff(false);
    case State::Won: return the<TitleManager>().requestOnorOff(true, title->key);
    case State::Missing: return the<LinkManager>().gotoLink(HowToWin);
    }
}

} // namespace zk
