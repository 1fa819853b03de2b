#include "module/modules/PartnerModule/GrowthScreen.h"

namespace zk {
namespace {

constexpr int Mount = GrowthSystemType::E_MOUNT, Pet = GrowthSystemType::E_PET;
const TabScreen::Page Pages[] = {
    {Mount,
     "GrownSystemPage",
     68,
     {"image/qichong_tubiaochangtai1.png", "image/qichong_tubiaoxuanzhong1.png"},
     {"word/qichong_zuoqi1.png", "word/qichong_zuoqi.png"}},
    {Pet,
     "GrownSystemPage",
     71,
     {"image/chunwu.png", "image/chunwu_pressed.png"},
     {"word/qichong_chongwu.png", "word/qichong_chongwu1.png"}},
};

class PetModule : public GrowthScreen {
public:
    PetModule() : GrowthScreen("word/qichong_qichong.png", Pages, false) {}

protected:
    int askedPage(const Data& loadData) const override { return loadData.as<PetData>().openPage; }
    void registerAll(bool isRegister) override {
        TabScreen::registerAll(isRegister);
        addEvent(EventName::GROWTH_RED_EVENT_MOUNT, &PetModule::onRed<Mount>, isRegister);
        addEvent(EventName::GROWTH_RED_EVENT_PET, &PetModule::onRed<Pet>, isRegister);
    }
};
ZK_MODULE(PetModule)

} // namespace
} // namespace zk
