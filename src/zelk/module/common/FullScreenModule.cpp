#include "module/common/FullScreenModule.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "module/UIManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {
namespace {

constexpr ButtonImages TabImages{"#common2plist/tab_but_a_normal.png", "#common2plist/tab_but_a_pressed.png"};
constexpr std::string_view NameBack = "#common2plist/tongyong_yeqianwenzidi.png";
constexpr Size TabButton{98, 94};
constexpr Point TitlePlace{-253, 291}, CloseInset{57, 93}, ColumnPlace{551, -23};
constexpr float TabGap = 100, MostHeight = 525;

} // namespace

void FullScreenModule::build() {
    UIModule::build();
    auto* shield = _root->add<Node>()->size(the<Scene>().size())->anchor(.5f, .5f);
    shield->onTouch({this, [](const TouchEvent&) {}});
    _fullScreenBg = _root->add<Sprite>("image/tongyong_quanpingdi.png")->size(the<Scene>().size());
    _root->add<Sprite9>("#common2plist/tongyong_yeqiandi.png")->pos(551, -50);
    std::string_view title = titleName();
    if (title.ends_with(".png")) _root->add<Sprite>(title)->pos(TitlePlace)->z(10);
    else _root->add<Label>(textOrKey(title), 30)->outline({59, 36, 9, 255}, 1.5f)->pos(TitlePlace)->z(10);
    _root->add<Button>("#common2plist/cm_but_guanbi_normal.png")
        ->pos(the<Scene>().size().width / 2 - CloseInset.x, the<Scene>().size().height / 2 - CloseInset.y)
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
    _fullScreenBg->picture(background)->scaleX(the<Scene>().size().width / 960);
    pushTextureKey(background);
}

void FullScreenModule::createListBtn(std::vector<SideButton> buttons) {
    _sideButtons = std::move(buttons);
    _btns.clear();
    if (_btnList) _btnList->remove();
    float height = std::min(MostHeight, float(_sideButtons.size()) * TabGap);
    _btnList = _root->add<ListView>(Size{120, height}, TabGap)->anchor(.5f, .5f)->pos(ColumnPlace)->z(1);
    for (const SideButton& side : _sideButtons) {
        Ref<Node> row = new Node;
        row->size(120, TabGap);
        auto* button = row->add<Button>(TabImages)->size(TabButton)->pos(60, TabGap / 2)->tag(side.tag);
        button->swallow(false);
        button->onTap({this, [this, tag = side.tag] { onSelected(tag); }});
        if (!side.word.empty())
            button->add<Sprite>(NameBack)->name("nameBg")->pos(TabButton.width / 2, 20)->visible(false);
        if (!side.icon.empty()) button->add<Sprite>(side.icon)->name("icon")->scale(.8f)->pos(TabButton.width / 2, 58);
        if (!side.word.empty()) button->add<Sprite>(side.word)->name("word")->pos(TabButton.width / 2, 20);
        if (!side.text.empty()) button->text(side.text);
        _btns.push_back(button);
        _btnList->append(row.get());
    }
    _btnList->toStart();
    checkLeftBtnlistRedWidget();
}

void FullScreenModule::updateSelectBtn(int tag) {
    for (std::size_t i = 0; i < _btns.size(); ++i) {
        const SideButton& side = _sideButtons[i];
        bool chosen = side.tag == tag;
        _btns[i]->enabled(!chosen);
        if (Node* back = _btns[i]->child("nameBg")) back->visible(chosen);
        if (auto* icon = _btns[i]->child<Sprite>("icon"))
            icon->picture(chosen && !side.iconOn.empty() ? side.iconOn : side.icon);
        if (auto* word = _btns[i]->child<Sprite>("word"))
            word->picture(chosen && !side.wordOn.empty() ? side.wordOn : side.word);
    }
}

void FullScreenModule::checkLeftBtnlistRedWidget() {
    for (std::size_t i = 0; i < _btns.size(); ++i) {
        bool on = _sideButtons[i].checkRed && _sideButtons[i].checkRed();
        bool was = _btns[i]->child(UIUtil::RedDotName) != nullptr;
        UIUtil::updateObjRedWid(_btns[i].get(), on, Point{36, 34});
        if (on && !was)
            _btns[i]->child(UIUtil::RedDotName)->run(sequence({scaleTo(.35f, 1.35f), scaleTo(.35f, 1)})->forever());
    }
}

void FullScreenModule::onClose() { the<UIManager>().addUICloseEffect(_moduleName); }

} // namespace zk
