#pragma once
#include "core/Processable.h"
#include "events/Role.h"
#include "events/Shop.h"
#include "loaddata/Shop.h"
#include "protocol/Player.h"
#include "protocol/Trade.h"

namespace zk {

// Tells the player what he gains and pays, and answers for all screens: quick purchases, the menu on another player.
class CommonProcessor : public Processable {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void onPlayerData(const GCPlayerDataUpdata& update);
    void onOtherAttr(const GCOtherAttrChangeNotify& update);
    void onExp(const RoleValueEvent& change);
    void tellMembership(const std::string& guild);
    void onBuy(const ShopClickBuyEvent& goods);
    void onShowBuyPop(const ShopBuyPopData& data);
    void onShowPlayerMenu(const PlayerMenuEvent& event);
    void onPlayerInfo(const GCGetPlayerInfoRsp& answer);
    void onAdvertisedGoods(const GCCheckADGoodsRsp& answer);

    std::optional<ScreenPos> _playerMenuPos;
};

} // namespace zk
