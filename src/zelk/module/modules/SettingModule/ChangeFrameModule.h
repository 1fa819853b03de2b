#pragma once
#include "module/UIModule.h"
#include "protocol/Player.h"

#include <optional>

namespace zk {

class HeadPortrait;
class Label;
class ListView;
class Sprite;

// All frames for the player's portrait, what they give, and which one he uses.
class ChangeFrameModule : public UIModule {
public:
    void registerAll(bool isRegister) override;

protected:
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    struct Cell {
        Node* tick;
        Sprite* mark;
    };
    void addFrames();
    void addInfo();
    Cell addCell(Node* row, int frame, float x);
    void select(int frame);
    void showMarks();
    void onChange();
    void onGCModifyUseHeadRsp(const GCModifyUseHeadRsp&);

    std::vector<Cell> _cells; // by frame, from 1
    HeadPortrait* _portrait = nullptr;
    Label *_name = nullptr, *_desc = nullptr, *_prop = nullptr, *_time = nullptr;
    int _selected = 0, _used = 0;
    std::optional<int> _asked; // for which the server is to answer
};

} // namespace zk
