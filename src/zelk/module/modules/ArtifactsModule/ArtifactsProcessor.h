#pragma once
#include "core/Processable.h"
#include "protocol/Artifacts.h"
#include "protocol/Player.h"
#include "tables/Artifacts.h"

namespace zk {

class ArtifactsModule;

// What the artifact screen decides: which artifact is looked at and how, what it can become, and what a tap on the
// action button does.
class ArtifactsProcessor : public Processable {
public:
    explicit ArtifactsProcessor(ArtifactsModule* screen);
    void dispose() override;

    void setSelectedTag(int id);
    int getSelectedTag() const { return _selectedTag; }
    void updateData(); // the chosen one as it stands there
    void updateForge();

    static const ArtifactsConfig* getArtifactsCfg(int id);
    static std::string getStepName(int step);
    static int getStepRoud(int step); // the figure that its stars form, 1 to 3
    static std::vector<ItemAttr> getAllPro(const ArtifactsConfig& row, int id);
    static std::string getPathStr(const ArtifactsConfig::Condition& openCond);
    static std::string getPatTable(const ArtifactsConfig::Condition& openCond, int id); // the same with links

    void onSwitchHandler(bool normal, bool isClick = false);
    void forgeShowForge();
    bool isShowForge() const { return _showForge; }
    bool isForgeOpen(bool showTips = false) const;
    bool onDressHandler(); // true when an attempt to fill a star went out

    static bool isArtifactsCanget(int id);
    static bool isArtifactsAct(int id); // he has it
    bool isArtifactsCanForge(int id) const;

protected:
    void registerAll(bool isRegister) override;

private:
    bool inject();
    std::string forgeText(const ArtifactsConfig& row) const;
    std::string costText(const ArtifactsConfig::Cost& cost) const;
    void updateAll();

    void onGCGetArtifactsDataRsp(const GCGetArtifactsDataRsp&) { updateAll(); }
    void onGCOpenArtiDataNotify(const GCOpenArtiDataNotify&) { updateAll(); }
    void onGCGetArtifactsRsp(const GCGetArtifactsRsp& claimed);
    void onGCDressArtiRsp(const GCDressArtiRsp&);
    void onGCArtiActivateNotify(const GCArtiActivateNotify&);
    void onGCInjectNimbusRsp(const GCInjectNimbusRsp& tried);
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes);
    void onGCItemChangeNotify(const GCItemChangeNotify&);
    void onGuideGet();
    void onGuideForge() { onDressHandler(); }
    void onGuideClose();

    ArtifactsModule* _module; // its owner
    int _selectedTag = 1;
    bool _showForge = false;
};

} // namespace zk
