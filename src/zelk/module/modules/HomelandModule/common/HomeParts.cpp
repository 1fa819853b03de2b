/*
 * Supplies what several windows of the home share: the list of ways to a currency, the yes-or-no
 * question, the fitting of pictures, and small helpers for a risen level, the coin balance and a
 * pager of looks. The free functions hold no state and work through the managers. Rise, CoinLine
 * and LookPager remember what they were last given, and their owner has to tell them of changes.
 * LookPager draws its page anew from _looks at each change and reports a tap by number, without
 * marking anything itself.
 */
#include "module/modules/HomelandModule/common/HomeParts.h"

#include "base/Format.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Homeland.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/RoleProp.h"
#include "state/people/HomelandManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"

#include <algorithm>
#include <utility>

namespace zk::home {

using namespace Palette;

// The way to home coins leads home. Who is there already is shown to the spring.
void showWaysTo(int currency) {
    constexpr int ToHome = 128002, ToSpring = 128003;
    std::vector<int> ways = the<ShopManager>().getSourceByPriceType(currency);
    // ways is a copy of its own, so the replacement does not alter the shop's data.
    if (the<HomelandManager>().isInMyHomeScene()) std::ranges::replace(ways, ToHome, ToSpring);
    the<ModuleManager>().open(SourcePopData{.showType = 2,
                                            .itemName = currency ? GameUtil::getPropName(currency) : "",
                                            .quality = 5,
                                            .source = std::move(ways)});
}

void openGarden(int page) {
    const auto& homes = the<HomelandManager>();
    // page matters just when the garden is open. Otherwise the tip names the house level that the
    // garden's level 1 needs.
    if (homes.isOpenHomeBossGarden()) return void(the<ModuleManager>().open(BossUpgradeData{page}));
    the<TipsWordManager>().showWord(format("家园%d级开放兽园", homes.getUpgradeBossGardenNeedHouseLevelByLevel(1)));
}

// The colour is put in front and not reset, so it holds until the text sets another: marked(false,
// "30") gives "#da1a2730".
std::string marked(bool isEnough, std::string text) { return (isEnough ? "#0b8109" : "#da1a27") + std::move(text); }

void ask(std::string_view alertType, std::string question, Callback<void()> onYes, std::string_view noShowTip) {
    // Keeps a copy of onYes, because the answer may come after ask has returned. Any other answer
    // is dropped, so callers hear nothing of a no.
    auto onAnswer = [onYes](AlertMode answer) {
        if (answer == AlertMode::YES) onYes();
    };
    the<AlertManager>().showAlert({.alertType = alertType,
                                   .content = std::move(question),
                                   .finishHandler = {&the<AlertManager>(), onAnswer},
                                   .yesLabel = L("CompoundProcessor_yes"),
                                   .noLabel = L("CompoundProcessor_no"),
                                   .size = {480, 270},
                                   .btnConY = -90,
                                   .noShowTip = noShowTip});
}

void fit(Node* picture, Size room) {
    // A picture without a size is left as it is, which avoids a division by zero. The smaller
    // ratio keeps the proportions: 84 x 60 in a room of 42 x 42 gives min(.5, .7) = .5, so 42 x
    // 30. Small pictures are enlarged the same way.
    if (picture->width() > 0 && picture->height() > 0)
        picture->scale(std::min(room.width / picture->width(), room.height / picture->height()));
}

void Rise::tell(int level, Node* at, std::string_view what) {
    constexpr std::uint32_t Shine = 0x94400004;
    // The level is stored even if nothing is shown. As _level starts at 0, a first call with a
    // place would celebrate any level above 0. So tell(3) without a place comes first, and a later
    // tell(4, at) shines.
    if (std::exchange(_level, level) >= level || !at) return;
    ZelkUtil::playMovie({.movieName = Shine, .parent = at, .playEndRemove = true, .useBlend = true});
    the<TipsWordManager>().showWord(format("%s已升至%d级", what, level));
}

// Reads the balance once at creation. Later changes arrive through set, which the owner has to
// call.
CoinLine::CoinLine() {
    _held = add<Label>("", 16, COLOR_NEW_5)->anchor(1, .5f);
    add<RichText>("#44403d<line:234>获取来源", 16)
        ->onLink({this, [](const LinkEvent&) { showWaysTo(RoleProp::homeBi); }})
        ->anchor(1, .5f)
        ->pos(0, -24);
    set(the<RoleManager>().getProp(RoleProp::homeBi));
}
void CoinLine::set(std::int64_t held) { _held->text("(拥有家园币:" + GameUtil::getNumShow(double(held)) + ")"); }

LookPager::LookPager(Size size, Callback<void(int)> onTap) : _room(size), _onTap(std::move(onTap)) {
    _in = add<Node>();
    // Both arrows use one picture, mirrored on the left by the negative x scale. They hang on the
    // pager and not on _in, so redrawPage does not remove them.
    for (int side : {-1, 1})
        add<Button>("image/benyuan_jiantou_normal.png")
            ->name(side < 0 ? "before" : "next")
            ->scale(side < 0 ? -.7f : .7f, .7f)
            ->pos(float(side) * (size.width / 2 - 22), 0)
            ->onTap({this, [this, side] { turn(side); }});
}

LookPager* LookPager::show(std::vector<Look> looks) {
    // Keeps the current page if it still exists: on page 3 with three looks left, pages() is 2 and
    // toPage goes to 2. pages() is at least 1, so the clamp also holds for an empty list.
    _looks = std::move(looks);
    return toPage(_page);
}
LookPager* LookPager::toPage(int page) {
    _page = std::clamp(page, 1, pages());
    redrawPage();
    return this;
}

void LookPager::turn(int by) {
    if (by < 0 && _page <= 1) return the<TipsWordManager>().showKey("GangRoomPanel_MinPage");
    if (by > 0 && _page >= pages()) return the<TipsWordManager>().showKey("GangRoomPanel_MaxPage");
    toPage(_page + by);
}

void LookPager::redrawPage() {
    constexpr float Words = 26, Arrows = 88;
    // Two cards share what the arrows leave: a room 520 wide gives (520 - 88) / 2 - 8 = 208 for
    // each.
    Size card{(_room.width - Arrows) / 2 - 8, _room.height};
    _in->removeChildren();
    for (int i = 0; i < 2; ++i) {
        int number = 2 * _page - 1 + i;
        // Page 2 holds the numbers 3 and 4. With an odd count the right half of the last page
        // stays empty.
        if (number > int(_looks.size())) continue;
        const Look& look = _looks[std::size_t(number) - 1];
        auto* at = _in->add<Node>()->pos((card.width + 8) * (float(i) - .5f), 0);
        if (look.isChosen) at->add<Sprite9>("image/haoyou_xuanzhongkuang.png", Size{card.width + 6, card.height + 6});
        // Reports the number over all pages, counted from 1, not the place on this page.
        at->add<Sprite9>("image/duanzao_ditu.png", card)->onTap({this, [this, number] { _onTap(number); }});
        bool hasNote = !look.note.empty();
        // Keeps a strip for the note below and the title above, or a margin of 4 where there is
        // none. The picture is then moved by half the difference: with a note and no title it goes
        // up by (26 - 4) / 2 = 11.
        float low = hasNote ? Words : 4, high = look.title.empty() ? 4 : Words;
        auto* picture = at->add<Sprite>(look.picture);
        fit(picture, {card.width - 20, card.height - low - high - 6});
        picture->pos(0, (low - high) / 2);
        at->add<Label>(look.title, 16, COLOR_NEW_12)->pos(0, card.height / 2 - Words / 2 - 2);
        if (hasNote)
            at->add<RichText>(look.note, 16, COLOR_NEW_12)->anchor(.5f, .5f)->pos(0, -card.height / 2 + Words / 2);
        if (look.isChosen) at->add<Sprite>("image/fuli_qiandao_gou.png")->size(34, 30)->pos(card.width / 2 - 20, 0);
    }
}

} // namespace zk::home
