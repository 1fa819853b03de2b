#pragma once
#include "loaddata/Copy.h"
#include "module/UIModule.h"

namespace zk {

struct GCCrossPVPUpdateLifeNotify;

// Counts seconds down over everything: before a fight, between its rounds, until it ends or until the hero is back. It
// closes itself when the count is done.
class FightWaitModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void releaseInfoPage() override;

private:
    struct Mode;
    static const Mode* findMode(std::string_view funcName);

    void show(const Mode& mode);
    void onLives(const GCCrossPVPUpdateLifeNotify& lives);
    void showLives();
    void addHearts(std::string_view textKey, Color color, std::string_view heart, int lives, float y);
    void showCount();
    void showDigits(std::string_view prefix, float gap);
    void popUp();
    void onSecond();
    void finish();

    const Mode* _mode = nullptr;
    FightWaitData _data;
    int _left = 0;
    int _opening = 0; // which one it is, of all so far
    Ref<Node> _number, _lives;
};

} // namespace zk
