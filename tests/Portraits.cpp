/*
 * Plays through the choice of portraits and portrait frames by tapping the real windows against
 * the practice server. A tap leads to a request, the server's answer changes the role's data, and
 * the tests compare that data with what the window then shows. The photo test goes further: it
 * takes a file from an album folder, sends it to a local listener and follows it into the player's
 * own photo folder and the picture cache. Since windows, cooldowns and the server's delay run on
 * waited time, the waits between the taps belong to the tests.
 */
#include "base/Clock.h"
#include "base/Resources.h"
#include "core/Tables.h"
#include "engine/DeviceStore.h"
#include "loaddata/Setting.h"
#include "module/common/UIUtilWidgets.h"
#include "module/manager/PlayerHeadManager.h"
#include "practice/PracticeServer.h"
#include "state/player/RoleManager.h"
#include "support/Listener.h"
#include "support/PlayerTest.h"
#include "tables/Launcher.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace zk {
namespace {

class Portraits : public PlayerTest {
protected:
    Portraits() { enterGame(); }
    int usedFrame() { return int(the<RoleManager>().getHumanData()->getHeadId()); }
    void change() {
        tap(findNamed("change"));
        wait(.1);
    }
    // A cell of the list of frames, from 1.
    void tapFrame(int frame) {
        Point first = the<Scene>().centre() + Point{-301, 157};
        // Three frames to a row, counted from 0 after the subtraction: frame 6 is 5, so column 5 %
        // 3 = 2 and row 5 / 3 = 1, which is 272 to the right and 132 down. The row needs the
        // integer division, hence the cast after it.
        tapAt(first + Point{136.f * float((frame - 1) % 3), -132.f * float((frame - 1) / 3)});
    }
};

TEST_F(Portraits, FramesAreUsedOnceTheyAreActivated) {
    open("changeFrame");
    EXPECT_TRUE(sees("青竹"));
    EXPECT_TRUE(sees("生命+800"));
    EXPECT_FALSE(sees("使用中"));
    // Frame 3 has not been activated, so it can be looked at, but the button refuses it before
    // anything is sent.
    tapFrame(3);
    EXPECT_TRUE(sees("碧波"));
    change();
    EXPECT_TRUE(sees("还没有激活"));
    EXPECT_EQ(sent<CGModifyUseHeadReq>(), 0);

    wait(3);
    std::int64_t attack = the<RoleManager>().getProp(RoleProp::attack);
    tapFrame(2);
    // The answer takes longer than the 0.1 seconds `change` waits, so frame 6 is selected while
    // the request for frame 2 is still on its way. The answer has to apply to the frame asked for,
    // not to the selection of the moment.
    server().delay = .5;
    change();
    tapFrame(6);
    wait(1);
    server().delay = 0;
    EXPECT_EQ(last<CGModifyUseHeadReq>().headId, 2);
    EXPECT_EQ(usedFrame(), 2);
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::attack), attack + 260) << "what the frame gives";
    Node* mark = find("使用中");
    ASSERT_TRUE(mark);
    // Frame 2 lies in the second column: -301 + 136 = -165 from the centre.
    EXPECT_NEAR(mark->toScreen({}).x, the<Scene>().centre().x - 165, 60)
        << "the one he had chosen, not the selected one";
    // The mark moves with the choice, so a second one may not be found.
    EXPECT_FALSE(sees("使用中") && find("使用中", 2));
    wait(2);
    tapFrame(2);
    change();
    EXPECT_TRUE(sees("正在使用中"));
    // The frame in use is not asked for again; the count is still that of the first request.
    EXPECT_EQ(sent<CGModifyUseHeadReq>(), 1);
}

TEST_F(Portraits, AFrameThatIsLentEndsAfterItsDays) {
    constexpr int Lent = 4;
    open("changeFrame");
    tapFrame(Lent);
    EXPECT_TRUE(sees("30天"));
    change();
    wait(.2);
    ASSERT_EQ(usedFrame(), Lent);
    // 30 * 86400 seconds are the 30 days shown in the window. The frame falls back to 0, the usual
    // one, without a tap.
    the<Clock>().advance(30 * 86400);
    EXPECT_TRUE(comes([this] { return usedFrame() == 0; }, 3));
    EXPECT_FALSE(the<PlayerHeadManager>().getHeadData(Lent));
}

TEST_F(Portraits, BackToTheUsualOnes) {
    // A frame other than the usual one has to be worn first, or there would be nothing to go back
    // from.
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::headId, 4}}});
    open("SettingHead");
    tap(findNamed("mo_ren_tou_xiang_kuang"));
    EXPECT_TRUE(sees("确定要换成默认头像框吗"));
    tap("确定");
    wait(.2);
    EXPECT_EQ(usedFrame(), 0);
    tap(findNamed("mo_ren_tou_xiang"));
    tap("确定");
    wait(.2);
    // An empty name asks for the usual portrait.
    EXPECT_EQ(last<CGModifyHeadNameReq>().headName, "");
    wait(4);
    // Four seconds after the last change the refusal comes at the tap itself, before the question
    // is put.
    tap(findNamed("mo_ren_tou_xiang"));
    EXPECT_FALSE(sees("确定要换成默认头像吗")) << "not again so soon";
    EXPECT_TRUE(sees("太频繁"));
    tap(findNamed("geng_huan_tou_xiang_kuang"));
    EXPECT_TRUE(the<ModuleManager>().isOpen("changeFrame"));
}

TEST_F(Portraits, APhotoFromTheAlbum) {
    // The process id keeps test runs at the same time out of each other's folders.
    auto folder = std::filesystem::temp_directory_path() / ("zelk-portraits-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder / "album");
    // The picture is a PNG under the name of a JPEG, so it can only be read by its content.
    std::filesystem::copy_file(resourcePath("../tests/support/dot.png"), folder / "album/me.jpg");
    DeviceStore::defaultFile = (folder / "store.db").string();
    setenv("XDG_PICTURES_DIR", (folder / "album").c_str(), 1);
    PlayerId player = the<RoleManager>().getPlayerId();
    std::string photos = the<PlayerHeadManager>().getSaveDir(player);

    open("SettingHead");
    tap(findNamed("cong_xiang_ce_xuan_ze"));
    // Each try runs a frame, so the game goes on while the album's picture is awaited.
    ASSERT_TRUE(comesTrue([&] {
        frame();
        return the<ModuleManager>().isOpen("uploadPhoto");
    }));
    shot("portrait-upload");
    tap("上传");
    wait(.1);
    EXPECT_TRUE(sees("网络")) << "there is no place to send it to";
    EXPECT_EQ(sent<CGModifyHeadNameReq>(), 0);

    Listener service;
    // The address is put into the loaded table, where the second attempt finds it; the first one
    // failed for want of it.
    requireRecord<LauncherConfig>().urls["upload"] = service.url();
    wait(11);
    tap("上传");
    tapAt({5, 5}); // beside the window: he need not wait
    EXPECT_FALSE(the<ModuleManager>().isOpen("uploadPhoto"));
    // Laid down while the upload is still unanswered, to see that success clears out the player's
    // earlier photos.
    std::ofstream(photos + "older.jpg") << "another photo";
    std::string answer = "HTTP/1.0 200 OK\r\n\r\n";
    std::string asked = service.answerAndClose(Bytes(answer.begin(), answer.end()), true);
    EXPECT_TRUE(asked.starts_with("PUT /" + player + "_")) << asked;
    EXPECT_TRUE(comesTrue([&] {
        frame();
        return sent<CGModifyHeadNameReq>() == 1;
    }));
    // The game names the photo itself. The same name is sent to the server, is the file's name in
    // the folder, and follows the player's id in the picture's path.
    std::string photo = last<CGModifyHeadNameReq>().headName;
    EXPECT_EQ(listFolder(photos), std::vector<std::string>{photo + ".jpg"}) << "only his portrait stays";
    wait(.2);
    EXPECT_EQ(the<RoleManager>().getHumanData()->getHeadName(), photo);
    EXPECT_TRUE(comesTrue([&] {
        frame();
        return UIUtil::getPlayerHead(player, false, 1) == "head/" + player + "_" + photo + ".jpg";
    }));
    // 3000 * 2000 pixels of four bytes are 24 million bytes. The first call gives an empty path
    // and later ones the picture, so callers have to ask again. What is kept is at most 512 wide.
    writeJpeg({3000, 2000, std::vector<std::uint8_t>(3000 * 2000 * 4, 200)}, photos + "old.jpg");
    EXPECT_EQ(the<PlayerHeadManager>().getPhoto(player, "old"), "")
        << "a photo of the camera's size is read beside the frames";
    EXPECT_TRUE(comesTrue([&] {
        frame();
        return !the<PlayerHeadManager>().getPhoto(player, "old").empty();
    }));
    EXPECT_LE(the<PictureCache>().get("head/" + player + "_old.jpg")->size.width, 512);
    EXPECT_EQ(the<PlayerHeadManager>().getPhoto(player, "../" + photo), "") << "no way out of the folder";

    // The variable and the store's file hold for the whole process and would otherwise reach into
    // later tests.
    unsetenv("XDG_PICTURES_DIR");
    DeviceStore::defaultFile = ":memory:";
    std::filesystem::remove_all(folder);
}

TEST_F(Portraits, Look) {
    for (auto [name, size] : {std::pair{"16-9", Size{1280, 720}}, {"4-3", Size{960, 720}}, {"20-9", Size{1600, 720}}}) {
        resize(size);
        for (const char* screen : {"SettingHead", "changeFrame"}) {
            open(screen);
            wait(.2);
            shot(std::string(screen) + "-" + name);
            // Closed again so that the next screen is not drawn over it.
            close(screen);
        }
    }
}

} // namespace
} // namespace zk
