#include "events/Guide.h"
#include "loaddata/Guide.h"
#include "module/ModuleManager.h"
#include "module/modules/GuideModule/GuideBase.h"

namespace zk {

// Opens the dialog `talk` of the story or of a copy and waits for its end, or waits for a talk with somebody.
class GuideTalk : public GuideBase {
protected:
    void begin() override;

private:
    template <class Dialog> void open() {
        addEvent(EventName::GUIDE_PLOT_TALK_DONE, &GuideTalk::onDone, true);
        if (!the<ModuleManager>().open(Dialog{object().talk})) endSoon(); // nobody would ever tell its end
    }
    void guidePlotTalk() { open<PlotTalkData>(); }
    void guideCopyTalk() { open<CopyTalkData>(); }
    void guideDoOneTalk() { addEvent(EventName::GUIDE_DO_ONE_TALK_DONE, &GuideTalk::onDone, true); }
    void onDone(int talk) {
        if (talk == object().talk) endItem();
    }
};
ZK_CLASS(GuideTalk)

void GuideTalk::begin() {
    static constexpr Function<GuideTalk> Functions[] = {{"PlotTalk", &GuideTalk::guidePlotTalk},
                                                        {"CopyTalk", &GuideTalk::guideCopyTalk},
                                                        {"DoOneTalk", &GuideTalk::guideDoOneTalk}};
    runFunction(Functions);
}

} // namespace zk
