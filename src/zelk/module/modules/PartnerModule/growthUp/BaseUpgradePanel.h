#pragma once
#include "module/common/item/ItemCell.h"
#include "module/modules/PartnerModule/GrowthParts.h"

namespace zk {

class ListView;

// What a growth system gives: its power, its attributes with what the next level or the present blessing adds, and the
// next gifts. Of another player only what he has.
class BaseUpgradePanel : public NodeOf<BaseUpgradePanel> {
public:
    static constexpr Size Frame{404, 560};

    explicit BaseUpgradePanel(bool isOther);

    void setWar(std::int64_t value);
    void showPropertyList(const std::vector<growth::Prop>& props, const ItemAttr& lent = {}); // by the blessing
    void showNextPanel(bool isShow); // only what the next level gains, nothing that is lent
    void showNextStep(bool isThere) { _nextStep->visible(isThere); } // the way to its preview
    void showUpgradeGiftPanel(std::string_view title, const std::vector<Reward>& gifts);
    static void showGifts(Node* in, const std::vector<Reward>& gifts); // side by side; a third one is for the spouse

private:
    Node *_power, *_gifts = nullptr, *_giftRow = nullptr;
    Label* _giftTitle = nullptr;
    Button* _nextStep = nullptr;
    ListView* _props;
    Ref<Node> _lent;
    bool _nextIsShow = false;
};

} // namespace zk
