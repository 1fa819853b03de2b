#pragma once
#include "events/Main.h"
#include "module/UIModule.h"
#include "module/modules/MainModule/icon/IconSet.h"
#include "module/modules/MainModule/icon/NewFunctionEffect.h"
#include "protocol/Hangup.h"
#include "protocol/Player.h"

namespace zk {

class ActivityIcons;
class Button;
class IconMarks;

// The bars of function icons at the upper right: three rows, two under the map, and one that shows while the menu at
// the bottom is folded. All icons come from the table.
class MainIconModule : public UIModule {
public:
    MainIconModule();
    void dispose() override;

    IconSet& icons() { return *_icons; }
    void updateIconList(bool animated); // lays all rows out
    void updateNewListIcon();
    void showIcon();
    void hideIcon();
    Node* headerDownRow() const { return _headerDownRow.get(); } // under the player's portrait
    NewFunctionEffect& opening() { return *_opening; }
    Point placeOf(const MainIcon& icon) const; // on the screen, also while it doesn't show

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void layOut(int row, Point& next, Point hidden, bool animated); // `next` then is where a further icon goes
    bool hasOwnIconNow(const MainIcon& icon);
    Node* rowNode(int row) const;
    void setFolded(bool folded, bool animated);
    void slideAway(bool away);
    void onIconCallback(int id, Point at);
    void onShowOrHide(bool show);
    void onExpandOrHide(const IconExpandEvent& event);
    void onAllIcons(const std::string& word);
    void onFunctions(const std::string& bar);
    void onClientState(const IconClientStateEvent& event);
    void onStrengthen(bool open);
    void onGuideClick(int id);
    void onGuideEquip();
    void onGuideExit();
    void onOpenStart(int id);
    void onOpenDone();
    void onPlayerData(const GCPlayerDataUpdata& update);
    void updateStall();
    void onEntered();
    bool isCopyAside() const;

    Ref<IconSet> _icons = new IconSet;
    Ref<NewFunctionEffect> _opening = new NewFunctionEffect;
    Ref<IconMarks> _marks;
    Ref<ActivityIcons> _activities;
    Ref<Node> _topRows, _mapDownRows, _hangupRow, _headerDownRow, _red;
    Ref<Button> _tele;      // folds the bars
    bool _isHide = false;   // folded
    bool _isAside = false;  // out of view as a whole
    bool _wasFolded = true; // before they went there
    bool _foldsAgain = false;
    double _lastTap = -10;
};

} // namespace zk
