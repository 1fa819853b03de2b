#pragma once
#include "module/common/BaseUI.h"
#include "protocol/Records.h"
#include "tables/Realm.h"

#include <optional>

namespace zk {

struct GCPlayerDataUpdata;

// What the view of the realms draws. It leaves as it is what is missing here.
struct RealmInfo {
    std::optional<std::string> curNameImg{}, nextNameImg{};
    std::optional<std::vector<std::string>> curPropTxts{}, nextPropTxts{}; // a text for each attribute
    ItemId itemId = 0;                                                     // that rising takes
    bool isNeedProp = false;                                               // it takes one
    std::string itemTxt{};
    std::optional<std::string> powerTxt{};
    bool btnHide = false; // there is no higher realm
};

// The player's realm beside the next one, and what it takes to rise there. A tap on the button calls the handler
// "UpgradeClick".
class RealmNode : public BaseUI {
public:
    RealmNode* createInfoPanel();
    RealmNode* updateInfoPanel(const RealmInfo& info);

    // What its host tells it.
    enum class Values { Plain, Signed, None };
    static std::vector<std::string> propTexts(const RealmConfig& realm, Values values);
    static std::string getPower(std::int64_t power); // "12.35万"
    static int current();                            // the player's realm, 0 at least
    static bool concerns(const GCPlayerDataUpdata& changes);
    static void tellConditions(RealmInfo& info, const RealmConfig& next);
    // Rises from a realm, or tells the player what he lacks.
    static void rise(int realm);

private:
    void addRealm(std::string_view name, std::string_view list, std::string_view heading, float x);
    void updatePropInfo(const RealmInfo& info);
    void updateCdtInfo(const RealmInfo& info);
    void updateUpgradeInfo(const RealmInfo& info);
    void showProps(std::string_view list, const std::optional<std::vector<std::string>>& texts);
};

} // namespace zk
