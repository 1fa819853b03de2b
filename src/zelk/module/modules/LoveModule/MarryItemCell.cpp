/*
 * Lays out and refreshes the card for one wedding package. The constructor builds the fixed nodes
 * from the type alone; updateCell then fills in the price, prizes, title and names from the
 * package's config and the couple data passed in. The cost stored there is what getCoinValue hands
 * out, so updateCell must have run before a caller compares it with the player's money. showTitle
 * remembers the title on show, which spares needless rebuilding and tells the tap handler what to
 * open.
 */
#include "module/modules/LoveModule/MarryItemCell.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/Bag.h"
#include "module/ModuleManager.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/ZelkUtil.h"
#include "module/modules/LoveModule/LoveLook.h"
#include "module/util/GameUtil.h"
#include "protocol/GameDef.h"
#include "protocol/RoleProp.h"
#include "state/growth/PartnerManager.h"
#include "state/people/LoveManager.h"

#include <utility>

namespace zk {
namespace {

using namespace Palette;

struct Style {
    Color ground;
    std::string_view lasts; // the clothes among the prizes
};
// In the order of the types, which start at 1: type 3 reads Styles[2].
constexpr Style Styles[] = {
    {{206, 228, 250, 255}, "限时1天"}, {{255, 214, 214, 255}, "限时14天"}, {{255, 234, 178, 255}, "永久获得"}};
// With a card 242 wide, Middle is 121.
constexpr float Left = 14, Middle = MarryItemCell::Card.width / 2;
constexpr float NameY = 364, PriceY = 330, PrizesY = 298, CellsY = 226, TitleY = 196, BadgeY = 158, NamesY = 114;

} // namespace

// Everything on it is placed from its lower left corner.
MarryItemCell::MarryItemCell(int type) : _type(type), _root(new Node) {
    auto& love = the<LoveManager>();
    // The type has to lie between 1 and 3, as it indexes the table with no further check.
    const Style& style = Styles[type - 1];
    _root->size(Card)->anchor(.5f, .5f);
    _ground = _root->add<Sprite9>(love::Paper, Card)->anchor(0, 0);
    _ground->color(style.ground);
    auto label = [this](std::string_view text, float x, float y, float size, Color color) {
        return _root->add<Label>(text, size, color)->pos(x, y);
    };
    label(love.getProsNameByType(type), Middle, NameY, 22, COLOR_NEW_6);
    _coin = _root->add<Sprite>(GameUtil::getPropIcon(RoleProp::gold))->size(28, 28)->pos(Middle - 36, PriceY);
    _price = label("", Middle - 16, PriceY, 20, COLOR_NEW_5)->anchor(0, .5f);
    label("婚礼奖品:", Left, PrizesY, 18, COLOR_NEW_6)->anchor(0, .5f);
    label(style.lasts, Card.width - Left, PrizesY, 16, COLOR_Q_3)->anchor(1, .5f);
    _prizes = _root->add<ListView>(Size{Card.width - 2 * Left, 56}, 64, ListView::Horizontal)->anchor(0, 0);
    _prizes->pos(Left, CellsY);
    label("专属称号:", Left, TitleY, 18, COLOR_NEW_6)->anchor(0, .5f);
    _title = _root->add<Node>()->size(Card.width - 2 * Left, 40)->anchor(.5f, .5f)->pos(Middle, BadgeY);
    // The handler reads _titleId when the tap comes, so it follows whatever title showTitle has
    // put there since.
    _title->onTap({_root.get(), [this] {
                       ItemRecord title{.itemId = _titleId, .count = 1};
                       the<ModuleManager>().open(PropTipsData{.itemData = new ItemData(title)});
                   }});
    label("婚礼昵称:", Left, NamesY, 18, COLOR_NEW_6)->anchor(0, .5f);
    std::string heart = love.getTitleImgByType(type);
    for (int i = 0; i < 2; ++i) {
        // The two strips lie 34 apart: 114 - 36 gives 78 for the upper, 44 for the lower.
        float y = NamesY - 36 - 34 * float(i);
        _root->add<Sprite9>(love::Strip, Size{Card.width - 2 * Left, 30})->pos(Middle, y);
        if (!heart.empty()) _root->add<Sprite>(heart)->size(24, 22)->pos(Left + 18, y);
        _names[i] = label("", Middle + 14, y, 16, COLOR_NEW_5);
    }
    _tick = _root->add<Sprite>("#common2plist/tongyong_gou.png")->size(40, 36)->pos(Card.width - 24, NameY);
    _tick->visible(false);
}

void MarryItemCell::dispose() {
    // The member is emptied before the movie is disposed, so a second call finds nothing left to
    // dispose.
    if (Ref<MoviePlayer> movie = std::exchange(_movie, {})) movie->dispose();
    _root->remove();
    Disposable::dispose();
}

void MarryItemCell::addClickedEvent(Callback<void()> handler) {
    // Reacts as the touch begins, not when a tap is completed; later phases don't call the
    // handler.
    _ground->onTouch({_root.get(), [handler](const TouchEvent& event) {
                          if (event.phase == TouchEvent::Began) handler();
                          return Claim(true);
                      }});
}

void MarryItemCell::setSelectState(bool to) { _tick->visible(to); }

void MarryItemCell::updateCell(const MarryScreenData& data) {
    const MarryTypeConfig* package = the<LoveManager>().getProsCfgByType(_type);
    // Without a config the card keeps its former cost, prizes and names.
    if (!package) return;
    _cost = package->costMoney;
    _coin->picture(GameUtil::getPropIcon(_cost.currency))->size(28, 28);
    _price->text(std::to_string(_cost.amount));
    // This runs on each redraw of the window, so the old rows go before the prizes are added
    // again.
    _prizes->removeAllRows();
    UIUtil::addItemOnList(_prizes, package->fashionRewardList, 10, .7f);
    _prizes->show();
    // Just the first title reward is shown; 0 stands for a package without one.
    showTitle(package->titleRewardList.empty() ? 0 : package->titleRewardList.front().itemId);
    // Without a partner both lines fall back to general wording, the player's own name included.
    if (data.youName.empty()) {
        _names[0]->text(L("marry_title_by_man_unknow"));
        _names[1]->text(L("marry_title_by_woman_unknow"));
        return;
    }
    // For the career FA_SHI the player's own name goes into the first line and the partner's into
    // the second; for other careers they change places.
    bool isBride = data.career == GameDef::FA_SHI;
    _names[0]->text(L("marry_title_by_man", isBride ? data.ownName : data.youName));
    _names[1]->text(L("marry_title_by_woman", isBride ? data.youName : data.ownName));
}

// A picture, or a movie in its place.
void MarryItemCell::showTitle(ItemId itemId) {
    // Redraws with the same title stop here, so a running movie isn't started anew.
    if (_titleId == itemId) return;
    _titleId = itemId;
    if (Ref<MoviePlayer> movie = std::exchange(_movie, {})) movie->dispose();
    _title->removeChildren();
    std::string shown = the<PartnerManager>().getItemShow(itemId);
    Point middle{_title->width() / 2, _title->height() / 2};
    // A dot tells a picture file from a movie: "a.png" becomes a sprite, "a" is played. An empty
    // name leaves the place bare.
    if (shown.find('.') != std::string::npos) _title->add<Sprite>(shown)->scale(.6f)->pos(middle);
    else if (!shown.empty())
        _movie = ZelkUtil::playMovie({.movieName = shown,
                                      .parent = _title,
                                      .x = middle.x,
                                      .y = middle.y,
                                      .loopTime = -1,
                                      .scaleX = .5f,
                                      .scaleY = .5f});
}

} // namespace zk
