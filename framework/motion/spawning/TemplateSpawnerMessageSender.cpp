/*
 * Sends one message to each copy as the spawner announces it. The target is looked up from the
 * copy by childPath, then valueType picks which of the stored values goes along with methodName.
 * The values sit in separate fields and can be changed between spawns through their setters; a
 * change affects later copies only.
 */
#include "framework/motion/spawning/TemplateSpawnerCompanion.h"
#include "framework/wiring/Transforms.h"

namespace framework {

/// Calls an operation of each new copy, or of a child of it, by name.
class TemplateSpawnerMessageSender : public TemplateSpawnerCompanion
{
public:
    // Chooses the field that is sent; the others keep their values and are ignored.
    enum class MessageValueType
    {
        Int,
        Float,
        Bool,
        String,
        Transform,
        Object
    };

    // Names from the copy downwards, one for each level: "Body" and "Hand" lead to the Hand under
    // Body.
    std::vector<std::string> childPath; ///< Empty: the copy itself.
    // Looked up by name at the time of sending, so renaming the operation in code does not change
    // it here.
    std::string methodName = "DoSomething";
    MessageValueType valueType = MessageValueType::Int;
    int valueInt = 0;
    float valueFloat = 0;
    bool valueBool = false;
    std::string valueString;
    Ref<Transform> valueTransform;
    Ref<EngineObject> valueObject;
    bool logInfo = false;

    int ValueInt() const { return valueInt; }
    void ValueInt(int value) { valueInt = value; }
    float ValueFloat() const { return valueFloat; }
    void ValueFloat(float value) { valueFloat = value; }
    bool ValueBool() const { return valueBool; }
    void ValueBool(bool value) { valueBool = value; }
    const std::string& ValueString() const { return valueString; }
    void ValueString(const std::string& value) { valueString = value; }
    Transform* ValueTransform() const { return valueTransform; }
    void ValueTransform(Transform* value) { valueTransform = value; }
    EngineObject* ValueObject() const { return valueObject; }
    void ValueObject(EngineObject* value) { valueObject = value; }

protected:
    void OnSpawned(TemplateSpawner*, SceneObject* instance) override
    {
        const Transform* target = FindChildByPath(instance->transform, childPath);
        // Without a target nothing is sent, and the warning shows the path joined by slashes, such
        // as Body/Hand.
        if (!target) {
            Log::Warning(instance, "{0} has no child {1}.", *instance, Strings::Join(childPath, "/"));
            return;
        }
        // Each case passes a field of another type, so the template below is made once for each of
        // them. A new kind of value needs an entry in the enum and its description, a field and a
        // case here.
        switch (valueType) {
        case MessageValueType::Int:
            return SendTo(*target, valueInt);
        case MessageValueType::Float:
            return SendTo(*target, valueFloat);
        case MessageValueType::Bool:
            return SendTo(*target, valueBool);
        case MessageValueType::String:
            return SendTo(*target, valueString);
        case MessageValueType::Transform:
            return SendTo(*target, valueTransform);
        case MessageValueType::Object:
            return SendTo(*target, valueObject);
        }
    }

private:
    template<class T>
    void SendTo(const Transform& target, const T& value) const
    {
        // The value goes on with its own type, so the operation called should take that type.
        Send(target.object, methodName, value);
        // Logged after the call, so anything the operation logs itself comes first.
        if (logInfo)
            Log::Info(this, "Send message {0} with value {1} to {2}", methodName, value, target);
    }

    DESCRIBE(TemplateSpawnerMessageSender, TemplateSpawnerCompanion,
        (childPath, methodName, valueType, valueInt, valueFloat, valueBool, valueString, valueTransform,
            valueObject, logInfo),
        ((void(int))ValueInt, (void(float))ValueFloat, (void(bool))ValueBool,
            (void(const std::string&))ValueString, (void(Transform*))ValueTransform,
            (void(EngineObject*))ValueObject))
};
DESCRIBE_ENUM(TemplateSpawnerMessageSender::MessageValueType, Int, Float, Bool, String, Transform, Object)

}
