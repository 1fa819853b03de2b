/*
 * Declares the window for VIP matters, in which a lasting frame surrounds a node that is refilled
 * for each tab. An open window can be sent to another page through reOpenUpdate, without loading
 * it again.
 */
#pragma once
#include "module/UIModule.h"
#include "module/common/window/BgPage.h"
#include "protocol/Player.h"

namespace zk {

class ListRow;
class ListView;
struct RechargeConfig;

// Gold for money, what VIP levels grant, and investing.
class VipModule : public UIModule {
public:
    void dispose() override;
    void reOpenUpdate(const Data& loadData) override;

protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    // Counts from 1, as the frame does.
    void onTab(int index);
    void markGift(bool waits);
    void onPlayerData(const GCPlayerDataUpdata& update);
    void addProgress();
    void addGoods();
    void fillGoods(ListRow& row);
    void addPrivileges();
    void fillLevel(ListRow& row);

    // Null until build() has run.
    Ref<BgPage> _frame;
    Ref<Node> _place;
};

} // namespace zk
