/*
 * Shows the ranks of escort side by side with their rewards, marks the player's next one, and
 * sends requests to better it or to set out. The taps change nothing on the screen themselves. The
 * answers and notices call show, which empties _in and builds it again from what CopyManager,
 * RoleManager and BagManager hold at that moment. show also stores the item price in _cost, which
 * refresh reads on a later tap. GCGetEscortTaskRsp closes the window instead.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/DailyActivity.h"
#include "protocol/Player.h"
#include "state/copy/CopyManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "tables/Escort.h"

namespace zk {

using namespace Palette;

namespace {

constexpr float First = -327, Step = 218, LowY = -250;
constexpr Color Edge{20, 30, 38, 255};

struct Rank {
    std::string_view ground, plate, name;
    Color tint;
};
// The order is the quality: quality 1 is at index 0, quality 4 at index 3. The number of entries
// becomes Best, which ends the loop in show and sets the limit in refreshForGold, so a new entry
// moves both.
constexpr Rank Ranks[] = {
    {"image/husongmeinv_lvdi.png", "image/husongmeinv_mingzidilv.png", "escort_modify_tarvel", {209, 250, 210, 255}},
    {"image/husongmeinv_landi.png", "image/husongmeinv_mingzidilan.png", "escort_modify_omsira", {200, 224, 255, 255}},
    {"image/husongmeinv_zidi.png", "image/husongmeinv_mingzidizi.png", "escort_modify_velunn", {240, 205, 255, 255}},
    {"image/husongmeinv_huangdi.png",
     "image/husongmeinv_mingzidihuang.png",
     "escort_modify_pemrik",
     {255, 245, 190, 255}}};
constexpr int Best = int(std::size(Ranks));

} // namespace

// Betters the next escort, for an item or at once for gold.
class EscortModifyModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&EscortModifyModule::onGCGetEscortTaskRsp, isRegister);
        registerCmd(&EscortModifyModule::onGCModifyQualityRsp, isRegister);
        registerCmd(&EscortModifyModule::onGCPlayerDataUpdata, isRegister);
        registerCmd(&EscortModifyModule::onGCCopyActivityStateNotify, isRegister);
        registerCmd(&EscortModifyModule::onGCItemChangeNotify, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, [this](const TouchEvent&) { onClose(); }});
        auto* window =
            _root->add<Window>(Size{950, 590}, "word/husongmeinv_zi_husongmeinva.png", WindowType::SecondLevel);
        window->onClose({this, &EscortModifyModule::onClose});
        window->add<Sprite9>("#common2plist/tongyong_biankuang_a.png", Size{924, 450})->pos(0, 8);
        _in = window->add<Node>();
        show();
    }

private:
    // A key of 0 is replaced by 40. The result can be null, and show and addRank both check for
    // it.
    static const EscortPrizeConfig* prizes() {
        int key = the<CopyManager>().getEscortPrizeKey();
        return the<CopyManager>().getEscortprizeconfig(key ? key : 40);
    }

    void show() {
        // Everything that can change hangs under _in, so it can be thrown away as a whole while
        // the window and its frame stay.
        _in->removeChildren();
        const EscortPrizeConfig* cfg = prizes();
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        // Without a player record the quality counts as 0, which marks no rank, because ranks
        // begin at 1.
        for (int rank = 1; rank <= Best; ++rank) addRank(rank, cfg, human ? int(human->getNextEscortQuality()) : 0);
        auto word = [this](const std::string& text, float x, float y) {
            return _in->add<Label>(text, 18.f, COLOR_NEW_6)->anchor(0, .5f)->pos(x, y);
        };
        word(L("escort_modify_husongcishu") + std::to_string(human ? human->getEscortTimes() : 0), -446, LowY + 16);
        word(L("escort_modify_jiechicishu") + std::to_string(human ? human->getRobTimes() : 0), -446, LowY - 14);
        // The ranks and the counters can do without the config, but the price and the buttons
        // cannot. As the buttons are added only after _cost is set, a tap on refresh finds a price
        // there.
        if (!cfg) return;
        word(L("escort_modify_xiaohaodaoju"), -296, LowY);
        _cost = cfg->normalRefresh;
        _in->add<ItemCell>(_cost.itemId, ItemCellParam{.count = _cost.count})->scale(.5f)->pos(-202, LowY - 19);
        int own = the<BagManager>().getItemCount(_cost.itemId);
        std::string rest = "/" + std::to_string(_cost.count);
        // The colour codes stand inside the text. With 3 owned and 5 needed the 3 is red and "/5"
        // green; with 5 or more owned both parts are green.
        _in->add<RichText>((own < _cost.count ? "#f4390d" : "#388d12") + std::to_string(own) + "#388d12" + rest, 18)
            ->anchor(0, .5f)
            ->pos(-156, LowY);
        addButton(L("escort_modify_daojushuaxin"), {-20, LowY}, {130, 40}, {this, &EscortModifyModule::refresh});
        addButton(L("escort_modify_yuanbaoshuaxin", cfg->goldRefresh), {130, LowY}, {145, 40},
                  {this, &EscortModifyModule::refreshForGold});
        // Only sends the request. The window stays until the answer reaches onGCGetEscortTaskRsp.
        _in->add<Button>(UIUtil::YELLOW_FLOWER, L("escort_modify_kaishihusong"))
            ->size(160, 60)
            ->pos(352, LowY)
            ->onTap({this, [this] { request(CGGetEscortTaskReq{}); }});
    }
    void addButton(const std::string& text, Point at, Size size, Callback<void(Button*)> onTap) {
        _in->add<Button>(UIUtil::YELLOW, text, 18.f)->size(size)->pos(at)->onTap(std::move(onTap));
    }
    void addRank(int rank, const EscortPrizeConfig* cfg, int current) {
        const Rank& look = Ranks[rank - 1];
        // The four columns stand evenly around the middle: -327, -109, 109 and 327.
        float x = First + Step * float(rank - 1);
        _in->add<Sprite9>("image/husongmeinv_di.png", Size{210, 430})->pos(x, 8);
        _in->add<Sprite9>(look.ground, Size{200, 300})->pos(x, 68);
        _in->add<Sprite>(rowOrNone<EscortInfoConfig>(rank).image)->pos(x, 78);
        _in->add<Sprite9>(look.plate, Size{180, 36})->pos(x, -64);
        _in->add<Label>(L(look.name), 22.f, look.tint)->outline(Edge, 2)->pos(x, -64);
        // The mark is 4 wider and 6 higher than the 210 by 430 panel on the same centre, so it
        // shows as a rim around it.
        if (rank == current) _in->add<Sprite9>("image/husongxiannv_xuanzhong.png", Size{214, 436})->pos(x, 8);
        // Has to come before prize is indexed. If the config lists rewards for three ranks only,
        // the fourth still gets its picture and name, but no rewards.
        if (!cfg || rank > std::ssize(cfg->prize)) return;
        // Rewards are shown doubled only while the activity time is above 0: a count of 150 reads
        // 300 then, and 150 when the time is 0 or negative.
        int times = the<CopyManager>().getCopyActivityTime(CopyDef::COPY_ID_ESCORT) > 0 ? 2 : 1;
        float y = -112;
        for (const Reward& reward : cfg->prize[std::size_t(rank) - 1]) {
            _in->add<Sprite9>("image/husongxiannv_expdi.png", Size{184, 30})->pos(x, y);
            _in->add<Sprite>(GameUtil::getPropIcon(GameUtil::getItemProp(reward.itemId)))->size(28, 28)->pos(x - 56, y);
            _in->add<Label>(std::to_string(mulClamped(reward.count, times)), 20.f)
                ->outline(Edge)
                ->anchor(0, .5f)
                ->pos(x - 34, y);
            // Each reward goes 34 below the one before, at -112, -146, -180 and so on, which
            // leaves 4 between strips that are 30 high.
            y -= 34;
        }
    }

    void refresh() {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        const ItemConfig* item = the<BagManager>().getItemCfg(_cost.itemId);
        // All three conditions must hold for a refusal. With one free time left and no items the
        // request still goes out, and it does too when there is no player record. If the item has
        // no config, the tip is shown with an empty name.
        if (human && human->getFreeTimes() <= 0 && the<BagManager>().getItemCount(_cost.itemId) < _cost.count)
            return the<TipsWordManager>().showKey(
                "escort_modify_buzu",
                item ? GameUtil::getQualityRGBString(item->quality) + item->name + "#fffbe5" : std::string());
        request(CGModifyQualityReq{.goldRefresh = 0});
    }
    void refreshForGold() {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        // At quality 4 there is nothing better to buy, so a tip replaces the request; at 3 the
        // request is still sent.
        if (human && human->getNextEscortQuality() >= Best)
            return the<TipsWordManager>().showKey("escort_modify_chengse");
        request(CGModifyQualityReq{.goldRefresh = 1});
    }
    void onGCModifyQualityRsp(const GCModifyQualityRsp&) { show(); }
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) { // a new day
        // Rebuilds the content only if the update carries escortTimes, so that other changes to
        // the player do not redraw the whole window.
        if (RoleManager::valueIn(changes, RoleProp::escortTimes)) show();
    }
    void onGCCopyActivityStateNotify(const GCCopyActivityStateNotify&) { show(); } // perhaps for twice the reward
    void onGCItemChangeNotify(const GCItemChangeNotify&) { show(); }
    void onGCGetEscortTaskRsp(const GCGetEscortTaskRsp&) { onClose(); }

    Node* _in = nullptr;
    ItemCount _cost;
};
ZK_MODULE(EscortModifyModule)

} // namespace zk
