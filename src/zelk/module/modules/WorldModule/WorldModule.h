#pragma once
#include "engine/Movie.h"
#include "module/UIModule.h"
#include "state/world/WorldManager.h"

#include <map>

namespace zk {

class Followers;
class ProgressBar;
struct GCUseSkillNotify;
struct ObjDisplayEvent;
struct SkillIdEvent;
class Sprite;

// The view of the world behind everything else: a plain place with the hero and whoever is around him. A tap on the
// ground walks him there, a tap on somebody selects him.
class WorldModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    struct Figure {
        Ref<Node> node;
        Ref<MoviePlayer> movie, mount, wings, weapon;
        Followers* followers = nullptr;
        Ref<ProgressBar> life;
        std::uint32_t mountId = 0;
        std::string name;
        PlayerLooks looks{};
        int title = 0; // that he wears for a battle
        bool isFoe = false;
        int action = 0, direction = 0;
        std::int64_t hp = 0;    // as it was last seen
        double onFootUntil = 0; // since he fights
        float width = 0, height = 0;
    };
    void onEnterEnd();
    void createGround();
    void shadeBeyond();
    void updateObjs();
    void onPlayersShown(int count);
    void onFrame();
    void onGroundTap(const TouchEvent& event);
    void onFigureTap(const ObjId& id, int category);
    void showAct(Figure& figure, const WorldObj& obj);
    void drop(Figure& figure);
    Figure create(const WorldObj& obj);
    void onSelected();
    void onSkill(const SkillIdEvent& skill);
    void showHit(const Figure& figure);
    void onDead(const Ref<WorldObj>& obj);
    void follow(Point at);
    void onUseSkill(const GCUseSkillNotify& notify);
    void showSkill(const ObjId& at, int skillId);
    void onDisplay(const ObjDisplayEvent& display);

    Ref<Node> _map, _objs;
    Ref<Sprite> _mark, _goal;
    std::map<ObjId, Figure> _figures;
    std::vector<Ref<Node>> _things; // that can hide somebody
    Size _size;                     // of the scene
    int _playersShown = 0;          // at most, beside the hero
    double _lastHit = 0;            // when one was heard
};

} // namespace zk
