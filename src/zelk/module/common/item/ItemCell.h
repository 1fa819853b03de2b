#pragma once
#include "engine/Movie.h"
#include "engine/Node.h"
#include "module/manager/CDManager.h"
#include "module/util/ItemTips.h"
#include "state/item/ItemData.h"
#include "tables/Values.h"

#include <array>
#include <optional>

namespace zk {

class Button;
class DigitText;
class Label;
class Sprite;
class Sprite9;

// What a cell shows beside the item's own row in the table.
struct ItemCellParam {
    std::int64_t count = 1;
    std::optional<int> bind{}; // 0 bound; missing: as the table says
    int level = 0;
    int quality = 0; // 0 for the usual one
    int growthCount = 0;
    int equipLevel = 1;
    std::int64_t vanishTime = 0;
    EqstreData eqstreData{};
    std::vector<ItemAttr> baseAttrList{}, extraAttrList{}, levelAttrList{}, fairyAttrList{};
    bool notShowDetail = false;    // a tap opens nothing
    bool enableSelectIcon = false; // with a tick that can be set
};

// Rewards or prizes, of which the latter keep their time limit and growth.
struct RewardList : std::vector<Prize> {
    RewardList(std::initializer_list<Reward> rewards) : RewardList(std::vector(rewards)) {}
    template <std::derived_from<Reward> R> RewardList(const std::vector<R>& rewards) {
        for (const R& reward : rewards) push_back(Prize{reward});
    }
};

// One item in a square: its frame, icon and count, and whatever else is worth knowing about it. A tap opens its tips.
//
//     root->add<ItemCell>(itemId)->pos(0, 0);
//     root->add<ItemCell>(Reward{itemId, 5, 1});
//     cell->setItemData(bag.getBagDataByPos(3));   // the same cell again for another item, or for none
//
// It is placed by its lower left corner unless it is given an anchor. All that it shows grows and shrinks with its
// size. Parts are made when they are first needed and then kept.
class ItemCell : public NodeOf<ItemCell>, public CooldownCell {
public:
    static constexpr float WIDTH = 77;

    ItemCell();
    explicit ItemCell(ItemId itemId, const ItemCellParam& param = {});
    explicit ItemCell(const Reward& reward);
    explicit ItemCell(const Prize& prize); // with its time limit, growth and stars
    explicit ItemCell(ItemData* item);
    ~ItemCell() override;

    // ---- what it shows
    ItemCell* setItemData(ItemData* item, bool needCD = false); // nothing empties it
    ItemCell* initForIcon(ItemId itemId, const ItemCellParam& param = {});
    ItemCell* setReward(const Reward& reward) {
        return initForIcon(reward.itemId, {.count = reward.count, .bind = reward.bind});
    }
    ItemCell* setReward(const Prize& prize);
    ItemCell* clear(); // only its background is left
    const Ref<ItemData>& getItemData() const { return _item; }
    bool hasData() const { return bool(_item); }

    // ---- how it is used
    ItemCell*
    setClickFunction(Callback<void(const Ref<ItemData>& item, ItemCell* cell)> listener); // in place of the tips
    ItemCell* onTap(Callback<void(const Ref<ItemData>& item, ItemCell* cell)> listener) { // the same
        return setClickFunction(std::move(listener));
    }
    ItemCell* onEmptyTap(Callback<void(ItemCell* cell)> handler); // while it holds no item, also on a locked place
    ItemCell* tipsOptions(const GameUtil::ItemTipsOptions& options) { return _tips = options, this; }
    ItemCell* setIndex(int index) { return _index = index, this; }
    int getIndex() const { return _index; }

    // ---- options, kept from item to item
    ItemCell* setBg(std::string_view picture);
    ItemCell* setBgShowAlways(bool to);                             // under an icon too
    ItemCell* setBorderPic(std::string_view picture, bool isFixed); // in place of the quality's frame
    ItemCell* setShowQualityEffect(bool to);                        // high ones glow
    ItemCell* setNotShowUseMask(bool to);                           // of another career too
    ItemCell* setNoshowLeftime(bool to);

    // ---- single parts
    ItemCell* setIcon(std::string_view picture);
    ItemCell* setBorder(int quality);
    ItemCell* setCount(std::int64_t count);
    ItemCell* setLevel(int level, std::optional<bool> showAdd = {});
    ItemCell* setLevelShow(bool to);
    ItemCell* setBind(int bind);
    ItemCell* showStar(const std::vector<ItemAttr>& attrs); // a star for each of quality above 1
    ItemCell* setStars(int stars);                  // of equipment that isn't held yet; its tips then show them too
    ItemCell* setLeftTime(std::int64_t vanishTime); // "限时", and once it has come "过期"

    // ---- marks that screens add, again after each item
    ItemCell* setRedWig(bool to);
    ItemCell* setBetterIcon(bool to);
    ItemCell* setRedShader(bool to); // cannot be used here
    ItemCell* setTrendFlag(bool to, bool up = true);
    ItemCell* showLimitLevelMark(bool to, int level = 0, std::string_view text = {});
    ItemCell* showLeftTopTips(std::string_view text, std::string_view picture = {}); // empty removes it
    ItemCell* showRightBottomTips(std::string_view text, std::string_view picture = {});
    ItemCell* showAddSymbol(Callback<void()> addFunc); // an empty place that something can be put into
    ItemCell* showLockSymbol();
    ItemCell* setNotOpen();
    ItemCell* showSelectIcon(std::string_view picture = {});     // prepares the tick
    ItemCell* updateSelectIconFlag(std::optional<bool> to = {}); // none: the other way than now
    bool getSelectFlag() const { return _selected; }
    ItemCell* setColourGray(bool to);

    // ---- effects
    ItemCell* playMovie(std::uint32_t movie = 0x94100011); // one at a time
    ItemCell* stopMovie();
    void stopAllMovies(); // pause, for a page that hides
    void playAllMovies();

    // ---- the cooldown on it
    Node* cdNode() override { return this; }
    bool addCDEffect(Node* effect, double cd) override;
    Size getCDEffectSize() override { return {WIDTH, WIDTH}; }
    std::string_view getCDEffectStr() override { return "image/beibao_kaiqizhong.png"; }

    bool takesTouches() const override { return true; }
    bool touch(const TouchEvent& event) override;
    bool isHit(Point screen) const override { return Rect{0, 0, width(), height()}.contains(fromScreen(screen)); }

protected:
    void entered() override;
    void exiting() override;
    void resized() override;
    void update(float dt) override;

private:
    enum Part {
        Bg,
        Border,
        Icon,
        Mask,
        Ghost,
        Piece,
        Bind,
        Star,
        Better,
        Red,
        LeftTime,
        Select,
        Lock,
        LockSymbol,
        Shader,
        Trend,
        Shade,
        LeftTop,
        RightBottom,
        PartCount
    };
    Node* part(Part which) const { return _parts[which].get(); }
    Sprite* sprite(Part which, std::string_view picture, Point at, int z); // made once, shown
    void letGo();
    void hide(Part which);
    void drop(Part which);
    void hideAll();
    void showItem(int quality, int bind);
    void showKind();
    void showQualityEffect();
    void showFairyEffect();
    void ribbon(Part which, std::string_view text, std::string_view picture, Point corner, Point textAt, Color color);
    static constexpr Point middle() { return {WIDTH / 2, WIDTH / 2}; }
    Point corner() const;
    void endCooldown();

    Ref<Node> _in; // holds all parts, which are placed for the usual size
    std::array<Ref<Node>, PartCount> _parts;
    Ref<DigitText> _count, _level, _special;
    Ref<Button> _add;
    Ref<MoviePlayer> _movie, _glow;
    Ref<ItemData> _item;
    Callback<void(const Ref<ItemData>&, ItemCell*)> _click;
    Callback<void(ItemCell*)> _emptyTap;
    GameUtil::ItemTipsOptions _tips;
    Ref<CDObjManager> _cooldowns; // of the player who holds the item, while they show on it
    ItemId _cooldownOf = 0;
    std::string _background{"#common2plist/beibao_pinzhi_bai.png"};
    std::int64_t _vanishTime = 0;
    int _index = 0, _quality = 0;
    bool _bgAlways = false, _fixedBorder = false, _qualityEffect = false, _noCareerMask = false, _noLeftTime = false,
         _selected = false, _touchOn = false;
};

} // namespace zk
