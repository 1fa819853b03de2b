#pragma once
#include "base/SecondsLeft.h"
#include "events/Copy.h"
#include "events/Main.h"
#include "module/UIModule.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "tables/Copy.h"

namespace zk {

class Button;

// The side bar inside a copy: its tabs with a panel each, the way out, an arrow that folds all that away, and the
// copy's countdowns. Which panels these are, the rules of the copy tell; they are found by the name of their class.
class CopyInfoModule : public UIModule {
public:
    void dispose() override;
    CopyInfoUI* panel(std::string_view uiName) const; // nothing before its tab has been shown

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    // Seconds that are counted down at a place of the screen.
    struct Countdown {
        std::optional<SecondsLeft> left;
        Ref<Node> view;
        void step() {
            if (left && --*left <= 0) left.reset();
        }
    };

    void onResetInfo();
    void onResetTitles(const CopyTitlesEvent& event);
    void onTimes(const CopyTimesEvent& times);
    void onExitTime(const CopyExitTimeEvent& event) { showExit(event.isShow || hasExit()); }
    void onCopyInfo(const GCGetCopyInfoRsp& state);
    void onMenu(const IconExpandEvent& menu) { _clock->visible(!menu.isShowIcon); } // its icons lie there
    void onSecond(std::int64_t now);

    void readTitles();
    void showTitles();
    static bool hasExit(); // without being asked for it
    void showExit(bool isShown);
    void selectTab(int number);
    void exchange();
    void fold();
    void showPanel(const std::string& uiName);
    void hidePanel(const std::string& uiName);
    void closePanel(std::string_view uiName);
    void closePanels(std::string_view except = {});
    void showCountdown(Countdown& countdown, std::string_view word);
    void showCopyEnd();

    std::map<std::string, Ref<CopyInfoUI>, std::less<>> _panels;
    std::vector<CopyTitle> _titles;
    std::optional<CopyTitle> _exchangeTitle; // takes the place of the first one
    std::optional<GCGetCopyInfoRsp> _state;
    Countdown _start, _leave, _end;
    int _selected = 0;
    bool _isExchanged = false, _isFolded = false, _hangup = false, _hasHungUp = false;

    Node *_content = nullptr, *_line = nullptr, *_clock = nullptr;
    Button *_tabs[2] = {}, *_arrow = nullptr, *_exit = nullptr, *_exchange = nullptr;
};

} // namespace zk
