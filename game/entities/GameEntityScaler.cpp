/*
 * Sets the scale and the masses of a prop's bodies. The masses found at the first question are
 * kept as the real ones, and a curve turns the real total into the factor for toy masses. Scaling
 * starts from the real masses each time, so repeated calls do not add up, while an extra factor is
 * remembered apart and survives them.
 */
#include "game/entities/GameEntityScaler.h"
#include "framework/wiring/Loaders.h"
#include "game/hashtags/AutoHashtagsSetter.h"

namespace game {

namespace {

float ToyMassScale(float realMass)
{
    const GameEntityRigidbodySettings* settings = GameEntityRigidbodySettings::Instance();
    return settings ? settings->GetRealToToyMassScale(realMass) : 1;
}

}

const std::vector<GameEntityScaler::DefaultMass>& GameEntityScaler::RigidbodyDefaultMassDict()
{
    // An empty optional means not yet asked, which differs from a prop without bodies. The masses
    // must be read before any is changed, or toy masses would pass for real ones.
    if (!rigidbodyDefaultMassDict) {
        rigidbodyDefaultMassDict.emplace();
        if (myEntity)
            for (const Ref<Rigidbody>& body : myEntity->PhysicsInfo().Rigidbodies())
                if (body)
                    rigidbodyDefaultMassDict->push_back({body, body->Mass()});
    }
    return *rigidbodyDefaultMassDict;
}

float GameEntityScaler::DefaultRealTotalMass()
{
    float total = 0;
    for (const DefaultMass& entry : RigidbodyDefaultMassDict())
        total += entry.mass;
    return total;
}

void GameEntityScaler::Initialize()
{
    if (std::exchange(hasInitialized, true))
        return;
    const float factor = ToyMassScale(DefaultRealTotalMass());
    for (const DefaultMass& entry : RigidbodyDefaultMassDict())
        if (entry.body)
            entry.body->Mass(entry.body->Mass() * factor);
}

Vec3 GameEntityScaler::GetScale() const
{
    if (!myEntity)
        return Vec3::One;
    // The first body speaks for all, as scaling gives each of them the same local scale.
    for (const Ref<Rigidbody>& body : myEntity->PhysicsInfo().Rigidbodies())
        if (body)
            return body->transform->LocalScale();
    return myEntity->transform->LocalScale();
}

void GameEntityScaler::SetScale(Vec3 scale)
{
    if (!myEntity)
        return;
    // Must come first: a later initialisation would apply the toy factor to masses that already
    // have it.
    Initialize();
    if (myEntity->PhysicsInfo().Rigidbodies().empty()) {
        myEntity->transform->LocalScale(scale);
    } else {
        ScaleBodies(scale);
        ScaleMasses(scale.x * scale.y * scale.z);
    }
    AutoHashtagsSetter::Instance()->AutoSetSizeHashtagsFor(myEntity);
}

void GameEntityScaler::MultiplyMass(float factor)
{
    Initialize();
    // Kept for the next scaling, which starts from the real masses and would lose it. Factors of 2
    // and then 0.5 bring it back to 1.
    massFactor *= factor;
    for (const DefaultMass& entry : RigidbodyDefaultMassDict())
        if (entry.body)
            entry.body->Mass(entry.body->Mass() * factor);
}

// Joints need nothing: their anchors lie in the local space of their bodies.
void GameEntityScaler::ScaleBodies(Vec3 scale)
{
    ObjectPhysicsInfo& physics = myEntity->PhysicsInfo();
    const Rigidbody* heaviest = physics.GetRigidbodyWithMaxMass();
    const Transform* anchor = heaviest ? heaviest->transform : myEntity->transform;

    // Offsets are read in the anchor's space before any scale changes. When the anchor grows from
    // 1 to 2, an offset of (1, 0, 0) leads twice as far away, so the gaps grow with the parts.
    std::vector<std::pair<Transform*, Vec3>> offsets;
    for (const Ref<Rigidbody>& body : physics.Rigidbodies())
        if (body)
            offsets.emplace_back(body->transform, anchor->PointToLocal(body->transform->Position()));
    for (const auto& [part, offset] : offsets) {
        part->LocalScale(scale);
        if (part != anchor)
            part->Position(anchor->PointToWorld(offset));
    }
}

void GameEntityScaler::ScaleMasses(float volumeFactor)
{
    // The curve is asked about the whole prop at its new size, so its bodies keep their
    // proportions. With a real total of 100, a volume factor of 8 and a curve that makes 200 of
    // 800, the factor is 8 * 0.25 = 2, and the bodies weigh 200 together.
    const float factor = massFactor * volumeFactor * ToyMassScale(volumeFactor * DefaultRealTotalMass());
    const std::vector<DefaultMass>& masses = RigidbodyDefaultMassDict();
    for (const Ref<Rigidbody>& body : myEntity->PhysicsInfo().Rigidbodies()) {
        if (!body)
            continue;
        // A body that joined after the real masses were read has no entry, and keeps the mass that
        // it has.
        const auto real =
            std::ranges::find_if(masses, [&](const DefaultMass& entry) { return Same(entry.body, body); });
        if (real != masses.end())
            body->Mass(real->mass * factor);
        else
            Log::Warning(
                body, "Failed to find default mass for {0} in entity {1}. Won't scale mass.", body, myEntity);
    }
}

GameEntityRigidbodySettings* GameEntityRigidbodySettings::Instance()
{
    static ObjectResourcesLoader<GameEntityRigidbodySettings> loader{"game_entity_rigidbody_settings"};
    return loader.Object();
}

float GameEntityRigidbodySettings::GetRealToToyMassScale(float realMass) const
{
    // The result is a factor and not a mass: if the curve makes 10 of 50, it is 0.2. Without a
    // positive mass there is nothing to divide by, and the mass stays as it is.
    return realMass > 0 ? realToToyMassCurve.Evaluate(realMass) / realMass : 1;
}

void GameEntityRigidbodySettings::SetGameEntityRigidbodiesToDefault(GameEntity* entity) const
{
    if (!entity)
        return;
    for (Rigidbody* body : entity->GetAllBelow<Rigidbody>(true)) {
        body->LinearDamping(defaultDrag);
        body->AngularDamping(defaultAngularDrag);
    }
}

}
