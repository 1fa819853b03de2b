/*
 * Shows a window with the rules, a confirm button and a checkbox, and enters the copy whose id
 * came with the load data. Only the confirm button stores the checkbox, sends MAP_ENTER_WORLD and
 * closes the hall; closing the window in another way does none of this. doLoad sets the _copyId
 * and _never that onSure reads.
 */
#include "core/Language.h"
#include "device/SysUtils.h"
#include "engine/CheckBox.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/util/Palette.h"

namespace zk {

// Tells the rules of the rune tower before the player enters it.
class CopyRunePopTips : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _copyId = loadData.as<CopyRunePopTipsData>().copyId;
        the<UIManager>().addUIShowEffect(_root.get(), {this, &CopyRunePopTips::onClose});
        auto* window = _root->add<Window>(Size{440, 265}, "", WindowType::SpecialLevel);
        window->onClose({this, &CopyRunePopTips::onClose});
        window->add<Sprite9>("image/tongyong_baidiban.png", Size{420, 150})->pos(0, 44);
        window->add<RichText>(L("rule_fight_tip"), 20, Palette::COLOR_NEW_5)
            ->wrap(390)
            ->lineSpacing(5)
            ->anchor(.5f, .5f)
            ->pos(0, 44);
        window->add<Button>(UIUtil::GREEN, "确定")
            ->size(140, 50)
            ->pos(-70, -82)
            ->onTap({this, &CopyRunePopTips::onSure});
        _never = window->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png",
                                       "永不再显示");
        _never->labelColor(Palette::COLOR_NEW_5)->pos(52, -82);
    }
    void doUnLoad(const Data& loadData) override {
        _never = nullptr;
        UIModule::doUnLoad(loadData);
    }

private:
    // The checkbox is read before onClose, because unloading clears _never. The choice is written
    // as text whether the box is ticked or not, so confirming with an empty box replaces an
    // earlier "true" with "false".
    void onSure() {
        the<SysUtils>().setStringForKey("CopyRunePopTips", _never->selected() ? "true" : "false");
        the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, EnterWorldEvent{.worldId = _copyId});
        CopyHall::close();
        onClose();
    }

    Ref<CheckBox> _never;
    int _copyId = 0;
};
ZK_MODULE(CopyRunePopTips)

} // namespace zk
