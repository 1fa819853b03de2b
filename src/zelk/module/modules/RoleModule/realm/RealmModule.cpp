/*
 * Hosts a RealmNode in a window of its own. getInfo turns the player's realm and the realm table
 * into a RealmInfo, which the view draws on loading and after changes to items, realm or power. A
 * tap on the view's button comes back through the handler "UpgradeClick" and goes to
 * RealmNode::rise; success shows later, when the server's player data carries a realm.
 */
#include "core/Language.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Growth.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/ZelkUtil.h"
#include "module/common/window/Window.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/RoleModule/realm/RealmNode.h"
#include "protocol/Player.h"
#include "protocol/Realm.h"
#include "state/player/RoleManager.h"

namespace zk {

// The window in which the player rises from realm to realm.
class RealmModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    RealmInfo getInfo() const;
    void onUpgradeClick();
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes);
    void onGCItemChangeNotify(const GCItemChangeNotify&) { _view->updateInfoPanel(getInfo()); }

    // Set in build; loading and the message handlers rely on it.
    RealmNode* _view;
};

ZK_MODULE(RealmModule)
ZK_SPENDS(CGRealmUpgradeReq, GCPlayerDataUpdata)

namespace {

constexpr Size WindowSize{570, 550};
constexpr std::uint32_t Risen = 0x94400004;

} // namespace

void RealmModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&RealmModule::onGCPlayerDataUpdata, isRegister);
    registerCmd(&RealmModule::onGCItemChangeNotify, isRegister);
    // The guide's event takes the same way as a tap, so the same conditions are checked.
    addEvent(EventName::GUIDE_REALM_UPGRADE_EVENT, &RealmModule::onUpgradeClick, isRegister);
}

void RealmModule::build() {
    auto* window = _root->add<Window>(WindowSize, "realm_jingjietisheng", WindowType::SecondLevel);
    window->onClose({this, &RealmModule::onClose});
    _view = window->add<RealmNode>()->createInfoPanel();
    _view->setHd("UpgradeClick", {this, [this](const Data&) { onUpgradeClick(); }});
}

void RealmModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<UIManager>().addUIShowEffect(_root.get(), {this, [this](const TouchEvent&) { onClose(); }});
    _view->updateInfoPanel(getInfo());
}

RealmInfo RealmModule::getInfo() const {
    using Values = RealmNode::Values;
    int realm = RealmNode::current();
    const RealmConfig& current = rowOrNone<RealmConfig>(realm);
    const RealmConfig* next = require<RealmConfig>().find(realm + 1);
    RealmInfo info{.curNameImg = current.nameImg, .curPropTxts = RealmNode::propTexts(current, Values::Signed)};
    // At the highest realm there is no row for realm + 1. The next card then takes the picture of
    // realm 1, which the view dims under a word, and the current attributes with "realm_wu" in
    // place of each value. The conditions stay unset, as btnHide hides them.
    if (!next) {
        info.nextNameImg = rowOrNone<RealmConfig>(1).nameImg;
        info.nextPropTxts = RealmNode::propTexts(current, Values::None);
        info.btnHide = true;
        return info;
    }
    info.nextNameImg = next->nameImg;
    info.nextPropTxts = RealmNode::propTexts(*next, Values::Signed);
    RealmNode::tellConditions(info, *next);
    return info;
}

void RealmModule::onUpgradeClick() { RealmNode::rise(RealmNode::current()); }

void RealmModule::onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
    if (RealmNode::concerns(changes)) _view->updateInfoPanel(getInfo());
    // A change of power alone ends here, with the view redrawn; the message and the movie are for
    // data that carries a realm.
    if (!RoleManager::valueIn(changes, RoleProp::realm)) return;
    the<TipsWordManager>().showKey("realm_tishengchenggong");
    ZelkUtil::playMovie({.movieName = Risen, .parent = _root.get(), .playEndRemove = true, .zorder = 999});
}

} // namespace zk
