/*
 * Shows the same RealmNode as the realm window, but as a page. It redraws on loading, after item
 * changes and when realm or power change, each time from a fresh getInfo. Its taps go through
 * RealmNode::rise too, so the conditions for rising are the same in both places.
 */
#include "core/Tables.h"
#include "module/BasePage.h"
#include "module/modules/RoleModule/realm/RealmNode.h"
#include "protocol/Player.h"
#include "state/player/RoleManager.h"

namespace zk {

// The realms as a page beside the player's figure, plainer than their window.
class RealmPanel : public BasePage {
public:
    explicit RealmPanel(Node* container);

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data&) override { update(); }

private:
    RealmInfo getInfo() const;
    void onUpgradeClick();
    void update() { _view->updateInfoPanel(getInfo()); }
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes);
    void onGCItemChangeNotify(const GCItemChangeNotify&) { update(); }

    RealmNode* _view;
};

ZK_PAGE(RealmPanel)

namespace {

constexpr float RightOfMiddle = 255;

} // namespace

RealmPanel::RealmPanel(Node* container) : BasePage(container) {
    _view = _root->add<RealmNode>()->createInfoPanel();
    _view->x(RightOfMiddle);
    _view->setHd("UpgradeClick", {this, [this](const Data&) { onUpgradeClick(); }});
}

void RealmPanel::registerAll(bool isRegister) {
    registerCmd(&RealmPanel::onGCPlayerDataUpdata, isRegister);
    registerCmd(&RealmPanel::onGCItemChangeNotify, isRegister);
}

RealmInfo RealmPanel::getInfo() const {
    int realm = RealmNode::current();
    const RealmConfig& current = rowOrNone<RealmConfig>(realm);
    // Plain values carry no plus sign, and a zero stays "0".
    RealmInfo info{.curNameImg = current.nameImg,
                   .curPropTxts = RealmNode::propTexts(current, RealmNode::Values::Plain)};
    const RealmConfig* next = require<RealmConfig>().find(realm + 1);
    info.btnHide = !next;
    // At the highest realm the next picture and texts stay unset, so the view leaves those parts
    // as they are; btnHide is enough to hide the conditions and show the closing words.
    if (!next) return info;
    info.nextNameImg = next->nameImg;
    info.nextPropTxts = RealmNode::propTexts(*next, RealmNode::Values::Plain);
    RealmNode::tellConditions(info, *next);
    return info;
}

void RealmPanel::onUpgradeClick() { RealmNode::rise(RealmNode::current()); }

void RealmPanel::onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
    // Other player values don't appear in this view, so messages without realm or power cause no
    // redraw.
    if (RealmNode::concerns(changes)) update();
}

} // namespace zk
