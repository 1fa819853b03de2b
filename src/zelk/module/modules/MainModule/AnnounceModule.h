#pragma once
#include "engine/RichText.h"
#include "module/UIModule.h"

namespace zk {

// Tells what the day brings: four texts that follow the days of the server and of the player.
class AnnounceModule : public UIModule {
public:
    bool checkCanOpen(const Data& loadData) override;

protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void showDay();
    void onPathHandler(const LinkEvent& link);

    RichText* _lines[4] = {};
};

} // namespace zk
