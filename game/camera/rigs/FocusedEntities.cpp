// What chooses, marks and faces the props that the focus rig beside it frames.
#include "engine/physics/Rigidbody.h"
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/maths/MathAddons.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/entities/looks/GameEntityLookAtCamera.h"
#include "game/shop/merchandise/EnumIdMerchDict.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// Toolbox: Gives the rig the props below an object, and those of some merchandise.
class GameEntitiesFocusCameraRigEntitiesFiller : public Component
{
public:
    Ref<Transform> findChildEntitiesRoot;
    std::vector<EnumIdMerchDict::Id> merchIds;
    bool fillOnAwake = false; ///< Whenever it is enabled.

    GameEntitiesFocusCameraRig* EntitiesFocusCamera() const { return Get<GameEntitiesFocusCameraRig>(); }
    // Replaces the rig's whole list, even with an empty one if nothing is found. Props below the
    // root come first, then those of `merchIds` in their order, which matters because the rig's
    // weights go by index. A prop found both ways is listed twice.
    void FillEntities()
    {
        std::vector<Ref<GameEntity>> entities;
        if (findChildEntitiesRoot)
            findChildEntitiesRoot->object->EachBelow<GameEntity>(
                [&](GameEntity& entity) { entities.push_back(&entity); });
        // The dictionary is fetched only if there are ids to look up. An id it doesn't hold, or
        // whose merchandise has no prop, is skipped.
        const EnumIdMerchDict* dict = merchIds.empty() ? nullptr : EnumIdMerchDict::Instance();
        for (const EnumIdMerchDict::Id id : merchIds)
            if (const Merchandise* merchandise = dict ? dict->Find(id) : nullptr)
                if (GameEntity* entity = GameEntityStorage::FindByMerchandise(merchandise, false))
                    entities.push_back(entity);
        if (GameEntitiesFocusCameraRig* rig = EntitiesFocusCamera())
            rig->GameEntities(std::move(entities));
    }

    void OnEnable() override
    {
        if (fillOnAwake)
            FillEntities();
    }

    DESCRIBE(GameEntitiesFocusCameraRigEntitiesFiller, Component,
        (findChildEntitiesRoot, merchIds, fillOnAwake), (FillEntities, EntitiesFocusCamera))
};

/// Toolbox: While the rig is showing, its props are seen through what hides them and turn toward the camera.
class GameEntitiesFocusCameraRigEntityEffect : public Component
{
public:
    SeeThroughEffect::EffectType seeThroughEffect = SeeThroughEffect::EffectType::None;
    bool entityLookAtCamera = true;
    GameEntityLookAtCamera::LookSettings entityLookSettings;

    GameEntitiesFocusCameraRig* FocusCameraRig() const { return Get<GameEntitiesFocusCameraRig>(); }
    TransitionManager* FocusCameraRigTransition() const { return Get<TransitionManager>(); }
    // While the rig is showing, the next `OnFrame` puts the effects back on.
    void RemoveAllEffectEntities()
    {
        for (const Effect& effect : effects)
            Remove(effect);
        effects.clear();
    }

    void OnFrame() override
    {
        if (!IsShowing()) {
            RemoveAllEffectEntities();
            return;
        }
        const std::vector<Ref<GameEntity>>& framed = FocusCameraRig()->GameEntities();
        // `AddEffectTo` extends `effects` before the next prop is tested, so a prop that is framed
        // twice still gets one effect.
        for (GameEntity* entity : framed)
            if (entity && std::ranges::none_of(effects, [entity](const Effect& effect) {
                    return effect.entity == entity;
                }))
                AddEffectTo(*entity);
        // The predicate also undoes the effect. This works because `erase_if` calls it once per
        // element, just before the entry is dropped. An entry whose prop reference has become
        // empty goes as well.
        std::erase_if(effects, [&](const Effect& effect) {
            const bool stays =
                effect.entity && std::ranges::count(framed, effect.entity.Get(), &Ref<GameEntity>::Get) > 0;
            if (!stays)
                Remove(effect);
            return !stays;
        });
    }
    void OnDisable() override { RemoveAllEffectEntities(); }

private:
    struct Effect
    {
        Ref<GameEntity> entity;
        Ref<GameEntityLookAtCamera> look; ///< Its own, as the prop may have another.
    };

    // A transition manager on the same object decides if there is one, otherwise a weight above 0
    // does. `OnFrame` uses the rig unchecked after this, so the null test must stay here.
    bool IsShowing() const
    {
        const TransitionManager* transition = FocusCameraRigTransition();
        return FocusCameraRig() &&
            (transition ? transition->IsInOrTransitionIn() : FocusCameraRig()->Weight() > 0);
    }
    // The component's id is part of the key, as in "GameEntitiesFocusCameraRigEntityEffect_12", so
    // two such components can affect one prop without removing each other's effect. Adding and
    // removing must use the same key.
    std::string SeeThroughEffectLayer() const
    {
        return Strings::Format("{0}_{1}", "GameEntitiesFocusCameraRigEntityEffect", Id());
    }
    // The settings are read only here, so changing them while the rig shows reaches just the props
    // that join later.
    void AddEffectTo(GameEntity& entity)
    {
        entity.SeeThroughEffect()->SetEffect(SeeThroughEffectLayer(), seeThroughEffect);
        GameEntityLookAtCamera* look =
            entityLookAtCamera ? entity.object->Add<GameEntityLookAtCamera>() : nullptr;
        if (look)
            look->lookSettings = entityLookSettings;
        effects.push_back({&entity, look});
    }
    // Leaves `effects` as it is; the caller has to drop the entry.
    void Remove(const Effect& effect) const
    {
        if (SeeThroughEffect* seeThrough = effect.entity ? effect.entity->SeeThroughEffect() : nullptr)
            seeThrough->RemoveEffect(SeeThroughEffectLayer());
        Destroy(effect.look);
    }

    std::vector<Effect> effects;

    DESCRIBE(GameEntitiesFocusCameraRigEntityEffect, Component,
        (seeThroughEffect, entityLookAtCamera, entityLookSettings),
        (RemoveAllEffectEntities, FocusCameraRig, FocusCameraRigTransition))
};

/// Toolbox: Turns the rig to look at the fronts of its props.
class GameEntitiesFocusCameraRigRotationByLookAt : public Component
{
public:
    struct SmoothAxisAngle
    {
        SmoothFloat smoothAngle{0.3f, 0.3f, 45, 999, 0};
        ClampRangeFloat angleRange{{0, 90}};
        // Kept unclamped, so that a change of `angleRange` takes effect the next time it is
        // followed.
        float lastFollowTargetValue = 0;

        // Until the props give a first direction, the default angle is what gets followed.
        void Initialize() { lastFollowTargetValue = smoothAngle.defaultValue; }
        float Value() const { return smoothAngle.Value(); }
        void FollowToLastTargetValue()
        {
            smoothAngle.FollowToTargetValue(angleRange.Clamp(lastFollowTargetValue));
        }

        DESCRIBE(SmoothAxisAngle, void, (smoothAngle, angleRange), (Value))
    };
    SmoothAxisAngle smoothYaw, smoothPitch;
    bool updateOnlyOnEntitiesChanged = false; ///< For so many seconds after each change.
    float maxUpdateDuration = 1;

    void OnCreate() override
    {
        smoothYaw.Initialize();
        smoothPitch.Initialize();
    }
    void OnFrame() override
    {
        GameEntitiesFocusCameraRig* rig = Get<GameEntitiesFocusCameraRig>();
        if (!rig)
            return;
        // The order counts too: the same props in another order are a change and restart the time
        // window.
        if (!std::ranges::equal(lastEntities, rig->GameEntities(), Ref<GameEntity>::SameIdentity())) {
            lastEntities = rig->GameEntities();
            lastEntitiesChangedTime = Time::Now();
        }
        // A duration of 0 or less means no limit rather than no update. With a duration of 1, a
        // change at second 10 allows aiming until second 11.
        if (!updateOnlyOnEntitiesChanged || maxUpdateDuration <= 0 ||
            Time::Now() - lastEntitiesChangedTime < maxUpdateDuration)
            AimAtFronts(*rig);
        // Runs outside the condition, so the angles still ease to the last target after the window
        // has closed.
        smoothYaw.FollowToLastTargetValue();
        smoothPitch.FollowToLastTargetValue();
        rig->yaw = smoothYaw.Value();
        rig->pitch = smoothPitch.Value();
    }

private:
    // The parts of a prop with several bodies can turn apart from its root, so the heaviest body
    // tells where it faces. With one body or none the prop's own transform does.
    static Vec3 FrontOf(GameEntity& entity)
    {
        ObjectPhysicsInfo& physics = entity.PhysicsInfo();
        const Rigidbody* heaviest =
            physics.Rigidbodies().size() > 1 ? physics.GetRigidbodyWithMaxMass() : nullptr;
        return (heaviest ? heaviest->transform : entity.transform)->Forward();
    }
    // Adds up the fronts by weight and sets the target angles only; `OnFrame` does the smoothing.
    // Fronts (0, 0, 1) with weight 3 and (1, 0, 0) with weight 1 give (1, 0, 3), so the view turns
    // mostly to the heavier prop.
    void AimAtFronts(const GameEntitiesFocusCameraRig& rig)
    {
        Vec3 front;
        // `lastEntities` was matched to the rig's list just before, so its indices fit the rig's
        // weights.
        for (int i = 0; i < std::ssize(lastEntities); ++i)
            if (lastEntities[i] && rig.GetWeightAt(i) > 0)
                front += FrontOf(*lastEntities[i]) * rig.GetWeightAt(i);
        // With no props, no positive weight or fronts that cancel out there is no direction to
        // look in, and the former target stays.
        if (front == Vec3::Zero)
            return;
        // Negated, as the camera has to look against the fronts to see them.
        const Quat look = Quat::Look(-front);
        smoothYaw.lastFollowTargetValue = MathAddons::GetYawAngleFromRotation(look);
        smoothPitch.lastFollowTargetValue = MathAddons::GetPitchAngleFromRotation(look);
    }

    std::vector<Ref<GameEntity>> lastEntities;
    float lastEntitiesChangedTime = 0;

    DESCRIBE(GameEntitiesFocusCameraRigRotationByLookAt, Component,
        (smoothYaw, smoothPitch, updateOnlyOnEntitiesChanged, maxUpdateDuration))
};

}
