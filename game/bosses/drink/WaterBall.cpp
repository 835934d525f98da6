/*
 * A ball reacts to touches, tinting and its own life value, and reports each change through
 * events. OnFrame is the engine: it refreshes drinkability from the tint, drains the life once the
 * ball is drunk or auto-consuming, and ends in IsDead, which tells the manager. The player's
 * trigger feeds IsTouching, and a touch on a drinkable ball starts the drain by way of HasDrinked.
 * The state setters raise an event only on a change, so OnFrame can call them again and again
 * without harm.
 */
#include "game/bosses/drink/WaterBall.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/Renderers.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/Materials.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/bosses/drink/WaterBallManager.h"
#include "game/player/PlayerTrigger.h"

namespace game {

namespace {

/// Writes a state, and tells whether that has switched it on.
bool Begins(bool& state, bool value) { return !std::exchange(state, value) && value; }

}

Rigidbody* WaterBall::MyRigidbody() const { return Get<Rigidbody>(); }

bool WaterBall::Drinkable() const { return BoolBehaviour::Get(drinkable, false); }

void WaterBall::Drinkable(bool value) { BoolBehaviour::Set(drinkable.Get(), value); }

void WaterBall::HandleTrigger(PlayerTrigger* trigger, Player*) { IsTouching(trigger->HasPlayer()); }

void WaterBall::IsTouching(bool value)
{
    // A repeated value ends here, so that both trigger events can pass on whatever HasPlayer says.
    if (std::exchange(isTouching, value) == value)
        return;
    if (!value)
        return onTouchStop.Raise();
    // Frees a ball that BeStinky had fixed in place.
    if (Rigidbody* body = MyRigidbody())
        body->Kinematic(false);
    // Drinkability is asked as the touch begins. When the touch ends, hasDrinked stays set, so the
    // life goes on draining after the player has let go.
    if (Drinkable())
        HasDrinked(true);
    onTouchStart.Raise();
}

void WaterBall::HasDrinked(bool value)
{
    if (Begins(hasDrinked, value))
        onDrinked.Raise();
}

void WaterBall::IsAutoConsuming(bool value)
{
    if (!Begins(isAutoConsuming, value))
        return;
    // Without gravity and kinematic, the ball stays put while it drains; with its collider off as
    // well, nothing bumps into it.
    if (Rigidbody* body = MyRigidbody()) {
        body->UseGravity(false);
        body->Kinematic(true);
    }
    if (myCollider)
        myCollider->Enabled(false);
    onAutoConsumeStart.Raise();
}

void WaterBall::IsDead(bool value)
{
    if (!Begins(isDead, value))
        return;
    // The manager strikes the ball off its list before onDie is raised, so listeners find the
    // count already up to date.
    if (manager)
        manager->Consume(this);
    onDie.Raise();
}

Routine WaterBall::DelayToVanish(float delay)
{
    co_await Seconds(delay);
    IsAutoConsuming(true);
    onVanishStart.Raise();
}

void WaterBall::BeStinky()
{
    if (Rigidbody* body = MyRigidbody()) {
        // The speed is taken away while the body still moves by physics, before it becomes
        // kinematic.
        body->Velocity(Vec3::Zero);
        body->Kinematic(true);
    }
}

void WaterBall::BaseColor(Color value)
{
    // Kept even when there are no parts to paint, since Tint takes its starting colour from here.
    baseColor = value;
    if (!renderPartsInfo)
        return;
    for (const auto& part : renderPartsInfo->Parts())
        if (Material* material = part->SharedMaterial()) {
            material->Color(value);
            SetEmissionColor(material, value * emissionStrength);
        }
}

void WaterBall::TinterColor(Color value)
{
    tinterColor = value;
    if (tintParticle)
        tintParticle->StartColor(value);
}

bool WaterBall::HasTinted() const { return BoolBehaviour::Get(hasTinted, false); }

void WaterBall::HasTinted(bool value)
{
    if (value == HasTinted())
        return;
    NumberBehaviour::Set(hasTinted, value, object);
    RestartRoutine("Tint", Tint());
}

Routine WaterBall::Tint()
{
    // Hue and saturation come from the tinter, but the brightness is tintRimBrightness, so a dark
    // tinter still gives a visible rim. The starting colour must be copied now, because BaseColor
    // overwrites the field at each step below.
    const Hsv tint = ToHsv(tinterColor);
    const Color rimColor = FromHsv({tint.h, tint.s, tintRimBrightness}, true), startColor = baseColor;
    // The rim is a copy, so fading it leaves the material that was set up, and the rims of other
    // balls, alone.
    const Ref<Material> rim = tintRimMaterial ? Copy(tintRimMaterial.Get()) : nullptr;
    if (rim)
        Renderers::Own(*rim);
    if (rim && renderPartsInfo)
        for (const auto& part : renderPartsInfo->Parts())
            part->AddMaterial(rim, true);

    tintProgressTweener.from = 0;
    tintProgressTweener.to = 1;
    tintProgressTweener.TimeElapsed(0);
    // The clock moves before the first colour is set, and the last step is painted before the loop
    // ends. At a tween value of 0.25 the body is a quarter of the way to TintTargetColor.
    do {
        tintProgressTweener.TimeElapsed(tintProgressTweener.TimeElapsed() + Time::Delta());
        if (rim)
            rim->Color(Lerp(Color::Black, rimColor, tintProgressTweener.Value()));
        BaseColor(Lerp(startColor, TintTargetColor, tintProgressTweener.Value()));
        co_await NextFrame();
    } while (!tintProgressTweener.IsCompleted());
}

void WaterBall::OnEnable()
{
    if (!playerTrigger)
        return;
    playerTrigger->PlayerEntered.Add(this, &WaterBall::HandleTrigger);
    playerTrigger->PlayerExited.Add(this, &WaterBall::HandleTrigger);
}

void WaterBall::OnDisable()
{
    if (!playerTrigger)
        return;
    playerTrigger->PlayerEntered.Remove(this, &WaterBall::HandleTrigger);
    playerTrigger->PlayerExited.Remove(this, &WaterBall::HandleTrigger);
}

void WaterBall::OnStart()
{
    // The other renderers get the very material of the first part, so what BaseColor writes to it
    // shows on them too.
    const auto body = renderPartsInfo ? renderPartsInfo->GetPartAt(0) : nullptr;
    for (Renderer* renderer : otherRenderersUsingBaseMaterial)
        if (renderer && body)
            renderer->SharedMaterial(body->SharedMaterial());
}

void WaterBall::OnFrame()
{
    // Written on each frame, so with this option on, a value set from elsewhere lasts only until
    // the next frame.
    if (isDrinkableByTint)
        Drinkable(HasTinted());
    if (!lifeProgress)
        return;
    if (isAutoConsumeWhenLifeLow && lifeProgress->ValueAsFloat() < autoConsumeUnderLifeProgress)
        IsAutoConsuming(true);
    // In a frame of 0.02 seconds the default speeds take 0.6 while drinking and 1 while
    // auto-consuming. If both states hold, the faster one counts.
    if (isAutoConsuming || hasDrinked)
        lifeProgress->Subtract(
            (isAutoConsuming ? lifeReduceSpeedWhenAutoConsuming : lifeReduceSpeedWhenDrinking) *
            Time::Delta());
    if (lifeProgress->ValueAsFloat() <= 0)
        IsDead(true);
}

}
