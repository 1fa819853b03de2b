/*
 * Shows a card about the next title of the climb above a shield that closes it when tapped. load()
 * builds it all from the CopyClimbHelpData it is given. Closing takes the shield away at once,
 * shrinks the card towards a given point and only then calls closeFunc, with which the opener can
 * unload the page.
 */
#include "module/modules/CopyModule/page/CopyClimbHelpPage.h"

#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/manager/LinkManager.h"
#include "module/util/Palette.h"

#include <cstdlib>

namespace zk {
namespace {

constexpr Size Card{660, 360}, Desc{340, 200}, DescList{330, 190};
constexpr float CloseTime = .2f, TitleX = -180, DescX = 136;

} // namespace

class CopyClimbHelpPage : public BasePage {
public:
    explicit CopyClimbHelpPage(Node* container) : BasePage(container) {}

    void load(const Data& loadData = {}) override {
        if (isLoaded()) return;
        BasePage::load(loadData);
        // Kept as a member because closePos and closeFunc are needed when the card closes, after
        // load() has returned.
        _data = loadData.as<CopyClimbHelpData>();
        _root->removeChildren();
        _root->z(9);
        _shield = NodeUtil::newShield(_root.get(), {this, &CopyClimbHelpPage::onClose}, _data.opacity);
        _card = _root->add<Node>();
        // Lets the fade in onClose() reach everything on the card.
        _card->cascadeOpacity(true);
        // The empty handler takes taps on the card itself, which would otherwise reach the shield
        // and close it.
        _card->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Card)->touchable(true)->onTap({this, [](Node*) {}});
        _card->add<Button>("image/huanyingjiemia_guanbi.png")
            ->pos(Card.width / 2 - 14, Card.height / 2 - 14)
            ->onTap({this, [this](Button*) { onClose(); }});
        _card->add<Sprite>("word/fuben_xianxiandaozi.png")->pos(TitleX, 136);
        _card->add<Sprite>("word/fuben_zi_yuanfengjingchenghao.png")->pos(DescX, 136);
        addTitle();
        addDesc();
    }
    void unload() override {
        _shield = _card = nullptr;
        BasePage::unload();
    }

private:
    void addTitle() {
        // There may be no picture for a title; the card then goes without it. Otherwise it floats
        // up and down by 10.
        if (Node* title = GameUtil::getPlotBossTitleNode(_card.get(), _data.title))
            title->pos(TitleX, 20)->run(sequence({moveBy(.8f, {0, 10}), moveBy(.8f, {0, -10})})->forever());
        _card->add<Sprite9>("image/fuben_jiefengdi.png", Size{270, 36})->pos(TitleX, -76);
        _card->add<RichText>(_data.text, 20, Palette::COLOR_NEW_12)->pos(TitleX, -76);
    }
    void addDesc() {
        _card->add<Sprite9>("#common2plist/tongyong_tipsneikuang.png", Desc)->pos(DescX, -10);
        auto* list = _card->add<ListView>(DescList, 40)->anchor(.5f, .5f)->pos(DescX, -10);
        // The Ref holds the text until the list has taken it.
        Ref<RichText> text = new RichText(_data.desc, 20, Palette::COLOR_NEW_12);
        text->wrap(DescList.width - 10)->onLink({this, [](const LinkEvent& link) {
                                                     // Link targets are numbers in text; atoi makes 0 of
                                                     // one that isn't.
                                                     the<LinkManager>().gotoLink(std::atoi(link.target.c_str()));
                                                 }});
        list->append(text.get());
    }
    // A second tap finds the card on its way out already.
    void onClose() {
        // An empty _shield marks a card that is closing or unloaded, so the animation and
        // closeFunc can't be started twice.
        if (!_shield) return;
        std::exchange(_shield, nullptr)->remove();
        // closeFunc has to come last, since it may unload the page and with it the card that is
        // still moving.
        _card->run(sequence(
            {together({fadeTo(CloseTime, 50), scaleTo(CloseTime, .05f, .1f), moveTo(CloseTime, _data.closePos)}),
             call(_data.closeFunc)}));
    }

    CopyClimbHelpData _data;
    Ref<Node> _shield, _card;
};
ZK_PAGE(CopyClimbHelpPage)

} // namespace zk
