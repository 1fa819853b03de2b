/*
 * Holds what the duel page and the buff window are given and what they keep. A whole
 * GoldBattleInfoData goes in at loading, while later calls of updatePage read just the two
 * fighters from it. Buttons change through updateBuffBtn, by buff id.
 */
#pragma once
#include "module/common/fight/FightParts.h"

namespace zk {

struct GoldBattleFighter {
    int lifeCount = 0; // of 5
    std::string name{};
    // Both start at 1, so a fighter without data shows a full bar.
    std::int64_t hp = 1, maxHp = 1;
};

struct GoldBattleBuff {
    int id = 0;
    int gold = 0; // its price
    std::string icon{};
    std::string txt{}; // on its button
};

struct GoldBattleInfoData {
    GoldBattleFighter selfInfo{}, rivalInfo{};
    GoldBattleBuff buff1{}, buff2{}; // these only at the beginning
    // Both get the id of the buff that was tapped, one from its button and the other from its
    // icon.
    Callback<void(int buffId)> useFunc{}, showBuffFunc{};
};

// A championship's duel: the lives of both, and two buffs for sale.
class GoldBattleInfoPage : public FightPage {
public:
    using FightPage::FightPage;
    void updatePage(const GoldBattleInfoData& data);
    void updateBuffBtn(int buffId, bool isGray, std::string_view text);

protected:
    void doLoad(const Data& loadData) override;

private:
    // The nodes of one fighter. They are null until addFighter fills them, while the heart's
    // picture is set from the start and tells the two sides apart.
    struct Side {
        std::array<Sprite*, 5> lives{};
        ProgressBar* hp = nullptr;
        Label* name = nullptr;
        std::string_view life;
    };
    void addFighter(Side& side, float top, std::string_view bar);
    void addBuff(const GoldBattleBuff& buff, const GoldBattleInfoData& data, float y);
    static void show(const Side& side, const GoldBattleFighter& fighter);

    Side _self{.life = "image/kuafu_hongxin.png"}, _rival{.life = "image/kuafu_lanxin.png"};
    // Filled by addBuff, by buff id.
    std::map<int, Button*> _buy;
};

struct GoldBattleBuffData {
    int buffId = 0;
    std::string name{}, desc{}, icon{};
    Callback<void()> closeFunc{};
    Callback<void(int buffId)> useFunc{};
    float opacity = 125;
};

// What one of these buffs does.
class GoldBattleBuffPage : public FightPage {
public:
    using FightPage::FightPage;

protected:
    void doLoad(const Data& loadData) override;
};

} // namespace zk
