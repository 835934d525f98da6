// What shows how the player moves, or has a say in it.
#include "engine/rendering/particles/ParticleSystem.h"
#include "framework/wiring/Events.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/PlayerFinder.h"
#include "game/player/actions/PlayerActionDash.h"

namespace game {

/// Toolbox: Lets something that the player wears change how fast he crawls, while it is enabled.
class PlayerEffectByAppendage : public Component
{
public:
    // Writes into the same entry that OnEnable adds to the dash, so a change applies without
    // adding it again. The multiplier also survives a disable and applies once more at the next
    // enable.
    void ForwardSpeedChange(float multiplier) { speedForwardChangeScale->value = multiplier; }
    void SpeedChangeCancel() { ForwardSpeedChange(1); }

    void OnEnable() override
    {
        // Takes the global player instance instead of searching from its own place in the scene.
        // Without a player or dash, nothing is added.
        if ((dash = Player::Instance() ? Player::Instance()->DashAction() : nullptr))
            dash->dynamicSpeedScale.AddNumber(speedForwardChangeScale);
    }
    void OnDisable() override
    {
        // Uses the remembered dash, so the entry leaves the stack it was put into even if the
        // player instance has changed since.
        if (dash)
            dash->dynamicSpeedScale.RemoveNumber(speedForwardChangeScale);
    }

private:
    Ref<PlayerActionDash> dash;
    // Starts at 1, so enabling alone changes no speed.
    NumberStack::Number speedForwardChangeScale = NumberStack::MakeNumber("", 1);

    DESCRIBE(PlayerEffectByAppendage, Component, (), (ForwardSpeedChange, SpeedChangeCancel))
};

/// Toolbox: Lets the particles beside it come as fast as its player moves.
class ParticleByPlayerMotion : public Component
{
public:
    using Requires = Classes<ParticleSystem>;

    NumberScaler emissionScale;
    // Keys pair a strength with an emission rate: by default 0.1 adds nothing and 1 adds 30.
    Curve emissionByForwardStrength{{0.1f, 0}, {1, 30}};
    Curve emissionByBonusMovementSpeed{{0.1f, 0}, {3, 30}};
    Curve emissionBySidewardStrength{{0.1f, 0}, {1, 30}};
    Curve emissionByTurnStrength{{0.1f, 0}, {1, 30}};

    void OnStart() override
    {
        player = GetAbove<Player>();
        particles = Get<ParticleSystem>();
    }
    void OnFrame() override
    {
        const StickyWalker* walker = player ? player->Walker() : nullptr;
        // While time stands still, the last emission rate is left as it was.
        if (!walker || Time::Delta() <= 0)
            return;
        // The four parts add up, so full forward and full turning strength alone bring 30 + 30
        // with the default curves. Absolute values make both directions count alike.
        const float rate = emissionByForwardStrength.Evaluate(std::abs(walker->ForwardStrength())) +
            emissionByBonusMovementSpeed.Evaluate(walker->BonusMovementVelocity().Length()) +
            emissionBySidewardStrength.Evaluate(std::abs(walker->SidewardStrength())) +
            emissionByTurnStrength.Evaluate(std::abs(walker->TurnStrength()));
        // A dead player emits nothing, whatever his walker still reports.
        particles->emission.overTime = player->IsDead() ? 0 : rate * emissionScale.Value();
    }

private:
    Ref<Player> player;
    Ref<ParticleSystem> particles;

    DESCRIBE(ParticleByPlayerMotion, Component,
        (emissionScale, emissionByForwardStrength, emissionByBonusMovementSpeed, emissionBySidewardStrength,
            emissionByTurnStrength))
};

/// Toolbox: Spins its object like a wheel while a walker moves sideways.
class RotateBySidewardStrength : public Component
{
public:
    Ref<StickyWalker> walker; ///< None: the player's.
    float strengthToRotateSpeed = 360;
    Vec3 localRotateAxis = Vec3::Up;
    FloatEvent onRotateSpeedUpdate;

    float StrengthToRotateSpeed() const { return strengthToRotateSpeed; }
    void StrengthToRotateSpeed(float value) { strengthToRotateSpeed = value; }

    void OnEnable() override
    {
        if (const Player* player = walker ? nullptr : PlayerFinder().Find(transform))
            walker = player->Walker();
    }
    // The pose to which OnFrame returns whenever sideways motion stops.
    void OnStart() override { defaultRotation = transform->LocalRotation(); }
    void OnFrame() override
    {
        if (!walker)
            return;
        // With a strength of 0.5, a sidewardSpeed of 2 and a scaler of 1, the default factor gives
        // 360. A frame of 0.02 seconds then turns the object by -7.2, and a negative strength
        // turns it the other way.
        const float speed = strengthToRotateSpeed * walker->SidewardStrength() * walker->sidewardSpeed *
            walker->sidewardSpeedScaler.Value();
        // Raised every frame while there is a walker, even at 0, so that listeners notice the
        // stop.
        onRotateSpeedUpdate.Raise(speed);
        // Below this the object jumps back to its starting rotation instead of staying where the
        // spin left it.
        if (std::abs(speed) < 0.1f)
            transform->LocalRotation(defaultRotation);
        else
            transform->Rotate(localRotateAxis, -speed * Time::Delta());
    }

private:
    Quat defaultRotation;

    DESCRIBE(RotateBySidewardStrength, Component,
        (walker, strengthToRotateSpeed, localRotateAxis, onRotateSpeedUpdate),
        ((void(float))StrengthToRotateSpeed))
};

}
