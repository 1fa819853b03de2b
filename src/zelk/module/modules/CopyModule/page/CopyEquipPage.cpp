/*
 * Narrows the team copy page to the copies that CopyManager lists with the second type sec_equip,
 * and fills in the run counter, the label of the opening level and the shown player names.
 * CopyTeamPage holds the shared state, such as _times, _counts and _hint, and this class only
 * overrides what differs.
 */
#include "base/Format.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "module/modules/CopyModule/page/CopyTeamPage.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/copy/CopyManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr Color Open{255, 220, 97}, Edge{187, 88, 7, 200};

// Rooms for the team copies that drop equipment, in so many runs a day.
class CopyEquipPage : public CopyTeamPage {
public:
    explicit CopyEquipPage(Node* container)
        : CopyTeamPage(container, {.timer = "copy_team_update_auto_create_equip", .captainLeavesOnGreen = true}) {}

protected:
    std::vector<const CopyTeamConfig*> getCopies() const override {
        std::vector<const CopyTeamConfig*> copies = CopyTeamPage::getCopies();
        // A copy without configuration goes as well, since its second type cannot be read.
        std::erase_if(copies, [](const CopyTeamConfig* copy) {
            const CopyConfig* cfg = the<CopyManager>().getCopyCfg(copy->copyId);
            return !cfg || cfg->secondType != CopyDef::sec_equip;
        });
        return copies;
    }
    void showCounts() override {
        // More runs than the total show as 0: with a total of 3 and _times at 5, the label says 0
        // and not -2.
        int left = std::max(0, the<CopyManager>().getEquipCopyTotalTime() - _times);
        _counts->text(format("刷本次数：%s (掉装备)", left));
        _hint->set(format("#4E6070今日已刷次数：%s", _times));
    }
    void fillState(ListRow& row, int level, bool isOpen) const override {
        row.add<Label>(format("%s级开启", level), 22.f, isOpen ? Open : Palette::COLOR_NEW_14)
            ->outline(Edge)
            ->anchor(0, .5f)
            ->pos(24, 26);
    }
    std::string shownName(const PlayerId& playerId, const std::string& name) const override {
        return GameUtil::getServerAndName(playerId, name);
    }
};

} // namespace
ZK_PAGE(CopyEquipPage)
} // namespace zk
