/*
 * Builds the panel once with an empty picture and name; show() then fills both from the row of an
 * activity and can be called again for another one. The welcoming figure hangs on a node of its
 * own, which free() hides whole.
 */
#include "module/common/activity/ActivitySide.h"

#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/activity/ActivityPage.h"
#include "module/util/Palette.h"

#include <algorithm>

namespace zk {
namespace {

constexpr Size PictureSize{276, 150};
constexpr float HostScale = .56f;

} // namespace

ActivitySide::ActivitySide() {
    size(Panel)->anchor(.5f, .5f)->pos((Panel.width - ActivityPage::Wide.width) / 2, 0);
    add<Sprite9>("image/duanzao_ditu.png", Panel)->anchor(0, 0);
    _picture = add<Sprite>()->anchor(1, .5f);
    _picture->pos((Panel.width + PictureSize.width) / 2, Panel.height - PictureSize.height / 2 - 8);
    _name = add<Label>("", 24, Palette::COLOR_Q_9)->pos(Panel.width / 2, Panel.height - PictureSize.height - 36);
    _host = add<Node>()->pos(Panel.width / 2, 0);
    _host->add<Sprite>("image/juese_jiaodi.png")->scale(.8f)->pos(0, 52);
    _host->add<Sprite>("image/hecheng_juese.png")->scale(HostScale)->anchor(.5f, 0)->pos(0, 34);
}

ActivitySide* ActivitySide::free() {
    _host->visible(false);
    return this;
}

ActivitySide* ActivitySide::show(const ActivityConfig& cfg) {
    std::string usual = "image/banner_" + std::to_string(cfg.activityType) + ".png";
    _picture->picture(cfg.title_path.empty() ? usual : cfg.title_path);
    // The picture keeps its shape at a height of 150 and is cut to 276: one of 600 by 150 gets
    // width 600 and shown .46, so its left 54 percent is left out. A narrower one is stretched to
    // 276 and shown whole.
    float width = std::max(PictureSize.width, PictureSize.height * _picture->width() / _picture->height());
    float shown = PictureSize.width / width; // a banner's things lie at its right
    _picture->size(width, PictureSize.height)->part({1 - shown, 0, shown, 1});
    _name->text(cfg.name);
    return this;
}

} // namespace zk
