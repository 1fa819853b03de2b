#include "module/modules/PartnerModule/GrowthScreen.h"

namespace zk {
namespace {

constexpr int Wings = GrowthSystemType::E_ROLE_WING, MagicWeapon = GrowthSystemType::E_FA_QI,
              DivineWeapon = GrowthSystemType::E_SHEN_BING;
const TabScreen::Page Pages[] = {
    {Wings,
     "GrownSystemPage",
     69,
     {"image/chibangfaqishenbing_tubiaochangtai.png", "image/chibangfaqishenbing_tubiaoxuanzhong.png"},
     {"word/chibangfaqishenbing_zi_chibang.png", "word/chibangfaqishenbing_zi_chibang1.png"}},
    {MagicWeapon,
     "GrownSystemPage",
     70,
     {"image/chibangfaqishenbing_tubiaochangtai2.png", "image/chibangfaqishenbing_tubiaoxuanzhong2.png"},
     {"word/chibangfaqishenbing_zi_faqi1.png", "word/chibangfaqishenbing_zi_faqi.png"}},
    {DivineWeapon,
     "GrownSystemPage",
     368,
     {"image/chibangfaqishenbing_tubiaochangtai1.png", "image/chibangfaqishenbing_tubiaoxuanzhong1.png"},
     {"word/chibangfaqishenbing_zi_shenbing.png", "word/chibangfaqishenbing_zi_shenbing1.png"}},
};

class PartnerModule : public GrowthScreen {
public:
    PartnerModule() : GrowthScreen("word/qichong_zi_xianbao.png", Pages, true) {}

protected:
    int askedPage(const Data& loadData) const override { return loadData.as<PartnerData>().openPage; }
    void registerAll(bool isRegister) override {
        TabScreen::registerAll(isRegister);
        addEvent(EventName::GROWTH_RED_EVENT_WING, &PartnerModule::onRed<Wings>, isRegister);
        addEvent(EventName::GROWTH_RED_EVENT_FAQI, &PartnerModule::onRed<MagicWeapon>, isRegister);
        addEvent(EventName::GROWTH_RED_EVENT_SHENBING, &PartnerModule::onRed<DivineWeapon>, isRegister);
    }
};
ZK_MODULE(PartnerModule)

} // namespace
} // namespace zk
