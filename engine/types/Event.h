#pragma once
#include "engine/system/Log.h"
#include "engine/types/EngineObject.h"

namespace engine {

/// One subscriber of an event: a member function of a receiver that may die, or a free function.
struct EventHandler
{
    using Code = void (*)();

    RefBase object;             ///< The receiver, if the engine keeps track of it.
    std::weak_ptr<void> record; ///< The receiver, if it is a shared record.
    void* receiver = nullptr;
    std::array<void*, 2> function{};
    Code call = nullptr;

    bool IsAlive() const { return object.id ? object.IsAlive() : !isRecord || !record.expired(); }
    bool operator==(const EventHandler& other) const
    {
        return receiver == other.receiver && object.id == other.object.id && function == other.function;
    }
    bool isRecord = false;
};

class EventHandlers
{
public:
    void Add(EventHandler handler);
    /// Takes away the last equal handler, if there is one.
    void Remove(const EventHandler& handler);
    void Clear() { list.reset(); }
    bool HasLiving() const;

protected:
    using List = std::vector<EventHandler>;
    // A raise goes over the list as it stood when it began, so a change during it makes a new list.
    std::shared_ptr<List> list;
};

/// Who holds a subscription of a plain function object; its end unsubscribes.
using EventToken = std::shared_ptr<void>;

/// Something that code can subscribe to. Handlers run at once, in the order in which they were added; one
/// whose receiver was destroyed is skipped, and an error in one doesn't keep the others from hearing.
template<class... Arguments>
class Event : EventHandlers
{
public:
    template<class Receiver, class Owner, class Result, class... Taken>
    void Add(Receiver* receiver, Result (Owner::*function)(Taken...))
    {
        EventHandlers::Add(HandlerOf(receiver, function));
    }
    template<class Receiver, class Owner, class Result, class... Taken>
    void Add(const std::shared_ptr<Receiver>& receiver, Result (Owner::*function)(Taken...))
    {
        EventHandlers::Add(HandlerOf(receiver, function));
    }
    void Add(void (*function)(Arguments...)) { EventHandlers::Add(HandlerOf(function)); }
    [[nodiscard]] EventToken Add(std::function<void(Arguments...)> function)
    {
        auto held = std::make_shared<std::function<void(Arguments...)>>(std::move(function));
        EventHandler handler;
        handler.record = held;
        handler.isRecord = true;
        handler.receiver = held.get();
        Call(handler, [](const EventHandler& self, Arguments... arguments) {
            (*static_cast<std::function<void(Arguments...)>*>(self.receiver))(arguments...);
        });
        EventHandlers::Add(std::move(handler));
        return held;
    }

    template<class Receiver, class Function>
    void Remove(const Receiver& receiver, Function function)
    {
        EventHandlers::Remove(HandlerOf(receiver, function));
    }
    void Remove(void (*function)(Arguments...)) { EventHandlers::Remove(HandlerOf(function)); }

    using EventHandlers::Clear;
    /// Whether somebody alive listens.
    explicit operator bool() const { return HasLiving(); }

    void Raise(Arguments... arguments) const
    {
        if (!list || list->empty())
            return;
        std::shared_ptr<List> current = list;
        for (const EventHandler& handler : *current) {
            if (!handler.IsAlive())
                continue;
            std::shared_ptr<void> held = handler.record.lock();
            try {
                reinterpret_cast<void (*)(const EventHandler&, Arguments...)>(handler.call)(
                    handler, arguments...);
            } catch (...) {
                Log::CaughtException(static_cast<EngineObject*>(handler.object.thing));
            }
        }
    }

private:
    static void Call(EventHandler& handler, void (*call)(const EventHandler&, Arguments...))
    {
        handler.call = reinterpret_cast<EventHandler::Code>(call);
    }
    template<class Function>
    static void Keep(EventHandler& handler, Function function)
    {
        static_assert(sizeof(function) <= sizeof(handler.function));
        std::memcpy(&handler.function, &function, sizeof(function));
    }
    template<class Owner, class Function>
    static void CallMember(EventHandler& handler, Function function)
    {
        Keep(handler, function);
        Call(handler, [](const EventHandler& self, Arguments... arguments) {
            Function function;
            std::memcpy(&function, &self.function, sizeof(function));
            (static_cast<Owner*>(self.receiver)->*function)(arguments...);
        });
    }

    template<class Receiver, class Owner, class Result, class... Taken>
    static EventHandler HandlerOf(Receiver* receiver, Result (Owner::*function)(Taken...))
    {
        EventHandler handler;
        EngineObject* object = receiver;
        handler.object = {object, object->Place(), object->Key()};
        handler.receiver = static_cast<Owner*>(receiver);
        CallMember<Owner>(handler, function);
        return handler;
    }
    template<class Receiver, class Owner, class Result, class... Taken>
    static EventHandler HandlerOf(
        const std::shared_ptr<Receiver>& receiver, Result (Owner::*function)(Taken...))
    {
        EventHandler handler;
        handler.record = receiver;
        handler.isRecord = true;
        handler.receiver = static_cast<Owner*>(receiver.get());
        CallMember<Owner>(handler, function);
        return handler;
    }
    static EventHandler HandlerOf(void (*function)(Arguments...))
    {
        EventHandler handler;
        Keep(handler, function);
        Call(handler, [](const EventHandler& self, Arguments... arguments) {
            void (*function)(Arguments...);
            std::memcpy(&function, &self.function, sizeof(function));
            function(arguments...);
        });
        return handler;
    }
};

}
