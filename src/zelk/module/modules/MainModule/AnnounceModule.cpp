/*
 * Fills a page with four texts, chosen anew on each load and whenever the NEW_DAY event comes.
 * showDay asks textOf for each line; textOf looks up the line's number in the config table and
 * lets dayOf pick the entry. Links inside the texts go through onPathHandler, which either refuses
 * with a short word or follows the link and closes the page.
 */
#include "module/modules/MainModule/AnnounceModule.h"

#include "core/Tables.h"
#include "device/GameLauncher.h"
#include "events/Day.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/window/Window.h"
#include "module/manager/ByItself.h"
#include "module/manager/LinkManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/growth/ArtifactsManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(AnnounceModule)
ZK_COMES_AS(Greeting)

namespace {

constexpr Size Page{560, 520};
constexpr float PageY = 40, ButtonY = -265;
constexpr int LastLine = 4;
constexpr float FirstLine = 175, LineGap = 104, LineWidth = 470; // from the middle of the page

// What a line says from day to day; the last text stays.
struct ContentPreviewConfig {
    static constexpr std::string_view table = "cfg.role.contentpreviewconfig";
    std::vector<std::string> contenttext{};
    ZK_FIELDS(contenttext)
};

// Links to functions that may not be open, and what is said then.
struct Gate {
    std::string_view link;
    int funcId;
    std::string_view refusal;
};
constexpr Gate Gates[] = {
    {"9055", 55, "开服活动已结束"}, {"9056", 55, "开服活动已结束"}, {"1081", 66, "特惠活动未开启"}};

// The last line follows the days on which the player has come, the others those of the server.
int dayOf(int line) {
    if (line < LastLine) return GameUtil::getOpenServerDay();
    const PlayerRecord* player = the<RoleManager>().getHumanData();
    int day = player ? int(player->getDailyUpdateTimes()) : 1;
    return day ? day : the<ArtifactsManager>().getOnlineDays();
}

std::string textOf(int line) {
    const ContentPreviewConfig* cfg = require<ContentPreviewConfig>().find(line);
    if (!cfg || cfg->contenttext.empty()) return {};
    // Days count from 1, indexes from 0: with three texts, day 2 gives index 1, day 9 is held at 3
    // and gives index 2, and day 0 gives index 0. An empty list must be turned away before this,
    // since clamp needs an upper bound that is not below the lower one.
    return cfg->contenttext[std::size_t(std::clamp(dayOf(line), 1, int(cfg->contenttext.size())) - 1)];
}

} // namespace

bool AnnounceModule::checkCanOpen(const Data&) { return !GameLauncher::IS_AUDIT_VERSION; }

void AnnounceModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::NEW_DAY, &AnnounceModule::showDay, isRegister);
}

void AnnounceModule::build() {
    auto* page = _root->add<Window>(Page, "内容预告", WindowType::SecondLevel)->pos(0, PageY);
    for (int line = 1; line <= LastLine; ++line)
        (_lines[line - 1] = page->add<RichText>("", 20, Palette::COLOR_NEW_5))
            ->wrap(LineWidth)
            ->lineSpacing(12)
            ->onLink({this, &AnnounceModule::onPathHandler})
            ->anchor(0, 1)
            ->pos(-LineWidth / 2, FirstLine - LineGap * float(line - 1));
    _root->add<Button>(UIUtil::YELLOW_FLOWER)
        ->face("word/fubentongguan_zi_wozhidaole.png")
        ->pos(0, ButtonY)
        ->onTap({this, &AnnounceModule::onClose});
}

void AnnounceModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    showDay();
    the<UIManager>().addUIShowEffect(_root.get(), {this, &AnnounceModule::onClose});
}

void AnnounceModule::showDay() {
    for (int line = 1; line <= LastLine; ++line) _lines[line - 1]->set(textOf(line));
}

void AnnounceModule::onPathHandler(const LinkEvent& link) {
    auto gate = std::ranges::find(Gates, link.target, &Gate::link);
    // The test for the end comes first, since a link that isn't in the table has no funcId to ask
    // about. A refused link leaves the page open.
    if (gate != std::end(Gates) && !the<FuncManager>().checkFuncOpenLevel(gate->funcId))
        return the<TipsWordManager>().showWord(gate->refusal);
    the<LinkManager>().gotoLink(link.target);
    onClose();
}

} // namespace zk
