/*
 * Draws the login prize with its second helping for those who recharge, and up to three exchange
 * offers beside it. The constructor builds the lasting nodes, ask requests the login data, and
 * each of the two answers registered here causes a draw from what RedPacketManager knows. Claims
 * and exchanges go out as the same request with a different kind: 1 for the login prize, 2
 * together with a key for an offer. The panel keeps no state of its own about what was taken.
 */
#include "base/Format.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/activity/PrizeAgain.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/PriceLabel.h"
#include "module/manager/AlertManager.h"
#include "module/manager/AlertShowManager.h"
#include "module/modules/RedPacketActivityModule/panel/RedPacketPage.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"

#include <algorithm>
#include <array>

namespace zk {

using namespace Palette;

namespace {

// The offers take the width that the login card leaves, less a gap of 8.
constexpr Size Room = ActivityPage::Room, Login{226, HeadedPage::Below.height},
               Offer{Room.width - Login.width - 8, 112};
// Also the size of _offers. Keys run from 1 to 3, while the array and the config's rewards are
// indexed by key - 1.
constexpr int Offers = 3;

} // namespace

// The weekend's prize for logging in, which who recharges gets twice, and three offers for gold.
class RedPacketLoginAwardPanel : public RedPacketPage {
public:
    explicit RedPacketLoginAwardPanel(Node* container) : RedPacketPage(container) {
        // Half the difference of the widths puts the card's left edge at the left edge of the
        // room.
        auto* card = _root->add<Sprite9>("image/duanzao_ditu.png", Login)->pos((Login.width - Room.width) / 2, BelowY);
        constexpr float Middle = Login.width / 2;
        _tip = card->add<Sprite>("word/chunjiehuodong_zi_jinridenglulingqu.png")->pos(Middle, Login.height - 50);
        card->add<Sprite>("image/hongbao_guang.png")->pos(Middle, 188);
        _prize = card->add<ItemCell>()->setShowQualityEffect(true)->anchor(.5f, .5f)->scale(1.2f)->pos(Middle, 188);
        _claim = card->add<Button>(UIUtil::YELLOW_FLOWER)->size(170, 58)->clickInterval(1000)->pos(Middle, 60);
        // Disabled until the first draw, which sets its state from the data.
        _claim->face("word/chunjiehuodong_zi_lingqujiangli.png")->name("claim")->enabled(false);
        _claim->onTap({this, &RedPacketLoginAwardPanel::claimPrize});
        for (int key = 1; key <= Offers; ++key) addOffer(key);
    }

protected:
    void registerAll(bool isRegister) override {
        RedPacketPage::registerAll(isRegister);
        drawOn<GCWeekLoginDataRsp>(isRegister);
        drawOn<GCWeekendConvertRsp>(isRegister);
    }
    // The request returns nothing that is used here; the comma makes the result true.
    bool ask() override { return the<RedPacketManager>().reqWeekLoginData(activityId()), true; }

    void draw() override {
        RedPacketPage::draw();
        const GCWeekLoginDataRsp& known = the<RedPacketManager>().getWeekLoginDataInfo();
        if (const auto& prize = cfg().otherParam.loginPrize; !prize.empty()) _prize->setReward(prize[0]);
        // Three states follow: nothing taken yet, the first prize taken, and both taken. The extra
        // prize counts as taken only together with the first.
        bool isTaken = known.loginPrize == RedPacketPrize::Geted,
             isAll = isTaken && known.extraPrize == RedPacketPrize::Geted;
        _claim->face(isAll     ? "word/chunjiehuodong_zi_zailingqu.png"
                     : isTaken ? "word/chunjiehuodong_zi_zailingyici.png"
                               : "word/chunjiehuodong_zi_lingqujiangli.png");
        // Only taking both disables the button. With just the first taken it stays active, as
        // claimPrize then leads on to the extra one.
        _claim->enabled(!isAll)->grey(isAll, true);
        _tip->picture(isTaken && !isAll ? "word/zhoumohongbao_zi_chongqianzailingyici.png"
                                        : "word/chunjiehuodong_zi_jinridenglulingqu.png");
        // The mark shows if either of the two prizes can be fetched right now.
        UIUtil::updateObjRedWid(_claim, known.loginPrize == RedPacketPrize::CanGet ||
                                            known.extraPrize == RedPacketPrize::CanGet);
        for (int key = 1; key <= Offers; ++key) showOffer(key);
    }

private:
    void claimPrize() {
        const GCWeekLoginDataRsp& known = the<RedPacketManager>().getWeekLoginDataInfo();
        // The first prize is taken and the extra one isn't earned yet, so the player is offered
        // the way to it instead of a claim being sent. In all other cases the same request serves
        // for both prizes.
        if (known.loginPrize == RedPacketPrize::Geted && known.extraPrize == RedPacketPrize::CanNotGet)
            return offerPrizeAgain(activityId(), "LoginActPanel_onGetToday");
        the<RedPacketManager>().reqWeekendConvert(activityId(), 1);
    }

    // Its button stays, so that a double tap exchanges once.
    void addOffer(int key) {
        auto* row = _root->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Offer)->anchor(0, 1);
        // The row is placed by its top left corner and ends at the room's right edge. Each key
        // stands 112 + 7 = 119 lower than the one before, so the third is 238 below the first.
        row->pos(Room.width / 2 - Offer.width, BelowY + Login.height / 2 - float(key - 1) * (Offer.height + 7));
        // Holds what showOffer draws anew each time; the button is a child of the row itself and
        // so isn't removed with it.
        row->add<Node>()->name("goods");
        auto* button = row->add<Button>(UIUtil::GREEN)->size(126, 48)->clickInterval(500)->pos(Offer.width - 78, 38);
        button->face("word/huangjinghuiyuan_zi7.png")->name("exchange" + std::to_string(key));
        _offers[std::size_t(key) - 1] = row;
    }
    void showOffer(int key) {
        Node* row = _offers[std::size_t(key) - 1];
        // The config may list fewer than three rewards, or one without a prize; such a row is
        // hidden. This must be known before prize[0] is read further down.
        bool isOffered = key <= int(cfg().reward.size()) && !cfg().reward[std::size_t(key) - 1].prize.empty();
        row->visible(isOffered);
        if (!isOffered) return;
        const ActivityReward& offer = cfg().reward[std::size_t(key) - 1];
        const auto& made = the<RedPacketManager>().getWeekLoginDataInfo().convertMap;
        // An offer not yet exchanged counts as 0 made. With a count of 5 and 2 made, 3 are left;
        // with 7 made it is 0 and never negative.
        int done = made.contains(key) ? made.at(key) : 0, left = std::max(0, offer.count - std::max(0, done));
        // A count of 0 or less means no limit, not sold out, so everywhere below isFree is tested
        // along with left.
        bool isFree = offer.count <= 0, isBound = offer.moneyType == RoleProp::bindGold;
        const ItemConfig* item = the<BagManager>().getCfg(offer.prize[0].itemId);
        // An item missing from the tables gets an empty name and is coloured as quality 1.
        std::string name = item ? item->name : "";

        Node* in = row->child("goods");
        in->removeChildren();
        float middle = Offer.height / 2;
        in->add<ItemCell>(offer.prize[0])->setShowQualityEffect(true)->anchor(0, .5f)->pos(14, middle);
        in->add<Label>(name, 20, GameUtil::getQualityRGB(item ? item->quality : 1, 2))->anchor(0, .5f)->pos(104, 78);
        std::string times = isFree ? L("redpacket__no_limit") : L("redpacket__exchange_num") + std::to_string(left);
        in->add<Label>(times, 18, isFree || left ? COLOR_NEW_5 : COLOR_Q_6)->anchor(0, .5f)->pos(104, 34);
        // Any currency other than bound gold is shown as plain gold, here as well as in the text
        // of the price below.
        int currency = isBound ? RoleProp::bindGold : RoleProp::gold;
        in->add<PriceLabel>(20.f)->money(currency, offer.costMoney)->pos(Offer.width - 78, 84);
        auto* button = row->child<Button>("exchange" + std::to_string(key));
        // Sold out means a limited offer with nothing left; the button is then both disabled and
        // grey.
        button->enabled(isFree || left > 0)->grey(!isFree && left <= 0, true);
        std::string price = std::to_string(offer.costMoney) + (isBound ? "绑元" : "元宝");
        // Set on every draw, as price and name come from the config read just now. They are copied
        // into the handler, since it outlives this call.
        button->onTap({this, [this, key, price, name] { askToExchange(key, price, name); }});
    }

    void askToExchange(int key, const std::string& price, const std::string& name) {
        auto onAnswer = [this, key](AlertMode answer) {
            // The request is sent only on a yes; any other answer leaves everything as it was.
            if (answer == AlertMode::YES) the<RedPacketManager>().reqWeekendConvert(activityId(), 2, key);
        };
        the<AlertManager>().showAlert(
            {.alertType = "redpacketExchange",
             .content = format("#5d6e7b确认花费#a2501e%s#5d6e7b兑换#a2501e%s#5d6e7b吗?", price, name),
             .finishHandler = {this, onAnswer},
             .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
    }

    Sprite* _tip;
    ItemCell* _prize;
    Button* _claim;
    std::array<Node*, Offers> _offers{};
};
ZK_PAGE(RedPacketLoginAwardPanel)

} // namespace zk
