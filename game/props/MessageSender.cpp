/*
 * Finds the receiver by following the child path from the target, picks the one value that the
 * value type names, and sends it under the method name to the receiver, and to those above or
 * below it if so set. The variants of `Send` store their argument first and then take the same
 * way.
 */
#include "game/props/MessageSender.h"
#include "framework/wiring/Transforms.h"

namespace game {

template<class... Value>
void MessageSender::Deliver(const Ref<Transform>& receiver, const Value&... value)
{
    const Reach reach = sendMethod == SendMessageMethod::BroadcastMessage ? Reach::Below
        : sendMethod == SendMessageMethod::SendMessageUpwards             ? Reach::Above
                                                                          : Reach::Object;
    const std::string name = methodName; // A receiver may send another message through this one.
    engine::Send(
        receiver->object, name, value..., reach, sendMessageOption == SendMessageOption::RequireReceiver);
    // `None` has no value, so the text between the name and the receiver stays empty.
    if (logInfo)
        Log::Info(this, "{0} {1} {2}to {3}", sendMethod, name,
            (std::string() + ... + Strings::Format("with value {0} ", value)), receiver);
}

void MessageSender::Send()
{
    const Ref<Transform> receiver = FindChildByPath(target, childPath);
    // The option isn't looked at yet: if the path leads nowhere nothing is sent, even with
    // `RequireReceiver`.
    if (!receiver)
        return;
    switch (valueType) {
    case MessageValueTypes::Int:
        return Deliver(receiver, valueInt);
    case MessageValueTypes::Float:
        return Deliver(receiver, valueFloat);
    case MessageValueTypes::Bool:
        return Deliver(receiver, valueBool);
    case MessageValueTypes::String:
        return Deliver(receiver, valueString);
    case MessageValueTypes::Transform:
        return Deliver(receiver, valueTransform);
    case MessageValueTypes::None:
        return Deliver(receiver);
    }
}

void MessageSender::Send(const std::string& newMethodName)
{
    methodName = newMethodName;
    Send();
}

void MessageSender::SendTo(Transform* receiver)
{
    // The child path still applies: with a path of "Arm" the message goes to the Arm below this
    // object, not to the object itself.
    target = receiver;
    Send();
}

}
