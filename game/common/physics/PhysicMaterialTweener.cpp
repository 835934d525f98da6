/*
 * Gives the solid colliders below colliderRoots one shared material of its own and changes the
 * values in it, so that one write reaches them all. OnEnable takes over the target's values at
 * once and hands the material out. A new target set while active starts Tween, which blends
 * friction and bounciness frame by frame. The target itself is only read.
 */
#include "engine/physics/Collider.h"
#include "framework/wiring/time/Tweener.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Gives some colliders one material of its own, which changes softly into whichever it is told.
class PhysicMaterialTweener : public Component
{
public:
    std::vector<Ref<Transform>> colliderRoots;
    Ref<PhysicsMaterial> targetPhysicMaterial;
    float tweenTime = 1;

    PhysicsMaterial* TargetPhysicMaterial() const { return targetPhysicMaterial; }
    void TargetPhysicMaterial(PhysicsMaterial* value)
    {
        // Null is refused because Blend reads the target without a test.
        if (!value || value == targetPhysicMaterial)
            return;
        targetPhysicMaterial = value;
        // While it is off, the new target is only stored, and OnEnable later applies it without a
        // blend.
        if (EnabledAndActive())
            RestartRoutine("Tween", Tween());
    }
    float TweenTime() const { return tweenTime; }
    void TweenTime(float value) { tweenTime = std::max(value, 0.0f); }
    PhysicsMaterial& DynamicPhysicMaterial()
    {
        if (!dynamicPhysicMaterial)
            dynamicPhysicMaterial = Create<PhysicsMaterial>("dynamic");
        return *dynamicPhysicMaterial;
    }

    void OnEnable() override
    {
        // Progress 1 takes the end values as they are, so the empty start does not matter.
        if (targetPhysicMaterial)
            Blend({}, 1);
        const auto give = [this](Collider& collider) {
            if (!collider.IsTrigger())
                collider.Material(&DynamicPhysicMaterial());
        };
        for (const Transform* root : colliderRoots)
            if (root)
                root->object->EachBelow<Collider>(give, true);
    }
    void OnDisable() override { StopRoutine("Tween"); }

private:
    static Vec3 ValuesOf(const PhysicsMaterial& material)
    {
        return {material.dynamicFriction, material.staticFriction, material.bounciness};
    }
    void Blend(Vec3 start, float progress)
    {
        PhysicsMaterial& material = DynamicPhysicMaterial();
        const Vec3 end = ValuesOf(*targetPhysicMaterial),
                   values = progress < 1 ? Lerp(start, end, progress) : end;
        material.dynamicFriction = values.x;
        material.staticFriction = values.y;
        material.bounciness = values.z;
        // The combine modes are not blended but switch with the first call, at progress 0.
        material.frictionCombine = targetPhysicMaterial->frictionCombine;
        material.bounceCombine = targetPhysicMaterial->bounceCombine;
    }
    Routine Tween()
    {
        // Starts from the present values, so a target changed halfway goes on without a leap. From
        // a friction of 0.2 to 0.6 in 1 second, the value after 0.25 seconds is 0.3.
        const Vec3 start = ValuesOf(DynamicPhysicMaterial());
        Blend(start, 0);
        for (Tweener tweener(0, 1, tweenTime, EaseType::linear); !tweener.IsCompleted();) {
            co_await NextFrame();
            tweener.TimeElapsed(tweener.TimeElapsed() + Time::Delta());
            Blend(start, tweener.Value());
        }
    }

    Ref<PhysicsMaterial> dynamicPhysicMaterial;

    DESCRIBE(PhysicMaterialTweener, Component, (colliderRoots, targetPhysicMaterial, tweenTime),
        ((void(PhysicsMaterial*))TargetPhysicMaterial, (void(float))TweenTime))
};

}
