/*
 * Shows one item, or an empty, locked or addable place, as a stack of parts inside the inner node
 * _in. setItemData() takes an existing item and initForIcon() builds one from an id; both call
 * letGo() first, then either hideAll() or showItem(), which runs the single setters in a fixed
 * order. Parts are made on first use and kept in _parts, to be hidden and reused or dropped.
 * Cooldown, expiry and movies need ending as well as starting: endCooldown(), needsUpdate() and
 * stopMovie() do that. touch() picks the handler by what the cell holds.
 */
#include "module/common/item/ItemCell.h"

#include "base/Log.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "module/common/ZelkUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/ObjType.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"
#include "tables/Love.h"

#include <cmath>

namespace zk {
namespace {

constexpr float TapReach = 15;
constexpr int MostStars = 6; // that fit into a cell
constexpr std::string_view EmptyBack = "#common2plist/beibao_pinzhi_bai.png";

// Qualities 5 to 8 have a glow, so 6 takes Movies[1]; 0 means none.
std::uint32_t qualityMovie(int quality) {
    constexpr std::uint32_t Movies[] = {0x94100090, 0x94100091, 0x94100089, 0x94100092};
    return quality >= 5 && quality <= 8 ? Movies[quality - 5] : 0;
}

// Grades above 5 share the last movie: 7 is cut to 5 and takes Movies[4]. Below 1 there is none.
std::uint32_t fairyMovie(int grade) {
    constexpr std::uint32_t Movies[] = {0x94100061, 0x94100068, 0x94100069, 0x9410006A, 0x9410006B};
    return grade >= 1 ? Movies[std::min(grade, 5) - 1] : 0;
}

bool isMarryRing(ItemId id) {
    auto& rows = require<MarryConfig>();
    // Only the first row is read below, so an empty table has to leave here.
    if (!rows.size()) return false;
    const MarryConfig& first = rows.begin()->second;
    return id == first.loveRingItemId || id == first.marryRingItemId || id == first.divorceRingItemId;
}

} // namespace

ItemCell::ItemCell() {
    // Parts go into this node and are placed as if the cell were WIDTH wide; resized() scales the
    // node as a whole, so it has to exist before a size is set.
    _in = add<Node>();
    size(WIDTH, WIDTH);
    swallow(false); // a list below it still scrolls
}
ItemCell::ItemCell(ItemId itemId, const ItemCellParam& param) : ItemCell() { initForIcon(itemId, param); }
ItemCell::ItemCell(const Reward& reward) : ItemCell() { setReward(reward); }
ItemCell::ItemCell(const Prize& prize) : ItemCell() { setReward(prize); }
ItemCell::ItemCell(ItemData* item) : ItemCell() { setItemData(item); }
ItemCell::~ItemCell() { endCooldown(); }

// ---- parts

Sprite* ItemCell::sprite(Part which, std::string_view picture, Point at, int z) {
    // The order `z` counts only when the part is made; picture, place and visibility are set anew
    // on each call. The cast needs a Sprite, so parts of another kind, such as the label in
    // LeftTime or the plain node in Star, must not come through here.
    if (!_parts[which]) _parts[which] = _in->add<Sprite>(picture)->z(z);
    auto* made = static_cast<Sprite*>(_parts[which].get());
    made->picture(picture);
    return made->pos(at)->visible(true);
}

// The upper right one of the icon, which numbers stand at: on whole points, or they blur.
Point ItemCell::corner() const {
    // Without an icon a square of WIDTH - 14 is assumed, which puts the corner at WIDTH - 7 both
    // ways.
    Size icon = part(Icon) ? part(Icon)->size() : Size{WIDTH - 14, WIDTH - 14};
    return {std::floor((WIDTH + icon.width) / 2), std::floor((WIDTH + icon.height) / 2)};
}

void ItemCell::hide(Part which) {
    // The node stays for the next use, unlike in drop(), after which the part is built afresh.
    if (_parts[which]) _parts[which]->visible(false);
}

void ItemCell::drop(Part which) {
    // The slot is emptied before the node is removed, so _parts never points to a removed one.
    if (Ref<Node> held = std::exchange(_parts[which], nullptr)) held->remove();
}

ItemCell* ItemCell::setBg(std::string_view picture) {
    // A picture given once stays: later calls with an empty one show it again.
    if (!picture.empty()) _background = picture;
    if (!_parts[Bg]) _parts[Bg] = _in->add<Sprite9>(_background, Size{WIDTH, WIDTH})->z(-10);
    auto* back = static_cast<Sprite9*>(part(Bg));
    back->picture(_background)->pos(middle())->visible(true);
    return this;
}

ItemCell* ItemCell::setBorderPic(std::string_view picture, bool isFixed) {
    sprite(Border, picture, middle(), -6);
    _fixedBorder = isFixed;
    return this;
}

ItemCell* ItemCell::setBorder(int quality) {
    // A fixed border keeps its picture, and quality 0 leaves the present one. The quality is
    // remembered either way, because the glow depends on it.
    if (!_fixedBorder && quality != 0) sprite(Border, GameUtil::getBorderSkin(quality), middle(), -6);
    _quality = quality;
    showQualityEffect();
    return this;
}

ItemCell* ItemCell::setIcon(std::string_view picture) {
    sprite(Icon, picture, middle(), -5);
    // The mask needs an item to check the career against; a cell with only a picture gets none.
    if (_item && !_noCareerMask && !the<BagManager>().canUseItemByCareer(_item->getItemId()))
        sprite(Mask, "#common2plist/careermask.png", {37.5f, 37.5f}, -4);
    else hide(Mask);
    // The icon takes the place of the background unless setBgShowAlways() asked for both.
    if (!_bgAlways) hide(Bg);
    return this;
}

ItemCell* ItemCell::setBind(int bind) {
    // Here 0 is the value that shows the lock; any other hides it.
    if (bind == 0) sprite(Bind, "#common2plist/beibao_bangdingsuo.png", {10, 14}, -1);
    else hide(Bind);
    return this;
}

ItemCell* ItemCell::setCount(std::int64_t count) {
    std::string text = std::to_string(count);
    // With an item, equipment and counts up to 1 show no number and the rest goes through
    // getQMoneyNumShow(). Without an item the plain number is shown, even 0 or 1.
    if (_item)
        text =
            ObjType::isEquip(_item->getItemId()) || count <= 1 ? "" : GameUtil::getQMoneyNumShow(double(count), true);
    if (text.empty()) {
        if (_count) _count->visible(false);
        return this;
    }
    // Anchored at its right end, so longer numbers grow to the left. The place is worked out once,
    // from the icon present at that moment.
    if (!_count) _count = _in->add<DigitText>()->anchor(1, 0)->pos(corner().x - 6, WIDTH - corner().y)->z(1);
    _count->set(text)->visible(true);
    return this;
}

ItemCell* ItemCell::setLevel(int level, std::optional<bool> showAdd) {
    bool hasNone = level < 1 || (_item && ObjType::isEtherealizeBack(_item->getItemId()));
    if (hasNone) return setLevelShow(false);
    // An explicit showAdd wins. Otherwise the plus is left out only for an item that isSoldier()
    // accepts: 5 gives "+5", or "5" for such an item.
    bool plus = showAdd.value_or(!_item || !ObjType::isSoldier(_item->getItemId()));
    if (!_level) _level = _in->add<DigitText>("", NumCol::TIPS, -2)->anchor(1, 1)->pos(corner() - Point{4, 0})->z(2);
    _level->set((plus ? "+" : "") + std::to_string(level))->visible(true);
    return this;
}

ItemCell* ItemCell::setLevelShow(bool to) {
    if (_level) _level->visible(to);
    return this;
}

ItemCell* ItemCell::setLeftTime(std::int64_t vanishTime) {
    // 0 means no limit. With _noLeftTime set, any limit is turned into that.
    _vanishTime = _noLeftTime ? 0 : vanishTime;
    bool over = the<BagManager>().checkItemInvalid(_vanishTime);
    // Updates run only while a limit is still to pass, so cells without one cost nothing per
    // frame.
    needsUpdate(_vanishTime != 0 && !over);
    if (!_vanishTime) return hide(LeftTime), this;
    if (!_parts[LeftTime]) _parts[LeftTime] = _in->add<Label>("", 18)->outline({31, 31, 31, 255})->pos(middle());
    static_cast<Label*>(part(LeftTime))
        ->text(over ? "过期" : "限时")
        ->color(over ? Palette::COLOR_NEW_14 : Color{255, 243, 53, 255})
        ->visible(true);
    return this;
}

void ItemCell::update(float) {
    // The same time is set again once it has passed: setLeftTime() then finds it over, changes the
    // label and stops the updates.
    if (the<BagManager>().checkItemInvalid(_vanishTime)) setLeftTime(_vanishTime);
}

ItemCell* ItemCell::setStars(int stars) {
    stars = std::clamp(stars, 0, MostStars);
    if (!_item) return this;
    if (!_item->getBagType()) _item->growthCount = stars;
    // showStar() counts attributes with a quality above 1, so as many of quality 2 are made up as
    // stars are wanted.
    return showStar(std::vector<ItemAttr>(std::size_t(stars), ItemAttr{.quality = 2}));
}

ItemCell* ItemCell::showStar(const std::vector<ItemAttr>& attrs) {
    drop(Star);
    int stars = 0;
    // Attributes of quality 1 or lower do not count, and the sum stops at MostStars: qualities 1,
    // 2, 3 give two stars.
    for (const ItemAttr& attr : attrs) stars += attr.quality > 1 && stars < MostStars;
    if (!stars) return this;
    _parts[Star] = _in->add<Node>()->z(50);
    // The strip grows downwards with its stars: three give a box from y = 35, 36 high, with stars
    // at 64, 53 and 42.
    part(Star)->add<Drawing>()->box({5, 68 - 11.f * float(stars), 14, 3 + 11.f * float(stars)}, {0, 0, 0, 140});
    for (int i = 0; i < stars; ++i)
        part(Star)->add<Sprite>("image/tips_xingxing.png")->size(14, 14)->pos(12, 64 - 11 * float(i));
    // setBind() puts the lock at 14 each time, so this holds only if the stars come after it, as
    // in showItem().
    if (_parts[Bind]) part(Bind)->y(12);
    return this;
}

// ---- options, of which each also counts for what it shows already

ItemCell* ItemCell::setBgShowAlways(bool to) {
    _bgAlways = to;
    return to && _item ? setBg("") : this;
}

ItemCell* ItemCell::setShowQualityEffect(bool to) {
    _qualityEffect = to;
    if (_item) showQualityEffect();
    return this;
}

ItemCell* ItemCell::setNotShowUseMask(bool to) {
    _noCareerMask = to;
    if (to) hide(Mask);
    return this;
}

ItemCell* ItemCell::setNoshowLeftime(bool to) {
    _noLeftTime = to;
    // The stored time is overwritten with 0, so turning the option off again brings no label back
    // until a time is set anew.
    return to ? setLeftTime(0) : this;
}

// ---- what it shows

ItemCell* ItemCell::clear() { return setItemData(nullptr); }

// What no other item takes over.
void ItemCell::letGo() {
    endCooldown();
    _item = nullptr;
    // Also stops the updates that would watch the old item's time.
    setLeftTime(0);
    _touchOn = false;
    stopMovie();
    if (_add) _add->visible(false);
    for (Part which : {LockSymbol, Lock}) hide(which);
    for (Part which : {Shader, Trend, Shade, RightBottom}) drop(which);
    // Makes the background if there is none yet, so the next line has a node to work on.
    setBg("");
    part(Bg)->grey(false);
}

void ItemCell::hideAll() {
    // Marks such as Better and Select are not touched by letGo(): they stay when one item follows
    // another and go only when the cell becomes empty.
    for (Part which : {Border, Icon, Mask, Ghost, Piece, Bind, Star, Better, LeftTime, Select, Lock, LockSymbol})
        hide(which);
    for (Part which : {Red, LeftTop, RightBottom}) drop(which);
    for (Node* digits : {static_cast<Node*>(_count.get()), static_cast<Node*>(_level.get()),
                         static_cast<Node*>(_special.get()), static_cast<Node*>(_add.get())})
        if (digits) digits->visible(false);
}

ItemCell* ItemCell::setItemData(ItemData* item, bool needCD) {
    // `item` may be the one shown now, and letGo() drops the cell's reference to it; this one
    // keeps it alive.
    Ref<ItemData> held = item;
    letGo();
    const ItemConfig* cfg = item ? the<BagManager>().getCfg(item->getItemId()) : nullptr;
    // An item without a row in the table is treated like none at all.
    if (!cfg) return hideAll(), this;
    _item = held;
    _touchOn = true;
    showItem(GameUtil::getQuality(*item).value_or(cfg->quality), item->getBind());
    if (needCD) {
        // Type and manager are kept for endCooldown(), which must unregister with the same pair
        // even if the item or player id differs by then.
        _cooldownOf = item->getItemId();
        _cooldowns = &the<CDManager>().getInstance(the<RoleManager>().getPlayerId());
        _cooldowns->registerCDNotify(_cooldownOf, this);
    }
    return this;
}

ItemCell* ItemCell::initForIcon(ItemId itemId, const ItemCellParam& param) {
    letGo();
    const ItemConfig* cfg = itemId ? the<BagManager>().getCfg(itemId) : nullptr;
    if (!cfg) return hideAll(), this;
    ItemRecord record;
    record.itemId = itemId;
    // The record's count is an int, so it is capped: 3,000,000,000 is stored as 2,000,000,000. The
    // setCount() after showItem() then shows the full number.
    record.count = int(std::min<std::int64_t>(param.count, 2000000000));
    record.bind = param.bind.value_or(cfg->bind);
    record.level = param.level;
    record.quality = param.quality;
    record.equipLevel = param.equipLevel;
    record.vanishTime = param.vanishTime;
    record.baseAttrList = param.baseAttrList;
    record.extraAttrList = param.extraAttrList;
    record.levelAttrList = param.levelAttrList;
    record.fairyAttrList = param.fairyAttrList;
    _item = new ItemData(std::move(record));
    // Has to be there before showItem(), which takes the level of equipment from it.
    _item->setEqstreData(param.eqstreData);
    _item->growthCount = param.growthCount;
    _touchOn = !param.notShowDetail;
    showItem(GameUtil::getQuality(*_item).value_or(cfg->quality), _item->getBind());
    setCount(param.count);
    if (param.enableSelectIcon) showSelectIcon();
    return this;
}

ItemCell* ItemCell::setReward(const Prize& prize) {
    initForIcon(
        prize.itemId,
        {.count = prize.count, .bind = prize.bind, .growthCount = prize.growthCount, .vanishTime = prize.vanishTime});
    // Growth equipment is left out because showKind() shows its growthCount as a level instead of
    // stars.
    bool hasStars = prize.growthCount > 0 && ObjType::isEquip(prize.itemId) && !ObjType::isGrowthEquip(prize.itemId);
    return hasStars ? setStars(prize.growthCount) : this;
}

void ItemCell::showItem(int quality, int bind) {
    setBorder(quality);
    // Comes before count and level, which are placed by corner() and so by the size of the icon.
    setIcon(GameUtil::getItemIcon(_item->getItemId()));
    setBind(bind);
    setCount(_item->getCount());
    setLevel(_item->getLevel());
    // The intensify level of equipment, if above 0, replaces the item's own level set just before.
    if (ObjType::isEquip(_item->getItemId()) && _item->getEqstreData().intensifyLevel > 0)
        setLevel(_item->getEqstreData().intensifyLevel);
    setLeftTime(_item->getVanishTime());
    showStar(_item->getExtraAttrList());
    showKind();
    showFairyEffect();
}

// Marks that follow from the kind of the item.
void ItemCell::showKind() {
    ItemId id = _item->getItemId();
    if (ObjType::isPiece(id)) sprite(Piece, "#common2plist/icon_tongyongsuipian.png", middle() + Point{21, 22.5f}, -2);
    else hide(Piece);
    if (ObjType::isEtherealize(id)) sprite(Ghost, "word/icon_ling.png", middle(), -4);
    else hide(Ghost);

    std::optional<int> special;
    // Ids from 0x20040200 to 0x200402FF carry their number in the lowest four bits: 0x20040203
    // shows "3j".
    if ((id & 0xFFFFFF00) == 0x20040200) special = int(id & 0xF);
    else if (isMarryRing(id)) special = std::max(1, _item->getEquipLevel());
    if (special) {
        if (!_special)
            _special = _in->add<DigitText>("", NumCol::YELLOW, -2)->anchor(1, 1)->pos(corner() - Point{6, 0})->z(2);
        _special->set(std::to_string(*special) + "j");
    }
    // Also runs for items without such a number, to hide the digits left by the one before.
    if (_special) _special->visible(special.has_value());

    if (ObjType::isGrowthEquip(id)) {
        showLeftTopTips(std::to_string(the<GrowthSystemManager>().getEquipLimitLevel(id)) + "阶");
        // The growth count wins; if it is 0, the number of level attributes stands in. Either
        // replaces the level that showItem() has set.
        int count = _item->growthCount ? _item->growthCount : int(_item->getLevelAttrList().size());
        setLevel(count, count > 0);
    } else {
        drop(LeftTop);
    }
    // Nothing to remove for step 0, as letGo() has already dropped the ribbon of the item before.
    if (int step = BagManager::getEquipLevel(id)) showRightBottomTips(std::to_string(step) + "阶");
}

// ---- effects

void ItemCell::showQualityEffect() {
    std::uint32_t movie = _qualityEffect ? qualityMovie(_quality) : 0;
    // A running glow is left alone even if the quality has changed; it takes stopMovie(), as in
    // letGo(), before another can start.
    if (movie && !_glow)
        _glow = ZelkUtil::playMovie(
            {.movieName = movie, .parent = _in.get(), .x = middle().x, .y = middle().y, .loopTime = -1, .zorder = 40});
}

void ItemCell::showFairyEffect() {
    // Reads _item without a check, so callers make sure that there is one.
    if (!ObjType::isEquip(_item->getItemId())) return;
    if (std::uint32_t movie = fairyMovie(ForgeManager::getImmFairyAttrLevel(_item->getFairyAttrList())))
        playMovie(movie);
}

ItemCell* ItemCell::playMovie(std::uint32_t movie) {
    // One movie at a time: while one is there, a call for another does nothing until stopMovie().
    if (!_movie)
        _movie = ZelkUtil::playMovie({.movieName = movie,
                                      .parent = _in.get(),
                                      .x = middle().x,
                                      .y = middle().y,
                                      .loopTime = -1,
                                      .useBlend = true,
                                      .zorder = 50});
    return this;
}

ItemCell* ItemCell::stopMovie() {
    // Ends the glow as well as the movie. Each member is emptied before its player is disposed of.
    for (Ref<MoviePlayer>* player : {&_movie, &_glow})
        if (Ref<MoviePlayer> held = std::exchange(*player, nullptr)) held->dispose();
    return this;
}

void ItemCell::stopAllMovies() {
    // The players are kept, so playAllMovies() can go on with them; stopMovie() gives them up for
    // good.
    for (MoviePlayer* player : {_movie.get(), _glow.get()})
        if (player) player->stop();
}

void ItemCell::playAllMovies() {
    for (MoviePlayer* player : {_movie.get(), _glow.get()})
        if (player) player->getMovie()->goOn();
}

void ItemCell::entered() {
    if (!_item) return;
    // exiting() has disposed of the movies, so those that follow from the item are started again.
    // One started from outside through playMovie() does not come back by itself.
    showQualityEffect();
    showFairyEffect();
}
void ItemCell::exiting() { stopMovie(); }

// ---- marks of the screens

ItemCell* ItemCell::setRedWig(bool to) {
    if (to) sprite(Red, "#main2plist/zhujiemian_hongdian.png", middle() + Point{19, 22.5f}, 0);
    else drop(Red);
    return this;
}

ItemCell* ItemCell::setBetterIcon(bool to) {
    if (to) sprite(Better, "#common2plist/beibao_lvjiantou.png", {58, 57}, 30);
    else hide(Better);
    return this;
}

ItemCell* ItemCell::setRedShader(bool to) {
    drop(Shader);
    if (to)
        _parts[Shader] =
            _in->add<Sprite9>("#common2plist/bangpai_hongzhezhao.png", Size{WIDTH, WIDTH})->anchor(0, 0)->z(10);
    return this;
}

ItemCell* ItemCell::setTrendFlag(bool to, bool up) {
    if (to)
        sprite(Trend, up ? "image/duanzao_jiantou_lv.png" : "image/duanzao_jiantou_hong.png", {5, 5}, 10)
            ->anchor(0, 0)
            ->name(up ? "better" : "worse");
    else drop(Trend);
    return this;
}

ItemCell* ItemCell::showLimitLevelMark(bool to, int level, std::string_view text) {
    if (!to) return drop(Shade), this;
    // A mark that is already there keeps its text; it has to be turned off before another level
    // can be shown.
    if (_parts[Shade]) return this;
    _parts[Shade] = _in->add<Sprite9>("image/renwu_zhezhaodi.png", Size{63, 63})->anchor(0, 0)->pos(7, 7)->z(10);
    std::string shown = text.empty() ? std::to_string(level) + "级\n吞噬" : std::string(text);
    part(Shade)->add<Label>(shown, 18, Palette::COLOR_NEW_12)->align(Align::Centre)->pos(31.5f, 31.5f);
    return this;
}

void ItemCell::ribbon(Part which, std::string_view text, std::string_view picture, Point corner, Point textAt,
                      Color color) {
    if (text.empty()) return drop(which);
    // Picture, places and colour count only when the ribbon is made. Later calls change just its
    // text, so another picture needs an empty text first, which drops the ribbon.
    if (!_parts[which]) {
        _parts[which] = _in->add<Sprite>(picture)->anchor(0, 1)->pos(corner)->z(-2);
        auto* label = part(which)->add<Label>("", 13, color)->rotation(-45)->pos(textAt)->name("text");
        if (which == LeftTop) label->outline({20, 30, 38, 200});
    }
    part(which)->child<Label>("text")->text(text);
}

ItemCell* ItemCell::showLeftTopTips(std::string_view text, std::string_view picture) {
    return ribbon(LeftTop, text, picture.empty() ? "image/tongyong_kuangzibian.png" : picture, {3, 74}, {13, 28}, {}),
           this;
}
ItemCell* ItemCell::showRightBottomTips(std::string_view text, std::string_view picture) {
    return ribbon(RightBottom, text, picture.empty() ? "#common2plist/beibao_jieshu.png" : picture, {32, 45}, {27, 16},
                  {95, 50, 10, 255}),
           this;
}

ItemCell* ItemCell::showAddSymbol(Callback<void()> addFunc) {
    if (!addFunc) {
        WRITE_ERROR("ItemCell 没有回调", "ItemCell");
        return this;
    }
    if (!_add) _add = _in->add<Button>("image/xiangqian_jiahao.png")->pos(middle())->z(-7);
    // clear() hides the add button along with the rest, so the button is made visible only
    // afterwards.
    clear()->setBg(EmptyBack);
    _add->visible(true);
    _add->onTap({this, [addFunc] { addFunc(); }});
    return this;
}

ItemCell* ItemCell::showLockSymbol() {
    // Must come before the symbol is shown, since clear() hides that too.
    clear()->setBg(EmptyBack);
    sprite(LockSymbol, "image/xiangqian_suoding.png", {38, 38}, -8);
    return this;
}

ItemCell* ItemCell::setNotOpen() {
    sprite(Lock, "#common2plist/beibao_weikaiqi.png", middle(), 5);
    // The grey stays until letGo() takes it off, when the cell gets its next content.
    if (_parts[Bg]) part(Bg)->grey(true)->visible(true);
    return this;
}

ItemCell* ItemCell::showSelectIcon(std::string_view picture) {
    // The mark starts hidden and updateSelectIconFlag() shows it. Its mere presence already keeps
    // touch() from opening the item's details.
    sprite(Select, picture.empty() ? "image/fuli_qiandao_gou.png" : picture, middle(), 100)->visible(false);
    _selected = false;
    return this;
}

ItemCell* ItemCell::updateSelectIconFlag(std::optional<bool> to) {
    // Without a value the state flips. It is kept even if the cell has no mark to show it.
    _selected = to.value_or(!_selected);
    if (_parts[Select]) part(Select)->visible(_selected);
    return this;
}

ItemCell* ItemCell::setColourGray(bool to) {
    // Icon and border change together or not at all, so a cell without one of them stays as it is.
    if (!_parts[Icon] || !_parts[Border]) return this;
    part(Icon)->grey(to);
    part(Border)->grey(to);
    return this;
}

void ItemCell::resized() {
    // The shorter side decides, and the rest is split evenly: a cell twice WIDTH wide and WIDTH
    // high keeps scale 1 and moves its content right by half a WIDTH.
    float scale = std::min(width(), height()) / WIDTH;
    _in->scale(scale)->pos((width() - WIDTH * scale) / 2, (height() - WIDTH * scale) / 2);
}

// ---- cooldown and taps

void ItemCell::endCooldown() {
    // The member is emptied first, so a second call does nothing, and the local reference keeps
    // the manager alive until the cell is unregistered.
    if (Ref<CDObjManager> cooldowns = std::exchange(_cooldowns, nullptr))
        cooldowns->unRegisterCDNotify(_cooldownOf, this);
}

bool ItemCell::addCDEffect(Node* effect, double) {
    // Goes into the inner node, so it scales with the cell.
    _in->addChild(effect, 100);
    effect->pos(middle());
    return false;
}

ItemCell* ItemCell::setClickFunction(Callback<void(const Ref<ItemData>&, ItemCell*)> listener) {
    return _click = std::move(listener), this;
}

ItemCell* ItemCell::onEmptyTap(Callback<void(ItemCell*)> handler) { return _emptyTap = std::move(handler), this; }

bool ItemCell::touch(const TouchEvent& event) {
    // With an item _touchOn decides; an empty cell takes touches only if there is a handler for
    // them.
    bool takes = _item ? _touchOn : bool(_emptyTap);
    // While the add button is visible, touches are left to it.
    if (!takes || (_add && _add->visible())) return false;
    // The finger may stray less than 15 on each axis: 12 across and 8 up is still a tap, 15 across
    // is not, nor is anything that scrolls.
    bool isTap = event.phase == TouchEvent::Ended && std::abs(event.at.x - event.start.x) < TapReach &&
                 std::abs(event.at.y - event.start.y) < TapReach && !event.scrolling;
    if (!isTap || !isHit(event.at)) return true;
    // A handler may remove this cell from its parent; this reference keeps it alive until the call
    // returns.
    Ref<ItemCell> held = this;
    // An empty cell gets here only with _emptyTap set, as checked above. For an item the click
    // handler comes before the default details.
    if (!_item) _emptyTap(this);
    else if (_click) _click(_item, this);
    else if (!_parts[Select]) GameUtil::clickItemDataHandler(_item, _tips);
    return true;
}

} // namespace zk
