#pragma once
#include "core/Language.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/common/activity/HeadedPage.h"
#include "state/activity/RedPacketManager.h"

namespace zk {

// A page of the red-packet weekend. Its head leads to the rules and counts down to the end of the prizes for logging
// in. Others go on meanwhile, so it asks at each showing.
class RedPacketPage : public HeadedPage {
public:
    explicit RedPacketPage(Node* container) : HeadedPage(container) {
        _head->title("word/yurenhongbao_beijingdi2.png");
        _head->timeText(L("redpacket__countdown") + "%s");
        _head->button(L("consumerank_huodongxiangqing"),
                      {this, [] { the<ModuleManager>().openOrTell(HelpInfoData{{L("redpacket_rule")}}); }});
    }
    void hidePage() override {
        HeadedPage::hidePage();
        askAgain();
    }

protected:
    void draw() override {
        HeadedPage::draw();
        if (std::int64_t end = the<RedPacketManager>().getWeekLoginDataInfo().closeTime; end > 0)
            _head->until(double(end));
    }
};

} // namespace zk
