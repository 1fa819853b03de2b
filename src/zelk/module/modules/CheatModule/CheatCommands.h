#pragma once
#include "core/Processable.h"
#include "engine/Movie.h"
#include "module/modules/CheatModule/Notation.h"

#include <optional>
#include <string_view>

namespace zk {

class CheatModule;
class CheatPanel;
class GuideLogPanel;
class Node;

using CheatWords = Notation::Words;

// The commands that the client runs itself, by their first word. Missing and odd words do no harm.
class CheatCommands : public Disposable {
public:
    CheatCommands(CheatModule& console, Node* showcase);
    ~CheatCommands() override;
    void dispose() override;     // with all that they show
    bool run(CheatWords& words); // false for a word that isn't theirs
    static std::vector<std::string_view> words();
    // Only a server that says so gets commands and requests from here: the practice server does.
    static bool mayAsk();

private:
    using Run = void (CheatCommands::*)(CheatWords& words);
    struct Command {
        std::string_view word;
        Run run;
    };
    static const std::vector<Command>& all();

    // the server
    void additem(CheatWords& words);
    void schedule(CheatWords& words);
    void setProperties(CheatWords& words);
    void image(CheatWords& words);
    void cleanbag(CheatWords& words);
    void send(CheatWords& words);
    // screens, messages and events
    void open(CheatWords& words);
    void close(CheatWords& words);
    void reopen(CheatWords& words);
    void layoutTool(CheatWords& words);
    void notice(CheatWords& words);
    void link(CheatWords& words);
    void receive(CheatWords& words);
    void event(CheatWords& words);
    void allopen(CheatWords& words);
    void simulate(CheatWords& words);
    void panel(CheatWords& words);
    void screens(CheatWords& words);
    // the world
    void scene(CheatWords& words);
    void addobj(CheatWords& words);
    void removeobj(CheatWords& words);
    void skill(CheatWords& words);
    void showblock(CheatWords& words);
    void position(CheatWords& words);
    // what is shown and heard
    void spine(CheatWords& words);
    void spine2(CheatWords& words);
    void skin(CheatWords& words);
    void testgray(CheatWords& words);
    void playmovie(CheatWords& words);
    void effect(CheatWords& words);
    void audio(CheatWords& words);
    void stopaudio(CheatWords& words);
    // switches
    void frame(CheatWords& words);
    void timescale(CheatWords& words);
    void loglevel(CheatWords& words);
    void logtype(CheatWords& words);
    void msg(CheatWords& words);
    void uiMode(CheatWords& words);
    // tutorial and tasks
    void guide(CheatWords& words);
    void openguide(CheatWords& words);
    void closeguide(CheatWords& words);
    void guidecfg(CheatWords& words);
    void task(CheatWords& words);
    // tools
    void test(CheatWords& words);
    void testFile(CheatWords& words);
    void checkcfg(CheatWords& words);

    void emptyShowcase();
    Ref<MoviePlayer> playSpine(const std::string& name, float scaleX, float scaleY);

    CheatModule& _console;
    Node* _showcase;
    Ref<MoviePlayer> _spines[2], _movie;
    Ref<Node> _position;
    Ref<GuideLogPanel> _guideLog;
    Ref<CheatPanel> _panel;
    int _depth = 0; // of files that run files
};

} // namespace zk
