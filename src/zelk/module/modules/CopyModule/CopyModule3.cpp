/*
 * Shows the hall of CopyModule inside a BgPage frame by overriding its hooks for the frame, the
 * group mark, the red point and the offer. offers() answers from _kept alone, which the
 * constructor fills, so the set of copies stays fixed for the life of the object. Choosing a copy
 * and loading its page stay with the base class.
 */
#include "module/common/window/BgPage.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/CopyModule.h"
#include "state/player/FuncManager.h"

#include <algorithm>
#include <set>

namespace zk {

// The same hall in the frame with its tabs at the side. It offers what was open to the player when it was made.
class CopyModule3 : public CopyModule {
public:
    CopyModule3() {
        for (const HallRow& row : HallRow::all())
            if (row.isOpen()) _kept.insert(row.row);
    }
    bool checkCanOpen(const Data& loadData) override {
        int asked = loadData.as<CopyData>().openPage;
        if (asked && !find(asked)) return false;
        // A copy has to be in _kept and also have its function on now; being kept is not enough to
        // open the window.
        if (std::ranges::any_of(HallRow::all(), [this](const HallRow& row) {
                return offers(row) && the<FuncManager>().getFuncState(row.funcId);
            }))
            return true;
        the<TipsWordManager>().showWord("副本大厅尚未开启");
        return false;
    }
    void reOpenUpdate(const Data&) override {}
    void dispose() override {
        // The frame is made in addFrame(), so it is null if the window was never built. It sits on
        // _root and therefore goes before the base class is disposed.
        if (_frame) _frame->dispose();
        CopyModule::dispose();
    }

protected:
    void addFrame() override {
        std::vector<BgTab> tabs;
        for (HallGroup group : HallGroups) {
            std::string end = std::to_string(group.number) + ".png";
            tabs.push_back({"image/zudui_icon_normal_" + end, "image/zudui_icon_pressed_" + end,
                            "word/fubendating_zi_normal_" + end, "word/fubendating_zi_pressed_" + end});
        }
        _frame = new BgPage(_root.get());
        _frame->load({.title = "word/brenvikta_zi_fubendating.png",
                      .closeFunc = {this, &CopyModule3::closeSelf},
                      .isShowShield = true,
                      .tabList = std::move(tabs),
                      .checkShow = {this, [this](int tab) { return hasAny(tab); }},
                      .onTouchTab = {this, [this](int tab, int) { onGroup(tab); }}});
    }
    void markGroup(int group) override { _frame->selectIndex(group); }
    void showGroupRed(int group, bool state) override { _frame->setTabRed(group, state); }
    bool offers(const HallRow& row) const override { return _kept.contains(row.row); }

private:
    bool hasAny(int group) const {
        // Looks at _kept through offers(), not at the present state, so the answer for a tab does
        // not change while the window lives.
        return std::ranges::any_of(HallRow::all(),
                                   [&](const HallRow& row) { return row.group == group && offers(row); });
    }

    std::set<int> _kept;
    Ref<BgPage> _frame;
};
ZK_MODULE(CopyModule3)

} // namespace zk
