/*
 * Shows items to get as a tree whose upper rows unfold into their sources. A tap on a row ends in
 * onButton: without sources the row is followed at once, otherwise it opens or closes. Source rows
 * are made at the first tap and kept from then on. Each change of what is visible is followed by a
 * new layout.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/common/tree/UITree.h"
#include "module/modules/PromoteModule/page/PromoteRow.h"
#include "module/util/UIUtil.h"

#include <algorithm>

namespace zk {
namespace {

constexpr Size Panel{852, 512}, View{846, 506}, Top{846, 80}, Source{732, 77};
constexpr float Indent = 55;

} // namespace

// Something to get. Its sources unfold below it.
class ToGetItemTreeNode : public TreeNode {
public:
    // The parameter hides the member of the same name and is empty after the move, so the body
    // must read this->record.
    ToGetItemTreeNode(PromoteRecord record, int index) : TreeNode(Top), record(std::move(record)), index(index) {
        // All configured stars are shown here, without the one that ToGetExpPage takes off.
        _go = fillPromoteRow(this, this->record, {.stars = this->record.cfg.star});
        if (_go) _go->countsOnce()->onTap({this, &ToGetItemTreeNode::onButtonClickHandler});
        showWord();
    }

    void viewChildNodes(bool isView) override {
        // The base goes first, because showWord asks isViewChildren for the state just set.
        TreeNode::viewChildNodes(isView);
        showWord();
    }

    const PromoteRecord record;
    const int index;      // its place, from 1
    bool isBuilt = false; // its sources have rows

private:
    void showWord() {
        // A row without sources keeps the usual word, since its button leads away and doesn't
        // unfold anything.
        if (_go && !record.subDataList.empty())
            _go->face(isViewChildren() ? "word/woyaobianqiang_zi_shouhui.png"
                                       : "word/woyaobianqiang_zi_huoqutujing.png");
    }

    Button* _go;
};

// A source of it.
class ToGetItemTreeChildNode : public TreeNode {
public:
    explicit ToGetItemTreeChildNode(const PromoteRecord& record) : TreeNode(Source, Indent) {
        auto* go = fillPromoteRow(this, record,
                                  {.size = Source,
                                   .ground = "image/woyaobianqiang_dib.png",
                                   .stars = record.cfg.star,
                                   .go = UIUtil::YELLOW,
                                   .goSize = {90, 40},
                                   .goWord = L("needday_qianwang")});
        // The config is copied into the handler, so the tap doesn't need the record any more.
        if (go) go->onTap({this, [way = record.cfg] { followPromoteWay(way); }});
    }
};

// Ways to get items, as a tree of two levels.
class ToGetItemPage : public BasePage {
public:
    explicit ToGetItemPage(Node* container) : BasePage(container) {
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Panel);
        _tree = _root->add<UITree>(View);
        int index = 0;
        for (const PromoteRecord& record : the<PromoteManager>().getDataListByType(PromoteType::kToGetItem)) {
            auto* row = _tree->appendNode(new ToGetItemTreeNode(record, ++index));
            row->setSelectedHandler({this, &ToGetItemPage::onButton});
            // Starts folded, which also puts the right word on the button.
            row->viewChildNodes(false);
        }
        _tree->layout();
    }

private:
    void onButton(TreeNode* tapped) {
        auto* row = static_cast<ToGetItemTreeNode*>(tapped);
        // Nothing can unfold here, so the row itself is the way, and following it closes the
        // screen.
        if (row->record.subDataList.empty()) return followPromoteWay(row->record.cfg);
        _tree->toSelectedNode(row);
        // exchange returns the old value and sets the mark in one go, so the sources are added at
        // the first tap only; later taps would otherwise double them.
        if (!std::exchange(row->isBuilt, true))
            for (const PromoteRecord& source : row->record.subDataList)
                row->appendNode(new ToGetItemTreeChildNode(source));
        // Taken before the switch, because the steps after it need to know which way it went.
        bool opens = !row->isViewChildren();
        row->viewChildNodes(opens);
        if (opens) _tree->closeOtherNodes(row);
        _tree->layout();
        // With the other rows closed, only upper rows of 80 lie above this one: the third scrolls
        // to 160. The clamp comes after, as rows near the end can't reach the top.
        if (opens) _tree->scroll({0, Top.height * float(row->index - 1)})->clampScroll();
    }

    UITree* _tree;
};
ZK_PAGE(ToGetItemPage)

} // namespace zk
