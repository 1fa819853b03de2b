/*
 * Shows the buff and the prizes that belong to the current winning streak, under fixed headings
 * and explanations. doLoad() lays out the nodes and then calls showStreak(), which looks up both
 * entries for the count and writes them into the buff line and the prize row. Later siege data
 * reaches showStreak() through onSiege(). Those two nodes therefore have to exist before a count
 * is shown.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/util/Palette.h"
#include "state/battle/LocalBattleManager.h"
#include "state/world/SkillManager.h"
#include "tables/Skill.h"

#include <algorithm>
#include <type_traits>

namespace zk {
namespace {

using namespace Palette;

// Shorter streaks are looked up as this one, so a count of 0 or 1 shows what two victories bring.
constexpr int LeastStreak = 2;

// What the guild that holds the royal city has of its victories, and what ending them brings.
class LocalBattleWinBreak : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&LocalBattleWinBreak::onSiege, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window = NodeUtil::newBgLevel2(_root.get(), {.size = {520, 470},
                                                           .title = "copy_new_lianshengzhongjie",
                                                           .closeFunc = {this, &LocalBattleWinBreak::closeSelf}});
        Rect room = window->area();
        Point middle = room.middle();
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{room.width, room.height})->pos(middle);
        _in = window->add<Node>()->pos(middle);
        addHead("localbattle_shiqiguwu", 160);
        addLine(L("localbattle_shiqiguwushuoming1"), 126);
        addLine(L("localbattle_shiqiguwushuoming2"), 98);
        _buff = addLine("", 70);
        addHead("localbattle_zhongjiejiangli", 26);
        addLine(L("localbattle_zhongjiejianglishuoming"), -8);
        addHead("localbattle_dangqianjiangli2", -52);
        _prizes = _in->add<RewardRow>(RewardRowOptions{.scale = .9f, .glows = false})->pos(0, -116);
        showStreak(the<LocalBattleManager>().getDataCenter().winStreakCount);
    }

private:
    void addHead(std::string_view key, float y) { _in->add<Label>(L(key), 20, COLOR_NEW_6)->pos(0, y); }
    RichText* addLine(std::string_view text, float y) {
        return _in->add<RichText>(text, 18, COLOR_NEW_5)->anchor(.5f, .5f)->pos(0, y);
    }
    void onSiege(const GCGetNewSiegeDataRsp& siege) { showStreak(siege.winStreakCount); }

    void showStreak(int count) {
        const auto& siege = the<LocalBattleManager>();
        // Picks the entry for a streak, counted from one and held between LeastStreak and the
        // list's length. With five entries, a count of 0 gives index 1, 3 gives index 2 and 9
        // gives index 4. The lower bound is applied while the count is still an int, so a negative
        // one can't wrap to a huge size.
        auto entry = [count](const auto& list) {
            std::size_t place = std::size_t(std::max(count, LeastStreak));
            // In an empty list the index would be 0 - 1 and wrap, so a default value stands in.
            return list.empty() ? typename std::decay_t<decltype(list)>::value_type{}
                                : list[std::min(place, list.size()) - 1];
        };
        const BuffConfig* buff = the<SkillManager>().getBufferCfg(entry(siege.getBaseCfg().serialBuff));
        // Without a buff record the line still appears, with a word in place of the name.
        _buff->set(L("localbattle_shiqiguwushuoming3", COLOR_Q_3_STR + (buff ? buff->name : L("SearchPop_wu"))));
        _prizes->show(entry(siege.getSerialAwards()));
    }

    Node* _in = nullptr;
    RichText* _buff = nullptr;
    RewardRow* _prizes = nullptr;
};

} // namespace
ZK_MODULE(LocalBattleWinBreak)
} // namespace zk
