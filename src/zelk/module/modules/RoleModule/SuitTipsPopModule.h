#pragma once
#include "loaddata/Role.h"
#include "module/UIModule.h"
#include "module/common/UIUtilWidgets.h"

namespace zk {

class Label;

// What a suit gives, counting up, and what its next tier will give; beside it how the player looks with it.
class SuitTipsPopModule : public UIModule {
public:
    void dispose() override;

protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    std::vector<Ref<Label>> addBox(Node* window, float y, float height, std::string_view title,
                                   const std::vector<ItemAttr>& attrs);
    void countUp();
    void showFigure();

    SuitTipsPopData _data;
    std::vector<Ref<Label>> _now;
    int _step = 0; // of the way up
    Ref<Node> _window;
    UIUtil::ShowTips _figure;
};

} // namespace zk
