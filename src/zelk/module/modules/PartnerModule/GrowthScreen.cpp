/*
 * Turns the type of a growth system into the description of its tab. The type also becomes the
 * number of the tab, which GrowthScreen later passes to the page as growType and uses to find the
 * red point.
 */
#include "module/modules/PartnerModule/GrowthScreen.h"

namespace zk {

// Runs while the static page lists of the screens are being initialised, so it should depend on
// nothing but its arguments and constants, and not on a manager.
TabScreen::Page growthTab(int type, std::string_view page) {
    switch (type) {
    case GrowthSystemType::E_ROLE_WING:
        return {type,
                page,
                69,
                {"image/chibangfaqishenbing_tubiaochangtai.png", "image/chibangfaqishenbing_tubiaoxuanzhong.png"},
                {"word/chibangfaqishenbing_zi_chibang.png", "word/chibangfaqishenbing_zi_chibang1.png"}};
    case GrowthSystemType::E_FA_QI:
        return {type,
                page,
                70,
                {"image/chibangfaqishenbing_tubiaochangtai2.png", "image/chibangfaqishenbing_tubiaoxuanzhong2.png"},
                {"word/chibangfaqishenbing_zi_faqi1.png", "word/chibangfaqishenbing_zi_faqi.png"}};
    case GrowthSystemType::E_SHEN_BING:
        return {type,
                page,
                368,
                {"image/chibangfaqishenbing_tubiaochangtai1.png", "image/chibangfaqishenbing_tubiaoxuanzhong1.png"},
                {"word/chibangfaqishenbing_zi_shenbing.png", "word/chibangfaqishenbing_zi_shenbing1.png"}};
    case GrowthSystemType::E_PET:
        return {type,
                page,
                71,
                {"image/chunwu.png", "image/chunwu_pressed.png"},
                {"word/qichong_chongwu.png", "word/qichong_chongwu1.png"}};
    // This one and the three after it have a single icon and a written caption, where the others
    // have two pictures for each.
    case GrowthSystemType::E_PET_EQUIP: return {type, page, 121005, {"icon/main/pet-weapon-practice.png"}, {"灵武"}};
    case GrowthSystemType::E_PET_MOUNT: return {type, page, 121006, {"icon/main/pet-mount-practice.png"}, {"灵骑"}};
    case GrowthSystemType::E_PET_WING: return {type, page, 121007, {"icon/main/pet-wing-practice.png"}, {"灵羽"}};
    case GrowthSystemType::E_CHILD_ADWANCE: return {type, page, 587, {"icon/main/child.png"}, {"子女"}};
    // An unknown type becomes the mount tab. It gets the number of the mount as well, not the one
    // passed in, so that tab, page and red point agree.
    default:
        return {GrowthSystemType::E_MOUNT,
                page,
                68,
                {"image/qichong_tubiaochangtai1.png", "image/qichong_tubiaoxuanzhong1.png"},
                {"word/qichong_zuoqi1.png", "word/qichong_zuoqi.png"}};
    }
}

} // namespace zk
