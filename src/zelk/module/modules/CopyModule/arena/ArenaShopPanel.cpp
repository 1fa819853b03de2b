/*
 * Lays out the goods of the honour shop in two scrolling columns, under a line with the player's
 * arena money. The units are built once in the constructor and kept by column, so that each
 * showing of the page can scroll back to the start and play their entry again. The amount is read
 * anew on load and on each player data message, and a tap on a unit opens the purchase popup.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/UIManager.h"
#include "module/common/shop/ShopSellUnit.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/RoleProp.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"

namespace zk {

static constexpr Size View{800, 470};

// What the arena's own currency buys.
class ArenaShopPanel : public BasePage {
public:
    explicit ArenaShopPanel(Node* container) : BasePage(container) {
        _root->add<Label>(L("arenashop_wodejifen"), 20, Palette::COLOR_Q_9)->anchor(1, .5f)->pos(-280, 262);
        _root->add<Sprite>(GameUtil::getPropIcon(RoleProp::arenaMoney))->size(28, 28)->pos(-260, 262);
        // The text is only a placeholder until doLoad writes the amount.
        _amount = _root->add<Label>("arenaMoney", 20, Palette::COLOR_NEW_12);
        _amount->anchor(0, .5f)->pos(-238, 262);
        _view = _root->add<ScrollView>(View);
        _view->anchor(.5f, .5f)->pos(0, -10);
        addGoods();
    }

    void showPage() override {
        BasePage::showPage();
        _view->toStart();
        // Each column is handed over as a list of its own, so that its units follow their own
        // order and not the zigzag in which they were made.
        for (const auto& column : _columns)
            the<UIManager>().showObjListAction(column, {.delayTime = .15f,
                                                        .runTime = .3f,
                                                        .vdirection = ObjListAction::Up,
                                                        .moveValue = 30,
                                                        .visible = true,
                                                        .fadein = true,
                                                        .opacityTime = .1f});
    }

protected:
    void registerAll(bool isRegister) override { registerCmd(&ArenaShopPanel::onPlayerData, isRegister); }
    void doLoad(const Data&) override { showAmount(); }

private:
    void addGoods() {
        std::size_t index = 0;
        for (ShopConfig* goods : the<ShopManager>().getGoodsByType(ShopManager::HONOUR_SHOP)) {
            auto* unit = _view->content()->add<ShopSellUnit>(*goods);
            Size size = unit->size();
            // The two columns lie evenly about the middle of the view with a gap of 8. For units
            // 300 wide, left is 400 - 300 - 4 = 96, that column ends at 396, and the other starts
            // at 404.
            float left = View.width / 2 - size.width - 4;
            // Even indexes go left and odd ones right, and every two units start a new row. Index
            // 2 is on the left in the second row, at -2 * (height + 8).
            unit->pos(left + float(index % 2) * (size.width + 8), -float(index / 2 + 1) * (size.height + 8));
            // The callback keeps the plain pointer to the goods, so the shop manager's entry has
            // to live as long as the unit.
            unit->setClickFunc({this, [unit, goods](int) {
                                    unit->showSelect(false); // and can be tapped again
                                    the<ShopManager>().openShopBuyPop(goods->itemId, ShopManager::HONOUR_SHOP);
                                }});
            // The index is raised here, after its last use for the position.
            _columns[index++ % 2].push_back(unit);
        }
    }
    void onPlayerData(const GCPlayerDataUpdata&) { showAmount(); }
    void showAmount() { _amount->text(std::to_string(the<RoleManager>().getProp(RoleProp::arenaMoney))); }

    Ref<Label> _amount;
    Ref<ScrollView> _view;
    std::vector<Node*> _columns[2];
};
ZK_PAGE(ArenaShopPanel)

} // namespace zk
