#pragma once
#include "core/Processable.h"

#include <string>
#include <string_view>

namespace zk {

// A purchase with real money.
struct PayParam {
    std::string buyer{}; // the player's id
    int proId = 0;
    int index = 0;
    std::string proName{}, proDes{};
    int proPrice = 0;
    int proAmount = 1;
};

// What takes the money. It charges an order once, however often it is asked for it, and its answer may never come.
class PayService : public Disposable {
public:
    virtual void pay(const std::string& order, const PayParam& purchase, Callback<void(bool isPaid)> answer) = 0;
};

// The one that a build is told to use; nothing for an unknown name. "practice" takes no money: the practice server
// answers for it.
Ref<PayService> makePayService(std::string_view name);

} // namespace zk
