/*
 * Shows one red packet with the giver's name, the amount and the number of shares, and lets the
 * player grab it or close it. doLoad builds the page from the load data; if that gives a time
 * limit, a timer counts the seconds down and closes the packet at the end. Grabbing sends the
 * request and closes at once, so the outcome is not shown here. Unloading removes the timer.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Boss.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/Boss.h"
#include "protocol/RoleProp.h"

namespace zk {
namespace {

constexpr std::string_view Timer = "boss_gang_gift_update_left_time";
constexpr Size Packet{360, 470};
constexpr Color Edge{97, 11, 11};

// A red packet that somebody hands out to his guild after a boss. The first to open it get a share.
class BossGangGift : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        createPage(loadData.as<BossGangGiftData>());
        the<UIManager>().addUIShowEffect(_root.get(), {}, 229);
    }
    void doUnLoad(const Data& loadData) override {
        // Removed before the base unloads, since the callback writes to a label of this page.
        the<SchedulerCaller>().removeCaller(Timer);
        UIModule::doUnLoad(loadData);
    }

private:
    void createPage(const BossGangGiftData& data) {
        _root->z(1); // a victory may come with it, and ends sooner
        auto* paper = _root->add<Sprite>("image/zhujiemian_hongbaozhi.png");
        paper->onTouch([](const TouchEvent&) { return true; });
        auto word = [this](std::string_view text, float y, float fontSize) {
            return _root->add<Label>(text, fontSize, Palette::COLOR_NEW_12)->outline(Edge)->anchor(.5f, .5f)->pos(0, y);
        };
        _root->add<Sprite>("word/zhujiemian_hongbaodi.png")->pos(0, 176);
        word(GameUtil::getStringByWidth(data.name, 280, 20), 112, 20);
        auto* amount = word(GameUtil::getNumShow(double(data.num)), 62, 28);
        // Placed by the width of the number, so it stays to its left however long that is: a width
        // of 100 puts the icon at -50 - 22 = -72.
        _root->add<Sprite>(GameUtil::getPropIcon(RoleProp::bindGold))->size(34, 34)->pos(-amount->width() / 2 - 22, 62);
        word(L("copy_new_hongbaoshuliang", data.count), 16, 18);
        auto* grab = _root->add<Button>("#common2plist/cm_but_huangsea_normal.png")->size(170, 58)->pos(0, -130);
        // The boss id is copied into the callback, which runs long after the reference to the load
        // data has gone.
        grab->face("word/zhujiemian_zi_kaiqiang.png")->name("grab")->onTap({this, [this, boss = data.bossId] {
                                                                                grabGangGiftClick(boss);
                                                                            }});
        _root->add<Button>(UIUtil::CLOSE)
            ->pos(Packet.width / 2 - 12, Packet.height / 2 - 12)
            ->onTap({this, &BossGangGift::onClose});
        // Without a time limit there is neither label nor timer, and the packet stays until it is
        // grabbed or closed.
        if (data.leftTime <= 0) return;
        _leftTime = data.leftTime;
        _time = word("", -180, 20);
        // Shown right away; the timer changes the text for the first time a second later.
        showTime();
        the<SchedulerCaller>().addCaller(Timer, {this, &BossGangGift::onSecond}, 0, 1);
    }
    void showTime() { _time->text("(" + std::to_string(_leftTime) + ")"); }
    void onSecond() {
        // Starting from 3, the label reads (3), (2), (1), and the packet closes instead of showing
        // (0).
        if (--_leftTime < 1) return closeSelf();
        showTime();
    }
    void grabGangGiftClick(std::uint32_t boss) {
        request(CGGrabBossGangGiftReq{boss});
        closeSelf();
    }

    // Null when there is no time limit; showTime is reached just when there is one.
    Label* _time = nullptr;
    int _leftTime = 0;
};

} // namespace
ZK_MODULE(BossGangGift)
} // namespace zk
