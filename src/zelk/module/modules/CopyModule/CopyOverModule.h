#pragma once
#include "loaddata/Copy.h"
#include "module/UIModule.h"

namespace zk {

class RichText;

// How a copy or a battle has ended. Who opens it names the layout, and gives what it shows and what its buttons do.
class CopyOverModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void resetInfoMap(const Data& loadData) override;
    void createInfoPage() override;
    void releaseInfoPage() override;

private:
    // Draws a part of the panel around the middle of a node and tells its height, 0 when there is nothing to show.
    using Block = float (CopyOverModule::*)(Node* at);
    struct Layout;
    static const Layout& findLayout(std::string_view funcName);
    void stack(Node* panel, const Layout& layout);

    float createStar(Node* at);
    float createTextMap(Node* at);
    float createTextMap2(Node* at);
    float createText(Node* at);
    float createTipsTxt(Node* at);
    float createReasonTxt(Node* at);
    float createMount(Node* at);
    float createRewardTitle1(Node* at);
    float createRewardTitle2(Node* at);
    float createRewardItem(Node* at);
    float createPassNum(Node* at);
    float createPVPFloor(Node* at);
    float createPVPBossInfo(Node* at);
    float createWinCity(Node* at);
    float createTitileItem(Node* at);
    float createNextTitileItem(Node* at);
    float createSprite(Node* at);
    float createSprites(Node* at);
    float createIntegral(Node* at);
    float createBossHpRate(Node* at);
    float createQuesttionInfo(Node* at);
    float create2v4AllOverInfo(Node* at);
    float create2v4Score(Node* at);
    float create2v4Rewards(Node* at);
    float create2v4OverInfo(Node* at);
    float createLeftLife(Node* at);
    float createPeakBattleInfo(Node* at);

    void addTeam(Node* at, std::string_view textKey, Color color, const std::vector<CopyOverData::Fighter>& team);
    void create2RowRewardItem(Node* at);
    void createBottom(Node* at);
    void addButton(Node* at, const std::optional<CopyOverData::Click>& click, std::string_view picture, Size size,
                   float fontSize);
    void onSecond();
    void onClose();
    void close(const CopyOverData::Click& how);

    CopyOverData _data;
    Ref<RichText> _time;
    int _opening = 0; // which one it is, of all so far
    bool _isLocked = false;
};

} // namespace zk
