#pragma once
#include "core/EventManager.h"
#include "core/MsgManager.h"
#include "core/SchedulerCaller.h"

#include <cstdint>

namespace zk {

// An id that no other object of this run has, fit for a timer key.
std::uint64_t getZelkGuid();

// An object with an end of its own, before its last holder lets it go.
class Disposable : public Object {
public:
    std::uint64_t getGuid() const { return _guid; }
    // Ends the object; more than once does no harm. Subclasses release their own things first and call this last.
    virtual void dispose() { markDisposed(); }

private:
    std::uint64_t _guid = getZelkGuid();
};

// Something that listens while it is loaded. Subclasses name their messages and events in registerAll:
//
//     void ShopModule::registerAll(bool isRegister) {
//         UIModule::registerAll(isRegister);
//         registerCmd(&ShopModule::onGCMallBuyRsp, isRegister);             // void onGCMallBuyRsp(const GCMallBuyRsp&)
//         addEvent(EventName::ROLE_LEVEL_CHANGE_EVENT, &ShopModule::onLevel, isRegister); // void onLevel(const
//         LevelChange&)
//     }
//
// The struct that a handler takes is what it is called with; one without parameters is just called. Registering again
// changes nothing, and unload and dispose end all registrations, each also alone and more than once.
class Processable : public Disposable {
public:
    virtual void load(const Data& loadData = {});
    virtual void unload();
    void dispose() override;
    bool isLoaded() const { return _isLoaded; }

protected:
    virtual void doLoad(const Data&) {} // after the registrations
    virtual void onUnload() {}          // before they end; a module has doUnLoad in its place
    virtual void registerAll(bool) {}

    template <class Self, class Message>
    void registerCmd(void (Self::*handler)(const Message&), bool isRegister, int level = MsgManager::MSG_NORMAL_LEVEL) {
        if (isRegister) the<MsgManager>().registerMsg(static_cast<Self*>(this), handler, level);
        else the<MsgManager>().unRegisterMsg<Message>(this);
    }

    template <class Self, class... Payload>
    void addEvent(std::string_view name, void (Self::*handler)(Payload...), bool isRegister, int priority = 0) {
        if (isRegister) the<EventManager>().addEventListener(name, static_cast<Self*>(this), handler, priority);
        else the<EventManager>().removeEventListener(name, this);
    }

    template <class Message> void request(const Message& message) { the<MsgManager>().request(message); }

    bool _isLoaded = false;
};

// Base of the services that keep the player's and the world's state. They are there from the start of the client,
// before its first message, and take each message in before the screens hear of it. ZK_MANAGER(BagManager) in the
// source file makes sure of that.
class BaseManager : public Processable {
public:
    virtual void clear() {} // the player has left the game: what was known about him goes

protected:
    template <class Self, class Message>
    void registerCmd(void (Self::*handler)(const Message&), bool isRegister, int level = MsgManager::MSG_STATE_LEVEL) {
        Processable::registerCmd(handler, isRegister, level);
    }
};

// Makes all managers that were named with ZK_MANAGER, and loads them.
void startManagers();
void clearManagers();
struct ManagerEntry {
    ManagerEntry(BaseManager& (*get)());
};
#define ZK_MANAGER(Class)                                                                                              \
    static const ::zk::ManagerEntry managerEntryOf##Class([]() -> ::zk::BaseManager& { return ::zk::the<Class>(); });

} // namespace zk
