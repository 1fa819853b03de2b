#include "module/modules/SettingModule/SettingRows.h"

#include "core/Language.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "state/player/SettingManager.h"

namespace zk::SettingRows {
namespace {

constexpr std::string_view Bar = "#common2plist/tongyong_diban_c.png";
constexpr float TextLeft = 20, HintLeft = 190, SwitchRight = 60;

} // namespace

Node* addRow(ListView* list, std::string_view text, std::string_view hint) {
    Ref<Sprite9> row = new Sprite9(Bar, Row);
    row->add<Label>(text, 20.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(TextLeft, Row.height / 2);
    if (!hint.empty()) row->add<Label>(hint, 16.f, Palette::COLOR_Q_2)->anchor(0, .5f)->pos(HintLeft, Row.height / 2);
    list->append(row.get(), Row);
    return row.get();
}

CheckBox* addSwitch(Node* row, Point at, bool on, OnSwitch onSwitch) {
    return row->add<CheckBox>("image/shezhi_kaiguan_guan.png", "image/shezhi_kaiguan_kai.png")
        ->pos(at)
        ->selected(on)
        ->onChange({row, [onSwitch](bool selected) { onSwitch(selected); }});
}

CheckBox* addBox(Node* row, Point at, std::string_view text, bool on, OnSwitch onSwitch) {
    return row
        ->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png", text, 18.f)
        ->labelColor(Palette::COLOR_NEW_5)
        ->pos(at)
        ->selected(on)
        ->onChange({row, [onSwitch](bool selected) { onSwitch(selected); }});
}

void addAutoFly(ListView* list) {
    Node* row = addRow(list, L("setting_auto_fly"), L("setting_auto_fly_tips"));
    addSwitch(row, {Row.width - SwitchRight, Row.height / 2}, the<SettingManager>().isAutoFly(),
              {row, [] {
                   auto& settings = the<SettingManager>();
                   settings.setAutoFly(!settings.isAutoFly());
                   tell("setting_tips_shezhichenggong");
               }});
}

void tell(std::string_view key) {
    if (std::string text = textOrKey(key); text != key) the<TipsWordManager>().showWord(text);
}

} // namespace zk::SettingRows
