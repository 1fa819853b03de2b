/*
 * Lets the player choose between taels and gold and reports the choice through the callback in the
 * load data. The two check boxes behave as one choice: a change of either goes through choose,
 * which sets both boxes and _selectIndex together. An answer from the server can also move the
 * choice to gold once the tael inspirations are used up. Neither Cancel nor Confirm closes the
 * window here; only its own close button does.
 */
#include "core/Language.h"
#include "engine/CheckBox.h"
#include "loaddata/Copy.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "protocol/CopyRoom.h"

namespace zk {
namespace {

// Cancel and Confirm are the tags told to the callback. Taels and Gold are the choices told with
// them, and less one they are also the places in _boxes.
constexpr int Cancel = 1, Confirm = 2, Taels = 1, Gold = 2, MostTaelInspires = 5;
constexpr std::string_view Off = "#common2plist/tongyong_gouxuankuang.png", On = "#common2plist/tongyong_gouxuan.png";
constexpr Color NoteGreen{13, 119, 63};

// Asks how the player wants to pay for more damage. What follows is up to whoever has opened it.
class InspireTipsModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&InspireTipsModule::onInspired, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData.as<InspireTipsData>();
        NodeUtil::newShield(_root.get());
        auto* window = _root->add<Window>(Size{440, 320}, "copy_new_guwu", WindowType::SecondLevel);
        window->onClose({this, &InspireTipsModule::closeSelf});
        window->add<Label>(L("copy_new_meiciguwu"), 20.f, Palette::COLOR_NEW_5)->pos(0, 82);
        addBox(window, Taels, "copy_new_tongqianguwu", _data.taelTxt, 40);
        addBox(window, Gold, "copy_new_yuanbaoguwu", _data.goldTxt, -4);
        window->add<Label>(L("boss_youxianxiaohaobangyuan"), 18.f, NoteGreen)->pos(0, -44);
        addButton(window, UIUtil::BLUE, "dailyactivity_quxiao", Cancel, -80);
        addButton(window, UIUtil::YELLOW_FLOWER, "dailyactivity_queding", Confirm, 80);
        // Runs after both addBox calls, as choose touches both boxes. A default other than 1 or 2
        // becomes 0, which leaves both boxes empty.
        choose(_data.defaultIndex == Taels || _data.defaultIndex == Gold ? _data.defaultIndex : 0);
    }

private:
    void addBox(Node* window, int index, std::string_view label, const std::string& price, float y) {
        auto* box = window->add<CheckBox>(Off, On, L(label))->labelColor({78, 96, 112})->anchor(0, .5f)->pos(-170, y);
        // The new state of the box is ignored. Tapping the chosen box again chooses it once more,
        // so a tap cannot clear the choice.
        box->onChange({this, [this, index](bool, CheckBox*) { choose(index); }});
        _boxes[index - 1] = box;
        window->add<Sprite9>("#common2plist/tongyong_jinbiwenzidi.png", Size{130, 28})->pos(100, y);
        window->add<Label>(price, 18.f, Palette::COLOR_NEW_12)->pos(100, y);
    }
    void addButton(Node* window, const ButtonImages& images, std::string_view label, int tag, float x) {
        window->add<Button>(images, L(label))->size(120, 50)->pos(x, -100)->onTap({this, [this, tag] {
                                                                                       // The callback is copied first, because it may close
                                                                                       // this module and so destroy _data while it is still
                                                                                       // running. Both buttons tell the current choice,
                                                                                       // which is 0 if nothing was chosen, so the receiver
                                                                                       // has to look at the tag and be ready for 0.
                                                                                       Callback<void(int, int)> tell =
                                                                                           _data.callFunc;
                                                                                       tell(tag, _selectIndex);
                                                                                   }});
    }
    void choose(int index) {
        // Without this check, selected would lead back here through onChange with the index of the
        // box being set, also of the one being cleared, and the choice could flip or never settle.
        if (std::exchange(_isChoosing, true)) return; // setting a box tells its change again
        _selectIndex = index;
        for (int i = 0; i < 2; ++i) _boxes[i]->selected(index == i + 1);
        _isChoosing = false;
    }
    void onInspired(const GCGetCopyRoomInspireRsp& inspired) {
        // From the fifth inspiration by taels on, each answer selects gold, whatever was chosen
        // before.
        if (inspired.taelNum >= MostTaelInspires) choose(Gold);
    }

    InspireTipsData _data;
    CheckBox* _boxes[2] = {};
    // 0 for none, otherwise Taels or Gold.
    int _selectIndex = 0;
    bool _isChoosing = false;
};

} // namespace
ZK_MODULE(InspireTipsModule)
} // namespace zk
