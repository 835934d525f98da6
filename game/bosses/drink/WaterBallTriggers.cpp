// What happens to drops that roll into something.
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/bosses/drink/WaterBall.h"
#include "game/bosses/drink/WaterBallManager.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/looks/LightHashtagFunc.h"

namespace game {

static WaterBall* BallOf(const Collider* collider)
{
    const Rigidbody* body = collider && !collider->IsTrigger() ? collider->Body() : nullptr;
    return body ? body->Get<WaterBall>().Get() : nullptr;
}

/// Toolbox: A drain: drops that fall into it are gone, and needn't be drunk.
class WaterBallRecycleTrigger : public Component
{
public:
    Ref<WaterBallManager> manager;

    void OnTriggerEnter(Collider* other) override
    {
        WaterBall* ball = BallOf(other);
        if (!ball)
            return;
        if (manager)
            manager->Recycle(ball);
        Destroy(ball->object);
    }

    DESCRIBE(WaterBallRecycleTrigger, Component, (manager))
};

/// Tints the drops that come into it.
class WaterBallTintTrigger : public Component
{
public:
    BoundEvent<> onTinted;

    void OnTriggerEnter(Collider* other) override
    {
        if (WaterBall* ball = BallOf(other); ball && !ball->HasTinted()) {
            ball->HasTinted(true);
            onTinted.Raise();
        }
    }

    DESCRIBE(WaterBallTintTrigger, Component, (onTinted))
};

/// Makes a tea bag of the prop that it is part of: a cloud of the prop's colour, a little larger than it.
class WaterBallTintUnit : public Component
{
public:
    std::vector<Ref<ParticleSystem>> particles;
    Ref<SphereCollider> trigger;
    Ref<FloatBehaviour> energy;
    float energyReduceSpeed = 20;
    float offset = 0.35f; ///< How far the trigger reaches beyond the prop.
    Ref<Light> colorLight;
    Color tinterColor;

    GameEntity* Entity() const { return entity; }
    void Entity(GameEntity* value)
    {
        if (std::exchange(entity, value) == value || !value)
            return;
        if (const auto part = value->RenderPartsInfo()->GetPartAt(0)) {
            const Hsv color = ToHsv(LightHashtagFunc::CalculateTotalColorOfMaterial(part->SharedMaterial()));
            tinterColor = FromHsv({color.h, color.s, Clamp01(color.v)}, true);
        }
        if (const float scale = transform->WorldScale().x; trigger)
            trigger->Radius((value->GetSizeRadius() + offset) / (scale != 0 ? scale : 1));
    }

    void OnStart() override
    {
        Entity(GetAbove<GameEntity>());
        for (ParticleSystem* system : particles)
            if (system)
                system->StartColor(tinterColor);
        if (colorLight)
            colorLight->Color(tinterColor);
    }
    void OnFrame() override
    {
        if (energy)
            energy->Subtract(energyReduceSpeed * Time::Delta());
    }

private:
    Ref<GameEntity> entity;

    DESCRIBE(WaterBallTintUnit, Component,
        (particles, trigger, energy, energyReduceSpeed, offset, colorLight, tinterColor),
        ((void(GameEntity*))Entity))
};

}
