#pragma once
#include "events/Copy.h"
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "state/player/RoleManager.h"

// Tabs of the side bar where tasks are done. An activity takes the place of the first one for a while.
namespace zk::TaskTitles {

inline constexpr std::string_view White = "#main2plist/zhujiemian_zi_renwubai.png",
                                  Black = "#main2plist/zhujiemian_zi_renwuhei.png";

inline CopyTitle title(std::string_view uiName) {
    return {std::string(uiName), std::string(White), std::string(Black), true};
}

// The tasks, and from a level on the team.
inline std::vector<CopyTitle> make(int teamLevel, std::string_view onlyTitle) {
    if (the<RoleManager>().getLevel() >= teamLevel)
        return {title("TaskCopyUI"),
                {.uiName = "TeamsCopyUI",
                 .fontImg = "#main2plist/zhujiemian_zi_duiwubai.png",
                 .fontImgS = "#main2plist/zhujiemian_zi_duiwuhei.png"}};
    return {{.uiName = "TaskCopyUI", .fontImgS = std::string(onlyTitle), .isSelect = true}};
}

inline void reset(std::vector<std::string> panels) {
    the<EventManager>().dispatchEvent(EventName::COPY_INFO_RESET_TITLE_INFO, CopyTitlesEvent{std::move(panels)});
}

} // namespace zk::TaskTitles
