#pragma once
#include "loaddata/Common.h"
#include "module/UIModule.h"

namespace zk {

// The keyboard for numbers. It tells each key and closes with OK or a touch beside it.
class KeyboardModule : public UIModule {
public:
    static constexpr int Delete = 8, Ok = 10;

protected:
    void doLoad(const Data& loadData) override;

private:
    void createNumBoard();
    void onKeyClick(int code);
    void onOutside(const TouchEvent& event);

    KeyboardData _data;
};

} // namespace zk
