#pragma once
#include "engine/Movie.h"
#include "module/UIModule.h"
#include "protocol/Recharge.h"
#include "tables/Recharge.h"

#include <map>

namespace zk {

class Button;
class Label;
class TabRow;

// What the screens for recharging share: a tab for each gift, what it holds, how much is missing for it, and the button
// that leads to recharging or claims it.
class RechargeGifts : public UIModule {
protected:
    struct Layout {
        Point tabs; // the middle of their left end
        Size tab;
        Point button;
        bool pulses; // red dots of the tabs do
    };
    explicit RechargeGifts(const Layout& layout) : _layout(layout) {}

    virtual void showAwards(const FirstRechargeConfig& gift) = 0;
    virtual void showPictures(int gift, FirstRechargeType type) = 0;
    virtual int tabsOfFirst() const { return 0; } // that a claim of the first gift names

    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;
    void addParts(Node* window); // once

    virtual void onData();
    void selectPage(int gift);
    void updateButton();
    void updateRedPoint();
    void updatePeople();
    static FirstRechargeGift giftOf(int gift);

    // Draws one side's entry.
    void addPicture(Node* side, const ShowPicture& picture);
    void addRole(Node* side, const AwardShow& show);
    void addMovie(Node* side, const AwardShow& show);

    int _gift = 1;

private:
    struct TabWords {
        Label *title, *text;
    };
    void updateTabs();
    void updateProgress();
    void onButton();
    void onGCGetFirstAwardDataRsp(const GCGetFirstAwardDataRsp&) { onData(); }
    void onGCTakeFirstAwardRsp(const GCTakeFirstAwardRsp&);
    void onGCVipTopUpRsp(const GCVipTopUpRsp&);
    void stopMovies();

    Layout _layout;
    TabRow* _tabs = nullptr;
    std::map<int, TabWords> _words; // on them
    Button* _button = nullptr;
    Label *_progress = nullptr, *_people = nullptr;
    FirstRechargeState _shown = FirstRechargeState::kDisable; // by the button
    std::vector<Ref<MoviePlayer>> _players;
};

} // namespace zk
