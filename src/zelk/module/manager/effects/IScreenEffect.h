#pragma once
#include "core/Processable.h"
#include "engine/Movie.h"

namespace zk {

// Where a piece of a screen effect stands.
struct EffectPlace {
    Point at{};
    float scale = 1;
    float rotation = 0;
};

// One piece of a screen effect: a petal, a coin, a firework. It is moved step by step, and used again and again.
class IScreenEffect : public Disposable {
public:
    void dispose() override;
    void returnSelf();                                              // it waits, unseen, until it is needed again
    virtual void initEffect(const EffectPlace& place, Point speed); // its rotation is also what each step adds
    virtual void nextStep(const EffectPlace& place);

    EffectPlace place() const { return {_content->pos(), _content->scale(), _content->rotation()}; }
    Node* getContent() const { return _content.get(); }
    void setEffectType(int type) { _effectType = type; }
    int getEffectType() const { return _effectType; }
    void setSpeed(Point speed) { _speed = speed; }
    Point getSpeed() const { return _speed; } // a step
    int getStep() const { return _step; }     // from 1

protected:
    explicit IScreenEffect(std::string_view picture);
    IScreenEffect(std::uint32_t movie, bool endless); // one that ends is hidden until it is placed anew

private:
    int _effectType = 0, _step = 1;
    Point _speed;
    float _spin = 0;
    Ref<Node> _content;
    Ref<MoviePlayer> _player;
};

// By the number that a row tells as its effectType; nothing for an unknown one.
Ref<IScreenEffect> makeScreenEffect(int effectType);

} // namespace zk
