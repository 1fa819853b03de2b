#pragma once
#include "loaddata/Main.h"
#include "module/UIModule.h"

namespace zk {

class ClipNode;
class Sprite;

// Tells that the player's power has risen, and by how much: the digits roll, and stop from left to right.
class RolePowerUpTipsModue : public UIModule {
public:
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    struct Digit {
        Sprite* rolling[2]; // one behind the other
        Sprite* settled;
        bool isSettled = false;
    };

    void getNewPower(const PowerUpData& data);
    void show(const PowerUpData& data);
    void updateNumTextList(std::int64_t gain);
    void starAnimation();
    void onScreen(const std::string& screen);
    void scheduleAddPower();
    void updateDigit(int index, double time);
    void onClose();
    void removeTimers();

    Node* _strip = nullptr;
    ClipNode* _window = nullptr; // one digit high
    Node* _line = nullptr;       // in its middle: what stands at height 0 of it can be read
    std::vector<Digit> _digits;  // as many as have ever been needed
    PowerUpData _shown;
    std::string _numText;
    double _moveNumTime = 0; // when the digits began to roll, 0 before they do
};

} // namespace zk
