/*
 * Keeps the listeners of each message name in one table and calls them when that name is
 * broadcast. A helper component in the scene empties the table when it is destroyed.
 * MessengerMessageEventTrigger is itself a listener, which registers anew after a scene load and
 * hands the data on to its event.
 */
#include "framework/wiring/Messenger.h"
#include "engine/system/App.h"
#include "engine/system/Reset.h"

namespace framework {

namespace {

using Listeners = std::vector<Callback>;
// A broadcast goes over the list as it stood when it began, so a change during it makes a new list.
std::map<std::string, std::shared_ptr<const Listeners>, std::less<>> table;

/// Its end is that of all listeners.
class MessengerHelper : public Component
{
public:
    void OnDestroy() override { Messenger::CleanUp(); }

    DESCRIBE(MessengerHelper, Component, ())
};
Ref<MessengerHelper> helper;

ResetAtStart reset{Messenger::CleanUp};

}

// Only views the asset's text; AddListener makes a string of it for the table.
MessageName::MessageName(const MessengerMessageAsset& asset) : text(asset.Message()) {}

void Messenger::AddListener(MessageName name, const Callback& handler)
{
    // Once the helper is destroyed, the next registration makes another. While the game quits none
    // is made, but the listener is still added.
    if (!helper && !App::IsQuitting())
        helper = SceneObject::Make("MESSENGER HELPER")->Add<MessengerHelper>();
    std::shared_ptr<const Listeners>& current = table[std::string(name.text)];
    auto changed = current ? std::make_shared<Listeners>(*current) : std::make_shared<Listeners>();
    // Dead listeners are swept out here; Broadcast merely skips them.
    std::erase_if(*changed, [](const Callback& other) { return !other.IsAlive(); });
    changed->push_back(handler);
    current = std::move(changed);
}

void Messenger::RemoveListener(MessageName name, const Callback& handler)
{
    const auto entry = table.find(name.text);
    if (entry == table.end())
        return;
    const Listeners& current = *entry->second;
    const auto found = std::find(current.rbegin(), current.rend(), handler);
    if (found == current.rend())
        return;
    // Drops the name with its last listener, because Broadcast takes a missing entry to mean that
    // nobody listens.
    if (current.size() == 1) {
        table.erase(entry);
        return;
    }
    auto changed = std::make_shared<Listeners>(current);
    // Turns the reverse position into an index: a match at the end of three gives 3 - 0 - 1 = 2.
    changed->erase(changed->begin() + (current.rend() - found - 1));
    entry->second = std::move(changed);
}

void Messenger::Broadcast(MessageName name, const AnyValue& data, MessengerMode mode)
{
    const auto entry = table.find(name.text);
    if (entry == table.end()) {
        if (mode == MessengerMode::REQUIRE_LISTENER)
            throw BroadcastException(
                Strings::Format("Broadcasting message {0} but no listener found.", name.text));
        return;
    }
    // This share keeps the list alive even if a listener removes the entry or calls CleanUp. A
    // listener removed meanwhile is still called if it is alive; one that is added waits for the
    // next broadcast.
    const std::shared_ptr<const Listeners> listeners = entry->second;
    for (const Callback& listener : *listeners)
        if (listener.IsAlive())
            listener(data);
}

void Messenger::CleanUp() { table.clear(); }

void MessengerMessageEventTrigger::OnEnable()
{
    Messenger::AddListener(Message(), {this, &MessengerMessageEventTrigger::Receive});
    Scenes::SceneLoaded.Add(this, &MessengerMessageEventTrigger::OnSceneLoaded);
}

void MessengerMessageEventTrigger::OnDisable()
{
    // An equal Callback is enough to find the listener, but the name is read anew and must still
    // be the one used in OnEnable.
    Messenger::RemoveListener(Message(), {this, &MessengerMessageEventTrigger::Receive});
    Scenes::SceneLoaded.Remove(this, &MessengerMessageEventTrigger::OnSceneLoaded);
}

// The listeners of the scene before have been forgotten.
void MessengerMessageEventTrigger::OnSceneLoaded(Scene, LoadMode mode)
{
    if (mode != LoadMode::Single)
        return;
    // Removing first keeps a trigger that is still registered, such as one enabled during the
    // load, from being called twice.
    Messenger::RemoveListener(Message(), {this, &MessengerMessageEventTrigger::Receive});
    Messenger::AddListener(Message(), {this, &MessengerMessageEventTrigger::Receive});
}

void MessengerMessageEventTrigger::Receive(const AnyValue& data)
{
    onReceive.Raise(data);
    if (logInfo)
        Log::Info(this, "Messenger message received: {0}, data = {1}", Message(), data);
}

}
