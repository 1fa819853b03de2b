#pragma once
#include "base/Callback.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace zk {

// Fetches and sends by HTTP on a thread of its own. Its answers come in update(), never inside the call.
class Http : public Object {
public:
    using Answer = Callback<void(const std::string& text)>;

    Http();
    ~Http() override;

    // One of the two is called, with what came or with what went wrong.
    void get(const std::string& url, Answer done, Answer failed);
    void put(const std::string& url, std::string content, Answer done, Answer failed);
    void update();
    bool isBusy() const { return !_waiting.empty(); } // an answer is on its way

    static std::string escape(std::string_view text); // fit for a part of an address

private:
    struct Request;
    struct Inner;
    struct Waiting {
        Answer done, failed;
    };
    void ask(std::unique_ptr<Request> request, Waiting waiting);

    std::shared_ptr<Inner> _inner;   // the thread may outlive the client by an answer
    std::map<int, Waiting> _waiting; // by the request's number; its callbacks stay on the client's thread
    int _last = 0;
};

} // namespace zk
