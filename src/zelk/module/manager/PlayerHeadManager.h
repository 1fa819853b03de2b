#pragma once
#include "core/Processable.h"
#include "protocol/Player.h"

#include <map>
#include <optional>
#include <set>

namespace zk {

struct HeadConfig;
struct PlayerHeaderEvent;

// Players' portraits: photos of their own, and the frames around them. Changes come back as UPDATA_PLAYER_HEADER.
class PlayerHeadManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    const HeadRecord* getHeadData(int frame) const; // nothing while the player hasn't activated it
    const HeadConfig* getHeadCfg(int frame) const;  // nothing for the usual frame, 0
    void reqModifyUseHeadData(int frame);

    bool checkCanChange() const;                          // tells the player why not
    void reqModifyHeadNameData(const std::string& photo); // "" for the career's portrait
    void changeSelfPhoto();                               // from the album of the device
    void upload(const std::string& file);                 // a photo that becomes his portrait once it has been sent
    void keepOnlyPortrait();                              // of his photos on the device

    // The folder of a player's photos, with a "/" at its end; empty where nothing can be kept.
    std::string getSaveDir(const PlayerId& playerId) const;
    // The picture of a player's photo; empty until it has been read or fetched, which is told as UPDATA_PLAYER_HEADER.
    std::string getPhoto(const PlayerId& playerId, const std::string& photo);
    const std::string& showPhoto(const std::string& file) const; // makes a file of the device a picture of that name

private:
    void onGCHeadDataRsp(const GCHeadDataRsp& own) { _heads = own.heads; }
    void onHeader(const PlayerHeaderEvent& changed);
    void onUploaded(const std::string& file, const std::string& result);
    void onPicked(const std::string& file);
    void onPhoto(const PlayerId& playerId, const std::string& picture);

    std::map<int, HeadRecord> _heads;
    std::optional<std::string> _wanted; // the photo that he has asked for last
    std::string _uploading;             // its file
    std::set<std::string> _asked; // pictures on their way
    double _changedAt = -1;
};

} // namespace zk
