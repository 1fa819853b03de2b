#pragma once
#include "base/Codec.h"
#include "base/TypeName.h"
#include "protocol/Player.h"
#include "protocol/Records.h"

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string_view>
#include <typeindex>
#include <unordered_map>

namespace zk {

class PracticeServer;

// What stays of a role while its player is away.
class PracticeRole {
public:
    RoleRecord role{};
    PropMap battle{};                                 // what fights go by
    std::map<int, std::map<int, ItemRecord>> items{}; // by container and place
    std::map<int, EqstreData> eqstre{};
    bool isNew = true;                   // never played yet
    std::vector<std::string> begun{};    // features that have given him what a role has of them from the start
    std::map<std::string, Bytes> kept{}; // what features know of him, as it was last written
    std::vector<ItemRecord> owed{};      // what his full bag has no place for yet
    bool isBeginner = false;             // he has begun at level 1, and gets things as he grows
    ZK_FIELDS(role, battle, items, eqstre, isNew, begun, kept, owed, isBeginner)

    // What a feature needs of him, in a struct of its own. One with ZK_FIELDS stays with his account, any other as long
    // as the server runs.
    template <class T> T& data() {
        Own& own = _own[std::type_index(typeid(T))];
        if (!own.data) {
            auto made = std::make_shared<T>();
            if constexpr (HasFields<T>) {
                if (auto found = kept.find(std::string(typeName<T>())); found != kept.end())
                    decode(found->second, *made);
                own.write = [made = made.get()](PracticeRole& role) {
                    Bytes& bytes = role.kept[std::string(typeName<T>())];
                    bytes.clear();
                    encode(*made, bytes);
                };
            }
            own.data = std::move(made);
        }
        return *static_cast<T*>(own.data.get());
    }
    // Both know the same from now on: what one changes the other finds. Or he has one of his own again.
    template <class T> void share(PracticeRole& other) {
        static_assert(!HasFields<T>, "what stays with an account is nobody else's");
        other.data<T>();
        _own[std::type_index(typeid(T))] = other._own[std::type_index(typeid(T))];
    }
    template <class T> bool shares(PracticeRole& other) { return &data<T>() == &other.data<T>(); }
    template <class T> T& renew() {
        static_assert(!HasFields<T>);
        _own.erase(std::type_index(typeid(T)));
        return data<T>();
    }
    void write(); // what features know of him into `kept`

private:
    struct Own {
        std::shared_ptr<void> data;
        std::function<void(PracticeRole&)> write;
    };
    std::unordered_map<std::type_index, Own> _own;
};

// A player as the practice server knows him, from his connection on. Features hang what they need of him here, in
// structs of their own: player.data<MailBox>().
class PracticePlayer : public PracticeRole {
public:
    explicit PracticePlayer(PracticeServer& server) : server(server) {}
    ~PracticePlayer() { leave(); }
    void leave(); // the game; what he has stays with his account

    template <class Message> void send(const Message& message) {
        Bytes frame;
        writeNumber(frame, nameHash(typeName<Message>()));
        encode(message, frame);
        out.push_back(std::move(frame));
    }
    void error(int errorcode, std::int64_t param = 0) { send(GCError{errorcode, param}); }

    // Items and properties, told to the client as they change.
    ItemRecord* addItem(ItemId itemId, int count, int bind = 1, int reason = 0); // nothing when the bag is full
    void giveItem(ItemId itemId, int count, int bind = 1,
                  int reason = 0);                           // what is his: it waits while the bag is full
    bool takeItem(ItemId itemId, int count, int reason = 0); // false, and nothing taken, with too few
    void changeItem(ItemRecord& item, int count, int reason = 0);
    int itemCount(ItemId itemId) const;
    ItemRecord* itemAt(int bagType, int pos);
    std::int64_t prop(int key) const;
    void setProp(int key, std::int64_t value, int reason = 0);
    void addProp(int key, std::int64_t by, int reason = 0) { setProp(key, prop(key) + by, reason); }
    // False, and nothing paid, with too little. Gold helps out where bound gold is short.
    bool pay(int currency, std::int64_t amount);

    PracticeServer& server;
    std::string account;
    bool inGame = false;
    std::vector<Bytes> out;       // frames for the client
    std::vector<Bytes> takeDue(); // those that it gets now

private:
    struct Late {
        double due;
        Bytes frame;
    };
    std::deque<Late> _late;
};

// A game server that answers from memory, so that the client can be played and tested without a real one. A feature
// adds its answers in a file of its own:
//
//     ZK_ANSWER(CGMallBuyReq) { player.addItem(request.id, request.count); player.send(GCMallBuyRsp{...}); }
class PracticeServer {
public:
    PracticeServer();
    ~PracticeServer();

    // A client has connected. The player lives as long as the connection; what he has stays with his account.
    std::shared_ptr<PracticePlayer> connect();
    void receive(PracticePlayer& player, ByteView frame);
    void update(double passed); // once a frame: what happens by itself
    // Takes up the accounts of that file, and writes them there from now on, unless another server does.
    void keepIn(const std::string& file);

    // For tests and for trying what players meet.
    bool silent = false;                             // takes everything and says nothing
    bool refuses = false;                            // connections
    double delay = 0;                                // seconds that each answer takes
    std::function<void(PracticePlayer&)> onNewRole;  // changes what a new role starts with
    std::optional<std::set<std::string>> startsWith; // only these features (files) give a new role anything
    bool cutsFrame = false;                          // the next answer breaks off in its middle, and the connection
    std::vector<std::string> received;               // names of the latest requests, the last one last
    static std::vector<std::string_view> answered(); // requests that have an answer
    const std::vector<std::weak_ptr<PracticePlayer>>& players() const { return _players; }
    PracticePlayer* player(const PlayerId& playerId = {}); // who is in the game, the first one or him
    PracticeRole* roleOf(const PlayerId& playerId);        // his who is in the game or away; nothing for an unknown one
    PracticeRole common; // what features keep for everybody on this server: server.common.data<Guilds>()
    // The roles of an account; it is made when it is new.
    std::vector<PracticeRole>& rolesOf(const std::string& account) { return _accounts[account]; }
    bool isNameTaken(std::string_view roleName) const;
    PlayerId newPlayerId();
    ItemSId newSerial() { return ++_lastSerial; }
    void keep(PracticePlayer& player); // as he is now

private:
    void save();

    std::vector<std::weak_ptr<PracticePlayer>> _players;
    std::map<std::string, std::vector<PracticeRole>> _accounts;
    ItemSId _lastSerial = 1000;
    std::string _file;
    int _lock = -1; // of the file, so that no second server writes there
    double _second = 0;
    int _secondsToSave = 0;
};

struct PracticeAnswer {
    template <class Message> explicit PracticeAnswer(void (*answer)(PracticePlayer&, const Message&))
        : PracticeAnswer(typeName<Message>(), [answer](PracticePlayer& player, ByteView bytes) {
              Message request{};
              if (!decode(bytes, request)) return false;
              answer(player, request);
              return true;
          }) {}
    PracticeAnswer(std::string_view name, std::function<bool(PracticePlayer&, ByteView)> answer);
};
#define ZK_ANSWER(Message)                                                                                             \
    static void answer##Message(::zk::PracticePlayer&, const Message&);                                                \
    static const ::zk::PracticeAnswer answerEntry##Message(&answer##Message);                                          \
    static void answer##Message([[maybe_unused]] ::zk::PracticePlayer& player, [[maybe_unused]] const Message& request)

// Called for a role that has nothing of this feature yet, before its player enters; for a player who enters the game,
// for everybody in it once a second, and for who leaves it. A new role is bare but for its level and money: what else
// it has comes from ZK_NEW_ROLE, so that a test can begin with what it names only. Those are things of a grown role;
// whoever begins at level 1 has what ZK_BEGINNER gives him in their place. ZK_HAS_PLAYED tells what the grown hero has
// long done with all that, so that what is left to do tells his player where to go on; a test that names its features
// begins before it. Features are called by the alphabet, however the program is linked.
struct PracticeHook {
    enum When { NewRole, Enter, Second, Leave, Beginner, HasPlayed };
    PracticeHook(When when, void (*call)(PracticePlayer&), const char* file);
};
#define ZK_NEW_ROLE                                                                                                    \
    static void onNewRole(::zk::PracticePlayer&);                                                                      \
    static const ::zk::PracticeHook onNewRoleHook(::zk::PracticeHook::NewRole, &onNewRole, __FILE__);                  \
    static void onNewRole([[maybe_unused]] ::zk::PracticePlayer& player)
#define ZK_BEGINNER                                                                                                    \
    static void onBeginner(::zk::PracticePlayer&);                                                                     \
    static const ::zk::PracticeHook onBeginnerHook(::zk::PracticeHook::Beginner, &onBeginner, __FILE__);               \
    static void onBeginner([[maybe_unused]] ::zk::PracticePlayer& player)
#define ZK_HAS_PLAYED                                                                                                  \
    static void onHasPlayed(::zk::PracticePlayer&);                                                                    \
    static const ::zk::PracticeHook onHasPlayedHook(::zk::PracticeHook::HasPlayed, &onHasPlayed, __FILE__);            \
    static void onHasPlayed([[maybe_unused]] ::zk::PracticePlayer& player)
#define ZK_ON_ENTER                                                                                                    \
    static void onEnterGame(::zk::PracticePlayer&);                                                                    \
    static const ::zk::PracticeHook onEnterHook(::zk::PracticeHook::Enter, &onEnterGame, __FILE__);                    \
    static void onEnterGame([[maybe_unused]] ::zk::PracticePlayer& player)
#define ZK_ON_SECOND                                                                                                   \
    static void onEachSecond(::zk::PracticePlayer&);                                                                   \
    static const ::zk::PracticeHook onSecondHook(::zk::PracticeHook::Second, &onEachSecond, __FILE__);                 \
    static void onEachSecond([[maybe_unused]] ::zk::PracticePlayer& player)
#define ZK_ON_LEAVE                                                                                                    \
    static void onLeaveGame(::zk::PracticePlayer&);                                                                    \
    static const ::zk::PracticeHook onLeaveHook(::zk::PracticeHook::Leave, &onLeaveGame, __FILE__);                    \
    static void onLeaveGame([[maybe_unused]] ::zk::PracticePlayer& player)

// What comes of using an item, beside those that the bag knows itself:
//     static const PracticeItem card(0x20710004, [](PracticePlayer& player, int count) { ... });
struct PracticeItem {
    using Use = void (*)(PracticePlayer& player, int count);
    PracticeItem(ItemId itemId, Use use);
    static Use of(ItemId itemId); // nothing when no feature knows it
};

void practiceBegin(PracticePlayer& player); // gives a role what it lacks of each feature's start
void practiceEnter(PracticePlayer& player); // runs the hooks of entering

} // namespace zk
