#pragma once
#include "engine/Movie.h"
#include "events/Guide.h"
#include "module/UIModule.h"
#include "protocol/Player.h"
#include "tables/Main.h"

#include <map>

namespace zk {

// Announces the next function to come, as an icon at the right; a tap tells about it. At most one shows: the highest
// that the player's level has reached, or the one after a guide of the tutorial, until it opens.
class HeraldModule : public UIModule {
public:
    void dispose() override;
    const HeraldConfig* showing() const { return _showing; }

    // Cards over the main view, until a touch: a function to come, and something won.
    struct Forecast {
        std::string_view icon{}, name{};
        std::string desc{}, limit{};
    };
    void showEffect1(const Forecast& card);
    struct Gain {
        std::string_view title{}, titletype = "word/xinshouyindao_zi_huode.png";
        int level = 0;                // named before the title, 0 for none
        std::string image{}, spine{}; // a picture or a figure
        MovieName animation{};
        Point at{};
        float scale = 1;
        std::string desc{};
        std::vector<Reward> itemList{}; // those for the player's career show
    };
    void showEffect2(const Gain& card);
    void closePanel();

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    HeraldConfig* byLevel(int level);
    HeraldConfig* byGuide(int guideId);
    void makeData();
    void showIcon(HeraldConfig* cfg);
    void openNotice();
    void addPicture(Node* icon, const HeraldConfig& cfg);
    void onPlayerData(const GCPlayerDataUpdata& update);
    void onGuideStep(const GuideStep& event);
    void onFuncUpdate();

    std::map<int, HeraldConfig*> _levels, _guides; // still to be shown
    HeraldConfig* _showing = nullptr;
    int _oldLevel = 1, _newLevel = 0;
    Ref<Node> _node, _infoPanel;
    std::vector<Ref<MoviePlayer>> _players;
};

} // namespace zk
