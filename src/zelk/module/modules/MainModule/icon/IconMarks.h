/*
 * Declares the listener that puts other features' marks on the icons of the main view. It holds
 * the module by reference and works on the cells found there, so the icons must have been built
 * for a mark to show.
 */
#pragma once
#include "core/Processable.h"
#include "events/Main.h"
#include "protocol/Player.h"

namespace zk {

class IconCell;
class MainIconModule;
struct MainIcon;

// What other features put on the icons: red dots, numbers, pictures, texts, glows.
class IconMarks : public Processable {
public:
    explicit IconMarks(MainIconModule& bars) : _bars(bars) {}
    void updateIconEffect(IconCell& cell); // plays or ends its glow as its state says
    // Ends a glow that a tap should end; onEffect's glows are not among them.
    void onTapped(MainIcon& icon);

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void onUnload() override;

private:
    void setEffect(int id, int state);
    void showDesc(int id, std::string_view picture);
    void onState(const IconStateEvent& event);
    void onImage(const IconImageEvent& event);
    void onText(const IconTextEvent& event);
    void onNumber(const IconNumberEvent& event);
    void onGuide(const IconGuideEvent& event);
    void onShowIcon(const IconShowEvent& event);
    void onFlight(const ItemFlightEvent& event);
    void onTeamReady(bool ready);
    void onUnloaded(const std::string& moduleName);
    void onPlayerData(const GCPlayerDataUpdata& update);
    template <int Id> void onDesc(bool show);
    // State 2 rather than 1, so that onTapped leaves it alone until the feature itself sends
    // false.
    template <int Id> void onEffect(bool on) { setEffect(Id, on ? 2 : 0); }

    MainIconModule& _bars;
    // Kept so that the next onTeamReady can remove it; null while none is shown.
    Ref<Node> _zuduiPic;
};

} // namespace zk
