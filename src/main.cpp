/*
 * Starts the client, or a practice server for others, as the command line asks. The options are
 * read and checked in full before anything is made. Then a Client comes first, since the calls to
 * the<>() work on it, followed by the window, the scene's size and the game with its transport.
 * From there it either steps a clock by hand and saves one picture, or runs the loop of a player's
 * window until that is closed.
 */
#include "base/Clock.h"
#include "base/FrameRate.h"
#include "base/Instance.h"
#include "base/Log.h"
#include "core/TcpTransport.h"
#include "engine/DeviceStore.h"
#include "engine/Scene.h"
#include "engine/Window.h"
#include "module/Game.h"
#include "module/ModuleManager.h"
#include "module/modules/CheatModule/CheatModule.h"
#include "practice/Payment.h"
#include "practice/PracticePort.h"
#include "practice/PracticeTransport.h"

#include <algorithm>
#include <csignal>
#include <iostream>
#include <optional>
#include <sstream>

namespace {

constexpr const char* Help = R"(./play                     plays with the practice server
./play --server HOST:PORT  plays on another server
./play --serve PORT        lets others on this machine play here, without a window
./play --open KEY          begins in the game, with that screen open
./play --shot FILE.png     draws the screen without a display, and ends
./play --keep FILE         the practice server keeps its accounts in that file, in place of the usual one
./play --size 1600x720     with a window, or a picture, of that size
./play --wait SECONDS      before the picture is drawn; 1.5 unless told
./play --pay no|nothing    a recharge is refused, or no word comes of it
./play --log               writes what happens
./play --console           has a line for a developer's commands; "panel" shows ready ones, "screens" all screens
)";

struct Options {
    std::string server, open, shot, keep, pay;
    int width = 1280, height = 720, serve = 0;
    double wait = 1.5;
    bool console = false, help = false, log = false;
};

// Takes the text only if the whole of it is a number within the bounds: "80x" leaves an x over and
// is refused, as are an empty text and 70000 for a port. The target may be changed even when the
// answer is false, so the caller has to give up then.
template <class Number> bool readNumber(const std::string& text, Number& to, Number least, Number most) {
    std::istringstream in(text);
    return in >> to && in.eof() && to >= least && to <= most;
}

bool readSize(const std::string& text, Options& options) {
    // "1600x720" is split at the first x, and both halves must be numbers from 64 to 8192.
    std::size_t cross = text.find('x');
    return cross != std::string::npos && readNumber(text.substr(0, cross), options.width, 64, 8192) &&
           readNumber(text.substr(cross + 1), options.height, 64, 8192);
}

// False for what isn't an option, or has a value that it can't have.
bool readOption(const std::string& word, const std::string& value, Options& options) {
    if (word == "--serve") return readNumber(value, options.serve, 1, 65535);
    if (word == "--wait") return readNumber(value, options.wait, 0., 3600.);
    if (word == "--size") return readSize(value, options);
    // Stored first and compared after; a refused value does no harm, because reading ends there.
    if (word == "--pay") return (options.pay = value) == "no" || value == "nothing";
    std::string* text = word == "--server" ? &options.server
                        : word == "--open" ? &options.open
                        : word == "--shot" ? &options.shot
                        : word == "--keep" ? &options.keep
                                           : nullptr;
    // An empty value is refused, which also catches an option that stands last without its value.
    return text && !(*text = value).empty();
}

std::optional<Options> readOptions(int count, char** words) {
    Options options;
    for (int i = 1; i < count; ++i) {
        // The following word is looked at in advance, but skipped only when an option has used it;
        // --log and the like take none.
        std::string word = words[i], value = i + 1 < count ? words[i + 1] : "";
        if (word == "--log") options.log = true;
        else if (word == "--console") options.console = true;
        else if (word == "--help") options.help = true;
        else if (readOption(word, value, options)) ++i;
        else {
            std::cerr << "./play can't do \"" << word << (value.empty() ? "" : " ") << value << "\"\n\n";
            return std::nullopt;
        }
    }
    return options;
}

// Who plays wants to hear of faults only.
void chooseLog(const Options& options) {
    // With --log the sink stays as it is and more is let through; otherwise the sink is replaced
    // by one that passes on only lines beginning with "error".
    if (options.log) zk::LOG_LEVEL = zk::LOG_MSG = 1;
    else
        zk::setLogSink([](std::string_view line) {
            if (line.starts_with("error")) std::cerr << line << std::endl;
        });
}

void choosePayment(const Options& options) {
    using zk::PracticePayment;
    // Needs a Client, so both ways through the program call it after making one.
    zk::the<PracticePayment>().answer = options.pay == "no"        ? PracticePayment::No
                                        : options.pay == "nothing" ? PracticePayment::Nothing
                                                                   : PracticePayment::Yes;
}

// A picture is drawn of a role that nobody has played.
void keepAccounts(zk::PracticeServer& server, const Options& options) {
    std::string folder = zk::DeviceStore::folder();
    // A file that was named wins over the usual folder. With neither, the server is given no file
    // to keep accounts in.
    if (!options.keep.empty()) server.keepIn(options.keep);
    else if (!folder.empty()) server.keepIn(folder + "practice.accounts");
}

std::unique_ptr<zk::Transport> transportTo(const Options& options) {
    // With another server no practice server is made, so --keep has no effect.
    if (!options.server.empty()) return std::make_unique<zk::TcpTransport>(options.server);
    auto server = std::make_shared<zk::PracticeServer>();
    keepAccounts(*server, options);
    return std::make_unique<zk::PracticeTransport>(server);
}

// Of a type that a signal handler may write. The handler does nothing else; the loop in serve()
// looks at it between its turns.
volatile std::sig_atomic_t isAskedToEnd = 0;

int serve(const Options& options) {
    // Catching both signals lets the loop end and the function return, so the port, the server and
    // the client are taken down in order instead of being cut off.
    for (int request : {SIGINT, SIGTERM}) std::signal(request, [](int) { isAskedToEnd = 1; });
    zk::Client client;
    choosePayment(options);
    zk::PracticeServer server;
    keepAccounts(server, options);
    zk::PracticePort open(server, options.serve);
    // Zero means that the port couldn't be opened.
    if (!open.port()) return 1;
    std::cout << "./play --server localhost:" << open.port() << " plays here" << std::endl;
    while (!isAskedToEnd) open.serve(.05);
    return 0; // with what has been played in its file
}

} // namespace

int main(int count, char** words) {
    auto options = readOptions(count, words);
    // Help that was asked for goes to the output with 0, help after a wrong option to the error
    // stream with 1.
    if (!options || options->help) {
        (options ? std::cout : std::cerr) << Help;
        return options ? 0 : 1;
    }
    chooseLog(*options);
    zk::DEBUG_FPS = options->console;
    // 0 stands for not given, which is why --serve accepts ports only from 1. It leaves before any
    // window is made.
    if (options->serve) return serve(*options);
    bool draws = !options->shot.empty();
    if (draws) {
        zk::DeviceStore::defaultFile = ":memory:";
        // The last 0 keeps a driver that is already set in the environment.
        setenv("SDL_AUDIODRIVER", "dummy", 0); // a picture has no sound
    }
    zk::Client client;
    // Asked once the client exists, but before a window would flash up for a wrong name.
    if (!options->open.empty() && !zk::the<zk::ModuleManager>().exists(options->open)) {
        std::cerr << "There is no screen " << options->open << "; --console lists them\n";
        return 1;
    }
    choosePayment(*options);
    zk::AppWindow window({.width = options->width, .height = options->height, .title = "Zelk", .hidden = draws});
    if (!window.isOpen()) return 1;
    zk::Size points = zk::Scene::sizeFor(options->width, options->height);
    zk::the<zk::Scene>().resize(points);
    // Tells how finely to draw: a picture 1440 high over a scene of 720 points needs 2 pixels a
    // point. Set before the game is made.
    if (draws) zk::PictureCache::pixelsPerPoint = float(options->height) / points.height;
    zk::Game game(transportTo(*options));
    if (options->open.empty()) game.openFirstScreen();
    else game.enterAtOnce(options->open);
    if (options->console) {
        zk::CheatModule::isAllowed = true;
        zk::the<zk::ModuleManager>().open("Cheat");
    }

    if (draws) {
        // Time now moves only by the steps below, so the picture shows the same moment however
        // slow the machine is. The usual 1.5 seconds are about ninety frames; with --wait 0 none
        // is run.
        zk::the<zk::Clock>().stopByHand(zk::the<zk::Clock>().now());
        for (double time = 0; time < options->wait; time += 1 / 60.) {
            zk::the<zk::Clock>().advance(1 / 60.);
            game.frame(1 / 60.);
        }
        // A picture that couldn't be made ends the program with 1.
        return window.shot(options->shot, zk::the<zk::Scene>().size()) ? 0 : 1;
    }
    // A steady number of frames a second while something moves; otherwise it sleeps until something is due, or the
    // player acts.
    auto now = [] { return zk::the<zk::Clock>().running(); };
    auto& rate = zk::the<zk::FrameRate>();
    double last = now();
    while (window.isOpen()) {
        // next is the earliest time for another frame, rest how long the game has nothing to do.
        double next = last + rate.frameTime(), rest = game.untilNextFrame();
        // Sleeps for the longer of the two, but an event can end it early. The loop below then
        // holds out until next, so a stream of events can't drive the frames faster than the rate.
        // With 2 seconds of rest and a key after 5 ms, the frame comes at about 17 ms if the rate
        // is sixty.
        window.pollEvents(std::max(rest, next - now()));
        while (window.isOpen() && now() < next) window.pollEvents(next - now());
        double time = now();
        // A frame after a rest is left out, as its long gap would look like a slow machine.
        if (rest <= 0) rate.passed(time - last);
        // The game gets the time that really passed, sleep included, so it keeps up with the
        // clock.
        game.frame(time - last);
        last = time;
        window.draw();
    }
}
