/*
 * Lists the portrait frames in a grid, shows the chosen one beside it with its bonuses, and asks
 * the server to put it on. Three numbers are kept apart: the frame selected for viewing, the one
 * in use, and the one a request is under way for. Frames count from 1 and 0 means none, so a
 * frame's cell is at its number minus one. Selecting moves the tick and fills the info panel,
 * while the marks change on loading and when the server answers.
 */
#include "module/modules/SettingModule/ChangeFrameModule.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/UIUtilWidgets.h"
#include "module/manager/PlayerHeadManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/SettingModule/HeadPortrait.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"
#include "tables/Head.h"

namespace zk {

ZK_MODULE(ChangeFrameModule)

namespace {

constexpr Size WindowSize{800, 540}, ListPanel{420, 370}, InfoPanel{310, 370}, CellSize{136, 132};
constexpr Point ListPlace{-165, 28}, InfoPlace{215, 28};
constexpr float Radius = 37.5f, CellScale = .9f, BelowY = -205;
constexpr int Columns = 3, Pause = 2000;
constexpr std::string_view Panel = "#common2plist/tongyong_toudi1.png";

std::string frameImage(const HeadConfig& frame) {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // This check must precede the clamp, whose upper bound would otherwise be 0 and lie below its
    // lower bound of 1, which std::clamp does not allow.
    if (frame.image.empty()) return "image/cm_null.png";
    // Careers count from 1, and one beyond the pictures takes the last: with 3 pictures, career 5
    // gives index 2. Without a player record career 1 is used.
    int career = std::clamp(human ? human->getCareer() : 1, 1, int(frame.image.size()));
    return "#main2plist/" + frame.image[std::size_t(career) - 1];
}

std::string ownPhoto() {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    return UIUtil::getPlayerHead(the<RoleManager>().getPlayerId(), false, human ? human->getCareer() : 1);
}

int usedFrame() {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // 0 matches no cell, so without a player record no frame is marked as used.
    return human ? int(human->getHeadId()) : 0;
}

} // namespace

void ChangeFrameModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&ChangeFrameModule::onGCModifyUseHeadRsp, isRegister);
}

void ChangeFrameModule::build() {
    _root->add<Window>(WindowSize, "geng_huan_tou_xiang_kuang", WindowType::SecondLevel)
        ->onClose({this, &ChangeFrameModule::onClose});
    addFrames();
    addInfo();
    _time = _root->add<Label>("", 18.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(-365, BelowY);
    _root->add<Button>(UIUtil::YELLOW_FLOWER, L("change"))
        ->name("change")
        ->clickInterval(Pause)
        ->pos(InfoPlace.x, BelowY)
        ->onTap({this, &ChangeFrameModule::onChange});
    // Comes last because it needs the cells as well as the portrait and all the labels made above.
    select(1);
}

void ChangeFrameModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    // Read anew at each load, since the frame may have changed after the window was built.
    _used = usedFrame();
    showMarks();
    the<UIManager>().addUIShowEffect(_root.get(), {this, &ChangeFrameModule::onClose});
}

// ---- the list

void ChangeFrameModule::addFrames() {
    _root->add<Sprite9>(Panel, ListPanel)->pos(ListPlace);
    Size view{CellSize.width * Columns, ListPanel.height - 16};
    auto* list = _root->add<ListView>(view, CellSize.height)->anchor(.5f, .5f)->pos(ListPlace);
    // The number of records serves as the highest frame number, so the table is taken to be
    // numbered from 1 without gaps.
    int count = int(require<HeadConfig>().size());
    // With 7 frames the rows start at 1, 4 and 7, and the last holds a single cell.
    for (int first = 1; first <= count; first += Columns) {
        Ref<Node> row = new Node;
        row->size(view.width, CellSize.height);
        // Cells are centred in their columns: at a width of 136 the three stand at 68, 204 and
        // 340.
        for (int frame = first; frame < first + Columns && frame <= count; ++frame)
            _cells.push_back(addCell(row.get(), frame, CellSize.width * (float(frame - first) + .5f)));
        list->append(row.get());
    }
}

ChangeFrameModule::Cell ChangeFrameModule::addCell(Node* row, int frame, float x) {
    const HeadConfig* cfg = the<PlayerHeadManager>().getHeadCfg(frame);
    auto* button = row->add<Button>("image/cm_null.png")->size(2 * Radius, 2 * Radius)->hitCircle(Radius);
    // Touches are not swallowed, so that a drag which starts on a portrait can still scroll the
    // list.
    button->scale(CellScale)->pos(x, CellSize.height / 2 + 14)->swallow(false);
    button->onTap({this, [this, frame] { select(frame); }});
    // Frames the player has no head data for are grey, yet they can be selected to see what they
    // give; onChange refuses to put them on.
    button->add<HeadPortrait>(Radius, ownPhoto(), cfg ? frameImage(*cfg) : "")
        ->pos(Radius, Radius)
        ->grey(!the<PlayerHeadManager>().getHeadData(frame), true);
    // The tick and the mark hang on the row and not on the button, so CellScale does not shrink
    // them.
    Node* tick = row->add<Sprite>("image/fuli_qiandao_gou.png")->pos(x + 28, CellSize.height / 2 - 10)->visible(false);
    return {tick, row->add<Sprite>()->pos(x, 16)};
}

void ChangeFrameModule::showMarks() {
    for (int frame = 1; frame <= int(_cells.size()); ++frame) {
        const HeadConfig* cfg = the<PlayerHeadManager>().getHeadCfg(frame);
        // Being in use goes before being hot, so a hot frame the player wears shows only that it
        // is in use.
        _cells[std::size_t(frame) - 1].mark->picture(frame == _used         ? "word/shezhi_shiyongzhong.png"
                                                     : cfg && cfg->hot == 1 ? "word/shezhi_remaizhong.png"
                                                                            : "image/cm_null.png");
    }
}

// ---- the chosen one

void ChangeFrameModule::addInfo() {
    _root->add<Sprite9>(Panel, InfoPanel)->pos(InfoPlace);
    auto* info = _root->add<Node>()->pos(InfoPlace);
    _portrait = info->add<HeadPortrait>(Radius, ownPhoto(), "image/cm_null.png")->pos(0, 115);
    _name = info->add<Label>("", 22.f, Palette::COLOR_NEW_6)->anchor(.5f, .5f)->pos(0, 45);
    _desc = info->add<Label>("", 18.f, Palette::COLOR_NEW_5)->wrap(270)->anchor(0, 1)->pos(-135, 22);
    info->add<Label>(L("PetBasePanel_property"), 20.f, Palette::COLOR_NEW_6)->anchor(0, .5f)->pos(-135, -65);
    _prop = info->add<Label>("", 18.f, Palette::COLOR_Q_3)->lineSpacing(6)->anchor(0, 1)->pos(-135, -84);
}

void ChangeFrameModule::select(int frame) {
    const HeadConfig* cfg = the<PlayerHeadManager>().getHeadCfg(frame);
    // Selecting the same frame again changes nothing. A frame without a config or without a cell
    // is ignored, and the earlier selection stays.
    if (frame == _selected || !cfg || frame > int(_cells.size())) return;
    // At the first selection _selected is still 0 and there is no old tick to hide.
    if (_selected) _cells[std::size_t(_selected) - 1].tick->visible(false);
    _cells[std::size_t(frame) - 1].tick->visible(true);
    _selected = frame;
    // The text takes three values, so a bonus the config lacks counts as 0: with two entries,
    // bonus(2) is 0.
    auto bonus = [cfg](std::size_t i) { return i < cfg->prop.size() ? cfg->prop[i].value : 0; };
    _portrait->frame(frameImage(*cfg));
    _name->text(cfg->name);
    _desc->text(cfg->desc);
    _prop->text(L("add_attribute", bonus(0), bonus(1), bonus(2)));
    _time->text(L("use_power", cfg->timeDesc));
}

void ChangeFrameModule::onChange() {
    auto& heads = the<PlayerHeadManager>();
    if (!_selected) return;
    // Asks the player record and not _used, which serves for the marks.
    if (_selected == usedFrame()) return the<TipsWordManager>().showKey("zheng_zai_shi_yong");
    if (!heads.getHeadData(_selected)) return the<TipsWordManager>().showKey("shang_wei_ji_huo");
    // Kept apart from _selected: if he asks for 3 and then looks at 5, the answer still marks 3.
    _asked = _selected;
    heads.reqModifyUseHeadData(_selected);
}

// By then the player may have selected another one.
void ChangeFrameModule::onGCModifyUseHeadRsp(const GCModifyUseHeadRsp&) {
    // The number is used up by the answer, so a later one that was not asked for from here falls
    // back to the player record.
    _used = _asked ? *std::exchange(_asked, std::nullopt) : usedFrame();
    showMarks();
}

} // namespace zk
