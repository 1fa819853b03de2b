/*
 * Builds a window for a list of titled texts and turns its pages with two arrows. Loading copies
 * the list, creates the empty window and then calls show, which the arrows use as well and which
 * alone fills in the text and decides which arrows can be seen.
 */
#include "module/modules/MainModule/HelpListModule.h"

#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/util/Palette.h"

#include <charconv>

namespace zk {

ZK_MODULE(HelpListModule)

namespace {

constexpr Size WindowSize{600, 350}, Back{580, 330}, View{510, 250};
constexpr float TitleY = 140, ViewY = -14, ArrowX = 292;

} // namespace

void HelpListModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _data = loadData.as<HelpListData>();
    createPage();
    // With the index of an earlier load still in place, show could take the text for the current
    // one and leave the new window empty.
    _index = 0;
    show(_data.index);
}

void HelpListModule::createPage() {
    NodeUtil::newShield(_root.get(), {this, &HelpListModule::closeSelf});
    auto* window = _root->add<Window>(WindowSize, "", WindowType::SpecialLevel);
    window->onClose({this, &HelpListModule::closeSelf});
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Back);
    window->add<Sprite>("#common2plist/tongyong_biaotilan_c.png")->pos(0, TitleY);
    _title = window->add<Label>("", 20, Palette::COLOR_NEW_5)->pos(0, TitleY);
    _view = window->add<ScrollView>(View)->anchor(.5f, .5f)->pos(0, ViewY);
    _body = _view->content()->add<RichText>("", 20, Palette::COLOR_NEW_5)->wrap(500)->lineSpacing(7)->anchor(0, 1);
    _body->onLink({this, [this](const LinkEvent& link) {
                       // Stays 0 if the link doesn't start with a number, and linkFunc is then
                       // called with 0.
                       int target = 0;
                       std::from_chars(link.target.data(), link.target.data() + link.target.size(), target);
                       _data.linkFunc(target);
                   }});
    _back = addArrow(window, -1);
    _on = addArrow(window, 1);
}

Button* HelpListModule::addArrow(Node* window, int direction) {
    auto* arrow = window->add<Button>("#common2plist/tongyong_jiantou.png")->pos(ArrowX * float(direction), 0);
    // One picture serves both sides: direction 1 gives a scale of -1 and mirrors it. The arrow
    // stays hidden until show knows the neighbours.
    arrow->scale(float(-direction), 1)->visible(false);
    return arrow->onTap({this, [this, direction] { show(_index + direction); }});
}

void HelpListModule::show(int index) {
    int count = int(_data.list.size());
    // Texts count from 1: of three, index 3 reads list[2] and hides the arrow onward. An index out
    // of range changes nothing.
    if (index == _index || index < 1 || index > count) return;
    _index = index;
    const auto& [title, body] = _data.list[std::size_t(index) - 1];
    _title->text(title);
    _body->set(body);
    _view->toStart();
    _back->visible(index > 1);
    _on->visible(index < count);
}

} // namespace zk
