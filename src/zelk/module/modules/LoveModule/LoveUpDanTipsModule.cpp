/*
 * Shows a tip for an item of the love flower: the item with its name, the number used against the
 * limit, and the effect of a single one. Loading copies the request into _data before anything
 * else, since item(), effect() and itemId() all read it. Its showType picks both the item and the
 * wording of the effect.
 */
#include "engine/Label.h"
#include "engine/RichText.h"
#include "loaddata/Love.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/TipsBasePanel.h"
#include "module/modules/LoveModule/LoveLook.h"
#include "module/util/GameUtil.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"
#include "state/people/LoveManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr int Quality = 1, Growth = 2; // kinds

// One of the two items that the love flower takes: how many it has had, and what one brings.
class LoveUpDanTipsModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData.as<LoveUpDanTipsData>();
        auto& systems = the<GrowthSystemManager>();
        // Level 0 is looked up as level 1. The config only decides whether the panel is built; the
        // show effect below runs either way.
        if (systems.getCfg(_data.type, std::max(1, systems.getSystemLevel(_data.type)))) {
            auto* panel = _root->add<TipsBasePanel>();
            panel->setCloseFun({this, [this](TipsBasePanel*) { onClose(); }});
            // The Ref that item() returns ends with this statement, so the node lives on only
            // through the panel's hold on it. The same goes for effect().
            panel->createUpInfoNode(item().get(), -130, 156);
            panel->createBaseNode(effect().get());
            if (const ItemConfig* cfg = the<BagManager>().getCfg(itemId())) panel->setShowSource(cfg->source);
        }
        the<UIManager>().addUIShowEffect(_root.get(), {this, &LoveUpDanTipsModule::onClose});
    }

private:
    // Any other kind gives 0. For an id without a config, item() shows an empty name in the
    // default colour.
    ItemId itemId() const {
        auto& love = the<LoveManager>();
        return _data.showType == Growth    ? love.getGrowItemId()
               : _data.showType == Quality ? love.getQualityItemId()
                                           : 0;
    }

    Ref<Node> item() const {
        Ref<Node> node = new Node;
        const ItemConfig* cfg = the<BagManager>().getCfg(itemId());
        node->add<ItemCell>(itemId())->anchor(0, .5f);
        node->add<Label>(cfg ? cfg->name : "", 20, cfg ? GameUtil::getQualityRGB(cfg->quality, 2) : COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(92, 18);
        node->add<Label>(format("当前使用:%d/%d个", _data.curCount, _data.maxCount), 18, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(92, -16);
        return node;
    }

    Ref<Node> effect() const {
        auto& love = the<LoveManager>();
        std::string next = std::to_string(_data.nextCount) + "个", text;
        if (_data.showType == Growth) {
            text = "下一级可用总数:" + next + "\n每个永久增加属性:";
            // Asking for 1 gives the gain from a single item, whatever curCount is.
            for (const ItemAttr& attr : love.getAddAttrByGrowth(1))
                text += "\n" + std::string(COLOR_Q_3_STR) + GameUtil::getAttrNameByKey(attr.key) + "+" +
                        std::to_string(attr.value);
        } else {
            // percentText() adds no percent sign, so it is appended to the argument, where
            // format() does not read it as a specifier: a rate of .05 appears as 5%.
            text = "下一级可用个数:" + next + "\n" +
                   format("#5d6e7b增加#0b8109%s#5d6e7b%s", love::percentText(love.getAddAttrByQuality(1)) + "%",
                          "升阶属性");
        }
        Ref<RichText> shown = new RichText(text, 18, COLOR_NEW_5);
        shown->lineSpacing(8)->wrap(TipsBasePanel::Info.width - 20);
        return shown;
    }

    LoveUpDanTipsData _data;
};

} // namespace
ZK_MODULE(LoveUpDanTipsModule)
} // namespace zk
