/*
 * Feeds the client and the practice server what they can't rely on: random and extreme messages,
 * floods, broken connections, pictures that are none, faulty tables and a store whose process is
 * killed. The fixture gathers the log in a string, because many faults show only there. Network
 * tests answer from a listener or a port on this machine, and have to run frames while they wait,
 * since answers are handed over in frames. Where global settings or files are changed, they are
 * mostly put back at the end of the test.
 */
#include "base/Log.h"
#include "base/Resources.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "core/TcpTransport.h"
#include "device/LoaderManager.h"
#include "device/SysUtils.h"
#include "device/TextureManager.h"
#include "engine/DeviceStore.h"
#include "engine/Http.h"
#include "practice/PracticePort.h"
#include "protocol/Login.h"
#include "protocol/Player.h"
#include "protocol/World.h"
#include "state/LoginManager.h"
#include "state/world/WorldManager.h"
#include "support/AnyMessage.h"
#include "support/Listener.h"
#include "support/PlayerTest.h"
#include "tables/Launcher.h"

#include <algorithm>
#include <arpa/inet.h>
#include <csignal>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <random>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace zk {
namespace {

// Whatever comes from outside: the client goes on.
class BadInput : public PlayerTest {
protected:
    // setLogSink returns the sink it replaces, which is kept and put back by the destructor. The
    // lambda holds this object, so it may not stay installed longer than the object lives.
    BadInput() : _log(setLogSink([this](std::string_view line) { log += line; })) {}
    ~BadInput() override { setLogSink(std::move(_log)); }

    // Small numbers mostly, as messages hold them, now and then anything.
    Bytes anything(std::string_view message) {
        // The frame begins with the true number of the message, so the bytes behind it reach that
        // message's decoder instead of being dropped as unknown.
        Bytes frame;
        writeNumber(frame, nameHash(message));
        std::size_t length = random() % 80;
        // Seven draws in eight give a byte from 0 to 11; the eighth gives any from 0 to 255. A
        // length of 0 is possible too and leaves the number alone.
        for (std::size_t i = 0; i < length; ++i) frame.push_back(std::uint8_t(random() % 8 ? random() % 12 : random()));
        return frame;
    }

    std::string log;
    std::mt19937 random = wildNumbers();

private:
    // Must stay the last member: its initializer installs the sink, which writes to log, and
    // members are built in the order of their declaration.
    LogSink _log;
};

TEST_F(BadInput, AnyBytesOfAnyMessage) {
    enterGame();
    for (const char* key : {"World", "Main"}) open(key);
    wait(2);
    auto& messages = the<MsgManager>();
    std::vector<std::string_view> fromServer = messages.known(), toServer = PracticeServer::answered();
    // Guards against a list so short that the loops below would prove nothing.
    EXPECT_GT(fromServer.size(), 50u);
    // All names draw from one generator. Sorted, they take its numbers in the same order however
    // the lists were put together.
    std::sort(fromServer.begin(), fromServer.end());
    std::sort(toServer.begin(), toServer.end());
    for (int round = 0; round < 30; ++round) {
        for (std::string_view name : fromServer) {
            SCOPED_TRACE(name);
            messages.dispatchFrame(anything(name));
        }
        for (std::string_view name : toServer)
            if (PracticePlayer* player = server().player()) server().receive(*player, anything(name));
        wait(.05);
    }
    // No number can be read from these two bytes, so there is no message to look for; the client
    // says so in the log and goes on.
    messages.dispatchFrame(Bytes{0xFF, 0xFF});
    EXPECT_NE(log.find("a message without a number"), std::string::npos);
}

TEST_F(BadInput, ExtremeValuesInAnyMessage) {
    enterGame();
    for (const char* key : {"World", "Main"}) open(key);
    wait(2);
    auto& messages = the<MsgManager>();
    std::vector<std::string_view> known = messages.known();
    for (int round = 0; round < 30; ++round)
        for (const AnyMessage& message : AnyMessage::all()) {
            // Messages for which the client has no handler are left out here; those to the server
            // have their turn in the second loop.
            if (!std::ranges::count(known, message.name)) continue;
            SCOPED_TRACE(message.name);
            Bytes frame = message.wildFrame(random);
            // Processor time, not time of day, so a busy machine doesn't fail the test. The frames
            // after the message are measured too, as a wild value may cost its time only there.
            std::clock_t start = std::clock();
            messages.dispatchFrame(frame);
            wait(.05);
            EXPECT_LT(double(std::clock() - start) / CLOCKS_PER_SEC, 5);
        }
    for (int round = 0; round < 30; ++round)
        for (const AnyMessage& message : AnyMessage::all())
            if (PracticePlayer* player = server().player(); player && message.name.starts_with("CG")) {
                SCOPED_TRACE(message.name);
                server().receive(*player, message.wildFrame(random));
            }
}

TEST_F(BadInput, AFloodIsBounded) {
    enterGame();
    wait(.5);
    GCObjEnterNotify crowd;
    // Only the ids are filled, so each monster takes a few bytes in the frame but a whole record
    // once decoded.
    crowd.monsterList.resize(100000);
    for (std::size_t i = 0; i < crowd.monsterList.size(); ++i) crowd.monsterList[i].objId = std::to_string(i);
    Bytes frame;
    writeNumber(frame, nameHash("GCObjEnterNotify"));
    encode(crowd, frame);
    EXPECT_FALSE(the<MsgManager>().dispatchFrame(frame)) << "what a few bytes hold may not fill the memory";
    GCPlayerDataUpdata many;
    for (int i = 0; i < 300000; ++i) many.baseAttr[i] = 1;
    frame.clear();
    writeNumber(frame, nameHash("GCPlayerDataUpdata"));
    encode(many, frame);
    EXPECT_FALSE(the<MsgManager>().dispatchFrame(frame)) << "nor hold up a frame";
    // A crowd of 5000 passes the decoder, yet the world takes in fewer than 3000 of them.
    crowd.monsterList.resize(5000);
    push(crowd);
    EXPECT_LT(the<WorldManager>().getQuarnel().getObjs().size(), 3000u);

    // What there is no time for in one frame comes in the next ones.
    struct Slow : Object {
        int heard = 0;
        void hear(const GCHeartBeatRsp&) { ++heard, std::this_thread::sleep_for(std::chrono::milliseconds(5)); }
    };
    Ref<Slow> slow = new Slow;
    auto& net = the<MsgManager>();
    net.registerMsg(slow.get(), &Slow::hear);
    // Four messages of 5 milliseconds use up the 20 allowed for a frame. Up to 6 are let pass, and
    // the rest of the 20 must follow within the next second, none of them lost.
    net.timeToHandle = .02;
    for (int i = 0; i < 20; ++i) server().player()->send(GCHeartBeatRsp{});
    // Named with its class because the local variable frame hides the method.
    PlayerTest::frame();
    EXPECT_LE(slow->heard, 6);
    wait(1);
    EXPECT_EQ(slow->heard, 20);
    // The listener was registered by a plain pointer, so it is taken out before the last reference
    // to it goes.
    net.removeAll(slow.get());
}

TEST_F(BadInput, AConnectionThatBreaksInAFrame) {
    LOG_LEVEL = 1;
    Bytes whole;
    appendFrame(whole, Bytes{1, 2, 3});
    Bytes half = whole;
    // Both cases start with one whole frame. The first goes on with a frame short of its last two
    // bytes, the second with a length far beyond what follows it.
    half.insert(half.end(), whole.begin(), whole.end() - 2);
    Bytes endless = whole;
    endless.insert(endless.end(), {0xFF, 0xFF, 0xFF, 0x7F, 1});
    for (const auto& [bytes, told] :
         {std::pair{half, "cut in the middle of a frame"}, {endless, "a frame is too long"}}) {
        Listener listener;
        TcpTransport transport;
        transport.connect("127.0.0.1", listener.port);
        listener.answerAndClose(bytes);
        // The failure is awaited first and the frame taken afterwards: what arrived whole must
        // still be there once the connection is gone.
        EXPECT_TRUE(comesTrue([&] { return transport.status() == NetStatus::Failed; }));
        Bytes frame;
        EXPECT_TRUE(transport.receive(frame)) << "what came whole before";
        EXPECT_EQ(frame, (Bytes{1, 2, 3}));
        EXPECT_FALSE(transport.receive(frame));
        EXPECT_NE(log.find(told), std::string::npos) << log;
    }
    LOG_LEVEL = 0;
}

TEST_F(BadInput, PicturesAreFetchedOrLeftOut) {
    struct Ear : Object {
        int width = 0;
        void take(const std::string&, const Ref<Picture>& picture) { width = int(picture->size.width); }
    };
    Ref<Ear> ear = new Ear;
    auto& textures = the<TextureManager>();
    std::string png = readFile(resourcePath("../tests/support/pixel.png")).value_or("");
    for (const auto& [file, body, width] :
         {std::tuple{"fetched/good.png", png, 1}, {"fetched/bad.png", std::string("<html>not found</html>"), 0}}) {
        Listener listener;
        // Every listener has a port of its own, so the address is set anew in each pass.
        requireRecord<LauncherConfig>().urls["resource"] = "http://127.0.0.1:" + std::to_string(listener.port) + "/";
        ear->width = 0;
        EXPECT_EQ(the<LoaderManager>().isNeedUpdate(file), 1);
        textures.requestSkin(file, {ear.get(), &Ear::take});
        // The length is true even for the bad body, 22 bytes of HTML. The download itself thus
        // succeeds, and only the decoding can turn it down.
        std::string answer = "HTTP/1.0 200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
        listener.answerAndClose(Bytes(answer.begin(), answer.end()), true);
        EXPECT_TRUE(comesTrue([&] {
            frame();
            return ear->width > 0 || log.find("is no picture") != std::string::npos;
        }));
        EXPECT_EQ(ear->width, width);
        // A file that turned out to be no picture still counts as needing an update, so a later
        // request may fetch it again.
        EXPECT_EQ(the<LoaderManager>().isNeedUpdate(file), width ? 0 : 1);
    }
    // The bad picture came last and left the width at 0, so any change seen here comes from this
    // request. Even a picture that needs no fetching is handed over only in the next frame.
    textures.requestSkin("#main2plist/icon_131.png", {ear.get(), &Ear::take});
    EXPECT_EQ(ear->width, 0) << "never inside the call";
    frame();
    EXPECT_EQ(ear->width, 56);
}

TEST_F(BadInput, ARedirectionLeadsToNoFile) {
    struct Ear : Object {
        std::string done, failed;
    };
    Ref<Ear> ear = new Ear;
    // The target exists and has an absolute path; canonical throws if it is missing. An empty
    // result therefore can't be due to a wrong path.
    std::string file = std::filesystem::canonical(resourcePath("../tests/support/pixel.png")).string();
    Listener listener;
    the<Http>().get("http://127.0.0.1:" + std::to_string(listener.port) + "/",
                    {ear.get(), [ear = ear.get()](const std::string& body) { ear->done = body; }},
                    {ear.get(), [ear = ear.get()](const std::string& fault) { ear->failed = fault; }});
    std::string answer = "HTTP/1.0 302 Found\r\nLocation: file://" + file + "\r\n\r\n";
    listener.answerAndClose(Bytes(answer.begin(), answer.end()), true);
    // Either answer ends the wait, and then nothing of the file may have come through.
    EXPECT_TRUE(comesTrue([&] {
        frame();
        return !ear->failed.empty() || !ear->done.empty();
    }));
    EXPECT_EQ(ear->done, "");
}

TEST_F(BadInput, PicturesFromOutsideStaySmall) {
    // A gigantic photo, as the album may hold it, and files that promise more than they have.
    std::string photo = (std::filesystem::temp_directory_path() / ("zelk-photo-" + std::to_string(getpid()))).string();
    ASSERT_TRUE(writeJpeg({5000, 3000, std::vector<std::uint8_t>(5000 * 3000 * 4, 0x80)}, photo));
    // The longer side is brought to 512 and the other follows: 3000 * 512 / 5000 is 307.2, cut to
    // 307. The grey may be off by 2, as JPEG doesn't keep values exactly.
    Pixels small = readPictureFile(readFile(photo).value_or(""), 512);
    std::filesystem::remove(photo);
    EXPECT_EQ(small.width, 512);
    EXPECT_EQ(small.height, 307);
    EXPECT_NEAR(small.rgba[0], 0x80, 2);
    std::string png = readFile(resourcePath("../tests/support/pixel.png")).value_or("");
    EXPECT_EQ(readPictureFile(png).width, 1);
    // Width and height of a PNG stand at bytes 16 to 23, big end first. Both become 32767, which
    // would need over 4 GB at four bytes a pixel. The length 8 is given because the literal holds
    // zeros.
    png.replace(16, 8, std::string("\0\0\x7f\xff\0\0\x7f\xff", 8));
    for (const std::string& file :
         {png, std::string("<svg xmlns='http://www.w3.org/2000/svg' width='30000' height='30000'/>"),
          std::string("\xff\xd8\xff"), std::string()})
        EXPECT_TRUE(readPictureFile(file).rgba.empty());
}

TEST_F(BadInput, FetchedPicturesStayOnTheDevice) {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / ("zelk-device-" + std::to_string(getpid()));
    // Set before the loader is first used here, so that what it keeps goes to a real file in this
    // folder and not into memory.
    DeviceStore::defaultFile = (folder / "store.db").string();
    auto& loader = the<LoaderManager>();
    loader.keep("fetched/good.png", readFile(resourcePath("../tests/support/pixel.png")).value_or(""));
    // Kept without a look inside: isNeedUpdate gives 0 for this one too, until a request tries to
    // decode it.
    loader.keep("fetched/bad.png", "half a pic");
    // The last path enters a folder and then climbs two levels, so it ends above the start
    // although it doesn't begin with dots.
    for (const char* outside : {"../escaped.png", "/escaped.png", "a/../../escaped.png"})
        EXPECT_EQ(loader.placeOf(outside), "");
    struct Ear : Object {
        std::vector<std::string> heard;
        void take(const std::string& file) { heard.push_back(file); }
    };
    Ref<Ear> one = new Ear, other = new Ear;
    for (const char* file : {"fetched/good.png", "fetched/bad.png"}) {
        EXPECT_EQ(loader.isNeedUpdate(file), 0);
        for (const Ref<Ear>& ear : {one, other}) the<TextureManager>().requestSkin(file, {ear.get(), &Ear::take});
    }
    // Both ends are awaited: the good picture has reached the second listener, and the bad one has
    // been found out and is wanted again.
    comesTrue([&] {
        frame();
        return !other->heard.empty() && loader.isNeedUpdate("fetched/bad.png");
    });
    EXPECT_EQ(one->heard, std::vector<std::string>{"fetched/good.png"});
    EXPECT_EQ(other->heard, one->heard) << "both have asked";
    EXPECT_EQ(loader.isNeedUpdate("fetched/bad.png"), 1) << "it is fetched again";
    DeviceStore::defaultFile = ":memory:";
    std::filesystem::remove_all(folder);
}

TEST_F(BadInput, APhotoIsSentOrThePlayerIsToldWhyNot) {
    struct Ear : Object {
        std::string heard;
        void take(const std::string& result) { heard = result; }
    };
    Ref<Ear> ear = new Ear;
    std::string photo = resourcePath("../tests/support/pixel.png");
    Listener listener;
    // A reference into the table, so the assignment below changes the address that the upload
    // reads.
    auto& url = requireRecord<LauncherConfig>().urls["upload"];
    url = "http://127.0.0.1:" + std::to_string(listener.port) + "/";
    for (const auto& [answer, told] : {std::pair<std::string, std::string>{"HTTP/1.0 200 OK\r\n\r\n", "SUCCESS"},
                                       {"HTTP/1.0 403 Forbidden\r\n\r\n", L("net_wangluocuowu")}}) {
        ear->heard.clear();
        // The name holds dots, a slash and a space, and the upload must come through with it all
        // the same.
        the<SysUtils>().upload({ear.get(), &Ear::take}, photo, "1_../a b.jpg");
        listener.answerAndClose(Bytes(answer.begin(), answer.end()), true);
        EXPECT_TRUE(comesTrue([&] {
            frame();
            return !ear->heard.empty();
        }));
        EXPECT_EQ(ear->heard, told);
    }
    ear->heard.clear();
    // Without a file there is nothing to send, and the listener isn't needed. The fault still
    // comes by the callback, one frame later, like an answer from the network.
    the<SysUtils>().upload({ear.get(), &Ear::take}, "no such file", "1.jpg");
    EXPECT_EQ(ear->heard, "") << "never inside the call";
    frame();
    EXPECT_EQ(ear->heard, L("net_wangluocuowu"));
}

TEST_F(BadInput, TheGameRunsOverARealConnection) {
    PracticeServer elsewhere;
    PracticePort port(elsewhere, 0);
    the<MsgManager>().setTransport(std::make_unique<TcpTransport>("127.0.0.1:" + std::to_string(port.port())));
    the<LoginManager>().enterAtOnce();
    // Server and client share this thread, so each turn serves the port and then runs a frame.
    // Without either of them the login would stand still.
    EXPECT_TRUE(comesTrue([&] {
        port.serve(0);
        frame();
        return the<WorldManager>().getHero() != nullptr;
    }));
    // Rubbish from somebody else bothers nobody.
    TcpTransport other;
    other.connect("127.0.0.1", port.port());
    other.send(Bytes{9, 9, 9});
    other.send(Bytes(100000, 0xEE));
    // Only the port is served here and no frame of the game runs, so the client sends nothing new
    // that could take the place of "?" as the last message received.
    EXPECT_TRUE(comesTrue([&] {
        port.serve(0);
        return elsewhere.players().size() == 2 && elsewhere.received.back() == "?";
    }));
    // Who asks without end waits for his turn.
    for (int i = 0; i < 5000; ++i) other.send(Bytes{9});
    // A hundred short turns may take in fewer than 1000 of the 5000 messages, so one connection
    // can't hold up the server for the others.
    for (int i = 0; i < 100; ++i) port.serve(.001);
    EXPECT_LT(elsewhere.received.size(), 1000u);
    EXPECT_EQ(the<MsgManager>().status(), NetStatus::Success);
}

TEST_F(BadInput, TheDeviceStoreSurvivesItsProcess) {
    std::string file = (std::filesystem::temp_directory_path() / ("zelk-store-" + std::to_string(getpid()))).string();
    int stored[2];
    ASSERT_EQ(pipe(stored), 0);
    // The child writes without end and reports a number through the pipe only after flushing it.
    // Whatever the parent has read must therefore be found in the file later.
    pid_t child = fork();
    if (child == 0) {
        DeviceStore store(file);
        for (int i = 1;; ++i) {
            store.setIntegerForKey("number", i);
            store.setStringForKey("text" + std::to_string(i), std::string(200, 'x'));
            // Flushed at every fifth number, so 5, 10, 15 and so on are reported.
            if (i % 5) continue;
            store.flush();
            // _exit leaves at once, without the exit handlers the child has inherited from the
            // test program.
            if (write(stored[1], &i, sizeof i) != sizeof i) _exit(1);
        }
    }
    int last = 0;
    // Ends with the first report of 200 or more, or when reading fails; the work is done in the
    // condition.
    while (last < 200 && read(stored[0], &last, sizeof last) == sizeof last) {
    }
    // SIGKILL can't be caught, so the child has no chance to tidy up. It is waited for before the
    // file is opened here.
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    ::close(stored[0]);
    ::close(stored[1]);
    {
        DeviceStore store(file);
        // The child may have got further before it died, so the number can be larger than the last
        // one reported, but not smaller.
        EXPECT_GE(store.getIntegerForKey("number"), last);
        EXPECT_EQ(store.getStringForKey("text" + std::to_string(last)).size(), 200u);
    }
    std::ofstream(file, std::ios::binary) << "this was a store once";
    {
        DeviceStore store(file);
        EXPECT_EQ(store.getIntegerForKey("number"), 0);
        // There is no flush here: the store must write on its own when it is destroyed at the end
        // of the block.
        store.setIntegerForKey("number", 5);
    }
    EXPECT_EQ(DeviceStore(file).getIntegerForKey("number"), 5) << "a new one was begun";
    {
        rlimit usual{};
        getrlimit(RLIMIT_FSIZE, &usual);
        // Only the soft limit falls to 0; the hard one stays, so the process may raise it again.
        // No file can grow while this holds.
        rlimit full{0, usual.rlim_max};
        // By default this signal ends the process; ignored, it lets the write fail with an error
        // instead.
        std::signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &full);
        DeviceStore store(file);
        setrlimit(RLIMIT_FSIZE, &usual);
        EXPECT_EQ(store.getIntegerForKey("number"), 5) << "it is read where there is no room";
        store.setIntegerForKey("number", 6);
        EXPECT_TRUE(store.flush()) << "and written once there is some";
    }
    EXPECT_EQ(DeviceStore(file).getIntegerForKey("number"), 6);
    // Compares by prefix, to find also what the store has laid beside the file under a longer
    // name.
    for (const auto& entry : std::filesystem::directory_iterator(std::filesystem::temp_directory_path()))
        if (entry.path().string().starts_with(file)) std::filesystem::remove(entry.path());
}

// The defaults matter to the test: a field that fails to read must still show them, as level does
// with 1.
struct BrokenRow {
    static constexpr std::string_view table = "cfg.test.broken";
    std::string name{};
    int level = 1;
    std::uint8_t small = 0;
    std::vector<int> list{};
    ZK_FIELDS(name, level, small, list)
};

TEST_F(BadInput, ATableTellsItsFaultsByLineAndField) {
    constexpr std::string_view Text = R"(local t = {}
t[1] = {name = "good", level = 7}
t[2] = {name = {}, level = "high"}
t[3] = {small = 300, list = 5}
t[4] = {level = 2,, name = "comma"}
t[5] = {level = os.exit()}
t[6] = {name = "open
t[7] = {name = "after", level = 9}
t[8] = {level = 3
return t)";
    constexpr std::string_view Told[] = {
        "broken:3: 2.name", "broken:3: 2.level", "broken:4: 3.small", "broken:4: 3.list",
        "broken:5:",        "broken:6:",         "broken:7:",         "broken:9:"};
    std::filesystem::path file = resourcePath("cfg/test/broken");
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file, std::ios::binary) << Text;
    // The table is read by this call, so the file must be there before it and can go right after
    // it.
    auto& table = require<BrokenRow>();
    std::filesystem::remove_all(file.parent_path());
    for (std::string_view fault : Told) EXPECT_NE(log.find(fault), std::string::npos) << fault << " in " << log;
    // Row 7 follows three rows with broken syntax, so the reader must find its way back at the
    // next line, even after a string left open.
    ASSERT_TRUE(table.find(1) && table.find(7));
    EXPECT_EQ(table.find(1)->level, 7);
    EXPECT_EQ(table.find(7)->level, 9);
    EXPECT_EQ(table.find(2)->level, 1) << "a field that can't be read keeps its default";
}

TEST_F(BadInput, PicturesThatAreNone) {
    std::filesystem::path folder = resourcePath("image");
    std::ofstream(folder / "broken.png", std::ios::binary) << "\x89PNG\r\n\x1a\n and no more";
    std::ofstream(folder / "broken.svg", std::ios::binary) << "<svg width=";
    // The first has the right signature and nothing behind it; the others name a missing file, a
    // missing sheet and nothing at all. Each must give a picture that can be used, not null.
    for (const char* name : {"image/broken.png", "image/unknown.png", "#nosheet/nothing.png", ""}) {
        Ref<Picture> picture = the<PictureCache>().get(name);
        ASSERT_TRUE(picture) << name;
        EXPECT_GE(picture->size.width, 0);
    }
    std::filesystem::remove(folder / "broken.png");
    std::filesystem::remove(folder / "broken.svg");
}

} // namespace
} // namespace zk
