/*
 * Shows the player's purchases and sales in two columns side by side. doLoad builds both columns
 * and then requests the records; the replies make the lists show themselves again. The rows are
 * read from ConsignManager rather than from the messages, which serve only to decide whether a
 * column's "no records" note is visible.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/modules/ConsignModule/ConsignModule.h"
#include "module/modules/ConsignModule/SalesCell.h"
#include "module/util/Palette.h"
#include "state/shop/ConsignManager.h"

namespace zk {

namespace {

constexpr Size WindowSize{619, 450}, Content{571, 350}, View{259, 296}, CardSize{259, 92};
constexpr float ContentY = -18, FirstX = -139, ColumnStep = 278, TitleY = 136, ListY = -34, RowStep = 102;

// What the player has bought, and what he has sold.
class ConsignRecordPop : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&ConsignRecordPop::onGCConsignBuyRsp, isRegister);
        registerCmd(&ConsignRecordPop::onGCConsignDealRecordRsp, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window = _root->add<Window>(WindowSize, "word/jishou_zi_jiaoyijilu.png", WindowType::SecondLevel);
        window->onClose({this, &ConsignRecordPop::closeSelf});
        ConsignModule::createComBg(window, Content)->pos(0, ContentY);
        // A faint line one unit wide that parts the two columns.
        window->add<ColorLayer>(Color{0, 0, 0, 77})->size(1, Content.height - 20)->pos(0, ContentY);
        // Both columns are made before the request goes out, because the handlers of the replies
        // write to them.
        _bought = addColumn(window, ConsignManager::TYPE_BUY, L("ConsignRecordPop_gouMaiJiLu"));
        _sold = addColumn(window, ConsignManager::TYPE_SELL, L("ConsignRecordPop_maiChuJiLu"));
        request(CGConsignDealRecordReq{});
        the<UIManager>().addUIShowEffect(_root.get(), {this, &ConsignRecordPop::closeSelf});
    }

private:
    ListView* addColumn(Node* window, ConsignManager::DealKind kind, const std::string& title) {
        constexpr auto Flourish = "#common2plist/zhuangbei_huawen_a.png";
        // Kinds must be 1 and 2, as kind - 1 also indexes _none: kind 1 stands at -139, kind 2 at
        // 139.
        float x = FirstX + ColumnStep * float(kind - 1);
        window->add<Sprite>(Flourish)->pos(x - 92, TitleY);
        window->add<Sprite>(Flourish)->flip(true)->pos(x + 92, TitleY);
        window->add<Label>(title, 20, Palette::COLOR_NEW_6)->pos(x, TitleY);
        auto* list = window->add<ListView>(View, RowStep)->delayCreate()->anchor(.5f, .5f);
        list->pos(x, ListY);
        list->rows({this, [kind] { return int(the<ConsignManager>().getRccordList(kind).size()); }},
                   {this, [kind](ListRow& row) {
                        // A row may be filled again for another record, and without this the new
                        // card would lie on top of the old one.
                        row.removeChildren();
                        const auto& records = the<ConsignManager>().getRccordList(kind);
                        row.add<SalesCell>(records[std::size_t(row.index() - 1)], CardSize, false)
                            ->anchor(0, 0)
                            ->pos(0, RowStep - CardSize.height);
                    }});
        // Hidden until a reply tells whether there are records, so the note does not flash up
        // while waiting.
        _none[kind - 1] = window->add<Label>(L("trade_no_records"), 18, Palette::COLOR_Q_2)->visible(false);
        _none[kind - 1]->pos(x, ListY);
        return list;
    }
    // A purchase concerns the first column alone, and after it that column has a record, so its
    // note goes without looking at the list.
    void onGCConsignBuyRsp(const GCConsignBuyRsp&) {
        _bought->show();
        _none[0]->visible(false);
    }
    void onGCConsignDealRecordRsp(const GCConsignDealRecordRsp& deals) {
        _bought->show();
        _sold->show();
        _none[0]->visible(deals.buy.empty());
        _none[1]->visible(deals.sell.empty());
    }

    ListView *_bought = nullptr, *_sold = nullptr;
    Label* _none[2]{}; // by its column
};

ZK_MODULE(ConsignRecordPop)

} // namespace
} // namespace zk
