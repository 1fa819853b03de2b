#pragma once
#include "module/common/BaseUI.h"
#include "tables/Values.h"

#include <array>
#include <optional>

namespace zk {

class ItemCell;
class Label;
class ProgressBar;
class RichText;
class Sprite;

// The score above the battle: resources and kills of both teams.
class KillInfoPanel : public BaseUI {
public:
    void create() override;
    KillInfoPanel* setSelfRes(std::int64_t count) { return set(SelfRes, count); }
    KillInfoPanel* setRivalRes(std::int64_t count) { return set(RivalRes, count); }
    KillInfoPanel* setSelfKill(std::int64_t count) { return set(SelfKill, count); }
    KillInfoPanel* setRivalKill(std::int64_t count) { return set(RivalKill, count); }

private:
    enum { SelfRes, SelfKill, RivalKill, RivalRes, Counts };
    KillInfoPanel* set(int which, std::int64_t count);
    std::array<Label*, Counts> _counts{};
};

// What all six have done, and the player's own counts.
class ReportInfoPanel : public BaseUI {
public:
    struct Row {
        std::optional<std::string> name{}, info{}, careerIcon{}; // what is missing stays as it is
        std::optional<bool> chest{};                             // he carries the chest
    };

    void create() override;
    ReportInfoPanel* setKillCount(std::int64_t count) { return set(0, count); }
    ReportInfoPanel* setDeadCount(std::int64_t count) { return set(1, count); }
    ReportInfoPanel* setHelpCount(std::int64_t count) { return set(2, count); }
    ReportInfoPanel* setResCount(std::int64_t count) { return set(3, count); }
    // From 1 to 3; others are nobody's.
    ReportInfoPanel* setSelfRoleNameAndInfo(int index, const Row& row) { return setRow(0, index, row); }
    ReportInfoPanel* setRivalRoleNameAndInfo(int index, const Row& row) { return setRow(1, index, row); }

private:
    struct Line {
        Sprite* icon = nullptr;
        Label* name = nullptr;
        RichText* info = nullptr;
    };
    ReportInfoPanel* set(int which, std::int64_t count);
    ReportInfoPanel* setRow(int side, int index, const Row& row);

    std::array<Label*, 4> _counts{};
    std::array<std::array<Line, 3>, 2> _lines{};
    Ref<Node> _chest;
};

// The boss of the battlefield. Its buttons call "FindWay" and "BossHelp".
class BossInfoPanel : public BaseUI {
public:
    void create() override;
    BossInfoPanel* setRefreshTime(std::string_view text);
    BossInfoPanel* setBossName(std::string_view name);
    BossInfoPanel* setHpRate(double rate);
    BossInfoPanel* setHpRateLb(double rate); // raised to a whole percent
    BossInfoPanel* setRewardItems(const std::vector<Reward>& items);

private:
    RichText* _refresh = nullptr;
    Label *_name = nullptr, *_percent = nullptr;
    ProgressBar* _life = nullptr;
    Node* _rewards = nullptr;
    std::vector<Ref<ItemCell>> _cells;
};

// The small map, 200 by 130 from its lower left corner, with who is where.
class MapInfoPanel : public BaseUI {
public:
    static constexpr Size Area{200, 130};
    void create() override;
    MapInfoPanel* setSelfSp(float x, float y) { return mark("SelfSp", "image/dianfengduijue_ziji.png", {x, y}); }
    MapInfoPanel* setTeamerSp(std::string_view name, float x, float y) {
        return mark(name, "image/dianfengduijue_youfang.png", {x, y});
    }
    MapInfoPanel* setRivalSp(std::string_view name, float x, float y) {
        return mark(name, "image/dianfengduijue_difang.png", {x, y});
    }
    MapInfoPanel* setTowerGray(std::string_view name, bool isGray); // "Tower1" to "Tower8"

private:
    MapInfoPanel* mark(std::string_view name, std::string_view picture, Point at);
};

// Beside the battle: the report or the boss, by two tabs. Whoever uses it fills a panel when its tab is chosen, in the
// callback of that panel's name, and finds all of them with getNd.
class PeakBattleInfoPanel : public BaseUI {
public:
    void create() override;
    PeakBattleInfoPanel* addKillInfoPanel(Node* container, float x, float y);
    PeakBattleInfoPanel* addMapInfoPanel(Node* container, float x, float y);
    PeakBattleInfoPanel* addReportInfoPanel();
    PeakBattleInfoPanel* addBossInfoPanel();
    void delInfoPanel(std::string_view name) { delNd(name, true); }
    void changePanel(int index);

private:
    template <class Panel> void addPanel(std::string_view name, Node* container, float x, float y);
};

} // namespace zk
