/*
 * Keeps a message ready as plain fields: where to start looking, which way to go from there, what
 * to call and which value to hand over. Setters and sending methods are described along with the
 * fields, so a message can be changed and sent by whatever reads that description.
 */
#pragma once
#include "game/Game.h"

namespace game {

/// Calls an operation by its name on another object, with at most one value.
class MessageSender : public Component
{
public:
    enum class SendMessageMethod
    {
        // The object alone.
        SendMessage = 0,
        BroadcastMessage = 1,  ///< Also to all below the object.
        SendMessageUpwards = 2 ///< Also to all above it.
    };
    enum class SendMessageOption
    {
        RequireReceiver,
        DontRequireReceiver
    };
    enum class MessageValueTypes
    {
        Int = 0,
        Float = 1,
        Bool = 2,
        String = 3,
        Transform = 4,
        None = 99
    };

    Ref<Transform> target;
    std::vector<std::string> childPath; ///< Names that lead from the target to the receiver.
    std::string methodName = "DoSomething";
    SendMessageMethod sendMethod = SendMessageMethod::SendMessage;
    // Matters only once an object has been found at the end of the path.
    SendMessageOption sendMessageOption = SendMessageOption::DontRequireReceiver;
    // Chooses which one of the value fields is sent; the others keep their values and are ignored.
    MessageValueTypes valueType = MessageValueTypes::Int;
    int valueInt = 0;
    float valueFloat = 0;
    bool valueBool = false;
    std::string valueString;
    Ref<Transform> valueTransform;
    // Writes one line for each message, after it was sent.
    bool logInfo = false;

    Transform* Target() const { return target; }
    void Target(Transform* value) { target = value; }
    float ValueFloat() const { return valueFloat; }
    void ValueFloat(float value) { valueFloat = value; }
    // Null clears the target.
    void SetTargetBy(SceneObject* value) { target = value ? value->transform : nullptr; }
    void SetTargetBy(Component* value) { target = value ? value->transform : nullptr; }

    void Send();
    /// The name is kept for later.
    void Send(const std::string& newMethodName);
    // The receiver stays the target for later calls too.
    void SendTo(Transform* receiver);

private:
    // Defined in the source file, so it can be used only there.
    template<class... Value>
    void Deliver(const Ref<Transform>& receiver, const Value&... value);

    // Each cast picks one overload where a name has several; the getters are left out.
    DESCRIBE(MessageSender, Component,
        (target, childPath, methodName, sendMethod, sendMessageOption, valueType, valueInt, valueFloat,
            valueBool, valueString, valueTransform, logInfo),
        ((void(Transform*))Target, (void(float))ValueFloat, (void(SceneObject*))SetTargetBy,
            (void(Component*))SetTargetBy, (void())Send, (void(const std::string&))Send, SendTo))
};
DESCRIBE_ENUM(MessageSender::SendMessageMethod, SendMessage, BroadcastMessage, SendMessageUpwards)
DESCRIBE_ENUM(MessageSender::SendMessageOption, RequireReceiver, DontRequireReceiver)
DESCRIBE_ENUM(MessageSender::MessageValueTypes, Int, Float, Bool, String, Transform, None)

}
