/*
 * Shows a small dialog with one text field and sends the typed name to the server as the new name
 * of the home. One tap on the button runs the check, the request and the closing in a row, so the
 * dialog does not wait for a reply. Whoever displays the name has to follow the server's answer
 * itself.
 */
#include "engine/Button.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/modules/HomelandModule/common/NameBox.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Homeland.h"

namespace zk {
namespace {

constexpr std::size_t LongestName = 5;

// Names the player's home.
class BuildChangeNameModule : public UIModule {
protected:
    void build() override {
        auto* window =
            _root->add<Window>(Size{350, 175}, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
        window->onClose({this, &BuildChangeNameModule::onClose});
        window->add<Sprite>("#common2plist/tongyong_biaotilan_c.png")->pos(0, 56);
        window->add<Label>("家园改名", 24, Palette::COLOR_NEW_5)->pos(0, 56);
        _name = window->add<NameBox>(Size{196, 33}, LongestName, "请输入新的家园名字");
        _name->anchor(.5f, .5f)->pos(0, 6);
        window->add<Button>(UIUtil::YELLOW, "确认", 18)
            ->size(98, 40)
            ->pos(0, -46)
            ->onTap({this, &BuildChangeNameModule::confirm});
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &BuildChangeNameModule::onClose});
    }

private:
    void confirm() {
        // A refused text ends here: nothing is sent and the dialog stays open, so the player can
        // type another name.
        if (_name->isRefused("不能取名屏蔽字")) return;
        request(CGHomeReNameReq{_name->text()});
        onClose();
    }

    NameBox* _name = nullptr;
};

} // namespace
ZK_MODULE(BuildChangeNameModule)
} // namespace zk
