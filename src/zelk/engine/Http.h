#pragma once
#include "base/Callback.h"

#include <memory>
#include <string>

namespace zk {

// Fetches by HTTP on a thread of its own. Its answers come in update(), never inside the call.
class Http : public Object {
public:
    Http();
    ~Http() override;

    // One of the two is called.
    void get(const std::string& url, Callback<void(const std::string& body)> done,
             Callback<void(const std::string& fault)> failed);
    void update();
    bool isBusy() const; // an answer is on its way

private:
    struct Inner;
    std::shared_ptr<Inner> _inner; // the thread may outlive the client by an answer
};

} // namespace zk
