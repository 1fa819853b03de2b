#pragma once
#include "module/UIModule.h"

namespace zk {

// Shows a photo from the player's album as his portrait would look, and sends it.
class UploadPhotoModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    void onClose();

    std::string _image;
};

} // namespace zk
