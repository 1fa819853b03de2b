#include "module/modules/SettingModule/UploadPhotoModule.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "loaddata/Setting.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/UIUtilWidgets.h"
#include "module/manager/PlayerHeadManager.h"
#include "module/modules/SettingModule/HeadPortrait.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MODULE(UploadPhotoModule)

namespace {

constexpr Size WindowSize{400, 320};
constexpr float Radius = 37.5f;
constexpr int Pause = 10000; // milliseconds: a photo takes its time

} // namespace

void UploadPhotoModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _image = loadData.as<UploadPhotoData>().image;
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    the<UIManager>().addUIShowEffect(_root.get(), {this, &UploadPhotoModule::onClose});
    _root->add<Window>(WindowSize, "", WindowType::SecondLevel)->onClose({this, &UploadPhotoModule::onClose});
    _root->add<Label>(L("geng_huan_tou_xiang"), 24.f, Palette::COLOR_NEW_5)->pos(0, WindowSize.height / 2 - 25);
    _root
        ->add<HeadPortrait>(
            Radius, the<PlayerHeadManager>().showPhoto(_image),
            UIUtil::getPictureFrame(the<RoleManager>().getPlayerId(), false, human ? human->getCareer() : 1))
        ->pos(0, 25);
    pushTextureKey(_image);
    _root->add<Button>(UIUtil::YELLOW_FLOWER, L("upload"))
        ->clickInterval(Pause)
        ->pos(0, -95)
        ->onTap({this, [this] { the<PlayerHeadManager>().upload(_image); }});
}

// Only the photo that is his portrait stays on the device.
void UploadPhotoModule::onClose() {
    closeSelf();
    the<PlayerHeadManager>().keepOnlyPortrait();
}

} // namespace zk
