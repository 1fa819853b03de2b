#include "module/modules/ShopModule/CurrencyShop.h"

#include "core/Language.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/item/MoneyBar.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"

namespace zk {

using namespace Palette;

static constexpr float Gap = 3, BalanceHeight = 44, MoneyWidth = 440;

void CurrencyShop::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&CurrencyShop::onPlayerData, isRegister);
}

void CurrencyShop::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    int tab = tabOf(loadData);
    _look = lookOf(tab);
    bool isLarge = _look->window == WindowType::FirstLevel;
    Size size{_look->list.width + (isLarge ? 84 : 80), _look->list.height + BalanceHeight + (isLarge ? 128 : 108)};
    auto* window = _root->add<Window>(size, _look->title, _look->window)->onClose({this, &CurrencyShop::onClose});
    Rect area = window->area();
    float middle = area.x + area.width / 2;
    _list = window->add<ListView>(_look->list);
    _list->anchor(.5f, 1)->pos(middle, area.y + area.height - 4);
    _list->onScroll({this, [this, tab](const ScrollView::Event& event) {
                         if (event.kind == ScrollView::Event::ScrollEnd && _list->scroll().y >= _list->range().y - 1)
                             _goods->onScrollEnd(tab);
                     }});
    // The title of a smaller window leaves no room beside it.
    float low = area.y + BalanceHeight / 2 - 4;
    _balance = window->add<RichText>("", 20, COLOR_NEW_5);
    if (isLarge) _balance->anchor(.5f, .5f)->pos(middle, low);
    else _balance->anchor(0, .5f)->pos(area.x + 24, low);
    showBalance();
    updateMoney(_root.get(), isLarge ? Point{size.width / 2 - 475, size.height / 2 - 35}
                                     : Point{area.x + area.width - MoneyWidth, low});
    _goods = new ShopProcessor(*this, _look->maker);
    _goods->load();
    _goods->onTagChange(tab);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &CurrencyShop::onClose});
    the<ShopManager>().reqLimintBuyData();
}

void CurrencyShop::doUnLoad(const Data& loadData) {
    if (_goods) std::exchange(_goods, nullptr)->dispose();
    UIModule::doUnLoad(loadData);
}

void CurrencyShop::addSells(const std::vector<Ref<GoodsUnit>>& units, bool) {
    for (std::size_t first = 0; first < units.size(); first += std::size_t(_look->columns)) {
        Size unit = units[first]->size();
        float width = float(_look->columns) * (unit.width + Gap) - Gap;
        Ref<Node> row = new Node;
        row->size(_look->list.width, unit.height + Gap);
        float x = (_look->list.width - width) / 2;
        for (std::size_t i = first; i < std::min(units.size(), first + std::size_t(_look->columns)); ++i) {
            row->addChild(units[i].get());
            units[i]->pos(std::exchange(x, x + unit.width + Gap), 0);
        }
        _list->append(row.get(), row->size());
    }
}

void CurrencyShop::showBalance() {
    std::string held = std::to_string(the<RoleManager>().getProp(_look->currency));
    _balance->set(L(_look->balance, held));
}

void CurrencyShop::onPlayerData(const GCPlayerDataUpdata& update) {
    if (RoleManager::valueIn(update, _look->currency)) showBalance();
}

} // namespace zk
