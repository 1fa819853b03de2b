/*
 * Lists the titles of one type, each in a TitleSell cell, with a filter for those already won and
 * the power they add. onChosen sets the type, and updateData fetches the keys and refreshes the
 * list, whose row callback hands each key to setCellData. Server messages, a new day and the
 * filter lead back to updateData, which does nothing while the page is hidden. Cells report new
 * titles as looked at while they are filled, and the page flushes those reports when it is hidden
 * or unloaded.
 */
#include "module/modules/RoleModule/title/TitlePanel.h"

#include "base/Numbers.h"
#include "core/Date.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Day.h"
#include "events/Role.h"
#include "events/Values.h"
#include "module/BasePage.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/ZelkUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameDef.h"
#include "protocol/Player.h"
#include "protocol/Realm.h"
#include "state/growth/PartnerManager.h"
#include "state/growth/TitleManager.h"
#include "state/player/RoleManager.h"

#include <cmath>

namespace zk {

using namespace Palette;

// One title: how it looks, how it is won and what it gives, with a button that puts it on or takes it off.
class TitleSell : public NodeOf<TitleSell> {
public:
    static constexpr Size CellSize{952, 125};
    TitleSell();
    void setCellData(int key);

protected:
    // A movie runs only while the cell is on stage. _movieName outlives exiting, so entered can
    // start the same movie again.
    void entered() override { playMovie(); }
    void exiting() override { stopMovie(); }

private:
    void addPicture();
    void addSource(const TitleConfig& cfg);
    void addState(const TitleRecord* held);
    std::string attrText(const TitleConfig& cfg) const;
    void playMovie();
    void stopMovie();

    int _key = 0;
    Node* _in;       // all that differs from title to title, but the button:
    Button* _button; // it stays, so that a double tap doesn't take off again what it puts on
    // Empty when the title has a still picture or none.
    std::string _movieName;
    Ref<MoviePlayer> _movie;
};

// The titles of one type.
class TitlePanel : public BasePage {
public:
    explicit TitlePanel(Node* container);
    void onChosen(const Data& data) override;
    void hidePage() override;

protected:
    void registerAll(bool isRegister) override;
    void onUnload() override;

private:
    void updateData();
    void onSelectOwnBtn(bool isSelected, CheckBox*);
    void onGCTitleDataRsp(const GCTitleDataRsp&) { updateData(); }
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes);

    int _titleType = 1;
    // _hidePage starts as true, so messages that come before the first onChosen don't touch the
    // list.
    bool _isSelectOwn = false, _hidePage = true;
    std::vector<int> _titleDataList; // keys
    ListView* _list;
    Node *_notice, *_power, *_digits;
    CheckBox* _own;
};

ZK_PAGE(TitlePanel)

namespace {

constexpr Size Paper{1060, 500}, View{960, 436};
constexpr Point PictureAt{130, 74}, ButtonAt{852, 74};
constexpr const char *NameColour = "#3d5070", *ValueColour = "#008940";

// The day on which he got it counts as none, and each midnight takes one.
int daysLeft(const TitleRecord& title) {
    Date now = Date::now();
    // The coming midnight: a day is added to now, and the part of today that has passed is taken
    // off.
    std::int64_t today = now.toSeconds() + 86400 - (now.getHour() * 3600 + now.getMinute() * 60 + now.getSeconds());
    // Measured from the last second of today, so the whole day of winning gives 0. startTime is
    // divided by 1000 to match the seconds of today.
    double passed = std::floor((double(today - 1) - std::floor(double(title.startTime) / 1000)) / 86400);
    return clampTo<int>(double(title.time) - passed);
}

} // namespace

// ---- one title

TitleSell::TitleSell() {
    size(CellSize);
    _in = add<Node>();
    _button = add<Button>(UIUtil::YELLOW, "佩戴称号", 18.f);
    _button->clickInterval(500)->onTap({this, [this] {
                                            auto& titles = the<TitleManager>();
                                            // What is worn is asked at the tap, so the request is
                                            // to take off if this title is on by then, and to put
                                            // on otherwise.
                                            titles.requestOnorOff(titles.getcurAdornType() != _key, _key);
                                        }});
}

// Cells are reused, so this first clears whatever the last title left behind. A key without a
// config ends as an empty cell with no button, since only addState shows the button again.
void TitleSell::setCellData(int key) {
    // The movie hangs on the cell itself, not on _in, so removing the children of _in wouldn't
    // stop it.
    stopMovie();
    _in->removeChildren();
    _button->visible(false);
    _key = key;
    _movieName.clear();
    auto& titles = the<TitleManager>();
    const TitleConfig* cfg = titles.getCfgKeyList(key);
    if (!cfg) return;
    _in->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", CellSize)->anchor(0, 0);
    addPicture();
    addSource(*cfg);
    addState(titles.getSeverData(key));
    // Being filled counts as being looked at. The key is noted at once and the event has the red
    // mark of the title page checked again, while the badge stays until the cell is next filled.
    if (titles.checkIsNew(key)) {
        auto* badge = _in->add<Sprite9>("image/chenhao_tishidia.png", Size{84, 28})->pos(46, CellSize.height - 16);
        badge->add<Label>(L("title_xinHuoDe"), 16, COLOR_NEW_12)->pos(42, 14);
        titles.addLooked(key);
        the<EventManager>().dispatchEvent(EventName::ROLE_MODULE_CHECK_RED_WIDGET,
                                          IndexEvent{GameDef::ROLE_PAGE_TITLE});
    }
}

// Keys above getSpecialTitleFla() get a picture node made for plot boss titles. For the others the
// item's look decides: empty gives a placeholder, a name ending in .png a sprite, and anything
// else is the name of a movie.
void TitleSell::addPicture() {
    if (_key > the<TitleManager>().getSpecialTitleFla()) {
        if (Node* picture = GameUtil::getPlotBossTitleNode(_in, _key)) picture->pos(PictureAt);
        return;
    }
    std::string look = the<PartnerManager>().getItemShow(ItemId(_key));
    if (look.empty() || look.ends_with(".png"))
        return void(_in->add<Sprite>(look.empty() ? "image/cm_null.png" : look)->pos(PictureAt));
    _movieName = look;
    // If the cell isn't on stage yet, entered starts the movie later.
    if (isRunning()) playMovie();
}

void TitleSell::playMovie() {
    // Both entered and addPicture can get here, and the check of _movie keeps a second player from
    // starting over the first.
    if (_movieName.empty() || _movie) return;
    _movie = ZelkUtil::playMovie(
        {.movieName = _movieName, .parent = this, .x = PictureAt.x, .y = PictureAt.y, .loopTime = -1});
}
void TitleSell::stopMovie() {
    // _movie is emptied before the player is disposed of, so calling this twice does no harm.
    if (auto movie = std::exchange(_movie, nullptr)) movie->dispose();
}

void TitleSell::addSource(const TitleConfig& cfg) {
    _in->add<Sprite9>("image/chenhao_dia.png", Size{232, 30})->pos(PictureAt.x, 26);
    _in->add<Label>(cfg.desc, 16, COLOR_NEW_12)->pos(PictureAt.x, 26);
    _in->add<RichText>(attrText(cfg), 20.f, COLOR_NEW_5)->lineSpacing(6)->anchor(0, .5f)->pos(290, CellSize.height / 2);
}

// Builds rich text with a colour before each name and each value. Titles without attributes, and
// those from getSpecialTitleFla() upwards, get a general hint instead.
std::string TitleSell::attrText(const TitleConfig& cfg) const {
    if (cfg.prop.empty() || _key >= the<TitleManager>().getSpecialTitleFla()) return L("gove_title_key_tips");
    std::string text;
    for (std::size_t i = 0; i < cfg.prop.size(); ++i) {
        const ItemAttr& attr = cfg.prop[i];
        text += NameColour + GameUtil::getAttrNameByKey(attr.key) + ": " + ValueColour +
                the<RoleManager>().getAttrValue(attr.key, attr.value, cfg.propType == 0) + "  ";
        // Two attributes to a line, with no break after the last: five of them break after the
        // second and the fourth, four only after the second.
        if (i % 2 && i + 1 < cfg.prop.size()) text += "\n";
    }
    return text;
}

// held is null for a title without a record. Up to getSpecialTitleFla() such a title gets the "not
// won" picture and no button; keys above it go on to the button even so.
void TitleSell::addState(const TitleRecord* held) {
    auto& titles = the<TitleManager>();
    if (!held && _key <= titles.getSpecialTitleFla())
        return void(_in->add<Sprite>("word/chenhao_weihuode.png")->pos(ButtonAt.x, 62));
    bool isWorn = titles.getcurAdornType() == _key, isTimed = held && held->time > 0;
    _button->images(isWorn ? UIUtil::BLUE : UIUtil::YELLOW)->text(isWorn ? "卸下称号" : "佩戴称号");
    // A timed title has its button at 74 instead of 62, which leaves room for the hourglass and
    // the days at 28.
    _button->size(130, 50)->pos(ButtonAt.x, isTimed ? ButtonAt.y : 62)->visible(true);
    if (!isTimed) return;
    _in->add<Sprite>("icon/item/hourglass.png")->size(24, 24)->pos(ButtonAt.x - 50, 28);
    _in->add<Label>(L("title_xxTiang", daysLeft(*held)), 16, COLOR_Q_2)->anchor(0, .5f)->pos(ButtonAt.x - 34, 28);
}

// ---- the list

TitlePanel::TitlePanel(Node* container) : BasePage(container) {
    _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Paper)->pos(0, -30);
    _list = _root->add<ListView>(View, TitleSell::CellSize.height)->gap(6)->delayCreate();
    _list->anchor(.5f, .5f)->pos(0, -2);
    _list->rows({this, [this] { return int(_titleDataList.size()); }},
                {this, [this](ListRow& row) {
                     // A row builds its cell once and later finds it again by name, so both
                     // branches must use the same "title".
                     auto* cell = row.isNew() ? row.add<TitleSell>()->anchor(0, 0)->pos(4, 0)->name("title")
                                              : row.child<TitleSell>("title");
                     cell->setCellData(_titleDataList[std::size_t(row.index()) - 1]);
                 }});
    _notice = _root->add<Node>()->pos(0, -20)->visible(false);
    _notice->add<Sprite>("image/hecheng_juese.png")->scale(.8f)->pos(-150, 0);
    _notice->add<Sprite9>("image/hecheng_liaotiankuang.png", Size{300, 110})->pos(90, 60);
    _notice->add<Label>("还没有获得任何称号哦", 20, COLOR_NEW_5)->pos(94, 62);
    _own = _root->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png",
                                "只看已获得", 20.f);
    _own->labelColor(COLOR_NEW_5)->onChange({this, &TitlePanel::onSelectOwnBtn})->pos(-500, -252);
    _power = _root->add<Node>()->pos(330, -252);
    _power->add<Sprite9>("image/qianghua_dengjidi.png", Size{240, 40})->pos(60, 0);
    _power->add<Sprite>("#common2plist/juese_zi_zhanli.png");
    _digits = _power->add<Node>()->anchor(0, .5f)->pos(50, 0);
}

void TitlePanel::registerAll(bool isRegister) {
    registerCmd(&TitlePanel::onGCTitleDataRsp, isRegister);
    registerCmd(&TitlePanel::onGCPlayerDataUpdata, isRegister);
    // The days left change at midnight without any message from the server, so the cells have to
    // be filled again then.
    addEvent(EventName::NEW_DAY, &TitlePanel::updateData, isRegister);
}

void TitlePanel::onChosen(const Data& data) {
    _titleType = the<TitleManager>().getTitleTypeByIndex(data.as<TitlePanelData>().position);
    // Must come before updateData, which returns at once while _hidePage is true.
    _hidePage = false;
    updateData();
    _list->reload();
}

void TitlePanel::hidePage() {
    // Set before the box is cleared: should that call onSelectOwnBtn, the filter is reset but the
    // list of the closing page is left alone.
    _hidePage = true;
    _own->selected(false);
    BasePage::hidePage();
    the<TitleManager>().flushLooked();
}

void TitlePanel::onUnload() {
    _own->selected(false);
    the<TitleManager>().flushLooked();
    BasePage::onUnload();
}

void TitlePanel::onSelectOwnBtn(bool isSelected, CheckBox*) {
    _isSelectOwn = isSelected;
    updateData();
    if (!_hidePage) _list->reload();
}

void TitlePanel::onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
    // Player data changes for many reasons; only a change of the worn title matters to the buttons
    // here.
    if (RoleManager::valueIn(changes, RoleProp::curTitle)) updateData();
}

void TitlePanel::updateData() {
    if (!isLoaded() || _hidePage) return;
    auto& titles = the<TitleManager>();
    titles.showCangetIcon(false);
    // The keys are replaced before the refresh, because the row callbacks read their count and
    // contents from this vector.
    _titleDataList = titles.getCfgDataList(_isSelectOwn, _titleType);
    _list->refresh();
    _notice->visible(_titleDataList.empty());
    auto power = std::int64_t(std::ceil(titles.getTitleAddPower(_titleType)));
    // With no power to show, the whole plate goes and the old digits can stay, as they are out of
    // sight.
    _power->visible(power != 0);
    if (power) GameUtil::numToPic(_digits, power, NumCol::ZHANLI, -10);
}

} // namespace zk
