#pragma once
#include "core/Processable.h"
#include "protocol/Growth.h"

namespace zk {

// Ascension and immortal affinity, which grows from things that are smelted.
class FlyUpManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;

    bool checkRedWidget() { return checkXianYuanRedWidget(); }
    bool checkXianYuanRedWidget(); // there is something to smelt

private:
    void onGCXianYuanDataRsp(const GCXianYuanDataRsp& data);
    bool _red = false;
};

} // namespace zk
