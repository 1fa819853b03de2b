/*
 * Shows the forms of another player, with a list on the right and the chosen one as a figure on
 * the left. onChosen empties the page, puts up a waiting sign and asks the server; the response
 * goes through show, which stores the forms and chooses the first. A tap on a row leads to choose
 * as well, which updates the figure and the name and has fillForm paint the rows again. Rows are
 * numbered from 1, so _forms is read at number - 1.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/Partner.h"
#include "module/BasePage.h"
#include "module/UIManager.h"
#include "module/common/looks/LookShowcase.h"
#include "module/util/Palette.h"
#include "protocol/Growth.h"
#include "tables/Role.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size Stage{656, 560}, Plate{220, 40}, Side{404, 560}, List{368, 480}, Form{368, 96};
// The two halves meet without a gap: the stage reaches from -530 to 126 and the side, 404 wide
// around 328, from 126 to 530.
constexpr float StageX = -202, SideX = 328, FeetY = -110, NameY = 240, TitleY = 240, ListY = -20;
constexpr Color Edge{20, 30, 38, 255};

} // namespace

// The heroes that another player can change into, and how far he has come with them.
class CheckChangeBodyPanel : public BasePage {
public:
    explicit CheckChangeBodyPanel(Node* container) : BasePage(container) {
        auto* stage = _root->add<Sprite9>("image/qichong_diban.png", Stage)->pos(StageX, 0)->add<Node>();
        // stage is a node inside the background, whose children count from its lower left corner.
        // Moving it to the middle lets all that is added to it use centred positions.
        stage->pos(Stage.width / 2, Stage.height / 2);
        _figure = stage->add<LookShowcase>();
        _figure->pos(0, FeetY);
        _plate = stage->add<Sprite9>("image/qichong_di.png", Plate)->pos(0, NameY);
        _name = _plate->add<Label>("", 22, COLOR_NEW_12)->outline(Edge)->pos(Plate.width / 2, Plate.height / 2);
        _none = stage->add<Label>("对方还没有变身", 22, COLOR_NEW_12);
        auto* side = _root->add<Node>()->pos(SideX, 0);
        side->add<Sprite9>("#common2plist/qichong_diban1.png", Side);
        side->add<Sprite9>("image/jiaose_shuxingzidi.png", Size{240, 26})->pos(0, TitleY);
        side->add<Label>("变身", 18, COLOR_NEW_6)->pos(0, TitleY);
        _list = side->add<ListView>(List, Form.height)->gap(6)->anchor(.5f, .5f)->pos(0, ListY);
        _list->rows({this, [this] { return int(_forms.size()); }}, {this, &CheckChangeBodyPanel::fillForm});
        _list->onRowTap({this, [this](ListRow& row, Point) { choose(row.index()); }});
    }

    void onChosen(const Data& data) override {
        _playerId = data.as<CheckGrowthData>().playerId;
        // Clears what the previous player left. With no forms this also turns on the note that
        // there are none, which is why the next line has to follow it.
        show({});
        _none->visible(false); // as long as nobody knows
        the<UIManager>().showWaitingAction(this, _root.get(), StageX, 0);
        request(CGOtherAwakeDataReq{_playerId});
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&CheckChangeBodyPanel::onGCOtherAwakeDataRsp, isRegister);
    }
    void onUnload() override {
        // The page can be left before the response comes, and the sign would otherwise stay up.
        the<UIManager>().hideWaitingAction(this);
        BasePage::onUnload();
    }

private:
    void onGCOtherAwakeDataRsp(const GCOtherAwakeDataRsp& other) {
        // A late response about a player looked at earlier must not replace the present one's
        // forms.
        if (other.otherPlayerId != _playerId) return;
        the<UIManager>().hideWaitingAction(this);
        show(other.awakeData);
    }

    void show(std::vector<GrowthAwake> forms) {
        // Forms that the table doesn't know are dropped before counting, so a player with nothing
        // but such forms gets the note too.
        std::erase_if(forms, [](const GrowthAwake& form) { return !require<AwakeConfig>().find(form.awakeId); });
        _forms = std::move(forms);
        _none->visible(_forms.empty());
        choose(1);
    }

    void choose(int number) {
        // Set before the refresh at the end, because fillForm compares each row with it to pick
        // the pressed background.
        _chosen = number;
        // show calls choose(1) even for an empty list; 1 is then above the size 0, so no form is
        // read and figure and plate are hidden. Numbers below 1 are not caught.
        bool isThere = number <= int(_forms.size());
        const AwakeConfig& hero = rowOrNone<AwakeConfig>(isThere ? _forms[std::size_t(number - 1)].awakeId : 0);
        _figure->visible(isThere)->show({.model = hero.spineId});
        _plate->visible(isThere);
        _name->text(hero.name);
        _list->refresh();
    }

    void fillForm(ListRow& row) {
        const GrowthAwake& form = _forms[std::size_t(row.index() - 1)];
        const AwakeConfig& hero = rowOrNone<AwakeConfig>(form.awakeId);
        bool isChosen = row.index() == _chosen;
        // A row is filled again at each refresh, and without this the new parts would pile up on
        // the old ones.
        row.removeChildren();
        row.add<Sprite9>(isChosen ? "#common2plist/cm_but_lan_pressed.png" : "#common2plist/cm_but_lan_normal.png",
                         Form)
            ->anchor(0, 0);
        row.add<Sprite>(hero.heroHeadImg)->size(72, 72)->pos(54, Form.height / 2);
        row.add<Label>(hero.name, 20, COLOR_NEW_5)->anchor(0, .5f)->pos(110, 62);
        row.add<Label>(L("peakbattle_jieji", form.level, form.subLevel), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(110, 32);
    }

    PlayerId _playerId{};
    std::vector<GrowthAwake> _forms;
    int _chosen = 1;
    LookShowcase* _figure;
    Node* _plate;
    Label *_name, *_none;
    ListView* _list;
};
ZK_PAGE(CheckChangeBodyPanel)

} // namespace zk
