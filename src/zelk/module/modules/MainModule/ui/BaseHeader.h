#pragma once
#include "module/modules/MainModule/ui/ObjHeader.h"

namespace zk {

class BuffUI;
class GlintBar;
class Label;
class ProgressBar;
class RoundPicture;
class Sprite;
class Sprite9;

// The portrait of a player: his head in its frame, career, level, life, mana and buffs.
class BaseHeader : public ObjHeader {
public:
    ~BaseHeader() override;
    void showHeader(const ObjInfo& objInfo) override;
    void updateHeader(const ObjInfo& objInfo) override;
    void updateHeaderImage(const PlayerId& playerId) override;
    void clear() override;

protected:
    virtual void onClickHeader() {}
    virtual std::string_view getBgSkinName() const { return "#main2plist/zhujiemian_touxiangzhengkuang.png"; }
    virtual Point buffPlace() const = 0; // of the button that lists his buffs, on the main screen
    void redraw();                       // level, career, life and mana

    Ref<Sprite9> _bg;
    Ref<BuffUI> _buffUI;

private:
    void setHeaderSkin();
    void setNameUI();
    void setBars();
    void showCareer();

    Ref<RoundPicture> _head;
    Ref<Sprite> _frame, _career;
    Ref<Label> _level, _hpText;
    Ref<GlintBar> _hpBar;
    Ref<ProgressBar> _mpBar;
};

} // namespace zk
