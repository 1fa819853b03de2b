#pragma once
#include "module/UIModule.h"
#include "module/modules/EquipModule/EquipTipPage.h"

namespace zk {

// The tips of a piece of equipment, beside those of the piece that is worn in its slot.
class EquipTipPanel : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    enum OPEN_MODLE : int { CUSTOMIZE = 0, BAG, ROLE, OTHER };
    std::vector<EquipTipsData::Button> buttons() const;
    void compare();
    void layOut();
    void onDress();
    void onSell();
    void move(bool intoWarehouse);
    void forge(int page);
    void renew();

    EquipTipsData _data;
    Ref<EquipTipPage> _basePage, _roleEquipPage;
};

} // namespace zk
