/*
 * Lists the gifts for reaching certain levels, with their items, the number left and a claim
 * button or a picture of their state. Loading just sends a request; the list is filled when the
 * answer arrives. It is sorted again when the player's level changes. Counts and states come from
 * BenefitManager and are asked for again whenever a row is filled.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/common/item/ItemCell.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/BenefitManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace benefit {
namespace {

constexpr Size Whole{810, 565}, Row{790, 138}, Strip{220, 34};
constexpr float CellStep = 100, ButtonX = 700;

std::string levelText(int level) {
    // 350 stays "350". 20015 is split into 2 and 15 with the word between them, and the colour
    // code turns the text after the 2 white, so the result needs a RichText.
    if (level < 10000) return std::to_string(level);
    return std::to_string(level / 10000) + "#ffffff" + L("fuli_zhuang") + std::to_string(level % 10000);
}

} // namespace

// A gift for each of some levels. What can be claimed stands first.
class LevelGiftPanel : public BasePage {
public:
    explicit LevelGiftPanel(Node* container) : BasePage(container) {
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Whole);
        _list = _root->add<ListView>(Size{800, 555}, Row.height)->anchor(.5f, .5f)->pos(2, 0)->delayCreate();
        // The callbacks read _gifts when the list asks, so update has to set and sort it before
        // calling show.
        _list->rows({this, [this] { return int(_gifts.size()); }}, {this, &LevelGiftPanel::fillGift});
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&LevelGiftPanel::onGCGetGiftLevelDataRsp, isRegister);
        registerCmd(&LevelGiftPanel::onGCPlayerDataUpdata, isRegister);
    }
    void doLoad(const Data&) override { request(CGGetGiftLevelDataReq{}); }

private:
    using State = BenefitManager::LevelGiftState;

    void onGCGetGiftLevelDataRsp(const GCGetGiftLevelDataRsp&) { update(); }
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
        // Before the first answer there is nothing to sort, and filling the list now would show
        // states the server hasn't confirmed.
        if (_gifts.empty()) return;
        // Other changes to the player don't affect the order, so the list isn't rebuilt for them.
        if (RoleManager::valueIn(changes, RoleProp::level) || RoleManager::valueIn(changes, RoleProp::transLevel))
            update();
    }
    void update() {
        _gifts = rowsOf<GiftLevelConfig>();
        std::ranges::stable_sort(_gifts, {}, [](const GiftLevelConfig* gift) {
            // Sorts by state first and level second, so the order of the values in LevelGiftState
            // decides which group stands on top. Equal gifts keep the order of the table.
            return std::pair(the<BenefitManager>().checkLevelGiftCanget(*gift), gift->level);
        });
        _list->show();
    }

    void fillGift(ListRow& row) {
        // Rows count from 1, so row 1 is _gifts[0].
        const GiftLevelConfig& gift = *_gifts[std::size_t(row.index()) - 1];
        int left = the<BenefitManager>().getLevelGiftNum(gift.index);
        State state = the<BenefitManager>().checkLevelGiftCanget(gift);
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{Row.width, Row.height - 6})->anchor(0, 0);
        row.add<Sprite9>("image/kuafu_ditiao.png", Strip)->anchor(0, .5f)->pos(10, 110);
        row.add<RichText>(L("fuli_dengjidadao", levelText(gift.level)), 20)->anchor(0, .5f)->pos(24, 110);
        // A negative number shows no count and, unlike 0, doesn't make a claimable gift count as
        // missed.
        if (left >= 0)
            row.add<Label>(L("fuli_libaoshengxiafenshu", left), 18.f, Palette::COLOR_NEW_6)
                ->anchor(0, .5f)
                ->pos(250, 110);
        // Both loops advance the same x: cells stand at 16, 116, 216 and so on, and items for
        // other careers leave no gap.
        float x = 16;
        auto add = [&](ItemCell* cell) { cell->setShowQualityEffect(true)->pos(std::exchange(x, x + CellStep), 10); };
        for (const auto& [itemId, attrs] : gift.propList)
            if (GameUtil::isMyCareerItem(itemId))
                add(row.add<ItemCell>(itemId, ItemCellParam{.bind = 0, .extraAttrList = attrs}));
        for (const Reward& reward : gift.giftValue)
            if (GameUtil::isMyCareerItem(reward.itemId)) add(row.add<ItemCell>(reward));
        addState(row, gift.index, state, left);
    }
    void addState(ListRow& row, int index, State state, int left) {
        // A level not reached shows its picture whatever the number left. A reached gift with 0
        // left shows the one for missed. The rest get a button, which is grey and untouchable once
        // claimed.
        if (state == State::kTooLow || (state == State::kCanGet && left == 0)) {
            row.add<Sprite>(left == 0 && state == State::kCanGet ? "word/fuli_viplibao_yicuoguo.png"
                                                                 : "word/fuli_viplibao_weidacheng.png")
                ->pos(ButtonX, 56);
            return;
        }
        bool canClaim = state == State::kCanGet;
        auto* button = row.add<Button>(UIUtil::GREEN, L(canClaim ? "fuli_langqu" : "fuli_yilingqu"));
        button->size(140, 50)->pos(ButtonX, 56)->grey(!canClaim, true)->touchable(canClaim)->clickInterval(1000);
        // Holds the gift's own index and not the row's place, so a new sorting can't make the
        // button claim another gift.
        button->onTap({this, [index] { the<BenefitManager>().onGetLevelGiftHandler(index); }});
        UIUtil::updateObjRedWid(button, canClaim);
    }

    ListView* _list;
    // Pointers to rows of the config table, which this panel doesn't own. Sorting moves just the
    // pointers.
    std::vector<GiftLevelConfig*> _gifts;
};

} // namespace benefit

ZK_PAGE(benefit::LevelGiftPanel) // another one belongs to an activity

} // namespace zk
