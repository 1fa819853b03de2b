/*
 * Fills a popup window with one line of text, which names the seconds until the next form takes
 * over, and a horizontal row of the player's forms. The row comes from CopyRuneTowerManager, which
 * turns the answer in the load data into one entry per form. The seconds are written once on load,
 * and nothing here counts them down.
 */
#include "module/modules/CopyModule/ui/AwakeReviveCopyUI.h"

#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "state/copy/CopyRuneTowerManager.h"

namespace zk {
namespace {

constexpr Size Box{435, 245}, Form{130, 140};
constexpr float ListWidth = 390;

} // namespace

void AwakeReviveCopyUI::doLoad(const Data& loadData) {
    const auto& data = loadData.as<AwakeReviveData>();
    auto* window = _root->add<Window>(Box, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
    window->onClose(data.closeFunc);
    window->add<RichText>("#bd5400" + std::to_string(data.relive.time) + "秒#4e6070变身长剑仙复活", 24.f)
        ->anchor(.5f, .5f)
        ->pos(0, 88);
    auto* list = window->add<ListView>(Size{ListWidth, Form.height}, Form.width, ListView::Horizontal);
    list->anchor(.5f, .5f)->pos(0, -10);
    auto forms = the<CopyRuneTowerManager>().makeAwakeData(data.relive);
    // A row narrower than the list is centred by a margin: two forms take 260 of the 390, which
    // leaves 65. Three forms fill the list exactly and get none.
    if (float(forms.size()) * Form.width < ListWidth)
        list->margins((ListWidth - float(forms.size()) * Form.width) / 2, 0);
    for (std::size_t i = 0; i < forms.size(); ++i) {
        Ref<Node> item = new Node;
        item->size(Form);
        Point middle{Form.width / 2, Form.height / 2 + 12};
        item->add<Sprite>("image/jineng_jinengdi.png")->pos(middle);
        item->add<Sprite>(forms[i].heroHeadImg)->size(72, 72)->grey(!forms[i].isLive)->pos(middle);
        // A fallen form has its head greyed above and gets this word over it.
        if (!forms[i].isLive)
            item->add<Label>("阵亡", 26.f, Palette::COLOR_NEW_14)
                ->outline({20, 30, 38, 255}, 2)
                ->anchor(.5f, .5f)
                ->pos(middle);
        item->add<Sprite>("image/juexing_jinengmingzidi.png")->size(110, 28)->pos(middle.x, 18);
        item->add<Label>(forms[i].name, 18.f, Palette::COLOR_NEW_12)->anchor(.5f, .5f)->pos(middle.x, 18);
        // An arrow leads from each form to the next, so the last one has none.
        if (i + 1 < forms.size()) item->add<Sprite>("image/kuafuzhenba_jiantou.png")->pos(Form.width - 6, middle.y);
        list->append(item.get(), Form);
    }
    list->reload();
}

} // namespace zk
