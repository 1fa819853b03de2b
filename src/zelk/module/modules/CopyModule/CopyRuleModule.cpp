/*
 * Shows a text of rules in a window sized to fit. The text is laid out first, because its wrapped
 * height sets the size of both the frame and the plate, which are added after it.
 */
#include "module/modules/CopyModule/CopyRuleModule.h"

#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/common/NodeUtil.h"
#include "module/util/Palette.h"

namespace zk {

ZK_MODULE(CopyRuleModule)

namespace {

constexpr float Margin = 30, PlateY = -20;
constexpr Size AroundText{55, 120}, PlateAroundText{20, 45};

} // namespace

void CopyRuleModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    auto data = loadData.as<CopyRuleData>();
    // A width of 0 or less means the usual 500. The frame is then 555 wide and the plate 520; a
    // text 200 high makes them 320 and 245 high.
    float width = data.ruleWidth > 0 ? float(data.ruleWidth) : 500;
    auto* text = _root->add<RichText>(data.rule, 20, Palette::COLOR_NEW_5)->wrap(width)->lineSpacing(10);
    text->anchor(0, .5f)->pos(Margin - (width + 40) / 2, PlateY)->z(2);
    // The function is copied into the handler, since data is gone once loading ends.
    if (data.linkFunc) text->onLink({this, [onLink = data.linkFunc](const LinkEvent& event) { onLink(event.target); }});

    Size frame{width + AroundText.width, text->height() + AroundText.height};
    NodeUtil::newBgLevel3(_root.get(),
                          {.size = frame, .title = data.title, .closeFunc = {this, &CopyRuleModule::onClose}});
    Size plate{width + PlateAroundText.width, text->height() + PlateAroundText.height};
    // Lies between the frame and the text, which has z 2; the order of adding alone would not put
    // it there.
    _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", plate)->pos(0, PlateY)->z(1);
}

} // namespace zk
