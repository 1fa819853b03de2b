/*
 * Shows the runes that a tower floor has unlocked, with a button to confirm, and can also close by
 * itself. The button and the timer both end in onClose, which runs the opener's callback and then
 * closes the module. The timer is kept under a fixed name and has to go with the module, so
 * doUnLoad and dispose both remove it.
 */
#include "engine/Button.h"
#include "engine/Sprite.h"
#include "loaddata/Copy.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/RunesCells.h"
#include "module/util/UIUtil.h"

namespace zk {
namespace {

constexpr std::string_view CloseTimer = "UnLockRuneModule.AUTO_CLOSE_TIME";

// A floor of the rune tower has unlocked a rune.
class UnLockRuneModule : public UIModule {
public:
    void dispose() override {
        the<SchedulerCaller>().removeCaller(CloseTimer);
        UIModule::dispose();
    }

protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData.as<CopyUnLockRuneData>();
        the<UIManager>().addUIShowEffect(_root.get(), {});
        _root->z(1); // the floor's result comes with it
        _root->add<Sprite9>("image/fubentongguan_di.png", Size{818, 300});
        _root->add<Sprite>("word/fushita_zi_jiesuoxinfuwen.png")->pos(0, 112);
        _root->add<Sprite>("image/fushita_guanghuan.png")->pos(0, 10);
        std::map<int, Ref<ItemData>> runes;
        // Cells are keyed from 1: size() is read before operator[] inserts the entry, so three
        // runes get the keys 1, 2 and 3.
        for (ItemId rune : _data.runeData) runes[int(runes.size()) + 1] = new ItemData(rune);
        // The max below keeps the layout at one cell or more even when no rune came.
        _root->add<RunesCells>(RunesOptions{.noShowName = true, .showTips = true})
            ->setLayoutData(1, std::max(1, int(runes.size())), {})
            ->setItemDatas(runes)
            ->rendCells()
            ->anchor(.5f, .5f)
            ->pos(0, 10);
        _root->add<Button>(UIUtil::YELLOW, "确认")
            ->size(150, 55)
            ->pos(0, -108)
            ->onTap({this, &UnLockRuneModule::onClose});
        the<SchedulerCaller>().addCaller(CloseTimer, {this, &UnLockRuneModule::onClose}, 1, _data.closeTime);
    }
    void doUnLoad(const Data& loadData) override {
        the<SchedulerCaller>().removeCaller(CloseTimer);
        UIModule::doUnLoad(loadData);
    }

private:
    void onClose() {
        // The callback may itself close this module. The extra reference keeps the object alive
        // until closeSelf() has run, and the copy keeps the callback whole while it is running.
        Ref<UnLockRuneModule> held = this;
        Callback<void()> tell = _data.callback;
        tell();
        closeSelf();
    }

    CopyUnLockRuneData _data;
};

} // namespace
ZK_MODULE(UnLockRuneModule)
} // namespace zk
