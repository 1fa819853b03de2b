#pragma once
#include "engine/Movie.h"
#include "module/common/window/FullScreenModule.h"
#include "tables/Artifacts.h"

#include <array>
#include <map>

namespace zk {

class ArtifactsProcessor;
class Button;
class Label;
class ListView;
class RichText;

// The artifacts: a column of all, the chosen one as a figure or as the stars that strengthen it, and what it gives.
// What is decided here, its processor decides.
class ArtifactsModule : public FullScreenModule {
public:
    void dispose() override;

    void updateBtnState();
    void updateBtnListRedWid();
    void updateCtrolBtnState();
    void checkSwitchWidget();
    void showForge();
    void showNormal();
    void setAutoForge(bool to);

    void updateArtifactsName(std::string_view name);
    void updateImage(const std::string& movie);
    void updateGetTips(const std::string& text);
    void updateAttrList(const std::vector<ItemAttr>& attrs);
    void updateSkill(const ArtifactsConfig::Skill& skill);

    void updateForgeNbs(std::int64_t amount);
    void updateForgeIcon(int step, int star);
    void updateForgeStep(const std::string& text);
    void updateForgeDesc(const std::string& text);

    void celebrate();
    void celebrateStar(int star);

protected:
    std::string_view titleName() const override { return "word/luomomizang_zi_luomomizang.png"; }
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    static constexpr int Points = 6;
    struct Entry {
        Node* root;
        Sprite *frame, *icon;
        Label *name, *hint;
        Node* worn;
    };

    void addColumn();
    void addEntry(int id, const ArtifactsConfig& row);
    void addArtifact();
    void addButtons();
    void addGains();
    void addForge();
    float columnEnd() const;
    void scrollColumn(float by);
    void showArrows();
    void showStarTips(int star);
    void hideStarTips();

    Ref<ArtifactsProcessor> _processor;
    bool _isSuperGoldMember = false, _autoForge = false, _upBtnCd = false, _downBtnCd = false;
    std::map<int, Entry> _btnList;
    ListView *_column, *_attrs;
    Node *_left, *_forge = nullptr, *_power, *_figure, *_getTips;
    Label *_name, *_switchName, *_skillName, *_skillLevel, *_nimbus = nullptr, *_step = nullptr;
    RichText *_getText, *_forgeDesc = nullptr;
    ListView* _skillView;
    Sprite* _skillIcon;
    Button *_up, *_down, *_switch, *_action, *_auto;
    std::array<Sprite*, Points> _points{}, _lines{}; // a line leads to each point but the first
    Ref<MoviePlayer> _movie;
    Ref<Node> _cellTipUI;
};

} // namespace zk
