#pragma once
#include "engine/Movie.h"
#include "engine/Node.h"
#include "protocol/Records.h"

namespace zk {

class Button;
class Label;
class PlayerRecord;
class RichText;

// A player's figure on its pedestal, with his name, guild and spouse above it. It plays while it is on the screen.
class RoleFigure : public NodeOf<RoleFigure> {
public:
    RoleFigure();
    void addRename(Callback<void(Button*)> onTap);
    void show(const PlayerRecord& player, const std::string& guildLine);

protected:
    void entered() override { play(); }
    void exiting() override { stop(); }

private:
    void play();
    void stop();

    RichText* _name;
    Label *_guild, *_spouse;
    Node* _figure;
    std::vector<Ref<MoviePlayer>> _players;
    int _career = 0;
    PlayerLooks _looks;
};

} // namespace zk
