// What the mouse can take hold of: the ground, a foot, a hand, the head.
#pragma once
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "framework/input/VinputOverrides.h"
#include "framework/values/Ranges.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/TransitionManager.h"
#include "game/common/graphics/SeeThroughEffect.h"

namespace game {

class Collectable;
class GameEntity;
class GameEntityHintDisplayer;
class PlayerInputDriveCar;
class PlayerObjectPicker;
class PlayerRigidbodyAttractToDirInput;
class RigidbodyAttacherInput;
class Room;
class SenseGameEntity;

/// One thing that the mouse may control.
struct InputByMouseState
{
    virtual ~InputByMouseState() = default;
    virtual bool Enabled() const { return true; }
    virtual void SetControlByMouse(bool on) = 0;
    /// Whether there was anything to give up.
    virtual bool CancelAction() { return false; }
};

/// What the player means with the pointer: the first thing that it lies on, but for what he holds; or the
/// thing whose label it lies on.
Hit FindUnderPointer(LayerMask mask, Vec2 offset = {});
/// Where the pointer is, as deep in the picture as the point.
Vec3 PointerBeside(Vec3 worldPoint);

/// He crawls to where the player clicks.
struct MoveInput : InputByMouseState
{
    Ref<PlayerInputDriveCar> playerInput;
    Ref<VinputButtonOverride> buttonOverride;
    LayerMask targetPositionHitMask{~0u};
    LayerMask collectableHitMask{0}; ///< Stars and the like, which nothing bumps into: he goes to touch them.

    void SetControlByMouse(bool on) override;
    bool CancelAction() override;
    void Update(bool isActive);
    void GoToPointer();
    void GoTo(Vec2 screenPoint);
    /// A click means what lies there as it begins, though the view moves on meanwhile.
    void BeginClick(Vec2 screenPoint);
    /// Goes to what the label there names, or to the ring whose arrow is there, or takes what is loose there,
    /// also if his own body hides it. False where there is nothing of the kind.
    bool EndClick();
    /// To the thing that the label there names, through doors if need be. False where there is none.
    bool GoToLabel(const GameEntityHintDisplayer* label);
    bool GoToRing(const std::optional<Vec3>& ring);
    /// The same for the thing there, if it has a label.
    bool GoToLabelled(Vec2 screenPoint);
    /// The door, the hatch or the ring there. False where there is none.
    bool GoInto(Vec2 screenPoint);
    /// Once he is through a door, to what he seeks beyond it.
    void GoOn();
    void Forget();

    DESCRIBE(MoveInput, void, (playerInput, buttonOverride, targetPositionHitMask, collectableHitMask))

private:
    bool CanSee() const;
    /// What he could go to there.
    Hit FindAt(Vec2 screenPoint) const;
    void GoTo(const Hit& hit);
    /// Under the pointer, and nothing solid hides it.
    Collectable* FindCollectable(Vec2 screenPoint, const Hit& before) const;
    /// To the door that leads to what lies in another room; false if it lies in this one.
    bool GoToDoorFor(const GameEntityHintDisplayer* label);

    Ref<const GameEntityHintDisplayer> clickedLabel;
    Ref<GameEntity> clickedThing;
    std::optional<Vec3> clickedRing;
    Ref<GameEntity> soughtBeyond; ///< He is on his way to its room.
    Ref<Room> room;               ///< Where he was last.
    float enterTime = 0;
    /// Where the held pointer last showed him a place. The view moves on with him, but a still pointer goes
    /// on meaning that.
    std::optional<Vec2> aimedAt;
};

/// A part of his body that can be clicked.
struct RigidbodyButtonInput : InputByMouseState
{
    float clickRadius = 0.3f;
    std::vector<Ref<Rigidbody>> rigidbodies;
    SeeThroughEffect::EffectType highlightSeeThroughEffectType = SeeThroughEffect::EffectType::Transparent;
    Ref<TransitionManager> hightlightHintTransition;

    /// In metres, as deep in the picture as the point is.
    static float WorldPointToMouseDistance(Vec3 worldPoint, Vec2 mouse);
    bool HasRigidbody() const;
    Vec3 AverageRigidbodyPosition() const;
    float GetRigidbodyWorldDistanceToMouse(Vec2 mouse) const;
    /// 1 right on it, 0 where a click misses.
    virtual float GetNearStrength(Vec2 mouse) const;
    /// A plain click means it, and not what lies there.
    virtual bool IsForClicks() const { return true; }
    void SetIsHighlighted(bool on);

    DESCRIBE(RigidbodyButtonInput, void,
        (clickRadius, rigidbodies, highlightSeeThroughEffectType, hightlightHintTransition),
        (HasRigidbody, AverageRigidbodyPosition))

private:
    bool isHighlighted = false;
};

/// A limb that is dragged toward the pointer.
struct RigidbodyAttractInput : RigidbodyButtonInput
{
    std::vector<Ref<PlayerRigidbodyAttractToDirInput>> attractInputs;
    std::string overrideButtonName = "Action"; ///< The limb's button meanwhile.
    float axisInputStrength = 1;
    float dragRadius = 0; ///< So near, a press that is held or dragged means the limb.

    void SetControlByMouse(bool on) override
    {
        SetOverrideButtonName(on ? overrideButtonName : std::string());
    }
    bool IsForClicks() const override { return false; }
    /// What it was dragged to and has not got yet.
    GameEntity* PointedGameEntity() const;
    /// To that.
    bool IsGettingNearer(float patience) const;
    /// How a stick would point to do the same.
    Vec2 GetAxis(const ClampRangeFloat& strengthRadiusRange, Vec2 mouse, Vec2 mouseMovement);

    DESCRIBE(RigidbodyAttractInput, RigidbodyButtonInput,
        (attractInputs, overrideButtonName, axisInputStrength, dragRadius))

protected:
    virtual float GetAxisInputStrength(float, Vec2, Vec2) { return 1; }
    virtual void SetOverrideButtonName(const std::string& name);
};

/// A hand: when it is empty and the pointer rests, or lies on a prop, it is left to reach and grab by itself.
struct HandInput : RigidbodyAttractInput
{
    struct NotPickedAxisInputStrengthSettings
    {
        float instantOutMouseToSensePointDistance = 0.3f;
        bool fadeOutIfNoMouseMove = true;
        float fadeOutTime = 0.5f;

        DESCRIBE(NotPickedAxisInputStrengthSettings, void,
            (instantOutMouseToSensePointDistance, fadeOutIfNoMouseMove, fadeOutTime))
    };
    struct Settings
    {
        bool clickDropEnabled = true;
        bool twoHandedEnabled = true; ///< Hands that hold the same thing are dragged together.
        NotPickedAxisInputStrengthSettings notPickedAxisInputStrengthSettings;

        DESCRIBE(Settings, void, (clickDropEnabled, twoHandedEnabled, notPickedAxisInputStrengthSettings))
    };

    Ref<RigidbodyAttacherInput> attacherInput;
    Ref<PlayerObjectPicker> playerObjectPicker;
    Ref<SenseGameEntity> pickEntitySensor;

    void MySettings(const Settings* value) { settings = value; }
    GameEntity* PickedGameEntity() const;
    /// A full hand is also where its thing is. Not far from the hand: over the other end of a wardrobe the
    /// player points at the room.
    float GetNearStrength(Vec2 mouse) const override;
    /// It lets go of what it holds.
    bool IsForClicks() const override { return HoldsSomething(); }
    void SetControlByMouse(bool on) override;
    bool CancelAction() override;

    DESCRIBE(HandInput, RigidbodyAttractInput, (attacherInput, playerObjectPicker, pickEntitySensor),
        (PickedGameEntity))

private:
    bool HoldsSomething() const;
    bool HoldsWhatIsAt(Vec2 mouse) const;
    float GetAxisInputStrength(float previous, Vec2 mouse, Vec2 mouseMovement) override;
    void SetOverrideButtonName(const std::string& name) override;

    const Settings* settings = nullptr;
    float lastUpdateTime = 0;
};

/// A part that presses a button when the mouse is held on it for long enough.
struct InputByLongPressRigidbody : RigidbodyButtonInput
{
    Ref<VinputButtonOverride> buttonOverride;
    bool buttonDownOnlyOnce = true; ///< For one frame.
    Ref<FloatBehaviour> pressTime;  ///< Its maximum is long enough.
    Ref<BoolBehaviour> overrideEnabled;

    bool Enabled() const override { return BoolBehaviour::Get(overrideEnabled, true); }
    bool IsOnFace(Vec2 mouse) const { return RigidbodyButtonInput::GetNearStrength(mouse) > 0; }
    /// Also on his cap.
    float GetNearStrength(Vec2 mouse) const override;
    void SetControlByMouse(bool on) override;
    void Update(bool isPressed, float seconds);

    DESCRIBE(InputByLongPressRigidbody, RigidbodyButtonInput,
        (buttonOverride, buttonDownOnlyOnce, pressTime, overrideEnabled), (Enabled))
};

}
