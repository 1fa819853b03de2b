/*
 * Puts two pages side by side in a framed window, the card game on the left and the winners on the
 * right. build makes the frame and an empty node for each page; doLoad then fills those nodes, but
 * only while the page of the activity is open. Otherwise it shows a message and closes again. The
 * winners have a host of their own, _records, beside the _pages of the base, so this class has to
 * unload and dispose of it itself.
 */
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/activity/ActivityPage.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/UIUtil.h"
#include "state/activity/OpenActivityManager.h"

namespace zk {
namespace {

constexpr Size Frame{980, 600};
constexpr int Activity = 910001, Settings = 1001;

} // namespace

// The lucky cards, and beside them who has won.
class LuckyCardModule : public UIModule {
public:
    void dispose() override {
        UIModule::dispose();
        _records.dispose();
    }

protected:
    void build() override {
        _root->add<Sprite9>("image/xingyunkapai_di2.png", Frame)->onTouch({this, [](const TouchEvent&) {}});
        _root->add<Sprite>("word/xingyunkapai_zi_xingyunkapai.png")->pos(0, Frame.height / 2 - 22);
        _root->add<Button>(UIUtil::CLOSE)->pos(Frame.width / 2 - 14, Frame.height / 2 - 18)->onTap({this, [this] {
                                                                                                        onClose();
                                                                                                    }});
        _game = _root->add<Node>()->pos(-190, -6);
        _side = _root->add<Node>()->pos(286, -14);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &LuckyCardModule::onClose});
        // The closing is run as an action on the root and not called from within loading. Neither
        // page is shown on this path, yet doUnLoad still calls unload on _records.
        if (!the<OpenActivityManager>().isOpenPage(Activity)) {
            _root->run(call({this, [this] {
                                 the<TipsWordManager>().showKey("festival_close_text");
                                 closeSelf();
                             }}));
            return;
        }
        _records.show("LuckCardRecordPanel", _side); // hears what the game asks for
        _pages.show("luckycard::MysteryCarActivityPanel", _game, ActivityPageData{Activity, Settings});
    }
    void doUnLoad(const Data& loadData) override {
        _records.unload();
        UIModule::doUnLoad(loadData);
    }

private:
    Node *_game = nullptr, *_side = nullptr;
    PageHost _records;
};
ZK_MODULE(LuckyCardModule)

} // namespace zk
