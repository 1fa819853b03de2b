#pragma once
#include "engine/Movie.h"
#include "module/UIModule.h"
#include "protocol/Login.h"
#include "tables/Role.h"

namespace zk {

class Button;
class EditBox;
class Label;
class ListView;

// Makes a role: a career, and a name that is typed or drawn. Who has roles already may enter with one of them.
class RoleListModule : public UIModule {
public:
    // The part of a typed name that fits: five wide characters, ten narrow ones, or a mix.
    static std::string fitName(std::string_view typed);

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void onResized();
    void showOwnRoles();
    void openSelectList();
    void showNameInfo();
    void showInfoPanel();
    void showChangeCareerUI();
    void onSelectRoleClick(int career);
    void randomName();
    void showName(std::string_view name);
    void onNameTyped();
    void onLoginClick();
    void onBackBtnClick();
    void onRandNameRsp(const GCGetRandomNameRsp& answer);
    void onInitRsp(const GCInitRsp& answer);
    void onCreateRoleRsp(const GCCreateRoleRsp& answer);
    void onLoginRsp(const GCLoginRsp& answer);

    std::vector<RoleRecord> _roleList; // that the account has
    std::map<int, Ref<Button>> _careers;
    Ref<Node> _side, _infoPanel, _changeCareerPanel, _stage;
    Ref<ListView> _ownRoles;
    Ref<EditBox> _edit;
    Ref<MoviePlayer> _rolePic, _bgMovie;
    int _selectRoleId = 0;
    bool _isCreateRole = false, _isTyped = false;
    bool _isOwnName = false; // typed since a random one was asked for
    double _cutAt = -10;     // when a typed name was too long
    bool _isTold = false;    // that it was
    bool _hasName = false;   // one was drawn or typed, maybe an empty one
};

} // namespace zk
