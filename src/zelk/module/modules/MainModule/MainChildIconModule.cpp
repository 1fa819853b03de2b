/*
 * Shows borrowed icons in a box beside a given point, over a clear layer that closes the module
 * when tapped. doLoad moves the icons into the box, doUnLoad detaches them again, and in between
 * the side notices give way.
 */
#include "module/modules/MainModule/MainChildIconModule.h"

#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "loaddata/Main.h"
#include "module/common/window/SideNotice.h"

namespace zk {

ZK_MODULE(MainChildIconModule)

namespace {

constexpr int InRow = 3;
constexpr float Across = 85, Down = 92, Padding = 20, ArrowGap = 4, Edge = 8;

} // namespace

void MainChildIconModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const auto& data = loadData.as<MainChildIconData>();
    _root->pos(0, 0)->pin(0, 0)->z(1000);
    _root->add<ColorLayer>(Color{0, 0, 0, 0})
        ->pos(the<Scene>().centre())
        ->pin(.5f, .5f)
        ->onTap({this, &MainChildIconModule::closeSelf});
    _lent = data.iconList;
    int count = int(_lent.size()), columns = std::min(count, InRow), rows = (count + InRow - 1) / InRow;
    // Four icons make 3 columns and 2 rows: 3 * 85 + 20 = 275 wide and 2 * 92 + 10 = 194 high.
    Size box{float(columns) * Across + Padding, float(rows) * Down + Padding / 2}, screen = the<Scene>().size();
    bool above = data.where == 1;
    // The box is centred on the point but stays 8 away from both sides, while the arrow keeps to
    // the point itself. The clamp needs a screen at least 16 wider than the box.
    float left = std::clamp(data.pos.x - box.width / 2, Edge, screen.width - box.width - Edge);
    float bottom = above ? data.pos.y + ArrowGap : data.pos.y - box.height - ArrowGap;
    auto* ground = _root->add<Sprite9>("#common2plist/jishou_xialakuang.png", box)->anchor(0, 0)->pos(left, bottom);
    ground->onTouch({this, [](const TouchEvent&) {}});
    auto* arrow = _root->add<Sprite>("#common2plist/jishou_xialakuangjiantou.png")
                      ->pos(data.pos.x, above ? bottom : bottom + box.height)
                      ->z(1);
    if (above) arrow->flip(false, true);
    for (int i = 0; i < count; ++i) {
        Node* icon = _lent[std::size_t(i)].get();
        // An icon may still be on its way in its bar; a running move would carry it off its new
        // place.
        icon->stopActions();
        icon->pos(Padding / 2 + (float(i % InRow) + .5f) * Across, box.height - float(i / InRow + 1) * Down + 16);
        ground->addChild(icon);
    }
    SideNotice::giveWay(true);
}

void MainChildIconModule::doUnLoad(const Data& loadData) {
    SideNotice::giveWay(false);
    // The list is emptied first, while the exchanged copy holds the icons until each one is
    // detached.
    for (const Ref<Node>& icon : std::exchange(_lent, {})) icon->detach();
    UIModule::doUnLoad(loadData);
}

} // namespace zk
