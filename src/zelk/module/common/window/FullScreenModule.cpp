/*
 * Lays out the common parts of a full-screen module: touch shield, background, title and close
 * button, and on request a column of side buttons. A derived screen gives the title through
 * titleName, may change the background with setData and fills the column with createListBtn. A tap
 * on a button that isn't selected goes to onSelected, and the screen answers with updateSelectBtn.
 * Loading and unloading send SCENE_SLOWLY with true and false as a pair.
 */
#include "module/common/window/FullScreenModule.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "engine/text/WordPicture.h"
#include "events/World.h"
#include "module/common/choice/TabBar.h"

namespace zk {
namespace {

constexpr Point TitlePlace{-253, 291}, ColumnPlace{551, -23}, StripPlace{551, -50};
constexpr float MostHeight = 525, CloseInset = 57, CloseY = 267; // beside the title, also on high screens

} // namespace

void FullScreenModule::build() {
    UIModule::build();
    auto* shield = _root->add<Node>()->fillScreen()->anchor(.5f, .5f);
    shield->onTouch({this, [](const TouchEvent&) {}});
    _fullScreenBg = _root->add<Sprite>("image/tongyong_quanpingdi.png")->fillScreen();
    std::string_view title = titleName();
    // A name ending in .png is added as a picture; anything else is taken as a text or its key and
    // drawn into one.
    auto* shown = title.ends_with(".png") ? _root->add<Sprite>(title)
                                          : _root->add<Sprite>(drawWords(textOrKey(title), "title", 30));
    shown->pos(TitlePlace)->z(10);
    _root->add<Button>("#common2plist/cm_but_guanbi_normal.png")
        ->pos(the<Scene>().size().width / 2 - CloseInset, CloseY)
        ->pin(1, .5f)
        ->z(10000)
        ->onTap({this, &FullScreenModule::onClose});
}

void FullScreenModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
}

void FullScreenModule::doUnLoad(const Data& loadData) {
    UIModule::doUnLoad(loadData);
    the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
}

void FullScreenModule::setData(std::string_view background) {
    if (background.empty()) return;
    // Stretches across only: a screen 1200 wide gives a scale of 1.25, and the height is not
    // adapted here.
    _fullScreenBg->picture(background)->scaleX(the<Scene>().size().width / 960);
    pushTextureKey(background);
}

void FullScreenModule::createListBtn(std::vector<SideButton> buttons) {
    _sideButtons = std::move(buttons);
    std::vector<TabBar::Tab> tabs;
    for (const SideButton& side : _sideButtons)
        tabs.push_back({std::to_string(side.tag),
                        {side.icon, side.iconOn},
                        {side.word.empty() ? side.text : side.word, side.wordOn}});
    auto onTap = [this](const std::string& tag, int) {
        // Tags travel as text because tabs are named by strings. A tap on the marked button is
        // dropped, so the screen isn't shown anew.
        if (tag != _btnList->getSelected()) onSelected(std::stoi(tag));
        return false; // the screen marks what it shows
    };
    // A later call replaces the column but keeps the strip behind it, which would otherwise pile
    // up with each call.
    if (_btnList) _btnList->remove();
    else _root->add<Sprite9>("#common2plist/tongyong_yeqiandi.png")->pos(StripPlace);
    _btnList = _root->add<TabBar>(MostHeight)->onSelect({this, onTap})->loadTabs(std::move(tabs));
    _btnList->pos(ColumnPlace)->z(1);
    checkLeftBtnlistRedWidget();
}

// Needs createListBtn first, since the column doesn't exist before it.
void FullScreenModule::updateSelectBtn(int tag) { _btnList->mark(std::to_string(tag)); }

void FullScreenModule::checkLeftBtnlistRedWidget() {
    // A button without checkRed counts as not red, so its point is cleared.
    for (const SideButton& side : _sideButtons)
        _btnList->setRedPointFun(std::to_string(side.tag), side.checkRed && side.checkRed(), true);
}

} // namespace zk
