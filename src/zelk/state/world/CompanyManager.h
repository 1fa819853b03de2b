#pragma once
#include "base/Geometry.h"
#include "core/Processable.h"
#include "protocol/Combat.h"
#include "protocol/Move.h"

namespace zk {

// What players of one scene see of each other: the hero's walk goes to the server, and the others walk here.
class CompanyManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void tellWalk(Point from, Point to, int speed = 0); // one that the server knows already is not told again
    void stopHero();                                    // on his way, also in the eyes of the others
    bool isMonsterStriking() const;                     // somebody has been struck by one just now

private:
    void onGCObjMoveNotify(const GCObjMoveNotify& notify);
    void onGCUseSkillNotify(const GCUseSkillNotify& notify);

    Point _goal;                       // of the hero's walk, as the server knows it
    double _told = -1, _struckAt = -1; // when
};

} // namespace zk
