#pragma once
#include "engine/Movie.h"
#include "module/UIModule.h"
#include "module/common/window/LoadingUI.h"

namespace zk {

class Label;
class Sprite;

// Between the login and the game: one bar that starts the start-up requests, the world and the main screen in turn.
class LoadingModule : public UIModule {
public:
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void onResized();
    void doLoadCommon();
    void onRequestComplete(const std::string& imageName, const Ref<Picture>& texture);
    void doLoadProgress();
    void onLoading(float percent);
    void updataNetProgress(int index, int count);
    void onWorldLoadingUIHandler(int percent);
    void onStill();
    void endProgress();

    Ref<LoadingUI> _loadingUI;
    Ref<Label> _progressText;
    Ref<Node> _foot, _movieNode; // at the lower edge; of the runner on the bar
    Ref<Sprite> _background;
    std::string _imageName; // of the background, which may still be on its way
    Ref<MoviePlayer> _movie;
    int _still = 0; // times that nothing had moved when it was looked after
};

} // namespace zk
