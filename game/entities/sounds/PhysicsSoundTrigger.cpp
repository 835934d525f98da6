/*
 * Turns the start of a contact into a sound. OnCreate fetches the settings and the cool-down time,
 * without which OnContactEnter does nothing. For each contact the speed and the lesser mass are
 * measured, a set is chosen by both things, and PlayableCheck decides before the volume is worked
 * out. PlayAudio notes the time, which makes OnContactEnter ignore further contacts until the
 * cool-down is over.
 */
#include "game/entities/sounds/PhysicsSoundTrigger.h"
#include "engine/physics/Contact.h"

namespace game {

namespace {

// The negative mass lies below any size range that starts at 0 or more, so that no set is found
// for it. The large one stands for colliders without a body.
constexpr float silentMass = -1, houseMass = 5000;

}

void PhysicsSoundTrigger::OnCreate()
{
    settings = PhysicsSoundSettings::Instance();
    if (!settings)
        return;
    const Collider* collider = MyCollider();
    const auto* own = settings->GetAudioSettingByMass(
        GetCollisionObjectMass(collider), collider ? collider->Material() : nullptr);
    coolDownTime = own ? own->triggerCooldownTime : settings->defaultTriggerCooldownTime;
}

float PhysicsSoundTrigger::GetCollisionObjectMass(const Collider* collider)
{
    if (!collider)
        return silentMass;
    if (const PhysicsSoundSettings* settings =
            collider->Material() ? PhysicsSoundSettings::Instance() : nullptr) {
        // Checked before the body, so a special material silences a thing whether it can move or
        // not.
        const auto& silent = settings->specialMaterials;
        if (std::find(silent.begin(), silent.end(), collider->Material()) != silent.end())
            return silentMass;
    }
    const Rigidbody* body = collider->Body();
    if (!body)
        return houseMass;
    // An entity answers with its total mass, so that hitting one part of a prop counts as hitting
    // the whole.
    GameEntity* entity = GameEntity::GetFrom(body);
    return entity ? entity->PhysicsInfo().TotalMass() : body->Mass();
}

void PhysicsSoundTrigger::OnContactEnter(const Contact& collision)
{
    const Rigidbody* body = MyRigidbody();
    // InteractionWith uses the settings without a check, so they must be ruled out as missing
    // here.
    if (!settings || !body || collision.points.empty() || IsCoolingDown())
        return;
    const auto [point, normal] = collision.points.front();
    // A thing without a body counts as unlimited, which leaves the mass of this body as the lesser
    // one.
    const float minMass =
        std::min(body->Mass(), collision.otherBody ? collision.otherBody->Mass() : Unlimited);
    // Only the part of the speed along the normal counts: 10 at 60 degrees gives 5. Beyond the
    // greatest angle it is 0, which PlayableCheck turns down wherever the velocity range starts
    // above 0.
    const float angle = Angle(collision.relativeVelocity, normal);
    const float speed = angle <= settings->maxAudibleCollisionAngle
        ? Project(collision.relativeVelocity, normal).Length()
        : 0;
    const InteractionSet* set = InteractionWith(collision);
    if (logInfo)
        Log::Info(this, "mass: {0}; velocityMagnitude: {1}; audioInteraction: {2}; angle : {3}", minMass,
            speed, set ? set->audioInteraction : nullptr, angle);
    if (!PlayableCheck(collision, speed, minMass, set))
        return;

    // PlayableCheck has made sure of the set and its audioInteraction, so both can be used from
    // here on.
    AudioClip* clip = set->audioInteraction->GetAudioClip();
    const float volume = GetVolume(minMass, speed, *set);
    if (logInfo)
        Log::Info(this, "clip: {0}; Volume: {1};", Ref(clip), volume);
    PlayAudio(point, clip, volume, set->audioInteraction->GetPitch());
}

bool PhysicsSoundTrigger::IsSlowerThan(const Rigidbody* other) const
{
    const Rigidbody* body = MyRigidbody();
    // False if either body is missing. So a true also proves that there is another body, which
    // PlayableCheck relies on when it looks for a trigger there. Equal speeds make neither the
    // slower.
    return body && other && body->Velocity().LengthSquared() < other->Velocity().LengthSquared();
}

const PhysicsSoundTrigger::InteractionSet* PhysicsSoundTrigger::InteractionWith(const Contact& collision)
{
    const Collider *active = MyCollider(), *passive = collision.other;
    // The faster thing is the active one, whichever of the two this component sits on. Without
    // another body the order stays.
    if (IsSlowerThan(collision.otherBody))
        std::swap(active, passive);
    const InteractionSet* set = settings->GetAudioInteractionByTwoMasses(GetCollisionObjectMass(active),
        GetCollisionObjectMass(passive), active ? active->Material() : nullptr);
    if (logInfo && collision.other) {
        Log::Info(this, "Obj: {0}; Collision Obj: {1}.", Name(),
            collision.otherBody ? collision.otherBody->Name() : collision.other->Name());
        Log::Info(this, "MassA: {0}; MassB: {1}; interactionSet: {2}.", GetCollisionObjectMass(MyCollider()),
            GetCollisionObjectMass(collision.other), set ? ToText(*set) : "");
    }
    return set;
}

bool PhysicsSoundTrigger::PlayableCheck(
    const Contact& collision, float speed, float minMass, const InteractionSet* set) const
{
    if (!settings || !set || !set->audioInteraction || !set->audioInteraction->ImpactAudioClipSetting.asset)
        return false;
    // The start of the velocity range is the softest hit that is heard, and the mass is the lesser
    // of the two.
    if (speed < set->velocityRange.x || minMass < settings->minPlayableCollisionMass)
        return false;
    // Of two that could sound, the faster one does.
    return !IsSlowerThan(collision.otherBody) || !collision.otherBody->Get<PhysicsSoundTrigger>();
}

float PhysicsSoundTrigger::GetVolume(float mass, float speed, const InteractionSet& set) const
{
    // With the default ranges and curves, a mass of 5 gives progress 0 and weight 0.5. A speed of
    // 5 gives velocity progress 1 and factor 1. The volume progress is then 0.5, and the volume
    // 0.1 + 0.7 * 0.5 = 0.45.
    const float massProgress = InverseLerp(settings->massRange.x, settings->massRange.y, mass);
    const float weightProgress = settings->weightProgressByMassProgress.Evaluate(massProgress);
    const float massWeight = Lerp(settings->massWeightRange.x, settings->massWeightRange.y, weightProgress);
    const float velocityProgress = InverseLerp(set.velocityRange.x, set.velocityRange.y, speed);
    const float velocityFactor = settings->velocityFactorByRange.Evaluate(velocityProgress);
    // The weight scales the progress and not the volume itself. As it may be above 1, the progress
    // can be too: 2 for a mass of 500 at full speed.
    const float volumeProgress = massWeight * settings->volumeByRange.Evaluate(velocityFactor);
    const Vec2 range = set.audioInteraction->volumeRange;
    const float volume = Lerp(range.x, range.y, volumeProgress);
    if (logInfo) {
        Log::Info(this, "massProgress: {0}; weightProgress: {1}; massWeight: {2};", massProgress,
            weightProgress, massWeight);
        Log::Info(this, "velocityProgress: {0}; velocityFactor: {1}; volumeProgress: {2}; volume: {3};",
            velocityProgress, velocityFactor, volumeProgress, volume);
    }
    return volume;
}

void PhysicsSoundTrigger::PlayAudio(Vec3 position, AudioClip* clip, float volume, float pitch)
{
    // Noted before the checks below, so the cool-down also starts when there is no clip to play.
    lastPlayTime = Time::Now();
    if (!audioSource)
        audioSource = MakeAudioSource();
    if (!audioSource || !clip)
        return;
    // A source on this very object stays put, since moving it would move the thing that was hit. A
    // separate one goes to the point of contact.
    if (audioSource->object != object)
        audioSource->transform->Position(position);
    audioSource->Volume(volume);
    audioSource->Pitch(pitch);
    audioSource->PlayOneShot(clip);
}

AudioSource* PhysicsSoundTrigger::MakeAudioSource() const
{
    // PlayAudio keeps the result, so this runs only while there is no source. A template without
    // an AudioSource is given one.
    if (settings && settings->audioSourceTemplate)
        return Instantiate(settings->audioSourceTemplate, object)->GetOrAdd<AudioSource>();
    return SceneObject::Make("audioSourceInstance", object)->Add<AudioSource>();
}

}
