#pragma once
#include "events/Copy.h"
#include "events/Main.h"
#include "module/UIModule.h"
#include "state/world/WorldManager.h"

namespace zk {

class Button;
class Label;
class Sprite;

// The head of the side panel at the left: it says what the panel shows, lets the player switch it, and opens the screen
// below. What that is follows from the scene: tasks and the team, an activity, or what goes on in a copy.
class MainMinBoxModule : public UIModule {
public:
    static MinBoxStyle makeMinBoxStyleData(int sceneId);
    const std::string& openChild() const { return _child; }

    // The buttons for leaving a copy and for switching what shows; an empty handler leaves the copy.
    void showExitCopyBtn(bool isShow, std::string_view label = "", Callback<void()> callFunc = {});
    struct Exchange {
        MinBoxStyle style{};
        std::string label{};
    };
    void showExchangeBtn(std::vector<Exchange> choices, int current = 1);

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void onSecond();
    void showScene();
    void onStyle(const MinBoxStyle& style);
    void onGuideStyle(const std::string& word);
    void onExpand(bool wasHidden);
    void onMoveMinMap(const HideEvent& event);
    void onExitBtn(const CopyExitBtnEvent& event);
    void apply(const MinBoxStyle& style);
    void showChild(const std::string& key);
    void selectTab(int index);

    MinBoxStyle _style; // of the scene, or as somebody has asked for it
    Ref<Node> _head, _exit;
    Ref<Sprite> _arrow, _title;
    std::array<Ref<Button>, 2> _tabs;
    Ref<Button> _exitButton, _exchange;
    Ref<Label> _exitText;
    std::vector<Exchange> _choices;
    std::string _child, _activity; // what goes on around him, by its panel
    std::string _switched;         // the activity for which he has chosen the other one
    int _selectIndex = 1, _choice = 1;
    bool _isHidden = false, _showsExit = false;
};

} // namespace zk
