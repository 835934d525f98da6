// Small components that switch, turn or start something in a scene.
#include "engine/animation/VideoPlayer.h"
#include "framework/wiring/Vector3Axis.h"
#include "framework/wiring/commands/CommandBehavior.h"
#include "game/Game.h"

namespace game {

/// Switches other objects on and off together with itself.
class ActivateObjectsOnEnable : public Component
{
public:
    std::vector<Ref<SceneObject>> activeSceneObjects;

    void ActivateSceneObjects() { SetSceneObjectsActive(true); }
    void DeactivateSceneObjects() { SetSceneObjectsActive(false); }
    void SetSceneObjectsActive(bool value)
    {
        for (SceneObject* other : activeSceneObjects)
            if (other)
                other->Active(value);
    }

    void OnEnable() override { ActivateSceneObjects(); }
    void OnDisable() override { DeactivateSceneObjects(); }

    DESCRIBE(ActivateObjectsOnEnable, Component, (activeSceneObjects),
        (ActivateSceneObjects, DeactivateSceneObjects, SetSceneObjectsActive))
};

/// Lets the events of an animation start commands by their number.
class AnimatorCommandSettingPlayer : public Component
{
public:
    std::vector<Ref<CommandBehavior>> commands;

    void ExecuteCommandAt(int index)
    {
        if (index >= 0 && index < std::ssize(commands) && commands[index])
            commands[index]->Execute();
    }

    DESCRIBE(AnimatorCommandSettingPlayer, Component, (commands), (ExecuteCommandAt))
};

/// Turns its object to look along an axis of one object, with an axis of another as its up.
class LookRotationByForwardAndUp : public Component
{
public:
    Ref<Transform> forwardAxisSource; ///< None, as below: the world.
    Vector3Axis forwardAxis{Vector3Axis::AxisTypes::Z};
    Ref<Transform> upAxisSource;
    Vector3Axis upAxis{Vector3Axis::AxisTypes::Y};
    Vec3 rotationOffset; ///< Degrees, in its own space.

    Transform* ForwardAxisSource() const { return forwardAxisSource; }
    void ForwardAxisSource(Transform* value) { forwardAxisSource = value; }
    Transform* UpAxisSource() const { return upAxisSource; }
    void UpAxisSource(Transform* value) { upAxisSource = value; }
    void UpdateRotation()
    {
        const Quat look = Quat::Look(
            forwardAxis.GetAxisVectorFrom(forwardAxisSource), upAxis.GetAxisVectorFrom(upAxisSource));
        transform->Rotation(look * Quat::Euler(rotationOffset));
    }

    void OnAfterFrame() override { UpdateRotation(); }

    DESCRIBE(LookRotationByForwardAndUp, Component,
        (forwardAxisSource, forwardAxis, upAxisSource, upAxis, rotationOffset),
        ((void(Transform*))ForwardAxisSource, (void(Transform*))UpAxisSource, UpdateRotation))
};

/// Lets scenes set the length of a physics step.
class TimeAgent : public Component
{
public:
    void SetFixedDeltaTime(float value)
    {
        if (value > 0)
            Time::PhysicsStep(value);
        else
            Log::Warning(Strings::Format("Invalid value {0} for {1}!", value, "SetFixedDeltaTime"), this);
    }

    DESCRIBE(TimeAgent, Component, (), (SetFixedDeltaTime))
};

/// Has a film playing in a loop on its object while it is enabled.
class VideoPlayerCreator : public Component
{
public:
    Ref<VideoClip> videoClip;
    BoundEvent<> onCreated;

    void OnEnable() override
    {
        player = object->Add<VideoPlayer>();
        player->Clip(videoClip);
        player->Loop(true);
        player->Play();
        onCreated.Raise();
    }
    void OnDisable() override
    {
        if (VideoPlayer* old = std::exchange(player, nullptr)) {
            old->Stop();
            Destroy(old);
        }
    }

private:
    Ref<VideoPlayer> player;

    DESCRIBE(VideoPlayerCreator, Component, (videoClip, onCreated))
};

}
