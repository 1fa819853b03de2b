/*
 * Builds a small window with a line of text, a row of dropped items, a second line and a button to
 * close it. The caller may give his own texts and sizes; the rest is laid out at fixed places.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/RichText.h"
#include "loaddata/Boss.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"

namespace zk {

// Somebody has killed a boss, and this is what it has dropped.
class FlyBossBeKilledAlertModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Starts from an empty root, so that nothing from an earlier loading stays below the new
        // window.
        _root->removeChildren();
        auto data = loadData.as<FlyBossBeKilledAlertData>();
        _root->add<Window>(Size{480, 260}, "", WindowType::SpecialLevel,
                           WindowOptions{.showContentBg = true, .offHeight = 78});
        // The caller's text goes before the standard one, which is filled with the name from the
        // data.
        addLine(data.text1.empty() ? L("copy_tips_beijishadiaoluo", data.name) : data.text1, data.size1, 92);
        std::vector<Reward> drops;
        // The data holds bare ids, so each becomes a reward with a count of 1, and an id listed
        // twice is shown twice.
        for (ItemId item : data.itemList) drops.push_back({item, 1, 0});
        _root->add<RewardRow>(RewardRowOptions{.step = 80, .mostWidth = 440})->show(drops)->pos(0, 32);
        addLine(data.text2.empty() ? L("copy_tips_beijishadiaoluo2") : data.text2, data.size2, -28);
        auto* ok = _root->add<Button>(UIUtil::GREEN)->size(140, 50)->pos(0, -90);
        ok->face("word/haoyou_zi_queding.png")->onTap({this, [this] { onClose(); }});
        the<UIManager>().addUIShowEffect(_root.get(), {this, &FlyBossBeKilledAlertModule::onClose});
    }

private:
    void addLine(std::string_view text, int size, float y) {
        _root->add<RichText>(text, float(size), Palette::COLOR_NEW_5)->anchor(.5f, .5f)->pos(0, y);
    }
};

ZK_MODULE(FlyBossBeKilledAlertModule)

} // namespace zk
