/*
 * Shows the rewards of one group in a small window and lets the player take them. The caller hands
 * over the title, the rewards and whether the button is grey; only the group id is kept, for the
 * request that onTake sends.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Copy.h"

namespace zk {

// The reward for a group of story copies.
class CopyRewardModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto data = loadData.as<CopyRewardData>();
        _groupId = data.groupId;
        auto* window =
            _root->add<Window>(Size{370, 290}, "word/juqingfuben_zi_lingqujiangli.png", WindowType::SecondLevel);
        window->onClose({this, &CopyRewardModule::onClose});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{335, 130})->pos(0, 14);
        window->add<Label>(data.title, 20, Palette::COLOR_NEW_6)->pos(0, 56);
        // The row may be 310 wide at most, which keeps it within the plate of 335 behind it.
        window->add<RewardRow>(RewardRowOptions{.most = 20, .mostWidth = 310})->show(data.rewards)->pos(0, -4);
        window->add<Button>(UIUtil::YELLOW_FLOWER, L("CopyRewardModule_getGift"))
            ->size(150, 54)
            ->pos(0, -90)
            ->grey(data.isGray)
            ->onTap({this, [this](Node*) { onTake(); }});
        the<UIManager>().addUIShowEffect(_root.get(), {this, &CopyRewardModule::onClose});
    }

private:
    // Closes at once without waiting for an answer, so whatever the server replies has to be
    // handled outside this window.
    void onTake() {
        the<MsgManager>().request(CGPlotCopyRewardReq{_groupId});
        onClose();
    }

    int _groupId = 0;
};
ZK_MODULE(CopyRewardModule)

} // namespace zk
