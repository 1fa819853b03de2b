/*
 * Shows a small card at the position given in the load data, in one of two forms chosen by
 * funcName. One name selects a single wrapped text on a plate that grows with it; any other gives
 * a titled card of fixed size with a list of lines. Both get their close button from addClose.
 */
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr Size Card{330, 170}, Line{270, 30};
constexpr float TextWidth = 310, AroundText = 30;

} // namespace

// Rewards that the player cannot claim yet, on a small card.
class CopyTipsModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto data = loadData.as<CopyTipsData>();
        Node* card = _root->add<Node>()->pos(data.x, data.y);
        if (data.funcName == "showGangCityRewardTips") showGangCityRewardTips(card, data);
        else showExpRewardTips(card, data);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &CopyTipsModule::onClose});
    }

private:
    void showExpRewardTips(Node* card, const CopyTipsData& data) {
        card->add<Sprite9>("#common2plist/tongyong_teshudiban.png", Card)->touchable(true);
        card->add<Label>(data.title, 20, Palette::COLOR_NEW_6)->anchor(0, .5f)->pos(-Card.width / 2 + 20, 58);
        addClose(card, "#common2plist/cm_but_guanbi_normal.png", Card, .9f);
        auto* list = card->add<ListView>(Size{300, 100}, Line.height)->anchor(.5f, .5f)->pos(0, -18);
        for (const std::string& text : data.txtList) {
            Ref<Node> row = new Node;
            row->size(Line);
            row->add<RichText>(text, 18, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(30, Line.height / 2);
            list->append(row.get());
        }
    }
    void showGangCityRewardTips(Node* card, const CopyTipsData& data) {
        // The text comes first because its wrapped height decides the plate: a text 100 high gives
        // a plate of 330 by 130. The plate is added later but belongs behind, hence z 1 for the
        // text. A font size of 0 or less becomes 20.
        auto* text = card->add<RichText>(data.txt, float(data.fontsize > 0 ? data.fontsize : 20), Palette::COLOR_NEW_12)
                         ->wrap(TextWidth);
        text->z(1);
        Size size{Card.width, text->height() + AroundText};
        card->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", size);
        addClose(card, "#common2plist/cm_but_xiaoguanbi_normal.png", size, 1);
    }
    // The button sits 8 in from the top right corner of a plate centred on the card: 330 by 170
    // gives (157, 77).
    void addClose(Node* card, std::string_view picture, Size size, float scale) {
        auto* button = card->add<Button>(picture)->scale(scale)->pos(size.width / 2 - 8, size.height / 2 - 8);
        button->z(2);
        button->onTap({this, [this](Button*) { onClose(); }});
    }
};
ZK_MODULE(CopyTipsModule)

} // namespace zk
