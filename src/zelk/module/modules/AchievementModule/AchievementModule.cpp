/*
 * Shows the achievement window: a tree of categories and their groups on the left, the chosen page
 * on the right. The choice is the pair _showType and _subType, which show changes and from which
 * showPage rebuilds the page and the list. A tap on a group goes through an event to onGroup and
 * so to show, while an opening with an achievement's id goes through showGroupOf. States are read
 * from AchievementManager at the time of drawing, so the handlers of the server's answers need
 * only redraw. The tree must be built first, as showGroupOf looks in _top.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Achievement.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/common/tree/UITree.h"
#include "module/manager/LinkManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/AchievementManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size WindowSize{1144, 665}, Tree{256, 570}, Top{256, 74}, Entry{256, 62}, Page{800, 570}, Row{781, 111};
constexpr float TreeX = -418, PageX = 138, MiddleY = -20;
constexpr float TotalWidth = 465, BarWidth = 230, BarStep = 45, ColumnStep = 364, FirstBarY = 200;
constexpr float CellStep = 87, CellScale = .9f, StateX = 690;
constexpr Color Blue{78, 96, 112, 255}, Yellow{162, 95, 58, 255};

// In percent, held at 100: 3 of 4 gives 75, and 5 of 4 gives 100. Where nothing is needed the bar
// is full, which also keeps the division from a zero.
float percentOf(std::int64_t has, std::int64_t all) {
    return all > 0 ? std::min(100.f, 100 * float(has) / float(all)) : 100;
}

// The point is the middle of the bar's left end. The fill is 4 narrower than its ground and begins
// 2 further right, which leaves an even rim; the text tells the plain numbers, even where the fill
// is held at 100.
void addBar(Node* to, Point at, float width, int has, int all) {
    to->add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{width, 20})->anchor(0, .5f)->pos(at);
    to->add<ProgressBar>("#common2plist/tongyong_jindutiao.png", Size{width - 4, 16})
        ->percent(percentOf(has, all))
        ->anchor(0, .5f)
        ->pos(at.x + 2, at.y);
    to->add<Label>(std::to_string(has) + "/" + std::to_string(all), 16.f)
        ->outline({20, 30, 38, 255})
        ->pos(at.x + width / 2, at.y);
}

struct CategoryData {
    int showType = 0;
    ZK_FIELDS(showType)
};

} // namespace

// The overview, or a category that unfolds.
class AchievementTreeNode : public TreeNode {
public:
    AchievementTreeNode(std::string_view name, int showType)
        : TreeNode(Top,
                   ButtonImages{showType == AchievementManager::kMain ? "#common2plist/cm_but_yeqianda_pressed.png"
                                                                      : "#common2plist/cm_but_yeqianda_normal.png"},
                   name, Data(CategoryData{showType})) {
        bool isOverview = showType == AchievementManager::kMain;
        button()->labelSize(22)->labelColor(isOverview ? Yellow : Blue)->labelOutline({}, 0);
        // The overview has no arrow, so _arrow stays null for it and viewChildNodes has to ask
        // before it turns one.
        if (!isOverview) _arrow = add<Sprite>("#common2plist/chengjiu_xialabiaozhi.png")->z(2)->pos(228, 37);
    }
    int showType() const { return getTreeData<CategoryData>().showType; }
    void viewChildNodes(bool isView) override {
        TreeNode::viewChildNodes(isView);
        if (_arrow) _arrow->rotation(isView ? 0 : 180);
    }
    void updateRed() { UIUtil::updateObjRedWid(button(), the<AchievementManager>().isCanGetWithShowType(showType())); }

private:
    Sprite* _arrow = nullptr;
};

// A group of a category.
class AchievementTreeChildNode : public TreeNode {
public:
    explicit AchievementTreeChildNode(const AchievementGroup& group)
        : TreeNode(Entry,
                   ButtonImages{"#common2plist/cm_but_lan_normal.png", "#common2plist/cm_but_lan_pressed.png",
                                "#common2plist/cm_but_lan_pressed.png"},
                   format("%s(%d/%d)", group.name, group.curPro, group.totalPro), Data(group)) {
        button()->labelColor(Blue)->labelOutline({}, 0);
        // setSelected disables the button of the chosen group, so the look for Disabled is in
        // truth the look of the chosen entry.
        button()->stateLabel(Button::Disabled, button()->label()->text(), Yellow, {0, 0, 0, 0});
    }
    void setSelected(bool selected, bool opens) override { // the chosen one can't be chosen again
        TreeNode::setSelected(selected, opens);
        button()->enabled(!selected);
    }
    void updateRed() {
        const auto& group = getTreeData<AchievementGroup>();
        UIUtil::updateObjRedWid(button(), the<AchievementManager>().isCanGetWithSubType(group.showType, group.subType));
    }
};

// All achievements: how far he is with each, where it is earned, and its reward.
class AchievementModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&AchievementModule::onGCGetAchievementDataRsp, isRegister);
        registerCmd(&AchievementModule::onGCGetAchievementPrizeRsp, isRegister);
        registerCmd(&AchievementModule::onGCAchievementNotify, isRegister);
        addEvent(EventName::ACHIEVEMENT_MODULE_SELECT_CHILD_ITEM, &AchievementModule::onGroup, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window = NodeUtil::newBgLevel2(_root.get(), {.size = WindowSize,
                                                           .title = "word/chengjiu_zi_chengjiu.png",
                                                           .closeFunc = {this, &AchievementModule::closeSelf}});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{Tree.width + 12, Tree.height + 4})
            ->pos(TreeX, MiddleY);
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Page)->pos(PageX, MiddleY);
        _page = window->add<Node>()->pos(PageX, MiddleY);
        _list = window->add<ListView>(Size{}, Row.height + 5)->delayCreate();
        _list->anchor(.5f, 0)->pos(PageX, MiddleY + 4 - Page.height / 2);
        _list->rows({this, [this] { return int(_records.size()); }}, {this, &AchievementModule::fillRow});
        _tree = window->add<UITree>(Tree)->anchor(.5f, .5f)->pos(TreeX, MiddleY);
        // No page is chosen yet. Were a pair left here from an earlier load, show would take the
        // same group for already drawn and return, and the new page would stay empty.
        _showType = _subType = 0;
        buildTree();
        // Draws what is known already; the answer to the request below draws the page once more
        // with the server's data.
        showGroupOf(loadData.as<AchievementData>().achievementId);
        request(CGGetAchievementDataReq{});
    }
    void reOpenUpdate(const Data& loadData) override { // the banner of one that he has reached meanwhile
        // An id of 0 asks for no achievement in particular and leaves the page as it is.
        if (int asked = loadData.as<AchievementData>().achievementId) showGroupOf(asked);
    }
    void doUnLoad(const Data& loadData) override {
        // These are plain pointers to nodes of the tree, so they are let go before the base class
        // unloads the window.
        _top.clear();
        _list = nullptr;
        UIModule::doUnLoad(loadData);
    }

private:
    // ---- the tree

    void buildTree() {
        for (const auto& [showType, category] : the<AchievementManager>().getAchievementInfo()) {
            bool isOverview = showType == AchievementManager::kMain;
            auto* top = new AchievementTreeNode(isOverview ? L("achievement_zonglang") : category.name, showType);
            _tree->appendNode(top);
            top->setSelectedHandler({this, &AchievementModule::onTop});
            for (const AchievementGroup& group : category.subData) {
                auto* child = new AchievementTreeChildNode(group);
                top->appendNode(child);
                child->setSelectedHandler({this, &AchievementModule::onChild});
            }
            _top[showType] = top;
        }
        _tree->closeOtherNodes();
        _tree->layout();
        updateReds();
    }
    void updateReds() {
        for (const auto& [showType, top] : _top) {
            top->updateRed();
            // The cast holds because buildTree appends nothing but AchievementTreeChildNode below
            // a top node.
            for (const Ref<TreeNode>& child : top->getChildNodes())
                static_cast<AchievementTreeChildNode*>(child.get())->updateRed();
        }
    }
    void onTop(TreeNode* node) {
        auto* top = static_cast<AchievementTreeNode*>(node);
        bool isOverview = top->showType() == AchievementManager::kMain;
        // A tap on an open category folds it and leaves the page alone. The overview has nothing
        // to fold, so a tap on it goes on to show its page.
        if (node->isViewChildren() && !isOverview) {
            node->viewChildNodes(false);
            _tree->layout();
            _tree->toStart();
            return;
        }
        unfold(top);
        if (isOverview) show(AchievementManager::kMain, 1);
    }
    void unfold(AchievementTreeNode* top) { // and brings it to the top of the view
        top->viewChildNodes(true);
        _tree->closeOtherNodes(top);
        for (const Ref<TreeNode>& child : top->getChildNodes()) {
            const auto& group = child->getTreeData<AchievementGroup>();
            // The mark follows the page that is shown, not the last tap in this category: if the
            // page belongs to another category, no group here is marked.
            child->setSelected(group.showType == _showType && group.subType == _subType);
        }
        _tree->layout();
        // Works because the other categories are closed by now, so that only headings of 74 lie
        // above this one: category 3 scrolls by 148, past two of them. This counts on headings
        // that stand in the order of showType, from 1. Near the end of the tree clampScroll holds
        // it back.
        _tree->scroll({0, Top.height * float(top->showType() - 1)})->clampScroll();
    }
    void onChild(TreeNode* node) {
        // Frees the buttons of the whole group list first, since the one chosen before is disabled
        // and could not be tapped again.
        for (const Ref<TreeNode>& other : node->getParentNode()->getChildNodes()) other->setSelected(false);
        node->setSelected(true);
        // The page changes in onGroup, which listens to this event from registerAll on. What is
        // sent is a copy of the group, not a reference into the node.
        the<EventManager>().dispatchEvent(EventName::ACHIEVEMENT_MODULE_SELECT_CHILD_ITEM,
                                          AchievementGroup(node->getTreeData<AchievementGroup>()));
    }
    void onGroup(const AchievementGroup& group) { show(group.showType, group.subType); }
    void showGroupOf(int achievementId) { // or the overview
        const AchievementConfig* cfg = the<AchievementManager>().getAchievementCfg(achievementId);
        auto top = cfg ? _top.find(cfg->showType) : _top.end();
        // An unknown id, or a category that has no node, leads to the overview, so the tree needs
        // a node for kMain.
        if (top == _top.end()) top = _top.find(AchievementManager::kMain);
        bool isOverview = top->first == AchievementManager::kMain;
        // Without a cfg the node is the overview's, so cfg is read only where it was found. show
        // comes before unfold, because unfold marks the group by the pair that show has just set.
        show(top->first, isOverview ? 1 : cfg->sort_index);
        unfold(top->second);
    }

    // ---- the pages

    void show(int showType, int subType) {
        // A second choice of the same page is ignored, which spares the list a rebuild. Whoever
        // needs a redraw of the same page calls showPage instead.
        if (_showType == showType && _subType == subType) return;
        _showType = showType, _subType = subType;
        showPage();
    }
    void showPage() {
        bool isOverview = _showType == AchievementManager::kMain;
        _page->removeChildren();
        if (isOverview) addOverview();
        // The records are fetched before the list is shown, for its row count and fillRow both
        // read _records.
        _records = the<AchievementManager>().getAchievementList(_showType, _subType);
        // The overview leaves the list 258 of the height, as the bars take the upper part of the
        // page; a group has 552.
        _list->size(782, isOverview ? 258 : 552)->show(_showType, _subType);
    }
    void addOverview() {
        auto all = the<AchievementManager>().getAchievementInfo();
        const auto& points = all[AchievementManager::kMain];
        _page->add<Label>(L("achievement_zongchengjiudian"), 22.f, COLOR_NEW_6)->anchor(0, .5f)->pos(-350, 250);
        _page->add<Sprite>("word/chengjiu_cheng.png")->pos(-176, 250);
        addBar(_page, {-146, 250}, TotalWidth, points.curPro, points.totalPro);
        for (const auto& [showType, category] : all) {
            if (showType == AchievementManager::kMain) continue;
            // Two columns, odd categories on the left and even ones on the right: 2 stands at x 14
            // and 3 at x -350, both at y 200, then 4 and 5 one step lower at 155.
            Point at{showType % 2 ? -350 : -350 + ColumnStep, FirstBarY - BarStep * float((showType - 2) / 2)};
            _page->add<Label>(category.name, 18.f, COLOR_NEW_5)->anchor(0, .5f)->pos(at);
            addBar(_page, {at.x + 100, at.y}, BarWidth, category.curPro, category.totalPro);
        }
        _page->add<Sprite>("image/chengjiu_fengexian.png")->pos(0, -14);
    }

    void fillRow(ListRow& row) {
        int id = _records[std::size_t(row.index()) - 1].achievementId;
        // _records gives only the id and the order. The state is asked for anew, so that a refresh
        // after a claim shows the new state although _records is still the old list.
        AchievementRecord record = the<AchievementManager>().getAchievementData(id);
        const AchievementConfig* cfg = the<AchievementManager>().getAchievementCfg(id);
        // A row may be filled more than once, so what it held goes first; an id without a cfg then
        // leaves it empty.
        row.removeChildren();
        if (!cfg) return;
        bool isReached = record.state != AchievementState::kUnfinished;
        bool isOverview = cfg->showType == AchievementManager::kMain;
        row.add<Sprite9>(isReached ? "image/shangcheng_di.png" : "image/cm_but_di_normal.png", Row)->anchor(0, 0);
        row.add<Label>(cfg->title, 22.f, COLOR_NEW_6)->anchor(0, .5f)->pos(20, 80);
        // Progress is held at the goal: 12 of 10 is shown as 10/10. The overview's own
        // achievements have the numbers added behind the text, while for the others the goal is
        // put into the text.
        std::int64_t needs = cfg->finishCondition, has = std::min(record.curPro, needs);
        std::string number = "#0d773f" + GameUtil::getNumShow(double(needs)) + "#b35b2c";
        std::string text = isOverview ? cfg->describe + format("(%s/%s)", std::to_string(has), std::to_string(needs))
                                      : format(cfg->describe, number);
        row.add<RichText>("#b35b2c" + text, 18)->wrap(270)->anchor(0, .5f)->pos(20, 38);
        if (cfg->point > 0) {
            row.add<Sprite>("word/chengjiu_cheng.png")->pos(250, 80);
            row.add<Label>(std::to_string(cfg->point), 20.f, COLOR_NEW_6)->anchor(0, .5f)->pos(268, 80);
        }
        std::size_t count = std::min<std::size_t>(3, cfg->prize.size());
        // Keeps the cells centred on the place of the middle one: three begin at 326, two at 369.5
        // and one at 413. More than three prizes are not shown.
        float x = 326 + CellStep / 2 * float(3 - count);
        for (std::size_t i = 0; i < count; ++i)
            row.add<ItemCell>(cfg->prize[i])->scale(CellScale)->pos(std::exchange(x, x + CellStep), 21);
        addState(row, *cfg, record, GameUtil::getNumShow(double(has)), GameUtil::getNumShow(double(needs)));
    }
    void addState(ListRow& row, const AchievementConfig& cfg, const AchievementRecord& record, const std::string& has,
                  const std::string& needs) {
        // A claimed achievement gets a picture, and so does an unfinished one of the overview. The
        // rest have their progress and a button, which claims the prize if finished and else
        // follows the link.
        bool isOverview = cfg.showType == AchievementManager::kMain;
        if (record.state == AchievementState::kReceive)
            return void(row.add<Sprite>("word/chengjiu_yilingqu.png")->pos(StateX, Row.height / 2));
        bool isFinished = record.state == AchievementState::kFinished;
        if (isOverview && !isFinished)
            return void(row.add<Sprite>("word/chengjiu_weidacheng.png")->pos(StateX, Row.height / 2));
        row.add<RichText>((isFinished ? "#0d773f" : "#dd1c1c") + has + "#0d773f/" + needs, 18)
            ->anchor(.5f, .5f)
            ->pos(StateX, 86);
        auto* button = row.add<Button>(isFinished ? UIUtil::GREEN : UIUtil::BLUE,
                                       L(isFinished ? "achievement_lingqu" : "achievement_qianwang"));
        button->size(130, 50)->pos(StateX, 44);
        UIUtil::updateObjRedWid(button, isFinished);
        if (isFinished)
            button->onTap({this, [this, id = record.achievementId] { request(CGGetAchievementPrizeReq{id}); }});
        else
            button->onTap({this, [this, link = cfg.link] {
                               Ref<Object> self = this; // the link may close it
                               the<LinkManager>().gotoLink(link);
                               closeSelf();
                           }});
    }

    // ---- what has changed

    void onGCGetAchievementDataRsp(const GCGetAchievementDataRsp&) {
        // New data may change which records belong to the page, so it is rebuilt in full. show
        // would not do, as the pair is still the same.
        updateReds();
        showPage();
    }
    void onGCGetAchievementPrizeRsp(const GCGetAchievementPrizeRsp&) {
        updateReds();
        // The list keeps its records and their order; fillRow asks for each state again, so the
        // claimed row changes where it stands.
        _list->refresh();
    }
    void onGCAchievementNotify(const GCAchievementNotify&) {
        updateReds();
        _list->refresh();
    }

    UITree* _tree = nullptr;
    std::map<int, AchievementTreeNode*> _top; // by category
    Node* _page = nullptr;
    ListView* _list = nullptr;
    std::vector<AchievementRecord> _records; // in the order of the list
    // The page that is shown; both are 0 until the first one is chosen.
    int _showType = 0, _subType = 0;
};
ZK_MODULE(AchievementModule)

} // namespace zk
