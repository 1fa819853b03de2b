/*
 * Follows links from the link table, which open a screen, send an event or move the player through
 * the world, and builds the text that lists links as ways to get something. gotoLink checks that
 * the function is open, finds the row, lays the caller's fields over those of the row and then
 * acts by the row's func. A link that leads nowhere is logged and the player is told; after a link
 * that sends him on his way, the screens over the middle are closed.
 */
#include "module/manager/LinkManager.h"

#include "base/Log.h"
#include "core/Tables.h"
#include "engine/Scene.h"
#include "events/World.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/TopNode.h"
#include "state/player/FuncManager.h"

#include <charconv>

namespace zk {

// An unknown id gives null, which callers have to check.
LinkConfig* LinkManager::getLinkCfg(int linkId) const { return require<LinkConfig>().find(linkId); }

std::string LinkManager::getTitle(int linkId) const {
    const LinkConfig* link = getLinkCfg(linkId);
    if (!link) return {};
    return link->textTable.empty() ? link->name : link->textTable.front().text;
}

std::string LinkManager::getWays(const std::vector<int>& links) const {
    constexpr const char *Heading = "#e3951c", *Plain = "#d8c4b3", *Link = "#7df130";
    std::string text = std::string("<fs18>") + Heading + "获取途径\n<fs16>";
    if (links.empty()) return text + Plain + "暂无途径，敬请期待";
    for (int linkId : links) {
        // The list ends at the first id without a row: with 12, 0, 15 and no row for 0, only 12 is
        // shown.
        if (!getLinkCfg(linkId)) break;
        // The colour is set again after the title, so the closing bracket keeps it even if the
        // title's text brings another.
        text += std::string(Link) + "[<line:" + std::to_string(linkId) + ">" + getTitle(linkId) + Link + "]\n";
    }
    return text;
}

// Whoever follows a link has tapped it, so he hears when it leads nowhere.
static void tellNoWay(int linkId, std::string_view why) {
    WRITE_ERROR("link " + std::to_string(linkId) + ": " + std::string(why), "link");
    the<TipsWordManager>().showWord("该功能尚未开放，敬请期待");
}

// A screen that is open already, perhaps below others, opens anew with what the link asks for.
static void openScreen(std::string_view screen, const Data& data) {
    auto& modules = the<ModuleManager>();
    if (modules.isOpen(screen)) modules.open(screen, data, true);
    else modules.openOrTell(screen, data);
}

// Who is sent on his way wants to see it: whatever lies over the middle of the screen goes.
static void clearView() {
    auto& modules = the<ModuleManager>();
    // Only a frame that holds the topmost node at the centre is closed; frames that leave the
    // middle free stay open.
    const Node* top = topNodeAt(the<Scene>().centre());
    for (const std::string& name : modules.openModules()) {
        auto* screen = dynamic_cast<UIModule*>(modules.getModule(name));
        const ModuleCfg* cfg = modules.getModuleCfg(name);
        if (!screen || !cfg || cfg->onLayer != LAYER::FRAME_LAYER || !top || !isPartOf(top, screen->getRoot()))
            continue;
        modules.close(name);
        // Closing changes the list of open modules and what lies on top, so the search starts over
        // instead of going on with the loop. This relies on close taking the screen away at once,
        // or the same one would be found again without end.
        return clearView();
    }
}

void LinkManager::gotoLink(std::string_view linkId, const LoadFields& params, int funcId) {
    int number = 0;
    auto [end, fault] = std::from_chars(linkId.data(), linkId.data() + linkId.size(), number);
    // The whole text has to be a number: \"12\" is followed, while \"12a\" or an empty text does
    // nothing and tells nothing.
    if (fault == std::errc() && end == linkId.data() + linkId.size()) gotoLink(number, params, funcId);
}

void LinkManager::gotoLink(int linkId, const LoadFields& params, int funcId) {
    // Zero stands for no link and is passed over silently, unlike an unknown id, which is
    // reported.
    if (linkId == 0) return;
    if (!the<FuncManager>().getFuncState(funcId))
        return the<TipsWordManager>().showWord(the<FuncManager>().whyClosed(funcId));
    const LinkConfig* link = getLinkCfg(linkId);
    if (!link) return tellNoWay(linkId, "there is none");
    LoadFields data = link->params.data;
    // The fields are a copy, so the table's row stays as it is. The caller's win: page 1 and type
    // 2 in the row with page 3 from the caller give page 3 and type 2.
    for (const auto& [name, value] : params) data[name] = value;
    auto& events = the<EventManager>();
    auto send = [&](std::string_view event, const Payload& payload) {
        // An event without a listener would vanish unnoticed, so it is reported like a missing
        // link.
        if (events.isHeard(event)) events.dispatchEvent(event, payload);
        else tellNoWay(linkId, "nobody hears its event");
    };
    // The merged fields only reach OpenModule and Event; the other ways take their target from the
    // row alone. FlyWay sends the same event as EnterWorld, but with a position.
    if (link->func == "OpenModule") openScreen(link->params.module, data);
    else if (link->func == "Event") send(link->params.name, Data(data));
    else if (link->func == "EnterWorld")
        send(EventName::MAP_ENTER_WORLD, EnterWorldEvent{.worldId = link->params.worldId});
    else if (link->func == "FlyWay")
        send(EventName::MAP_ENTER_WORLD,
             EnterWorldEvent{.worldId = link->params.sceneId, .x = link->params.pos.x, .y = link->params.pos.y});
    else if (link->func == "FindWay")
        send(EventName::MAP_FIND_WAY_TO_OBJ,
             FindWayEvent{link->params.sceneId, link->params.pos, link->params.toObjId, {}});
    else return tellNoWay(linkId, "it has no way \"" + link->func + "\"");
    if (link->func == "FindWay" || link->func == "FlyWay") clearView();
}

} // namespace zk
