#include "module/modules/SettingModule/SettingHeadModule.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/UIUtilWidgets.h"
#include "module/manager/AlertManager.h"
#include "module/manager/PlayerHeadManager.h"
#include "module/modules/SettingModule/HeadPortrait.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MODULE(SettingHeadModule)

namespace {

constexpr Size WindowSize{540, 540}, Section{480, 34}, Choice{120, 100};
constexpr float Radius = 42, FirstX = -105, SecondX = 105;
constexpr float OwnY = 155, PhotoY = 75, FrameY = -88, BelowTitle = 68, BelowChoice = 60;
constexpr int Pause = 3000; // milliseconds between two taps on a choice
constexpr std::string_view Question = "setNormalFrameImage";

int career() {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    return human ? human->getCareer() : 1;
}

} // namespace

void SettingHeadModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::UPDATA_PLAYER_HEADER, &SettingHeadModule::onHeader, isRegister);
}

void SettingHeadModule::build() {
    PlayerId player = the<RoleManager>().getPlayerId();
    _root->add<Window>(WindowSize, "touxiang_set_xiang", WindowType::SecondLevel)
        ->onClose({this, &SettingHeadModule::closeSelf});
    _root->add<Label>(L("wo_de_tou_xiang"), 20.f, Palette::COLOR_NEW_5)->anchor(1, .5f)->pos(-80, OwnY);
    _own = _root
               ->add<HeadPortrait>(Radius, UIUtil::getPlayerHead(player, false, career()),
                                   UIUtil::getPictureFrame(player, false, career()))
               ->pos(0, OwnY);

    addSection("set_tou_xiang", PhotoY);
    addChoice(new RoundPicture(UIUtil::getPlayerHead(player, true, career()), Radius), {FirstX, PhotoY - BelowTitle},
              "mo_ren_tou_xiang", &SettingHeadModule::onUsualPhoto);
    addChoice(new Sprite("image/shezhi_zhaopian.png"), {SecondX, PhotoY - BelowTitle}, "cong_xiang_ce_xuan_ze",
              &SettingHeadModule::onAlbum);
    addSection("set_tou_xiang_kuang", FrameY);
    addChoice((new Sprite(UIUtil::getPictureFrame(player, true, career())))->scale(.9f), {FirstX, FrameY - BelowTitle},
              "mo_ren_tou_xiang_kuang", &SettingHeadModule::onUsualFrame);
    addChoice(new Sprite("image/shezhi_shezhitouxiangkuang.png"), {SecondX, FrameY - BelowTitle},
              "geng_huan_tou_xiang_kuang", &SettingHeadModule::onFrames);
}

void SettingHeadModule::addSection(std::string_view title, float y) {
    _root->add<Sprite9>("#common2plist/tongyong_biaotilan_b.png", Section)->pos(0, y);
    _root->add<Label>(L(title), 18.f, Palette::COLOR_NEW_5)->pos(0, y);
}

void SettingHeadModule::addChoice(Node* shown, Point at, std::string_view label, void (SettingHeadModule::*onTap)()) {
    auto* button = _root->add<Button>("image/cm_null.png")->size(Choice)->pos(at)->name(label)->clickInterval(Pause);
    button->addChild(shown->pos(Choice.width / 2, Choice.height / 2));
    button->onTap({this, onTap});
    _root->add<Label>(L(label), 16.f, Palette::COLOR_NEW_5)->pos(at - Point{0, BelowChoice});
}

void SettingHeadModule::ask(std::string_view question, Callback<void(AlertMode)> onAnswer) {
    the<AlertManager>().showAlert(
        {.alertType = Question, .content = L(question), .finishHandler = std::move(onAnswer), .size = {440, 240}});
}

void SettingHeadModule::onUsualPhoto() {
    if (!the<PlayerHeadManager>().checkCanChange()) return;
    ask("she_ding_mo_ren_tou_xiang", {this, [](AlertMode answer) {
                                          if (answer == AlertMode::YES)
                                              the<PlayerHeadManager>().reqModifyHeadNameData("");
                                      }});
}

void SettingHeadModule::onAlbum() { the<PlayerHeadManager>().changeSelfPhoto(); }

void SettingHeadModule::onUsualFrame() {
    ask("she_ding_mo_ren_tou_xiang_kuang", {this, [](AlertMode answer) {
                                                if (answer == AlertMode::YES)
                                                    the<PlayerHeadManager>().reqModifyUseHeadData(0);
                                            }});
}

void SettingHeadModule::onFrames() { the<ModuleManager>().open("changeFrame"); }

void SettingHeadModule::onHeader(const PlayerHeaderEvent& changed) {
    if (changed.playerId != the<RoleManager>().getPlayerId()) return;
    _own->photo(UIUtil::getPlayerHead(changed.playerId, false, career()));
    _own->frame(UIUtil::getPictureFrame(changed.playerId, false, career()));
}

} // namespace zk
