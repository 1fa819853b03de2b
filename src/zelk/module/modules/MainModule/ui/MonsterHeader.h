/*
 * Lets other monster portraits replace single pieces and places while the order of building stays
 * the same.
 */
#pragma once
#include "module/modules/MainModule/ui/ObjHeader.h"

namespace zk {

class Button;
class GlintBar;
class Label;

// A monster that the player has selected.
class MonsterHeader : public ObjHeader {
public:
    void showHeader(const ObjInfo& objInfo) override;
    void updateHeader(const ObjInfo& objInfo) override;

protected:
    virtual void setBg();
    // An override that builds another bar must replace updateHpBar too, since that one uses
    // _hpBar, which only this method sets.
    virtual void setHpBar();
    virtual void updateHpBar();
    virtual void setHeaderSkin();
    virtual Point levelPlace() const { return {78, -20}; }
    virtual Point cancelPlace() const { return {262, -20}; }

private:
    void updateLevel();
    Ref<Label> _level;
    Ref<GlintBar> _hpBar;
};

} // namespace zk
