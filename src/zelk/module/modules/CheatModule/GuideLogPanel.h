#pragma once
#include "events/Guide.h"
#include "module/BasePage.h"

#include <string>
#include <vector>

namespace zk {

class Label;

// What the tutorial does, in a bar at the foot of the screen: the latest there, all on a tap. The tutorial tells it
// only while LOG_LEVEL is above 0.
class GuideLogPanel : public BasePage {
public:
    explicit GuideLogPanel(Node* console);

protected:
    void registerAll(bool isRegister) override;

private:
    void onBegin(const GuideOperateEvent& operation) {
        add("开始执行引导操作：%s，guideId=%s,operateId=%s", operation);
    }
    void onEnd(const GuideOperateEvent& operation) { add("引导操作完成：%s，guideId=%s,operateId=%s", operation); }
    void add(std::string_view text, const GuideOperateEvent& operation);
    void openList();

    std::vector<std::string> _lines;
    Label* _latest;
    Ref<Node> _list;
};

} // namespace zk
