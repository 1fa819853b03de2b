/*
 * Frames a screen with a stretched background, a title, a close button and a column of side
 * buttons. build() makes the lasting frame once, while setData() and createListBtn() change the
 * picture and the column later and need that frame to exist. A tap on a side button only passes
 * its tag to onSelected(); the look of the buttons changes through updateSelectBtn().
 */
#include "module/common/FullScreenModule.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/ListView.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "engine/text/WordPicture.h"
#include "events/World.h"
#include "module/UIManager.h"
#include "module/common/TabButton.h"

namespace zk {
namespace {

constexpr Point TitlePlace{-253, 291}, CloseInset{57, 93}, ColumnPlace{551, -23};
constexpr float TabGap = 100, MostHeight = 525;

} // namespace

void FullScreenModule::build() {
    UIModule::build();
    auto* shield = _root->add<Node>()->fillScreen()->anchor(.5f, .5f);
    shield->onTouch({this, [](const TouchEvent&) {}});
    _fullScreenBg = _root->add<Sprite>("image/tongyong_quanpingdi.png")->fillScreen();
    _root->add<Sprite9>("#common2plist/tongyong_yeqiandi.png")->pos(551, -50);
    std::string_view title = titleName();
    // A title ending in ".png" is shown as a picture; anything else is drawn as words, from a text
    // or a language key.
    auto* shown = title.ends_with(".png") ? _root->add<Sprite>(title)
                                          : _root->add<Sprite>(drawWords(textOrKey(title), "title", 30));
    shown->pos(TitlePlace)->z(10);
    _root->add<Button>("#common2plist/cm_but_guanbi_normal.png")
        ->pos(the<Scene>().size().width / 2 - CloseInset.x, the<Scene>().size().height / 2 - CloseInset.y)
        ->pin(1, 1)
        ->z(10000)
        ->onTap({this, &FullScreenModule::onClose});
}

void FullScreenModule::doLoad(const Data& loadData) {
    // The base goes first, so the page has been created by the time listeners hear of the opening.
    UIModule::doLoad(loadData);
    the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
}

void FullScreenModule::doUnLoad(const Data& loadData) {
    UIModule::doUnLoad(loadData);
    the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
}

void FullScreenModule::setData(std::string_view background) {
    if (background.empty()) return;
    // The width is stretched against 960, so a screen 1200 wide gives 1.25. An empty name never
    // gets here and leaves the present picture alone.
    _fullScreenBg->picture(background)->scaleX(the<Scene>().size().width / 960);
    pushTextureKey(background);
}

void FullScreenModule::createListBtn(std::vector<SideButton> buttons) {
    _sideButtons = std::move(buttons);
    // _btns and _sideButtons are renewed together, because checkLeftBtnlistRedWidget() pairs them
    // by index.
    _btns.clear();
    if (_btnList) _btnList->remove();
    // Three buttons make a list 300 high; six would need 600 and are held to 525, with the rest
    // reached by scrolling.
    float height = std::min(MostHeight, float(_sideButtons.size()) * TabGap);
    _btnList = _root->add<ListView>(Size{120, height}, TabGap)->anchor(.5f, .5f)->pos(ColumnPlace)->z(1);
    for (const SideButton& side : _sideButtons) {
        Ref<Node> row = new Node;
        row->size(120, TabGap);
        auto* button = row->add<TabButton>(
            BgTab{side.icon, side.iconOn, side.word.empty() ? side.text : side.word, side.wordOn}, true);
        button->tag(side.tag)->pos(60, TabGap / 2);
        // The tag is captured by value, as `side` refers to an entry that the next createListBtn()
        // replaces.
        button->onTap({this, [this, tag = side.tag] { onSelected(tag); }});
        _btns.push_back(button);
        _btnList->append(row.get());
    }
    _btnList->toStart();
    checkLeftBtnlistRedWidget();
}

void FullScreenModule::updateSelectBtn(int tag) {
    // The button with this tag is marked and disabled, the others are freed. A tag that no button
    // has leaves them all unmarked and open to taps.
    for (const Ref<TabButton>& button : _btns) button->choose(button->tag() == tag)->enabled(button->tag() != tag);
}

void FullScreenModule::checkLeftBtnlistRedWidget() {
    for (std::size_t i = 0; i < _btns.size(); ++i)
        _btns[i]->red(_sideButtons[i].checkRed && _sideButtons[i].checkRed(), true);
}

void FullScreenModule::onClose() { the<UIManager>().addUICloseEffect(_moduleName); }

} // namespace zk
