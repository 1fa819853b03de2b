#pragma once
#include "base/Instance.h"
#include "core/MsgManager.h"
#include "engine/Scene.h"
#include "module/ModuleManager.h"

#include <gtest/gtest.h>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace zk {

class Game;
class PracticeServer;

// Starts the whole client without a display and acts as a player does: opens a screen, taps what is written on it,
// types, drags, waits, and reads what can be seen. The clock moves only with the test. Whoever leaves a handler, a
// timer or a node behind when the client ends makes the test fail.
class PlayerTest : public testing::Test {
public:
    PlayerTest();
    ~PlayerTest() override;

protected:
    void TearDown() override;

    // ---- screens
    bool open(std::string_view moduleName, const Data& loadData = {});
    template <class LoadData>
    requires requires { LoadData::key; }
    bool open(LoadData data) { return open(LoadData::key, Data(std::move(data))); }
    void close(std::string_view moduleName) { the<ModuleManager>().close(moduleName); }
    bool isOpen(std::string_view moduleName) const { return the<ModuleManager>().isOpen(moduleName); }
    // Screens that others build: something without a view that only tells what it was opened with.
    void standIn(std::initializer_list<std::string_view> moduleNames);
    template <class LoadData> const LoadData& openedWith() { return openedWith(LoadData::key).template as<LoadData>(); }
    template <class Module> Module& module(std::string_view moduleName) {
        return dynamic_cast<Module&>(*the<ModuleManager>().getModule(moduleName));
    }

    // ---- the player's hands. Texts are found wherever they are written, also on pictures; of several the topmost one
    // counts, or the one of that number, from 1.
    void tap(std::string_view text, int which = 1);
    void tap(Node* node);
    void tapAt(Point screen);
    void doubleTap(std::string_view text);
    void doubleTap(Node* node); // faster than he sees what comes of the first one
    void press(Point screen);   // and keeps the finger there
    void release(Point screen);
    void drag(Point from, Point to, double time = .2);
    void type(std::string_view text); // into the box that has the focus, or the first one in sight
    void wait(double seconds);        // in frames of a sixtieth
    void frame() { wait(1 / 60.); }
    template <class Condition> bool comes(Condition condition, int seconds) { // waits for it
        for (int i = 0; i < 4 * seconds && !condition(); ++i) wait(.25);
        return condition();
    }

    // ---- the player's eyes, which see nothing that a window or a background covers
    bool sees(std::string_view text) const;                // a text that holds it is in sight
    void waitFor(std::string_view text, int seconds = 30); // until it is in sight, which it must come to be
    std::vector<std::string> texts() const;                // all in sight, in drawing order
    Node* find(std::string_view text, int which = 1) const;
    Node* findNamed(std::string_view name) const; // the first visible node of that name
    void shot(std::string_view name);             // draws the screen into the gallery, build/gallery/NAME.png
    void resize(Size points);                     // another shape of screen

    // ---- the server
    template <class Message> void push(const Message& message) { the<MsgManager>().dispatchMsg(message); }
    template <class Message> int sent() const { return int(framesOf(typeName<Message>()).size()); }
    bool sentAny() const { return !_sent.empty(); }
    template <class Message> Message last() const {
        Message message{};
        auto frames = framesOf(typeName<Message>());
        if (frames.empty()) ADD_FAILURE() << typeName<Message>() << " was not sent";
        else decode(frames.back(), message);
        return message;
    }
    void cut() { the<MsgManager>().transport()->close(); } // the connection breaks
    void forgetSent() { _sent.clear(); }
    PracticeServer& server() { return *_server; }
    // A test's role is bare: a level, money, and nothing else. What he has from the start of some features, by their
    // files in src/zelk/practice, is told before he enters: startsWith({"Bag", "Task"}).
    void startsWith(std::set<std::string> features);
    void enterGame(); // the practice role is in the game, without its way through the screens
    // He is on the main screen for so many seconds; what told about the time offline is closed again.
    void enterMainScreen(double seconds = 5.5, int scene = 0);
    void createRole(); // somebody new comes through the first screens, and begins at level 1

private:
    struct Seen {
        Node* node;
        std::string text;
        Rect place; // on the screen
    };
    struct Sent {
        std::string name;
        Bytes frame;
    };
    const Data& openedWith(std::string_view moduleName) const;
    std::vector<Seen> seen() const;
    std::vector<ByteView> framesOf(std::string_view name) const;

    std::unique_ptr<Client> _client;
    std::shared_ptr<PracticeServer> _server;
    std::unique_ptr<Game> _game;
    std::vector<Sent> _sent;
};

} // namespace zk
