/*
 * Keeps the panels on show in one map, so that several requests can share a single module. doLoad
 * and reOpenUpdate both end in initPanelByType, which calls one of the init methods; closeSpecific
 * takes a single panel away again.
 */
#pragma once
#include "engine/Movie.h"
#include "loaddata/Main.h"
#include "module/UIModule.h"

#include <map>

namespace zk {

// Panels for a player who lacks something that money helps with, at most one of a kind.
class ConsumerGuideModule : public UIModule {
public:
    bool checkCanOpen(const Data& loadData) override;
    void reOpenUpdate(const Data& loadData) override;

protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void initPanelByType(int type);
    Node* addFrame(Node* panel, float x, Size size);
    void addClose(Node* panel, int type, Point place);
    void closeSpecific(int type);

    void initTaelPanel(Node* panel);
    void initVipPanel(Node* panel);
    void initBossHomeVipPanel(Node* panel);
    void initFirstChargeGuide(Node* panel);
    void initRubblesGuide(Node* panel);
    void createSourcePage(Node* panel, float x, const std::string& title, const std::vector<int>& source);
    void addCardSides(Node* card);
    void flip(Node* card);

    void openTopUpPage(int page);
    void openVip(int page, int subIndex = 0);
    void vipBuyFunc(int cardType, std::int64_t cost, int toVip);

    // The latest request that passed checkCanOpen, shared by all panels and emptied on unloading.
    ConsumerGuideData _data;
    std::map<int, Ref<Node>> _panels;
    // Kept so that doUnLoad can dispose of it; only the first recharge panel sets it.
    Ref<MoviePlayer> _figure;
};

} // namespace zk
