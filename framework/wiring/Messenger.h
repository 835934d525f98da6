#pragma once
#include "framework/wiring/Events.h"

namespace framework {

enum class MessengerMode
{
    DONT_REQUIRE_LISTENER = 0,
    REQUIRE_LISTENER = 1
};
DESCRIBE_ENUM(MessengerMode, DONT_REQUIRE_LISTENER, REQUIRE_LISTENER)

/// A broadcast that must be heard reached nobody.
class BroadcastException : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

class MessengerMessageAsset;

/// The name of a message, given as a text, as an enumeration's value or as an asset of that name.
struct MessageName
{
    std::string_view text;

    MessageName(std::string_view text) : text(text) {}
    MessageName(const std::string& text) : text(text) {}
    MessageName(const char* text) : text(text) {}
    MessageName(const MessengerMessageAsset& asset);
    template<class T>
    requires std::is_enum_v<T> MessageName(T value)
        : text(DescribeEnum(static_cast<T*>(nullptr)).NameOf(static_cast<int>(value)))
    {}
};

/// A listener: some receiver's operation, which takes the message's data or nothing.
class Callback : public EventHandler
{
public:
    template<class Receiver, class Owner, class... Taken>
    Callback(Receiver* receiver, void (Owner::*operation)(Taken...))
    {
        using Operation = decltype(operation);
        static_assert(sizeof(operation) <= sizeof(function));
        object = Ref<EngineObject>(receiver);
        this->receiver = static_cast<Owner*>(receiver);
        std::memcpy(&function, &operation, sizeof(operation));
        run = [](const Callback& self, const AnyValue& data) {
            Operation operation;
            std::memcpy(&operation, &self.function, sizeof(operation));
            Owner& owner = *static_cast<Owner*>(self.receiver);
            if constexpr (sizeof...(Taken) == 0)
                (owner.*operation)();
            else
                (owner.*operation)(data);
        };
    }
    void operator()(const AnyValue& data) const { run(*this, data); }

private:
    void (*run)(const Callback& self, const AnyValue& data);
};

/// Carries the news of the whole game: whoever listens to a name hears its broadcasts at once, in the order
/// of listening. All listeners are forgotten when the scene goes in which the first of them registered.
///     Messenger::AddListener("room_in", {this, &Lamp::OnRoomIn});
///     Messenger::Broadcast("room_in", room, MessengerMode::DONT_REQUIRE_LISTENER);
class Messenger
{
public:
    static void AddListener(MessageName name, const Callback& handler);
    /// Takes away the last equal listener, if there is one.
    static void RemoveListener(MessageName name, const Callback& handler);

    /// An error in a listener ends the broadcast and reaches the caller.
    static void Broadcast(
        MessageName name, const AnyValue& data = {}, MessengerMode mode = MessengerMode::REQUIRE_LISTENER);
    static void Broadcast(MessageName name, MessengerMode mode) { Broadcast(name, {}, mode); }

    static void CleanUp();
};

/// A message that designers can name and send: it is called like the asset.
class MessengerMessageAsset : public DataAsset
{
public:
    const std::string& Message() const { return Name(); }

    void Broadcast() { Send({}); }
    void Broadcast(const std::string& stringData) { Send(stringData); }
    void Broadcast(int intData) { Send(intData); }
    void Broadcast(float floatData) { Send(floatData); }
    void Broadcast(EngineObject* objectData) { Send(objectData); }

private:
    void Send(const AnyValue& data)
    {
        Messenger::Broadcast(*this, data, MessengerMode::DONT_REQUIRE_LISTENER);
    }

    DESCRIBE(MessengerMessageAsset, DataAsset, (),
        ((void())Broadcast, (void(const std::string&))Broadcast, (void(int))Broadcast, (void(float))Broadcast,
            (void(EngineObject*))Broadcast, Message))
};

/// Lets scenes send messages.
class MessengerMessageBroadcaster : public Component
{
public:
    void Broadcast(const std::string& message)
    {
        Messenger::Broadcast(message, MessengerMode::DONT_REQUIRE_LISTENER);
    }
    void Broadcast(MessengerMessageAsset* messageAsset)
    {
        if (messageAsset)
            messageAsset->Broadcast();
    }

    DESCRIBE(MessengerMessageBroadcaster, Component, (),
        ((void(const std::string&))Broadcast, (void(MessengerMessageAsset*))Broadcast))
};

/// Lets scenes react to a message, also in an object that is kept across scene loads.
class MessengerMessageEventTrigger : public Component
{
public:
    Ref<MessengerMessageAsset> messageAsset; ///< Wins over the text.
    std::string message = "message_string";
    MessageDataEvent onReceive;
    bool logInfo = false;

    const std::string& Message() const { return messageAsset ? messageAsset->Message() : message; }

    void OnEnable() override;
    void OnDisable() override;

private:
    void Receive(const AnyValue& data);
    void OnSceneLoaded(Scene scene, LoadMode mode);

    DESCRIBE(MessengerMessageEventTrigger, Component, (messageAsset, message, onReceive, logInfo))
};

}
