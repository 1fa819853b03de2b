/*
 * Announces activities that are played elsewhere, with the time left and a button that leads
 * there. AnnouncementPage does the common work: it asks with Request, redraws on Answer and takes
 * the closing time from what the manager holds. DiscountPage adds a figure between two chests and
 * has to dispose of it. The concrete panels pick the message types, the title and the destination.
 */
#include "core/EventManager.h"
#include "core/Language.h"
#include "core/Questions.h"
#include "engine/Sprite.h"
#include "events/Activity.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/modules/OrvathActivityModule/CelebrationPage.h"
#include "state/activity/OrvathActivityManager.h"
#include "state/copy/HuntManager.h"

namespace zk {

ZK_ASKS(CGServerTreasureReq)
ZK_ASKS(CGShapeDiscountReq)

// Tells of an activity that is played elsewhere, how long it lasts, and leads there.
template <class Request, class Answer> class AnnouncementPage : public CelebrationPage {
protected:
    AnnouncementPage(Node* container, std::string_view title, std::string_view button, const CelebrationLook& look = {})
        : CelebrationPage(container, title, look) {
        // The member is virtual, so a tap reaches the goThere of the concrete panel, although the
        // button is made while only this base exists. The button's text is a language key here,
        // not the finished text.
        addButton(L(button), {this, &AnnouncementPage::goThere});
    }
    void registerAll(bool isRegister) override {
        CelebrationPage::registerAll(isRegister);
        drawOn<Answer>(isRegister);
    }
    bool ask() override { return request(Request{activityId()}), true; }
    void draw() override {
        // Until an answer has come, the countdown is left as it is.
        if (const auto* told = the<OrvathActivityManager>().data<Answer>()) countTo(told->closeTime, "#ff0000");
    }
    virtual void goThere() = 0;
};

// Beside a figure that is ready to go.
template <class Request, class Answer> class DiscountPage : public AnnouncementPage<Request, Answer> {
public:
    void dispose() override {
        // The players are taken out of the member before they are disposed of, so a second call
        // finds an empty list. They go before the base disposes of the page that their node stands
        // on.
        for (const auto& player : std::exchange(_figure, {})) player->dispose();
        AnnouncementPage<Request, Answer>::dispose();
    }

protected:
    DiscountPage(Node* container, std::string_view title)
        : AnnouncementPage<Request, Answer>(container, title, "orvath_woyaotanbao") {
        // The base depends on the template's parameters, so its members are found only through
        // this, and add needs the word template before it.
        Node* root = this->_root.get();
        root->template add<Sprite>("image/benyuan_guangxiaodi.png")->scale(1.5f)->pos(0, -10);
        constexpr std::pair<std::string_view, Point> Chests[] = {{"image/lianchong_xiang2.png", {-150, -84}},
                                                                 {"image/lianchong_xiang4_kai.png", {150, -78}}};
        for (const auto& [picture, at] : Chests) root->template add<Sprite>(picture)->scale(1.3f)->pos(at);
        _figure = GameUtil::createRoleSpine(root->template add<Node>()->pos(0, -118), {.scale = 1.25f, .career = 1});
    }
    // The usual destination, which a panel can override. The celebration isn't closed from here.
    void goThere() override { the<ModuleManager>().openOrTell("Treasure"); }

private:
    GameUtil::MoviePlayers _figure;
};

class BaoKuDiscountPanel : public DiscountPage<CGShapeDiscountReq, GCShapeDiscountRsp> {
public:
    explicit BaoKuDiscountPanel(Node* container) : DiscountPage(container, "word/orvathshengdian_baokuzhekou.png") {}

protected:
    void goThere() override { the<ModuleManager>().openOrTell("TreasureShop"); } // whose goods are reduced
};
ZK_PAGE(BaoKuDiscountPanel)

class XunBaoDiscountPanel : public DiscountPage<CGServerTreasureReq, GCServerTreasureRsp> {
public:
    explicit XunBaoDiscountPanel(Node* container) : DiscountPage(container, "word/orvathshengdian_quanminxunbao.png") {}

protected:
    bool ask() override {
        // Comes before the request, which the other pages here send without it.
        askAgain(); // at each showing
        return DiscountPage::ask();
    }
};
ZK_PAGE(XunBaoDiscountPanel)

// Double experience, for which the hunting map is the place.
class ExpActivityPanel : public AnnouncementPage<CGServerDoubleDataReq, GCServerDoubleDataRsp> {
public:
    explicit ExpActivityPanel(Node* container)
        : AnnouncementPage(container, "word/orvathshengdian_quanfushuangbei.png", "orvath_woyaoguaji",
                           CelebrationLook{.ground = "image/orvathshengdian_di1.png"}) {
        _root->add<Sprite>("image/benyuan_guangxiaodi.png")->scale(1.6f)->pos(0, 0);
        _root->add<Sprite>("word/orvathshengdian_shuangbeijingyan.png")->pos(0, 0);
    }

protected:
    void goThere() override {
        // The celebration is told to close before the map is entered, unlike on the discount
        // pages, which leave it open.
        the<EventManager>().dispatchEvent(EventName::ORVATH_CLOSE_MODULE_EVENT, FunctionEvent{funcId()});
        the<HuntManager>().enterHuntCopyAuto();
    }
};
ZK_PAGE(ExpActivityPanel)

} // namespace zk
