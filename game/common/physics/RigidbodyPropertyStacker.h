#pragma once
#include "engine/physics/Rigidbody.h"
#include "game/Game.h"

namespace game {

/// Lets several switch a body's gravity off or freeze its rotation without undoing each other: it is so while
/// any of them asks for it. A setter lets go by asking for the usual value. Added on demand, and gone with
/// the last wish.
class RigidbodyPropertyStacker : public Component
{
public:
    static void SetFreezeRotationFor(Rigidbody* body, bool value, EngineObject* setter);
    static void SetUseGravityFor(Rigidbody* body, bool value, EngineObject* setter);
    static RigidbodyPropertyStacker* GetFrom(Rigidbody* body);

    Rigidbody* MyRigidbody() const { return Get<Rigidbody>(); }
    void SetFreezeRotation(bool value, EngineObject* setter);
    void SetUseGravity(bool value, EngineObject* setter);
    void LogInfo() const;

private:
    struct BoolStack
    {
        bool defaultValue;
        std::vector<Ref<EngineObject>> setters = {}; ///< Who wants the other value.

        int StackCount() const { return static_cast<int>(setters.size()); }
        bool Value() const { return setters.empty() == defaultValue; }
        void Set(bool value, Ref<EngineObject> setter);
    };

    void DestroySelfIfNoPropertyStack();

    BoolStack freezeRotationStack{false};
    BoolStack useGravityStack{true};

    DESCRIBE(RigidbodyPropertyStacker, Component, (), (LogInfo))
};

}
