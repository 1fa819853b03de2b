/*
 * Connects managers once when it is loaded and keeps no state of its own. The shop gets the
 * function that pays, and RedWidgetManager gets, for each kind of red dot listed here, the method
 * of the manager that can check it.
 */
#include "module/manager/GameUtilMoney.h"
#include "module/manager/RedWidgetManager.h"
#include "state/growth/FashionManager.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/growth/SkinManager.h"
#include "state/item/CompoundManager.h"
#include "state/item/ForgeManager.h"
#include "state/shop/ShopManager.h"
#include "state/world/SkillManager.h"

namespace zk {

// Gives the services of the core what only the module layer can do for them, and has their red dots checked.
class CoreServices : public BaseManager {
protected:
    void doLoad(const Data&) override {
        the<ShopManager>().setPayment({&the<ShopManager>(), &GameUtil::payAndBuy});

        using Red = RedWidgetManager;
        check(Red::skillUp, &SkillManager::checkRedWidget);
        check(Red::canForge, &ForgeManager::checkCanForgeWidget);
        check(Red::gemMount, &ForgeManager::checkCanGemMountWidget);
        check(Red::canCompoundEquip, &CompoundManager::checkCanCompoundEquiptWidget);
        check(Red::canMount, &GrowthSystemManager::checkPartnerRedwidMount);
        check(Red::canPet, &GrowthSystemManager::checkPartnerRedwidPet);
        check(Red::canRoleWing, &GrowthSystemManager::checkPartnerRedwidRoleWing);
        check(Red::canFaqi, &GrowthSystemManager::checkPartnerRedwidFaqi);
        check(Red::shengBin, &GrowthSystemManager::checkPartnerRedwidShenBin);
        // The skin kinds share one handler; a further kind needs its entry in this list.
        for (auto skin : {Red::skinMount, Red::skinPet, Red::skinWing, Red::skinFaqi, Red::skinShenbin})
            check(skin, &SkinManager::checkSkinRedWidByRedType);
        // This has the name of a method that ForgeManager has too, but the class in front decides
        // which manager is asked.
        check(Red::fashion, &FashionManager::checkCanGemMountWidget);
    }

private:
    // Service is deduced from the method pointer, so the method has to be declared in that manager
    // itself: a pointer to an inherited one has the type of the base class, and the<>() would be
    // asked for that.
    template <class Service> void check(RedWidgetManager::RED_TYPE type, bool (Service::*handler)(bool, int)) {
        the<RedWidgetManager>().onCheck(type, {&the<Service>(), handler});
    }
};

ZK_MANAGER(CoreServices)

} // namespace zk
