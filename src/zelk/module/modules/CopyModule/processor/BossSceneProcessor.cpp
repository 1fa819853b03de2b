#include "module/modules/CopyModule/processor/BossSceneProcessor.h"

#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "events/Copy.h"
#include "loaddata/Boss.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "state/copy/CopyManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/VipManager.h"
#include "state/world/SkillManager.h"
#include "tables/Boss.h"

namespace zk {

void BossSceneProcessor::askAndEnter(std::string_view alertType, std::string question, std::function<void()> goOn) {
    the<AlertManager>().showAlert({.alertType = alertType,
                                   .content = std::move(question),
                                   .finishHandler = {this,
                                                     [goOn = std::move(goOn)](AlertMode answer) {
                                                         if (answer == AlertMode::YES) goOn();
                                                     }},
                                   .yesLabel = L("tips_sure"),
                                   .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
}

namespace {

// Bosses that tire the player out, and give a score that is limited by the day.
class Processor53 : public BossSceneProcessor {
public:
    bool checkEnterCdt(const CopyEntry& entry, const EnterFunc& enterFunc) override {
        int most = the<CopyManager>().getBossOtherCfg().fatigue2MaxValue;
        if (most <= 0 || the<RoleManager>().getProp(RoleProp::fatigueSecondValue) < most) return enterFunc(entry);
        askAndEnter("boss_53_pilaoyiman", L("boss_pilaoyiman"), [=, this] { checkScore(entry, enterFunc); });
        return false;
    }
    void checkScore(const CopyEntry& entry, const EnterFunc& enterFunc) {
        if (entry.leftScore) return void(enterFunc(entry));
        askAndEnter("boss_53_jifenbuzu", L("boss_jinrujifenbuzu"), [=] { enterFunc(entry); });
    }

    // Who has died too often waits longer for the way back.
    ReliveData getReliveData(const GCPlayerDeadNotify& death) override {
        constexpr int Worst = 5, Wait = 30;
        ReliveData data = BaseProcessor::getReliveData(death);
        const auto& buffs = the<SkillManager>().getBuffList();
        auto tired = buffs.find(the<CopyManager>().getBossOtherCfg().playerDieBuffId);
        if (tired == buffs.end() || tired->second.overlayCount != Worst) return data;
        data.reliveList[1].btnGray = true;
        data.reliveList[1].greyTime = Wait;
        data.reliveList[1].txtMap = {{.text = L("boss_fuhuopilaozhong"), .size = 18, .color = "ff0000"}};
        return data;
    }

protected:
    void registerAll(bool isRegister) override { registerCmd(&Processor53::onRelive, isRegister); }

private:
    // It tells all types that somebody is back.
    void onRelive(const GCPlayerReliveRsp&) {
        if (&current() != this) return;
        the<EventManager>().dispatchEvent(EventName::LOCK_AND_WAIT_TIME,
                                          CopyWaitEvent{5, "word/jizhanboss_zi_chongxinjinruzhandou.png"});
    }
};

// The home of bosses, free from a VIP level on and for money from a lower one.
class Processor54 : public BossSceneProcessor {
public:
    bool checkEnterCdt(const CopyEntry& entry, const EnterFunc& enterFunc) override {
        const BossNewSceneConfig* scene = require<BossNewSceneConfig>().find(entry.worldId);
        int vip = the<VipManager>().getVipLevel();
        if (!scene || vip >= scene->freeVipLevel) return enterFunc(entry);
        if (vip < scene->minVipLevel) {
            the<ModuleManager>().openOrTell(ConsumerGuideData{.openType = 3});
            return false;
        }
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(entry.worldId);
        askAndEnter("boss_54_buzumianfeiviptishi",
                    L("boss_buzuvipjinru", scene->freeVipLevel, scene->costMoney.amount, copy ? copy->name : ""),
                    [=, this] { checkGold(entry, enterFunc, scene->costMoney); });
        return false;
    }
    void checkGold(const CopyEntry& entry, const EnterFunc& enterFunc, const Price& cost) {
        GameUtil::checkGoldEnough({.needGoldCount = cost.amount,
                                   .useBind = cost.currency == RoleProp::bindGold,
                                   .finishHandler = {this, [=](AlertMode answer) {
                                                         if (answer == AlertMode::YES) enterFunc(entry);
                                                     }}});
    }
};

// The forbidden land, which takes a pass.
class Processor55 : public BossSceneProcessor {
public:
    bool checkEnterCdt(const CopyEntry& entry, const EnterFunc& enterFunc) override {
        auto& copies = the<CopyManager>();
        const CopyConfig* copy = copies.getCopyCfg(entry.worldId);
        const CopyProgress* progress = copies.getCopyItem(entry.worldId);
        std::size_t entries = std::size_t(progress ? std::max(0, progress->times) : 0);
        if (!copy || entries >= copy->ticket.size()) {
            the<TipsWordManager>().showKey("boss_ruchangquanbuzu");
            return false;
        }
        CopyEntry paid = entry;
        paid.autoBuy = 1;
        const ItemCount& ticket = copy->ticket[entries];
        int held = the<BagManager>().getItemCount(ticket.itemId);
        if (held >= ticket.count) return enterFunc(paid);
        int missing = int(ticket.count) - held;
        the<ModuleManager>().openOrTell(
            BossItemTipsData{.itemId = ticket.itemId,
                             .bagCount = held,
                             .count = int(ticket.count),
                             .txt = L("boss_tiaozhanmanhuangjingdi"),
                             .countTxt = L("boss_xuyaoxiaohaotongxingzheng", ticket.count),
                             .priceTxt = L("boss_kexiaohaojinru", missing * copies.getBossOtherCfg().price),
                             .callback = {this, [=] {
                                              enterFunc(paid);
                                              the<ModuleManager>().close(BossItemTipsData::key);
                                          }}});
        return false;
    }
};

// Their files would hold nothing else.
constexpr std::string_view Folder = "zelk/module/modules/CopyModule/processor/";
const ClassEntry Of53(std::string(Folder) + "Processor53.cpp", []() -> Object* { return new Processor53; }),
    Of54(std::string(Folder) + "Processor54.cpp", []() -> Object* { return new Processor54; }),
    Of55(std::string(Folder) + "Processor55.cpp", []() -> Object* { return new Processor55; });

} // namespace
} // namespace zk
