#pragma once
#include "module/common/GameUtilNodes.h"
#include "tables/Fashion.h"

namespace zk {

// A look on its pedestal: a figure in clothes, alone or with all that belongs to a suit, something that grows with the
// player, or the trail that he leaves. It plays while it is on the screen. Its origin is where the figure stands.
class LookShowcase : public NodeOf<LookShowcase> {
public:
    struct Look {
        int career = 0; // of the figure, 0 for none
        std::uint32_t avatarId = 0, weaponId = 0, wingId = 0, immYouId = 0;
        std::uint32_t mountId = 0, petId = 0; // below it and beside it
        std::uint32_t castWeaponId = 0;
        std::string model{}; // movie of something without a figure
        std::string footmark{};
        bool operator==(const Look&) const = default;

        static Look ofPlayer();                       // as he is now
        static Look of(const FashionConfig& fashion); // with it on him
        static Look of(const GrowthvaryConfig& skin);
        static Look of(const VarySuitConfig& suit);
    };

    LookShowcase();
    void show(const Look& look);
    void cheer(); // for something that has been won

protected:
    void entered() override { play(); }
    void exiting() override { stop(); }

private:
    void play();
    void stop();

    Node* _stage;
    Look _look;
    GameUtil::MoviePlayers _players;
};

} // namespace zk
