#pragma once
#include "module/UIModule.h"
#include "module/modules/CheatModule/CheatCommands.h"
#include "protocol/Login.h"

namespace zk {

class EditBox;
class Label;

// The developer's console: a line for commands over everything else. It is only there in a client that was started with
// it. What the client doesn't know itself is a command for the server.
class CheatModule : public UIModule {
public:
    static inline bool isAllowed = false;

    bool checkCanOpen(const Data&) override { return isAllowed; }
    void doit(const std::string& line);
    void process(); // the present command once more

protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    bool clientProcess(CheatWords& words);
    void onTyped();
    void toggleHistory();
    void repeat(std::string_view interval);
    void onGCLoginRsp(const GCLoginRsp& answer);
    void showServer();

    std::optional<CheatWords> _command; // words may be changed by what they call
    Ref<CheatCommands> _commands;
    EditBox* _box;
    Label *_last, *_server;
    Node* _showcase;
    Ref<Node> _history;
};

} // namespace zk
