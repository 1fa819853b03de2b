#pragma once
#include "loaddata/Shop.h"
#include "module/UIModule.h"

namespace zk {

class CheckBox;
class RichText;

// The player's bound gold is too little: may gold pay the rest?
class BindGoldTipsModule : public UIModule {
protected:
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void addWays(Node* panel);
    void onSure();
    void onCancel();

    BindGoldTipsData _data;
    Ref<RichText> _question;
    Ref<CheckBox> _silent;
};

} // namespace zk
