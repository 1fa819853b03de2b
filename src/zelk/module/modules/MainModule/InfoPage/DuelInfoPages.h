#pragma once
#include "module/modules/MainModule/InfoPage/BattleInfoPage.h"
#include "protocol/Duel.h"

namespace zk {

struct PVPInfoData {
    std::optional<OwnScore> geren{};
    std::optional<std::vector<DuelRankRow>> paihang{};
};

// Duels of one against one: the player's own score, or the ranking.
class PVPInfoPage : public ScorePage {
public:
    using ScorePage::ScorePage;
    void updatePage(const PVPInfoData& data) { _data = data, draw(); }

protected:
    void doLoad(const Data& loadData) override;
    void draw() override;

private:
    enum { Ranking = Personal + 1 };
    void fillRanking();
    void fillRow(ListRow& row);

    std::optional<PVPInfoData> _data;
    ListView* _list = nullptr;
};

// The waiting room of two against four: the player's own standing, or who leads and what the places bring.
class PVPAcrossInfoPage : public FightPage {
public:
    using FightPage::FightPage;
    void updatePage(const GCGet2v4InfoRsp& data) { _data = data, draw(); }

protected:
    void doLoad(const Data& loadData) override;

private:
    struct Prizes { // a row of them
        Node* node = nullptr;
        std::vector<Ref<ItemCell>> cells{};
    };
    Prizes addPrizes(Node* view, std::string_view title, float y, const std::vector<Reward>& rewards);
    void choose(bool ranking);
    void draw();
    void fillOwn();
    void fillRanking();

    std::optional<GCGet2v4InfoRsp> _data;
    bool _ranking = false;
    Button *_ownTab = nullptr, *_rankingTab = nullptr;
    Node *_own = nullptr, *_places = nullptr, *_got = nullptr;
    RichText *_count = nullptr, *_leader = nullptr, *_place = nullptr;
    Label* _score = nullptr;
    Prizes _won, _lost, _first, _mine;
};

} // namespace zk
