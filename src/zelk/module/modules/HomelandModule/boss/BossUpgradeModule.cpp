/*
 * Frames the two beast garden pages in one window with a column of tabs. doLoad and the tabs both
 * go through onChoose, which keeps title, selected tab and visible page in step.
 */
#include "loaddata/Homeland.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/choice/TabColumn.h"
#include "module/common/window/Window.h"

namespace zk {
namespace {

constexpr Size WindowSize{570, 600};
// The order must match the tab texts in build, as both are chosen by the same index.
constexpr struct {
    std::string_view title, page;
} Pages[] = {{"word/jiayuan_zi_siyanglingshou.png", "FeedBeastPanel"},
             {"word/jiayuan_zi_shenjilingshouyuan.png", "UpgradeHomelandPanel"}};

// The beast garden: feeds the beast, and enlarges its garden.
class BossUpgradeModule : public UIModule {
protected:
    void build() override {
        _window = _root->add<Window>(WindowSize, Pages[0].title, WindowType::SecondLevel);
        _window->onClose({this, &BossUpgradeModule::onClose});
        _tabs = _root->add<TabColumn>(std::vector<std::string>{"饲养灵兽", "升级兽园"}, Size{50, 130},
                                      Callback<void(int)>{this, &BossUpgradeModule::onChoose});
        // Half the width plus 22 gives 307, just outside the right edge of the window at 285.
        _tabs->pos(WindowSize.width / 2 + 22, 190);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &BossUpgradeModule::onClose});
        onChoose(loadData.as<BossUpgradeData>().openPage);
    }

private:
    void onChoose(int index) {
        // Tabs count from 1 while Pages counts from 0. A number out of range, such as 0 or 3,
        // falls back to the first page.
        if (index < 1 || index > int(std::size(Pages))) index = 1;
        _window->setTitle(Pages[index - 1].title);
        _tabs->select(index);
        _pages.show(Pages[index - 1].page, _root.get());
    }

    Window* _window = nullptr;
    TabColumn* _tabs = nullptr;
};

} // namespace
ZK_MODULE(BossUpgradeModule)
} // namespace zk
