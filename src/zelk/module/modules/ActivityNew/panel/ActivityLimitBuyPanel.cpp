#include "module/common/activity/ActivitySide.h"
#include "module/common/shop/LimitedGoodsPage.h"

namespace zk {
namespace {

constexpr Size Page = ActivityPage::Wide;
constexpr float Left = ActivitySide::Panel.width + 12 - Page.width / 2, Width = Page.width / 2 - Left, Notice = 38;

} // namespace

// Bargains for a new server, of which each player can have only so many.
class ActivityLimitBuyPanel : public LimitedGoodsPage {
public:
    explicit ActivityLimitBuyPanel(Node* container)
        : LimitedGoodsPage(container, {.list = {Left, -Page.height / 2, Width, Page.height - Notice - 6}}) {
        _side = _root->add<ActivitySide>();
        addNotice({Left, Page.height / 2 - Notice, Width, Notice});
    }

protected:
    void draw() override {
        _side->show(cfg());
        LimitedGoodsPage::draw();
    }

private:
    ActivitySide* _side;
};
ZK_PAGE(ActivityLimitBuyPanel)

} // namespace zk
