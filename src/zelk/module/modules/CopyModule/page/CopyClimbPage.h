#pragma once
#include "engine/ScrollView.h"
#include "module/BasePage.h"
#include "protocol/Tower.h"
#include "tables/Copy.h"

#include <map>
#include <vector>

namespace zk {

class Button;
class ListRow;
class ListView;
class MoviePlayer;

// The climb from boss to boss in two chapters: what is done today and ever, the next fight, and the sweep of all that
// was reached before.
class CopyClimbPage : public BasePage {
public:
    explicit CopyClimbPage(Node* container) : BasePage(container) {}
    void load(const Data& loadData = {}) override;
    void unload() override;

protected:
    void registerAll(bool isRegister) override;

private:
    struct Figure {
        std::uint32_t monsterId = 0;
        Ref<MoviePlayer> player;
    };
    void build();
    void onSweep(const GCAccomplishTowerCopyRsp& answer);
    void onInfo(const GCGetPlotTowerInfoRsp& answer);
    void updatePage();
    void showToIndex(int floor);
    void showWays();
    void onArrow(int way);
    void onChapter2();
    void showClickHelpPage();
    std::pair<ItemId, int> lastTitle() const; // and its floor
    void onEnterCopy();
    void fillFloor(ListRow& row);
    void fillTrack(ListRow& row, int floor);
    void updateSpine(ListRow& row, int floor);
    void updateTitle(ListRow& row, const CopyClimbConfig& cfg);
    void dropFigures();
    int firstOf(int chapter) const { return chapter == 1 ? 1 : _first + 1; } // floors
    int countOf(int chapter) const { return chapter == 1 ? _first : int(_floors.size()) - _first; }

    std::vector<CopyClimbConfig*> _floors;
    int _first = 0; // floors of the first chapter
    int _chapter = 1, _today = 0, _best = 0;
    ListView* _list = nullptr;
    Node *_titles[2]{}, *_hint = nullptr;
    Button *_back = nullptr, *_on = nullptr, *_sweep = nullptr, *_fight = nullptr;
    std::map<ListRow*, Figure> _figures;
};

} // namespace zk
