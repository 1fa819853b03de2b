/*
 * Offers a payment that is answered by a message instead of taking money, and picks it by name.
 * The callback is filed under its order before the request goes out, and the response is matched
 * to it by that order.
 */
#include "device/PayService.h"

#include "protocol/Recharge.h"

namespace zk {
namespace {

class PracticePay : public PayService {
public:
    PracticePay() { the<MsgManager>().registerMsg(this, &PracticePay::onAnswer); }
    void dispose() override {
        the<MsgManager>().unRegisterMsg<GCPracticePayRsp>(this);
        PayService::dispose();
    }
    void pay(const std::string& order, const PayParam& purchase, Callback<void(bool)> answer) override {
        _answers[order] = std::move(answer);
        the<MsgManager>().request(CGPracticePayReq{order, purchase.proId});
    }

private:
    void onAnswer(const GCPracticePayRsp& rsp) {
        // The callback leaves the map before it runs, so a second response to the same order finds
        // nothing to call.
        auto answer = _answers.extract(rsp.order);
        if (answer) answer.mapped()(rsp.isPaid);
    }
    std::map<std::string, Callback<void(bool)>> _answers;
};

} // namespace

Ref<PayService> makePayService(std::string_view name) {
    if (name == "practice") return new PracticePay;
    return {};
}

} // namespace zk
