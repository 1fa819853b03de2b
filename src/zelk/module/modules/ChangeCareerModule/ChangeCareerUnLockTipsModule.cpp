/*
 * Shows what the next destiny cell gives and costs, and sends the request to light it. The index
 * of the cell comes with the load data; show() looks up its configuration and showCell() builds
 * the whole popup from it. The experience line stays in reach through _exp, so that a change of
 * the player's experience rewrites that label and nothing else. As the popup goes, it asks the
 * server for the step again, and the answer redraws the page of the fourth transfer.
 */
#include "base/Format.h"
#include "core/MsgManager.h"
#include "core/Spending.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "loaddata/ChangeCareer.h"
#include "module/common/window/Window.h"
#include "module/modules/ChangeCareerModule/TransferScreen.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Skill.h"
#include "state/growth/ChangeCareerManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size Panel{305, 445};
constexpr int Transfer = ChangeCareerManager::FOURCHANGE, MostAttributes = 4;
constexpr float Left = -120, Line = 28;

} // namespace

// What lighting a destiny cell gives and takes. The server tells whether the player can pay.
class ChangeCareerUnLockTipsModule : public TransferScreen {
public:
    // The check keeps a second call from sending the request again. It has to come before the
    // base's dispose(), after which the state would no longer tell the first call from a later
    // one.
    void dispose() override {
        if (!isDisposed()) request(CGGetTransCareerStepReq{Transfer}); // for the page below
        TransferScreen::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        TransferScreen::registerAll(isRegister);
        addEvent(EventName::ROLE_EXP_CHANGE_EVENT, &ChangeCareerUnLockTipsModule::showExp, isRegister);
    }
    void show(const Data& loadData) override {
        showCell(the<ChangeCareerManager>().getTransCareerFourCfgByStep(
            loadData.as<ChangeCareerUnLockTipsData>().openIndex));
    }

private:
    // Runs once from showCell() and again at each change of experience. _exp is null before a cell
    // is shown and when there was none to show, so an event at such a time does nothing. With 500
    // of 800 the line reads "500/800" in COLOR_Q_6; from 800 on it turns to COLOR_Q_3.
    void showExp() { // it grows meanwhile
        if (!_exp) return;
        std::int64_t exp = the<RoleManager>().getProp(RoleProp::exp);
        _exp->text(format("%s/%s", exp, _expCost))->color(colorOf(_expCost <= exp));
    }
    // A null cell still gives the window and its button, but the button is grey and nothing else
    // is added. _exp is cleared first, so that showExp() can't write to a label from before.
    void showCell(const TransCareerFourConfig* cell) {
        _exp = nullptr;
        _root->add<Window>(Panel, "", WindowType::SpecialLevel)
            ->onClose({this, &ChangeCareerUnLockTipsModule::onClose})
            ->onTouch({this, [](const TouchEvent&) {}});
        auto* open = _root->add<Button>(UIUtil::YELLOW_FLOWER, "点亮命格", 20.f)->size(140, 50)->pos(0, -188);
        open->onTap({this, &ChangeCareerUnLockTipsModule::onOpen});
        open->grey(!cell)->greyLocks();
        if (!cell) return;
        _root->add<Label>(cell->name, 24, COLOR_NEW_6)->pos(0, 192);
        for (float y : {168.f, -156.f})
            _root->add<Sprite9>("#common2plist/tongyong_fengexian.png", Size{270, 2})->pos(0, y);

        float y = 148;
        heading("加成属性", y);
        // Four attributes are what the height allows. The heading at 148 and four lines bring y
        // down to 8, the cost section takes it on to -114 for the closing note, and the lower
        // divider stands at -156.
        for (int i = 0; i < std::min(MostAttributes, int(cell->attrList.size())); ++i) {
            const ItemAttr& attr = cell->attrList[std::size_t(i)];
            std::string name = GameUtil::stringToLenString(GameUtil::getAttrNameByKey(attr.key, true), 4);
            line(name + ":", the<RoleManager>().getAttrValue(attr.key, attr.value), COLOR_NEW_5, y);
        }
        y -= 10;
        heading("点亮消耗", y);
        int held = the<BagManager>().getItemCount(cell->itemCost.itemId);
        line("天命魂石", format("%s/%s", held, cell->itemCost.count), colorOf(cell->itemCost.count <= held), y);
        line("或者", "", COLOR_NEW_5, y);
        // The value stays empty here because showExp() writes it. _expCost must be set before that
        // call, since both the text and the colour come from it.
        _exp = line("经验值", "", COLOR_NEW_5, y);
        _expCost = cell->expCost;
        showExp();
        _root->add<Label>("优先消耗天命魂石", 16, COLOR_Q_2)->pos(0, y);
    }
    static Color colorOf(bool enough) { return enough ? COLOR_Q_3 : COLOR_Q_6; }
    void heading(std::string_view text, float& y) {
        _root->add<Label>(text, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, y);
        y -= Line;
    }
    // Puts a name and its value on one line and moves y to the next. The exchange hands the old y
    // to the value's label while it lowers the caller's, so both labels share a height. The
    // value's label is returned for callers that rewrite it later.
    Label* line(std::string_view name, std::string_view value, Color color, float& y) {
        _root->add<Label>(name, 18, COLOR_NEW_5)->anchor(0, .5f)->pos(Left, y);
        return _root->add<Label>(value, 18, color)->anchor(0, .5f)->pos(Left + 92, std::exchange(y, y - Line));
    }

    // The request to light the cell goes out before the popup closes, so the step that dispose()
    // asks for is requested after it.
    void onOpen() {
        request(CGOpenFourTransStepReq{});
        onClose();
    }

    Label* _exp = nullptr;
    // Belongs to the cell on show, and has a meaning only while _exp is set.
    std::int64_t _expCost = 0;
};

ZK_MODULE(ChangeCareerUnLockTipsModule)
ZK_SPENDS(CGOpenFourTransStepReq, GCGetTransCareerStepRsp)

} // namespace zk
